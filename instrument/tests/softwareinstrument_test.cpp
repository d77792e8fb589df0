/*
 * Tests the software instrument from a computer's side, over a cable and over the system's own
 * MIDI ports. Messages are written as hexadecimal text, and what comes back is collected on
 * another thread, under a lock, and compared as text again. The fixture gives each test a new
 * cable and computer, so what a message changes lasts through one test and not beyond it. The
 * third byte of a message tells a change (10), a request (20 or 30) and a command (40) apart.
 */
#include "instrument/instrumentcable.h"
#include "instrument/virtualports.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <sstream>
#include <thread>

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Fault = SoftwareInstrument::Fault;
using Message = std::vector<std::uint8_t>;

Message bytesOf(const std::string& text) {
    Message bytes;
    std::istringstream stream(text);
    for (unsigned byte; stream >> std::hex >> byte;) bytes.push_back(static_cast<std::uint8_t>(byte));
    return bytes;
}

std::string textOf(std::span<const std::uint8_t> bytes) {
    std::string text;
    for (const auto byte : bytes) {
        char digits[4];
        std::snprintf(digits, sizeof digits, text.empty() ? "%02X" : " %02X", byte);
        text += digits;
    }
    return text;
}

// What stands between "F0 7D 10 7F 0D" and "F7".
std::string change(const std::string& parameter) {
    return "F0 7D 10 7F 0D " + parameter + " F7";
}

// A computer that has opened two ports of an instrument.
class Computer {
public:
    // Port names count from 1, so Port1 is NotePort 0 and Port4 is SystemExclusivePort 3. Both
    // inputs fill one list, in the order in which messages arrive.
    Computer(SoftwareInstrument& instrument, MidiDriver& driver, const QString& name = "VELTRIX Sonorak Port")
        : m_instrument(instrument),
          m_notes(driver.openInput(name + '1', [this](auto bytes) { hear(bytes); })),
          m_input(driver.openInput(name + '4', [this](auto bytes) { hear(bytes); })),
          m_output(driver.openOutput(name + '4')) {}

    bool send(const Message& message) { return m_output->send(message); }
    // What comes back until the instrument has done all it was told.
    std::vector<std::string> ask(const Message& message) {
        send(message);
        return heard();
    }
    std::vector<std::string> ask(const std::string& message) { return ask(bytesOf(message)); }
    std::vector<std::string> operate(const std::string& bytes) {
        m_instrument.operate(bytesOf(bytes));
        return heard();
    }
    // finish() waits for the instrument, not for a system's MIDI ports, so the test over those
    // uses wait() instead.
    std::vector<std::string> heard() {
        m_instrument.finish();
        const std::lock_guard lock(m_lock);
        return std::exchange(m_heard, {});
    }
    // The next message that comes back over a real system, within a few seconds.
    std::string wait() {
        std::unique_lock lock(m_lock);
        // After ten seconds without a message the result is empty, which equals no expected
        // message.
        if (!m_changed.wait_for(lock, 10s, [&] { return !m_heard.empty(); })) return {};
        const auto first = m_heard.front();
        m_heard.erase(m_heard.begin());
        return first;
    }

private:
    void hear(std::span<const std::uint8_t> bytes) {
        const std::lock_guard lock(m_lock);
        m_heard.push_back(textOf(bytes));
        m_changed.notify_all();
    }

    SoftwareInstrument& m_instrument;
    std::mutex m_lock;
    std::condition_variable m_changed;
    std::vector<std::string> m_heard;
    std::unique_ptr<MidiInput> m_notes, m_input;
    std::unique_ptr<MidiOutput> m_output;
};

const std::string drumVoice = "F0 7D 20 7F 0D 0C 28 05 F7"; // a request

// The dump of a stored voice as one of the next program.
Message toNextProgram(Message dump) {
    // The address stands two bytes later in a dump than in its request, so the program is byte 9
    // instead of 7. The checksum balances the sum in seven bits: one more in the address takes one
    // from it, and 00 becomes 7F.
    dump[9] += 1;
    auto& checksum = dump[dump.size() - 2];
    checksum = (checksum - 1) & 0x7F;
    return dump;
}

class Instrument : public testing::Test {
protected:
    // What the instrument answers for these parameters of one byte.
    std::string values(const std::vector<std::string>& addresses) {
        // The value follows five bytes of header and three of address, so it is byte 8. An address
        // without an answer adds nothing, which makes the text shorter than expected.
        Message values;
        for (const auto& address : addresses)
            for (const auto& answer : computer.ask("F0 7D 30 7F 0D " + address + " F7"))
                values.push_back(bytesOf(answer).at(8));
        return textOf(values);
    }

    InstrumentCable cable;
    // Declared after the cable, so its ports are closed before the cable goes.
    Computer computer{cable.instrument(), *cable.driver()};
};

} // namespace

// The cases share one instrument and build on those before them, so their order counts. For 37 02
// 0C, a command sets 50 and is reported, a change to 51 isn't, a request then answers 51, and
// loading multi 03 brings 40. The change to 52 is lost likewise when multi 03 is selected again.
TEST_F(Instrument, AnswersRequestsAndReportsWhatCommandsDo) {
    const struct {
        const char* message;
        std::vector<std::string> answers;
    } cases[] = {
        {"F0 7E 00 06 01 F7", {"F0 7E 7F 06 02 7D 00 41 3C 06 00 00 00 7F F7"}},
        {"F0 7D 30 7F 0D 70 00 06 F7", {change("70 00 06 00")}},
        {"F0 7D 31 7F 0D 70 00 06 F7", {}}, // another device
        {"F0 7D 30 7F 0D 0A 00 01 F7", {change("0A 00 01 05")}},
        // Parameters: what a command changes is reported, and an editor's own change isn't.
        {"F0 7D 40 7F 0D 37 02 0C 50 F7", {change("37 02 0C 50")}},
        {"F0 7D 10 7F 0D 37 02 0C 51 F7", {}},
        {"F0 7D 30 7F 0D 37 02 0C F7", {change("37 02 0C 51")}},
        {"F0 7D 10 7F 0D 0D 00 00 02 F7", {}}, // without an answer, as editors would answer that
        {"F0 7D 30 7F 0D 0D 00 00 F7", {change("0D 00 00 02")}},
        // Another multi, and the same again without what was edited.
        {"F0 7D 40 7F 0D 64 04 00 03 F7", {change("64 04 00 03"), change("70 00 04")}},
        {"F0 7D 30 7F 0D 37 02 0C F7", {change("37 02 0C 40")}},
        {"F0 7D 10 7F 0D 37 02 0C 52 F7", {}},
        {"F0 7D 10 7F 0D 64 04 00 03 F7", {change("70 00 04")}},
        {"F0 7D 30 7F 0D 37 02 0C F7", {change("37 02 0C 40")}},
        // Stored elsewhere, and back to the one that was selected before.
        {"F0 7D 40 7F 0D 70 00 09 05 F7", {change("70 00 09 05"), change("64 04 00 05")}},
        {"F0 7D 40 7F 0D 64 04 00 03 F7", {change("64 04 00 03"), change("70 00 04")}},
        // Modes, and the voice of voice mode.
        {"F0 7D 10 7F 0D 0A 00 01 00 F7", {change("0A 00 01 00"), change("70 06 00 00")}},
        {"F0 7D 10 7F 0D 0A 00 01 00 F7", {change("70 06 00 00")}},
        {"F0 7D 10 7F 0D 65 00 02 06 F7", {change("65 00 02 06")}},
        {"F0 7D 10 7F 0D 0A 00 01 05 F7", {change("0A 00 01 05"), change("70 06 00 05")}},
        // Damaged and foreign messages.
        {"F0 7D F7", {}},
        {"F0 7D 10 7F 0D 0A 00 01 F7", {}},
        {"F0 7D 10 7F 0D 64 04 00 F7", {}},
        {"F0 7D 00 7F 0D 00 01 0F 25 00 00 00 F7", {}},
        {"F0 43 10 F7", {}},
    };
    for (const auto& [message, answers] : cases) EXPECT_EQ(computer.ask(message), answers) << message;
}

// An editor's own change to 37 02 0C gets no report, but one at the panel does. The note comes
// back as plain bytes at the other port.
TEST_F(Instrument, IsPlayedAtItsPanel) {
    EXPECT_THAT(computer.operate("37 02 0C 4F"), ElementsAre(change("37 02 0C 4F")));
    EXPECT_THAT(computer.operate("90 3C 64"), ElementsAre("90 3C 64"));
    EXPECT_THAT(computer.operate("0A 00 01 00"), ElementsAre(change("0A 00 01 00"), change("70 06 00 00")));
}

// In 70 00 00 02 0A 05 the data name part 02, bank 0A and program 05, which the part then selects.
// Bank 28 leaves it as it was. In the mode that 0A 00 01 00 chooses, the voice is found at 65 00
// instead.
TEST_F(Instrument, SelectsAVoiceWhereItWasStored) {
    computer.operate("70 00 00 02 0A 05");
    EXPECT_EQ(values({"37 02 01", "37 02 02", "37 02 03"}), "3F 0A 05");
    computer.operate("70 00 00 02 28 06"); // a bank of drums
    EXPECT_EQ(values({"37 02 01", "37 02 02", "37 02 03"}), "3F 0A 05");
    computer.operate("0A 00 01 00");
    computer.operate("70 00 00 00 09 07");
    EXPECT_EQ(values({"65 00 00", "65 00 01", "65 00 02"}), "3F 09 07");
}

// Arpeggios take two bytes each from 38 02 38 on, so with 36 30 00 at 01 the second one, at 3A,
// counts. The voice stays until 37 02 1A is 01. Then 34 7B brings 3F 20 01, a change at 38 brings
// nothing, and 00 01 at 3A brings 3F 00 07.
TEST_F(Instrument, TakesTheVoiceOfAnArpeggioWhereAPartWantsIt) {
    const auto voice = [&] { return values({"37 02 01", "37 02 02", "37 02 03"}); };
    const auto before = voice();
    computer.operate("38 02 3A 34 7B"); // the second arpeggio is the last one that there is
    computer.operate("36 30 00 01");
    EXPECT_EQ(voice(), before);
    computer.operate("37 02 1A 01");
    // Also where an editor changes the arpeggio: it waits for the report.
    EXPECT_THAT(computer.ask("F0 7D 10 7F 0D 36 30 00 01 F7"), testing::Contains(change("37 02 03 01")));
    EXPECT_EQ(voice(), "3F 20 01");
    computer.operate("38 02 38 00 01"); // not the one that is played
    EXPECT_EQ(voice(), "3F 20 01");
    computer.operate("38 02 3A 00 01");
    EXPECT_EQ(voice(), "3F 00 07");
    EXPECT_EQ(values({"37 03 01", "37 03 02", "37 03 03"}), "3F 00 00") << "another part";
}

// As many steps as the meter of the effect has, up and down with what is played.
TEST_F(Instrument, SendsTheLevelsOfAMeterThatSomebodyWatches) {
    const struct {
        const char* type; // of the insertion effect for audio inputs
        int loudest;
    } cases[] = {{"36 03 00 08 00", 30}, {"36 03 00 0A 00", 7}, {"36 03 00 01 02", 0}};
    for (const auto& [type, loudest] : cases) {
        computer.operate(type);
        // This request makes somebody watch the meter; its own answer isn't put into levels.
        computer.ask("F0 7D 30 7F 0D 62 40 00 F7");
        std::vector<int> levels;
        const auto take = [&](const std::vector<std::string>& messages) {
            for (const auto& message : messages)
                if (message.starts_with("F0 7D 10 7F 0D 62 40 00 ")) levels.push_back(bytesOf(message).at(8));
        };
        const auto waitUntil = [&](auto reached) {
            // Waits up to about five seconds, 100 times 50 milliseconds, since levels come with
            // time and not as answers.
            for (int i = 0; i < 100 && !reached(); ++i) {
                std::this_thread::sleep_for(50ms);
                take(computer.heard());
            }
            return reached();
        };
        take(computer.operate("90 3C 7F"));
        // Something must arrive even where the loudest is 0, so there at least one zero has to be
        // sent.
        EXPECT_TRUE(waitUntil([&] { return !levels.empty() && std::ranges::max(levels) == loudest; }))
            << type;
        take(computer.operate("80 3C 00"));
        EXPECT_TRUE(waitUntil([&] { return !levels.empty() && levels.back() == 0; })) << type;
        EXPECT_LE(std::ranges::max(levels), loudest) << type;
    }
}

// Program 05 of the first instrument becomes program 06 of the second. The dump for 11 00 00 has
// no data, and its checksum 6F brings 11 to 80. The second then gives back program 06 just as it
// got it, while the first answers with another voice, so they don't share what they store.
TEST(Instruments, TakeStoredVoicesFromEachOther) {
    InstrumentCable cable(2);
    Computer first(cable.instrument(0), *cable.driver());
    Computer second(cable.instrument(1), *cable.driver(), "VELTRIX Sonorak 2 Port");
    const auto dump = first.ask(drumVoice);
    ASSERT_THAT(dump, SizeIs(1));
    EXPECT_GT(bytesOf(dump[0]).size(), 12000u);

    const std::string otherVoice = "F0 7D 20 7F 0D 0C 28 06 F7";
    const auto moved = toNextProgram(bytesOf(dump[0]));
    EXPECT_THAT(second.ask(moved), ElementsAre("F0 7D 60 02 F7"));
    EXPECT_THAT(second.ask("F0 7D 00 7F 0D 00 00 11 00 00 6F F7"), ElementsAre("F0 7D 60 02 F7"));
    EXPECT_THAT(second.ask(otherVoice), ElementsAre(textOf(moved)));
    EXPECT_NE(first.ask(otherVoice), second.ask(otherVoice));
}

// Runs where the system has MIDI.
TEST(VirtualPorts, CarryStoredVoicesInBothDirections) {
    const auto ports = VirtualPorts::open(SoftwareInstrument::PortSum);
    if (!ports) GTEST_SKIP() << "There is no MIDI system.";
    SoftwareInstrument instrument([&](int port, auto message) { ports->send(port, message); });
    ports->listen([&](int port, auto message) { instrument.receive(port, message); });
    Computer computer(instrument, *systemMidiDriver());
    // Programs 05 to 0E are read, and each is written to the one after it. Each answer is awaited
    // before the next message goes out, and a timeout ends the test, as an empty dump isn't longer
    // than 12000 bytes.
    for (int program = 5; program < 15; ++program) {
        auto request = bytesOf(drumVoice);
        request[7] = static_cast<std::uint8_t>(program);
        ASSERT_TRUE(computer.send(request));
        const auto dump = bytesOf(computer.wait());
        ASSERT_GT(dump.size(), 12000u);
        ASSERT_TRUE(computer.send(toNextProgram(dump)));
        ASSERT_EQ(computer.wait(), "F0 7D 60 02 F7");
    }
    instrument.operate(bytesOf("90 3C 64"));
    EXPECT_EQ(computer.wait(), "90 3C 64");
}

// Silent after 2 lets two of three answers through. Dropping after 1 passes the first, loses the
// second and passes the third. Garbling from the start changes the first answer and leaves the
// next two. Each call to disturb() begins the count anew.
TEST_F(Instrument, GoesWrongWhereATestWantsItTo) {
    const std::string request = "F0 7D 30 7F 0D 70 00 06 F7";
    const auto answer = change("70 00 06 00");
    const auto askThrice = [&] {
        std::vector<std::string> answers;
        for (int i = 0; i < 3; ++i) {
            const auto next = computer.ask(request);
            answers.insert(answers.end(), next.begin(), next.end());
        }
        return answers;
    };
    cable.instrument().disturb(Fault::Silent, 2);
    EXPECT_THAT(askThrice(), ElementsAre(answer, answer));
    cable.instrument().disturb(Fault::Dropping, 1);
    EXPECT_THAT(askThrice(), ElementsAre(answer, answer));
    cable.instrument().disturb(Fault::Garbling);
    EXPECT_THAT(askThrice(), ElementsAre(testing::Ne(answer), answer, answer));
    cable.instrument().disturb(Fault::None);
    EXPECT_THAT(askThrice(), ElementsAre(answer, answer, answer));

    cable.instrument().disturb(Fault::StuckMode);
    // The fault itself is no task; the one that finish() adds gives the worker a turn, in which
    // the mode changes first.
    EXPECT_THAT(computer.heard(), ElementsAre(change("70 06 00 01")));
    // The change to 05 is done, but the instrument falls back before its next task, so the request
    // finds 01.
    computer.ask("F0 7D 10 7F 0D 0A 00 01 05 F7");
    EXPECT_THAT(computer.ask("F0 7D 30 7F 0D 0A 00 01 F7"), testing::Contains(change("0A 00 01 01")));

    // Only the port names go; the instrument itself keeps running.
    cable.setPlugged(false);
    EXPECT_FALSE(computer.send(bytesOf(request)));
    EXPECT_THAT(cable.driver()->portNames(false), IsEmpty());
}
