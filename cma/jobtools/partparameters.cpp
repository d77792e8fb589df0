/*
 * Brings a part of the multi and its voice into line once the tone generator has taken the voice.
 * Two tables drive it: sharedSettings pairs the part's settings with those of the voice, and
 * voiceModeSettings says what a part plays with in voice mode. storeTgBulkVoice takes one of three
 * ways: set the part up for voice mode, resend what the part has, or copy from the voice to the
 * part. Whichever it takes, the assignable knobs are announced last. copyPartParamToVoice uses the
 * first table in the other direction, from part to voice.
 */
#include "cma/jobtools/jobtools.h"
#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/coremodel.h"
#include "cma/models/groupidmanagementtool.h"
#include "cma/tables/elements.h"
#include "cma/updaters/sendmessagetools.h"

#include <span>

namespace CMA {

namespace {

using Block = ModelParams<std::uint8_t>;
using Part = MultiPartParam8::Element;
using Voice = VoiceCommonParam8::Element;

constexpr std::uint16_t PartSum = AdditionalParameterModel::PartSum;

// A setting that a part of a multi has beside its voice. Where the voice has no such setting, or a drum voice
// doesn't use it, the part's is the default.
struct SharedSetting {
    // OfNormalVoices gives a part with any other type of voice the default. OfParts is never read
    // from a voice, which is why the row of FegSustainLevel can leave its voice entry empty.
    enum Use : std::uint8_t { OfAllVoices, OfNormalVoices, OfParts };

    Part part;
    Voice voice;
    Use use = OfAllVoices;

    // Whoever reads the voice entry of a row has to ask this first. For a drum voice AegDecayTime
    // gives true, but AegSustainLevel gives false.
    bool isOfVoice(std::uint8_t voiceType) const {
        return use == OfAllVoices || (use == OfNormalVoices && voiceType == VoiceParameterModel::NormalVoice);
    }
};

// clang-format off
constexpr SharedSetting sharedSettings[] = {
    // what every new voice brings along
    {Part::PartMode,              Voice::MonoPolyMode},
    {Part::PortamentoSwitch,      Voice::PortamentoSwitch},
    {Part::PortamentoTime,        Voice::PortamentoTime},
    {Part::PortamentoMode,        Voice::PortamentoMode},
    // what it brings along if the part wants it
    {Part::PitchBendRangeUpper,   Voice::PitchBendRangeUpper},
    {Part::PitchBendRangeLower,   Voice::PitchBendRangeLower},
    {Part::AegAttackTime,         Voice::AegAttackTime},
    {Part::AegDecayTime,          Voice::AegDecayTime},
    {Part::AegSustainLevel,       Voice::AegSustainLevel,      SharedSetting::OfNormalVoices},
    {Part::AegReleaseTime,        Voice::AegReleaseTime,       SharedSetting::OfNormalVoices},
    {Part::FegAttackTime,         Voice::FegAttackTime,        SharedSetting::OfNormalVoices},
    {Part::FegDecayTime,          Voice::FegDecayTime,         SharedSetting::OfNormalVoices},
    {Part::FegSustainLevel,       {},                          SharedSetting::OfParts},
    {Part::FegReleaseTime,        Voice::FegReleaseTime,       SharedSetting::OfNormalVoices},
    {Part::FegDepth,              Voice::FegDepth,             SharedSetting::OfNormalVoices},
    {Part::FilterCutoffFrequency, Voice::CutoffFrequency},
    {Part::FilterResonanceWidth,  Voice::Resonance},
    {Part::NoteShift,             Voice::NoteShift,            SharedSetting::OfNormalVoices},
    {Part::AssignableKnob1Value,  Voice::AssignableKnob1Value},
    {Part::AssignableKnob2Value,  Voice::AssignableKnob2Value},
};
// The spans cut the table by position, so its row order matters: rows 0 to 3 are the playing
// settings. A row added among them needs a new count here and in the next line.
constexpr auto playingSettings = std::span(sharedSettings).first(4);
constexpr auto soundSettings = std::span(sharedSettings).subspan(4);
// Relies on the two pitch bend rows being the first of the sound settings, rows 4 and 5 of the
// whole table.
constexpr auto pitchBendSettings = soundSettings.first(2);

// What a part plays a voice with in voice mode: a value, or that of the voice.
struct PartValue {
    // Empty braces in a row come here and mean that the part keeps what it has. The note shift for
    // a normal voice is such a case.
    constexpr PartValue() : isSent(false) {}
    // The constructors are implicit, so that a row can mix plain numbers and settings of the
    // voice. A number has to fit in 8 bits, as the 128 of Detune does.
    constexpr PartValue(int value) : value(static_cast<std::uint8_t>(value)) {}
    // Stores the index of the setting and not its value, which is looked up only when a part is
    // set up. An enumerator of Voice matches this constructor exactly, so it isn't taken for a
    // plain number.
    constexpr PartValue(Voice voice) : value(static_cast<std::uint8_t>(voice)), isOfVoice(true) {}

    // Either the value itself or an index into the voice's block; isOfVoice tells which.
    std::uint8_t value = 0;
    bool isOfVoice = false;
    bool isSent = true;
};
struct VoiceModeSetting {
    Part part;
    PartValue ofNormalVoice;
    PartValue ofDrumVoice;
};
// With a normal voice, for example, PartMode follows the voice's MonoPolyMode, while with a drum
// voice it is 1.
constexpr VoiceModeSetting voiceModeSettings[] = {
    {Part::PartMode,            Voice::MonoPolyMode,        1},
    {Part::VelocityLimitLow,    1,                          1},
    {Part::VelocityLimitHigh,   127,                        127},
    {Part::NoteLimitLow,        0,                          0},
    {Part::NoteLimitHigh,       127,                        127},
    {Part::PitchBendRangeUpper, Voice::PitchBendRangeUpper, Voice::PitchBendRangeUpper},
    {Part::PitchBendRangeLower, Voice::PitchBendRangeLower, Voice::PitchBendRangeLower},
    {Part::VelocitySenseDepth,  64,                         64},
    {Part::VelocitySenseOffset, 64,                         64},
    {Part::Volume,              127,                        127},
    {Part::Detune,              128,                        128},
    {Part::ReverbSend,          Voice::ReverbSend,          Voice::ReverbSend},
    {Part::ChorusSend,          Voice::ChorusSend,          Voice::ChorusSend},
    {Part::DryLevel,            127,                        127},
    {Part::NoteShift,           {},                         64},
    {Part::PortamentoSwitch,    Voice::PortamentoSwitch,    0},
    {Part::PortamentoTime,      Voice::PortamentoTime,      64},
    {Part::PortamentoMode,      Voice::PortamentoMode,      0},
    {Part::OutputSelect,        0,                          127},
    {Part::VoicePanOnOff,       1,                          1},
    {Part::FegSustainLevel,     64,                         64},
};
// clang-format on

Block& partBlock(JobTools& tools, std::uint16_t part) {
    return tools.getMultiModel()->parts.getElement(part)->param8;
}
Block& voiceBlock(JobTools& tools, std::uint16_t part) {
    return tools.getVoiceModel(part)->common.param8;
}

void initPartParameter(JobTools& tools, std::uint16_t part, std::uint8_t voiceType) {
    // A pointer to member picks the column once for all rows. A type other than DrumVoice would
    // get the normal column, but the caller lets only the two known types come here.
    const auto ofVoice = voiceType == VoiceParameterModel::DrumVoice ? &VoiceModeSetting::ofDrumVoice
                                                                     : &VoiceModeSetting::ofNormalVoice;
    auto& block = partBlock(tools, part);
    // Not in the table because it depends on the part: part 3 gets the channel value 3.
    block.pass(Part::ReceiveChannel, static_cast<std::uint8_t>(part));
    for (const auto& setting : voiceModeSettings) {
        const auto& wanted = setting.*ofVoice;
        if (!wanted.isSent) continue;
        block.pass(setting.part,
                   wanted.isOfVoice ? voiceBlock(tools, part).value(wanted.value) : wanted.value);
    }
}

void takeFromVoice(JobTools& tools, std::uint16_t part, std::uint8_t voiceType,
                   std::span<const SharedSetting> settings) {
    auto& block = partBlock(tools, part);
    for (const auto& setting : settings) {
        // A setting the voice can't supply goes back to its default, so nothing of the previous
        // voice stays behind. After a change to a drum voice, FegDepth is at its default.
        if (setting.isOfVoice(voiceType))
            block.write(setting.part, voiceBlock(tools, part).value(setting.voice));
        else
            block.writeDefault(setting.part, false);
    }
}

void resend(JobTools& tools, std::uint16_t part, std::span<const SharedSetting> settings) {
    for (const auto& setting : settings) partBlock(tools, part).resend(setting.part);
}

// A performance has send levels of its own, by which it scales those of its parts.
std::uint8_t sendLevel(JobTools& tools, std::uint16_t part, Part ofPart, std::uint16_t ofMulti) {
    constexpr std::uint8_t HighestLevel = 127;
    const auto level = partBlock(tools, part).value(ofPart);
    if (!tools.isStatePerformance()) return level;
    const auto scale = tools.getMultiModel()->common.param8.value(ofMulti);
    // For a part level of 100 and a performance level of 64 this gives 6400 / 127, rounded down to
    // 50.
    return static_cast<std::uint8_t>(scale * level / HighestLevel);
}

// The voice sounds with the part's sends. They are sent at once, also during a transfer.
void sendPartToVoice(JobTools& tools, std::uint16_t part, bool withPartMode) {
    auto& state = tools.getActionStateTool();
    // The transfer status is taken away for the passes below and put back at the end only if it
    // was set before. A return in between would leave it cleared.
    const bool isTransferring = state.isStatus(ActionStatus_VoiceTransfer);
    state.resetStatus(ActionStatus_VoiceTransfer);
    auto& voice = voiceBlock(tools, part);
    // Needed only where the part has kept its own mode, which the new voice must then follow.
    if (withPartMode) voice.pass(Voice::MonoPolyMode, partBlock(tools, part).value(Part::PartMode));
    voice.pass(Voice::ChorusSend, sendLevel(tools, part, Part::ChorusSend, MultiCommonParam8::ChorusSend));
    voice.pass(Voice::ReverbSend, sendLevel(tools, part, Part::ReverbSend, MultiCommonParam8::ReverbSend));
    if (isTransferring) state.setStatus(ActionStatus_VoiceTransfer);
}

// The part takes from its new voice what it wants.
void copyPartParam(JobTools& tools, std::uint16_t part, std::uint8_t voiceType) {
    auto& block = partBlock(tools, part);
    const bool isFromProgramChange = tools.getGroupIdTool().isGroupId(GroupId_Program);
    // Either switch of the part can ask for the sound settings, but the second counts only during
    // a program change. With the first at 0 and the second at 1, a voice stored under another
    // group id brings just the four playing settings.
    const bool takesSound = block.value(Part::VoiceToArpTypeSwitch) == 1 ||
                            (block.value(Part::ArpTypeToVoiceSwitch) == 1 && isFromProgramChange);
    takeFromVoice(tools, part, voiceType, playingSettings);
    if (takesSound) takeFromVoice(tools, part, voiceType, soundSettings);
    // The part mode has just been taken from the voice, so it isn't passed back.
    sendPartToVoice(tools, part, false);
}

// The part has its values already.
void resendPartParam(JobTools& tools, std::uint16_t part, std::uint8_t voiceType) {
    const bool isNormal = voiceType == VoiceParameterModel::NormalVoice;
    // A normal voice gets six settings resent, a drum voice only the two of pitch bend.
    if (isNormal) resend(tools, part, playingSettings);
    resend(tools, part, pitchBendSettings);
    sendPartToVoice(tools, part, isNormal);
}

// The caller gives the index of the first knob, since voices and parts number their settings
// separately.
void resendKnobs(Block& block, std::uint16_t first) {
    block.announce(first, first + 1);
}

} // namespace

void JobTools::storeTgBulkVoice(std::uint16_t part, std::uint8_t voiceType, PartSettings settings) {
    // The store is tried before the part is compared, so the metronome's voice is sent as well.
    // After a failed store neither the part nor the knobs are touched.
    if (!m_sendTools->storeTgBulkVoice(part, voiceType) || part == VoiceParameterModel::MetronomePart) return;
    const bool isKnown =
        voiceType == VoiceParameterModel::NormalVoice || voiceType == VoiceParameterModel::DrumVoice;
    // The part keeps its settings if the caller asks for it or if the reflect status is set,
    // whichever argument came in.
    const bool isKept = settings == PartSettings::Kept || m_actionState->isStatus(ActionStatus_ReflectMulti);
    // Voice mode is tested first and so wins over kept settings. A voice of an unknown type skips
    // all three ways but still reaches the knobs.
    if (isKnown && isStateVoice())
        initPartParameter(*this, part, voiceType);
    else if (isKnown && isKept)
        resendPartParam(*this, part, voiceType);
    else if (isKnown)
        copyPartParam(*this, part, voiceType);

    // The scope lives until the method returns, so it covers the knobs in both cases below.
    const ActionStatusScope scope(*m_actionState, ActionStatus_ResetControllers);
    // Voice mode announces the knobs of this voice only. Otherwise those of all parts are
    // announced, not just those of the part whose voice is new.
    if (isStateVoice()) return resendKnobs(voiceBlock(*this, part), Voice::AssignableKnob1Value);
    for (std::uint16_t i = 0; i < PartSum; ++i) resendKnobs(partBlock(*this, i), Part::AssignableKnob1Value);
}

void JobTools::storeTgBulkVoice(std::uint16_t part, PartSettings settings) {
    storeTgBulkVoice(part, getVoiceModel(part)->getVoiceType(), settings);
}

void JobTools::copyPartParamToVoice(std::uint16_t part, std::uint8_t voiceType) {
    // Settings that the voice lacks or doesn't use are passed over: a normal voice takes 19 of the
    // 20 rows, a drum voice 12.
    for (const auto& setting : sharedSettings)
        if (setting.isOfVoice(voiceType))
            voiceBlock(*this, part).write(setting.voice, partBlock(*this, part).value(setting.part));
}

} // namespace CMA
