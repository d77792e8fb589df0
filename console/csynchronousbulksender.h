#pragma once

#include <QObject>
#include <QTimer>

#include <mutex>
#include <optional>
#include <vector>

class Reply;
class ZentraIMemAPI;

// Sends what only the editor has, as soon as nobody else transfers programs: the stored voices that were
// written in it, and the edited program after the choice of a voice that is another one in the instrument.
class CSynchronousBulkSender final : public QObject {
public:
    // Tells `sent` when all voices are sent, or can't be.
    CSynchronousBulkSender(ZentraIMemAPI& memAPI, Reply& sent);

    // On every thread.
    void enqueue(int bank, int program);
    void clear();            // they stay in the editor
    bool mayReplaceOthers(); // that the editor doesn't show
    void otherVoiceChosen();

    // The rest is for the GUI thread.

    // Starts if there is something to send that isn't held back, and the instrument is free.
    void proceed();
    // Others send it now, with all voices that were chosen.
    void programGoes();
    // The edited program, when the transfer of somebody else is over.
    void sendProgramLater();
    bool isSending() const { return m_busy; }

private:
    using Voices = std::vector<std::pair<int, int>>; // banks and programs

    Voices takeVoices();
    Voices waitingVoices();
    void keep(const Voices& voices);
    void forgetProgram();
    bool isProgramDue();
    void bulkEnded(bool ok);
    void finish();

    ZentraIMemAPI& m_memAPI;
    Reply& m_sent;
    bool m_busy = false;
    Voices m_sending;
    QTimer m_pause{this};          // in which another voice may be chosen
    std::optional<bool> m_dueMode; // whether the program that is due is a single voice
    bool m_programGoes = false;

    std::mutex m_lock;
    Voices m_voices;
};
