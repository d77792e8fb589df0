#pragma once

#include "syssrv/modelsrv/modelpart.h"

namespace ModelSrv {

// A part that holds further parts, numbered in the order in which they joined. Their memory stands back to
// back. The node does not own them: most are members of the class that derives from it.
class SONORAK_TARNSYSSRV_EXPORT ModelNode : public ModelPart {
public:
    using ModelPart::ModelPart;
    ~ModelNode() override;

    std::uint8_t getClass() const override { return ModelPartClass_Node; }
    std::uint32_t init(void* memory) override;
    void fin() override;
    void connect(ModelRoot* root) override;
    void disconnect(ModelRoot* root) override;
    std::uint32_t getChildIds(std::vector<std::uint16_t>& ids) override;
    std::uint32_t getChildNames(std::vector<std::string>& names) override;
    std::uint32_t getMemorySize(std::uint16_t index) override;
    ModelPart* getChildPart(std::uint16_t id) override;
    std::uint32_t add(ModelPart* child) override;
    std::uint32_t remove(ModelPart* child) override;
    std::uint32_t invert(void* value, std::uint16_t index) override;
    std::uint32_t writeTo(std::ostringstream& stream, std::uint16_t index) override;
    std::uint32_t writeTo(MemoryHolder& holder, std::uint16_t index) override;
    std::uint32_t serialize(void* out, std::uint16_t index) override;
    std::uint32_t readFrom(std::istringstream& stream, std::uint16_t index, ModelRoot* root,
                           bool force) override;
    std::uint32_t readFrom(MemoryHolder& holder, std::uint16_t index, ModelRoot* root, bool force) override;
    std::uint32_t deserialize(const void* value, std::uint16_t index, ModelRoot* root, bool force) override;
    void notifyConnectionFromClient(std::uint16_t subscriber) override;
    void notifyDisconnectionFromClient(std::uint16_t subscriber) override;

    const std::vector<ModelPart*>& getChildParts() const { return m_childParts; }

protected:
    // What reading does with a child that the node doesn't have, and with children that were not mentioned.
    // A plain node reports both: it answers null, and a failure.
    virtual ModelPart* addMissingChild(std::uint16_t id) { return nullptr; }
    virtual std::uint32_t reportUnknownTag(char tag);
    virtual std::uint32_t handleUnreadChildren(const std::vector<std::uint16_t>& ids, const char* message);

    std::vector<ModelPart*> m_childParts;
    std::uint16_t m_nextChildId = 0; // ids are not given again
};

} // namespace ModelSrv
