/*
 * Tests the host between a scripted driver and a plug-in that writes down what it gets. Bytes
 * given to driver->receive() come out as events in plugIn.received, and events given to
 * host->send() come out as bytes in sent, all on the calling thread. The answer and respond hooks
 * let either end call back in the middle of a message. Each test gets a new driver, host and
 * plug-in, and changes the ports by calling setPorts() with the whole list of a direction.
 */
#include "host/transport/midihost.h"
#include "host/transport/midiparser.h"
#include "host/transport/scriptedmididriver.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

namespace {

using testing::ElementsAre;
using Bytes = std::vector<std::uint8_t>;

// The length counts F0 and F7 and must be at least 2. The plug-in gets one byte less, since events
// come without the F0.
Bytes systemExclusive(std::size_t length) {
    Bytes message(length, 0x55);
    message.front() = 0xF0;
    message.back() = 0xF7;
    return message;
}

// Release() deletes nothing, since the fixture owns the object. The count is there to show whether
// the host holds on to it.
class PlugIn final : public IMPEventFilter {
public:
    HRESULT QueryInterface(const GUID& iid, void** object) override {
        *object = iid == IID_IMPEventFilter ? this : nullptr;
        if (!*object) return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }
    std::uint32_t AddRef() override { return ++references; }
    std::uint32_t Release() override { return --references; }

    HRESULT filterEvents(std::span<const MidiEvent> events, const IMPFilterContext& context) override {
        EXPECT_TRUE(open);
        EXPECT_TRUE(context.flags & IMPFilterContext::processing);
        // Emptied before it is called, so that a message arriving during the call doesn't respond
        // again. It runs before the events are stored, so such an inner message is written down
        // first.
        if (respond) std::exchange(respond, nullptr)();
        for (const MidiEvent& event : events) {
            received.push_back(
                {event.type, event.port, event.channel, Bytes(event.data.begin(), event.data.end())});
        }
        return S_OK;
    }
    HRESULT filterInfo(int* a, int* b, int* c) override { return E_NOTIMPL; }
    HRESULT acceptsEventTypes(int mask) override { return S_OK; }

    struct Received {
        std::uint32_t type;
        std::int32_t port;
        std::uint32_t channel;
        Bytes data;
        bool operator==(const Received&) const = default;
    };
    // Empties the list too, so that the next check sees only what has come since.
    std::vector<Received> take() { return std::exchange(received, {}); }

    std::atomic<bool> open = true;
    std::function<void()> respond; // to the next message
    std::uint32_t references = 0;
    std::vector<Received> received;
};

class MidiHostTest : public testing::Test {
protected:
    MidiHostTest() {
        driver->setPorts(false, {"Keys", "Pads"});
        driver->setPorts(true, {"Keys", "Lights"});
        host = MidiHost::create(driver);
    }

    TMIDIPortList ports(bool output) {
        TMIDIPortList list;
        EXPECT_EQ(host->ports(output, &list), S_OK);
        return list;
    }
    HRESULT connect(PortOperation operation, const TMIDIPort& port, int slot = 0) {
        return host->connect(operation, port.id, {}, {}, &plugIn, slot);
    }
    HRESULT send(std::uint32_t type, const TMIDIPort& port, std::uint32_t channel, const Bytes& data) {
        const MidiEvent event{type, port.number, channel, data};
        return host->send({&event, 1});
    }

    // The script uses sent and answer, so they are declared before the driver and outlive it.
    std::vector<std::pair<QString, Bytes>> sent;
    std::function<void()> answer; // of the instrument to each message
    std::shared_ptr<ScriptedMidiDriver> driver =
        std::make_shared<ScriptedMidiDriver>([this](const QString& port, auto message) {
            sent.emplace_back(port, Bytes(message.begin(), message.end()));
            if (answer) answer();
        });
    ComPtr<MidiHost> host;
    PlugIn plugIn;
};

TEST_F(MidiHostTest, PortsKeepTheirIdsForEverAndTheirNumbersWhileTheHostRuns) {
    const auto inputs = ports(false);
    const auto outputs = ports(true);
    EXPECT_EQ(inputs[0].name, "Keys");
    // The input and the output are both called "Keys", so the direction has to count in the id.
    EXPECT_NE(inputs[0].id, outputs[0].id);
    EXPECT_NE(inputs[0].number, 0);

    driver->setPorts(false, {"Pads"});
    EXPECT_EQ(ports(false).size(), 1u);
    driver->setPorts(false, {"New", "Pads", "Keys"});
    const auto replugged = ports(false);
    // "Keys" went from place 0 to place 2, so neither the id nor the number may come from the
    // place in the list.
    EXPECT_EQ(replugged[2].id, inputs[0].id);
    EXPECT_EQ(replugged[2].number, inputs[0].number);
    EXPECT_EQ(replugged[1].number, inputs[1].number);

    host = MidiHost::create(driver);
    // Only the id is compared here: another host has to find it again, but may give other numbers.
    EXPECT_EQ(ports(false)[2].id, inputs[0].id);
}

TEST_F(MidiHostTest, TellsWhetherPortsCameOrWent) {
    EXPECT_FALSE(host->portsChanged());
    driver->setPorts(true, {"Keys"});
    // Listing the ports must not use up the change, which portsChanged() still has to report.
    ports(true);
    EXPECT_TRUE(host->portsChanged());
    EXPECT_FALSE(host->portsChanged());

    driver->setPorts(true, {});
    // The list is empty just for this call and then the same as at the last portsChanged().
    // Comparing those two alone would miss that a plug-in was told of the empty one.
    ports(true);
    driver->setPorts(true, {"Keys"});
    EXPECT_TRUE(host->portsChanged()) << "somebody takes it for gone";
    EXPECT_FALSE(host->portsChanged());
}

TEST_F(MidiHostTest, HandsOnWholeMessagesHoweverTheyAreCut) {
    const auto keys = ports(false)[0];
    ASSERT_EQ(connect(PortOperation::Open, keys), S_OK);

    const Bytes dump = systemExclusive(2572);
    // 62, 0 comes without a status and goes on under 0x93, so it is on channel 3 too. F1 is left
    // out together with its data byte 1, since it also ends the running status of 0xC5.
    Bytes stream{0x93, 60, 100, 62, 0, 0xC5, 7, 0xF1, 1};
    stream.insert(stream.end(), dump.begin(), dump.end());
    // The dump starts at place 9, so these two stand 91 bytes into it. They must neither end it
    // nor appear in it.
    stream.insert(stream.begin() + 100, {0xF8, 0xFE});         // clock and active sensing inside the dump
    // 0xE0 ends the unfinished message, which is dropped, and starts one of its own with the data
    // 0, 64.
    stream.insert(stream.end(), {0xF0, 0x7D, 1, 0xE0, 0, 64}); // a message that was cut off
    // This F7 clears the running status of 0xE0, so the 5 behind it belongs to nothing.
    stream.insert(stream.end(), {0xF7, 5, 0xF0, 0x7D, 0x10, 0xF7}); // an end without a beginning

    const std::vector<PlugIn::Received> expected{
        {0x40, keys.number, 3, {60, 100}}, {0x40, keys.number, 3, {62, 0}},
        {0x200, keys.number, 5, {7}},      {0x10000, keys.number, 0, Bytes(dump.begin() + 1, dump.end())},
        {0x800, keys.number, 0, {0, 64}},  {0x10000, keys.number, 0, {0x7D, 0x10, 0xF7}},
    };
    // The stream ends with a whole message, so nothing is left over from one size to the next. No
    // piece is empty, since an empty one means a gap.
    for (const std::size_t piece : {std::size_t{1}, std::size_t{7}, std::size_t{256}, stream.size()}) {
        for (std::span<const std::uint8_t> rest = stream; !rest.empty();) {
            const auto cut = std::min(piece, rest.size());
            driver->receive("Keys", rest.first(cut));
            rest = rest.subspan(cut);
        }
        EXPECT_EQ(plugIn.take(), expected) << piece;
    }
}

TEST_F(MidiHostTest, AMessageLastsWhileThePlugInIsAnswered) {
    const auto keys = ports(false)[0];
    const auto lights = ports(true)[1];
    connect(PortOperation::Open, keys);
    connect(PortOperation::Open, lights);
    // The way goes round on one thread: 9, 8, 7 arrives, the plug-in sends to "Lights", the
    // instrument answers with 1, 2, 3, and that reaches the plug-in before the first call returns.
    // So the inner message is stored first, and the outer one must still have its own bytes after
    // it.
    answer = [&] { driver->receive("Keys", Bytes{0xF0, 1, 2, 3, 0xF7}); };
    plugIn.respond = [&] { send(MidiEvent::systemExclusive, lights, 0, {0x7D, 0xF7}); };
    driver->receive("Keys", Bytes{0xF0, 9, 8, 7, 0xF7});
    const std::vector<PlugIn::Received> expected{{0x10000, keys.number, 0, {1, 2, 3, 0xF7}},
                                                 {0x10000, keys.number, 0, {9, 8, 7, 0xF7}}};
    EXPECT_EQ(plugIn.take(), expected);
}

TEST_F(MidiHostTest, GivesUpAMessageWithoutEndOrWithAGap) {
    ASSERT_EQ(connect(PortOperation::Open, ports(false)[0]), S_OK);
    // The message is dropped when it has 1048576 bytes. The ten that are left, nine of data and
    // the F7, then belong to nothing.
    Bytes endless(MidiParser::longestMessage + 10, 1);
    endless.front() = 0xF0;
    endless.back() = 0xF7;
    driver->receive("Keys", endless);
    driver->receive("Keys", Bytes{0xF0, 0x7D});
    // Without this gap the pieces before and after it would make up a whole message.
    driver->receive("Keys", {});
    driver->receive("Keys", Bytes{0x10, 0xF7});
    driver->receive("Keys", systemExclusive(4));
    ASSERT_EQ(plugIn.received.size(), 1u);
    // Just the last message has come: four bytes without the F0.
    EXPECT_EQ(plugIn.received[0].data.size(), 3u);
}

TEST_F(MidiHostTest, SendsWholeMessagesToOpenPortsOnly) {
    const auto lights = ports(true)[1];
    EXPECT_EQ(send(0x40, lights, 0, {60, 100}), E_FAIL);
    ASSERT_EQ(connect(PortOperation::Open, lights), S_OK);
    EXPECT_EQ(send(0x10000, lights, 0, {0x7D, 0x10, 0xF7}), S_OK);
    // A channel message takes as many bytes as its kind needs: the two zeros are cut off, and
    // channel 9 makes the status 0x99. One byte too few, as further down, is an error.
    EXPECT_EQ(send(0x40, lights, 9, {60, 100, 0, 0}), S_OK);
    EXPECT_EQ(send(0x200, lights, 15, {5}), S_OK);
    EXPECT_EQ(send(0x40, lights, 0, {60}), E_FAIL);
    EXPECT_EQ(send(0x1, lights, 0, {60, 100}), E_FAIL);
    // The calls that failed have left nothing here, not even a part of a message.
    EXPECT_THAT(sent, ElementsAre(std::pair(QString("Lights"), Bytes{0xF0, 0x7D, 0x10, 0xF7}),
                                  std::pair(QString("Lights"), Bytes{0x99, 60, 100}),
                                  std::pair(QString("Lights"), Bytes{0xCF, 5})));

    driver->setPorts(true, {});
    EXPECT_EQ(send(0x200, lights, 15, {5}), E_FAIL);
    // A port that is gone can still be closed, once. The second time there is no connection left,
    // which is S_FALSE and not an error.
    EXPECT_EQ(connect(PortOperation::Close, lights), S_OK);
    EXPECT_EQ(connect(PortOperation::Close, lights), S_FALSE);
    EXPECT_EQ(connect(PortOperation::Open, lights), E_FAIL);
    EXPECT_EQ(connect(PortOperation::Open, TMIDIPort{}), E_INVALIDARG);
}

TEST_F(MidiHostTest, PortsThatHaveBeenAwayWorkAgain) {
    const auto keys = ports(false)[0];
    const auto lights = ports(true)[1];
    connect(PortOperation::Open, keys, 0);
    connect(PortOperation::Open, keys, 1);
    connect(PortOperation::Open, lights);
    // Two slots have "Keys" open, yet a single message is right. This has to hold after reopening
    // too, or each slot would have got an input of its own.
    const auto works = [&] {
        driver->receive("Keys", systemExclusive(4));
        return plugIn.take().size() == 1 && send(0x200, lights, 0, {5}) == S_OK;
    };
    const auto unplug = [&] {
        driver->setPorts(false, {"Pads"});
        driver->setPorts(true, {});
    };
    const auto replug = [&] {
        driver->setPorts(false, {"Keys", "Pads"});
        driver->setPorts(true, {"Keys", "Lights"});
    };
    EXPECT_TRUE(works());

    unplug();
    // The host sees the ports missing here. Further down they go and come back between two calls,
    // so that the names alone show nothing.
    EXPECT_TRUE(host->portsChanged());
    EXPECT_EQ(send(0x200, lights, 0, {5}), E_FAIL);
    EXPECT_EQ(connect(PortOperation::Open, lights), E_FAIL);
    replug();
    EXPECT_TRUE(host->portsChanged());
    EXPECT_TRUE(works());

    unplug();
    replug();
    // "Lights" is in the list again, but the open output belongs to the port that was unplugged.
    EXPECT_EQ(send(0x200, lights, 0, {5}), E_FAIL);
    EXPECT_EQ(connect(PortOperation::Open, lights), S_OK) << "it isn't the lost one";
    EXPECT_EQ(send(0x200, lights, 0, {5}), S_OK);
    // The names are those of the last call, so there is nothing to tell. The input has to work
    // again all the same, which the next line checks.
    EXPECT_FALSE(host->portsChanged());
    EXPECT_TRUE(works());
}

TEST_F(MidiHostTest, TellsOnceWhenDumpsMayBeLost) {
    // portsChanged() comes first, since it is what finds the losses that messagesLost() then
    // reports.
    const auto isTold = [&] {
        host->portsChanged();
        return host->messagesLost();
    };
    const auto keys = ports(false)[0], lights = ports(true)[1];
    // The losses refer to this variable, so the one that closes a port does so in the slot of the
    // current round.
    int slot = 0;
    // In turn: a gap in the input, an output that was replugged unseen, an input that was closed
    // while it was away, and an output that stays away. They build on each other, so their order
    // matters: the third closes the input, and the last leaves no outputs.
    const std::function<void()> losses[] = {
        [&] { driver->receive("Keys", {}); },
        [&] {
            driver->setPorts(true, {});
            driver->setPorts(true, {"Keys", "Lights"});
        },
        [&] {
            driver->setPorts(false, {});
            connect(PortOperation::Close, keys, slot);
            driver->setPorts(false, {"Keys", "Pads"});
        },
        [&] { driver->setPorts(true, {}); },
    };
    // The slot before the one for dumps goes first and must report nothing, though the same things
    // happen to it.
    for (slot = slotForDumps - 1; slot <= slotForDumps; ++slot) {
        // Brings back the outputs that the last loss of the round before took away. The check
        // after the opening then clears what is left of that round.
        driver->setPorts(true, {"Keys", "Lights"});
        connect(PortOperation::Open, keys, slot);
        connect(PortOperation::Open, lights, slot);
        EXPECT_FALSE(isTold());
        for (const auto& lose : losses) {
            lose();
            // On failure the difference of the pointers names the loss by its place, from 0 to 3.
            EXPECT_EQ(isTold(), slot == slotForDumps) << &lose - losses;
            EXPECT_FALSE(isTold()) << &lose - losses;
        }
    }
}

TEST_F(MidiHostTest, SendsNoDumpsWhereAnotherEditorDoes) {
    const auto lights = ports(true)[1];
    driver->setTaken({"Lights"});
    EXPECT_EQ(connect(PortOperation::Open, lights, slotForDumps), E_FAIL);
    EXPECT_EQ(send(0x10000, lights, 0, {0x7D, 0xF7}), E_FAIL);
    EXPECT_EQ(connect(PortOperation::Open, lights, slotForDumps - 1), S_OK) << "both may play";
    // The host has the output open for the other slot by now. Sharing it must not get round the
    // check for other editors.
    EXPECT_EQ(connect(PortOperation::Open, lights, slotForDumps), E_FAIL) << "though it is open";
    // A refusal alone is no change: the port is still taken.
    EXPECT_FALSE(host->portsChanged());

    driver->setTaken({});
    // The names are the same as before, so this comes from the refused port alone, and it is told
    // once.
    EXPECT_TRUE(host->portsChanged()) << "it can be had now";
    EXPECT_FALSE(host->portsChanged());
    EXPECT_EQ(connect(PortOperation::Open, lights, slotForDumps), S_OK);
}

TEST_F(MidiHostTest, AMessageComesOnceForAllSlotsOfAPlugIn) {
    const auto inputs = ports(false);
    connect(PortOperation::Open, inputs[0], 0);
    connect(PortOperation::Open, inputs[0], 1);
    driver->receive("Keys", systemExclusive(4));
    EXPECT_EQ(plugIn.take().size(), 1u);

    // Slot 0 goes to "Pads" while slot 1 stays with "Keys", so one message comes from each.
    connect(PortOperation::Move, inputs[1], 0);
    driver->receive("Pads", systemExclusive(4));
    driver->receive("Keys", systemExclusive(4));
    EXPECT_EQ(plugIn.take().size(), 2u);

    connect(PortOperation::Close, inputs[0], 1);
    driver->receive("Keys", systemExclusive(4));
    EXPECT_TRUE(plugIn.take().empty());
    // Slot 0 still has "Pads" open here, so the connection itself holds no reference.
    EXPECT_EQ(plugIn.references, 0u) << "the host keeps no plug-in alive";
}

// Closing has to wait for a message that the other thread is just delivering. If it returned
// earlier, filterEvents() could find open false and fail its check.
TEST_F(MidiHostTest, NothingArrivesOnceAPortIsClosed) {
    const auto keys = ports(false)[0];
    std::atomic<bool> done = false;
    std::thread instrument([&] {
        while (!done) driver->receive("Keys", systemExclusive(4));
    });
    // A single round could miss the moment when a delivery and a closing overlap, so there are
    // many.
    for (int i = 0; i < 500; ++i) {
        // Set before the port is opened, since the other thread may deliver before connect()
        // returns.
        plugIn.open = true;
        EXPECT_EQ(connect(PortOperation::Open, keys), S_OK);
        EXPECT_EQ(connect(PortOperation::Close, keys), S_OK);
        plugIn.open = false;
    }
    done = true;
    instrument.join();
}

} // namespace
