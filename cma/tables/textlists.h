#pragma once

#include "cma/tables/displaytexts.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <string_view>

// The text lists that many tables share, counted from the raw value 0. All are written while the program is
// compiled.
namespace CMA::texts {

// Writes one text of a list. A text that is too long for it doesn't compile.
class Writer {
public:
    constexpr Writer(char* at, std::size_t width) : m_at(at), m_end(at + width - 1) {}

    constexpr Writer& operator<<(char character) {
        if (m_at == m_end) throw "too long";
        *m_at++ = character;
        return *this;
    }
    constexpr Writer& operator<<(std::string_view text) {
        for (char character : text) *this << character;
        return *this;
    }

    constexpr Writer& number(int value, int digits = 1) {
        if (value < 0) *this << '-';
        const int size = value < 0 ? -value : value;
        if (size >= 10 || digits > 1) number(size / 10, digits - 1);
        return *this << static_cast<char>('0' + size % 10);
    }
    constexpr Writer& signedNumber(int value) {
        if (value >= 0) *this << '+';
        return number(value);
    }

    // A size given in tenths (places 1), hundredths (2) or thousandths (3): 105, 1 is "10.5".
    constexpr Writer& decimal(int size, int places) {
        int unit = 1;
        for (int i = 0; i < places; ++i) unit *= 10;
        number(size / unit) << '.';
        return number(size % unit, places);
    }
    constexpr Writer& signedDecimal(int value, int places) {
        *this << (value < 0 ? '-' : '+');
        return decimal(value < 0 ? -value : value, places);
    }

private:
    char* m_at;
    char* m_end;
};

// A list whose texts follow a rule: write(writer, raw value).
template <std::size_t Count, std::size_t Width, class Write>
constexpr TextBlock<Count, Width> list(std::uint16_t zero, Write write) {
    TextBlock<Count, Width> block;
    block.zero = zero;
    for (std::size_t i = 0; i < Count; ++i) {
        Writer writer(block.chars + i * Width, Width);
        write(writer, static_cast<int>(i));
    }
    return block;
}

// The number that a value stands for on the straight lines between marks, rounded.
struct Mark {
    int value;
    int number;
};
template <std::size_t Count>
constexpr int between(const Mark (&marks)[Count], int value) {
    const Mark* mark = marks;
    while (mark[1].value < value) ++mark;
    const int steps = mark[1].value - mark[0].value;
    const int sum = mark[0].number * steps + (value - mark[0].value) * (mark[1].number - mark[0].number);
    return (sum + (sum < 0 ? -steps / 2 : steps / 2)) / steps;
}

// A list of words.
template <std::size_t... Widths>
constexpr TextBlock<sizeof...(Widths), std::max({Widths...})> words(const char (&... texts)[Widths]) {
    const std::string_view all[] = {texts...};
    return list<sizeof...(Widths), std::max({Widths...})>(
        0, [&](Writer& writer, int value) { writer << all[value]; });
}

// One list behind the other.
template <std::size_t... Counts, std::size_t... Widths>
constexpr auto join(const TextBlock<Counts, Widths>&... blocks) {
    TextBlock<(Counts + ...), std::max({Widths...})> joined;
    char* at = joined.chars;
    const auto append = [&]<std::size_t Count, std::size_t Width>(const TextBlock<Count, Width>& block) {
        for (std::size_t i = 0; i < Count; ++i, at += std::max({Widths...}))
            std::copy_n(block.chars + i * Width, Width, at);
    };
    (append(blocks), ...);
    return joined;
}

// A scale written out, ten numbers a row from the raw value `first` on, each shown with the unit behind it.
template <std::size_t Count, std::size_t Width>
constexpr TextBlock<Count, Width> scale(int first, std::string_view unit, std::string_view numbers) {
    const auto next = [&] {
        numbers.remove_prefix(std::min(numbers.find_first_not_of(" \n"), numbers.size()));
        const std::string_view number = numbers.substr(0, numbers.find_first_of(" \n"));
        numbers.remove_prefix(number.size());
        return number;
    };
    const auto block = list<Count, Width>(0, [&](Writer& writer, int value) {
        if (value < first) return;
        const std::string_view number = next();
        if (number.empty()) throw "too few numbers";
        writer << number << unit;
    });
    if (!next().empty()) throw "too many numbers";
    return block;
}

// Plain numbers, with leading zeros when they are to have more digits.
template <std::size_t Count>
constexpr TextBlock<Count, 5> numbers(int first, int digits = 1) {
    return list<Count, 5>(0, [&](Writer& writer, int value) { writer.number(first + value, digits); });
}

inline constexpr auto offOn = words("off", "on");

// What the knobs and sliders of the panel do, and other words that stand in several tables.
inline constexpr auto knobFunctions = words("tone", "EG", "EQ", "Effect", "A/D Input");
inline constexpr auto sliderFunctions = words("Volume", "Pan", "Chorus", "Reverb");
inline constexpr auto switchModes = words("momentary", "latch");
inline constexpr auto resetModes = words("hold", "reset");
inline constexpr auto playModes = words("mono", "poly");
inline constexpr auto portamentoModes = words("fingered", "fulltime");
inline constexpr auto keyboardHalves = words("both", "lower", "upper");
inline constexpr auto insertionConnections = words("parallel", "ins A \\ B", "ins B \\ A", "vocoder");

// -64 to +63 around the raw value 64, and the same with units.
inline constexpr auto signed64 =
    list<128, 4>(64, [](Writer& writer, int value) { writer.signedNumber(value - 64); });
inline constexpr auto semitones =
    list<128, 8>(64, [](Writer& writer, int value) { writer.signedNumber(value - 64) << "semi"; });
inline constexpr auto cents =
    list<128, 8>(64, [](Writer& writer, int value) { writer.signedNumber(value - 64) << "cent"; });
inline constexpr auto decibels =
    list<128, 6>(64, [](Writer& writer, int value) { writer.signedNumber(value - 64) << "dB"; });

// Steps of 0.375 dB, rounded to two decimals: 32 "-12.00dB", 33 "-11.63dB", 96 "+12.00dB".
inline constexpr auto fineDecibels = list<128, 9>(64, [](Writer& writer, int value) {
    const int thousandths = (value - 64) * 375;
    writer.signedDecimal((thousandths + (value < 64 ? -5 : 5)) / 10, 2) << "dB";
});

// -128 to +127 around the raw value 128, and the same with units.
inline constexpr auto signed128 =
    list<256, 5>(128, [](Writer& writer, int value) { writer.signedNumber(value - 128); });
inline constexpr auto signedPercent =
    list<256, 6>(128, [](Writer& writer, int value) { writer.signedNumber(value - 128) << '%'; });
inline constexpr auto detuneHertz =
    list<256, 8>(128, [](Writer& writer, int value) { writer.signedDecimal(value - 128, 1) << "Hz"; });

inline constexpr auto percent =
    list<201, 5>(0, [](Writer& writer, int value) { writer.number(value) << '%'; });

inline constexpr auto pan = list<128, 4>(64, [](Writer& writer, int value) {
    if (value < 64) writer << 'L';
    if (value > 64) writer << 'R';
    if (value == 64)
        writer << 'C';
    else
        writer.number(value < 64 ? 64 - value : value - 64);
});

inline constexpr auto noteNames = words("C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B");

// 0 "C -2", 1 "C#-2", 60 "C  3", 127 "G  8".
inline constexpr auto notes = list<128, 5>(0, [](Writer& writer, int value) {
    const std::string_view name = DisplayTexts(noteNames).at(value % 12);
    const int octave = value / 12 - 2;
    writer << name << (name.size() > 1 ? "" : " ") << (octave < 0 ? "" : " ");
    writer.number(octave);
});

// 0.0, 0.1, 0.2 and on.
inline constexpr auto tenths = list<128, 5>(0, [](Writer& writer, int value) { writer.decimal(value, 1); });

// The frequencies of effects and of the master EQ, which writes those from 10 kHz on without a decimal.
inline constexpr auto frequencies = scale<61, 8>(0, "Hz", R"(
       20    22    25    28    32    36    40    45    50    56
       63    70    80    90   100   110   125   140   160   180
      200   225   250   280   315   355   400   450   500   560
      630   700   800   900  1.0k  1.1k  1.2k  1.4k  1.6k  1.8k
     2.0k  2.2k  2.5k  2.8k  3.2k  3.6k  4.0k  4.5k  5.0k  5.6k
     6.3k  7.0k  8.0k  9.0k 10.0k 11.0k 12.0k 14.0k 16.0k 18.0k
    20.0k
)");
inline constexpr auto masterEqFrequencies = list<59, 7>(0, [](Writer& writer, int value) {
    constexpr int from10kHz[] = {10, 11, 12, 14, 16};
    if (value < 54)
        writer << DisplayTexts(frequencies).at(value);
    else
        writer.number(from10kHz[value - 54]) << "kHz";
});

// The audio-input parts have one mode left.
inline constexpr auto audioInputModes = words("", "", "L+R mono");

// The outputs in the order in which parameters offer them. Only the A/D input goes into the vocoder.
inline constexpr std::uint8_t outputValues[] = {0, 8, 64, 65, 112};
inline constexpr auto outputs = words("L&R", "asL&R", "asL", "asR", "vocoder");

inline constexpr auto programNumbers = numbers<128>(1, 3);
inline constexpr auto channels = numbers<16>(1);
inline constexpr std::uint8_t channelOrOffValues[] = {0, 1,  2,  3,  4,  5,  6,  7,  8,
                                                      9, 10, 11, 12, 13, 14, 15, 127};
inline constexpr auto channelsOrOff = join(channels, words("off"));
inline constexpr auto offOrNumber = join(words("off"), numbers<127>(1));

} // namespace CMA::texts
