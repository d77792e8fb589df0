// What the ports of this computer carry. It takes a kernel with MIDI; tools/alsa-test emulates one, with an
// instrument on a USB cable.

#include "host/transport/mididriver.h"

#include <alsa/asoundlib.h>

#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <thread>

namespace {

using namespace std::chrono_literals;
using Bytes = std::vector<std::uint8_t>;

// Builds a message whose data bytes depend on both position and length, so that a lost, doubled or
// misplaced piece shows in a comparison. The length must be at least 2, for the F0 and the F7.
Bytes systemExclusive(std::size_t length) {
    Bytes message(length);
    // The mask keeps data below 0x80, where status bytes begin. For a length of 9 the bytes
    // between the ends are 16, 23, 30, 37, 44, 51 and 58.
    for (std::size_t i = 0; i < length; ++i) message[i] = (i * 7 + length) & 0x7F;
    message.front() = 0xF0;
    message.back() = 0xF7;
    return message;
}

// Collects what comes in at one end, on whatever thread.
class Arrivals {
public:
    void add(std::span<const std::uint8_t> bytes) {
        const std::lock_guard lock(m_lock);
        m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
        m_total += bytes.size();
        m_changed.notify_one();
    }
    // Counts on when take empties m_bytes, so a sender can measure progress against it. It is
    // atomic because it is read without the lock.
    std::size_t total() const { return m_total; }
    // Waits for this many bytes, as long as more keep coming.
    Bytes take(std::size_t size) {
        std::unique_lock lock(m_lock);
        // Each round gives the sender five more seconds, and only a round that brings nothing ends
        // the wait. With 5 of 9 bytes there and no more to come, the first round sees 5 instead of
        // 0, the second sees 5 again and stops.
        for (std::size_t before = 0; m_bytes.size() < size; before = m_bytes.size()) {
            m_changed.wait_for(lock, 5s, [&] { return m_bytes.size() >= size; });
            if (m_bytes.size() == before) break;
        }
        // Hands out everything, also more than was asked for, so that surplus bytes make the
        // caller's comparison fail.
        return std::exchange(m_bytes, {});
    }

private:
    std::mutex m_lock;
    std::condition_variable m_changed;
    Bytes m_bytes;
    std::atomic<std::size_t> m_total = 0;
};

// Sends notes and System Exclusive of all lengths, one by one and then without a pause.
void exchange(const std::function<void(const Bytes&)>& send, Arrivals& arrivals) {
    std::vector<Bytes> messages;
    for (const std::size_t length : {9, 255, 256, 257, 2572, 4096, 13000}) {
        messages.push_back({0x93, 60, static_cast<std::uint8_t>(length & 0x7F)});
        messages.push_back(systemExclusive(length));
    }
    Bytes all;
    for (const Bytes& message : messages) {
        send(message);
        // A failure leaves only this function; the test that called it goes on.
        ASSERT_TRUE(arrivals.take(message.size()) == message) << message.size();
    }
    // Now nothing waits between messages. The 14 from above and 100 more make 277,666 bytes, which
    // the sending side has to hold back as the reader requires.
    messages.insert(messages.end(), 100, systemExclusive(2572));
    for (const Bytes& message : messages) {
        send(message);
        all.insert(all.end(), message.begin(), message.end());
    }
    const auto arrived = arrivals.take(all.size());
    EXPECT_EQ(arrived.size(), all.size());
    EXPECT_TRUE(arrived == all);
}

// On a slow machine a port may not open soon. A host tries again, too.
std::unique_ptr<MidiOutput> openOutput(MidiDriver& driver, const QString& name) {
    std::unique_ptr<MidiOutput> output;
    for (int i = 0; i < 100 && !(output = driver.openOutput(name)); ++i) std::this_thread::sleep_for(100ms);
    return output;
}

class SystemMidiDriver : public testing::Test {
protected:
    void SetUp() override {
        if (driver->portNames(true).isEmpty()) GTEST_SKIP() << "This machine has no MIDI ports.";
    }

    const std::unique_ptr<MidiDriver> driver = systemMidiDriver();
    Arrivals arrivals; // in the editor
};

// Another program that reads slowly, and keeps no more than it must.
class Program {
public:
    // It may listen at a port of another client.
    explicit Program(int client = 0) {
        // Without blocking, reading an empty queue returns an error at once, and the thread can
        // look at m_done.
        snd_seq_open(&m_client, "default", SND_SEQ_OPEN_DUPLEX, SND_SEQ_NONBLOCK);
        snd_seq_set_client_name(m_client, "Recorder");
        snd_seq_create_simple_port(m_client, "in", SND_SEQ_PORT_CAP_WRITE | SND_SEQ_PORT_CAP_SUBS_WRITE,
                                   SND_SEQ_PORT_TYPE_APPLICATION);
        if (client) snd_seq_connect_from(m_client, 0, client, 0);
        m_thread = std::thread([this] { run(); });
    }
    ~Program() {
        // The thread has to be gone before its client is closed. It need not be woken from hangs,
        // which only skips the reading.
        m_done = true;
        m_thread.join();
        snd_seq_close(m_client);
    }

    Arrivals arrivals;
    std::atomic<bool> hangs = false;

private:
    void run() {
        snd_midi_event_t* decoder = nullptr;
        snd_midi_event_new(0, &decoder);
        // Each note keeps its status byte; with running status, a second one on the same channel
        // could come without it and would not equal what was sent.
        snd_midi_event_no_status(decoder, 1);
        // The pause after each emptied queue is what makes this reader slow.
        for (Bytes bytes(4096); !m_done; std::this_thread::sleep_for(2ms)) {
            snd_seq_event_t* event = nullptr;
            while (!hangs && snd_seq_event_input(m_client, &event) >= 0) {
                // An event that is no MIDI message, such as the notice of a subscription, gives a
                // negative length and is left out.
                const auto length = snd_midi_event_decode(decoder, bytes.data(), 4096, event);
                if (length > 0) arrivals.add(std::span(bytes).first(static_cast<std::size_t>(length)));
            }
        }
        snd_midi_event_free(decoder);
    }

    snd_seq_t* m_client = nullptr;
    std::atomic<bool> m_done = false;
    std::thread m_thread;
};

TEST_F(SystemMidiDriver, SendsNoFasterThanAProgramReads) {
    // Optional, so that the program can vanish while the output to it is still open.
    std::optional<Program> program(std::in_place);
    const auto output = openOutput(*driver, "Recorder:in");
    ASSERT_TRUE(output);
    exchange([&](const Bytes& message) { EXPECT_TRUE(output->send(message)); }, program->arrivals);
    program.reset();
    EXPECT_FALSE(output->send(systemExclusive(9)));
}

TEST_F(SystemMidiDriver, ClosesAPortAtOnceAndStillSendsWhatWaits) {
    Program program;
    program.hangs = true;
    auto output = openOutput(*driver, "Recorder:in");
    ASSERT_TRUE(output);
    Bytes all;
    for (int i = 0; i < 10; ++i) {
        const Bytes message = systemExclusive(2572);
        EXPECT_TRUE(output->send(message));
        all.insert(all.end(), message.begin(), message.end());
    }
    const auto start = std::chrono::steady_clock::now();
    // Closing may not wait for the reader, but what send has accepted must still go out.
    output.reset();
    EXPECT_LT(std::chrono::steady_clock::now() - start, 1s);
    EXPECT_FALSE(driver->openOutput("Recorder:in")) << "the rest of a dump may not fall into others";
    EXPECT_TRUE(driver->isBusy("Recorder:in", true));
    program.hangs = false;
    EXPECT_TRUE(program.arrivals.take(all.size()) == all);
}

TEST_F(SystemMidiDriver, DeliversWhatWasSentRightBeforeTheProgramEnds) {
    Program program;
    const Bytes message = systemExclusive(50000);
    // The child has only the thread that called fork, so its copy of the program doesn't read; the
    // recorder runs in the parent.
    const pid_t editor = fork();
    if (editor == 0) {
        auto own = systemMidiDriver();
        openOutput(*own, "Recorder:in")->send(message);
        own.reset();
        // Ends without destructors: the copy of program would join a thread that doesn't exist
        // here. That is why the driver is reset by hand above.
        _exit(0);
    }
    waitpid(editor, nullptr, 0);
    EXPECT_TRUE(program.arrivals.take(message.size()) == message);
}

TEST_F(SystemMidiDriver, SendsAsACableDoesWhereNobodyTellsTheRoom) {
    constexpr int through = 14;
    const QString name = "Midi Through Port-0";
    if (!driver->portNames(true).contains(name)) GTEST_SKIP() << "This machine has no such port.";
    Program program(through);
    const auto output = openOutput(*driver, name);
    ASSERT_TRUE(output);
    Bytes all;
    // 30 messages of 460 bytes are 13,800. At the 3,125 bytes a second of a MIDI cable that takes
    // about 4.4 seconds, and take goes on waiting while more comes.
    for (int i = 0; i < 30; ++i) {
        const Bytes message = systemExclusive(460);
        EXPECT_TRUE(output->send(message));
        all.insert(all.end(), message.begin(), message.end());
    }
    EXPECT_TRUE(program.arrivals.take(all.size()) == all);
}

TEST_F(SystemMidiDriver, AnOutputBelongsToTheEditorThatCameFirst) {
    Program program;
    int connected[2];
    ASSERT_EQ(pipe(connected), 0);
    const pid_t first = fork();
    if (first == 0) {
        // The driver is a temporary and ends with this statement; the output has to hold the port
        // without it.
        const auto output = openOutput(*systemMidiDriver(), "Recorder:in");
        write(connected[1], "", 1);
        pause();
    }
    // With its own end closed, read returns 0 instead of waiting for ever if the child ends early.
    close(connected[1]);
    char byte;
    ASSERT_EQ(read(connected[0], &byte, 1), 1);
    // A port that another process holds can be opened, but the output says that it is taken.
    EXPECT_TRUE(openOutput(*driver, "Recorder:in")->isTaken());
    const auto isBusy = [&] { return driver->isBusy("Recorder:in", true); };
    EXPECT_TRUE(isBusy());

    // SIGKILL leaves the child no chance to tidy up, so its claim has to vanish with the process.
    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
    for (int i = 0; i < 100 && isBusy(); ++i) std::this_thread::sleep_for(10ms);
    const auto output = openOutput(*driver, "Recorder:in"), second = openOutput(*driver, "Recorder:in");
    ASSERT_TRUE(output && second);
    EXPECT_FALSE(output->isTaken());
    EXPECT_FALSE(second->isTaken()) << "the same process may have it twice";
}

// The other end of the USB cable.
class Instrument {
public:
    Instrument() {
        snd_rawmidi_open(&m_input, nullptr, "hw:0,0", SND_RAWMIDI_NONBLOCK);
        snd_rawmidi_open(nullptr, &m_output, "hw:0,0", 0);
        snd_rawmidi_params_t* large;
        snd_rawmidi_params_alloca(&large);
        snd_rawmidi_params_current(m_input, large);
        // 1,048,576 bytes hold the 277,666 of a whole exchange, even if the thread falls behind.
        snd_rawmidi_params_set_buffer_size(m_input, large, 1 << 20);
        snd_rawmidi_params(m_input, large);
        snd_rawmidi_read(m_input, nullptr, 0); // from now on, nothing is left out
        m_thread = std::thread([this] { run(); });
    }
    ~Instrument() {
        m_done = true;
        m_thread.join();
        snd_rawmidi_close(m_input);
        snd_rawmidi_close(m_output);
    }
    // The kernel keeps 4,096 bytes of what comes in, and reads from a real cable faster than that fills them.
    // Here it gets no more before it has read all but the last 300, which may wait for others.
    void send(const Bytes& message, const Arrivals& editor) {
        // Goes in pieces of at most 2,000 bytes. With nothing there before, the first one waits
        // until 1,700 have arrived; one of up to 300 is not waited for. After about two seconds it
        // goes on regardless.
        for (std::span<const std::uint8_t> rest = message; !rest.empty();) {
            const auto piece = rest.first(std::min<std::size_t>(rest.size(), 2000));
            const auto arrived = editor.total() + piece.size();
            snd_rawmidi_write(m_output, piece.data(), piece.size());
            for (int i = 0; i < 2000 && editor.total() + 300 < arrived; ++i) std::this_thread::sleep_for(1ms);
            rest = rest.subspan(piece.size());
        }
    }

    static void plugIn(bool isIn) {
        const auto controller = std::filesystem::directory_iterator("/sys/class/udc")->path().filename();
        std::ofstream(gadget) << (isIn ? controller.string() : "") << std::endl;
    }
    static constexpr const char* gadget = "/sys/kernel/config/usb_gadget/instrument/UDC";

    Arrivals arrivals;

private:
    void run() {
        for (Bytes bytes(4096); !m_done; std::this_thread::sleep_for(1ms))
            for (ssize_t length; (length = snd_rawmidi_read(m_input, bytes.data(), bytes.size())) > 0;)
                arrivals.add(std::span(bytes).first(static_cast<std::size_t>(length)));
    }

    snd_rawmidi_t* m_input = nullptr;
    snd_rawmidi_t* m_output = nullptr;
    std::atomic<bool> m_done = false;
    std::thread m_thread;
};

TEST_F(SystemMidiDriver, ExchangesAllWithAnInstrumentThatIsUnpluggedInBetween) {
    if (!std::filesystem::exists(Instrument::gadget)) GTEST_SKIP() << "No instrument is emulated here.";
    const QString name = "VELTRIX Sonorak 6 Port1";
    const auto waitUntil = [](const std::function<bool()>& condition) {
        for (int i = 0; i < 300 && !condition(); ++i) std::this_thread::sleep_for(100ms);
        EXPECT_TRUE(condition());
    };
    for (const char* round : {"plugged in", "plugged in again"}) {
        SCOPED_TRACE(round);
        waitUntil([&] { return driver->portNames(true).contains(name); });
        const auto input = driver->openInput(name, [&](auto bytes) { arrivals.add(bytes); });
        const auto output = openOutput(*driver, name);
        ASSERT_TRUE(input && output);
        {
            // This block ends the instrument's thread and closes its devices before the cable is
            // pulled.
            Instrument instrument;
            exchange([&](const Bytes& message) { EXPECT_TRUE(output->send(message)); }, instrument.arrivals);
            exchange([&](const Bytes& message) { instrument.send(message, arrivals); }, arrivals);
        }
        Instrument::plugIn(false);
        waitUntil([&] { return !input->isConnected() && !output->isConnected(); });
        EXPECT_FALSE(output->send(systemExclusive(9)));
        EXPECT_FALSE(driver->openOutput(name));
        Instrument::plugIn(true);
    }
}

} // namespace
