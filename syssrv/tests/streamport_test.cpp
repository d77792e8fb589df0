/*
 * Tests MIDI streams between ports, and the patcher that connects groups of such ports, all within
 * one process and one port manager. Sound turns what reaches it into a line of text, so that a
 * test sends through a StreamPortMIDI and compares the text that take() hands over and clears.
 * MidiStream connects one sender to one sound directly, whereas Patch leaves the connecting to a
 * server and a client patcher. Messages that are added wait for a flush, messages that are sent
 * arrive at once, and a connection that ends releases what it still holds down.
 */
#include "platform/environment.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/strmsrv/patcher.h"
#include "syssrv/strmsrv/streammodel.h"
#include "syssrv/strmsrv/streamportmidi.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <optional>
#include <sstream>

namespace StrmSrv {

namespace {

// Group ids of the tests. A text that ends in "@10" was sent for the group Keyboard.
constexpr std::uint16_t Keyboard = 10, Voice = 27, Multi = 29;

// A sound that writes down what it hears: "90 60 100 @10" for a note.
class Sound : public StreamPortMIDI {
public:
    using StreamPortMIDI::StreamPortMIDI;
    void receiveNoteOff(Byte a, Byte b, Group group) override { note({0x80, a, b}, group); }
    void receiveNoteOn(Byte a, Byte b, Group group) override { note({0x90, a, b}, group); }
    void receivePolyAfter(Byte a, Byte b, Group group) override { note({0xA0, a, b}, group); }
    void receiveControlChange(Byte a, Byte b, Group group) override { note({0xB0, a, b}, group); }
    void receiveProgramChange(Byte a, Group group) override { note({0xC0, a}, group); }
    void receiveAfterTouch(Byte a, Group group) override { note({0xD0, a}, group); }
    void receivePitchBend(Byte a, Byte b, Group group) override { note({0xE0, a, b}, group); }
    void receiveSystemExclusive(const Byte* data, std::uint32_t length, Group group) override {
        note({data, data + length}, group);
    }
    void receiveSystemCommon(const Byte* data, std::uint32_t length, Group group) override {
        note({data, data + length}, group);
    }
    void receiveRealTimeMessage(Byte status, Group group) override { note({status}, group); }
    void receiveMetaEvent(const Byte* data, std::uint32_t length, Group group) override {
        note({data, data + length}, group);
    }

    // Leaves an empty text behind, so that the next call returns just what has been heard since.
    std::string take() { return std::exchange(m_heard, {}); }
    // Called after a message has been written down, while the sender's flush is still under way;
    // it may use the sender again.
    std::function<void()> onMessage;

private:
    // The status is written in hexadecimal and the data in decimal, so 0x90, 60, 100 for group 10
    // becomes "90 60 100 @10". The unary plus turns a byte into an int, which would otherwise be
    // printed as a character.
    void note(const std::vector<Byte>& message, Group group) {
        std::ostringstream text;
        if (!m_heard.empty()) text << ", ";
        text << std::hex << +message[0] << std::dec;
        for (std::size_t i = 1; i < message.size(); ++i) text << ' ' << +message[i];
        text << " @" << group;
        m_heard += text.str();
        if (onMessage) onMessage();
    }
    std::string m_heard;
};

class MidiStream : public testing::Test {
protected:
    // Group 0 in a call stands for the sender's own group, set here to 10: a note added with 0 is
    // heard "@10", one added with 5 is heard "@5".
    MidiStream() {
        keys.setGroupId(Keyboard);
        sound.makePublic("sound", nullptr);
        keys.connect("sound", "keys", nullptr, nullptr, EvtSrv::ConBehave_Void);
    }

    // The ports hold a pointer to the manager, so it is declared first and destroyed last.
    EvtSrv::EventPortManager ports;
    Sound sound{&ports};
    StreamPortMIDI keys{&ports};
};

TEST_F(MidiStream, CarriesEveryMessage) {
    const std::uint8_t sysEx[] = {0xF0, 0x7D, 0x01, 0xF7}, song[] = {0xF2, 1, 2}, meta[] = {0xFF, 0x51, 3};
    keys.addNoteOn(60, 100, 0);
    keys.addNoteOff(60, 64, 5);
    keys.addPolyAfter(60, 1, 0);
    keys.addControlChange(7, 99, 0);
    // 255 leaves a part out. This one gives controllers 101, 100 and 6 but no 38; the next gives
    // 99, 98 and 38 but no 6.
    keys.addRPN(0, 1, 64, 255, 0);
    keys.addNRPN(2, 3, 255, 4, 0);
    // Here 255 stands for no bank, so neither controller 0 nor 32 is sent. In the next call it
    // stands for no program, and the two bank controllers come alone.
    keys.addProgramChange(5, 255, 0, 0);
    keys.addProgramChange(255, 63, 8, 0);
    keys.addAfterTouch(3, 0);
    keys.addPitchBend(1, 2, 0);
    keys.addSystemExclusive(sysEx, sizeof sysEx, 0);
    keys.addSystemCommon(song, sizeof song, 0);
    keys.addRealTimeMessage(0xF8, 0);
    keys.addMetaEvent(meta, sizeof meta, 0);
    EXPECT_EQ(sound.take(), "");
    EXPECT_EQ(keys.flushEvent(), StrmRes_Success);
    EXPECT_EQ(
        sound.take(),
        "90 60 100 @10, 80 60 64 @5, a0 60 1 @10, b0 7 99 @10, b0 101 0 @10, b0 100 1 @10, b0 6 64 @10, "
        "b0 99 2 @10, b0 98 3 @10, b0 38 4 @10, c0 5 @10, b0 0 63 @10, b0 32 8 @10, d0 3 @10, e0 1 2 @10, "
        "f0 125 1 247 @10, f2 1 2 @10, f8 @10, ff 81 3 @10");
    // The first flush has emptied the buffer; flushing nothing succeeds, too, and repeats no
    // message.
    EXPECT_EQ(keys.flushEvent(), StrmRes_Success);
    EXPECT_EQ(sound.take(), "");
    EXPECT_EQ(keys.sendPitchBend(3, 4, 6), StrmRes_Success);
    EXPECT_EQ(sound.take(), "e0 3 4 @6");
}

TEST_F(MidiStream, LeavesOutWhatIsFilteredOnEitherSide) {
    // Controller 64 counts as a control change and is held back, but 123 belongs to the mode
    // messages, which have a filter of their own and still pass.
    keys.setSendMIDIFilter(MIDIFilter_Ctrl | MIDIFilter_SongControl);
    EXPECT_EQ(keys.sendControlChange(64, 127, 0), StrmRes_Filtered);
    EXPECT_EQ(keys.sendControlChange(123, 0, 0), StrmRes_Success);
    EXPECT_EQ(keys.sendRealTimeMessage(0xFA, 0), StrmRes_Filtered);
    EXPECT_EQ(sound.take(), "b0 123 0 @10");
    // These are dropped on the receiving side, so of the three messages that follow just the
    // aftertouch is heard. The disconnection then releases neither the note nor the pedal, as
    // neither has reached the sound.
    sound.setReceiveMIDIFilter(MIDIFilter_Mode | MIDIFilter_Note);
    keys.sendControlChange(123, 0, 0);
    keys.sendNoteOn(1, 2, 0);
    keys.sendAfterTouch(9, 0);
    keys.disconnect("sound", nullptr);
    EXPECT_EQ(sound.take(), "d0 9 @10") << "no pedal that has to be released";
}

TEST_F(MidiStream, ReleasesKeysAndPedalsThatAreHeldWhenItEnds) {
    // The first round disconnects from the named server, the second passes no name; both must
    // release the same things.
    for (const bool byName : {true, false}) {
        // Key 60 goes down twice and up once, so it is still held and gets one release. Key 61 is
        // let go by a note on with velocity 0 and gets none.
        keys.sendNoteOn(60, 100, 0);
        keys.sendNoteOn(60, 100, 0);
        keys.sendNoteOff(60, 64, 0);
        keys.sendNoteOn(61, 100, 7);
        keys.sendNoteOn(61, 0, 7);
        keys.sendControlChange(64, 127, 7);
        // This note is still in the buffer at the disconnection. It has to go out before the
        // releases, or key 62 would start to sound after its own note off.
        keys.addNoteOn(62, 100, 0);
        sound.take();
        keys.disconnect(byName ? "sound" : nullptr, nullptr);
        EXPECT_EQ(sound.take(), "90 62 100 @10, b0 64 0 @7, 80 60 0 @10, 80 62 0 @10");
        keys.connect("sound", "keys", nullptr, nullptr, EvtSrv::ConBehave_Void);
        keys.flushEvent();
    }
    std::optional<StreamPortMIDI> other(&ports);
    other->connect("sound", "other", nullptr, nullptr, EvtSrv::ConBehave_Void);
    other->sendNoteOn(1, 1, 1);
    // Destroying a port without a call of disconnect() has to release its keys as well.
    other.reset();
    EXPECT_EQ(sound.take(), "90 1 1 @1, 80 1 0 @1");
}

TEST_F(MidiStream, KeepsWhatAReceiverAddsForTheNextFlush) {
    sound.onMessage = [&] {
        sound.onMessage = nullptr;
        for (std::uint8_t note = 0; note < 200; ++note)
            keys.addAfterTouch(note, 0); // more than the buffer holds
        // Within a flush this reports success but delivers nothing yet, and the pitch bend that is
        // sent next has to wait its turn behind the aftertouches.
        EXPECT_EQ(keys.flushEvent(), StrmRes_Success);
        keys.sendPitchBend(1, 1, 0);
    };
    keys.addNoteOn(1, 1, 0);
    keys.addNoteOff(1, 1, 0);
    keys.flushEvent();
    // The flush under way carries just the two notes that were in the buffer when it began.
    EXPECT_EQ(sound.take(), "90 1 1 @10, 80 1 1 @10");
    keys.flushEvent();
    const auto heard = sound.take();
    // Both ends are compared to show that the order is kept: aftertouch 0 comes first, 199 last,
    // and the pitch bend after it.
    EXPECT_TRUE(heard.starts_with("d0 0 @10, d0 1 @10")) << heard;
    EXPECT_TRUE(heard.ends_with("d0 199 @10, e0 1 1 @10")) << heard;
}

TEST_F(MidiStream, DropsRecordsThatAreCutShort) {
    StreamPort raw(&ports);
    raw.connect("sound", "raw", nullptr, nullptr, EvtSrv::ConBehave_Void);
    // A record is written as a length, a group and a word of message bytes, lowest byte first: 5,
    // 1, 0x010290 is heard as "90 2 1 @1".
    const auto send = [&](std::initializer_list<std::uint32_t> words) {
        EvtSrv::MemoryHolder events;
        for (const auto word : words) events.write(word);
        return raw.sendServerPort(0, &events, nullptr, EvtSrv::EvtBehave_Void);
    };
    EXPECT_EQ(send({3, 1, 0x90, 5, 1, 0x010290}), StrmRes_Success) << "a message without its data";
    EXPECT_EQ(sound.take(), "90 2 1 @1") << "the next one";
    EXPECT_EQ(send({3, 1, 0x91, 2, 1}), StrmRes_Success);
    // Lengths that are too small for a record or go beyond the event make the whole event fail.
    // The largest one would also wrap around in a 32-bit sum.
    for (const auto length : {0u, 1u, 100u, 0xFFFFFFFFu})
        EXPECT_EQ(send({length, 1, 0x010290}), EvtSrv::EvtRes_UnknownError);
    EXPECT_EQ(sound.take(), "");
}

// The keyboard's patcher is the server, the sounds' a client of it.
class Patch : public testing::Test {
protected:
    // One try without a pause, so that connecting to a port that isn't there yet fails quickly
    // instead of holding up the test.
    static void SetUpTestSuite() {
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_TIMES", "1");
        setEnvironmentVariable("EVTSRV_CONNECT_RETRY_SLEEP_TIME", "0");
    }

    EvtSrv::EventPortManager ports;
    Sound voice{&ports}, multi{&ports}, second{&ports};
    StreamPortMIDI keys{&ports}, more{&ports};
    // The keyboard group has room for two source ports, Voice for one sink port and Multi for two.
    // Ports count from 0 within their group.
    std::optional<Patcher> server{std::in_place, &ports, 0, Patcher::PortInfos{{Keyboard, 2}},
                                  Patcher::PortInfos{{Voice, 1}, {Multi, 2}}};
    std::optional<Patcher> client{std::in_place, &ports, 0};
};

TEST_F(Patch, CarriesKeysToTheSoundsThatItNames) {
    // The first argument picks the side: true for sinks, which receive, and false for sources.
    ASSERT_EQ(client->addGroup(true, Voice, {&voice}, false), StrmRes_Success);
    ASSERT_EQ(client->addGroup(true, Multi, {&multi}, false), StrmRes_Success);
    ASSERT_EQ(server->addGroup(false, Keyboard, {&keys}, false), StrmRes_Success);
    // Either patcher may make a connection, the client as well as the server.
    EXPECT_EQ(client->connect(Keyboard, 0, Voice, 0), StrmRes_Success);
    EXPECT_EQ(server->connect(Keyboard, 0, Multi, 0), StrmRes_Success);
    // Connecting the same pair twice succeeds but adds nothing: the note below is heard once and
    // the sink is listed once.
    EXPECT_EQ(server->connect(Keyboard, 0, Multi, 0), StrmRes_Success);
    keys.sendNoteOn(60, 1, 0);
    EXPECT_EQ(voice.take(), "90 60 1 @10");
    EXPECT_EQ(multi.take(), "90 60 1 @10");
    Patcher::PortInfos sinks, sources;
    EXPECT_EQ(server->getConnectSinkPorts(Keyboard, 0, sinks), StrmRes_Success);
    EXPECT_EQ(sinks, (Patcher::PortInfos{{Voice, 0}, {Multi, 0}}));
    EXPECT_EQ(client->getConnectSourcePorts(Multi, 0, sources), StrmRes_Success);
    EXPECT_EQ(sources, (Patcher::PortInfos{{Keyboard, 0}}));

    EXPECT_EQ(client->disconnect(Keyboard, 0, Voice, 0), StrmRes_Success);
    EXPECT_EQ(voice.take(), "80 60 0 @10") << "no note hangs";
    // Removing a group ends its connections, so the held key is released here without a
    // disconnect().
    client->removeGroup(true, Multi);
    EXPECT_EQ(multi.take(), "80 60 0 @10");
    EXPECT_FALSE(server->isConnected(Keyboard, 0, Multi, 0));
    EXPECT_EQ(keys.getServerPortsSum(), 0u);
}

TEST_F(Patch, ReachesPortsThatComeLater) {
    client->addGroup(true, Voice, {&voice}, false);
    // The patcher remembers connections for ports that don't exist yet and makes them when the
    // ports are added. Two sources may lead to the same sink.
    server->connect(Keyboard, 0, Voice, 0);
    server->connect(Keyboard, 1, Voice, 0);
    server->addGroup(false, Keyboard, {&keys}, false);
    EXPECT_EQ(server->addPort(false, Keyboard, &more), StrmRes_Success);
    keys.sendAfterTouch(1, 0);
    more.sendAfterTouch(2, 0);
    EXPECT_EQ(voice.take(), "d0 1 @10, d0 2 @10");

    server->connect(Keyboard, 0, Multi, 1); // there is no such port yet
    client->addGroup(true, Multi, {&multi}, false);
    // Multi has one port already, so this one becomes number 1, for which the connection above has
    // been waiting.
    client->addPort(true, Multi, &second);
    keys.sendAfterTouch(3, 0);
    EXPECT_EQ(second.take(), "d0 3 @10");
}

TEST_F(Patch, RefusesWhatItHasNoPlaceFor) {
    // One past the end: the two keyboard ports are 0 and 1.
    EXPECT_EQ(server->connect(Keyboard, 2, Voice, 0), StrmRes_InvalidId);
    EXPECT_EQ(server->connect(Keyboard, 0, Voice, 2), StrmRes_InvalidId);
    // Voice is a sink group and can't be used as a source. Further down, Keyboard is refused as a
    // sink in the same way.
    EXPECT_EQ(server->connect(Voice, 0, Voice, 0), StrmRes_InvalidId);
    EXPECT_EQ(server->addPort(false, Keyboard, &keys), StrmRes_InvalidId) << "without its group";
    EXPECT_EQ(server->addGroup(false, Keyboard, {&keys, &more, &voice}, false), StrmRes_InvalidId);
    EXPECT_EQ(server->subscribeGroup(true, Keyboard), StrmRes_InvalidId);
    EXPECT_FALSE(server->isConnected(Keyboard, 9, Voice, 9));
}

TEST_F(Patch, TellsOthersWhatIsConnected) {
    class Watcher : public Patcher {
    public:
        using Patcher::Patcher;
        void notifyConnect(std::uint16_t a, std::uint16_t b, std::uint16_t c, std::uint16_t d) override {
            news += "+" + std::to_string(a) + "." + std::to_string(b) + "-" + std::to_string(c) + "." +
                    std::to_string(d);
        }
        void notifyDisconnect(std::uint16_t, std::uint16_t b, std::uint16_t, std::uint16_t) override {
            news += "-" + std::to_string(b);
        }
        std::string news;
    } watcher(&ports, 0);
    // The subscription to the sinks of Multi is the one that remains, so the connection to Voice
    // below is no news.
    watcher.subscribeGroup(true, Multi);
    watcher.subscribeGroup(false, Keyboard);
    watcher.unsubscribeGroup(false, Keyboard);
    server->connect(Keyboard, 1, Multi, 1);
    server->connect(Keyboard, 1, Voice, 0);
    server->disconnect(Keyboard, 1, Multi, 1);
    // Group 0 ends the subscriptions on both sides: the next connection goes to Multi, yet the
    // watcher hears nothing of it.
    watcher.unsubscribeGroup(false, 0);
    server->connect(Keyboard, 1, Multi, 1);
    EXPECT_EQ(watcher.news, "+10.1-29.1-1");

    std::ostringstream words;
    // One status for each sink port of Multi as seen from keyboard port 1. Port 0 is free and port
    // 1 connected, hence "disconnect" and then "connect".
    auto& statuses = *server->getStreamModelStatuses(Keyboard, 1, Multi);
    statuses.writeWord(words, 0);
    statuses.writeWord(words, 1);
    EXPECT_EQ(words.str(), "disconnect\nconnect\n");
    // Reading a word changes the connection: port 0 is connected and port 1 disconnected. An
    // unknown word is reported as out of range.
    std::istringstream input("connect\ndisconnect\nperhaps\n");
    EXPECT_EQ(statuses.readWord(input, 0), ModelSrv::ModelRes_Success);
    EXPECT_EQ(statuses.readWord(input, 1), ModelSrv::ModelRes_Success);
    EXPECT_EQ(statuses.readWord(input, 1), ModelSrv::ModelRes_OutOfRange);
    EXPECT_TRUE(client->isConnected(Keyboard, 1, Multi, 0));
}

} // namespace

} // namespace StrmSrv
