/*
 * Runs the new, open, save and save-as commands of the File menu on the editor's document. A menu
 * entry only queues its action or reports failure; a zero timer then works through the queue from
 * the event loop, one action at a time. Each action takes the working directory from the
 * preferences and writes it back afterwards, unless the editor was closed meanwhile.
 */
#include "addons/addon.h"
#include "addons/dialog.h"
#include "console/zentraimemapi.h"
#include "host/memapi/iprefsquery.h"
#include "host/memapi/preferences.h"
#include "utilities/application.h"
#include "utilities/tdocusaveload.h"

#include <QCoreApplication>
#include <QTimer>

#include <deque>

namespace {

enum class Action { newDocument, open, save, saveAs };

void open(ZentraIMemAPI& console, NS_Utilities::TDocuSaveLoad& document, QWidget* parent) {
    // The editor can be closed while the load is running, so this pointer is tested before the
    // console is touched again.
    const MemAPIPointer memAPI(&console);
    const HRESULT result = document.DSL_load(parent, 0);
    if (!memAPI) return;
    if (result == S_OK) {
        console.setOnlineSyncSuppressed(false);
        console.startOnlineSync(false,
                                false); // the document is loaded, whether an instrument is there or not
    }
    // Done whatever the result was, also after a cancelled load. The message below is left out for
    // S_FALSE, an abort, or a failure that the document has already told.
    if (IClientServices* services = console.MAPI_cs()) services->reopenEditorWindows(true);
    if (result != S_OK && result != S_FALSE && !NS_Utilities::aborted(result) && !document.DSL_failureTold())
        tellFailure(
            console, parent, result,
            QCoreApplication::translate("SaveLoadHelper", "Load operation not complete due to an error."));
}

void perform(ZentraIMemAPI& console, QWidget* parent, Action action) {
    auto* document = dynamic_cast<NS_Utilities::TDocuSaveLoad*>(console.MAPI_qself());
    IPrefsQuery* preferences = console.MAPI_prefs();
    if (!document) return;
    console.emitCancelCompare();
    console.emitCancelLibrary();
    if (!preferences) return;
    document->DSL_setWorkingDirectry(preferences->text(Preferences::workingDirectory));

    const MemAPIPointer memAPI(&console);
    switch (action) {
    case Action::newDocument:
        document->DSL_newSession();
        break;
    case Action::open:
        open(console, *document, parent);
        break;
    case Action::save:
        document->DSL_save(parent, 0);
        break;
    case Action::saveAs:
        document->DSL_saveAs(parent, 0);
        break;
    }
    if (!memAPI) return; // the editor was closed meanwhile

    preferences->setValue(Preferences::workingDirectory, document->DSL_getWorkingDirectry());
    preferences->keep();
}

// Commands wait for the one before them: each may have dialogs open.
class SaveLoadAddOn final : public AddOn {
public:
    using AddOn::AddOn;

    // The running action stays at the front until it is done. If Save is chosen while Open still
    // shows a dialog, the size becomes 2, no second timer starts, and the loop in performNext()
    // gets to Save after Open returns.
    void begin(Action action) {
        m_waiting.push_back(action);
        if (m_waiting.size() == 1) QTimer::singleShot(0, &m_context, [this] { performNext(); });
    }

private:
    void performNext() {
        // Holds a reference to the add-on, so that the queue outlives dialogs during which others
        // may let go of it.
        const ComPtr<AddOn> self(this);
        while (!m_waiting.empty()) {
            auto* console = dynamic_cast<ZentraIMemAPI*>(memAPI());
            if (console) perform(*console, dialogParent(), m_waiting.front());
            m_waiting.pop_front();
        }
    }

    std::deque<Action> m_waiting;
    // Context of the timer: if the add-on is destroyed before the timer fires, Qt drops the call.
    QObject m_context;
};

template <Action action>
QWidget* run(AddOn& addOn, HRESULT& result) {
    // An untouched result means that the action was queued, not that it succeeded. The cast below
    // relies on this table being used with SaveLoadAddOn alone, as the last line of the file pairs
    // them.
    auto* document = dynamic_cast<NS_Utilities::TDocuSaveLoad*>(addOn.memAPI()->MAPI_qself());
    if (document && NS_Utilities::mainThreadRunning())
        static_cast<SaveLoadAddOn&>(addOn).begin(action);
    else
        result = E_FAIL;
    return nullptr;
}

constexpr auto command = EditorFeatureDescriptor::command;

constexpr Feature features[] = {
    {run<Action::newDocument>, "&File", "&New", "Ctrl+N", 100, 100, command},
    {run<Action::open>, "&File", "&Open...", "Ctrl+O", 100, 200, command},
    {run<Action::save>, "&File", "&Save", "Ctrl+S", 100, 300, command},
    {run<Action::saveAs>, "&File", "Save &As...", nullptr, 100, 400, command},
};

constexpr AddOnTable table{"SaveLoadAddOn",
                           "SaveLoad Actions",
                           {0x9D2D1E8B, 0xFBF8, 0x4B34, {0x8E, 0x98, 0xDB, 0x7F, 0x61, 0x9D, 0xFA, 0xEF}},
                           features};

} // namespace

SONORAK_ADDON(SaveLoadAddOn(table))
