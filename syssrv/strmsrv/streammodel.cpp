/*
 * Builds a tree of source groups, source ports and sink groups with one status byte for each sink
 * port at the leaves, and converts those bytes to binary, numbers and words. getStatuses() walks
 * down the tree to the leaves, where writeWord() and readWord() then address a single sink port.
 */
#include "syssrv/strmsrv/streammodel.h"

namespace StrmSrv {

std::uint32_t PortStatuses::encodeValue(ModelSrv::MemoryHolder& holder, const std::uint8_t* value) {
    holder.write(*value);
    return ModelSrv::ModelRes_Success;
}

// Reads back the one byte that encodeValue() writes, so both must keep the same width.
std::uint32_t PortStatuses::decodeValue(ModelSrv::MemoryHolder& holder, std::uint8_t* value) {
    *value = holder.read<std::uint8_t>();
    return ModelSrv::ModelRes_Success;
}

std::uint32_t PortStatuses::valueToString(std::ostringstream& stream, const std::uint8_t* value,
                                          std::uint16_t) {
    ModelSrv::writeNumberItem(stream, *value);
    return ModelSrv::ModelRes_Success;
}

std::uint32_t PortStatuses::valueFromString(std::istringstream& stream, std::uint8_t* value, std::uint16_t) {
    return ModelSrv::readNumberItem(stream, *value);
}

// A status other than 0 is written as "connect". Nothing is written when the port is out of range
// or getValue() fails.
std::uint32_t PortStatuses::writeWord(std::ostringstream& stream, std::uint16_t sinkPort) {
    std::uint8_t status = 0;
    if (sinkPort >= getElementSum()) return ModelSrv::ModelRes_OutOfRange;
    const auto result = getValue(&status, sinkPort, false);
    if (result == ModelSrv::ModelRes_Success)
        stream << (status == 0 ? "disconnect" : "connect") << ModelSrv::delmtr;
    return result;
}

// The word is taken from the stream before the port is checked, so a refused port still uses up
// its word. An unknown word is refused, not read as a disconnect.
std::uint32_t PortStatuses::readWord(std::istringstream& stream, std::uint16_t sinkPort) {
    const auto word = ModelSrv::readTextItem(stream);
    const std::uint8_t status = word == "connect";
    if (sinkPort >= getElementSum() || (status == 0 && word != "disconnect"))
        return ModelSrv::ModelRes_OutOfRange;
    return setValue(&status, sinkPort, false);
}

StreamModel::StreamModel(EvtSrv::EventPortManager* manager, std::uint16_t sourceGroupSum,
                         std::uint16_t sourcePortSum, std::uint16_t sinkGroupSum, std::uint16_t sinkPortSum)
    : ModelRoot(manager) {
    for (std::uint16_t i = 0; i < sourceGroupSum; ++i)
        m_sourceGroups.emplace_back(this, nullptr, sourcePortSum, sinkGroupSum, sinkPortSum);
}

StreamModel::~StreamModel() {
    // Members are destroyed after this body, so the model stops while its source groups still
    // exist.
    stop(true);
}

PortStatuses* StreamModel::getStatuses(ModelRoot& model, std::uint16_t sourceGroup, std::uint16_t sourcePort,
                                       std::uint16_t sinkGroup) {
    // A missing level gives null, which the remaining steps carry through. The cast is unchecked:
    // the model must have the levels of a StreamModel.
    ModelSrv::ModelPart* part = &model;
    for (const auto id : {sourceGroup, sourcePort, sinkGroup})
        if (part) part = part->getChildPart(id);
    return static_cast<PortStatuses*>(part);
}

} // namespace StrmSrv
