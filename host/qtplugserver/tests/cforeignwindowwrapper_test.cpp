/*
 * Puts the wrapper into host windows of this same program, so the parent is found as a QWidget and
 * the path for foreign windows isn't taken. The tests follow its placing, its removal from another
 * thread, the focus hook and its activation as an MDI document.
 */
#include "host/qtplugserver/cforeignwindowwrapper.h"

#include <QApplication>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QTest>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

namespace {

constexpr QPoint position(20, 30);
constexpr QSize size(300, 200);

// At file scope because the hook is a plain function pointer, so its lambda can't capture.
std::vector<bool> activations;

TEST(ForeignWindowWrapper, SitsInsideTheWindowOfTheHost) {
    QWidget host;
    host.resize(500, 400);
    host.show();
    // On the heap because the host becomes its parent and deletes it.
    auto* window = new CForeignWindowWrapper(host.winId(), &position, &size, nullptr);
    window->show();
    EXPECT_EQ(window->parentWidget(), &host);
    EXPECT_FALSE(window->isWindow());
    EXPECT_EQ(window->geometry(), QRect(position, size));
    EXPECT_EQ(window->nativeParentHandle(), host.winId());
    EXPECT_FALSE(window->isMDIChild());
    // There is no MDI window around it, so this has to pass without effect.
    window->activateMDI(true);
}

TEST(ForeignWindowWrapper, LeavesTheHostOnTheWordOfAnyThread) {
    auto host = std::make_unique<QWidget>();
    CForeignWindowWrapper window(host->winId(), &position, &size, nullptr);
    window.show();
    std::thread([&] { window.myRemoveParent(); }).join();
    // The removal was only queued by the other thread and happens here.
    QCoreApplication::processEvents();
    EXPECT_EQ(window.parentWidget(), nullptr);
    EXPECT_EQ(window.nativeParentHandle(), 0u);
    EXPECT_TRUE(window.isHidden());
    // The window is on the stack. Were it still a child, the host would delete it here.
    host.reset();
    // Removal passes a null size, which keeps the old one.
    EXPECT_EQ(window.size(), size);
}

TEST(ForeignWindowWrapper, TellsWhenTheHostGetsAndLosesTheFocus) {
    QWidget host;
    QWidget other;
    activations.clear();
    CForeignWindowWrapper window(host.winId(), &position, &size,
                                 [](CForeignWindowWrapper* window, bool activated) {
                                     const QMutexLocker lock(&window->focusMutex());
                                     activations.push_back(activated);
                                 });
    window.show();
    host.show();
    host.activateWindow();
    // Activation comes from the window system with a delay, so each step waits before the next.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&host));
    other.show();
    other.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&other));
    EXPECT_THAT(activations, testing::ElementsAre(true, false));
}

TEST(ForeignWindowWrapper, IsActivatedAmongTheDocumentsOfTheHost) {
    QMdiArea area;
    area.show();
    auto* document = new QWidget;
    QMdiSubWindow* first = area.addSubWindow(document);
    QMdiSubWindow* second = area.addSubWindow(new QWidget);
    // Its parents are the document and then the first subwindow, which is how the wrapper finds
    // its MDI window.
    auto* window = new CForeignWindowWrapper(document->winId(), nullptr, nullptr, nullptr);
    first->show();
    second->show();
    // The subwindow shown last is active, so the change to the first one below is the wrapper's
    // doing.
    ASSERT_EQ(area.activeSubWindow(), second);
    EXPECT_TRUE(window->isMDIChild());
    window->activateMDI(true);
    EXPECT_EQ(area.activeSubWindow(), first);
}

} // namespace
