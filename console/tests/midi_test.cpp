/*
 * Plays both sides of the MIDI connection and checks what the console makes of it. Some tests join
 * it to a simulated instrument by a cable; those with the MidiTest fixture hand it raw messages
 * and record what it sends through a scripted driver. Messages are received on one thread and
 * handled on another, so a test wakes the handling thread before it looks at the result, and holds
 * a lock where several messages have to wait together. Waiting times are shortened in most of
 * these tests, and the order in which console, host and driver are made and destroyed matters
 * throughout.
 */
#include "base/ydebug.h"
#include "bulk-dump-assistant/bda/bulkexecuterfiledump.h"
#include "console/cidentityrequest.h"
#include "console/cmeternotifier.h"
#include "console/cmidireceive.h"
#include "console/ctimer.h"
#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "console/userswork.h"
#include "console/waitingtime.h"
#include "console/zentraassistant.h"
#include "console/zentraqobject.h"
#include "contsrv/work.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/preferences.h"
#include "host/transport/scriptedmididriver.h"
#include "instrument/instrumentcable.h"

#include <gmock/gmock.h>

#include <QSignalSpy>
#include <QSlider>
#include <QTest>

#include <random>
#include <thread>

namespace {

using namespace std::chrono_literals;
using namespace ZentraEditorMidi;
namespace Messages = CMA::Messages;
using testing::ElementsAre;
using testing::Pair;

int online(ZentraIMemAPI& console) {
    return console.get(kEditorState::kOnline);
}

// Shortens the console's waits for as long as it lives. The destructor sets the divisor to 1 and
// not to the one before, so the end of an inner object also ends the effect of an outer one. It
// can't be copied, as each copy would do that reset once more.
class ShorterWaits {
public:
    explicit ShorterWaits(int divisor) { shortenWaitingTimes(divisor); }
    ~ShorterWaits() { shortenWaitingTimes(1); }
    ShorterWaits(const ShorterWaits&) = delete;
    ShorterWaits& operator=(const ShorterWaits&) = delete;
};

TEST(Midi, TheConsoleFindsItsInstrumentAndNoticesWhenTheCableIsOut) {
    const ShorterWaits waits(10);
    InstrumentCable cable;
    Console console;
    const TestHost host(*console, *cable.driver());
    EXPECT_TRUE(console->portsConnected());
    EXPECT_TRUE(QTest::qWaitFor([&] { return online(*console) != OnlineState::Offline; }, 20000));

    QSignalSpy lost(console->face(), &ZentraQObject::selfJob);
    cable.setPlugged(false);
    EXPECT_TRUE(QTest::qWaitFor([&] { return online(*console) == OnlineState::Offline; }, 20000));
    // However many questions stay unanswered while the cable is out, the loss is told once.
    EXPECT_EQ(lost.size(), 1);
    cable.setPlugged(true);
    console->MAPI_setPortsFromPreferences(); // the host tells that there are ports again
    EXPECT_TRUE(QTest::qWaitFor([&] { return online(*console) != OnlineState::Offline; }, 20000));
}

// The two instruments have their ports in one list, so the port with the same role has number 4 at
// the first and 9 at the second.
TEST(Midi, EachConsoleGetsAnInstrumentOfItsOwn) {
    InstrumentCable cable(2);
    Console first, second;
    const auto port = [](TestHost& host) { return host.ports[1].portName(host.ports[1].portId(0)); };
    // Held by a pointer so that it can go before its console does, which frees the ports for the
    // third one.
    auto firstHost = std::make_unique<TestHost>(*first, *cable.driver());
    TestHost secondHost(*second, *cable.driver());
    EXPECT_EQ(port(*firstHost), "4;VELTRIX Sonorak Port4");
    EXPECT_EQ(port(secondHost), "9;VELTRIX Sonorak 2 Port4");

    // Another look at the ports changes nothing.
    EXPECT_FALSE(secondHost.preferences.text(Preferences::deviceName).isEmpty());
    second->refreshMidiPorts();
    second->MAPI_setPortsFromPreferences();
    EXPECT_EQ(port(secondHost), "9;VELTRIX Sonorak 2 Port4");

    // A third one finds none free, until the first is closed.
    Console third;
    TestHost thirdHost(*third, *cable.driver());
    EXPECT_FALSE(third->portsConnected());
    // The third console finds a port only after both steps: the host goes, then the first console
    // gives up its claim to the ports.
    firstHost.reset();
    first->releasePortIdentities();
    EXPECT_TRUE(third->refreshMidiPorts());
    third->MAPI_setPortsFromPreferences();
    EXPECT_EQ(port(thirdHost), "4;VELTRIX Sonorak Port4");
}

// A console whose instrument is the test. The device number is 3.
class MidiTest : public testing::Test {
protected:
    // The device number has to be in the preferences before the ports are set from them, because
    // the console takes it over there. Messages to and from the test then carry 3.
    MidiTest() {
        console->set(kEditorState::kOnline, OnlineState::Synchronised);
        host.preferences.setValue(0, 3);
        console->MAPI_setPortsFromPreferences();
    }

    void receive(const Message& message) {
        // System exclusive messages begin with 0xF0 and come in by port 1, all others by port 0.
        // The same flag tells the console which sort to expect.
        const bool isNote = message[0] != 0xF0;
        EXPECT_EQ(console->MAPI_readMIDIFromPort(isNote ? 0 : 1, message.data(),
                                                 static_cast<int>(message.size()), false, isNote),
                  S_OK);
    }
    // Waking the thread gets the message handled, and sending the posted events then delivers the
    // signals that were queued for the test's own thread. With only one of the two, a check right
    // after this call could come too early.
    void receiveAndWait(const Message& message) {
        receive(message);
        console->wakeMidiReceiveThread();
        QCoreApplication::sendPostedEvents();
    }
    // A stored program.
    static Message fileDump(std::uint8_t kind, std::uint8_t number, const QByteArray& name) {
        Message data;
        for (const QByteArray& field : {name, QByteArray(1000, 0)}) {
            const auto encoded =
                BDA::BulkExecuterFileDump::encode({reinterpret_cast<const std::uint8_t*>(field.data()),
                                                   static_cast<std::size_t>(field.size())});
            data.push_back(static_cast<std::uint8_t>(encoded.size() >> 7));
            data.push_back(encoded.size() & 0x7F);
            data.insert(data.end(), encoded.begin(), encoded.end());
        }
        return makeMessage(MessageKind::BulkDump, 3, {0x0C, kind, number}, data);
    }
    static Message change(Address address, std::initializer_list<std::uint8_t> data, int device = 3) {
        return makeMessage(MessageKind::ParameterChange, device, address, data);
    }
    // What was sent since the last call, apart from the question whether the instrument is there.
    std::vector<std::pair<QString, Message>> takeSent() {
        const std::lock_guard guard(lock);
        return std::exchange(sent, {});
    }

    // The order from here on is needed. What the driver's callback uses comes before the driver,
    // and the ports are there before the console and its host look for them. At the end the
    // console goes first, while the callback can still record what it sends.
    const ShorterWaits waits{10};
    // Atomic because a test changes it while the callback may read it on another thread.
    std::atomic<bool> isThere = true;
    std::mutex lock;
    std::vector<std::pair<QString, Message>> sent;
    ScriptedMidiDriver driver{[this](const QString& port, std::span<const std::uint8_t> bytes) {
        const Message message(bytes.begin(), bytes.end());
        // The question is answered at once on the port it came by, or not at all if the test plays
        // a missing instrument. In both cases it's kept out of the record, so the tests needn't
        // reckon with how often it is asked.
        if (message == makeMessage(MessageKind::ParameterRequest, 3, Messages::Presence)) {
            if (isThere) driver.receive(port, change(Messages::Presence, {0}));
            return;
        }
        const std::lock_guard guard(lock);
        sent.emplace_back(port, message);
    }};
    // The value itself isn't used. Its initialiser puts in the five ports, for both directions,
    // between the making of the driver and that of the host.
    const bool plugged = [this] {
        QStringList ports;
        for (int port = 1; port <= 5; ++port) ports += QStringLiteral("VELTRIX Sonorak Port%1").arg(port);
        for (const bool output : {false, true}) driver.setPorts(output, ports);
        return true;
    }();
    Console console;
    TestHost host{*console, driver};
};

TEST_F(MidiTest, MessagesLeaveByTheirPortUnlessTheirThreadIsSuspended) {
    const Message control{0xB0, 7, 100};
    const Message request = makeMessage(MessageKind::ParameterRequest, 3, Messages::Mode);
    const auto write = [&](const Message& message) {
        return console->MAPI_writeMIDI(message.data(), static_cast<int>(message.size()));
    };
    // Drops what the set-up has sent, so that the comparison below can be exact.
    takeSent();
    EXPECT_EQ(write(control), S_OK);
    EXPECT_EQ(console->sendToInstrument(MessageKind::ParameterRequest, Messages::Mode), S_OK);
    EXPECT_THAT(takeSent(), ElementsAre(Pair(QString("VELTRIX Sonorak Port1"), control),
                                        Pair(QString("VELTRIX Sonorak Port4"), request)));
    {
        const SuspendedMidiOutput suspended(*console);
        EXPECT_EQ(write(control), S_FALSE);
        // The suspension holds for the thread that made it, so another one can still send. It's
        // joined within the block, while the suspension is in force.
        std::thread([&] { EXPECT_EQ(write(request), S_OK); }).join();
    }
    EXPECT_THAT(takeSent(), ElementsAre(Pair(QString("VELTRIX Sonorak Port4"), request)));

    // Without a driver at index 1 the request has no way out, but the control message still leaves
    // by the other port.
    console->MAPI_associate(nullptr, &host.preferences, 1, nullptr);
    EXPECT_EQ(write(request), E_FAIL);
    EXPECT_EQ(write(control), S_OK);
    EXPECT_FALSE(console->portsConnected());
}

TEST_F(MidiTest, TheEditorFollowsTheStateOfTheInstrument) {
    using namespace kEditorState;
    using namespace OnlineState;
    // The cases build on each other. The second would give 3 if it were heeded, and stays at 2
    // because the editor is only Found; the last two leave the 1 that the case for device 3 has
    // set.
    const struct {
        int online;
        Message message;
        ParameterAddress parameter;
        int value;
    } cases[] = {
        {Synchronised, change(Messages::QuickSetup, {1}), kSelectQuickSetup, 2},
        {Found, change(Messages::QuickSetup, {2}), kSelectQuickSetup, 2},
        {Synchronised, change(Messages::Mode, {EditorMode::Multi}), kOnline, Found},
        {Synchronised, change(Messages::ModeNotice, {1}), kOnline, Found}, // an unknown mode
        {Found, change(Messages::ModeNotice, {1}), kModeOnHardwareSide, 1},
        {Found, change(Messages::TempoSource, {1}), kTempoInternalExternal, 1},
        {Found, change(Messages::TempoSource, {0}, 4), kTempoInternalExternal, 1}, // for another editor
        {Found, change(Messages::TempoSource, {}), kTempoInternalExternal, 1},
    };
    for (const auto& test : cases) {
        console->set(kOnline, test.online);
        receiveAndWait(test.message);
        EXPECT_EQ(console->get(test.parameter), test.value) << &test - cases;
    }
}

TEST_F(MidiTest, AnEditIsOneMessageAndWhatTheInstrumentReportsIsNone) {
    const auto volume = kMultiPartParam8::kVolume.at(2);
    // Empties the record as a whole and returns only the parameter changes, so requests sent in
    // between don't count.
    const auto sentChanges = [&] {
        std::vector<Message> changes;
        for (const auto& [port, message] : takeSent())
            if (changedParameter(message).exists()) changes.push_back(message);
        return changes;
    };
    console->MAPI_setPortsFromPreferences(); // with the device number
    sentChanges();
    console->set(volume, 33);
    const auto sent = sentChanges();
    ASSERT_EQ(sent.size(), 1u);
    // The address comes from the console's own message. The report below therefore concerns the
    // same parameter without the test having to know its address.
    const Address address = changedParameter(sent[0]);
    EXPECT_EQ(sent[0], change(address, {33}));

    receiveAndWait(change(address, {44}));
    EXPECT_EQ(console->get(volume), 44);
    // If a reported value were sent back, editor and instrument could go on answering each other.
    EXPECT_THAT(sentChanges(), testing::IsEmpty());
}

TEST_F(MidiTest, NotesLevelsAndChangesAreTold) {
    std::vector<std::vector<int>> told;
    auto* face = console->face();
    // Just the first letter is kept: o for a note on, a dash for a note off, l for a level and c
    // for a change.
    const auto tell = [&](const char* what, int a, int b, int c) { told.push_back({what[0], a, b, c}); };
    QObject::connect(face, &ZentraQObject::noteOn, face, [&](int a, int b, int c) { tell("on", a, b, c); });
    QObject::connect(face, &ZentraQObject::noteOff, face, [&](int a, int b, int c) { tell("-", a, b, c); });
    QObject::connect(face, &ZentraQObject::meterLevelReceived, face,
                     [&](Address meter, int levels) { tell("level", meter.high, meter.mid, levels); });
    QObject::connect(console->midiReceive(), &CMidiReceive::parameterChangeReceive, face,
                     [&](Address address, int value) { tell("change", address.high, address.mid, value); });
    // A note on with velocity 0 counts as a note off. Levels come with the low byte first, so
    // 0x12, 0x05 gives 0x0512, and a single byte is no level but still a change. The change for
    // device 9 is told as well.
    const struct {
        Message message;
        std::vector<std::vector<int>> told;
    } cases[] = {
        {{0x92, 60, 64}, {{'o', 2, 60, 64}}},
        {{0x92, 60, 0}, {{'-', 2, 60, 0}}},
        {{0x8F, 60, 9}, {{'-', 15, 60, 9}}},
        {change({0x62, 0x05, 0x00}, {0x12, 0x05}), {{'l', 0x62, 5, 0x0512}, {'c', 0x62, 5, 0x12}}},
        {change({0x62, 0x05, 0x00}, {0x12}), {{'c', 0x62, 5, 0x12}}},
        {change(Messages::PartSolo, {7}, 9), {{'c', 0x64, 1, 7}}},
    };
    for (const auto& test : cases) {
        receiveAndWait(test.message);
        EXPECT_EQ(std::exchange(told, {}), test.told) << &test - cases;
    }

    const Message control{0xB0, 7, 100};
    // A control change isn't accepted as a note, nor is a message of length 0.
    EXPECT_EQ(console->MAPI_readMIDIFromPort(0, control.data(), 3, false, true), E_FAIL);
    EXPECT_EQ(console->MAPI_readMIDIFromPort(1, control.data(), 0, false, false), E_FAIL);
}

TEST_F(MidiTest, WhatIsDoneAtTheInstrumentIsShownAndNothingGoesBack) {
    using namespace kMultiPartVoice;
    // The first byte after 0x37 is the part, hence the 2 in each address and in the checks. A
    // stored voice is told as part, bank and program; the last case lacks the program, so the bank
    // stays at 2.
    const struct {
        Message message;
        ParameterAddress parameter;
        int value;
    } cases[] = {
        {change({0x37, 0x02, 0x0E}, {0x40}), kMultiPartParam8::kVolume, 0x40},
        {change({0x37, 0x02, 0x3D}, {0x20}), kMultiPartParam8::kVolume, 0x20}, // by assignable knob 1
        {change({0x37, 0x02, 0x03}, {5}), kProgramNumber, 5},
        {change(Messages::VoiceStored, {2, 1, 7}), kProgramNumber, 7},
        {change(Messages::VoiceStored, {2, 2, 7}), kBankSelectLsb, 2},
        {change(Messages::VoiceStored, {2, 1}), kBankSelectLsb, 2},
    };
    // Controller 7 is the channel volume in MIDI. With this assignment, a turn of knob 1 has to
    // arrive at the part's volume.
    for (const auto& controller : {kSystemParam8::kFc1ControlNumber, kSystemParam8::kAssign1ControlNumber})
        console->set(controller, 7);
    takeSent();
    for (const auto& test : cases) {
        receiveAndWait(test.message);
        EXPECT_EQ(console->get(test.parameter.at(2)), test.value) << &test - cases;
    }
    EXPECT_TRUE(takeSent().empty());

    // The first report after the editor's own choice is its echo.
    console->startVoiceSelectTimer(2);
    for (const std::uint8_t program : {8, 9}) {
        receiveAndWait(change({0x37, 0x02, 0x03}, {program}));
        EXPECT_EQ(console->get(kProgramNumber.at(2)), program == 8 ? 7 : 9);
    }
}

// What has come is stored whenever nothing waits. The end of the transfer replaces only what comes with it.
TEST_F(MidiTest, AllMixingVoicesOfATransferStay) {
    constexpr std::uint8_t multi = 5;
    receiveAndWait(fileDump(0x50, multi, "Band"));
    receiveAndWait(fileDump(0x10, multi, "Bass"));
    {
        // While the lock is held, the second voice and the message that ends the transfer wait,
        // and are then handled together. The first voice was handled earlier, so the end must not
        // replace it with something empty.
        const MemAPILock busy(*console);
        receive(fileDump(0x11, multi, "Brass"));
        receive(makeMessage(MessageKind::BulkDump, 3, {0x11, 0x01, 0x00}));
    }
    console->wakeMidiReceiveThread();

    auto& work = *console->assistant()->work();
    for (const auto& [part, expected] : {std::pair(0, "Bass"), std::pair(1, "Brass")}) {
        std::string name;
        work.getContentName(ContSrv::ContType_Voice,
                            work.getMixingVoiceNumber(ContSrv::ContType_Multi, multi, part), name);
        EXPECT_EQ(name, expected);
    }
}

TEST_F(MidiTest, AVoiceThatIsStoredAtThePanelStaysWhenTheOneBeforeHasJustCome) {
    constexpr std::uint8_t part = 2, bank = 8, program = 7;
    {
        // Dump and notice have to wait together here. The notice is the later one and says that
        // this place has been stored anew, so the name from the dump is out of date.
        const MemAPILock busy(*console);
        receive(fileDump(0x0A, program, "Before"));
        receive(change(Messages::VoiceStored, {part, bank, program}));
    }
    console->wakeMidiReceiveThread();
    QString name;
    console->getVoiceName(bank, program, name);
    EXPECT_NE(name, "Before");
}

// Whatever number it has at the instrument.
TEST_F(MidiTest, AMultiThatIsInitialisedAsGmLosesItsOwnVoices) {
    QByteArray preset, found;
    console->getContentData(preset, 3, 17);
    // A number other than 0, so that the multi in the editor and its number at the instrument
    // can't be mixed up unnoticed.
    receiveAndWait(change(Messages::MultiNumber, {5}));
    // Bank 16 holds the multi's own voices. One is put there first, so that the initialisation has
    // something to remove.
    EXPECT_EQ(console->setContentData("16:Copied", preset, 16, 3), S_OK);
    console->usersWork().setVoicesOfMultiShared(true);
    constexpr bool all = true, gm = true, common = true;
    EXPECT_EQ(console->initializeMixing(all, gm, common, {}, {}, false, 0), S_OK);
    console->getContentData(found, 16, 3);
    EXPECT_TRUE(found.isEmpty());
    EXPECT_TRUE(console->mayVoiceDiffer(16, 3)) << "the instrument still has them";
}

// Here nobody answers when the editor wants to read what has changed.
TEST_F(MidiTest, AfterANoticeOfChangesTheConsoleIsReadyAgain) {
    QSignalSpy reads(console->face(), &ZentraQObject::waitBulk);
    receiveAndWait(change(Messages::MixingVoiceCopied, {0}));
    EXPECT_FALSE(reads.isEmpty());
    // The read gets no answer, so it has to give up by itself, free the ready flag and let the
    // screens update again.
    EXPECT_TRUE(QTest::qWaitFor([&] { return console->isReady() && console->MAPI_isUpdatesEnabled(); }));
    EXPECT_EQ(online(*console), OnlineState::Offline) << "it isn't in step any longer";

    console->set(kEditorState::kOnline, OnlineState::Synchronised);
    reads.clear();
    // Tells the receiver that the editor has just brought its parameters into step, which makes
    // the next notice of a changed multi its echo.
    console->midiReceive()->parametersSynchronised();
    receiveAndWait(change(Messages::MultiChanged, {0})); // an echo
    EXPECT_TRUE(reads.isEmpty());

    // While somebody transfers programs, the notice waits.
    EXPECT_TRUE(console->takeReadyFlag());
    receiveAndWait(change(Messages::MixingVoiceCopied, {0}));
    EXPECT_TRUE(reads.isEmpty());
    console->setReadyFlag();
    EXPECT_TRUE(reads.wait());
}

TEST_F(MidiTest, TheIdentityOfTheInstrumentIsAskedForOnceItShowsItself) {
    const Message alive = change(Messages::Alive, {0});
    // The universal identity request of the MIDI standard. The answer has 2 instead of 1 as its
    // fifth byte and then tells what the device is.
    const Message request{0xF0, 0x7E, 0x00, 0x06, 0x01, 0xF7};
    const auto reply = [](std::uint8_t model, std::uint8_t family, std::uint8_t version) {
        return Message{0xF0, 0x7E, 0, 6, 2, 0x7D, 0, 0x41, model, family, version, 0, 0, 0, 0xF7};
    };
    // Both model bytes are accepted with family 6 and give the version as it was sent. With family
    // 7 the hardware counts as another one, even though the model is known.
    const struct {
        Message reply;
        int version; // -1 for other hardware
    } cases[] = {{reply(0x3D, 6, 0), 0}, {reply(0x3C, 6, 1), 1}, {reply(0x3D, 7, 0), -1}};

    const ShorterWaits shorter(100);
    // The question for presence goes unanswered from here, so it is the Alive message that shows
    // the instrument.
    isThere = false;
    CIdentityRequest& identity = *console->identityRequest();
    QSignalSpy version(&identity, &CIdentityRequest::emitMachineVersion);
    QSignalSpy otherHardware(&identity, &CIdentityRequest::emitIncorrectHardware);
    QSignalSpy timeOut(&identity, &CIdentityRequest::emitTimeOutErr);
    // Each look empties the record, so a request is found once only. The call of takeSent at the
    // start of a round removes what the round before has left.
    const auto isAskedFor = [&] {
        for (const auto& [port, message] : takeSent())
            if (message == request) return true;
        return false;
    };
    for (const auto& test : cases) {
        takeSent();
        identity.start();
        receive(alive);
        ASSERT_TRUE(QTest::qWaitFor(isAskedFor));
        receiveAndWait(test.reply);
        // Exactly one of the two signals may come for an answer, never both.
        EXPECT_EQ(version.size() + otherHardware.size(), 1);
        EXPECT_EQ(version.isEmpty() ? -1 : version[0][0].toInt(), test.version);
        version.clear();
        otherHardware.clear();
    }
    receiveAndWait(reply(0x3D, 6, 0)); // nobody has asked
    QTest::qWait(200);                 // longer than both waits
    EXPECT_TRUE(version.isEmpty());
    EXPECT_TRUE(timeOut.isEmpty());

    // It is asked twice, and so is whether there is an instrument.
    identity.start();
    // Nobody shows up in this first attempt, so it runs out without the identity being asked for.
    // In the second one the instrument is alive but doesn't answer.
    EXPECT_TRUE(timeOut.wait());
    takeSent();
    identity.start();
    receive(alive);
    EXPECT_TRUE(timeOut.wait());
    const auto sent = takeSent();
    EXPECT_EQ(std::ranges::count(sent, request, &std::pair<QString, Message>::second), 2);
}

// Whatever comes, parameters keep to their ranges, and the next good message counts.
TEST_F(MidiTest, NoMessageDoesHarm) {
    // An element without a wave has the number 0, which isn't one of the waves.
    const auto outOfRange = [&] {
        std::vector<std::array<std::int16_t, 3>> parameters;
        for (std::int16_t block = 0; block < 300; ++block) {
            for (std::int16_t param = 0; param < 200; ++param) {
                for (std::int16_t index = 0; index < 16; ++index) {
                    HRESULT error = S_OK;
                    const int value = console->MAPI_getIndParam(block, param, index, false, &error);
                    if (failed(error)) break;
                    if (value < console->MAPI_getIndParamMin(block, param, index) ||
                        value > console->MAPI_getIndParamMax(block, param, index))
                        parameters.push_back({block, param, index});
                }
            }
        }
        return parameters;
    };
    const auto before = outOfRange();
    BSTD::YDebug::setErrorMode(false);

    // The seed is fixed, so the messages come in the same sequence in each run; how many there are
    // depends on the time.
    std::mt19937 random(20);
    const auto below = [&](int limit) { return static_cast<std::uint8_t>(random() % limit); };
    constexpr std::uint8_t addresses[] = {0x00, 0x0A, 0x0C, 0x0E, 0x0F, 0x11, 0x36, 0x37, 0x38,
                                          0x40, 0x46, 0x61, 0x62, 0x64, 0x65, 0x70, 0x71};
    const auto end = std::chrono::steady_clock::now() + 3s;
    while (std::chrono::steady_clock::now() < end) {
        for (int i = 0; i < 50; ++i) {
            const auto kind = static_cast<MessageKind>(below(5) << 4);
            // Three in four messages have up to 5 bytes of data, the others up to 127. The address
            // is likewise drawn mostly from numbers that are in use, so that many messages get
            // past the first checks.
            Message data(below(4) ? below(6) : below(128));
            for (auto& byte : data) byte = below(128);
            const Address address{below(4) ? addresses[below(std::size(addresses))] : below(128),
                                  below(3) ? below(20) : below(128), below(2) ? below(12) : below(128)};
            Message message = makeMessage(kind, 3, address, data);
            // One in ten loses a byte, at a position from 1 to the last. The first byte stays,
            // because receive chooses the port by it.
            if (below(10) == 0)
                message.erase(message.begin() + 1 + below(static_cast<int>(message.size()) - 1));
            receive(message);
        }
        // Some of the random messages take the editor out of step, and then later ones would be
        // passed over. So each round starts in step again.
        console->set(kEditorState::kOnline, OnlineState::Synchronised);
        console->wakeMidiReceiveThread();
        QCoreApplication::processEvents();
    }
    const auto after = outOfRange();
    // Nothing may be out of range that wasn't before. The search needs both lists sorted, which
    // they are because the loops count upwards.
    EXPECT_TRUE(std::ranges::includes(before, after));
    for (const std::uint8_t tempo : {0, 1}) {
        receiveAndWait(change(Messages::TempoSource, {tempo}));
        EXPECT_EQ(console->get(kEditorState::kTempoInternalExternal), tempo);
    }
    BSTD::YDebug::setErrorMode(true);
}

TEST_F(MidiTest, OnlyTheLastValueCountsWhereManyWait) {
    std::mutex toldLock;
    std::vector<int> told;
    // A direct connection runs this on the thread that emits, so the values are noted in the order
    // of handling and need the lock.
    QObject::connect(
        console->midiReceive(), &CMidiReceive::parameterChangeReceive, console->midiReceive(),
        [&](Address, int value) {
            const std::lock_guard guard(toldLock);
            told.push_back(value);
        },
        Qt::DirectConnection);
    {
        const MemAPILock busy(*console);
        const Address knob{0x37, 0x00, 0x0E}, otherKnob{0x37, 0x01, 0x0E}, voice{0x37, 0x02, 0x03};
        receive(change(Messages::PartMute, {0}));
        receive(change(knob, {1}));
        receive(change(voice, {2}));
        for (const std::uint8_t value : {3, 4, 5}) receive(change(knob, {value}));
        receive(change(otherKnob, {6}));
        receive(change(knob, {7}));
        receive(change(voice, {8}));
        receive(change({0x37, 0x03, 0x03}, {9}));
    }
    console->wakeMidiReceiveThread();
    // 3, 4 and 5 give way to 7, as just another knob lies between them, and voice 2 gives way to
    // 8. The 1 stays because a voice was chosen before the knob's next value; 9 is for another
    // part.
    EXPECT_THAT(told, ElementsAre(0, 1, 6, 7, 8, 9));
}

TEST_F(MidiTest, TheWaitForAQuietInstrumentEnds) {
    // Levels that stream don't count; a knob that is turned on and on does for a while.
    for (const Message& message : {change({0x62, 0x05, 0x00}, {1, 2}), change({0x37, 0x00, 0x0E}, {1})}) {
        std::atomic<bool> ends = false;
        std::thread player([&] {
            for (; !ends; std::this_thread::sleep_for(1ms)) receive(message);
        });
        QTest::qWait(10);
        const auto start = std::chrono::steady_clock::now();
        console->wakeMidiReceiveThread();
        EXPECT_LT(std::chrono::steady_clock::now() - start, 3s);
        // The thread uses variables of this round, so it must be stopped and joined before the
        // round ends.
        ends = true;
        player.join();
    }
}

TEST_F(MidiTest, AMeterShowsLevelsWhileTheEditorIsOnline) {
    QSlider display;
    // A slider goes up to 99 unless told otherwise and would cut off the level of 0x0512, which is
    // 1298.
    display.setMaximum(0xFFFF);
    new CMeterNotifier(*console, &display, "FCkVoiceInsertionBlockMeter/kLevelMeter", 0, SLOT(setValue(int)));
    takeSent();
    // Choosing the element is enough for the meter to ask for its levels. Element 1 of part 3 has
    // the address 0x63, 0x03; the levels that come for 0x62 below must leave the display alone.
    console->assignProxyPartElement(&display, 3, 1);
    const auto requested = takeSent();
    ASSERT_FALSE(requested.empty());
    EXPECT_EQ(requested.back().second, makeMessage(MessageKind::ParameterRequest, 3, {0x63, 0x03, 0x00}));

    receiveAndWait(change({0x63, 0x03, 0x00}, {0x12, 0x05}));
    receiveAndWait(change({0x62, 0x03, 0x00}, {0x7F, 0x7F}));
    EXPECT_EQ(display.value(), 0x0512);
    console->set(kEditorState::kOnline, OnlineState::Offline);
    EXPECT_EQ(display.value(), 0);
}

TEST(Timers, FireOnTheirOwnThread) {
    std::atomic<int> expired = 0;
    CTimer timer;
    // Only the first expiry starts the timer again, so one start gives two expiries and then rest.
    timer.setTimeoutCallback([&] {
        if (++expired == 1) timer.start(); // once more
    });
    timer.expire();
    timer.setSingleShot(true);
    timer.start(20);
    EXPECT_TRUE(timer.isActive());
    // Sleeps without running events, so the timer can't depend on the event loop of this thread.
    QThread::msleep(200);
    EXPECT_EQ(expired, 2);
    EXPECT_FALSE(timer.isActive());

    timer.setSingleShot(false);
    timer.start(100'000);
    // Fires now and not after the 100 seconds, which brings the count to 3.
    timer.expire();
    QThread::msleep(100);
    EXPECT_EQ(expired, 3);

    int barks = 0;
    CTimerThread watchdog(50);
    // With the watchdog as the receiver, the count is raised on the test's thread while it waits,
    // so a plain int will do.
    QObject::connect(&watchdog, &CTimerThread::timeOut, &watchdog, [&] { ++barks; });
    for (int i = 0; i < 10; ++i) {
        // Each start begins the 50 ms anew. With a start every 20 ms they don't run out until the
        // loop is over, and then just once, though 300 ms would hold several periods.
        watchdog.startTimer();
        QTest::qWait(20);
    }
    EXPECT_EQ(barks, 0);
    QTest::qWait(300);
    EXPECT_EQ(barks, 1);
    watchdog.startTimer();
    watchdog.stopTimer();
    QTest::qWait(200);
    EXPECT_EQ(barks, 1);

    for (int i = 0; i < 100; ++i) CTimerThread(100'000).startTimer(); // ends at once
}

TEST(Midi, AConsoleClosesWhileTheInstrumentKeepsSending) {
    InstrumentCable cable;
    auto console = std::make_unique<Console>();
    // Pointers let the test close the host before its console, while the cable stays for the
    // player.
    auto host = std::make_unique<TestHost>(**console, *cable.driver());
    std::atomic<bool> ends = false;
    std::thread player([&] {
        while (!ends) {
            const std::uint8_t note[] = {0x90, 60, 100}, knob[] = {0x37, 0x00, 0x0E, 0x40};
            cable.instrument().operate(note);
            cable.instrument().operate(knob);
            cable.instrument().finish();
        }
    });
    QTest::qWait(200);
    const auto start = std::chrono::steady_clock::now();
    host.reset();
    console.reset();
    // Closing must not wait for the instrument to fall silent, since the player goes on until
    // after this check.
    EXPECT_LT(std::chrono::steady_clock::now() - start, 1s);
    ends = true;
    player.join();
}

} // namespace
