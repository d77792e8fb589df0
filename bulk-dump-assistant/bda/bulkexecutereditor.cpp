/*
 * Sends the names of waveforms, arpeggios and multis in fields of fixed length, and refuses blocks
 * that come in. One class does this for the three types, and the constants here supply the numbers
 * and the error texts. A block is sent whole or not at all: one name that can't be read or doesn't
 * fit ends it with an error.
 */
#include "bulk-dump-assistant/bda/bulkexecutereditor.h"
#include "base/ydebug.h"
#include "contsrv/results.h"
#include "contsrv/work.h"

#include <algorithm>
#include <string>

namespace BDA {

// The header declares these constants as extern, which gives them external linkage although they
// are constexpr. A block holds 16 * 28 = 448 bytes.
constexpr EditorNames waveNames{ContSrv::ContType_Waveform,
                                1, // number 0 is no user's waveform
                                16,
                                28,
                                "Editor Wave Name",
                                "Editor wave bulk is request only !!!\n",
                                "Wave Name getting error !!!\n",
                                "WaveName is too long !!!\n"};
constexpr EditorNames arpNames{ContSrv::ContType_Arpeggio,
                               0,
                               16,
                               28,
                               "Editor Arp Name",
                               "Editor arp bulk is request only !!!\n",
                               "Arp Name getting error !!!\n",
                               "ArpName is too long !!!\n"};
constexpr EditorNames multiNames{ContSrv::ContType_Multi,
                                 0,
                                 128,
                                 20,
                                 "Editor Multi Name",
                                 "error : multi name bulk is request only !\n",
                                 "error : can't get multi name [ret = %d]\n",
                                 "error : too long multi name [size = %d]\n"};

// A block of the right length is refused too; the length just decides which error is reported.
std::uint32_t BulkExecuterEditor::setBulkDumpMessage(const BulkPlace& place,
                                                     std::span<const std::uint8_t> data) {
    if (data.size() != getDataSize()) return refuseLength(data.size(), m_names.label);
    dumpErrorPlace();
    BSTD::YDebug::dumpError("%s", m_names.requestOnly);
    return BDAErr_Error;
}

std::uint32_t BulkExecuterEditor::readBlock(const BulkPlace& place, std::span<std::uint8_t> data) {
    // The low byte counts blocks. For waveforms, low byte 2 starts at number 1 + 2 * 16 = 33.
    const auto first = m_names.first + place.address.low * m_names.count;
    for (std::uint32_t field = 0; field < m_names.count; ++field) {
        std::string name; // stays empty where the store has no such number
        const auto result = m_state.work->getContentName(m_names.type, first + field, name);
        // An empty content is no error: its name stays empty and its field is sent as zeros.
        const bool isFound = result == ContSrv::ContRes_Success || result == ContSrv::ContRes_DoNothing ||
                             result == ContSrv::ContRes_EmptyContent;
        if (!isFound || name.size() > m_names.length) {
            dumpErrorPlace();
            if (isFound)
                BSTD::YDebug::dumpError(m_names.tooLong, static_cast<int>(name.size()));
            else
                BSTD::YDebug::dumpError(m_names.notFound, result);
            return BDAErr_Error;
        }
        // The data is all 0 beforehand, so a shorter name is padded with zeros. A name as long as
        // the field fills it and has no zero behind it.
        std::ranges::copy(name, data.begin() + field * m_names.length);
    }
    return BDAInfo_EditorDone;
}

} // namespace BDA
