#include "host/transport/mididriver.h"

#include <rtmidi/RtMidi.h>

#include <QCoreApplication>
#include <QProcess>

#include <gtest/gtest.h>

#include <condition_variable>
#include <iostream>
#include <mutex>

namespace {

using Bytes = std::vector<std::uint8_t>;

constexpr const char* partnerName = "Sonorak test partner";

// The other program: this one, started once more. It sends back what it gets until its input ends.
TEST(SystemMidiDriver, DISABLED_Partner) {
    RtMidiOut output(RtMidi::UNSPECIFIED, partnerName);
    output.openVirtualPort("out");
    RtMidiIn input(RtMidi::UNSPECIFIED, partnerName);
    input.ignoreTypes(false);
    input.setCallback(
        [](double, Bytes* message, void* output) { static_cast<RtMidiOut*>(output)->sendMessage(message); },
        &output);
    input.openVirtualPort("in");
    std::cout << "ready" << std::endl;
    std::string line;
    while (std::getline(std::cin, line)) {
    }
}

TEST(SystemMidiDriver, ExchangesALongMessageWithAnotherProgram) {
    const auto driver = systemMidiDriver();
    if (driver->portNames(true).isEmpty()) GTEST_SKIP() << "This machine has no MIDI ports.";

    QProcess partner;
    partner.start(QCoreApplication::applicationFilePath(),
                  {"--gtest_filter=*Partner", "--gtest_also_run_disabled_tests"});
    while (!partner.readAllStandardOutput().contains("ready")) ASSERT_TRUE(partner.waitForReadyRead());

    std::mutex lock;
    std::condition_variable arrived;
    Bytes answer;
    const auto input = driver->openInput(QString(partnerName) + ":out", [&](auto bytes) {
        const std::lock_guard guard(lock);
        answer.insert(answer.end(), bytes.begin(), bytes.end());
        arrived.notify_one();
    });
    const auto output = driver->openOutput(QString(partnerName) + ":in");
    ASSERT_TRUE(input && output);

    Bytes message(3000, 0x55);
    message.front() = 0xF0;
    message.back() = 0xF7;
    EXPECT_TRUE(output->send(message));
    std::unique_lock guard(lock);
    arrived.wait_for(guard, std::chrono::seconds(30), [&] { return answer.size() >= message.size(); });
    EXPECT_EQ(answer, message);
    partner.closeWriteChannel();
    partner.waitForFinished();
}

} // namespace
