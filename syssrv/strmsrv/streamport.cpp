/*
 * Collects records in m_pending, sends them as one batch and splits a received batch into records
 * again. Both ways of sending end in sendData() on a batch, where m_sending keeps a receiver's
 * answer from starting a second send inside the first.
 */
#include "syssrv/strmsrv/streamport.h"

#include <cstring>

namespace StrmSrv {

void StreamPort::append(EvtSrv::MemoryHolder& events, const void* data, std::uint32_t length) {
    if (length > 0) std::memcpy(events.getCurrentPointer(length), data, length);
}

const std::uint8_t* StreamPort::take(EvtSrv::MemoryHolder& events, std::uint32_t length) {
    return length <= events.getRestSize() ? events.getCurrentPointer(length) : nullptr;
}

void StreamPort::appendRecord(EvtSrv::MemoryHolder& events, const void* data, std::uint32_t length) {
    events.write(length);
    append(events, data, length);
}

std::uint32_t StreamPort::flushEvent() {
    if (*m_sending) return StrmRes_Success;
    auto events = m_pending;
    m_pending.clear(); // leaves the buffer to the events, and takes what receivers add meanwhile
    return sendData(events);
}

// Leaves m_pending alone, so this record overtakes whatever was added and not yet flushed.
std::uint32_t StreamPort::sendData(const void* data, std::uint32_t length) {
    EvtSrv::MemoryHolder events;
    appendRecord(events, data, length);
    return sendData(events);
}

std::uint32_t StreamPort::sendData(EvtSrv::MemoryHolder& events) {
    if (events.getSize() == 0) return StrmRes_Success;
    // Reached from a receiver during a send: the batch joins m_pending, and success here means
    // only that it is waiting.
    if (*m_sending) {
        m_pending += events;
        return StrmRes_Success;
    }
    // This copy keeps the flag alive if the port is destroyed during the send; after it, no member
    // may be touched.
    const auto sending = m_sending;
    *sending = true;
    const auto result = sendServerPort(0, &events, nullptr, EvtSrv::EvtBehave_Void);
    *sending = false;
    const bool passesOn = result == StrmRes_Void || result == StrmRes_Success || result == StrmRes_DoNothing;
    return passesOn ? result : StrmRes_UnknownError;
}

std::uint32_t StreamPort::receiveMain(const char*, std::uint32_t, EvtSrv::MemoryHolder* holder,
                                      EvtSrv::MemoryHolder*) {
    // Records ahead of one that is cut short have already been delivered when the error is
    // returned.
    while (!holder->isEnd())
        if (!receiveRecord(*holder, holder->read<std::uint32_t>())) return EvtSrv::EvtRes_UnknownError;
    return EvtSrv::EvtRes_Success;
}

bool StreamPort::receiveRecord(EvtSrv::MemoryHolder& events, std::uint32_t length) {
    const auto* data = take(events, length);
    if (data) receiveEvent(data, length);
    return data;
}

} // namespace StrmSrv
