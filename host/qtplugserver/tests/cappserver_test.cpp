/*
 * Checks the dispatcher by posting calls to it and running the event loop by hand, so that a test
 * decides when they are made. The fixture holds one reference, and a test that gives it back has
 * to take another before it ends.
 */
#include "host/qtplugserver/cappserver.h"
#include "host/qtplugserver/tmarshallevent.h"

#include <QApplication>
#include <QThread>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>
#include <vector>

namespace {

using testing::ElementsAre;

class AppServer : public testing::Test {
protected:
    AppServer() { CAppServer::Instance(); }
    ~AppServer() override { CAppServer::release(); }

    void post(QObject* target, std::function<void(QObject*)> routine) {
        QCoreApplication::postEvent(CAppServer::s_marshallDispatcher, new TMarshallEvent(target, routine));
    }
};

TEST_F(AppServer, MakesPostedCallsOnTheGuiThreadInTheirOrder) {
    QObject target;
    // Static because the lambda named note uses it without a capture.
    static std::vector<int> calls;
    calls.clear();
    std::thread poster([&] {
        post(&target, [&](QObject* object) {
            EXPECT_EQ(object, &target);
            EXPECT_EQ(QThread::currentThread(), qApp->thread());
            calls.push_back(1);
        });
        const auto note = [](QObject*, int value) { calls.push_back(value); };
        QCoreApplication::postEvent(CAppServer::s_marshallDispatcher, new TMarshallEvent(&target, note, 2));
        post(&target, [](QObject*) { calls.push_back(3); });
    });
    poster.join();
    // The poster has finished, yet nothing was called: the GUI thread hasn't processed its events
    // so far.
    EXPECT_TRUE(calls.empty()) << "posting waits for nothing";
    QCoreApplication::processEvents();
    EXPECT_THAT(calls, ElementsAre(1, 2, 3));
}

TEST_F(AppServer, LeavesOutCallsWhoseObjectIsGone) {
    auto target = std::make_unique<QObject>();
    bool called = false;
    post(target.get(), [&](QObject*) { called = true; });
    // The object dies while its call is still queued, so the event has to notice that by itself.
    target.reset();
    QCoreApplication::processEvents();
    EXPECT_FALSE(called);
}

TEST_F(AppServer, GoesWithItsLastReferenceAfterTheCallsPostedBefore) {
    QObject target;
    int calls = 0;
    const auto count = [&](QObject*) { ++calls; };
    CAppServer::Instance();
    CAppServer::release();
    // The count went from 1 to 2 and back to 1, so the dispatcher is still there. The release
    // further down brings it to 0 with this call waiting.
    post(&target, count);
    const QPointer<QObject> dispatcher = CAppServer::s_marshallDispatcher.load();
    CAppServer::release();
    EXPECT_EQ(CAppServer::s_marshallDispatcher, nullptr);
    QCoreApplication::processEvents();
    // processEvents() doesn't carry out deferred deletions here, so they are sent explicitly.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(dispatcher);

    // Makes a new dispatcher, and gives the fixture's destructor a reference to release.
    CAppServer::Instance();
    post(&target, count);
    QCoreApplication::processEvents();
    EXPECT_EQ(calls, 2);
}

TEST_F(AppServer, ShowsThatItIsBusyUntilTheEventLoopRunsAgain) {
    CAppServer::PrepareForBusyAction();
    // Finds the cursor already set and returns, so there is one cursor and one timer to restore
    // it.
    CAppServer::PrepareForBusyAction();
    ASSERT_TRUE(QGuiApplication::overrideCursor());
    EXPECT_EQ(QGuiApplication::overrideCursor()->shape(), Qt::WaitCursor);
    QCoreApplication::processEvents();
    EXPECT_FALSE(QGuiApplication::overrideCursor());
}

} // namespace
