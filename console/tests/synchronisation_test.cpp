// Editor and instrument are brought into step, whatever happens on the cable.

#include "console/csyncmanager.h"
#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "console/waitingtime.h"
#include "console/zentraqobject.h"
#include "instrument/instrumentcable.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

namespace {

class Synchronisation : public testing::Test {
protected:
    ~Synchronisation() override { shortenWaitingTimes(1); }

    bool isOnline() { return console->get(kEditorState::kOnline) == 2; }

    InstrumentCable cable;
    Console console;
    const TestHost host{*console, *cable.driver()};
};

TEST_F(Synchronisation, TheEditorGoesOnlineByItself) {
    EXPECT_TRUE(QTest::qWaitFor([&] { return isOnline(); }, 20000));
    EXPECT_TRUE(console->isReady());
}

} // namespace
