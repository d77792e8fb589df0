/*
 * Checks the MIDI bytes that a KeyPlayer sends for keys going down and up. The fixture collects
 * what reaches the scripted driver, and heard() hands it over as hexadecimal text.
 */
#include "addons/keyplayer.h"
#include "console/parameternames.h"
#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/preferences.h"
#include "host/transport/scriptedmididriver.h"

#include <QTest>

#include <gtest/gtest.h>

namespace {

class KeyPlayerTest : public testing::Test {
protected:
    KeyPlayerTest() {
        QStringList ports;
        for (int port = 1; port <= 5; ++port) ports += QStringLiteral("VELTRIX Sonorak Port%1").arg(port);
        for (const bool output : {false, true}) driver.setPorts(output, ports);
        host.emplace(*console, driver);
        console->set(kEditorState::kMode, EditorMode::Multi);
        // Channel 4 differs from the part's own number, so 94 in the expected bytes shows that the
        // channel was looked up.
        console->set(kMultiPartParam8::kReceiveChannel.at(2), 4);
        console->set(kEditorState::kSelectPart, 2);
    }
    // What went out since the last time, once as much has come.
    QByteArray heard(int bytes) {
        // The lock is held just while looking at the size, so the driver can append between two
        // looks.
        EXPECT_TRUE(QTest::qWaitFor([&] {
            const std::lock_guard guard(lock);
            return sent.size() >= bytes;
        }));
        const std::lock_guard guard(lock);
        return std::exchange(sent, {}).toHex(' ');
    }

    std::mutex lock;
    QByteArray sent;
    ScriptedMidiDriver driver{[this](const QString&, std::span<const std::uint8_t> message) {
        const std::lock_guard guard(lock);
        if (message[0] < 0xF0) sent.append(reinterpret_cast<const char*>(message.data()), message.size());
    }};
    Console console;
    std::optional<TestHost> host;
};

TEST_F(KeyPlayerTest, EndsEachNoteWhereItBegan) {
    {
        KeyPlayer player(*console);
        player.keyOn(60, 100);
        console->set(kEditorState::kSelectPart, 3);
        player.keyOff(60, 0);
        // The key goes up after part 3 was selected, yet its note ends on channel 4, where it
        // began.
        EXPECT_EQ(heard(6), "94 3c 64 84 3c 00");

        player.keyOn(62, 0);
        player.keyOn(64, 90);
        EXPECT_EQ(heard(9), "93 3e 01 83 3e 5a 93 40 5a") << "one at a time, and none is silent";
        console->set(kEditorState::kMode, EditorMode::Voice);
    }
    // The block has destroyed the player by now, with key 64 (0x40) still down.
    EXPECT_EQ(heard(3), "83 40 00") << "nothing plays on without its keys";
}

TEST_F(KeyPlayerTest, PlaysWithTheVelocityThatTheUserPrefers) {
    host->preferences.setValue(Preferences::velocityIsFixed, 1);
    host->preferences.setValue(Preferences::fixedVelocity, 80);
    KeyPlayer player(*console);
    player.keyOn(60, 20);
    // 0x50 is the fixed 80, not the 20 that was played.
    EXPECT_EQ(heard(3), "94 3c 50");
}

} // namespace
