#include "syssrv/evtsrv/carrier.h"

#include "syssrv/evtsrv/memoryholder.h"

#include <limits>

namespace EvtSrv {

CarrierManager::event_header_t CarrierManager::inMarkedOrder(event_header_t header) {
    if (header.endian != MemoryHolder::Endian_Big) return header;
    header.command = MemoryHolder::swapped(header.command);
    for (auto* field :
         {&header.destinationRegId, &header.sourceRegId, &header.dataSize, &header.eventType, &header.behave})
        *field = MemoryHolder::swapped(*field);
    return header;
}

CarrierManager::event_header_t CarrierManager::readHeader(const MemoryHolder& event) {
    event_header_t header;
    std::memcpy(&header, event.getHeaderPointer(), sizeof header);
    return inMarkedOrder(header);
}

void CarrierManager::writeHeader(MemoryHolder& event, const event_header_t& header) {
    auto written = header;
    written.endian = event.getEndian();
    written = inMarkedOrder(written);
    std::memcpy(event.getHeaderPointer(), &written, sizeof written);
}

std::uint32_t CarrierManager::readEvent(std::uint32_t source, MemoryHolder& holder) {
    auto result = readData(source, holder.getHeaderPointer(), MemoryHolder::HeaderSize);
    if (result != EvtRes_Success) return result;

    const auto dataSize = readHeader(holder).dataSize;
    if (dataSize == 0) return EvtRes_Success;
    if (dataSize > std::numeric_limits<std::int32_t>::max() / 2) return EvtRes_UnknownError;

    auto* payload = holder.getCurrentPointer(dataSize);
    result = readData(source, payload, static_cast<int>(dataSize));
    holder.rewind();
    return result;
}

} // namespace EvtSrv
