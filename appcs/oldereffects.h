#pragma once

#include "appcs/mapping.h"
#include "cma/models/effectnodes.h"
#include "cma/models/mastereqnode.h"

// The effects and the equaliser in the records of older instruments.
namespace ContSrv {

enum class EffectForm : std::uint8_t {
    Calvenne, // and Drayk, Lorvan Tovren: with types and parameters of their own, which are translated
    Brevandi,
};

// Make a unit of the models what the effect says that begins the record. The record may go on behind it.
void fillEffect(CMA::EffectNodeBase& unit, OlderRecord effect, EffectForm form);
void fillSystemEffect(CMA::SystemEffectNode& unit, OlderRecord effect, EffectForm form);
void fillInsertions(CMA::BlockNodeArray& units, OlderRecord first, EffectForm form);
void fillMasterEq(CMA::MasterEqNode& equaliser, OlderRecord bands, EffectForm form);

} // namespace ContSrv
