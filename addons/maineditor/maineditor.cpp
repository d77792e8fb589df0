/*
 * Describes the editor add-on to the host as one constant table whose entries pair a handler with
 * a menu place and a shortcut. Every handler shares one signature: it gets the add-on and a result
 * to fill in, and returns a window or null. The first entry builds the editor window. Undo and
 * Redo go straight to the memory API, the manual to the host's services, and the remaining
 * commands to the window if one is open.
 */
#include "addons/addon.h"
#include "addons/maineditor/mainwindow.h"
#include "console/zentraimemapi.h"
#include "utilities/tdocusaveload.h"

namespace {

constexpr int windowFeature = 1;

// The cast is unchecked, so this feature must open no other window class. A null window stays
// null.
MainEditorIEditorExtensions* windowOf(const AddOn& addOn) {
    return static_cast<MainEditorIEditorExtensions*>(addOn.window(windowFeature));
}

// A window only makes sense on the console, which has a document.
QWidget* openWindow(AddOn& addOn, HRESULT& result) {
    if (dynamic_cast<NS_Utilities::TDocuSaveLoad*>(addOn.memAPI()->MAPI_qself()))
        return new MainEditorIEditorExtensions(addOn);
    // The result is written on failure alone; on success the caller's value stands.
    result = E_FAIL;
    return nullptr;
}

// A template argument picks the direction, so each table entry is a plain function pointer that a
// constexpr table can hold.
template <bool undo>
QWidget* step(AddOn& addOn, HRESULT& result) {
    result = addOn.memAPI()->MAPI_performUndoRedo(undo);
    return nullptr;
}

// With no window open the command does nothing and leaves the result as it was.
template <void (MainEditorIEditorExtensions::*command)()>
QWidget* run(AddOn& addOn, HRESULT&) {
    if (auto* window = windowOf(addOn)) (window->*command)();
    return nullptr;
}

QWidget* showManual(AddOn& addOn, HRESULT& result) {
    result = addOn.services()->showHelp("TAMS_Sonorak");
    return nullptr;
}

using Window = MainEditorIEditorExtensions;
using Flag = EditorFeatureDescriptor::Flag;
constexpr std::uint16_t command = Flag::command, afterSeparator = command | Flag::separatorBefore;

constexpr Feature features[] = {
    {openWindow, nullptr, nullptr, nullptr, 2100, 2100, Flag::mainWindow | Flag::openedAtStart, 1000, 2200},
    {step<true>, "&Edit", "&Undo", "Ctrl+Z", 200, 100, command},
    {step<false>, "&Edit", "&Redo", "Ctrl+Y", 200, 200, command},
    {run<&Window::doCopy>, "&Edit", "&Copy", "Ctrl+C", 200, 300, afterSeparator},
    {run<&Window::doPaste>, "&Edit", "&Paste", "Ctrl+V", 200, 400, command},
    {run<&Window::doMultiCompare>, "&Edit", "&Mixing Compare", "Ctrl+M", 200, 1000, afterSeparator},
    {run<&Window::doVoiceCompare>, "&Edit", "&Voice Compare", "Ctrl+P", 200, 1100, command},
    {showManual, "&Help", "&Manual", "F1", 500, 100, command},
};

constexpr AddOnTable table{"mainEditorAddOn",
                           "Sonorak Editor",
                           {0x95304B36, 0x33F5, 0x4803, {0xB8, 0xD7, 0x8D, 0xFF, 0xC9, 0xE2, 0xC2, 0x2B}},
                           features};

} // namespace

SONORAK_ADDON(AddOn(table))
