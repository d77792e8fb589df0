/*
 * Changes parameters from a second thread while the main thread turns a dial, sets a string and
 * runs the event loop. The main thread's own changes must show after each round, and the player's
 * last one at the end.
 */
#include "modelservice/tests/instrument.h"
#include "widgets/cdial.h"
#include "widgets/clabeldisplay.h"

#include <QCoreApplication>

#include <gtest/gtest.h>

#include <thread>

namespace {

// The whole way: an instrument that plays while the user works.
TEST(Widgets, FollowModelsThatAnotherThreadChanges) {
    InstrumentMemory memory;
    QWidget window;
    CDial followed(&window), turned(&window);
    followed.setNamedAddress("00kMaster/kVolume");
    turned.setNamedAddress("FEkEffect/kDepth");
    CLabelDisplay name(&window), depth(&window);
    name.setNamedAddress("00kMaster/kName");
    depth.setNamedAddress("FEkEffect/kDepth");
    memory.MAPI_assignServer(&window, 6);

    std::atomic<bool> played = false;
    std::thread player([&] {
        for (int i = 0; i < 2000; ++i) {
            // The last i is 1999, so the final value is 1 + 99 = 100, which the dial has to end
            // on.
            memory.set({1, 0, 1}, 1 + i % 100);
            // Stays within 0 to 5, apart from the 6 that the main thread checks.
            memory.set({2, static_cast<std::int16_t>(i % 6), 3}, i % 500);
        }
        played = true;
    });
    for (int turns = 1; !played || turns < 10; ++turns) {
        turned.setValue(turns % 3);
        memory.MAPI_setStringParam(1, 2, 0, QString::number(turns));
        QCoreApplication::processEvents();
        ASSERT_EQ(memory.get({2, 6, 2}), turns % 3);
        ASSERT_EQ(depth.text(), QStringList({"very light", "medium", "10"}).at(turns % 3));
        ASSERT_EQ(name.text(), QString::number(turns));
    }
    player.join();
    // Delivers what the player's last changes may have left waiting.
    QCoreApplication::processEvents();
    EXPECT_EQ(followed.value(), 100);
    QString path;
    memory.MAPI_getParamPath(2, 2, 6, path);
    EXPECT_EQ(path, "Synth - effect");
}

} // namespace
