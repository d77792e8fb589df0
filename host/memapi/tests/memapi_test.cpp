/*
 * Checks that widgets, notifiers and plain observers stay in step with a parameter memory, with
 * PlainMemory as the memory and Knob as the widget. Values are followed both ways: a user's change
 * into the memory, and a change there back through notifyObservers. Further cases cover copied
 * records, observers that alter the list while it is walked, changes from another thread and
 * widgets that outlive their memory. Addresses in braces read block, index, parameter, whereas
 * MAPI_getIndParam takes block, parameter, index.
 */
#include "host/memapi/tests/knob.h"
#include "host/memapi/tests/plainmemory.h"

#include <QBuffer>
#include <QSignalSpy>
#include <QtTest>

#include <gtest/gtest.h>

#include <thread>

namespace {

class MemoryTest : public testing::Test {
protected:
    void SetUp() override {
        // The empty braces keep the defaults, 0 to 127 with 64 as standard.
        memory.add("volume", 1, 2, {});
        memory.add("pan", 1, 3, {-63, 63, 0, {}});
    }
    // Declared before the window, so it is destroyed after it.
    PlainMemory memory;
    QWidget window;
};

TEST_F(MemoryTest, AWidgetShowsItsParameterAndWritesWhatTheUserDoes) {
    Knob knob(&window, "volume");
    knob.setValue(5); // not bound: a plain slider
    // Channel 3 is added to the name's index 0, hence index 3 in the calls below.
    memory.MAPI_assignServer(&window, 3);
    EXPECT_EQ(knob.value(), 64);
    EXPECT_EQ(memory.writes, 0);

    knob.setValue(80);
    EXPECT_EQ(memory.MAPI_getIndParam(1, 2, 3, false, nullptr), 80);
    memory.MAPI_setIndParam(1, 2, 3, 90, IMemAPI::allFlags, IMemAPI::postChange);
    EXPECT_EQ(knob.value(), 90);
    // One write by the knob and one by the call; the silent update to 90 added none.
    EXPECT_EQ(memory.writes, 2);

    knob.reset2AltDefaults(); // there is none, so the plain one
    EXPECT_EQ(memory.MAPI_getIndParam(1, 2, 3, false, nullptr), 64);
    EXPECT_EQ(knob.value(), 64);
}

TEST_F(MemoryTest, ANotifierIsToldOfItsParameterWhereverItIsBound) {
    struct Window : QWidget {
        QList<int> told;
    } screen;
    QSlider receiver(&screen);
    receiver.setRange(0, 127);
    auto* notifier = CSimpleNotifier::Create(memory, &receiver, "volume", 1, SLOT(setValue(int)));
    EXPECT_EQ(notifier->parent(), &receiver);
    EXPECT_EQ(receiver.value(), 64);
    QSignalSpy reports(notifier, &CSimpleNotifier::valueChanged);

    notifier->setValue(200);
    EXPECT_EQ(receiver.value(), 127);
    // The 200 ended as 127, so setting 127 again adds no report until setAlwaysUpdate asks for it.
    notifier->setValue(127);
    EXPECT_EQ(reports.size(), 1);
    notifier->setAlwaysUpdate(true);
    notifier->setValue(127);
    EXPECT_EQ(reports.size(), 2);

    memory.MAPI_assignServer(&screen, 2);
    EXPECT_EQ(receiver.value(), 64);
    // Index 1 was the notifier's place before it was bound to channel 2, so this change must pass
    // it by.
    memory.MAPI_setIndParam(1, 2, 1, 5, IMemAPI::allFlags, IMemAPI::postChange);
    EXPECT_EQ(receiver.value(), 64);

    notifier->setNamedAddress("pan");
    memory.MAPI_assignServer(&screen, 2);
    EXPECT_EQ(notifier->getValue(), 0);

    auto* numbered = CSimpleNotifier::Create(memory, &receiver, {1, 7, 2}, SLOT(setValue(int)));
    numbered->setValue(9);
    EXPECT_EQ(memory.MAPI_getIndParam(1, 2, 7, false, nullptr), 9);
}

TEST_F(MemoryTest, AParameterIsCopiedAndPastedAsOneRecord) {
    Knob knob(&window, "pan");
    memory.MAPI_assignServer(&window, 0);
    // A slider's range starts at 0, which would cut off the -20.
    knob.setMinimum(-63);
    knob.setValue(-20);
    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    knob.copyParameters(out);
    TParamInfoWriter({{4, 5, 6}, 0, "text"}, out);

    QDataStream in(bytes);
    // Read in the order of declaration: two records, then the end of the stream, which leaves ok
    // false.
    const TParamInfoReader number(in), text(in), none(in);
    EXPECT_EQ(number.info, (IMemAPI::TSingleBaseAddress{1, 0, 3}));
    EXPECT_EQ(number.info.value, -20);
    EXPECT_EQ(text.info.variant, QVariant("text"));
    EXPECT_TRUE(number.ok && text.ok);
    EXPECT_FALSE(none.ok);

    // A value other than the copied -20 tells a refused paste from a real one. The refusal is
    // tried first, while 7 is still there.
    knob.setValue(7);
    for (const bool allowed : {false, true}) {
        memory.pastes = allowed;
        QDataStream again(bytes);
        knob.pasteParameters(again);
        EXPECT_EQ(memory.MAPI_getIndParam(1, 3, 0, false, nullptr), allowed ? -20 : 7);
    }
}

// An observer that may do something when it is told.
struct Observer : TMemProxyBasic {
    explicit Observer(std::function<void()> action = {}) : action(std::move(action)) {}
    void process(const std::uint8_t*, int, std::uint32_t) override {
        ++calls;
        // Calling an empty std::function would throw.
        if (action) action();
    }
    std::function<void()> action;
    int calls = 0;
};

TEST_F(MemoryTest, ObserversMayComeAndGoWhileTheyAreTold) {
    constexpr std::uint32_t key = IMemAPI::observerKey({1, 0, 2});
    auto third = std::make_unique<Observer>();
    // Registering anew moves it to the end of the list, and the third is destroyed before its
    // turn; neither may lead to another call.
    Observer first([&] {
        memory.MAPI_unregisterObserver(&first, key);
        memory.MAPI_registerObserver(&first, key, nullptr);
        third.reset();
    });
    Observer second, fourth;
    // The second observer is registered twice but must be told once.
    for (Observer* observer : {&first, &second, third.get(), &fourth, &second})
        memory.MAPI_registerObserver(observer, key, nullptr);
    memory.notifyObservers({1, 0, 2});
    EXPECT_EQ(first.calls, 1);
    EXPECT_EQ(second.calls, 1);
    EXPECT_EQ(fourth.calls, 1);

    memory.notifyObservers({1, 1, 2});
    EXPECT_EQ(second.calls, 1);
}

TEST_F(MemoryTest, ChangesOfOtherThreadsAreToldOnTheGuiThreadOnceAndNeverToTheDead) {
    constexpr std::uint32_t key = IMemAPI::observerKey({1, 0, 2});
    bool onGuiThread = false;
    Observer lasting([&] { onGuiThread = QThread::currentThread() == qApp->thread(); });
    auto dying = std::make_unique<Observer>();
    memory.MAPI_registerObserver(&lasting, key, nullptr);
    memory.MAPI_registerObserver(dying.get(), key, nullptr);
    // Joined before the checks, so the hundred changes are posted but not yet delivered.
    std::thread([&] {
        for (int i = 0; i < 100; ++i) memory.notifyObservers({1, 0, 2});
    }).join();
    EXPECT_EQ(lasting.calls, 0);
    // Destroyed while its event is still waiting, which must then not reach it.
    dying.reset();
    QCoreApplication::processEvents();
    EXPECT_EQ(lasting.calls, 1);
    EXPECT_TRUE(onGuiThread);
}

TEST(Memory, MayGoBeforeItsWidgets) {
    QWidget window;
    Knob knob(&window, "volume");
    {
        PlainMemory memory;
        memory.add("volume", 1, 2, {});
        memory.m_qself = std::make_unique<QObject>();
        // The notifier is a child of m_qself, so the memory's destructor destroys it while the
        // observer lists still exist.
        CSimpleNotifier::Create(memory, memory.m_qself.get(), "volume", 0, SLOT(deleteLater()));
        memory.MAPI_assignServer(&window, 0);
        EXPECT_TRUE(knob.isBound());
        // From here on the knob counts as unbound, although the memory still exists.
        memory.terminate();
        EXPECT_EQ(memory.MAPI_closingDown(false), 0);
        EXPECT_FALSE(knob.isBound());
        // Still waiting when the memory goes at the end of the block, so it must not be delivered.
        MAPI_postObserverEvent(&memory, &knob);
    }
    const int calls = knob.calls;
    QCoreApplication::processEvents();
    EXPECT_EQ(knob.calls, calls);
    knob.setValue(3);
    EXPECT_EQ(knob.readValue(), 0);

    PlainMemory next;
    // The event lost with the earlier memory must not hold back one from a new memory.
    MAPI_postObserverEvent(&next, &knob);
    QCoreApplication::processEvents();
    EXPECT_EQ(knob.calls, calls + 1);
}

} // namespace
