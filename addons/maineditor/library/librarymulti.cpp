/*
 * Lists the user multis and has the instrument play one of them on OK. Unlike a choice that takes
 * effect at once, a chosen item is only remembered by programChange() until accept() sends it. The
 * library depends on the instrument and closes itself when the connection is lost.
 */
#include "addons/cataloguename.h"
#include "addons/maineditor/library/libraries.h"
#include "addons/maineditor/library/librarysuperclass.h"
#include "addons/maineditor/mainwindow.h"
#include "console/bulktypes.h"
#include "console/userswork.h"
#include "console/waitcursor.h"
#include "console/zentraimemapi.h"
#include "widgets/conoffbutton.h"

namespace {

// The multis that are stored at the instrument. OK has it play the chosen one.
class LibraryMulti final : public LibrarySuperClass {
public:
    // With a single view there is no list mode and no menu entry for changing views, hence the
    // hidden frame.
    explicit LibraryMulti(MainEditorIEditorExtensions& mainWindow)
        : LibrarySuperClass(mainWindow, ":/img/library/brvd_txt_multi_lib.png",
                            {{{{"Bank/Name", 135, Qt::AlignLeft}, {"No.", 56, Qt::AlignRight}},
                              {.commitImmediately = false}}}) {
        ui.frameCategoryBankSelect->hide();
        ui.frameFavorite->hide();
        ui.showPage();
        connect(ui.buttonRefresh, &COnOffButton::clicked, this,
                [this] { refreshFromInstrument(Bulk::BulkType_MultiNames); });
    }

    void open(int, int) override { begin(); }
    // Ends without a choice, because accepting would change what the instrument plays.
    void externalClose() override { cancelClose(); }

protected:
    void fill(CLibraryList& list, bool) override {
        m_numbers.clear();
        // An item's index means nothing in a list that is filled anew, so after a refresh an
        // earlier choice no longer counts.
        m_chosen = -1;
        // The playing multi is selected; if it has no entry, current stays -1.
        const int playing = memAPI->usersWork().placeOfMulti();
        int current = -1;
        const ZentraIMemAPI::Names names = memAPI->getMultiNameList();
        for (auto each = names.begin(); each != names.end(); ++each) {
            if (each.key() == playing) current = list.itemCount();
            m_numbers.append(each.key());
            list.addItem("User", {*each, {programPlace(each.key())}});
        }
        list.finishItems();
        list.allOpen(); // there is one folder
        list.selectItem(current);
    }

    // decideClose() has the list deliver a waiting choice just before accept(), so this is up to
    // date by then.
    void programChange(int item) override { m_chosen = item; }

    void accept() override {
        // OK without a choice closes the library and leaves the instrument as it is.
        if (m_chosen < 0 || m_chosen >= m_numbers.size()) return;
        const WaitCursor cursor;
        // The undo steps belong to the multi that is about to be replaced.
        memAPI->MAPI_flushUndoBuffers();
        memAPI->selectMultiOnInstrument(m_numbers[m_chosen]);
    }

    // There is nothing to choose from without the instrument.
    void updateOnlineState(bool online) override {
        LibrarySuperClass::updateOnlineState(online);
        // Has no effect while the library is closed.
        if (!online) cancelClose();
    }

private:
    int m_chosen = -1;    // an item
    QList<int> m_numbers; // of the items
};

} // namespace

Library* makeLibraryMulti(MainEditorIEditorExtensions& mainWindow) {
    return new LibraryMulti(mainWindow);
}
