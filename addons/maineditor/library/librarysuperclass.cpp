/*
 * Gives the libraries their common frame: lists for one or two views, search, favourites, menu,
 * refresh and closing. A derived class fills the lists and reacts to choices, and the base decides
 * when. begin() opens; decideClose() leads to accept(), cancelClose() to discard(), and both go on
 * to end(), which lets the window slide the library away. closed() comes last and calls abandon()
 * only if none of these has ended the library before. m_open holds all of this together.
 */
#include "addons/maineditor/library/librarysuperclass.h"

#include "addons/ceventfilter.h"
#include "addons/maineditor/services.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"
#include "utilities/pictures.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"
#include "widgets/cradiobutton.h"
#include "widgets/cscrollbar.h"

#include <QAction>
#include <QShowEvent>

namespace {

constexpr QRect listPlace(12, 31, 476, 461);

// The row constants such as categoryRow count along this table, so an entry can't be moved here
// alone.
constexpr CEventFilter::Entry libraryMenu[] = {
    {"All &Open", "allOpen()"},
    {"All C&lose", "allClose()"},
    {},
    {"C&ategory", "doCategory()"},
    {"&Bank", "doBank()"},
    {},
    {"&Copy", "doCopy()"},
    {"&Paste", "doPaste()"},
    {},
    {"&Rename", "doRename()"},
    {},
    {"Clear All &Favorites", "doClearAllFavorites()"},
};

class LibraryMenu final : public CEventFilter {
public:
    explicit LibraryMenu(LibrarySuperClass& library)
        : CEventFilter(&library, libraryMenu, &library), m_library(library) {}

protected:
    bool isEntryVisible(int row) override { return m_library.hasMenuRow(row); }
    bool isEntryDisabled(int row) override { return !m_library.canDoMenuRow(row, position()); }

private:
    LibrarySuperClass& m_library;
};

} // namespace

LibrarySuperClass::LibrarySuperClass(MainEditorIEditorExtensions& mainWindow, const char* title,
                                     const QList<View>& views)
    : Library(mainWindow), mainWindow(mainWindow) {
    ui.setupUi(this);
    NS_Utilities::adjustFont(this);
    ui.label->setBackgroundPixmap(NS_Utilities::loadPixmap(title));
    for (const View& view : views) {
        // The views lie on the same place, and updateListView() brings the right one to the front.
        auto* list = new CLibraryList(this, view.columns, view.options);
        list->setGeometry(listPlace);
        list->hide();
        lists.append(list);
        connect(list, &CLibraryList::committed, this, [this](int item) {
            // A choice that a list reports after the end must not change anything more.
            if (m_open) programChange(item);
        });
        connect(list, &CLibraryList::requestClose, this, &LibrarySuperClass::decideClose);
    }
    m_scrolled = new ScrolledLists(*ui.scrollBar, *ui.buttonFolderUp, *ui.buttonFolderDown);
    m_scrolled->takeKeysOf({this, ui.buttonCategory, ui.buttonBank});
    m_scrolled->searchWith(*ui.searchWord);
    m_scrolled->show(lists.front());

    connect(ui.closeButton, &COnOffButton::clicked, this, &LibrarySuperClass::cancelClose);
    connect(ui.closeCancel, &COnOffButton::clicked, this, &LibrarySuperClass::cancelClose);
    connect(ui.closeOK, &COnOffButton::clicked, this, &LibrarySuperClass::decideClose);
    connect(ui.buttonFavorite, &COnOffButton::toggled, this, [this](bool on) { list().narrowChecked(on); });
    // Both buttons report a change of the view, which takes the keys, too. A list that is only filled anew
    // leaves them where they are.
    connect(ui.buttonBank, &CRadioButton::toggled, this, [this] {
        // While closed, only the button changes; begin() fills the matching list later.
        if (!m_open) return;
        updateListView();
        if (isVisible()) list().setFocus(Qt::OtherFocusReason);
    });
    follow(*this, "00kEditorState/kOnline",
           [this](int state) { updateOnlineState(state == OnlineState::Synchronised); });

    // Not in the whole window: there, these keys end the input of a number.
    for (const int key : {Qt::Key_Return, Qt::Key_Enter}) {
        auto* action = new QAction(this);
        action->setShortcut(QKeySequence(key));
        action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        action->setAutoRepeat(false); // one press, one decision
        connect(action, &QAction::triggered, this, [this] { list().decision(); });
        addAction(action);
        enterKeys.append(action);
    }
    // Last, so that the walk through the children meets all those made above.
    installEventFilterRecursive(this, new LibraryMenu(*this));
}

// Must come before begin(), which uses the memory without asking whether there is one.
void LibrarySuperClass::setMemAPI(ZentraIMemAPI* console) {
    memAPI = console;
    memAPI->assignProxyPart(this, 0);
}

void LibrarySuperClass::updateOnlineState(bool online) {
    ui.buttonRefresh->setVisible(online);
}

bool LibrarySuperClass::hasMenuRow(int row) const {
    // The other rows, such as copying and renaming, stay hidden here, and changing the view needs
    // a second one.
    return row == allOpenRow || row == allCloseRow ||
           ((row == categoryRow || row == bankRow) && lists.size() > 1);
}

// The view that is shown isn't chosen again.
bool LibrarySuperClass::canDoMenuRow(int row, const QPoint&) {
    return row != (isByBank() ? bankRow : categoryRow);
}

// Views

int LibrarySuperClass::listMode() const {
    // 0 stands for a single view, 1 for categories, 2 for banks; restoreListMode() ignores other
    // values than 1 and 2.
    return lists.size() < 2 ? 0 : ui.buttonBank->isChecked() ? 2 : 1;
}

void LibrarySuperClass::restoreListMode(int mode) {
    if (mode == 1 || mode == 2) (mode == 2 ? ui.buttonBank : ui.buttonCategory)->setChecked(true);
}

void LibrarySuperClass::updateListView() {
    if (!memAPI) return;
    setUpdatesEnabled(false);
    // False and true serve as index: categories are list 0, banks list 1. Search and favourites
    // belong to the library, so they are carried over to the list that is shown now.
    CLibraryList& shown = *lists[isByBank()];
    m_scrolled->show(&shown);
    shown.clearItems();
    shown.search(ui.searchWord->text());
    shown.narrowChecked(ui.buttonFavorite->isChecked());
    fill(shown, isByBank());
    setUpdatesEnabled(true);
}

void LibrarySuperClass::showEvent(QShowEvent* event) {
    Library::showEvent(event);
    list().setFocus(Qt::OtherFocusReason);
}

void LibrarySuperClass::refreshFromInstrument(int bulkType) {
    // Hidden until the transfer ends, so that it can't be started twice.
    ui.buttonRefresh->hide();
    mainWindow.waitBulk(true); // ends with the transfer
    connect(
        static_cast<ZentraQObject*>(memAPI->MAPI_qself()), &ZentraQObject::bulkEnd, this,
        [this] {
            // The library may have been closed in the meantime; its next opening fills the list
            // anyway.
            if (m_open) updateListView();
            // Brings the button back only if the instrument is still there.
            updateOnlineState(mainWindow.isOnline());
        },
        Qt::SingleShotConnection);
    memAPI->queueBulkType(bulkType);
    memAPI->receiveQueuedBulk();
}

// Opening and closing

void LibrarySuperClass::begin() {
    m_open = true;
    // Kept for isInItsMode(): what was tried in one mode must not be taken back in the other.
    m_voiceMode = memAPI->isVoiceMode();
    updateListView();
}

bool LibrarySuperClass::isInItsMode() const {
    return memAPI->isVoiceMode() == m_voiceMode;
}

void LibrarySuperClass::end() {
    // Before the slide, so that closed() finds the matter settled and doesn't abandon an accepted
    // choice.
    m_open = false;
    mainWindow.screenSlide(false, Area::library);
}

void LibrarySuperClass::decideClose() {
    if (!m_open) return;
    // While still open, as programChange() would otherwise not get the waiting choice that
    // accept() needs.
    list().flushPendingCommit();
    const QPointer self(this);
    accept();
    // accept() may have closed the library or even deleted it, so both are asked before going on.
    if (self && m_open) end();
}

void LibrarySuperClass::cancelClose() {
    if (!m_open) return;
    const QPointer self(this);
    // A waiting choice isn't flushed here; should it come after the end, m_open keeps it out.
    discard();
    if (self && m_open) end();
}

void LibrarySuperClass::closed() {
    // The flag falls before abandon() runs: restoring can report changes that call decideClose(),
    // which then does nothing.
    if (std::exchange(m_open, false)) abandon();
    // The library is used again, so the next opening must not start with an old search or with
    // favourites alone.
    ui.searchWord->setText({});
    ui.buttonFavorite->setChecked(false);
    for (CLibraryList* each : lists) {
        each->search({});
        each->release();
        each->allClose();
    }
}
