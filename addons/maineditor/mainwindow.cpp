/*
 * Builds the editor window, binds it to the console, and saves, restores, shows and hides its
 * view. The constructor lays out the panels without any console; setMemAPI then hands the console
 * to each of them, selects the current part and connects the signals, so whatever needs the
 * console waits for that call. From then on console signals and followed parameters drive the
 * window's update slots. The view is stored as a fixed run of little-endian integers, which saving
 * and restoring must walk in the same order. Showing and hiding start and end the work that makes
 * sense only while the window is visible.
 */
#include "addons/maineditor/mainwindow.h"

#include "addons/addon.h"
#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/filters.h"
#include "addons/maineditor/modesync.h"
#include "addons/maineditor/panels.h"
#include "addons/maineditor/places.h"
#include "addons/maineditor/treeandinfo.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/csimplenotifier.h"
#include "host/memapi/editorstate.h"
#include "host/qtplugserver/cforeignwindowwrapper.h"
#include "utilities/application.h"
#include "utilities/dialogs.h"
#include "utilities/text.h"
#include "widgets/conoffbutton.h"

#include <QApplication>
#include <QClipboard>
#include <QDataStream>
#include <QHideEvent>
#include <QLabel>
#include <QMimeData>
#include <QRandomGenerator>
#include <QShowEvent>

#include <algorithm>

namespace {

constexpr QSize windowSize(1014, 655);
constexpr QPoint mixerPlace(0, 21);
constexpr int syncHoldOffMilliseconds = 15000;
constexpr QColor ground(43, 44, 46); // that of the pages at their top
constexpr QColor lockColour(255, 153, 0, 153), waitColour(255, 153, 0, 51);

// The window's place in its documents: little-endian, unused bytes written as 0.
constexpr qsizetype viewStateSize = 92;

template <class Enum>
constexpr std::size_t at(Enum value) {
    return static_cast<std::size_t>(value);
}

// What editors have copied.
std::unique_ptr<QMimeData> ownData(const QMimeData* clipboard) {
    // The data is copied, so it stays usable after the clipboard changes. A null clipboard, or one
    // without editor formats, gives an empty object rather than null.
    auto copied = std::make_unique<QMimeData>();
    for (const QString& format : clipboard ? clipboard->formats() : QStringList())
        if (format.startsWith("application/x-veltrix-")) copied->setData(format, clipboard->data(format));
    return copied;
}

} // namespace

// Members are initialised in the order of their declaration, not of this list: the editor area
// must be declared before the tree that is built in it, and the overlay group before its overlays.
// Panels that receive *this here must not yet use members declared after them. The upper bound of
// the drag id is exclusive, so ids run from 1 to 0xFFFFFFFE.
MainEditorIEditorExtensions::MainEditorIEditorExtensions(AddOn& owner)
    : m_owner(owner), m_dragId(QRandomGenerator::global()->bounded(1u, 0xFFFFFFFFu)),
      m_copyFlash(new CopyFlash(this)), m_modeSync(new ModeSync(*this)),
      m_mixers{{{makeMixer("MixerPartS", *this), makeMixer("MixerPartL", *this)},
                {makeMixer("MixerVoiceS", *this), makeMixer("MixerVoiceL", *this)},
                {makeMixer("MixerADTessnetS", *this), makeMixer("MixerADTessnetL", *this)}}},
      m_editorArea(new QFrame(this)), m_tree(new TreeAndInfo(*m_editorArea, *this)),
      m_keyboard(makeKeyboard(*this)), m_information(m_choice),
      m_lockOverlay(m_overlays, ":/img/common/brvd_txt_paralocked.png", lockColour),
      m_jobOverlay(m_overlays, ":/img/common/brvd_txt_job.png", lockColour),
      m_waitOverlay(m_overlays, ":/img/common/brvd_txt_please_wait.png", waitColour) {
    setObjectName("MainEditor");
    setFixedSize(windowSize);
    setPalette(QPalette(ground));
    setAutoFillBackground(true);

    m_modeSync->move(0, 3);
    forAllMixers([](Mixer& mixer) {
        mixer.move(mixerPlace);
        mixer.hide();
    });
    // Agrees with the initial state of the members: the part mixer is the one shown, and the
    // editor area is not expanded.
    m_mixers[partMixer].wide->show();
    // The area ends at 3 + 540 = 543, three pixels above the keyboard at 546, so a change of
    // height has to move both.
    m_editorArea->setGeometry(editorX(), 3, 718, 540);
    m_keyboard->move(0, 546);
    // Made after the panels, which places the pictures above them in the stacking order.
    for (QLabel*& snapshot : m_snapshots) (snapshot = new QLabel(this))->hide();

    connect(&m_choice, &Choice::changed, this, &MainEditorIEditorExtensions::followChoice);
    m_menuUpdate.setSingleShot(true);
    // Passes true so that the menus are updated now instead of being put off to the timer again.
    connect(&m_menuUpdate, &QTimer::timeout, this, [this] { updateMenuEnable(true); });
    m_information.setView(m_tree->information());
    NS_Utilities::adjustFont(this);
    installEventFilter(new CMixerOtherEventFilter(this, this));
    const auto readClipboard = [this] {
        m_clipboard = ownData(QApplication::clipboard()->mimeData());
        m_clipboardPart = CopiedPart::from(m_clipboard.get());
        updateMenuEnable();
    };
    connect(QApplication::clipboard(), &QClipboard::dataChanged, this, readClipboard);
    // The signal reports later changes only, so what already lies on the clipboard is read once by
    // hand.
    readClipboard();

    m_syncHoldOff.setSingleShot(true);
    m_syncHoldOff.setInterval(syncHoldOffMilliseconds);
    describeSlideButton();
}

MainEditorIEditorExtensions::~MainEditorIEditorExtensions() {
    // Screens and trees tell the window about themselves until they are gone.
    if (m_editor && m_editor->isKept()) m_editor->setParent(nullptr);
    // Deleted here, while the window's members still exist. Left to the base class as an ordinary
    // child, the tree would go only after those members had been destroyed.
    delete m_tree;
}

IClientServices* MainEditorIEditorExtensions::services() const {
    return m_owner.services();
}

HRESULT MainEditorIEditorExtensions::ownerAddOn(IGenericEditorPluginInterface** out) {
    if (!out) return E_FAIL;
    *out = &m_owner;
    return S_OK;
}

HRESULT MainEditorIEditorExtensions::setMemAPI(IMemAPI* memAPI) {
    auto* console = dynamic_cast<ZentraIMemAPI*>(memAPI);
    // The window binds once. A repeated call with the bound API succeeds without running the
    // set-up again, which would double the shortcuts and connections; a different API is refused.
    if (!console || m_memAPI) return console == m_memAPI ? S_OK : E_FAIL;
    m_memAPI = console;
    m_memAPI->resetMenuBarLock();
    m_choice.setMemAPI(*m_memAPI);

    m_noteLamps.setMemAPI(*m_memAPI);
    m_modeSync->setMemAPI(m_memAPI);
    forAllMixers([this](Mixer& mixer) { mixer.setMemAPI(m_memAPI); });
    m_tree->setMemAPI(m_memAPI);
    m_keyboard->setMemAPI(m_memAPI);
    m_information.setMemAPI(*m_memAPI);
    selectMultiPart(currentPart());

    addShortcuts();
    connectConsole();
    return S_OK;
}

void MainEditorIEditorExtensions::addShortcuts() {
    // SLOT turns the name into text that Qt looks up at run time, so a renamed slot still compiles
    // but loses its shortcut.
    addShortcut(this, "Ctrl+Up", SLOT(partUp()));
    addShortcut(this, "Ctrl+Down", SLOT(partDown()));
    addShortcut(this, "Ctrl+Left", SLOT(editMode()));
    addShortcut(this, "Ctrl+Right", SLOT(mixerMode()));
    addShortcut(this, "Ctrl+L", SLOT(voiceLibrary()));
    addShortcut(this, "Escape", SLOT(cancel()));
    // Elements count from 0 and keys from 1: element 0 gets Ctrl+1, element 7 gets Ctrl+8. The
    // lambda captures the element by value because the loop variable is gone when the shortcut
    // fires.
    for (int element = 0; element < 8; ++element) {
        auto* action = new QAction(this);
        action->setShortcut(QKeySequence(QStringLiteral("Ctrl+%1").arg(element + 1)));
        connect(action, &QAction::triggered, this, [this, element] { switchElement(element); });
        addAction(action);
    }
}

void MainEditorIEditorExtensions::connectConsole() {
    using Window = MainEditorIEditorExtensions;
    auto* face = static_cast<ZentraQObject*>(m_memAPI->MAPI_qself());
    connect(&m_comparison, &Comparison::changed, this, &Window::followComparison);
    connect(m_tree->slideButton(), &QAbstractButton::toggled, this, [this](bool on) { screenSlide(on); });
    connect(face, &ZentraQObject::disableMenuBar, this, [this] { updateMenuEnable(); });
    connect(face, &ZentraQObject::enableMenuBar, this, [this] {
        updateSelectPart(); // which waits while a dialog is in front
        updateMenuEnable();
    });
    connect(face, &ZentraQObject::updateUndoRedoStatus, this, [this] { updateMenuEnable(); });
    connect(face, &ZentraQObject::selfCompare, this, &Window::selfCompare);
    connect(face, &ZentraQObject::selfAudition, this, &Window::selfAudition);
    connect(face, &ZentraQObject::selfJob, this, &Window::selfJob);
    connect(face, &ZentraQObject::cancelCompare, this, &Window::cancelCompare);
    connect(face, &ZentraQObject::cancelLibrary, this, &Window::cancelLibrary);
    connect(face, &ZentraQObject::voiceChanged, &m_comparison, &Comparison::voiceChanged);
    connect(face, &ZentraQObject::waitBulk, this, &Window::waitBulk);
    // The wait state ends before the mixers and the tree read the values that the bulk transfer
    // brought.
    connect(face, &ZentraQObject::bulkEnd, this, [this] {
        waitBulk(false);
        refresh();
    });
    connect(face, &ZentraQObject::showInformation, &m_information, &Information::showInfoParam);
    connect(face, &ZentraQObject::hideInformation, &m_information, &Information::hideInfo);
    connect(face, &ZentraQObject::performedUndoRedo, &m_information, &Information::performUndoRedo);
    connect(face, &ZentraQObject::modeChanging, this, &Window::modeChanging);
    connect(&m_syncHoldOff, &QTimer::timeout, face, &ZentraQObject::callOffPreventOpenSyncDialog);

    m_mode = follow(*m_memAPI, *this, kEditorState::kMode, [this] { updateMode(); });
    m_online = follow(*m_memAPI, *this, kEditorState::kOnline, [this] { updateOnline(); });
    follow(*m_memAPI, *this, kEditFlag::kAll, [this] { updateMenuEnable(); });
    for (int part = 0; part < 16; ++part)
        follow(*m_memAPI, *this, kEditFlag::kVoice.at(part), [this] { updateMenuEnable(); });
    follow(*m_memAPI, *this, kPartSoloParam8::kCurrentSelectPart, [this] { updateSelectPart(); });
    constexpr const char* voiceAddresses[] = {"FEkVoiceCommon/kType", "FEkMultiPartVoice/kBankSelectMsb",
                                              "FEkMultiPartVoice/kBankSelectLsb"};
    // The addresses are completed with the part that is current during this call, and the
    // notifiers are kept in the member array for later use.
    for (std::size_t i = 0; i < m_voiceNotifiers.size(); ++i)
        m_voiceNotifiers[i] =
            follow(*m_memAPI, *this, voiceAddresses[i], currentPart(), [this] { updateVoiceType(); });
    // Run once by hand, so the window starts from the present mode and voice type without waiting
    // for a change.
    updateMode();
    updateVoiceType();
}

bool MainEditorIEditorExtensions::isOnline() const {
    // False until the console is connected, since the notifier is null before that.
    return m_online && m_online->value() == OnlineState::Synchronised;
}

bool MainEditorIEditorExtensions::hasEnoughGuiHandles() {
    if (NS_Utilities::hasHandlesFor()) return true;
    NS_Utilities::showMessage(
        window(), QMessageBox::Warning, window()->windowTitle(),
        QCoreApplication::translate("mainEditorAddOn", "No more editor windows can be opened at this time.\n"
                                                       "Please try closing other windows, and try again."));
    return false;
}

// The view within documents

HRESULT MainEditorIEditorExtensions::saveState(QVariant* out) {
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    // Six integers here and three list modes below make 36 bytes, and the keyboard adds 4 at the
    // end. As restoreState accepts exactly 92 bytes, the tree has to write 52. Any field added or
    // removed must change viewStateSize and the reading order too.
    stream << qint32(m_expanded) << qint32(showsPartTab() ? 1 : 2) << qint32(m_choice.hasPart() ? 1 : 0)
           << qint32(m_choice.hasAudioInput() ? 2 : 0) << qint32(currentPart())
           << qint32(currentAudioInput());
    for (const LibraryKind kind : {LibraryKind::voice, LibraryKind::arpeggio, LibraryKind::wave})
        stream << qint32(m_listModes[at(kind)]);
    m_tree->saveState(stream);
    stream << qint32(m_keyboard->isExpanded());
    *out = bytes;
    return S_OK;
}

// Each field counts only within its range.
HRESULT MainEditorIEditorExtensions::restoreState(QVariant* state) {
    const QByteArray bytes = state ? state->toByteArray() : QByteArray();
    // A missing state, one of another length, or a call before the console is bound leaves the
    // view as it is and still counts as success.
    if (bytes.size() != viewStateSize || !m_memAPI) return S_OK;
    QDataStream stream(bytes);
    stream.setByteOrder(QDataStream::LittleEndian);
    const auto next = [&] {
        qint32 value = 0;
        stream >> value;
        return value;
    };
    // Only the low byte decides: 1 means expanded, while 256 has a low byte of 0 and means not
    // expanded.
    const bool expanded = next() & 0xFF;
    // The declarators are evaluated from left to right, so these reads follow the order in which
    // saveState wrote the fields.
    const int tab = next(), partTab = next(), audioTab = next(), part = next(), audioInput = next();

    const bool knownPart = part >= 0 && part < 16;
    // Acts only if the saved choice differs from the present one. With part 3 current outside
    // voice mode, a saved tab value of 1 and part 5 lead to selectMultiPart(5). In voice mode the
    // voice part is selected first and the choice then follows the saved part. A part outside 0 to
    // 15 is ignored.
    if (partTab != (m_choice.hasPart() ? 1 : 0) || (knownPart && part != currentPart())) {
        selectPartTab();
        if (partTab == 0) selectMultiCommon();
        if (partTab == 1 && knownPart && voiceMode()) {
            selectVoicePart();
            m_choice.followPart(part);
        } else if (partTab == 1 && knownPart) {
            selectMultiPart(part);
        }
    }
    const bool knownInput = audioInput == 0 || audioInput == 1;
    // The same pattern for the audio inputs, except that a chosen input is stored as 2 and not as
    // 1.
    if (audioTab != (m_choice.hasAudioInput() ? 2 : 0) || (knownInput && audioInput != currentAudioInput())) {
        selectADTessnetTab();
        if (audioTab == 0) selectMultiCommon();
        if (audioTab == 2 && knownInput) selectADTessnet(audioInput);
    }
    // Comes after both selections, because restoring them may have brought either tab to the
    // front. Values other than 1 and 2 leave the tab alone.
    if (tab == 1) selectPartTab();
    if (tab == 2) selectADTessnetTab();
    if (expanded != m_expanded) screenShift(expanded);

    for (const LibraryKind kind : {LibraryKind::voice, LibraryKind::arpeggio, LibraryKind::wave})
        if (const int mode = next(); mode == 1 || mode == 2) m_listModes[at(kind)] = mode;
    closeOtherLibrary();
    // The tree must take exactly as many bytes as it wrote, or the keyboard's flag after it is
    // read from the wrong place.
    m_tree->restoreState(stream);
    m_keyboard->setExpanded(next() & 0xFF);
    // Cleared last, so that no focus set by the calls above remains for Copy and Paste.
    m_copyFocus = CopyFocus::none;
    return S_OK;
}

// Shown and hidden by the host

void MainEditorIEditorExtensions::showEvent(QShowEvent* event) {
    QFrame::showEvent(event);
    // Spontaneous events come from the window system, for example when a minimised window is
    // restored; nothing was stopped then, so nothing has to start again.
    if (event->spontaneous()) return;
    updateMenuEnable();
    checkCompareActions();
    if (!m_memAPI) return;
    m_memAPI->requestCompareStateFromInstrument();
    // Starting a running timer begins its 15 seconds anew, so the timeout counts from the latest
    // showing.
    m_syncHoldOff.start();
    if (auto* frame = dynamic_cast<CForeignWindowWrapper*>(window())) frame->activateMDI(true);
}

// A window that is only minimised goes on with what it does.
void MainEditorIEditorExtensions::hideEvent(QHideEvent* event) {
    QFrame::hideEvent(event);
    if (event->spontaneous() || !m_memAPI) return;
    cancelCompare();
    cancelLibrary();
    // Both flags are cleared before the lock overlay is updated, so that it sees neither a
    // comparison nor an audition of the instrument.
    m_instrumentCompares = m_instrumentAuditions = false;
    updateLockOverlay();
    selfJob(false);
    waitBulk(false);
    // Stopped so that a pending timeout cannot reach the console while the window is hidden.
    m_syncHoldOff.stop();
    m_memAPI->setOnlineSyncSuppressed(true);
}

void MainEditorIEditorExtensions::refresh() {
    for (const MixerPlace place : {partMixer, voiceMixer})
        forMixers(place, [](Mixer& mixer) { mixer.updateVoiceInfo(); });
    m_tree->refresh();
}
