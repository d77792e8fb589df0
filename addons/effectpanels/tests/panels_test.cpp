/*
 * Tests the effect panels through their child widgets, which are looked up by object name. The
 * first tests use editors that are bound to no instrument and edit an effect of their own. The
 * BoundPanel tests bind a hall reverb panel to a Console and check both directions: what the user
 * moves reaches the console at once, and what the console changes reaches the panel through the
 * event loop. The last test covers the add-ons that open the panels.
 */
#include "addons/effectpanels/ostraeditor.h"
#include "art/fonts.h"
#include "cma/tables/effecttables.h"
#include "console/parameternames.h"
#include "console/tests/console.h"
#include "host/memapi/editorstate.h"
#include "widgets/cdial.h"
#include "widgets/cfader.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cpixmapslider.h"
#include "widgets/ctextslider.h"
#include "widgets/forms/layout.h"

#include <QTest>

#include <gtest/gtest.h>

namespace {

// A control that isn't there gives "missing", so the test fails on a readable comparison instead
// of a null pointer.
QString textOf(const OstraEditor& panel, const char* control) {
    const auto* found = panel.findChild<RangeControl*>(control);
    return found ? found->textOf(found->value()) : "missing";
}
void move(const OstraEditor& panel, const char* control, int value) {
    panel.findChild<RangeControl*>(control)->setValue(value);
}
// Orange is the normal colour of a value; whatever differs from it passes as grey here.
bool looksGrey(const OstraEditor& panel, const char* value) {
    return panel.findChild<CTextSlider*>(value)->foregroundColor() != QColor(255, 153, 0);
}

TEST(EffectPanel, EditsAnEffectOfItsOwnUntilItIsBound) {
    // Each case moves one control of a parameter and reads the value and the text from its
    // partner, so a knob and its number field must follow each other in either direction. Padding
    // is removed before the texts are compared.
    const struct {
        const EffectPanel& panel;
        const char *control, *other;
        int value;
        const char* text;
    } cases[] = {
        {Panels::touchWah, "knob11", "value11", 69, "+5"},
        {Panels::autoWah, "value1", "knob1", 254, "20.00Hz"},
        {Panels::compressor, "knob1", "value1", 0, "-†dB"},
        {Panels::flanger, "value1", "knob1", 0, "0.040Hz"},
        {Panels::equaliser, "knob1", "value1", 72, "1.00kHz"},
    };
    for (const auto& [panel, control, other, value, text] : cases) {
        const OstraEditor editor(panel, panel.blocks.front());
        move(editor, control, value);
        EXPECT_EQ(editor.findChild<RangeControl*>(other)->value(), value) << panel.effect.name;
        EXPECT_EQ(textOf(editor, other).remove(' '), text) << panel.effect.name;
    }
    OstraEditor wah(Panels::touchWah, EffectPanel::insertion);
    // Preset 1 of the touch wah is "Mild": its first value is 52, and its sixth, the type, is 1,
    // which reads "Mid".
    wah.effect().setPreset(1);
    EXPECT_EQ(wah.findChild<CDial*>("knob1")->value(), 52);
    EXPECT_EQ(textOf(wah, "type"), "Mid");
}

TEST(EffectPanel, GreysWhatDoesNotCountButLetsItBeMoved) {
    Art::registerFonts(); // the linker leaves out a library that nobody calls, and its pictures with it
    const OstraEditor wah(Panels::pedalWah, EffectPanel::insertion);
    auto* top = wah.findChild<CFader*>("top");
    // A pixmap's cache key stays the same as long as its contents do, so comparing keys shows
    // whether the strip was swapped without comparing pixels.
    const auto strip = [&] { return top->stripPixmap().cacheKey(); };
    const auto normal = strip();
    move(wah, "bottom", 80);
    // Top counts while it is at least as high as bottom: 79 against 80 turns it grey, and 80
    // against 80 brings it back. It stays enabled throughout, or the user couldn't move it back.
    move(wah, "top", 79);
    EXPECT_NE(strip(), normal);
    EXPECT_TRUE(top->isEnabled());
    move(wah, "top", 80);
    EXPECT_EQ(strip(), normal);

    const OstraEditor phaser(Panels::phaserMono, EffectPanel::chorus);
    EXPECT_TRUE(looksGrey(phaser, "value7")) << "from the start";
    // These follow the mono table of colours: row 3 is 1, 0, 1, so mode 0 keeps the colour and
    // mode 1 greys it. Row 5 ends in 0, so mode 2 is grey.
    const struct {
        int stage, mode;
        bool grey;
    } cases[] = {{3, 0, false}, {3, 1, true}, {1, 1, false}, {5, 2, true}};
    for (const auto& [stage, mode, grey] : cases) {
        move(phaser, "stage", stage);
        move(phaser, "mode", mode);
        EXPECT_EQ(looksGrey(phaser, "value7"), grey) << stage << ' ' << mode;
    }
}

TEST(EffectPanel, ShowsAValueInPlaceOfTheWholeCaption) {
    OstraEditor wah(Panels::touchWah, EffectPanel::insertion);
    for (const auto& [slider, value] : {std::pair("top", "topValue"), {"bottom", "bottomValue"}}) {
        auto* floating = wah.findChild<QWidget*>(value);
        // Beside the value, which is at the right end now.
        const QRect caption(floating->pos(), QSize(40, floating->height()));
        move(wah, slider, 127);
        const auto image = [](const QPixmap& picture) {
            return picture.toImage().convertToFormat(QImage::Format_RGB32);
        };
        // The same piece cut from the page without captions. The panel differs from it while the
        // caption is visible and must equal it once the value is shown, so no remnant of the
        // caption may stick out.
        const QImage bare =
            image(NS_Utilities::loadPixmap(Forms::barePage(":/img/owah_bak_tch.png"))).copy(caption);
        EXPECT_NE(image(wah.grab(caption)), bare) << slider;
        floating->show();
        EXPECT_EQ(image(wah.grab(caption)), bare) << slider;
    }
}

TEST(EffectPanel, HasNoMixWhereItIsASendEffect) {
    // Slot 6, the mix, belongs to the seventh knob and value, which disappear in the chorus block
    // only. isHidden also works for an editor that was never shown, where isVisible would be false
    // for every child.
    for (const auto block : Panels::flanger.blocks) {
        const OstraEditor flanger(Panels::flanger, block);
        for (const char* control : {"knob7", "value7"})
            EXPECT_EQ(flanger.findChild<QWidget*>(control)->isHidden(), block == EffectPanel::chorus);
        EXPECT_FALSE(flanger.findChild<QWidget*>("knob6")->isHidden());
    }
}

TEST(EffectPanel, ShowsTheLevelsOfTheInstrument) {
    OstraEditor wah(Panels::autoWah, EffectPanel::insertion),
        compressor(Panels::compressor, EffectPanel::master);
    const auto shown = [](OstraEditor& panel, const char* lamp) {
        return panel.findChild<CPixmapSlider*>(lamp)->value();
    };
    for (const int level : {0, 5, 7, 100}) {
        wah.meterChanged(level);
        EXPECT_EQ(shown(wah, "level"), std::min(level, 7));
    }
    // Two meters share one number: the low byte is the first level, 12, and the next byte is the
    // second, 30.
    compressor.meterChanged(30 << 8 | 12);
    EXPECT_EQ(shown(compressor, "level"), 12);
    EXPECT_EQ(shown(compressor, "level2"), 30);
}

class BoundPanel : public testing::Test {
protected:
    // Mode and reverb type are set before binding, so that the console already has a hall when the
    // panel first reads it.
    BoundPanel() {
        console->set(kEditorState::kMode, EditorMode::Multi);
        console->set(kMultiReverbParam16::kTypeIndex, 1);
        EXPECT_EQ(hall.setMemAPI(&*console), S_OK);
        hall.show();
    }
    int time() { return console->get(kMultiReverbParam16::kParameter1); }
    QString told() { return hall.findChild<CLabelDisplay*>("shownName")->text(); }

    // The order of these members matters: slider is looked up in hall, and hall is destroyed
    // before the console it is bound to.
    const Console console;
    OstraEditor hall{Panels::reverbHall, EffectPanel::reverb};
    RangeControl& slider = *hall.findChild<RangeControl*>("slider1");
};

TEST_F(BoundPanel, WritesWhatTheUserMovesAndShowsTheRest) {
    EXPECT_EQ(slider.value(), time());
    const QString resting = told();
    EXPECT_EQ(resting, "QUELTA HALL");
    const QImage before = hall.findChild<CReverbGraph*>()->grab().toImage();

    console->set(kMultiReverbParam16::kParameter1, 60);
    // The change arrives through the event loop, so the test has to let events run until the
    // slider has followed.
    EXPECT_TRUE(QTest::qWaitFor([&] { return slider.value() == 60; }));
    EXPECT_EQ(told(), resting);
    EXPECT_NE(hall.findChild<CReverbGraph*>()->grab().toImage(), before);

    // A move in the panel is written without waiting, and the display names the parameter for a
    // while before it returns to the effect's name. The change from the console above left the
    // name alone.
    slider.setValue(20);
    EXPECT_EQ(time(), 20);
    EXPECT_EQ(told(), "REVERB TIME");
    EXPECT_EQ(hall.findChild<CLabelDisplay*>("shownValue")->text().remove(' '),
              slider.textOf(20).toUpper().remove(' '));
    EXPECT_TRUE(QTest::qWaitFor([&] { return told() == resting; }));
}

TEST_F(BoundPanel, LetsTheArrowKeysGoOnWithTheLastControl) {
    QWidget& thumb = slider;
    QTest::mousePress(&thumb, Qt::LeftButton, {}, {30, 7});
    QTest::mouseRelease(&thumb, Qt::LeftButton, {}, {30, 7});
    EXPECT_EQ(hall.focusProxy(), &thumb);
    const int before = time();
    QTest::keyClick(hall.focusProxy(), Qt::Key_Right);
    EXPECT_EQ(time(), before + 1);
    // A click on the panel's own surface lets go of the last control, so arrow keys no longer move
    // it.
    QTest::mouseClick(&hall, Qt::LeftButton, {}, {5, 160});
    EXPECT_EQ(hall.focusProxy(), nullptr);
}

// For a moment the panel still stands there when the instrument has another effect already.
TEST_F(BoundPanel, LeavesTheValuesOfAnyOtherEffectAlone) {
    const auto values = [&] {
        std::vector<int> values;
        for (int slot = 0; slot < 16; ++slot) {
            ParameterAddress at = kVoiceInsertionBlockParam16::kParameter1;
            at.param += slot;
            values.push_back(console->get(at));
        }
        return values;
    };
    for (const EffectPanel* panel : Panels::all) {
        OstraEditor editor(*panel, EffectPanel::insertion);
        ASSERT_EQ(editor.setMemAPI(&*console), S_OK);
        for (int type = 0; type < static_cast<int>(CMA::insertionParameterSpecTable.size()); ++type) {
            console->set(kVoiceInsertionBlockParam16::kTypeIndex, type);
            // Taken after the type changed but before the editor can react. Whatever the editor
            // writes while the events are processed would then show up as a difference.
            const std::vector<int> chosen = values();
            QCoreApplication::processEvents();
            EXPECT_EQ(values(), chosen) << panel->effect.name << " shows type " << type;
        }
    }
}

TEST(EffectAddOn, OpensAPanelForEachBlockThatHasTheEffect) {
    const Console console;
    for (const EffectPanel* panel : Panels::all) {
        IGenericEditorPluginInterface* addOn = Panels::makeAddOn(*panel);
        const int count = static_cast<int>(panel->blocks.size());
        EXPECT_EQ(addOn->featureCount(), count);
        // Features are counted from 1: the reverbs have a single one, and this is its number.
        EXPECT_EQ(addOn->featureInfo(1)->title, panel->effect.name);
        addOn->Release();
    }
}

} // namespace
