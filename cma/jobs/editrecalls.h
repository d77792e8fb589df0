#pragma once

#include "cma/jobs/multis.h"

#include <array>

// What was edited last stays until another program is edited and left. It can be recalled any number of
// times.
namespace CMA {

// The voice of voice mode, one of each type.
class VoiceRecall {
public:
    explicit VoiceRecall(JobTools& tools) : m_tools(tools) {}

    // While a search goes on, what is found on the way is not to be kept.
    std::uint32_t enable(bool on);
    std::uint32_t keep();
    void keepIfEdited(); // before another voice is loaded
    void keep(const ContSrv::Data& voice, std::uint8_t voiceType) { m_voices[voiceType] = voice; }
    std::uint32_t recall();

private:
    JobTools& m_tools;
    std::array<ContSrv::Data, 2> m_voices; // by type
    bool m_isEnabled = true;
};

// The multi, or the performance.
class MultiRecall {
public:
    MultiRecall(JobTools& tools, std::uint32_t mode) : m_tools(tools), m_mode(mode) {}

    std::uint32_t enable(bool on);
    std::uint32_t keep();
    void keepIfEdited();
    void keep(const EditedMulti& edited) { m_edited = edited; }
    std::uint32_t recall();

private:
    JobTools& m_tools;
    std::uint32_t m_mode;
    EditedMulti m_edited;
    bool m_isEnabled = true;
};

} // namespace CMA
