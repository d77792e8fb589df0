/*
 * Keeps a text in a fixed field of N bytes, padded with zeros. Two helpers carry the format:
 * store() cuts, pads and terminates, and textOf() finds the end again, so the binary form, the
 * text form, the updaters and the server calls agree on it.
 */
#pragma once

#include "syssrv/modelsrv/modelleaf.h"

#include <array>

namespace ModelSrv {

// A text of at most N - 1 characters.
template <std::uint32_t N>
class SONORAK_TARNSYSSRV_EXPORT ModelLeafString : public ModelUpdateManager<ModelPart, char*> {
    using Base = ModelUpdateManager<ModelPart, char*>;

public:
    using Base::Base;

    std::uint32_t getMemorySize(std::uint16_t) override { return N; }
    std::uint32_t encode(MemoryHolder& holder, const void* value, std::uint16_t) override {
        holder.writeText(textOf(value));
        return ModelRes_Success;
    }
    std::uint32_t decode(MemoryHolder& holder, void* value, std::uint16_t) override {
        store(holder.readText(), value);
        return ModelRes_Success;
    }
    // The length goes first, so the text itself may contain the delimiter.
    std::uint32_t toString(std::ostringstream& stream, const void* value, std::uint16_t) override {
        const auto text = textOf(value);
        stream << text.size() << delmtr << text << delmtr;
        return ModelRes_Success;
    }
    std::uint32_t fromString(std::istringstream& stream, void* value, std::uint16_t) override {
        std::uint32_t length = 0;
        // Without a length, value stays untouched.
        if (!(stream >> length)) return ModelRes_UnknownError;
        skipDelimiter(stream);
        std::string text;
        // Characters beyond the field are read but not kept, so that the next item starts in the
        // right place. With N = 4, a length of 6 and "abcdef", "abc" is kept and all six are
        // consumed. A stream that ends early gives a shorter text.
        for (; length > 0 && stream.peek() != std::istream::traits_type::eof(); --length) {
            const auto character = static_cast<char>(stream.get());
            if (text.size() < N - 1) text += character;
        }
        store(text, value);
        return ModelRes_Success;
    }
    // Characters have no byte order, so only the size is reported.
    std::uint32_t invert(void*, std::uint16_t) override { return N; }
    std::uint32_t update(const void* value, std::uint16_t) override {
        std::array<char, N> text;
        store(textOf(value), text.data());
        Base::forEachUpdater([&](ModelUpdater<char*>& updater) { runUpdater(updater, text.data()); });
        return ModelRes_Success;
    }
    std::uint32_t execUpdater(ModelUpdater<char*>* updater, const void* value, std::uint16_t) override {
        runUpdater(*updater, static_cast<const char*>(value));
        return ModelRes_Success;
    }

    // Keeps what fits of a longer text.
    std::uint32_t setString(const char* text, bool force) {
        // Needs no initial content, as store() fills all N bytes. Text must not be null.
        std::array<char, N> value;
        store(text, value.data());
        return Base::setToServer(value.data(), ModelPartIndex_All, Base::getRoot(), force);
    }
    std::string getString() {
        // Zeroed, so a read that delivers nothing gives an empty text.
        std::array<char, N> value{};
        Base::getFromServer(value.data(), ModelPartIndex_All, Base::getRoot(), false);
        return std::string(textOf(value.data()));
    }

private:
    void runUpdater(ModelUpdater<char*>& updater, const char* text) {
        updater.update(this, text, ModelPartIndex_All);
    }

    static std::string_view textOf(const void* value) {
        const auto* text = static_cast<const char*>(value);
        // The last byte isn't searched: a field without a zero gives N - 1 characters. The view
        // points into value and lives no longer than it.
        return {text, static_cast<std::size_t>(std::find(text, text + N - 1, '\0') - text)};
    }
    static void store(std::string_view text, void* value) {
        // Without a zero, find() gives npos and N - 1 decides: with N = 8, "temperature" becomes
        // "tempera".
        text = text.substr(0, std::min<std::size_t>(text.find('\0'), N - 1));
        // Clears the field before copying, so text must not lie inside value.
        std::memset(value, 0, N);
        std::memcpy(value, text.data(), text.size());
    }
};

} // namespace ModelSrv
