#pragma once

#include "syssrv/modelsrv/modelleaves.h"
#include "syssrv/modelsrv/modelnodearray.h"
#include "syssrv/modelsrv/modelroot.h"

#include <cstdint>
#include <deque>

namespace StrmSrv {

// Whether a source port is connected to each port of a sink group: 1 or 0.
class SONORAK_TARNSYSSRV_EXPORT PortStatuses : public ModelSrv::ModelLeavesBase<std::uint8_t> {
public:
    using ModelLeavesBase::ModelLeavesBase;

    std::uint32_t incValue(std::uint16_t index, bool force) override { return step(index, 1, force); }
    std::uint32_t decValue(std::uint16_t index, bool force) override { return step(index, -1, force); }
    std::uint32_t encodeValue(ModelSrv::MemoryHolder& holder, const std::uint8_t* value) override;
    std::uint32_t decodeValue(ModelSrv::MemoryHolder& holder, std::uint8_t* value) override;
    std::uint32_t valueToString(std::ostringstream& stream, const std::uint8_t* value,
                                std::uint16_t index) override;
    std::uint32_t valueFromString(std::istringstream& stream, std::uint8_t* value,
                                  std::uint16_t index) override;

    // The status as a word, "connect" or "disconnect".
    std::uint32_t writeWord(std::ostringstream& stream, std::uint16_t sinkPort);
    std::uint32_t readWord(std::istringstream& stream, std::uint16_t sinkPort);
};

using SrcPort = ModelSrv::ModelNodeArray<PortStatuses, 0>; // one for each sink group
using SrcGrp = ModelSrv::ModelNodeArray<SrcPort, 0>;

// Which source ports are connected to which sink ports, the same for all processes. Groups are numbered by
// their place in the patcher's lists.
class SONORAK_TARNSYSSRV_EXPORT StreamModel : public ModelSrv::ModelRoot {
public:
    // Each group has room for as many ports as the largest.
    StreamModel(EvtSrv::EventPortManager* manager, std::uint16_t sourceGroupSum, std::uint16_t sourcePortSum,
                std::uint16_t sinkGroupSum, std::uint16_t sinkPortSum);
    ~StreamModel() override;

    // Null where there is no such port.
    static PortStatuses* getStatuses(ModelSrv::ModelRoot& model, std::uint16_t sourceGroup,
                                     std::uint16_t sourcePort, std::uint16_t sinkGroup);

private:
    std::deque<SrcGrp> m_sourceGroups;
};

} // namespace StrmSrv
