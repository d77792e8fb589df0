#pragma once

#include "bulk-dump-assistant/bda/utilities.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace CMA {
class JobReceiver;
class JobTools;
class MessageModelInterface;
class TemporaryCoreModel;
} // namespace CMA
namespace ContSrv {
class Work;
}
namespace EvtSrv {
class EventPortManager;
}

namespace BDA {

class BulkDumpAssistant;
class BulkDumpReceiver;
class BulkExecuterCreator;
class BulkRequestReceiver;
class BulkTable;

// What a message is, or why it isn't taken.
enum BulkMsgType : std::uint32_t {
    BulkMsgType_BulkDump,
    BulkMsgType_BulkRequest,
    BulkMsgType_ParameterChange,
    BulkMsgType_ParameterRequest,
    BulkMsgType_Nibble4,
    BulkMsgType_NotOwnModel,
    BulkMsgType_NotSysEx,
    BulkMsgType_CheckSumError,
    BulkMsgType_DeviceNumberOff,
    BulkMsgType_WrongDeviceNumber,
    BulkMsgType_ReceiveSwitchOff,
    BulkMsgType_BadMessage,
    BulkMsgType_RequestRefused, // a request that wasn't answered, or not in full
};

// Where a message comes from, or what is sent.
enum DevicePortNum : std::uint32_t {
    DevicePort_Instrument = 0, // or the console, for the instrument
    DevicePort_Job = 1,
    DevicePort_Echo = 4,   // a dump that was received, or the notice that it is complete
    DevicePort_Remote = 5, // what belongs to a remote template
    DevicePort_Mirror = 6, // sends dumps that are echoed, and requests that aren't answered
};

// The way out to the instrument. It registers with the assistant, which doesn't own it.
class SONORAK_TARNBDA_EXPORT BulkDumpBridge {
public:
    explicit BulkDumpBridge(BulkDumpAssistant* assistant);
    BulkDumpBridge(const BulkDumpBridge&) = delete;
    BulkDumpBridge& operator=(const BulkDumpBridge&) = delete;
    virtual ~BulkDumpBridge() = default;

    virtual void send(std::span<const std::uint8_t> message, DevicePortNum port) = 0;
};

// Takes bulk dumps, block by block, into the models and the stored contents, and answers bulk requests with
// dumps of them.
//
// A program comes between its header and its footer, and only the footer makes it count. A request ends a
// dump that is being received, so the two must not interleave. What goes on is told in the message model
// CMA::BDA::ModelName. Callers hold the lock of the models during each call.
class SONORAK_TARNBDA_EXPORT BulkDumpAssistant {
public:
    // Adds its jobs, which send the edited programs, to the receivers until it goes.
    BulkDumpAssistant(EvtSrv::EventPortManager* manager, std::vector<CMA::JobReceiver*>* bulkReceivers,
                      CMA::JobTools* tools, ContSrv::Work* work);
    BulkDumpAssistant(const BulkDumpAssistant&) = delete;
    BulkDumpAssistant& operator=(const BulkDumpAssistant&) = delete;
    ~BulkDumpAssistant();

    void registerBDABridge(BulkDumpBridge* bridge);

    BulkMsgType checkBulkDumpMessage(std::span<const std::uint8_t> message) const;
    // Wants to hear of damaged dumps too: stored voices replace others only when none of them stayed damaged.
    BulkMsgType receiveBulkDump(std::span<const std::uint8_t> message, DevicePortNum port);

    // Whether a footer is the only thing that is missing of its program, compared with how it would be sent.
    bool endsWholeProgram(Address footer) const;
    // Whether a program is answered when it is asked for by its header. The voices of some parts don't
    // travel.
    bool travels(Address header) const;
    // Whether a program is refused because nobody edits such a one now.
    bool isOfOtherMode(Address header) const;

    // Sends the program whose header has this middle byte, also while the user lets no bulk dumps in.
    std::uint32_t sendEditedProgram(std::uint8_t mid);

private:
    void receiveDump(std::span<const std::uint8_t> message, DevicePortNum port);
    BulkMsgType answerRequest(std::span<const std::uint8_t> message, DevicePortNum port);
    void refuse(BulkMsgType type, std::span<const std::uint8_t> message);
    void miss(std::span<const std::uint8_t> message);
    void miss(Address address);

    std::uint32_t checkAddress(Address address);
    bool isLoadingOrSaving(const char* message) const;
    void endDump(std::uint16_t message);
    void showMsg(std::uint16_t id);
    void closeMsg();

    CMA::JobTools* m_tools;
    ContSrv::Work* m_work;
    std::vector<CMA::JobReceiver*>* m_bulkReceivers;
    std::unique_ptr<CMA::MessageModelInterface> m_messages;
    std::uint16_t m_shownMessage = 0;
    BulkDumpBridge* m_bridge = nullptr;
    std::unique_ptr<CMA::TemporaryCoreModel> m_temporaryModel;
    std::unique_ptr<BulkExecuterCreator> m_executers;
    std::unique_ptr<BulkTable> m_table;
    std::unique_ptr<BulkDumpReceiver> m_dumpReceiver;
    std::unique_ptr<BulkRequestReceiver> m_requestReceiver;
    std::vector<std::unique_ptr<CMA::JobReceiver>> m_jobs;
};

} // namespace BDA
