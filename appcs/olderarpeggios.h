#pragma once

#include "appcs/export.h"
#include "appcs/mapping.h"
#include "cma/models/arpeggioparametermodel.h"

#include <array>

// The arpeggio settings in the records of older instruments.
namespace ContSrv {

// What a record belongs to.
enum class OlderProgram : std::uint8_t {
    Voice, // of the Calvenne generation
    Multi, // and performances
    Brevandi,
    CalvenneMulti, // without a tempo
};

// The five arpeggios of a record of the Calvenne generation, by the numbers that they have here, and which of
// them plays.
struct OlderArpeggios {
    std::array<std::uint16_t, 5> types;
    std::uint8_t used;
};
// Reads the bytes 20 to 51.
SONORAK_TARNAPPCS_EXPORT OlderArpeggios olderArpeggiosIn(OlderRecord record);

// The record is the whole voice or the common part of a multi. The Brevandi has records for both blocks.
void fillArpeggioCommon(CMA::ArpeggioParameterModel::CommonNode& common, OlderRecord record,
                        OlderProgram program);
void fillArpeggioPart(CMA::ArpeggioParameterModel::PartNode& part, OlderRecord record, OlderProgram program);

} // namespace ContSrv
