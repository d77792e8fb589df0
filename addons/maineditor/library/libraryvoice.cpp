/*
 * Lists the instrument's voices, plays the clicked one on a part and renames those in the user's
 * banks. A click runs from programChange() through m_clicked and a timer to playClicked() and
 * play(), which notes the voice in m_tried; voiceChange() and rename() reach play() as well.
 * startPart() saves the part in m_before, and cancelClose() brings that back if the part still has
 * a voice out of m_tried. Opening, playing, renaming and closing go through run(), and QPointers
 * tell after a wait whether the library is still there. setMemAPI() has to come before open().
 */
#include "addons/maineditor/library/libraryvoice.h"

#include "addons/cataloguename.h"
#include "addons/dialog.h"
#include "addons/maineditor/library/libraries.h"
#include "addons/maineditor/mainwindow.h"
#include "console/bulktypes.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "utilities/text.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"

#include <QAction>
#include <QApplication>
#include <QClipboard>
#include <QDrag>

#include <algorithm>

LibraryVoice::LibraryVoice(MainEditorIEditorExtensions& mainWindow)
    : LibrarySuperClass(mainWindow, ":/img/library/brvd_txt_voice_lib.png",
                        {{{{"Category/Name", 135, Qt::AlignLeft},
                           {"Sub", 90, Qt::AlignHCenter},
                           {"Bank", 79, Qt::AlignHCenter},
                           {"No.", 56, Qt::AlignRight}},
                          {}},
                         {{{"Bank/Name", 135, Qt::AlignLeft},
                           {"No.", 56, Qt::AlignRight},
                           {"Category", 103, Qt::AlignHCenter},
                           {"Sub", 90, Qt::AlignHCenter}},
                          {.multiSelect = true}}}),
      m_shield(new QWidget(this)), m_nameEditor(new CNameEditor(this)) {
    connect(ui.buttonRefresh, &COnOffButton::clicked, this, &LibraryVoice::updateListView);
    m_clickTimer.setSingleShot(true);
    // The timer's click is a task too: if another task is waiting, it is queued behind that one.
    connect(&m_clickTimer, &QTimer::timeout, this, [this] { run([this] { playClicked(); }); });

    for (CLibraryList* list : lists) {
        connect(list, &CLibraryList::selectChanged, &mainWindow,
                [&mainWindow] { mainWindow.updateMenuEnable(); });
        connect(list, &CLibraryList::moved, &mainWindow, [&mainWindow] { mainWindow.updateMenuEnable(); });
        // While the console waits, the second half of a double click may still be on its way.
        connect(list, &CLibraryList::nameSelected, this, [this](int item) {
            if (!m_running) renameItem(item);
        });
        connect(list, &CLibraryList::toggled, this, [this](int item, bool favorite) {
            memAPI->setVoiceFavorite(voiceAt(item).bank, voiceAt(item).program, favorite);
        });
        list->dragStartHandler = [this] { startDrag(); };
    }
    // The views are given by category first and then by bank, so the last list is the one by bank.
    // Drops go there alone, since their target is a place in a bank.
    CLibraryList& byBank = *lists.back();
    byBank.setAcceptDrops(true);
    // The filter gets DragEnter before the list does, so m_dragged is already read when dropTest
    // asks for it.
    byBank.installEventFilter(this);
    byBank.dropTest = [this](int item, bool onFolder, const QMimeData&) {
        return m_dragged ? dropAction(*m_dragged, item, onFolder) : Qt::IgnoreAction;
    };
    byBank.dropHandler = [this](int item, bool onFolder, const QMimeData&) { return drop(item, onFolder); };

    // Covers the library while a name is typed. With ClickFocus, a click on it takes the focus
    // away from the name editor. Its geometry is taken once, here.
    m_shield->setFocusPolicy(Qt::ClickFocus);
    m_shield->setGeometry(rect());
    m_shield->hide();
    // On these, a click doesn't store the name.
    for (const QWidget* button : {ui.closeButton, ui.closeCancel}) {
        // These lie exactly over the two buttons and take the focus when clicked. The acceptEdit
        // handler recognises them as children of the shield.
        auto* givesUp = new QWidget(m_shield);
        givesUp->setFocusPolicy(Qt::ClickFocus);
        givesUp->setGeometry(button->geometry());
    }
    QFont font("Brevandi font 7 Reg");
    font.setPixelSize(7);
    m_nameEditor->setFont(font);
    m_nameEditor->setFrame(false);
    m_nameEditor->setMaxLength(20);
    m_nameEditor->setBaseColor({204, 255, 255});
    m_nameEditor->setTextColor({10, 14, 21});
    m_nameEditor->hide();
    connect(m_nameEditor, &CNameEditor::abortEdit, this, &LibraryVoice::endRenaming);
    connect(m_nameEditor, &CNameEditor::acceptEdit, this, [this] {
        // Once endRenaming() has hidden the editor, a further signal is ignored, so one input
        // stores its name once at most.
        if (m_nameEditor->isHidden()) return;
        const Voice voice = voiceAt(m_renamed);
        const QString name = m_nameEditor->text();
        // Must be read before endRenaming(), which moves the focus to the list.
        const bool givesUp = m_shield->children().contains(QApplication::focusWidget());
        endRenaming();
        if (!givesUp && name != list().item(m_renamed).name) run([=, this] { rename(voice, name); });
    });
    connect(QApplication::clipboard(), &QClipboard::dataChanged, this, &LibraryVoice::readClipboard);
}

Library* makeLibraryVoice(MainEditorIEditorExtensions& mainWindow) {
    return new LibraryVoice(mainWindow);
}

void LibraryVoice::setMemAPI(ZentraIMemAPI* console) {
    // The base class goes first: without memAPI, readClipboard() would find nothing.
    LibrarySuperClass::setMemAPI(console);
    readClipboard();
    // The one that is tried has another place since.
    connect(console->face(), &ZentraQObject::voiceStored, this, [this](int part) {
        // If a tried voice {2, 5} is stored at {4, 0}, the part then reports {4, 0}. With both in
        // m_tried, isTrying() still holds and Cancel still works.
        if (part == m_part && !m_tried.isEmpty()) m_tried.append(voiceOfPart());
    });
}

// A call from within a running task, or from a signal while it waits, only queues its task and
// returns; the outermost call works off the queue in order. So a caller can't rely on its task
// having run when run() returns.
void LibraryVoice::run(Task task) {
    m_tasks.push_back(std::move(task));
    if (std::exchange(m_running, true)) return;
    const QPointer self(this);
    while (!m_tasks.empty()) {
        // The task is moved out before it runs, because it may append to the queue. As a local it
        // also outlives the library, should that be deleted during the call.
        const Task next = std::move(m_tasks.front());
        m_tasks.pop_front();
        next();
        if (!self) return; // the editor was closed meanwhile
    }
    m_running = false;
}

// Playing voices

void LibraryVoice::startPart(int part) {
    // From here on, Cancel leads back to the state that is read now, and earlier trials no longer
    // count.
    m_part = part;
    m_tried.clear();
    m_before = PartState(*memAPI, part, PartState::OfPart);
}

void LibraryVoice::open(int part, int) {
    run([=, this] {
        startPart(part);
        begin();
    });
}

// The part that is left keeps what one hears, and what was clicked for it.
void LibraryVoice::followPart(int part, bool silent) {
    // The order matters: the waiting click and accept() still belong to the old m_part, which
    // startPart() then replaces along with m_tried and m_before.
    run([=, this] {
        const QPointer self(this);
        playClicked();
        if (!self || !isOpen()) return;
        accept();
        if (!m_tried.isEmpty()) flashOk();
        startPart(part);
        if (!silent) updateListView();
    });
}

// Clicks that were made while the console waited come at once when it has ended, and then the timer. So of
// many quick ones, the last is played.
void LibraryVoice::programChange(int item) {
    m_clicked = voiceAt(item);
    m_clickTimer.start(0);
}

void LibraryVoice::playClicked() {
    // decideClose() and followPart() come here without the timer, which would otherwise fire for a
    // click that is already dealt with. Taking m_clicked out has the same purpose: a second call
    // does nothing.
    m_clickTimer.stop();
    const auto clicked = std::exchange(m_clicked, std::nullopt);
    if (!clicked || !isInItsMode()) return;
    // The second click on a name begins its input, which the transfer of the voice would end.
    const bool isHeard = *clicked == voiceOfPart() && memAPI->get(kEditFlag::kVoice.at(m_part)) == 0;
    // A voice that the part already has, unedited, isn't sent again unless mayVoiceDiffer() says
    // so. An edited one is sent again, and its edits go.
    if (!isHeard || !memAPI->mayVoiceDiffer(clicked->bank, clicked->program)) play(*clicked);
}

void LibraryVoice::play(const Voice& voice) {
    int msb, lsb;
    if (memAPI->bankSelectFromBankIndex(voice.bank, msb, lsb) != S_OK) return;
    // Noted before the call, which may wait while signals go on: voiceStored must already find a
    // trial in m_tried.
    m_tried.append(voice);
    memAPI->sendPartVoiceSelect(m_part, msb, lsb, voice.program, true, false);
}

void LibraryVoice::voiceChange(int bank, int program) {
    run([=, this] {
        const QPointer self(this);
        if (!isOpen()) return;
        // A click that still waits is older than this choice and would replace it.
        m_clicked.reset();
        play({bank, program});
        if (self && isOpen()) updateListView();
    });
}

void LibraryVoice::flashOk() {
    ui.closeOK->setDown(true);
    // Painted at once, since the work that follows in the same task may hold up the event loop.
    // The button is also the timer's context, so nothing happens if it is deleted within the 200
    // ms.
    ui.closeOK->repaint();
    QTimer::singleShot(200, ui.closeOK, [button = ui.closeOK] { button->setDown(false); });
}

// Closing

void LibraryVoice::decideClose() {
    run([this] {
        const QPointer self(this);
        if (!isOpen()) return;
        // The list comes first: a choice that it still delivers through programChange() is then
        // played by the next line, before the library closes.
        list().flushPendingCommit();
        playClicked();
        if (self) LibrarySuperClass::decideClose();
    });
}

// Steps back would change another voice.
void LibraryVoice::accept() {
    // Without a trial the part hasn't changed from here, and its undo steps stay usable.
    if (!m_tried.isEmpty()) memAPI->MAPI_flushUndoBuffers();
}

void LibraryVoice::externalClose() {
    // isVisibleTo() looks at the editor's own state, so an open input is found even while the
    // window itself is hidden.
    if (m_nameEditor->isVisibleTo(this)) m_nameEditor->forceAbort();
    decideClose();
}

// The name's own Escape comes afterwards.
void LibraryVoice::cancel() {
    if (m_nameEditor->isHidden()) cancelClose();
}

void LibraryVoice::cancelClose() {
    // Done outside the task, so that a playClicked() already in the queue finds nothing to play.
    m_clicked.reset();
    run([this] {
        if (!isOpen()) return;
        const bool hasTried = !m_tried.isEmpty();
        if (isTrying()) {
            // Cleared before the wait: a voiceStored signal that comes during it then adds no new
            // trial.
            m_tried.clear();
            const QPointer self(this);
            // A copy, because the library and its m_before may be gone by the time selectVoice()
            // returns.
            const PartState before = m_before;
            before.selectVoice(*memAPI);
            if (!self) return;
            before.restore(mainWindow);
        }
        // Undo steps made on a tried voice don't fit the part any more, even if another voice has
        // replaced it and nothing was restored.
        if (hasTried) memAPI->MAPI_flushUndoBuffers();
        LibrarySuperClass::cancelClose();
    });
}

void LibraryVoice::abandon() {
    m_clicked.reset();
    if (!m_nameEditor->isHidden()) m_nameEditor->forceAbort();
    run([this] {
        // An unedited voice can be selected again at any time, so just an edited one is brought
        // back. accept() needs m_tried and therefore runs before it is cleared.
        if (isTrying() && m_before.isEdited()) m_before.restore(mainWindow);
        accept();
        m_tried.clear();
    });
}

// The list

LibraryVoice::Voice LibraryVoice::voiceOfPart() const {
    Voice voice;
    memAPI->bankIndexFromBankSelect(memAPI->get(kMultiPartVoice::kBankSelectMsb.at(m_part)),
                                    memAPI->get(kMultiPartVoice::kBankSelectLsb.at(m_part)), voice.bank);
    voice.program = memAPI->get(kMultiPartVoice::kProgramNumber.at(m_part));
    return voice;
}

// The texts have to follow the columns given in the constructor, without the name: number,
// category and sub by bank, but sub, bank and number by category.
CLibraryList::Item LibraryVoice::itemOf(const Voice& voice, const QString& stored, bool byBank) const {
    const CatalogueName name(stored);
    const auto [category, sub] = name.categories(*memAPI);
    QString bank;
    bool favorite = false;
    memAPI->getBankName(voice.bank, bank);
    memAPI->isVoiceFavorite(voice.bank, voice.program, favorite);
    const QString place = programPlace(voice.program);
    return {name.text, byBank ? QStringList{place, category, sub} : QStringList{sub, bank, place},
            byBank && memAPI->isDrumBank(voice.bank), favorite, voice.bank != ZentraIMemAPI::mixingVoices};
}

void LibraryVoice::fill(CLibraryList& list, bool byBank) {
    struct Entry {
        int category;
        Voice voice;
        QString name;
    };
    // Item i of the list is m_voices[i]; voiceAt() depends on that, so both are filled in the same
    // loop. By category, voices that have none are left out.
    std::vector<Entry> entries;
    const ZentraIMemAPI::BankNames banks = memAPI->getVoiceNameList();
    for (auto bank = banks.begin(); bank != banks.end(); ++bank)
        for (auto each = bank->begin(); each != bank->end(); ++each) {
            const CatalogueName name(*each);
            if (byBank || name.hasCategory())
                entries.push_back({name.category, {bank.key(), each.key()}, *each});
        }
    // Stable, so voices of equal category keep their order by bank. The folder is category >> 4:
    // 0x21 and 0x2F share folder 2, ahead of 0x30 in folder 3.
    if (!byBank) std::ranges::stable_sort(entries, {}, &Entry::category);

    m_voices.clear();
    for (const Entry& entry : entries) {
        QString folder;
        if (byBank)
            memAPI->getBankName(entry.voice.bank, folder);
        else
            memAPI->getMainCategoryName(entry.category >> 4, folder);
        m_voices.append(entry.voice);
        list.addItem(folder, itemOf(entry.voice, entry.name, byBank));
    }
    list.finishItems();
    // This gives -1 if the part's voice isn't in the view.
    list.selectItem(int(m_voices.indexOf(voiceOfPart())));
}

// They stay in their places until the list is filled again.
void LibraryVoice::updateItems() {
    const ZentraIMemAPI::BankNames banks = memAPI->getVoiceNameList();
    for (int i = 0; i < m_voices.size(); ++i) {
        const Voice& voice = m_voices[i];
        const CLibraryList::Item item = itemOf(voice, banks[voice.bank][voice.program], isByBank());
        list().setItem(i, item.name, item.texts, item.favourite);
    }
    list().update();
}

// Only the instrument knows when all favourites have gone.
void LibraryVoice::doClearAllFavorites() {
    mainWindow.waitBulk(true);
    {
        const SuspendedMidiOutput atOnce(*memAPI);
        memAPI->clearVoiceFavorites();
    }
    if (mainWindow.isOnline()) {
        memAPI->queueBulkType(Bulk::BulkType_AllFavorites);
        memAPI->sendQueuedBulk();
    } else {
        // Offline no answer is asked for, so the wait has to end here.
        mainWindow.waitBulk(false);
    }
    updateListView();
}

bool LibraryVoice::canDoMenuRow(int row, const QPoint& global) {
    switch (row) {
    case copyRow:
        return canCopy();
    case pasteRow:
        return canPaste();
    case renameRow: {
        const QPoint position = list().mapFromGlobal(global);
        // Remembered for doRename(), which takes no item of its own. The pointer must also be
        // within itemRect(), the place where the name editor will appear.
        m_renamed = list().itemAt(position);
        return canRename(m_renamed) && list().itemRect(m_renamed).contains(position);
    }
    default:
        return LibrarySuperClass::canDoMenuRow(row, global);
    }
}

// Renaming

bool LibraryVoice::canRename(int item) const {
    return item >= 0 && memAPI->isUserBank(voiceAt(item).bank) && !m_drag;
}

void LibraryVoice::renameItem(int item) {
    if (!canRename(item)) return;
    m_renamed = item;
    list().selectItem(item);
    // From the list's coordinates to those of its parent: an item at (4, 30) in a list at (12, 50)
    // comes to (16, 80).
    const QRect place = list().itemRect(item).translated(list().pos());
    // Otherwise Enter could trigger the library's own actions while a name is typed. endRenaming()
    // enables them again.
    for (QAction* key : enterKeys) key->setEnabled(false);
    m_shield->raise();
    m_shield->show();
    m_nameEditor->setGeometry(place.adjusted(-2, 0, 0, 0));
    m_nameEditor->setText(list().item(item).name);
    // Raised after the shield, which would otherwise cover it.
    m_nameEditor->raise();
    m_nameEditor->show();
    m_nameEditor->activateWindow();
    m_nameEditor->setFocus();
    m_nameEditor->selectAll();
}

void LibraryVoice::endRenaming() {
    m_nameEditor->hide();
    m_shield->hide();
    for (QAction* key : enterKeys) key->setEnabled(true);
    list().setFocus(Qt::OtherFocusReason);
}

// The renamed voice is heard, which takes the part's own edits away.
void LibraryVoice::rename(const Voice& voice, const QString& name) {
    const QPointer self(this);
    const HRESULT result = memAPI->renameVoice(voice.bank, voice.program, name);
    if (result != S_OK) return tellFailure(*memAPI, this, result, "The voice can't be renamed.");
    int msb = 0, lsb = 0;
    memAPI->bankSelectFromBankIndex(voice.bank, msb, lsb);
    // If Cancel would bring back this very voice, its saved data still has the old name, so
    // restore() is given the new one.
    if (m_before.isVoice(msb, lsb, voice.program)) m_before.rename(name);
    if (isOpen()) updateItems();
    sendStoredVoices(*memAPI, *this);
    if (self && isOpen()) play(voice);
}
