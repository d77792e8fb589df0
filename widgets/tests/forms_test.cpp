#include "widgets/c3bandeqcurve.h"
#include "widgets/cbgframe.h"
#include "widgets/ctextslider.h"
#include "widgets/forms/ui_partcommongeneral.h"
#include "widgets/tests/showroom.h"

#include <QApplication>
#include <QFrame>
#include <QTranslator>

#include <gtest/gtest.h>

namespace {

using namespace Forms;

constexpr Setting common[] = {{"maximum", 127}, {"orientation", Qt::Horizontal}, {"formatLabel", "%.0f"}};
constexpr Family texts{Kind::text, common, Setting{"singleStep", 4}};

constexpr Control rows[] = {
    {"volume", "box", texts, {1, 2, 30, 31}, "FE/kVolume", Setting{"formatLabel", "%.1f"}, Named{"level"}},
    {"pan", nullptr, texts, {3, 4, 30, 31}, "%1/kPan"},
};
constexpr Form form{"Mixer", {300, 200}, {}, {}, {}, {}, rows};

class Shouting : public QTranslator {
public:
    QString translate(const char* context, const char* text, const char*, int) const override {
        return QString(context) + "!" + text;
    }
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
    QCoreApplication::installTranslator(&language);
    QFrame box;
    const Made made = makeControl(rows[1], box);
    translateControl(form, rows[1], *made.object, "FEkVoice");
    const auto* pan = static_cast<CTextSlider*>(made.control);
    EXPECT_EQ(pan->formatLabel(), "Mixer!%.0f");
    EXPECT_EQ(pan->namedAddress(), "FEkVoice/kPan");
}

TEST(GeneralScreen, TakesAllItsSettingsAndFindsAllItsParameters) {
    static QStringList warnings;
    const auto before = qInstallMessageHandler(
        [](QtMsgType, const QMessageLogContext&, const QString& text) { warnings << text; });
    CBgFrame screen;
    Ui_PartCommonGeneral ui;
    ui.setupUi(&screen);
    qInstallMessageHandler(before);
    EXPECT_EQ(warnings.join('\n'), "");
    EXPECT_EQ(screen.size(), QSize(515, 540));
    EXPECT_EQ(screen.findChild<CEqCurve*>("band3Equalizer"), ui.c3BandEqCurve);

    PlainMemory memory;
    Showroom::furnish(memory, PartCommonGeneral);
    memory.MAPI_assignServer(&screen, 0);
    for (const QObject* control : screen.findChildren<QObject*>()) {
        const auto* proxy = dynamic_cast<const TMemProxy*>(control);
        if (!proxy || proxy->namedAddress().isEmpty()) continue;
        EXPECT_TRUE(proxy->isBound()) << qPrintable(control->objectName());
    }
    ui.textVelocityLimitHigh->setValue(20);
    EXPECT_EQ(memory.get("FEkMultiPartParam8/kVelocityLimitLow"), 20) << "the left one, whatever its name";
}

} // namespace
