#pragma once

#include "addons/maineditor/ceditor.h"

// How an element follows the keys, with its filter or its level.
CEditor* makeElementFilterScale(MainEditorIEditorExtensions& mainWindow);
CEditor* makeElementAmplitudeScale(MainEditorIEditorExtensions& mainWindow);
