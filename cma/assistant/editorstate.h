#pragma once

#include "cma/jobs/requests.h"
#include "cma/models/additionalparametermodel.h"
#include "cma/models/watchingupdater.h"
#include "cma/tables/sysexaddress.h"

#include <array>
#include <initializer_list>

namespace CMA {

class Assistant;
class ToneGenerator;

// Carries out what the editor's own state asks for: programs are compared, and the instrument hears what is
// selected, muted, bypassed and switched. These messages are operations, each with an address of its own.
class SONORAK_TARNCMA_EXPORT EditorState {
public:
    EditorState(Assistant& assistant, ToneGenerator& toneGenerator);

private:
    void watchOperations();

    void commonChanged(std::uint16_t index, std::uint8_t value);
    void partChanged(std::uint8_t part, std::uint16_t index, std::uint8_t value);
    void soloChanged(std::uint8_t solo);
    void multiCompared(std::uint8_t mode);
    template <JOB::Kind kind>
    void compareProgram();
    void voiceCompared(std::uint8_t part, std::uint8_t mode);

    // A parameter change with these data bytes.
    void operate(SysExAddress address, std::initializer_list<std::uint8_t> data, std::uint16_t word = 0);

    Assistant& m_assistant;
    ToneGenerator& m_toneGenerator;
    AdditionalParameterModel& m_state;
    std::uint8_t m_lastMultiMode = 0;
    std::array<std::uint8_t, AdditionalParameterModel::PartSum> m_lastVoiceModes{};
    std::uint8_t m_lastCompare = 0;
    Watches m_watches;
};

} // namespace CMA
