#include "appcs/stationserver.h"
#include "contsrv/utility.h"

namespace ContSrv {

namespace {

constexpr _ContType currentType(_ContType type) {
    return type >= ContType_OldDrumVoice && type <= ContType_OldSampleVoice ? ContType_Voice : type;
}

} // namespace

StationServer::StationServer(EvtSrv::EventPortManager* manager, const Capacities& capacities,
                             const char* presetRoot, const char* userRoot, bool local,
                             std::uint8_t clavierType)
    : Server(manager, capacities, presetRoot, userRoot, local), m_converter(canUseUserWaveform()) {
    setClavierType(clavierType);
}

StationServer::~StationServer() {
    stop(); // the jobs that wait call this class
}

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

std::uint32_t StationServer::exchangeWaveformNumber(Data&,
                                                    const std::map<std::uint32_t, std::uint32_t>& waveforms) {
    return waveforms.empty() ? ContRes_Success : ContRes_DoNothing;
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
    return result == ContRes_DoNothing ? encodeFile(reply, directory, name, oldProjects) : result;
}

} // namespace ContSrv
