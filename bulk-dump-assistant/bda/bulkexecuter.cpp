#include "bulk-dump-assistant/bda/bulkexecuter.h"
#include "base/ydebug.h"
#include "bulk-dump-assistant/bda/utilities.h"
#include "cma/assistant/deviceidmanagementtool.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/temporarycoremodel.h"

namespace BDA {

BlockModels BulkTransferState::selectModels(std::uint8_t blocks) const {
    auto& models = editBufferFlag ? *jobTools->getCoreModel() : *scratchModel;
    BlockModels selected{.part = partNumber};
    if (blocks & BlockModel_Voice) selected.voice = models.getVoiceModel(partNumber);
    if (blocks & BlockModel_Multi) selected.multi = models.getMultiModel();
    if (blocks & BlockModel_Arpeggio) selected.arpeggio = models.getArpeggioModel();
    if (blocks & BlockModel_Master) selected.master = models.getMasterModel();
    if (blocks & BlockModel_Remote) selected.remote = models.getRemoteModel();
    if (blocks & BlockModel_System) selected.system = jobTools->getSystemModel();
    return selected;
}

std::uint32_t BulkExecuter::getBulkDumpMessage(std::vector<BulkMessage>& messages) {
    messages.assign(1, {});
    auto& message = messages.front();
    if (const auto result = writeBulkHeader(message, m_address, m_dataSize); isError(result)) return result;
    const auto result = readBlock(std::span(message).subspan(BulkDump_Data, m_dataSize));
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

std::uint32_t BulkExecuter::writeBulkHeader(BulkMessage& message, Address address, std::uint32_t size) const {
    std::uint8_t device;
    if (Utility::getDeviceNumber(*m_state.jobTools, device) == CMA::DeviceIdManagementTool::Off)
        return BDAErr_Error;
    message.reserve(size + BulkDump_Frame);
    message = {0xF0,
               0x7D,
               device,
               0x7F,
               0x0D,
               static_cast<std::uint8_t>(size >> 7),
               static_cast<std::uint8_t>(size & 0x7F),
               address.high,
               address.mid,
               address.low};
    message.resize(BulkDump_Data + size);
    return 0;
}

void BulkExecuter::writeBulkFooter(BulkMessage& message) {
    // A data byte with its highest bit set would end the message.
    for (auto& byte : std::span(message).subspan(BulkDump_Data)) byte &= 0x7F;
    message.insert(message.end(), {0, 0xF7});
    message[message.size() - 2] = Utility::calcCheckSum(message);
}

std::uint32_t BulkLayoutExecuter::setBulkDumpMessage(std::span<const std::uint8_t> data) {
    BlockModels models;
    if (!selectModels(models)) return BDAErr_Error;
    if (data.size() != m_layout.size) return refuseLength(data.size(), m_layout.label, m_layout.wrongLength);
    writeFields(models, data);
    return done();
}

std::uint32_t BulkLayoutExecuter::readBlock(std::span<std::uint8_t> data) {
    BlockModels models;
    if (!selectModels(models)) return BDAErr_Error;
    moveToData(m_layout.fields, models, data);
    return done();
}

bool BulkLayoutExecuter::selectModels(BlockModels& models) const {
    models = m_state.selectModels(m_layout.models);
    models.index = getIndex();
    const auto isMissing = [&](std::uint8_t model, const void* pointer) {
        return (m_layout.models & model) && !pointer;
    };
    if (!isMissing(BlockModel_Voice, models.voice) && !isMissing(BlockModel_Multi, models.multi) &&
        !isMissing(BlockModel_Arpeggio, models.arpeggio) && !isMissing(BlockModel_Master, models.master) &&
        !isMissing(BlockModel_Remote, models.remote))
        return true;
    dumpErrorPlace();
    BSTD::YDebug::dumpError("Temporary Model is NULL !!!\n");
    return false;
}

} // namespace BDA
