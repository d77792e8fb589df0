#include "addons/maineditor/modesync.h"
#include "addons/maineditor/mainwindow.h"
ModeSync::ModeSync(MainEditorIEditorExtensions& mainWindow) : QFrame(&mainWindow) {}
void ModeSync::setMemAPI(ZentraIMemAPI*) {}
void ModeSync::compareMode(bool) {}
