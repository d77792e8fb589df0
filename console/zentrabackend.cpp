/*
 * Sets up and takes down the server, models, job client and bulk assistant around one event port
 * manager, under its lock. What the models send passes through the bridge, which writes it to MIDI
 * or drops it.
 */
#include "console/zentrabackend.h"

#include "cma/models/coremodel.h"
#include "cma/updaters/sysexmessagebuffer.h"
#include "console/zentraimemapi.h"
#include "contsrv/file.h"

void CEditorSendMessage::sendMIDICommonMessage(EvtSrv::MemoryHolder& message, std::uint16_t) {
    // Out of step, a message still passes while somebody holds the ready flag, as isReady() is
    // false then. With the flag free it is dropped.
    if (!m_memAPI.isSynchronised() && m_memAPI.isReady()) return;
    const auto bytes = CMA::SysExMessageBuffer::messageOf(message);
    m_memAPI.MAPI_writeMIDI(bytes.data(), static_cast<int>(bytes.size()));
}

ZentraBackEnd::ZentraBackEnd(ZentraIMemAPI& memAPI, const std::string& presetRoot,
                             const std::string& userRoot)
    : userRoot(userRoot), messageBridge(memAPI) {
    constexpr bool OnlyInThisProcess = true;
    constexpr bool OwnsBridge = false;
    // Documents hold voices of other multis, which must not take the places of those of the edited one.
    auto capacities = ContSrv::instrumentCapacities;
    capacities.mixingVoices = 16 * capacities.multis;
    const std::lock_guard lock(manager);
    server.emplace(&manager, capacities, presetRoot.c_str(), userRoot.c_str(), OnlyInThisProcess,
                   ContSrv::ClavierType_88);
    instrument.emplace(&manager, CMA::instrumentModelSpec, &messageBridge, nullptr, nullptr, nullptr,
                       OwnsBridge);
    jobs.emplace(&manager, nullptr);
    bulk.emplace(manager, *instrument, memAPI);
}

ZentraBackEnd::~ZentraBackEnd() {
    server->stop();
    const std::lock_guard lock(manager);
    // In reverse order of construction: the bulk assistant was built on the instrument, so it goes
    // first.
    bulk.reset();
    jobs.reset();
    instrument.reset();
    server.reset();
}

QByteArray readWholeFile(const std::string& path) {
    ContSrv::File file(path, ContSrv::OpenMode_Read);
    if (file.getResult() != ContSrv::ContRes_Success) return {};
    QByteArray bytes(static_cast<qsizetype>(ContSrv::File::filesize(path)), '\0');
    // Items are one byte long, so the result counts bytes: if 90 of 100 can be read, 90 stay.
    bytes.resize(file.fread(bytes.data(), 1, static_cast<std::uint32_t>(bytes.size())));
    return bytes;
}
