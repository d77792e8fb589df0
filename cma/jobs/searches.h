#pragma once

#include "cma/jobs/comparisons.h"
#include "cma/jobs/editrecalls.h"
#include "cma/jobs/performancecreator.h"
#include "cma/jobs/requests.h"

// Searches for a program by category. They end with the one that was selected before, edited or not, or with
// the one that was found. None begins or goes on while the models are frozen for a comparison.
namespace CMA {

// What the found voices change in their part comes back together with the voice.
class VoiceSearch {
public:
    // In voice mode. The edited voice goes to the edit recall where the search ends without it.
    VoiceSearch(JobTools& tools, VoiceRecall& recall) : m_tools(tools), m_recall(&recall) {}
    // For parts of multis and performances.
    explicit VoiceSearch(JobTools& tools) : m_tools(tools) {}

    std::uint32_t begin(std::uint16_t part, bool keepEdited);
    std::uint32_t tryVoice(std::uint16_t part, const ProgramSelection& voice);
    std::uint32_t end(std::uint16_t part, bool goBack, bool withEdited);
    bool isOn(std::uint16_t part) const { return m_before.contains(part); }

private:
    struct Before {
        ProgramSelection selection;
        PartValues partValues;
        std::uint8_t voiceType;
        ContSrv::Data editedVoice; // if there was one
        ContSrv::Data arpeggio;    // of a part, with the edit state of its multi
        std::uint8_t editState;
    };

    ModelParams<std::uint8_t>& selectionOf(std::uint16_t part);
    void select(std::uint16_t part, const ProgramSelection& voice);
    void restoreSelection(std::uint16_t part, Before& before, bool load);

    JobTools& m_tools;
    VoiceRecall* m_recall = nullptr;
    std::map<std::uint16_t, Before> m_before;
};

class PerformanceSearch {
public:
    PerformanceSearch(JobTools& tools, MultiRecall& recall) : m_tools(tools), m_recall(recall) {}

    std::uint32_t begin(bool keepEdited);
    std::uint32_t end(bool goBack, bool withEdited);
    bool isOn() const { return m_isOn; }

private:
    JobTools& m_tools;
    MultiRecall& m_recall;
    bool m_isOn = false;
    ProgramSelection m_selected{0x3F, 0x40, 0};
    EditedMulti m_edited;
};

// For a voice of a performance, or for one that the performance creator adds.
class PerformanceVoiceSearch {
public:
    explicit PerformanceVoiceSearch(JobTools& tools) : m_tools(tools), m_search(tools), m_creator(tools) {}

    std::uint32_t begin(const BeginPerfVoiceSearch& request);
    std::uint32_t tryVoice(const ReflectFoundPerfVoice& request);
    std::uint32_t end(bool goBack, bool withEdited);
    bool isOn() const { return m_isCreating || m_search.isOn(m_part); }

private:
    JobTools& m_tools;
    VoiceSearch m_search;
    PerformanceCreator m_creator;
    std::uint16_t m_part = 0;
    bool m_isCreating = false;
};

} // namespace CMA
