/*
 * Receives complete system exclusive messages and sorts them by the maker's byte. The instrument's
 * own messages are checked for device number and model, then passed from their address on to
 * m_systemExclusive, with the group id set so that later steps know who caused the change.
 * Messages with another maker's byte are compared with three universal ones: General MIDI on, the
 * identity request and the master volume. Whatever isn't recognised is dropped and still answered
 * with ModelRes_Success.
 */
#include "cma/assistant/assistant.h"
#include "cma/assistant/contentswork.h"
#include "cma/assistant/systemexclusiveholder.h"
#include "cma/models/coremodel.h"
#include "cma/models/deviceidmanagementtool.h"
#include "cma/tables/elements.h"
#include "cma/tables/messages.h"
#include "cma/updaters/sendmessagetools.h"

#include <algorithm>

namespace CMA {

namespace {

using Message = std::span<const std::uint8_t>;

constexpr std::uint8_t SystemExclusiveBegin = 0xF0;
constexpr std::uint8_t SystemExclusiveEnd = 0xF7;

// Of the instrument's own messages.
constexpr std::size_t AddressOffset = 5;
// Compared with the bytes at offsets 3 and 4, right before the address.
constexpr std::uint8_t ModelIds[][2] = {{0x7F, 0x0D}, {0x7F, 0x0E}};

// Group words of messages that count as the user's edits.
constexpr std::uint16_t GroupWord_Edit = 12;
constexpr std::uint16_t GroupWord_EditAlways = 26; // even while the device number is off

// Universal messages.
constexpr std::uint8_t GmModeOn[] = {0xF0, 0x7E, 0x7F, 0x09, 0x01, 0xF7};
constexpr std::uint8_t IdentityRequest[] = {0xF0, 0x7E, 0x00, 0x06, 0x01, 0xF7}; // for any of sixteen devices
constexpr std::uint8_t MasterVolume[] = {0xF0, 0x7F, 0x7F, 0x04, 0x01, 0x00, 0x00, 0xF7}; // low, high

// The size is tested first, so that the two model bytes exist and at least one byte is left from
// the address on.
bool isForThisInstrument(Message message) {
    return message.size() > AddressOffset && std::ranges::any_of(ModelIds, [&](const auto& id) {
               return message[3] == id[0] && message[4] == id[1];
           });
}

// The third byte holds the device and is left out of the comparison, apart from its upper half,
// which has to be 0: 0x05 passes and 0x10 doesn't. The equal size makes the fixed offsets valid.
bool isIdentityRequest(Message message) {
    return message.size() == std::size(IdentityRequest) && (message[2] & 0xF0) == 0 &&
           std::equal(message.begin(), message.begin() + 2, IdentityRequest) &&
           std::ranges::equal(message.subspan(3), Message(IdentityRequest).subspan(3));
}

// The two bytes of the volume are free; the five before them and the closing F7 have to match.
bool isMasterVolume(Message message) {
    return message.size() == std::size(MasterVolume) && message.back() == SystemExclusiveEnd &&
           std::ranges::equal(message.first(5), Message(MasterVolume).first(5));
}

} // namespace

std::uint32_t Assistant::receiveSystemExclusive(std::uint32_t length, const std::uint8_t* bytes,
                                                std::uint16_t groupWord, std::uint8_t port) {
    const Message message(bytes, length);
    // The length comes first because the next lines read the first two bytes.
    if (length < 2 || message[0] != SystemExclusiveBegin) return ModelSrv::ModelRes_Success;
    if (message[1] != MakerId) return receiveSystemExclusiveOtherThanVeltrix(length, bytes, groupWord, port);
    // Universal messages have already branched off above, so turning the device number off doesn't
    // silence them.
    if (!isEnableDeviceNumber() && groupWord != GroupWord_EditAlways) return ModelSrv::ModelRes_Success;
    if (!isForThisInstrument(message)) return ModelSrv::ModelRes_Success;

    const bool isEdit = groupWord == GroupWord_Edit || groupWord == GroupWord_EditAlways;
    // Both edit words become GroupId_Edit for as long as the message is handled; any other word is
    // kept as it is.
    const GroupIdScope scope(m_groupId, isEdit ? GroupId_Edit : groupWord);
    // The closing F7 stays in this span, since the holder needs it to find the end of the data.
    const auto address = message.subspan(AddressOffset);
    switch (kindOf(message)) {
    case MessageKind::ParameterChange:
        m_systemExclusive->receivedParameterChange(this, address);
        break;
    case MessageKind::ParameterRequest: {
        // Replaces the sender's group while the request is answered; the outer one is back in
        // force after this case.
        const GroupIdScope answer(m_groupId, GroupId_Answer);
        m_systemExclusive->receivedRequest(this, address);
        break;
    }
    case MessageKind::ParameterChangeRequest:
        // This kind is carried out as a change only when it comes over the cable, and then it
        // counts as an edit whatever the outer scope says.
        if (groupWord == GroupWord_Cable) {
            const GroupIdScope edit(m_groupId, GroupId_Edit);
            m_systemExclusive->receivedParameterChange(this, address);
        }
        break;
    default:
        break;
    }
    return ModelSrv::ModelRes_Success;
}

// The length needs no check of its own, as each comparison includes the size of its pattern.
std::uint32_t Assistant::receiveSystemExclusiveOtherThanVeltrix(std::uint32_t length,
                                                                const std::uint8_t* bytes, std::uint16_t,
                                                                std::uint8_t) {
    const Message message(bytes, length);
    if (std::ranges::equal(message, GmModeOn)) {
        changeToGm();
    } else if (isIdentityRequest(message)) {
        // These values are the ones sent if the calls below leave them untouched.
        std::uint8_t clavierType = 0xFF; // unknown
        std::uint8_t version = 0;
        m_work->getClavierType(clavierType);
        m_work->getVersionValue(version);
        m_sendTools->sendIdentityReply(clavierType, version);
    } else if (isMasterVolume(message)) {
        // Only the high byte of the volume is used: F0 7F 7F 04 01 00 64 F7 sets 0x64, which is
        // 100.
        getSystemModel()->system.param8.writeAnyway(SystemParam8::MasterVolume, message[6] & 0x7F);
    }
    return ModelSrv::ModelRes_Success;
}

// Makes the current multi a General MIDI set-up, unless it is being compared with the stored one.
void Assistant::changeToGm() {
    // In any state but multi and demo the message has no effect.
    if (!isStateMulti() && !isStateDemo()) return;
    if (getAdditionalModel()->common.param8.value(ADD::CommonParam8::CompareStateFlag) != 0) return;
    ask(InitMix{.all = true, .gm = true});
    // The master volume is a system parameter, so it is raised to its maximum separately from the
    // request to initialise the mix.
    auto& system = getSystemModel()->system.param8;
    system.write(SystemParam8::MasterVolume, system.getSpec()->maxValue(SystemParam8::MasterVolume));
}

} // namespace CMA
