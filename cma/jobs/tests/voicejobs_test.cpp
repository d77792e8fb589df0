#include "cma/jobs/tests/jobtest.h"

namespace CMA {

namespace {

using JOB::Kind_Begin;
using JOB::Kind_End;
using JOB::Kind_Main;

class VoiceJobs : public JobTest {
protected:
    VoiceParameterModel& voice(std::uint16_t part) { return *assistant.getVoiceModel(part); }
    // All that the user can have edited while the part played its voice.
    Values edited(std::uint16_t part) {
        Values values;
        addValues(values, voice(part), "voice");
        addValues(values, multi, "multi");
        addValues(values, arpeggio, "arpeggio");
        return values;
    }
    void edit(std::uint16_t part) {
        std::minstd_rand random(part + 1);
        editAll(voice(part), random);
        voice(part).common.param8.write(VoiceCommonParam8::NumberOfElement, 8);
        editAll(multi.reverb, random);
        editAll(multi.chorus, random);
        editAll(multi.parts.getElement(part)->eq, random);
        editAll(*arpeggio.parts.getElement(part), random);
        editAll(arpeggio.common, random);
    }
};

TEST_F(VoiceJobs, AComparisonBringsBackAllThatWasEdited) {
    const struct {
        std::uint32_t mode;
        std::uint16_t part;
        bool followsVoice;
    } cases[] = {{VoiceMode, 0, false}, {PerformanceMode, 3, true}, {MultiMode, 9, true}, {MultiMode, 9, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.mode);
        enter(c.mode);
        auto& part = multi.parts.getElement(c.part)->param8;
        part.write(MultiPartParam8::ParamWithVoice, c.followsVoice);
        edit(c.part);
        part.write(MultiPartParam8::PartMode, 0);
        part.write(MultiPartParam8::AegAttackTime, 99);
        const auto before = edited(c.part);

        additionalPart(c.part).write(ADD::PartParam8::ModeEditCompare, 1);
        additionalPart(c.part).write(ADD::PartParam8::ModeEditCompare, 2);
        EXPECT_EQ(request(EvtTyp_RecallCompareOfVoice, Kind_Begin, c.part), JOB::Result_Success);
        EXPECT_EQ(editState(c.part), 2);
        EXPECT_EQ(voice(c.part).common.name.getString(), "Initialized Voice");

        additionalPart(c.part).write(ADD::PartParam8::ModeEditCompare, 1);
        EXPECT_EQ(request(EvtTyp_RecallCompareOfVoice, Kind_End, c.part), JOB::Result_Success);
        EXPECT_EQ(differences(before, edited(c.part)), "");
        EXPECT_EQ(editState(c.part), 1);
    }
}

} // namespace

} // namespace CMA
