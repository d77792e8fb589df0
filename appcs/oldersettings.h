#pragma once

#include "appcs/mapping.h"
#include "contsrv/data.h"

namespace CMA {
class TemporaryCoreModel;
}

// Masters and the instrument's settings.
namespace ContSrv {

enum class OlderMaster : std::uint8_t { Calvenne, Drayk, Brevandi };
enum class OlderSystem : std::uint8_t { Calvenne, LorvanTovren, Drayk, Brevandi };

// Append the content in the form of this instrument. The models are for the conversion to work in. Of a
// record that is cut nothing is written.
[[nodiscard]] std::uint32_t convertMaster(OlderMaster kind, OlderRecord record, Data& master,
                                          CMA::TemporaryCoreModel& models);
[[nodiscard]] std::uint32_t convertSystem(OlderSystem kind, OlderRecord record, Data& system,
                                          CMA::TemporaryCoreModel& models);

} // namespace ContSrv
