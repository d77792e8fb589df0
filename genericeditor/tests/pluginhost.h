#pragma once

#include "cma/tables/messages.h"
#include "console/parameternames.h"
#include "console/userswork.h"
#include "console/zentraimemapi.h"
#include "genericeditor/compimpinitialise.h"
#include "genericeditor/comserver.h"
#include "genericeditor/cuserinterfaceserver.h"
#include "genericeditor/tinputoutput.h"
#include "host/transport/midihost.h"
#include "instrument/instrumentcable.h"
#include "platform/classobject.h"

#include <QAction>
#include <QMenu>
#include <QPointer>
#include <QTest>
#include <QWidget>

#include <gtest/gtest.h>

inline const QUuid mainEditor("{95304B36-33F5-4803-B8D7-8DFFC9E2C22B}");

// A host with ports and a window, and the editor in it.
class PluginHost : public testing::Test {
protected:
    virtual ComPtr<IMPInitialise> makePlugin() const {
        ComPtr<IMPInitialise> made;
        createInstance(CLSID_SonorakEditor, IID_IMPInitialise, made.out());
        return made;
    }
    void SetUp() override {
        DllRegisterServer();
        plugin = makePlugin();
        createInstance(CLSID_SonorakEditorPage, IID_IPropertyPage, page.out());
        std::uint32_t flags = ~0u;
        ASSERT_EQ(plugin->initialise(static_cast<IMPPortList*>(midi.get()), midi.get(), &flags), S_OK);
        EXPECT_EQ(flags, IMPInitialise::knownFlags);
        object = static_cast<CompIMPInitialise*>(plugin.get());
        console = dynamic_cast<ZentraIMemAPI*>(object->memAPI());
        frame.resize(1014, 679);
        frame.show();
        openPage();
    }
    void TearDown() override {
        page->Deactivate();
        page.reset();
        plugin->uninitialise();
        plugin.reset();
        EXPECT_TRUE(QTest::qWaitFor([] { return DllCanUnloadNow() == S_OK; }));
    }

    void openPage() {
        IUnknown* const objects[] = {plugin.get()};
        page->SetObjects(objects);
        EXPECT_EQ(page->Activate(frame.winId(), {0, 0, 1014, 679}), S_OK);
        EXPECT_EQ(page->Show(true), S_OK);
        EXPECT_TRUE(QTest::qWaitFor([this] { return window() != nullptr && !window()->isHidden(); }));
    }
    QWidget* window() {
        QWidget* found = nullptr;
        object->userInterface().findEditorWindow(mainEditor, 1, &found);
        return found;
    }

    QWidget* openFeature(const char* addOn, int feature) {
        QWidget* opened = nullptr;
        object->userInterface().createEditorWindow(QUuid(addOn), feature, &opened, nullptr, true);
        return opened;
    }
    // Brings the editor and its instrument in step, as the user does. Both have the same stored voices, and
    // know that unless the user has left them out.
    void goOnline(bool withVoices = true) {
        const QPointer dialog = openFeature("{E3D8C25A-D22E-4F31-BC92-EB36645B1D80}", 6);
        ASSERT_TRUE(dialog);
        QTest::keyClick(dialog, Qt::Key_Return);
        ASSERT_TRUE(QTest::qWaitFor([&] { return !dialog && console->isReady(); }, 20000));
        ASSERT_EQ(console->get(kEditorState::kOnline), 2);
        if (withVoices)
            console->usersWork().synchronised(CSyncManager::SyncFeature_AllVoices,
                                              ZentraEditorMidi::SyncDirection::Receive);
    }
    // The voice of the instrument's first part, say, is stored in a bank of the user's. The editor doesn't
    // hear of it.
    void storeUnseen(std::uint8_t part, std::uint8_t bank, std::uint8_t program) {
        using namespace ZentraEditorMidi;
        cable.instrument().receive(SoftwareInstrument::SystemExclusivePort,
                                   makeMessage(MessageKind::ParameterChange, 0, CMA::Messages::VoiceStored,
                                               {{part, bank, program}}));
        cable.instrument().finish();
    }
    // The bytes of a program that the instrument has, with its name among them. The editor gets them, too.
    std::string atInstrument(ZentraEditorMidi::Address program) {
        using namespace ZentraEditorMidi;
        constexpr std::size_t dataOffset = 10;
        const bool isStored = program.high == 0x0C; // each eighth byte has the high bits of the others
        std::mutex lock;
        std::string bytes;
        const auto input = cable.driver()->openInput("VELTRIX Sonorak Port4", [&](auto message) {
            const std::lock_guard guard(lock);
            if (!dumpedBlock(message).exists()) return;
            for (std::size_t i = dataOffset; i < message.size(); ++i)
                if (!isStored || i % 8 != 4) bytes += static_cast<char>(message[i]);
        });
        cable.instrument().receive(SoftwareInstrument::SystemExclusivePort,
                                   makeMessage(MessageKind::BulkDumpRequest, 0, program));
        cable.instrument().finish();
        const std::lock_guard guard(lock);
        return bytes;
    }

    // An item of the main window in the menu "Edit".
    QAction* editAction(int index) {
        QMenu* edit = nullptr;
        object->userInterface().menu("&Edit", &edit);
        for (QAction* action : edit->actions()) {
            const QVariantList data = action->data().toList();
            if (data.value(0).toUuid() == mainEditor && data.value(1).toInt() == index) return action;
        }
        return nullptr;
    }

    InstrumentCable cable;
    const ComPtr<MidiHost> midi = MidiHost::create(cable.driver());
    QWidget frame;
    ComPtr<IMPInitialise> plugin;
    ComPtr<IPropertyPage> page;
    CompIMPInitialise* object = nullptr;
    ZentraIMemAPI* console = nullptr;
};
