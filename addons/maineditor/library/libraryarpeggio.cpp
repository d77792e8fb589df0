/*
 * Lists the arpeggio types for one place of a part, by category or by bank, and sets each chosen
 * type in the memory at once. open() keeps the state of the part from before, which abandon() and
 * discard() bring back; accept() keeps what was tried. The superclass calls these three when the
 * library closes, and m_numbers leads from an item of the list to its arpeggio.
 */
#include "addons/cataloguename.h"
#include "addons/maineditor/library/libraries.h"
#include "addons/maineditor/library/librarysuperclass.h"
#include "addons/maineditor/library/partstate.h"
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/services.h"
#include "console/bulktypes.h"
#include "console/zentraimemapi.h"
#include "widgets/conoffbutton.h"

namespace {

// The arpeggio types of a part's five places. Choosing one plays it at once.
class LibraryArpeggio final : public LibrarySuperClass {
public:
    // The superclass takes the first view for categories and the second for banks. The texts that
    // fill() gives must follow the columns of each.
    explicit LibraryArpeggio(MainEditorIEditorExtensions& mainWindow)
        : LibrarySuperClass(mainWindow, ":/img/library/brvd_txt_arp_lib.png",
                            {{{{"Category/Name", 135, Qt::AlignLeft},
                               {"Sub", 73, Qt::AlignHCenter},
                               {"Bank", 73, Qt::AlignHCenter},
                               {"No.", 24, Qt::AlignRight}},
                              {.sortColumn = 1}},
                             {{{"Bank/Name", 135, Qt::AlignLeft},
                               {"No.", 24, Qt::AlignRight},
                               {"Category", 83, Qt::AlignHCenter},
                               {"Sub", 73, Qt::AlignHCenter}},
                              {}}}) {
        ui.frameFavorite->hide();
        ui.showPage();
        connect(ui.buttonRefresh, &COnOffButton::clicked, this,
                [this] { refreshFromInstrument(Bulk::BulkType_ArpeggioNames); });
        // Another place or multi is chosen at the instrument.
        for (const char* chosen : {"00kArpeggioCommonParam8/kIndex", "00kMultiParam8/kCurrentNumber"})
            follow(*this, chosen, [this] { decideClose(); });
    }

    void open(int part, int place) override {
        // Part and place come first, as chosen() reads with them, and begin() last, as it fills
        // the list around the chosen type.
        m_part = part;
        m_place = place;
        m_tried.clear();
        m_before = PartState(*memAPI, part, PartState::All);
        m_numberBefore = chosen();
        begin();
    }

protected:
    // m_numbers grows with each added item, so an item's index finds its number. Where the type in
    // force isn't among them, current stays -1.
    void fill(CLibraryList& list, bool byBank) override {
        m_numbers.clear();
        const int now = chosen();
        QString banks[2];
        for (int user = 0; user < 2; ++user) memAPI->getPresetUserName(user, banks[user]);

        int current = -1;
        const auto add = [&](int number, const QString& folder, const QString& name,
                             const QStringList& texts) {
            if (number == now) current = list.itemCount();
            m_numbers.append(number);
            list.addItem(folder, {name, texts});
        };
        // Off has number 0 and is added by hand: first among the banks, last among the categories.
        if (byBank) add(0, banks[0], "Off", {"-", "---", "---"});
        const ZentraIMemAPI::Names names = memAPI->getArpeggioNameList();
        for (auto each = names.begin(); each != names.end(); ++each) {
            const int number = each.key();
            // User arpeggios are counted from 1: the one at firstUserArpeggio + 2 is shown as 3.
            // The flag also picks the name of the bank.
            const bool isUser = number >= ZentraIMemAPI::firstUserArpeggio;
            const QString shownNumber =
                QString::number(isUser ? number - ZentraIMemAPI::firstUserArpeggio + 1 : number);
            const CatalogueName name(*each);
            QString category = "---", sub = "---";
            if (name.hasCategory()) {
                memAPI->getArpeggioCategoryName(name.main(), category);
                memAPI->getArpeggioSubCategoryName(name.sub(), sub);
            }
            if (byBank)
                add(number, banks[isUser], name.text, {shownNumber, category, sub});
            else
                add(number, category, name.text, {sub, banks[isUser], shownNumber});
        }
        if (!byBank) add(0, "---", "Off", {"---", banks[0], "-"});
        list.finishItems();
        list.selectItem(current);
    }

    void programChange(int item) override {
        if (item < 0 || item >= m_numbers.size()) return;
        // Abandoning and discarding go by this list: without an entry nothing is taken back.
        m_tried.append(m_numbers[item]);
        memAPI->setArpeggioType(m_part, m_place, m_numbers[item]);
    }

    void accept() override {
        if (!m_tried.isEmpty()) memAPI->MAPI_flushUndoBuffers();
    }
    // An arpeggio may have brought its voice in the place of an edited one.
    void abandon() override {
        // Only while a tried type is in force; one that has been set elsewhere since then is left
        // alone. The flush in accept() follows the restoring, so that this leaves no undo step
        // either.
        if (m_tried.contains(chosen())) m_before.restore(mainWindow);
        accept();
    }
    // The instrument may still have to answer to what was tried. It answers to the choice of a voice last.
    void discard() override {
        const int now = chosen();
        // With 12 before and 40 tried, 40 counts, and so does 12 if it has come back by other
        // means; 77 from elsewhere doesn't.
        const bool isTrying = m_tried.contains(now) || (!m_tried.isEmpty() && now == m_numberBefore);
        if (!isTrying || !isInItsMode()) return;
        const QPointer self(this);
        // A copy, since choosing the voice may close or delete this library before the state is
        // restored.
        const PartState before = m_before;
        before.selectVoice(*memAPI);
        if (self && isOpen()) before.restore(mainWindow);
    }

private:
    int chosen() const {
        // Read from the memory each time, so changes from elsewhere are seen as well.
        std::int16_t block = 0, param = 0;
        memAPI->arpeggioTypeParam(m_place, block, param);
        return memAPI->MAPI_getIndParam(block, param, static_cast<std::int16_t>(m_part));
    }

    int m_part = 0;
    int m_place = 0;
    QList<int> m_tried;
    PartState m_before;
    int m_numberBefore = 0;
    QList<int> m_numbers; // of the items
};

} // namespace

Library* makeLibraryArpeggio(MainEditorIEditorExtensions& mainWindow) {
    return new LibraryArpeggio(mainWindow);
}
