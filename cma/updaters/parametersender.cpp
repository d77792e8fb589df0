/*
 * Turns a change in the live models into up to three effects: a command to the tone generator, a
 * parameter message to the instrument and an edit mark on the program concerned. The constructor
 * gives the leaves their updaters; an updater passes a change to changed(), which adjusts the
 * value, and send() looks up its address and packs the bytes. The mode is read anew at each
 * change, so one list can belong to different programs over time. The switches of the list,
 * together with sendsNow() and marksNow() of the link, decide which of the effects take place.
 */
#include "cma/updaters/parametersender.h"

#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "cma/tables/messages.h"
#include "cma/tables/multitables.h"
#include "cma/updaters/instrumentlink.h"
#include "cma/updaters/sendmessagebridge.h"
#include "cma/updaters/sendmessagetools.h"
#include "cma/updaters/tonegenerator.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace CMA {

namespace {

using enum ParameterList;

// Size of the buffer for an outgoing text. The byte count of a text field must not exceed it,
// because the copy is bounded by that count alone.
constexpr std::size_t LongestText = 20;

// In the order of the lists.
bool isOfVoice(ParameterList list) {
    // These tests compare enumerators, so a new list has to be inserted in the right range of
    // ParameterList. Whatever stands from VoiceName on is treated as belonging to the voice of a
    // part.
    return list >= VoiceName;
}
// In voice mode, the voice's.
bool isOfEveryProgram(ParameterList list) {
    return list >= PartEq && list < VoiceName;
}
bool isOfRemote(ParameterList list) {
    return list >= RemoteTemplateName && list < MasterName;
}

// These switches have no address of their own: findPlace() leads them to the one field that holds
// the insertion switches together.
bool isInsertionSwitch(const LiveList& list, std::uint16_t index) {
    return (list.list == Part && index == MultiPartParam8::InsertionSwitch) ||
           (list.list == AudioInput && index == AudioInputPartParam8::InsertionSwitch);
}

} // namespace

// Ties one leaf to the sender. It keeps only references, so the LiveList must outlive it;
// m_updaters is declared behind m_lists and is therefore destroyed first.
template <typename T>
class ParameterSender::Updater : public WatchingUpdater<T> {
public:
    Updater(ParameterSender& sender, const LiveList& list) : m_sender(sender), m_list(list) {}

    void update(ModelSrv::ModelPart*, const T& value, std::uint16_t index) override {
        // For a text leaf T is a pointer, which doesn't convert to the number that changed()
        // takes. The call is dropped at compile time, and texts arrive through the overload below.
        if constexpr (!std::is_pointer_v<T>) m_sender.changed(m_list, index, value);
    }
    void update(ModelSrv::ModelPart*, const char* text, std::uint16_t) override {
        m_sender.changed(m_list, text);
    }
    // The initialization of a whole leaf is told to the tone generator only: no message goes out
    // from here and no mark is set.
    void initialize(ModelSrv::ModelPart*) override {
        if (m_list.switches.anything && m_list.switches.commands)
            m_sender.m_toneGenerator.initialized(m_list);
    }

private:
    ParameterSender& m_sender;
    const LiveList& m_list;
};

std::uint32_t LiveList::value(std::uint16_t index) const {
    // isWide has to match the type of the leaf, since it alone picks the width in which the value
    // is read.
    return isWide ? storedValue<std::uint16_t>(*leaf, index) : storedValue<std::uint8_t>(*leaf, index);
}

ParameterSender::ParameterSender(const InstrumentLink& link, ToneGenerator& toneGenerator,
                                 SysExMessageBuffer& buffer)
    : m_link(link), m_toneGenerator(toneGenerator), m_buffer(buffer) {
    const auto voiceSum = static_cast<std::uint8_t>(link.models.getVoiceModels()->getPartSum());
    // A block with a dumpSum of 0 still gets one pass. Lists of a voice are watched once for each
    // voice part, the others only for part 0: with a dumpSum of 8, that is 8 calls per field and
    // part.
    for (const auto& block : parameterBlocks())
        for (std::uint8_t number = 0; number < std::max<std::uint8_t>(block.dumpSum, 1); ++number)
            for (const auto& field : block.fields)
                for (std::uint8_t part = 0; part < (isOfVoice(field.list) ? voiceSum : 1); ++part)
                    watch(field.list, part, number);
    // Voice mode has one of these, and the other parts have theirs.
    for (std::uint8_t part = 1; part < link.models.getMultiModel()->getPartSum(); ++part)
        watch(PartEq, 0, part);
}

ParameterSender::~ParameterSender() = default;

// Several programs have some of the lists.
void ParameterSender::watch(ParameterList list, std::uint8_t part, std::uint8_t number) {
    const auto watchLeaf = [&]<typename Leaf>(Leaf* leaf) {
        // A leaf that has its sender already is left alone. Without this, a list found in the
        // blocks of several programs would send each change more than once.
        if (leaf->sender()) return;
        using T = std::conditional_t<
            std::is_same_v<Leaf, TextLeaf>, char*,
            std::conditional_t<std::is_same_v<Leaf, ModelParams<std::uint8_t>>, std::uint8_t, std::uint16_t>>;
        // The updater keeps a reference to this entry. Growing a deque at its end leaves such
        // references valid, while a vector could move the entries.
        const auto& watched = m_lists.emplace_back(LiveList{list, part, number, sizeof(T) == 2, leaf});
        auto updater = std::make_unique<Updater<T>>(*this, watched);
        updater->watchAsSender(*leaf);
        m_updaters.push_back(std::move(updater));
    };
    std::visit(
        [&](auto leaf) {
            // An alternative of the variant that is no pointer carries no leaf, and there is
            // nothing to watch.
            if constexpr (std::is_pointer_v<decltype(leaf)>) watchLeaf(leaf);
        },
        findList(list, m_link.models, part, number));
}

// The leaf is recognized by its address. One that isn't watched here changes nothing.
void ParameterSender::setSwitches(const ModelSrv::ModelPart& leaf, SendSwitches switches) {
    for (auto& list : m_lists)
        if (list.leaf == &leaf) list.switches = switches;
}

void ParameterSender::changed(const LiveList& list, std::uint16_t index, std::uint32_t value) {
    if (!list.switches.anything) return;
    // Adjusted once, before both receivers, so that the tone generator and the instrument get the
    // same value. The model keeps its own.
    value = valueToSend(list, index, value);
    if (list.switches.commands) m_toneGenerator.follow(list, index, value);
    if (list.switches.messages && m_link.sendsNow()) send(list, index, value);
    if (m_link.marksNow()) mark(list);
}

// Each character is a parameter of its own, with 0 behind the end. Only the id of a controller is sent whole.
void ParameterSender::changed(const LiveList& list, const char* text) {
    if (!list.switches.anything) return;
    if (list.switches.messages && m_link.sendsNow()) {
        const auto place = findPlace(list, 0);
        // Without a place in the current mode the length is 0 and the loop below ends at once,
        // even for the controller id, whose step would then be 0 as well.
        const std::uint8_t length = place.block ? place.field->encoding.bytes : 0;
        std::array<std::uint8_t, LongestText> characters{};
        std::copy_n(text, strnlen(text, length), characters.begin());
        const std::uint8_t step = list.list == RemoteControllerId ? length : 1;
        for (std::uint8_t i = 0; i < length; i += step) {
            // The characters lie at consecutive low addresses. With a length of 10, "AB" makes ten
            // messages: A, B and eight zeros.
            auto address = place.address(list.number);
            address.low += i;
            send(list, address, std::span(characters).subspan(i, step));
        }
    }
    if (m_link.marksNow()) mark(list);
}

// Most values travel as they are.
std::uint32_t ParameterSender::valueToSend(const LiveList& list, std::uint16_t index, std::uint32_t value) {
    if (list.list == VoiceElement && index == VoiceElementParam8::ElementAssign && isSilenced(list)) return 0;
    // Only the value that goes out is changed here; voice mode sends the EQ of a part as it is
    // stored.
    if (list.list == PartEq && !m_link.mode.isStateVoice()) return addCommonEq(index, value);
    return value;
}

// Multis have no place for the common EQ, so that of a part goes out with the common one added.
std::uint32_t ParameterSender::addCommonEq(std::uint16_t index, std::uint32_t value) {
    using namespace MultiPartEqParam8;
    const bool isFrequency = index == EqLowFrequency || index == EqMidFrequency || index == EqHighFrequency;
    // The sum of EqLowFrequency and index finds the right partner only while the common EQ has its
    // parameters in the same order as that of a part.
    const auto common =
        m_link.models.getMultiModel()->common.param8.value(MultiCommonParam8::EqLowFrequency + index);
    return offsetData(value, common, isFrequency ? multiPartEqParam8Spec[index].maxValue : 127);
}

// While the user listens to one element alone, the others are off, and so are muted ones otherwise. The keys
// of a drum voice are neither.
bool ParameterSender::isSilenced(const LiveList& element) const {
    // Tested first, so that the number of a drum key never reaches the lookup of an element's mute
    // switch below.
    if (element.number >= VoiceParameterModel::NormalElementSum ||
        m_link.models.getVoiceModel(element.part)->getVoiceType() == VoiceParameterModel::DrumVoice)
        return false;
    auto& part = *m_link.models.getAdditionalModel()->parts.getElement(element.part);
    // Solo goes before mute: with element 2 selected, it is not silenced even if its mute switch
    // is on, while elements 0, 1 and 3 are.
    if (part.param8.value(ADD::PartParam8::ElementSoloSwitch) == 1)
        return part.param8.value(ADD::PartParam8::CurrentSelectElement) != element.number;
    return part.elements.getElement(element.number)->param8.value(ADD::ElementParam8::ElementMuteSwitch) == 1;
}

void ParameterSender::send(const LiveList& list, std::uint16_t index, std::uint32_t value) {
    const auto place = findPlace(list, index);
    if (!place.block) return;
    // Room for the widest packed field: first() requires that the encoding has at most 4 bytes.
    std::array<std::uint8_t, 4> bytes{};
    const auto data = std::span(bytes).first(place.field->encoding.bytes);
    // The field covers more than the switch that changed, so it is built from the multi and the
    // value passed in is not used.
    if (place.field->list == ParameterList::InsertionSwitches) {
        auto& multi = *m_link.models.getMultiModel();
        place.field->encoding.put(CMA::InsertionSwitches(multi).get(multi.getPartSum()), data);
    } else {
        // Parameters that share bytes must travel together, or the bits of the neighbours would go
        // out as 0. The changed one takes the adjusted value, the others are read from the model.
        // Fields are compared by address, so sharedFields() has to yield those of the table
        // itself.
        for (const auto& field : sharedFields(*place.block, *place.field))
            field.encoding.put(&field == place.field ? value : list.value(field.parameter), data);
    }
    send(list, place.address(list.number), data);
}

// In multi mode, a message about a voice doesn't tell the part: another one does, in front.
void ParameterSender::send(const LiveList& list, SysExAddress address, std::span<const std::uint8_t> data) {
    if (!m_link.device.isEnableDeviceNumber()) return;
    if (isOfVoice(list.list) && m_link.mode.isStateMulti()) m_link.tools.sendPartSetControl(list.part);
    m_buffer.setHeader(statusByte(MessageKind::ParameterChange, m_link.device.getDeviceNumber()),
                       address.high, address.mid, address.low);
    // A data byte in MIDI has 7 bits, and a set top bit would look like a status byte: 0x85 leaves
    // as 0x05.
    for (const auto byte : data) m_buffer.setData(static_cast<std::uint8_t>(byte & 0x7F));
    m_buffer.finish(MessageKind_SystemExclusive);
    m_link.bridge.sendMIDICommonMessage(m_buffer, isOfRemote(list.list) ? 1 : 0);
}

// Where the instrument has the parameter in the current mode.
ParameterPlace ParameterSender::findPlace(const LiveList& list, std::uint16_t index) const {
    const auto program = programNow(list);
    if (!program) return {};
    auto searched = list.list;
    // The system keeps the same parameters under lists of its own. programNow() leads the A/D
    // input there in voice mode.
    if (*program == Program::System && searched == AudioInput) searched = SystemAudioInput;
    if (*program == Program::System && searched == AdInsertionA) searched = SystemAdInsertionA;
    if (*program == Program::System && searched == AdInsertionB) searched = SystemAdInsertionB;
    if (isInsertionSwitch(list, index)) {
        searched = ParameterList::InsertionSwitches;
        index = 0;
    }
    auto place = findParameter(*program, searched, index);
    // Such a field has an address, but no message of its own. An empty place makes the callers
    // skip it.
    if (place.block && (place.field->travels == Travels::InDumps || place.field->travels == Travels::NotSent))
        place = {};
    return place;
}

// The program that has the list in the current mode.
std::optional<Program> ParameterSender::programNow(const LiveList& list) const {
    // The order of these tests matters: each comparison with an upper bound counts on the lower
    // ranges having returned already.
    if (list.list < RemoteTemplateName) return Program::System;
    if (isOfRemote(list.list)) return Program::Remote;
    if (list.list < MultiName) return Program::Master;
    const auto voiceOf = [&](std::uint8_t part) {
        const bool isDrum =
            m_link.models.getVoiceModel(part)->getVoiceType() == VoiceParameterModel::DrumVoice;
        return isDrum ? Program::DrumVoice : Program::NormalVoice;
    };
    if (m_link.mode.isStateVoice()) {
        // The A/D input of voice mode is the system's.
        if (list.list >= AudioInput && list.list <= AdInsertionB) return Program::System;
        // A list that isn't a voice's own goes to the voice of part 0 in voice mode, and its type
        // decides between the two voice programs.
        return voiceOf(isOfVoice(list.list) ? list.part : 0);
    }
    if (m_link.mode.isStateMulti()) return isOfVoice(list.list) ? voiceOf(list.part) : Program::Multi;
    if (m_link.mode.isStatePerformance() && !isOfVoice(list.list)) return Program::Performance;
    // Voice lists in performance mode end here, as do the remaining lists in any mode but voice,
    // multi and performance. Nothing is sent for them, though changed() can still set their mark.
    return std::nullopt;
}

// Takes the ranges in the same order as programNow(), but needs no address: a voice list marks its
// part in any mode. In voice mode, a list that neither belongs to a voice nor counts as one sets
// no mark.
void ParameterSender::mark(const LiveList& list) {
    auto& additional = *m_link.models.getAdditionalModel();
    const auto markVoice = [&](std::uint8_t part) {
        markEdited(additional.parts.getElement(part)->param8, ADD::PartParam8::ModeEditCompare);
    };
    if (list.list < RemoteTemplateName)
        markEdited(additional.utility.param8, ADD::UtilityParam8::ModeEdit);
    else if (isOfRemote(list.list))
        markEdited(additional.remote.param8, ADD::RemoteParam8::ModeEdit);
    else if (list.list < MultiName)
        markEdited(additional.master.param8, ADD::MasterParam8::ModeEdit);
    else if (isOfVoice(list.list))
        markVoice(list.part);
    else if (!m_link.mode.isStateVoice())
        markEdited(additional.common.param8, ADD::CommonParam8::ModeEditCompare);
    else if (isOfEveryProgram(list.list))
        markVoice(0);
}

} // namespace CMA
