/*
 * Lists the user's places and stores the voice of the current part, or the multi, in the one that
 * is chosen. prepareDialog fills the list and m_places in step, so the index of an item finds its
 * place, and then has changed called when the state it depends on changes. accept ends an edit of
 * the name first; otherwise it asks, stores and closes. The dialog can be closed or deleted during
 * these steps, so each is followed by a test, and m_storing keeps a second accept out meanwhile.
 */
#include "addons/importstore/store.h"

#include "addons/cataloguename.h"
#include "addons/importstore/foldersmenu.h"
#include "console/userswork.h"
#include "console/waitcursor.h"
#include "console/zentraimemapi.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/follow.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"
#include "widgets/cscrollbar.h"

Store::Store(AddOn& addOn, Kind kind) : AddOnDialog(addOn, EndsChoices), m_kind(kind) {
    m_ui.setupUi(this);
    NS_Utilities::adjustFont(this);
    new EnterRing(*m_ui.frameEnter);
    m_ui.multiNameLabel->setVisible(kind == multi);
    // The value of kind is passed on as it is, 0 for voice and 1 for multi, so the order in the
    // enum matters.
    m_ui.showPage(kind);
    connect(m_ui.btnClose, &COnOffButton::clicked, this, &QWidget::close);
    connect(m_ui.btnStore, &COnOffButton::clicked, this, &Store::accept);
    setKeys([this] { cancel(); }, [this] { accept(); });
}

// The name is that of the current part, not of the first.
HRESULT Store::setMemAPI(IMemAPI* memAPI) {
    // The base class comes first: m_part is 0 until prepareDialog has set it.
    const HRESULT result = AddOnDialog::setMemAPI(memAPI);
    if (result != S_OK || m_kind == multi) return result;
    return this->memAPI()->assignProxyPart(m_ui.storeNameEdit, m_part);
}

void Store::prepareDialog() {
    m_part = memAPI()->get(kEditorState::kSelectPart);
    m_ui.storeNameEdit->setNamedAddress(m_kind == voice ? "FEkVoiceCommon/kName"
                                                        : "00kMultiCommonName/kName");
    auto* panel = new QWidget(this);
    m_scroll.setupUi(panel);
    panel->move(79, 98);
    QList<CLibraryList::Column> columns{{"Bank/Name", 135, Qt::AlignLeft}, {"No.", 56, Qt::AlignRight}};
    if (m_kind == voice) columns += {{"Category", 103, Qt::AlignHCenter}, {"Sub", 90, Qt::AlignHCenter}};
    m_list = new CLibraryList(panel, columns, {.highlightCommitted = false});
    m_list->setGeometry(0, 0, 476, 461);
    m_list->installEventFilter(new CEventFilter(m_list, foldersMenu, this));
    auto* scroll =
        new ScrolledLists(*m_scroll.scrollBar, *m_scroll.buttonFolderUp, *m_scroll.buttonFolderDown);
    scroll->takeKeysOf({this, panel});
    scroll->show(m_list);
    // The list may report a choice while it is being filled, before anything is followed, so
    // changed has to cope with notifiers that are still null.
    connect(m_list, &CLibraryList::selectChanged, this, &Store::changed);
    m_kind == voice ? fillVoices() : fillMultis();
    panel->show();

    const auto follow = [this](const char* name, int part) {
        return ::follow(*memAPI(), *this, name, part, [this] { changed(); });
    };
    // changed compares with this value, so the dialog closes once the mode is no longer the one it
    // was opened in.
    m_modeBefore = memAPI()->get(kEditorState::kModeOnHardwareSide);
    m_mode = follow("00kEditorState/kModeOnHardwareSide", 0);
    if (m_kind == multi) m_online = follow("00kEditorState/kOnline", 0);
    if (m_kind == voice) {
        auto* type = follow("FEkVoiceCommon/kType", m_part);
        m_typeBefore = type->value();
        // Set last, so that changed doesn't compare the type before m_typeBefore is known.
        m_type = type;
    }
    // Sets the button for the item selected at the start. For a multi it also closes the dialog if
    // the state isn't Synchronised.
    changed();
}

void Store::fillVoices() {
    // currentBank stays at -1 for a voice that isn't placed, and selectItem then gets -1 too.
    int current = -1, currentBank = -1;
    if (memAPI()->usersWork().isVoicePlaced(m_part))
        memAPI()->bankIndexFromBankSelect(memAPI()->get(kMultiPartVoice::kBankSelectMsb.at(m_part)),
                                          memAPI()->get(kMultiPartVoice::kBankSelectLsb.at(m_part)),
                                          currentBank);
    const int currentProgram = memAPI()->get(kMultiPartVoice::kProgramNumber.at(m_part));
    // The voice itself tells its type, as its bank may be unknown.
    const bool isDrum = memAPI()->get(kVoiceCommon::kType.at(m_part)) != 0;
    const auto banks = memAPI()->getVoiceNameList();
    for (auto bank = banks.begin(); bank != banks.end(); ++bank) {
        QString title;
        // Only banks of the voice's own type are listed, so a drum voice can't be put among the
        // others, nor the other way round.
        if (!memAPI()->isUserBank(bank.key()) || memAPI()->isDrumBank(bank.key()) != isDrum ||
            memAPI()->getBankName(bank.key(), title) != S_OK)
            continue;
        for (auto each = bank->begin(); each != bank->end(); ++each) {
            const CatalogueName name(*each);
            const auto [category, sub] = name.categories(*memAPI());
            // Taken before the item is added, the count is the index that it will get: with 5
            // items there, it is item 5.
            if (bank.key() == currentBank && each.key() == currentProgram) current = m_list->itemCount();
            m_places.append({bank.key(), each.key()});
            m_list->addItem(title, {name.text, {programPlace(each.key()), category, sub}});
        }
    }
    m_list->finishItems();
    m_list->selectItem(current);
}

void Store::fillMultis() {
    int current = -1;
    const int place = memAPI()->usersWork().placeOfMulti();
    const auto names = memAPI()->getMultiNameList();
    for (auto each = names.begin(); each != names.end(); ++each) {
        if (each.key() == place) current = m_list->itemCount();
        // The bank is a filler, as store uses just the program for a multi.
        m_places.append({0, each.key()});
        m_list->addItem("User", {*each, {programPlace(each.key())}});
    }
    m_list->finishItems();
    m_list->allOpen(); // there is one folder
    m_list->selectItem(current);
}

void Store::changed() {
    // Storing a multi may leave the Synchronised state for a while, which mustn't close the
    // dialog. A change of mode closes it even then.
    if ((m_mode && m_mode->value() != m_modeBefore) ||
        (m_online && m_online->value() != OnlineState::Synchronised && !m_storing)) {
        if (m_ui.storeNameEdit->isEditing()) m_ui.storeNameEdit->forceAbort();
        close();
        return;
    }
    // After a change of type the list still holds places for the old one, so nothing can be stored
    // until the type is back.
    const bool fits = m_list->currentItem() >= 0 && (!m_type || m_type->value() == m_typeBefore);
    m_ui.btnStore->setVisible(fits);
    m_ui.frameEnter->setVisible(fits);
}

void Store::cancel() {
    // During an edit of the name this gives up the edit alone; it takes another call to close the
    // dialog.
    if (!m_ui.storeNameEdit->isEditing()) {
        close();
        return;
    }
    m_ui.storeNameEdit->forceAbort();
    setFocus(Qt::OtherFocusReason);
}

HRESULT Store::store(const Place& place) {
    const WaitCursor cursor;
    // A multi is addressed by its program alone, a voice by bank and program, and outside voice
    // mode by its part as well.
    if (m_kind == multi) return memAPI()->sendStoreCommandAndWait(place.program);
    return memAPI()->isVoiceMode() ? memAPI()->selectVoice(place.bank, place.program)
                                   : memAPI()->selectPartVoice(m_part, place.bank, place.program);
}

// What couldn't be stored is still marked as edited, and can be undone.
void Store::accept() {
    // The first call during an edit just takes the name over; the next one stores.
    if (m_ui.storeNameEdit->isEditing()) {
        m_ui.storeNameEdit->finishEditing();
        setFocus(Qt::OtherFocusReason);
        return;
    }
    const int item = m_list->currentItem();
    // The keys call this too, so a hidden button has to be respected here.
    if (m_storing || m_ui.btnStore->isHidden() || item < 0) return;
    // A copy, since m_places goes with the dialog if that is deleted while store is still waiting.
    const Place place = m_places[item];
    const QPointer self(this); // the user may be asked, and the console wait for the instrument
    // Set before the first step that may wait, so that accept returns at once if it is called
    // again.
    m_storing = true;
    const auto others =
        m_kind == multi ? QStringList() : memAPI()->findOtherVoices(place.bank, place.program);
    if (!self || isHidden()) return;
    const bool isAllowed = allowsReplacing(this, others);
    if (!self || isHidden()) return;
    // A refusal clears it, and the user can choose another place.
    m_storing = isAllowed;
    if (!isAllowed) return;
    const HRESULT result = store(place);
    if (!self || isHidden()) return; // closed with its mode, whose programs are no longer edited
    m_storing = false;
    // On a failure the dialog stays open, with m_storing cleared, so that storing can be tried
    // again.
    if (failed(result))
        return tellFailure(*memAPI(), this, result, "The instrument doesn't answer, or has no room for it.");
    if (m_kind == voice) {
        memAPI()->set(kEditFlag::kVoice.at(m_part), 0);
        memAPI()->MAPI_flushUndoBuffers();
    }
    close();
}
