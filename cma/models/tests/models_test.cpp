/*
 * Checks the stored form, the initial values and the rules of the parameter models. The tests take
 * models from a temporary set, write single parameters by index or whole images, and read back
 * values, images or news. Images of voices and multis go through loadProgram, which suspends the
 * rules that let one parameter change another; the other models are loaded directly. The later
 * tests cover the states and limits under which a write is ignored, passed on or corrected.
 */
#include "cma/models/tests/livemodels.h"

#include "cma/models/temporarycoremodel.h"

#include <cstring>
#include <vector>

namespace CMA {
namespace {

using ModelSrv::ModelPart;
using ModelSrv::ModelPartIndex_All;

constexpr std::uint8_t Normal = VoiceParameterModel::NormalVoice;
constexpr std::uint8_t Drum = VoiceParameterModel::DrumVoice;

// The part allocates the image and reports its size. The bytes are copied to a vector so that the
// buffer can be freed here and callers have nothing to release.
std::vector<std::uint8_t> imageOf(ModelPart& part) {
    std::uint32_t size = 0;
    auto* image = static_cast<std::uint8_t*>(part.createMemoryImage(size, nullptr, ModelPartIndex_All));
    std::vector<std::uint8_t> bytes(image, image + size);
    ModelPart::destroyMemoryImage(image);
    return bytes;
}

void load(ModelPart& part, const std::vector<std::uint8_t>& image) {
    part.setMemoryImage(image.data(), static_cast<std::uint32_t>(image.size()), true, ModelPartIndex_All);
}

class Models : public testing::Test {
protected:
    EvtSrv::EventPortManager manager;
    TemporaryCoreModel models{&manager, instrumentModelSpec};
};

// Stored programs hold these bytes, so they never change.
TEST_F(Models, KeepTheLayoutOfStoredPrograms) {
    auto& multi = *models.getMultiModel();
    auto& voice = *models.getVoiceModel(0);
    auto& arpeggio = *models.getArpeggioModel();
    auto& system = *models.getSystemModel();
    auto& master = *models.getMasterModel();
    auto& remote = *models.getRemoteModel();
    auto& element = *voice.elements.getElement(0);
    auto& part = *multi.parts.getElement(0);
    auto& arpeggioPart = *arpeggio.parts.getElement(0);
    auto& controller = *remote.controllers.getElement(0);
    struct Child {
        ModelPart& part;
        int offset;
    };
    struct Case {
        const char* name;
        ModelPart& node;
        std::uint32_t size;
        std::vector<Child> children;
    };
    // Sizes and offsets include padding: in the voice common part the type, one byte wide, sits at
    // 24 and param8 begins at 28. A row without children checks the size alone.
    const Case cases[] = {
        {"voice common", voice.common, 124, {{voice.common.type, 24}, {voice.common.param8, 28}}},
        {"voice insertion",
         voice.insertion,
         168,
         {{voice.insertion.param16, 4}, {voice.insertion.blocks, 80}}},
        {"voice element", element, 144, {{element.param8, 0}, {element.param16, 140}}},
        {"voice audition", voice.audition, 8, {{voice.audition.param8, 0}, {voice.audition.param16, 4}}},
        {"multi common", multi.common, 68, {{multi.common.name, 0}, {multi.common.param8, 24}}},
        {"reverb", multi.reverb, 48, {{multi.reverb.param16, 0}, {multi.reverb.param8, 44}}},
        {"chorus", multi.chorus, 48, {{multi.chorus.param16, 0}, {multi.chorus.param8, 44}}},
        {"A/D insertion", multi.adInsertion, 88, {{*multi.adInsertion.blocks.getElement(1), 44}}},
        {"master EQ", multi.masterEq, 20, {}},
        {"master effect", multi.masterEffect, 48, {{multi.masterEffect.param8, 44}}},
        {"multi part", part, 72, {{part.voice, 0}, {part.eq, 4}, {part.param8, 12}}},
        {"part EQ", part.eq, 8, {}},
        {"audio input", *multi.audioInputParts.getElement(0), 8, {}},
        {"arpeggio common", arpeggio.common, 12, {{arpeggio.common.param8, 0}, {arpeggio.common.param16, 8}}},
        {"arpeggio part", arpeggioPart, 52, {{arpeggioPart.param16, 0}, {arpeggioPart.param8, 12}}},
        {"system", system.system, 320, {{system.system.param8, 260}, {system.system.param16, 316}}},
        {"master common", master.common, 32, {{master.common.param8, 24}}},
        {"master zone", *master.zone.getElement(0), 36, {}},
        {"remote common", remote.common, 36, {{remote.common.vstiName, 16}, {remote.common.param8, 32}}},
        {"remote controller", controller, 32, {{controller.parameterId, 16}, {controller.param8, 28}}},
    };
    for (const auto& [name, node, size, children] : cases) {
        EXPECT_EQ(node.getMemorySize(ModelPartIndex_All), size) << name;
        // Children lie inside the memory of their parent, so the difference of the two addresses
        // is the offset in the image.
        const auto* start = static_cast<const std::uint8_t*>(node.getMemory(ModelPartIndex_All));
        for (const auto& [child, offset] : children)
            EXPECT_EQ(static_cast<const std::uint8_t*>(child.getMemory(ModelPartIndex_All)) - start, offset)
                << name;
    }

    // The image is little-endian: 0x0112 at offset 8 is stored as 12 and then 01, in a part of 12
    // bytes.
    arpeggio.common.param16.write(0, 0x0112);
    EXPECT_EQ(imageOf(arpeggio.common),
              (std::vector<std::uint8_t>{0, 0, 0, 0, 0, 0, 0, 0, 0x12, 0x01, 0, 0}));
}

TEST_F(Models, AreFoundByTheNamesOfTheirParts) {
    std::vector<std::string> names;
    models.getMultiModel()->getChildNames(names);
    EXPECT_EQ(names, (std::vector<std::string>{"common", "reverb", "chorus", "adInsertion", "masterEq",
                                               "masterEffect", "parts", "audioInputParts"}));
    names.clear();
    models.getMultiModel()->parts.getElement(3)->getChildNames(names);
    // The order is that of the memory: voice at 0, eq at 4, param8 at 12.
    EXPECT_EQ(names, (std::vector<std::string>{"voice", "eq", "param8"}));
    names.clear();
    models.getArpeggioModel()->commonFlag.param8.getElementNames(names);
    EXPECT_EQ(names, (std::vector<std::string>{"Reflect", "Counter"}));
}

TEST_F(Models, StartAsTheInitialPrograms) {
    auto& multi = *models.getMultiModel();
    auto& arpeggio = *models.getArpeggioModel();
    auto& system = *models.getSystemModel();
    auto& master = *models.getMasterModel();
    auto& remote = *models.getRemoteModel();
    auto& normal = *models.getVoiceModel(0);
    auto& drum = *models.getVoiceModel(1);
    multi.initialize(false);
    arpeggio.initialize(true, false, false);
    system.initialize(false);
    master.initialize(false);
    remote.initialize(false);
    // Written before the initialization on purpose of the check below: index 57 belongs to the
    // LFO, so initialize(Drum) has to pass over it and the 3 stays.
    drum.common.param8.write(57, 3);
    normal.initialize(Normal);
    drum.initialize(Drum);

    struct Value {
        int found;
        int expected;
        const char* name;
    };
    // Filling the table reads the models, so all of them must be initialized by now. Indices count
    // from zero: part 15 receives on channel 15, and parts 0 to 7 have their insertion on while
    // part 8 does not.
    const Value values[] = {
        {normal.common.param8.value(22), 8, "Number of Element"},
        {normal.elements.getElement(0)->param8.value(0), 1, "the first element is switched on"},
        {normal.elements.getElement(1)->param8.value(0), 0, "the second is not"},
        {normal.elements.getElement(7)->param16.value(0), 1, "Wave Number"},
        {normal.elements.getElement(8)->param16.value(0), 0, "a normal voice has eight elements"},
        {drum.common.param8.value(22), 73, "Number of Element"},
        {drum.common.param8.value(57), 3, "a drum voice has no LFO"},
        {drum.elements.getElement(72)->param8.value(0), 1, "Key Switch"},
        {drum.elements.getElement(72)->param16.value(0), 1762, "Wave Number"},
        {multi.parts.getElement(15)->param8.value(1), 15, "Receive Channel"},
        {multi.parts.getElement(7)->param8.value(54), 1, "Insertion Switch"},
        {multi.parts.getElement(8)->param8.value(54), 0, "Insertion Switch"},
        {arpeggio.parts.getElement(4)->param8.value(2), 4, "MIDI Out Channel"},
        {arpeggio.parts.getElement(9)->param16.value(0), 3822, "Assign Type SF1 of the drum part"},
        {arpeggio.parts.getElement(8)->param16.value(0), 615, "Assign Type SF1"},
        {system.quickSetups.getElement(2)->param8.value(1), 0, "MIDI Sync"},
        {system.system.param8.value(49), 16, "Device Number"},
        {master.zone.getElement(0)->param8.value(1), 1, "MIDI Switch of the first zone"},
        {master.zone.getElement(1)->param8.value(2), 0, "TG Switch of the second"},
    };
    for (const auto& [found, expected, name] : values) EXPECT_EQ(found, expected) << name;

    // Names are kept as zero-terminated text in the memory itself and can be read there directly.
    // The number in a tuning's name counts from one: index 7 is "Init Tuning 8".
    const auto text = [](ModelPart& leaf) { return static_cast<char*>(leaf.getMemory(ModelPartIndex_All)); };
    EXPECT_STREQ(text(normal.common.name), "Initialized Voice");
    EXPECT_STREQ(text(drum.common.name), "Initialized Drum");
    EXPECT_STREQ(text(system.microTunings.getElement(7)->name), "Init Tuning 8");
    EXPECT_STREQ(text(remote.common.templateName), "init template");
    EXPECT_STREQ(text(remote.controllers.getElement(11)->parameterId), "200000000");
}

// Sets every parameter below the part to the highest value that it takes.
void fill(ModelPart& part) {
    std::vector<std::uint16_t> ids;
    part.getChildIds(ids);
    for (const auto id : ids) fill(*part.getChildPart(id));
    // Takes a null pointer as well and then does nothing: the casts below give null for the widths
    // that a part does not have.
    const auto fillBlock = [](auto* block) {
        for (std::uint16_t i = 0; block && i < block->getElementSum(); ++i) {
            // Asked anew for each index, since the writes before it may have changed which
            // parameters are valid.
            if (!block->getSpec()->isValid(i)) continue;
            // With the minimum written first, a maximum that a rule refuses, such as that of a
            // ninth insertion switch, leaves the minimum behind.
            block->write(i, block->getSpec()->minValue(i));
            block->write(i, block->getSpec()->maxValue(i));
        }
    };
    fillBlock(dynamic_cast<ModelParams<std::uint8_t>*>(&part));
    fillBlock(dynamic_cast<ModelParams<std::uint16_t>*>(&part));
    fillBlock(dynamic_cast<ModelParams<std::uint32_t>*>(&part));
}

// Whole programs are loaded with the rules off that tie their parameters to each other.
void loadProgram(VoiceParameterModel& voice, const std::vector<std::uint8_t>& image) {
    // Covers the insertion, its two blocks and the elements. With the rules on, a selector in the
    // image could load its template over parameters from the same image.
    const auto enableRules = [&](bool enable) {
        voice.insertion.param16.getSpec()->enableFollowing(enable);
        for (std::uint16_t i = 0; i < 2; ++i)
            voice.insertion.blocks.getElement(i)->param16.getSpec()->enableFollowing(enable);
        for (std::uint16_t i = 0; i < voice.getElementSum(); ++i)
            voice.elements.getElement(i)->param8.changeCorrectType(enable);
    };
    enableRules(false);
    load(voice, image);
    enableRules(true);
}

void loadProgram(MultiParameterModel& multi, const std::vector<std::uint8_t>& image) {
    const auto enableRules = [&](bool enable) {
        for (EffectNodeBase* effect : std::initializer_list<EffectNodeBase*>{
                 &multi.reverb, &multi.chorus, &multi.masterEffect, multi.adInsertion.blocks.getElement(0),
                 multi.adInsertion.blocks.getElement(1)})
            effect->param16.getSpec()->enableFollowing(enable);
        multi.masterEq.param8.changeCorrectType(enable);
    };
    // The old switches count towards the limit of eight. If parts 0 to 7 were still on, part 8 of
    // the image could be refused.
    multi.insertionSwitchAllOff();
    enableRules(false);
    load(multi, image);
    enableRules(true);
}

TEST_F(Models, ComeBackAsTheyWereSaved) {
    TemporaryCoreModel copies(&manager, instrumentModelSpec);
    // The type doubles as the part number, so each type gets a voice model of its own in both
    // sets.
    for (const auto type : {Normal, Drum}) {
        auto& voice = *models.getVoiceModel(type);
        voice.initialize(type);
        fill(voice);
        voice.common.name.setString("Twenty letters long", false);
        loadProgram(*copies.getVoiceModel(type), imageOf(voice));
        EXPECT_EQ(imageOf(*copies.getVoiceModel(type)), imageOf(voice));
    }
    auto& multi = *models.getMultiModel();
    multi.initialize(false);
    fill(multi);
    loadProgram(*copies.getMultiModel(), imageOf(multi));
    EXPECT_EQ(imageOf(*copies.getMultiModel()), imageOf(multi));

    const auto expectCopy = [](ModelPart& original, ModelPart& copy) {
        fill(original);
        load(copy, imageOf(original));
        EXPECT_EQ(imageOf(copy), imageOf(original));
    };
    expectCopy(*models.getArpeggioModel(), *copies.getArpeggioModel());
    expectCopy(*models.getWaveformModel(), *copies.getWaveformModel());
    expectCopy(*models.getMasterModel(), *copies.getMasterModel());
    expectCopy(*models.getRemoteModel(), *copies.getRemoteModel());
    expectCopy(*models.getSystemModel(), *copies.getSystemModel());
    expectCopy(*models.getAdditionalModel(), *copies.getAdditionalModel());
}

// Its parameters are those of a normal voice, so it has to be sent and stored as one.
TEST_F(Models, TakeAVoiceOfAnUnknownTypeForANormalOne) {
    auto& voice = *models.getVoiceModel(0);
    voice.initialize(Drum);
    // 2 is neither of the two types. The voice was a drum voice before, so an answer that merely
    // remained from that state would fail here.
    constexpr std::uint8_t damaged = 2;
    voice.common.type.setMemoryImage(&damaged, 1, false, ModelPartIndex_All);
    EXPECT_TRUE(voice.common.param8.getSpec()->isValid(6)) << "\"Note Shift\"";
    EXPECT_EQ(voice.getVoiceType(), Normal);
}

TEST_F(Models, KeepTheirValuesWhileTheyAreFrozen) {
    auto& voice = *models.getVoiceModel(0);
    voice.initialize(Normal);
    const auto normal = imageOf(voice);
    auto& other = *models.getVoiceModel(1);
    other.initialize(Normal);
    fill(other);
    // The other voice is saved in both forms, to a memory holder and as text, so that each can be
    // tried on the frozen voice.
    EvtSrv::MemoryHolder holder;
    std::ostringstream text;
    other.save(holder, ModelPartIndex_All);
    other.save(text, ModelPartIndex_All);

    NewsUpdater news(voice.common.param8);
    // From here on nothing gets in, not even by writeAnyway, and nobody is told. The loads still
    // report success, so their result does not tell whether the values were taken over.
    voice.enableUpdate(false);
    voice.common.param8.writeAnyway(23, 1);
    voice.common.name.setString("other", true);
    load(voice, imageOf(other));
    EXPECT_EQ(voice.load(holder, true, ModelPartIndex_All), ModelSrv::ModelRes_Success);
    std::istringstream stream(text.str());
    EXPECT_EQ(voice.load(stream, true, ModelPartIndex_All), ModelSrv::ModelRes_Success);
    EXPECT_EQ(news.take(), "");
    EXPECT_EQ(imageOf(voice), normal);

    voice.enableUpdate(true);
    voice.common.param8.write(23, 1);
    EXPECT_EQ(news.take(), "23=1");
}

TEST_F(Models, PassRawValuesOnToTheSenderAlone) {
    auto& master = *models.getMasterModel();
    auto& zone = master.zone.getElement(0)->param8;
    NewsUpdater other(zone);
    NewsUpdater sender(zone, Role::Sender);
    // After this a raw image is passed on to the sender and not stored: the plain listener hears
    // nothing and value 7 stays 0.
    master.enableReflect(true);
    std::vector<std::uint8_t> image(33);
    image[7] = 100;
    zone.setMemoryImage(image.data(), 33, true, ModelPartIndex_All);
    // Zeros are told as well, so 8=0 follows 7=100. The space in front keeps an entry such as
    // 17=100 from passing for 7=100.
    EXPECT_NE(sender.take().find(" 7=100 8=0 "), std::string::npos);
    EXPECT_EQ(other.take(), "");
    EXPECT_EQ(zone.value(7), 0);
}

TEST_F(Models, SwitchEightInsertionsOnAtMost) {
    auto& multi = *models.getMultiModel();
    multi.initialize(false);
    const auto insertion = [&](std::uint16_t part) -> int {
        return multi.parts.getElement(part)->param8.value(54);
    };
    const auto switchTo = [&](std::uint16_t part, std::uint8_t value) {
        multi.parts.getElement(part)->param8.write(54, value);
    };
    auto& adInput = multi.audioInputParts.getElement(0)->param8;
    // Parts 0 to 7 are on after the initialization, so this would be the ninth, and the switch
    // stays at 0.
    switchTo(8, 1);
    EXPECT_EQ(insertion(8), 0);
    switchTo(0, 2); // switches it off, which makes room
    // The A/D input counts as well: with part 0 off, seven parts and the input make eight, and
    // part 8 has to wait until the input is off again.
    adInput.write(7, 1);
    switchTo(8, 1);
    EXPECT_EQ(adInput.value(7), 1);
    EXPECT_EQ(insertion(8), 0);
    adInput.write(7, 0);
    switchTo(8, 1);
    EXPECT_EQ(insertion(8), 1);
    multi.insertionSwitchAllOff();
    for (std::uint16_t part = 0; part < 16; ++part) EXPECT_EQ(insertion(part), 0);
}

TEST_F(Models, CountTheArpeggiosThatAreOn) {
    auto& arpeggio = *models.getArpeggioModel();
    arpeggio.initialize(false, false, true);
    const auto counter = [&]() -> int { return arpeggio.commonFlag.param8.value(1); };
    // Five parts are switched on, but the count ends at 4, which is the limit.
    for (std::uint16_t part = 0; part < 5; ++part) arpeggio.parts.getElement(part)->param8.write(0, 1);
    EXPECT_EQ(counter(), 4);
    arpeggio.parts.getElement(0)->param8.write(0, 0);
    EXPECT_EQ(counter(), 3);
    // Part 1 is on already, and writing the same 1 again must not count it twice.
    arpeggio.parts.getElement(1)->param8.writeAnyway(0, 1);
    EXPECT_EQ(counter(), 3);
    arpeggio.commonFlag.param8.write(0, 1);
    // The third argument covers the flags: with false the count goes back to 0, but the 1 written
    // just before stays.
    arpeggio.initialize(false, false, false);
    EXPECT_EQ(counter(), 0);
    EXPECT_EQ(arpeggio.commonFlag.param8.value(0), 1) << "\"Reflect\" is reset only with the flags";
}

TEST_F(Models, CompareOnlyEditedPrograms) {
    auto& additional = *models.getAdditionalModel();
    auto& part = *additional.parts.getElement(3);
    struct Step {
        std::uint8_t written;
        int state;
    };
    // The steps build on each other. From 0 a 2 is ignored, as 1 has to come first; from 2 a 0 is
    // ignored, and the way back leads through 1. The 9 is taken as 2, the highest state.
    for (const auto& [written, state] :
         {Step{2, 0}, {1, 1}, {2, 2}, {0, 2}, {1, 1}, {0, 0}, {1, 1}, {9, 2}}) {
        part.param8.write(2, written);
        EXPECT_EQ(part.param8.value(2), state) << int{written};
    }
    additional.initialize(false);
    EXPECT_EQ(part.param8.value(2), 0);
    // Any such value has to end up as a plain 1 in the memory, which is what gets stored.
    constexpr std::uint8_t yes = 3;
    additional.performance.tryComparison.setValue(&yes, false);
    EXPECT_EQ(storedValue<std::uint8_t>(additional.performance.tryComparison, 0), 1);
}

TEST_F(Models, AnswerClientsWithoutApplyingTheirWritesWhileReadOnly) {
    auto& master = *models.getMasterModel();
    master.initialize(false);
    // Builds the message of a client: the path to the part, then the index, a flag and the value.
    // Order and widths must be those in which the model reads them, and rewind() puts the reader
    // back at the start.
    const auto writeOfClient = [&](std::uint8_t value) {
        EvtSrv::MemoryHolder event;
        master.setChildPart(&master.common.param8, event);
        event.write(std::uint16_t{3});
        event.write(false);
        event.write(value);
        event.rewind();
        return master.receiveMain("client", ModelSrv::ModelRoot::EvtTyp_Model_Set, &event, nullptr);
    };
    // Read-only concerns clients alone: their write is answered with success though the value
    // stays 0, while a direct write still goes through.
    master.setupReadOnly();
    EXPECT_EQ(writeOfClient(5), EvtSrv::EvtRes_Success);
    EXPECT_EQ(master.common.param8.value(3), 0);
    master.common.param8.write(3, 6);
    EXPECT_EQ(master.common.param8.value(3), 6);
    master.cancelReadOnly();
    writeOfClient(7);
    EXPECT_EQ(master.common.param8.value(3), 7);
}

} // namespace
} // namespace CMA
