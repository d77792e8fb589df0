#pragma once

#include "addons/maineditor/comparison.h"
#include "addons/maineditor/information.h"

class CEditor;
class QMimeData;

// What screens use of the window that shows them.
class ScreenHost {
public:
    virtual Information& information() = 0;
    virtual const Comparison& comparison() const = 0;

    // What an editor has put on the clipboard. It is read once after each change, as its owner may be another
    // program that is busy.
    virtual const QMimeData* clipboard() const = 0;
    // Copy and Paste mean this screen from now on, if it is the one that is shown.
    virtual void takeCopyFocus(const CEditor& screen) = 0;
    // The menu of what a screen itself copies, as a filter for that.
    virtual QObject* makeCopyMenu(QObject* parent) = 0;

    virtual void arpeggioLibrary(int arpeggio) = 0;
    virtual void waveLibrary(int element) = 0;

protected:
    ~ScreenHost() = default;
};
