/*
 * Tests the jobs that store and load the settings outside the voices and multis: system, master
 * and remote template, together with the metronome click, the waveform model and the model sizes.
 * A typical test fills a model with random values, stores it through a request, resets or replaces
 * the live model, loads it again and compares snapshots made by valuesOf(). Damaged files are made
 * with cut() and have to leave initial values behind. The edit flags and current numbers in the
 * additional model are checked alongside, since a store that succeeds changes them and one that
 * fails must not.
 */
#include "cma/jobs/tests/jobtest.h"
#include "cma/models/tests/livemodels.h"

namespace CMA {

namespace {

using Messages = std::vector<std::string>;

class SettingsJobs : public JobTest {
protected:
    std::string pathOf(ContSrv::_ContType type, std::uint32_t number) {
        std::string path;
        assistant.getWork()->getDataFilePath(type, number, path);
        return path;
    }
    // Writes the first length bytes of the file back over it. The length must not exceed the size
    // of the file, because it is passed on unchecked together with the buffer.
    void cut(const std::string& path, std::uint32_t length) {
        auto bytes = bytesOf(path);
        ContSrv::File::setFile(path, bytes.data(), length);
    }
    static Values valuesOf(ModelSrv::ModelPart& part) {
        Values values;
        addValues(values, part, "");
        return values;
    }
    // Of one master or remote template, without what knows its number.
    template <typename Model>
    void edit(Model& model) {
        // The fixed seed makes each call draw the same numbers, so a failing comparison can be
        // repeated.
        std::minstd_rand random(7);
        editAll(model, random);
    }

    SystemParameterModel& system = *assistant.getSystemModel();
    MasterParameterModel& master = *assistant.getMasterModel();
    RemoteParameterModel& remote = *assistant.getRemoteModel();
    ModelParams<std::uint8_t>& masterState = additional.master.param8;
    ModelParams<std::uint8_t>& remoteState = additional.remote.param8;
};

// Stores a voice, copies its file to where the click's preset is looked up, and then selects click
// types. Type 0 loads that file, so the click takes the name "Tick"; type 4 finds no voice, so the
// name given by hand stays.
TEST_F(SettingsJobs, TheClickPlaysTheVoiceOfItsType) {
    auto& click = assistant.getMetronomeModel(0)->common;
    enter(VoiceMode);
    assistant.getVoiceModel(0)->common.name.setString("Tick", false);
    request(EvtTyp_StoreOfVoice, Kind_Main, Byte{0x3F}, Byte{0x08}, Byte{0}, Byte{0});
    // The bytes 0x3F, 0x08 and 0 of the request above form the voice number 0x3F0800, which leads
    // to the stored file.
    ContSrv::File::copy(pathOf(ContSrv::ContType_Voice, 0x3F0800), Presets::directory + "voice/click.vce");
    system.sequencer.param8.writeAnyway(SequencerParam8::ClickType, 0);
    EXPECT_EQ(click.name.getString(), "Tick");
    click.name.setString("Tock", false);
    system.sequencer.param8.write(SequencerParam8::ClickType, 4); // has no voice
    EXPECT_EQ(click.name.getString(), "Tock");
    // Asked for directly, the missing voice is reported as an error. The 16 is accepted as a part
    // here, although the parts of a multi end at 15.
    EXPECT_EQ(request(EvtTyp_ReflectOfMetronome, Kind_Main, std::uint16_t{16}, Byte{0xFF}, Byte{0}, Byte{4}),
              JOB::Result_OpenContentsError);
}

TEST_F(SettingsJobs, AnElementWithoutItsWaveformHasNoKeybanks) {
    const struct {
        Byte bank;
        std::uint16_t number;
        std::uint16_t keybanks;
    } cases[] = {{1, 5, 0}, {0, 5, 9}, {2, 5, 9}};
    // The model holds a single part with a single element, so the test watches element 0 of part 0
    // whatever the request names. Part 4 and element 7 are merely remembered as the current ones.
    auto& waveform = *assistant.getWaveformModel();
    auto& keybanks = waveform.parts.getElement(0)->elements.getElement(0)->common.param16;
    for (const auto& c : cases) {
        // Puts back a non-zero count before each case. Bank 1 has to clear it to 0, while the
        // other two banks leave the 9 alone, and the job reports success either way.
        keybanks.write(0, 9);
        EXPECT_EQ(request(EvtTyp_ReflectOfWaveform, Kind_Main, std::uint16_t{4}, std::uint16_t{7}, c.number,
                          c.bank),
                  JOB::Result_Success);
        EXPECT_EQ(keybanks.value(0), c.keybanks);
        EXPECT_EQ(waveform.getCurrentPart(), 4);
        EXPECT_EQ(waveform.getCurrentElement(), 7);
    }
}

TEST_F(SettingsJobs, ClientsLearnHowLargeTheModelsAre) {
    const std::pair<std::uint32_t, std::vector<std::uint16_t>> cases[] = {
        {EvtTyp_GetInfoFromSystemModel, {2, 8, 3}},  {EvtTyp_GetInfoFromMasterModel, {4}},
        {EvtTyp_GetInfoFromRemoteModel, {12}},       {EvtTyp_GetInfoFromMultiModel, {16, 2, 2}},
        {EvtTyp_GetInfoFromVoiceModel, {16, 73, 2}}, {EvtTyp_GetInfoFromWaveModel, {1, 1, 1}},
    };
    for (const auto& [eventType, counts] : cases) {
        // The reply holds a 32-bit result followed by 16-bit counts. It has to be rewound before
        // reading, and isEnd() makes sure that no further count follows.
        EvtSrv::MemoryHolder reply;
        assistant.receiveMain("", eventType, nullptr, &reply);
        reply.rewind();
        EXPECT_EQ(reply.read<std::uint32_t>(), JOB::Result_Success);
        for (const auto count : counts) EXPECT_EQ(reply.read<std::uint16_t>(), count);
        EXPECT_TRUE(reply.isEnd());
    }
}

TEST_F(SettingsJobs, SystemSettingsComeBackFromTheirFile) {
    edit(system);
    // Replaces the random number that edit() wrote, so that the message expected below doesn't
    // depend on it.
    system.system.param8.write(SystemParam8::DeviceNumber, 0);
    additional.utility.param8.write(ADD::UtilityParam8::ModeEdit, 1);
    // Drops the messages that the edits caused. The comparison after the store is with the whole
    // list, so any left over would break it.
    bridge.takeMessages();
    EXPECT_EQ(request(EvtTyp_StoreOfSystem, Kind_Main), JOB::Result_Success);
    EXPECT_EQ(bridge.takeMessages(), Messages{"F0 7D 10 7F 0D 70 00 07 F7"});
    EXPECT_EQ(additional.utility.param8.value(ADD::UtilityParam8::ModeEdit), 0);

    const auto stored = valuesOf(system);
    const auto path = pathOf(ContSrv::ContType_System, 0);
    // Resets the live model, so that the stored values can only come back from the file. The
    // snapshot taken here also serves the damaged file below.
    system.initialize(true);
    const auto initial = valuesOf(system);
    assistant.getWork()->postLoadSystem(path.c_str(), ContSrv::LoadSystemType_Selected);
    EXPECT_EQ(differences(stored, valuesOf(system)), "");

    // The model still holds the stored values at this point, so finding the initial ones
    // afterwards shows that a file cut short resets the model instead of leaving it as it was.
    cut(path, 500);
    assistant.getWork()->postLoadSystem(path.c_str(), ContSrv::LoadSystemType_Selected);
    EXPECT_EQ(differences(initial, valuesOf(system)), "");
}

TEST_F(SettingsJobs, MastersAreStoredAndLoadedInMasterMode) {
    // Outside master mode both jobs are refused, even with a number that is accepted further down.
    EXPECT_EQ(request(EvtTyp_StoreOfMaster, Kind_Main, Byte{2}, Byte{1}), JOB::Result_CurrentStateError);
    EXPECT_EQ(request(EvtTyp_ReflectOfMaster, Kind_Main, Byte{2}), JOB::Result_CurrentStateError);
    enter(MultiMode);
    assistant.changeStateMaster(StmcSrv::StateTyp_MasterOn, 0);
    edit(master);
    masterState.write(ADD::MasterParam8::ModeEdit, 1);
    const auto edited = valuesOf(master);
    // There is no master 200 to open. The failed store must keep the edit flag and the current
    // number, so the edit isn't taken for stored.
    EXPECT_EQ(request(EvtTyp_StoreOfMaster, Kind_Main, Byte{200}, Byte{1}), JOB::Result_OpenContentsError);
    EXPECT_EQ(masterState.value(ADD::MasterParam8::ModeEdit), 1);
    EXPECT_EQ(masterState.value(ADD::MasterParam8::CurrentNumber), 0);
    EXPECT_EQ(request(EvtTyp_StoreOfMaster, Kind_Main, Byte{2}, Byte{0}), JOB::Result_Success);
    EXPECT_EQ(masterState.value(ADD::MasterParam8::ModeEdit), 0);
    EXPECT_EQ(masterState.value(ADD::MasterParam8::CurrentNumber), 2);
    // Storing moves CurrentNumber to 2 but leaves ProgramNumber at 0, so writing 2 to it below is
    // a real change, and that write loads the master.
    EXPECT_EQ(masterState.value(ADD::MasterParam8::ProgramNumber), 0);

    // Nothing has been stored as master 9. The failed load leaves an initial master behind, which
    // also clears the edited values before master 2 is loaded.
    EXPECT_EQ(request(EvtTyp_ReflectOfMaster, Kind_Main, Byte{9}), JOB::Result_OpenContentsError);
    EXPECT_EQ(master.common.name.getString(), "Initialized Master");
    masterState.write(ADD::MasterParam8::ProgramNumber, 2);
    EXPECT_EQ(differences(edited, valuesOf(master)), "");
    cut(pathOf(ContSrv::ContType_Master, 2), 100);
    EXPECT_EQ(request(EvtTyp_ReflectOfMaster, Kind_Main, Byte{2}), JOB::Result_OpenContentsError);
    EXPECT_EQ(master.common.name.getString(), "Initialized Master");
}

TEST_F(SettingsJobs, AMasterCallsUpItsModeOrElseItsProgram) {
    enter(MultiMode);
    assistant.changeStateMaster(StmcSrv::StateTyp_MasterOn, 0);
    // Masters 1 and 2 are stored with the same mode and still end with different news below.
    // Master 1 changes the mode that master 0 called up, while master 2 finds its mode already set
    // and calls up its program instead. The masters therefore have to be loaded in this order.
    constexpr Byte modes[] = {3, 0, 0};
    for (Byte number = 0; number < 3; ++number) {
        master.common.param8.write(MasterCommonParam8::ModeChange, modes[number]);
        request(EvtTyp_StoreOfMaster, Kind_Main, number, Byte{0});
    }
    NewsUpdater<std::uint8_t> news(master.common.param8);
    const char* called[] = {"3=0", "0=0", "3=0"};
    for (Byte number = 0; number < 3; ++number) {
        request(EvtTyp_ReflectOfMaster, Kind_Main, number);
        // Only the end of the news counts, because loading the master tells of other parameters
        // first. The number is widened to int, as a Byte would be printed as a character.
        EXPECT_TRUE(news.take().ends_with(called[number])) << int{number};
    }
}

TEST_F(SettingsJobs, TheZonesOfAMasterAreLaidOut) {
    struct Zone {
        int channel, midi, tg, low, high;
        bool operator==(const Zone&) const = default;
    };
    constexpr Zone first{0, 1, 1, 0, 127};
    constexpr Zone silent{0, 0, 0, 0, 127};
    // With split 60, layout 0 gives keys 0 to 59 to one zone and 60 to 127 to the next. Layout 1
    // makes four zones, with further borders 24 keys to either side: 60 - 24 = 36 and 60 + 24 =
    // 84. Layout 2 lets two zones cover the whole range. At split 0 the lower zone keeps key 0
    // instead of ending at -1. With all set, layout and split have no effect.
    const struct {
        Byte all, layout, split;
        Zone zones[4];
    } cases[] = {
        {0, 0, 60, {{2, 1, 1, 0, 59}, {1, 1, 1, 60, 127}, silent, silent}},
        {0, 0, 0, {{2, 1, 1, 0, 0}, {1, 1, 1, 0, 127}, silent, silent}},
        {0, 1, 60, {{0, 1, 1, 0, 35}, {1, 1, 1, 36, 59}, {2, 1, 1, 60, 83}, {3, 1, 1, 84, 127}}},
        {0, 2, 60, {{1, 1, 1, 0, 127}, {2, 1, 1, 0, 127}, silent, silent}},
        {1, 1, 60, {first, silent, silent, silent}},
    };
    // The master isn't reset between the cases, so each job must also silence zones that an
    // earlier case switched on. Layout 1 uses all four, and the case after it expects the last two
    // to be silent.
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << int{c.all} << int{c.layout} << int{c.split});
        EXPECT_EQ(request(EvtTyp_JobMasterInit, Kind_Main, c.all, Byte{0}, Byte{1}, c.layout, Byte{1},
                          Byte{2}, c.split),
                  JOB::Result_Success);
        for (std::uint16_t i = 0; i < 4; ++i) {
            using namespace MasterZoneParam8;
            auto& zone = master.zone.getElement(i)->param8;
            const Zone laidOut{zone.value(TransmitChannel), zone.value(MidiSwitch), zone.value(TgSwitch),
                               zone.value(NoteLimitLow), zone.value(NoteLimitHigh)};
            EXPECT_EQ(laidOut, c.zones[i]) << i;
        }
        EXPECT_EQ(masterState.value(ADD::MasterParam8::ModeEdit), 1);
    }
}

TEST_F(SettingsJobs, ALockedMasterKeepsItsValues) {
    auto& common = master.common.param8;
    // The lock is tested first, while both values are still 0; after the unlocked round they would
    // be 5 and 6. The lock holds off writes to the master itself and to its state in the
    // additional model.
    for (const Byte lock : {1, 0}) {
        EXPECT_EQ(request(EvtTyp_ChangeLockStateOfMasterModel, Kind_Main, lock), JOB::Result_Success);
        common.write(MasterCommonParam8::ProgramNumber, 5);
        masterState.write(ADD::MasterParam8::CurrentNumber, 6);
        EXPECT_EQ(common.value(MasterCommonParam8::ProgramNumber), lock ? 0 : 5);
        EXPECT_EQ(masterState.value(ADD::MasterParam8::CurrentNumber), lock ? 0 : 6);
    }
}

TEST_F(SettingsJobs, RemoteTemplatesAreStoredAndLoaded) {
    edit(remote);
    remoteState.write(ADD::RemoteParam8::ModeEdit, 1);
    const auto edited = valuesOf(remote);
    // Template 45 can't be opened, and as with a master the edit flag and the current number stay
    // as they were.
    EXPECT_EQ(request(EvtTyp_StoreOfRemote, Kind_Main, Byte{45}, Byte{1}), JOB::Result_OpenContentsError);
    EXPECT_EQ(remoteState.value(ADD::RemoteParam8::ModeEdit), 1);
    EXPECT_EQ(remoteState.value(ADD::RemoteParam8::ControlTemplateNumber), 0);
    EXPECT_EQ(request(EvtTyp_StoreOfRemote, Kind_Main, Byte{2}, Byte{0}), JOB::Result_Success);
    EXPECT_EQ(remoteState.value(ADD::RemoteParam8::ModeEdit), 0);
    EXPECT_EQ(remoteState.value(ADD::RemoteParam8::ControlTemplateNumber), 2);
    EXPECT_EQ(remoteState.value(ADD::RemoteParam8::CurrentTemplateStore), 0);
    EXPECT_EQ(differences(edited, valuesOf(remote)), "");

    remoteState.write(ADD::RemoteParam8::ControlTemplateNumber, 3); // has none
    // Clears the live template so that the request below has to bring the edited values from the
    // file. The snapshot shows what a failed load should leave.
    remote.initialize(true);
    const auto initial = valuesOf(remote);
    EXPECT_EQ(request(EvtTyp_ReflectOfRemote, Kind_Main, Byte{2}), JOB::Result_Success);
    EXPECT_EQ(differences(edited, valuesOf(remote)), "");
    // The model holds the edited template when this load fails, so the initial values that follow
    // were put there by the failed job.
    EXPECT_EQ(request(EvtTyp_ReflectOfRemote, Kind_Main, Byte{3}), JOB::Result_OpenContentsError);
    EXPECT_EQ(differences(initial, valuesOf(remote)), "");
    // The flag must be down again even though the last load failed.
    EXPECT_EQ(remoteState.value(ADD::RemoteParam8::ReflectFlag), 0);
}

} // namespace

} // namespace CMA
