/*
 * Checks the parameter models through tables of cases, each naming a block of byte parameters, an
 * index and the values expected there. The fixture builds the models, initialises them and hands
 * out references into them, so a test starts from initial values and first writes what its cases
 * depend on. Texts, counts and conversions are asked of the block's spec, while corrections and
 * steps go through the block, which stores the result. The last test needs no table: it walks down
 * the model trees and steps through the legal values of the byte blocks it finds.
 */
#include "cma/models/tests/livemodels.h"

#include "cma/models/temporarycoremodel.h"

namespace CMA {
namespace {

// A length of 255 asks for the long text. The element spec compares with 255 and doesn't measure,
// so with 8 it gives "D BEF" although "DualBEF" would fit.
constexpr std::uint8_t FullText = 255;
constexpr std::uint8_t ShortText = 8;
constexpr auto Plain = ModelSrv::StringFormat_Void;
constexpr auto WithUnit = ModelSrv::StringFormat_WithUnit;

constexpr std::uint8_t Normal = VoiceParameterModel::NormalVoice;
constexpr std::uint8_t Drum = VoiceParameterModel::DrumVoice;

// Models that don't depend on each other, initialised.
class Parameters : public testing::Test {
protected:
    // The references below are bound before this body runs, so it can already use them. The voice
    // types given here decide which parameters the two voices have.
    Parameters() {
        multi.initialize(false);
        arpeggio.initialize(false, false, true);
        master.initialize(false);
        system.initialize(false);
        additional.initialize(false);
        normal.initialize(Normal);
        drum.initialize(Drum);
    }

    // Declared before the models, which take its address, and therefore destroyed after them.
    EvtSrv::EventPortManager manager;
    TemporaryCoreModel models{&manager, instrumentModelSpec};
    MultiParameterModel& multi = *models.getMultiModel();
    ArpeggioParameterModel& arpeggio = *models.getArpeggioModel();
    MasterParameterModel& master = *models.getMasterModel();
    SystemParameterModel& system = *models.getSystemModel();
    AdditionalParameterModel& additional = *models.getAdditionalModel();
    VoiceParameterModel& normal = *models.getVoiceModel(0);
    VoiceParameterModel& drum = *models.getVoiceModel(1);
    // The same element parameters seen through two voice types: what is legal for an element of
    // the normal voice may not be for a key of the drum voice.
    ModelParams<std::uint8_t>& element = normal.elements.getElement(0)->param8;
    ModelParams<std::uint8_t>& key = drum.elements.getElement(0)->param8;
    ModelParams<std::uint8_t>& part = multi.parts.getElement(0)->param8;
    ModelParams<std::uint8_t>& adInput = multi.audioInputParts.getElement(0)->param8;
    ModelParams<std::uint8_t>& tessnetInput = multi.audioInputParts.getElement(1)->param8;
};

TEST_F(Parameters, ReadAsOnTheDisplay) {
    struct Case {
        ModelParams<std::uint8_t>& block;
        std::uint16_t index;
        std::uint8_t value;
        const char* text;
        std::uint8_t length = FullText;
        std::uint8_t format = Plain;
    };
    // Gives part 1 another bank than part 0, so that the same value 127 at index 23 reads "drum"
    // there and "L&R" in part 0.
    multi.parts.getElement(1)->voice.write(1, 0x20);
    // Many texts are the value less an offset: 133 - 128 gives "+5", 8 - 128 gives "-120", 40 - 64
    // gives "-24semi". Program 127 counts from 1 as 128, and with its unit also as group and
    // number: 127 = 7 * 16 + 15, the 16th of the eighth group, H16.
    const Case cases[] = {
        {arpeggio.common.param8, 5, 8, "-120"},
        {arpeggio.common.param8, 5, 133, "+5"},
        {normal.common.param8, 39, 14, "Tessnet"}, // the 12th of its sources
        {normal.common.param8, 60, 5, "16th"},
        {drum.common.param8, 40, 65, "volume"},
        {drum.common.param8, 6, 64, "----"},
        {element, 84, 21, "thru"},
        {element, 84, 17, "DualBEF"}, // the 17th of its types
        {element, 84, 17, "D BEF", ShortText},
        {element, 10, 2, "key off sound"},
        {element, 10, 2, "key off", ShortText},
        {key, 21, 64, "asL"},
        {part, 1, 127, "off"},
        {part, 1, 99, "99"}, // no channel at all
        {part, 23, 127, "L&R"},
        {multi.parts.getElement(1)->param8, 23, 127, "drum"},
        {multi.parts.getElement(0)->voice, 2, 127, "128"},
        {multi.parts.getElement(0)->voice, 2, 127, "128(H16)", FullText, WithUnit},
        {adInput, 6, 112, "vocoder"},
        {master.common.param8, 0, 3, "multi"},
        {system.system.param8, 1, 40, "-24semi", FullText, WithUnit},
        {system.system.param8, 49, 17, "off"},
        {additional.multi.param8, 5, 16, "off"},
        {additional.multi.param8, 5, 17, "17"}, // legal, but without a text
    };
    for (const auto& [block, index, value, text, length, format] : cases)
        EXPECT_STREQ(block.getSpec()->textOfValue(index, length, format, value), text)
            << block.getSpec()->name(index) << " " << int{value};
}

TEST_F(Parameters, TakeTheTextsThatTheyShow) {
    const auto valueOf = [](ModelParams<std::uint8_t>& block, std::uint16_t index, const char* text) {
        std::uint8_t value = 255;
        // The result is an int, so -1 for a refused text can't be mistaken for one of the byte
        // values.
        return block.getSpec()->valueOfText(index, FullText, Plain, text, value) ? value : -1;
    };
    EXPECT_EQ(valueOf(arpeggio.common.param8, 5, "+5"), 133);
    EXPECT_EQ(valueOf(element, 84, "DualBEF"), 17);
    EXPECT_EQ(valueOf(part, 1, "off"), 127);
    // Reading is stricter than showing: a value between the channels and 127 is shown as its plain
    // number, but that number isn't taken as a text.
    EXPECT_EQ(valueOf(part, 1, "17"), -1);
}

TEST_F(Parameters, CorrectOrRefuseWhatIsWritten) {
    struct Case {
        ModelParams<std::uint8_t>& block;
        std::uint16_t index;
        std::uint8_t written;
        int stored;
    };
    auto& remote = *models.getRemoteModel();
    auto& keybank = models.getWaveformModel()->parts.getElement(0)->elements.getElement(0)->keybanks;
    // The sub-category at index 1 is limited by the category at index 0, so the category has to be
    // there before the cases run.
    normal.common.param8.write(0, 4);
    multi.common.param8.write(0, 4);
    system.system.param8.write(46, 13);
    multi.masterEq.param8.write(3, 1);
    // Makes the EQ of element 1 parametric, while element 0 keeps its initial type. That is why
    // index 121 is held at 83 or above in one and at 182 or below in the other.
    normal.elements.getElement(1)->param8.write(119, 1);
    // The cases share the models, so their order counts. Break point 2 (index 52) goes to 37 and
    // then to 59, and only because it is left at 59 does 90 at index 51 become 58. A refused value
    // leaves the earlier one standing, as 2 leaves 1 at index 39, whereas others are replaced.
    const Case cases[] = {
        {normal.common.param8, 1, 9, 4}, // sub-categories of category 4
        {multi.common.param8, 1, 9, 3},
        {normal.common.param8, 39, 2, 1}, // refused
        {normal.common.param8, 39, 3, 3},
        {drum.common.param8, 40, 40, 0},
        {drum.common.param8, 40, 65, 65},
        {element, 5, 5, 0},
        {key, 5, 5, 5},
        {element, 52, 30, 37}, // behind break point 1 at 36
        {element, 52, 70, 59}, // in front of break point 3 at 60
        {element, 51, 90, 58},
        {element, 121, 200, 182},
        {normal.elements.getElement(1)->param8, 121, 50, 83},
        {part, 1, 16, 0},
        {part, 54, 2, 0},
        {adInput, 6, 112, 112},
        {tessnetInput, 6, 112, 0},
        {tessnetInput, 7, 1, 0},
        {multi.masterEq.param8, 1, 4, 10},
        {master.common.param8, 0, 2, 0},
        {remote.controllers.getElement(0)->param8, 0, 200, 127},
        {keybank.getElement(0)->param8, 2, 0, 1},
        {system.system.param8, 6, 16, 16},
        {system.system.param8, 7, 16, 0},
        {system.system.param8, 47, 40, 31}, // the bank has 32 programs
        {additional.multi.param8, 4, 249, 250},
        {additional.multi.param8, 4, 253, 252},
    };
    for (const auto& [block, index, written, stored] : cases) {
        block.write(index, written);
        EXPECT_EQ(block.value(index), stored) << block.getSpec()->name(index) << " " << int{written};
    }
}

TEST_F(Parameters, StepAlongTheirLegalValues) {
    struct Case {
        ModelParams<std::uint8_t>& block;
        std::uint16_t index;
        std::uint8_t from;
        int up;
        int down;
    };
    // A step goes to the next legal value and not to the next number: from 1 to 3 where 2 is
    // missing, from 15 to 127 for a channel. At either end the value stays.
    const Case cases[] = {
        {normal.common.param8, 39, 1, 3, 0},
        {normal.common.param8, 39, 14, 14, 13},
        {drum.common.param8, 40, 32, 65, 31},
        {element, 84, 8, 10, 7},
        {part, 1, 15, 127, 14},
        {part, 1, 127, 127, 15},
        {tessnetInput, 6, 65, 65, 64},
        {master.common.param8, 0, 1, 3, 0},
        {system.sequencer.param8, 1, 65, 65, 64},
        {arpeggio.common.param8, 5, 248, 248, 247},
    };
    for (const auto& [block, index, from, up, down] : cases) {
        block.write(index, from);
        block.incValue(index, false);
        EXPECT_EQ(block.value(index), up) << block.getSpec()->name(index);
        // Written again because the step up has already moved the value.
        block.write(index, from);
        block.decValue(index, false);
        EXPECT_EQ(block.value(index), down) << block.getSpec()->name(index);
    }
}

TEST_F(Parameters, KnowHowManyValuesTheyHave) {
    auto& keybank =
        *models.getWaveformModel()->parts.getElement(0)->elements.getElement(0)->keybanks.getElement(0);
    // Category 16 leaves a single sub-category, so the count at index 1 depends on this write.
    normal.common.param8.write(0, 16);
    EXPECT_EQ(normal.common.param8.getSpec()->valueCount(1), 1u);
    EXPECT_EQ(normal.common.param8.getSpec()->valueCount(60), 20u);
    EXPECT_EQ(normal.common.param8.getSpec()->valueCount(40), 102u);
    EXPECT_EQ(drum.common.param8.getSpec()->valueCount(40), 36u);
    // A parameter that the voice type lacks has no values at all.
    EXPECT_EQ(drum.common.param8.getSpec()->valueCount(60), 0u);
    EXPECT_EQ(tessnetInput.getSpec()->valueCount(6), 4u);
    EXPECT_EQ(keybank.param32.getSpec()->valueCount(0), 0xFFFFFFFFu);
}

// Starts at the minimum and follows the steps, with k as the position among the legal values: at
// index 39 of a normal voice, value 14 is the 12th and has k = 11. A failed ASSERT leaves only
// this function, so the walk goes on with the next block.
void checkAllValues(ModelParams<std::uint8_t>& block) {
    auto& spec = *block.getSpec();
    for (std::uint16_t i = 0; i < block.getElementSum(); ++i) {
        if (!spec.isValid(i)) continue;
        auto value = spec.minValue(i);
        for (std::uint32_t k = 0; k < spec.valueCount(i); ++k) {
            // correct() may change its argument, so a legal value is recognised by coming back
            // unchanged.
            const auto before = value;
            // As a string the text is compared by content; two char pointers would be compared by
            // address.
            const std::string text = spec.textOfValue(i, FullText, Plain, value);
            ASSERT_TRUE(spec.correct(&block, i, value)) << spec.name(i) << " " << int{value};
            ASSERT_EQ(value, before) << spec.name(i);
            ASSERT_EQ(spec.indexOfValue(i, value), k) << spec.name(i);
            ASSERT_EQ(spec.valueOfIndex(i, k), value) << spec.name(i);
            ASSERT_NE(text, "") << spec.name(i) << " " << int{value};
            // In the last round there is nothing to step to, and the value has to stay at the
            // maximum for the check after the loop.
            spec.increment(&block, i, value);
        }
        EXPECT_EQ(value, spec.maxValue(i)) << spec.name(i);
    }
}

// Goes depth first, children before the part itself. Blocks of wider parameters fail the cast and
// are only passed through.
void checkAllValuesBelow(ModelSrv::ModelPart& part, int& blocks) {
    std::vector<std::uint16_t> ids;
    part.getChildIds(ids);
    for (const auto id : ids) checkAllValuesBelow(*part.getChildPart(id), blocks);
    if (auto* block = dynamic_cast<ModelParams<std::uint8_t>*>(&part)) {
        checkAllValues(*block);
        ++blocks;
    }
}

TEST_F(Parameters, AcceptAndShowEveryValueThatAStepLeadsTo) {
    // The bank limits the program at index 47, so a smaller one would shorten the range that is
    // walked.
    system.system.param8.write(46, 0); // a bank with all programs
    int blocks = 0;
    for (ModelSrv::ModelPart* part : std::initializer_list<ModelSrv::ModelPart*>{
             &multi, &arpeggio, &master, &system, &additional, models.getRemoteModel(),
             models.getWaveformModel(), &normal.common, &normal.insertion, normal.elements.getElement(0),
             &normal.audition, &drum.common, &drum.insertion, drum.elements.getElement(0)})
        checkAllValuesBelow(*part, blocks);
    // Without this the test would also pass if the walk found no blocks.
    EXPECT_GT(blocks, 200);
}

} // namespace
} // namespace CMA
