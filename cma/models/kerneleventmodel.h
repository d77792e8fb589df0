#pragma once

#include "cma/export.h"
#include "syssrv/modelsrv/modelleaves.h"

// A model that carries two switches from one module to the others, under the name "Model_KernelEvent".
namespace CMA {

inline constexpr ModelSrv::limit_t<std::uint8_t> kernelEventParam8limit[] = {{0, 1, 0}, {0, 1, 0}};

class SONORAK_TARNCMA_EXPORT KernelEventModel : public ModelSrv::ModelRoot {
public:
    explicit KernelEventModel(EvtSrv::EventPortManager* manager)
        : ModelRoot(manager), param8(this, "param8") {}

    ModelSrv::ModelLeavesLimit<std::uint8_t, 2, kernelEventParam8limit> param8;
};

// Opens the model, or connects to that of another process, and holds a reference on it.
class SONORAK_TARNCMA_EXPORT KernelEventModelInterface {
public:
    KernelEventModelInterface(EvtSrv::EventPortManager* manager, bool asServer);
    KernelEventModelInterface(const KernelEventModelInterface&) = delete;
    KernelEventModelInterface& operator=(const KernelEventModelInterface&) = delete;
    virtual ~KernelEventModelInterface();

    // Every write is heard, also one that changes nothing.
    void setParam8(std::uint16_t index, std::uint8_t value) { m_model->param8.setValue(&value, index, true); }

protected:
    KernelEventModel* m_model;
};

// Hears of the switches. Derive and override what is to be done.
class SONORAK_TARNCMA_EXPORT KernelEventReceiver : public KernelEventModelInterface,
                                                   private ModelSrv::ModelUpdater<std::uint8_t> {
public:
    explicit KernelEventReceiver(EvtSrv::EventPortManager* manager);
    ~KernelEventReceiver() override;

    virtual void param8Update(std::uint16_t index, std::uint8_t value) {}

private:
    void update(ModelSrv::ModelPart*, const std::uint8_t& value, std::uint16_t index) override {
        param8Update(index, value);
    }
};

} // namespace CMA
