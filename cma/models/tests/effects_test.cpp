/*
 * Checks the rules that tie the values of an effect block together: five selectors at the front
 * and the parameters behind them. A write to a selector can bring the others into line and load
 * the parameters from the template that the spec tables hold for the type and preset. The tests
 * write through param16 and compare both groups with those tables. Loading a stored block needs
 * these rules switched off for a while.
 */
#include "cma/models/tests/livemodels.h"

#include "cma/models/temporarycoremodel.h"

#include <vector>

namespace CMA {
namespace {

using Effect = EffectParameterSpecTableInterface;

// The text length asked for: 255 gives "Flanger" where 0 gives "Flg".
constexpr std::uint8_t FullText = 255;

class Effects : public testing::Test {
protected:
    Effects() { multi.initialize(false); }

    // MSB, LSB, type, category, preset.
    static std::vector<int> selectors(EffectNodeBase& node) {
        std::vector<int> values;
        for (std::uint16_t i = 0; i < Effect::SelectorSum; ++i) values.push_back(node.param16.value(i));
        return values;
    }
    static std::vector<int> parameters(EffectNodeBase& node) {
        std::vector<int> values;
        // The selectors come first, so slot 0 of a template is index 5 of the block.
        for (std::uint16_t i = Effect::SelectorSum; i < node.param16.getElementSum(); ++i)
            values.push_back(node.param16.value(i));
        return values;
    }
    static std::vector<int> templateOf(const EffectParameterSpecTable& type, std::size_t number) {
        const auto& values = type.templates[number].values;
        return {values.begin(), values.begin() + static_cast<std::ptrdiff_t>(type.parameters.size())};
    }
    static const char* text(EffectNodeBase& node, std::uint16_t index, std::uint16_t value) {
        return node.param16.getSpec()->textOfValue(index, FullText, ModelSrv::StringFormat_Void, value);
    }

    // Built in this order, as each member needs the one before it.
    EvtSrv::EventPortManager manager;
    TemporaryCoreModel models{&manager, instrumentModelSpec};
    MultiParameterModel& multi = *models.getMultiModel();
    EffectNodeBase& block = *multi.adInsertion.blocks.getElement(0);
};

TEST_F(Effects, StartWithTheirUsualType) {
    EXPECT_EQ(selectors(multi.reverb), (std::vector{0x01, 0x00, 1, 1, 0}));
    EXPECT_EQ(selectors(multi.chorus), (std::vector{0x03, 0x00, 11, 3, 0}));
    EXPECT_EQ(selectors(multi.masterEffect), (std::vector{0x08, 0x20, 3, 2, 0}));
    EXPECT_EQ(selectors(block), (std::vector{0x00, 0x00, 0, 0, 0}));
    EXPECT_EQ(parameters(multi.reverb), templateOf(reverbParameterSpecTable[1], 0));
}

TEST_F(Effects, AgreeWithEachSelector) {
    struct Write {
        std::uint16_t index;
        std::uint16_t value;
    };
    struct Case {
        std::vector<Write> writes;
        std::vector<int> selectors;
    };
    const Case cases[] = {
        {{{Effect::Msb, 0x04}}, {0x04, 0x00, 11, 3, 0}}, // means nothing without its LSB
        {{{Effect::Msb, 0x04}, {Effect::Lsb, 0x10}}, {0x04, 0x10, 17, 4, 0}},
        {{{Effect::Type, 16}}, {0x04, 0x00, 16, 4, 0}},
        {{{Effect::Category, 2}}, {0x02, 0x00, 4, 2, 0}},
        {{{Effect::Category, 3}}, {0x03, 0x00, 11, 3, 0}}, // the type is one of these already
        {{{Effect::Msb, 0x7F}, {Effect::Lsb, 0x7F}}, {0x00, 0x00, 0, 0, 0}},
        {{{Effect::Type, 23}}, {0x03, 0x00, 11, 3, 0}}, // there is none
        {{{Effect::Type, 8}, {Effect::Preset, 3}}, {0x02, 0x40, 8, 2, 3}},
    };
    for (const auto& [writes, expected] : cases) {
        // Each case starts at 03 00, type 11, category 3. MSB 04 alone leaves type 11 in place,
        // although 04 00 is the pair of type 16; the LSB 10 written after it completes the choice
        // and gives type 17 of category 4.
        multi.chorus.initialize(false);
        for (const auto& [index, value] : writes) multi.chorus.param16.write(index, value);
        EXPECT_EQ(selectors(multi.chorus), expected);
        EXPECT_EQ(parameters(multi.chorus), templateOf(chorusParameterSpecTable[expected[2]], expected[4]));
    }
}

TEST_F(Effects, AnnounceAllParametersOfANewPreset) {
    multi.chorus.param16.write(Effect::Type, 8);
    // Attached after the type is set, so only the news of the preset is heard.
    NewsUpdater news(multi.chorus.param16);
    multi.chorus.param16.write(Effect::Preset, 1);
    std::string expected = "4=1";
    const auto values = templateOf(chorusParameterSpecTable[8], 1);
    // Slots that the type leaves unused have no values and are not told. Slot 0 is told as index
    // 5, and the initialize call comes after all values.
    for (std::uint16_t slot = 0; slot < values.size(); ++slot)
        if (chorusParameterSpecTable[8].parameters[slot].valueCount != 0)
            expected += " " + std::to_string(slot + 5) + "=" + std::to_string(values[slot]);
    EXPECT_EQ(news.take(), expected + " initialize");
}

TEST_F(Effects, KeepWhatIsLoadedWhileNothingFollows) {
    auto& chorus = multi.chorus.param16;
    chorus.write(Effect::Type, 8);
    chorus.write(Effect::Preset, 2);
    chorus.write(5, 1234);
    std::uint32_t size = 0;
    // With no buffer given, the block allocates the image, which has to go back through
    // destroyMemoryImage.
    void* image = chorus.createMemoryImage(size, nullptr, ModelSrv::ModelPartIndex_All);
    const auto loadedSelectors = selectors(multi.chorus);
    const auto loadedParameters = parameters(multi.chorus);

    multi.chorus.initialize(true);
    // With following on, the loaded selectors would fetch their template and overwrite the 1234
    // that the image holds.
    chorus.getSpec()->enableFollowing(false);
    chorus.setMemoryImage(image, size, true, ModelSrv::ModelPartIndex_All);
    chorus.getSpec()->enableFollowing(true);
    ModelSrv::ModelPart::destroyMemoryImage(image);
    EXPECT_EQ(selectors(multi.chorus), loadedSelectors);
    EXPECT_EQ(parameters(multi.chorus), loadedParameters);
}

TEST_F(Effects, AreInitialisedAlsoWhenTheBankSelectSeemsRight) {
    auto& chorus = multi.chorus.param16;
    // With following off, type 8 is written while MSB and LSB keep 03 00, the pair of the initial
    // type 11. The initialization must not conclude from that pair that nothing is left to do.
    chorus.getSpec()->enableFollowing(false);
    chorus.write(Effect::Type, 8);
    chorus.write(Effect::Preset, 2);
    chorus.getSpec()->enableFollowing(true);
    multi.chorus.initialize(false);
    EXPECT_EQ(selectors(multi.chorus), (std::vector{0x03, 0x00, 11, 3, 0}));
    EXPECT_EQ(parameters(multi.chorus), templateOf(chorusParameterSpecTable[11], 0));
}

TEST_F(Effects, ShowTheParametersOfTheirType) {
    // Names, texts and limits depend on the current type, so each group of checks writes the type
    // first. Index 5 is a time under type 8 and a note length under type 18.
    auto* chorus = static_cast<Effect*>(multi.chorus.param16.getSpec());
    multi.chorus.param16.write(Effect::Type, 8);
    EXPECT_STREQ(chorus->name(5), "Delay Time L");
    EXPECT_STREQ(text(multi.chorus, 5, 16383), "1638.3ms");
    EXPECT_STREQ(text(multi.chorus, Effect::Type, 8), "Delay LR");
    EXPECT_STREQ(text(multi.chorus, Effect::Preset, 3), "Short");
    EXPECT_FALSE(chorus->isValid(14)); // "Dry/Wet Balance" is that of insertion effects alone
    EXPECT_STREQ(chorus->categoryName(4, 0), "Flg");
    EXPECT_STREQ(chorus->categoryName(4, FullText), "Flanger");
    EXPECT_EQ(chorus->templateValue(5, 0x02, 0x40, 3), chorusParameterSpecTable[8].templates[3].values[0]);

    multi.chorus.param16.write(Effect::Type, 18);
    EXPECT_STREQ(text(multi.chorus, 5, 29), "4thX16");
    multi.chorus.param16.write(Effect::Type, 1);
    // Under type 1 this parameter does not go beyond 63.
    multi.chorus.param16.write(7, 127);
    EXPECT_EQ(multi.chorus.param16.value(7), 63);

    block.param16.write(Effect::Type, 4);
    EXPECT_STREQ(block.param16.getSpec()->name(14), "Dry/Wet Balance");
}

} // namespace
} // namespace CMA
