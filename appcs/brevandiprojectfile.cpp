/*
 * Makes the catalogue and the contents of a Brevandi file fit this instrument. The constructor has
 * the base class read the catalogue, then renumbers the categories in the names of voices and
 * arpeggios. The getEntryList overloads take the sequencer's voices out of what ProjectFile finds,
 * and convert loads one content and passes it to the server's conversion for the file's version.
 */
#include "appcs/brevandiprojectfile.h"

#include "contsrv/server.h"
#include "contsrv/voicenumbers.h"

#include <charconv>

namespace ContSrv {

namespace {

using EntryElement = ProjectFile::EntryElement;

// The instrument got a category in front of this one. Categories are numbered 16 a main category.
constexpr std::uint32_t shiftedVoices = 256, shiftedArpeggios = 272;

// Reads the digits up to the first other character, such as the colon; a name that begins with
// none gives 0.
std::uint32_t codeOf(std::string_view name) {
    std::uint32_t code = 0;
    std::from_chars(name.data(), name.data() + name.size(), code);
    return code;
}

// Keeps what follows the last colon, so two categories in front become one. A name without a colon
// is kept whole.
void setCode(std::string& name, std::uint32_t code) {
    name = std::to_string(code) + ':' + name.substr(name.rfind(':') + 1);
}

// A name may have two categories in front. The first is taken where it is set.
void convertVoiceName(std::string& name) {
    // "260:Lead" becomes "276:Lead". In "300:5:Pad" the first code is not below 256, so the second
    // counts, and the name becomes "5:Pad".
    auto code = codeOf(name);
    if (const auto colon = name.find(':'); code >= shiftedVoices && colon != name.rfind(':'))
        code = codeOf(std::string_view(name).substr(colon + 1));
    setCode(name, code < shiftedVoices ? code : code + 16);
}

void convertArpeggioName(std::string& name) {
    // 271 stays as it is, while 272 becomes 288.
    const auto code = codeOf(name);
    setCode(name, code < shiftedArpeggios ? code : code + 16);
}

std::uint32_t popSequencerVoices(std::uint32_t result, _ContType type, std::vector<EntryElement>& list) {
    if (result == ContRes_Success && type == ContType_Voice)
        std::erase_if(list, [](const auto& voice) { return SequencerVoices.contains(voice.contentNumber); });
    return result;
}

} // namespace

BrevandiProjectFile::BrevandiProjectFile(Data* buffer, Server* server, std::uint32_t projectId,
                                         std::uint32_t& result)
    : OlderProjectFile(buffer, OpenMode_Read, server, projectId, result) {
    // This must happen just once for a catalogue: a second pass would shift the codes by 16 again.
    for (auto& [type, info] : m_catalogue)
        for (auto& entry : info.entries) {
            if (type == ContType_Voice) convertVoiceName(entry.contentName);
            if (type == ContType_Arpeggio) convertArpeggioName(entry.contentName);
        }
}

std::uint32_t BrevandiProjectFile::getEntryList(std::vector<EntryElement>& list, _ContType type,
                                                const std::set<std::uint32_t>& numbers) {
    return popSequencerVoices(ProjectFile::getEntryList(list, type, numbers), type, list);
}

std::uint32_t BrevandiProjectFile::getEntryList(std::vector<EntryElement>& list, _ContType type,
                                                std::uint32_t first, std::uint32_t last) {
    return popSequencerVoices(ProjectFile::getEntryList(list, type, first, last), type, list);
}

std::uint32_t BrevandiProjectFile::getEntryList(std::vector<EntryElement>& list, _ContType type,
                                                std::uint32_t number) {
    return popSequencerVoices(ProjectFile::getEntryList(list, type, number), type, list);
}

std::uint32_t BrevandiProjectFile::convert(_ContType type, const EntryElement& element, Data& to) {
    // openData is told a size but no place, so the place has to be set before it.
    if (const auto result = seekToData(element); result != ContRes_Success) return result;
    // A content without data succeeds and leaves the target as it was.
    if (element.dataSize == 0) return ContRes_Success;
    const auto old = openData(element.dataSize);
    if (!old) return m_result;
    if (type == ContType_Multi)
        if (const auto result = m_server->exchangeMultiName(*old, element.contentName.c_str());
            result != ContRes_Success)
            return result;
    switch (m_version) {
    case 0:
        return m_server->convertFromBrevandiV100(type, *old, to);
    case 1:
        return m_server->convertFromBrevandiV110(type, *old, to);
    case 2:
        return m_server->convertFromBrevandiRack(type, *old, to);
    // From version 3 on, where isOlder() is false, the data is copied unconverted.
    default:
        return m_server->copyData(*old, to);
    }
}

} // namespace ContSrv
