#include "host/memapi/tests/plainmemory.h"
#include "widgets/cgraphedit.h"
#include "widgets/tests/hand.h"

#include <gtest/gtest.h>

namespace {

// Its points stand where their values say, in a graph of 100 by 100.
class Graph : public CGraphEdit {
public:
    explicit Graph(QWidget* parent) : CGraphEdit(parent) { resize(100, 100); }

    void addPoint(int x, int y) {
        const auto notifier = [this](int entry) { return getSimpleNotifireList().value(entry); };
        AddPoint({{notifier(x)}, {notifier(y)}});
        getValues();
    }
    const GraphPoint& point(int index) { return points()[index]; }
    QString text(int index) {
        QString text;
        createValueText(point(index), text);
        return text;
    }
    using CGraphEdit::findPoint;
    using CGraphEdit::isEditable;
};

class GraphTest : public testing::Test {
protected:
    void SetUp() override {
        memory.add("time", 1, 1, {0, 100, 30, {}});
        memory.add("level", 1, 2, {10, 90, 50, {}});
        graph.setNamedAddress("time;level");
    }
    void bind() {
        memory.MAPI_assignServer(&window, 0);
        graph.grab();
    }
    int time() { return memory.get("time"); }
    int level() { return memory.get("level"); }

    PlainMemory memory;
    QWidget window;
    Graph graph{&window};
};

TEST_F(GraphTest, APointFollowsTheMouseWithinItsRanges) {
    graph.addPoint(0, 1);
    bind();
    Hand hand(graph);
    hand.press({31, 51}); // the point stands at 30, 50
    hand.move({41, 31});
    EXPECT_EQ(time(), 40);
    EXPECT_EQ(level(), 70);

    hand.move({121, 51}); // beyond the longest time, and not yet back
    EXPECT_EQ(time(), 100);
    hand.move({111, 51});
    EXPECT_EQ(time(), 100);
    hand.move({91, 51});
    EXPECT_EQ(time(), 90);
    hand.release({91, 51});
    hand.move({31, 51});
    EXPECT_EQ(time(), 90);

    memory.set("level", 20);
    EXPECT_EQ(graph.point(0).y.value, 20);
    EXPECT_EQ(graph.text(0), "90,20");
}

TEST_F(GraphTest, AnAxisWithoutAParameterStays) {
    graph.addPoint(0, -1);
    bind();
    graph.grab();
    Hand(graph).drag({30, 100}, {40, 60});
    EXPECT_EQ(time(), 40);
    EXPECT_EQ(graph.point(0).y.value, 0);
    EXPECT_EQ(graph.text(0), "40");
}

TEST_F(GraphTest, ADisabledGraphCanNotBeDragged) {
    graph.addPoint(0, 1);
    bind();
    graph.setEnabled(false);
    EXPECT_FALSE(graph.isEditable());
    Hand(graph).drag({30, 50}, {40, 40});
    EXPECT_EQ(time(), 30);
}

TEST_F(GraphTest, CopiesAndResetsAllItsParameters) {
    graph.addPoint(0, 1);
    bind();
    Hand(graph).drag({30, 50}, {40, 40});
    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    graph.copyParameters(out);
    QDataStream in(bytes);
    EXPECT_EQ(TParamInfoReader(in).info.value, 40);
    EXPECT_EQ(TParamInfoReader(in).info.value, 60);
    EXPECT_FALSE(TParamInfoReader(in).ok);

    graph.reset2defaults();
    EXPECT_EQ(time(), 30);
    EXPECT_EQ(graph.point(0).y.value, 50);
}

} // namespace
