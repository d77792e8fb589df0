#include "console/parameternames.h"
#include "genericeditor/tests/pluginhost.h"
#include "widgets/clibrarylist.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"

#include <QPointer>

namespace {

class StoreVoice : public PluginHost {
protected:
    void open() {
        QWidget* opened = nullptr;
        constexpr int storeVoice = 4;
        const QUuid addOn("{3372118D-DF1E-44F0-94AF-C0DCE4C1CD2D}");
        object->userInterface().createEditorWindow(addOn, storeVoice, &opened, nullptr, true);
        ASSERT_NE(opened, nullptr);
        dialog = opened;
    }

    QPointer<QWidget> dialog;
};

TEST_F(StoreVoice, StoresTheNamedVoiceOfThePartInTheChosenPlace) {
    constexpr int multiMode = 5, part = 2, bank = 8, place = 3;
    console->set(kEditorState::kMode, multiMode);
    console->set(kEditorState::kSelectPart, part);
    open();
    auto* list = dialog->findChild<CLibraryList*>();
    auto* name = dialog->findChild<CNameEditor*>("storeNameEdit");
    name->setText("My Own Voice");
    list->selectItem(place);
    emit list->selectChanged();
    ASSERT_TRUE(dialog->findChild<COnOffButton*>("btnStore")->isVisible());
    QTest::keyClick(dialog, Qt::Key_Return);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !dialog; }));
    QString stored;
    EXPECT_EQ(console->getVoiceName(bank, place, stored), S_OK);
    EXPECT_TRUE(stored.endsWith("My Own Voice")) << stored.toStdString();
    EXPECT_EQ(console->get(kEditFlag::kVoice.at(part)), 0);
    EXPECT_EQ(console->get(kMultiPartVoice::kProgramNumber.at(part)), place);
}

} // namespace
