#include "syssrv/evtsrv/carrier.h"

#include "syssrv/evtsrv/memoryholder.h"

#include <cstddef>
#include <limits>

namespace EvtSrv {

std::uint32_t CarrierManager::readEvent(std::uint32_t source, MemoryHolder& holder) {
    auto result = readData(source, holder.getHeaderPointer(), MemoryHolder::HeaderSize);
    if (result != EvtRes_Success) return result;

    std::uint32_t dataSize;
    std::memcpy(&dataSize, holder.getHeaderPointer() + offsetof(event_header_t, dataSize), sizeof dataSize);
    if (holder.isForeign()) dataSize = MemoryHolder::swapped(dataSize);
    if (dataSize == 0) return EvtRes_Success;
    if (dataSize > std::numeric_limits<std::int32_t>::max() / 2) return EvtRes_UnknownError;

    auto* payload = holder.getCurrentPointer(dataSize);
    result = readData(source, payload, static_cast<int>(dataSize));
    holder.rewind();
    return result;
}

} // namespace EvtSrv
