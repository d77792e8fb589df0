/*
 * Runs the whole editor host against a cable with one software instrument. As run() holds the test
 * until the application ends, a timer looks in every 10 milliseconds, acts once the window it
 * needs is visible, and brings the end by exit or by closing the window. The cable is declared
 * before the host, so the host is gone before the ports are.
 */
#include "host/app/editorhost.h"
#include "host/memapi/imemapi.h"
#include "host/memapi/iprefsquery.h"
#include "host/memapi/preferences.h"
#include "instrument/instrumentcable.h"
#include "utilities/dialogs.h"
#include "utilities/tdocusaveload.h"
#include "widgets/tests/hand.h"

#include <QApplication>
#include <QPointer>
#include <QScrollArea>
#include <QScrollBar>
#include <QTest>
#include <QTimer>

#include <gtest/gtest.h>

#include <thread>

// The environment names no folder for them.
TEST(EditorHost, HasItsFirstSettingsWhereNoneCanBeWritten) {
    InstrumentCable cable;
    EditorHost host(cable.driver());
    std::array<int, 6> settings{};
    QTimer poll;
    QObject::connect(&poll, &QTimer::timeout, [&] {
        if (!host.window().isVisible()) return;
        using namespace Preferences;
        constexpr int first[] = {synchronisesMaster, masterToEditor,     synchronisesCurrent,
                                 currentToEditor,    synchronisesVoices, voicesToEditor};
        // Read while the application runs and compared afterwards; the zeros from the start would
        // show a timer that never got here.
        std::ranges::transform(first, settings.begin(),
                               [&](int each) { return host.memAPI()->MAPI_prefs()->number(each); });
        QCoreApplication::exit(0);
    });
    poll.start(10);
    EXPECT_EQ(host.run(), 0);
    EXPECT_EQ(settings, (std::array{1, 1, 1, 1, 1, 1}));
}

TEST(EditorHost, StaysOpenWhenTheUserCancelsTheQuestionAboutHisChanges) {
    InstrumentCable cable;
    EditorHost host(cable.driver());
    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    // Cancel has to leave the window open, so that a later turn of the timer can close it again
    // and get No, which ends run(). Had Cancel closed it, only one question would be counted.
    constexpr QMessageBox::StandardButton answers[] = {QMessageBox::Cancel, QMessageBox::No};
    std::size_t asked = 0;
    NS_Utilities::dialogs().message = [&](auto&&...) { return answers[asked++]; };
    QTimer poll;
    QObject::connect(&poll, &QTimer::timeout, [&] {
        // There are only two answers to give, so no third question is provoked.
        if (!host.window().isVisible() || asked == std::size(answers)) return;
        dynamic_cast<NS_Utilities::TDocuSaveLoad*>(host.memAPI()->MAPI_qself())->DSL_setDocumentDirty(true);
        host.window().close();
    });
    poll.start(10);
    EXPECT_EQ(host.run(), 0);
    EXPECT_EQ(asked, std::size(answers));
    // The dialogs are shared by the whole program, so later tests need the usual ones back.
    NS_Utilities::dialogs() = usual;
}

// The instrument is on already, and heard while the windows still open.
TEST(EditorHost, EscapeClosesTheFirstOfferToSynchronise) {
    InstrumentCable cable;
    // Declared between cable and host, it asks during all of the host's life, and is stopped and
    // joined before the cable goes.
    const std::jthread asksForIt([&](const std::stop_token& end) {
        constexpr std::uint8_t request[] = {0xF0, 0x7D, 0x30, 0x7F, 0x0D, 0x70, 0x00, 0x06, 0xF7};
        for (; !end.stop_requested(); std::this_thread::sleep_for(std::chrono::milliseconds(2)))
            cable.instrument().receive(SoftwareInstrument::SystemExclusivePort, request);
    });
    EditorHost host(cable.driver());
    QTimer poll;
    QObject::connect(&poll, &QTimer::timeout, [&] {
        const QWidgetList widgets = QApplication::allWidgets();
        const auto found = std::ranges::find_if(
            widgets, [](const QWidget* each) { return each->inherits("SyncDialog") && each->isVisible(); });
        if (found == widgets.end()) return;
        // The waits below run the event loop, in which this timer would otherwise come here again.
        poll.stop();
        const QPointer offer = *found;
        QTest::qWait(200); // others may still come
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
        EXPECT_TRUE(QTest::qWaitFor([&] { return !offer; }));
        QCoreApplication::exit(0);
    });
    poll.start(10);
    EXPECT_EQ(host.run(), 0);
}

// A page that moved would bring another control below the pointer, and the next turn would change that.
TEST(EditorHost, TheWheelDoesNotMoveThePageOnALowScreen) {
    InstrumentCable cable;
    EditorHost host(cable.driver());
    QTimer poll;
    QObject::connect(&poll, &QTimer::timeout, [&] {
        if (!host.window().isVisible()) return;
        auto& window = dynamic_cast<QScrollArea&>(host.window());
        window.resize(window.width(), 300);
        // Without something to scroll, the value would be 0 however the wheel were handled.
        EXPECT_GT(window.verticalScrollBar()->maximum(), 0);
        Hand(*window.viewport()).wheel(-120);
        EXPECT_EQ(window.verticalScrollBar()->value(), 0);
        QCoreApplication::exit(0);
    });
    poll.start(10);
    EXPECT_EQ(host.run(), 0);
}
