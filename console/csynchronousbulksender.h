#pragma once

#include <QObject>

#include <mutex>
#include <vector>

class Reply;
class ZentraIMemAPI;

// Sends the stored voices that were written in the editor, as soon as nobody else transfers programs.
class CSynchronousBulkSender final : public QObject {
public:
    // Tells `sent` when all are sent, or can't be.
    CSynchronousBulkSender(ZentraIMemAPI& memAPI, Reply& sent);

    // On every thread.
    void enqueue(int bank, int program);
    void clear();

    // Starts if somebody waits for it and the instrument is free. On the GUI thread.
    void proceed();

private:
    using Voices = std::vector<std::pair<int, int>>; // banks and programs

    Voices takeVoices();
    void bulkEnded(bool ok);
    void finish();

    ZentraIMemAPI& m_memAPI;
    Reply& m_sent;
    bool m_busy = false;
    std::mutex m_lock;
    Voices m_voices;
};
