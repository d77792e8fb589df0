/*
 * Sorts incoming messages by kind, takes dumps into the models or answers requests, and tells the
 * progress through a message model. receiveBulkDump starts with checkBulkDumpMessage and by its
 * answer goes on to receiveDump, answerRequest or refuse. The first two ask checkAddress whether
 * the current mode allows the address before any data moves. They share the header kept by the
 * table, which endDump resets, and m_shownMessage, by which closeMsg knows what progress to
 * finish. sendEditedProgram puts a request of its own through the same path, so a job meets the
 * same checks as the instrument.
 */
#include "bulk-dump-assistant/bda/bulkdumpassistant.h"
#include "base/ydebug.h"
#include "bulk-dump-assistant/bda/bulkexecutercontrol.h"
#include "bulk-dump-assistant/bda/jobbulkbda.h"
#include "bulk-dump-assistant/bda/receiver.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/additionalparametermodel.h"
#include "cma/models/deviceidmanagementtool.h"
#include "cma/models/groupidmanagementtool.h"
#include "cma/models/messagemodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "cma/tables/messages.h"
#include "contsrv/work.h"
#include "syssrv/utilsrv/thread.h"

#include <algorithm>
#include <optional>

namespace BDA {

namespace {

using CMA::MessageKind;

// Progress, which the next number closes, and errors.
enum Message : std::uint16_t {
    // Ids up to Message_Sending count as progress, and closeMsg ends them with the next number: 1
    // with 2, 11 with 12, 13 with 14. Those closing numbers must stay free, and a new error has to
    // lie above 13.
    Message_None = 0,
    Message_Storing = 1,
    Message_Receiving = 11,
    Message_Sending = 13,
    Message_CheckSumError = 40,
    Message_ReceiveSwitchOff = 41,
    Message_DeviceNumberOff = 42,
    Message_WrongDeviceNumber = 43,
    Message_Error = 44,
    Message_WrongMode = 45,
    Message_MixingVoicesFull = 46,
};

// Lets the calling thread give way to all others, where the system lets a thread come back from that.
class CallerThread {
public:
    // Attaching comes first because policy and priority are set through m_thread; the destructor
    // goes the other way round and detaches last.
    CallerThread() {
        m_thread.attach();
        m_thread.change(UtilSrv::PolicyType_Normal, UtilSrv::PriorityType_Lowest, 0);
    }
    CallerThread(const CallerThread&) = delete;
    CallerThread& operator=(const CallerThread&) = delete;
    ~CallerThread() {
        m_thread.change(UtilSrv::PolicyType_Normal, UtilSrv::PriorityType_Normal, 0);
        m_thread.detach();
    }

private:
    UtilSrv::Thread m_thread;
};

CMA::ModelParams<std::uint8_t>& systemParameters(CMA::JobTools& tools) {
    return tools.getSystemModel()->system.param8;
}

// Lets bulk dumps and requests in.
class BulkReceiveScope {
public:
    explicit BulkReceiveScope(CMA::JobTools& tools)
        : m_parameters(systemParameters(tools)),
          m_saved(m_parameters.value(CMA::SystemParam8::BulkReceiveSwitch)) {
        m_parameters.write(CMA::SystemParam8::BulkReceiveSwitch, 1);
    }
    BulkReceiveScope(const BulkReceiveScope&) = delete;
    BulkReceiveScope& operator=(const BulkReceiveScope&) = delete;
    ~BulkReceiveScope() { m_parameters.write(CMA::SystemParam8::BulkReceiveSwitch, m_saved); }

private:
    // Has to stay ahead of m_saved, whose initial value is read through this reference.
    CMA::ModelParams<std::uint8_t>& m_parameters;
    std::uint8_t m_saved;
};

// Tells whether a dump completes something that goes to the stored contents: the end of a file
// dump, or the footer of a program that isn't an edited one. An address without a program gives
// false.
bool isStored(Address address) {
    if (address.high == Address_FileDumpEnd) return true;
    const auto* program = findProgram(address);
    return address.high == Address_Footer && program && !program->isEdited();
}

} // namespace

// Runs before the derived bridge is constructed, so registering may keep the pointer but must not
// call send, which is still pure virtual here.
BulkDumpBridge::BulkDumpBridge(BulkDumpAssistant* assistant) {
    assistant->registerBDABridge(this);
}

// The members are built in the order of their declaration, and later ones hold on to earlier ones:
// the executers use the temporary model, the table uses the executers, and both receivers use the
// table. Reordering them in the class would hand out objects that don't exist yet.
BulkDumpAssistant::BulkDumpAssistant(EvtSrv::EventPortManager* manager,
                                     std::vector<CMA::JobReceiver*>* bulkReceivers, CMA::JobTools* tools,
                                     ContSrv::Work* work)
    : m_tools(tools), m_work(work), m_bulkReceivers(bulkReceivers),
      m_messages(std::make_unique<CMA::MessageModelInterface>(manager, CMA::BDA::ModelName, false)),
      m_temporaryModel(tools->createTemporaryModel()),
      m_executers(std::make_unique<BulkExecuterCreator>(tools, m_temporaryModel.get(), work)),
      m_table(std::make_unique<BulkTable>(*m_executers, tools)),
      m_dumpReceiver(std::make_unique<BulkDumpReceiver>(*m_table, *tools)),
      m_requestReceiver(std::make_unique<BulkRequestReceiver>(*m_table, *tools)) {
    constexpr std::pair<std::uint32_t, std::uint8_t> editedPrograms[] = {
        {CMA::EvtTyp_JobNormalVoiceBulk, 0x0F}, {CMA::EvtTyp_JobDrumVoiceBulk, 0x2F},
        {CMA::EvtTyp_JobPerfBulk, 0x4F},        {CMA::EvtTyp_JobMixBulk, 0x5F},
        {CMA::EvtTyp_JobMasterBulk, 0x7F},
    };
    for (const auto& [eventType, headerMid] : editedPrograms)
        m_jobs.push_back(std::make_unique<JobBulkBDA>(*this, eventType, headerMid));
    // The list gets plain pointers while m_jobs keeps the ownership, so the destructor has to take
    // them out before the jobs go.
    for (const auto& job : m_jobs) m_bulkReceivers->push_back(job.get());
}

BulkDumpAssistant::~BulkDumpAssistant() {
    for (const auto& job : m_jobs) std::erase(*m_bulkReceivers, job.get());
}

void BulkDumpAssistant::registerBDABridge(BulkDumpBridge* bridge) {
    m_bridge = bridge;
    m_dumpReceiver->setBridge(bridge);
    m_requestReceiver->setBridge(bridge);
}

// The order of the checks decides which answer a message with several defects gets. The device
// number comes before the kind, so parameter messages for another device are turned away too. The
// receive switch comes after the shape, so a misshapen dump is a bad message even while the switch
// is off.
BulkMsgType BulkDumpAssistant::checkBulkDumpMessage(std::span<const std::uint8_t> message) const {
    if (message.empty()) return BulkMsgType_NotOwnModel;
    if (message[0] != 0xF0) return BulkMsgType_NotSysEx;
    if (message.size() < BulkRequest_Size || message[1] != CMA::MakerId) return BulkMsgType_NotOwnModel;
    // Passes 7F 0D in the fourth and fifth byte, or 0E in the fifth whatever the fourth is.
    if (!(message[3] == 0x7F && message[4] == 0x0D) && message[4] != 0x0E) return BulkMsgType_NotOwnModel;

    std::uint8_t unused;
    const auto device = Utility::getDeviceNumber(*m_tools, unused);
    if (device == CMA::DeviceIdManagementTool::Off) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("Device Number is set to [OFF]... so can't send SysExc.\n");
        return BulkMsgType_DeviceNumberOff;
    }
    // The low four bits of the status byte carry the device: a status ending in 2 is refused when
    // the device number is 3, unless that is set to All.
    if (device != CMA::DeviceIdManagementTool::All && (message[2] & 0x0F) != device) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("Wrong Device Number... so can't send SysExc. Utility DevNum=[%d], "
                                "Message Dev Num=[%d]\n",
                                device, message[2] & 0x0F);
        return BulkMsgType_WrongDeviceNumber;
    }

    const auto kind = CMA::kindOf(message);
    if (kind == MessageKind::ParameterChange) return BulkMsgType_ParameterChange;
    if (kind == MessageKind::ParameterRequest) return BulkMsgType_ParameterRequest;
    if (kind == MessageKind::ParameterChangeRequest) return BulkMsgType_Nibble4;
    // A dump may be longer than its bare frame, but a request must have exactly its size. A kind
    // not handled so far ends up as a bad message.
    const bool isSound = kind == MessageKind::BulkDump
                             ? message.size() >= BulkDump_Frame
                             : kind == MessageKind::BulkDumpRequest && message.size() == BulkRequest_Size;
    if (!isSound) return BulkMsgType_BadMessage;
    if (systemParameters(*m_tools).value(CMA::SystemParam8::BulkReceiveSwitch) == 0) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("Receive Bulk Sw is OFF !!!\n");
        return BulkMsgType_ReceiveSwitchOff;
    }
    // Requests leave here because they carry no check sum.
    if (kind == MessageKind::BulkDumpRequest) return BulkMsgType_BulkRequest;
    if (Utility::isCorrectCheckSum(message)) return BulkMsgType_BulkDump;
    const auto address = addressAt(message, BulkDump_Address);
    dumpErrorPlace();
    BSTD::YDebug::dumpError("Check Sum Error!: Address=[%02x,%02x,%02x], Received Check Sum=[ 0x%02x ], "
                            "Correct Check Sum=[ 0x%02x ]\n",
                            address.high, address.mid, address.low, message[message.size() - 2],
                            Utility::calcCheckSum(message));
    return BulkMsgType_CheckSumError;
}

// The result tells what a dump was, not whether the models took it: one that receiveDump turns
// down still comes back as BulkMsgType_BulkDump. A request can come back as refused.
BulkMsgType BulkDumpAssistant::receiveBulkDump(std::span<const std::uint8_t> message, DevicePortNum port) {
    const auto type = checkBulkDumpMessage(message);
    if (type == BulkMsgType_BulkRequest) return answerRequest(message, port);
    if (type == BulkMsgType_BulkDump)
        receiveDump(message, port);
    else
        refuse(type, message);
    return type;
}

void BulkDumpAssistant::receiveDump(std::span<const std::uint8_t> message, DevicePortNum port) {
    constexpr std::uint32_t complete =
        BDAInfo_FooterDone | BDAInfo_FileDumpDone | BDAInfo_EditorDone | BDAInfo_SystemDone;
    const auto address = addressAt(message, BulkDump_Address);
    auto& state = m_executers->state();
    const auto check = checkAddress(address);
    // Neither an error nor a success: the dump is dropped without a message, and a program under
    // way keeps its header.
    if (check == BDAInfo_Skip) return;
    if (isError(check) || isLoadingOrSaving("error : can't receive bulk while loding/saving file !\n")) {
        miss(address);
        m_table->resetHeader();
        return;
    }

    // A dump sent again clears its earlier failure first; if it fails once more, miss below puts
    // it back.
    state.missingFileDumps.erase(address);
    const bool stores = isStored(address);
    showMsg(stores ? Message_Storing : Message_Receiving);
    std::uint32_t result;
    {
        // The inner braces end the silent group and the low priority before the result is told.
        const CMA::GroupIdScope silent(m_tools->getGroupIdTool(), CMA::GroupId_Silent);
        std::optional<CallerThread> givingWay;
        if (stores) givingWay.emplace();
        result = m_dumpReceiver->receiveBulkDump(message, port);
    }
    // A header that was taken has its program listed in toCome, and each later block that succeeds
    // strikes out its own address.
    if (!isError(result) && address.high == Address_Header)
        m_table->listProgram(state.toCome);
    else if (!isError(result))
        std::erase(state.toCome, address);
    else
        miss(address);
    // A block that wasn't found only closes its progress, and the program may go on. Other errors
    // reset the header. A block in the middle of an edited program leaves Message_Receiving open,
    // so the next one first posts 12 and then 11 again.
    if (isError(result) && !isError(result, BDAErr_NotFoundBlock))
        endDump(isError(result, BDAErr_MixingVoiceOverflow) ? Message_MixingVoicesFull : Message_Error);
    else if (!isError(result) && (result & complete))
        endDump(Message_None);
    else if (isError(result) || stores)
        closeMsg();
    if (m_bridge && (port == DevicePort_Job || port == DevicePort_Mirror))
        m_bridge->send(message, DevicePort_Echo);
}

BulkMsgType BulkDumpAssistant::answerRequest(std::span<const std::uint8_t> message, DevicePortNum port) {
    // Checked even for the mirror port, so a wrong mode is still shown there. BDAInfo_Skip is no
    // error, so such a request is passed on to the receiver.
    const bool isRefused = isError(checkAddress(addressAt(message, BulkRequest_Address)));
    if (!isRefused && port == DevicePort_Mirror) return BulkMsgType_BulkRequest;
    if (isRefused || isLoadingOrSaving("error : can't receive bulk while loading/saving file !\n")) {
        m_table->resetHeader();
        return BulkMsgType_RequestRefused;
    }
    showMsg(Message_Sending);
    const auto result = m_requestReceiver->receiveBulkRequest(message, port);
    endDump(isError(result) ? Message_Error : Message_None);
    // Any result but 0 counts as not answered in full, even one that is no error and so showed
    // none.
    return result == 0 ? BulkMsgType_BulkRequest : BulkMsgType_RequestRefused;
}

void BulkDumpAssistant::refuse(BulkMsgType type, std::span<const std::uint8_t> message) {
    // The instrument asks again and again whether the editor is there.
    const auto isPresenceRequest = [&] {
        // For such a request both device number cases do nothing, since endDump would repeat the
        // message each time and break off a dump under way.
        return CMA::kindOf(message) == MessageKind::ParameterRequest &&
               addressAt(message, BulkRequest_Address) == CMA::Messages::Presence;
    };
    switch (type) {
    case BulkMsgType_CheckSumError:
        // Only the damaged block is noted. The header stays, so the blocks after it are still
        // taken.
        miss(message);
        return showMsg(Message_CheckSumError);
    case BulkMsgType_DeviceNumberOff:
        return isPresenceRequest() ? void() : endDump(Message_DeviceNumberOff);
    case BulkMsgType_WrongDeviceNumber:
        return isPresenceRequest() ? void() : endDump(Message_WrongDeviceNumber);
    case BulkMsgType_ReceiveSwitchOff:
        miss(message);
        return endDump(Message_ReceiveSwitchOff);
    case BulkMsgType_BadMessage:
        miss(message);
        dumpErrorPlace();
        BSTD::YDebug::dumpError("ERROR: Bulk Dump Msg receiving error!\n");
        return endDump(Message_Error);
    default:
        return;
    }
}

void BulkDumpAssistant::miss(std::span<const std::uint8_t> message) {
    if (CMA::kindOf(message) != MessageKind::BulkDump) return;
    // One that is cut before its address may have been any file dump.
    const auto address = message.size() >= BulkDump_Data ? addressAt(message, BulkDump_Address)
                                                         : Address{Address_FileDump, 0xFF, 0xFF};
    // No data byte of a well-formed message reaches 0xFF, so the substitute address matches no
    // later dump and receiveDump can't strike it out.
    miss(address);
}

void BulkDumpAssistant::miss(Address address) {
    if (address.high == Address_FileDump) m_executers->state().missingFileDumps.insert(address);
}

bool BulkDumpAssistant::endsWholeProgram(Address footer) const {
    return m_executers->state().endsWholeProgram(footer);
}

bool BulkDumpAssistant::travels(Address header) const {
    return m_table->blocksBehind(header).has_value();
}

bool BulkDumpAssistant::isOfOtherMode(Address header) const {
    // Other refusals, such as a wrong voice type, give false. Unlike checkAddress, this shows no
    // message.
    return m_tools->checkBulkCtrlTarget(header.mid, header.low) == CMA::JOB::Result_CurrentStateError;
}

std::uint32_t BulkDumpAssistant::checkAddress(Address address) {
    using namespace CMA::JOB;
    struct Refusal {
        std::uint32_t result;
        const char* text;
        Message message;
    };
    constexpr Refusal refusals[] = {
        {Result_CurrentStateError, "error : mode error...!\n", Message_WrongMode},
        {Result_VoiceTypeError, "error : voice type error...!\n", Message_WrongMode},
        {Result_EditCompareModeError, "error : edit/compare error...!\n", Message_None},
        {Result_SampleAuditionError, "error : sample audition error...!\n", Message_None},
        {Result_MixingVoiceFullError, "error : mixing voice full !\n", Message_MixingVoicesFull},
    };
    const auto result = m_tools->checkModeForReceivedSysExBulk(m_temporaryModel.get(), address.high,
                                                               address.mid, address.low);
    if (result == Result_Success) return 0;
    if (result == Result_UnknownError) return BDAInfo_Skip;
    dumpErrorPlace();
    // Rows with Message_None only reach the debug output; a result without a row is shown as a
    // general error.
    const auto* refusal = std::ranges::find(refusals, result, &Refusal::result);
    if (refusal == std::end(refusals)) {
        BSTD::YDebug::dumpError("error : unknown jobTools check result ! [ JOB::Result = %d ]\n", result);
        showMsg(Message_Error);
    } else {
        BSTD::YDebug::dumpError("%s", refusal->text);
        if (refusal->message) showMsg(refusal->message);
    }
    return BDAErr_Error;
}

bool BulkDumpAssistant::isLoadingOrSaving(const char* message) const {
    if (m_work->getLoadSaveFlag() == 0) return false;
    dumpErrorPlace();
    BSTD::YDebug::dumpError("%s", message);
    return true;
}

// With Message_None it finishes the progress: after Message_Sending it posts 14. With an error it
// posts 14 and then the error.
void BulkDumpAssistant::endDump(std::uint16_t message) {
    if (message)
        showMsg(message);
    else
        closeMsg();
    m_table->resetHeader();
}

void BulkDumpAssistant::showMsg(std::uint16_t id) {
    closeMsg();
    // Set back before the id goes out, so that no earlier result stands there when the message
    // appears.
    if (id == Message_Storing)
        m_tools->getAdditionalModel()->dialogResult.param8.write(CMA::ADD::DialogResultParam8::Execute, 0);
    m_messages->setId(id);
    m_shownMessage = id;
}

void BulkDumpAssistant::closeMsg() {
    const bool isProgress = m_shownMessage && m_shownMessage <= Message_Sending;
    if (isProgress) m_messages->setId(m_shownMessage + 1);
    m_shownMessage = Message_None;
}

std::uint32_t BulkDumpAssistant::sendEditedProgram(std::uint8_t mid) {
    std::uint8_t device;
    if (Utility::getDeviceNumber(*m_tools, device) == CMA::DeviceIdManagementTool::Off) {
        // Written directly, past showMsg, so progress that is being shown stays open.
        m_messages->setId(Message_DeviceNumberOff);
        return CMA::JOB::Result_UnknownError;
    }
    const std::uint8_t request[] = {0xF0, CMA::MakerId, CMA::statusByte(MessageKind::BulkDumpRequest, device),
                                    0x7F, 0x0D,         Address_Header,
                                    mid,  0x00,         0xF7};
    // Must stand before the call, or a switch that is off would have checkBulkDumpMessage refuse
    // this request as well.
    const BulkReceiveScope scope(*m_tools);
    if (receiveBulkDump(request, DevicePort_Job) == BulkMsgType_BulkRequest) return CMA::JOB::Result_Success;
    dumpErrorPlace();
    BSTD::YDebug::dumpError("Job Bulk Error !!!\n");
    return CMA::JOB::Result_UnknownError;
}

} // namespace BDA
