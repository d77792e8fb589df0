#pragma once

#include "console/bulktypes.h"
#include "console/ctimerthread.h"
#include "console/export.h"

#include <cstdint>
#include <mutex>
#include <span>

class ZentraIMemAPI;

// Finds out, before a synchronisation, whether the right instrument is at the other end: waits until one
// shows itself, then asks for its identity. Each of the two waits is tried twice.
class SONORAK_CONSOLE_EXPORT CIdentityRequest final : public QObject {
    Q_OBJECT

public:
    explicit CIdentityRequest(ZentraIMemAPI& memAPI);

    void start();

    // The receive threads report what they see. A reply that is taken concerns nobody else.
    bool awaitsInstrument();
    void instrumentSeen();
    bool checkIdentityReply(std::span<const std::uint8_t> message);

signals:
    void emitMachineVersion(int version);
    void emitTimeOutErr(Bulk::Error error);
    void emitIncorrectHardware();

private:
    enum class Awaited { Nothing, Instrument, Reply };

    void await(Awaited awaited);
    void timeOut(Awaited awaited);
    void sendIdentityRequest();

    ZentraIMemAPI& m_memAPI;
    std::mutex m_lock;
    Awaited m_awaited = Awaited::Nothing;
    bool m_retried = false;
    CTimerThread m_instrumentWatch{3000};
    CTimerThread m_replyWatch{5000};
};
