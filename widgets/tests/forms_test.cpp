/*
 * Checks how rows of a table become controls and how these stay tied to their parameters.
 * makeControl() builds a control from a row and its family, then translateControl() gives it its
 * texts and its address. EveryKind repeats this for many kinds of controls on a small memory. The
 * last test sets up a whole screen and looks for warnings and for addresses without a parameter.
 */
#include "widgets/c3bandeqcurve.h"
#include "widgets/cbgframe.h"
#include "widgets/ctextslider.h"
#include "widgets/forms/ui_partcommongeneral.h"
#include "widgets/tests/showroom.h"

#include <QApplication>
#include <QFrame>
#include <QTranslator>

#include <gtest/gtest.h>

#include <algorithm>

namespace {

using namespace Forms;

constexpr Setting common[] = {{"maximum", 127}, {"orientation", Qt::Horizontal}, {"formatLabel", "%.0f"}};
constexpr Family texts{Kind::text, common, Setting{"singleStep", 4}};

// A row's own setting wins over that of its family: volume gets "%.1f", pan keeps the common
// "%.0f". The %1 in an address is filled in by translateControl().
constexpr Control rows[] = {
    {"volume", "box", texts, {1, 2, 30, 31}, "FE/kVolume", Setting{"formatLabel", "%.1f"}, Named{"level"}},
    {"pan", nullptr, texts, {3, 4, 30, 31}, "%1/kPan"},
};
constexpr Form form{"Mixer", {300, 200}, {}, {}, {}, {}, rows};

class Shouting : public QTranslator {
public:
    // The context in front shows that a text was translated and for which form: "%.0f" becomes
    // "Mixer!%.0f".
    QString translate(const char* context, const char* text, const char*, int) const override {
        return QString(context) + "!" + text;
    }
    // A QTranslator without loaded messages calls itself empty, and installTranslator() reports
    // failure for such a one.
    bool isEmpty() const override { return false; }
};

TEST(Form, DressesAControlAsItsRowSays) {
    QFrame box;
    const Made made = makeControl(rows[0], box);
    auto* volume = static_cast<CTextSlider*>(made.control);
    translateControl(form, rows[0], *made.object);
    EXPECT_EQ(volume->parentWidget(), &box);
    EXPECT_EQ(volume->geometry(), QRect(1, 2, 30, 31));
    EXPECT_EQ(volume->objectName(), "level");
    EXPECT_EQ(volume->orientation(), Qt::Horizontal);
    EXPECT_EQ(volume->singleStep(), 4);
    EXPECT_EQ(volume->formatLabel(), "%.1f") << "its own format, not the family's";
}

TEST(Form, TranslatesTextsButNoAddresses) {
    Shouting language;
    // A translator removes itself from the application when it is destroyed, so later tests get
    // their plain texts.
    QCoreApplication::installTranslator(&language);
    QFrame box;
    const Made made = makeControl(rows[1], box);
    translateControl(form, rows[1], *made.object, "FEkVoice");
    const auto* pan = static_cast<CTextSlider*>(made.control);
    EXPECT_EQ(pan->formatLabel(), "Mixer!%.0f");
    EXPECT_EQ(pan->namedAddress(), "FEkVoice/kPan");
}

class EveryKind : public testing::TestWithParam<Kind> {
protected:
    // The members are made before this body runs, so the control exists before its parameters and
    // stays unbound until a test assigns the server. The whole string is added as a name as well,
    // in case a kind takes it as a single address.
    EveryKind() {
        QStringList names = QString(addresses).split(';');
        names << addresses;
        for (const QString& name : names) memory.add(name, 1, param++, {0, 1, 0, {}});
    }
    // Those of its proxies that name a parameter but have none.
    int withoutParameter() const {
        int count = 0;
        for (QObject* object : window.findChildren<QObject*>()) {
            // The cast from QObject gives null for children that are no proxies, and the sum then
            // adds 0 for them.
            const auto* proxy = dynamic_cast<TMemProxy*>(object);
            count += proxy && !proxy->namedAddress().isEmpty() && !proxy->isBound();
        }
        return count;
    }

    static constexpr char addresses[] = "0;1;2;3;4;5;6;7;8;9";
    PlainMemory memory;
    std::int16_t param = 0;
    // Members are initialized in the order of their declaration: family has to come before row,
    // and both row and window before control.
    Family family{GetParam(), {}};
    Control row{"control", nullptr, family, {0, 0, 100, 100}, addresses};
    QWidget window;
    Made control = makeControl(row, window);
};

constexpr Kind kindsOfValues[] = {
    Kind::dial,    Kind::plainDial,   Kind::text,        Kind::list,       Kind::fader,
    Kind::spin,    Kind::rangeSlider, Kind::lfo,         Kind::envelope,   Kind::filter,
    Kind::scaling, Kind::twoBandEq,   Kind::threeBandEq, Kind::fiveBandEq,
};
constexpr Kind otherKinds[] = {Kind::onOff,    Kind::radio,    Kind::buttonRow,
                               Kind::stepBank, Kind::keyboard, Kind::drumKeyboard};

TEST_P(EveryKind, KeepsItsParametersWhenItIsTranslatedAgain) {
    translateControl(form, row, *control.object);
    memory.MAPI_assignServer(&window, 0);
    // This sets the address once more on a control that is already bound, which must not cut it
    // off from its parameters.
    translateControl(form, row, *control.object);
    EXPECT_EQ(withoutParameter(), 0);
}

// The others have it from their forms.
TEST_P(EveryKind, IsPartOfTheHistoryWhenItSetsAValue) {
    EXPECT_EQ(dynamic_cast<TMemProxy&>(*control.object).isUndoEnable(),
              std::ranges::count(kindsOfValues, GetParam()) != 0);
}

INSTANTIATE_TEST_SUITE_P(Values, EveryKind, testing::ValuesIn(kindsOfValues));
INSTANTIATE_TEST_SUITE_P(Others, EveryKind, testing::ValuesIn(otherKinds));

TEST(GeneralScreen, TakesAllItsSettingsAndFindsAllItsParameters) {
    // A Qt message handler is a plain function pointer, so the lambda can not capture and the list
    // has to be static.
    static QStringList warnings;
    const auto before = qInstallMessageHandler(
        [](QtMsgType, const QMessageLogContext&, const QString& text) { warnings << text; });
    CBgFrame screen;
    Ui_PartCommonGeneral ui;
    ui.setupUi(&screen);
    // The old handler comes back before the checks, or later messages would go on disappearing
    // into the list.
    qInstallMessageHandler(before);
    EXPECT_EQ(warnings.join('\n'), "");
    EXPECT_EQ(screen.size(), QSize(515, 540));
    EXPECT_EQ(screen.findChild<CEqCurve*>("band3Equalizer"), ui.c3BandEqCurve);

    PlainMemory memory;
    Showroom::furnish(memory, PartCommonGeneral);
    memory.MAPI_assignServer(&screen, 0);
    for (const QObject* control : screen.findChildren<QObject*>()) {
        const auto* proxy = dynamic_cast<const TMemProxy*>(control);
        // A proxy without an address has nothing to be bound to.
        if (!proxy || proxy->namedAddress().isEmpty()) continue;
        EXPECT_TRUE(proxy->isBound()) << qPrintable(control->objectName());
    }
    ui.textVelocityLimitHigh->setValue(20);
    EXPECT_EQ(memory.get("FEkMultiPartParam8/kVelocityLimitLow"), 20) << "the left one, whatever its name";
}

} // namespace
