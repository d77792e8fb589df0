// The images of the edited programs: the memory of their models.

#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "console/zentraassistant.h"
#include "console/zentrabackend.h"
#include "console/zentraimemapi.h"
#include "contsrv/contenttypes.h"

#include <algorithm>

namespace {

using ModelSrv::ModelPart;
using ModelSrv::ModelPartIndex_All;

// Writes a whole image for as long as it lives: its values agree with each other only at the end, so none
// pulls others along before.
class ImageScope {
public:
    // Following is off from here until the destructor runs, so a writer gets it back on whichever
    // return it takes. The destructor switches it on whatever the state was before, so scopes must
    // follow one another and not nest: the end of an inner one would end the quiet of the outer
    // one too.
    ImageScope(CMA::Assistant& instrument, ModelPart& written)
        : m_instrument(instrument), m_written(written),
          m_knobs(instrument.getActionStateTool(), CMA::ActionStatus_ResetControllers) {
        enableFollowing(false);
    }
    // A copy would switch following back on when it dies, while the first scope is still writing.
    ImageScope(const ImageScope&) = delete;
    ImageScope& operator=(const ImageScope&) = delete;
    ~ImageScope() { enableFollowing(true); }

private:
    // The first four switches act on the whole instrument, whichever part is written. Only the
    // last call is limited to the written part and what lies below it.
    void enableFollowing(bool on) {
        m_instrument.enableMultiParamCorrectAndProgramChange(on);
        auto& models = *m_instrument.getJobTools()->getCoreModel();
        models.enableVoiceTypeChange(on);
        models.enableVoiceElementCorrect(on);
        models.enableWaveformChange(on);
        enableFollowing(m_written, on);
    }
    // A part of one of the three kinds with a following of its own is switched and not searched
    // further. Any other node hands the call to its children, so one call with a whole multi
    // reaches the parts nested in it. Parts that are neither are passed over.
    static void enableFollowing(ModelPart& part, bool on) {
        if (auto* effect = dynamic_cast<CMA::EffectNodeParams*>(&part)) {
            effect->enableFollowing(on);
        } else if (auto* element = dynamic_cast<CMA::VoiceParameterModel::ElementNode*>(&part)) {
            element->param8.changeCorrectType(on);
        } else if (auto* masterEq = dynamic_cast<CMA::MasterEqNode*>(&part)) {
            masterEq->param8.changeCorrectType(on);
        } else if (auto* node = dynamic_cast<ModelSrv::ModelNode*>(&part)) {
            for (ModelPart* child : node->getChildParts()) enableFollowing(*child, on);
        }
    }

    CMA::Assistant& m_instrument;
    ModelPart& m_written;
    // Members are destroyed after the body of the destructor, so this status still holds while
    // following is switched back on.
    const CMA::ActionStatusScope m_knobs;
};

int sizeOf(ModelPart& part) {
    return static_cast<int>(part.getMemorySize(ModelPartIndex_All));
}

// The buffer has its full size before serialize fills it, because serialize gets a bare pointer
// and no length.
QByteArray imageOf(ModelPart& part) {
    QByteArray image(sizeOf(part), '\0');
    part.serialize(image.data(), ModelPartIndex_All);
    return image;
}

// The element for a part; null for a part that doesn't exist.
template <typename Array>
auto* elementOf(Array& parts, int part) {
    // The range is checked on the int, before the cast: -1 would turn into 65535, and 65536 into
    // 0, which is an existing part.
    const bool exists = part >= 0 && part < parts.getElementSum();
    return exists ? parts.getElement(static_cast<std::uint16_t>(part)) : nullptr;
}

template <typename Array>
std::vector<ModelPart*> elementsOf(Array& parts) {
    std::vector<ModelPart*> elements;
    for (int i = 0; i < parts.getElementSum(); ++i) elements.push_back(elementOf(parts, i));
    return elements;
}

// The models behind the settings of a document.
std::map<std::uint32_t, std::vector<ModelPart*>> settingsOf(CMA::Assistant& instrument) {
    using namespace ContSrv;
    auto& system = *instrument.getSystemModel();
    auto& additional = *instrument.getAdditionalModel();
    // The position in each list is also the position of the image in ModelImages, and for the
    // lists made by elementsOf it is the element number. Reading and writing both go through this
    // table, so a changed order would give images to the wrong models.
    return {
        {ContType_SystemModel, {&system.system}},
        {ContType_MicroTuningModel, elementsOf(system.microTunings)},
        {ContType_MasterEqModel, {&system.masterEq}},
        {ContType_MasterEffectModel, {&system.masterEffect}},
        {ContType_AdInsertionModel, {&system.adInsertion}},
        {ContType_AudioInputModel, elementsOf(system.audioInputParts)},
        {ContType_BypassModel, {&additional.bypass}},
        {ContType_AdditionalCommonModel, {&additional.common}},
        {ContType_AdditionalPartsModel, elementsOf(additional.parts)},
    };
}

// The place of a parameter in the image of the node that holds its block.
char& valueIn(QByteArray& image, ModelPart& node, ModelPart& block, std::uint16_t index) {
    // The distance between the two addresses in the live model serves as the offset in the image,
    // so the block has to lie within the node. If a parameter is 19 bytes behind the start of the
    // node, this is byte 19 of the image. Only the image is changed, as data() detaches it from
    // other copies.
    return image.data()[static_cast<char*>(block.getMemory(index)) - static_cast<char*>(node.getMemory(0))];
}

} // namespace

bool ZentraAssistant::writeImage(ModelPart& part, const QByteArray& image) {
    // An image of another size is refused before following is switched or the model is touched, as
    // setMemoryImage would otherwise be given bytes that don't match the part.
    if (image.size() != sizeOf(part)) return false;
    const ImageScope scope(*instrument(), part);
    return part.setMemoryImage(image.data(), static_cast<std::uint32_t>(image.size()), false,
                               ModelPartIndex_All) == ModelSrv::ModelRes_Success;
}

int ZentraAssistant::multiDataSize() const {
    return sizeOf(*instrument()->getMultiModel());
}

QByteArray ZentraAssistant::readMultiData(bool withVoiceReference) {
    auto& multi = *instrument()->getMultiModel();
    QByteArray image = imageOf(multi);
    // Without the voice reference the image is the plain memory of the multi. With it, the first
    // part names the voice being edited, but only in the image; the model keeps its own selection.
    if (!withVoiceReference) return image;
    auto& edited = instrument()->getAdditionalModel()->voice.param8;
    auto& ofFirstPart = multi.parts.getElement(0)->voice;
    // The common block is taken as the start of the multi's image, so the distance from there to
    // the first part's voice is its offset.
    const qsizetype offset =
        static_cast<char*>(ofFirstPart.getMemory(0)) - static_cast<char*>(multi.common.getMemory(0));
    // The bound is inclusive: the selector values from 0 up to and including ProgramNumber are
    // replaced, one byte each.
    for (std::uint16_t i = 0; i <= CMA::ProgramSelector::ProgramNumber; ++i)
        image[offset + qsizetype{i}] = static_cast<char>(edited.value(i));
    return image;
}

bool ZentraAssistant::writeMultiData(const QByteArray& data, bool withVoiceReference) {
    auto& multi = *instrument()->getMultiModel();
    // writeImage checks the size as well, but by then the insertion switches would be off already
    // for an image that is refused.
    if (data.size() != sizeOf(multi)) return false;
    multi.insertionSwitchAllOff();
    if (!writeImage(multi, data)) return false;
    if (!withVoiceReference) {
        giveMultiEqToParts();
        return true;
    }
    // The scope inside writeImage has ended, so the voice reference needs one of its own, or its
    // first value would already pull others along.
    const ImageScope scope(*instrument(), multi.common);
    auto& edited = instrument()->getAdditionalModel()->voice.param8;
    auto& ofFirstPart = multi.parts.getElement(0)->voice;
    // The reverse of readMultiData: the selector of the first part goes back to the edited voice,
    // over the same range of indexes.
    for (std::uint16_t i = 0; i <= CMA::ProgramSelector::ProgramNumber; ++i)
        edited.write(i, ofFirstPart.value(i));
    return true;
}

// Moves the gains of the multi's equaliser into those of its parts. With a multi gain of 70, 6 is
// added: a part at 64 gets 70, and one at 125 gets 127 instead of 131. The multi gain is then 64,
// so a second call would add 0.
void ZentraAssistant::giveMultiEqToParts() {
    using namespace CMA::MultiPartEqParam8;
    constexpr int flat = 64;
    auto& multi = *instrument()->getMultiModel();
    for (const std::uint16_t gain : {EqLowGain, EqMidGain, EqHighGain}) {
        // This relies on the multi's equaliser parameters having the same order as a part's,
        // counted from EqLowFrequency.
        const std::uint16_t ofMulti = CMA::MultiCommonParam8::EqLowFrequency + gain;
        // The gain has to be read before the next line flattens it. It is an int, as a cut makes
        // it negative: 50 gives -14.
        const int added = multi.common.param8.value(ofMulti) - flat;
        multi.common.param8.write(ofMulti, flat);
        for (std::uint16_t part = 0; part < multi.parts.getElementSum(); ++part) {
            auto& eq = multi.parts.getElement(part)->eq.param8;
            eq.write(gain, static_cast<std::uint8_t>(std::clamp(eq.value(gain) + added, 0, 127)));
        }
    }
}

// The first part stands for all here; writeMultiPartData still checks an image against the part it
// goes to.
int ZentraAssistant::multiPartDataSize() const {
    return sizeOf(*instrument()->getMultiModel()->parts.getElement(0));
}

// A part that doesn't exist gives an empty array.
QByteArray ZentraAssistant::readMultiPartData(int part) {
    auto* node = elementOf(instrument()->getMultiModel()->parts, part);
    return node ? imageOf(*node) : QByteArray();
}

// False means that the part doesn't exist, the size differs or the model refused the image.
bool ZentraAssistant::writeMultiPartData(const QByteArray& data, int part) {
    auto* node = elementOf(instrument()->getMultiModel()->parts, part);
    return node && writeImage(*node, data);
}

int ZentraAssistant::arpeggioDataSize() const {
    return sizeOf(*instrument()->getArpeggioModel());
}

QByteArray ZentraAssistant::readArpeggioData() {
    return imageOf(*instrument()->getArpeggioModel());
}

bool ZentraAssistant::writeArpeggioData(const QByteArray& data) {
    return writeImage(*instrument()->getArpeggioModel(), data);
}

int ZentraAssistant::partArpeggioDataSize() const {
    return sizeOf(*instrument()->getArpeggioModel()->parts.getElement(0));
}

QByteArray ZentraAssistant::readPartArpeggioData(int part) {
    auto* node = elementOf(instrument()->getArpeggioModel()->parts, part);
    return node ? imageOf(*node) : QByteArray();
}

bool ZentraAssistant::writePartArpeggioData(const QByteArray& data, int part) {
    auto* node = elementOf(instrument()->getArpeggioModel()->parts, part);
    return node && writeImage(*node, data);
}

int ZentraAssistant::partArpeggioFlagsSize() const {
    return sizeOf(*instrument()->getArpeggioModel()->partsFlag.getElement(0));
}

// The flags are elements of a list of their own, so they are not in the image that
// readPartArpeggioData takes from parts.
QByteArray ZentraAssistant::readPartArpeggioFlags(int part) {
    auto* node = elementOf(instrument()->getArpeggioModel()->partsFlag, part);
    return node ? imageOf(*node) : QByteArray();
}

bool ZentraAssistant::writePartArpeggioFlags(const QByteArray& data, int part) {
    auto* node = elementOf(instrument()->getArpeggioModel()->partsFlag, part);
    return node && writeImage(*node, data);
}

int ZentraAssistant::voiceDataSize() const {
    return sizeOf(*instrument()->getVoiceModel(0));
}

QByteArray ZentraAssistant::readVoiceData(int part) {
    // Voice models are fetched by number and not from an element list, so partCount is the limit
    // here instead of elementOf.
    const bool exists = part >= 0 && part < ZentraIMemAPI::partCount;
    return exists ? imageOf(*instrument()->getVoiceModel(static_cast<std::uint16_t>(part))) : QByteArray();
}

bool ZentraAssistant::writeVoiceData(const QByteArray& data, int part) {
    const bool exists = part >= 0 && part < ZentraIMemAPI::partCount;
    return exists && writeImage(*instrument()->getVoiceModel(static_cast<std::uint16_t>(part)), data);
}

ModelImages ZentraAssistant::readSettings() const {
    ModelImages images;
    for (const auto& [type, parts] : settingsOf(*instrument()))
        for (ModelPart* part : parts) images[type].push_back(imageOf(*part));
    return images;
}

// What belongs to this computer and this moment stays: the connection to the instrument, and voices that are
// on their way. A program that was being compared is an edited one, as nobody would end the comparison.
void ZentraAssistant::writeSettings(const ModelImages& images) {
    using EditState = CMA::AdditionalParameterModel::EditStateParam8;
    auto& system = instrument()->getSystemModel()->system;
    auto& common = instrument()->getAdditionalModel()->common;
    // Works on the image before it is written, so the model never passes through the comparing
    // state. States other than Comparing are kept.
    const auto endComparison = [](QByteArray& image, ModelPart& node, EditState& block) {
        char& state = valueIn(image, node, block, EditState::ModeEditCompare);
        if (state == EditState::Comparing) state = EditState::Edited;
    };
    for (const auto& [type, parts] : settingsOf(*instrument())) {
        const auto found = images.find(type);
        // Settings that the document doesn't have leave their models as they are.
        if (found == images.end()) continue;
        for (std::size_t i = 0; i < parts.size(); ++i) {
            // A copy, because the images of the caller are const and the adjustments below are
            // meant for this write only. There has to be an image for each model of the type, as
            // readSettings makes them.
            QByteArray image = found->second[i];
            // Puts the present values of the model into the image, so writing the whole image
            // gives the model back what it already had at these indexes.
            const auto keep = [&](auto& block, std::initializer_list<std::uint16_t> indexes) {
                for (const auto index : indexes)
                    valueIn(image, *parts[i], block, index) = static_cast<char>(block.value(index));
            };
            if (type == ContSrv::ContType_SystemModel) {
                keep(system.param8, {CMA::SystemParam8::DeviceNumber, CMA::SystemParam8::BulkReceiveSwitch});
            } else if (type == ContSrv::ContType_AdditionalCommonModel) {
                endComparison(image, common, common.param8);
            } else if (type == ContSrv::ContType_AdditionalPartsModel) {
                auto& part =
                    *instrument()->getAdditionalModel()->parts.getElement(static_cast<std::uint16_t>(i));
                endComparison(image, part, part.param8);
                keep(part.param8,
                     {CMA::ADD::PartParam8::ProgramChangeBegins, CMA::ADD::PartParam8::ProgramChangeFinish});
            }
            // The result isn't looked at: one refused image doesn't keep the remaining settings
            // from being written.
            writeImage(*parts[i], image);
        }
    }
}
