/*
 * Declares the keyboard panel, which is first built for the main window and then brought to life
 * by setMemAPI; until then the parameter access, the player and the notifiers are empty.
 */
#pragma once

#include "addons/keyplayer.h"
#include "addons/maineditor/panels.h"
#include "widgets/forms/ui_keyboard.h"

class CKeyboardEventFilter;
class CSimpleNotifier;
class QLabel;

// The keys, the knobs that the instrument has at hand, its controllers and its quick setups.
class Keyboard final : public KeyboardPanel {
    Q_OBJECT

public:
    explicit Keyboard(MainEditorIEditorExtensions& mainWindow);

    void setMemAPI(ZentraIMemAPI* memAPI) override;

    // Whether the instrument's notes are shown.
    bool isExpanded() const override;
    void setExpanded(bool expanded) override;

    bool selectDrumKeyAt(const QPoint& global) override;
    void initializeDrumKey(bool withWave) override;

private:
    void setPart(int part);
    void compareMode(bool on);
    void showFunction(int function);
    void showSource(int set);
    void showVoiceType();
    void showQuickSetups();
    void showQuickSetup(int number, const QString& name);
    void monitorNotes(bool on);
    std::array<COnOffButton*, 3> quickSetups() const;

    MainEditorIEditorExtensions& m_window;
    Ui::Keyboard m_ui;
    ZentraIMemAPI* m_memAPI = nullptr;
    std::optional<KeyPlayer> m_player;
    // By controller set, 0 to 5; they tell showSource which parameter address to read.
    std::array<CSimpleNotifier*, 6> m_sources{};
    // On the keys only while m_drumVoice is true.
    CKeyboardEventFilter* m_drumMenu;
    std::array<QLabel*, 2> m_veils;
    // Counts from 0, while the label shows it from 1.
    int m_part = 0;
    bool m_drumVoice = false;
};
