#include "base/bytestream.h"

#include <algorithm>
#include <cstring>

namespace BSTD {

ByteStream& ByteStream::operator=(const char* text) {
    clear();
    return *this << text;
}

ByteStream& ByteStream::operator<<(const char* text) {
    const auto length = static_cast<std::uint32_t>(std::strlen(text));
    resize(size() + length);
    std::copy_n(text, length, end() - length);
    return *this;
}

ByteStream& ByteStream::operator<<(unsigned char value) {
    push_back(value);
    return *this;
}

void ByteStream::dump(const char* title, std::uint32_t offset, std::uint32_t count) const {}

PartOfByteStream::PartOfByteStream(ByteStream& stream)
    : stream(&stream), begin(stream.begin()), end(stream.end()) {}

void PartOfByteStream::dump(const char* title) const {
    stream->dump(title, static_cast<std::uint32_t>(begin - stream->begin()),
                 static_cast<std::uint32_t>(end - begin));
}

void PartOfByteStream::selectAll() {
    *this = PartOfByteStream(*stream);
}

} // namespace BSTD
