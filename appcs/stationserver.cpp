/*
 * Adapts the general content server to an instrument that also takes in the data of older ones.
 * The conversions here go to one converter, which is told the instrument that the data comes from,
 * and edits of names and waveform numbers go to free functions. File listings and project files
 * are offered to the base class first, and the older kinds are tried only when it has no answer.
 * An older project file is read whole into memory, and its buffer passes to the project that was
 * made from it.
 */
#include "appcs/stationserver.h"

#include "appcs/brevandiprojectfile.h"
#include "appcs/calvenneprojectfile.h"
#include "appcs/contentedits.h"
#include "contsrv/diskfile.h"
#include "contsrv/file.h"
#include "contsrv/utility.h"

#include <algorithm>
#include <cctype>

namespace ContSrv {

namespace {

// Relies on the order of the type values: whatever lies from ContType_OldDrumVoice to
// ContType_OldSampleVoice becomes ContType_Voice, and the rest pass unchanged.
constexpr _ContType currentType(_ContType type) {
    return type >= ContType_OldDrumVoice && type <= ContType_OldSampleVoice ? ContType_Voice : type;
}

// Compared with the last four characters of a path in upper case, so an entry in another case or
// of another length would match nothing.
constexpr std::string_view brevandiExtensions[] = {
    ProjectExtension_BrevandiAll,         ProjectExtension_BrevandiVoice,
    ProjectExtension_BrevandiWaveform,    ProjectExtension_BrevandiArpeggio,
    ProjectExtension_BrevandiPattern,     ProjectExtension_BrevandiSong,
    ProjectExtension_BrevandiVoiceEditor, ProjectExtension_BrevandiRackVoiceEditor};

// Readers know files in memory, and so the reader keeps this one there.
template <typename Reader, typename... More>
std::unique_ptr<ProjectFile> openProject(const char* path, Server* server, std::uint32_t projectId,
                                         std::uint32_t& result, const More&... more) {
    DataFile file(path, OpenMode_Read);
    result = file.getResult();
    auto bytes = result == ContRes_Success ? file.openData() : nullptr;
    if (!bytes) return nullptr;
    // The reader gets a bare pointer and can still report a failure through result, so a file that
    // opened well isn't yet a project.
    auto project = std::make_unique<Reader>(bytes.get(), server, projectId, result, more...);
    // The project must own the bytes before this function returns, or they would be freed while
    // the reader still needs them.
    project->keepBuffer(std::move(bytes));
    return result == ContRes_Success ? std::move(project) : nullptr;
}

} // namespace

StationServer::StationServer(EvtSrv::EventPortManager* manager, const Capacities& capacities,
                             const char* presetRoot, const char* userRoot, bool local,
                             std::uint8_t clavierType)
    : Server(manager, capacities, presetRoot, userRoot, local), m_converter(canUseUserWaveform()) {
    setClavierType(clavierType);
}

// After this body the members are destroyed and virtual calls no longer reach this class, so
// leaving the stop to the base class would be too late for waiting jobs.
StationServer::~StationServer() {
    stop(); // the jobs that wait call this class
}

// The type is mapped here just as in getContentNumberFromFilename(), so that making a name and
// reading its number agree for the old voice types.
std::uint32_t StationServer::createDataFilename(_ContType type, std::uint32_t number, std::string& name) {
    return Server::createDataFilename(currentType(type), number, name);
}

std::uint32_t StationServer::getContentNumberFromFilename(_ContType type, const char* name) {
    return Server::getContentNumberFromFilename(currentType(type), name);
}

std::uint32_t StationServer::convertFromLorvanTovren(_ContType type, Data& from, Data& to) {
    return m_converter.convert(OlderInstrument::LorvanTovren, type, from, to);
}
std::uint32_t StationServer::convertFromCalvenne(_ContType type, Data& from, Data& to) {
    return m_converter.convert(OlderInstrument::Calvenne, type, from, to);
}
std::uint32_t StationServer::convertFromDrayk(_ContType type, Data& from, Data& to) {
    return m_converter.convert(OlderInstrument::Drayk, type, from, to);
}
std::uint32_t StationServer::convertFromBrevandiV100(_ContType type, Data& from, Data& to) {
    return m_converter.convert(OlderInstrument::Brevandi, type, from, to);
}
std::uint32_t StationServer::convertFromBrevandiV110(_ContType type, Data& from, Data& to) {
    return convertFromBrevandiV100(type, from, to);
}
std::uint32_t StationServer::convertFromBrevandiRack(_ContType type, Data& from, Data& to) {
    return m_converter.convert(OlderInstrument::BrevandiRack, type, from, to);
}

std::uint32_t StationServer::exchangeWaveformNumber(Data& voice,
                                                    const std::map<std::uint32_t, std::uint32_t>& waveforms) {
    // With no numbers to exchange the voice stays untouched, and that is a success; a missing name
    // in the functions below answers ContRes_DoNothing instead.
    return waveforms.empty() ? ContRes_Success : exchangeVoiceWaveformNumbers(voice, waveforms);
}
std::uint32_t StationServer::exchangeVoiceName(Data& voice, const char* name) {
    return name ? renameProgram(voice, name) : ContRes_DoNothing;
}
std::uint32_t StationServer::exchangeMultiName(Data& multi, const char* name) {
    return name ? renameProgram(multi, name) : ContRes_DoNothing;
}
bool StationServer::isUserVoiceInPerformance(Data& performance) {
    return hasUserVoiceInMulti(performance);
}

std::uint32_t StationServer::encodeFileListElement(EvtSrv::MemoryHolder& reply, const std::string& directory,
                                                   const char* name) {
    constexpr FileType oldProjects[] = {
        {ProjectExtension_DraykAll, FileKind_All},
        {ProjectExtension_BrevandiAll, FileKind_All},
        {ProjectExtension_DraykVoice, FileKind_Voice},
        {ProjectExtension_BrevandiVoice, FileKind_Voice},
        {ProjectExtension_BrevandiArpeggio, FileKind_Arpeggio},
        {ProjectExtension_DraykVoiceEditor, FileKind_VoiceEditor},
        {ProjectExtension_BrevandiVoiceEditor, FileKind_VoiceEditor},
        {ProjectExtension_BrevandiRackVoiceEditor, FileKind_VoiceEditor},
    };
    const auto result = Server::encodeFileListElement(reply, directory, name);
    // Only ContRes_DoNothing leads on to the older kinds; any other result of the base class, an
    // error too, is final.
    return result == ContRes_DoNothing ? encodeFile(reply, directory, name, oldProjects) : result;
}

std::unique_ptr<ProjectFile> StationServer::createProjectFile(const char* path, std::uint32_t openMode,
                                                              std::uint32_t projectId,
                                                              std::uint32_t& result) {
    auto project = Server::createProjectFile(path, openMode, projectId, result);
    const std::string_view name(path);
    // The length check protects the substr() below: for a shorter name, size() - 4 would wrap
    // round to a huge position.
    if (project || openMode != OpenMode_Read || name.size() < 4) return project;
    std::string extension;
    // The path is passed twice below, as openProject() uses the first itself and hands further
    // arguments to the reader, which otherwise gets only the bytes.
    if (getPairFileExtension(path, extension)) // with its sound in a second file
        return openProject<CalvenneProjectFile>(path, this, projectId, result, path);
    extension = name.substr(name.size() - 4);
    // A path ending in ".x9a" is looked up as ".X9A". The unsigned char matters, as toupper() is
    // undefined for negative values other than EOF.
    std::ranges::transform(extension, extension.begin(), [](unsigned char c) { return std::toupper(c); });
    if (std::ranges::count(brevandiExtensions, extension) > 0)
        return openProject<BrevandiProjectFile>(path, this, projectId, result);
    return nullptr;
}

} // namespace ContSrv
