// Writes a file of each older kind into a folder, to try the import by hand:
//
//   writeolderfiles [folder]
//
// Their voices are easily told apart: a soft pad, a short plucked bass, a bright lead, a drum kit.

#include "appcs/tests/olderfiles.h"

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace {

using OlderFiles::Contents;
using OlderFiles::Record;

// One sound for voices of both generations. newCategory holds two numbers as first * 16 + second,
// so 9 * 16 + 2 = 146 is taken apart into 9 and 2 again. wave may exceed 255 and needs two bytes
// in each format.
struct Sound {
    const char* name;
    int mainCategory, subCategory; // of the Calvenne generation
    int newCategory;
    int wave, cutoff, attack, release, reverbSend;
};
constexpr Sound sounds[] = {
    {"Soft Pad", 10, 1, 9 * 16 + 2, 300, 90, 100, 100, 90},
    {"Short Bass", 5, 1, 4 * 16, 90, 60, 0, 20, 0},
    {"Bright Lead", 7, 1, 6 * 16, 500, 250, 0, 50, 40},
};

// Both kinds share one layout up to byte 28 of the element. From there Drayk's fields lie one byte
// further on, and the pitch and filter fields two bytes.
Record oldVoice(const Sound& sound, bool isDrayk) {
    // The name is cut to 10 characters, so "Bright Lead" is stored as "Bright Lea".
    auto voice = isDrayk ? OlderFiles::draykVoice(std::string_view(sound.name).substr(0, 10))
                         : OlderFiles::calvenneVoice(std::string_view(sound.name).substr(0, 10));
    voice.put(12, {sound.mainCategory, sound.subCategory}).put(93, {sound.reverbSend}).put(103, {1, 0});
    for (const int offset : {55, 56, 57, 58, 59, 61, 71, 72, 73, 74}) voice.put(offset, {64});
    constexpr int element = 312;
    const int more = isDrayk ? 1 : 0;
    // Numbers above 127 are split into 7-bit halves, the higher first: wave 300 becomes 2 and 44,
    // as 2 * 128 + 44 = 300. The cutoff below is split alike.
    voice.put(element + 3, {sound.wave >> 7, sound.wave & 0x7F}).put(element + 8, {64});
    voice.put(element + 12, {0, 127, 1, 127}).put(element + 19, {127}).put(element + 29 + more, {110});
    voice.put(element + 33 + more, {sound.attack, 64, 64, sound.release, 0, 127, 127, 100});
    const int pitch = element + (isDrayk ? 61 : 59), filter = element + (isDrayk ? 91 : 89);
    voice.put(pitch, {64, 64, 64}).put(filter, {0, sound.cutoff >> 7, sound.cutoff & 0x7F});
    return voice;
}

Record drumKit() {
    auto kit = OlderFiles::drumVoice("Kit");
    kit.put(12, {13, 0});
    // 73 keys with 50 bytes each, from byte 265 on. Each key gets a wave of its own, from 1000 to
    // 1072, again in 7-bit halves: 1000 becomes 7 and 104.
    for (int key = 0; key < 73; ++key) {
        const int record = 265 + 50 * key, wave = 1000 + key;
        kit.put(record, {1, 0, 0, 0, 0, 0, wave >> 7, wave & 0x7F}).put(record + 11, {64});
        kit.put(record + 19, {110}).put(record + 22, {0, 64, 64}).put(record + 28, {127});
        kit.put(record + 31, {64, 64, 64}).put(record + 35, {1, 127});
    }
    return kit;
}

// Adds each sound twice, the second time with " 2" after its name and 0x90000 added to its number.
// The number moves on only after both, so "Short Bass" gets 1 and 0x90001.
Contents oldVoices(bool isDrayk) {
    Contents contents;
    std::uint32_t number = 0;
    for (const auto& sound : sounds) {
        contents.add("NVC", sound.name, number, oldVoice(sound, isDrayk));
        contents.add("NVC", std::string(sound.name) + " 2", 0x90000 + number++, oldVoice(sound, isDrayk));
    }
    return contents.add("DVC", "Kit", 0, drumKit());
}

Contents brevandiVoices() {
    Contents contents;
    std::uint32_t number = 0x3F0800;
    for (const auto& sound : sounds) {
        OlderFiles::BrevandiVoice voice(sound.name);
        // Undoes the packing of newCategory: 146 gives 9 and 2.
        voice.common.put(28, {sound.newCategory / 16, sound.newCategory % 16}).put(63, {sound.reverbSend});
        for (const int offset : {35, 36, 37, 38, 39, 40, 41, 42, 43, 44}) voice.common.put(offset, {64});
        voice.reverb.put(0, {1, 0, 2, 0}).put(44, {64, 64});
        auto& element = voice.elements.front();
        element.put(0, {1}).put(6, {64}).put(11, {0, 127, 1, 127}).put(18, {127}).put(33, {110});
        element.put(37, {sound.attack, 64, 64, 64, sound.release, 0, 127, 127, 100}).put(59, {64, 64, 64});
        // Unlike in the older voices, the cutoff fits in one byte and the wave is stored in 8-bit
        // halves, the lower first: 300 becomes 44 and 1.
        element.put(84, {sound.cutoff}).put(136, {sound.wave & 0xFF, sound.wave >> 8});
        // The list's name has the category in front, as in "146:Soft Pad", while the voice itself
        // keeps the plain name.
        const auto name = std::to_string(sound.newCategory) + ':' + sound.name;
        contents.add("VCE", name, number++, voice.write());
    }
    return contents;
}

Record multi() {
    Record multi(1614);
    for (int part = 0; part < 16; ++part) {
        // 16 parts of 58 bytes from 365 on end just before 1293, where the last value is put. part
        // % 3 runs through 0, 1 and 2, the numbers that oldVoices() gives to its three sounds.
        const int record = 365 + 58 * part;
        multi.put(record, {63, 6, part % 3, part, 1, 1, 127, 0, 127, 66, 62, 64, 64, 100, 64});
        multi.put(record + 19, {0, 0, 127, 64, 64, 64});
        for (int offset = 34; offset < 45; ++offset) multi.put(record + offset, {64});
    }
    return multi.put(1293, {110});
}

// Prints the path even if writing failed; only the result tells.
bool write(const std::filesystem::path& path, const Record& file) {
    std::ofstream stream(path, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
    std::printf("%s\n", path.c_str());
    return stream.good();
}

} // namespace

int main(int count, char** arguments) {
    using namespace OlderFiles;
    const std::filesystem::path folder = count > 1 ? arguments[1] : ".";
    const auto drayk = oldVoices(true), calvenne = oldVoices(false), brevandi = brevandiVoices();
    const std::pair<const char*, Record> files[] = {
        {"drayk.R7E", calvenneFile(drayk)},
        {"drayk.N6E", multiPartFile(drayk, multi())},
        {"calvenne.L7E", calvenneFile(calvenne, Calvenne)},
        {"lorvan.N7A", calvenneFile(calvenne, LorvanTovren)},
        {"brevandi.K0E", brevandiFile(brevandi, Brevandi100)},
        {"brevandi.K0V", brevandiFile(brevandi, Brevandi110)},
        {"rack.K1E", brevandiFile(brevandi, BrevandiRack)},
    };
    bool isDone = true;
    // write() stands before the &&, so the remaining files are written even after one has failed,
    // and the program still ends with 1.
    for (const auto& [name, file] : files) isDone = write(folder / name, file) && isDone;
    return isDone ? 0 : 1;
}
