/*
 * Checks what goes out when the editor's own state changes: selection, solo and mute, bypass, and
 * the comparison of programs. The first test runs a table of changes through voice, performance
 * and multi mode and compares the messages with a list for each. The other two look past the
 * messages, at whether the models accept writes and at which effect blocks announce themselves
 * anew. Each test drops the messages of its own preparations before the change it is about.
 */
#include "cma/models/arpeggioparametermodel.h"
#include "cma/models/multiparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/models/tests/livemodels.h"
#include "cma/models/voiceparametermodel.h"
#include "cma/updaters/tests/messagestest.h"

#include <functional>

namespace CMA {
namespace {

// What the editor's own state sets off.
class EditorMessages : public MessagesTest {};

TEST_F(EditorMessages, TellWhatIsSelectedAndSwitched) {
    using namespace ADD;
    const struct {
        const char* what;
        std::function<void(AdditionalParameterModel&)> change;
        // The order of the messages counts, and an empty list means that the mode must stay
        // silent.
        Sent inVoice, inPerformance, inMulti;
    } cases[] = {
        {"the selected part, and the one heard alone",
         [](auto& a) {
             // The solo message holds the switch and then the part. While solo is on, a new
             // selection has to send both messages, or the instrument would go on playing part 5
             // alone.
             a.common.param8.write(CommonParam8::CurrentSelectPart, 5);
             a.common.param8.write(CommonParam8::PartSoloSwitch, 1);
             a.common.param8.write(CommonParam8::CurrentSelectPart, 15);
         },
         {"64 03 00 05", "64 01 00 01 05", "64 03 00 0F", "64 01 00 01 0F"},
         {"64 03 00 05", "64 01 00 01 05", "64 03 00 0F", "64 01 00 01 0F"},
         {"64 03 00 05", "64 01 00 01 05", "64 03 00 0F", "64 01 00 01 0F"}},
        {"a muted part",
         [](auto& a) {
             // Data is the switch followed by the part: 01 02 mutes part 2, and 00 02 lets it
             // sound again.
             a.parts.getElement(2)->param8.write(PartParam8::PartMuteSwitch, 1);
             a.parts.getElement(2)->param8.write(PartParam8::PartMuteSwitch, 0);
         },
         {"64 00 00 01 02", "64 00 00 00 02"},
         {"64 00 00 01 02", "64 00 00 00 02"},
         {"64 00 00 01 02", "64 00 00 00 02"}},
        {"assignable switches",
         [](auto& a) {
             // Both switches of a part travel in one byte, switch 1 as bit 0 and switch 2 as bit
             // 1. Switch 2 alone gives 02, both give 03, and 09 is the part.
             a.parts.getElement(9)->param8.write(PartParam8::AssignableSwitch2, 1);
             a.parts.getElement(9)->param8.write(PartParam8::AssignableSwitch1, 1);
         },
         {"70 05 00 02 09", "70 05 00 03 09"},
         {"70 05 00 02 09", "70 05 00 03 09"},
         {"70 05 00 02 09", "70 05 00 03 09"}},
        {"the voice",
         [](auto& a) { a.voice.param8.write(VoiceParam8::BankSelectLsb, 5); },
         {"65 00 01 05"},
         {},
         {"65 00 01 05"}},
        {"the multi",
         [](auto& a) { a.multi.param8.write(MultiParam8::CurrentNumber, 5); },
         {},
         {},
         {"64 04 00 05"}},
        {"bypassed effects",
         [](auto& a) {
             // The message holds the bits of all bypassed effects so far. Effect 2 has bit 0,
             // effect 0 has bit 2, effect 1 has bit 3 and effect 3 has bit 4, so the sum grows
             // from 01 to 05, 0D and 1D. The mixed order of writes shows that bits don't follow
             // the indices.
             for (const std::uint16_t effect : {2, 0, 1, 3}) a.bypass.param8.write(effect, 1);
         },
         {"70 03 00 01", "70 03 00 05", "70 03 00 0D", "70 03 00 1D"},
         {"70 03 00 01", "70 03 00 05", "70 03 00 0D", "70 03 00 1D"},
         {"70 03 00 01", "70 03 00 05", "70 03 00 0D", "70 03 00 1D"}},
        {"tempo, template and quick setup",
         [](auto& a) {
             a.tempo.param8.write(0, 1);
             a.remote.param8.write(RemoteParam8::CurrentTemplateStore, 3);
             a.utility.param8.write(UtilityParam8::QuickSetupNumber, 2);
         },
         {"70 07 00 01", "01 21 00 03", "70 02 00 02"},
         {"70 07 00 01", "01 21 00 03", "70 02 00 02"},
         {"70 07 00 01", "01 21 00 03", "70 02 00 02"}},
        {"a favourite of the drum voices",
         [](auto& a) {
             // Six writes make one message, which holds the last three values of the array but not
             // the 3F. Once the program is 70, clearing the flag sends nothing either.
             const std::uint8_t favorite[] = {0x3F, 0x20, 5, 1};
             for (std::uint16_t i = 0; i < 4; ++i) a.favorite.param8.write(i, favorite[i]);
             a.favorite.param8.write(FavoriteParam8::ProgramNumber, 70); // there are 64
             a.favorite.param8.write(FavoriteParam8::FavoriteFlag, 0);
         },
         {"71 20 05 01"},
         {"71 20 05 01"},
         {"71 20 05 01"}},
        {"nothing by itself",
         [](auto& a) {
             a.common.param8.write(CommonParam8::ArpeggioEffectFunctionSelect, 1);
             a.parts.getElement(0)->param8.write(PartParam8::CurrentSelectElement, 3);
             a.parts.getElement(0)->elements.getElement(3)->param8.write(0, 1);
             a.parts.getElement(0)->param8.write(PartParam8::ElementSoloSwitch, 1);
         },
         {},
         {},
         {}},
    };
    for (const auto mode : {VoiceMode, PerformanceMode, MultiMode}) {
        enter(mode);
        for (const auto& c : cases) {
            SCOPED_TRACE(testing::Message() << c.what << " in mode " << mode);
            // The reset comes before the messages are dropped, so that whatever it sends isn't
            // taken for the effect of the change.
            additional.initialize(true);
            forgetSent();
            c.change(additional);
            EXPECT_EQ(sent(), mode == VoiceMode         ? c.inVoice
                              : mode == PerformanceMode ? c.inPerformance
                                                        : c.inMulti);
            // Whatever group was used for sending, the current one must be the edit group again
            // afterwards.
            EXPECT_EQ(assistant.currentGroupId(), GroupId_Edit);
        }
    }
}

TEST_F(EditorMessages, WhileProgramsAreComparedTheModelsTakeNoEdits) {
    constexpr auto EditState = ADD::CommonParam8::ModeEditCompare;
    // Flipping the lowest bit makes sure that the written value differs from the old one, so an
    // unchanged value means a refused write. An accepted one stays in the model.
    const auto takesEdits = [&](auto& block, std::uint16_t index) {
        const auto before = block.value(index);
        block.write(index, before ^ 1);
        return block.value(index) != before;
    };
    for (const auto mode : {VoiceMode, PerformanceMode, MultiMode}) {
        SCOPED_TRACE(mode);
        enter(mode);
        // Voice mode keeps the state of editing and comparing with the first part, the other modes
        // keep it in the common block.
        auto& state = mode == VoiceMode ? additional.parts.getElement(0)->param8 : additional.common.param8;
        const auto expectEdits = [&](bool taken) {
            EXPECT_EQ(takesEdits(assistant.getMultiModel()->common.param8, MultiCommonParam8::Volume), taken);
            EXPECT_EQ(takesEdits(assistant.getVoiceModel(0)->common.param8, VoiceCommonParam8::Volume),
                      taken);
            EXPECT_EQ(takesEdits(assistant.getArpeggioModel()->parts.getElement(0)->param8,
                                 ArpeggioPartParam8::Loop),
                      taken);
        };
        // The state goes from 1, edited, to 2, compared, and back.
        state.write(EditState, 1);
        forgetSent();
        state.write(EditState, 2);
        EXPECT_EQ(sent(), mode == PerformanceMode ? Sent{} : Sent{"0A 00 02 01"});
        expectEdits(false);
        state.write(EditState, 1);
        // This list also covers the writes tried while comparing: since it holds just the end of
        // the comparison, the refused writes sent nothing. Accepted ones could send, so they are
        // tried after this line.
        EXPECT_EQ(sent(), mode == PerformanceMode ? Sent{} : Sent{"0A 00 02 00"});
        expectEdits(true);
    }
}

// Only the tone generator is told again.
TEST_F(EditorMessages, BypassedInsertionEffectsAreReadAnew) {
    enter(MultiMode);
    auto& multi = *assistant.getMultiModel();
    multi.initialize(true);
    // Without its switch, part 2 has no insertion unit, while part 1 keeps the one it has by
    // default.
    multi.parts.getElement(2)->param8.write(MultiPartParam8::InsertionSwitch, 0);
    auto& served = assistant.getVoiceModel(1)->insertion.blocks.getElement(0)->param16;
    auto& unserved = assistant.getVoiceModel(2)->insertion.blocks.getElement(0)->param16;
    constexpr std::uint16_t DelayLr = 9;
    // Both voices get the same effect, so the switch of the part is what sets them apart.
    for (auto* block : {&served, &unserved}) block->write(EffectParameterSpecTableInterface::Type, DelayLr);
    // The listeners start after the preparation and hear of nothing before the bypass.
    NewsUpdater<std::uint16_t> servedNews(served);
    NewsUpdater<std::uint16_t> unservedNews(unserved);
    forgetSent();
    additional.bypass.param8.write(ADD::BypassParam8::InsertionEffect, 1);
    EXPECT_EQ(servedNews.take(), " initialize");
    EXPECT_EQ(unservedNews.take(), "");
    // The instrument gets the bypass bit alone, not the effect's parameters.
    EXPECT_EQ(sent(), Sent{"70 03 00 01"});
}

} // namespace
} // namespace CMA
