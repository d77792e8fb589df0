#pragma once

#include "cma/export.h"
#include "syssrv/modelsrv/modelleaf.h"

// A model that carries a 16-bit message from one module to the others.
namespace CMA {

namespace BDA {
inline constexpr const char* ModelName = "Model_BDAMessage"; // of the bulk dump assistant
}
namespace SMP {
inline constexpr const char* ModelName = "Model_SMPMessage";
}

class SONORAK_TARNCMA_EXPORT MessageModel : public ModelSrv::ModelRoot {
public:
    explicit MessageModel(EvtSrv::EventPortManager* manager) : ModelRoot(manager), id(this, "MessageID") {}

    ModelSrv::ModelLeaf<std::uint16_t> id;
};

// Opens the model and holds a reference on it. Create the server's before those of its clients: a client that
// finds no model gets one of its own.
class SONORAK_TARNCMA_EXPORT MessageModelInterface {
public:
    MessageModelInterface(EvtSrv::EventPortManager* manager, const char* name, bool asServer);
    MessageModelInterface(const MessageModelInterface&) = delete;
    MessageModelInterface& operator=(const MessageModelInterface&) = delete;
    virtual ~MessageModelInterface();

    // Every message is heard, also one that is the same as the last.
    void setId(std::uint16_t id) { m_model->id.setValue(&id, true); }

protected:
    MessageModel* m_model;
};

// Hears the messages. Derive and override what is to be done.
class SONORAK_TARNCMA_EXPORT MessageReceiver : public MessageModelInterface,
                                               private ModelSrv::ModelUpdater<std::uint16_t> {
public:
    MessageReceiver(EvtSrv::EventPortManager* manager, const char* name);
    ~MessageReceiver() override;

    virtual void updateMessageId(std::uint16_t id) {}

private:
    void update(ModelSrv::ModelPart*, const std::uint16_t& id, std::uint16_t) override {
        updateMessageId(id);
    }
};

} // namespace CMA
