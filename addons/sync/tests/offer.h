/*
 * Drives an editor and a software instrument through Online Sync as a user would. SetUp() leaves
 * the editor offline with fixed preferences and answers to its questions, so that the next reply
 * of the instrument brings the dialog. synchronise() waits for that dialog, presses Return and
 * waits for the end. Panel acts and faults go to the instrument behind the cable, and their
 * effects reach the editor later through other threads; a test therefore calls settles() or
 * another wait before it looks at the editor.
 */
#pragma once

#include "console/cmidireceive.h"
#include "console/parameternames.h"
#include "console/syncchoice.h"
#include "console/waitingtime.h"
#include "console/zentraassistant.h"
#include "console/zentraqobject.h"
#include "genericeditor/tests/pluginhost.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/iprefsquery.h"
#include "utilities/dialogs.h"
#include "widgets/cexpress.h"
#include "widgets/clabeldisplay.h"
#include "widgets/clibrarylist.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cradiobutton.h"

#include <QPointer>
#include <QSignalSpy>
#include <QTemporaryDir>

using namespace ZentraEditorMidi;

inline constexpr const char* syncAddOn = "{E3D8C25A-D22E-4F31-BC92-EB36645B1D80}";
inline constexpr int setup = 3, dataSync = 5, onlineSync = 6, storeMixing = 3;
inline constexpr ParameterAddress volumeOfPart = kMultiPartParam8::kVolume.at(2);
inline constexpr ParameterAddress volumeOfVoice = kVoiceCommonParam8::kVolume;
inline constexpr ParameterAddress masterVolume = kSystemParam8::kMasterVolume;

// How the dialog shows a group.
enum Shown { ToEditor, ToInstrument, Off };
using Groups = std::array<Shown, 3>;
// The order is that of groupsIn(): master, current, voices. The voices are Off because SetUp()
// switches them off.
inline constexpr Groups asStored{ToEditor, ToEditor, Off};
inline constexpr Groups keepsCurrent{ToEditor, ToInstrument, Off};

// The editor before a synchronisation, with an instrument that can be switched off.
class Offer : public PluginHost {
protected:
    void SetUp() override {
        shortenWaitingTimes(4); // before the editor begins to ask for the instrument
        PluginHost::SetUp();
        // Unsaved changes are dropped and other questions get a Yes, so no test halts at a message
        // unless it sets its own handler.
        NS_Utilities::dialogs().message = [](auto&&, auto&&, auto&&, const QString& question, auto&&...) {
            return question.startsWith("Save changes") ? QMessageBox::No : QMessageBox::Yes;
        };
        // Both give the same file, so that DSL_load reads what DSL_saveAs wrote.
        NS_Utilities::dialogs().saveFileName =
            NS_Utilities::dialogs().openFileName = [this](auto&&...) { return folder.filePath("mine.K2E"); };
        for (const auto& [isOn, toEditor] : syncPreferences) {
            preferences().setValue(isOn, 1);
            preferences().setValue(toEditor, 1);
        }
        // Comes after the loop, so that its value is the last one set.
        preferences().setValue(Preferences::synchronisesVoices, 0); // they take a while
        preferences().setValue(Preferences::startsAtOnce, 0);
        console->setOnlineSyncSuppressed(false);
        console->set(kEditorState::kOnline, OnlineState::Offline); // the next answer brings the dialog
    }
    void TearDown() override {
        shortenWaitingTimes(1);
        // The file name handlers refer to this fixture and must be gone before it is.
        NS_Utilities::dialogs() = {};
        PluginHost::TearDown();
    }

    IPrefsQuery& preferences() { return *console->MAPI_prefs(); }
    int preference(int number) { return preferences().number(number); }
    // Null also while the window exists but is hidden, so call dialogOpens() before using the
    // result.
    QWidget* dialog() {
        QWidget* found = nullptr;
        object->userInterface().findEditorWindow(QUuid(syncAddOn), onlineSync, &found);
        return found && found->isVisible() ? found : nullptr;
    }
    bool dialogOpens() {
        return QTest::qWaitFor([this] { return dialog() != nullptr; }, 20000);
    }
    static Groups groupsIn(QWidget* shown) {
        const auto group = [&](const char* isOn, const char* toPC) {
            if (!shown->findChild<COnOffButton*>(isOn)->isChecked()) return Off;
            return shown->findChild<CRadioButton*>(toPC)->isChecked() ? ToEditor : ToInstrument;
        };
        return {group("btnMaster", "btnMasterPC"), group("btnCurrent", "btnCurrentPC"),
                group("btnVoice", "btnVoicePC")};
    }
    QString textOfVoices() { return dialog()->findChild<CLabelDisplay*>("textVoiceDirection")->text(); }
    static void press(QWidget* shown, Qt::Key key) { QTest::keyClick(shown, key); }
    bool isOnline() {
        const bool isDone = QTest::qWaitFor(
            [this] { return !dialog() && console->isReady() && console->isSynchronised(); }, 60000);
        // Set here without waiting for that moment, so that a connection lost right afterwards
        // brings the dialog again.
        console->setOnlineSyncSuppressed(false); // as the closed dialog does after a moment
        return isDone;
    }
    // The editor has heard what was done at the panel, and has read what it has to.
    bool settles() {
        QTest::qWait(100); // the threads of the ports hand it on
        bool isHeard = false;
        // Quiet input alone isn't enough, as the editor may still be reading because of it; hence
        // isReady() is needed too.
        console->midiReceive()->whenQuiet(*console->face(), [&](bool) { isHeard = true; });
        return QTest::qWaitFor([&] { return isHeard && console->isReady(); }, 20000);
    }
    // Return in the dialog that has opened by itself.
    void synchronise() {
        // A failed ASSERT leaves this method only, and the calling test goes on.
        ASSERT_TRUE(dialogOpens());
        press(dialog(), Qt::Key_Return);
        ASSERT_TRUE(isOnline());
    }
    void switchOff() {
        cable.instrument().disturb(SoftwareInstrument::Fault::Silent);
        // Returns once the editor has noticed, so that what follows at the panel stays unseen.
        // switchOn() doesn't wait; synchronise() does.
        ASSERT_TRUE(QTest::qWaitFor([this] { return console->get(kEditorState::kOnline) == 0; }, 20000));
    }
    void switchOn() { cable.instrument().disturb(SoftwareInstrument::Fault::None); }
    void atPanel(std::initializer_list<std::uint8_t> bytes) {
        cable.instrument().operate(std::vector(bytes));
        cable.instrument().finish();
    }
    // Lists the lit marks in a fixed order: F, G, M, then the voices by part. F and M with the
    // voice of part 2 give "FMV2", and none gives "".
    std::string marks() {
        std::string lit;
        for (const auto& [mark, name] :
             {std::pair(kEditFlag::kAll, 'F'), {kEditFlag::kGlobal, 'G'}, {kEditFlag::kMulti, 'M'}})
            if (console->get(mark)) lit += name;
        for (int part = 0; part < 16; ++part)
            if (console->get(kEditFlag::kVoice.at(part))) lit += "V" + std::to_string(part);
        return lit;
    }
    NS_Utilities::TDocuSaveLoad& document() { return *console->face(); }

    const QTemporaryDir folder;
};
