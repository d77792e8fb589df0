#pragma once

#include "base/doubleendedbytevector.h"

namespace BSTD {

// A byte vector that takes texts, without their terminators.
class SONORAK_TARNBSTD_EXPORT ByteStream : public DoubleEndedByteVector {
public:
    using DoubleEndedByteVector::DoubleEndedByteVector;

    ByteStream& operator=(const char* text);
    ByteStream& operator<<(const char* text);
    ByteStream& operator<<(unsigned char value);

    // For streams that show themselves while one looks for a fault; this one writes nothing.
    virtual void dump(const char* title, std::uint32_t offset, std::uint32_t count) const;
};

// A marked range of a stream. It is stale once the stream has grown, until selectAll() marks it again.
struct SONORAK_TARNBSTD_EXPORT PartOfByteStream {
    explicit PartOfByteStream(ByteStream& stream);
    PartOfByteStream(const PartOfByteStream&) = default;
    PartOfByteStream& operator=(const PartOfByteStream&) = default;
    virtual ~PartOfByteStream() = default;

    virtual void dump(const char* title) const;
    void selectAll();

    ByteStream* stream;
    ByteStream::iterator begin;
    ByteStream::iterator end;
};

} // namespace BSTD
