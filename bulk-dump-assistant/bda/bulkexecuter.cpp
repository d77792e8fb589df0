/*
 * Builds one bulk dump message: writeBulkHeader lays out the frame and room for the data,
 * readBlock fills that room, and writeBulkFooter closes it with the check sum.
 */
#include "bulk-dump-assistant/bda/bulkexecuter.h"
#include "base/ydebug.h"
#include "bulk-dump-assistant/bda/utilities.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/deviceidmanagementtool.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/messages.h"

namespace BDA {

std::uint32_t BulkExecuter::getBulkDumpMessage(const BulkPlace& place, std::vector<BulkMessage>& messages) {
    // Drops whatever the vector held. After an error the unfinished message stays in it, so
    // callers must look at the result.
    messages.assign(1, {});
    auto& message = messages.front();
    if (const auto result = writeBulkHeader(message, place.address, m_dataSize); isError(result))
        return result;
    // The span is taken only after the header has sized the message, as growing it could move the
    // bytes.
    const auto result = readBlock(place, std::span(message).subspan(BulkDump_Data, m_dataSize));
    if (isError(result)) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("Bulk create Error !!!\n");
        return result;
    }
    writeBulkFooter(message);
    return 0;
}

std::uint32_t BulkExecuter::refuseLength(std::size_t length, const char* label, const char* format) const {
    dumpErrorPlace();
    BSTD::YDebug::dumpError(format, label, m_dataSize, static_cast<unsigned>(length));
    return BDAErr_InvalidLength;
}

// The size goes out as two 7-bit bytes, the higher first: 200 becomes 1 and 72.
std::uint32_t BulkExecuter::writeBulkHeader(BulkMessage& message, Address address, std::uint32_t size) const {
    std::uint8_t device;
    if (Utility::getDeviceNumber(*m_state.jobTools, device) == CMA::DeviceIdManagementTool::Off)
        return BDAErr_Error;
    message.reserve(size + BulkDump_Frame);
    message = {0xF0,
               CMA::MakerId,
               CMA::statusByte(CMA::MessageKind::BulkDump, device),
               0x7F,
               0x0D,
               static_cast<std::uint8_t>(size >> 7),
               static_cast<std::uint8_t>(size & 0x7F),
               address.high,
               address.mid,
               address.low};
    // The added bytes are 0, as moveToData expects.
    message.resize(BulkDump_Data + size);
    return 0;
}

void BulkExecuter::writeBulkFooter(BulkMessage& message) {
    // A data byte with its highest bit set would end the message.
    for (auto& byte : std::span(message).subspan(BulkDump_Data)) byte &= 0x7F;
    // The 0 holds the place of the check sum, which is calculated over the complete, already
    // masked message.
    message.insert(message.end(), {0, 0xF7});
    message[message.size() - 2] = Utility::calcCheckSum(message);
}

} // namespace BDA
