/*
 * Turns a list identifier into the leaf of the live models that holds its values. findList picks
 * the model, then the node by part or number, then the block or name within it. One list has no
 * leaf of its own: the insertion switches of the multi, which InsertionSwitches packs into a bit
 * mask and unpacks again.
 */
#include "cma/models/parameterlists.h"

#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

// Lies above the bits of the parts, which count from 0; partSum must not exceed 19, or part 19
// would share it.
constexpr int AudioInputBit = 19;

} // namespace

// With parts 0 and 2 and the audio input on, 1 + 4 + 524288 gives 524293. partSum must not exceed
// the number of parts in the multi.
std::uint32_t InsertionSwitches::get(std::uint16_t partSum) const {
    const auto bit = [](ModelParams<std::uint8_t>& block, std::uint16_t index, int number) {
        return std::uint32_t{block.value(index) != 0} << number;
    };
    auto switches = bit(m_multi->audioInputParts.getElement(0)->param8, AudioInputPartParam8::InsertionSwitch,
                        AudioInputBit);
    for (std::uint16_t part = 0; part < partSum; ++part)
        switches |= bit(m_multi->parts.getElement(part)->param8, MultiPartParam8::InsertionSwitch, part);
    return switches;
}

// Parts are written from 0 up under the limit of the multi, so switches still on from before count
// against the new ones unless insertionSwitchAllOff has cleared them. For switches 5, parts 0 and
// 2 get 1 and part 1 gets 0.
void InsertionSwitches::setParts(std::uint32_t switches, std::uint16_t partSum) const {
    for (std::uint16_t part = 0; part < partSum; ++part)
        m_multi->parts.getElement(part)->param8.writeAnyway(MultiPartParam8::InsertionSwitch,
                                                            switches >> part & 1);
}

// setParts passes over bit 19, so it takes both calls to restore what get returned.
void InsertionSwitches::setAudioInput(std::uint32_t switches) const {
    m_multi->audioInputParts.getElement(0)->param8.writeAnyway(AudioInputPartParam8::InsertionSwitch,
                                                               switches >> AudioInputBit & 1);
}

// Checks neither part nor number against the sizes of the models, which is left to the caller. A
// list that matches no case gives a null TextLeaf pointer.
ListLeaf findList(ParameterList list, CoreModel& models, std::uint16_t part, std::uint16_t number) {
    using enum ParameterList;
    // These lambdas fetch a model only when a case needs it, so the others aren't touched. With
    // auto& they return the model itself, where plain auto would copy it.
    const auto system = [&]() -> auto& {
        return *models.getSystemModel();
    };
    const auto remote = [&]() -> auto& {
        return *models.getRemoteModel();
    };
    const auto master = [&]() -> auto& {
        return *models.getMasterModel();
    };
    const auto multi = [&]() -> auto& {
        return *models.getMultiModel();
    };
    const auto arpeggio = [&]() -> auto& {
        return *models.getArpeggioModel();
    };
    const auto voice = [&]() -> auto& {
        return *models.getVoiceModel(part);
    };
    // clang-format off
    switch (list) {
    case System:                 return &system().system.param8;
    case MasterTune:             return &system().system.param16;
    case SystemMasterEq:         return &system().masterEq.param8;
    case SystemMasterEffect:     return &system().masterEffect.param8;
    case SystemMasterEffectUnit: return &system().masterEffect.param16;
    case SystemAudioInput:       return &system().audioInputParts.getElement(number)->param8;
    // A is block 0 and B is block 1, whatever number says; the multi and the voice do the same.
    case SystemAdInsertionA:     return &system().adInsertion.blocks.getElement(0)->param16;
    case SystemAdInsertionB:     return &system().adInsertion.blocks.getElement(1)->param16;
    case MicroTuning:            return &system().microTunings.getElement(number)->param8;
    case MicroTuningName:        return &system().microTunings.getElement(number)->name;
    case QuickSetup:             return &system().quickSetups.getElement(number)->param8;
    case QuickSetupName:         return &system().quickSetups.getElement(number)->name;
    case Sequencer:              return &system().sequencer.param8;
    case SystemRemote:           return &system().remote.param8;

    case RemoteTemplateName:     return &remote().common.templateName;
    case RemoteVstiName:         return &remote().common.vstiName;
    case RemoteCommon:           return &remote().common.param8;
    case RemoteController:       return &remote().controllers.getElement(number)->param8;
    case RemoteControllerId:     return &remote().controllers.getElement(number)->parameterId;
    case RemoteControllerName:   return &remote().controllers.getElement(number)->parameterName;

    case MasterName:             return &master().common.name;
    case MasterCommon:           return &master().common.param8;
    case MasterZone:             return &master().zone.getElement(number)->param8;

    case MultiName:              return &multi().common.name;
    case MultiCommon:            return &multi().common.param8;
    case MasterEq:               return &multi().masterEq.param8;
    case MasterEffect:           return &multi().masterEffect.param8;
    case MasterEffectUnit:       return &multi().masterEffect.param16;
    case AudioInput:             return &multi().audioInputParts.getElement(number)->param8;
    case AdInsertionA:           return &multi().adInsertion.blocks.getElement(0)->param16;
    case AdInsertionB:           return &multi().adInsertion.blocks.getElement(1)->param16;
    // Returns an object that works on the multi, not the address of a leaf. CMA:: is needed
    // because using enum brings in an enumerator that hides the class.
    case ParameterList::InsertionSwitches: return CMA::InsertionSwitches(multi());
    // Parts of the multi go by number; part is ignored here.
    case Part:                   return &multi().parts.getElement(number)->param8;
    case PartVoice:              return &multi().parts.getElement(number)->voice;
    case PartEq:                 return &multi().parts.getElement(number)->eq.param8;
    case Reverb:                 return &multi().reverb.param8;
    case ReverbUnit:             return &multi().reverb.param16;
    case Chorus:                 return &multi().chorus.param8;
    case ChorusUnit:             return &multi().chorus.param16;

    case Arpeggio:               return &arpeggio().common.param8;
    case ArpeggioTempo:          return &arpeggio().common.param16;
    // Here number is added to part: part 4 with number 2 gives element 6.
    case ArpeggioPart:           return &arpeggio().parts.getElement(part + number)->param8;
    case ArpeggioPartTypes:      return &arpeggio().parts.getElement(part + number)->param16;

    case VoiceName:              return &voice().common.name;
    case VoiceCommon:            return &voice().common.param8;
    // part has already picked the voice model; number picks the element in it.
    case VoiceElement:           return &voice().elements.getElement(number)->param8;
    case VoiceElementWave:       return &voice().elements.getElement(number)->param16;
    case VoiceInsertion:         return &voice().insertion.param8;
    case VoiceInsertionA:        return &voice().insertion.blocks.getElement(0)->param16;
    case VoiceInsertionB:        return &voice().insertion.blocks.getElement(1)->param16;
    // Belongs to the insertion node itself, beside the blocks for A and B.
    case VoiceVocoder:           return &voice().insertion.param16;
    case VoiceAudition:          return &voice().audition.param8;
    case VoiceAuditionPhrase:    return &voice().audition.param16;
    }
    // clang-format on
    return static_cast<TextLeaf*>(nullptr);
}

} // namespace CMA
