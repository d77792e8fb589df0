/*
 * Passes the console's requests on to the instrument's models, which it reaches through the back
 * end it builds. Part, element and tuning numbers are checked against their ranges before they are
 * narrowed to 16 bits, and a bad one is answered with false before anything is written. Changes by
 * the user run under a group id for edits, while received messages carry group words of their own.
 * Changing the mode also renames nodes, so the names that paths are made of depend on the mode.
 */
#include "console/zentraassistant.h"

#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "console/zentrabackend.h"
#include "console/zentraimemapi.h"
#include "contsrv/work.h"
#include "host/memapi/editorstate.h"
#include "syssrv/stmcsrv/states.h"

namespace {

// The key of a drum voice that the node is, counted from the lowest; -1 for any other node.
int drumKeyOf(ModelSrv::ModelPart* node) {
    using Voice = CMA::VoiceParameterModel;
    // This test has to come first: the static cast below relies on an element node having a voice
    // as its root.
    if (!dynamic_cast<Voice::ElementNode*>(node)) return -1;
    auto* voice = static_cast<Voice*>(node->getRoot());
    // Normal voices use the same node type for their elements, so only the type of the voice tells
    // a drum key from an element.
    return voice->getVoiceType() == Voice::DrumVoice ? node->getId() : -1;
}

} // namespace

ZentraAssistant::ZentraAssistant(ZentraIMemAPI* memAPI, const std::string& presetRoot,
                                 const std::string& userRoot)
    : ModelServiceAssistant(memAPI),
      m_backEnd(std::make_unique<ZentraBackEnd>(*memAPI, presetRoot, userRoot)) {
    // Both calls go through m_backEnd, so they can't run before the members are built.
    switchMode(EditorMode::Multi);
    selectCurrentMulti(0);
}

ZentraAssistant::~ZentraAssistant() = default;

CMA::Assistant* ZentraAssistant::instrument() const {
    return &*m_backEnd->instrument;
}

UsersWork& ZentraAssistant::usersWork() const {
    // The constructor accepts no other kind of memory API, which is what makes this cast valid.
    return static_cast<ZentraIMemAPI*>(memapi())->usersWork();
}

CZentraBulkAssistant& ZentraAssistant::bulk() const {
    return *m_backEnd->bulk;
}

ContSrv::Work* ZentraAssistant::work() const {
    return m_backEnd->instrument->getWork();
}

ContSrv::StationServer* ZentraAssistant::server() const {
    return &*m_backEnd->server;
}

EvtSrv::EventPortManager* ZentraAssistant::manager() const {
    return &m_backEnd->manager;
}

// The edited multi and its first part are named in paths only where there are others beside them.
bool ZentraAssistant::switchMode(int mode) {
    // Any other mode is refused before the state or a name has changed.
    if (mode != EditorMode::Voice && mode != EditorMode::Multi) return false;
    const bool isMulti = mode == EditorMode::Multi;
    instrument()->changeState(isMulti ? StmcSrv::StateTyp_GeneralMulti : StmcSrv::StateTyp_GeneralVoice,
                              StmcSrv::StateTyp_GeneralMain);

    auto& multi = *instrument()->getMultiModel();
    auto& arpeggio = *instrument()->getArpeggioModel();
    multi.setName(isMulti ? "Multi" : nullptr);
    const std::initializer_list<ModelSrv::ModelPart*> firstParts{
        instrument()->getAdditionalModel()->parts.getElement(0), multi.parts.getElement(0),
        arpeggio.parts.getElement(0), arpeggio.partsFlag.getElement(0), instrument()->getVoiceModel(0)};
    // These nodes hold the data of part 0 in several models. They are renamed together so that its
    // paths agree across them; the other parts keep their names.
    for (ModelSrv::ModelPart* part : firstParts) part->setName(isMulti ? "Part1" : nullptr);
    return true;
}

// What the user changes goes to the instrument, whatever goes on at this moment.
void ZentraAssistant::setCurrent(const TMemLeaf& leaf, std::uint32_t value, bool force) {
    // The scope needs a name to last until the base class has written the value; a temporary would
    // end on this line.
    const CMA::GroupIdScope edit(instrument()->getGroupIdTool(), CMA::GroupId_Edit);
    ModelServiceAssistant::setCurrent(leaf, value, force);
}

void ZentraAssistant::setString(const TMemLeaf& leaf, const std::string& text) {
    const CMA::GroupIdScope edit(instrument()->getGroupIdTool(), CMA::GroupId_Edit);
    ModelServiceAssistant::setString(leaf, text);
}

// An effect lacks some of the parameters that there is room for.
std::optional<std::string> ZentraAssistant::getParamName(const TMemLeaf& leaf) {
    const auto isMissing = [&](auto* block) {
        // A node of another type gives a null block and counts as not missing, so its name is left
        // to the base class.
        return block && !block->getSpec()->isValid(static_cast<std::uint16_t>(leaf.index));
    };
    if (isMissing(dynamic_cast<CMA::ModelParams<std::uint8_t>*>(leaf.node)) ||
        isMissing(dynamic_cast<CMA::ModelParams<std::uint16_t>*>(leaf.node)))
        return {};
    return ModelServiceAssistant::getParamName(leaf);
}

std::string ZentraAssistant::getParamNodeName(ModelSrv::ModelPart* node) {
    constexpr const char* notes[] = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
    // Key 37 gives "Drum Key C#3", as 37 % 12 is 1 and 37 / 12 is 3. The lowest key, 0, gives
    // "Drum Key C0".
    if (const int key = drumKeyOf(node); key >= 0)
        return std::string("Drum Key ") + notes[key % 12] + std::to_string(key / 12);

    std::string name = ModelServiceAssistant::getParamNodeName(node);
    if (name == "param8" || name == "param16") return {};
    // Returning at once matters, as "Common" is also what the next line makes of "insertion", and
    // the two must not be mixed up.
    if (name == "common") return "Master";
    if (name == "insertion") return "Common";
    // Only a plain letter from a to z is raised: "element" becomes "Element", and a name that
    // starts with anything else stays.
    if (!name.empty() && name[0] >= 'a' && name[0] <= 'z') name[0] += 'A' - 'a';
    return name;
}

int ZentraAssistant::partOfVoiceModel(const ModelSrv::ModelPart* model) const {
    for (std::uint16_t part = 0; part < ZentraIMemAPI::partCount; ++part)
        if (instrument()->getVoiceModel(part) == model) return part;
    return -1;
}

int ZentraAssistant::effectTypeNumber(ModelSrv::ModelPart* node, int position) const {
    auto* effect = dynamic_cast<CMA::EffectNodeParams*>(node);
    // 0 is the answer for a node that isn't an effect and for a negative position, so callers
    // needn't test for either.
    if (!effect || position < 0) return 0;
    auto* types = static_cast<CMA::EffectParameterSpecTableInterface*>(effect->getSpec());
    return types->categoryOfType(static_cast<std::uint32_t>(position));
}

bool ZentraAssistant::programChange(int channel, int program) {
    // The caller keeps both numbers within 8 bits, as 256 would arrive as 0.
    return instrument()->receiveProgramChange(static_cast<std::uint8_t>(channel),
                                              static_cast<std::uint8_t>(program),
                                              CMA::GroupWord_PartVoice) == ModelSrv::ModelRes_Success;
}

bool ZentraAssistant::receiveSysEx(std::span<const std::uint8_t> message) {
    constexpr std::uint8_t AnyPort = 255;
    // Any result other than success becomes false, so the caller can't tell why a message was
    // refused.
    return instrument()->receiveSystemExclusive(static_cast<std::uint32_t>(message.size()), message.data(),
                                                CMA::GroupWord_Received,
                                                AnyPort) == ModelSrv::ModelRes_Success;
}

bool ZentraAssistant::initializeMicroTuning(int tuning) {
    auto& tunings = instrument()->getSystemModel()->microTunings;
    // This refusal is also what ends the loop in initializeAllMicroTunings.
    if (tuning < 0 || tuning >= tunings.getElementSum()) return false;
    tunings.getElement(static_cast<std::uint16_t>(tuning))->initialize(false);
    return true;
}

bool ZentraAssistant::initializeAllMicroTunings() {
    int tuning = 0;
    while (initializeMicroTuning(tuning)) ++tuning;
    // With three tunings, 0 to 2 succeed, 3 is refused and the count is 3, so the answer is true.
    // It is false only if there are none.
    return tuning > 0;
}

bool ZentraAssistant::initializeSystemEffects() {
    auto& system = *instrument()->getSystemModel();
    system.masterEq.initialize(false);
    system.masterEffect.initialize(false);
    system.adInsertion.initialize(false);
    for (std::uint16_t i = 0; i < system.getAudioInputPartSum(); ++i)
        system.audioInputParts.getElement(i)->initialize(false);
    // No number comes from the caller here, so there is nothing to refuse.
    return true;
}

bool ZentraAssistant::setElementTypeCorrection(int part, int element, bool on) {
    // The part is checked first, because the range of the elements is read from the voice of that
    // part.
    if (part < 0 || part >= ZentraIMemAPI::partCount) return false;
    auto& elements = instrument()->getVoiceModel(static_cast<std::uint16_t>(part))->elements;
    if (element < 0 || element >= elements.getElementSum()) return false;
    elements.getElement(static_cast<std::uint16_t>(element))->param8.changeCorrectType(on);
    return true;
}

// A new multi has no muted parts.
bool ZentraAssistant::selectCurrentMulti(int number) {
    auto& parts = instrument()->getAdditionalModel()->parts;
    // The mute switches are in the additional model, not in the multi, so they are cleared one by
    // one here.
    for (std::uint16_t part = 0; part < parts.getElementSum(); ++part)
        parts.getElement(part)->param8.write(CMA::ADD::PartParam8::PartMuteSwitch, 0);
    // The answer is that of the selection alone; the parts are unmuted whatever it is.
    return selectMultiNumber(number);
}
