/*
 * Turns a voice or a template into the bytes of a stored program. Each program starts by
 * initialising the shared models, is then filled in by parameter name through Block, gets its
 * effects and waveforms by throws of Dice, and is finally written out by the functions of
 * CMA::Content. Since the models are shared, one program has to be finished before the next
 * begins, and the arpeggios must be set before the voice is written. The dice are seeded afresh
 * from the number of the program, so its throws do not depend on what was made before.
 */
#include "factory/maker/programs.h"

#include "cma/jobtools/contentdata.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/tables/elements.h"
#include "contsrv/data.h"
#include "factory/invented/sounds.h"
#include "factory/maker/waves.h"
#include "factory/maker/words.h"
#include "syssrv/stmcsrv/states.h"

#include <algorithm>
#include <map>
#include <stdexcept>

namespace Factory {

namespace {

using namespace invented;
using CMA::VoiceParameterModel;
using Params = CMA::ModelParams<std::uint8_t>;

// A parameter block, written by the names of its parameters.
class Block {
public:
    using Places = std::map<std::string_view, std::uint16_t>;

    // The place of a parameter in the table is also its number in the block. Where a name occurs
    // twice, emplace keeps the first place.
    static Places placesOf(std::span<const CMA::ParamSpec8> specs) {
        Places places;
        for (std::uint16_t i = 0; i < specs.size(); ++i) places.emplace(specs[i].name, i);
        return places;
    }

    // Only references are kept: the places have to outlive the block, which is why the functions
    // below hold them in static variables.
    Block(Params& params, const Places& places) : m_params(params), m_places(places) {}

    void set(std::string_view name, int value) {
        const auto place = m_places.find(name);
        // A name that the table lacks stops the whole run, so a slip in the spelling cannot pass
        // as a parameter left at its initial value.
        if (place == m_places.end()) throw std::runtime_error("There is no parameter " + std::string(name));
        // The limits are those of a byte, not those of the parameter: -7 becomes 0 and 260 becomes
        // 255.
        m_params.write(place->second, static_cast<std::uint8_t>(std::clamp(value, 0, 255)));
    }
    template <std::size_t Count>
    void set(const std::array<SoundParameter, Count>& parameters,
             const std::array<std::uint8_t, Count>& values, Dice& dice) {
        for (std::size_t i = 0; i < Count; ++i) {
            // A zero in the table stays exactly zero, and other values never fall to it. A 3 with
            // a spread of 5 may be thrown as -2 and is then written as 1.
            const auto value = values[i];
            set(parameters[i].name, value == 0 ? 0 : std::max(1, dice.around(value, parameters[i].spread)));
        }
    }

private:
    Params& m_params;
    const Places& m_places;
};

Block commonOf(VoiceParameterModel& voice) {
    static const auto places = Block::placesOf(CMA::voiceCommonParam8SpecTable[0].params);
    return {voice.common.param8, places};
}
Block elementOf(VoiceParameterModel& voice, std::uint16_t element) {
    // One table for each voice type, built at the first call. The type is the index, so it has to
    // be 0 or 1, and the voice must have been initialised with its type before.
    static const Block::Places places[] = {Block::placesOf(CMA::voiceElementParam8SpecTable[0].params),
                                           Block::placesOf(CMA::voiceElementParam8SpecTable[1].params)};
    return {voice.elements.getElement(element)->param8, places[voice.getVoiceType()]};
}
Block partOf(CMA::MultiParameterModel& multi, std::uint16_t part) {
    static const auto places = Block::placesOf(CMA::multiPartParam8Spec);
    return {multi.parts.getElement(part)->param8, places};
}

constexpr std::uint8_t VocoderConnection = 3; // of "Insertion Connect Type"

// One of the effects, with one of its ready-made sounds.
template <typename Effect>
void setEffect(Effect& effect, std::string_view choice, Dice& dice) {
    using Selector = CMA::EffectParameterSpecTableInterface;
    auto& spec = *effect.param16.getSpec();
    // The choice is a list with bars, such as "Symphonic|G Chorus". One name is thrown from it and
    // then looked up among the types, where it has to match in full.
    const auto name = dice.oneOf(choice);
    std::uint16_t type = 0;
    while (type < spec.typeCount() && spec.typeName(type, 255) != name) ++type;
    if (type == spec.typeCount()) throw std::runtime_error("There is no effect " + std::string(name));
    // The type is written before the preset is thrown, so templateCount is asked when the new type
    // is already in place. The throw lies between 0 and that count less one.
    effect.param16.write(Selector::Type, type);
    effect.param16.write(Selector::Preset, static_cast<std::uint16_t>(dice.below(spec.templateCount())));
}

void setWave(VoiceParameterModel& voice, std::uint16_t element, std::uint32_t wave) {
    voice.elements.getElement(element)->param16.write(0, static_cast<std::uint16_t>(wave));
}

// Elements either share the velocities among them, or sound together, spread out and out of tune.
void setElements(VoiceParameterModel& voice, const Sound& sound, Dice& dice) {
    // Four of the eight entries are 64, two are 12 higher and two 12 lower. An added element thus
    // keeps the pitch half of the time and is an octave off otherwise.
    constexpr int Octaves[] = {64, 64, 64, 76, 52, 64, 76, 52};
    const auto waves = wavesOf(sound.waves);
    // The sound names the least number of elements. One more may be thrown, but never beyond what
    // a normal voice has.
    const int count = std::min<int>(sound.elements + dice.below(2), VoiceParameterModel::NormalElementSum);
    // Leaves room for a run of neighbouring waves, one for each element. With 10 waves and 3
    // elements the start is thrown from 0 to 6, so the run ends at offset 8 at the latest. The
    // category must have at least as many waves as there are elements.
    const auto firstWave = waves.first + dice.below(waves.count - count);
    for (int i = 0; i < VoiceParameterModel::NormalElementSum; ++i) {
        auto element = elementOf(voice, i);
        // The switch is written for unused elements too, which turns them off. Their other
        // parameters stay as initialised.
        element.set("Element Switch", i < count);
        if (i >= count) continue;
        element.set(elementParameters, sound.element, dice);
        if (sound.byVelocity) {
            // The ranges meet without a gap or an overlap. Three elements get 1 to 42, 43 to 84
            // and 85 to 127.
            element.set("Velocity Limit Low", 1 + 127 * i / count);
            element.set("Velocity Limit High", 127 * (i + 1) / count);
            setWave(voice, i, firstWave + i);
            continue;
        }
        // These values replace what the sound table has just set. The first element stays in the
        // middle at full level, odd ones go to 24 to 56 and even ones to 72 to 104.
        element.set("Pan", i == 0 ? 64 : dice.around(i % 2 ? 40 : 88, 16));
        element.set("Element Level", i == 0 ? 127 : dice.around(100, 16));
        element.set("Coarse Tune", i == 0 ? 64 : Octaves[dice.below(std::size(Octaves))]);
        element.set("Fine Tune", dice.around(64, i == 0 ? 2 : 9));
        setWave(voice, i, waves.first + dice.below(waves.count));
    }
}

void setKeys(VoiceParameterModel& voice, Dice& dice) {
    // These four are thrown once for the whole kit, so that its keys belong together. The variant
    // stops one short of the last, because each key may still go one further.
    const auto variant = dice.below(drumWaves - 1);
    const auto pitch = dice.around(64, 3);
    const auto cutoff = dice.around(226, 28);
    // An offset from -10 to 10 on the decay of each piece. Where the sum falls below zero,
    // Block::set writes 0.
    const auto decay = dice.around(0, 10);
    for (std::uint16_t i = 0; i < std::size(drumKeys); ++i) {
        // Several keys may name the same piece. The index that finds the piece here also finds its
        // waves below.
        const auto& piece = drumPieces[drumKeys[i]];
        auto key = elementOf(voice, i);
        key.set("Pan", dice.around(piece.pan, 3));
        key.set("AEG Decay1 Time", piece.decay + decay);
        key.set("Key Reverb Send Level", dice.around(piece.reverb, 8));
        key.set("Alternate Group", piece.group);
        key.set("Key Level", dice.around(114, 10));
        key.set("Coarse Tune", dice.around(pitch, 1));
        key.set("LPF Cutoff Frequency", cutoff);
        const auto waves = wavesOfPiece(drumKeys[i]);
        // The remainder matters where a piece has fewer than drumWaves waves, because wavesOfPiece
        // cuts the range at the end of the waveforms.
        setWave(voice, i, waves.first + (variant + dice.below(2)) % waves.count);
    }
}

std::uint8_t typeOf(const Voice& voice) {
    return voice.isDrum() ? CMA::VoiceParameterModel::DrumVoice : CMA::VoiceParameterModel::NormalVoice;
}

// The bytes of a program without those behind the end.
ProgramMaker::Content bytesOf(const ContSrv::Data& data) {
    return {data.getData(), data.getData() + data.getSize()};
}

} // namespace

ProgramMaker::Content ProgramMaker::makeVoice(const Voice& voice) {
    Dice dice(voice.number);
    const auto voiceType = typeOf(voice);
    auto& multi = m_models.initializeMulti(StmcSrv::StateTyp_GeneralVoice);
    auto& model = m_models.initializeVoice(0, voiceType);
    model.common.name.setString(voice.name.c_str(), true);
    model.common.param8.write(CMA::VoiceCommonParam8::VoiceCategory1Main, voice.main);
    model.common.param8.write(CMA::VoiceCommonParam8::VoiceCategory1Sub, voice.sub);

    // A drum voice has an empty sound and takes the one named kitSound instead. The result is used
    // without a test, so the name of each voice's sound has to be in the table.
    const auto sound = std::ranges::find(sounds, voice.isDrum() ? kitSound : voice.sound, &Sound::name);
    if (voice.isDrum()) {
        setKeys(model, dice);
        commonOf(model).set("Reverb Send", dice.around(20, 10));
    } else {
        setElements(model, *sound, dice);
        commonOf(model).set(commonParameters, sound->common, dice);
    }
    setEffect(*model.insertion.blocks.getElement(0), sound->insertionA, dice);
    setEffect(*model.insertion.blocks.getElement(1), sound->insertionB, dice);
    // The vocoder comes on top of the two blocks set above: it is an effect of the insertion as a
    // whole, and needs a connection of its own.
    if (voice.main == Vocoder) {
        setEffect(model.insertion, "Vocoder", dice);
        model.insertion.param8.write(0, VocoderConnection);
    }
    setEffect(multi.chorus, sound->chorus, dice);
    setEffect(multi.reverb, sound->reverb, dice);
    setArpeggios(voice);

    // The last record, the audition, is left out: voices start with the same.
    ContSrv::Data data;
    (void)CMA::Content::writeVoice(m_models, data, 0);
    // Puts the cursor in front of the audition record. Making this the current offset ends the
    // data there, and bytesOf copies no further.
    CMA::Content::findInVoice(data, CMA::Content::voiceAudition);
    data.setCurrentOffset(data.cursor());
    return bytesOf(data);
}

// The voices that are made for an arpeggio play it at once.
void ProgramMaker::setArpeggios(const Voice& voice) {
    auto& arpeggio = m_models.initializeArpeggio(0, typeOf(voice));
    auto& part = *arpeggio.parts.getElement(0);
    // The slots get consecutive numbers: a voice with 3 arpeggios from number 9 gets 9, 10 and 11.
    // With none, the slots stay as initialised.
    for (std::uint16_t i = 0; i < voice.arpeggios; ++i) part.param16.write(i, voice.arpeggio + i);
    part.param8.write(CMA::ArpeggioPartParam8::Switch, voice.playsArpeggio());
    // Seeded with the arpeggio and not with the voice, so voices that start with the same arpeggio
    // get the same value, between 80 and 140.
    arpeggio.common.param16.write(0, static_cast<std::uint16_t>(Dice(voice.arpeggio).around(110, 30)));
}

ProgramMaker::Content ProgramMaker::makeMulti(const Template& plan, std::uint32_t number,
                                              std::span<const Voice> presets) {
    Dice dice(number);
    auto& multi = m_models.initializeMulti();
    m_models.initializeArpeggio();
    multi.common.name.setString(std::string(plan.name).c_str(), true);
    setEffect(multi.reverb, "Quelta Hall|Marden Stage|Pelmo Plate|Quelta Room", dice);
    setEffect(multi.chorus, "Symphonic|G Chorus|Delay LCR|Tempo Cross Delay", dice);
    // Runs one step beyond the parts of the plan: the extra last part is the drums.
    for (std::uint16_t i = 0; i <= plan.parts.size(); ++i) {
        const bool isDrum = i == plan.parts.size();
        // Only numbers from 0x3F0000 to 0x3FFFFF count, which leaves out the General MIDI voices
        // and the two at 0x41. Voices filed under arpeggios are left out as well.
        std::vector<const Voice*> suitable;
        for (const auto& voice : presets)
            if (voice.number >> 16 == 0x3F && voice.isDrum() == isDrum && !voice.playsArpeggio() &&
                (isDrum || voice.main == plan.parts[i]))
                suitable.push_back(&voice);
        // At least one voice must suit each part, because a throw among none gives 0 and there
        // would be no entry 0.
        const auto voice = suitable[dice.below(static_cast<std::uint32_t>(suitable.size()))]->number;
        auto& selection = multi.parts.getElement(i)->voice;
        // 0x3F2001 is split into 0x3F, 0x20 and 0x01. Each cast keeps the lowest byte.
        selection.write(CMA::ProgramSelector::Msb, static_cast<std::uint8_t>(voice >> 16));
        selection.write(CMA::ProgramSelector::Lsb, static_cast<std::uint8_t>(voice >> 8));
        selection.write(CMA::ProgramSelector::ProgramNumber, static_cast<std::uint8_t>(voice));
        auto part = partOf(multi, i);
        part.set("Volume", dice.around(96, 14));
        // Drums and bass stay in the middle. The test for drums must come first, because the plan
        // has no entry for that part.
        part.set("Pan", isDrum || plan.parts[i] == Bass ? 64 : dice.around(64, 30));
        // The drums have no entry in the plan, so the first part stands in for them: if that is a
        // bass, the drums get little reverb too.
        part.set("Reverb Send", dice.around(plan.parts[isDrum ? 0 : i] == Bass ? 8 : 30, 8));
        part.set("Chorus Send", dice.around(10, 10));
    }
    ContSrv::Data data;
    (void)CMA::Content::writeMulti(m_models, data, multi.getPartSum());
    return bytesOf(data);
}

} // namespace Factory
