#include "art/fonts.h"
#include "art/page.h"
#include "widgets/forms/allforms.h"

#include <QFontDatabase>
#include <QFontMetricsF>
#include <QImage>

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>

namespace {

using Forms::Control;
using Forms::Form;
using Forms::Kind;

class WithFonts : public testing::Environment {
    void SetUp() override { Art::registerFonts(); }
};

const auto* const environment = testing::AddGlobalTestEnvironment(new WithFonts);

QImage picture(QString path, int resolution = 1) {
    return QImage(resolution == 1 ? path : path.replace(".png", "@2x.png"));
}

std::set<std::string> picturesOf(const Form& form) {
    std::set<std::string> all;
    for (const Forms::Picture& background : form.backgrounds) all.insert(background.path);
    for (const Control& control : form.controls) {
        for (const std::span<const Forms::Setting> settings :
             {control.family->common, control.family->own.all(), control.own.all()}) {
            for (const Forms::Setting& setting : settings) {
                if (const auto* named = std::get_if<Forms::Picture>(&setting.value)) all.insert(named->path);
            }
        }
    }
    return all;
}

TEST(Pictures, AreThereInBothResolutionsWhenAFormNamesThem) {
    for (const Form* form : Forms::all) {
        for (const std::string& path : picturesOf(*form)) {
            const QImage single = picture(path.c_str());
            EXPECT_FALSE(single.isNull()) << path;
            EXPECT_EQ(picture(path.c_str(), 2).size(), single.size() * 2) << path;
        }
    }
}

TEST(Pictures, FillThePageWhenTheyAreItsBackground) {
    for (const Form* form : Forms::all) {
        for (const Forms::Picture& background : form->backgrounds) {
            EXPECT_EQ(picture(background.path).size(), form->size) << background.path;
        }
    }
}

bool isContainer(const Control& control) {
    const Kind kind = control.family->kind;
    return kind == Kind::frame || kind == Kind::pictureFrame || kind == Kind::focusFrame ||
           kind == Kind::pages;
}

// The value of a slider takes the place of its caption while one moves it.
bool floatsOver(const Control& value, const Control& slider) {
    return value.family->kind == Kind::floatingValue &&
           value.address.list == std::string_view(slider.address.list);
}

// A caption may not touch another one, nor a control; and it stands in the section of its control, if that
// has one.
TEST(Page, KeepsCaptionsClearOfEverythingElse) {
    for (const Form* form : Forms::all) {
        for (int background = 0; background < int(form->backgrounds.size()); ++background) {
            const Art::Page page(*form, background);
            for (const Control* control : page.controls()) {
                const QRect caption = page.captionPlace(*control);
                if (caption.isEmpty()) continue;
                for (const Control* other : page.controls()) {
                    if (isContainer(*other) || floatsOver(*other, *control)) continue;
                    // One presses some buttons at their caption, too, and a picture may take a caption's
                    // place.
                    const QRect place = page.visiblePlace(*other);
                    const Kind kind = other->family->kind;
                    const bool isMeant = place.contains(caption) &&
                                         (other == control || kind == Kind::radio || kind == Kind::express);
                    EXPECT_FALSE(caption.intersects(place) && !isMeant)
                        << control->name << "'s caption covers " << other->name;
                    const bool isShared = other == control || caption == page.captionPlace(*other);
                    EXPECT_TRUE(isShared || !caption.intersects(page.captionPlace(*other)))
                        << "the captions of " << control->name << " and " << other->name << " touch";
                }
                const QRect both = caption.united(page.visiblePlace(*control));
                const auto contains = [&](const Forms::Section& section) {
                    return section.place.adjusted(1, 1, -1, -1).contains(both);
                };
                const auto touches = [&](const Forms::Section& section) {
                    return section.place.intersects(both);
                };
                EXPECT_TRUE(std::ranges::any_of(form->sections, contains) ||
                            std::ranges::none_of(form->sections, touches))
                    << control->name << " leaves its section";
            }
        }
    }
}

struct Arc {
    const char* strip;
    int frame;
    bool left;
    bool right;
};

class DialArc : public testing::TestWithParam<Arc> {};

TEST_P(DialArc, IsLitFromTheParametersZeroToItsValue) {
    const auto [strip, frame, left, right] = GetParam();
    const QImage all = picture(strip);
    const int size = all.width();
    const QImage dial = all.copy(0, frame * size, size, size);
    int lit[2] = {};
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const QColor color = dial.pixelColor(x, y);
            if (color.red() > 200 && color.blue() < 80 && x != size / 2) ++lit[x > size / 2];
        }
    }
    EXPECT_EQ(lit[0] > 10, left);
    EXPECT_EQ(lit[1] > 10, right);
}

constexpr char fromLeft[] = ":/img/common/brvd_knb_l_left.png";
constexpr char fromCentre[] = ":/img/common/brvd_knb_s_center.png";
INSTANTIATE_TEST_SUITE_P(Frames, DialArc,
                         testing::Values(Arc{fromLeft, 0, false, false}, Arc{fromLeft, 60, true, false},
                                         Arc{fromLeft, 120, true, true}, Arc{fromCentre, 0, true, false},
                                         Arc{fromCentre, 60, false, false},
                                         Arc{fromCentre, 120, false, true}));

TEST(SelectorKnob, TurnsItsPointerClockwiseFromTheBottomAllTheWayRound) {
    const QImage all = picture(":/img/comn_lsw.png");
    const int size = all.width(), middle = size / 2, tip = 9;
    const auto isWhite = [&](int frame, int x, int y) {
        return all.pixelColor(middle + x, frame * size + middle + y).lightness() > 180;
    };
    EXPECT_TRUE(isWhite(0, 0, tip));
    EXPECT_TRUE(isWhite(30, -tip, 0));
    EXPECT_TRUE(isWhite(60, 0, -tip));
    EXPECT_TRUE(isWhite(90, tip, 0));
    EXPECT_TRUE(isWhite(120, 0, tip));
}

TEST(Fonts, AreKnownByTheNamesThatFormsUse) {
    struct Family {
        const char* name;
        int size;
        double line;
    };
    for (const Family& family : {Family{"Brevandi font 7 Reg", 7, 8},
                                 {"Brevandi font 7 Bold", 7, 8},
                                 {"Brevandi font 7 Mono", 7, 8},
                                 {"Brevandi font 8", 8, 10},
                                 {"Brevandi font Rogan 8", 8, 10},
                                 {"Brevandi font 10", 10, 12}}) {
        EXPECT_TRUE(QFontDatabase::hasFamily(family.name)) << family.name;
        QFont font(family.name);
        font.setPixelSize(family.size);
        const QFontMetrics metrics(font);
        EXPECT_EQ(metrics.height(), family.line) << family.name;
        EXPECT_EQ(metrics.horizontalAdvance(QChar(0xFB02)), metrics.horizontalAdvance(QChar(0x2026)))
            << "the mark of a cut text is the ellipsis";
    }
}

} // namespace
