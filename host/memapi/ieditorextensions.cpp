/*
 * Defines the virtual destructor that the destructors of implementing windows call.
 */
#include "host/memapi/ieditorextensions.h"

IEditorExtensions::~IEditorExtensions() = default;
