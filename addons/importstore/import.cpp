/*
 * Reads a voice file into two views of the same entries, by bank and by category, and stores the
 * chosen ones in the user's banks listed at the right. The index of a voice in either view is its
 * index in m_entries, and that of an item at the right its index in m_placeOf, so the lists and
 * these tables have to be filled in step. The button and a drag both end in importVoices. A drop
 * just records that call in m_dropped, and startDrag makes it when the drag is over. prepareDialog
 * has to build the lists first, as the other steps use them.
 */
#include "addons/importstore/import.h"

#include "addons/cataloguename.h"
#include "addons/importstore/foldersmenu.h"
#include "addons/pictures.h"
#include "console/importfile.h"
#include "console/waitcursor.h"
#include "console/zentraimemapi.h"
#include "host/memapi/iprefsquery.h"
#include "host/memapi/preferences.h"
#include "utilities/dialogs.h"
#include "utilities/tdocusaveload.h"
#include "utilities/text.h"
#include "widgets/clabeldisplay.h"
#include "widgets/clibrarylist.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"
#include "widgets/cradiobutton.h"
#include "widgets/cscrollbar.h"

#include <QDataStream>
#include <QDrag>
#include <QFileInfo>
#include <QMimeData>
#include <QRandomGenerator>
#include <QStackedWidget>

namespace {

// load gives the keys from firstOfMixings to last one fixed bank select. importVoice refuses those
// below firstOfUser or above last.
constexpr std::uint32_t firstOfUser = 0x3F0800, firstOfMixings = 0x3F8000, last = 0x3FFFFF;

constexpr char filters[] = "Sonorak Editor Files (*.k2e *.K2E);;Brevandi Editor Files (*.k0e *.K0E);;"
                           "BrevandiRack Editor Files (*.k1e *.K1E);;Drayk Voice Editor files (*.r7e *.R7E);;"
                           "Drayk Multi Part Editor files (*.n6e *.N6E);;Sonorak All (*.k2a *.K2A);;"
                           "Sonorak All Voice (*.k2v *.K2V);;Brevandi All (*.k0a *.K0A);;"
                           "Brevandi All Voice (*.k0v *.K0V)";

// What is dragged, little-endian: window (4)  whole bank (1)  unused (3)  count (4)  entries (4 each). Only
// the dialog that it comes from knows the entries.
constexpr char dragFormat[] = "application/x-veltrix-sonorak-import";

// The head takes 12 bytes and an entry 4, so three voices make 24 bytes. A change to bytes has to
// be made in from as well, including the size that it expects.
struct Dragged {
    std::uint32_t window = 0;
    bool isBank = false;
    QList<int> entries{};

    QByteArray bytes() const {
        QByteArray bytes;
        QDataStream stream(&bytes, QIODevice::WriteOnly);
        stream.setByteOrder(QDataStream::LittleEndian);
        stream << window << std::uint8_t(isBank) << std::uint8_t(0) << std::uint16_t(0)
               << std::uint32_t(entries.size());
        for (const int entry : entries) stream << std::int32_t(entry);
        return bytes;
    }
    // Empty where anything doesn't fit.
    static Dragged from(const QMimeData& data, std::uint32_t window, qsizetype entryCount) {
        const QByteArray bytes = data.data(dragFormat);
        QDataStream stream(bytes);
        stream.setByteOrder(QDataStream::LittleEndian);
        Dragged dragged;
        std::uint8_t isBank = 0, unused;
        std::uint16_t alsoUnused;
        std::uint32_t count = 0;
        stream >> dragged.window >> isBank >> unused >> alsoUnused >> count;
        // Data of another format comes as no bytes, and the window then reads as 0, which m_dragId
        // never is. The count is widened to 64 bits, so that a huge one can't wrap round to a size
        // that matches.
        if (dragged.window != window || bytes.size() != 12 + 4 * std::int64_t(count)) return {};
        dragged.isBank = isBank;
        for (std::uint32_t i = 0; i < count; ++i) {
            std::int32_t entry = -1;
            stream >> entry;
            // One index outside the list discards the whole drag, because importVoices looks
            // entries up before it tests them.
            if (entry < 0 || entry >= entryCount) return {};
            dragged.entries.append(entry);
        }
        return dragged;
    }
};

// The slots are given as text, so the compiler doesn't notice when one of them is renamed in
// Import. The empty entry counts as a row: isEntryDisabled relies on categories being row 3 and
// banks row 4.
constexpr CEventFilter::Entry voicesMenu[] = {{"All &Open", "allOpen()"},
                                              {"All C&lose", "allClose()"},
                                              {},
                                              {"C&ategory", "showCategories()"},
                                              {"&Bank", "showBanks()"}};

// Offers the view that isn't shown.
class VoicesMenu final : public CEventFilter {
public:
    VoicesMenu(Import& import, const QAbstractButton& byBank)
        : CEventFilter(&import, voicesMenu, &import), m_byBank(byBank) {}

protected:
    // With buttonBank checked, row 4 is disabled and the categories can be chosen; otherwise it is
    // row 3.
    bool isEntryDisabled(int row) override {
        constexpr int categories = 3, banks = 4;
        return row == (m_byBank.isChecked() ? banks : categories);
    }

private:
    const QAbstractButton& m_byBank;
};

} // namespace

// Setting the lowest bit keeps m_dragId from being 0, whatever the generator gives: 6 becomes 7,
// and 0 becomes 1.
Import::Import(AddOn& addOn)
    : AddOnDialog(addOn, EndsChoices), m_dragId(QRandomGenerator::global()->generate() | 1) {
    m_ui.setupUi(this);
    NS_Utilities::adjustFont(this);
    connect(m_ui.btnClose, &COnOffButton::clicked, this, &QWidget::close);
    connect(m_ui.btnFileOpen, &COnOffButton::clicked, this, &Import::chooseFile);
    connect(m_ui.btnImport, &COnOffButton::clicked, this, &Import::importChosen);
    // showCategories and showBanks reach showPage through this signal alone, so checking
    // buttonCategory has to uncheck buttonBank.
    connect(m_ui.buttonBank, &QAbstractButton::toggled, this, &Import::showPage);
    setKeys([this] { close(); });
}

// Defined here because the header only declares ImportFile, and unique_ptr needs the whole type to
// delete it.
Import::~Import() = default;

void Import::prepareDialog() {
    addLists();
    fillPlaces();
    showCategories();
    // Called outright too, as toggled isn't emitted when showCategories finds the button as it
    // wants it.
    showPage();
}

void Import::addLists() {
    auto* voices = new QWidget(this);
    m_voicesUi.setupUi(voices);
    voices->move(79, 98);
    // load passes its texts in the order of the columns: number, category and sub here, but sub,
    // bank and number in the view by category. A column that moves has to move there too.
    m_byBank = new CLibraryList(m_voicesUi.stack,
                                {{"Bank/Name", 135, Qt::AlignLeft},
                                 {"No.", 56, Qt::AlignRight},
                                 {"Category", 103, Qt::AlignHCenter},
                                 {"Sub", 90, Qt::AlignHCenter}},
                                {.multiSelect = true, .highlightCommitted = false});
    m_byCategory = new CLibraryList(m_voicesUi.stack,
                                    {{"Category/Name", 135, Qt::AlignLeft},
                                     {"Sub", 90, Qt::AlignHCenter},
                                     {"Bank", 79, Qt::AlignHCenter},
                                     {"No.", 56, Qt::AlignRight}},
                                    {.sortColumn = 1, .highlightCommitted = false});
    m_voicesScroll =
        new ScrolledLists(*m_voicesUi.scrollBar, *m_voicesUi.buttonFolderUp, *m_voicesUi.buttonFolderDown);
    m_voicesScroll->takeKeysOf({this, voices, m_ui.buttonCategory, m_ui.buttonBank});
    m_voicesScroll->searchWith(*m_ui.searchWord);
    auto* menu = new VoicesMenu(*this, *m_ui.buttonBank);
    // One menu serves both lists, since its slots work on whichever view is shown.
    for (CLibraryList* list : {m_byBank, m_byCategory}) {
        m_voicesUi.stack->addWidget(list);
        list->installEventFilter(menu);
        list->dragStartHandler = [this] { startDrag(); };
        connect(list, &CLibraryList::selectChanged, this, &Import::showButton);
    }

    auto* places = new QWidget(this);
    m_placesUi.setupUi(places);
    places->move(581, 98);
    m_places = new CLibraryList(places, {{"Bank/Name", 135, Qt::AlignLeft}, {"No.", 56, Qt::AlignRight}},
                                {.highlightCommitted = false});
    m_places->setGeometry(0, 0, 338, 461);
    m_places->setAcceptDrops(true);
    m_places->installEventFilter(new CEventFilter(m_places, foldersMenu, this));
    // The test and the drop go through the same dropAction, so a place that is offered during the
    // drag is judged by the same rules when the voices are let go.
    m_places->dropTest = [this](int place, bool onFolder, const QMimeData& data) {
        return dropAction(place, onFolder, data);
    };
    m_places->dropHandler = [this](int place, bool onFolder, const QMimeData& data) {
        return drop(place, onFolder, data);
    };
    connect(m_places, &CLibraryList::selectChanged, this, &Import::showButton);
    auto* placesScroll =
        new ScrolledLists(*m_placesUi.scrollBar, *m_placesUi.buttonFolderUp, *m_placesUi.buttonFolderDown);
    placesScroll->takeKeysOf({places});
    // There is one list on this side, so it is set once; at the left showPage does it at each
    // change of view.
    placesScroll->show(m_places);
    for (QWidget* each : {voices, places}) {
        NS_Utilities::adjustFont(each);
        each->show();
    }
}

void Import::fillPlaces() {
    const auto banks = memAPI()->getVoiceNameList();
    for (auto bank = banks.begin(); bank != banks.end(); ++bank) {
        QString title;
        // Banks that are skipped get no places either. If the first bank listed has 128 programs,
        // the first program of the next one listed is place 128, whatever its bank number.
        if (!memAPI()->isUserBank(bank.key()) || memAPI()->getBankName(bank.key(), title) != S_OK) continue;
        for (auto each = bank->begin(); each != bank->end(); ++each) {
            m_placeOf.append({bank.key(), each.key()});
            m_places->addItem(title, {CatalogueName(*each).text, {programPlace(each.key())}});
        }
    }
    m_places->finishItems();
}

// The two views

CLibraryList& Import::shownVoices() const {
    return m_ui.buttonBank->isChecked() ? *m_byBank : *m_byCategory;
}

void Import::showPage() {
    // The lists are made in prepareDialog, later than the connection to this method.
    if (!m_byBank) return;
    CLibraryList& list = shownVoices();
    m_voicesScroll->show(&list);
    m_voicesUi.stack->setCurrentWidget(&list);
    if (isVisible()) list.setFocus(Qt::OtherFocusReason);
    list.release();
    // Both views share the search word, so the one that comes up is searched for it again.
    list.search(m_ui.searchWord->text());
    // Each view has its own choice, and the button has to follow the one that is now in front.
    showButton();
}

void Import::showCategories() {
    m_ui.buttonCategory->setChecked(true);
}

void Import::showBanks() {
    m_ui.buttonBank->setChecked(true);
}

void Import::allOpen() {
    shownVoices().allOpen();
}

void Import::allClose() {
    shownVoices().allClose();
}

// The file

void Import::chooseFile() {
    auto* document = dynamic_cast<NS_Utilities::TDocuSaveLoad*>(memAPI()->MAPI_qself());
    IPrefsQuery* preferences = memAPI()->MAPI_prefs();
    if (!document || !preferences) return;
    document->DSL_setWorkingDirectry(preferences->text(Preferences::workingDirectory));
    // This dialog may be deleted while the user chooses a file, so self is tested before anything
    // of it is used again. An empty path means that nothing was chosen.
    const QPointer self(this);
    const QString path = NS_Utilities::dialogs().openFileName(
        this, QString(), document->DSL_getWorkingDirectry(), filters, nullptr);
    if (!self || path.isEmpty()) return;
    document->DSL_setWorkingDirectry(path);
    // The directory is read back from the document, which was given the whole path of the file, so
    // the preferences keep what the document made of it.
    preferences->setValue(Preferences::workingDirectory, document->DSL_getWorkingDirectry());
    preferences->keep();
    if (!load(path)) tellFailure(*memAPI(), this, E_FAIL, QFileInfo(path).fileName() + " can't be read.");
}

// The old entries go before the new file is opened. When that fails, both views are left without
// voices and showButton hides the button, so nothing of the old file can be imported by mistake.
bool Import::load(const QString& path) {
    const WaitCursor cursor;
    m_ui.searchWord->clear();
    m_ui.lblFileName->setText({});
    m_entries.clear();
    for (CLibraryList* list : {m_byBank, m_byCategory}) list->clearItems();
    QString category;
    // Categories are asked for by number until one fails, so their folders are there before any
    // voice is added.
    for (int main = 0; memAPI()->getMainCategoryName(main, category) == S_OK; ++main)
        m_byCategory->addFolder(category);

    m_file = memAPI()->openImportFile(path);
    // Without a file there are no names; the loop is skipped, but the lists are still finished.
    const auto names = m_file ? m_file->names() : QMap<std::uint32_t, QString>();
    for (auto each = names.begin(); each != names.end(); ++each) {
        const std::uint32_t key = each.key();
        const bool isOfMixing = key >= firstOfMixings && key <= last;
        // The bank select is in the upper bits of the key and the program in the low 8: 0x3F0805
        // gives msb 63, lsb 8 and program 5. The range of the mixings doesn't follow this and is
        // set to 63 and 60.
        const int msb = isOfMixing ? 63 : key >> 16, lsb = isOfMixing ? 60 : key >> 8 & 0xFF;
        int bank;
        QString bankName;
        // A voice whose bank has no index or no name is left out of m_entries as well as of the
        // views, which keeps their indexes equal.
        if (memAPI()->bankIndexFromBankSelect(msb, lsb, bank) != S_OK ||
            memAPI()->getBankName(bank, bankName) != S_OK)
            continue;
        // A key that ends in 0x12 gives 2 in mixingVoices, where 4 bits count, and 18 in other
        // banks.
        const QString number = programPlace(key & (bank == ZentraIMemAPI::mixingVoices ? 15 : 0xFF));
        const CatalogueName name(*each);
        const auto [main, sub] = name.categories(*memAPI());
        // One entry for the two items below. If either view left a voice out, all later indexes in
        // it would point to the wrong entry.
        m_entries.append({key, bank, *each});
        const int group = memAPI()->isDrumBank(bank);
        m_byBank->addItem(bankName, {name.text, {number, main, sub}, group});
        m_byCategory->addItem(main, {name.text, {sub, bankName, number}, group});
    }
    for (CLibraryList* list : {m_byBank, m_byCategory}) list->finishItems();
    if (m_file) m_ui.lblFileName->setText(QFileInfo(path).fileName());
    shownVoices().setFocus(Qt::OtherFocusReason);
    showButton();
    return m_file != nullptr;
}

// What goes where

bool Import::fits(int entry, int place) const {
    // The ranges come first, so a list without a current item can pass its negative index, and the
    // lookups stay in bounds. Drum voices fit drum banks, and the others fit the rest.
    return entry >= 0 && entry < m_entries.size() && place >= 0 && place < m_placeOf.size() &&
           memAPI()->isDrumBank(m_entries[entry].bank) == memAPI()->isDrumBank(m_placeOf[place].bank);
}

// Marked voices, or those of the bank that the cursor is on.
QList<int> Import::chosenEntries(bool& wholeBank) const {
    const CLibraryList& list = shownVoices();
    const QList<int> marked = list.selectedItems();
    // Marked voices take precedence. The view by category never gives a whole bank, as its folders
    // aren't banks. wholeBank is written in every case, so callers needn't set it.
    wholeBank = marked.isEmpty() && &list == m_byBank && list.currentEntry() >= 0;
    return wholeBank ? list.folderItems(list.currentEntry()) : marked;
}

void Import::showButton() {
    bool wholeBank;
    const QList<int> entries = chosenEntries(wholeBank);
    // A whole bank can be aimed at an entry anywhere in a bank, since importChosen goes to the
    // first place of that folder. Just the first voice is tested here; importVoices tests each one
    // in its turn.
    const int place = wholeBank ? m_places->currentEntry() : m_places->currentItem();
    m_ui.btnImport->setVisible(!entries.isEmpty() && fits(entries.front(), place));
}

void Import::startDrag() {
    Dragged dragged{m_dragId};
    dragged.entries = chosenEntries(dragged.isBank);
    if (dragged.entries.isEmpty()) return;
    QStringList names;
    if (dragged.isBank)
        memAPI()->getBankName(m_entries[dragged.entries.front()].bank, names.emplaceBack());
    else
        for (const int entry :
             dragged.entries.first(std::min<qsizetype>(dragged.entries.size(), draggedNames)))
            names << CatalogueName(m_entries[entry].stored).text;
    if (dragged.isBank) dragged.entries.resize(1); // the first one stands for all
    auto* drag = new QDrag(this);
    auto* data = new QMimeData;
    data->setData(dragFormat, dragged.bytes());
    drag->setMimeData(data);
    drag->setPixmap(pictureOfNames(names, *this));
    const QPointer self(this);
    // exec returns when the drag has ended, so a drop has already filled m_dropped. This dialog
    // may be gone by then.
    drag->exec(Qt::CopyAction);
    if (!self) return;
    // m_dropped is emptied before the call, so a later drag that is given up can't repeat this
    // import.
    if (const auto dropped = std::exchange(m_dropped, nullptr)) dropped();
}

Qt::DropAction Import::dropAction(int place, bool onFolder, const QMimeData& data) const {
    const Dragged dragged = Dragged::from(data, m_dragId, m_entries.size());
    // A bank goes on a folder and single voices on an item, so the two flags have to agree.
    const bool isTaken =
        !dragged.entries.isEmpty() && dragged.isBank == onFolder && fits(dragged.entries.front(), place);
    return isTaken ? Qt::CopyAction : Qt::IgnoreAction;
}

// The drag is still running, and storing may take a while.
Qt::DropAction Import::drop(int place, bool onFolder, const QMimeData& data) {
    const Qt::DropAction action = dropAction(place, onFolder, data);
    if (action == Qt::IgnoreAction) return action;
    QList<int> entries = Dragged::from(data, m_dragId, m_entries.size()).entries;
    if (onFolder) {
        m_places->flashFolderOf(place);
        // The drag carries one entry of the bank; the others are found again from its folder.
        entries = m_byBank->folderItems(entries.front());
        place = m_places->folderItems(place).front();
    } else {
        const QList<int> free = m_places->folderItemsFrom(place);
        // The same limit as in importVoices, so what flashes are the places that may be
        // overwritten.
        m_places->flashItems(free.first(std::min(free.size(), entries.size())));
    }
    // The entries and the place are copied, as these locals are gone when startDrag makes the
    // call.
    m_dropped = [=, this] { importVoices(entries, place); };
    return action;
}

// Importing

void Import::importChosen() {
    bool wholeBank;
    const QList<int> entries = chosenEntries(wholeBank);
    int place = wholeBank ? m_places->currentEntry() : m_places->currentItem();
    if (entries.isEmpty() || !fits(entries.front(), place)) return;
    // Only after fits has passed, as place may be negative before.
    if (wholeBank) place = m_places->folderItems(place).front();
    importVoices(entries, place);
}

// Never beyond the end of the bank. What is there before a voice that fails stays, and reaches the
// instrument.
void Import::importVoices(const QList<int>& entries, int place) {
    const QPointer self(this);
    const QList<int> places = m_places->folderItemsFrom(place);
    // The bank counts as replaced when the import starts at its first place and there are voices
    // for all of it. With 128 places, 128 voices make the user be asked, while 127 don't.
    const bool fillsBank = places == m_places->folderItems(place) && entries.size() >= places.size();
    // Asked before anything is stored, and the answer is of no use if the dialog was deleted
    // meanwhile.
    if (fillsBank && (!allowsReplacingBank(*memAPI(), this, m_placeOf[place].bank) || !self)) return;
    QString failed;
    {
        // The block ends the waiting cursor before the voices are sent and a failure is told.
        const WaitCursor cursor;
        for (qsizetype i = 0; i < std::min(entries.size(), places.size()) && failed.isNull(); ++i) {
            const Entry& entry = m_entries[entries[i]];
            // fits comes first, because importVoice uses the place without testing it.
            if (!fits(entries[i], places[i]) || !importVoice(entry, places[i]))
                failed = CatalogueName(entry.stored).text;
        }
        m_places->update();
    }
    sendStoredVoices(*memAPI(), *this, fillsBank);
    if (self && !failed.isNull()) tellFailure(*memAPI(), this, E_FAIL, failed + " can't be imported.");
}

// A damaged voice takes the place of none.
bool Import::importVoice(const Entry& entry, int place) {
    // load doesn't test this range, so a voice can be listed and still be refused here.
    if (entry.key < firstOfUser || entry.key > last) return false;
    const auto& [bank, program] = m_placeOf[place];
    // Held until the return, so that checking and storing the voice are one step.
    const MemAPILock lock(*memAPI());
    const auto voice = m_file->voice(entry.key);
    // An empty voice is accepted without a check, a missing one isn't. The type is compared with
    // the bank that it goes to, not the one that it comes from.
    const bool isSound = voice && (voice->isEmpty() || memAPI()->isVoice(*voice, memAPI()->isDrumBank(bank)));
    // isSound has to be tested first: it is what makes sure that there is a voice to dereference.
    if (!isSound || memAPI()->setContentData(entry.stored, *voice, bank, program) < 0) return false;
    // The item changes after storing has succeeded, so a voice that fails leaves the old name in
    // the list.
    m_places->setItem(place, CatalogueName(entry.stored).text, {programPlace(program)}, false);
    return true;
}
