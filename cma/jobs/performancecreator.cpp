/*
 * Builds a performance around the voice of voice mode, or adds a part to the edited one, and puts
 * the tried voices on that target part. begin picks the target and keeps what going back needs,
 * tryVoice can follow repeatedly, and end either leaves the result or brings back what was there.
 * For a split, an updater keeps the user's part opposite the target from begin on. It runs until
 * stopSplit, which the caller has to call, as end doesn't.
 */
#include "cma/jobs/performancecreator.h"

#include "cma/jobs/transfers.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/models/groupidmanagementtool.h"
#include "cma/models/temporarycoremodel.h"

#include <utility>

namespace CMA {

namespace {

using Block = ModelParams<std::uint8_t>;

// Has one part play on the other side of the split than another.
class SplitHiLoUpdater : public WatchingUpdater<std::uint8_t> {
public:
    SplitHiLoUpdater(GroupIdManagementTool& groupId, Block& leading, Block& following)
        : m_groupId(groupId), m_following(following) {
        watch(leading);
        // Sets the other side at once, without waiting for the leading part to change.
        follow(leading.value(MultiPartParam8::SplitHiLo));
    }

    using WatchingUpdater::update;
    void update(ModelSrv::ModelPart*, const std::uint8_t& value, std::uint16_t index) override {
        if (index == MultiPartParam8::SplitHiLo) follow(value);
    }

private:
    void follow(std::uint8_t side) {
        constexpr std::uint8_t otherSides[] = {0, 2, 1}; // both, lower, upper
        const GroupIdScope scope(m_groupId, GroupId_Silent);
        // A leading part on 1 puts the following one on 2, and the reverse. A value past the table
        // gives 0, so the index stays inside it.
        m_following.write(MultiPartParam8::SplitHiLo, side < 3 ? otherSides[side] : 0);
    }

    GroupIdManagementTool& m_groupId;
    Block& m_following;
};

// Both ends are included. A range relies on the order of the parameter numbers, so one that is
// inserted between the two is reset as well.
void writeDefaults(Block& block, std::uint16_t first, std::uint16_t last) {
    for (auto i = first; i <= last; ++i) block.writeDefault(i, true);
}

} // namespace

Block& PerformanceCreator::part(std::uint16_t part) const {
    return m_tools.getMultiModel()->parts.getElement(part)->param8;
}

void PerformanceCreator::begin(Kind kind, std::uint8_t origin, std::uint8_t userPart, std::uint8_t targetPart,
                               bool keepEdited) {
    // An updater from an earlier run would go on moving its part while the program is rewritten.
    stopSplit();
    m_kind = kind;
    m_origin = origin;
    m_userPart = userPart;
    m_targetPart = targetPart;
    m_edited = {};
    const GroupIdScope scope(m_tools.getGroupIdTool(), GroupId_Silent);
    // Kept before addPart changes the program. When coming from a voice, only the selection is
    // kept, by createFromVoice, so edits of the former performance don't come back.
    if (keepEdited && origin != Origin_Voice) m_edited = keepMulti(m_tools, true);
    if (origin == Origin_Voice) createFromVoice();
    if (origin == Origin_Performance) addPart();
    // Tested after the preparation, as that may have chosen another target. A part can't follow
    // itself, and a user's part without a normal voice keeps its side.
    if (kind == Kind_Split && m_targetPart != userPart &&
        m_tools.getVoiceModel(userPart)->getVoiceType() == VoiceParameterModel::NormalVoice)
        m_splitUpdater =
            std::make_unique<SplitHiLoUpdater>(m_tools.getGroupIdTool(), part(m_targetPart), part(userPart));
}

void PerformanceCreator::createFromVoice() {
    auto& additional = *m_tools.getAdditionalModel();
    // Read before the next line overwrites the selection; end loads this performance again.
    m_savedPerformance = selectedPerformance(m_tools);
    selectPerformance(m_tools, {0x3F, 0x40, 0}, ProgramSelector::CurrentNumber);
    // Counted from 0, so part 0 stays free for the voice of voice mode.
    m_targetPart = m_kind == Kind_Drum ? 3 : 1;
    additional.common.param8.write(ADD::CommonParam8::CurrentSelectPart, m_targetPart);
    // The bits stand for parts 1 to 3; part 0 is set up by preparePartOfVoice instead. The name
    // and the switches have to follow, as the initial common block would replace them.
    initializeEditedMulti(m_tools, ProgramKind::Performance,
                          {.common = true, .parts = 0b1110, .audioInputParts = 1});

    auto& common = m_tools.getMultiModel()->common;
    common.name.setString("New Performance", false);
    common.param8.write(MultiCommonParam8::PortamentoSwitch, 1);
    m_tools.getArpeggioModel()->common.param8.write(ArpeggioCommonParam8::Switch, 1);

    auto& block = additional.voice.param8;
    const ProgramSelection selected{block.value(ProgramSelector::Msb), block.value(ProgramSelector::Lsb),
                                    block.value(ProgramSelector::CurrentNumber)};
    // The stored voice is read into models of its own, which only lend their settings. The part
    // gets the voice itself from loadVoice below.
    const auto voice = m_tools.createTemporaryModel();
    readVoice(m_tools, contentNumberOf(selected), *voice);
    takeSettingsOfVoiceMode(*voice);
    preparePartOfVoice(*voice->getVoiceModel(0));
    selectVoice(m_tools, 0, selected, false);
    loadVoice(m_tools, 0, contentNumberOf(selected), LoadFor::Selection);

    // Whatever the initial program switches on, only the target plays beside part 0.
    for (std::uint16_t i = 1; i < programPartSum(m_tools); ++i)
        part(i).write(MultiPartParam8::PartSwitch, i == m_targetPart);
    part(m_targetPart).write(MultiPartParam8::VoiceToArpTypeSwitch, 1);
    if (m_kind == Kind_Drum) playDrumsByArpeggio();
    if (m_kind == Kind_Split) common.param8.write(MultiCommonParam8::SplitSwitch, 1);
}

void PerformanceCreator::takeTempo(CoreModel& voice) {
    constexpr auto Tempo = ArpeggioCommonParam16::Tempo;
    m_tools.getArpeggioModel()->common.param16.write(Tempo,
                                                     voice.getArpeggioModel()->common.param16.value(Tempo));
}

// What sounds beside the voice: its effects, and those that voice mode has from the system.
void PerformanceCreator::takeSettingsOfVoiceMode(CoreModel& voice) {
    auto& system = *m_tools.getSystemModel();
    auto& multi = *m_tools.getMultiModel();
    takeTempo(voice);
    Content::copy(m_tools, system.masterEq, Content::masterEq);
    Content::copy(m_tools, system.masterEffect, Content::masterEffect);
    Content::copy(m_tools, voice.getMultiModel()->reverb, Content::reverb);
    Content::copy(m_tools, voice.getMultiModel()->chorus, Content::chorus);
    Content::copy(m_tools, system.adInsertion, Content::adInsertion);
    for (std::uint16_t i = 0; i < multi.getAudioInputPartSum(); ++i)
        for (std::uint16_t element = 0; element < AudioInputPartParam8::InsertionSwitch; ++element)
            multi.audioInputParts.getElement(i)->param8.write(
                element, system.audioInputParts.getElement(i)->param8.value(element));
}

// The first part plays the voice as voice mode does.
void PerformanceCreator::preparePartOfVoice(VoiceParameterModel& voice) {
    using namespace MultiPartParam8;
    auto& block = part(0);
    auto& common = voice.common.param8;
    for (const auto element :
         {ReceiveChannel, Detune, DryLevel, ArpTypeToVoiceSwitch, InsertionSwitch, SplitHiLo})
        block.writeDefault(element, true);
    writeDefaults(block, VelocityLimitLow, NoteLimitHigh);
    writeDefaults(block, VelocitySenseDepth, VelocitySenseOffset);
    writeDefaults(block, OutputSelect, VoicePanOnOff);
    block.writeAnyway(PartSwitch, 1);
    block.writeAnyway(VoiceToArpTypeSwitch, 1);
    // 127 is the highest MIDI value, so the part doesn't turn the voice down. Pan and sends are
    // the voice's own.
    block.writeAnyway(Volume, 127);
    block.writeAnyway(Pan, common.value(VoiceCommonParam8::Pan));
    block.writeAnyway(ReverbSend, common.value(VoiceCommonParam8::ReverbSend));
    block.writeAnyway(ChorusSend, common.value(VoiceCommonParam8::ChorusSend));
}

// The first part that isn't played, as drums are looked for from the last one on. Where all are, the last one
// gives way.
void PerformanceCreator::addPart() {
    auto& current = m_tools.getAdditionalModel()->common.param8;
    const auto currentPart = current.value(ADD::CommonParam8::CurrentSelectPart);
    const std::uint8_t last = static_cast<std::uint8_t>(programPartSum(m_tools) - 1);
    // Stands only if the loop finds no free part. With 3 as the last part it is 3, or 2 when the
    // user is on 3, as the user's own part must not be replaced.
    m_targetPart = currentPart == last ? last - 1 : last;
    for (std::uint8_t i = 0; i <= last; ++i) {
        // With 3 as the last part and the user on 1, drums try 3, 2 and 0, and the other kinds 0,
        // 2 and 3.
        const std::uint8_t candidate = m_kind == Kind_Drum ? last - i : i;
        if (candidate == currentPart || part(candidate).value(MultiPartParam8::PartSwitch) != 0) continue;
        m_targetPart = candidate;
        break;
    }
    current.write(ADD::CommonParam8::CurrentSelectPart, m_targetPart);
    // A target of 2 gives 0b100, so the other parts keep their values. The switches are written
    // afterwards, as this would reset those of the target.
    initializeEditedMulti(m_tools, ProgramKind::Performance,
                          {.parts = static_cast<std::uint16_t>(1 << m_targetPart)});
    if (m_kind == Kind_Drum) m_tools.getArpeggioModel()->common.param8.write(ArpeggioCommonParam8::Switch, 1);
    // The user's part may have been off, and the new one is to sound together with it.
    part(currentPart).write(MultiPartParam8::PartSwitch, 1);
    part(m_targetPart).write(MultiPartParam8::PartSwitch, 1);
    part(m_targetPart).write(MultiPartParam8::VoiceToArpTypeSwitch, 1);
}

void PerformanceCreator::playDrumsByArpeggio() {
    constexpr std::uint8_t HoldOn = 2;
    auto& arpeggio = m_tools.getArpeggioModel()->parts.getElement(m_targetPart)->param8;
    arpeggio.write(ArpeggioPartParam8::Switch, 1);
    arpeggio.write(ArpeggioPartParam8::Hold, HoldOn);
    arpeggio.write(ArpeggioPartParam8::NoteMute, 1);
}

std::uint32_t PerformanceCreator::tryVoice(const ProgramSelection& voice, std::uint8_t splitPoint,
                                           std::uint8_t splitSide) {
    const GroupIdScope scope(m_tools.getGroupIdTool(), GroupId_Silent);
    const auto result = selectVoice(m_tools, m_targetPart, voice, false);
    // Nothing has been loaded and no split value written at this point.
    if (result != JOB::Result_Success) return result;
    loadCurrentVoice(m_tools, m_targetPart, LoadFor::Selection);
    if (m_kind == Kind_Split) {
        auto& common = m_tools.getMultiModel()->common.param8;
        common.write(MultiCommonParam8::SplitSwitch, 1);
        common.write(MultiCommonParam8::SplitPoint, splitPoint);
        // While the updater runs, this moves the user's part too: side 2 here puts it on 1.
        part(m_targetPart).write(MultiPartParam8::SplitHiLo, splitSide);
    }
    if (m_kind == Kind_Drum) {
        // Only the tempo is taken from these models, so that the drums' arpeggio runs at the speed
        // stored with the voice.
        const auto stored = m_tools.createTemporaryModel();
        readVoice(m_tools, contentNumberOf(voice), *stored);
        takeTempo(*stored);
        // Repeated for each voice, so that these settings hold whatever loading it has changed.
        playDrumsByArpeggio();
    }
    return JOB::Result_Success;
}

std::uint32_t PerformanceCreator::end(bool goBack, bool withEdited) {
    // Taken out on every path, so that the kept program doesn't outlive the run, even when the
    // user stays with the new one.
    const auto edited = std::exchange(m_edited, {});
    if (!goBack) return JOB::Result_Success;
    // The performance made around the voice is dropped by loading the one selected before;
    // `withEdited` has no effect here.
    if (m_origin == Origin_Voice) {
        selectPerformance(m_tools, m_savedPerformance, ProgramSelector::CurrentNumber);
        loadPerformance(m_tools, m_savedPerformance);
    } else if (withEdited) {
        restoreMultiAndState(m_tools, edited);
    }
    // Comes after the loading, so that the user's part is the one selected in the end.
    m_tools.getAdditionalModel()->common.param8.write(ADD::CommonParam8::CurrentSelectPart, m_userPart);
    return JOB::Result_Success;
}

} // namespace CMA
