/*
 * Gives the master program its defaults and passes the reflect and update switches on to its
 * nodes, the common one first, then zone by zone.
 */
#include "cma/models/masterparametermodel.h"

#include "cma/tables/elements.h"

namespace CMA {

std::uint8_t MasterParameterModel::ZoneParam8::defaultValue(std::uint16_t index) {
    using namespace MasterZoneParam8;
    // Zone 0 gets 1 for both switches; from zone 1 on they take the default of ModelParams.
    const bool plays = index == MidiSwitch || index == TgSwitch;
    return plays && getParentNode()->getId() == 0 ? 1 : ModelParams::defaultValue(index);
}

void MasterParameterModel::initialize(bool force) {
    common.initialize(force);
    for (std::uint16_t i = 0; i < getZoneSum(); ++i) zone.getElement(i)->initialize(force);
}

void MasterParameterModel::enableReflect(bool enable) {
    // Only the parameter blocks reflect; the name is left out.
    common.param8.enableReflect(enable);
    for (std::uint16_t i = 0; i < getZoneSum(); ++i) zone.getElement(i)->param8.enableReflect(enable);
}

void MasterParameterModel::enableUpdate(bool enable) {
    common.enableUpdate(enable);
    for (std::uint16_t i = 0; i < getZoneSum(); ++i) zone.getElement(i)->enableUpdate(enable);
}

} // namespace CMA
