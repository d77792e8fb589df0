#include "syssrv/evtsrv/carrier.h"

#include "syssrv/evtsrv/memoryholder.h"

#include <limits>

namespace EvtSrv {

namespace {

CarrierManager::event_header_t swapped(CarrierManager::event_header_t header) {
    header.command = MemoryHolder::swapped(header.command);
    for (auto* field :
         {&header.destinationRegId, &header.sourceRegId, &header.dataSize, &header.eventType, &header.behave})
        *field = MemoryHolder::swapped(*field);
    return header;
}

} // namespace

CarrierManager::event_header_t CarrierManager::readHeader(const MemoryHolder& event) {
    event_header_t header;
    std::memcpy(&header, event.getHeaderPointer(), sizeof header);
    return event.isForeign() ? swapped(header) : header;
}

void CarrierManager::writeHeader(MemoryHolder& event, const event_header_t& header) {
    const auto mark = event.getEndian();
    const auto written = event.isForeign() ? swapped(header) : header;
    std::memcpy(event.getHeaderPointer(), &written, sizeof written);
    event.setEndian(mark);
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
