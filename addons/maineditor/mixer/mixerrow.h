#pragma once

#include <QFrame>

#include <functional>

class CMixerPartSelect;
class MainEditorIEditorExtensions;
class ZentraIMemAPI;

// A row of a mixer: what all parts have in common, a part, or an audio input. The select button beside it
// stands on the mixer.
class MixerRow : public QFrame {
public:
    MixerRow(QWidget* mixer, QPoint place);

    // Binds the row to its part.
    virtual void bind(ZentraIMemAPI& memAPI, int part) = 0;
    // One of the views of a mixer.
    virtual void showIn(int view) = 0;
    virtual void select(bool on) = 0;

    virtual void updateVoiceInfo() {}
    virtual void libraryOpen(bool open) {}
    virtual void showSolo(bool on) {}

    CMixerPartSelect* button = nullptr;
};

// In the compact or in the extended mixer.
MixerRow* makeCommonRow(bool extended, bool withName, QWidget* mixer,
                        MainEditorIEditorExtensions& mainWindow);
// The title says whose voice it is.
MixerRow* makePartRow(const QString& title, bool extended, QPoint place, QWidget* mixer,
                      MainEditorIEditorExtensions& mainWindow);
MixerRow* makeAudioInputRow(bool extended, QPoint place, QWidget* mixer);
