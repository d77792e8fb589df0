#include "bulk-dump-assistant/bda/bulkexecutereditor.h"
#include "base/ydebug.h"
#include "cma/jobs/jobresults.h"
#include "cma/jobtools/jobtools.h"
#include "contsrv/results.h"
#include "contsrv/work.h"

#include <algorithm>

namespace BDA {

namespace {

constexpr std::uint32_t NamesOfBlock = 16;
constexpr std::uint8_t UserBank = 1;

// Number 0 is no user's waveform.
std::uint32_t getWaveName(CMA::JobTools& tools, std::uint8_t block, std::uint32_t field, std::string& name) {
    return tools.getWaveformContentName(block * NamesOfBlock + field + 1, UserBank, name);
}

std::uint32_t getArpName(CMA::JobTools& tools, std::uint8_t block, std::uint32_t field, std::string& name) {
    return tools.getArpeggioContentName(block * NamesOfBlock + field, UserBank, name);
}

std::uint32_t getMultiName(CMA::JobTools& tools, std::uint8_t, std::uint32_t field, std::string& name) {
    const auto result = tools.getWork()->getContentName(ContSrv::ContType_Multi, field, name);
    const bool hasNone = result == ContSrv::ContRes_DoNothing || result == ContSrv::ContRes_EmptyContent;
    return hasNone ? CMA::JOB::Result_Success : result;
}

} // namespace

constexpr EditorNames waveNames{NamesOfBlock,
                                28,
                                "Editor Wave Name",
                                getWaveName,
                                "Editor wave bulk is request only !!!\n",
                                "Wave Name getting error !!!\n",
                                "WaveName is too long !!!\n"};
constexpr EditorNames arpNames{NamesOfBlock,
                               28,
                               "Editor Arp Name",
                               getArpName,
                               "Editor arp bulk is request only !!!\n",
                               "Arp Name getting error !!!\n",
                               "ArpName is too long !!!\n"};
constexpr EditorNames multiNames{128,
                                 20,
                                 "Editor Multi Name",
                                 getMultiName,
                                 "error : multi name bulk is request only !\n",
                                 "error : can't get multi name [ret = %d]\n",
                                 "error : too long multi name [size = %d]\n"};

std::uint32_t BulkExecuterEditorBase::setBulkDumpMessage(std::span<const std::uint8_t> data) {
    if (data.size() != getDataSize()) return refuseLength(data.size(), m_names.label);
    dumpErrorPlace();
    BSTD::YDebug::dumpError("%s", m_names.requestOnly);
    return BDAErr_Error;
}

std::uint32_t BulkExecuterEditorBase::readBlock(std::span<std::uint8_t> data) {
    for (std::uint32_t field = 0; field < m_names.count; ++field) {
        std::string name;
        const auto result = m_names.getName(*m_state.jobTools, getAddress().low, field, name);
        if (result != CMA::JOB::Result_Success || name.size() > m_names.length) {
            dumpErrorPlace();
            if (result != CMA::JOB::Result_Success)
                BSTD::YDebug::dumpError(m_names.notFound, result);
            else
                BSTD::YDebug::dumpError(m_names.tooLong, static_cast<int>(name.size()));
            return BDAErr_Error;
        }
        std::ranges::copy(name, data.begin() + field * m_names.length);
    }
    return BDAInfo_EditorDone;
}

} // namespace BDA
