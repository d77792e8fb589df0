// Editor and instrument are brought into step, whatever happens on the cable.

#include "appcs/tests/olderfiles.h"
#include "base/ydebug.h"
#include "cma/assistant/assistant.h"
#include "cma/models/multiparametermodel.h"
#include "cma/tables/elements.h"
#include "console/csyncmanager.h"
#include "console/czentrabulkassistant.h"
#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "console/userswork.h"
#include "console/waitingtime.h"
#include "console/zentraassistant.h"
#include "console/zentraqobject.h"
#include "factory/factorycontent.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/preferences.h"
#include "host/qtplugserver/hostplugin.h"
#include "host/transport/scriptedmididriver.h"
#include "instrument/softwareinstrument.h"

#include <gmock/gmock.h>

#include <QApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QMessageBox>
#include <QPushButton>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

#include <random>
#include <thread>

namespace {

using namespace std::chrono_literals;
using namespace ZentraEditorMidi;
namespace Messages = CMA::Messages;
using Manager = CSyncManager;

// These are the numbers that the editor state and the instrument's mode message both use, so tests
// pass them to either side.
constexpr int VoiceMode = EditorMode::Voice, MultiMode = EditorMode::Multi;
// The values go into groupDirection as they are, and the test with random faults draws them as 0
// or 1.
constexpr int ToInstrument = 0, FromInstrument = 1;

// A console and its instrument, at a cable that one can listen to.
class Synchronisation : public testing::Test {
protected:
    // All members exist by now, so the ports can be plugged in, which also creates the host.
    Synchronisation() { setPlugged(true); }
    // The waiting times are shared by the whole process. They go back to their full length for
    // later tests, but not before the host is gone.
    ~Synchronisation() override {
        host.reset();
        shortenWaitingTimes(1);
    }

    // The first call creates the host, after the driver has got its ports. Unplugging empties both
    // lists but tells the editor nothing, so it has to notice by itself.
    void setPlugged(bool plugged) {
        for (const bool output : {false, true}) driver.setPorts(output, plugged ? ports : QStringList());
        if (!host) host.emplace(**console, driver);
        if (plugged) (*console)->MAPI_setPortsFromPreferences(); // the host tells that there are ports
    }
    static QStringList portNames() {
        QStringList names;
        for (int port = 1; port <= SoftwareInstrument::PortSum; ++port)
            names += QStringLiteral("VELTRIX Sonorak Port%1").arg(port);
        return names;
    }

    // Ask anew and don't keep the reference: the test about quitting destroys the console and
    // makes another one.
    ZentraIMemAPI& editor() { return **console; }
    // Being synchronised isn't enough, as that can still be true from the mode before. The editor
    // must also be ready and in the wanted mode. Events are processed while this waits.
    bool goesOnline(int mode = MultiMode) {
        return QTest::qWaitFor(
            [&] {
                return editor().isSynchronised() && editor().isReady() &&
                       editor().get(kEditorState::kMode) == mode;
            },
            20000);
    }

    // Address and values stand in one row here, as the panel would send them.
    void operate(std::initializer_list<std::uint8_t> bytes) { instrument.operate(std::vector(bytes)); }
    // Until the editor has taken what the instrument says, and has read what it wants to.
    bool settles() {
        // The instrument has to be through with its work before the receiving thread is woken.
        // Otherwise the editor could look ready because it hasn't heard the message yet.
        instrument.finish();
        editor().wakeMidiReceiveThread();
        const auto isReady = [&] { return editor().isReady(); };
        const bool isDone = QTest::qWaitFor(isReady, 20000);
        QCoreApplication::processEvents(); // it may have more to read
        // Those events may have begun another transfer, so one look at the flag would not do.
        return isDone && QTest::qWaitFor(isReady, 20000);
    }

    // Ends with the last report of the manager: 100 after a success.
    int synchronise(Manager& manager, std::initializer_list<Manager::Group> groups, int direction) {
        // The manager keeps its groups from the last time, so all are switched off before the
        // chosen ones are switched on.
        manager.groupEnabled.fill(false);
        manager.groupDirection.fill(direction);
        for (const auto group : groups) manager.groupEnabled[group] = true;
        // The spies are there before the start, so that an error reported early isn't missed.
        QSignalSpy end(&manager, &Manager::syncAbort), error(&manager, &Manager::syncError);
        if (!manager.start()) return -1;
        if (!end.wait(120000)) return -2;
        // A run without an error sets this back to None, so that a test can't see the error of an
        // earlier run.
        lastError = error.isEmpty() ? Bulk::Error::None : error[0][0].value<Bulk::Error>();
        return end[0][0].toInt();
    }

    // What each side answers to a bulk request. The other side doesn't hear it.
    std::vector<Message> instrumentHas(Address block) {
        listens = true;
        instrument.receive(SoftwareInstrument::SystemExclusivePort,
                           makeMessage(MessageKind::BulkDumpRequest, 0, block));
        instrument.finish();
        return takeHeard();
    }
    // Here the editor's bulk assistant gets the request as if it came from the cable. Its answer
    // goes out by the driver, which hands it to the test and not to the instrument.
    std::vector<Message> editorHas(Address block) {
        listens = true;
        {
            // The lock is held for the request alone and released before the answers are
            // collected.
            const MemAPILock lock(editor());
            editor().assistant()->bulk().receiveBulk(makeMessage(MessageKind::BulkDumpRequest, 0, block));
        }
        return takeHeard();
    }
    // Parameter changes that were heard by chance are dropped, and just the dumps are left. Two
    // sides can therefore be compared with ==. The exchange leaves the list empty for the next
    // question.
    std::vector<Message> takeHeard() {
        const std::lock_guard guard(lock);
        listens = false;
        std::erase_if(heard, [](const Message& message) { return !dumpedBlock(message).exists(); });
        return std::exchange(heard, {});
    }
    // True means that the message was taken and must not be passed on. The flag is looked at
    // first, so ordinary traffic doesn't need the lock.
    bool listen(std::span<const std::uint8_t> message) {
        if (!listens) return false;
        const std::lock_guard guard(lock);
        heard.emplace_back(message.begin(), message.end());
        return true;
    }

    // Dumps that get lost on their way to the editor, each as often as it is named.
    void lose(std::multiset<Address> blocks) {
        const std::lock_guard guard(lock);
        lost = std::move(blocks);
    }
    // Extracting by key takes one entry out of the set. A block that is named twice is thus lost
    // twice and gets through the third time.
    bool isLost(std::span<const std::uint8_t> message) {
        const std::lock_guard guard(lock);
        return !lost.extract(dumpedBlock(message)).empty();
    }
    // A MIDI cable takes 320 microseconds for a byte.
    void carry(std::span<const std::uint8_t> message) {
        if (isSlow) std::this_thread::sleep_for(message.size() * 320us / impatience.load());
    }
    // Tests ask this at the end, as a block that was never sent would leave nothing to recover
    // from.
    bool areAllLost() {
        const std::lock_guard guard(lock);
        return lost.empty();
    }

    // Set by synchronise, along with its result.
    Bulk::Error lastError{};
    // Atomic because a test may change it while the instrument is sending and carry reads it.
    std::atomic<int> impatience = 10;
    // Members are built in the order of their declaration, so this call comes before the
    // instrument and the console below. The comma expression gives the member something to hold.
    const bool isImpatient = (shortenWaitingTimes(impatience), true); // before anybody waits
    // Guards heard and lost, which the callbacks of driver and instrument share with the test.
    std::mutex lock;
    std::vector<Message> heard;
    std::multiset<Address> lost;
    std::atomic<bool> listens = false, isSlow = false;
    const QStringList ports = portNames();
    // From the editor to the instrument. The position of a port in the list of names is its number
    // at the instrument.
    ScriptedMidiDriver driver{[this](const QString& port, std::span<const std::uint8_t> message) {
        if (!listen(message)) instrument.receive(static_cast<int>(ports.indexOf(port)), message);
    }};
    // From the instrument to the editor. The loss is decided after the message has travelled, so a
    // lost one takes its time on the cable as well.
    SoftwareInstrument instrument{[this](int port, std::span<const std::uint8_t> message) {
        if (listen(message)) return;
        carry(message);
        if (!isLost(message)) driver.receive(ports[port], message);
    }};
    // Declared after driver and instrument, so it is destroyed before them and can use both until
    // its end.
    std::optional<Console> console{std::in_place};
    std::optional<TestHost> host;
};

// Each side has a stored voice and an edit of its own before.
TEST_F(Synchronisation, BothSidesHaveTheSameAfterwards) {
    // The last two members name the same value, once as the editor addresses it and once as the
    // instrument does.
    const struct {
        int mode;
        std::vector<Address> programs;
        ParameterAddress parameter;
        std::array<std::uint8_t, 3> address;
    } cases[] = {
        {MultiMode,
         {{0x0E, 0x5F, 0x00}, {0x0E, 0x30, 0x00}, {0x0E, 0x30, 0x02}, {0x0E, 0x30, 0x0F}, {0x0C, 0x31, 0x04}},
         kMultiPartParam8::kVolume.at(2),
         {0x37, 0x02, 0x0E}},
        {VoiceMode, {{0x0E, 0x0F, 0x00}}, kVoiceCommonParam8::kVolume, {0x40, 0x00, 0x40}},
    };
    ASSERT_TRUE(goesOnline());
    // A ready flag that is given back without having been taken must not make the editor look
    // ready in the middle of a synchronisation.
    QObject::connect(editor().autoSyncManager(), &Manager::syncNext, [&] {
        editor().setReadyFlag(); // windows give back more than they have taken
        EXPECT_FALSE(editor().isReady());
    });
    for (const auto& [mode, programs, parameter, address] : cases) {
        instrument.operate(Messages::Mode, {static_cast<std::uint8_t>(mode)});
        ASSERT_TRUE(goesOnline(mode));
        for (const int direction : {FromInstrument, ToInstrument}) {
            SCOPED_TRACE(testing::Message() << mode << ' ' << direction);
            auto blocks = programs;
            blocks.insert(blocks.end(),
                          {{0x0C, 0x0A, 0x03}, {0x0C, 0x28, 0x1F}, {0x71, 0x0B, 0x00}, {0x00, 0x30, 0x00}});
            // Asks both sides for each block and returns those whose dumps are not the same.
            const auto differences = [&] {
                std::vector<Address> found;
                std::ranges::copy_if(blocks, std::back_inserter(found),
                                     [&](Address block) { return instrumentHas(block) != editorHas(block); });
                return found;
            };
            // In this state the editor doesn't pass its edits on. What follows is written here
            // alone, and the sides come apart.
            editor().set(kEditorState::kOnline, OnlineState::Found);
            QByteArray voice;
            // The program number depends on mode and direction, so a pass doesn't just write what
            // the one before has left.
            editor().getContentData(voice, 8, mode + 20 + direction);
            editor().setContentData("Mine", voice, 8, 3);
            editor().setContentData("Mine", voice, 16, 4); // for multis
            editor().set(parameter, 11);
            // The instrument goes to another multi in each direction, 7 or 8, so its current
            // program differs from the editor's too.
            const auto multi = static_cast<std::uint8_t>(7 + direction);
            instrument.operate(Messages::MultiNumber, {multi});
            // The same parameter is 11 in the editor and 22 at the instrument. Which one is left
            // afterwards shows the direction.
            instrument.operate(std::array<std::uint8_t, 4>{address[0], address[1], address[2], 22});
            instrument.finish();
            // If the sides already agreed, agreement afterwards would prove nothing.
            EXPECT_GE(differences().size(), 2);
            EXPECT_EQ(synchronise(*editor().autoSyncManager(),
                                  {Manager::Global, Manager::Current, Manager::Voice}, direction),
                      100);
            EXPECT_EQ(editor().get(parameter), direction == FromInstrument ? 22 : 11);
            // The bank that the user has written without the instrument stays, and the voices that a multi
            // has of its own go when it is stored.
            std::vector<Address> left;
            if (direction == FromInstrument) left = {{0x0C, 0x0A, 0x03}};
            if (direction == ToInstrument && mode == MultiMode) left = {{0x0C, 0x31, 0x04}};
            EXPECT_TRUE(differences() == left);
            // Just the multi that was sent to the instrument still has a difference to settle,
            // which storing does.
            if (direction == FromInstrument || mode == VoiceMode) continue;
            QByteArray ofMulti;
            // The transfer must not have cost the editor the multi's own voice, which storing is
            // now to bring to the instrument.
            editor().getContentData(ofMulti, 16, 4);
            EXPECT_EQ(ofMulti, voice);
            EXPECT_EQ(editor().sendStoreCommandAndWait(multi), S_OK);
            EXPECT_TRUE(settles());
            EXPECT_TRUE(differences().empty());
        }
    }
}

// The favourites of the user's voices go with these.
TEST_F(Synchronisation, OnlyTheChosenBankIsTransferred) {
    // Each group is paired with a bank whose favourites it carries, and with the block that holds
    // these.
    const struct {
        Manager::Group group;
        int bank;
        Address favourites;
    } banks[] = {
        {Manager::UserBank1, 8, {0x71, 0x0A, 0x00}},  {Manager::UserBank2, 9, {0x71, 0x0B, 0x00}},
        {Manager::UserBank3, 10, {0x71, 0x0C, 0x00}}, {Manager::UserBank4, 11, {0x71, 0x0D, 0x00}},
        {Manager::UserDrum, 15, {0x71, 0x28, 0x00}},  {Manager::Favorites, 0, {0x71, 0x00, 0x00}},
    };
    ASSERT_TRUE(goesOnline());
    editor().set(kEditorState::kOnline, OnlineState::Found);
    const auto isSame = [&](Address block) { return instrumentHas(block) == editorHas(block); };
    for (const auto& each : banks) {
        // The editor doesn't tell the instrument in this state, so each block of favourites
        // differs from here on.
        editor().setVoiceFavorite(each.bank, 5, true);
        EXPECT_FALSE(isSame(each.favourites)) << each.bank;
    }
    // The groups go one by one. After the second, the first two blocks must agree and the other
    // four must still differ, so a group that carried too much would be noticed.
    for (std::size_t sent = 0; sent < std::size(banks); ++sent) {
        EXPECT_EQ(synchronise(*editor().dataSyncManager(), {banks[sent].group}, ToInstrument), 100);
        for (std::size_t i = 0; i < std::size(banks); ++i)
            EXPECT_EQ(isSame(banks[i].favourites), i <= sent)
                << banks[i].bank << " after " << banks[sent].bank;
    }
}

// The instrument has other voices in these places, as it was used without the editor.
TEST_F(Synchronisation, AVoiceThatIsChosenInTheEditorPlaysAsItIsShown) {
    // For this bank the index and the lsb are the same number. Functions that take an index get
    // one, those that take the numbers of a selection get the other.
    constexpr int bank = 9, lsb = 9;
    ASSERT_TRUE(goesOnline());
    for (const int mode : {MultiMode, VoiceMode}) {
        SCOPED_TRACE(mode);
        instrument.operate(Messages::Mode, {static_cast<std::uint8_t>(mode)});
        ASSERT_TRUE(goesOnline(mode));
        editor().set(kEditorState::kOnline, OnlineState::Found);
        // Three parts are tried in multi mode. A single voice has part 0 alone.
        const std::uint8_t lastPart = mode == MultiMode ? 2 : 0;
        // The instrument is told directly to store the voices of its parts, so the editor still
        // has something else in these places.
        for (std::uint8_t part = 0; part <= lastPart; ++part)
            instrument.receive(SoftwareInstrument::SystemExclusivePort,
                               makeMessage(MessageKind::ParameterChange, 0, Messages::VoiceStored,
                                           {{part, lsb, static_cast<std::uint8_t>(mode + part)}}));
        instrument.finish();
        // Only the current programs are fetched. The stored voices must stay different, or there
        // would be nothing to correct later.
        ASSERT_EQ(synchronise(*editor().autoSyncManager(), {Manager::Current}, FromInstrument), 100);

        std::vector<Address> programs{{0x0E, 0x0F, 0x00}};
        if (mode == MultiMode) programs = {{0x0E, 0x5F, 0x00}};
        for (std::uint8_t part = 0; mode == MultiMode && part < 16; ++part)
            programs.push_back({0x0E, 0x30, part});
        const auto areSame = [&] {
            return std::ranges::all_of(
                programs, [&](Address program) { return instrumentHas(program) == editorHas(program); });
        };
        EXPECT_TRUE(areSame());

        // One after the other, and while somebody else transfers programs.
        ASSERT_TRUE(editor().takeReadyFlag());
        // Counts the transfers that begin. The context object lives for one pass of the loop and
        // takes the connection with it.
        int transfers = 0;
        QObject once;
        QObject::connect(editor().face(), &ZentraQObject::waitBulk, &once,
                         [&](bool begins) { transfers += begins; });
        // All parts choose a voice while the test holds the ready flag, so the editor can't
        // transfer anything yet.
        for (int part = 0; part <= lastPart; ++part)
            EXPECT_EQ(editor().sendPartVoiceSelect(part, 63, lsb, mode + part, true, false), S_OK);
        EXPECT_FALSE(areSame());
        // A second is long enough to show that the editor waits for the flag instead of
        // transferring regardless.
        QTest::qWait(1000);
        EXPECT_EQ(transfers, 0);
        editor().setReadyFlag();
        EXPECT_TRUE(QTest::qWaitFor([&] { return transfers > 0 && editor().isReady(); }, 20000));
        EXPECT_TRUE(areSame());
        for (int part = 0; part <= lastPart; ++part) {
            QString stored, name;
            editor().getVoiceName(bank, mode + part, stored);
            // The stored name has a prefix before the last colon and the one in the voice may be
            // padded, so both are cut to the bare name.
            constexpr auto at = kVoiceCommon::kName;
            editor().MAPI_getStringParam(at.block, at.param, static_cast<std::int16_t>(part), name);
            EXPECT_EQ(name.trimmed(), stored.section(':', -1)) << "not the instrument's";
        }
        // Three parts have chosen a voice, but one transfer has to serve them all.
        EXPECT_EQ(transfers, 1);

        // Presets are the same, and so is what is stored at both ends.
        EXPECT_EQ(editor().sendPartVoiceSelect(0, 63, 3, 17, true, false), S_OK);
        // This stores the voice at both ends, so the same place holds the same voice and no
        // transfer is needed.
        EXPECT_EQ(mode == MultiMode ? editor().selectPartVoice(0, bank, 40) : editor().selectVoice(bank, 40),
                  S_OK);
        QTest::qWait(1000);
        EXPECT_EQ(transfers, 1);
        EXPECT_TRUE(areSame());
    }
}

// Each change begins a synchronisation, which the next one finds at any point.
TEST_F(Synchronisation, TheModeThatWasChosenLastStays) {
    ASSERT_TRUE(goesOnline());
    // Milliseconds between the changes. With none, they pile up before anything is done; with 60,
    // a synchronisation may be under way.
    for (const int pause : {0, 15, 60}) {
        SCOPED_TRACE(pause);
        for (const int mode : {VoiceMode, MultiMode, VoiceMode}) {
            editor().set(kEditorState::kMode, mode);
            QTest::qWait(pause);
        }
        EXPECT_TRUE(goesOnline(VoiceMode));
        // A late answer to one of the earlier changes could still turn the mode round, so it is
        // given time to arrive before the mode is looked at again.
        instrument.finish();
        QTest::qWait(50);
        EXPECT_TRUE(goesOnline(VoiceMode));
        EXPECT_EQ(editor().get(kEditorState::kModeOnHardwareSide), VoiceMode);
        // The next round begins in multi mode again, so that its first change is a real one.
        editor().set(kEditorState::kMode, MultiMode);
        EXPECT_TRUE(goesOnline(MultiMode));
    }
}

TEST_F(Synchronisation, EveryVoiceTakesAnotherArpeggio) {
    // These numbers are passed as lsb with the msb 63, so they are not indices of banks.
    constexpr int normalBank = 8, drumBank = 40;
    ASSERT_TRUE(goesOnline());
    for (const auto& [mode, bank] :
         {std::pair(MultiMode, drumBank), {VoiceMode, drumBank}, {VoiceMode, normalBank}}) {
        SCOPED_TRACE(testing::Message() << "mode " << mode << ", bank " << bank);
        editor().set(kEditorState::kMode, mode);
        ASSERT_TRUE(goesOnline(mode));
        EXPECT_EQ(editor().sendPartVoiceSelect(0, 63, bank, 3, true, false), S_OK);
        EXPECT_TRUE(settles());
        const ParameterAddress type = kArpeggioPartParam16::kAssignTypeSf2;
        // Flipping the lowest bit gives a neighbour that surely differs: 5000 becomes 5001, and
        // 5001 becomes 5000.
        const int other = editor().get(type) ^ 1;
        // Success alone isn't enough. The value is awaited, as it has to be in the editor at the
        // end for all three kinds of voices.
        EXPECT_EQ(editor().setArpeggioType(0, 1, other), S_OK);
        EXPECT_TRUE(QTest::qWaitFor([&] { return editor().get(type) == other; }));
    }
}

TEST_F(Synchronisation, AMultiIsStoredAtTheInstrumentAndComesWhenItIsChosenThere) {
    ASSERT_TRUE(goesOnline());
    const auto volume = kMultiPartParam8::kVolume.at(2);
    const auto choose = [&](std::uint8_t multi) { instrument.operate(Messages::MultiNumber, {multi}); };
    // The value 33 is what the test recognises its own multi by.
    editor().set(volume, 33);
    editor().MAPI_setStringParam(kMultiCommonName::kName.block, kMultiCommonName::kName.param, 0, "Mine");
    EXPECT_EQ(editor().sendStoreCommandAndWait(5), S_OK);
    // The list of names and the edit flag follow the store by themselves, so both are awaited.
    EXPECT_TRUE(QTest::qWaitFor([&] { return editor().getMultiNameList()[5].trimmed() == "Mine"; }, 20000));
    EXPECT_TRUE(QTest::qWaitFor([&] { return editor().get(kEditFlag::kMulti) == 0; }));
    // The other multi must first take the value away. When it returns with number 5, it has come
    // from what the instrument stored.
    choose(7);
    EXPECT_TRUE(QTest::qWaitFor([&] { return editor().get(volume) != 33; }, 20000));
    choose(5);
    EXPECT_TRUE(QTest::qWaitFor([&] { return editor().get(volume) == 33; }, 20000));
    EXPECT_TRUE(QTest::qWaitFor([&] { return editor().isReady(); }, 20000));
    EXPECT_EQ(editor().get(kEditFlag::kMulti), 0);

    // What comes so soon after a synchronisation could be its echo.
    EXPECT_EQ(synchronise(*editor().autoSyncManager(), {}, FromInstrument), 100);
    EXPECT_EQ(editor().selectMultiOnInstrument(7), S_OK);
    // The voice is edited while the multi is still on its way. The value 5 must survive its
    // arrival, and the voice must count as edited.
    editor().set(kVoiceCommonParam8::kVolume.at(2), 5); // at once, and already in the new one
    EXPECT_TRUE(QTest::qWaitFor([&] { return editor().get(volume) != 33; }, 20000));
    EXPECT_TRUE(settles());
    EXPECT_EQ(editor().get(kVoiceCommonParam8::kVolume.at(2)), 5);
    EXPECT_EQ(editor().get(kEditFlag::kVoice.at(2)), 1);

    // Who chooses the same one again wants it as it was stored.
    const int stored = editor().get(volume);
    // An edit that surely differs from the stored value, so that its disappearance can be seen.
    editor().set(volume, stored ^ 1);
    EXPECT_EQ(synchronise(*editor().autoSyncManager(), {}, FromInstrument), 100);
    choose(7);
    EXPECT_TRUE(settles());
    // Choosing the same number brings the stored value back, and the edit is no longer held to be
    // the user's work.
    EXPECT_EQ(editor().get(volume), stored);
    EXPECT_FALSE(editor().usersWork().isWithin(Manager::Current));
}

// The voices that the stored one has of its own haven't gone yet.
TEST_F(Synchronisation, AMultiKeepsItsVoicesThatIsChosenRightAfterAnotherWasStored) {
    ASSERT_TRUE(goesOnline());
    // Chooses a multi and returns the dump of its own voice in the last of the sixteen places.
    const auto lastVoiceOf = [&](std::uint8_t multi) {
        operate({0x64, 0x04, 0x00, multi});
        EXPECT_TRUE(settles());
        return instrumentHas({0x0C, 0x31, 0x0F});
    };
    // Number 7 is looked at before anything is stored. After that number 5 is chosen, into which
    // the test then puts a voice.
    const auto before = lastVoiceOf(7);
    lastVoiceOf(5);
    QByteArray voice;
    editor().getContentData(voice, 3, 17);
    editor().setContentData("Mine", voice, ZentraIMemAPI::mixingVoices, 15);
    // Leaves the voice of this multi with the editor, marked as not yet shared, when the store is
    // reported and the next multi chosen.
    editor().keepStoredVoices();
    editor().usersWork().setVoicesOfMultiShared(false); // as after the multi was sent
    operate({0x70, 0x00, 0x09, 6});
    lastVoiceOf(7);
    // Number 7 is left and chosen once more, so that the comparison sees what it has now and not
    // what was read before.
    lastVoiceOf(5);
    EXPECT_TRUE(lastVoiceOf(7) == before);
}

// The editor is busy, and hasn't read it yet.
TEST_F(Synchronisation, AMultiKeepsItsVoicesThatIsStoredRightAfterItWasChosen) {
    // The place goes into the middle byte of the address: 0x10 + 15 is 0x1F, and the multi is the
    // low byte.
    constexpr std::uint8_t multi = 7, place = 15;
    ASSERT_TRUE(goesOnline());
    const auto choose = [&](std::uint8_t number) { instrument.operate(Messages::MultiNumber, {number}); };
    choose(multi);
    EXPECT_TRUE(settles());
    // Gives the multi a voice of its own in the last place, which the store below could overwrite.
    instrument.operate(Messages::VoiceStored, {0, 0x3C, place});
    EXPECT_TRUE(settles());
    const auto voice = [&] { return instrumentHas({0x0C, 0x10 + place, multi}); };
    const auto before = voice();
    choose(5);
    EXPECT_TRUE(settles());

    // With the flag taken, the editor can't fetch the multi when it is chosen. It still holds the
    // voices of number 5 when the store is reported.
    ASSERT_TRUE(editor().takeReadyFlag());
    choose(multi);
    instrument.operate(Messages::MultiStored, {multi});
    instrument.finish();
    // The editor hears both messages first and may transfer only then. The other way round, it
    // could fetch the multi before the store is known.
    editor().wakeMidiReceiveThread();
    editor().setReadyFlag();
    EXPECT_TRUE(settles());
    EXPECT_TRUE(voice() == before);
}

// Editor and instrument have other voices in the same places, as after another document was opened.
TEST_F(Synchronisation, AVoiceThatIsChosenAtThePanelComes) {
    ASSERT_TRUE(goesOnline());
    QByteArray voice, drums;
    editor().getContentData(voice, 3, 17);
    editor().getContentData(drums, 14, 4);
    // The two voices are written while the editor passes nothing on. Then the state is set back by
    // hand, so the editor believes itself in step although these places differ.
    editor().set(kEditorState::kOnline, OnlineState::Found);
    editor().setContentData("Mine", voice, 8, 3);
    editor().setContentData("Mine", drums, 15, 4);
    editor().set(kEditorState::kOnline, OnlineState::Synchronised);

    // The multi and the voices of all its parts. The list is replaced when the test goes on to
    // single voices.
    std::vector<Address> programs{{0x0E, 0x5F, 0x00}};
    for (std::uint8_t part = 0; part < ZentraIMemAPI::partCount; ++part)
        programs.push_back({0x0E, 0x30, part});
    const auto areSame = [&] {
        return std::ranges::all_of(
            programs, [&](Address program) { return instrumentHas(program) == editorHas(program); });
    };
    bool hasRead = false; // maybe before the test waits for it
    QObject once;
    QObject::connect(editor().face(), &ZentraQObject::waitBulk, &once, [&] { hasRead = true; });
    // Makes a choice at the panel and tells whether it should cause a transfer. In either case
    // both ends must have the same programs afterwards.
    const auto choose = [&](std::initializer_list<std::uint8_t> selection, bool isRead) {
        hasRead = false;
        operate(selection);
        // If no transfer is expected, the wait has to run out, and its false equals isRead. Twice
        // the time of a double click is allowed for that.
        const int limit = isRead ? 20000 : 2 * QApplication::doubleClickInterval();
        EXPECT_EQ(QTest::qWaitFor([&] { return hasRead; }, limit), isRead);
        EXPECT_TRUE(settles());
        EXPECT_TRUE(areSame());
    };
    // Part 5 is edited while parts 2 and 9 choose. Its value and mark must outlive the transfers
    // for the others.
    const auto edited = kVoiceCommonParam8::kVolume.at(5);
    const int before = editor().get(edited);
    editor().set(edited, before ^ 1);
    choose({0x37, 0x02, 0x03, 9}, false); // everybody has the same presets
    // A bank and a program make one choice. The bank goes first, and the program completes it with
    // the place that differs.
    operate({0x37, 0x02, 0x02, 0x08});
    choose({0x37, 0x02, 0x03, 3}, true);
    // The same for a drum voice: 0x28 is the lsb of the bank with index 15, where the drums were
    // written.
    operate({0x37, 0x09, 0x02, 0x28});
    choose({0x37, 0x09, 0x03, 4}, true);
    EXPECT_EQ(editor().get(kEditFlag::kVoice.at(2)), 0);
    EXPECT_EQ(editor().get(kEditFlag::kVoice.at(5)), 1);
    EXPECT_EQ(editor().get(edited), before ^ 1);
    // A comparison shows the stored value while it lasts, so the transfers must not have replaced
    // that by the edited one.
    EXPECT_EQ(editor().setVoiceCompare(5, true), S_OK);
    EXPECT_EQ(editor().get(edited), before);
    EXPECT_EQ(editor().setVoiceCompare(5, false), S_OK);

    // A multi with these voices.
    EXPECT_EQ(editor().sendStoreCommandAndWait(6), S_OK);
    EXPECT_TRUE(settles());
    // Number 7 comes in between, so that number 6 has to be read again with the voices that it
    // refers to.
    choose({0x64, 0x04, 0x00, 7}, true);
    choose({0x64, 0x04, 0x00, 6}, true);
    EXPECT_EQ(editor().get(kMultiPartVoice::kProgramNumber.at(2)), 3);

    instrument.operate(Messages::Mode, {VoiceMode});
    ASSERT_TRUE(goesOnline(VoiceMode));
    // In this mode one block stands for the whole program, and a drum voice has another address
    // than a normal one.
    programs = {{0x0E, 0x0F, 0x00}};
    operate({0x65, 0x00, 0x01, 0x08});
    choose({0x65, 0x00, 0x02, 3}, true);
    programs = {{0x0E, 0x2F, 0x00}};
    operate({0x65, 0x00, 0x01, 0x28});
    choose({0x65, 0x00, 0x02, 4}, true);
    EXPECT_EQ(editor().get(kEditFlag::kVoice), 0);
}

// The player chooses a multi, and goes on in the editor while it comes.
TEST_F(Synchronisation, WhatIsEditedDuringATransferReachesTheInstrument) {
    ASSERT_TRUE(goesOnline());
    const auto volume = kMultiPartParam8::kVolume.at(2);
    // At the speed of a cable the multi takes long enough for an edit to fall into the transfer.
    isSlow = true;
    {
        QSignalSpy isAskedFor(editor().face(), &ZentraQObject::bulkProgress);
        operate({0x64, 0x04, 0x00, 7});
        // The signal may have come before the wait, for which wait alone would not return. Hence
        // the look at the spy first.
        ASSERT_TRUE(!isAskedFor.isEmpty() || isAskedFor.wait());
        editor().set(volume, 11);
    }
    EXPECT_TRUE(settles());
    EXPECT_EQ(editor().get(volume), 11);
    // The editor's value must have got through to the instrument too, and not just have survived
    // here.
    EXPECT_TRUE(instrumentHas({0x0E, 0x5F, 0x00}) == editorHas({0x0E, 0x5F, 0x00}));

    // The last answer has come, and somebody is about to end his transfer. Another multi ends the edit.
    for (const bool isMultiChosen : {false, true}) {
        SCOPED_TRACE(isMultiChosen);
        // Its address serves as the name of whoever holds the transfer. The same one must end it.
        const int somebody = 0;
        ASSERT_TRUE(editor().beginTransfer(&somebody));
        // The voice is initialised while someone else holds the transfer, so it can't be sent at
        // once.
        EXPECT_EQ(editor().initializePartVoice(3, false, true, true, 0xFF), S_OK);
        const auto initial = editorHas({0x0E, 0x30, 0x03});
        if (isMultiChosen) operate({0x64, 0x04, 0x00, 8});
        instrument.finish();
        editor().wakeMidiReceiveThread();
        // The transfer ends only after the editor has heard of the other multi, which is the order
        // that this case is about.
        editor().stopBulk();
        editor().endTransfer(&somebody);
        EXPECT_TRUE(settles());
        // Without another multi, the initial voice stays and reaches the instrument. With one,
        // neither side may have it any more.
        EXPECT_EQ(editorHas({0x0E, 0x30, 0x03}) == initial, !isMultiChosen);
        EXPECT_EQ(instrumentHas({0x0E, 0x30, 0x03}) == initial, !isMultiChosen);
    }
}

// What was copied, initialised or recalled there is edited. Only another program ends that.
TEST_F(Synchronisation, WhatIsEditedAtThePanelIsTheUsersOwn) {
    ASSERT_TRUE(goesOnline());
    // For each mode: the notice that the program was changed, a change to go with it, the value
    // and edit mark to look at, and a choice that ends the edit.
    const struct {
        int mode;
        Address notice;
        std::array<std::uint8_t, 4> change;
        ParameterAddress parameter, mark;
        std::array<std::uint8_t, 4> choice;
    } cases[] = {
        {MultiMode,
         Messages::MultiChanged,
         {0x37, 0x02, 0x0E, 22},
         kMultiPartParam8::kVolume.at(2),
         kEditFlag::kMulti,
         {0x64, 0x04, 0x00, 7}},
        {VoiceMode,
         Messages::VoiceChanged,
         {0x40, 0x00, 0x40, 22},
         kVoiceCommonParam8::kVolume,
         kEditFlag::kVoice,
         {0x65, 0x00, 0x02, 7}},
    };
    for (const auto& [mode, notice, change, parameter, mark, choice] : cases) {
        SCOPED_TRACE(mode);
        instrument.operate(Messages::Mode, {static_cast<std::uint8_t>(mode)});
        EXPECT_TRUE(settles());
        ASSERT_TRUE(goesOnline(mode));
        if (mode == MultiMode) {
            // A store clears the mark of the multi, so that the notice below has something to set.
            EXPECT_EQ(editor().sendStoreCommandAndWait(5), S_OK);
        }
        QTest::qWait(400); // what comes so soon could be an echo
        EXPECT_TRUE(settles());
        const auto isOwn = [&] { return editor().usersWork().isWithin(Manager::Current); };
        EXPECT_FALSE(isOwn());
        const auto& [high, mid, low, value] = change;
        // The value goes straight to the instrument, and the editor gets a notice without it. If
        // the editor shows 22 afterwards, it has fetched the program.
        instrument.receive(SoftwareInstrument::SystemExclusivePort,
                           makeMessage(MessageKind::ParameterChange, 0, {high, mid, low}, {{value}}));
        instrument.finish();
        driver.receive(ports[SoftwareInstrument::SystemExclusivePort],
                       makeMessage(MessageKind::ParameterChange, 0, notice));
        EXPECT_TRUE(settles());
        EXPECT_EQ(editor().get(parameter), value);
        EXPECT_EQ(editor().get(mark), 1);
        EXPECT_TRUE(isOwn());

        // Choosing another program takes back all three signs of an edit: the value, the mark and
        // the user's work.
        instrument.operate(choice);
        EXPECT_TRUE(settles());
        EXPECT_NE(editor().get(parameter), value);
        EXPECT_EQ(editor().get(mark), 0);
        EXPECT_FALSE(isOwn());
    }
}

// The player is faster than the editor, which transfers programs.
TEST_F(Synchronisation, AProgramOfTheInstrumentIsNotMistakenForTheEditedOne) {
    ASSERT_TRUE(goesOnline());
    const auto changeMode = [&](int mode) {
        instrument.operate(Messages::Mode, {static_cast<std::uint8_t>(mode)});
    };
    // The end of a comparison brings the edited values back, while the single voice is there.
    changeMode(VoiceMode);
    ASSERT_TRUE(goesOnline(VoiceMode));
    // Kept for comparison. Nothing that is done in multi mode below may change this voice.
    const auto voice = instrumentHas({0x0E, 0x0F, 0x00});
    changeMode(MultiMode);
    ASSERT_TRUE(goesOnline());
    editor().set(kVoiceCommonParam8::kVolume, 35);
    // The comparison puts the edited 35 aside. It ends when the mode changes, and the value must
    // then not go to the single voice, which has the same address.
    ASSERT_EQ(editor().setMultiCompare(true), S_OK);
    // Holds the editor back, so that both acts of the player are there before it can read
    // anything.
    ASSERT_TRUE(editor().takeReadyFlag());
    QSignalSpy reads(editor().face(), &ZentraQObject::waitBulk);
    operate({0x64, 0x04, 0x00, 7}); // nobody reads it any more
    changeMode(VoiceMode);
    EXPECT_TRUE(QTest::qWaitFor([&] { return editor().isVoiceMode(); }));
    // Asked before the flag is given back, as a later synchronisation could cover up a value that
    // went to the wrong voice.
    EXPECT_TRUE(instrumentHas({0x0E, 0x0F, 0x00}) == voice);
    editor().setReadyFlag();
    ASSERT_TRUE(goesOnline(VoiceMode));
    EXPECT_TRUE(settles());
    // The multi was left before the editor could read it, so fetching it would be of no use.
    EXPECT_TRUE(reads.isEmpty());

    // There and back.
    QSignalSpy synchronised(editor().autoSyncManager(), &Manager::syncAbort);
    // Both changes of the mode are waiting when the editor is let go. It ends in the mode where it
    // began, yet must synchronise again.
    ASSERT_TRUE(editor().takeReadyFlag());
    changeMode(MultiMode);
    changeMode(VoiceMode);
    instrument.finish();
    editor().wakeMidiReceiveThread();
    editor().setReadyFlag();
    EXPECT_TRUE(synchronised.wait(20000));
    ASSERT_TRUE(goesOnline(VoiceMode));

    // What was synchronised is left again: for a mode that the editor doesn't know, and for another multi.
    changeMode(MultiMode);
    ASSERT_TRUE(goesOnline());
    auto& manager = *editor().autoSyncManager();
    // Each one leaves the current program while it is being fetched and also ends in multi mode,
    // where the editor can be compared with the instrument.
    const std::function<void()> leavings[] = {
        [&] {
            changeMode(1);
            changeMode(MultiMode);
        },
        [&] {
            operate({0x64, 0x04, 0x00, 7});
        },
    };
    for (const auto& leave : leavings) {
        // The act is done at the moment when the current data are due and not at the start, so it
        // meets the transfer itself.
        const auto leaves = QObject::connect(&manager, &Manager::syncNext, [&](Manager::SyncFeature feature) {
            if (feature == Manager::SyncFeature_CurrentData) leave();
        });
        editor().set(kEditorState::kOnline, OnlineState::Found);
        // This run may report success, although what it has read is no longer current. What counts
        // is that both ends agree in the end.
        EXPECT_EQ(synchronise(manager, {Manager::Current}, FromInstrument), 100);
        QObject::disconnect(leaves);
        EXPECT_TRUE(goesOnline());
        EXPECT_TRUE(settles());
        EXPECT_TRUE(instrumentHas({0x0E, 0x5F, 0x00}) == editorHas({0x0E, 0x5F, 0x00}));
    }
}

// Whichever way the program travels. What is edited there stays. A voice is also chosen again, which replaces
// the edited one.
TEST_F(Synchronisation, ThePlayerGoesOnWhileProgramsTravel) {
    // An act that ends in 22 edits a value, one that ends in 9 chooses a voice and one that ends
    // in 7 a multi.
    const struct {
        int mode;
        Address program;
        std::vector<std::vector<std::uint8_t>> acts;
        ParameterAddress edited;
    } cases[] = {
        {MultiMode,
         {0x0E, 0x5F, 0x00},
         {{0x37, 0x02, 0x0E, 22}, {0x37, 0x02, 0x03, 9}, {0x64, 0x04, 0x00, 7}},
         kMultiPartParam8::kVolume.at(2)},
        {MultiMode, {0x0E, 0x30, 0x02}, {{0x37, 0x02, 0x03, 9}}, kVoiceCommonParam8::kVolume.at(2)},
        {VoiceMode,
         {0x0E, 0x0F, 0x00},
         {{0x40, 0x00, 0x40, 22}, {0x65, 0x00, 0x02, 9}},
         kVoiceCommonParam8::kVolume},
    };
    for (const auto& [mode, program, acts, edited] : cases) {
        instrument.operate(Messages::Mode, {static_cast<std::uint8_t>(mode)});
        ASSERT_TRUE(goesOnline(mode));
        // Both managers are used through their common base. With two directions and six acts in
        // the table, this makes 24 runs.
        for (Manager* manager : {static_cast<Manager*>(editor().autoSyncManager()),
                                 static_cast<Manager*>(editor().dataSyncManager())})
            for (const int direction : {FromInstrument, ToInstrument})
                for (const auto& act : acts) {
                    SCOPED_TRACE(testing::Message()
                                 << mode << ' ' << direction << ' ' << +act[0] << ' ' << +act[2]);
                    // Neither 22 nor a value that was just edited, so that the player's edit can
                    // be told from this one.
                    editor().set(edited, 33);
                    bool travels = false;
                    const auto begins =
                        QObject::connect(manager, &Manager::syncNext, [&](Manager::SyncFeature next) {
                            // True while the current program travels and false for other steps, so
                            // the player acts during the right one.
                            travels = next == Manager::SyncFeature_CurrentData;
                        });
                    const auto arrives =
                        QObject::connect(editor().face(), &ZentraQObject::bulkProgress, [&](int percent) {
                            // Progress is reported many times. The exchange lets the act happen
                            // once, at the first report from half way on.
                            if (percent < 50 || !std::exchange(travels, false)) return;
                            instrument.operate(act);
                            instrument.finish();
                        });
                    EXPECT_EQ(synchronise(*manager, {Manager::Current}, direction), 100);
                    // Both connections refer to variables of this pass, so they must not outlast
                    // it.
                    QObject::disconnect(begins);
                    QObject::disconnect(arrives);
                    EXPECT_TRUE(goesOnline(mode));
                    EXPECT_TRUE(settles());
                    EXPECT_TRUE(instrumentHas(program) == editorHas(program));
                    // An edit has to stay at both ends. A chosen program brings its own value, for
                    // which comparing the ends is enough.
                    if (act.back() == 22) {
                        EXPECT_EQ(editor().get(edited), 22);
                    }
                }
    }
}

// Both ends take the voice of another arpeggio by themselves.
TEST_F(Synchronisation, AProgramGoesOnceThoughThePlayerPressesAnArpeggioButton) {
    // The part and the number of an arpeggio for which the factory content names a voice.
    constexpr int part = 2, ofFactory = 5000;
    constexpr Address program{0x0E, 0x5F, 0x00};
    ASSERT_TRUE(goesOnline());
    // With this switch on, the part takes the voice that goes with its arpeggio.
    editor().set(kMultiPartParam8::kArpTypeToVoiceSwitch.at(part), 1);
    editor().set(kArpeggioPartParam16::kAssignTypeSf2.at(part), ofFactory);
    EXPECT_TRUE(settles());
    bool isPressed = false;
    const auto arrives = QObject::connect(editor().face(), &ZentraQObject::bulkProgress, [&](int percent) {
        // One press, at the first report from half way on. The flag is exchanged after the
        // percentage was checked, so early reports don't use it up.
        if (percent < 50 || std::exchange(isPressed, true)) return;
        instrument.operate({0x36, 0x30, 0x00}, {1});
        instrument.finish();
    });
    // Watches for a further transfer. As both ends find the voice by themselves, none should
    // follow.
    const QSignalSpy again(editor().face(), &ZentraQObject::waitBulk);
    EXPECT_EQ(synchronise(*editor().dataSyncManager(), {Manager::Current}, ToInstrument), 100);
    QObject::disconnect(arrives);
    EXPECT_TRUE(settles());
    EXPECT_TRUE(again.empty());
    // Agreement alone would also hold if both ends had kept the old voice, so the voice itself is
    // checked.
    EXPECT_EQ(editor().voiceOfPart(part), Factory::voiceOfArpeggio(ofFactory));
    EXPECT_TRUE(instrumentHas(program) == editorHas(program));
}

TEST_F(Synchronisation, SwitchesThatAreOnAtTheInstrumentAreOnInTheEditor) {
    ASSERT_TRUE(goesOnline());
    for (const int mode : {MultiMode, VoiceMode}) {
        instrument.operate(Messages::Mode, {static_cast<std::uint8_t>(mode)});
        ASSERT_TRUE(goesOnline(mode));
        // The two lowest bits are the two switches, so both are on at the instrument.
        instrument.operate(Messages::AssignableSwitches, {0b11, 0});
        EXPECT_EQ(
            synchronise(*editor().autoSyncManager(), {Manager::Global, Manager::Current}, FromInstrument),
            100);
        // They are read after a fetch of the settings and the current program, and must have come
        // in both modes.
        EXPECT_EQ(editor().get(kAssignableSwitchParam8::kSw1), 1) << mode;
        EXPECT_EQ(editor().get(kAssignableSwitchParam8::kSw2), 1) << mode;
    }
}

// The editor begins with initial ones, and Master may already go the other way.
TEST_F(Synchronisation, TheSettingsOfVoiceModeComeBeforeTheyGo) {
    constexpr Address equaliser{0x00, 0x20, 0x00};
    operate({0x00, 0x20, 0x01, 30});
    instrument.finish();
    // The instrument's own equaliser, which must outlast everything up to the user's edit below.
    const auto own = instrumentHas(equaliser);
    // The editor must start with something else, or it could overwrite the instrument's settings
    // without anyone noticing.
    ASSERT_NE(editorHas(equaliser), own);
    auto& manager = *editor().autoSyncManager();
    ASSERT_EQ(synchronise(manager, {Manager::Global}, FromInstrument), 100);
    operate({0x0A, 0x00, 0x01, VoiceMode});
    ASSERT_TRUE(goesOnline(VoiceMode));
    // The settings are now to be sent, but the editor hasn't edited them. Both ends must still
    // have the instrument's own.
    ASSERT_EQ(synchronise(manager, {Manager::Global}, ToInstrument), 100);
    EXPECT_EQ(instrumentHas(equaliser), own);
    EXPECT_EQ(editorHas(equaliser), own);
    // A real edit does go to the instrument with the same call, so the protection doesn't hold
    // back the user's own settings.
    editor().set(kMultiMasterEqParam8::kEqGain1, 70);
    ASSERT_EQ(synchronise(manager, {Manager::Global}, ToInstrument), 100);
    EXPECT_NE(instrumentHas(equaliser), own);
}

TEST_F(Synchronisation, APartStaysSoloWhenItsProgramGoes) {
    // Finds out what the instrument thinks. The editor's switch is put to 0 first, so a 1 can only
    // have come with the fetch.
    const auto isSolo = [&] {
        editor().set(kEditorState::kOnline, OnlineState::Found); // so that it isn't told
        editor().set(kPartSoloParam8::kSoloSwitch, 0);
        EXPECT_EQ(synchronise(*editor().autoSyncManager(), {Manager::Global}, FromInstrument), 100);
        return editor().get(kPartSoloParam8::kSoloSwitch) == 1;
    };
    ASSERT_TRUE(goesOnline());
    // Part 3 is soloed at the panel. Sending the program afterwards must not end that.
    operate({0x64, 0x01, 0x00, 1, 3});
    EXPECT_TRUE(settles());
    editor().sendEditedProgram();
    EXPECT_TRUE(settles());
    EXPECT_TRUE(isSolo());

    // The player mutes one on the way, and hears another one alone while stored voices follow.
    operate({0x64, 0x01, 0x00, 0, 3});
    EXPECT_TRUE(settles());
    auto& manager = *editor().dataSyncManager();
    // The first step brings a mute of part 4 and a later one the solo of part 3. The solo must
    // outlast both transfers.
    QObject::connect(&manager, &Manager::syncNext, [&](Manager::SyncFeature next) {
        if (next == Manager::SyncFeature_CurrentData) operate({0x64, 0x00, 0x00, 1, 4});
        if (next == Manager::SyncFeature_UserBank1) operate({0x64, 0x01, 0x00, 1, 3});
    });
    EXPECT_EQ(synchronise(manager, {Manager::Current, Manager::UserBank1}, ToInstrument), 100);
    EXPECT_TRUE(settles());
    EXPECT_EQ(editor().get(kPartSoloParam8::kSoloSwitch), 1);
    EXPECT_TRUE(isSolo());
}

TEST_F(Synchronisation, AnotherMultiPutsTheSwitchesOut) {
    ASSERT_EQ(synchronise(*editor().autoSyncManager(), {Manager::Current}, FromInstrument), 100);
    // Chooses a multi while a switch of part 9 is on and returns what the switch shows afterwards.
    // The argument is the setting for the reset of the controllers.
    const auto chooses = [&](int reset) {
        editor().set(kSystemParam8::kControllerReset, reset);
        editor().set(kAssignableSwitchParam8::kSw1.at(9), 1);
        EXPECT_TRUE(settles());
        operate({0x64, 0x04, 0x00, 7});
        EXPECT_TRUE(settles());
        EXPECT_TRUE(settles()); // with what the instrument answers after it
        return editor().get(kAssignableSwitchParam8::kSw1.at(9));
    };
    // With the reset at 1, the new multi puts the switch out. With 0 it stays on, so the editor
    // has to heed the setting.
    EXPECT_EQ(chooses(1), 0);
    EXPECT_EQ(chooses(0), 1) << "HOLD";
}

TEST_F(Synchronisation, VoicesOfOlderInstrumentsReachIt) {
    ASSERT_TRUE(goesOnline());
    // Two kinds of older files, one with a normal and a drum voice, the other with a voice whose
    // name has a prefix.
    OlderFiles::Contents old, later;
    old.add("NVC", "Pad", 5, OlderFiles::draykVoice("Pad"))
        .add("DVC", "Kit", 2, OlderFiles::drumVoice("Kit"));
    later.add("VCE", "17:Bell", 0x3F0800, OlderFiles::BrevandiVoice("Bell").write());
    const struct {
        const char* name;
        OlderFiles::Record bytes;
    } files[] = {{"old.R7E", OlderFiles::calvenneFile(old)}, {"later.K0E", OlderFiles::brevandiFile(later)}};
    const QTemporaryDir folder;
    // Counts on over both files, so the three voices go to 20, 21 and 22, where they are looked
    // for below.
    int program = 20;
    for (const auto& [name, bytes] : files) {
        QFile file(folder.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<qsizetype>(bytes.size()));
        // Closing writes out what is still buffered, before the editor opens the same file.
        file.close();
        QMap<std::uint32_t, QString> voices;
        ASSERT_EQ(editor().readImportFileEntries(file.fileName(), voices), S_OK);
        for (auto voice = voices.begin(); voice != voices.end(); ++voice, ++program) {
            QByteArray data;
            ASSERT_EQ(editor().extractImportFileEntry(file.fileName(), voice.key(), data), S_OK);
            int bank;
            // Only the kit goes to a drum bank, with lsb 40; the others go to lsb 8.
            editor().bankIndexFromBankSelect(63, *voice == "5:Kit" ? 40 : 8, bank);
            ASSERT_EQ(editor().setContentData(*voice, data, bank, program), S_OK);
        }
    }
    EXPECT_EQ(editor().startBulkSender(), S_OK);
    const struct {
        Address place;
        std::string name;
    } imported[] = {{{0x0C, 0x0A, 20}, "Pad"}, {{0x0C, 0x28, 21}, "Kit"}, {{0x0C, 0x0A, 22}, "Bell"}};
    for (const auto& [place, name] : imported) {
        const auto voice = instrumentHas(place);
        // Two empty answers would be equal too, so something must have arrived at the instrument
        // first.
        ASSERT_FALSE(voice.empty());
        EXPECT_TRUE(voice == editorHas(place)) << name;
        // The name is looked for in the raw bytes of the dump, so the instrument must have got
        // this very voice.
        EXPECT_TRUE(std::ranges::any_of(voice, [&](const Message& message) {
            return !std::ranges::search(message, name).empty();
        })) << name;
    }
}

// That one has an equaliser for the whole multi, too.
TEST_F(Synchronisation, AMultiOfAnOlderInstrumentSoundsTheSameWhenItIsEdited) {
    // A gain of 64 changes nothing, so the two add up as 50 + 100 - 64, which is 86.
    constexpr int part = 2, gainOfPart = 50, gainOfMulti = 100;
    constexpr ParameterAddress gain = kMultiPartEqParam8::kEqLowGain.at(part);
    // Builds a file with both gains. Each part has 58 bytes, so the gain of part 2 is at 365 + 116
    // + 48, which is 529.
    const auto loadFile = [&] {
        OlderFiles::Record multi(1614);
        multi.put(65, {gainOfMulti, 64}).put(68, {64}).put(365 + 58 * part + 48, {gainOfPart});
        const auto file = OlderFiles::multiPartFile({}, multi);
        return editor().loadMultiPartData(
            {reinterpret_cast<const char*>(file.data()), static_cast<qsizetype>(file.size())});
    };
    // The other way in: the gain of the multi is written into the model directly, and the document
    // is saved and loaded again, which has to fold it into the parts.
    const auto loadDocument = [&] {
        auto& common = editor().assistant()->instrument()->getMultiModel()->common.param8;
        common.write(CMA::MultiCommonParam8::EqLowGain, gainOfMulti);
        editor().set(gain, gainOfPart);
        QByteArray document;
        return editor().saveDocumentData(document) && editor().loadDocumentData(document);
    };
    const auto expectTheSameAtBothEnds = [&] {
        const Address multi{0x0E, 0x5F, 0x00};
        instrument.finish();
        EXPECT_TRUE(instrumentHas(multi) == editorHas(multi));
    };
    ASSERT_TRUE(goesOnline());
    for (const auto& load : {std::function<bool()>(loadFile), std::function<bool()>(loadDocument)}) {
        ASSERT_TRUE(load());
        ASSERT_EQ(synchronise(*editor().autoSyncManager(), {Manager::Current}, ToInstrument), 100);
        // The part takes over the gain of the multi, so the sound stays as it was without the
        // equaliser that the newer instrument lacks.
        EXPECT_EQ(editor().get(gain), gainOfPart + gainOfMulti - 64);
        expectTheSameAtBothEnds();
        // A later edit must go out alone and leave both ends equal. A gain of the multi that was
        // still left in the editor would show here.
        editor().set(gain, 65);
        expectTheSameAtBothEnds();
    }
}

// What he stores is the one that the instrument has until then.
TEST_F(Synchronisation, APlayerStoresAVoiceWhileTheEditorsIsDueOrOnItsWay) {
    constexpr std::uint8_t part = 2;
    constexpr ParameterAddress volume = kVoiceCommonParam8::kVolume.at(part);
    ASSERT_TRUE(goesOnline());
    std::uint8_t program = 3;
    // The number is raised before it is sent, so the two runs store to 4 and 5.
    const auto store = [&] {
        instrument.operate(Messages::VoiceStored, {part, 8, ++program});
        instrument.finish();
    };
    const std::function<void()> sends[] = {
        [&] {
            // The program is due but can't go while the flag is taken. The player stores in the
            // meantime, and the instrument still has its old voice.
            ASSERT_TRUE(editor().takeReadyFlag());
            editor().sendEditedProgram();
            store();
            QTest::qWait(50);
            editor().setReadyFlag();
        },
        [&] {
            const auto arrives = QObject::connect(editor().face(), &ZentraQObject::bulkProgress,
                                                  [&, isStored = false](int percent) mutable {
                                                      // Stores once, as soon as the first part of the
                                                      // program is on its way. The lambda keeps its own
                                                      // flag and so must be mutable.
                                                      if (percent > 0 && !std::exchange(isStored, true))
                                                          store();
                                                  });
            EXPECT_EQ(synchronise(*editor().dataSyncManager(), {Manager::Current}, ToInstrument), 100);
            QObject::disconnect(arrives);
        }};
    for (const auto& send : sends) {
        SCOPED_TRACE(int(program));
        // The volume is changed without the instrument hearing of it. It is 23 in the first run
        // and 24 in the second, so the two voices differ.
        editor().setMidiOutputSuspended(true);
        editor().set(volume, 20 + program);
        editor().setMidiOutputSuspended(false);
        send();
        EXPECT_TRUE(settles());
        // The program number was raised within send, so this is the place that was just stored to.
        const Address stored{0x0C, 0x0A, program};
        EXPECT_TRUE(instrumentHas(stored) == editorHas(stored));
    }
}

// They are those of the selected part's voice.
TEST_F(Synchronisation, AVoiceIsStoredWithTheSameEffectsAtBothEnds) {
    // The voice that is stored belongs to another part than the selected one, or the effects of
    // the right part would be used by chance.
    constexpr int selected = 5, part = 2;
    constexpr Address stored{0x0C, 0x0A, 0x03};
    ASSERT_TRUE(goesOnline());
    EXPECT_EQ(editor().sendPartVoiceSelect(selected, 63, 3, 17, true, false), S_OK);
    editor().set(kEditorState::kOnline, OnlineState::Found);
    // The editor doesn't pass on the selection of the part in this state, so the instrument can't
    // know of it from here.
    editor().set(kPartSoloParam8::kCurrentSelectPart, selected);
    // No group is switched on, so the editor gets back into step without programs being
    // transferred.
    ASSERT_EQ(synchronise(*editor().autoSyncManager(), {}, FromInstrument), 100);
    EXPECT_EQ(editor().selectPartVoice(part, 8, 3), S_OK);
    EXPECT_TRUE(settles());
    EXPECT_TRUE(instrumentHas(stored) == editorHas(stored));
}

TEST_F(Synchronisation, NobodyIsAskedAboutVoicesThatHeHasSeenInTheirPlace) {
    ASSERT_TRUE(goesOnline());
    QByteArray voice;
    // The second voice replaces the one that the test has just put there, which must not count as
    // somebody else's.
    for (const int preset : {17, 18}) {
        editor().getContentData(voice, 3, preset);
        ASSERT_EQ(editor().setContentData("Mine", voice, 8, 3), S_OK);
        EXPECT_EQ(editor().findOtherVoices(), QStringList());
    }
}

// While others transfer programs, the editor goes offline.
TEST_F(Synchronisation, StoredVoicesThatCantBeSentAnyMoreKeepNobodyWaiting) {
    ASSERT_TRUE(goesOnline());
    QByteArray voice;
    editor().getContentData(voice, 3, 17);
    ASSERT_EQ(editor().setContentData("Mine", voice, 8, 3), S_OK);
    // Someone else holds the flag, so the sender below has to wait for it.
    ASSERT_TRUE(editor().takeReadyFlag());
    const auto endTransfer = [&] {
        editor().set(kEditorState::kOnline, OnlineState::Found);
        editor().setReadyFlag();
    };
    // Queued, so it runs when the sender processes events, that is, while it is already waiting.
    QMetaObject::invokeMethod(editor().face(), endTransfer, Qt::QueuedConnection);
    // It must fail and not wait on, since the flag comes free when there is no instrument to send
    // to any more.
    EXPECT_EQ(editor().startBulkSender(), E_FAIL);
    EXPECT_TRUE(editor().usersWork().isWithin(Manager::Voice)) << "they are only here";
}

// Programs that have come with a gap, or not at all, are asked for again.
TEST_F(Synchronisation, WhatIsLostOnTheWayIsFetchedAgain) {
    ASSERT_TRUE(goesOnline());
    // A performance, which somebody else sends, is no loss.
    for (const Address block : {Address{0x0E, 0x4F, 0x00}, {0x0F, 0x4F, 0x00}})
        driver.receive(ports[SoftwareInstrument::SystemExclusivePort],
                       makeMessage(MessageKind::BulkDump, 0, block));
    // These two dumps belong to no synchronisation, so for a whole second the editor must not go
    // offline because of them.
    EXPECT_FALSE(QTest::qWaitFor([&] { return !editor().isSynchronised(); }, 1000));

    editor().set(kEditorState::kOnline, OnlineState::Found);
    for (const int part : {3, 15}) {
        // The value 11 shows whether a part was really read: it would remain where a block was
        // lost and not asked for again.
        editor().set(kMultiPartParam8::kVolume.at(part), 11);
        editor().set(kVoiceCommonParam8::kVolume.at(part), 11);
    }
    // One block of the multi, two of voices in parts and one of the multi's own voices. Each is
    // lost once, so asking again must succeed.
    lose({{0x37, 0x0F, 0x00}, {0x0E, 0x30, 0x03}, {0x0F, 0x30, 0x0F}, {0x0C, 0x31, 0x0F}});
    shortenWaitingTimes(3); // the instrument must answer within half a second
    EXPECT_EQ(synchronise(*editor().dataSyncManager(), {Manager::Current}, FromInstrument), 100);
    EXPECT_TRUE(areAllLost());
    for (const Address program :
         {Address{0x0E, 0x5F, 0x00}, {0x0E, 0x30, 0x03}, {0x0E, 0x30, 0x0F}, {0x0C, 0x31, 0x0F}})
        EXPECT_TRUE(instrumentHas(program) == editorHas(program)) << +program.mid << ' ' << +program.low;

    // The same is true of what comes without a synchronisation.
    editor().set(kMultiPartParam8::kVolume.at(15), 11);
    // The instrument now sends the multi without the editor having asked. The gap must be noticed
    // there too, and the editor has to ask by itself.
    lose({{0x37, 0x0F, 0x00}});
    instrument.receive(SoftwareInstrument::SystemExclusivePort,
                       makeMessage(MessageKind::BulkDumpRequest, 0, {0x0E, 0x5F, 0x00}));
    EXPECT_TRUE(QTest::qWaitFor([&] { return editor().get(kMultiPartParam8::kVolume.at(15)) != 11; }, 20000));
    EXPECT_TRUE(areAllLost());
    EXPECT_TRUE(instrumentHas({0x0E, 0x5F, 0x00}) == editorHas({0x0E, 0x5F, 0x00}));
}

// A whole multi takes longer than the editor waits for a sign of the instrument, and a stored voice longer
// than the pause after which that is quiet.
TEST_F(Synchronisation, ALongAnswerIsAwaitedToItsEnd) {
    ASSERT_TRUE(goesOnline());
    QByteArray voice;
    editor().getContentData(voice, 3, 17);
    // These voices make the answer longer, as the multi then has some of its own to send along.
    for (const int program : {3, 8, 15}) editor().setContentData("Mine", voice, 16, program);
    // The instrument must have the voices first, as it is the one that answers below.
    ASSERT_EQ(synchronise(*editor().dataSyncManager(), {Manager::Current}, ToInstrument), 100);
    // The assignment changes the speed of the cable as well, so that transfer and waiting times
    // keep their proportion.
    shortenWaitingTimes(impatience = 3); // a busy machine takes a while to wake a thread
    isSlow = true;
    // The loss of two late blocks shows whether the editor listens to the end and then asks for
    // what is missing.
    lose({{0x37, 0x0F, 0x00}, {0x0C, 0x31, 0x0F}});
    EXPECT_EQ(synchronise(*editor().dataSyncManager(), {Manager::Current}, FromInstrument), 100);
    EXPECT_TRUE(areAllLost());
}

// Else it would have initial values in the gap, and the next store would write them over the user's own.
TEST_F(Synchronisation, AProgramWithAGapIsNeverTaken) {
    ASSERT_TRUE(goesOnline());
    shortenWaitingTimes(3);
    const auto volume = kMultiPartParam8::kVolume.at(15);
    // A block of the multi, one of a part's voice and one of the multi's own voices, since each of
    // these is collected in its own way.
    for (const Address block : {Address{0x37, 0x02, 0x00}, {0x0E, 0x30, 0x03}, {0x0C, 0x31, 0x0F}}) {
        SCOPED_TRACE(+block.high);
        editor().set(kEditorState::kOnline, OnlineState::Found);
        editor().set(volume, 11);
        // Named twice, so that both the first answer and the repetition lack it. One loss would be
        // made good without an error.
        lose({block, block});
        EXPECT_LT(synchronise(*editor().autoSyncManager(), {Manager::Current}, FromInstrument), 100);
        EXPECT_EQ(lastError, Bulk::Error::General);
        EXPECT_TRUE(areAllLost());
        EXPECT_FALSE(editor().isSynchronised());
        // The value belongs to part 15, which did arrive, while the gap is in part 2. The multi
        // must not be taken in part.
        EXPECT_TRUE(block.high != 0x37 || editor().get(volume) == 11);
        // Nothing is lost any more, so the same request succeeds: the failure hasn't left the
        // editor stuck.
        EXPECT_EQ(synchronise(*editor().autoSyncManager(), {Manager::Current}, FromInstrument), 100);
        EXPECT_TRUE(instrumentHas({0x0E, 0x5F, 0x00}) == editorHas({0x0E, 0x5F, 0x00}));
    }
}

// At any message, something goes wrong. Whatever comes of it, the next synchronisation is as good as new. The
// environment can ask for more of them: SYNCHRONISATIONS=1000.
TEST_F(Synchronisation, EachEndsWhateverHappensOnTheCable) {
    using Fault = SoftwareInstrument::Fault;
    constexpr Fault faults[] = {Fault::Slow,     Fault::Silent,    Fault::Dropping,
                                Fault::Garbling, Fault::StuckMode, Fault::None}; // the last is unplugged
    // Without the variable, or with a smaller number in it, six runs are made.
    const int runs = std::max(qEnvironmentVariableIntValue("SYNCHRONISATIONS"), 6);
    ASSERT_TRUE(goesOnline());
    BSTD::YDebug::setErrorMode(false);
    // A timer ticks every 5 milliseconds. The longest gap between two ticks is the time in which
    // no event was processed.
    QElapsedTimer sinceTick;
    qint64 longestPause = 0; // in which the windows are dead
    QTimer ticks;
    QObject::connect(&ticks, &QTimer::timeout,
                     [&] { longestPause = std::max(longestPause, sinceTick.restart()); });
    sinceTick.start();
    ticks.start(5);
    // Each execution draws other faults. The trace names the fault, its moment and the direction,
    // so that a failure can be set up again.
    std::mt19937 random(std::random_device{}());
    const auto below = [&](std::size_t limit) { return static_cast<int>(random() % limit); };
    // Ends at the first failure, so that the trace belongs to the run that went wrong.
    for (int run = 0; run < runs && !HasFailure(); ++run) {
        const Fault fault = faults[below(std::size(faults))];
        const int messages = below(120), direction = below(2);
        SCOPED_TRACE(testing::Message() << "fault " << static_cast<int>(fault) << " after " << messages
                                        << ", direction " << direction);
        Manager* const managers[] = {editor().autoSyncManager(), editor().dataSyncManager()};
        // The fault begins after so many messages, which can be before the first or in the midst
        // of a program.
        instrument.disturb(fault, messages);
        QTimer unplug;
        QObject::connect(&unplug, &QTimer::timeout, [&] { setPlugged(false); });
        // The run without a fault of the instrument has its cable pulled instead, after up to 238
        // milliseconds.
        if (fault == Fault::None) unplug.start(messages * 2);
        shortenWaitingTimes(100);
        // Success isn't asked for, just an end with a report: -1 would mean that it hadn't
        // started, -2 that it had hung.
        EXPECT_GE(synchronise(*managers[below(2)], {Manager::Global, Manager::Current}, direction), 0);
        // The timer repeats, so it could otherwise pull the cable again during the recovery.
        unplug.stop();

        shortenWaitingTimes(5);
        // First the fault ends and the instrument finishes, then the cable returns. Leftovers of
        // the fault would otherwise disturb the next synchronisation.
        instrument.disturb(Fault::None);
        instrument.finish();
        setPlugged(true);
        EXPECT_TRUE(QTest::qWaitFor([&] { return editor().isReady(); }, 20000)); // it may go online by itself
        EXPECT_EQ(synchronise(*editor().autoSyncManager(), {Manager::Current}, FromInstrument), 100)
            << "error " << static_cast<int>(lastError);
    }
    // Everything above may wait, but must let events through: no gap may last a second.
    EXPECT_LT(longestPause, 1000);
    BSTD::YDebug::setErrorMode(true);
}

TEST_F(Synchronisation, IsBrokenOffWhenTheInstrumentPlaysSomethingElse) {
    ASSERT_TRUE(goesOnline());
    auto& manager = *editor().autoSyncManager();
    // The instrument reports the beginning of a comparison at each step, so what it plays is no
    // longer its program.
    QObject::connect(&manager, &Manager::syncNext, [&] {
        driver.receive(ports[SoftwareInstrument::SystemExclusivePort],
                       makeMessage(MessageKind::ParameterChange, 0, Messages::CompareState, {{1}}));
    });
    // A result below 100 with a general error: what was read must not be taken for the current
    // program.
    EXPECT_LT(synchronise(manager, {Manager::Current}, FromInstrument), 100);
    EXPECT_EQ(lastError, Bulk::Error::General);
}

TEST_F(Synchronisation, WhatTheInstrumentHasNotDoneDoesNotCount) {
    ASSERT_TRUE(goesOnline());
    editor().set(kEditFlag::kGlobal, 1);
    // The mark goes when the instrument has done it. The counterpart without an instrument comes
    // at the end.
    EXPECT_EQ(editor().sendStoreSystemCommand(), S_OK);
    EXPECT_EQ(editor().get(kEditFlag::kGlobal), 0);

    // A silent instrument confirms nothing, so the choice has to fail. An edit after it must still
    // set the mark of the voice.
    instrument.disturb(SoftwareInstrument::Fault::Silent);
    EXPECT_EQ(editor().sendPartVoiceSelect(2, 63, 3, 17, true, false), E_FAIL);
    editor().set(kEditFlag::kVoice.at(2), 0);
    editor().set(kVoiceCommonParam8::kVolume.at(2), 33);
    EXPECT_EQ(editor().get(kEditFlag::kVoice.at(2)), 1);

    setPlugged(false);
    // The state is set by hand, so the store can't be refused just for being offline. It has to
    // notice that there is no port.
    editor().set(kEditorState::kOnline, OnlineState::Synchronised);
    editor().set(kEditFlag::kGlobal, 1);
    EXPECT_EQ(editor().sendStoreSystemCommand(), E_FAIL);
    EXPECT_EQ(editor().get(kEditFlag::kGlobal), 1);
}

TEST_F(Synchronisation, AnEditorThatMayHaveMissedSomethingIsOffline) {
    // Three ways to lose something: the host reports it, a port goes missing while a value is
    // sent, or the instrument doesn't get a whole program.
    const std::function<void()> losses[] = {
        [&] { EXPECT_EQ(editor().MAPI_MPNotify({hostMessagesLost}), S_OK); },
        [&] {
            driver.setPorts(true, {});
            // Adds 1 if the value is 33 already. Setting the same value again might send nothing,
            // and then nothing would be lost.
            editor().set(kMultiPartParam8::kVolume.at(2),
                         33 + (editor().get(kMultiPartParam8::kVolume.at(2)) == 33));
            setPlugged(true);
        },
        [&] {
            instrument.disturb(SoftwareInstrument::Fault::Dropping);
            QSignalSpy end(editor().face(), &ZentraQObject::bulkEnd);
            EXPECT_EQ(editor().initializePartVoice(2, true, false, false, {}), S_OK);
            // Whether the program arrived is known only when the transfer ends, so the fault lasts
            // until then.
            EXPECT_TRUE(end.wait(20000));
            instrument.disturb(SoftwareInstrument::Fault::None);
        },
    };
    for (const auto& lose : losses) {
        ASSERT_TRUE(goesOnline());
        // Counts how often the editor starts to work by itself. One loss may cause one such job,
        // not a series.
        QSignalSpy job(editor().face(), &ZentraQObject::selfJob);
        lose();
        EXPECT_TRUE(QTest::qWaitFor([&] { return !editor().isSynchronised(); }, 1000));
        EXPECT_EQ(job.size(), 1);
    }
    // The instrument's next answer brings them together again, and then once only.
    ASSERT_TRUE(goesOnline());
    editor().set(kEditorState::kOnline, OnlineState::Found);
    // An editor that isn't synchronised has nothing to lose, so the same report must leave its
    // state alone.
    losses[0]();
    QTest::qWait(100);
    EXPECT_EQ(editor().get(kEditorState::kOnline), OnlineState::Found);
}

// Though nothing has its usual time.
TEST_F(Synchronisation, WhatWaitsForALostAnswerEndsAtOnce) {
    const auto lose = [&] { editor().MAPI_MPNotify({hostMessagesLost}); };
    // The instrument tells of voice mode, so a voice chosen for multi mode needn't be awaited any
    // longer.
    const auto changeMode = [&] {
        driver.receive(ports[SoftwareInstrument::SystemExclusivePort],
                       makeMessage(MessageKind::ParameterChange, 0, Messages::Mode, {{VoiceMode}}));
    };
    // The first function ends the wait from outside, the second is the call that waits.
    const struct {
        const char* what;
        std::function<void()> happens, waits;
    } cases[] = {
        {"a stored multi", lose, [&] { EXPECT_EQ(editor().sendStoreCommandAndWait(5), E_FAIL); }},
        {"a voice", lose, [&] { editor().sendPartVoiceSelect(2, 63, 3, 17, true, false); }},
        {"a voice of the other mode", changeMode,
         [&] { editor().sendPartVoiceSelect(2, 63, 3, 17, true, false); }},
        {"a transfer", lose,
         [&] {
             EXPECT_LT(synchronise(*editor().dataSyncManager(), {Manager::Current}, FromInstrument), 100);
             EXPECT_EQ(lastError, Bulk::Error::General);
         }},
    };
    for (const auto& [what, happens, waits] : cases) {
        SCOPED_TRACE(what);
        // Short times get the editor online quickly. The full ones come back below, so a wait that
        // runs to its end would exceed the two seconds.
        shortenWaitingTimes(10);
        editor().set(kEditorState::kMode, MultiMode);
        ASSERT_TRUE(goesOnline());
        shortenWaitingTimes(1);
        instrument.disturb(SoftwareInstrument::Fault::Silent);
        // Runs within the event loop of the waiting call, 100 milliseconds after it began, or
        // never if that call processes no events.
        QTimer::singleShot(100, happens);
        const auto start = std::chrono::steady_clock::now();
        waits();
        EXPECT_LT(std::chrono::steady_clock::now() - start, 2s);
        instrument.disturb(SoftwareInstrument::Fault::None);
    }
}

TEST_F(Synchronisation, OnlyQuestionsCanBeAnsweredWhileTheInstrumentStores) {
    ASSERT_TRUE(goesOnline());
    instrument.disturb(SoftwareInstrument::Fault::Silent);
    // Nothing is answered, so the store waits until its time is up. That must be short, yet longer
    // than the 50 milliseconds until the clicks.
    shortenWaitingTimes(50);
    QPushButton control;
    QMessageBox question;
    QPushButton* const answer = question.addButton(QMessageBox::Yes);
    QSignalSpy clicked(&control, &QPushButton::clicked), answered(answer, &QPushButton::clicked);
    // Clicks on both buttons while the store waits. The click on the plain one has to be
    // swallowed, and the one in the message box must get through.
    QTimer::singleShot(50, [&] {
        for (QWidget* button : {&control, answer}) QTest::mouseClick(button, Qt::LeftButton);
    });
    EXPECT_EQ(editor().sendStoreCommandAndWait(5), E_FAIL);
    EXPECT_EQ(clicked.size(), 0);
    EXPECT_EQ(answered.size(), 1);
}

// Whatever it does or waits for just then, for as long as users wait. A program ends its event loops first; a
// host may release the console within any of them.
TEST_F(Synchronisation, TheEditorQuitsAtOnce) {
    // Each activity is begun and then interrupted at a random moment. The number of answers lets
    // the synchronisation come some way before the instrument goes silent.
    const struct {
        const char* what;
        int mostAnswers; // that the instrument still gives
        std::function<void()> begin;
    } activities[] = {
        {"synchronises", 100,
         [&] {
             editor().autoSyncManager()->groupEnabled.fill(true);
             EXPECT_TRUE(editor().autoSyncManager()->start());
         }},
        {"sends a voice", 0,
         [&] {
             QByteArray voice;
             editor().getContentData(voice, 3, 17);
             editor().setContentData("Mine", voice, 8, 3);
             editor().startBulkSender();
         }},
        {"stores", 0, [&] { editor().sendStoreCommandAndWait(5); }},
        {"selects a voice", 0, [&] { editor().sendPartVoiceSelect(2, 63, 3, 17, true, false); }},
        {"stores a voice", 0, [&] { editor().selectPartVoice(2, 8, 3); }},
    };
    // The host goes first, since it was built on the console. A second call finds both empty and
    // does nothing.
    const auto close = [&] {
        host.reset();
        console.reset();
    };
    std::mt19937 random(std::random_device{}());
    for (const auto& [what, mostAnswers, begin] : activities) {
        // A program leaves its event loop and closes afterwards. A host closes within the loop,
        // while the activity's functions are still on the stack.
        for (const bool isProgram : {true, false}) {
            shortenWaitingTimes(10);
            ASSERT_TRUE(goesOnline());
            shortenWaitingTimes(1);
            // The remainder runs from 0 to mostAnswers. With 0, the instrument is silent from the
            // start, so the activity certainly waits.
            instrument.disturb(SoftwareInstrument::Fault::Silent,
                               static_cast<int>(random() % (mostAnswers + 1)));
            const int delay = 1 + static_cast<int>(random() % 700);
            SCOPED_TRACE(testing::Message()
                         << what << " after " << delay << " ms, " << (isProgram ? "program" : "host"));
            std::chrono::steady_clock::time_point start;
            // Begun from within the loop, so that the activity's own waiting is nested in it, as
            // it would be in an application.
            QTimer::singleShot(0, begin);
            // Fires while the activity waits. The clock starts here, so only the way out is
            // measured and not the activity.
            QTimer::singleShot(delay, [&] {
                start = std::chrono::steady_clock::now();
                if (!isProgram) close();
                QCoreApplication::exit();
            });
            QCoreApplication::exec();
            close();
            // The waiting times have their full length, so an editor that waited for the
            // instrument would take longer.
            EXPECT_LT(std::chrono::steady_clock::now() - start, 1s);

            instrument.disturb(SoftwareInstrument::Fault::None);
            // The next pass needs a new console, and plugging in creates the host that was closed
            // too.
            console.emplace();
            setPlugged(true);
        }
    }
}

// The host's program, which shows its user what happens.
class Host final : public IMPClientProgressHandler {
public:
    // A later report with the same text replaces the earlier one, so the map holds how far each
    // step came.
    void progress(std::uint32_t, int done, int, const QString& text) override { told[text] = done; }
    // Counts failures alone. A recall that ends well leaves 0.
    void end(std::uint32_t, HRESULT result) override { failures += failed(result); }

    std::map<QString, int> told; // the last percentage with each text
    int failures = 0;
};

TEST_F(Synchronisation, TheHostBringsBackTheStateOfItsProject) {
    using namespace testing;
    ASSERT_TRUE(goesOnline());
    // The recall blocks its caller, so it runs on a thread of its own while this one processes the
    // events that the synchronisation needs.
    const auto recall = [&](
                            Host& program, std::function<void()> meanwhile = [] {}) {
        std::atomic<bool> ended = false;
        std::thread caller([&] {
            EXPECT_EQ(editor().MAPI_totalRecall(nullptr, false, 0, &program, nullptr), S_OK);
            ended = true;
        });
        // Waits until the recall has made the editor busy, so that what happens meanwhile really
        // falls into it. One that is refused may have ended already.
        EXPECT_TRUE(QTest::qWaitFor([&] { return !editor().isReady() || ended; }));
        meanwhile();
        // The thread is joined after its end was seen. Joining at once would stop the events, and
        // the recall with them.
        EXPECT_TRUE(QTest::qWaitFor([&] { return ended.load(); }, 20000));
        caller.join();
    };
    for (const int number : {Preferences::synchronisesCurrent, Preferences::synchronisesMaster})
        host->preferences.setValue(number, 1);
    // The current program now comes to the editor while the global settings go to the instrument,
    // which is why the two texts below point in opposite directions.
    host->preferences.setValue(Preferences::currentToEditor, 1);

    Host complete, busy, canceled, unplugged;
    // The second recall begins while the first is running. It must be refused with one message and
    // must not disturb the first.
    recall(complete, [&] { recall(busy); });
    EXPECT_THAT(complete.told, AllOf(Contains(Pair("Synchronizing Global : PC > Sonorak", Lt(100))),
                                     Contains(Pair("Synchronizing Current Mix : Sonorak > PC", Lt(100))),
                                     Contains(Pair("Complete", 100))));
    EXPECT_EQ(complete.failures, 0);
    EXPECT_THAT(busy.told, ElementsAre(Pair("Sync Error - Busy", 0)));
    EXPECT_EQ(busy.failures, 1);

    // Canceled from this thread while the other one waits. The failure is told once, and the
    // editor must be ready again.
    recall(canceled, [&] { editor().MAPI_cancelRecall(); });
    EXPECT_EQ(canceled.told.count("Canceled"), 1u);
    EXPECT_EQ(canceled.failures, 1);
    EXPECT_TRUE(editor().isReady());

    setPlugged(false);
    editor().MAPI_setPortsFromPreferences();
    // The call itself still returns S_OK. That there is no instrument is told to the handler
    // alone, as one failure with its text.
    EXPECT_EQ(editor().MAPI_totalRecall(nullptr, false, 0, &unplugged, nullptr), S_OK);
    EXPECT_THAT(unplugged.told, ElementsAre(Pair("Sync Error", 0)));
    EXPECT_EQ(unplugged.failures, 1);
}

} // namespace
