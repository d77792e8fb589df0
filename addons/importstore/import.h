#pragma once

#include "addons/dialog.h"
#include "widgets/forms/ui_import.h"
#include "widgets/forms/ui_importlist.h"
#include "widgets/forms/ui_importuserbanklist.h"

class CLibraryList;
class ImportFile;
class QMimeData;
class ScrolledLists;

// Takes voices from a file into the user's banks: by drag and drop, or what is chosen in both lists.
class Import final : public AddOnDialog {
    Q_OBJECT

public:
    explicit Import(AddOn& addOn);
    ~Import() override;

protected:
    void prepareDialog() override;

private slots:
    void allOpen();
    void allClose();
    void showCategories();
    void showBanks();

private:
    struct Entry {
        std::uint32_t key; // in the file
        int bank;
        QString stored; // its name with its category
    };
    struct Place {
        int bank, program;
    };

    CLibraryList& shownVoices() const;
    void addLists();
    void fillPlaces();
    void chooseFile();
    bool load(const QString& path); // false when it can't be read
    void showPage();
    void showButton();

    bool fits(int entry, int place) const;
    QList<int> chosenEntries(bool& wholeBank) const;
    void startDrag();
    Qt::DropAction dropAction(int place, bool onFolder, const QMimeData& data) const;
    Qt::DropAction drop(int place, bool onFolder, const QMimeData& data);

    void importChosen();
    void importVoices(const QList<int>& entries, int place);
    bool importVoice(const Entry& entry, int place);

    Ui::Import m_ui;
    Ui::ImportList m_voicesUi;
    Ui::ImportUserBankList m_placesUi;
    CLibraryList* m_byBank = nullptr;
    CLibraryList* m_byCategory = nullptr;
    CLibraryList* m_places = nullptr;
    ScrolledLists* m_voicesScroll = nullptr;

    std::unique_ptr<ImportFile> m_file;
    QList<Entry> m_entries;          // of the items of both views
    QList<Place> m_placeOf;          // of the items at the right
    const std::uint32_t m_dragId;    // never 0
    std::function<void()> m_dropped; // done when the drag has ended
};
