/*
 * Moves voices between the list, the clipboard and drags, and stores them in the user's banks.
 * selectedVoices() packs what is chosen; fits() decides whether it may go to a place, and
 * dropAction() whether it is copied or moved. Both ways in, doPaste() and drop(), end in a task
 * that calls store(), which has write() do the storing and then updates the list and the
 * instrument. A move within a bank first passes makeRoom() and afterwards moveStars().
 */
#include "addons/cataloguename.h"
#include "addons/dialog.h"
#include "addons/maineditor/library/libraryvoice.h"
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/services.h"
#include "addons/pictures.h"
#include "console/waitcursor.h"
#include "console/zentraimemapi.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"

#include <QClipboard>
#include <QDrag>
#include <QDragEnterEvent>
#include <QGuiApplication>
#include <QMimeData>

#include <algorithm>

// How voices are copied, pasted and dragged, within the user's banks and between editors.

namespace {

std::unique_ptr<QMimeData> mimeDataOf(const DraggedVoices& dragged) {
    auto data = std::make_unique<QMimeData>();
    data->setData(DraggedVoices::format, dragged.bytes());
    return data;
}

// All come from one bank.
bool isWithin(const DraggedVoices& dragged, int program) {
    return std::ranges::count(dragged.voices, program, &DraggedVoices::Voice::program) > 0;
}

} // namespace

std::optional<DraggedVoices> LibraryVoice::selectedVoices(QStringList* names) {
    DraggedVoices dragged;
    dragged.window = mainWindow.dragId();
    QList<int> items = list().selectedItems();
    // With nothing selected in the view by bank, the cursor's folder counts as a whole bank.
    // canCopy() has to allow the same case.
    if (items.isEmpty() && isByBank()) {
        items = list().folderItems(list().currentEntry());
        dragged.isBank = true;
    }
    for (const int item : items) {
        const Voice voice = voiceAt(item);
        dragged.add(*memAPI, voice.bank, voice.program);
    }
    if (dragged.voices.isEmpty()) return std::nullopt;
    // The names are for the picture under the pointer: a bank shows its own name, single voices at
    // most draggedNames of theirs.
    if (names && dragged.isBank) {
        memAPI->getBankName(dragged.voices.front().bank, names->emplaceBack());
    } else if (names) {
        for (const auto& voice :
             dragged.voices.first(std::min<qsizetype>(dragged.voices.size(), draggedNames)))
            names->append(CatalogueName(voice.name).text);
    }
    return dragged;
}

// The clipboard

bool LibraryVoice::canCopy() {
    return isOpen() && (!list().selectedItems().isEmpty() || (isByBank() && list().currentEntry() >= 0));
}

void LibraryVoice::doCopy() {
    if (!canCopy()) return;
    list().flashSelection();
    if (const auto voices = selectedVoices())
        QGuiApplication::clipboard()->setMimeData(mimeDataOf(*voices).release());
}

// Only when it changes. The window hears of that first, and has read what lies there.
void LibraryVoice::readClipboard() {
    m_clipboard = memAPI ? DraggedVoices::from(*mainWindow.clipboard(), *memAPI) : std::nullopt;
}

int LibraryVoice::pasteTarget(const DraggedVoices& dragged) const {
    // A bank is pasted at the current entry, which may be a folder; single voices need a current
    // item.
    return dragged.isBank ? list().currentEntry() : list().currentItem();
}

bool LibraryVoice::canPaste() {
    return isOpen() && isByBank() && m_clipboard &&
           fits(*m_clipboard, pasteTarget(*m_clipboard), m_clipboard->isBank);
}

void LibraryVoice::doPaste() {
    if (!canPaste()) return;
    const int target = pasteTarget(*m_clipboard);
    flashTarget(*m_clipboard, target);
    // Voices and target are copied into the task, because the clipboard and the list may have
    // changed before it runs. A paste never moves.
    run([this, dragged = *m_clipboard, voice = voiceAt(target)] { store(dragged, voice, false); });
}

// Drags

void LibraryVoice::startDrag() {
    if (m_drag || !m_nameEditor->isHidden()) return;
    QStringList names;
    const auto voices = selectedVoices(&names);
    if (!voices) return;
    const QPointer self(this);
    m_drag = new QDrag(this);
    m_drag->setMimeData(mimeDataOf(*voices).release());
    m_drag->setPixmap(pictureOfNames(names, *this));
    // exec() returns when the drag has ended and lets events through until then, so the library
    // may be gone. While m_drag is set, no second drag starts and canRename() refuses.
    const Qt::DropAction done = m_drag->exec(Qt::CopyAction | Qt::MoveAction);
    if (!self) return;
    m_drag = nullptr;
    // drop() left this during exec(). Taking it out keeps it from running again after the next
    // drag.
    if (const auto dropped = std::exchange(m_dropped, nullptr))
        dropped();
    else if (done == Qt::IgnoreAction)
        list().commitCurrent(); // a click that moved a little
}

// What comes in is read once, not at each movement.
bool LibraryVoice::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::DragEnter && memAPI)
        m_dragged = DraggedVoices::from(*static_cast<QDragEnterEvent*>(event)->mimeData(), *memAPI);
    // The event is only looked at here and goes on to the base class. m_dragged then serves
    // dropTest until drop() takes it.
    return LibrarySuperClass::eventFilter(watched, event);
}

// Among hidden voices, several would go to places that one doesn't see.
bool LibraryVoice::fits(const DraggedVoices& dragged, int item, bool onFolder) const {
    // With a search word or the favourites filter on, a single voice still fits, but three don't.
    const bool hidesSome = !ui.searchWord->text().trimmed().isEmpty() || ui.buttonFavorite->isChecked();
    const int bank = voiceAt(item).bank;
    return item >= 0 && memAPI->isUserBank(bank) && memAPI->isDrumBank(bank) == dragged.isDrum &&
           dragged.isBank == onFolder && (!hidesSome || dragged.voices.size() == 1);
}

Qt::DropAction LibraryVoice::dropAction(const DraggedVoices& dragged, int item, bool onFolder) const {
    if (!fits(dragged, item, onFolder)) return Qt::IgnoreAction;
    // Asked before places are compared: bank and program from another window say nothing about the
    // voices here.
    if (dragged.window != mainWindow.dragId()) return Qt::CopyAction;
    const Voice target = voiceAt(item);
    // Mixed voices never count as coming from the target's bank, even if the first one does, so
    // they are copied.
    const bool isWithinBank = !dragged.isMixed && dragged.voices.front().bank == target.bank;
    if (onFolder) return isWithinBank ? Qt::IgnoreAction : Qt::CopyAction;
    const bool isOnItself = std::ranges::any_of(dragged.voices, [&](const DraggedVoices::Voice& voice) {
        return Voice{voice.bank, voice.program} == target;
    });
    if (isOnItself) return Qt::IgnoreAction;
    return isWithinBank ? Qt::MoveAction : Qt::CopyAction;
}

void LibraryVoice::flashTarget(const DraggedVoices& dragged, int item) {
    if (dragged.isBank)
        list().flashFolderOf(item);
    else
        list().flashItems(list().folderItemsFrom(item).first(
            std::min(dragged.voices.size(), list().folderItemsFrom(item).size())));
}

// The drag is still running, and storing may take minutes.
Qt::DropAction LibraryVoice::drop(int item, bool onFolder) {
    // Taken out, so one drag is dropped once at most. The action is worked out anew from the item
    // under the drop.
    const auto dragged = std::exchange(m_dragged, std::nullopt);
    const Qt::DropAction action = dragged ? dropAction(*dragged, item, onFolder) : Qt::IgnoreAction;
    if (action == Qt::IgnoreAction) return action;
    // The target is kept as a voice, not as an item, since the list may be filled anew before this
    // runs. If the voice isn't shown then, nothing flashes, but storing goes on.
    const auto storeIt = [=, this, target = voiceAt(item)] {
        if (const int now = int(m_voices.indexOf(target)); now >= 0) flashTarget(*dragged, now);
        run([=, this] { store(*dragged, target, action == Qt::MoveAction); });
    };
    // For a drag of our own, startDrag() runs it once exec() has returned. One from another window
    // has no such place here, so it waits for the event loop.
    if (m_drag)
        m_dropped = storeIt;
    else
        QTimer::singleShot(0, this, storeIt);
    return action;
}

// Storing

// Lets the other voices of a bank close up around the place where the dragged ones go, whose first program is
// `first` then. All are read before one is written.
bool LibraryVoice::makeRoom(const DraggedVoices& dragged, const QList<Voice>& bank, int& first) {
    // In a bank A B C D E F, programs 0 to 5, B and C are dropped on E, so `first` is 4. The
    // others are A D E F, and two of them come before E. A keeps 0, D goes to 1, E and F stay at 4
    // and 5, and `first` becomes 2: A D B C E F.
    QList<Voice> others;
    qsizetype before = 0;
    for (const Voice& voice : bank) {
        if (voice.program == first) before = others.size();
        if (!isWithin(dragged, voice.program)) others.append(voice);
    }
    // Holds when each dragged program occurs once in the bank. Otherwise the gap would have the
    // wrong size, and nothing is written.
    if (others.size() + dragged.voices.size() != bank.size()) return false;
    DraggedVoices moved;
    QList<Voice> places;
    for (qsizetype i = 0; i < others.size(); ++i) {
        // Places from `before` on skip the gap that the dragged voices will fill.
        const Voice& place = bank[i < before ? i : i + dragged.voices.size()];
        if (place == others[i]) continue;
        moved.add(*memAPI, others[i].bank, others[i].program);
        places.append(place);
    }
    // Voices and places are paired by index, so one that couldn't be added would shift the rest.
    // Nothing has been written up to here.
    if (moved.voices.size() != places.size()) return false;
    for (qsizetype i = 0; i < places.size(); ++i)
        if (memAPI->setContentData(moved.voices[i].name, moved.voices[i].data, places[i].bank,
                                   places[i].program) != S_OK)
            return false;
    first = bank[before].program;
    return true;
}

// A star stays with its voice.
void LibraryVoice::moveStars(const DraggedVoices& dragged, const QList<Voice>& bank, int first) {
    // Favourites are set by place, so after a move they have to be arranged like the voices.
    // `bank` is the full list of places, and `first` is what makeRoom() returned.
    const auto hasStar = [this](const Voice& voice) {
        bool isFavorite = false;
        memAPI->isVoiceFavorite(voice.bank, voice.program, isFavorite);
        return isFavorite;
    };
    QList<bool> stars, ofDragged;
    for (const Voice& voice : bank)
        (isWithin(dragged, voice.program) ? ofDragged : stars).append(hasStar(voice));
    // In makeRoom()'s example, the stars of A D E F are collected first, and those of B and C go
    // in at index 2. Below, only places whose star differs are set.
    qsizetype at = bank.indexOf(Voice{bank.front().bank, first});
    for (const bool star : ofDragged) stars.insert(at++, star);
    for (qsizetype i = 0; i < bank.size(); ++i)
        if (hasStar(bank[i]) != stars[i]) memAPI->setVoiceFavorite(bank[i].bank, bank[i].program, stars[i]);
}

void LibraryVoice::store(DraggedVoices dragged, const Voice& target, bool moves) {
    const QPointer self(this);
    // For a bank of 40 voices, 40 dropped on program 0 replace it and need the user's consent; 39
    // don't.
    const bool fillsBank =
        target.program == 0 && dragged.voices.size() >= memAPI->getVoiceNameList()[target.bank].size();
    if (fillsBank && (!allowsReplacingBank(*memAPI, this, target.bank) || !self)) return;
    QList<Voice> places;
    const QByteArray storedBefore = m_before.storedVoice(*memAPI);
    const bool done = write(dragged, target, moves, places);
    // If the voice that Cancel would bring back was overwritten in its bank, its saved data is no
    // longer what is stored there. Marked as edited, it is also restored by abandon().
    if (m_before.storedVoice(*memAPI) != storedBefore) m_before.markEdited();
    if (isOpen()) updateItems();
    sendStoredVoices(*memAPI, *this, fillsBank);
    if (self && !done) tellFailure(*memAPI, this, E_FAIL, "Not all voices could be stored.");
    if (!self || !isOpen() || !done || places.isEmpty()) return;
    QList<int> items;
    for (const Voice& place : places) items.append(int(m_voices.indexOf(place)));
    // A whole bank is only selected. For single voices the first is played as well, so it becomes
    // a trial that Cancel can undo.
    if (dragged.isBank) return list().selectFolder(items.front());
    list().selectItems(items);
    play(places.front());
}

// `places` are those of the dragged voices then.
bool LibraryVoice::write(const DraggedVoices& dragged, const Voice& target, bool moves,
                         QList<Voice>& places) {
    const WaitCursor cursor;
    const ZentraIMemAPI::BankNames banks = memAPI->getVoiceNameList();
    for (const int program : banks[target.bank].keys()) places.append({target.bank, program});

    int first = dragged.isBank ? 0 : target.program;
    if (moves && !makeRoom(dragged, places, first)) return false;
    // The full list is kept for moveStars(), as `places` is cut down next.
    const QList<Voice> bank = places;
    places.removeIf([&](const Voice& place) { return place.program < first; });
    // What doesn't fit before the end of the bank is left out, and that isn't a failure: five
    // voices at program 126 of 0 to 127 fill two places.
    places.resize(std::min(places.size(), dragged.voices.size()));
    bool done = true;
    for (qsizetype i = 0; i < places.size() && done; ++i) {
        const auto& voice = dragged.voices[i];
        // A voice without a name leaves its place as it was, but still counts in the sequence.
        if (voice.name.isNull()) continue;
        // The first failure ends the loop. Voices written before it stay, and the stars aren't
        // moved.
        done = memAPI->setContentData(voice.name, voice.data, places[i].bank, places[i].program) == S_OK;
    }
    if (moves && done) moveStars(dragged, bank, first);
    return done;
}
