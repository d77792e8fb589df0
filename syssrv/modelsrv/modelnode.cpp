#include "syssrv/modelsrv/modelnode.h"

#include "base/ydebug.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <algorithm>
#include <cstring>

namespace ModelSrv {

ModelNode::~ModelNode() {
    for (auto* child : m_childParts) child->setParentNode(nullptr);
}

std::uint32_t ModelNode::init(void* memory) {
    m_memory = static_cast<std::uint8_t*>(memory);
    std::uint32_t offset = 0;
    for (auto* child : m_childParts) offset += alignedSize(child->init(memory ? m_memory + offset : nullptr));
    return offset;
}

void ModelNode::fin() {
    ModelPart::fin();
    for (auto* child : m_childParts) child->fin();
}

void ModelNode::connect(ModelRoot* root) {
    for (auto* child : m_childParts) child->connect(root);
}

void ModelNode::disconnect(ModelRoot* root) {
    for (auto* child : m_childParts) child->disconnect(root);
}

std::uint32_t ModelNode::getChildIds(std::vector<std::uint16_t>& ids) {
    for (auto* child : m_childParts) ids.push_back(child->getId());
    return ModelRes_Success;
}

std::uint32_t ModelNode::getChildNames(std::vector<std::string>& names) {
    for (auto* child : m_childParts) names.emplace_back(child->getName() ? child->getName() : "");
    return ModelRes_Success;
}

// A node has no elements: its values are read and written whole, whatever the index.
std::uint32_t ModelNode::getMemorySize(std::uint16_t) {
    std::uint32_t size = 0;
    for (auto* child : m_childParts) size += alignedSize(child->getMemorySize(ModelPartIndex_All));
    return size;
}

ModelPart* ModelNode::getChildPart(std::uint16_t id) {
    // Until a child is removed, ids are places.
    if (id < m_childParts.size() && m_childParts[id]->getId() == id) return m_childParts[id];
    const auto found = std::find_if(m_childParts.begin(), m_childParts.end(),
                                    [&](auto* child) { return child->getId() == id; });
    return found == m_childParts.end() ? nullptr : *found;
}

std::uint32_t ModelNode::add(ModelPart* child) {
    child->setId(m_nextChildId++);
    child->setParentNode(this);
    m_childParts.push_back(child);
    return ModelRes_Success;
}

std::uint32_t ModelNode::remove(ModelPart* child) {
    // Children leave in reverse order when a model is taken down.
    const auto found = std::find(m_childParts.rbegin(), m_childParts.rend(), child);
    if (found == m_childParts.rend()) return ModelRes_StructureFailed;
    child->setId(ModelPartId_Void);
    child->setParentNode(nullptr);
    m_childParts.erase(std::prev(found.base()));
    return ModelRes_Success;
}

std::uint32_t ModelNode::invert(void* value, std::uint16_t) {
    auto* bytes = static_cast<std::uint8_t*>(value);
    std::uint32_t offset = 0;
    for (auto* child : m_childParts) offset += alignedSize(child->invert(bytes + offset, ModelPartIndex_All));
    return offset;
}

std::uint32_t ModelNode::serialize(void* out, std::uint16_t) {
    auto* bytes = static_cast<std::uint8_t*>(out);
    std::uint32_t offset = 0;
    for (auto* child : m_childParts)
        offset += alignedSize(child->serialize(bytes + offset, ModelPartIndex_All));
    return offset;
}

std::uint32_t ModelNode::deserialize(const void* value, std::uint16_t, ModelRoot* root, bool force) {
    const auto* bytes = static_cast<const std::uint8_t*>(value);
    std::uint32_t offset = 0;
    for (std::size_t i = 0; i < m_childParts.size(); ++i) {
        const void* part = bytes + offset;
        offset += alignedSize(m_childParts[i]->deserialize(part, ModelPartIndex_All, root, force));
    }
    return offset;
}

std::uint32_t ModelNode::writeTo(MemoryHolder& holder, std::uint16_t) {
    std::uint32_t result = ModelRes_Success;
    for (auto* child : m_childParts) {
        holder.write(child->getId());
        result = child->writeTo(holder, ModelPartIndex_All);
        if (result != ModelRes_Success) break;
    }
    holder.write(ModelPartId_Void);
    return result;
}

std::uint32_t ModelNode::readFrom(MemoryHolder& holder, std::uint16_t, ModelRoot* root, bool force) {
    std::vector<std::uint16_t> unread;
    getChildIds(unread);
    while (!holder.isEnd()) {
        const auto id = holder.read<std::uint16_t>();
        if (id == ModelPartId_Void) break;
        const bool expected = std::erase(unread, id) > 0;
        auto* child = expected ? getChildPart(id) : addMissingChild(id);
        if (!child) {
            BSTD::YDebug::dumpError("ModelNode::deserialize :: don't have a child part. / id [%d]\n", id);
            return ModelRes_NoId;
        }
        const auto result = child->readFrom(holder, ModelPartIndex_All, root, force);
        if (result != ModelRes_Success) return result;
    }
    return handleUnreadChildren(
        unread, "ModelNode::deserialize :: couldn't decode some child parts / remain [%d].\n");
}

std::uint32_t ModelNode::writeTo(std::ostringstream& stream, std::uint16_t) {
    std::uint32_t result = ModelRes_Success;
    for (auto* child : m_childParts) {
        if (child->getName())
            stream << static_cast<char>(PartTagTyp_Name) << delmtr << child->getName() << delmtr;
        else
            stream << static_cast<char>(PartTagTyp_Id) << delmtr << child->getId() << delmtr;
        result = child->writeTo(stream, ModelPartIndex_All);
        if (result != ModelRes_Success) break;
    }
    stream << static_cast<char>(PartTagTyp_Void) << delmtr;
    return result;
}

std::uint32_t ModelNode::readFrom(std::istringstream& stream, std::uint16_t, ModelRoot* root, bool force) {
    std::vector<std::uint16_t> unread;
    getChildIds(unread);
    for (;;) {
        char tag = PartTagTyp_Void;
        if (!(stream >> tag)) tag = PartTagTyp_Void;
        if (tag == PartTagTyp_Void) break;

        ModelPart* child = nullptr;
        if (tag == PartTagTyp_Name) {
            std::string name;
            stream >> name;
            const auto found = std::find_if(unread.begin(), unread.end(), [&](std::uint16_t id) {
                const auto* part = getChildPart(id);
                return part && part->getName() && name == part->getName();
            });
            child = found != unread.end() ? getChildPart(*found) : addMissingChild(ModelPartId_Void);
            if (!child) {
                BSTD::YDebug::dumpError("ModelNode::deserialize :: don't have a child part. / name [%s]\n",
                                        name.c_str());
                return ModelRes_NoId;
            }
        } else if (tag == PartTagTyp_Id) {
            std::uint16_t id = ModelPartId_Void;
            stream >> id;
            const bool expected = std::find(unread.begin(), unread.end(), id) != unread.end();
            child = expected ? getChildPart(id) : addMissingChild(id);
            if (!child) {
                BSTD::YDebug::dumpError("ModelNode::deserialize :: don't have a child part. / id [%d]\n", id);
                return ModelRes_NoId;
            }
        } else {
            return reportUnknownTag(tag);
        }
        std::erase(unread, child->getId());
        const auto result = child->readFrom(stream, ModelPartIndex_All, root, force);
        if (result != ModelRes_Success) return result;
    }
    return handleUnreadChildren(
        unread, "ModelNode::deserialize :: couldn't decode some child parts. / remain [%d]\n");
}

std::uint32_t ModelNode::reportUnknownTag(char tag) {
    BSTD::YDebug::dumpError("ModelNode::deserialize :: can't understand a part tag. / type [%d]\n", tag);
    return ModelRes_UnknownError;
}

std::uint32_t ModelNode::handleUnreadChildren(const std::vector<std::uint16_t>& ids, const char* message) {
    if (ids.empty()) return ModelRes_Success;
    BSTD::YDebug::dumpError(message, static_cast<int>(ids.size()));
    return ModelRes_StructureFailed;
}

void ModelNode::notifyConnectionFromClient(std::uint16_t subscriber) {
    for (auto* child : m_childParts) child->notifyConnectionFromClient(subscriber);
}

void ModelNode::notifyDisconnectionFromClient(std::uint16_t subscriber) {
    ModelPart::notifyDisconnectionFromClient(subscriber);
    for (auto* child : m_childParts) child->notifyDisconnectionFromClient(subscriber);
}

} // namespace ModelSrv
