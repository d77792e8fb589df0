#pragma once

#include "addons/ceventfilter.h"

// The context menu of a list of the user's places.
inline constexpr CEventFilter::Entry foldersMenu[] = {{"All &Open", "allOpen()"},
                                                      {"All C&lose", "allClose()"}};
