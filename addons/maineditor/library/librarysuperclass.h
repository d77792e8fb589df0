#pragma once

#include "addons/maineditor/panels.h"
#include "widgets/clibrarylist.h"
#include "widgets/forms/ui_librarysuperclass.h"

#include <QPointer>

#include <vector>

class QAction;
class ZentraIMemAPI;

// What all libraries have in common: a list, or two views of the same programs, with what filters and scrolls
// it. The user hears what is chosen; OK keeps it, and Cancel brings back what was there.
class LibrarySuperClass : public Library {
    Q_OBJECT

public:
    struct View {
        QList<CLibraryList::Column> columns;
        CLibraryList::Options options;
    };
    enum Rows { allOpenRow, allCloseRow, categoryRow = 3, bankRow, copyRow = 6, pasteRow, renameRow = 9 };

    // Two views are by category and by bank.
    LibrarySuperClass(MainEditorIEditorExtensions& mainWindow, const char* title, const QList<View>& views);

    void setMemAPI(ZentraIMemAPI* memAPI) override;
    void externalClose() override { decideClose(); }
    void cancel() override { cancelClose(); }
    void closed() override;
    int listMode() const override;
    void restoreListMode(int mode) override;

    // Of the context menu: what the library offers, and what can be done now.
    virtual bool hasMenuRow(int row) const;
    virtual bool canDoMenuRow(int row, const QPoint& global);

public slots:
    virtual void decideClose(); // OK
    virtual void cancelClose();

    void allOpen() { list().allOpen(); }
    void allClose() { list().allClose(); }
    void doCategory() { restoreListMode(1); }
    void doBank() { restoreListMode(2); }

protected:
    // Fills the view that is shown, and puts the cursor on what is chosen now.
    virtual void fill(CLibraryList& list, bool byBank) = 0;
    virtual void programChange(int item) = 0;
    // Both may wait for the instrument.
    virtual void accept() {}
    virtual void discard() {}
    // The window goes elsewhere and doesn't wait. An edited voice comes back if one that was only tried has
    // taken its place.
    virtual void abandon() {}
    virtual void updateOnlineState(bool online);

    // The library is open from here until it closes.
    void begin();
    bool isOpen() const { return m_open; }
    // False once the editor has changed between voices and multis: its models hold other programs then.
    bool isInItsMode() const;
    void end(); // slides out
    void updateListView();
    // Has the instrument send what the list shows.
    void refreshFromInstrument(int bulkType);

    CLibraryList& list() const { return *m_scrolled->shown(); }
    bool isByBank() const { return listMode() == 2; }

    void showEvent(QShowEvent* event) override;

    MainEditorIEditorExtensions& mainWindow;
    ZentraIMemAPI* memAPI = nullptr;
    Ui::LibrarySuperClass ui;
    QList<CLibraryList*> lists;
    QList<QAction*> enterKeys;

private:
    ScrolledLists* m_scrolled;
    bool m_open = false;
    bool m_voiceMode = false;
};
