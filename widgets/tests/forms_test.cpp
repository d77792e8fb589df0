#include "widgets/c3bandeqcurve.h"
#include "widgets/cbgframe.h"
#include "widgets/ctextslider.h"
#include "widgets/forms/builder.h"
#include "widgets/forms/ui_partcommongeneral.h"
#include "widgets/tests/showroom.h"

#include <QApplication>
#include <QFrame>
#include <QSlider>
#include <QTranslator>

#include <gtest/gtest.h>

namespace {

using namespace Forms;

static_assert(sizeof(Ui_PartCommonGeneral) == 84 * sizeof(void*), "one member for each control");

class Screen : public QFrame {
    Q_OBJECT
    Q_PROPERTY(QPixmap backgroundPixmap READ background WRITE setBackground)

public:
    QPixmap background() const { return m_background; }
    void setBackground(const QPixmap& picture) { m_background = picture; }

    QPixmap m_background;
};

class Knob : public QSlider {
    Q_OBJECT
    Q_PROPERTY(QString formatLabel MEMBER m_format)
    Q_PROPERTY(QString namedAddress MEMBER m_address)
    Q_PROPERTY(QString lowAddress MEMBER m_low)

public:
    explicit Knob(QWidget* parent, const char* name = nullptr) : QSlider(parent) {}

    QString m_format, m_address, m_low;
};

constexpr Setting common[] = {{"maximum", 127}, {"orientation", Qt::Horizontal}, {"formatLabel", "%.0f"}};
constexpr Family knobs{Kind::dial, common, Setting{"singleStep", 4}};
constexpr Family frames{Kind::frame, {}};

constexpr Control rows[] = {
    {"box", nullptr, frames, {10, 20, 100, 50}, ""},
    {"volume", "box", knobs, {1, 2, 30, 31}, "FE/kVolume", Setting{"formatLabel", "%.1f"}, Named{"level"}},
    {"pan", nullptr, knobs, {3, 4, 30, 31}, "FE/kPan", Setting{"lowAddress", Address{"FE/kLow"}}},
};
constexpr Form form{"Mixer", {300, 200}, {}, {}, rows};

struct Ui_Mixer {
    template <class Visitor>
    void forEach(Visitor visit) {
        visit(box);
        visit(volume);
        visit(pan);
    }
    void retranslateUi(QWidget*) { forEach(Translator(form)); }

    QFrame* box = nullptr;
    Knob* volume = nullptr;
    Knob* pan = nullptr;
};

class Shouting : public QTranslator {
public:
    QString translate(const char* context, const char* text, const char*, int) const override {
        return QString(context) + "!" + text;
    }
    bool isEmpty() const override { return false; }
};

TEST(Form, MakesItsControlsFromItsRows) {
    Screen screen;
    Ui_Mixer ui;
    setupUi(ui, form, screen);

    EXPECT_EQ(screen.objectName(), "Mixer");
    EXPECT_EQ(screen.size(), QSize(300, 200));
    EXPECT_EQ(ui.volume->parentWidget(), ui.box);
    EXPECT_EQ(ui.volume->geometry(), QRect(1, 2, 30, 31));
    EXPECT_EQ(ui.volume->objectName(), "level");
    EXPECT_EQ(ui.pan->parentWidget(), &screen);

    EXPECT_EQ(ui.volume->maximum(), 127);
    EXPECT_EQ(ui.volume->orientation(), Qt::Horizontal);
    EXPECT_EQ(ui.volume->singleStep(), 4);
    EXPECT_EQ(ui.volume->m_format, "%.1f") << "its own format, not the family's";
    EXPECT_EQ(ui.pan->m_format, "%.0f");
}

TEST(Form, TranslatesTextsButNoAddresses) {
    Shouting language;
    QCoreApplication::installTranslator(&language);
    Screen screen;
    Ui_Mixer ui;
    setupUi(ui, form, screen);
    EXPECT_EQ(ui.pan->m_format, "Mixer!%.0f");
    EXPECT_EQ(ui.pan->m_address, "FE/kPan");
    EXPECT_EQ(ui.pan->m_low, "FE/kLow");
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
    Showroom::furnish(memory, partCommonGeneral);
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

#include "forms_test.moc"
