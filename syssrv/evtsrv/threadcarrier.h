#pragma once

#include "platform/waitevent.h"
#include "syssrv/evtsrv/peercarrier.h"

#include <deque>
#include <map>
#include <memory>

namespace EvtSrv {

// The transport between the threads of one process, each with a port manager of its own: an event is put into
// the queue of the receiving manager, whose thread takes it out.
class SONORAK_TARNSYSSRV_EXPORT ThreadCarrierManager final : public PeerCarrierManager {
public:
    explicit ThreadCarrierManager(EventPortManager* manager);
    ~ThreadCarrierManager() override;

    _CarrierKind getCarrierKind() const override { return CarrierKind_Thread; }
    bool canConnectCarrier(const char* serverName, std::uint32_t conBehave) override;
    int preSelect(void** handles) override;
    std::uint32_t postSelect(void* signalledHandle) override;
    std::uint32_t readEvent(std::uint32_t source, MemoryHolder& holder) override;
    // Wakes those who have got nothing but events that can be delayed.
    void flush(int elapsed) override;

protected:
    const char* className() const override { return "ThreadCarrierManager"; }
    std::uint32_t portError() const override { return EvtRes_ThreadPortError; }
    std::uint32_t openLine(const char* serverName, std::uint32_t conBehave) override;
    bool isOpen(std::uint32_t line) const override;
    std::uint32_t write(std::uint32_t line, const event_header_t& header, const MemoryHolder& event,
                        bool canDelay) override;
    std::uint32_t publish(PeerCarrier& carrier) override;
    std::uint32_t withdraw(PeerCarrier& carrier) override;

private:
    struct Registry;

    static Registry& registry();
    void wake();

    WaitEvent m_wakeEvent;
    std::map<std::uint32_t, bool> m_delayed; // by line: whether it has events that it wasn't woken for
    // Under the registry's lock:
    std::deque<std::unique_ptr<MemoryHolder>> m_queue;
    std::vector<std::string> m_publicNames;

    // On which others hear from this manager, and reach it: from here on, so all else is ready before.
    const std::uint32_t m_line;
};

} // namespace EvtSrv
