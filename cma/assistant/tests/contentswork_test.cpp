/*
 * Checks what loading system settings and arpeggios does to the live models. The system tests
 * store the current settings and load them back, as a selected or a factory load, and look at
 * which selections were reset or called up. Where the final value wouldn't show that a parameter
 * was written, a NewsUpdater records the updates as text such as "1=8192".
 */
#include "cma/models/tests/livemodels.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

namespace CMA {

namespace {

using namespace StmcSrv;

class ContentsWorkTest : public BackEndTest {
protected:
    // The settings that the system has now.
    void loadSystem(ContSrv::_LoadSystemType type) {
        // The store has to come first: the load then reads back what the test has just written,
        // such as the power-on mode, rather than older settings.
        assistant.receiveMain("", EvtTyp_StoreOfSystem, nullptr, nullptr);
        std::string path;
        work.getDataFilePath(ContSrv::ContType_System, 0, path);
        work.postLoadSystem(path.c_str(), type);
    }

    ContSrv::Work& work = *assistant.getWork();
    AdditionalParameterModel& additional = *assistant.getAdditionalModel();
    ModelParams<std::uint8_t>& system = assistant.getSystemModel()->system.param8;
};

TEST_F(ContentsWorkTest, OnlyAFactoryLoadResetsTheSelections) {
    additional.voice.param8.write(ProgramSelector::Lsb, 5);
    additional.multi.param8.write(ADD::MultiParam8::CurrentNumber, 9);
    additional.bypass.param8.write(0, 1);
    loadSystem(ContSrv::LoadSystemType_Selected);
    EXPECT_EQ(additional.voice.param8.value(ProgramSelector::Lsb), 5);
    loadSystem(ContSrv::LoadSystemType_Factory);
    EXPECT_EQ(additional.voice.param8.value(ProgramSelector::Lsb), 0);
    EXPECT_EQ(additional.multi.param8.value(ADD::MultiParam8::CurrentNumber), 0);
    EXPECT_EQ(additional.bypass.param8.value(0), 0);
}

TEST_F(ContentsWorkTest, ThePowerOnModeCallsUpAProgramWhereTheModeIsThatAlready) {
    enum Called { None, Voice, Performance, Multi };
    // The bank is compared in the rows for other modes too, where it has to be 3F 00. In multi
    // mode, power-on mode 5 calls up a multi, but 4 and 0 belong to other modes and call up
    // nothing.
    const struct {
        std::uint32_t state;
        std::uint8_t powerOnMode;
        Called called;
        BankSelect voiceBank;
    } cases[] = {
        {StateTyp_GeneralVoice, 1, Voice, {0x3F, 0x08}},
        {StateTyp_GeneralVoice, 2, Voice, {0x3F, 0x00}},
        {StateTyp_GeneralVoice, 3, Voice, {0x00, 0x00}},
        {StateTyp_GeneralPerformance, 0, Performance, {0x3F, 0}},
        {StateTyp_GeneralMulti, 5, Multi, {0x3F, 0x00}},
        {StateTyp_GeneralMulti, 4, None, {0x3F, 0x00}},
        {StateTyp_GeneralMulti, 0, None, {0x3F, 0x00}},
    };
    for (const auto& c : cases) {
        assistant.changeState(c.state, 0);
        system.write(SystemParam8::PowerOnMode, c.powerOnMode);
        // Attached after the mode change and the write above, so that the recorded updates come
        // from the load.
        NewsUpdater<std::uint8_t> voice(additional.voice.param8);
        NewsUpdater<std::uint8_t> performance(additional.performance.param8);
        NewsUpdater<std::uint8_t> multi(additional.multi.param8);
        const auto called = [&] {
            // The three takes happen before the search, so one call empties them all and the next
            // sees just newer updates. A program counts as called up when the last update sets its
            // number to 0, which is entry 2 for voices and performances and entry 0 for multis.
            const std::pair<Called, std::string> news[] = {
                {Voice, voice.take()}, {Performance, performance.take()}, {Multi, multi.take()}};
            for (const auto& [which, text] : news)
                if (text.ends_with(which == Multi ? "0=0" : "2=0")) return which;
            return None;
        };
        loadSystem(ContSrv::LoadSystemType_Factory);
        EXPECT_EQ(called(), c.called);
        EXPECT_EQ(additional.voice.param8.value(ProgramSelector::Msb), c.voiceBank.msb);
        EXPECT_EQ(additional.voice.param8.value(ProgramSelector::Lsb), c.voiceBank.lsb);
        // Writing 0 to the trigger calls up nothing.
        additional.utility.param8.writeAnyway(ADD::UtilityParam8::PowerOnModeTrigger, 0);
        EXPECT_EQ(called(), None);
    }
}

TEST_F(ContentsWorkTest, TheInstrumentGetsTheUsersArpeggiosAgain) {
    // Values from 0x2000, which is 8192, are written again, while 0x1FFF just below stays silent.
    // Voice mode covers the first part alone, multi mode the second as well, and performance mode
    // neither.
    const struct {
        std::uint32_t state;
        const char* first;
        const char* second;
    } cases[] = {
        {StateTyp_GeneralVoice, "1=8192", ""},
        {StateTyp_GeneralMulti, "1=8192", "4=8193"},
        {StateTyp_GeneralPerformance, "", ""},
    };
    auto& parts = assistant.getArpeggioModel()->parts;
    for (const auto& c : cases) {
        assistant.changeState(c.state, 0);
        parts.getElement(0)->param16.write(0, 0x1FFF);
        parts.getElement(0)->param16.write(1, 0x2000);
        parts.getElement(1)->param16.write(4, 0x2001);
        NewsUpdater<std::uint16_t> first(parts.getElement(0)->param16);
        NewsUpdater<std::uint16_t> second(parts.getElement(1)->param16);
        work.postLoadArpeggio();
        EXPECT_EQ(first.take(), c.first);
        EXPECT_EQ(second.take(), c.second);
    }
}

} // namespace

} // namespace CMA
