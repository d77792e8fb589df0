/*
 * Checks how named addresses are parsed and how a tree of widgets is bound to parameters by them.
 * The tests build an instrument's memory, put knobs and notifiers under a window and call
 * MAPI_assignServer with a channel. They then compare addresses, values and the number of reports,
 * including the case of a widget that is deleted during the walk.
 */
#include "host/memapi/csimplenotifier.h"
#include "host/memapi/tests/knob.h"
#include "modelservice/tests/instrument.h"

#include <QCoreApplication>
#include <QEvent>

#include <gtest/gtest.h>

namespace {

using Addresses = std::vector<std::array<int, 5>>; // block, index, param, first channel, channel count

TEST(NamedAddress, NamesParametersByIndexAndChannels) {
    struct Case {
        QString text;
        Addresses expected;
    };
    // An item starts with its index as two hex digits, read as a signed byte: FE is 254 - 256 =
    // -2. From the second item on, two digits for the channel count come before it. A first item
    // spans 16 channels if its index is negative and otherwise one. So in the fifth case the
    // ranges start at 0, 16 and 16 + 2 = 18.
    const Case cases[] = {
        {"00kEditor/kPart", {{3, 0, 1, 0, 1}}},
        {"7FkMaster/kVolume/rest", {{1, 127, 1, 0, 1}}},
        {"FEkEffect/kType", {{2, -2, 1, 0, 16}}},
        {"fckEffect/kType;", {{2, -4, 1, 0, 16}}},
        {"FEkEffect/kType;;0200kMaster/kVolume;1001kEffect/kDepth",
         {{2, -2, 1, 0, 16}, {1, 0, 1, 16, 2}, {2, 1, 2, 18, 16}}},
        {";0300kEditor/kPart", {{3, 0, 1, 0, 3}}},
        {"", {}},
        {";;", {}},
        {"0", {}},
        {"0kMaster/kVolume", {}},
        {"+1kMaster/kVolume", {}},
        {"00kMaster", {}},
        {"00kMaster/", {}},
        {"00kMaster/kType", {}},
        {"00kNobody/kVolume", {}},
        {"00kMaster/kVolume;00kMaster/kVolume", {}},
    };
    InstrumentMemory memory;
    for (const auto& [text, expected] : cases) {
        // Starts with one entry, so the comparison below also shows that a failed parse empties
        // the result.
        IMemAPI::TCompleteAddress parsed(1);
        EXPECT_EQ(memory.MAPI_parse(parsed, text), expected.empty() ? E_FAIL : S_OK) << qPrintable(text);
        Addresses found;
        for (const auto& item : parsed)
            found.push_back({item.block, item.index, item.param, item.firstChannel, item.channelCount});
        EXPECT_EQ(found, expected) << qPrintable(text);
    }

    IMemAPI::TCompleteAddress parsed;
    // One item and 19 repeats make 20, of which 16 are kept.
    memory.MAPI_parse(parsed, "00kMaster/kVolume" + QString(";0100kMaster/kVolume").repeated(19));
    EXPECT_EQ(parsed.size(), 16u);
}

TEST(NamedAddress, StaysWithTheFirstThatTookIt) {
    InstrumentMemory memory;
    // The name already stands for param 1, so this registration with 9 has no effect.
    memory.addNamedAddressMap("kMaster", "kVolume", 1, 9);
    // The group already stands for block 1, so a name registered for it with block 2 is not found
    // later.
    memory.addNamedAddressMap("kMaster", "kType", 2, 1);
    IMemAPI::TCompleteAddress parsed;
    memory.MAPI_parse(parsed, "00kMaster/kVolume");
    EXPECT_EQ(parsed.at(0).param, 1);
    EXPECT_EQ(memory.MAPI_parse(parsed, "00kMaster/kType"), E_FAIL);
}

TEST(Binding, GivesEveryWidgetTheParameterOfItsChannel) {
    struct Case {
        QString name;
        int channel;
        IMemAPI::TSingleBaseAddress expected; // block, index, param
    };
    // FE takes the channel as index and FD the channel plus one, while 03 stays at 3. A later item
    // counts from the start of its own range: channel 18 is 18 - 16 = 2. Channel 16 lies past the
    // range 0 to 15, so that knob stays unbound.
    const Case cases[] = {
        {"FEkEffect/kType", 5, {2, 5, 1}},
        {"FDkEffect/kType", 5, {2, 6, 1}},
        {"03kEffect/kType", 5, {2, 3, 1}},
        {"FEkEffect/kType;10FEkEffect/kDepth", 18, {2, 2, 2}},
        {"FEkEffect/kType;0200kMaster/kVolume", 17, {1, 0, 1}},
        {"FEkEffect/kType", 16, {}},
        {"FEkNobody/kType", 0, {}},
    };
    InstrumentMemory memory;
    for (const auto& [name, channel, expected] : cases) {
        // Declared before its children: they are destroyed first and leave the window, which would
        // otherwise delete objects that live on the stack.
        QWidget window;
        Knob knob(&window, name);
        memory.MAPI_assignServer(&window, channel);
        EXPECT_EQ(knob.isBound(), expected.block != -1) << qPrintable(name);
        EXPECT_EQ(knob.binding.address, expected) << qPrintable(name);
    }
}

TEST(Binding, MovesAWindowWithAllThatFollowsAParameter) {
    InstrumentMemory memory;
    QWidget window;
    Knob depth(&window, "FEkEffect/kDepth");
    // Each value equals its index, so the knob's value tells which channel it is bound to.
    memory.set({2, 1, 2}, 1);
    memory.set({2, 2, 2}, 2);
    auto* part = CSimpleNotifier::Create(memory, &depth, {3, 0, 1}, SLOT(update()));
    part->setAlwaysUpdate(true);
    int reports = 0;
    QObject::connect(part, &CSimpleNotifier::valueChanged, [&] { ++reports; });

    // The repeated 2 binds the window to the channel it already has, which still has to report.
    for (const int channel : {1, 2, 2}) {
        memory.MAPI_assignServer(&window, channel);
        EXPECT_EQ(depth.value(), channel);
        EXPECT_EQ(part->getValue(), 3);
    }
    // One report for each of the three bindings, though the value stayed 3: the notifier is set to
    // update always.
    EXPECT_EQ(reports, 3);
    const int calls = depth.calls;
    // The knob has left channel 1, so a change there must not reach it.
    memory.set({2, 1, 2}, 0);
    EXPECT_EQ(depth.calls, calls);
    memory.set({2, 2, 2}, 0);
    EXPECT_EQ(depth.value(), 0);
    memory.set({3, 0, 1}, 7);
    EXPECT_EQ(reports, 4);

    // The new name takes effect with the next assignment.
    depth.setNamedAddress("00kMaster/kVolume");
    memory.MAPI_assignServer(&window, 0);
    depth.setValue(33);
    EXPECT_EQ(memory.get({1, 0, 1}), 33);
}

TEST(Binding, ShowsTheEventsOfWidgetsToTheMemoryFirst) {
    struct Watcher : QObject {
        // sendEvent returns what the filter returns, so a true below shows that the memory's
        // object saw the event.
        bool eventFilter(QObject*, QEvent* event) override { return event->type() == QEvent::User; }
    };
    InstrumentMemory memory;
    memory.m_qself = std::make_unique<Watcher>();
    QWidget window;
    Knob knob(&window, "00kMaster/kVolume");
    CSimpleNotifier notifier(&window, "notifier");
    memory.MAPI_assignServer(&window, 0);
    for (QObject* bound : {static_cast<QObject*>(&knob), static_cast<QObject*>(&notifier)}) {
        QEvent event(QEvent::User);
        EXPECT_TRUE(QCoreApplication::sendEvent(bound, &event));
    }
}

TEST(Binding, LetsWidgetsGoWhileOthersAreShown) {
    InstrumentMemory memory;
    QWidget window;
    CSimpleNotifier notifier(&window, "first");
    notifier.setNamedAddress("00kMaster/kVolume");
    auto* second = new Knob(&window, "00kMaster/kVolume");
    Knob third(&window, "00kMaster/kTuning1");
    // The first report deletes the knob that comes next in the walk. The exchange leaves a null
    // pointer, so further reports delete nothing.
    QObject::connect(&notifier, &CSimpleNotifier::valueChanged,
                     [&] { delete std::exchange(second, nullptr); });
    memory.set({1, 0, 3}, 9);
    memory.MAPI_assignServer(&window, 0);
    EXPECT_EQ(second, nullptr);
    // The walk went on past the deleted knob and still bound the third.
    EXPECT_EQ(third.value(), 9);

    // The same deletion again, this time during a forced update of a tree instead of a binding.
    second = new Knob(&window, "00kMaster/kVolume");
    memory.MAPI_forceRecursiveUpdate(&window);
    EXPECT_EQ(second, nullptr);
}

} // namespace
