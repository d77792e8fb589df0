#pragma once

#include "contsrv/file.h"

#include <array>
#include <cstdint>
#include <memory>

namespace ContSrv {

// A waveform: up to 256 keybanks, each telling which samples sound over a range of keys and velocities.
// Unlike other contents, its numbers are little-endian:
//
//   u16 count of keybanks, u16 number of the pitch offset table, then 68 bytes for each keybank
//
// Operations on a keybank that isn't there, or on a full table, answer ContRes_DoNothing. Where the cursor
// stands after an operation is not defined.
class SONORAK_TARNCONTSRV_EXPORT WaveformData : public Data {
public:
    // In the order of the file. Unnamed fields are kept as they are.
    struct Keybank {
        std::uint8_t noteLow = 0;
        std::uint8_t noteHigh = 0;
        std::uint8_t velocityLow = 0;
        std::uint8_t velocityHigh = 0;
        std::uint8_t volume = 0;
        std::uint8_t pan = 0;
        std::uint8_t flags = 0;
        std::uint8_t reserved7 = 0;
        std::uint8_t centerNote = 0;
        std::uint8_t coarseTune = 0;
        std::uint8_t fineTune = 0;
        std::uint8_t sampleBlockCount = 0;
        std::array<std::uint8_t, 3> reserved12{};
        std::uint8_t loopType = 0;
        std::array<std::uint8_t, 16> reserved16{};
        std::uint32_t sampleRate = 0;
        std::uint32_t reserved36 = 0;
        std::uint32_t loopStartPoint = 0;
        std::uint32_t loopEndPoint = 0;
        std::uint32_t sampleLength = 0;
        std::array<std::uint32_t, 2> waveAddresses{};
        std::array<std::uint32_t, 2> waveIds{};
    };

    static constexpr std::uint16_t MaxOfKeybankSum = 256;

    // An empty waveform.
    WaveformData() : WaveformData(OpenMode_Write, 1000) {}
    // As Data, but what would be empty is an empty waveform.
    WaveformData(std::uint32_t openMode, std::uint32_t size);

    std::uint16_t getKeybankSum() const;
    std::uint16_t getFreeKeybankSum() const;
    std::uint16_t getPitchOffsetTableNumber() const;
    std::uint32_t setPitchOffsetTableNumber(std::uint16_t number);

    std::uint32_t getKeybank(Keybank& keybank, std::uint16_t index) const;
    std::uint32_t setKeybank(const Keybank& keybank, std::uint16_t index);
    std::uint32_t addKeybank(const Keybank& keybank) { return insertKeybank(keybank, getKeybankSum()); }
    std::uint32_t insertKeybank(const Keybank& keybank, std::uint16_t index);
    std::uint32_t removeKeybank(std::uint16_t index);

private:
    std::uint32_t findKeybank(std::uint16_t index) const;
    std::uint16_t getCommon(std::uint32_t offset) const;
    std::uint32_t setCommon(std::uint32_t offset, std::uint16_t value);
};

class SONORAK_TARNCONTSRV_EXPORT WaveformFile : public DataFile {
public:
    using DataFile::DataFile;

    // As openData() and closeData().
    std::unique_ptr<WaveformData> openWaveformData() { return openBuffer<WaveformData>(); }
    std::uint32_t closeWaveformData(std::unique_ptr<WaveformData> data) { return closeData(std::move(data)); }
};

} // namespace ContSrv
