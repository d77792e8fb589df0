#include "console/parameternames.h"
#include "genericeditor/tests/pluginhost.h"
#include "utilities/tdocusaveload.h"
#include "widgets/clibrarylist.h"
#include "widgets/conoffbutton.h"
#include "widgets/cradiobutton.h"

#include <QFile>
#include <QStackedWidget>
#include <QTemporaryDir>

namespace {

TEST_F(PluginHost, ImportsVoicesOfADocumentIntoTheUsersBanks) {
    constexpr int bank = 8, from = 5, place = 126;
    QString name[3];
    for (int i = 0; i < 3; ++i) ASSERT_EQ(console->getVoiceName(bank, from + i, name[i]), S_OK);
    QTemporaryDir folder;
    const QString path = folder.filePath("voices.K2E");
    auto* document = dynamic_cast<NS_Utilities::TDocuSaveLoad*>(console->MAPI_qself());
    ASSERT_NE(document, nullptr);
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    QDataStream stream(&file);
    ASSERT_GE(document->DSL_saveViaStream(stream, 0), 0);
    file.close();

    QWidget* opened = nullptr;
    const QUuid addOn("{3372118D-DF1E-44F0-94AF-C0DCE4C1CD2D}");
    object->userInterface().createEditorWindow(addOn, 1, &opened, nullptr, true);
    ASSERT_NE(opened, nullptr);
    const auto button = [&](const char* called) { return opened->findChild<QAbstractButton*>(called); };
    ASSERT_TRUE(QMetaObject::invokeMethod(opened, "load", Q_ARG(QString, path)));
    button("buttonBank")->setChecked(true);
    auto* pages = opened->findChild<QStackedWidget*>();
    auto& voices = *static_cast<CLibraryList*>(pages->currentWidget());
    auto& places = *opened->findChildren<CLibraryList*>().last();
    ASSERT_NE(&voices, &places);
    ASSERT_GT(voices.itemCount(), 300);
    EXPECT_FALSE(button("btnImport")->isVisible());

    voices.selectItems({from, from + 1, from + 2});
    places.selectItem(place);
    emit places.selectChanged();
    ASSERT_TRUE(button("btnImport")->isVisible());
    button("btnImport")->click();
    for (int i = 0; i < 2; ++i) {
        QString now;
        EXPECT_EQ(console->getVoiceName(bank, place + i, now), S_OK);
        EXPECT_EQ(now, name[i]) << "the run ends with the bank";
    }
    opened->close();
}

} // namespace
