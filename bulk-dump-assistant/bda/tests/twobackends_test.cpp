// Two back ends with nothing but their bytes between them.

#include "bulk-dump-assistant/bda/tests/bulkpeer.h"
#include "cma/jobs/tests/jobtest.h"
#include "cma/models/coremodel.h"

#include <gmock/gmock.h>

namespace BDA {

namespace {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr auto VoiceMode = StmcSrv::StateTyp_GeneralVoice;
constexpr auto PerformanceMode = StmcSrv::StateTyp_GeneralPerformance;
constexpr auto MultiMode = StmcSrv::StateTyp_GeneralMulti;
constexpr auto NormalVoice = CMA::VoiceParameterModel::NormalVoice;
constexpr auto DrumVoice = CMA::VoiceParameterModel::DrumVoice;

// Random numbers hardly ever call up an effect.
void selectEffects(ModelSrv::ModelNode& node, std::minstd_rand& random) {
    // Goes down the tree and gives the effects it meets a type from 1 to typeCount - 1, never 0.
    // With ten types, random() % 9 is 0 to 8 and the type 1 to 9. There must be at least two
    // types, as one would make the divisor 0.
    for (auto* child : node.getChildParts()) {
        if (child->getClass() != ModelSrv::ModelPartClass_Part)
            selectEffects(static_cast<ModelSrv::ModelNode&>(*child), random);
        else if (auto* unit = dynamic_cast<CMA::EffectNodeParams*>(child))
            unit->write(CMA::EffectParameterSpecTableInterface::Type, 1 + random() % (unit->typeCount() - 1));
    }
}

// The effect types are written after the random values, which would otherwise replace them.
void edit(ModelSrv::ModelNode& node, std::minstd_rand& random) {
    CMA::editAll(node, random);
    selectEffects(node, random);
}

// The dump of an edited program, as that of a stored one.
std::vector<Message> readdressed(std::vector<Message> messages, Address stored) {
    // The first message is the header and the last the footer. They carry no data, so they can be
    // built anew with the place of the stored program and a fitting checksum; their high bytes
    // stay. The blocks between them go unchanged. The list must not be empty.
    for (auto* message : {&messages.front(), &messages.back()})
        *message = BulkPeer::dump({(*message)[7], stored.mid, stored.low});
    return messages;
}

class TwoBackEnds : public testing::Test {
protected:
    // Works both in a mode, with other values in one of them.
    void enter(std::uint32_t mode, std::uint8_t voiceType) {
        // Both peers get the same mode and voice type; what follows changes just the sender, which
        // makes their answers differ.
        for (auto* peer : {&sender, &receiver}) {
            auto& assistant = *peer->backEnd.assistant;
            assistant.changeState(mode, 0);
            assistant.changeStateMaster(StmcSrv::StateTyp_MasterOn, 0);
            assistant.getVoiceModel(0)->initialize(voiceType);
        }
        // What calls up others comes before them.
        std::minstd_rand random(mode + voiceType);
        auto& edited = *sender.backEnd.assistant;
        edit(*edited.getMasterModel(), random);
        edit(*edited.getRemoteModel(), random);
        edit(*edited.getMultiModel(), random);
        edit(*edited.getArpeggioModel(), random);
        for (std::uint16_t part = 0; part < 16; ++part) {
            // The random edit of the multi reaches these selectors too, so the bank is set again,
            // and that before the voice is initialized and edited.
            auto& selected = edited.getMultiModel()->parts.getElement(part)->voice;
            selected.write(CMA::ProgramSelector::Msb, 0x3F);
            selected.write(CMA::ProgramSelector::Lsb, 0x0A);
            edited.getVoiceModel(part)->initialize(voiceType);
            edit(*edited.getVoiceModel(part), random);
        }
    }

    // What one sends for a request, the other takes, and then answers the same request alike.
    void expectToArrive(Address address, std::size_t count) {
        const auto dumps = sender.ask(address);
        ASSERT_THAT(dumps, SizeIs(count));
        EXPECT_NE(receiver.ask(address), dumps) << "the test needs different models";
        receiver.told();
        for (const auto& dump : dumps) EXPECT_EQ(receiver.receive(dump), BulkMsgType_BulkDump);
        // Numbers such as 44 and 45, which ABadDumpIsRefused expects for refused blocks, must not
        // turn up.
        EXPECT_THAT(receiver.told(), Each(testing::Lt(40)));
        const auto answer = receiver.ask(address);
        ASSERT_EQ(answer.size(), dumps.size());
        for (std::size_t i = 0; i < dumps.size(); ++i)
            EXPECT_EQ(CMA::hexText(answer[i]), CMA::hexText(dumps[i]));
    }

    // A parameter change names a byte of a block. Answers how many there were.
    std::size_t compareWithChanges(const std::vector<Message>& dumps) {
        // The text has three characters to a byte: the address stands at character 15 and the data
        // begins at 24, with F7 at its end. A later change at the same address replaces the
        // earlier one, so the last value counts.
        std::map<std::string, std::string> changes; // by address
        for (const auto& message : sender.backEnd.bridge.takeMessages()) {
            if (!message.starts_with("F0 7D 10 7F 0D ")) continue;
            const auto address = message.substr(15, 8);
            const auto data = message.substr(24);
            // A change at low byte 00 with two data bytes sets the type of an effect. Whatever was
            // gathered under the same high and middle byte goes, while changes that follow count
            // again.
            const bool isEffectType = address.ends_with("00") && data.size() == std::strlen("00 00 F7");
            if (isEffectType) // another effect has other parameters
                std::erase_if(changes,
                              [&](auto& each) { return each.first.starts_with(address.substr(0, 5)); });
            changes[address] = data;
        }
        std::size_t compared = 0;
        for (const auto& dump : dumps) {
            const auto text = CMA::hexText(dump);
            // Byte 7 of the dump is at character 21, and five characters give the high and middle
            // byte. As the map is sorted, lower_bound finds the first change of this block, and
            // the loop ends at the first of another.
            const auto address = text.substr(21, 5);
            for (auto change = changes.lower_bound(address); change != changes.end(); ++change) {
                if (!change->first.starts_with(address)) break;
                // The data starts at byte 10, which is character 30, and the low byte counts from
                // there: a change at 40 02 0C is looked up at 30 + 3 * 12 = 66. This takes the
                // block to begin at low byte 00.
                const auto place = 30 + 3 * std::stoul(change->first.substr(6), nullptr, 16);
                // Cuts off the closing F7 and the space before it; a change of two bytes is
                // compared with both.
                const auto data = change->second.substr(0, change->second.size() - 3);
                EXPECT_EQ(text.substr(place, data.size()), data) << change->first;
                ++compared;
            }
        }
        return compared;
    }

    BulkPeer sender{"/Sender"};
    BulkPeer receiver{"/Receiver"};
};

TEST_F(TwoBackEnds, ProgramsArriveAsTheyAre) {
    // The counts include header and footer, so 26 messages carry 24 blocks. A program without a
    // stored address skips that step.
    const struct {
        const char* name;
        std::uint32_t mode;
        std::uint8_t voiceType;
        Address edited;
        std::size_t count; // of its blocks
        Address stored;    // FF for programs that aren't
    } cases[] = {
        {"normal voice", VoiceMode, NormalVoice, {0x0E, 0x0F, 0x00}, 26, {0x0E, 0x0B, 0x05}},
        {"drum voice", VoiceMode, DrumVoice, {0x0E, 0x2F, 0x00}, 83, {0x0E, 0x28, 0x05}},
        {"performance", PerformanceMode, NormalVoice, {0x0E, 0x4F, 0x00}, 19, {0x0E, 0x42, 0x05}},
        {"master", PerformanceMode, NormalVoice, {0x0E, 0x7F, 0x00}, 7, {0x0E, 0x70, 0x05}},
        {"remote template", VoiceMode, NormalVoice, {0x0E, 0x6F, 0x00}, 15, {0x0E, 0x60, 0x05}},
        {"multi", MultiMode, NormalVoice, {0x0E, 0x5F, 0x00}, 43, {}},
    };
    for (const auto& [name, mode, voiceType, edited, count, stored] : cases) {
        SCOPED_TRACE(name);
        enter(mode, voiceType);
        if (stored.exists()) {
            const auto dumps = sender.ask(edited);
            ASSERT_THAT(dumps, SizeIs(count));
            // The sender takes its own dumps under the stored address, so that it has the edited
            // program to send from there.
            for (const auto& dump : readdressed(dumps, stored)) sender.receive(dump);
            expectToArrive(stored, count);
        }
        expectToArrive(edited, count);
    }
}

// The addresses of parameters come from other tables than the layouts of blocks.
TEST_F(TwoBackEnds, ABlockHoldsEachParameterAtItsAddress) {
    const struct {
        std::uint8_t program; // middle byte of its header
        std::uint32_t mode;
        std::uint8_t voiceType;
        std::size_t compared; // at least
    } cases[] = {{0x0F, VoiceMode, NormalVoice, 1000},      {0x2F, VoiceMode, DrumVoice, 2000},
                 {0x4F, PerformanceMode, NormalVoice, 300}, {0x5F, MultiMode, NormalVoice, 1000},
                 {0x6F, VoiceMode, NormalVoice, 50},        {0x7F, VoiceMode, NormalVoice, 60}};
    for (const auto& [program, mode, voiceType, compared] : cases) {
        enter(mode, voiceType);
        std::minstd_rand random(99);
        auto& edited = *sender.backEnd.assistant;
        auto& multi = *edited.getMultiModel();
        auto& arpeggio = *edited.getArpeggioModel();
        // Forgets the changes that enter caused, so that the comparison rests on the edits below.
        sender.backEnd.bridge.takeMessages();
        // Comes before the equaliser is set, as random values would overwrite the 64s.
        edit(multi.common, random);
        // The parts send what this equaliser makes of theirs.
        for (std::uint16_t i = 0; i < 7; ++i)
            multi.common.param8.write(CMA::MultiCommonParam8::EqLowFrequency + i, 64);
        std::vector<ModelSrv::ModelNode*> nodes{&multi.reverb, &multi.chorus, &multi.parts.getElement(0)->eq,
                                                &arpeggio.common, arpeggio.parts.getElement(0)};
        if (mode != VoiceMode)
            nodes = {&multi.reverb, &multi.chorus,          &multi.adInsertion, &multi.masterEq,
                     &multi.parts,  &multi.audioInputParts, &arpeggio};
        if (program == 0x6F) nodes = {edited.getRemoteModel()};
        if (program == 0x7F) nodes = {edited.getMasterModel()};
        for (auto* node : nodes) edit(*node, random);
        edited.getVoiceModel(0)->initialize(voiceType);
        edit(*edited.getVoiceModel(0), random);
        // The lower bound keeps the test from passing when hardly any change meets its block.
        // Changes whose address lies in none of the dumped blocks aren't counted.
        EXPECT_GE(compareWithChanges(sender.ask({0x0E, program, 0x00})), compared) << int{program};
    }
}

TEST_F(TwoBackEnds, AMultiIsFollowedByTheVoicesOfItsParts) {
    enter(MultiMode, NormalVoice);
    // Part 9 becomes a drum part: its bank is selected before its voice is initialized, and its
    // dump then has 83 messages where those of the other parts have 26.
    auto& drumPart = sender.backEnd.assistant->getMultiModel()->parts.getElement(9)->voice;
    drumPart.write(CMA::ProgramSelector::Lsb, 0x28);
    drumPart.write(CMA::ProgramSelector::ProgramNumber, 1);
    std::minstd_rand random;
    sender.backEnd.assistant->getVoiceModel(9)->initialize(DrumVoice);
    edit(*sender.backEnd.assistant->getVoiceModel(9), random);
    expectToArrive({0x0E, 0x5F, 0x00}, 43);
    for (std::uint8_t part = 0; part < 16; ++part) expectToArrive({0x0E, 0x30, part}, part == 9 ? 83 : 26);

    drumPart.write(CMA::ProgramSelector::Lsb, 0x32); // a sample voice
    EXPECT_THAT(sender.ask({0x0E, 0x30, 0x09}), IsEmpty());
}

TEST_F(TwoBackEnds, TheSystemArrivesBlockByBlock) {
    std::minstd_rand random;
    auto& system = *sender.tools.getSystemModel();
    edit(system.system, random);
    // The random edit may have switched bulk receiving off or picked another device number. These
    // settings travel to the receiver as well, so they get values with which it still takes the
    // blocks that follow.
    system.system.param8.write(CMA::SystemParam8::BulkReceiveSwitch, 1);
    system.system.param8.write(CMA::SystemParam8::DeviceNumber, 16);
    // Passes over system.system, so that the two settings above stay.
    for (auto* node : system.getChildParts())
        if (node != &system.system) edit(static_cast<ModelSrv::ModelNode&>(*node), random);
    std::vector<Message> dumps;
    const struct {
        std::uint8_t first;
        std::uint8_t last;
    } blocks[] = {{0x00, 0x00}, {0x03, 0x06}, {0x20, 0x21}, {0x30, 0x37},
                  {0x40, 0x40}, {0x50, 0x57}, {0x60, 0x62}};
    for (const auto& [first, last] : blocks)
        for (auto mid = first; mid <= last; ++mid) {
            dumps.push_back(sender.ask({0x00, mid, 0x00}).at(0));
            expectToArrive({0x00, mid, 0x00}, 1);
        }
    EXPECT_GE(compareWithChanges(dumps), 300);
}

// Values that depend on each other agree only when all have arrived.
TEST_F(TwoBackEnds, NothingIsCorrectedOnTheWay) {
    enter(VoiceMode, NormalVoice);
    auto voice = readdressed(sender.ask({0x0E, 0x0F, 0x00}), {0x0E, 0x0A, 0x07});
    // Message 9 has 95 bytes of data from index 10 on. The span changes four of them in place to
    // 60, 50, 40 and 30, and dump then builds the message again, because the old checksum no
    // longer fits.
    auto element = std::span(voice[9]).subspan(10, 95);
    for (std::uint8_t i = 0; i < 4; ++i) element[51 + i] = 60 - 10 * i; // break points that run backwards
    voice[9] = BulkPeer::dump({0x41, 0x00, 0x00}, std::vector(element.begin(), element.end()));
    for (const auto& dump : voice) receiver.receive(dump);
    EXPECT_EQ(CMA::hexText(receiver.ask({0x0E, 0x0A, 0x07}).at(9)), CMA::hexText(voice[9]));

    // Index 1 lies below index 3, so values taken one by one would bring the frequency 4 while the
    // receiver still has shape 1, and a correction at that moment would spoil it.
    constexpr std::uint16_t LowFrequency = 1, LowShape = 3;
    sender.tools.getSystemModel()->masterEq.param8.write(LowShape, 0);
    sender.tools.getSystemModel()->masterEq.param8.write(LowFrequency, 4); // too low for a peak
    receiver.tools.getSystemModel()->masterEq.param8.write(LowShape, 1);
    expectToArrive({0x00, 0x20, 0x00}, 1);
}

// Blocks that are refused change nothing, and nor does the footer that follows.
TEST_F(TwoBackEnds, ABadDumpIsRefused) {
    enter(VoiceMode, NormalVoice);
    const auto dumps = sender.ask({0x0E, 0x0F, 0x00});
    const auto before = receiver.ask({0x0E, 0x0F, 0x00});
    const struct {
        const char* what;
        std::function<void(std::vector<Message>&)> spoil;
        int told;
    } cases[] = {
        {"a shorter block",
         [](auto& all) {
             // The count and the checksum fit these 37 bytes, so nothing but the length of the
             // block is wrong.
             all[3] = BulkPeer::dump({0x40, 0x02, 0x00}, std::span(all[3]).subspan(10, 37));
         },
         44},
        {"a block of another mode",
         [](auto& all) {
             all[3] = BulkPeer::dump({0x0E, 0x5F, 0x00});
         },
         45},
        {"another footer",
         [](auto& all) {
             // The header had the middle byte 0F, so a footer with 0A doesn't close this program.
             all.back() = BulkPeer::dump({0x0F, 0x0A, 0x00});
         },
         44},
        {"no header", [](auto& all) { all.erase(all.begin()); }, 12},
    };
    for (const auto& [what, spoil, told] : cases) {
        auto spoilt = dumps;
        spoil(spoilt);
        receiver.told();
        for (const auto& dump : spoilt) receiver.receive(dump);
        EXPECT_THAT(receiver.told(), testing::Contains(told)) << what;
        EXPECT_EQ(receiver.ask({0x0E, 0x0F, 0x00}), before) << what;
    }
}

TEST_F(TwoBackEnds, AProgramIsStoredOnlyWhenAllItsBlocksAreSound) {
    enter(VoiceMode, NormalVoice);
    constexpr Address stored{0x0E, 0x0A, 0x07};
    const auto before = receiver.ask(stored);
    const auto dumps = readdressed(sender.ask({0x0E, 0x0F, 0x00}), stored);
    // Flips a bit and leaves the checksum, then cuts the message to the given size and closes it
    // with F7. The whole size leaves a wrong checksum, 30 also a wrong length, and 9 ends before
    // the last address byte, which stands at index 9.
    const auto damaged = [&](std::size_t size) {
        auto block = dumps[9];
        block[20] ^= 1;
        block.resize(size);
        block.back() = 0xF7;
        return block;
    };
    const auto whole = dumps[9].size();
    auto misplaced = dumps[9];
    // Byte 8 is the middle byte of the address. The checksum covers the address too and isn't
    // renewed, which gives the fault away.
    misplaced[8] ^= 1; // the address of a block that comes later
    const struct {
        const char* what;
        std::vector<Message> inPlaceOfABlock;
        bool isStored;
    } cases[] = {
        {"no block", {}, false},
        {"a damaged block", {damaged(whole)}, false},
        {"one with a wrong bit in its address", {misplaced}, false},
        {"a cut block", {damaged(30)}, false},
        {"one that is cut before its address", {damaged(9)}, false},
        {"one that comes again", {damaged(whole), dumps[9]}, true},
    };
    // The one case that gets stored comes last, because the receiver holds what was there before
    // just until then.
    for (const auto& [what, blocks, isStored] : cases) {
        auto sent = dumps;
        sent.erase(sent.begin() + 9);
        sent.insert(sent.begin() + 9, blocks.begin(), blocks.end());
        receiver.told();
        for (const auto& each : sent) receiver.receive(each);
        // A refused program is reported by a single 44, however its block was spoilt.
        EXPECT_EQ(std::ranges::count(receiver.told(), 44), isStored ? 0 : 1) << what;
        EXPECT_TRUE(receiver.ask(stored) == (isStored ? dumps : before)) << what;
    }
}

} // namespace

} // namespace BDA
