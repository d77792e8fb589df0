/*
 * Checks how whole contents travel between two back ends as file dumps. One peer is filled through
 * store, its answers to requests are passed to the other, and stored shows what the other then
 * holds. Received contents take effect when an end marker arrives, so what the receiver holds is
 * compared around that step. Dumps that are damaged, cut or unreadable must not cost the receiver
 * its old contents.
 */
#include "bulk-dump-assistant/bda/bulkexecuterfiledump.h"
#include "bulk-dump-assistant/bda/tests/bulkpeer.h"
#include "cma/jobs/storedcontent.h"
#include "contsrv/results.h"
#include "contsrv/saveloadjobs.h"

#include <gmock/gmock.h>

#include <semaphore>

namespace BDA {

namespace {

using ContSrv::ContType_Multi;
using ContSrv::ContType_System;
using ContSrv::ContType_Voice;
using testing::ElementsAre;
using testing::SizeIs;

constexpr Address EndMarker{0x11, 0x00, 0x00};
constexpr Address EndMarkerForMixingVoices{0x11, 0x01, 0x00};
// Requests name these contents in another way: 0C 0A 03 asks for UserVoice and 0C 15 02 for
// Multi2Voice5.
constexpr std::uint32_t UserVoice = 0x3F0803;
constexpr std::uint32_t Multi2Voice5 = 0x3F8285;

// Has the content server load until it is let go.
struct BusyServer : ContSrv::Server {
    struct Job : Parameter {
        explicit Job(std::binary_semaphore& end) : Parameter(0), end(end) {}
        std::uint32_t getProjectId() const override { return 1; }
        void run(Server& server) override {
            // Holds the thread that runs the job until the test releases the semaphore, which
            // keeps the load under way; its end is announced after that.
            end.acquire();
            server.sendLoadProgress(clientPortIndex, getProjectId(), ContSrv::ProgressValue_End,
                                    ContSrv::ContRes_Success, ContSrv::ContentNumber_Void, true);
        }
        std::binary_semaphore& end;
    };
    // The pointer to member is named through the derived struct, which may reach protected
    // members, and is then applied to a plain Server, so no BusyServer object is needed.
    static void load(Server& server, std::binary_semaphore& end) {
        (server.*&BusyServer::wakeupSaveLoadThread)(std::make_unique<Job>(end));
    }
};

class FileDumps : public testing::Test {
protected:
    static void store(BulkPeer& peer, ContSrv::_ContType type, std::uint32_t number, const char* name,
                      std::string_view bytes) {
        const auto write = [&](ContSrv::Data& data) {
            data.write(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size());
        };
        ASSERT_EQ(CMA::writeContent(peer.tools, type, number, write), CMA::JOB::Result_Success);
        peer.tools.getWork()->setContentName(type, number, name, true);
    }
    // The bytes of a content behind its name, and "-" for what isn't there.
    static std::string stored(BulkPeer& peer, ContSrv::_ContType type, std::uint32_t number) {
        ContSrv::Data data;
        if (!CMA::readContent(peer.tools, type, number, data)) return "-";
        std::string name;
        peer.tools.getWork()->getContentName(type, number, name);
        return name + " " + std::string(reinterpret_cast<const char*>(data.getData()), data.getSize());
    }
    // What the one sends for a request, the other takes.
    void pass(Address address) {
        for (const auto& message : sender.ask(address))
            EXPECT_EQ(receiver.receive(message), BulkMsgType_BulkDump);
    }

    BulkPeer sender{"/Sender"};
    BulkPeer receiver{"/Receiver"};
};

TEST_F(FileDumps, EveryByteTravels) {
    // Up to seven bytes follow one byte that gathers their high bits, the first of them at 0x40.
    // So 80 FF 01 gives 0x40 + 0x20 = 0x60 and then 00 7F 01, and an eighth byte opens a new
    // group.
    const struct {
        std::vector<std::uint8_t> bytes;
        std::vector<std::uint8_t> encoded;
    } cases[] = {
        {{}, {}},
        {{0x61, 0x62, 0x63}, {0x00, 0x61, 0x62, 0x63}},
        {{0x80, 0xFF, 0x01}, {0x60, 0x00, 0x7F, 0x01}},
        {{1, 2, 3, 4, 5, 6, 0x87, 0x88}, {0x01, 1, 2, 3, 4, 5, 6, 7, 0x40, 8}},
    };
    for (const auto& [bytes, encoded] : cases) {
        EXPECT_EQ(BulkExecuterFileDump::encode(bytes), encoded);
        std::vector<std::uint8_t> decoded;
        EXPECT_TRUE(BulkExecuterFileDump::decode(encoded, decoded));
        EXPECT_EQ(decoded, bytes);
    }
    std::vector<std::uint8_t> decoded;
    // Nine bytes are a full group of eight and then a byte of high bits with no data behind it.
    EXPECT_FALSE(BulkExecuterFileDump::decode(std::vector<std::uint8_t>(9), decoded));
}

TEST_F(FileDumps, ContentsCountWhenTheTransferEnds) {
    store(sender, ContType_Voice, UserVoice, "272:Piano", "pi\xE4no");
    store(sender, ContType_Voice, Multi2Voice5, "272:Mixed", "mixed");
    store(sender, ContType_Multi, 2, "Stage", "stage");
    store(sender, ContType_System, 0, "", "system");
    // This voice isn't sent, so it has to survive until the end marker and vanish with it.
    store(receiver, ContType_Voice, UserVoice + 1, "272:Old", "old");
    pass({0x0C, 0x0A, 0x03});
    pass({0x0C, 0x0A, 0x04}); // there is none
    pass({0x0C, 0x15, 0x02});
    pass({0x0C, 0x50, 0x02});
    pass({0x0C, 0x7F, 0x00});
    EXPECT_EQ(stored(receiver, ContType_Voice, UserVoice), "-");
    EXPECT_EQ(stored(receiver, ContType_Voice, UserVoice + 1), "272:Old old");
    receiver.told();
    pass(EndMarker);
    EXPECT_THAT(receiver.told(), ElementsAre(12, 1, 2));
    EXPECT_EQ(stored(receiver, ContType_Voice, UserVoice), "272:Piano pi\xE4no");
    EXPECT_EQ(stored(receiver, ContType_Voice, UserVoice + 1), "-");
    EXPECT_EQ(stored(receiver, ContType_Voice, Multi2Voice5), "272:Mixed mixed");
    EXPECT_EQ(stored(receiver, ContType_Multi, 2), "Stage stage");
    EXPECT_EQ(stored(receiver, ContType_System, 0).substr(1), "system");
    for (const auto address :
         {Address{0x0C, 0x0A, 0x03}, Address{0x0C, 0x15, 0x02}, Address{0x0C, 0x50, 0x02}})
        EXPECT_EQ(receiver.ask(address), sender.ask(address));
}

TEST_F(FileDumps, ABadDumpDamagesNothing) {
    // A dump holds the length of the encoded name, the name, the length of the encoded data and
    // the data, with both lengths as two 7-bit halves. In the fifth, 00 05 states five bytes where
    // two follow.
    const std::vector<std::uint8_t> dumps[] = {
        {},
        {0x00},
        {0x7F, 0x7F, 0x00, 0x41},                   // the name is longer than all
        {0x00, 0x02, 0x00, 0x41, 0x00},             // no length of the data
        {0x00, 0x00, 0x00, 0x05, 0x00, 0x41},       // data is missing
        {0x00, 0x01, 0x00, 0x00, 0x02, 0x00, 0x41}, // a name of high bits alone
        {0x00, 0x00, 0x00, 0x01, 0x00},
    };
    store(receiver, ContType_Voice, UserVoice, "272:Old", "old");
    for (const auto& dump : dumps) {
        receiver.receive(BulkPeer::dump({0x0C, 0x0A, 0x03}, dump));
        receiver.told();
        receiver.receive(BulkPeer::dump(EndMarker));
        EXPECT_THAT(receiver.told(), ElementsAre(12, 1, 2, 44)) << CMA::hexText(dump);
        EXPECT_EQ(stored(receiver, ContType_Voice, UserVoice), "272:Old old");
    }
}

TEST_F(FileDumps, MixingVoicesAreReplacedOnlyByAllThatWereSent) {
    store(sender, ContType_Voice, Multi2Voice5, "272:New", "new");
    store(receiver, ContType_Voice, Multi2Voice5 + 1, "272:Old", "old");
    constexpr Address voice{0x0C, 0x15, 0x02}, other{0x0C, 0x14, 0x02};
    const auto dump = sender.ask(voice).at(0);
    auto damaged = sender.ask(other).at(0);
    // One flipped bit beside the old checksum makes the dump unsound, whether index 10 holds data
    // or, in an empty dump, the checksum itself.
    damaged[10] ^= 1;
    const struct {
        const char* what;
        std::vector<Message> dumps;
        bool isTaken; // what came soundly
    } cases[] = {
        {"nothing", {}, false},
        {"a preset", {dump, BulkPeer::dump({0x0C, 0x20, 0x00})}, false},
        {"a damaged voice", {dump, damaged}, true},
        {"a cut voice", {dump, Message(damaged.begin(), damaged.begin() + 9)}, true},
        {"a voice that can't be read", {dump, BulkPeer::dump(other, Message{0, 0, 0, 1, 0})}, true},
    };
    // The cases share one receiver, and a voice that was taken stays there, so those that expect
    // none come first.
    for (const auto& [what, dumps, isTaken] : cases) {
        for (const auto& each : dumps) receiver.receive(each);
        receiver.told();
        pass(EndMarkerForMixingVoices);
        EXPECT_EQ(receiver.told().back(), dumps.empty() ? 2 : 44) << what;
        EXPECT_EQ(stored(receiver, ContType_Voice, Multi2Voice5), isTaken ? "272:New new" : "-") << what;
        EXPECT_EQ(stored(receiver, ContType_Voice, Multi2Voice5 + 1), "272:Old old") << what;
    }

    // The voice arrives while the server is held in a load. Though the load has been let go when
    // the marker comes, the set counts as incomplete and the old voice stays.
    std::binary_semaphore end(0);
    BusyServer::load(*receiver.backEnd.server, end);
    pass(voice);
    end.release();
    receiver.backEnd.server->stop();
    pass(EndMarkerForMixingVoices);
    EXPECT_EQ(receiver.told().back(), 44);
    EXPECT_EQ(stored(receiver, ContType_Voice, Multi2Voice5 + 1), "272:Old old");

    // A sound dump for the same address makes up for the damaged one, so the set is complete and
    // the voice that wasn't sent is removed.
    receiver.receive(damaged);
    pass(other); // comes again
    pass(voice);
    pass(EndMarkerForMixingVoices);
    EXPECT_EQ(stored(receiver, ContType_Voice, Multi2Voice5), "272:New new");
    EXPECT_EQ(stored(receiver, ContType_Voice, Multi2Voice5 + 1), "-");
}

TEST_F(FileDumps, AContentMustFitIntoOneBlock) {
    // The two size bytes of a dump can state 16383 at most. 14000 bytes are 2000 groups of seven,
    // which fit; 14400 are 2057 groups and one byte more, or 16456 + 2 = 16458 encoded, which
    // don't.
    const auto longest = std::string(14000, 'x'); // 16000 encoded
    store(sender, ContType_Multi, 0, "", longest);
    EXPECT_THAT(sender.ask({0x0C, 0x50, 0x00}), SizeIs(1));
    store(sender, ContType_Multi, 0, "", longest + std::string(400, 'x'));
    sender.told();
    EXPECT_THAT(sender.ask({0x0C, 0x50, 0x00}), SizeIs(0));
    EXPECT_THAT(sender.told(), ElementsAre(13, 14, 44));
}

} // namespace

} // namespace BDA
