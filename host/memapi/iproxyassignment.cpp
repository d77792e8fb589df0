/*
 * Defines the interface's destructor out of line, in this library.
 */
#include "host/memapi/iproxyassignment.h"

IProxyAssignment::~IProxyAssignment() = default;
