#pragma once

#include "cma/models/modelparams.h"
#include "cma/tables/parameterblocks.h"

#include <variant>

namespace CMA {

class CoreModel;
class MultiParameterModel;

using TextLeaf = ModelSrv::ModelUpdateManager<ModelSrv::ModelPart, char*>;

// The insertion switches of all parts and of the A/D input, which are a list in messages alone.
class SONORAK_TARNCMA_EXPORT InsertionSwitches {
public:
    explicit InsertionSwitches(MultiParameterModel& multi) : m_multi(&multi) {}

    std::uint32_t get(std::uint16_t partSum) const;
    // The models keep those off that are too many at their turn.
    void setParts(std::uint32_t switches, std::uint16_t partSum) const;
    void setAudioInput(std::uint32_t switches) const;

private:
    MultiParameterModel* m_multi;
};

using ListLeaf =
    std::variant<ModelParams<std::uint8_t>*, ModelParams<std::uint16_t>*, TextLeaf*, InsertionSwitches>;

// Where the models keep a list. Lists of a voice need to know whose it is, and a voice's arpeggio is that of
// its part. The number is that of the element, key, part, zone, controller, tuning or setup.
SONORAK_TARNCMA_EXPORT ListLeaf findList(ParameterList list, CoreModel& models, std::uint16_t part,
                                         std::uint16_t number);

} // namespace CMA
