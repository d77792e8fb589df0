#pragma once

#include "appcs/mapping.h"
#include "contsrv/data.h"

namespace CMA {
class TemporaryCoreModel;
}

namespace ContSrv {

enum class OlderMulti : std::uint8_t {
    Calvenne,
    Drayk,
    Performance, // of both
    Brevandi,    // performances too
};

// Appends the multi or performance in the form of this instrument. The models are for the conversion to work
// in. Of a record that is cut nothing is written.
[[nodiscard]] std::uint32_t convertMulti(OlderMulti kind, OlderRecord record, Data& multi,
                                         CMA::TemporaryCoreModel& models);

// Blocks of the Brevandi that its voices and settings have too. An insertion switch stays as it is.
void fillBrevandiPartEq(CMA::ModelParams<std::uint8_t>& eq, OlderRecord record);
void fillBrevandiAudioInput(CMA::ModelParams<std::uint8_t>& part, OlderRecord record);

} // namespace ContSrv
