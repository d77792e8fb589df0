/*
 * Tests the plug-in as a host uses it, and its preferences on their own. The PluginHost tests
 * drive the page, the plug-in and the console together; since much of their work is done from the
 * event loop, they wait for a condition rather than look at once. The Preferences tests need no
 * host, as their object is given neither a parameter memory nor host preferences. Dialogs and
 * desktop use are shared by the whole process, so a test that replaces them puts them back at its
 * end.
 */
#include "console/parameternames.h"
#include "genericeditor/tests/pluginhost.h"
#include "host/memapi/preferences.h"
#include "utilities/application.h"
#include "utilities/dialogs.h"

#include <QMenuBar>

#include <thread>

namespace {

// A document of the host, in memory.
class MemoryStream final : public IStream {
public:
    HRESULT QueryInterface(const GUID&, void**) override { return E_NOINTERFACE; }
    // The streams live on the stack of a test, so the counts are fixed and nothing is deleted.
    std::uint32_t AddRef() override { return 2; }
    std::uint32_t Release() override { return 1; }
    // In pieces, as streams may.
    HRESULT read(std::span<char> bytes, std::size_t* count) override {
        *count =
            std::min<std::size_t>({bytes.size(), 1000, static_cast<std::size_t>(data.size() - position)});
        std::copy_n(data.begin() + position, *count, bytes.begin());
        position += static_cast<qsizetype>(*count);
        // At the end of the data no bytes come, which is told by S_FALSE.
        return *count ? S_OK : S_FALSE;
    }
    HRESULT write(std::span<const char> bytes, std::size_t* count) override {
        if (full) return E_FAIL;
        // The hook is emptied before it runs, so it is called during the first piece alone, even
        // if a document takes several.
        if (meanwhile) std::exchange(meanwhile, {})();
        *count = std::min<std::size_t>(bytes.size(), 1000);
        // Writing appends and leaves the position alone, so a stream that was just written is read
        // from its start.
        data.append(bytes.data(), static_cast<qsizetype>(*count));
        return S_OK;
    }

    QByteArray data;
    qsizetype position = 0;
    bool full = false;
    std::function<void()> meanwhile;
};

TEST_F(PluginHost, ShowsTheMainWindowAgainWithAPageThatWasRemoved) {
    console->set(kPartSoloParam8::kCurrentSelectPart, 4);
    // A QPointer becomes null when its widget is destroyed, which is what the test looks for after
    // Deactivate().
    const QPointer<QWidget> first = window();
    page->Deactivate();
    EXPECT_FALSE(first) << "its windows go with the page";
    EXPECT_EQ(page->Activate(frame.winId(), {0, 0, 1014, 679}), E_FAIL) << "until it knows its object again";
    openPage();
}

TEST_F(PluginHost, HasAMenuItemForEachFeatureInTheirOrder) {
    QMenu* edit = nullptr;
    ASSERT_EQ(object->userInterface().menu("&Edit", &edit), S_OK);
    QStringList items;
    // Separators and items of other features have no matching id in their data and drop out. The
    // number in each line is the index of the feature.
    for (const QAction* action : edit->actions())
        if (QVariantList data = action->data().toList(); data.value(0).toUuid() == mainEditor)
            items << QString("%1 %2 %3")
                         .arg(data[1].toInt())
                         .arg(action->text(), action->shortcut().toString());
    EXPECT_EQ(items.join('\n').toStdString(),
              "2 &Undo Ctrl+Z\n3 &Redo Ctrl+Y\n4 &Copy Ctrl+C\n5 &Paste Ctrl+V\n"
              "6 &Mixing Compare Ctrl+M\n7 &Voice Compare Ctrl+P");
}

TEST_F(PluginHost, OpensNoWindowWhenTheDesktopIsFull) {
    page->Deactivate();
    QString said;
    // Keeps the text in place of a real message box, which would wait for a click.
    NS_Utilities::dialogs().message = [&](QWidget*, auto, const QString&, const QString& text, auto, auto) {
        said = text;
        return QMessageBox::Ok;
    };
    // Pretends that 3000 handles are in use, without making any.
    NS_Utilities::desktopUse().gdiHandles = [] { return 3000; };
    IUnknown* const objects[] = {plugin.get()};
    // Deactivate() made the page forget its object, so it must be set again before Activate().
    page->SetObjects(objects);
    page->Activate(frame.winId(), {0, 0, 1014, 679});
    page->Show(true);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !said.isEmpty(); }));
    EXPECT_TRUE(said.startsWith("No more editor windows can be opened")) << said.toStdString();
    EXPECT_EQ(window(), nullptr);
    NS_Utilities::desktopUse() = {};
    NS_Utilities::dialogs() = {};
}

TEST_F(PluginHost, FindsAnInstrumentThatIsSwitchedOffAndOn) {
    TInputOutput& port = *object->portObject(1);
    EXPECT_TRUE(console->portsConnected());
    const QUuid before = port.portId(0);
    cable.setPlugged(false);
    // The cable says nothing by itself: the plug-in looks at the ports again when the host
    // notifies it.
    object->notify({hostPortsChanged});
    EXPECT_FALSE(console->portsConnected());
    EXPECT_EQ(port.inputNumber(), 0);
    cable.setPlugged(true);
    object->notify({hostPortsChanged});
    EXPECT_TRUE(console->portsConnected());
    // The same port must be found again, not just some port.
    EXPECT_EQ(port.portId(0), before);
}

TEST_F(PluginHost, CanBeStoppedAndStartedOnAThreadOfTheHost) {
    // Atomic, because the host's thread sets it while this one reads it.
    std::atomic<bool> isDone = false;
    std::thread host([&] {
        for (int i = 0; i < 20; ++i) {
            std::uint32_t flags = 0;
            plugin->uninitialise();
            EXPECT_EQ(plugin->initialise(static_cast<IMPPortList*>(midi.get()), midi.get(), &flags), S_OK);
        }
        isDone = true;
    });
    // Meanwhile this thread takes the memory-API lock and asks for a port over and over, so the
    // port is requested while the plug-in is stopped and started. If the two threads blocked each
    // other, the test wouldn't end.
    while (!isDone) {
        const MemAPILock lock(*console); // as where windows are made
        object->portObject(1);
    }
    host.join();
}

TEST_F(PluginHost, KeepsWhatThereIsWhenItIsInitialisedAgain) {
    constexpr int sliderMode = 518;
    constexpr ParameterAddress volume = kMultiPartParam8::kVolume.at(3);
    IPrefsQuery& preferences = *console->MAPI_prefs();
    // One more than the present value, so that it can't be mistaken for what was there before.
    const int chosen = preferences.number(sliderMode) + 1;
    preferences.setValue(sliderMode, chosen);
    console->set(volume, 77);
    std::uint32_t flags = 0;
    ASSERT_EQ(plugin->initialise(static_cast<IMPPortList*>(midi.get()), midi.get(), &flags), S_OK);
    EXPECT_EQ(preferences.number(sliderMode), chosen);
    EXPECT_EQ(console->get(volume), 77);
    EXPECT_EQ(console->get(kEditFlag::kAll), 1);
    EXPECT_EQ(console->get(kEditFlag::kMulti), 1);
    // The document learns of its change from the event loop, so this can't be checked at once.
    EXPECT_TRUE(QTest::qWaitFor([&] { return object->documentDirty(); }));
    EXPECT_TRUE(console->portsConnected());
}

// Preferences

class Preferences : public testing::Test {
protected:
    QVariant value(int number) {
        QVariant found;
        // value() returns the pointer it was given, so the result is copied out before the local
        // variable goes.
        return *preferences.value(&found, number);
    }
    QByteArray saved() {
        QByteArray bytes;
        QDataStream stream(&bytes, QIODevice::WriteOnly);
        // The same version as in documents of the host; load() below must agree with it.
        stream.setVersion(QDataStream::Qt_4_8);
        preferences.save(stream);
        return bytes;
    }
    HRESULT load(const QByteArray& bytes) {
        QDataStream stream(bytes);
        stream.setVersion(QDataStream::Qt_4_8);
        return preferences.load(stream);
    }

    // Without a parameter memory the numbers 5, 6, 7 and 13 are kept in the sets as well.
    EditorIPrefsQuery preferences{[] { return nullptr; }, [](void**) { return E_FAIL; }};
};

TEST_F(Preferences, HaveDefaultsInBothSets) {
    for (const bool second : {false, true}) {
        preferences.selectSet(second);
        EXPECT_EQ(value(531).toInt(), 100);
        EXPECT_EQ(value(567).toInt(), 5);
        EXPECT_EQ(value(8).toString(), QUuid().toString());
        // A number outside the table has no default and gives an invalid value.
        EXPECT_FALSE(value(99).isValid());
        // Both sets get 7 here; the first is then set to 8, and the second must still have 7.
        preferences.setValue(1, 7);
    }
    preferences.selectSet(false);
    preferences.setValue(1, 8);
    preferences.selectSet(true);
    EXPECT_EQ(value(1).toInt(), 7);
}

TEST_F(Preferences, OfThisComputerStayOutOfDocuments) {
    // 517 belongs to this computer and 1 doesn't. After loading, 517 keeps the 2 it has now, while
    // 1 goes from 5 back to the 0 of the document.
    constexpr int knobs = 517, other = 1;
    preferences.setValue(knobs, 3);
    preferences.setValue(other, 0);
    const QByteArray document = saved();
    preferences.setValue(knobs, 2);
    preferences.setValue(other, 5);
    EXPECT_EQ(load(document), S_OK);
    EXPECT_EQ(value(knobs).toInt(), 2);
    EXPECT_EQ(value(other).toInt(), 0);
}

// A list within a list, and so on, until no stack is left to read them.
QByteArray nestedLists() {
    // Nine bytes 300000 times over make 2.7 million bytes. Each level starts with type 9, a list,
    // so readPlainValue() refuses the outermost and never goes deeper.
    return QByteArray::fromHex("000000090000000001").repeated(300000);
}

TEST_F(Preferences, SurviveADamagedDocument) {
    preferences.setValue(2, 9);
    const QByteArray document = saved();
    preferences.setValue(2, 4);
    // In turn: a last value that is cut short, a huge count with no entries, no count at all, and
    // one entry for number 2 whose value is the nested list.
    for (const QByteArray& damaged : {document.chopped(3), QByteArray("\xFF\xFF\xFF\xFF"), QByteArray(),
                                      QByteArray::fromHex("0000000100000002") + nestedLists()})
        EXPECT_EQ(load(damaged), E_FAIL);
    // The 4 set after saving must remain, neither replaced by the 9 of the document nor lost.
    EXPECT_EQ(value(2).toInt(), 4);
}

TEST_F(PluginHost, OpensNoWindowsOfADamagedList) {
    QByteArray key;
    QDataStream written(&key, QIODevice::WriteOnly);
    // A proper key and place, so that in the second case the damage comes where the state of the
    // window is read.
    written << QVariant("1;{}") << QVariant(QRect());
    for (const QByteArray& damaged : {nestedLists(), key + nestedLists()}) {
        QDataStream stream(damaged);
        // A damaged list is no error for the host; the main window opens all the same.
        EXPECT_EQ(object->userInterface().restoreEditorWindows(&stream), S_OK);
        EXPECT_TRUE(QTest::qWaitFor([&] { return !object->uiBusy && window(); }));
    }
}

TEST_F(PluginHost, TellsOnceThatADocumentIsDamaged) {
    QTemporaryDir folder;
    QFile file(folder.filePath("damaged.K2E"));
    // Flushed because the file stays open here while the editor reads it by its name.
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write("damaged") && file.flush());
    QStringList said;
    const NS_Utilities::Dialogs usual = NS_Utilities::dialogs();
    NS_Utilities::dialogs().openFileName = [&](auto&&...) { return file.fileName(); };
    NS_Utilities::dialogs().message = [&](auto&&, auto&&, auto&&, const QString& text, auto&&...) {
        said << text;
        return QMessageBox::No;
    };
    openFeature("{9D2D1E8B-FBF8-4B34-8E98-DB7F619DFAEF}", 2);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !said.isEmpty(); }));
    // Leaves time for a second message. The comparison with a list of one text then proves that
    // there was just one.
    QTest::qWait(50);
    EXPECT_EQ(said, QStringList("Different Kinds of Data!"));
    NS_Utilities::dialogs() = usual;
}

TEST_F(Preferences, ChooseTheMidiPortsByTheirMode) {
    const QUuid usual = QUuid::createUuid(), detailed = QUuid::createUuid();
    // 9 is the usual output port, which counts as long as the port choice isn't 2.
    preferences.setValue(9, usual.toString());
    // The leading colons are needed because the test class has the same name as the host's
    // Preferences.
    preferences.setValue(::Preferences::networkOutputPort, detailed.toString());
    QUuid port;
    EXPECT_EQ(*preferences.midiPort(&port, true), usual);
    preferences.setValue(::Preferences::portChoice, 2);
    EXPECT_EQ(*preferences.midiPort(&port, true), detailed);
}

TEST_F(PluginHost, KeepsItsStateInDocumentsOfTheHost) {
    console->set(kMultiPartParam8::kVolume.at(3), 77);
    ComPtr<IPersistStream> state;
    plugin->QueryInterface(IID_IPersistStream, state.out());
    // The document hears of changes a moment later.
    EXPECT_TRUE(QTest::qWaitFor([&] { return state->IsDirty() == S_OK; }));

    MemoryStream full;
    full.full = true;
    EXPECT_EQ(state->Save(&full, true), E_FAIL);
    EXPECT_EQ(state->IsDirty(), S_OK) << "nothing has been saved";
    MemoryStream document;
    EXPECT_EQ(state->Save(&document, false), S_OK);
    QCoreApplication::processEvents();
    EXPECT_EQ(state->IsDirty(), S_OK) << "the host wants it so";
    // Runs in the middle of the saving. The first round of events clears what is still waiting, so
    // the mark seen later comes from the change to 78; the second lets that change reach the
    // document.
    document.meanwhile = [&] {
        QCoreApplication::processEvents();
        console->set(kMultiPartParam8::kVolume.at(3), 78);
        QCoreApplication::processEvents();
    };
    EXPECT_EQ(state->Save(&document, true), S_OK);
    EXPECT_EQ(state->IsDirty(), S_OK) << "it was edited meanwhile";
    // The earlier saves were appended to the same bytes, and Load() would read the first of them.
    document.data.clear();
    console->set(kMultiPartParam8::kVolume.at(3), 77);
    EXPECT_EQ(state->Save(&document, true), S_OK);
    // A document without changes answers E_FAIL here, not S_FALSE.
    EXPECT_EQ(state->IsDirty(), E_FAIL);

    console->set(kMultiPartParam8::kVolume.at(3), 12);
    MemoryStream cut;
    // One byte is missing from the payload, so loading ends before the state is touched and the
    // volume stays 12. The whole document then brings back 77.
    cut.data = document.data.chopped(1);
    EXPECT_EQ(state->Load(&cut), S_FALSE);
    EXPECT_EQ(console->get(kMultiPartParam8::kVolume.at(3)), 12);
    EXPECT_EQ(state->Load(&document), S_OK);
    EXPECT_EQ(console->get(kMultiPartParam8::kVolume.at(3)), 77);
}

} // namespace
