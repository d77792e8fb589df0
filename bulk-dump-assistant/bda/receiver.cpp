/*
 * Applies incoming dumps to their blocks and answers requests with dumps. Both ways go from the
 * address in the message through the block table to an executer, and anything to be sent leaves by
 * the bridge, which has to be set beforehand. The table remembers the last header, so messages
 * must be handled in the order in which they arrive.
 */
#include "bulk-dump-assistant/bda/receiver.h"
#include "base/ydebug.h"
#include "bulk-dump-assistant/bda/bulkexecutercontrol.h"
#include "cma/models/deviceidmanagementtool.h"
#include "cma/tables/messages.h"

namespace BDA {

namespace {

bool isRemote(Address address) {
    const auto* program = findProgram(address);
    return program && blocksOf(*program, address.mid) == BlockList::Remote;
}

} // namespace

bool BulkReceiverBase::hasBridge() const {
    if (m_bridge) return true;
    dumpErrorPlace();
    BSTD::YDebug::dumpError("error : bda bridge is NULL !\n");
    return false;
}

std::uint32_t BulkDumpReceiver::receiveBulkDump(std::span<const std::uint8_t> message, DevicePortNum port) {
    constexpr std::uint32_t done = BDAInfo_FooterDone | BDAInfo_FileDataDone | BDAInfo_SystemDone |
                                   BDAInfo_EditorDone | BDAInfo_FileDumpDone;
    if (!hasBridge()) return BDAErr_Error;
    const auto address = addressAt(message, BulkDump_Address);
    const auto block = m_table.findBulkBlock(address);
    if (!block) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("error : not found block [ %02x, %02x, %02x ]\n", address.high, address.mid,
                                address.low);
        return BDAErr_NotFoundBlock;
    }
    // The message must be at least as long as the frame, or the subtraction would wrap around. Of
    // a dump of 13 bytes, 12 are frame and one is data.
    const auto result =
        block->setBulkDumpMessage(message.subspan(BulkDump_Data, message.size() - BulkDump_Frame));
    if (isError(result)) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("error : setBulkDumpMessage() ! [ BDAErr = 0x%02x ] \n", result);
        return result;
    }
    // The footer of a remote program is acknowledged at the remote port, whichever port it came
    // from.
    const bool endsRemote = address.high == Address_Footer && isRemote(address);
    if (result & done) sendNotice(endsRemote ? DevicePort_Remote : port);
    return result;
}

// Other ports than these two get no notice, nor does any port while the device number is off.
void BulkDumpReceiver::sendNotice(DevicePortNum port) {
    std::uint8_t device;
    if (port != DevicePort_Echo && port != DevicePort_Remote) return;
    if (Utility::getDeviceNumber(m_tools, device) == CMA::DeviceIdManagementTool::Off) return;
    const std::uint8_t notice[] = {0xF0, CMA::MakerId,
                                   CMA::statusByte(CMA::MessageKind::BulkAcknowledge, device), 0x02, 0xF7};
    m_bridge->send(notice, port);
}

// Blocks are sent as soon as they are built, so a failure in a later block leaves the earlier ones
// already sent.
std::uint32_t BulkRequestReceiver::receiveBulkRequest(std::span<const std::uint8_t> message,
                                                      DevicePortNum port) {
    if (!hasBridge()) return BDAErr_Error;
    const auto address = addressAt(message, BulkRequest_Address);
    std::vector<BulkBlock> blocks;
    if (!m_table.getBulkBlockHolderForBulkReq(address, blocks)) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("error : not found address ! [ %02x %02x %02x ]\n", address.high, address.mid,
                                address.low);
        return BDAErr_NotFoundBlock;
    }
    // The address is valid, but the voice of this part doesn't travel.
    if (blocks.empty()) return BDAInfo_Skip;
    if (address.high == Address_Header && isRemote(address)) port = DevicePort_Remote;
    // Reused from block to block: an executer has to replace what is in it, or earlier messages
    // would be sent again.
    std::vector<BulkMessage> messages;
    for (const auto& block : blocks) {
        if (const auto result = block.getBulkDumpMessage(messages); isError(result)) {
            dumpErrorPlace();
            BSTD::YDebug::dumpError("error : getBulkDumpMessage() ! [ BDAErr = 0x%02x ]\n", result);
            return result;
        }
        for (const auto& each : messages) m_bridge->send(each, port);
    }
    return 0;
}

} // namespace BDA
