/*
 * Checks a station server's answers about its keyboard type, the filenames of voices, two exchange
 * calls and the kinds of files in a listing. The fixture builds the server under the manager's
 * lock; at the end it stops the server first, and takes the lock again only to destroy it.
 */
#include "appcs/stationserver.h"
#include "contsrv/file.h"
#include "platform/environment.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <optional>

namespace ContSrv {

namespace {

class StationServerTest : public testing::Test {
protected:
    StationServerTest() {
        const std::lock_guard lock(manager);
        server.emplace(&manager, Capacities{.multis = 1, .normalVoices = 1}, "/StationTest/Preset",
                       "/StationTest/User", true, ClavierType_76);
    }
    ~StationServerTest() override {
        server->stop();
        const std::lock_guard lock(manager);
        server.reset();
        File::remove("/StationTest/*");
    }

    // Declared before the server, which gets its address, and so destroyed after it.
    EvtSrv::EventPortManager manager;
    // Optional, so that the server can be built and destroyed inside the bodies that hold the
    // lock.
    std::optional<StationServer> server;
};

TEST_F(StationServerTest, KeepsTheVoicesOfOlderInstrumentsWithTheOthers) {
    // Starts with another type than the expected one, so the call has to write it.
    std::uint8_t clavierType = ClavierType_88;
    server->getClavierType(clavierType);
    EXPECT_EQ(clavierType, ClavierType_76);

    std::string voice;
    server->createDataFilename(ContType_Voice, 0x3F0801, voice);
    // Types 25 to 28 must share the filename of ContType_Voice, and each must find the number
    // 0x3F0801 in it again.
    for (std::uint32_t type = 25; type <= 28; ++type) {
        std::string name;
        EXPECT_EQ(server->createDataFilename(_ContType(type), 0x3F0801, name), ContRes_Success);
        EXPECT_EQ(name, voice);
        EXPECT_EQ(server->getContentNumberFromFilename(_ContType(type), name.c_str()), 0x3F0801);
    }
    Data data;
    EXPECT_EQ(server->exchangeWaveformNumber(data, {}), ContRes_Success);
    EXPECT_EQ(server->exchangeVoiceName(data, nullptr), ContRes_DoNothing);
}

TEST_F(StationServerTest, ListsProjectsOfOlderInstruments) {
    const auto directory =
        std::filesystem::temp_directory_path() / ("stationserver_test" + std::to_string(processId()) + '/');
    std::filesystem::create_directories(directory);
    const struct {
        const char* name;
        std::uint32_t kind;
    } files[] = {{"a.K2A", FileKind_All},      {"a.r7a", FileKind_All},         {"a.K0V", FileKind_Voice},
                 {"a.K0G", FileKind_Arpeggio}, {"a.K1E", FileKind_VoiceEditor}, {"a.R7C", FileKind_Void}};
    for (const auto& [name, kind] : files) {
        // The files all hold the same single byte, so only the name can tell their kinds apart.
        std::ofstream(directory / name) << "x";
        EvtSrv::MemoryHolder reply;
        server->encodeFileListElement(reply, directory.string(), name);
        // The reply was just written, so it is read again from its start, where the kind stands.
        reply.rewind();
        EXPECT_EQ(reply.read<std::uint32_t>(), kind) << name;
    }
    std::filesystem::remove_all(directory);
}

} // namespace

} // namespace ContSrv
