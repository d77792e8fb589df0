#pragma once

#include "syssrv/evtsrv/eventport.h"
#include "syssrv/evtsrv/memoryholder.h"
#include "syssrv/strmsrv/results.h"

#include <cstdint>
#include <memory>

// Data that must come in time, above all MIDI, on its way between ports that are patched while they run.
namespace StrmSrv {

// Sends records to every port that it is connected to, in batches: each record has its length in 32 bits in
// front of it, and starts on a multiple of 4.
//
// What a receiver sends back to the port that it hears waits for the next flushEvent().
class SONORAK_TARNSYSSRV_EXPORT StreamPort : public EvtSrv::EventPort {
public:
    using EventPort::EventPort;

    void addData(const void* data, std::uint32_t length) { appendRecord(m_pending, data, length); }
    // Sends all that was added.
    std::uint32_t flushEvent();
    // Sends one record at once.
    std::uint32_t sendData(const void* data, std::uint32_t length);

    virtual void setGroupId(std::uint16_t groupId) {}
    virtual void receiveEvent(const std::uint8_t* data, std::uint32_t length) {}

    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, EvtSrv::MemoryHolder* holder,
                              EvtSrv::MemoryHolder* reply) override;

protected:
    std::uint32_t sendData(EvtSrv::MemoryHolder& events);
    // Takes one record whose length has been read, or answers false when it is cut short.
    virtual bool receiveRecord(EvtSrv::MemoryHolder& events, std::uint32_t length);

    static void append(EvtSrv::MemoryHolder& events, const void* data, std::uint32_t length);
    // The next bytes; null when there aren't as many.
    static const std::uint8_t* take(EvtSrv::MemoryHolder& events, std::uint32_t length);

    EvtSrv::MemoryHolder m_pending;

private:
    static void appendRecord(EvtSrv::MemoryHolder& events, const void* data, std::uint32_t length);

    std::shared_ptr<bool> m_sending = std::make_shared<bool>(false); // a receiver may destroy the port
};

} // namespace StrmSrv
