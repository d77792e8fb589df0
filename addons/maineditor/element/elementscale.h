#pragma once

#include "addons/maineditor/ceditor.h"

// How an element follows the keys, with its filter or its level.
CEditor* makeElementFilterScale(ScreenHost& host);
CEditor* makeElementAmplitudeScale(ScreenHost& host);
