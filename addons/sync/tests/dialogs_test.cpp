/*
 * Opens the dialogs of the synchronisation add-on in a hosted plug-in and works them with keys,
 * clicks and control values, with a software instrument at the other end of a cable. The fixture
 * keeps the open window in a guarded pointer, so tests see that a dialog has gone when the pointer
 * turns null. They then check the console's parameters, the preferences or the pictures shown.
 * Transfers and closing need the event loop, so their results are waited for with a time limit.
 */
#include "console/csyncmanager.h"
#include "console/parameternames.h"
#include "console/waitingtime.h"
#include "console/zentraqobject.h"
#include "genericeditor/tests/pluginhost.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/iprefsquery.h"
#include "host/memapi/preferences.h"
#include "utilities/pictures.h"
#include "widgets/cbgframe.h"
#include "widgets/cexpress.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cvpopup.h"
#include "widgets/forms/layout.h"

#include <QPointer>

namespace {

// The numbers count from 1 in the order of the add-on's feature table, so both have to change
// together.
enum Feature { initMixing = 1, initPart, setup, utility, dataSync, onlineSync };
constexpr int multiMode = EditorMode::Multi, found = OnlineState::Found, online = OnlineState::Synchronised;

class Dialogs : public PluginHost {
protected:
    void SetUp() override {
        PluginHost::SetUp();
        console->set(kEditorState::kMode, multiMode);
    }

    void open(Feature feature) {
        dialog = openFeature("{E3D8C25A-D22E-4F31-BC92-EB36645B1D80}", feature);
        ASSERT_TRUE(dialog);
    }
    void press(Qt::Key key) { QTest::keyClick(dialog, key); }
    template <class Control>
    Control* control(const char* name) {
        return dialog->findChild<Control*>(name);
    }
    bool offersStart() { return control<COnOffButton>("btnStart")->isVisible(); }
    // Above a lamp or at its right, on the page behind it. Where a panel has no lamp left, the plate shows,
    // whose lines are of one colour each.
    bool hasCaption(const char* lamp, const char* background) {
        // A lamp at (100, 50) of 20 by 10 pixels gives an area from (98, 38), 82 wide and 22 high.
        // It has a caption if some row of it has more than one colour and it differs from the same
        // area of the bare page.
        const QRect place = control<QWidget>(lamp)->geometry().adjusted(-2, -12, 60, 0);
        const auto* frame = qobject_cast<CBgFrame*>(dialog.data());
        const QImage page = frame->backgroundPixmap().toImage().copy(place);
        const QPixmap bare = NS_Utilities::loadPixmap(Forms::barePage(background));
        bool isPlain = true;
        for (int y = 0; y < page.height(); ++y)
            for (int x = 0; x < page.width(); ++x) isPlain = isPlain && page.pixel(x, y) == page.pixel(0, y);
        return !isPlain && page != bare.toImage().copy(place);
    }
    bool isClosed(int milliseconds = 5000) {
        return QTest::qWaitFor([this] { return !dialog; }, milliseconds);
    }
    void atPanel(CMA::SysExAddress address, std::uint8_t value) {
        cable.instrument().operate(address, {value});
        cable.instrument().finish();
    }

    // Turns null when the window is destroyed, which is what isClosed() waits for.
    QPointer<QWidget> dialog;
};

TEST_F(Dialogs, TakeKeysAndMenusOnlyWhileTheyAreShown) {
    cable.setPlugged(false); // an instrument would bring a dialog of its own
    console->set(kPartSoloParam8::kCurrentSelectPart, 0);
    for (const Feature feature : {initMixing, initPart, setup, dataSync, onlineSync}) {
        open(feature);
        EXPECT_TRUE(console->isMenuBarLocked());
        // The key goes to the main window, not to the dialog. While the menus are locked, the
        // current part has to stay 0.
        QTest::keyClick(window(), Qt::Key_Down, Qt::ControlModifier);
        EXPECT_EQ(console->get(kPartSoloParam8::kCurrentSelectPart), 0);
        press(Qt::Key_Escape);
        EXPECT_TRUE(isClosed());
        EXPECT_FALSE(console->isMenuBarLocked());
    }
    // One that is open gives way to the next, and goes with its page.
    open(setup);
    // open() overwrites the fixture's pointer, so the first window needs one of its own.
    const QPointer<QWidget> first = dialog;
    open(initMixing);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !first; }));
    page->Show(false);
    EXPECT_TRUE(isClosed());
    EXPECT_FALSE(console->isMenuBarLocked());
}

TEST_F(Dialogs, GoOnlineOnceTheInstrumentIsPluggedIn) {
    cable.setPlugged(false);
    object->notify({hostPortsChanged});
    open(onlineSync);
    EXPECT_FALSE(offersStart());
    press(Qt::Key_Return);
    // The dialog stays open meanwhile: the news of the ports has to reach its panel, which then
    // allows the start.
    cable.setPlugged(true);
    object->notify({hostPortsChanged});
    EXPECT_TRUE(QTest::qWaitFor([&] { return offersStart(); }));
    press(Qt::Key_Return);
    EXPECT_TRUE(isClosed(20000));
    EXPECT_EQ(console->get(kEditorState::kOnline), online);
}

TEST_F(Dialogs, NameWhatIsWrongAndCanStartAgain) {
    // Shorter waiting times let the time-out come well within the 20 seconds below.
    shortenWaitingTimes(10);
    open(onlineSync);
    cable.instrument().disturb(SoftwareInstrument::Fault::Silent, 20);
    press(Qt::Key_Return);
    EXPECT_FALSE(offersStart());
    EXPECT_TRUE(QTest::qWaitFor([&] { return offersStart(); }, 20000));
    const auto* bar = dialog->findChild<CExpress*>("lblFront");
    EXPECT_EQ(bar->backgroundPixmap().toImage(), QPixmap(":/img/brvd_bar_alert_bulk.png").toImage());

    // The same dialog has to recover: the second start must replace the error and go through.
    shortenWaitingTimes(1);
    cable.instrument().disturb(SoftwareInstrument::Fault::None);
    press(Qt::Key_Return);
    EXPECT_TRUE(isClosed(20000));
    EXPECT_EQ(console->get(kEditorState::kOnline), online);
}

TEST_F(Dialogs, ReachAnInstrumentWithAnotherDeviceNumber) {
    constexpr int device = 4;
    // Applying the panel's settings stores the device number, so it is put back even when an
    // ASSERT leaves the test early.
    const auto restoreSettings = qScopeGuard([this] {
        console->MAPI_prefs()->setValue(Preferences::deviceNumber, 0);
        console->MAPI_prefs()->keep();
    });
    cable.instrument().setDeviceNumber(device);
    open(onlineSync);
    control<CVPopup>("lstDeviceNumber")->setValue(device);
    press(Qt::Key_Return);
    ASSERT_TRUE(isClosed(20000));
    EXPECT_EQ(console->get(kEditorState::kOnline), online);
    open(dataSync);
    control<COnOffButton>("btnClear")->click();
    control<COnOffButton>("btnMaster")->click(); // begins with single parameters
    press(Qt::Key_Return);
    EXPECT_TRUE(isClosed(20000));
}

// Whenever he does that, up to the moment in which the success is shown.
TEST_F(Dialogs, StartAnewInTheModeThatTheInstrumentChooses) {
    int mode = multiMode;
    for (const int current : {Preferences::synchronisesCurrent, Preferences::currentToEditor})
        console->MAPI_prefs()->setValue(current, 1);
    for (const int state : {found, online}) {
        for (const int percent : {0, 10, 40, 99, 100}) {
            SCOPED_TRACE(testing::Message() << "from state " << state << " at " << percent << " percent");
            console->set(kEditorState::kOnline, state);
            open(onlineSync);
            // Alternates between 0 and multiMode. SetUp() leaves the console in multiMode, so the
            // first round asks for 0, and each of the ten rounds asks for the mode that the one
            // before didn't.
            mode = multiMode - mode;
            // Serves as the connection's context. Disconnecting it after the first hit keeps the
            // restarted transfer from changing the mode again, and its destruction ends a
            // connection that was never used.
            QObject once;
            const auto changeMode = [&](int progress) {
                if (progress < percent) return;
                cable.instrument().operate(CMA::Messages::Mode, {static_cast<std::uint8_t>(mode)});
                console->autoSyncManager()->disconnect(&once);
            };
            // Progress signals cover the run itself; for 100 percent the change comes with
            // syncAbort, at the end. Both signals need the same signature for this choice.
            const auto news = percent < 100 ? &CSyncManager::syncProgress : &CSyncManager::syncAbort;
            QObject::connect(console->autoSyncManager(), news, &once, changeMode);
            press(Qt::Key_Return);
            EXPECT_TRUE(isClosed(20000));
            EXPECT_TRUE(QTest::qWaitFor([&] { return console->isSynchronised(); }, 5000));
            EXPECT_EQ(console->get(kEditorState::kMode), mode);
            EXPECT_EQ(console->isVoiceMode(), mode != multiMode);
        }
    }
}

TEST_F(Dialogs, StartWhenTheConsoleHasReadWhatWasChanged) {
    goOnline();
    emit console->face()->waitBulk(true);
    open(setup);
    emit console->face()->waitBulk(false); // which leaves the dialog its keys
    press(Qt::Key_Escape);
    EXPECT_TRUE(isClosed());
    for (const bool stops : {true, false}) {
        // Two different numbers, so that each round changes something that the console has to
        // read.
        atPanel(CMA::Messages::MultiNumber, stops ? 3 : 4);
        ASSERT_TRUE(QTest::qWaitFor([&] { return console->isReading(); }));
        open(onlineSync);
        press(Qt::Key_Return);
        // The start is pending while the console still reads, and Stop is offered already.
        EXPECT_TRUE(console->isReading());
        EXPECT_TRUE(control<COnOffButton>("btnStop")->isVisible());
        if (stops) {
            control<COnOffButton>("btnStop")->click();
            EXPECT_TRUE(offersStart());
            // Stop withdraws the start only; the console's own reading goes on to its end.
            EXPECT_TRUE(console->isReading());
            ASSERT_TRUE(QTest::qWaitFor([&] { return console->isReady(); }, 20000));
            EXPECT_TRUE(console->isSynchronised());
            press(Qt::Key_Escape);
        }
        EXPECT_TRUE(isClosed(20000));
    }
}

TEST_F(Dialogs, AreOfferedAgainWhenTheInstrumentLeavesTheEditorsMode) {
    const auto isOffered = [&] {
        QWidget* opened = nullptr;
        object->userInterface().findEditorWindow(QUuid("{E3D8C25A-D22E-4F31-BC92-EB36645B1D80}"), onlineSync,
                                                 &opened);
        return opened != nullptr;
    };
    goOnline();
    atPanel(CMA::Messages::Mode, EditorMode::Voice); // so soon, another window could be in the user's way
    EXPECT_TRUE(QTest::qWaitFor(isOffered, 10000));
    goOnline();
    open(dataSync); // where he has opened one himself, it isn't
    atPanel(CMA::Messages::Mode, multiMode);
    EXPECT_TRUE(QTest::qWaitFor(isOffered, 500));
}

TEST_F(Dialogs, StoreThePreferencesOnlyWhenTheyAreAccepted) {
    IPrefsQuery& preferences = *console->MAPI_prefs();
    // Differs from the stored value in any case: 1 becomes 2, and anything else becomes 1.
    const int before = preferences.number(Preferences::sliderMode), chosen = before == 1 ? 2 : 1;
    // Escape comes first, while the old value is still stored; after Return it would be the chosen
    // one.
    for (const auto& [key, expected] : {std::pair(Qt::Key_Escape, before), {Qt::Key_Return, chosen}}) {
        open(setup);
        control<CVPopup>("lstSliderMouseControl")->setValue(chosen);
        press(key);
        EXPECT_TRUE(isClosed());
        EXPECT_EQ(preferences.number(Preferences::sliderMode), expected);
    }
    // Reads the settings directly, past the console, to see that the value was really written out.
    const QSettings settings(QSettings::UserScope, "VELTRIX", "SonorakEditor");
    EXPECT_EQ(settings.value(QString("preferences/enum%1").arg(Preferences::sliderMode)).toInt(), chosen);
}

TEST_F(Dialogs, InitialiseTheChosenPartsAndOfferThemAgain) {
    const auto volume = [](int part) { return kMultiPartParam8::kVolume.at(part); };
    console->set(kEditorState::kSelectPartBar, 0);
    // 11 is a marker: it has to be gone from the part that was chosen and left in the other.
    for (const int part : {2, 3}) console->set(volume(part), 11);
    open(initMixing);
    control<COnOffButton>("btnClear")->click();
    EXPECT_FALSE(offersStart());
    control<CPluralButtons>("btnsPart")->setOn(true, 2);
    // Setting the buttons from code is followed by the signal for a change, so that the dialog
    // takes note of it.
    emit control<CPluralButtons>("btnsPart")->onOffChanged();
    press(Qt::Key_Return);
    EXPECT_TRUE(isClosed());
    EXPECT_NE(console->get(volume(2)), 11);
    EXPECT_EQ(console->get(volume(3)), 11);

    // A new dialog begins with the choice that the add-on has kept from the last one.
    open(initMixing);
    EXPECT_TRUE(control<CPluralButtons>("btnsPart")->isOn(2));
    EXPECT_FALSE(control<CPluralButtons>("btnsPart")->isOn(3));
}

TEST_F(Dialogs, InitialiseAMultiForGeneralMidi) {
    for (const int from : {0, 1}) {
        open(initMixing);
        control<CVPopup>("lstTemplate")->setValue(from);
        control<COnOffButton>("btnAll")->click();
        press(Qt::Key_Return);
        EXPECT_TRUE(isClosed());
        // Entry 0 gives 63 for both parts; entry 1 gives 0 for part 1 and 127 for part 10.
        // Addresses count parts from 0, so at(9) is part 10.
        EXPECT_EQ(console->get(kMultiPartVoice::kBankSelectMsb), from == 0 ? 63 : 0) << "part 1";
        EXPECT_EQ(console->get(kMultiPartVoice::kBankSelectMsb.at(9)), from == 0 ? 63 : 127) << "part 10";
    }
}

TEST_F(Dialogs, HaveNoCaptionWithoutItsLamp) {
    open(initMixing);
    // The template stands between the other two, so the captions have to vanish and come back in
    // the same dialog.
    for (const int from : {0, 2, 1}) { // 2 is a template
        control<CVPopup>("lstTemplate")->setValue(from);
        for (const char* lamps : {"btnMaster", "btnsPart", "btnAD"})
            EXPECT_EQ(hasCaption(lamps, ":/img/brvd_bak_mix_init.png"), from != 2) << lamps;
    }

    open(initPart);
    for (const char* choice : {"btnAll", "btnClear"}) {
        control<COnOffButton>(choice)->click();
        constexpr char elements[] = ":/img/brvd_bak_init_voi_element.png";
        // After Clear the caption of btnWave has to go, while that of btnCommon stays.
        EXPECT_EQ(hasCaption("btnWave", elements), choice == QByteArray("btnAll"));
        EXPECT_TRUE(hasCaption("btnCommon", elements));
    }

    goOnline();
    open(dataSync);
    for (const int mode : {0, multiMode}) {
        console->set(kEditorState::kModeOnHardwareSide, mode);
        QTest::qWait(50);
        for (const char* lamp : {"btnCurrentMix", "btnMaster"})
            EXPECT_EQ(hasCaption(lamp, ":/img/brvd_bak_bulk.png"), mode == multiMode) << lamp;
    }
}

TEST_F(Dialogs, InitialiseTheChosenElementsOfAVoice) {
    const auto level = [](int element) { return kVoiceElementParam8::kPan.of(element); };
    const int part = console->get(kEditorState::kSelectPart);
    for (const int element : {0, 1}) console->set(level(element).at(part), 11);
    open(initPart);
    control<COnOffButton>("btnClear")->click();
    control<CPluralButtons>("btnsElement")->setOn(true, 1);
    emit control<CPluralButtons>("btnsElement")->onOffChanged();
    press(Qt::Key_Return);
    EXPECT_TRUE(isClosed());
    EXPECT_EQ(console->get(level(0).at(part)), 11);
    EXPECT_NE(console->get(level(1).at(part)), 11);
}

// Also where the editor isn't in step with the instrument.
TEST_F(Dialogs, TransferTheChosenDataInTheChosenDirection) {
    goOnline();
    const ParameterAddress volume = kMultiPartParam8::kVolume.at(2);
    for (const int state : {online, found}) {
        SCOPED_TRACE(state);
        console->set(kEditorState::kOnline, state);
        {
            // With the output suspended, the instrument doesn't learn of the 21. The two then
            // differ, and the value changes only if the transfer really brings the instrument's
            // own.
            const SuspendedMidiOutput offTheCable(*console);
            console->set(volume, 21);
        }
        open(dataSync);
        EXPECT_TRUE(offersStart());
        control<QWidget>("btnReceive")->setFocus();
        // The click goes to (8, 8) in the widget, not to its centre, which is QTest's default.
        QTest::mouseClick(control<QWidget>("btnReceive"), Qt::LeftButton, {}, {8, 8});
        press(Qt::Key_Return);
        EXPECT_TRUE(isClosed(20000));
        EXPECT_NE(console->get(volume), 21);
    }
}

} // namespace
