#pragma once

#include "cma/assistant/sysexmessagebuffer.h"
#include "cma/tables/addressnotation.h"
#include "cma/updaters/modelupdatercma.h"

#include <span>

namespace CMA {

// Tells how the parameters of a block travel: to which address in the current mode, if any, and how a value
// becomes data bytes. init() takes the circumstances of one message; what the others answer holds until
// the next init().
template <typename T>
class SONORAK_TARNCMA_EXPORT MeassageSpecInterface : public CollectInfoFromModelPart<T> {
public:
    explicit MeassageSpecInterface(std::uint16_t parameterSum) : m_parameterSum(parameterSum) {}
    MeassageSpecInterface(const MeassageSpecInterface&) = delete;
    MeassageSpecInterface& operator=(const MeassageSpecInterface&) = delete;
    virtual ~MeassageSpecInterface() = default;

    std::uint16_t parameterSum() const { return m_parameterSum; }
    virtual void initAssistant(Assistant* assistant) {}
    virtual void init(ModelSrv::ModelPart* part, std::uint32_t state) {}
    // None where the mode doesn't have the parameter. With the number of the part, element or zone put in
    // where the table leaves it open.
    virtual SysExAddress address(std::uint32_t state, std::uint16_t index) const = 0;
    virtual void setValue(std::uint32_t state, std::uint16_t index, SysExMessageBuffer& message,
                          std::uint32_t value) const = 0;
    // The value as it is sent.
    virtual std::uint32_t convertValue(ModelSrv::ModelPart* part, std::uint32_t state, std::uint16_t index,
                                       const T& value) const {
        return value;
    }

protected:
    // The entry at the index, or none where the table ends before it.
    static SysExAddress entry(std::span<const SysExAddress> table, std::uint16_t index) {
        if (index >= table.size()) return {};
        return table[index];
    }

private:
    std::uint16_t m_parameterSum;
};

} // namespace CMA
