/*
 * Tests which pieces of a received bulk dump JobTools accepts, and where a complete dump is stored
 * or loaded. A header with 0x0E names a target, the blocks after it are judged by that target, and
 * a footer with 0x0F must name the same one. JobTools remembers the target between these calls, so
 * their order matters. The editor's state, the voice type and the compare flag decide the rest.
 * The last test leaves out the checks and hands filled models straight to storing and loading.
 */
#include "cma/jobtools/jobtools.h"
#include "cma/models/jobresults.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

namespace CMA {

namespace {

using namespace JOB;
using namespace StmcSrv;

class ReceivedBulk : public BackEndTest {
protected:
    // Passes no model, so the result rests on the address, the editor's state and the target
    // remembered from a header.
    std::uint32_t check(std::uint8_t high, std::uint8_t mid, std::uint8_t low) {
        return tools.checkModeForReceivedSysExBulk(nullptr, high, mid, low);
    }
    // The state is changed first, so that the voice type and the flag hold whatever that change
    // does to them. All three are set anew by each call, and nothing is left over from the row
    // before.
    void enter(std::uint32_t state, bool drum = false, bool comparing = false) {
        assistant.changeState(state, 0);
        assistant.getVoiceModel(0)->initialize(drum);
        assistant.getAdditionalModel()->common.param8.write(ADD::CommonParam8::CompareStateFlag, comparing);
    }

    JobTools& tools = *assistant.getJobTools();
};

TEST_F(ReceivedBulk, ATargetIsReceivedUnderItsConditions) {
    constexpr bool Drum = true;
    constexpr bool Comparing = true;
    // high and mid move one place down in the address, behind the 0x0E of a header. Some rows lie
    // on both sides of a limit: 0x07 takes number 0x7F but not 0x80, 0x60 takes 0x31 but not 0x32.
    // Where two conditions fail, the result tells which one wins: 0x0F with number 1 reports the
    // compare mode, but 0x30 with number 0x10 reports the number.
    const struct {
        std::uint8_t high, mid;
        std::uint32_t state;
        bool drum, comparing;
        std::uint32_t result;
    } cases[] = {
        {0x07, 0x7F, StateTyp_GeneralMulti, false, Comparing, Result_Success},
        {0x07, 0x80, StateTyp_GeneralMulti, false, false, Result_IllegalContentsNumberError},
        {0x08, 0x00, StateTyp_GeneralMulti, false, false, Result_UnknownError},
        {0x0F, 0x00, StateTyp_GeneralVoice, false, false, Result_Success},
        {0x0F, 0x00, StateTyp_GeneralMulti, false, false, Result_CurrentStateError},
        {0x0F, 0x00, StateTyp_GeneralVoice, Drum, false, Result_VoiceTypeError},
        {0x0F, 0x01, StateTyp_GeneralVoice, false, Comparing, Result_EditCompareModeError},
        {0x0F, 0x01, StateTyp_GeneralVoice, false, false, Result_IllegalContentsNumberError},
        {0x20, 0x40, StateTyp_GeneralVoice, false, false, Result_IllegalContentsNumberError},
        {0x28, 0x1F, StateTyp_GeneralVoice, false, false, Result_Success},
        {0x2F, 0x00, StateTyp_GeneralVoice, Drum, false, Result_Success},
        {0x2F, 0x00, StateTyp_GeneralVoice, false, false, Result_VoiceTypeError},
        {0x30, 0x10, StateTyp_GeneralMulti, false, Comparing, Result_IllegalContentsNumberError},
        {0x30, 0x0F, StateTyp_GeneralMulti, false, Comparing, Result_EditCompareModeError},
        {0x31, 0x0F, StateTyp_GeneralMulti, false, Comparing, Result_Success},
        {0x31, 0x0F, StateTyp_GeneralVoice, false, false, Result_CurrentStateError},
        {0x4F, 0x00, StateTyp_GeneralPerformance, false, false, Result_Success},
        {0x5F, 0x00, StateTyp_GeneralPerformance, false, false, Result_CurrentStateError},
        {0x60, 0x31, StateTyp_GeneralVoice, false, false, Result_Success},
        {0x60, 0x32, StateTyp_GeneralVoice, false, false, Result_IllegalContentsNumberError},
        {0x7F, 0x00, StateTyp_GeneralVoice, false, false, Result_CurrentStateError},
    };
    for (const auto& c : cases) {
        enter(c.state, c.drum, c.comparing);
        // The casts to int are for the output, where a std::uint8_t would appear as a character.
        EXPECT_EQ(check(0x0E, c.high, c.mid), c.result) << std::hex << int{c.high} << ' ' << int{c.mid};
    }
}

TEST_F(ReceivedBulk, TheFooterNamesTheTargetOfTheHeader) {
    enter(StateTyp_GeneralMulti);
    EXPECT_EQ(check(0x0E, 0x0A, 4), Result_Success);
    // A footer with another number is refused and also clears the remembered target, so even the
    // right footer fails after it until a new header has come.
    EXPECT_EQ(check(0x0F, 0x0A, 5), Result_ArgumentError);
    EXPECT_EQ(check(0x0F, 0x0A, 4), Result_ArgumentError); // forgotten
    check(0x0E, 0x0A, 4);
    EXPECT_EQ(check(0x0F, 0x0A, 4), Result_Success);
}

TEST_F(ReceivedBulk, ABlockIsReceivedUnderTheConditionsOfItsTarget) {
    // The same block can fit one target and not another: in a multi, 0x40 succeeds under 0x0A and
    // gets Result_CurrentStateError under 0x0F, which in turn takes 0x46.
    const struct {
        std::uint8_t target;
        std::uint32_t state;
        std::uint8_t block;
        std::uint32_t result;
    } cases[] = {
        {0x4F, StateTyp_GeneralPerformance, 0x30, Result_Success},
        {0x4F, StateTyp_GeneralMulti, 0x30, Result_CurrentStateError},
        {0x5F, StateTyp_GeneralMulti, 0x30, Result_Success},
        {0x5F, StateTyp_GeneralMulti, 0x36, Result_Success},
        {0x5F, StateTyp_GeneralVoice, 0x39, Result_CurrentStateError},
        {0x4F, StateTyp_GeneralPerformance, 0x36, Result_UnknownError},
        {0x7F, StateTyp_GeneralVoice, 0x32, Result_CurrentStateError},
        {0x0A, StateTyp_GeneralMulti, 0x40, Result_Success},
        {0x0F, StateTyp_GeneralMulti, 0x40, Result_CurrentStateError},
        {0x0F, StateTyp_GeneralMulti, 0x46, Result_Success},
        {0x2F, StateTyp_GeneralVoice, 0x46, Result_VoiceTypeError},
        {0x30, StateTyp_GeneralMulti, 0x47, Result_Success},
        {0x30, StateTyp_GeneralVoice, 0x47, Result_CurrentStateError},
        {0x0A, StateTyp_GeneralMulti, 0x0D, Result_DoNothing},
        {0x0A, StateTyp_GeneralMulti, 0x43, Result_UnknownError},
    };
    for (const auto& c : cases) {
        enter(c.state);
        // This result is not looked at, as some of these headers are refused themselves: 0x0F in a
        // multi gives Result_CurrentStateError. enter leaves a normal voice in part 0, which is
        // why the block under 0x2F ends in Result_VoiceTypeError.
        check(0x0E, c.target, 0);
        EXPECT_EQ(check(c.block, 0, 0), c.result) << std::hex << int{c.target} << ' ' << int{c.block};
    }
}

TEST_F(ReceivedBulk, TheTargetDecidesWhereADumpEnds) {
    enter(StateTyp_GeneralMulti);
    const auto set = tools.createTemporaryModel();
    // Fills the set anew for each step. The name in the voice of the given part tells later where
    // that voice went.
    const auto prepare = [&](std::uint16_t part, const char* name) {
        set->initializeMulti();
        set->initializeArpeggio();
        set->initializeVoice(part, VoiceParameterModel::NormalVoice).common.name.setString(name, false);
    };
    const auto nameOfScratch = [&] { return set->getVoiceModel(0)->common.name.getString(); };

    prepare(0, "Stored");
    EXPECT_EQ(tools.storeForReceivedSysExBulk(set.get(), 0x0A, 5), Result_Success);
    EXPECT_EQ(tools.storeForReceivedSysExBulk(set.get(), 0x20, 5), Result_DoNothing);
    EXPECT_EQ(tools.storeForReceivedSysExBulk(set.get(), 0x0F, 0), Result_CurrentStateError);
    std::string name;
    // Number 5 under target 0x0A has become content 0x3F0805, with the number as its last byte.
    EXPECT_EQ(assistant.getWork()->getContentName(ContSrv::ContType_Voice, 0x3F0805, name),
              ContSrv::ContRes_Success);

    prepare(3, "Part");
    // Under 0x30 the number is a part: voice 3 of the set goes to the voice model of part 3 in the
    // editor.
    EXPECT_EQ(tools.storeForReceivedSysExBulk(set.get(), 0x30, 3), Result_Success);
    EXPECT_EQ(assistant.getVoiceModel(3)->common.name.getString(), "Part");

    // Another name has to be in the set before loading. It survives the load under 0x5F, which
    // does nothing, and gives way to "Stored" under 0x0A with the number used for storing.
    prepare(0, "Other");
    EXPECT_EQ(tools.loadForReceivedSysExBulk(set.get(), 0x5F, 0), Result_DoNothing);
    EXPECT_EQ(nameOfScratch(), "Other");
    EXPECT_EQ(tools.loadForReceivedSysExBulk(set.get(), 0x0A, 5), Result_Success);
    EXPECT_EQ(nameOfScratch(), "Stored");
}

} // namespace

} // namespace CMA
