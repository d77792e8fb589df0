#pragma once

#include "addons/maineditor/mainwindow.h"
#include "widgets/cbgframe.h"

// What the window asks of its panels. A panel connects its own buttons to the window's slots.

// A mixer of the sixteen parts, of a single voice or of the audio inputs: a row for what all have in common,
// and one for each part.
class Mixer : public CBgFrame {
public:
    explicit Mixer(MainEditorIEditorExtensions& mainWindow) : CBgFrame(&mainWindow) {}

    virtual void setMemAPI(ZentraIMemAPI* memAPI) {}

    virtual void setFocusSelect() {}   // gives the chosen row's button the keyboard
    virtual void stretch(bool wide) {} // two views of different width

    // Marks whose voice, or that the multi, is being chosen in a library.
    virtual void voiceLibraryOpen(int part, bool open) {}
    virtual void multiLibraryOpen(bool open) {}

    virtual void updateVoiceInfo() {}
};

// The keys and knobs at the foot of the window.
class KeyboardPanel : public CBgFrame {
public:
    explicit KeyboardPanel(MainEditorIEditorExtensions& mainWindow) : CBgFrame(&mainWindow) {}

    virtual void setMemAPI(ZentraIMemAPI* memAPI) {}

    virtual bool isExpanded() const { return false; }
    virtual void setExpanded(bool expanded) {}

    // The drum key at a point of the screen, which becomes the selected one; false where there is none.
    virtual bool selectDrumKeyAt(const QPoint& global) { return false; }
    virtual void initializeDrumKey(bool withWave) {}
};

// A library fills the right half of the window until something is chosen in it.
class Library : public CBgFrame {
public:
    explicit Library(MainEditorIEditorExtensions& mainWindow) : CBgFrame(&mainWindow) {}

    virtual void setMemAPI(ZentraIMemAPI* memAPI) {}

    // Shows what the part has now. `item` is the arpeggio's number or the element.
    virtual void open(int part, int item) {}
    virtual void followPart(int part, bool silent) {}
    virtual void voiceChange(int bank, int number) {}

    virtual void externalClose() {} // the window goes elsewhere: closes as Cancel or OK would
    virtual void cancel() {}
    virtual void closed() {} // the window has taken it away, also without asking

    // By category 1, by bank 2; 0 where there is one list only.
    virtual int listMode() const { return 0; }
    virtual void restoreListMode(int mode) {}

    virtual bool canCopy() { return false; }
    virtual bool canPaste() { return false; }
    virtual void doCopy() {}
    virtual void doPaste() {}
};
