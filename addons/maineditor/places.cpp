#include "addons/maineditor/places.h"

#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/effect/adtessneteffect.h"
#include "addons/maineditor/effect/multicommoneffect.h"
#include "addons/maineditor/effect/partcommoneffect.h"
#include "addons/maineditor/library/libraries.h"
#include "addons/maineditor/mixer/keyboard.h"
#include "addons/maineditor/mixer/mixers.h"
#include "addons/maineditor/multi/multicommoncontrollerassign.h"
#include "addons/maineditor/multi/multicommonmasterfxeq.h"
#include "addons/maineditor/multi/multicommonmicrotuning.h"
#include "widgets/forms/ui_multicommonmultiname.h"
#include "widgets/forms/ui_partcommongeneral.h"

#include <algorithm>
#include <string_view>

// Every part of the window by its class. A row brings a class into the editor.

namespace {

template <class Made>
struct Place {
    std::string_view name;
    Made* (*make)(MainEditorIEditorExtensions& mainWindow);
};

template <class Class>
auto screen(MainEditorIEditorExtensions& mainWindow) -> CEditor* {
    return new Class(&mainWindow);
}
// A form that needs nothing but its controls.
template <class Base, class Form, bool kept = true>
class FormScreen final : public Base {
public:
    explicit FormScreen(MainEditorIEditorExtensions* mainWindow) : Base(mainWindow) {
        this->m_kept = kept;
        m_ui.setupUi(this);
    }

private:
    Form m_ui;
};

template <MixerKind kind, bool extended>
auto mixer(MainEditorIEditorExtensions& mainWindow) -> Mixer* {
    return makeMixer(kind, extended, mainWindow);
}

constexpr Place<CEditor> screens[] = {
    {"PartCommonGeneral", screen<FormScreen<CPartEditor, Ui::PartCommonGeneral>>},
    {"PartCommonArpeggiator", screen<CPartEditor>},
    {"PartCommonControlSet", screen<CPartEditor>},
    {"PartCommonLFO", screen<CPartEditor>},
    {"PartCommonEffect", screen<PartCommonEffect>},
    {"ElementOscillatorPitch", screen<CElementEditor>},
    {"ElementFilterTypeFEG", screen<CElementEditor>},
    {"ElementFilterScale", screen<CElementEditor>},
    {"ElementAmplitudeLevelPanAEG", screen<CElementEditor>},
    {"ElementAmplitudeScale", screen<CElementEditor>},
    {"ElementLFOEQ", screen<CElementEditor>},
    {"ElementAll", screen<CPartEditor>},
    {"MultiCommonEffect", screen<MultiCommonEffect>},
    {"MultiCommonMasterFXEQ", screen<MultiCommonMasterFXEQ>},
    {"MultiCommonControllerAssign", screen<MultiCommonControllerAssign>},
    {"MultiCommonMicroTuning", screen<MultiCommonMicroTuning>},
    {"MultiCommonMultiName", screen<FormScreen<CEditor, Ui::MultiCommonMultiName, false>>},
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

template <class Made, std::size_t N>
Made* makeNamed(const Place<Made> (&places)[N], std::string_view name,
                MainEditorIEditorExtensions& mainWindow) {
    const auto* place = std::ranges::find(places, name, &Place<Made>::name);
    return place != std::end(places) ? place->make(mainWindow) : nullptr;
}

} // namespace

CEditor* makeScreen(const char* name, MainEditorIEditorExtensions& mainWindow) {
    return makeNamed(screens, name, mainWindow);
}

Mixer* makeMixer(const char* name, MainEditorIEditorExtensions& mainWindow) {
    return makeNamed(mixers, name, mainWindow);
}

KeyboardPanel* makeKeyboard(MainEditorIEditorExtensions& mainWindow) {
    return new Keyboard(mainWindow);
}

Library* makeLibrary(LibraryKind kind, MainEditorIEditorExtensions& mainWindow) {
    const auto make = libraries[static_cast<std::size_t>(kind)].make;
    return make ? make(mainWindow) : nullptr;
}
