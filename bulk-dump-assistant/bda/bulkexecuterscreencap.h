#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"

namespace BDA {

// Answers with a picture of the screen: one message that describes it, and one for each 1024 bytes of it.
class SONORAK_TARNBDA_EXPORT BulkExecuterScreenCap : public BulkExecuter {
public:
    explicit BulkExecuterScreenCap(BulkTransferState& state) : BulkExecuter(state, 0) {}

    std::uint32_t getBulkDumpMessage(const BulkPlace& place, std::vector<BulkMessage>& messages) override;

protected:
    // The editor's windows are nothing that the instrument could show: the picture is empty.
    virtual std::vector<std::uint8_t> getScreenData() { return {}; }
};

} // namespace BDA
