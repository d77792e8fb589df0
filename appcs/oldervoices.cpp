// A voice of the Calvenne or the Drayk is one record. In front are the name, the category, the arpeggio and
// the common parameters; then come the effects and, each in a record of its own, the elements or keys:
//
//   normal  drum
//       99    90  connection of the insertion effects
//      103    94  reverb
//      139   130  chorus
//      176   167  two insertion effects
//      312   265  4 elements or 73 keys
//
// A voice of the Brevandi is a row of images, each behind its length, much like those of this instrument.

#include "appcs/oldervoices.h"

#include "appcs/brevandiimages.h"
#include "appcs/invented/oldernumbers.h"
#include "appcs/olderarpeggios.h"
#include "appcs/oldereffects.h"
#include "appcs/oldermultis.h"
#include "appcs/oldernames.h"
#include "appcs/voiceplaces.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/models/temporarycoremodel.h"
#include "contsrv/results.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace ContSrv {

namespace {

using CMA::VoiceParameterModel;
using ElementNode = VoiceParameterModel::ElementNode;
using CMA::Content::writeNode;

constexpr std::uint8_t normalVoice = VoiceParameterModel::NormalVoice;
constexpr std::uint8_t drumVoice = VoiceParameterModel::DrumVoice;
// Also the highest count of elements that a Brevandi record may announce.
constexpr std::uint32_t keySum = 73;

// What an element plays. The number goes into the element's model, whereas isUsers reaches the
// output only as a byte that writePlaying sets afterwards.
struct Wave {
    std::uint16_t number;
    bool isUsers;
};
constexpr Wave silence{1, false};

// The columns of the tables.
enum class ElementForm : std::uint8_t { Calvenne, Drayk, Brevandi, OldKey, BrevandiKey };

// Converts one voice. Each of the three convert functions checks its record first, then calls
// begin, and then writes in a fixed order: common, insertion, reverb, chorus, the count of the
// elements, the elements, the equalizer of the part, and the arpeggio's common and part. A node is
// written as soon as it is filled, so a change to the model after that doesn't reach the voice.
class VoiceConversion {
public:
    VoiceConversion(Data& voice, CMA::TemporaryCoreModel& models, bool hasUserWaveforms)
        : m_voice(voice), m_models(models), m_hasUserWaveforms(hasUserWaveforms) {}

    std::uint32_t convertOld(OlderVoice kind, OlderRecord record);
    std::uint32_t convertBrevandi(OlderRecord record, bool isRack);
    std::uint32_t convertSample(OlderRecord record);

private:
    // Must come before the fill and write functions, which use m_model (null until then) and the
    // initial element.
    void begin(std::uint8_t voiceType);
    void fillCommon(std::string_view name, Category category, std::size_t column, OlderRecord record);
    void fillSystemEffects(OlderRecord reverb, OlderRecord chorus, EffectForm form);
    void writePlaying(ElementNode& element, bool isUsersWave);
    void writeElement(ElementForm form, std::uint8_t position, OlderRecord record);
    void writeUnusedElements(int count);
    void writeArpeggio(OlderRecord common, OlderRecord part, OlderProgram program);

    void putInitialElement(ElementNode& element) const;
    std::optional<Wave> translateOldWave(ElementForm form, OlderRecord record) const;

    Data& m_voice;
    CMA::TemporaryCoreModel& m_models;
    VoiceParameterModel* m_model = nullptr;
    // The bytes of a fresh element, copied in begin before anything is filled in. Every element is
    // written through node 0 of the model, so without putting these back, values of one element
    // would show up in the next.
    std::vector<std::uint8_t> m_initialElement;
    const bool m_hasUserWaveforms;
};

void VoiceConversion::begin(std::uint8_t voiceType) {
    m_model = &m_models.initializeVoice(0, voiceType);
    m_models.initializeMulti();
    m_models.initializeArpeggio(0, voiceType);
    auto& element = *m_model->elements.getElement(0);
    const auto* memory = static_cast<const std::uint8_t*>(element.getMemory(ModelSrv::ModelPartIndex_All));
    m_initialElement.assign(memory, memory + element.getMemorySize(ModelSrv::ModelPartIndex_All));
}

// The columns are 0 for a normal voice and 1 for a drum voice of the Calvenne or the Drayk, 2 and
// 3 for those of the Brevandi.
void VoiceConversion::fillCommon(std::string_view name, Category category, std::size_t column,
                                 OlderRecord record) {
    auto& common = m_model->common;
    // A string_view needn't end in a zero, so c_str needs a string of its own.
    common.name.setString(std::string(name).c_str(), false);
    common.param8.write(CMA::VoiceCommonParam8::VoiceCategory1Main, category.main);
    common.param8.write(CMA::VoiceCommonParam8::VoiceCategory1Sub, category.sub);
    fill(common.param8, VoicePlaces::Common::places, column, record);
    writeNode(m_voice, common);
}

void VoiceConversion::fillSystemEffects(OlderRecord reverb, OlderRecord chorus, EffectForm form) {
    auto& multi = *m_models.getMultiModel();
    fillSystemEffect(multi.reverb, reverb, form);
    writeNode(m_voice, multi.reverb);
    fillSystemEffect(multi.chorus, chorus, form);
    writeNode(m_voice, multi.chorus);
}

// An older voice has both in its one record and passes that twice; a Brevandi voice has an image
// for each.
void VoiceConversion::writeArpeggio(OlderRecord common, OlderRecord part, OlderProgram program) {
    auto& arpeggio = *m_models.getArpeggioModel();
    fillArpeggioCommon(arpeggio.common, common, program);
    writeNode(m_voice, arpeggio.common);
    fillArpeggioPart(*arpeggio.parts.getElement(0), part, program);
    writeNode(m_voice, *arpeggio.parts.getElement(0));
}

void VoiceConversion::putInitialElement(ElementNode& element) const {
    auto* memory = static_cast<std::uint8_t*>(element.getMemory(ModelSrv::ModelPartIndex_All));
    std::ranges::copy(m_initialElement, memory);
}

// Nothing for a wave that can't be played here.
std::optional<Wave> VoiceConversion::translateOldWave(ElementForm form, OlderRecord record) const {
    constexpr std::uint8_t usersOfKey = 1; // keys don't keep them
    const bool isKey = form == ElementForm::OldKey;
    const auto bank = record[1];
    const bool isBrevandi = form == ElementForm::Brevandi || form == ElementForm::BrevandiKey;
    // Tested ahead of the form, so that a Brevandi element also loses a user's wave where there
    // are none. For an old key, bank 1 is refused even where there are some, while its further
    // banks count as the user's.
    if (bank != 0 && (!m_hasUserWaveforms || (isKey && bank == usersOfKey))) return std::nullopt;
    if (isBrevandi) return Wave{word(136).in(record), bank != 0};
    const auto number = pair(isKey ? 6 : 3).in(record);
    // User numbers of the older voices are written one higher than stored: 0 becomes 1.
    if (bank != 0) return Wave{static_cast<std::uint16_t>(number + 1), true};
    if (number >= invented::oldWaveSum) return std::nullopt;
    return Wave{invented::newNumber(invented::oldWaveTable, number), false};
}

// Relies on the four break points of either scaling having consecutive numbers.
constexpr bool isBreakPoint(std::uint16_t parameter) {
    using namespace CMA::VoiceElementParam8;
    return (parameter >= LevelScalingBreakPoint1 && parameter <= LevelScalingBreakPoint4) ||
           (parameter >= FilterCutoffScalingBreakPoint1 && parameter <= FilterCutoffScalingBreakPoint4);
}

// A filter envelope of the Calvenne or the Drayk went through segments without a change at once, unless it
// had a hold time.
void fillFilterTimes(ElementNode& element, OlderRecord times) {
    using namespace CMA::VoiceElementParam8;
    // Level i is at byte 5 + 2i of the times, from 5 to 13. The last one counts only for whether
    // the envelope is flat.
    std::uint8_t level[5];
    for (int i = 0; i < 5; ++i) level[i] = static_cast<std::uint8_t>(pair(5 + 2 * i).in(times));
    const auto hold = times[0];
    auto attack = times[1], decay1 = times[2], decay2 = times[3];
    const bool isFlat = std::ranges::all_of(level, [&](auto value) { return value == level[0]; });
    if (hold == 0 && !isFlat) {
        const bool noAttack = level[0] == level[1], noDecay1 = level[1] == level[2];
        const bool noDecay2 = level[2] == level[3];
        // For the levels 64, 64, 64, 90, 64 without hold, attack and decay 1 become 0 and decay 2
        // stays, since level[3] differs from level[2]. For 10, 20, 0, 0, 5 only decay 2 becomes 0,
        // as level[2] is 0 and level[1] isn't.
        if (noAttack) attack = 0;
        if (noDecay1 && (noAttack || level[1] == 0)) decay1 = 0;
        if (noDecay2 && (noAttack ? noDecay1 : level[2] == 0 && level[1] != 0)) decay2 = 0;
    }
    element.param8.write(FegHoldTime, hold);
    element.param8.write(FegAttackTime, attack);
    element.param8.write(FegDecay1Time, decay1);
    element.param8.write(FegDecay2Time, decay2);
}

void fillElement(ElementNode& element, std::size_t column, OlderRecord record) {
    for (const auto& row : VoicePlaces::Element::places) {
        // Stored break points needn't be in order.
        element.param8.changeCorrectType(!isBreakPoint(row.parameter));
        fill(element.param8, row, column, record);
    }
}

// The models know preset waves only.
void VoiceConversion::writePlaying(ElementNode& element, bool isUsersWave) {
    constexpr int length = 4;
    // The position has to be noted before writing, as afterwards it is behind the node. Four bytes
    // go ahead of the node's own, so WaveSelect lies that much further on.
    const auto start = m_voice.tell() + length;
    writeNode(m_voice, element);
    if (isUsersWave) m_voice.getData()[start + CMA::VoiceElementParam8::WaveSelect] = 1;
}

// An element whose wave is refused keeps its place: its other values are filled in, but it is
// switched off and gets the number of silence. So the count written ahead of the elements stays
// right.
void VoiceConversion::writeElement(ElementForm form, std::uint8_t position, OlderRecord record) {
    using namespace CMA::VoiceElementParam8;
    auto& element = *m_model->elements.getElement(0);
    putInitialElement(element);
    const auto wave = translateOldWave(form, record);
    element.param16.write(CMA::VoiceElementParam16::WaveNumber, wave.value_or(silence).number);
    element.param8.write(ElementAssign, wave ? record[0] : 0);
    switch (form) {
    case ElementForm::OldKey:
    case ElementForm::BrevandiKey:
        fill(element.param8, VoicePlaces::Element::keyPlaces, form == ElementForm::BrevandiKey, record);
        break;
    case ElementForm::Brevandi:
        // A Brevandi element names its group. For the older ones below, the position is the group,
        // so each element has one of its own.
        element.param8.write(ElementGroupNumber, record[2]);
        fillElement(element, 2, record);
        break;
    case ElementForm::Calvenne:
    case ElementForm::Drayk:
        element.param8.write(ElementGroupNumber, position);
        // Here the value of the form is the column, 0 or 1, so the order of ElementForm is bound
        // to the table.
        fillElement(element, static_cast<std::size_t>(form), record);
        // Last, so that no row of the table can overwrite the shortened times. In a Drayk element
        // they start two bytes later, and the element is two bytes longer.
        fillFilterTimes(element, record.subspan(form == ElementForm::Calvenne ? 103 : 105));
        break;
    }
    writePlaying(element, wave && wave->isUsers);
}

void VoiceConversion::writeUnusedElements(int count) {
    auto& element = *m_model->elements.getElement(0);
    putInitialElement(element);
    element.param8.write(CMA::VoiceElementParam8::ElementAssign, 0);
    for (; count > 0; --count) writeNode(m_voice, element);
}

std::uint32_t VoiceConversion::convertOld(OlderVoice kind, OlderRecord record) {
    const bool isDrum = kind == OlderVoice::Drum;
    const std::size_t earlier = isDrum ? 9 : 0; // what drum voices lack in front of their effects
    const std::size_t firstElement = isDrum ? 265 : 312;
    const std::size_t elementSize = isDrum ? 50 : kind == OlderVoice::Drayk ? 161 : 159;
    const std::uint8_t elementSum = isDrum ? keySum : 4;
    // Checked before begin, so that a cut record leaves the output untouched and no element
    // reaches past the end. A Calvenne voice needs 312 + 4 * 159 = 948 bytes, a Drayk voice 956
    // and a drum voice 265 + 73 * 50 = 3915.
    if (record.size() < firstElement + elementSum * elementSize) return ContRes_BadFileFormat;
    begin(isDrum ? drumVoice : normalVoice);
    const std::string_view name(reinterpret_cast<const char*>(record.data()), 10);
    fillCommon(trimmedName(name), olderVoiceCategory(record[12], record[13]), isDrum, record);

    auto& insertion = m_model->insertion;
    insertion.param8.write(CMA::VoiceInsertionParam8::ConnectType, record[99 - earlier]);
    insertion.param16.write(CMA::EffectParam16::TypeIndex, 0); // no vocoder
    insertion.param16.writeAnyway(CMA::EffectParam16::CategoryIndex, 0);
    fillInsertions(insertion.blocks, record.subspan(176 - earlier), EffectForm::Calvenne);
    writeNode(m_voice, insertion);
    fillSystemEffects(record.subspan(103 - earlier), record.subspan(139 - earlier), EffectForm::Calvenne);

    // Must match what follows: 73 keys, or 4 elements and as many unused ones as fill up
    // NormalElementSum.
    m_voice.write(isDrum ? keySum : VoiceParameterModel::NormalElementSum);
    const auto form = isDrum                      ? ElementForm::OldKey
                      : kind == OlderVoice::Drayk ? ElementForm::Drayk
                                                  : ElementForm::Calvenne;
    for (std::uint8_t i = 0; i < elementSum; ++i)
        writeElement(form, i, record.subspan(firstElement + i * elementSize, elementSize));
    if (!isDrum) writeUnusedElements(VoiceParameterModel::NormalElementSum - elementSum);
    // Nothing has been filled into this equalizer since begin, so it goes out with its initial
    // values.
    writeNode(m_voice, m_models.getMultiModel()->parts.getElement(0)->eq);
    writeArpeggio(record, record, OlderProgram::Voice);
    return ContRes_Success;
}

// The images of a voice of the Brevandi, in the order of the file.
struct BrevandiVoice {
    OlderRecord common, insertion, reverb, chorus;
    std::vector<OlderRecord> elements;
    OlderRecord partEq, arpeggioCommon, arpeggioPart;
};

// Takes the whole voice apart before anything is converted, so that a cut record fails while the
// output is still untouched. The results are views into the record, not copies.
std::uint32_t readBrevandiVoice(OlderRecord record, BrevandiVoice& voice) {
    constexpr std::size_t elementSize = 140;
    BSTD::ByteReader reader(std::as_bytes(record));
    auto result = takeImages(
        reader, {{&voice.common, 124}, {&voice.insertion, 168}, {&voice.reverb, 48}, {&voice.chorus, 48}});
    if (result != ContRes_Success) return result;
    const auto elementSum = reader.u32();
    if (!reader.ok()) return ContRes_ReadError;
    // Checked before the resize, which would otherwise ask for as many entries as a damaged count
    // says.
    if (elementSum > keySum) return ContRes_BadFileFormat;
    voice.elements.resize(elementSum);
    for (auto& element : voice.elements)
        if (result = takeImages(reader, {{&element, elementSize}}); result != ContRes_Success) return result;
    return takeImages(reader, {{&voice.partEq, 8}, {&voice.arpeggioCommon, 12}, {&voice.arpeggioPart, 48}});
}

// It had two categories, of which the first that is set counts.
Category brevandiCategory(OlderRecord common) {
    // With 16 in byte 28 and 3 in byte 30, the second category, 3, is taken. With 16 in both, the
    // main category becomes 16 + 1 = 17 and the sub category 0.
    constexpr std::uint8_t unset = 16;
    if (common[28] < unset) return {common[28], common[29]};
    if (common[30] < unset) return {common[30], common[31]};
    return {static_cast<std::uint8_t>(common[30] + 1), 0};
}

void fillVocoder(CMA::EffectNodeParams& vocoder, OlderRecord insertion) {
    using namespace CMA::EffectParam16;
    vocoder.write(TypeMsb, word(4).in(insertion));
    vocoder.writeAnyway(TypeLsb, word(6).in(insertion));
    // Parameter i is at byte 2i + 4, so index 10 is read from byte 24. The insertion blocks start
    // at byte 80 of the same image.
    for (std::uint16_t i = TemplateNumber; i < vocoder.getElementSum(); ++i)
        vocoder.write(i, word(2 * i + 4).in(insertion));
}

std::uint32_t VoiceConversion::convertBrevandi(OlderRecord record, bool isRack) {
    BrevandiVoice old;
    if (const auto result = readBrevandiVoice(record, old); result != ContRes_Success) return result;
    // A copy, because the knob function has to be changed before fillCommon reads it, and the
    // record itself stays as it is.
    std::vector<std::uint8_t> common(old.common.begin(), old.common.end());
    // The rack numbers the functions of its knobs otherwise.
    constexpr std::uint8_t knobFunctions[] = {0, 6, 1, 0};
    // 1 becomes 6, 2 becomes 1 and 3 becomes 0; values from 4 on stay.
    if (isRack && common[32] < std::size(knobFunctions)) common[32] = knobFunctions[common[32]];

    // Byte 50 of the common image decides the kind of the voice, not the number of element images
    // that were read.
    const bool isDrum = common[50] > VoiceParameterModel::NormalElementSum;
    begin(isDrum ? drumVoice : normalVoice);
    fillCommon(nameIn(common), brevandiCategory(common), isDrum ? 3 : 2, common);

    auto& insertion = m_model->insertion;
    insertion.param8.write(CMA::VoiceInsertionParam8::ConnectType, old.insertion[0]);
    fillVocoder(insertion.param16, old.insertion);
    fillInsertions(insertion.blocks, old.insertion.subspan(80), EffectForm::Brevandi);
    writeNode(m_voice, insertion);
    fillSystemEffects(old.reverb, old.chorus, EffectForm::Brevandi);

    m_voice.write(static_cast<std::uint32_t>(old.elements.size()));
    for (const auto& element : old.elements)
        writeElement(isDrum ? ElementForm::BrevandiKey : ElementForm::Brevandi, 0, element);
    auto& eq = m_models.getMultiModel()->parts.getElement(0)->eq;
    fillBrevandiPartEq(eq.param8, old.partEq);
    writeNode(m_voice, eq);
    writeArpeggio(old.arpeggioCommon, old.arpeggioPart, OlderProgram::Brevandi);
    return ContRes_Success;
}

// The name may have a category in front.
std::uint32_t VoiceConversion::convertSample(OlderRecord record) {
    BSTD::ByteReader reader(std::as_bytes(record));
    const auto waveform = reader.u16();
    auto name = reader.part(reader.u32()).terminatedText();
    if (!reader.ok()) return ContRes_ReadError;
    // Without a colon rfind gives npos, and npos + 1 is 0, so the name stays whole. Of "A:B:C"
    // only "C" is left.
    name.remove_prefix(name.rfind(':') + 1);

    begin(normalVoice);
    auto& common = m_model->common;
    common.name.setString(std::string(name).c_str(), false);
    common.param8.write(CMA::VoiceCommonParam8::NumberOfElement, 1);
    common.param8.write(CMA::VoiceCommonParam8::ReverbSend, 0);
    common.param8.write(CMA::VoiceCommonParam8::ChorusSend, 0);
    writeNode(m_voice, common);
    writeNode(m_voice, m_model->insertion);
    auto& multi = *m_models.getMultiModel();
    for (CMA::EffectNodeBase* effect : {static_cast<CMA::EffectNodeBase*>(&multi.reverb),
                                        static_cast<CMA::EffectNodeBase*>(&multi.chorus)}) {
        effect->param16.writeAnyway(CMA::EffectParam16::TypeIndex, 0);
        writeNode(m_voice, *effect);
    }

    m_voice.write(VoiceParameterModel::NormalElementSum);
    // Still fresh from begin, so it needs no putInitialElement. The number is written as stored,
    // without the one that translateOldWave adds.
    auto& element = *m_model->elements.getElement(0);
    element.param16.write(CMA::VoiceElementParam16::WaveNumber, waveform);
    element.param8.write(CMA::VoiceElementParam8::InsertionEffectSwitch, 0);
    writePlaying(element, true);
    // This resets node 0, so it has to come after the playing element.
    writeUnusedElements(VoiceParameterModel::NormalElementSum - 1);
    writeNode(m_voice, multi.parts.getElement(0)->eq);
    // Unlike in the other conversions, set up anew with the default arguments and written without
    // filling anything in.
    auto& arpeggio = m_models.initializeArpeggio();
    writeNode(m_voice, arpeggio.common);
    writeNode(m_voice, *arpeggio.parts.getElement(0));
    return ContRes_Success;
}

} // namespace

// Each voice gets a conversion object of its own, so nothing but the models passes from one voice
// to the next. What is neither a sample nor of the Brevandi goes to convertOld: Calvenne, Drayk
// and Drum.
std::uint32_t convertVoice(OlderVoice kind, OlderRecord record, Data& voice, CMA::TemporaryCoreModel& models,
                           bool hasUserWaveforms) {
    VoiceConversion conversion(voice, models, hasUserWaveforms);
    if (kind == OlderVoice::Sample) return conversion.convertSample(record);
    const bool isRack = kind == OlderVoice::BrevandiRack;
    return isRack || kind == OlderVoice::Brevandi ? conversion.convertBrevandi(record, isRack)
                                                  : conversion.convertOld(kind, record);
}

} // namespace ContSrv
