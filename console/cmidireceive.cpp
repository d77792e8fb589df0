#include "console/cmidireceive.h"

#include "bulk-dump-assistant/bda/utilities.h"
#include "cma/tables/messages.h"
#include "console/cidentityrequest.h"
#include "console/csyncmanager.h"
#include "console/czentrabulkassistant.h"
#include "console/parameternames.h"
#include "console/userswork.h"
#include "console/waitingtime.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "contsrv/voicenumbers.h"
#include "contsrv/work.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/preferences.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <utility>

using namespace ZentraEditorMidi;
namespace Messages = CMA::Messages;

namespace {

constexpr std::uint8_t parts = 16;
constexpr int allParts = -1;
constexpr int userBankSelectMsb = 63;

constexpr Address fileDumpEnd{0x11, 0x00, 0x00};

bool isAlive(Address address) {
    return address == Messages::Alive || address == Messages::Presence;
}

// The system's blocks 00 mm 00.
bool isSystemBlock(Address block) {
    constexpr std::uint8_t mids[] = {0x20, 0x21, 0x03, 0x04, 0x40, 0x60, 0x61, 0x62};
    return block.high == 0x00 && block.low == 0x00 &&
           ((block.mid & 0xF8) == 0x30 || (block.mid & 0xF8) == 0x50 ||
            std::ranges::count(mids, block.mid) > 0);
}

// The last block that the instrument sends for a request.
bool isReply(const Message& message) {
    const auto block = dumpedBlock(message);
    const bool isFooter = block.high == 0x0F && message.size() == BDA::BulkDump_Frame;
    return block.high == 0x0C || block.high == 0x71 || isFooter || isSystemBlock(block);
}

// A setting of the instrument, or which multi it has.
bool isState(Address address) {
    constexpr Address addresses[] = {Messages::PartSolo, Messages::PartMute, Messages::EffectBypass,
                                     Messages::MultiNumber, Messages::AssignableSwitches};
    return address.high == 0x00 || std::ranges::count(addresses, address) > 0;
}

// The bank or the program of a part's voice.
bool selectsVoiceOfPart(Address address) {
    return address.high == 0x37 && address.low >= 0x01 && address.low <= 0x03;
}

// The program comes after its bank.
bool loadsVoice(Address address) {
    return address == Messages::VoiceProgram || (address.high == 0x37 && address.low == 0x03);
}

// One request brings those of all parts.
bool isOfAllParts(Address address) {
    return address == Messages::AssignableSwitches || address == Messages::PartMute;
}

// Which part is selected, muted or solo: another multi ends that, after it has told its number.
bool isOfParts(Address address) {
    return address == Messages::PartMute || address == Messages::PartSolo ||
           address == Messages::SelectedPart;
}

std::int64_t now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

// Voices that are marked as edited stay so, whatever is loaded while it lives. It needs the memory's lock.
class KeptVoiceMarks {
public:
    explicit KeptVoiceMarks(ZentraIMemAPI& memAPI) : m_memAPI(memAPI) {
        for (int part = 0; part < parts; ++part) m_marks[part] = memAPI.get(kEditFlag::kVoice.at(part)) != 0;
    }
    ~KeptVoiceMarks() {
        for (int part = 0; part < parts; ++part)
            if (m_marks[part]) m_memAPI.set(kEditFlag::kVoice.at(part), 1);
    }
    KeptVoiceMarks(const KeptVoiceMarks&) = delete;
    KeptVoiceMarks& operator=(const KeptVoiceMarks&) = delete;

private:
    ZentraIMemAPI& m_memAPI;
    std::array<bool, parts> m_marks;
};

} // namespace

CMidiReceive::CMidiReceive(ZentraIMemAPI& memAPI, ZentraQObject& face)
    : m_memAPI(memAPI), m_face(face), m_preThread([this](const Message& message) { preReceive(message); }),
      m_thread([this](const Message& message) { handleMessage(message); },
               [this] {
                   if (!m_isWithinProgram) endFileDumps();
               }) {
    moveToThread(face.thread());
    connect(&face, &ZentraQObject::bulkEnd, this, &CMidiReceive::bulkEnded);
    const auto noteVoice = [this] {
        if (m_thread.isCurrent()) m_hasChangedVoice = true;
    };
    connect(&face, &ZentraQObject::voiceChanged, this, noteVoice, Qt::DirectConnection);
}

void CMidiReceive::post(Message message) {
    const bool isForModels = !isAlive(changedParameter(message));
    if (message[0] == 0xF0) m_preThread.post(message);
    if (isForModels) m_thread.post(std::move(message));
}

void CMidiReceive::whenQuiet(QObject& receiver, std::function<void(bool)> call) {
    m_thread.whenQuiet([=, this, &receiver] { findMissing(Search::Begins, receiver, call); });
}

// The last ones may be on their way still. What has been lost on it is asked for once more.
void CMidiReceive::findMissing(Search search, QObject& receiver, const std::function<void(bool)>& call) {
    endFileDumps();
    bool isWhole;
    {
        const MemAPILock lock(m_memAPI);
        auto& bulk = m_memAPI.assistant()->bulk();
        isWhole = !bulk.areMissing();
        if (isWhole || search == Search::AskedForAgain)
            bulk.forgetMissing();
        else if (search == Search::MayStillCome)
            bulk.requestMissing();
    }
    if (isWhole || search == Search::AskedForAgain) {
        QMetaObject::invokeMethod(
            &receiver, [=] { call(isWhole); }, Qt::QueuedConnection);
        return;
    }
    const auto next = search == Search::Begins ? Search::MayStillCome : Search::AskedForAgain;
    m_thread.whenSilent([=, this, &receiver] { findMissing(next, receiver, call); });
}

// Nobody else asks again for what comes without a transfer.
void CMidiReceive::fetchAgain() {
    if (m_fetchesAgain.exchange(true)) return;
    whenQuiet(*this, [this](bool isWhole) {
        m_fetchesAgain = false;
        if (!isWhole && m_memAPI.isSynchronised()) m_face.goOffline();
    });
}

void CMidiReceive::stop() {
    m_thread.stop();
    m_preThread.stop();
}

void CMidiReceive::setExpectedReplyNum(int number) {
    const MemAPILock lock(m_memAPI);
    m_expectedReplies = number;
    m_receivedReplies = 0;
}

void CMidiReceive::expectAnswer(Address address) {
    const MemAPILock lock(m_memAPI);
    m_asked[address] = isOfAllParts(address) && !m_memAPI.isVoiceMode() ? parts : 1;
}

bool CMidiReceive::isAsked(Address address) {
    const MemAPILock lock(m_memAPI);
    return m_asked.contains(address);
}

bool CMidiReceive::takeAnswer(Address address) {
    const auto asked = m_asked.find(address);
    if (asked == m_asked.end()) return false;
    if (--asked->second == 0) m_asked.erase(asked);
    return true;
}

void CMidiReceive::modeSent(int mode) {
    m_sentMode = mode;
    m_modeSent = now();
}

void CMidiReceive::parametersSynchronised() {
    m_synchronised = now();
}

void CMidiReceive::documentChanges() {
    {
        const MemAPILock lock(m_memAPI);
        m_dropsPrograms = true;
        m_pendingRefreshes.clear();
        m_isMultiChosen = false;
        auto& bulk = m_memAPI.assistant()->bulk();
        bulk.forgetMissing();
        // Stored programs that have come belong to the document that goes.
        if (const auto device = m_memAPI.preference(Preferences::deviceNumber))
            bulk.receiveBulk(makeMessage(MessageKind::BulkDump, *device, fileDumpEnd));
    }
    endRefresh(false);
    m_thread.whenSilent([this] {
        const MemAPILock lock(m_memAPI);
        m_dropsPrograms = false;
    });
}

bool CMidiReceive::isOwnDevice(const Message& message) const {
    return message.size() >= 4 && message[0] == 0xF0 && message[1] == CMA::MakerId &&
           message.back() == 0xF7 && m_memAPI.preference(Preferences::deviceNumber) == (message[2] & 0x0F);
}

// What the console reads by itself doesn't count: the player goes on meanwhile.
bool CMidiReceive::isTransferring() const {
    return m_face.isBulkTransmitting() && !m_memAPI.isReading();
}

void CMidiReceive::preReceive(const Message& message) {
    if (!isOwnDevice(message)) return;
    m_face.startHeartBeatTimer();
    if (isAlive(changedParameter(message)))
        receiveAlive();
    else if (isReply(message))
        countReply(true);
}

void CMidiReceive::receiveAlive() {
    auto* identity = m_memAPI.identityRequest();
    if (!identity) return;
    bool wasOffline;
    {
        const MemAPILock lock(m_memAPI);
        wasOffline = m_memAPI.get(kEditorState::kOnline) == OnlineState::Offline;
        if (wasOffline) {
            m_memAPI.instrumentReturns();
            m_memAPI.usersWork().setModeIsShared(false);
            m_memAPI.set(kEditorState::kOnline, OnlineState::Found);
        }
    }
    const auto autoStart = m_memAPI.preference(Preferences::startsAtOnce);
    if (wasOffline && autoStart && !identity->awaitsInstrument()) {
        // At a port that can't send, one attempt after the other would fail.
        const bool isReached =
            m_memAPI.sendToInstrument(MessageKind::ParameterRequest, Messages::Mode) == S_OK;
        m_memAPI.startOnlineSync(isReached && *autoStart != 0, false);
    }
    identity->instrumentSeen();
}

// Dumps bring the next request, acknowledgements the next dump. What answers an earlier transfer of the other
// direction doesn't count.
void CMidiReceive::countReply(bool isDump) {
    const MemAPILock lock(m_memAPI);
    if (m_memAPI.assistant()->bulk().isBulkReceiving() != isDump || ++m_receivedReplies != m_expectedReplies)
        return;
    if (isDump)
        m_memAPI.receiveQueuedBulk();
    else
        m_memAPI.sendQueuedBulk();
}

void CMidiReceive::handleMessage(const Message& message) {
    if (message[0] != 0xF0) return handleNote(message);
    auto* identity = m_memAPI.identityRequest();
    if (identity && identity->checkIdentityReply(message)) return;

    const auto address = changedParameter(message);
    const auto data = address.exists() ? Data(message).subspan(8, message.size() - 9) : Data();
    if (isOwnDevice(message)) {
        dispatch(message, address, data);
        if (address.exists() && !isLevel(address) && !isOfParts(address))
            m_lastChanges = {address, m_lastChanges[0]};
    }
    // The steps back belong to the voice that was there before.
    if (std::exchange(m_hasChangedVoice, false)) m_memAPI.MAPI_flushUndoBuffers();
    if (!data.empty()) emit parameterChangeReceive(address, data[0]);
}

void CMidiReceive::handleNote(const Message& message) {
    const int channel = message[0] & 0x0F;
    if ((message[0] & 0xF0) == 0x90 && message[2] > 0)
        m_face.emitNoteOn(channel, message[1], message[2]);
    else
        m_face.emitNoteOff(channel, message[1], message[2]);
}

void CMidiReceive::dispatch(const Message& message, Address address, Data data) {
    if (isBulkAcknowledge(message)) return countReply(false);
    if (const auto block = dumpedBlock(message); block.exists()) return receiveDump(message, block);
    if (choosesMulti(address)) m_memAPI.leaveVoicesOfMulti();
    if (isOverruled(address, data)) return;

    const bool isTransferring = this->isTransferring();
    // What the player does counts as soon as both ends have his program, whatever else still comes.
    const bool isOnline = m_memAPI.isSynchronised() || m_memAPI.autoSyncManager()->hasProgram();
    if (isTransferring && address == Messages::CompareState && !data.empty() && data[0] == 1)
        QMetaObject::invokeMethod(m_memAPI.autoSyncManager(), &CAutoSyncManager::instrumentCompares);
    if (address == Messages::Mode || address == Messages::ModeNotice) {
        if (!data.empty()) receiveMode(data[0]);
    } else if (address == Messages::QuickSetup && (isOnline || isTransferring)) {
        if (!data.empty()) m_memAPI.set(kEditorState::kSelectQuickSetup, data[0] + 1);
    } else if (address == Messages::TempoSource) {
        if (!data.empty()) m_memAPI.set(kEditorState::kTempoInternalExternal, data[0]);
    } else if (isAsked(address)) {
        receiveByModels(message);
    } else if (isOnline) {
        receiveOnline(message, address, data);
    } else if (isTransferring && isState(address)) {
        receiveByModels(message);
    } else if (address == Messages::VoiceStored && data.size() >= 3) {
        m_memAPI.usersWork().storedAtInstrument(userBankSelectMsb << 16 | data[1] << 8 | data[2]);
    }
}

// Until the edited program is in the instrument, it takes the place of what is chosen there. The editor
// doesn't take the choice, nor the number of a multi: the user stores his own by default, and not over
// another one.
bool CMidiReceive::isOverruled(Address address, Data data) {
    if (!m_memAPI.isProgramGoing()) return false;
    const bool choosesMulti = this->choosesMulti(address);
    const bool ofPart = selectsVoiceOfPart(address);
    if (!choosesMulti && !ofPart && address.high != Messages::VoiceProgram.high)
        return address == Messages::MultiNumber;
    auto own = kMultiPartVoice::kBankSelectMsb.at(ofPart ? address.mid : 0);
    own.param += ofPart ? address.low - 1 : address.low;
    const bool isSame = !choosesMulti && !data.empty() && data[0] == m_memAPI.get(own);
    // The same voice, chosen again, takes the place of the edited one, too. The editor's own choice comes
    // back once, and so does the voice of another arpeggio.
    const MemAPILock lock(m_memAPI);
    const bool isEcho = isSame && (!loadsVoice(address) || takeAnswer(address) ||
                                   (ofPart && !m_memAPI.voiceSelectTimerExpired(address.mid)));
    if (!isEcho) m_memAPI.repeatProgram();
    return true;
}

// Its number comes right before. After a store, that is the number of the stored one.
bool CMidiReceive::choosesMulti(Address address) const {
    return address == Messages::MultiChanged && m_lastChanges[0] == Messages::MultiNumber &&
           m_lastChanges[1] != Messages::MultiStored;
}

void CMidiReceive::receiveOnline(const Message& message, Address address, Data data) {
    const bool isEcho = now() - m_synchronised < waitingTime(3000).count();
    if (address == Messages::CompareState) {
        if (!data.empty() && m_memAPI.isSynchronised()) emit m_face.selfCompare(data[0] == 1);
    } else if (address.high == 0x71) {
        if (receiveByModels(message)) m_memAPI.markEdited();
    } else if (isLevel(address)) {
        if (data.size() >= 2) emit m_face.meterLevelReceived(address, data[0] | data[1] << 8);
    } else if (address == Messages::MixingVoiceCopied) {
        programEdited(Bulk::BulkType_Mixing);
    } else if (choosesMulti(address)) {
        multiChosen();
    } else if (address == Messages::MultiChanged) {
        if (!isEcho) programEdited(Bulk::BulkType_Mixing);
    } else if (address == Messages::VoiceChanged) {
        if (!isEcho) programEdited(Bulk::BulkType_Voice);
    } else if (address == Messages::VoiceStored) {
        receiveVoiceSelect(message, data);
    } else {
        if (address == Messages::MultiStored) {
            m_memAPI.sendVoicesOfMulti();
            m_memAPI.wakeStoreWaiter();
            requestRefresh(Bulk::BulkType_MultiNames);
            multiStored();
        }
        if (!loadsVoice(address)) {
            receiveByModels(message);
            return;
        }
        const int part = address == Messages::VoiceProgram ? 0 : address.mid;
        if (part >= parts || !m_memAPI.voiceSelectTimerExpired(part)) return;
        const bool isOwnChoice = m_memAPI.isSelectingVoice(part);
        receiveByModels(message);
        voiceChosen(part, isOwnChoice);
    }
}

// What was edited in the one before is given up.
void CMidiReceive::multiChosen() {
    {
        const MemAPILock lock(m_memAPI);
        m_isMultiChosen = true;
        m_memAPI.markEdited();
        m_memAPI.set(kEditFlag::kMulti, 0);
        for (int part = 0; part < parts; ++part) m_memAPI.set(kEditFlag::kVoice.at(part), 0);
        m_memAPI.usersWork().chosen(UsersWork::Multi);
    }
    requestRefresh(Bulk::BulkType_Mixing);
    m_memAPI.wakeMultiWaiter();
}

// Once the document was saved or opened, the multi stays the user's own: another one of the instrument's
// would take its place there. So does one with voices that the instrument hasn't stored. What the editor has
// in a bank that it hasn't read tells nothing of them.
void CMidiReceive::multiStored() {
    const MemAPILock lock(m_memAPI);
    m_memAPI.set(kEditFlag::kMulti, 0);
    if (!m_face.isFreshDocument() || m_memAPI.isProgramGoing() || m_memAPI.isComparing()) return;
    UsersWork& work = m_memAPI.usersWork();
    for (int part = 0; part < parts; ++part) {
        const std::uint32_t voice = m_memAPI.voiceOfPart(part);
        const bool isStored = work.isForeign(voice) ? m_memAPI.get(kEditFlag::kVoice.at(part)) == 0
                                                    : m_memAPI.isVoiceStored(part) && !work.isOwnVoice(voice);
        if (!isStored) return;
    }
    work.stored(UsersWork::Multi);
}

// The models have loaded the editor's voice from that place. The end of a comparison sends the program
// anyway.
void CMidiReceive::voiceChosen(int part, bool isOwnChoice) {
    if (m_memAPI.isVoiceMode()) m_memAPI.usersWork().chosen(UsersWork::SingleVoice);
    if (!isOwnChoice && !m_memAPI.isComparing()) m_memAPI.voiceChosen(m_memAPI.voiceOfPart(part), true);
}

// Something was copied, initialised or recalled at the panel.
void CMidiReceive::programEdited(int bulkType) {
    const bool isVoice = bulkType == Bulk::BulkType_Voice;
    {
        const MemAPILock lock(m_memAPI);
        m_memAPI.markEdited();
        m_memAPI.set(isVoice ? kEditFlag::kVoice : kEditFlag::kMulti, 1);
        m_memAPI.usersWork().edited(isVoice ? UsersWork::SingleVoice : UsersWork::Multi);
    }
    requestRefresh(bulkType);
}

// The player has stored the voice of a part, and chosen it there: part, bank and program. Nothing goes back.
void CMidiReceive::receiveVoiceSelect(const Message& message, Data data) {
    if (data.size() < 3 || data[0] >= parts) return;
    storeFileDumps(); // what was there before may have come just now
    const bool isHere = !isProgramComing();
    if (!isHere || m_memAPI.isProgramDue() || m_memAPI.mayStoredEffectsDiffer())
        readStoredVoice(data[1], data[2]);
    if (!isHere) return readProgram();
    if (!receiveByModels(message)) return;
    const SuspendedMidiOutput suspended(m_memAPI);
    m_memAPI.sendPartVoiceSelect(data[0], userBankSelectMsb, data[1], data[2], true, false);
    emit m_face.voiceStored(data[0]);
}

// The editor can't know what the player has stored there.
void CMidiReceive::readStoredVoice(int lsb, int program) {
    int bank = 0;
    m_memAPI.bankIndexFromBankSelect(userBankSelectMsb, lsb, bank);
    {
        const MemAPILock lock(m_memAPI);
        m_memAPI.assistant()->bulk().requestVoice(bank, program);
    }
    if (!isTransferring()) fetchAgain(); // a transfer waits for all that was asked for
}

void CMidiReceive::receiveMode(int mode) {
    const bool isTransferring = m_face.isBulkTransmitting();
    const bool isKnown = EditorMode::isKnown(mode);
    if (!isKnown) programLeft();
    {
        constexpr int longestAnswer = 1000;
        const MemAPILock lock(m_memAPI);
        const bool isAwaited = m_sentMode >= 0 && now() - m_modeSent < longestAnswer;
        if (isKnown && isAwaited && mode != m_sentMode) return;
        m_sentMode = -1;
        m_memAPI.set(kEditorState::kModeOnHardwareSide, mode);
        if (m_memAPI.get(kEditorState::kOnline) != OnlineState::Synchronised && !isTransferring) return;
        // First, or the editor would tell the instrument of the mode that it follows.
        if (!isKnown || !isTransferring) m_memAPI.set(kEditorState::kOnline, OnlineState::Found);
        if (isKnown && mode != m_memAPI.get(kEditorState::kMode)) m_face.modeLeft();
        if (isKnown) m_memAPI.set(kEditorState::kMode, mode);
        if (isKnown && !isTransferring) m_memAPI.setOfferDue();
    }
    m_memAPI.endProgramSelects(); // they were for the other mode
    if (!isKnown) return m_face.emitCancelCompare();
    if (isTransferring) return;
    m_memAPI.usersWork().setModeIsShared(true);
    m_memAPI.startOnlineSync(false, false);
}

// For a mode that the editor doesn't know. When it comes back, it has what was stored.
void CMidiReceive::programLeft() {
    if (m_memAPI.isProgramGoing()) return m_memAPI.repeatProgram();
    if (m_memAPI.autoSyncManager()->hasProgram()) readProgram();
}

// The editor hasn't got yet what the instrument plays.
bool CMidiReceive::isProgramComing() {
    const MemAPILock lock(m_memAPI);
    const auto isProgram = [](int type) {
        return type == Bulk::BulkType_Mixing || type == Bulk::BulkType_Voice;
    };
    return (m_refreshing && isProgram(*m_refreshing)) || std::ranges::any_of(m_pendingRefreshes, isProgram) ||
           m_memAPI.assistant()->bulk().isProgramMissing();
}

void CMidiReceive::readProgram() {
    requestRefresh(m_memAPI.isVoiceMode() ? Bulk::BulkType_Voice : Bulk::BulkType_Mixing);
}

bool CMidiReceive::receiveByModels(const Message& message) {
    const MemAPILock lock(m_memAPI);
    if (m_dropsPrograms) return false;
    auto& assistant = *m_memAPI.assistant();
    const auto address = changedParameter(message);
    const bool isAnswer = takeAnswer(address);
    const ExchangeScope answer(m_memAPI, isAnswer);
    const bool isTaken = assistant.receiveSysEx(message);
    if (isTaken && !isAnswer && m_memAPI.isProgramGoing()) m_turned.insert(address);
    // Whatever number the multi has at the instrument, its mixing voices are those of the first one here.
    if (address == Messages::MultiNumber || address == Messages::MultiStored) {
        assistant.work()->setCurrentMultiNumber(ContSrv::ContType_Multi, 0);
        m_memAPI.usersWork().multiNumbered();
    }
    return isTaken;
}

void CMidiReceive::receiveDump(const Message& message, Address block) {
    m_isWithinProgram = block.high == 0x0E || (m_isWithinProgram && block.high != 0x0F && block.high != 0x0C);
    const bool isSound = BDA::Utility::isCorrectCheckSum(message);
    if (!isSound) m_face.emitBulkError(Bulk::Error::CheckSum);
    const Address list{block.high, block.mid, 0};
    if (list == Address{0x70, 0x30, 0x00} || list == Address{0x70, 0x10, 0x00}) {
        if (!isSound) return;
        const Data names = Data(message).subspan(BDA::BulkDump_Data, message.size() - BDA::BulkDump_Frame);
        if (!receiveNames(block, names)) return m_face.emitBulkError(Bulk::Error::General);
        return countReply(true);
    }

    // An end that replaces all mixing voices would remove those that endFileDumps() has stored already.
    const bool replaces = block == Address{0x11, 0x01, 0x00};
    {
        const MemAPILock lock(m_memAPI);
        if (m_dropsPrograms) return;
        auto& bulk = m_memAPI.assistant()->bulk();
        if (!bulk.accepts(block)) {
            if (!m_face.isBulkTransmitting()) fetchAgain();
            return;
        }
        std::optional<KeptVoiceMarks> marks;
        if (m_refreshing) marks.emplace(m_memAPI);
        const bool updates = m_memAPI.MAPI_isUpdatesEnabled();
        if (updates) m_memAPI.MAPI_setUpdatesEnabled(false);
        // Damaged blocks, too: their program isn't stored without them.
        const bool taken = bulk.receiveBulk(
            replaces ? makeMessage(MessageKind::BulkDump, message[2], fileDumpEnd) : message);
        if (updates) m_memAPI.MAPI_setUpdatesEnabled(true);
        if (!taken && isSound && m_face.isBulkTransmitting()) m_face.emitBulkError(Bulk::Error::General);
    }
    if (block == Address{0x0F, 0x0F, 0x00} || block == Address{0x0F, 0x2F, 0x00} ||
        block == Address{0x0F, 0x5F, 0x00})
        receiveEditedProgram(allParts);
    else if (list == Address{0x0F, 0x30, 0x00} && block.low < parts)
        receiveEditedProgram(block.low);
    if (block.high == 0x0C) m_hasFileDumps = true;
}

// Has come: the whole, or the voice of a part.
void CMidiReceive::receiveEditedProgram(int part) {
    bool isAnother;
    {
        const MemAPILock lock(m_memAPI);
        isAnother = !m_refreshing || (part == allParts && m_readsChosenMulti);
    }
    if (isAnother)
        m_memAPI.editedProgramReceived(part);
    else
        m_memAPI.editedProgramReread(part);
}

// 70 30 00: 128 names of multis, 20 characters each. 70 10 nn: 16 names of arpeggios, 28 characters each.
bool CMidiReceive::receiveNames(Address block, Data data) {
    const bool ofMultis = block.mid == 0x30;
    const std::size_t count = ofMultis ? 128 : 16;
    const std::size_t length = ofMultis ? 20 : 28;
    if (data.size() < count * length || (!ofMultis && block.low >= 16)) return false;

    const MemAPILock lock(m_memAPI);
    auto& assistant = *m_memAPI.assistant();
    for (std::size_t i = 0; i < count; ++i) {
        const auto* text = reinterpret_cast<const char*>(data.data()) + i * length;
        const auto name = QString::fromLatin1(text, static_cast<qsizetype>(strnlen(text, length)));
        const bool last = i == count - 1;
        if (ofMultis)
            assistant.setMultiName(static_cast<int>(i), name, last);
        else
            assistant.setUserArpeggioName(static_cast<int>(block.low * count + i), name, last);
    }
    return true;
}

// Stored programs count from the end marker on, which is not asked for. It would end any other program that
// is coming, and takes a while, so it waits for all that were.
void CMidiReceive::endFileDumps() {
    if (!m_hasFileDumps) return;
    const MemAPILock lock(m_memAPI);
    if (!m_memAPI.assistant()->bulk().areMissing()) storeFileDumps();
}

void CMidiReceive::storeFileDumps() {
    const auto device = m_memAPI.preference(Preferences::deviceNumber);
    const MemAPILock lock(m_memAPI);
    if (std::exchange(m_hasFileDumps, false) && device)
        m_memAPI.assistant()->bulk().receiveBulk(makeMessage(MessageKind::BulkDump, *device, fileDumpEnd));
}

// Something was changed at the instrument.
void CMidiReceive::requestRefresh(int bulkType) {
    {
        const MemAPILock lock(m_memAPI);
        m_pendingRefreshes.insert(bulkType);
    }
    refresh();
}

void CMidiReceive::refresh() {
    int bulkType;
    {
        const MemAPILock lock(m_memAPI);
        // The program of the other mode comes when the editor gets there.
        m_pendingRefreshes.erase(m_memAPI.isVoiceMode() ? Bulk::BulkType_Mixing : Bulk::BulkType_Voice);
        if (m_memAPI.isVoiceMode()) m_isMultiChosen = false;
        if (m_refreshing || !m_memAPI.isReady() || m_memAPI.isStartAwaited()) return;
        if (!m_memAPI.isSynchronised()) { // the next synchronisation brings it
            m_pendingRefreshes.clear();
            m_isMultiChosen = false;
        }
        if (m_pendingRefreshes.empty() || !m_memAPI.beginTransfer(this)) return;
        bulkType = m_pendingRefreshes.extract(m_pendingRefreshes.begin()).value();
        m_refreshing = bulkType;
        m_readsChosenMulti = bulkType == Bulk::BulkType_Mixing && std::exchange(m_isMultiChosen, false);
        m_memAPI.MAPI_setUpdatesEnabled(false);
    }
    emit m_face.waitBulk(true);
    const bool isQueued = succeeded(m_memAPI.queueBulkType(bulkType));
    leaveVoicesOfMulti();
    if (isQueued && succeeded(m_memAPI.receiveQueuedBulk())) return;
    emit m_face.waitBulk(false);
    endRefresh(false);
}

// The editor keeps those that the instrument may not have, unless another multi was chosen.
void CMidiReceive::leaveVoicesOfMulti() {
    const MemAPILock lock(m_memAPI);
    if (!m_readsChosenMulti && m_memAPI.usersWork().mayDiffer(ContSrv::MixingVoiceAliases.first))
        m_memAPI.assistant()->bulk().leaveVoicesOfMulti();
}

bool CMidiReceive::isMultiDue() {
    const MemAPILock lock(m_memAPI);
    return m_isMultiChosen;
}

void CMidiReceive::programChanged() {
    if (m_refreshing && !m_thread.isCurrent()) m_pendingRefreshes.insert(*m_refreshing);
}

void CMidiReceive::bulkEnded(bool ok) {
    {
        const MemAPILock lock(m_memAPI);
        if (!m_refreshing) return;
    }
    whenQuiet(*this, [=, this](bool isWhole) { endRefresh(ok && isWhole); });
}

// Without what has changed at the instrument, the editor isn't in step any longer.
void CMidiReceive::endRefresh(bool ok) {
    {
        const MemAPILock lock(m_memAPI);
        const auto bulkType = std::exchange(m_refreshing, std::nullopt);
        if (!bulkType) return;
        // What has changed meanwhile is read anew, and may be the reason.
        const bool isReadAnew = m_pendingRefreshes.contains(*bulkType);
        if (m_readsChosenMulti && ok) {
            m_memAPI.usersWork().setVoicesOfMultiShared(true);
            m_memAPI.usersWork().programRead();
        }
        if (m_readsChosenMulti && !ok && isReadAnew) m_isMultiChosen = true;
        ok = ok || isReadAnew;
        m_memAPI.MAPI_setUpdatesEnabled(true);
    }
    if (!ok && m_memAPI.isSynchronised()) m_face.goOffline();
    // Programs reset them on their way.
    if (ok) {
        expectAnswer(Messages::AssignableSwitches);
        m_memAPI.sendToInstrument(MessageKind::ParameterRequest, Messages::AssignableSwitches);
    }
    m_memAPI.stopBulk();
    m_memAPI.endTransfer(this);
}

void CMidiReceive::resendTurned() {
    const MemAPILock lock(m_memAPI);
    if (m_memAPI.isProgramGoing()) return;
    if (m_turned.contains(Messages::PartMute)) m_turned.insert(Messages::PartSolo); // which that ends
    for (const auto address : std::exchange(m_turned, {})) m_memAPI.resendParameter(address);
}
