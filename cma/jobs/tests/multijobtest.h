/*
 * Gives tests of multi and performance programs one fixture that edits the live models, reads them
 * back and stores them. edit() writes random values to the parts, their arpeggios, the common
 * nodes and one voice, and edited() reads the same nodes into a snapshot, so a test can run a job
 * in between and compare. Both modes work on the multi model; ProgramMode holds what differs, and
 * storeNamed() picks the matching way to store.
 */
#pragma once

#include "cma/client/modelinterface.h"
#include "cma/jobs/tests/jobtest.h"

namespace CMA {

using EditState = AdditionalParameterModel::EditStateParam8;

// A mode whose programs live in the multi model.
struct ProgramMode {
    const char* name;
    std::uint32_t mode;
    std::uint16_t partSum;
};
inline constexpr ProgramMode multiMode{"Multi", StmcSrv::StateTyp_GeneralMulti, 16};
inline constexpr ProgramMode performanceMode{"Performance", StmcSrv::StateTyp_GeneralPerformance, 4};

class MultiJobTest : public JobTest {
protected:
    VoiceParameterModel& voice(std::uint16_t part) { return *assistant.getVoiceModel(part); }
    ModelParams<Byte>& part(std::uint16_t part) { return multi.parts.getElement(part)->param8; }
    std::string name() { return multi.common.name.getString(); }
    Byte editState() { return additional.common.param8.value(EditState::ModeEditCompare); }
    void setEditState(Byte state) { additional.common.param8.write(EditState::ModeEditCompare, state); }
    bool isComparing() { return additional.common.param8.value(ADD::CommonParam8::CompareStateFlag) != 0; }

    // What the user sees of a job: 0 started, 1 succeeded, 2 failed.
    Byte progress() { return additional.dialogResult.param8.value(ADD::DialogResultParam8::Execute); }

    // Shared by edit() and edited(), so a node added here is both changed and compared.
    std::vector<ModelSrv::ModelNode*> commonNodes() {
        return {&multi.common,   &multi.reverb,       &multi.chorus,          &multi.adInsertion,
                &multi.masterEq, &multi.masterEffect, &multi.audioInputParts, &arpeggio.common};
    }
    // All that the user can have edited.
    Values edited(std::uint16_t partSum) {
        Values values;
        for (std::uint16_t i = 0; i < partSum; ++i) {
            const auto number = std::to_string(i);
            addValues(values, *multi.parts.getElement(i), "part" + number);
            addValues(values, *arpeggio.parts.getElement(i), "arpeggio" + number);
            // The voices of all these parts are read, although edit() changes just one of them
            // itself, so a side effect on another part's voice shows up too.
            addValues(values, voice(i), "voice" + number);
        }
        for (auto* node : commonNodes()) addValues(values, *node, node->getName());
        return values;
    }
    // With other voices for all parts, and the voice of one part edited.
    void edit(std::uint16_t partSum, std::uint16_t partWithEditedVoice) {
        // Seeded with the number of parts, so each call for the same mode draws the same random
        // numbers.
        std::minstd_rand random(partSum);
        for (std::uint16_t i = 0; i < partSum; ++i) {
            editAll(*multi.parts.getElement(i), random);
            editAll(*arpeggio.parts.getElement(i), random);
        }
        for (auto* node : commonNodes()) editAll(*node, random);
        // Has to follow the loop above, because editAll() would replace this fixed effect type
        // with a random one.
        multi.adInsertion.blocks.getElement(1)->param16.write(EffectParameterSpecTableInterface::Type, 3);
        editAll(voice(partWithEditedVoice), random);
        // The part and the program as a whole have separate edit flags. Both are raised here, and
        // editState() reads only the second.
        additionalPart(partWithEditedVoice).write(EditState::ModeEditCompare, 1);
        setEditState(1);
    }

    // Renames the live program before storing it. A failed store is reported as a test failure,
    // not returned to the caller.
    void storeNamed(const char* name, const ProgramMode& mode, Byte number) {
        multi.common.name.setString(name, false);
        EXPECT_EQ(mode.mode == MultiMode ? client.storeMix(number, false) : storePerformance(0x41, number),
                  JOB::Result_Success);
    }
    std::uint32_t storePerformance(Byte lsb, Byte number) {
        return request(EvtTyp_JobPerformanceStore, Kind_Main, UserMsb, lsb, number, Byte{0});
    }
    Byte volume(std::uint16_t number) { return part(number).value(MultiPartParam8::Volume); }

    ModelInterface client{&backEnd.manager, nullptr};
};

} // namespace CMA
