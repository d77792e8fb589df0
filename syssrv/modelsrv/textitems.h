#pragma once

#include "syssrv/modelsrv/modelpart.h"

#include <type_traits>

namespace ModelSrv {

// Skips the one delimiter that the item before left.
inline void skipDelimiter(std::istream& stream) {
    if (stream.peek() == delmtr) stream.get();
}

// Reads a text up to its delimiter, which stays for the next item.
inline std::string readTextItem(std::istream& stream) {
    skipDelimiter(stream);
    std::string text;
    while (stream.peek() != delmtr && stream.peek() != std::istream::traits_type::eof())
        text += static_cast<char>(stream.get());
    return text;
}

// Bytes are numbers too, not characters.
template <typename T>
void writeNumberItem(std::ostream& stream, T value) {
    stream << +value << delmtr;
}

template <typename T>
std::uint32_t readNumberItem(std::istream& stream, T& value) {
    std::conditional_t<sizeof(T) == 1, std::uint16_t, T> number;
    if (!(stream >> number)) return ModelRes_UnknownError;
    value = static_cast<T>(number);
    return ModelRes_Success;
}

} // namespace ModelSrv
