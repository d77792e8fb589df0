#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"

namespace BDA {

// The favourite flags of a bank's voices, one byte a voice.
class BulkExecuterFavorite : public BulkExecuter {
public:
    BulkExecuterFavorite(BulkTransferState& state, std::uint8_t voices) : BulkExecuter(state, voices) {}

    std::uint32_t setBulkDumpMessage(const BulkPlace& place, std::span<const std::uint8_t> data) override;

protected:
    std::uint32_t readBlock(const BulkPlace& place, std::span<std::uint8_t> data) override;
};

} // namespace BDA
