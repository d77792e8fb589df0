/*
 * Paints small graphs into images and reads the curves back from the pixels. The first three tests
 * share one way: set the parameters, let heights() render the graph and find its red line in five
 * columns, and compare with expectNear(). The last test counts the pixels of the orange marks at
 * several screen scales instead.
 */
#include "widgets/cdepth.h"
#include "widgets/cfollow.h"
#include "widgets/cvelocitysense.h"

#include <gtest/gtest.h>

namespace {

// How high the line stands over some columns, from 0 to 100; -1 where there is none.
QList<int> heights(LineGraph& graph) {
    // The curve is red so that it can be told from marks, whose colour has some green. With 101
    // rows, y from 0 to 100 turns directly into a height of 100 - y.
    graph.setLineColor(Qt::red);
    graph.resize(100, 101);
    QImage face(graph.size(), QImage::Format_ARGB32_Premultiplied);
    face.fill(Qt::black);
    QPainter painter(&face);
    graph.repaintScreenPrimitive(painter);
    QList<int> found;
    for (const int x : {1, 25, 50, 75, 98}) {
        // A pixel counts from a red above 100, which leaves out the faint edges of a smoothed
        // line. The brightest one wins, and among equals the upper one.
        int best = -1, brightness = 100;
        for (int y = 0; y < face.height(); ++y)
            if (const QColor color = face.pixelColor(x, y); color.red() > brightness && !color.green())
                best = 100 - y, brightness = color.red();
        found << best;
    }
    return found;
}

void expectNear(const QList<int>& found, const QList<int>& expected, const std::string& what) {
    // Two units of tolerance allow for the width of the line and for rounding.
    for (int i = 0; i < expected.size(); ++i) EXPECT_NEAR(found[i], expected[i], 2) << what << " at " << i;
}

TEST(LineGraph, ShowsHowVelocityCounts) {
    struct Case {
        int depth, offset;
        QList<int> heights;
    };
    // Depth is the slope and offset the shift. 64 and 64 give the plain diagonal; depth 127 is
    // about twice as steep, so column 25 is at 50 and the line stays at the top from the middle
    // on. With depth 0 the line is flat: offset 96 puts it at 50, and 64 or less at 0.
    const Case cases[] = {
        {64, 64, {1, 25, 50, 75, 98}},
        {127, 64, {2, 50, 99, 100, 100}},
        {127, 0, {0, 0, 0, 49, 96}},
        {0, 96, {50, 50, 50, 50, 50}},
        {0, 64, {0, 0, 0, 0, 0}},
        {0, 10, {0, 0, 0, 0, 0}},
        {32, 127, {100, 100, 100, 100, 100}},
        {0, 127, {100, 100, 100, 100, 100}},
    };
    for (const auto& [depth, offset, expected] : cases) {
        CVelocitySense graph;
        graph.depthValue(depth);
        graph.offsetValue(offset);
        graph.offsetDrawLinePos(-5);
        expectNear(heights(graph), expected, std::to_string(depth) + ", " + std::to_string(offset));
    }
}

TEST(LineGraph, ShowsADepth) {
    struct Case {
        int type, depth;
        QList<int> heights;
    };
    // Type 0 turns about the middle column, types 1 and 2 start from 50 at the left. 64 is flat;
    // 96 in type 0 rises one unit a column, and 0 falls two, cut off at 100 and 0.
    const Case cases[] = {
        {0, 64, {50, 50, 50, 50, 50}}, {0, 0, {100, 100, 50, 0, 0}},     {0, 96, {1, 25, 50, 75, 98}},
        {1, 64, {50, 50, 50, 50, 50}}, {1, 127, {51, 75, 99, 100, 100}}, {2, 32, {50, 37, 25, 12, 1}},
    };
    for (const auto& [type, depth, expected] : cases) {
        CDepth graph;
        graph.setGraphType(type);
        graph.setDepthParam(depth);
        // Values outside 0 to 127 must leave the depth as it was.
        for (const int unknown : {-1, 128}) graph.setDepthParam(unknown);
        expectNear(heights(graph), expected, std::to_string(type) + ", " + std::to_string(depth));
    }
}

TEST(LineGraph, ShowsHowKeysAreFollowed) {
    struct Case {
        int center, sensitivity;
        QList<int> heights;
    };
    // The line passes through 50 at the center. With center 30 and sensitivity 0 it is at 45 in
    // column 25 and would be at 118 in column 98. It is not cut off at the edge, so that column
    // has none, and with center -50 the whole line is out of the picture.
    const Case cases[] = {
        {50, 50, {50, 50, 50, 50, 50}}, {50, 0, {1, 25, 50, 75, 98}},   {50, 100, {99, 75, 50, 25, 2}},
        {30, 0, {21, 45, 70, 95, -1}},  {-50, 0, {-1, -1, -1, -1, -1}},
    };
    for (const auto& [center, sensitivity, expected] : cases) {
        CFollow graph;
        graph.setIsDrawCenterline(false);
        graph.centerNotePos(center);
        graph.sensitivityParam(sensitivity);
        expectNear(heights(graph), expected, std::to_string(center) + ", " + std::to_string(sensitivity));
    }
}

// Between one and two pixels a point, a line that is filled has one of them here and two there.
TEST(LineGraph, ItsMarksAreEquallyThickAnywhere) {
    constexpr QRgb mark = qRgb(255, 128, 0);
    for (const double ratio : {1.0, 1.25, 1.5, 1.75, 2.0}) {
        // Walks from near the lower right corner, to the left across an upright mark or up across
        // a level one. Only the exact colour counts, so a blurred edge would make the mark too
        // thin.
        const auto thickness = [&](LineGraph& graph, const QPoint& step) {
            graph.resize(40, 40);
            QImage face(QSize(40, 40) * ratio, QImage::Format_RGB32);
            face.setDevicePixelRatio(ratio);
            face.fill(Qt::black);
            QPainter painter(&face);
            graph.repaintScreenPrimitive(painter);
            int pixels = 0;
            QPoint at(face.width() - 2, face.height() - 2);
            for (; face.valid(at); at -= step) pixels += face.pixel(at) == mark;
            return pixels;
        };
        // Neighbouring places meet the pixel grid differently, yet the thickness must stay 1 below
        // a ratio of 2, and 2 there.
        for (int place = 20; place < 24; ++place) {
            CFollow follow;
            follow.centerNotePos(place);
            EXPECT_EQ(thickness(follow, {1, 0}), int(ratio)) << ratio << ", " << place;
            CVelocitySense velocity;
            velocity.offsetDrawLinePos(place);
            EXPECT_EQ(thickness(velocity, {0, 1}), int(ratio)) << ratio << ", " << place;
        }
    }
}

} // namespace
