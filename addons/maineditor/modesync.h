#pragma once

#include "widgets/cbgframe.h"

class MainEditorIEditorExtensions;
class ZentraIMemAPI;

class ModeSync final : public QFrame {
    Q_OBJECT

public:
    explicit ModeSync(MainEditorIEditorExtensions& mainWindow);
    void setMemAPI(ZentraIMemAPI* memAPI);
    void compareMode(bool on);
};
