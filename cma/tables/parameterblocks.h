#pragma once

#include "cma/export.h"
#include "cma/tables/sysexaddress.h"

#include <cstdint>
#include <span>

// Where the instrument has its parameters. They stand in blocks, whose bytes are written down once, in
// cma/tables/layouts/:
//
//   {73, Byte, common, VoiceCommonParam8::PortamentoTime},
//
// This is byte 73 of the block 40 00. A bulk dump has the parameter there, and a parameter change names it by
// 40 00 49, followed by the bytes that the row covers. Rows that cover the same bytes always travel together.
namespace CMA {

// The lists of parameters, and the texts, that blocks are made of. cma/models/parameterlists.h finds them in
// the models.
enum class ParameterList : std::uint8_t {
    System,
    MasterTune,
    SystemMasterEq,
    SystemMasterEffect,
    SystemMasterEffectUnit,
    SystemAudioInput,
    SystemAdInsertionA,
    SystemAdInsertionB,
    MicroTuning,
    MicroTuningName,
    QuickSetup,
    QuickSetupName,
    Sequencer,
    SystemRemote,
    RemoteTemplateName,
    RemoteVstiName,
    RemoteCommon,
    RemoteController,
    RemoteControllerId,
    RemoteControllerName,
    MasterName,
    MasterCommon,
    MasterZone,
    MultiName,
    MultiCommon,
    MasterEq,
    MasterEffect,
    MasterEffectUnit,
    AudioInput,
    AdInsertionA,
    AdInsertionB,
    InsertionSwitches, // of all parts and the A/D input in one number, where bit p is that of part p
    Part,
    PartVoice,
    PartEq,
    Reverb,
    ReverbUnit,
    Chorus,
    ChorusUnit,
    Arpeggio,
    ArpeggioTempo,
    ArpeggioPart,
    ArpeggioPartTypes,
    VoiceName,
    VoiceCommon,
    VoiceElement, // or key
    VoiceElementWave,
    VoiceInsertion,
    VoiceInsertionA,
    VoiceInsertionB,
    VoiceVocoder,
    VoiceAudition,
    VoiceAuditionPhrase,
};
inline constexpr std::size_t ParameterListSum = 53;

// The programs and settings that blocks belong to.
enum class Program : std::uint8_t { System, Remote, Master, Performance, Multi, NormalVoice, DrumVoice };
inline constexpr std::size_t ProgramSum = 7;

constexpr bool isVoice(Program program) {
    return program >= Program::NormalVoice;
}

// The bytes make up a number, the highest first, with the lowest bits of each. The value takes some of its
// bits, or all.
struct Encoding {
    std::uint8_t bytes;
    std::uint8_t bitsOfByte = 7;
    std::uint8_t first = 0;
    std::uint8_t width = 32;

    constexpr bool isText() const { return width == 0; }
    constexpr std::uint32_t valueIn(std::span<const std::uint8_t> data) const {
        std::uint32_t number = 0;
        for (const auto byte : data) number = number << bitsOfByte | (byte & mask(bitsOfByte));
        return number >> first & mask(width);
    }
    // Adds the value to the bytes that it stands in.
    constexpr void put(std::uint32_t value, std::span<std::uint8_t> data) const {
        auto number = (value & mask(width)) << first;
        for (auto i = data.size(); i-- > 0; number >>= bitsOfByte)
            data[i] |= static_cast<std::uint8_t>(number & mask(bitsOfByte));
    }

private:
    static constexpr std::uint32_t mask(std::uint8_t bits) {
        return static_cast<std::uint32_t>((std::uint64_t{1} << bits) - 1);
    }
};
inline constexpr Encoding Byte{1};
inline constexpr Encoding Split7{2};
inline constexpr Encoding Split28{4};
inline constexpr Encoding Split4{2, 4};
inline constexpr Encoding FourNibbles{4, 4};
inline constexpr Encoding LowNibble{1, 7, 0, 4};
inline constexpr Encoding HighNibble{1, 7, 4, 3};
inline constexpr Encoding HighOf2{2, 7, 7, 7};
inline constexpr Encoding LowOf2{2, 7, 0, 7};
constexpr Encoding bit(std::uint8_t number) {
    return {1, 7, number, 1};
}
constexpr Encoding bitOf2(std::uint8_t number) { // the first byte is empty
    return {2, 7, number, 1};
}
constexpr Encoding text(std::uint8_t length) { // in parameter changes, each character is a parameter
    return {length, 7, 0, 0};
}

// Most parameters travel in dumps, and in parameter changes both ways. One that is NotSent when it changes
// does the rest.
enum class Travels : std::uint8_t { Always, InDumps, InChanges, NotSent };

struct BlockField {
    std::uint8_t byte;
    Encoding encoding;
    ParameterList list;
    std::uint16_t parameter = 0;
    std::uint8_t count = 1; // of parameters that follow each other in the list and in the block
    Travels travels = Travels::Always;

    constexpr std::uint32_t size() const { return std::uint32_t{encoding.bytes} * count; }
};
using BlockFields = std::span<const BlockField>;

// A block, or several that are alike: their addresses differ in the middle byte, which counts on.
struct ParameterBlock {
    Program program;
    std::uint8_t high;
    std::uint8_t mid;
    std::uint8_t sum;
    std::uint8_t size;
    BlockFields fields;
    const char* label;          // in messages for developers
    std::uint8_t dumpSum = sum; // the first so many of them travel in dumps
};

// Those of a program stand in the order in which they are sent.
SONORAK_TARNCMA_EXPORT std::span<const ParameterBlock> parameterBlocks();

// Where a parameter stands: the block is null where the program doesn't have it.
struct ParameterPlace {
    // In the block of this number.
    SysExAddress address(std::uint8_t number) const {
        return {block->high, static_cast<std::uint8_t>(block->mid + (block->sum > 1 ? number : 0)), byte};
    }

    const ParameterBlock* block = nullptr;
    const BlockField* field = nullptr;
    std::uint8_t byte = 0;
};
SONORAK_TARNCMA_EXPORT ParameterPlace findParameter(Program program, ParameterList list,
                                                    std::uint16_t parameter);

// What an address stands for; the number is that of the block among those that are alike.
SONORAK_TARNCMA_EXPORT ParameterPlace findAddress(SysExAddress address, std::uint8_t& number);

// The rows that cover the same bytes as this one, itself included.
SONORAK_TARNCMA_EXPORT BlockFields sharedFields(const ParameterBlock& block, const BlockField& field);

} // namespace CMA
