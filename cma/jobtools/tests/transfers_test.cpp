/*
 * Moves programs from one temporary model into the stored contents and on into a second one, or
 * from a temporary model into the live models. The model "set" is the source, "loaded" receives
 * what is read, and the job functions do the transfer. Besides the result codes, the tests compare
 * names, single parameters and the edit flags of the additional model.
 */
#include "cma/jobs/transfers.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/models/tests/livemodels.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

namespace CMA {

namespace {

constexpr std::uint32_t UserVoice = 0x3F0803;

class Transfers : public BackEndTest {
protected:
    std::string nameOf(ContSrv::_ContType type, std::uint32_t number) {
        std::string name;
        assistant.getWork()->getContentName(type, number, name);
        // Cuts off a category prefix such as "33:". Without a colon rfind returns npos, and npos +
        // 1 wraps to 0, which keeps the whole name.
        return name.substr(name.rfind(':') + 1);
    }
    // Resets the multi and the arpeggio of the set along with the voice, the multi for voice mode.
    // A test that needs another multi has to set it up after this call.
    VoiceParameterModel& makeVoice(std::uint16_t part, const char* name) {
        auto& voice = set->initializeVoice(part, VoiceParameterModel::NormalVoice);
        set->initializeMulti(StmcSrv::StateTyp_GeneralVoice);
        set->initializeArpeggio();
        voice.common.name.setString(name, false);
        voice.common.param8.write(VoiceCommonParam8::Volume, 99);
        return voice;
    }

    JobTools& tools = *assistant.getJobTools();
    std::unique_ptr<TemporaryCoreModel> set = tools.createTemporaryModel();
    std::unique_ptr<TemporaryCoreModel> loaded = tools.createTemporaryModel();
    AdditionalParameterModel& additional = *assistant.getAdditionalModel();
};

TEST_F(Transfers, WhatIsStoredIsLoadedAgainUnderItsName) {
    makeVoice(2, "Glass Harp");
    EXPECT_EQ(storeVoice(tools, *set, 2, UserVoice), JOB::Result_Success);
    EXPECT_EQ(nameOf(ContSrv::ContType_Voice, UserVoice), "Glass Harp");
    EXPECT_EQ(readVoice(tools, UserVoice, *loaded), JOB::Result_Success);
    // The voice was stored from part 2 but is read into part 0, where a loaded voice is put
    // whatever part it came from.
    EXPECT_EQ(loaded->getVoiceModel(0)->common.param8.value(VoiceCommonParam8::Volume), 99);

    auto& multi = set->getMultiModel()->common;
    multi.name.setString("Duet", false);
    EXPECT_EQ(storeMulti(tools, *set, ContSrv::ContType_Performance, 5, 4), JOB::Result_Success);
    EXPECT_EQ(nameOf(ContSrv::ContType_Performance, 5), "Duet");
    EXPECT_EQ(readMulti(tools, ContSrv::ContType_Performance, 5, *loaded), JOB::Result_Success);
    EXPECT_EQ(loaded->getMultiModel()->common.name.getString(), "Duet");

    set->getMasterModel()->common.name.setString("Stage", false);
    EXPECT_EQ(storeMaster(tools, *set, 9), JOB::Result_Success);
    EXPECT_EQ(nameOf(ContSrv::ContType_Master, 9), "Stage");
    EXPECT_EQ(readMaster(tools, 9, *loaded), JOB::Result_Success);
    EXPECT_EQ(loaded->getMasterModel()->common.name.getString(), "Stage");

    set->getRemoteModel()->common.templateName.setString("Desk", false);
    EXPECT_EQ(storeRemote(tools, *set, 3), JOB::Result_Success);
    // Remote names are padded with spaces to a fixed width and followed by the VSTi name, so only
    // the start is compared.
    EXPECT_TRUE(nameOf(ContSrv::ContType_Remote, 3).starts_with("Desk "));
    EXPECT_EQ(readRemote(tools, 3, *loaded), JOB::Result_Success);
    EXPECT_EQ(loaded->getRemoteModel()->common.templateName.getString(), "Desk");
}

TEST_F(Transfers, WhatIsNotStoredIsLoadedAsAnInitialProgram) {
    EXPECT_EQ(readVoice(tools, UserVoice + 1, *loaded), JOB::Result_Success);
    EXPECT_EQ(loaded->getVoiceModel(0)->common.name.getString(), "Initialized Voice");
    EXPECT_EQ(readMulti(tools, ContSrv::ContType_Performance, 6, *loaded), JOB::Result_Success);
    EXPECT_EQ(loaded->getMultiModel()->common.name.getString(), "Initialized Multi");
}

TEST_F(Transfers, WhatCannotBeStoredIsNotNamed) {
    makeVoice(0, "Nowhere");
    // Bank index 17 has no voices and gives the void number, for which no content can be opened.
    const auto number = JobTools::getVoiceContentNumber(17, 0);
    EXPECT_EQ(storeVoice(tools, *set, 0, number), JOB::Result_OpenContentsError);
    EXPECT_NE(nameOf(ContSrv::ContType_Voice, number), "Nowhere");
    // Here the number is good but the set has no voice for part 17, which is found out before
    // anything is written.
    EXPECT_EQ(storeVoice(tools, *set, 17, UserVoice), JOB::Result_UnknownError);
}

TEST_F(Transfers, AReceivedVoiceBecomesAnEditedOne) {
    assistant.changeState(StmcSrv::StateTyp_GeneralVoice, 0);
    makeVoice(0, "Received");
    EXPECT_EQ(editVoice(tools, *set, 0), JOB::Result_Success);
    auto& live = *tools.getVoiceModel(0);
    EXPECT_EQ(live.common.name.getString(), "Received");
    EXPECT_EQ(live.common.param8.value(VoiceCommonParam8::Volume), 99);
    EXPECT_EQ(additional.parts.getElement(0)->param8.value(ADD::PartParam8::ModeEditCompare), 1);
    // The reflect status may last only as long as the transfer itself; left on, it would make
    // later edits look like part of a recall.
    EXPECT_FALSE(tools.getActionStateTool().isStatus(ActionStatus_ReflectAny));
    EXPECT_EQ(editVoice(tools, *set, 16), JOB::Result_ArgumentError);
}

TEST_F(Transfers, AReceivedMultiBringsTheVoicesThatItSelects) {
    assistant.changeState(StmcSrv::StateTyp_GeneralMulti, 0);
    makeVoice(0, "Stored");
    EXPECT_EQ(storeVoice(tools, *set, 0, UserVoice), JOB::Result_Success);
    // Replaces the multi that makeVoice prepared for voice mode. The voice is already in the
    // contents by now.
    auto& multi = set->initializeMulti(StmcSrv::StateTyp_GeneralMulti);
    multi.common.name.setString("Received", false);
    auto& selection = multi.parts.getElement(15)->voice;
    // The three selector bytes 0x3F, 0x08 and 0x03 make up UserVoice, 0x3F0803.
    selection.write(ProgramSelector::Msb, 0x3F);
    selection.write(ProgramSelector::Lsb, 0x08);
    selection.write(ProgramSelector::ProgramNumber, 0x03);
    EXPECT_EQ(editMulti(tools, *set, 16), JOB::Result_Success);
    EXPECT_EQ(tools.getMultiModel()->common.name.getString(), "Received");
    // Part 15 got its voice from the contents by that selection; the set holds the voice in part
    // 0.
    EXPECT_EQ(tools.getVoiceModel(15)->common.name.getString(), "Stored");
    EXPECT_EQ(additional.common.param8.value(ADD::CommonParam8::ModeEditCompare), 1);
    EXPECT_FALSE(tools.getActionStateTool().isStatus(ActionStatus_ReflectAny));
}

TEST_F(Transfers, AReceivedMasterCallsUpItsProgram) {
    auto& live = tools.getMasterModel()->common.param8;
    // The live master and the received one have the same mode, so the program must be called up
    // without any change of mode. The updater comes after this write and doesn't record it.
    live.write(MasterCommonParam8::ModeChange, 1);
    auto& received = set->getMasterModel()->common.param8;
    received.write(MasterCommonParam8::ModeChange, 1);
    received.write(MasterCommonParam8::ProgramNumber, 12);
    NewsUpdater<std::uint8_t> news(live);
    EXPECT_EQ(editMaster(tools, *set), JOB::Result_Success);
    // The leading space in the pattern demands at least one other pair before the program number.
    EXPECT_TRUE(news.take().ends_with(" 3=12")); // once more, behind all others
    EXPECT_EQ(additional.master.param8.value(ADD::MasterParam8::ModeEdit), 1);
}

} // namespace

} // namespace CMA
