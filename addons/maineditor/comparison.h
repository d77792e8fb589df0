#pragma once

#include "addons/maineditor/services.h"

#include <QObject>

class MainEditorIEditorExtensions;

// Compares the edited multi or voice with what is stored of it. The panels follow by themselves: meanwhile,
// nothing of it can be changed on them.
class Comparison final : public QObject {
    Q_OBJECT

public:
    explicit Comparison(MainEditorIEditorExtensions& window) : m_window(window) {}

    bool isOn() const { return m_running != Compare::none; }
    Compare running() const { return m_running; }
    Compare kind() const { return m_kind; }         // of the last one, also after it
    KeyStop* keyStop() const { return &m_keyStop; } // for what it covers

    void toggle(Compare kind);
    void end();
    // The part has another voice now: there is nothing to go back to.
    void voiceChanged(int part);

signals:
    void changed(Compare kind, bool on);

private:
    bool set(Compare kind, bool on);
    void tell(Compare kind, bool on);

    MainEditorIEditorExtensions& m_window;
    Compare m_running = Compare::none;
    Compare m_kind = Compare::none;
    int m_part = 0;
    mutable KeyStop m_keyStop;
};
