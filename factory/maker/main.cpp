/*
 * Builds what the instrument holds from the start and leaves it in the given folder as three
 * files: an archive of presets, an archive of the user area and a bare list of voice numbers for
 * the arpeggios. The voices come first, then makeArpeggios writes into them, and only then may
 * programs be made, because ProgramMaker reads the arpeggio fields of a voice. Voices and
 * templates are stored one by one while their catalogue grows beside them, and the catalogue
 * follows into the same archive. A failure travels as an exception up to main.
 */
#include "contsrv/configuration.h"
#include "contsrv/interface.h"
#include "factory/invented/templates.h"
#include "factory/maker/arpeggios.h"
#include "factory/maker/programs.h"
#include "factory/maker/waves.h"

#include <cstdio>
#include <exception>
#include <fstream>
#include <iostream>

namespace Factory {

namespace {

// A file of files, as the library reads it.
class Archive {
public:
    explicit Archive(const std::string& path) : m_stream(path, std::ios::binary) {
        // If the file could not be opened, failbit is already set and this call throws at once, so
        // a missing folder ends in the handler of main.
        m_stream.exceptions(std::ios::badbit | std::ios::failbit);
    }

    void add(const std::string& path, const std::vector<std::uint8_t>& bytes) {
        // An entry is the length of the path, the length of the content, then the path and the
        // content themselves without any terminator. Both lengths come first, so a reader can skip
        // an entry.
        write(path.size());
        write(bytes.size());
        m_stream << path;
        m_stream.write(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    }
    void add(const std::string& path, std::vector<ContSrv::_ContentInfo> catalogue) {
        // The library writes the catalogue to a file under this path, and its bytes are read back
        // from there. The temporary Configuration is gone at the end of the statement, before the
        // same path is opened for reading.
        ContSrv::Configuration(path, ContSrv::OpenMode_Write).setContentInfo(std::move(catalogue));
        ContSrv::File file(path, ContSrv::OpenMode_Read);
        std::vector<std::uint8_t> bytes(ContSrv::File::filesize(path));
        file.fread(bytes.data(), 1, static_cast<std::uint32_t>(bytes.size()));
        add(path, bytes);
    }

private:
    void write(std::size_t number) {
        // Four bytes, the highest first: 0x0102 is written as 00 00 01 02.
        for (int shift = 24; shift >= 0; shift -= 8) m_stream.put(static_cast<char>(number >> shift));
    }

    std::ofstream m_stream;
};

std::string fileName(const char* pattern, std::uint32_t number) {
    // With the end mark there is room for 31 characters. 0x3F0800 gives "3F0800-Voice.vce", which
    // has 16.
    char name[32];
    std::snprintf(name, sizeof name, pattern, number);
    return name;
}

ContSrv::_ContentInfo recordOf(const Voice& voice, const std::string& fileName) {
    return makeRecord(voice.number, voice.main, voice.sub, voice.name, fileName);
}

void makePresets(const std::string& folder, ProgramMaker& maker, const Voices& voices,
                 const Arpeggios& arpeggios) {
    Archive archive(folder + "/presets");
    const std::string contents = "Preset/contents/";
    std::vector<ContSrv::_ContentInfo> catalogue;
    archive.add(contents + "arpeggio.cfg", arpeggios.records);
    for (std::uint32_t i = 0; i < std::size(invented::templates); ++i) {
        const auto& plan = invented::templates[i];
        catalogue.push_back({i, std::string(plan.name), fileName("%03u-Template.mlt", i), 0, {}});
        // The record goes into the catalogue first, so that its file name and the path in the
        // archive are one and the same.
        archive.add(contents + "inittemplate/" + catalogue.back().fileName,
                    maker.makeMulti(plan, i, voices.presets));
    }
    archive.add(contents + "inittemplate.cfg", std::move(catalogue));
    // A vector that was moved from may still hold something, so it is emptied before the voices go
    // in.
    catalogue.clear();
    for (const auto& voice : voices.presets) {
        catalogue.push_back(recordOf(voice, voice.name));
        archive.add(contents + "voice/" + voice.name, maker.makeVoice(voice));
    }
    archive.add(contents + "voice.cfg", std::move(catalogue));
    archive.add(contents + "waveform.cfg", makeWaveforms());
}

void makeUserArea(const std::string& folder, ProgramMaker& maker, const Voices& voices) {
    Archive archive(folder + "/userarea");
    const std::string contents = "UserTemplate/contents/current/";
    std::vector<ContSrv::_ContentInfo> catalogue;
    for (const auto& voice : voices.users) {
        catalogue.push_back(recordOf(voice, fileName("%06X-Voice.vce", voice.number)));
        archive.add(contents + "voice/" + catalogue.back().fileName, maker.makeVoice(voice));
    }
    archive.add(contents + "voice.cfg", std::move(catalogue));
}

void makeArpeggioVoices(const std::string& folder, const Arpeggios& arpeggios) {
    std::ofstream stream(folder + "/arpeggiovoices", std::ios::binary);
    // Three bytes for each arpeggio, the highest first, so entry n starts at byte 3 * n. 0x3F0007
    // becomes 3F 00 07.
    for (const auto number : arpeggios.voices)
        for (int shift = 16; shift >= 0; shift -= 8) stream.put(static_cast<char>(number >> shift));
}

void make(const std::string& folder) {
    ProgramMaker maker;
    auto voices = makeVoices();
    const auto arpeggios = makeArpeggios(voices);
    makePresets(folder, maker, voices, arpeggios);
    makeUserArea(folder, maker, voices);
    makeArpeggioVoices(folder, arpeggios);
}

} // namespace
} // namespace Factory

// Writes what the instrument has from the start into a folder.
int main(int argc, char** argv) {
    if (argc != 2) {
        std::cerr << "Usage: sonorak-factory FOLDER\n";
        return 2;
    }
    try {
        Factory::make(argv[1]);
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
    return 0;
}
