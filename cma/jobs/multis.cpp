/*
 * Loads, initializes, keeps and restores whole multis and performances as free functions on
 * JobTools. LoadFor tells a load what it is for, and that decides whether mute, solo and the
 * selected part are reset, whether the edit mark goes, and how the voices are loaded. Loads thaw
 * the models first, while initializing for the user is refused on frozen ones. In each case the
 * program comes first and the voices after it, because the parts of the program say which voices
 * to load.
 */
#include "cma/jobs/multis.h"

#include "cma/jobs/modelfreeze.h"
#include "cma/jobs/storedcontent.h"
#include "cma/jobs/switchedoff.h"
#include "cma/jobtools/contentdata.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/groupidmanagementtool.h"
#include "contsrv/work.h"

namespace CMA {

namespace {

using EditState = AdditionalParameterModel::EditStateParam8;

constexpr std::uint16_t PartSum = AdditionalParameterModel::PartSum;

// What was there before doesn't sound on, nor take the room of what comes.
void switchOff(JobTools& tools, LoadFor purpose) {
    {
        // The block keeps the scope to these two calls; the writes to mute, solo and the selected
        // part below are outside it.
        const GroupIdScope scope(tools.getGroupIdTool(), GroupId_Mirror);
        tools.getMultiModel()->insertionSwitchAllOff();
        tools.turnoffAllArpeggioSwitch();
    }
    // A return leaves mute, solo and the selected part as they are.
    if (purpose == LoadFor::Return) return;
    tools.turnoffMultiMuteSoloSwitch();
    if (tools.isStateMulti() && !tools.isComparing())
        tools.getAdditionalModel()->common.param8.write(ADD::CommonParam8::CurrentSelectPart, 0);
}

// The tone generator keeps the parts silent until each has its voice.
void silenceParts(JobTools& tools) {
    const GroupIdScope scope(tools.getGroupIdTool(), GroupId_Mirror);
    // Covers PartSum parts in each mode. loadPartVoice() sends the real switch again, one part at
    // a time.
    for (std::uint16_t part = 0; part < PartSum; ++part)
        tools.getMultiModel()->parts.getElement(part)->param8.pass(MultiPartParam8::PartSwitch, 0);
}

// Bit i stands for index i, and the lowest comes first: the mask 0b101 calls the operation with 0
// and then 2. Bits from PartSum upwards are ignored.
template <typename Operation>
void forEachBit(std::uint32_t mask, Operation operation) {
    for (std::uint16_t i = 0; i < PartSum; ++i)
        if (mask >> i & 1) operation(i);
}

void initializeCommon(JobTools& tools, const char* name) {
    auto& multi = *tools.getMultiModel();
    multi.common.param8.initialize(true);
    multi.common.name.setString(name, true);
    multi.reverb.initialize(true);
    multi.chorus.initialize(true);
    multi.masterEq.initialize(true);
    multi.masterEffect.initialize(true);
    const Content::ArpeggioScope loading(*tools.getCoreModel());
    tools.getArpeggioModel()->common.initialize(true);
}

void initializePart(JobTools& tools, std::uint16_t part, ProgramKind kind, bool gm) {
    constexpr std::uint16_t GmDrumPart = 9;
    // Parts count from 0, so part 9 is on the tenth channel, where General MIDI has its drums. It
    // takes bank entry 15, and the other parts take 14.
    const auto gmBank = voiceBankSelTable[part == GmDrumPart ? 15 : 14];
    auto& node = *tools.getMultiModel()->parts.getElement(part);
    {
        // With program changes off, the new selection doesn't load a voice, and the part goes on
        // with the one it has. The GM bank has to follow initialize(), which would overwrite it.
        // The block ends before the other values are reset.
        const SwitchedOff silent(*tools.getCoreModel(), &CoreModel::enableProgramChange);
        node.voice.initialize(true);
        if (gm) {
            node.voice.writeAnyway(ProgramSelector::Msb, gmBank.msb);
            node.voice.writeAnyway(ProgramSelector::Lsb, gmBank.lsb);
        }
    }
    node.eq.initialize(true);
    node.param8.initialize(true);
    // Comes after initialize(), which would otherwise replace it: part 0 gets 1 and the others get
    // 0.
    if (kind == ProgramKind::Performance) // only the first part plays
        node.param8.writeAnyway(MultiPartParam8::PartSwitch, part == 0);

    const Content::ArpeggioScope loading(*tools.getCoreModel());
    // Initialized as for a normal voice in each case, also for the GM drum part.
    tools.getArpeggioModel()->parts.getElement(part)->initialize(VoiceParameterModel::NormalVoice, true);
    tools.getArpeggioModel()->partsFlag.getElement(part)->initialize(true);
}

void initializeAudioInputPart(JobTools& tools, std::uint16_t index) {
    auto& multi = *tools.getMultiModel();
    auto& block = multi.audioInputParts.getElement(index)->param8;
    block.initialize(true);
    // Outside multi mode the initial value isn't kept, and the insertion is switched on.
    if (!tools.isStateMulti()) block.writeAnyway(AudioInputPartParam8::InsertionSwitch, 1);
    // The audio input parts share this one block, so it is reset along with index 0 only. A mask
    // of 2 leaves it unchanged.
    if (index == 0) multi.adInsertion.initialize(true);
}

// The parts keep the voices that they have loaded. The switches of all parts go off first, as those that go
// on need the room.
void initializeMulti(JobTools& tools, ProgramKind kind, const MultiBlocks& blocks) {
    const char* name = kind == ProgramKind::Performance ? "InitializedPerform" : "Initialized Multi";
    // Clears the switches of all parts at once, also those beyond the mask: for a performance the
    // mask ends at part 3.
    if (blocks.all) {
        tools.getMultiModel()->insertionSwitchAllOff();
        tools.turnoffAllArpeggioSwitch();
    }
    if (blocks.common) initializeCommon(tools, blocks.gm ? "GM" : name);
    // This needs a pass of its own: if part 0 were initialized at once, part 5 could still hold
    // the room that part 0 needs.
    forEachBit(blocks.parts, [&](std::uint16_t part) {
        tools.getMultiModel()->parts.getElement(part)->param8.write(MultiPartParam8::InsertionSwitch, 0);
        tools.getArpeggioModel()->parts.getElement(part)->param8.write(ArpeggioPartParam8::Switch, 0);
    });
    forEachBit(blocks.parts, [&](std::uint16_t part) { initializePart(tools, part, kind, blocks.gm); });
    // There are two audio input parts, so bits above the lowest two are dropped before they can
    // become an index.
    forEachBit(blocks.audioInputParts & 3, [&](std::uint16_t i) { initializeAudioInputPart(tools, i); });
}

// 0xF has bits 0 to 3 set, for the four parts of a performance, and 0xFFFF has bits 0 to 15, for
// the sixteen of a multi.
MultiBlocks allBlocks(ProgramKind kind, bool gm) {
    const std::uint16_t parts = kind == ProgramKind::Performance ? 0xF : 0xFFFF;
    return {.all = true, .common = true, .parts = parts, .audioInputParts = 3, .gm = gm};
}

// All but the voices.
void loadProgram(JobTools& tools, ContSrv::_ContType type, std::uint32_t number) {
    // The status also covers the fallback below, so initial values count as part of the load just
    // like stored ones. No failure reaches the caller.
    const ActionStatusScope loading(tools.getActionStateTool(), ActionStatus_ReflectMulti);
    ContSrv::Data content;
    std::uint32_t partSum;
    if (readContent(tools, type, number, content) &&
        Content::readMulti(*tools.getCoreModel(), content, partSum) == JOB::Result_Success)
        return;
    const GroupIdScope scope(tools.getGroupIdTool(), GroupId_Mirror);
    const bool isPerformance = type == ContSrv::ContType_Performance;
    // Templates and song mixings are set up as multis when they can't be read.
    const auto kind = isPerformance ? ProgramKind::Performance : ProgramKind::Multi;
    initializeMulti(tools, kind, allBlocks(kind, false));
}

} // namespace

// Goes by the current mode and not by a content type, so it fits the live program only.
std::uint16_t programPartSum(JobTools& tools) {
    return tools.isStatePerformance() ? MultiParameterModel::PerformancePartSum : PartSum;
}

void loadMulti(JobTools& tools, ContSrv::_ContType type, std::uint32_t number, LoadFor purpose) {
    // Stays open until the last voice is loaded, since loadPartVoice() opens no such scope itself.
    const ThawScope thaw(tools);
    if (type == ContSrv::ContType_Performance) {
        loadProgram(tools, type, number); // it needs nothing switched off around it
    } else {
        switchOff(tools, purpose);
        loadProgram(tools, type, number);
        silenceParts(tools);
    }
    // A trial leaves the mark alone, so an edited program still counts as edited when it comes
    // back.
    if (purpose != LoadFor::Trial) tools.setMultiEdited(false);
    // The voices know only two cases here: with Return, the program keeps its mute and solo, but
    // its voices load as for a selection.
    const auto voices = purpose == LoadFor::Trial ? LoadFor::Trial : LoadFor::Selection;
    for (std::uint16_t part = 0; part < PartSum; ++part) loadPartVoice(tools, part, voices);
}

// Leaves the parts silent, so the caller has to follow with loadPartVoice() for each. The edit
// mark depends on the compare state here and not on the purpose.
void loadMultiCommon(JobTools& tools, ContSrv::_ContType type, std::uint32_t number, LoadFor purpose) {
    const ThawScope thaw(tools);
    switchOff(tools, purpose);
    loadProgram(tools, type, number);
    silenceParts(tools);
    if (!tools.isComparing()) tools.setMultiEdited(false);
}

void loadPartVoice(JobTools& tools, std::uint16_t part, LoadFor purpose) {
    const ActionStatusScope loading(tools.getActionStateTool(), ActionStatus_ReflectMulti);
    // The voice has to be there before the switch is sent again, or the part would sound with the
    // old one.
    loadCurrentVoice(tools, part, purpose);
    tools.getMultiModel()->parts.getElement(part)->param8.resend(MultiPartParam8::PartSwitch);
}

// Records the number only; the live models don't change until a load.
void setCurrentMulti(JobTools& tools, std::uint32_t number) {
    tools.getWork()->setCurrentMultiNumber(ContSrv::ContType_Multi, number);
}

// Copies the live program without changing it. Voices are added only for parts marked as edited:
// with parts 1 and 3 edited, the map has the keys 1 and 3.
EditedMulti keepMulti(JobTools& tools, bool withVoices) {
    auto& additional = *tools.getAdditionalModel();
    const auto partSum = programPartSum(tools);
    EditedMulti edited;
    edited.editState = additional.common.param8.value(EditState::ModeEditCompare);
    (void)Content::writeMulti(*tools.getCoreModel(), edited.program, partSum);
    for (std::uint16_t part = 0; withVoices && part < partSum; ++part)
        if (additional.parts.getElement(part)->param8.value(EditState::ModeEditCompare) == EditState::Edited)
            edited.voices[part] = keepVoice(tools, part);
    return edited;
}

std::uint32_t restoreMulti(JobTools& tools, const EditedMulti& edited) {
    if (edited.isEmpty()) return JOB::Result_DoNothing;
    const ActionStatusScope loading(tools.getActionStateTool(), ActionStatus_ReflectMulti);
    const GroupIdScope scope(tools.getGroupIdTool(), GroupId_Mirror);
    ContSrv::Data program = edited.program;
    std::uint32_t partSum;
    // Has to come before the loop, where loadCurrentVoice() goes by the selection that this puts
    // into the parts.
    Content::readMulti(*tools.getCoreModel(), program, partSum);
    for (std::uint16_t part = 0; part < partSum; ++part) {
        const auto voice = edited.voices.find(part);
        if (voice == edited.voices.end()) {
            loadCurrentVoice(tools, part, LoadFor::Return);
        } else {
            restoreVoice(tools, part, voice->second);
            // Set after the voice is back, as its values come from the snapshot and not from the
            // store.
            tools.setVoiceEdited(part, true);
        }
    }
    return JOB::Result_Success;
}

std::uint32_t restoreMultiAndState(JobTools& tools, const EditedMulti& edited) {
    const auto result = restoreMulti(tools, edited);
    // An empty snapshot gives Result_DoNothing and must not overwrite the mark of the program that
    // stays.
    if (result == JOB::Result_Success)
        tools.getAdditionalModel()->common.param8.write(EditState::ModeEditCompare, edited.editState);
    return result;
}

ProgramSelection selectedPerformance(JobTools& tools) {
    auto& block = tools.getAdditionalModel()->performance.param8;
    return {block.value(ProgramSelector::Msb), block.value(ProgramSelector::Lsb),
            block.value(ProgramSelector::CurrentNumber)};
}

// The caller chooses the element that takes the number; selectedPerformance() reads CurrentNumber.
void selectPerformance(JobTools& tools, const ProgramSelection& selection, ProgramSelector::Element number) {
    auto& block = tools.getAdditionalModel()->performance.param8;
    block.writeAnyway(ProgramSelector::Msb, selection.msb);
    block.writeAnyway(ProgramSelector::Lsb, selection.lsb);
    block.writeAnyway(number, selection.program);
}

// For a performance nothing is switched off anyway, so Return has the same effect here as
// Selection: the edit mark is cleared and the voices load as selected.
void loadPerformance(JobTools& tools, const ProgramSelection& performance) {
    loadMulti(tools, ContSrv::ContType_Performance,
              JobTools::getPerfContentNumber(performance.msb, performance.lsb, performance.program),
              LoadFor::Return);
}

std::uint32_t initializeEditedMulti(JobTools& tools, ProgramKind kind, MultiBlocks blocks) {
    // Tested before the first write, so a refused call leaves the program as it was.
    if (isMultiFrozen(tools)) return JOB::Result_EditCompareModeError;
    // Replaces the caller's masks with full ones and keeps only gm. The blocks are taken by value
    // for this.
    if (blocks.all) blocks = allBlocks(kind, blocks.gm);
    const ActionStatusScope loading(tools.getActionStateTool(), ActionStatus_ReflectMulti);
    const GroupIdScope scope(tools.getGroupIdTool(), GroupId_Mirror);
    initializeMulti(tools, kind, blocks);
    // Initializing changed the selection of these parts with program changes off, so their voices
    // are loaded now. Parts outside the mask keep theirs.
    forEachBit(blocks.parts, [&](std::uint16_t part) { loadCurrentVoice(tools, part, LoadFor::Return); });
    // Comes last and marks the program as edited, because the live values no longer come from the
    // store.
    tools.setMultiEdited(true);
    return JOB::Result_Success;
}

} // namespace CMA
