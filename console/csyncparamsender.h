#pragma once

#include "console/midimessages.h"

#include <QObject>

#include <deque>

class ZentraIMemAPI;

// Transfers single parameters, one after the other. The instrument's answer to one brings the next.
//
// Lives on the GUI thread.
class CSyncParamSender final : public QObject {
    Q_OBJECT

public:
    using Address = ZentraEditorMidi::Address;

    explicit CSyncParamSender(ZentraIMemAPI& memAPI);

    // What can't be sent, or isn't answered, is reported as the end of a transfer.
    void start(std::deque<Address> parameters, ZentraEditorMidi::SyncDirection direction);
    void stop() { m_isRunning = false; }

signals:
    void progress(int percent);

private:
    void sendNext();
    bool transfer(Address address);
    bool send(ZentraEditorMidi::MessageKind kind, Address address, std::initializer_list<std::uint8_t> data);
    bool sendValue(Address address, int value);
    void parameterChangeReceived(Address address, int value);
    void finishOne();

    ZentraIMemAPI& m_memAPI;
    ZentraEditorMidi::SyncDirection m_direction{};
    std::deque<Address> m_waiting;
    std::size_t m_total = 0;
    Address m_current{};    // the one whose answer is awaited
    int m_foreignModes = 0; // how often the instrument was in a mode that the editor doesn't edit
    bool m_isRunning = false;
};
