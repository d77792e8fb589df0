#pragma once

#include "cma/jobs/multis.h"

// Let the user hear something else in the place of what is edited, and bring that back.
namespace CMA {

// Parameters of a part, by element.
using PartValues = std::map<std::uint16_t, std::uint8_t>;
PartValues valuesOf(ModelParams<std::uint8_t>& block);
void writeValues(ModelParams<std::uint8_t>& block, const PartValues& values);

// The voices of the parts. What another voice changes in the part's own parameters comes back too.
class VoiceComparison {
public:
    explicit VoiceComparison(JobTools& tools) : m_tools(tools) {}

    // Loads the stored voice. Whoever changed the part's edit state freezes the models behind this. The state
    // stays as it is, though that voice isn't edited: a comparison can only lead back to the edited one.
    std::uint32_t begin(std::uint16_t part);
    std::uint32_t end(std::uint16_t part);

    // Tries any number of stored voices. The models take no other values meanwhile.
    std::uint32_t beginTrial(std::uint16_t part);
    std::uint32_t tryVoice(std::uint16_t part, const ProgramSelection& voice);
    std::uint32_t endTrial(std::uint16_t part);

private:
    struct Kept {
        ContSrv::Data voice;
        std::uint8_t editState = 0;
        PartValues changed; // by the voices that were loaded since
    };

    // Whether the part has another voice than the one that is to come back, which must not be kept.
    bool isComparing(std::uint16_t part);
    void keep(std::uint16_t part);
    void restore(std::uint16_t part);
    template <typename Load>
    void load(std::uint16_t part, Load load);

    JobTools& m_tools;
    std::map<std::uint16_t, Kept> m_kept;
};

// The edited multi or performance, with the stored one.
class MultiComparison {
public:
    explicit MultiComparison(JobTools& tools) : m_tools(tools) {}

    // Whoever changed the edit state freezes the models behind this.
    std::uint32_t begin();
    std::uint32_t end();

private:
    JobTools& m_tools;
    EditedMulti m_edited;
};

// Lets the user try stored programs of one mode. Nothing is loaded without a begin, which the "Try
// Comparison" of the additional model stands for too.
class MultiTrial {
public:
    MultiTrial(JobTools& tools, std::uint32_t mode) : m_tools(tools), m_mode(mode) {}

    std::uint32_t begin();
    // A multi has a number only.
    std::uint32_t tryProgram(const ProgramSelection& program);
    std::uint32_t end();

private:
    bool isOfMultis() const;

    JobTools& m_tools;
    std::uint32_t m_mode;
    bool m_hasBegun = false;
    EditedMulti m_edited;
    ProgramSelection m_selected{}; // the performance
};

} // namespace CMA
