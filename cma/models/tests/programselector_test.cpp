/*
 * Checks how a program is selected by bank and number: by steps, by change of bank, by correction
 * of a wanted selection and by lookup in the bank tables. The programs() object of a part works on
 * the selection stored in that part, so a test writes a start, calls one operation and reads the
 * three values back. The table lookups are static and need no model. A flag decides whether the
 * bank of the mixing voices, 0x3F/0x3C, takes part as the last one.
 */
#include "cma/models/tests/livemodels.h"

#include "cma/models/temporarycoremodel.h"

namespace CMA {
namespace {

class Programs : public testing::Test {
protected:
    // The bank comes before the program because the bank decides how many programs there are.
    static void select(ModelParams<std::uint8_t>& block, ProgramSelection selection) {
        block.write(0, selection.msb);
        block.write(1, selection.lsb);
        block.write(2, selection.program);
    }
    // Widened to int, so that a failed comparison prints numbers and not characters.
    static std::array<int, 3> selectionOf(ModelParams<std::uint8_t>& block) {
        return {block.value(0), block.value(1), block.value(2)};
    }

    EvtSrv::EventPortManager manager;
    TemporaryCoreModel models{&manager, instrumentModelSpec};
    MultiParameterModel::PartNode& part = *models.getMultiModel()->parts.getElement(0);
};

TEST_F(Programs, StepThroughTheBanks) {
    struct Case {
        ProgramSelection from;
        int step;
        bool withMixingVoices;
        bool crossBanks;
        // The expected return value: false only if the selection stays as it is. A step that is
        // cut short at the end still counts, as from program 1 by -3 to 0.
        bool steps;
        std::array<int, 3> to;
    };
    // Steps count through the banks as one row. From 60 in a bank of 64 programs, 10 further is 70
    // - 64 = 6 in the next bank; 300 from the start is 300 - 2 * 128 = 44 in the third. Without
    // crossing, the step ends at the first or last program of the bank, and beyond the outermost
    // banks it ends at the outermost program.
    const Case cases[] = {
        {{0x3F, 0x00, 5}, 1, false, false, true, {0x3F, 0x00, 6}},
        {{0x3F, 0x20, 60}, 10, false, true, true, {0x3F, 0x28, 6}},
        {{0x3F, 0x20, 60}, 10, false, false, true, {0x3F, 0x20, 63}},
        {{0x3F, 0x20, 63}, 1, false, false, false, {0x3F, 0x20, 63}},
        {{0x3F, 0x00, 0}, 300, false, true, true, {0x3F, 0x02, 44}},
        {{0x7F, 0x00, 0}, 5, false, true, false, {0x7F, 0x00, 0}},
        {{0x7F, 0x00, 0}, 5, true, true, true, {0x3F, 0x3C, 4}},
        {{0x3F, 0x00, 0}, 65535, true, true, true, {0x3F, 0x3C, 15}},
        {{0x3F, 0x01, 1}, -3, false, true, true, {0x3F, 0x00, 126}},
        {{0x3F, 0x01, 1}, -3, false, false, true, {0x3F, 0x01, 0}},
        {{0x3F, 0x00, 1}, -3, false, true, true, {0x3F, 0x00, 0}},
        {{0x3F, 0x3C, 0}, -1, true, true, true, {0x7F, 0x00, 0}},
        {{0x11, 0x11, 9}, 1, false, true, true, {0x3F, 0x00, 10}}, // no bank counts as the first
    };
    for (const auto& [from, step, withMixingVoices, crossBanks, steps, to] : cases) {
        select(part.voice, from);
        auto programs = part.programs(withMixingVoices);
        // The sign only chooses the direction and the size is passed without it; 65535 is the
        // largest step that fits.
        const auto by = static_cast<std::uint16_t>(std::abs(step));
        ProgramSelection selected{};
        EXPECT_EQ(step > 0 ? programs.incrementProgramNumber(by, crossBanks, &selected)
                           : programs.decrementProgramNumber(by, crossBanks, &selected),
                  steps);
        EXPECT_EQ(selectionOf(part.voice), to);
        // The selection handed back has to match the stored one even when no step was possible.
        EXPECT_EQ((std::array<int, 3>{selected.msb, selected.lsb, selected.program}), to);
    }
}

TEST_F(Programs, ChangeTheBankAndStayInIt) {
    // Program 100 doesn't exist in the next bank, which has 64, so it becomes 63. Going back keeps
    // 63, as the old number isn't remembered.
    select(part.voice, {0x3F, 0x0B, 100});
    EXPECT_TRUE(part.programs(false).incrementBankSelect(true));
    EXPECT_EQ(selectionOf(part.voice), (std::array{0x3F, 0x20, 63}));
    EXPECT_TRUE(part.programs(false).decrementBankSelect(false));
    EXPECT_EQ(selectionOf(part.voice), (std::array{0x3F, 0x0B, 63}));
    // The last bank as long as the mixing voices are left out, and the last but one with them.
    select(part.voice, {0x7F, 0x00, 0});
    EXPECT_FALSE(part.programs(false).incrementBankSelect(true));
    EXPECT_TRUE(part.programs(true).incrementBankSelect(true));
    select(part.voice, {0x3F, 0x00, 0});
    EXPECT_FALSE(part.programs(false).decrementBankSelect(true));
}

TEST_F(Programs, StepFromTheCurrentNumberInVoiceAndPerformanceMode) {
    auto& additional = *models.getAdditionalModel();
    additional.initialize(false);
    additional.voice.param8.write(3, 20);
    // Created after the preparing write, so that only the step itself is reported.
    NewsUpdater voiceNews(additional.voice.param8);
    EXPECT_TRUE(additional.voice.programs().incrementProgramNumber(1, true));
    // The step starts from the 20 at index 3 and gives 21. The news are decimal: 63 is 0x3F.
    EXPECT_EQ(voiceNews.take(), "0=63 1=0 2=21");

    additional.performance.param8.write(3, 127);
    NewsUpdater performanceNews(additional.performance.param8);
    EXPECT_TRUE(additional.performance.programs().incrementProgramNumber(1, true));
    // 127 is the last number of its bank, so the step enters the next one at 0. Here index 3
    // changes along with index 2.
    EXPECT_EQ(performanceNews.take(), "0=63 1=65 2=0 3=0");
}

TEST_F(Programs, AreMadeValid) {
    struct Case {
        ProgramSelection wanted;
        std::array<int, 3> valid;
    };
    const Case cases[] = {
        {{0x3F, 0x20, 100}, {0x3F, 0x20, 63}},
        {{0x3F, 0x3C, 9}, {0x3F, 0x28, 9}}, // the mixing voices are not asked for
        {{0x01, 0x02, 90}, {0x3F, 0x28, 31}},
    };
    // The bank to fall back on: a wanted bank that can't be used is replaced by the one the part
    // has now, and its program is then limited to that bank, as 90 to 31.
    select(part.voice, {0x3F, 0x28, 5});
    for (const auto& [wanted, valid] : cases) {
        auto selection = wanted;
        part.programs(false).correctBankSelAndProgramNum(selection);
        EXPECT_EQ((std::array<int, 3>{selection.msb, selection.lsb, selection.program}), valid);
    }
    // Only the argument was corrected; the part keeps its own selection.
    EXPECT_EQ(selectionOf(part.voice), (std::array{0x3F, 0x28, 5}));
}

TEST_F(Programs, AreFoundInTheBankSelectTables) {
    std::uint16_t index = 0;
    std::uint16_t count = 0;
    EXPECT_FALSE(MultiParameterModel::checkBankSelect(0x3F, 0x3C, false));
    EXPECT_TRUE(MultiParameterModel::checkBankSelect(0x3F, 0x3C, true));
    EXPECT_TRUE(MultiParameterModel::getBankSelectIndx(0x7F, 0x00, index, count, false));
    EXPECT_EQ(index, 15);
    // The count depends on the flag, 16 without the mixing voices and 17 with them, and is set
    // even if the bank isn't found.
    EXPECT_EQ(count, 16);
    EXPECT_FALSE(MultiParameterModel::getBankSelectIndx(0x3F, 0x40, index, count, true));
    // The index for a bank that isn't in the table.
    EXPECT_EQ(index, 0xFFFF);
    EXPECT_EQ(count, 17);
    EXPECT_TRUE(MultiParameterModel::getPerfBankSelectIndx(0x3F, 0x43, index, count));
    EXPECT_EQ(index, 3);
    std::uint8_t msb = 0;
    std::uint8_t lsb = 0;
    EXPECT_TRUE(MultiParameterModel::getBankSelectMsbLsb(msb, lsb, 13, false));
    EXPECT_EQ(lsb, 0x28);
    // Indexes run from 0 to 15 here, so 16 is the first one refused.
    EXPECT_FALSE(MultiParameterModel::getBankSelectMsbLsb(msb, lsb, 16, false));
    EXPECT_FALSE(MultiParameterModel::getPerfBankSelectMsbLsb(msb, lsb, 4));
}

} // namespace
} // namespace CMA
