#pragma once

#include "cma/jobs/jobreceiver.h"

namespace CMA {

// Gives the live multi or performance the values of the initial one.
class SONORAK_TARNCMA_EXPORT MultiInitBase : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    struct Selection {
        bool common = false;
        std::uint16_t parts = 0; // a bit for each
        std::uint8_t audioInputParts = 0;
        bool gm = false; // the voices are those of General MIDI
    };

    // The parts keep the voices that they have loaded.
    void initializeAll(bool gm = false);
    // For the user, with the voices that the parts select then.
    std::uint32_t initializeEditedMulti(const Selection& selection, bool all = false);

protected:
    virtual Selection everything() const = 0;
    virtual const char* initialMultiName() const = 0;
    virtual void initializePartParameters(std::uint16_t part, ModelParams<std::uint8_t>& block) const;

private:
    void initializeMulti(const Selection& selection);
    void initializeMultiCommon(bool gm);
    void initializeMultiPart(std::uint16_t part, bool gm);
    void initializeAudioInputPart(std::uint16_t index);
};

class SONORAK_TARNCMA_EXPORT JobMixInit : public MultiInitBase {
public:
    using MultiInitBase::MultiInitBase;

    // `all`, `gm`, `common`, the mask of parts (16 bits) and that of audio input parts. With `all` and `gm`,
    // the multi loses its mixing voices.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

protected:
    Selection everything() const override { return {.common = true, .parts = 0xFFFF, .audioInputParts = 3}; }
    const char* initialMultiName() const override { return "Initialized Multi"; }
};

class SONORAK_TARNCMA_EXPORT JobPerformanceInit : public MultiInitBase {
public:
    using MultiInitBase::MultiInitBase;

    // `all`, `common`, a flag for each part, and one for the A/D input part.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

protected:
    Selection everything() const override { return {.common = true, .parts = 0xF, .audioInputParts = 3}; }
    const char* initialMultiName() const override { return "InitializedPerform"; }
    // Only the first part plays.
    void initializePartParameters(std::uint16_t part, ModelParams<std::uint8_t>& block) const override;
};

} // namespace CMA
