#pragma once

#include "bulk-dump-assistant/bda/bulkdumpassistant.h"
#include "console/bulktypes.h"
#include "console/export.h"
#include "console/midimessages.h"

#include <QByteArray>

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <utility>

class ZentraIMemAPI;

namespace CMA {
class Assistant;
}

// Sends bulk dumps.
class CEditorSendBulk final : public BDA::BulkDumpBridge {
public:
    CEditorSendBulk(BDA::BulkDumpAssistant& assistant, ZentraIMemAPI& memAPI)
        : BulkDumpBridge(&assistant), m_memAPI(memAPI) {}

    void send(std::span<const std::uint8_t> message, BDA::DevicePortNum port) override;

    // False when something couldn't be sent since the last call.
    bool takeSuccess() { return std::exchange(m_isSent, true); }

private:
    ZentraIMemAPI& m_memAPI;
    bool m_isSent = true;
};

// Transfers whole programs and settings, one block a step. The blocks wait in a queue, which is sent to the
// instrument or asked for there.
//
// Callers hold the memory's lock.
class SONORAK_CONSOLE_EXPORT CZentraBulkAssistant {
public:
    CZentraBulkAssistant(EvtSrv::EventPortManager& manager, CMA::Assistant& instrument,
                         ZentraIMemAPI& memAPI);

    bool queueBulkType(int type);
    bool queueBulkBlock(int bank, int program); // a stored voice
    // Those that the edited multi has of its own, of what is queued.
    void leaveVoicesOfMulti();

    struct StoredVoice {
        QByteArray name, data; // empty where there is none
    };
    // Asks for a stored voice only to look at it.
    void queueLook(int bank, int program);
    std::optional<StoredVoice> seen(int bank, int program) const; // since then

    // The next block. False when nothing is left, or when it can't be transferred.
    bool sendNextBulk();
    bool requestNextBulk();

    // Asks for a stored voice beside what is queued.
    void requestVoice(int bank, int program);

    bool isBulkReceiving() const { return m_receiving; }
    int bulkProgress() const; // in percent: 100 once the queue is empty
    void clearBulkQueue();
    // Without it, the instrument waits for more.
    bool sendBulkEnd();

    // Takes a dump from the instrument.
    bool receiveBulk(std::span<const std::uint8_t> message);

    // Programs that were asked for and haven't come, or came without some of their blocks, are missing. What
    // others send of a mode in which the editor isn't is no loss.
    bool areMissing() const;
    bool isProgramMissing() const; // the edited one, or a part of it
    void requestMissing();
    void forgetMissing() { m_missing.clear(); }
    // Told of each dump that comes. False for the end of a program that lacks something: it doesn't count.
    bool accepts(ZentraEditorMidi::Address block);

private:
    using Address = ZentraEditorMidi::Address;
    struct Entry {
        Address address;
        int type = Bulk::BulkType_None;
    };

    static bool isVoiceOfMulti(const Entry& entry);
    bool see(std::span<const std::uint8_t> message);
    static int weight(const Entry& entry);
    int weightOfQueue() const;
    Entry takeNext();
    bool request(const Entry& entry);
    bool send(ZentraEditorMidi::MessageKind kind, Address address);

    ZentraIMemAPI& m_memAPI;
    CMA::Assistant& m_instrument;
    BDA::BulkDumpAssistant m_dumps;
    CEditorSendBulk m_bridge;

    std::deque<Entry> m_queue;
    std::set<Address, std::greater<>> m_missing;          // a multi before the voices of its parts
    std::map<Address, std::optional<StoredVoice>> m_seen; // until they are asked for otherwise
    int m_totalWeight = 0;
    int m_type = Bulk::BulkType_None; // of the block that was transferred last
    bool m_receiving = true;
};
