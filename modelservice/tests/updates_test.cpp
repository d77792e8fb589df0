/*
 * Checks when, how often and in what order observers hear of changed values. The fixture puts
 * notifiers on a memory and collects what they announce as texts such as "kVolume=10"; take()
 * gives the texts told so far, takeLater() first lets the event loop run. Writes on the GUI thread
 * normally show up in take(), those made through elsewhere() in takeLater(). Two tests without the
 * fixture cover the thread of the QObject and a shutdown during writes.
 */
#include "host/memapi/csimplenotifier.h"
#include "host/memapi/tests/knob.h"
#include "modelservice/tests/instrument.h"

#include <QSignalSpy>
#include <QThread>

#include <gtest/gtest.h>

#include <thread>

namespace {

// Joins before it returns, so the writes are done but the GUI thread has not yet processed events.
void elsewhere(const std::function<void()>& action) {
    std::thread(action).join();
}

class Updates : public testing::Test {
protected:
    Updates() {
        for (const char* name :
             {"kMaster/kVolume", "kMaster/kTuning1", "kMaster/kTuning2", "kEditor/kPart"}) {
            auto* notifier = new CSimpleNotifier(&screen, name);
            notifier->setNamedAddress(QString("00") + name);
            notifier->setAlwaysUpdate(true);
            QObject::connect(notifier, &CSimpleNotifier::valueChanged, [this, name](int value) {
                told.append(QString("%1=%2").arg(QString(name).section('/', 1)).arg(value));
                if (whenTold) whenTold(told.last());
            });
        }
        memory.MAPI_assignServer(&screen, 0);
        // Drops whatever was told while the notifiers were being connected.
        told.clear();
    }
    QStringList take() { return std::exchange(told, {}); }
    QStringList takeLater() {
        QCoreApplication::processEvents();
        return take();
    }

    InstrumentMemory memory;
    QObject screen;
    QStringList told;
    std::function<void(const QString&)> whenTold;
};

const IMemAPI::TSingleBaseAddress volume{1, 0, 1}, tuning1{1, 0, 3}, tuning2{1, 0, 4}, part{3, 0, 1};

TEST_F(Updates, AreToldBeforeAWriteOnTheGuiThreadReturns) {
    memory.set(volume, 10);
    EXPECT_EQ(take(), QStringList{"kVolume=10"});
    memory.set(volume, 10);
    // 3 is the default of the part, so this changes nothing.
    memory.set(part, 3);
    EXPECT_EQ(take(), QStringList());
    // Limited to 15, so the second 99 finds 15 in place and is not told.
    memory.set(part, 99);
    memory.set(part, 99);
    EXPECT_EQ(take(), QStringList{"kPart=15"});
    EXPECT_EQ(takeLater(), QStringList());

    memory.MAPI_suspendNotifications(true);
    memory.set(volume, 11);
    EXPECT_EQ(take(), QStringList());
    // Suspended updates are put off to the event loop, not held until the suspension ends.
    EXPECT_EQ(takeLater(), QStringList{"kVolume=11"});
    memory.MAPI_suspendNotifications(false);
}

TEST_F(Updates, OfOtherThreadsAreToldOnceALeafInTheOrderOfTheLast) {
    elsewhere([&] {
        memory.set(volume, 10);
        memory.set(part, 4);
        memory.set(tuning1, 20);
        memory.set(part, 5);
        memory.set(volume, 30);
    });
    memory.set(tuning2, 40); // may not overtake the others
    EXPECT_EQ(take(), QStringList());
    // The volume's first entry moves to the end when it is written again. The part is an address,
    // not a leaf, so it keeps both entries, and each gives the value at the time of telling: 5
    // twice, not 4 and 5.
    EXPECT_EQ(takeLater(), (QStringList{"kPart=5", "kTuning1=20", "kPart=5", "kVolume=30", "kTuning2=40"}));
}

TEST_F(Updates, WaitWhileTheyAreDisabled) {
    EXPECT_EQ(memory.MAPI_setUpdatesEnabled(true), E_FAIL);
    memory.MAPI_setUpdatesEnabled(false);
    memory.set(volume, 10);
    elsewhere([&] { memory.set(tuning1, 20); });
    EXPECT_EQ(takeLater(), QStringList());
    EXPECT_EQ(memory.MAPI_setUpdatesEnabled(true), S_OK);
    // Enabling on the GUI thread tells what waited before it returns.
    EXPECT_EQ(take(), (QStringList{"kVolume=10", "kTuning1=20"}));

    elsewhere([&] {
        memory.MAPI_setUpdatesEnabled(false);
        memory.set(volume, 11);
        memory.MAPI_setUpdatesEnabled(true);
    });
    EXPECT_EQ(takeLater(), QStringList{"kVolume=11"});
}

TEST_F(Updates, ThatObserversCauseAreNotLost) {
    whenTold = [&](const QString& change) {
        if (change == "kVolume=10") memory.set(tuning1, 20);
        if (change == "kTuning1=20") memory.set(part, 5);
    };
    elsewhere([&] {
        memory.set(volume, 10);
        memory.set(tuning2, 40);
    });
    // The writes made by whenTold are told at once, ahead of tuning2, which was already waiting.
    EXPECT_EQ(takeLater(), (QStringList{"kVolume=10", "kTuning1=20", "kPart=5", "kTuning2=40"}));
}

TEST_F(Updates, EndWhenTheMemoryClosesDown) {
    elsewhere([&] { memory.set(volume, 10); });
    memory.MAPI_closingDown(true);
    memory.set(tuning1, 20);
    EXPECT_EQ(takeLater(), QStringList());
}

TEST(ModelServiceQObject, LivesOnTheGuiThreadWhoeverMakesIt) {
    std::unique_ptr<InstrumentMemory> memory;
    elsewhere([&] { memory = std::make_unique<InstrumentMemory>(); });
    EXPECT_EQ(memory->MAPI_qself()->thread(), qApp->thread());
    auto* face = qobject_cast<ModelServiceQObject*>(memory->MAPI_qself());
    Knob knob(nullptr, "00kMaster/kVolume");
    EXPECT_EQ(face->DSL_moduleName(), "Sonorak Editor");

    QSignalSpy shown(face, &ModelServiceQObject::showInformation);
    memory->MAPI_assignServer(&knob, 0);
    knob.showInformation();
    EXPECT_EQ(shown.size(), 1);
    elsewhere([&] { memory->set(volume, 77); });
    QCoreApplication::processEvents();
    EXPECT_EQ(knob.value(), 77);
}

TEST(ModelService, MayEndWhileAnotherThreadChangesTheModels) {
    for (int round = 0; round < 50; ++round) {
        InstrumentMemory memory;
        std::atomic<bool> started = false;
        std::thread player([&] {
            // The values run from 1 to 100 and differ from one write to the next, so each is a
            // real change. The loop ends only when a write is refused, which join() relies on
            // after terminate().
            for (int i = 0; memory.set(volume, 1 + i % 100) == S_OK; ++i) started = true;
        });
        while (!started) std::this_thread::yield();
        memory.terminate();
        player.join();
    }
}

} // namespace
