#pragma once

#include "bulk-dump-assistant/bda/bulkdumpassistant.h"
#include "bulk-dump-assistant/bda/bulktable.h"

namespace BDA {

class BulkReceiverBase {
public:
    BulkReceiverBase(BulkTable& table, CMA::JobTools& tools) : m_table(table), m_tools(tools) {}

    void setBridge(BulkDumpBridge* bridge) { m_bridge = bridge; }

protected:
    // Without a bridge there is nobody to answer.
    bool hasBridge() const;

    BulkTable& m_table;
    CMA::JobTools& m_tools;
    BulkDumpBridge* m_bridge = nullptr;
};

// Applies a bulk dump. Where the sender waits for it, a notice tells that a block is done.
class BulkDumpReceiver : public BulkReceiverBase {
public:
    using BulkReceiverBase::BulkReceiverBase;

    std::uint32_t receiveBulkDump(std::span<const std::uint8_t> message, DevicePortNum port);

private:
    void sendNotice(DevicePortNum port);
};

// Answers a bulk request with the dumps of its blocks, back to back.
class BulkRequestReceiver : public BulkReceiverBase {
public:
    using BulkReceiverBase::BulkReceiverBase;

    std::uint32_t receiveBulkRequest(std::span<const std::uint8_t> message, DevicePortNum port);
};

} // namespace BDA
