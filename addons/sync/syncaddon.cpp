/*
 * Lists the dialogs of this add-on in a table, with their menus and shortcuts, and remembers the
 * last choices of three of them. A row's factory, open(), closes whatever dialog is open and
 * builds the new one with a reference to its choice, which is why the choices live in the add-on
 * and outlast the dialogs.
 */
#include "addons/addon.h"
#include "addons/sync/bulkdialog.h"
#include "addons/sync/initmixing.h"
#include "addons/sync/initpart.h"
#include "addons/sync/setup.h"
#include "addons/sync/syncdialog.h"
#include "addons/sync/utility.h"

namespace {

class SyncInitAddOn final : public AddOn {
public:
    using AddOn::AddOn;

    HRESULT initialize(IMemAPI* memAPI, IClientServices* services) override {
        // The choices don't carry over into another initialisation.
        mixing = {};
        part = {};
        data = {};
        return AddOn::initialize(memAPI, services);
    }

    // The last choices in each dialog.
    std::optional<InitMixing::Choice> mixing;
    InitPart::Choice part;
    BulkDialog::Choice data;
};

// One dialog is open at a time.
template <class Dialog, auto... kept>
QWidget* open(AddOn& addOn, HRESULT&) {
    for (int feature = 1; feature <= addOn.featureCount(); ++feature)
        if (QWidget* before = addOn.window(feature)) before->close();
    // The pack is empty for dialogs without a choice, which are then built from the add-on alone.
    return new Dialog(addOn, static_cast<SyncInitAddOn&>(addOn).*kept...);
}

constexpr auto afterSeparator = EditorFeatureDescriptor::separatorBefore;

// A row's place, counted from 1, is its feature number, so a row put in between renumbers those
// behind it.
constexpr Feature features[] = {
    {open<InitMixing, &SyncInitAddOn::mixing>, "&Edit", "&Initialize Current Mixing...", "Ctrl+Delete", 200,
     500, afterSeparator},
    {open<InitPart, &SyncInitAddOn::part>, "&Edit", "I&nitialize Current Part Voice...", "Delete", 200, 600},
    {open<Setup>, "&File", "Set&up...", nullptr, 100, 600, afterSeparator},
    {open<Utility>, "&File", "&Hardware Utility...", nullptr, 100, 700},
    {open<BulkDialog, &SyncInitAddOn::data>, "&Bulk", "&Data Sync...", "Ctrl+D", 300, 100, afterSeparator},
    // The console opens this one, by its place in this table.
    {open<SyncDialog>},
};

constexpr AddOnTable table{"SyncInitAddOn",
                           "SyncInit",
                           {0xE3D8C25A, 0xD22E, 0x4F31, {0xBC, 0x92, 0xEB, 0x36, 0x64, 0x5B, 0x1D, 0x80}},
                           features};

} // namespace

SONORAK_ADDON(SyncInitAddOn(table))
