#pragma once

#include "cma/jobs/multis.h"
#include "cma/models/watchingupdater.h"

#include <memory>

namespace CMA {

class CoreModel;

// Adds a part to the performance and lets the user try voices on it. The performance may be a new one, made
// around the voice of voice mode.
class PerformanceCreator {
public:
    enum Kind : std::uint8_t { Kind_None, Kind_Layer, Kind_Split, Kind_Drum };
    enum Origin : std::uint8_t { Origin_Voice = 1, Origin_Performance = 2 };

    explicit PerformanceCreator(JobTools& tools) : m_tools(tools) {}

    // The user comes from one part; another gets the voices. With an unknown origin, it is `targetPart`.
    void begin(Kind kind, std::uint8_t origin, std::uint8_t userPart, std::uint8_t targetPart,
               bool keepEdited);
    // The point and the side are those of a split.
    std::uint32_t tryVoice(const ProgramSelection& voice, std::uint8_t splitPoint, std::uint8_t splitSide);
    std::uint32_t end(bool goBack, bool withEdited);
    void stopSplit() { m_splitUpdater.reset(); }

private:
    void createFromVoice();
    void takeTempo(CoreModel& voice);
    void takeSettingsOfVoiceMode(CoreModel& voice);
    void preparePartOfVoice(VoiceParameterModel& voice);
    void addPart();
    void playDrumsByArpeggio();
    ModelParams<std::uint8_t>& part(std::uint16_t part) const;

    JobTools& m_tools;
    Kind m_kind = Kind_None;
    std::uint8_t m_origin = 0;
    std::uint8_t m_userPart = 0;
    std::uint8_t m_targetPart = 0;
    ProgramSelection m_savedPerformance{0x3F, 0x40, 0};
    EditedMulti m_edited;
    std::unique_ptr<WatchingUpdater<std::uint8_t>> m_splitUpdater;
};

} // namespace CMA
