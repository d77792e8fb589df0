/*
 * Checks how sets of models are found, shared and filled. The live set of the fixture is served by
 * name through the event port manager; the temporary sets are not. Writing one parameter can
 * change others, so the tests write a voice type or an insertion switch and then look at the
 * element count or the units. The last two pair a server with receivers that write down each call,
 * and so see number and order as well as values.
 */
#include "cma/models/tests/livemodels.h"

#include "cma/models/kerneleventmodel.h"
#include "cma/models/messagemodel.h"
#include "cma/models/temporarycoremodel.h"

#include <vector>

namespace CMA {
namespace {

TEST_F(LiveModels, AreServedByTheirNames) {
    auto* multi = ModelSrv::ModelRoot::getModelClientProxy(&manager, "Model_MultiParameter");
    EXPECT_EQ(multi, models.getMultiModel());
    ModelSrv::ModelRoot::releaseModel(multi);
    // Names count the parts from one and indices from zero. The metronome is also voice 16, right
    // behind the sixteen parts.
    for (const auto& [name, part] : {std::pair{"Model_VoiceParameterPart1", 0},
                                     {"Model_VoiceParameterPart16", 15},
                                     {"Model_MetronomeParameter", 16}}) {
        auto* voice = ModelSrv::ModelRoot::getModelClientProxy(&manager, name);
        EXPECT_EQ(voice, models.getVoiceModel(static_cast<std::uint16_t>(part)));
        ModelSrv::ModelRoot::releaseModel(voice);
    }
    EXPECT_EQ(models.getMetronomeModel()->getElementSum(), 1);
}

TEST_F(LiveModels, GiveTheFirstEightPartsAnInsertionUnit) {
    auto* units = models.getInsertionUnitManagementTool();
    std::uint8_t unit = 0;
    for (std::uint16_t part = 0; part < 16; ++part) {
        EXPECT_EQ(models.getMultiModel()->parts.getElement(part)->param8.value(54), part < 8);
        EXPECT_EQ(units->findUnitOfPart(part, unit), part < 8);
        // A failed search sets the unit to 8, one past the last: part 7 yields unit 7, while part
        // 8 returns false and unit 8.
        EXPECT_EQ(unit, std::min<int>(part, 8));
    }
    EXPECT_FALSE(units->findFreeUnit(unit));
    units->setUnitPart(3, InsertionUnitManagementTool::FreeUnit);
    EXPECT_TRUE(units->findFreeUnit(unit));
    EXPECT_EQ(unit, 3);
}

TEST_F(LiveModels, OutliveTheServerForWhoeverHoldsThem) {
    auto server = std::make_unique<CoreModelServer>(&manager, instrumentModelSpec);
    auto* system = server->getSystemModel();
    // This reference keeps the object alive beyond its server, so that the read below still meets
    // an object and yields 0. It is given back at the end.
    system->increaseReferenceCount();
    server.reset();
    EXPECT_EQ(system->system.param8.value(49), 0) << "it has no memory any more";
    ModelSrv::ModelRoot::releaseModel(system);
}

TEST(ScratchModels, AreMadeWhenTheyAreAskedForAndFoundByNobodyElse) {
    EvtSrv::EventPortManager manager;
    TemporaryCoreModel models(&manager, instrumentModelSpec);
    auto* voice = models.getVoiceModel(3);
    EXPECT_EQ(models.getVoiceModel(3), voice);
    EXPECT_FALSE(models.getVoiceModels()->contains(4));
    EXPECT_EQ(models.getArpeggioModel(), models.getArpeggioModel());
    EXPECT_EQ(ModelSrv::ModelRoot::getModelClientProxy(&manager, "Model_ArpeggioParameter"), nullptr);
}

TEST(ScratchModels, GiveAVoiceTheElementsOfItsType) {
    EvtSrv::EventPortManager manager;
    TemporaryCoreModel models(&manager, instrumentModelSpec);
    auto& voice = *models.getVoiceModel(3);
    const auto elementsAs = [&](std::uint8_t type) -> int {
        // An ordinary write of the type is enough: the set reacts to it and adjusts the number of
        // elements, parameter 22. Once that is disabled below, the 8 stays.
        voice.common.type.setValue(&type, false);
        return voice.common.param8.value(22);
    };
    EXPECT_EQ(elementsAs(VoiceParameterModel::DrumVoice), 73);
    EXPECT_EQ(elementsAs(VoiceParameterModel::NormalVoice), 8);
    models.enableVoiceTypeChange(false);
    EXPECT_EQ(elementsAs(VoiceParameterModel::DrumVoice), 8);
}

// The keys of a drum voice have parameters that the elements of a normal voice lack.
TEST(ScratchModels, InitialVoicesHoldNothingOfTheVoicesBefore) {
    EvtSrv::EventPortManager manager;
    TemporaryCoreModel fresh(&manager, instrumentModelSpec), used(&manager, instrumentModelSpec);
    auto& drums = *used.getVoiceModel(0);
    drums.initialize(VoiceParameterModel::DrumVoice);
    // Reaches all 73 keys, 65 more than a normal voice has elements, so that a value left behind
    // shows when the whole memory is compared.
    for (std::uint16_t key = 0; key < 73; ++key) drums.elements.getElement(key)->param8.write(6, 100);
    const auto bytesOf = [](VoiceParameterModel& voice) {
        std::vector<std::uint8_t> bytes(voice.getMemorySize(ModelSrv::ModelPartIndex_All));
        voice.serialize(bytes.data(), ModelSrv::ModelPartIndex_All);
        return bytes;
    };
    EXPECT_EQ(bytesOf(used.initializeVoice(0, VoiceParameterModel::NormalVoice)),
              bytesOf(fresh.initializeVoice(0, VoiceParameterModel::NormalVoice)));
}

TEST(ScratchModels, GiveUnitsToThePartsThatAreSwitchedOn) {
    EvtSrv::EventPortManager manager;
    TemporaryCoreModel models(&manager, instrumentModelSpec);
    // The switches have to be set before the units are first asked for. Units go out in the order
    // of the parts: 2, 5 and 9 get units 0, 1 and 2.
    for (const std::uint16_t part : {2, 5, 9})
        models.getMultiModel()->parts.getElement(part)->param8.write(54, 1);
    auto* units = models.getInsertionUnitManagementTool();
    EXPECT_EQ(units->getUnitPart(0), 2);
    EXPECT_EQ(units->getUnitPart(1), 5);
    EXPECT_EQ(units->getUnitPart(2), 9);
    EXPECT_EQ(units->getUnitPart(3), InsertionUnitManagementTool::FreeUnit);
}

TEST(MessageModels, TellEveryMessageToAllReceivers) {
    class Receiver : public MessageReceiver {
    public:
        using MessageReceiver::MessageReceiver;
        void updateMessageId(std::uint16_t id) override { ids.push_back(id); }
        std::vector<int> ids;
    };
    EvtSrv::EventPortManager manager;
    MessageModelInterface server(&manager, BDA::ModelName, true);
    Receiver receiver(&manager, BDA::ModelName);
    {
        // Goes away at the end of the block, and the first receiver must still hear the server
        // after that. Sending 5 again is no change, yet it counts as a message.
        Receiver other(&manager, BDA::ModelName);
        server.setId(5);
        EXPECT_EQ(other.ids, (std::vector{5}));
    }
    server.setId(5);
    server.setId(0xFFFF);
    EXPECT_EQ(receiver.ids, (std::vector{5, 5, 0xFFFF}));
}

TEST(KernelEventModels, TellTheirSwitches) {
    class Receiver : public KernelEventReceiver {
    public:
        using KernelEventReceiver::KernelEventReceiver;
        void param8Update(std::uint16_t index, std::uint8_t value) override {
            news.push_back({index, value});
        }
        std::vector<std::pair<int, int>> news;
    };
    EvtSrv::EventPortManager manager;
    KernelEventModelInterface server(&manager, true);
    Receiver receiver(&manager);
    // The 7 arrives as 1, and the 1 after it changes nothing but is told all the same.
    server.setParam8(1, 7);
    server.setParam8(1, 1);
    EXPECT_EQ(receiver.news, (std::vector<std::pair<int, int>>{{1, 1}, {1, 1}}));
}

} // namespace
} // namespace CMA
