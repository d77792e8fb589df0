#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"
#include "cma/tables/parameterblocks.h"

#include <bitset>

namespace CMA {
class CoreModel;
}

namespace BDA {

// A block of parameters. Its fields are moved in the order of their bytes: so an effect has its type before
// its parameters. All writes are forced. A byte without a field is 0 when it is sent, and ignored when it is
// received. The system's blocks count at once.
class SONORAK_TARNBDA_EXPORT BulkExecuterParameters : public BulkExecuter {
public:
    BulkExecuterParameters(BulkTransferState& state, const CMA::ParameterBlock& block);

    std::uint32_t setBulkDumpMessage(const BulkPlace& place, std::span<const std::uint8_t> data) override;

protected:
    std::uint32_t readBlock(const BulkPlace& place, std::span<std::uint8_t> data) override;

private:
    bool contains(CMA::ParameterList list) const { return m_lists[static_cast<std::size_t>(list)]; }
    CMA::CoreModel& models() const;
    std::uint32_t done() const { return m_block.program == CMA::Program::System ? BDAInfo_SystemDone : 0; }
    template <typename Operation>
    void forEachList(std::uint8_t index, Operation operation) const;
    void moveToModels(std::uint8_t index, std::span<const std::uint8_t> data) const;
    void enableCorrection(std::uint8_t index, bool enable) const;

    const CMA::ParameterBlock& m_block;
    std::bitset<CMA::ParameterListSum> m_lists; // that it has parameters of
};

} // namespace BDA
