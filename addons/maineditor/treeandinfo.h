#pragma once

#include "widgets/cbgframe.h"

class CLabelDisplay;
class COnOffButton;
class MainEditorIEditorExtensions;
class ZentraIMemAPI;

class TreeAndInfo final : public CBgFrame {
    Q_OBJECT
public:
    TreeAndInfo(QWidget& parent, MainEditorIEditorExtensions& mainWindow);
    void setMemAPI(ZentraIMemAPI* memAPI);
    void refresh();
    void saveState(QDataStream& stream) const;
    void restoreState(QDataStream& stream);
    bool canCopy() const;
    bool canPaste() const;
    void copy();
    void paste();
    COnOffButton* slideButton() const;
    CLabelDisplay* information() const;
    void setMultiCommon();
    void setPart(int part);
    void setADTessnet(int audioInput);
    void compareMode(bool on);
    void voiceMode(bool voice);
    void arpeggioLibraryOpen(bool open);
    void waveLibraryOpen(bool open, int element);
};
