/*
 * Puts four commands into the menus. Three of them create a dialog and return it; the fourth sends
 * a command at once, returns no widget and reports through result.
 */
#include "addons/addon.h"
#include "addons/importstore/import.h"
#include "addons/importstore/store.h"
#include "console/zentraimemapi.h"

namespace {

QWidget* storeGlobal(AddOn& addOn, HRESULT& result) {
    // The cast gives null for a memAPI of another type as well as for none, and both end as
    // E_FAIL.
    auto* console = dynamic_cast<ZentraIMemAPI*>(addOn.memAPI());
    result = console ? console->sendStoreSystemCommand() : E_FAIL;
    return nullptr;
}

QWidget* openImport(AddOn& addOn, HRESULT&) {
    return new Import(addOn);
}

// The kind is a template argument because the table holds plain functions, which leaves no room to
// pass it. Each kind becomes a function of its own.
template <Store::Kind kind>
QWidget* openStore(AddOn& addOn, HRESULT&) {
    return new Store(addOn, kind);
}

// Others know the features by their numbers.
constexpr Feature features[] = {
    {openImport, "&File", "&Import...", "Ctrl+I", 100, 500, EditorFeatureDescriptor::separatorBefore},
    {storeGlobal, "&Edit", "Store Global", nullptr, 200, 700,
     EditorFeatureDescriptor::command | EditorFeatureDescriptor::separatorBefore},
    {openStore<Store::multi>, "&Edit", "Store Mixing...", nullptr, 200, 800},
    {openStore<Store::voice>, "&Edit", "&Store Voice...", nullptr, 200, 900},
};

class ImportStoreAddOn final : public AddOn {
public:
    using AddOn::AddOn;
};

constexpr AddOnTable table{"ImportStoreAddOn",
                           "",
                           {0x3372118D, 0xDF1E, 0x44F0, {0x94, 0xAF, 0xC0, 0xDC, 0xE4, 0xC1, 0xCD, 0x2D}},
                           features};

} // namespace

SONORAK_ADDON(ImportStoreAddOn(table))
