// The last bytes of a Drayk's multi part editor file are its multi, a byte for each parameter:
//
//      0  common settings, with those of the one arpeggio
//    242  master equaliser
//    365  16 parts of 58 bytes
//   1293  volume
//
// Numbers above 127 have two bytes of 7 bits, high first. What lies between has no place in this instrument.

#include "console/draykmultipart.h"

#include "appcs/olderarpeggios.h"
#include "cma/assistant/assistant.h"
#include "cma/models/multiparametermodel.h"
#include "cma/tables/elements.h"
#include "console/invented/draykvoices.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"

#include <algorithm>

namespace {

// The exact length is the only sign by which such a file is recognised.
constexpr qsizetype fileSize = 524750;
constexpr qsizetype multiSize = 1614;
// Offsets count from the start of the multi, which is byte 523136 of the file, and not from the
// start of the file.
constexpr int masterEq = 242, parts = 365, partSize = 58, volume = 1293;

// The parameter has the byte at an offset, or two bytes from there on.
struct Place {
    ParameterAddress parameter;
    int offset;
    // Other than 1 or 2 has no meaning: write takes 2 as a number of two bytes and anything else
    // as a single byte.
    int bytes = 1;
};

// These offsets count from the start of the multi, as there is one arpeggio for all parts. Byte
// 22, the switch, and byte 32, the quantize value, are missing because they need more than a copy;
// partOfArpeggio and decodeArpeggio read them.
constexpr Place arpeggio[] = {
    {kArpeggioPartParam8::kMidiOutSwitch, 17},
    {kArpeggioPartParam8::kMidiOutChannel, 18},
    {kArpeggioPartParam8::kHold, 23},
    {kArpeggioPartParam8::kUnitMultiply, 24},
    {kArpeggioPartParam8::kNoteLimitLow, 25},
    {kArpeggioPartParam8::kNoteLimitHigh, 26},
    {kArpeggioPartParam8::kVelocityLimitLow, 27},
    {kArpeggioPartParam8::kVelocityLimitHigh, 28},
    {kArpeggioPartParam8::kKeyMode, 29},
    {kArpeggioPartParam8::kVelocityMode, 30},
    {kArpeggioPartParam8::kChangeTiming, 31},
    {kArpeggioPartParam8::kQuantizeStrength, 33},
    {kArpeggioPartParam8::kVelocityRate, 34, 2},
    {kArpeggioPartParam8::kGateTimeRate, 36, 2},
    {kArpeggioPartParam8::kSwing, 38, 2},
};

// Written from top to bottom. In the equaliser each band takes four bytes, gain, frequency, Q and
// shape, so band 2 starts at masterEq + 4; bands 3 and 4 have no shape to take over.
constexpr Place common[] = {
    {kSystemParam8::kAssign1ControlNumber, 88},
    {kSystemParam8::kAssign2ControlNumber, 89},
    {kSystemParam8::kBcControlNumber, 90},
    {kSystemParam8::kFc1ControlNumber, 92},
    {kSystemParam8::kFc2ControlNumber, 91},
    {kSystemParam8::kRbControlNumber, 94},
    {kMultiCommonParam8::kAnalogInsertionConnectType, 95},
    // Shapes first: they decide how low a frequency may be.
    {kMultiMasterEqParam8::kEqShape1, masterEq + 3},
    {kMultiMasterEqParam8::kEqShape2, masterEq + 7},
    {kMultiMasterEqParam8::kEqShape5, masterEq + 19},
    {kMultiMasterEqParam8::kEqGain1, masterEq + 0},
    {kMultiMasterEqParam8::kEqFrequency1, masterEq + 1},
    {kMultiMasterEqParam8::kEqQ1, masterEq + 2},
    {kMultiMasterEqParam8::kEqGain2, masterEq + 4},
    {kMultiMasterEqParam8::kEqFrequency2, masterEq + 5},
    {kMultiMasterEqParam8::kEqQ2, masterEq + 6},
    {kMultiMasterEqParam8::kEqGain3, masterEq + 8},
    {kMultiMasterEqParam8::kEqFrequency3, masterEq + 9},
    {kMultiMasterEqParam8::kEqQ3, masterEq + 10},
    {kMultiMasterEqParam8::kEqGain4, masterEq + 12},
    {kMultiMasterEqParam8::kEqFrequency4, masterEq + 13},
    {kMultiMasterEqParam8::kEqQ4, masterEq + 14},
    {kMultiMasterEqParam8::kEqGain5, masterEq + 16},
    {kMultiMasterEqParam8::kEqFrequency5, masterEq + 17},
    {kMultiMasterEqParam8::kEqQ5, masterEq + 18},
};

// These offsets count from the start of a part: the volume of part 2, counted from 0, is byte 365
// + 2 * 58 + 13 = 494. The voice, channel and detune, bytes 0 to 3, 16 and 17, are converted in
// decodePart.
constexpr Place ofPart[] = {
    {kMultiPartParam8::kPartMode, 4},
    {kMultiPartParam8::kVelocityLimitLow, 5},
    {kMultiPartParam8::kVelocityLimitHigh, 6},
    {kMultiPartParam8::kNoteLimitLow, 7},
    {kMultiPartParam8::kNoteLimitHigh, 8},
    {kMultiPartParam8::kPitchBendRangeUpper, 9},
    {kMultiPartParam8::kPitchBendRangeLower, 10},
    {kMultiPartParam8::kVelocitySenseDepth, 11},
    {kMultiPartParam8::kVelocitySenseOffset, 12},
    {kMultiPartParam8::kVolume, 13},
    {kMultiPartParam8::kPan, 14},
    {kMultiPartParam8::kReverbSend, 18},
    {kMultiPartParam8::kChorusSend, 19},
    {kMultiPartParam8::kDryLevel, 21},
    {kMultiPartParam8::kNoteShift, 22},
    {kMultiPartParam8::kFilterCutoffFrequency, 23},
    {kMultiPartParam8::kFilterResonanceWidth, 24},
    {kMultiPartParam8::kPortamentoSwitch, 26},
    {kMultiPartParam8::kPortamentoTime, 27},
    {kMultiPartParam8::kPortamentoMode, 28},
    {kMultiPartParam8::kAegSustainLevel, 34},
    {kMultiPartParam8::kAegAttackTime, 35},
    {kMultiPartParam8::kVoicePanOnOff, 36},
    {kMultiPartParam8::kAegDecayTime, 37},
    {kMultiPartParam8::kAegReleaseTime, 38},
    {kMultiPartParam8::kFegSustainLevel, 39},
    {kMultiPartParam8::kFegAttackTime, 40},
    {kMultiPartParam8::kFegDecayTime, 42},
    {kMultiPartParam8::kFegReleaseTime, 43},
    {kMultiPartParam8::kFegDepth, 44},
    {kMultiPartEqParam8::kEqLowFrequency, 46, 2},
    {kMultiPartEqParam8::kEqLowGain, 48},
    {kMultiPartEqParam8::kEqMidFrequency, 50, 2},
    {kMultiPartEqParam8::kEqMidGain, 52},
    {kMultiPartEqParam8::kEqMidResonance, 53},
    {kMultiPartEqParam8::kEqHighFrequency, 54, 2},
    {kMultiPartEqParam8::kEqHighGain, 56},
};

// Which controllers a part receives: a bit each.
struct Bit {
    ParameterAddress parameter;
    int offset;
    // Counted from the lowest bit, 0 to 6, since byte() drops the highest.
    int bit;
};
constexpr Bit receives[] = {
    {kMultiPartParam8::kReceiveControlChange, 31, 2},
    {kMultiPartParam8::kReceiveBankSelect, 31, 3},
    {kMultiPartParam8::kReceiveProgramChange, 31, 4},
    {kMultiPartParam8::kReceiveAt, 31, 5},
    {kMultiPartParam8::kReceivePb, 31, 6},
    {kMultiPartParam8::kReceiveVolumeExpression, 32, 0},
    {kMultiPartParam8::kReceivePan, 32, 1},
    {kMultiPartParam8::kReceiveSustainSostenute, 32, 3},
    {kMultiPartParam8::kReceiveMw, 32, 5},
    {kMultiPartParam8::kReceiveFc2, 33, 0},
    {kMultiPartParam8::kReceiveFs, 33, 1},
    {kMultiPartParam8::kReceiveFc1, 33, 2},
    {kMultiPartParam8::kReceiveBc, 33, 3},
    {kMultiPartParam8::kReceiveAssignableKnob1, 33, 4},
    {kMultiPartParam8::kReceiveAssignableKnob2, 33, 5},
    {kMultiPartParam8::kReceiveRb, 33, 6},
};

struct Voice {
    int msb, lsb, program;
};

// The voice of this instrument for one of the Drayk. Its user banks are the first two here.
Voice voiceFor(Voice voice) {
    // Bank numbers of the Drayk, as they stand in the second byte of a part.
    constexpr int normalPresets = 4, drumPresets = 32, userBank1 = 6, userBank2 = 7;
    // Banks outside number 63 are passed on as they are.
    if (voice.msb != 63) return voice;
    // User bank 6 becomes 8 and 7 becomes 9, with the same program.
    if (voice.lsb == userBank1 || voice.lsb == userBank2) return {63, voice.lsb + 2, voice.program};
    // The first 64 drum programs all become the first drum preset. Those from 64 on fall through
    // to the next line and stay unchanged.
    if (voice.lsb == drumPresets && voice.program < 64) return {63, drumPresets, 0};
    // Also guards the table below, which is only asked for banks 0 to 3.
    if (voice.lsb >= normalPresets) return voice;
    // The table gives a number that runs through all banks: 300 is bank 2, program 44.
    const int number = invented::draykVoices[voice.lsb][voice.program];
    return {63, number / 128, number % 128};
}

// Only has a view of the multi, so the file's bytes have to outlive it. loadDraykMulti uses it
// within a single expression for that reason.
class Decoder {
public:
    Decoder(ZentraIMemAPI& memAPI, QByteArrayView multi) : m_memAPI(memAPI), m_multi(multi) {}

    void decode() {
        // With the arpeggio off, or played by no part, nothing of it is written and the edited
        // settings stay as they were.
        if (const int part = partOfArpeggio(); part >= 0) decodeArpeggio(part);
        write(common, 0, 0);
        decodeCommon();
        for (int part = 0; part < ZentraIMemAPI::partCount; ++part) decodePart(part);
        // Comes last, when decodeCommon has written the gains of the multi and decodePart the
        // equaliser of every part.
        m_memAPI.assistant()->giveMultiEqToParts();
    }

private:
    // Leaves 7 bits, so the result is 0 to 127 whatever the file has, and no signed char can turn
    // negative.
    int byte(int offset) const { return m_multi[offset] & 0x7F; }
    // Bytes 1 and 72 give 128 + 72 = 200.
    int number(int offset) const { return byte(offset) << 7 | byte(offset + 1); }
    bool bit(int offset, int number) const { return byte(offset) >> number & 1; }

    // The start moves through the bytes and the index selects the part of the parameter. They are
    // separate because the arpeggio has its bytes at the front of the multi but goes to any part.
    // The order of the table is the order of writing.
    void write(std::span<const Place> places, int start, int index) {
        for (const auto& [parameter, offset, bytes] : places)
            m_memAPI.set(parameter.at(index), bytes == 2 ? number(start + offset) : byte(start + offset));
    }

    // The last part that plays it; -1 when it is off.
    int partOfArpeggio() const {
        if (byte(22) == 0) return -1;
        // Bit 1 of byte 31 of a part tells that it plays the arpeggio. If no part has it, the loop
        // runs down to -1, which is the same answer as for off.
        int part = ZentraIMemAPI::partCount - 1;
        while (part >= 0 && !bit(parts + part * partSize + 31, 1)) --part;
        return part;
    }

    void decodeArpeggio(int part) {
        // The switch of the multi and that of the part are both set, since only a part that plays
        // comes here.
        m_memAPI.set(kArpeggioCommonParam8::kSwitch, 1);
        m_memAPI.set(kArpeggioPartParam8::kSwitch.at(part), 1);
        write(arpeggio, 0, part);
        // The values of this instrument start one higher: 0 in the file becomes 1.
        m_memAPI.set(kArpeggioPartParam8::kQuantizeValue.at(part), byte(32) + 1);
        const auto* bytes = reinterpret_cast<const std::uint8_t*>(m_multi.data());
        // Gets the whole multi and finds the places of the types itself.
        const auto [types, used] =
            ContSrv::olderArpeggiosIn({bytes, static_cast<std::size_t>(m_multi.size())});
        constexpr ParameterAddress typePlaces[] = {
            kArpeggioPartParam16::kAssignTypeSf1, kArpeggioPartParam16::kAssignTypeSf2,
            kArpeggioPartParam16::kAssignTypeSf3, kArpeggioPartParam16::kAssignTypeSf4,
            kArpeggioPartParam16::kAssignTypeSf5};
        // Runs over the types found, so there may be no more of them than the five places above.
        for (std::size_t i = 0; i < types.size(); ++i) m_memAPI.set(typePlaces[i].at(part), types[i]);
        m_memAPI.set(kArpeggioCommonParam8::kIndex, used);
    }

    // The equaliser and the volume of the whole multi have no address of their own.
    void decodeCommon() {
        // A reference into the model itself: these writes go past m_memAPI.set, unlike the others
        // of this class.
        auto& block = m_memAPI.assistant()->instrument()->getMultiModel()->common.param8;
        using namespace CMA::MultiCommonParam8;
        constexpr std::pair<std::uint16_t, int> places[] = {
            {EqLowGain, 65}, {EqMidGain, 66}, {EqHighGain, 68}, {Volume, volume}};
        for (const auto& [index, offset] : places)
            block.write(index, static_cast<std::uint8_t>(byte(offset)));
        // Seven parts to a byte, from the last one down.
        for (int part = 0; part < ZentraIMemAPI::partCount; ++part)
            m_memAPI.set(kMultiPartParam8::kInsertionSwitch.at(part), bit(99 - part / 7, part % 7));
        // The 16 parts take bytes 99 down to 97; part 9, for example, is bit 2 of byte 98. The
        // audio input follows in the byte below.
        m_memAPI.set(kMultiAudioInputPartParam8::kInsertionSwitch, bit(96, 5));
    }

    void decodePart(int part) {
        // The last part starts at 1235 and ends just before the volume at 1293.
        const int start = parts + part * partSize;
        const Voice voice = voiceFor({byte(start), byte(start + 1), byte(start + 2)});
        m_memAPI.set(kMultiPartVoice::kBankSelectMsb.at(part), voice.msb);
        m_memAPI.set(kMultiPartVoice::kBankSelectLsb.at(part), voice.lsb);
        m_memAPI.set(kMultiPartVoice::kProgramNumber.at(part), voice.program);
        constexpr int off = 16;
        // Anything above 16 counts as off too, so no number beyond it gets through.
        m_memAPI.set(kMultiPartParam8::kReceiveChannel.at(part), std::min(byte(start + 3), off));
        // Two halves of 4 bits, not 7 as elsewhere: bytes 8 and 3 give 131. The mask cuts what a
        // larger first byte would add above 8 bits.
        m_memAPI.set(kMultiPartParam8::kDetune.at(part), (byte(start + 16) << 4 | byte(start + 17)) & 0xFF);
        // The file's own choice of outputs isn't taken over; every part gets the first one.
        m_memAPI.set(kMultiPartParam8::kOutputSelect.at(part), 0);
        write(ofPart, start, part);
        for (const auto& [parameter, offset, number] : receives)
            m_memAPI.set(parameter.at(part), bit(start + offset, number));
    }

    ZentraIMemAPI& m_memAPI;
    const QByteArrayView m_multi;
};

} // namespace

// Looks at nothing but the length, so the content of a file that passes may still be anything.
bool isDraykMulti(const QByteArray& file) {
    return file.size() == fileSize;
}

bool loadDraykMulti(ZentraIMemAPI& memAPI, const QByteArray& file) {
    if (!isDraykMulti(file)) return false;
    // The length is known by now, so the view is complete. The highest offset that the class reads
    // itself is 1293, well within its 1614 bytes.
    Decoder(memAPI, QByteArrayView(file).last(multiSize)).decode();
    return true;
}
