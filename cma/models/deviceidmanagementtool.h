#pragma once

#include "cma/export.h"
#include "syssrv/modelsrv/modelupdater.h"

#include <cstdint>

namespace CMA {

class SystemParameterModel;

// Follows the system parameter "Device Number": 0 to 15 are devices 1 to 16, 16 is all, and 17 is off.
class SONORAK_TARNCMA_EXPORT DeviceIdManagementTool : public ModelSrv::ModelUpdater<std::uint8_t> {
public:
    static constexpr std::uint8_t All = 16;
    static constexpr std::uint8_t Off = 17;

    explicit DeviceIdManagementTool(SystemParameterModel* system);
    ~DeviceIdManagementTool() override;

    // Hangs the tool on the model, once.
    void registerToModel();

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t element) override;

    // Messages are sent at all.
    bool isEnableDeviceNumber() const { return m_setting < Off; }
    // For the low half of a message's third byte.
    std::uint8_t getDeviceNumber() const { return m_setting == All ? 0 : m_setting & 0x0F; }

private:
    SystemParameterModel* m_system;
    std::uint8_t m_setting;
    bool m_registered = false;
};

} // namespace CMA
