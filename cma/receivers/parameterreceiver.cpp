/*
 * Applies a parameter change received at a system exclusive address to the models, and answers a
 * request for one parameter. Both ways go through withTarget, which looks the address up, checks
 * the data size and the current mode, and finds the leaf that holds the value. The type of that
 * leaf then picks the overload of receive or answer: text, insertion switches or numeric
 * parameters. Bank select bytes are the exception in that they wait outside the models until a
 * program number comes.
 */
#include "cma/receivers/parameterreceiver.h"

#include "cma/models/bankselectmanagementtool.h"
#include "cma/models/coremodel.h"
#include "cma/models/jobresults.h"
#include "cma/models/parameterlists.h"
#include "cma/tables/elements.h"
#include "cma/updaters/instrumentlink.h"
#include "cma/updaters/sendmessagetools.h"

#include <algorithm>
#include <cstring>
#include <limits>

namespace CMA {

namespace {

using enum ParameterList;

// What an address stands for in the current mode.
struct Target {
    const BlockField& field() const { return *place.field; }
    bool isText() const { return std::holds_alternative<TextLeaf*>(leaf); }
    // Of the parameter in its list, or the character in the text.
    std::uint16_t index() const {
        // Numbers count in whole values, texts in characters. For a field at byte 16 that begins
        // with parameter 3 and takes 2 bytes each, byte 20 gives 3 + 4 / 2 = 5; in a text at byte
        // 16 it is character 4.
        const auto offset = place.byte - field().byte;
        return static_cast<std::uint16_t>(isText() ? offset
                                                   : field().parameter + offset / field().encoding.bytes);
    }

    // A reference, so a target must not outlive the place that withTarget keeps for the length of
    // the operation.
    const ParameterPlace& place;
    std::uint8_t number;
    ListLeaf leaf;
};

// The mode has the program, and the part plays such a voice.
bool hasProgram(const InstrumentLink& link, Program program) {
    // The mode is checked first, so the voice of the receiving part is looked at in voice and
    // multi mode alone.
    const auto playsVoice = [&](std::uint8_t type) {
        return (link.mode.isStateVoice() || link.mode.isStateMulti()) &&
               link.models.getVoiceModel(link.receivePart())->getVoiceType() == type;
    };
    switch (program) {
    case Program::Master:
        return link.mode.isStateMaster();
    case Program::Performance:
        return link.mode.isStatePerformance();
    case Program::Multi:
        return link.mode.isStateMulti();
    case Program::NormalVoice:
        return playsVoice(VoiceParameterModel::NormalVoice);
    case Program::DrumVoice:
        return playsVoice(VoiceParameterModel::DrumVoice);
    // The remaining programs aren't bound to a mode.
    default:
        return true;
    }
}

// The number of data bytes; 0 where no parameter begins.
std::size_t dataSizeAt(const ParameterPlace& place) {
    const auto& field = *place.field;
    // Unsigned on purpose: a byte ahead of the field would turn into a huge offset, so the one
    // comparison with the size refuses both sides.
    const auto offset = static_cast<std::uint32_t>(place.byte - field.byte);
    if (field.travels == Travels::InDumps || offset >= field.size()) return 0;
    // Texts are received one character at a time, except for the remote controller's id, which
    // goes by the bytes of its encoding as numbers do.
    const std::uint32_t size =
        field.encoding.isText() && field.list != RemoteControllerId ? 1 : field.encoding.bytes;
    // With 2 bytes per value, offset 4 begins a value and gives 2, while offset 3 lies inside one
    // and gives 0.
    return offset % size == 0 ? size : 0;
}

template <typename Operation>
std::uint32_t withTarget(const InstrumentLink& link, SysExAddress address, std::uint8_t voicePart,
                         Operation operation) {
    std::uint8_t number = 0;
    const auto place = findAddress(address, number);
    // An address that isn't found has no block, and then the field must not be touched. It ends
    // like one inside a value, with nothing done.
    const auto dataSize = place.block ? dataSizeAt(place) : 0;
    if (dataSize == 0) return JOB::Result_DoNothing;
    const auto program = place.block->program;
    // In voice mode, lists that belong to multis otherwise are received at addresses of the voice.
    const bool isForVoiceMode = isVoice(program) && place.field->list < VoiceName;
    // A known address in the wrong mode is an error, unlike an unknown one. The test for voice
    // mode compares list numbers, so it relies on the lists shared with multis standing ahead of
    // VoiceName in the enumeration.
    if (!hasProgram(link, program) || (isForVoiceMode && !link.mode.isStateVoice()))
        return JOB::Result_CurrentStateError;
    // Only the lists of voices are looked up by part here; for others the number found with the
    // address does the choosing.
    const auto part = isVoice(program) ? voicePart : std::uint8_t{0};
    return operation(Target{place, number, findList(place.field->list, link.models, part, number)}, dataSize);
}

std::uint32_t receive(const InstrumentLink&, const Target& target, TextLeaf& leaf,
                      std::span<const std::uint8_t> data) {
    constexpr std::size_t LongestText = 32;
    char text[LongestText] = {};
    if (target.field().list == RemoteControllerId) {
        // The id comes whole, so the old text isn't read first.
        std::ranges::copy(data, text);
    } else {
        // Character by character. One that would leave a gap behind the text is dropped.
        leaf.getFromServer(text, ModelSrv::ModelPartIndex_All, leaf.getRoot(), false);
        const auto list = target.field().list;
        const bool keepsColons =
            list == MicroTuningName || list == QuickSetupName || list == RemoteControllerName;
        const char character = data[0] == ':' && !keepsColons ? ' ' : static_cast<char>(data[0]);
        // With "Pad" in place, index 1 replaces a letter, index 3 appends one and index 5 is
        // dropped. A dropped character still ends in success.
        if (target.index() <= strnlen(text, LongestText)) text[target.index()] = character;
    }
    // Clears what lies behind the first zero. A zero received at index 2 of "Piano" leaves "Pi",
    // with no old letters after it.
    std::fill(text + strnlen(text, LongestText), std::end(text), '\0');
    leaf.setToServer(text, ModelSrv::ModelPartIndex_All, leaf.getRoot(), true);
    return JOB::Result_Success;
}

// Of all parts, whatever the mode. Those that go off leave their room to those that go on.
std::uint32_t receive(const InstrumentLink& link, const Target& target,
                      const CMA::InsertionSwitches& switches, std::span<const std::uint8_t> data) {
    const auto value = target.field().encoding.valueIn(data);
    {
        const GroupIdScope scope(link.context, GroupId_Silent);
        auto& multi = *link.models.getMultiModel();
        // All switches go off before the new ones are set; otherwise a part could be refused for
        // the sake of one that is about to go off.
        multi.insertionSwitchAllOff();
        switches.setParts(value, multi.getPartSum());
    }
    // Comes after the silent scope has ended, so this write is made under the group that was set
    // before.
    switches.setAudioInput(value);
    return JOB::Result_Success;
}

// A bank select counts when its program number arrives.
std::uint32_t receivePartVoice(const InstrumentLink& link, const Target& target, std::uint8_t value) {
    // The tool outlasts the message and holds both bank bytes between calls, one tool for each
    // part.
    auto& bankSelect = link.bankSelects.parts[target.number];
    if (target.index() == MultiPartVoice::BankSelectMsb) bankSelect.setMsb(value);
    if (target.index() == MultiPartVoice::BankSelectLsb) bankSelect.setLsb(value);
    if (target.index() != MultiPartVoice::ProgramNumber) return JOB::Result_Success;

    auto& part = *link.models.getMultiModel()->parts.getElement(target.number);
    // Selecting comes before the index is read, because the limit below is that of the new bank.
    // With 32 programs in it, a received 40 becomes 31.
    bankSelect.selectBank(part.voice, ProgramBanks::ofVoices(true));
    const auto bank = part.programs(true).currentBankSelectIndx();
    part.voice.writeAnyway(MultiPartVoice::ProgramNumber,
                           std::min<std::uint8_t>(value, voiceProgramNumberSum[bank] - 1));
    return JOB::Result_Success;
}

// The parts of a performance can't refuse some messages.
bool isAlwaysOn(const Target& target, std::uint16_t index) {
    using namespace MultiPartParam8;
    // Takes the index separately from the target, since one received byte can hold several
    // parameters and each has to be asked about by itself.
    return target.place.block->program == Program::Performance && target.field().list == Part &&
           (index == ReceiveBankSelect || index == ReceiveProgramChange || index == ReceivePan);
}

// The model corrects what is out of range.
template <typename T>
std::uint32_t receive(const InstrumentLink& link, const Target& target, ModelParams<T>& leaf,
                      std::span<const std::uint8_t> data) {
    // Program and bank bytes depend on one another and can't be written singly like the rest.
    if (target.field().list == PartVoice) return receivePartVoice(link, target, data[0]);
    const auto write = [&](const BlockField& field, std::uint16_t index) {
        constexpr std::uint32_t maximum = std::numeric_limits<T>::max();
        // Each field takes its own bits from the same data. The result is cut to the largest value
        // of T before the cast: for 8 bits, 300 becomes 255 instead of wrapping to 44.
        const auto value = isAlwaysOn(target, index) ? 1 : field.encoding.valueIn(data);
        leaf.writeAnyway(index, static_cast<T>(std::min(value, maximum)));
    };
    const auto shared = sharedFields(*target.place.block, target.field());
    // A field that shares its bytes with no other may span several parameters, so the index comes
    // from the address. Fields that share them are each written at their own first parameter.
    if (shared.size() == 1) {
        write(target.field(), target.index());
        return JOB::Result_Success;
    }
    {
        // No more than one message leaves for all of them.
        const GroupIdScope scope(link.context, GroupId_Silent);
        // All but the last are written silently. Of three fields, two go in here and the third
        // follows outside the scope, by which time the model already has the others.
        for (const auto& field : shared.first(shared.size() - 1)) write(field, field.parameter);
    }
    write(shared.back(), shared.back().parameter);
    return JOB::Result_Success;
}

std::uint32_t answer(const InstrumentLink& link, const Target& target, TextLeaf& leaf, SysExAddress address) {
    char text[32] = {};
    // The whole text is fetched, though the address asks for one character of it.
    leaf.getFromServer(text, ModelSrv::ModelPartIndex_All, leaf.getRoot(), false);
    if (target.field().list == RemoteControllerId) { // its updater sends it
        leaf.setToServer(text, ModelSrv::ModelPartIndex_All, leaf.getRoot(), true);
        return JOB::Result_Success;
    }
    // One that is no data byte is negative here: then none is sent.
    const auto character = static_cast<std::int8_t>(text[target.index()]);
    auto& tools = link.tools;
    // Addresses of the remote program are answered with the other kind of message, under the same
    // three address bytes.
    if (target.place.block->program == Program::Remote)
        tools.sendParameterChangeEx(address.high, address.mid, address.low, character);
    else
        tools.sendParameterChange(address.high, address.mid, address.low, character);
    return JOB::Result_Success;
}

std::uint32_t answer(const InstrumentLink& link, const Target&, const CMA::InsertionSwitches&, SysExAddress) {
    // One value carries the switches of all parts, so the parameter of the first part is resent on
    // behalf of them all.
    link.models.getMultiModel()->parts.getElement(0)->param8.resend(MultiPartParam8::InsertionSwitch);
    return JOB::Result_Success;
}

template <typename T>
std::uint32_t answer(const InstrumentLink&, const Target& target, ModelParams<T>& leaf, SysExAddress) {
    const auto shared = sharedFields(*target.place.block, target.field());
    // Where fields share bytes, the last one stands for them, the same that is written outside the
    // silent scope on reception.
    const auto index = shared.size() == 1 ? target.index() : shared.back().parameter;
    leaf.pass(index, leaf.value(index)); // also one that the effect doesn't use
    return JOB::Result_Success;
}

template <typename Leaf>
decltype(auto) referenceTo(Leaf& leaf) {
    // The visited leaf is a pointer or, for the insertion switches, an object. The parentheses
    // make decltype(auto) give a reference in both cases, so the overloads get the object itself
    // and no copy.
    if constexpr (std::is_pointer_v<Leaf>)
        return (*leaf);
    else
        return (leaf);
}

} // namespace

std::uint32_t receiveParameter(const InstrumentLink& link, SysExAddress address,
                               std::span<const std::uint8_t> data) {
    return withTarget(link, address, link.receivePart(), [&](const Target& target, std::size_t dataSize) {
        // The size has to match exactly. A 2-byte value that comes with 1 or 3 bytes is ignored,
        // so the overloads can read their data without checking its length.
        if (data.size() != dataSize) return JOB::Result_DoNothing;
        return std::visit([&](auto leaf) { return receive(link, target, referenceTo(leaf), data); },
                          target.leaf);
    });
}

// Voices are answered for by that of the first part.
std::uint32_t answerParameter(const InstrumentLink& link, SysExAddress address) {
    return withTarget(link, address, 0, [&](const Target& target, std::size_t) {
        return std::visit([&](auto leaf) { return answer(link, target, referenceTo(leaf), address); },
                          target.leaf);
    });
}

} // namespace CMA
