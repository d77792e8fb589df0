/*
 * Moves blocks of programs and settings between editor and instrument, one step per call. The
 * queue methods turn a type or a bank and program into addresses, and sendNextBulk() or
 * requestNextBulk() takes them from the front. Incoming dumps go through receiveBulk() to the dump
 * assistant, except for voices in m_seen, which are only kept to be looked at. Beside the queue,
 * m_missing holds the programs that were requested: request() enters them, accepts() strikes them
 * off when they are whole, and requestMissing() asks again for the rest.
 */
#include "console/czentrabulkassistant.h"

#include "bulk-dump-assistant/bda/bulkexecuterfiledump.h"
#include "cma/assistant/assistant.h"
#include "console/userswork.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/preferences.h"

#include <algorithm>

using ZentraEditorMidi::Address;
using ZentraEditorMidi::MessageKind;

namespace {

// Marks the end of a transfer, both as an entry in the queue and as the address of the message
// that tells the instrument.
constexpr Address end{0x11, 0x00, 0x00};
// A program travels between a header and a footer, or as one block.
constexpr std::uint8_t headers = 0x0E, footers = 0x0F, wholePrograms = 0x0C, favoriteLists = 0x71;
constexpr std::uint8_t voicesOfMulti = 0x31;
constexpr Address editedMulti{headers, 0x5F, 0x00};

// Blocks that follow each other in the middle or the last byte of their address.
struct Blocks {
    // One row stands for mids * lows blocks. The last byte runs first: three mids and one low from
    // 00 60 00 give 00 60 00, 00 61 00 and 00 62 00.
    int type;
    Address first;
    std::uint8_t mids, lows;
};

// A type may have several rows, and their order is the order of transfer. Mixing gives 1 + 16 + 16
// = 33 blocks, with the edited multi ahead of the voices of its parts.
constexpr Blocks blocks[] = {
    {Bulk::BulkType_Mixing, {0x0E, 0x5F, 0x00}, 1, 1},
    {Bulk::BulkType_Mixing, {0x0E, 0x30, 0x00}, 1, 16},
    {Bulk::BulkType_Mixing, {0x0C, 0x31, 0x00}, 1, 16},
    {Bulk::BulkType_QuickSetups, {0x00, 0x60, 0x00}, 3, 1},
    {Bulk::BulkType_System, {0x00, 0x03, 0x00}, 2, 1},
    {Bulk::BulkType_System, {0x00, 0x20, 0x00}, 2, 1},
    {Bulk::BulkType_System, {0x00, 0x40, 0x00}, 1, 1},
    {Bulk::BulkType_MicroTunings, {0x00, 0x30, 0x00}, 8, 1},
    {Bulk::BulkType_MicroTunings, {0x00, 0x50, 0x00}, 8, 1},
    {Bulk::BulkType_UserBank1, {0x0C, 0x0A, 0x00}, 1, 128},
    {Bulk::BulkType_UserBank1, {0x71, 0x0A, 0x00}, 1, 1},
    {Bulk::BulkType_UserBank2, {0x0C, 0x0B, 0x00}, 1, 128},
    {Bulk::BulkType_UserBank2, {0x71, 0x0B, 0x00}, 1, 1},
    {Bulk::BulkType_UserBank3, {0x0C, 0x0C, 0x00}, 1, 128},
    {Bulk::BulkType_UserBank3, {0x71, 0x0C, 0x00}, 1, 1},
    {Bulk::BulkType_UserBank4, {0x0C, 0x0D, 0x00}, 1, 128},
    {Bulk::BulkType_UserBank4, {0x71, 0x0D, 0x00}, 1, 1},
    {Bulk::BulkType_UserDrum, {0x0C, 0x28, 0x00}, 1, 32},
    {Bulk::BulkType_UserDrum, {0x71, 0x28, 0x00}, 1, 1},
    {Bulk::BulkType_Favorites, {0x71, 0x00, 0x00}, 8, 1},
    {Bulk::BulkType_Favorites, {0x71, 0x09, 0x00}, 1, 1},
    {Bulk::BulkType_Favorites, {0x71, 0x21, 0x00}, 1, 1},
    {Bulk::BulkType_Favorites, {0x71, 0x20, 0x00}, 1, 1},
    {Bulk::BulkType_ArpeggioNames, {0x70, 0x10, 0x00}, 1, 16},
    {Bulk::BulkType_MultiNames, {0x70, 0x30, 0x00}, 1, 1},
};

// All favourites are asked for in this order, each under its own type.
constexpr std::uint8_t favorites[] = {0x00, 0x01, 0x02, 0x03, 0x04, 0x05, 0x06, 0x07,
                                      0x0A, 0x0B, 0x0C, 0x0D, 0x09, 0x21, 0x20, 0x28};

// The banks whose voices are stored one by one.
struct Bank {
    int bank;
    std::uint8_t mid;
    int type;
};
constexpr Bank banks[] = {
    {8, 0x0A, Bulk::BulkType_UserBank1},  {9, 0x0B, Bulk::BulkType_UserBank2},
    {10, 0x0C, Bulk::BulkType_UserBank3}, {11, 0x0D, Bulk::BulkType_UserBank4},
    {15, 0x28, Bulk::BulkType_UserDrum},  {16, 0x31, Bulk::BulkType_MixingVoice},
};

// Bank 9 and program 5 give 0C 0B 05. An unknown bank or a program outside 0 to 127 gives a
// default address, which queueBulkBlock() and requestVoice() turn away with exists().
Address placeOf(int bank, int program) {
    const auto* found = std::ranges::find(banks, bank, &Bank::bank);
    if (found == std::end(banks) || program < 0 || program > 0x7F) return {};
    return {wholePrograms, found->mid, static_cast<std::uint8_t>(program)};
}

// With which its voices and favourites travel.
int typeOfBank(std::uint8_t mid) {
    // A middle byte that belongs to no bank, such as 0x03, counts as Favorites. The list of all
    // favourites relies on that.
    const auto* bank = std::ranges::find(banks, mid, &Bank::mid);
    return bank == std::end(banks) ? int(Bulk::BulkType_Favorites) : bank->type;
}

// The instrument answers an end marker like a block.
bool endsWithMarker(int type) {
    constexpr int without[] = {Bulk::BulkType_QuickSetups, Bulk::BulkType_AllFavorites,
                               Bulk::BulkType_ArpeggioNames, Bulk::BulkType_MultiNames};
    return std::ranges::count(without, type) == 0;
}

// These blocks are treated apart: they weigh less, one that gets no answer is passed over in
// sending, and requests for them don't end a step.
bool isVoiceOfPart(Address address) {
    return address.high == headers && address.mid == 0x30;
}

} // namespace

void CEditorSendBulk::send(std::span<const std::uint8_t> message, BDA::DevicePortNum) {
    // There is no result to return, so a failure is remembered until takeSuccess() reads it. One
    // failed message among several is enough.
    if (m_memAPI.MAPI_writeMIDI(message.data(), static_cast<int>(message.size())) < 0) m_isSent = false;
}

CZentraBulkAssistant::CZentraBulkAssistant(EvtSrv::EventPortManager& manager, CMA::Assistant& instrument,
                                           ZentraIMemAPI& memAPI)
    : m_memAPI(memAPI), m_instrument(instrument),
      m_dumps(&manager, instrument.getBulkReceiver(), instrument.getJobTools(), instrument.getWork()),
      m_bridge(m_dumps, memAPI) {}

// Appends the blocks of a type to what is queued already. False if the type has none; then neither
// a marker is added nor the total changed.
bool CZentraBulkAssistant::queueBulkType(int type) {
    const auto before = m_queue.size();
    if (type == Bulk::BulkType_Voice) {
        const bool isDrum = m_memAPI.get(kVoiceCommon::kType) == 1;
        m_queue.push_back({{0x0E, static_cast<std::uint8_t>(isDrum ? 0x2F : 0x0F), 0x00}, type});
    } else if (type == Bulk::BulkType_AllFavorites) {
        for (const auto mid : favorites) m_queue.push_back({{0x71, mid, 0x00}, typeOfBank(mid)});
    } else {
        for (const auto& [listed, first, mids, lows] : blocks) {
            for (int i = 0; listed == type && i < mids * lows; ++i)
                m_queue.push_back({{first.high, static_cast<std::uint8_t>(first.mid + i / lows),
                                    static_cast<std::uint8_t>(first.low + i % lows)},
                                   type});
        }
    }
    if (m_queue.size() == before) return false;
    if (endsWithMarker(type)) m_queue.push_back({end});
    m_totalWeight = weightOfQueue();
    return true;
}

bool CZentraBulkAssistant::queueBulkBlock(int bank, int program) {
    const Address place = placeOf(bank, program);
    if (!place.exists()) return false;
    // Each voice that a multi has of its own counts at once, as another multi may be chosen meanwhile.
    if (place.mid != voicesOfMulti)
        std::erase_if(m_queue, [](const Entry& entry) { return entry.address == end; });
    // Two voices of bank 8 leave voice, voice, end in an empty queue, since the first marker was
    // removed. Two of bank 16 leave voice, end, voice, end.
    m_queue.push_back({place, typeOfBank(place.mid)});
    m_queue.push_back({end});
    m_totalWeight = weightOfQueue();
    return true;
}

void CZentraBulkAssistant::leaveVoicesOfMulti() {
    const auto left = std::erase_if(m_queue, [](const Entry& entry) {
        return entry.address.high == wholePrograms && entry.address.mid == voicesOfMulti;
    });
    // For an empty queue the new total would be 0, and bulkProgress() would fall from 100 to 0.
    if (left > 0) m_totalWeight = weightOfQueue(); // else a transfer may be about to end
}

void CZentraBulkAssistant::queueLook(int bank, int program) {
    const Address place = placeOf(bank, program);
    // The key without a value means that the voice is awaited. An earlier result is dropped, so
    // seen() can't return an old one.
    m_seen[place].reset();
    // Without a type, which tells sendNextBulk() and request() that this entry is only a look.
    m_queue.push_back({place});
    m_totalWeight = weightOfQueue();
}

// Gives nothing both for a voice that was never asked for and for one that hasn't come yet.
std::optional<CZentraBulkAssistant::StoredVoice> CZentraBulkAssistant::seen(int bank, int program) const {
    const auto found = m_seen.find(placeOf(bank, program));
    return found == m_seen.end() ? std::nullopt : found->second;
}

bool CZentraBulkAssistant::isVoiceOfMulti(const Entry& entry) {
    // The type matters: the same voices queued singly by queueBulkBlock() are of type MixingVoice
    // and do get sent.
    return entry.type == Bulk::BulkType_Mixing && entry.address.high == wholePrograms;
}

int CZentraBulkAssistant::weight(const Entry& entry) {
    // A whole Mixing transfer weighs 10 for the multi, 16 for the voices of the parts, 160 for the
    // stored voices and 10 for the marker, 196 together. Once the multi is taken, progress is 10 *
    // 100 / 196 = 5.
    return isVoiceOfPart(entry.address) ? 1 : 10;
}

int CZentraBulkAssistant::weightOfQueue() const {
    int sum = 0;
    for (const auto& entry : m_queue) sum += weight(entry);
    return sum;
}

int CZentraBulkAssistant::bulkProgress() const {
    if (m_totalWeight == 0) return 0;
    return m_queue.empty() ? 100 : (m_totalWeight - weightOfQueue()) * 100 / m_totalWeight;
}

// m_seen is kept, so a voice that was asked for as a look still doesn't reach the editor if it
// comes after this.
void CZentraBulkAssistant::clearBulkQueue() {
    m_queue.clear();
    m_missing.clear();
    m_totalWeight = 0;
    m_receiving = true;
}

// The queue mustn't be empty. A change of type is announced once, not for each block; a marker
// sets m_type to None, so the same type is announced again after it.
CZentraBulkAssistant::Entry CZentraBulkAssistant::takeNext() {
    const Entry entry = m_queue.front();
    m_queue.pop_front();
    if (std::exchange(m_type, entry.type) != entry.type && entry.type != Bulk::BulkType_MixingVoice &&
        entry.type != Bulk::BulkType_None)
        m_memAPI.face()->emitBulkTypeChange(static_cast<Bulk::BulkType>(entry.type));
    return entry;
}

bool CZentraBulkAssistant::send(MessageKind kind, Address address) {
    return m_memAPI.sendToInstrument(kind, address) >= 0;
}

// The dumps are those that the instrument would get if it asked for them.
bool CZentraBulkAssistant::sendNextBulk() {
    while (!m_queue.empty()) {
        m_receiving = false;
        const Entry entry = takeNext();
        // The instrument would store them with the multi that it has selected.
        if (isVoiceOfMulti(entry)) continue;
        const auto address = entry.address;
        if (address == end) return sendBulkEnd();
        if (entry.type == Bulk::BulkType_None) continue; // it is only looked at
        const auto device = m_memAPI.preference(Preferences::deviceNumber);
        if (!device) return false;
        // Clears a failure left by earlier messages, so that the call below tells only of this
        // block.
        m_bridge.takeSuccess();
        // Builds the request that the instrument would send. The dump assistant answers it through
        // m_bridge, which passes the messages on to the instrument.
        const auto request = ZentraEditorMidi::makeMessage(MessageKind::BulkDumpRequest, *device, address);
        const bool isAnswered =
            m_dumps.receiveBulkDump(request, BDA::DevicePort_Instrument) == BDA::BulkMsgType_BulkRequest;
        // Some parts play voices that don't travel.
        if (isAnswered || !isVoiceOfPart(address)) return isAnswered && m_bridge.takeSuccess();
    }
    // With the type reset, the next transfer announces its type even if it is the same as before.
    m_type = Bulk::BulkType_None;
    return false;
}

// The voices of the parts are asked for together with what follows them.
bool CZentraBulkAssistant::requestNextBulk() {
    m_receiving = true;
    while (!m_queue.empty()) {
        const Entry entry = takeNext();
        // The marker is only of use in sending, so it is passed over without ending the step.
        if (entry.address == end) continue;
        const bool isSent = request(entry);
        // For Mixing, the first call asks for the multi alone, the second for the 16 voices of the
        // parts and the first stored voice, and later calls for one stored voice each.
        if (!isSent || !isVoiceOfPart(entry.address)) return isSent;
    }
    m_type = Bulk::BulkType_None;
    return false;
}

void CZentraBulkAssistant::requestVoice(int bank, int program) {
    const Address place = placeOf(bank, program);
    // Goes past the queue, so progress and the announced type stay as they are.
    if (place.exists()) request({place, typeOfBank(place.mid)});
}

bool CZentraBulkAssistant::request(const Entry& entry) {
    const auto [address, type] = entry;
    // A real request ends the look at this address. Otherwise receiveBulk() would keep the answer
    // from the editor.
    if (type != Bulk::BulkType_None) m_seen.erase(address);
    // Only programs are tracked. Settings, names and lists of favourites never count as missing
    // through a request.
    if (address.high == headers || address.high == wholePrograms) m_missing.insert(address);
    return send(MessageKind::BulkDumpRequest, address);
}

bool CZentraBulkAssistant::sendBulkEnd() {
    return send(MessageKind::BulkDump, end);
}

bool CZentraBulkAssistant::areMissing() const {
    // A voice of a part counts only if it travels, as no dump may ever come for the others.
    return std::ranges::any_of(
        m_missing, [&](Address program) { return !isVoiceOfPart(program) || m_dumps.travels(program); });
}

bool CZentraBulkAssistant::isProgramMissing() const {
    return std::ranges::any_of(m_missing, [](Address program) { return program.high == headers; });
}

void CZentraBulkAssistant::requestMissing() {
    // A multi that comes brings its stored voices.
    for (std::uint8_t part = 0; m_missing.contains(editedMulti) && part < ZentraIMemAPI::partCount; ++part)
        m_missing.insert({headers, 0x30, part});
    // The addresses stay in the set until accepts() removes them, so this can be repeated for what
    // still doesn't come.
    for (const auto address : m_missing) send(MessageKind::BulkDumpRequest, address);
}

bool CZentraBulkAssistant::accepts(Address block) {
    // A program in one block is complete as soon as that block is there.
    if (block.high == wholePrograms) m_missing.erase(block);
    if (block.high != footers) return true;
    // Header and footer differ only in the first byte: the footer 0F 5F 00 closes the program 0E
    // 5F 00.
    const Address program{headers, block.mid, block.low};
    // Only the footer settles whether all blocks have come. An incomplete program is entered as
    // missing even if nobody asked for it, unless it belongs to another mode.
    const bool isWhole = m_dumps.endsWholeProgram(block);
    if (isWhole)
        m_missing.erase(program);
    else if (!m_dumps.isOfOtherMode(program))
        m_missing.insert(program);
    return isWhole;
}

// A voice that is only looked at replaces none in the editor, however late it comes.
bool CZentraBulkAssistant::see(std::span<const std::uint8_t> message) {
    const auto dump = message.subspan(BDA::BulkDump_Data, message.size() - BDA::BulkDump_Frame);
    std::vector<std::uint8_t> name, data;
    // The check sum is tested first, so content is read only from an intact message. After a
    // failure the voice stays as it was in m_seen.
    if (!BDA::Utility::isCorrectCheckSum(message) ||
        !BDA::BulkExecuterFileDump::readContent(dump, name, data))
        return false;
    // Both are copied into byte arrays of their own, since the vectors end with this call.
    m_seen[ZentraEditorMidi::dumpedBlock(message)] = {QByteArrayView(name).toByteArray(),
                                                      QByteArrayView(data).toByteArray()};
    return true;
}

bool CZentraBulkAssistant::receiveBulk(std::span<const std::uint8_t> message) {
    // Has to come before the dump assistant sees the message, which would take the voice into the
    // editor.
    if (m_seen.contains(ZentraEditorMidi::dumpedBlock(message))) return see(message);
    const bool isSynchronising = m_memAPI.usersWork().isSynchronising();
    const ExchangeScope exchange(m_memAPI, isSynchronising || m_memAPI.isReading());
    const bool isTaken =
        m_dumps.receiveBulkDump(message, BDA::DevicePort_Instrument) == BDA::BulkMsgType_BulkDump;
    // Favourites aren't in the models, which tell of other changes.
    const bool hasFavorites = ZentraEditorMidi::dumpedBlock(message).high == favoriteLists;
    // During a synchronisation, favourites that arrive don't count as an edit.
    if (isTaken && hasFavorites && !isSynchronising) m_memAPI.markEdited();
    return isTaken;
}
