#pragma once

#include "contsrv/diskfile.h"
#include "contsrv/file.h"
#include "contsrv/results.h"

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

namespace ContSrv {

struct SONORAK_TARNCONTSRV_EXPORT Endian {
    enum Type : std::uint32_t { Big = 0, Little = 1 };

    // Turns the bytes of each value around. Values have 1, 2 or 4 bytes; others answer ContRes_DoNothing.
    static std::uint32_t reverse(void* buffer, std::uint32_t width, std::uint32_t count);
};

// A sample file of any format: what it tells of its sound, and how the sound is to be played. Lengths and
// loop points count frames. The answers here are those of a format that knows nothing.
//
// The sound itself, the image, is moved in blocks:
//
//   reading                                writing
//   WavFile file(path, OpenMode_Read, id)  WavFile file(path, OpenMode_Write, id)
//   getResult() and isLoadableFormat()     set the format, then everything else, and the length at last
//   initImageReadWrite()                   initImageReadWrite()
//   readImage() until it gives no bytes    writeImage() until it takes no bytes
class SONORAK_TARNCONTSRV_EXPORT GenericWaveFile : public DataFile {
public:
    enum LoopType : std::uint32_t {
        LoopType_Forward = 0,
        LoopType_None = 1,
        LoopType_ForwardBackward = 2,
    };

    static constexpr std::uint32_t SampleLength_Max = 0x30000000;

    GenericWaveFile(std::string path, std::uint32_t openMode, std::uint32_t projectId)
        : DataFile(std::move(path), openMode), m_projectId(projectId) {}

    // The load or save that the file belongs to.
    std::uint32_t getProjectId() const { return m_projectId; }

    // Where the file is while it isn't used. Null for one that is in the content store only.
    const DiskFile* getDiskFile() const { return m_diskFile.get(); }
    void keepDiskFile(std::unique_ptr<DiskFile> diskFile) { m_diskFile = std::move(diskFile); }

    virtual std::uint32_t getImageSize() { return 0; } // in bytes
    virtual bool needsLoopTail() { return false; }
    // With the samples that the instrument needs behind a loop.
    virtual std::uint32_t getImageSizeInMemory() { return getImageSize(); }
    virtual bool isLoadableFormat() { return true; }
    virtual std::uint32_t finalize() { return ContRes_Success; }

    virtual std::uint8_t getNoteLow() { return 0; }
    virtual std::uint8_t getNoteHigh() { return 127; }
    virtual std::uint8_t getVelocityLow() { return 0; }
    virtual std::uint8_t getVelocityHigh() { return 127; }
    virtual std::uint8_t getVolume() { return 127; }
    virtual std::uint8_t getPan() { return 64; }
    virtual std::uint8_t getCenterNote() { return 60; }
    virtual std::uint8_t getCoarseTune() { return 64; }
    virtual std::uint8_t getFineTune() { return 64; }
    virtual std::uint16_t getSampleBlockCount() { return 0; } // channels
    virtual std::uint16_t getBitsPerSample() { return 0; }
    virtual std::uint32_t getSampleRate() { return 0; }
    virtual LoopType getLoopType() { return LoopType_None; }
    virtual std::uint32_t getLoopStartPoint() { return 0; }
    virtual std::uint32_t getLoopEndPoint() { return getSampleLength(); }
    virtual std::uint32_t getSampleLength() { return 0; }

    virtual void setNoteLow(std::uint8_t note) {}
    virtual void setNoteHigh(std::uint8_t note) {}
    virtual void setVelocityLow(std::uint8_t velocity) {}
    virtual void setVelocityHigh(std::uint8_t velocity) {}
    virtual void setVolume(std::uint8_t volume) {}
    virtual void setPan(std::uint8_t pan) {}
    virtual void setCenterNote(std::uint8_t note) {}
    virtual void setCoarseTune(std::uint8_t tune) {}
    virtual void setFineTune(std::uint8_t tune) {}
    virtual void setSampleBlockCount(std::uint16_t count) {}
    virtual void setBitsPerSample(std::uint16_t bits) {}
    virtual void setSampleRate(std::uint32_t rate) {}
    virtual void setLoopType(LoopType type) {}
    virtual void setLoopStartPoint(std::uint32_t frame) {}
    virtual void setLoopEndPoint(std::uint32_t frame) {}
    // The format is set before the length.
    virtual void setSampleLength(std::uint32_t frames) {}

    virtual Endian::Type getEndian() { return Endian::Big; }

    // What surrounds the image in the file.
    virtual std::uint32_t readDataBeforeImage() { return ContRes_Success; }
    virtual std::uint32_t writeDataBeforeImage() { return ContRes_Success; }
    virtual std::uint32_t writeDataAfterImage() { return ContRes_Success; }

    // Comes before the first block.
    void initImageReadWrite() { m_remaining = getImageSize(); }
    std::uint32_t getReadWriteRemainSize() const { return m_remaining; }
    std::uint32_t getCurrentPosition() { return getImageSize() - m_remaining; }
    std::uint32_t getImageBufferSize(std::uint32_t frames) {
        return getBitsPerSample() / 8u * getSampleBlockCount() * frames;
    }

    // Move a block of whole samples, no more than remain. `size` counts bytes: those wanted, then those
    // moved. The buffer holds samples in the given order; writing the other one turns the buffer around.
    std::uint32_t readImage(void* buffer, std::uint32_t& size, Endian::Type order);
    std::uint32_t writeImage(void* buffer, std::uint32_t& size, Endian::Type order);

    // To read from any frame on: go there, then read with readImageForPlay.
    std::uint32_t seekImage(std::uint32_t frames);
    std::uint32_t readImageForPlay(void* buffer, std::uint32_t& size, Endian::Type order);

protected:
    // Ends the image where it is, and answers how much was still to come.
    std::uint32_t endImage() { return std::exchange(m_remaining, 0); }

private:
    std::uint32_t getImageOneSampleSize() { return getBitsPerSample() / 8u; }
    bool isFirstImage() { return m_remaining == getImageSize(); }
    std::uint32_t takeWholeSamples(std::uint32_t& size);

    std::uint32_t m_projectId;
    std::unique_ptr<DiskFile> m_diskFile;
    std::uint32_t m_remaining = 0;
};

} // namespace ContSrv
