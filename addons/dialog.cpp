/*
 * Runs the life of an add-on's dialog, and asks and tells the user what concerns replacing voices.
 * The constructor finds the workspace, setMemAPI stores the console and has the dialog fill
 * itself, and the first show after that makes the Hold, which blocks the other editor windows. A
 * hide that isn't spontaneous drops the Hold, calls dialogClosing and closes the dialog, which
 * then deletes itself.
 */
#include "addons/dialog.h"

#include "addons/addon.h"
#include "addons/cataloguename.h"
#include "addons/heldactions.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "utilities/dialogs.h"
#include "widgets/cexpress.h"

#include <QAction>
#include <QApplication>
#include <QHideEvent>
#include <QLayout>
#include <QPainter>

// What a shown dialog takes from the other editor windows. It gives it back when it goes, also when the
// dialog is deleted without having been hidden.
class AddOnDialog::Hold : public QObject {
public:
    explicit Hold(AddOnDialog& dialog) : m_dialog(dialog) {
        // Without a workspace nothing is taken, and the destructor then gives nothing back.
        if (!dialog.m_workspace) return;
        if (dialog.m_effect == SilencesNotes) dialog.memAPI()->setModalState(true);
        // A dialog that silences notes takes the focus only if a widget of this application
        // already has it; the others take it regardless.
        if (dialog.m_effect != SilencesNotes || QApplication::focusWidget()) {
            dialog.activateWindow();
            dialog.setFocus(Qt::OtherFocusReason);
        }
        for (QObject* child : dialog.m_workspace->children()) {
            auto* window = qobject_cast<QWidget*>(child);
            // The workspace can have other children, too; only those that are editor windows lose
            // their keys and actions.
            if (!window || window == &dialog || !dynamic_cast<IEditorExtensions*>(window)) continue;
            window->installEventFilter(this);
            m_actions.hold(*window);
        }
        dialog.memAPI()->lockMenuBar(true);
    }

    ~Hold() override {
        m_actions.release();
        QWidget* workspace = m_dialog.m_workspace;
        if (workspace && QApplication::focusWidget()) workspace->setFocus(Qt::OtherFocusReason);
        ZentraIMemAPI* console = m_dialog.memAPI();
        // The workspace or the console may have gone before the dialog, and then there is nothing
        // left to unlock.
        if (!workspace || !console) return;
        console->lockMenuBar(false);
        if (m_dialog.m_effect == SilencesNotes) console->setModalState(false);
    }

    bool eventFilter(QObject*, QEvent* event) override {
        // True swallows the event, so keys end here while painting, mouse and other events go
        // through.
        return event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
    }

private:
    AddOnDialog& m_dialog;
    HeldActions m_actions;
};

AddOnDialog::AddOnDialog(AddOn& addOn, Effect effect) : CBgFrame(addOn.dialogParent()), m_effect(effect) {
    setAttribute(Qt::WA_DeleteOnClose);
    QWidget* workspace = nullptr;
    addOn.services()->mainEditorWindow(&workspace);
    m_workspace = workspace;
}

// Defined here, where Hold is a complete type. m_hold is the last member and so is destroyed
// first, while the pointers to workspace and console that its destructor reads still exist.
AddOnDialog::~AddOnDialog() = default;

// A static cast is enough, as setMemAPI stores only what its dynamic_cast has found, or null.
ZentraIMemAPI* AddOnDialog::memAPI() const {
    return static_cast<ZentraIMemAPI*>(static_cast<IMemAPI*>(m_memAPI));
}

HRESULT AddOnDialog::setMemAPI(IMemAPI* memAPI) {
    setFixedSize(size());
    if (layout()) layout()->setSizeConstraint(QLayout::SetFixedSize);
    m_memAPI = dynamic_cast<ZentraIMemAPI*>(memAPI);
    // With another kind of console the pointer stays null, and showEvent then makes no Hold.
    // prepareDialog has to wait until here because it may call memAPI().
    if (!m_memAPI) return E_FAIL;
    prepareDialog();
    return this->memAPI()->assignProxyChannel(this, -1, -1, -1);
}

HRESULT AddOnDialog::ownerAddOn(IGenericEditorPluginInterface** out) {
    *out = nullptr;
    return E_FAIL;
}

void AddOnDialog::setKeys(std::function<void()> escape, std::function<void()> enter) {
    const auto add = [this](QList<QKeySequence> keys, const std::function<void()>& run) {
        auto* action = new QAction(this);
        action->setShortcuts(keys);
        action->setAutoRepeat(false); // a Return that ends the input of a name doesn't store it, too
        connect(action, &QAction::triggered, this, run);
        addAction(action);
    };
    add({Qt::Key_Escape}, escape);
    if (enter) add({Qt::Key_Return, Qt::Key_Enter}, enter);
}

bool AddOnDialog::succeeds(HRESULT result) {
    if (succeeded(result)) return true;
    tellFailure(*memAPI(), this, result, tr("The instrument's data could not be changed."));
    return false;
}

void AddOnDialog::showEvent(QShowEvent* event) {
    CBgFrame::showEvent(event);
    // A window that is shown again after being minimised still has its Hold, and taking a second
    // one would lock everything twice.
    if (m_hold || !m_memAPI) return;
    m_hold = std::make_unique<Hold>(*this);
    if (m_effect == OnlyCovers) return;
    memAPI()->emitCancelCompare();
    memAPI()->emitCancelLibrary();
}

// A minimised window hides the dialog only for a while.
void AddOnDialog::hideEvent(QHideEvent* event) {
    CBgFrame::hideEvent(event);
    // Once the Hold is gone, a further hide event returns here, so dialogClosing runs once for
    // each Hold.
    if (!m_hold || event->spontaneous()) return;
    m_hold.reset();
    dialogClosing();
    close();
}

void tellFailure(IMemAPI& memAPI, QWidget* parent, HRESULT result, const QString& what) {
    QString reason;
    memAPI.MAPI_translateErrorCode(result, &reason);
    NS_Utilities::showMessage(parent, QMessageBox::Warning, QString(), what + "\n\n" + reason);
}

// Any answer other than Yes counts as a refusal.
bool allowsReplacing(QWidget* parent, const QString& question) {
    return NS_Utilities::showMessage(parent, QMessageBox::Question, QString(), question,
                                     QMessageBox::Yes | QMessageBox::No, QMessageBox::No) == QMessageBox::Yes;
}

// No list means no answer and refuses, and an empty list allows without a question. A single voice
// is named without its category, so "83:Full Grand" is asked about as "Full Grand"; several are
// only counted.
bool allowsReplacing(QWidget* parent, const std::optional<QStringList>& others) {
    if (!others) {
        NS_Utilities::showMessage(parent, QMessageBox::Warning, QString(),
                                  "Nothing was replaced in the instrument, as it doesn't answer.");
        return false;
    }
    if (others->isEmpty()) return true;
    const QString what = others->size() == 1
                             ? QString("\"%1\" there. Replace it?").arg(CatalogueName(others->front()).text)
                             : QString("%1 other voices there. Replace them?").arg(others->size());
    return allowsReplacing(parent, "The Sonorak has " + what);
}

bool allowsReplacingBank(ZentraIMemAPI& memAPI, QWidget* parent, int bank) {
    QString name;
    memAPI.getBankName(bank, name);
    return allowsReplacing(parent, QString("Replace all voices of %1?").arg(name));
}

void sendStoredVoices(ZentraIMemAPI& memAPI, QWidget& parent, bool isAllowed) {
    // Parent and console can both be deleted while the instrument is being asked or the question
    // is open, so both are watched from before that.
    const QPointer asker(&parent);
    const QPointer console(memAPI.face());
    if (!isAllowed) {
        const auto others = memAPI.findOtherVoices();
        // The console is checked before the question and again after it, since memAPI would
        // otherwise be a dangling reference in the calls below.
        isAllowed = console && allowsReplacing(asker, others);
        if (!console) return;
        if (!isAllowed) return memAPI.keepStoredVoices();
    }
    const HRESULT result = memAPI.startBulkSender();
    if (failed(result) && asker)
        tellFailure(memAPI, asker, result,
                    "The editor has stored the voices, but the instrument hasn't taken them.");
}

EnterRing::EnterRing(CExpress& label) : QObject(&label), m_label(label) {
    const QPixmap full = label.backgroundPixmap();
    constexpr int half = 10;
    for (int i = 0; i <= half; ++i) {
        // The formula would give only 232 for frame 0, so full brightness is set apart. Frame 1
        // gets 256 * 9 / 11 = 209, and frame 10 gets 0.
        const int brightness = i == 0 ? 255 : 256 * (half - i) / 11;
        QPixmap frame(full.size());
        frame.setDevicePixelRatio(full.devicePixelRatio());
        frame.fill(Qt::transparent);
        QPainter painter(&frame);
        painter.setOpacity(brightness / 255.0);
        painter.drawPixmap(0, 0, full);
        painter.end();
        // The way back mirrors the way out: frame 3 is also frame 17. For 0 the remainder turns 20
        // into 0, which keeps the index inside the array.
        m_frames[i] = m_frames[(2 * half - i) % (2 * half)] = frame;
    }
    startTimer(100);
}

void EnterRing::timerEvent(QTimerEvent*) {
    m_frame = (m_frame + 1) % m_frames.size();
    m_label.setBackgroundPixmap(m_frames[m_frame]);
}
