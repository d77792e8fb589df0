/*
 * Turns class names and library kinds into new parts of the editor's window, by way of tables
 * fixed at compile time. A name is looked up in the table of its sort, and the function in the row
 * that fits builds the object for the owner passed in: a ScreenHost for screens, the main window
 * for mixers. Libraries are picked by position instead, and the keyboard needs no table. No object
 * is kept here; the caller gets the raw pointer.
 */
#include "addons/maineditor/places.h"

#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/effect/adtessneteffect.h"
#include "addons/maineditor/effect/multicommoneffect.h"
#include "addons/maineditor/effect/partcommoneffect.h"
#include "addons/maineditor/element/elementall.h"
#include "addons/maineditor/element/elementamplitudelevelpanaeg.h"
#include "addons/maineditor/element/elementfiltertypefeg.h"
#include "addons/maineditor/element/elementlfoeq.h"
#include "addons/maineditor/element/elementoscillatorpitch.h"
#include "addons/maineditor/element/elementscale.h"
#include "addons/maineditor/library/libraries.h"
#include "addons/maineditor/mixer/keyboard.h"
#include "addons/maineditor/mixer/mixers.h"
#include "addons/maineditor/multi/multicommoncontrollerassign.h"
#include "addons/maineditor/multi/multicommonmasterfxeq.h"
#include "addons/maineditor/multi/multicommonmicrotuning.h"
#include "addons/maineditor/part/partcommonarpeggiator.h"
#include "addons/maineditor/part/partcommoncontrolset.h"
#include "addons/maineditor/part/partcommongeneral.h"
#include "addons/maineditor/part/partcommonlfo.h"
#include "widgets/forms/ui_multicommonmultiname.h"

#include <algorithm>
#include <string_view>

// Every part of the window by its class. A row brings a class into the editor.

namespace {

// The maker is a plain function pointer, so a table can be constexpr, but a maker can't carry data
// of its own. What differs between makers has to be a template argument or a function by itself.
template <class Made, class Owner = MainEditorIEditorExtensions>
struct Place {
    std::string_view name;
    Made* (*make)(Owner& owner);
};

// A constructor has no address to put into a row, so each class gets a function. It returns
// CEditor* and not Class*, as pointers to functions with different results don't convert.
template <class Class>
auto screen(ScreenHost& host) -> CEditor* {
    return new Class(&host);
}
// A form that needs nothing but its controls.
class MultiCommonMultiName final : public CEditor {
public:
    explicit MultiCommonMultiName(ScreenHost* host) : CEditor(host) {
        m_kept = false;
        m_ui.setupUi(this);
    }

private:
    Ui::MultiCommonMultiName m_ui;
};

// "MixerVoiceL" runs mixer<MixerKind::voice, true>, which calls the makeMixer of three arguments,
// not the one by name below.
template <MixerKind kind, bool extended>
auto mixer(MainEditorIEditorExtensions& mainWindow) -> Mixer* {
    return makeMixer(kind, extended, mainWindow);
}

constexpr Place<CEditor, ScreenHost> screens[] = {
    {"PartCommonGeneral", screen<PartCommonGeneral>},
    {"PartCommonArpeggiator", screen<PartCommonArpeggiator>},
    {"PartCommonControlSet", screen<PartCommonControlSet>},
    {"PartCommonLFO", screen<PartCommonLFO>},
    {"PartCommonEffect", screen<PartCommonEffect>},
    {"ElementOscillatorPitch", screen<ElementOscillatorPitch>},
    {"ElementFilterTypeFEG", screen<ElementFilterTypeFEG>},
    {"ElementFilterScale", makeElementFilterScale},
    {"ElementAmplitudeLevelPanAEG", screen<ElementAmplitudeLevelPanAEG>},
    {"ElementAmplitudeScale", makeElementAmplitudeScale},
    {"ElementLFOEQ", screen<ElementLFOEQ>},
    {"ElementAll", screen<ElementAll>},
    {"MultiCommonEffect", screen<MultiCommonEffect>},
    {"MultiCommonMasterFXEQ", screen<MultiCommonMasterFXEQ>},
    {"MultiCommonControllerAssign", screen<MultiCommonControllerAssign>},
    {"MultiCommonMicroTuning", screen<MultiCommonMicroTuning>},
    {"MultiCommonMultiName", screen<MultiCommonMultiName>},
    {"ADTessnetEffect", screen<ADTessnetEffect>},
};

constexpr Place<Mixer> mixers[] = {
    {"MixerPartS", mixer<MixerKind::parts, false>},
    {"MixerPartL", mixer<MixerKind::parts, true>},
    {"MixerVoiceS", mixer<MixerKind::voice, false>},
    {"MixerVoiceL", mixer<MixerKind::voice, true>},
    {"MixerADTessnetS", mixer<MixerKind::audioInputs, false>},
    {"MixerADTessnetL", mixer<MixerKind::audioInputs, true>},
};

// In the order of LibraryKind.
constexpr Place<Library> libraries[] = {
    {"LibraryVoice", makeLibraryVoice},
    {"LibraryArpeggio", makeLibraryArpeggio},
    {"LibraryWave", makeLibraryWave},
    {"LibraryMulti", makeLibraryMulti},
};

// Compares whole names, with case, and gives null for an unknown one. Owner is deduced from the
// table and from the argument, so both must have exactly the same type.
template <class Made, class Owner, std::size_t N>
Made* makeNamed(const Place<Made, Owner> (&places)[N], std::string_view name, Owner& owner) {
    const auto* place = std::ranges::find(places, name, &Place<Made, Owner>::name);
    return place != std::end(places) ? place->make(owner) : nullptr;
}

} // namespace

// The name mustn't be null, as it is turned into a string_view.
CEditor* makeScreen(const char* name, ScreenHost& host) {
    return makeNamed(screens, name, host);
}

Mixer* makeMixer(const char* name, MainEditorIEditorExtensions& mainWindow) {
    return makeNamed(mixers, name, mainWindow);
}

KeyboardPanel* makeKeyboard(MainEditorIEditorExtensions& mainWindow) {
    return new Keyboard(mainWindow);
}

// The value of the kind is the row number, so a new kind needs its row at the same position. The
// test for null lets a row without a maker hold its place.
Library* makeLibrary(LibraryKind kind, MainEditorIEditorExtensions& mainWindow) {
    const auto make = libraries[static_cast<std::size_t>(kind)].make;
    return make ? make(mainWindow) : nullptr;
}
