#pragma once

#include "instrument/softwareinstrument.h"

#include <QObject>
#include <QTimer>

#include <atomic>

class EditorHost;
class MidiDriver;
class MidiInput;
class MidiOutput;

// Uses the editor for a moment, as a musician would, and sees that both sides follow: something is set at the
// instrument's panel, something in the editor, and the editor is closed without saving.
class DemoCheck final : public QObject {
public:
    DemoCheck(EditorHost& host, SoftwareInstrument& instrument, MidiDriver& driver);
    ~DemoCheck() override;

    // What it was waiting for when time ran out; nothing after a success.
    const char* failure() const { return m_waitingFor; }

private:
    void proceed();
    void askInstrument();

    EditorHost& m_host;
    SoftwareInstrument& m_instrument;
    std::unique_ptr<MidiOutput> m_output;
    std::unique_ptr<MidiInput> m_input;
    std::atomic<int> m_answer = -1; // the parameter's value in the instrument
    int m_step = 0;
    const char* m_waitingFor = nullptr;
    QTimer m_poll;
    QTimer m_patience;
};
