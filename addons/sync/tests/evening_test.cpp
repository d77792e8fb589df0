// What a musician does in an evening, with Return in Online Sync whenever it is offered. Nobody's stored work
// is lost.

#include "addons/sync/tests/offer.h"
#include "host/qtplugserver/hostplugin.h"

namespace {

constexpr int mixing = ZentraIMemAPI::mixingVoices;
constexpr std::uint8_t part = 2;
constexpr const char* storeAddOn = "{3372118D-DF1E-44F0-94AF-C0DCE4C1CD2D}";
constexpr int storeVoice = 4;

class Evening : public Offer {
protected:
    // The first voice that the edited multi has of its own.
    QByteArray ownVoice() {
        QByteArray voice;
        console->getContentData(voice, mixing, 0);
        return voice;
    }
    // At the panel. The editor reads it.
    QByteArray choose(std::uint8_t multi) {
        atPanel({0x64, 0x04, 0x00, multi});
        EXPECT_TRUE(settles());
        return ownVoice();
    }
    // A multi gets the voice of one of its parts as its own.
    QByteArray storeWith(std::uint8_t multi, std::uint8_t part) {
        choose(multi);
        atPanel({0x70, 0x00, 0x00, part, 0x3C, 0});
        atPanel({0x70, 0x00, 0x09, multi});
        EXPECT_TRUE(settles());
        return ownVoice();
    }
    void plug(bool in) {
        cable.setPlugged(in);
        object->notify({hostPortsChanged});
    }
    // By Return in the dialog that stores a voice, in the first of the user's banks.
    void store(int place) {
        console->set(kEditorState::kSelectPart, part);
        const QPointer dialog = openFeature(storeAddOn, storeVoice);
        auto* list = dialog->findChild<CLibraryList*>();
        list->selectItem(place);
        emit list->selectChanged();
        press(dialog, Qt::Key_Return);
        if (dialog) dialog->close();
    }
};

TEST_F(Evening, MultisKeepTheVoicesThatTheyHaveOfTheirOwn) {
    synchronise();
    const QByteArray ofFirst = storeWith(0, 4), ofSixth = storeWith(5, part);
    ASSERT_FALSE(ofFirst.isEmpty() || ofSixth.isEmpty() || ofFirst == ofSixth);
    const std::pair<const char*, std::function<void()>> acts[] = {
        {"switched off and on",
         [&] {
             switchOff();
             atPanel({0x64, 0x04, 0x00, 0}); // as it begins
             switchOn();
             synchronise();
         }},
        {"opened",
         [&] {
             EXPECT_EQ(document().DSL_saveAs(nullptr, 0), S_OK);
             choose(0);
             EXPECT_EQ(document().DSL_load(nullptr, 0), S_OK);
             console->startOnlineSync(false, false);
             synchronise();
         }},
        {"stored", [&] { EXPECT_EQ(console->sendStoreCommandAndWait(7), S_OK); }},
    };
    for (const auto& [what, act] : acts) {
        SCOPED_TRACE(what);
        EXPECT_TRUE(choose(5) == ofSixth);
        console->set(volumeOfPart, 11);
        act();
        EXPECT_TRUE(settles());
        EXPECT_TRUE(ownVoice() == ofSixth);
        EXPECT_TRUE(choose(0) == ofFirst);
    }
    EXPECT_TRUE(choose(7) == ofSixth) << "it was stored there, too";
}

// The editor, which isn't in step, doesn't follow.
TEST_F(Evening, AnotherMultiMayHaveOtherVoicesOfItsOwn) {
    const std::function<void()> acts[] = {
        [&] {
            atPanel({0x64, 0x04, 0x00, 7});
        },
        [&] { console->MAPI_MPNotify({hostMessagesLost}); }, // the plug was loose for a moment
    };
    for (const auto& act : acts) {
        synchronise();
        EXPECT_FALSE(console->mayVoiceDiffer(mixing, 0));
        console->set(kEditorState::kOnline, OnlineState::Found);
        act();
        EXPECT_TRUE(QTest::qWaitFor([&] { return console->usersWork().mayDiffer(0x3F3C00); }, 5000));
        console->startOnlineSync(false, false);
    }
}

TEST_F(Evening, AVoiceIsKeptThoughThePlugComesLooseWhileItIsStored) {
    synchronise();
    preferences().setValue(Preferences::synchronisesVoices, 1);
    storeUnseen(5, 8, 3); // so that the user is asked
    NS_Utilities::dialogs().message = [this](auto&&...) {
        plug(false);
        return QMessageBox::Yes;
    };
    console->MAPI_setStringParam(kVoiceCommon::kName.block, kVoiceCommon::kName.param, part, "Mine");
    store(3);
    ASSERT_TRUE(QTest::qWaitFor([this] { return console->get(kEditorState::kOnline) == 0; }, 20000));
    plug(true);
    synchronise();
    QString name;
    console->getVoiceName(8, 3, name);
    EXPECT_TRUE(name.endsWith("Mine")) << name.toStdString();
}

// Only where it has another voice than the editor has shown.
TEST_F(Evening, TheEditorAsksBeforeItReplacesAVoiceInTheInstrument) {
    QStringList questions;
    NS_Utilities::dialogs().message = [&](auto&&, auto&&, auto&&, const QString& question, auto&&...) {
        questions += question;
        return QMessageBox::No;
    };
    synchronise();
    switchOff();
    store(3); // at home, without it
    storeUnseen(5, 8, 4);
    switchOn();
    synchronise();
    store(20);
    EXPECT_EQ(questions, QStringList());
    store(4);
    ASSERT_EQ(questions.size(), 1);
    EXPECT_TRUE(questions[0].startsWith("The Sonorak has \"")) << questions[0].toStdString();
    EXPECT_TRUE(questions[0].endsWith("\" there. Replace it?")) << questions[0].toStdString();
}

TEST_F(Evening, TheSettingsOfVoiceModeStayThoughOthersAreEdited) {
    atPanel({0x00, 0x20, 0x01, 30});
    synchronise();
    console->set(masterVolume, 13);
    console->set(kEditorState::kMode, EditorMode::Voice);
    synchronise();
    EXPECT_EQ(atInstrument({0x00, 0x20, 0x00}).at(1), 30);
    EXPECT_EQ(console->get(kMultiMasterEqParam8::kEqFrequency1), 30);
}

// It is chosen while the dialog still says that all is complete.
TEST_F(Evening, APerformanceAtTheInstrumentIsLeftAlone) {
    constexpr int performance = 1;
    QObject once;
    QObject::connect(console->autoSyncManager(), &CSyncManager::syncAbort, &once, [&] {
        atPanel({0x0A, 0x00, 0x01, performance});
    });
    ASSERT_TRUE(dialogOpens());
    QSignalSpy ends(console->autoSyncManager(), &CSyncManager::syncAbort);
    press(dialog(), Qt::Key_Return);
    ASSERT_TRUE(ends.wait(20000));
    EXPECT_FALSE(ends.wait(2000)) << "it begins anew";
    EXPECT_EQ(console->get(kEditorState::kModeOnHardwareSide), performance);
}

// Nobody has asked about it, as the editor was in voice mode.
TEST_F(Evening, AMultiIsKeptThoughTheInstrumentHasGoneBackToItUnseen) {
    synchronise();
    console->set(volumeOfPart, 11);
    atPanel({0x0A, 0x00, 0x01, EditorMode::Voice});
    ASSERT_TRUE(dialogOpens());
    EXPECT_EQ(groupsIn(dialog()), asStored);
    cable.instrument().disturb(SoftwareInstrument::Fault::Silent);
    atPanel({0x0A, 0x00, 0x01, EditorMode::Multi});
    switchOn();
    press(dialog(), Qt::Key_Return);
    ASSERT_TRUE(QTest::qWaitFor([&] { return dialog() && groupsIn(dialog()) == keepsCurrent; }, 20000));
    synchronise();
    EXPECT_EQ(console->get(volumeOfPart), 11);
}

TEST_F(Evening, AMultiThatIsOnlyChosenIsNotEdited) {
    synchronise();
    const std::initializer_list<std::uint8_t> before[] = {
        {0x64, 0x00, 0x00, 1, 4}, {0x64, 0x01, 0x00, 1, 3}, {0x64, 0x03, 0x00, 6}};
    for (const auto& act : before) {
        atPanel(act);
        atPanel({0x64, 0x04, 0x00, 7});
        EXPECT_TRUE(settles());
        EXPECT_EQ(marks(), "F");
        EXPECT_FALSE(console->usersWork().isWithin(CSyncManager::Current));
    }
}

} // namespace
