#pragma once

#include "contsrv/genericwavefile.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ContSrv {

// One kind of chunk, as it is written before anything is set. A body may have room for what is only written
// at times. That of the image ends where the samples begin.
struct ChunkFormat {
    std::string_view id;
    std::uint32_t size;
    std::span<const std::uint8_t> body;
};

// A number in the body of a chunk.
struct ChunkField {
    std::string_view chunkId;
    std::uint32_t offset;
    std::uint32_t width;
};

struct RiffFormat {
    std::string_view headerId;
    std::string_view formType;
    std::string_view imageChunkId;
    Endian::Type endian;
    std::span<const ChunkFormat> chunks; // in the order of a written file

    ChunkField channels;
    ChunkField bitsPerSample;
    ChunkField centerNote;
    ChunkField detune; // in cents
    ChunkField gain;   // in dB
    ChunkField noteLow;
    ChunkField noteHigh;
    ChunkField velocityLow;
    ChunkField velocityHigh;
    ChunkField loopStart; // both in frames
    ChunkField loopEnd;
};

// A sample file that is made of chunks:
//
//   identifier, u32 size of what follows, form type, then for each chunk: identifier, u32 size, body
//
// Identifiers have four letters. A format tells its chunks by a table. It skips others, and takes the first
// of each kind. What is damaged or missing hides only what stands behind it.
class SONORAK_TARNCONTSRV_EXPORT RiffWaveFile : public GenericWaveFile {
public:
    std::uint32_t getImageSize() override;
    bool needsLoopTail() override;
    std::uint32_t getImageSizeInMemory() override;
    // 16 bits, mono or stereo.
    bool isLoadableFormat() override;
    Endian::Type getEndian() override { return m_format.endian; }
    // Ends a file whose image was not written to its end.
    std::uint32_t finalize() override;

    std::uint8_t getNoteLow() override;
    std::uint8_t getNoteHigh() override;
    std::uint8_t getVelocityLow() override;
    std::uint8_t getVelocityHigh() override;
    std::uint8_t getVolume() override;
    std::uint8_t getCenterNote() override;
    std::uint8_t getFineTune() override;
    std::uint16_t getSampleBlockCount() override;
    std::uint16_t getBitsPerSample() override;
    std::uint32_t getLoopStartPoint() override;
    std::uint32_t getLoopEndPoint() override;

    void setNoteLow(std::uint8_t note) override;
    void setNoteHigh(std::uint8_t note) override;
    void setVelocityLow(std::uint8_t velocity) override;
    void setVelocityHigh(std::uint8_t velocity) override;
    void setVolume(std::uint8_t volume) override;
    void setCenterNote(std::uint8_t note) override;
    void setFineTune(std::uint8_t tune) override;
    void setSampleBlockCount(std::uint16_t count) override;
    void setBitsPerSample(std::uint16_t bits) override;
    void setLoopStartPoint(std::uint32_t frame) override;
    void setLoopEndPoint(std::uint32_t frame) override;
    void setSampleLength(std::uint32_t frames) override;

    std::uint32_t readDataBeforeImage() override;
    std::uint32_t writeDataBeforeImage() override;
    // Every chunk of the format must have been set.
    std::uint32_t writeDataAfterImage() override;

protected:
    struct Chunk {
        std::uint32_t size; // as the file tells it
        std::vector<std::uint8_t> body;
    };

    // The format outlives the file.
    RiffWaveFile(std::string path, std::uint32_t openMode, std::uint32_t projectId, const RiffFormat& format);

    const Chunk* findChunk(std::string_view id) const;
    Chunk& provideChunk(std::string_view id);
    // A chunk that isn't there answers as a new one would.
    std::uint32_t get(ChunkField field) const;
    std::int32_t getSigned(ChunkField field) const;
    void set(ChunkField field, std::uint32_t value);

    // Whether the file tells where a loop is.
    virtual bool hasLoopPoints() const = 0;

private:
    void parse();
    bool parseChunk();
    bool skipPadding();
    std::uint32_t writeChunks(bool untilImage);
    const ChunkFormat* findFormat(std::string_view id) const;

    const RiffFormat& m_format;
    std::map<std::string_view, Chunk> m_chunks;
    std::int32_t m_imagePosition = -1; // of the first sample
};

} // namespace ContSrv
