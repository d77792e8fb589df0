#pragma once

#include "cma/jobs/voicerecallbase.h"

#include <functional>
#include <span>

namespace CMA {

// Gives the voice of a part the values of the initial voice. What isn't selected keeps its values, and the
// instrument gets them again.
class SONORAK_TARNCMA_EXPORT JobVoiceInitBase : public VoiceRecallBase {
public:
    using VoiceRecallBase::VoiceRecallBase;

    void initializeVoice(std::uint16_t part, std::uint8_t voiceType);

protected:
    struct Selection {
        bool common; // everything but the elements
        std::function<bool(std::uint16_t)> isElementSelected;
        bool waves; // of the selected elements
    };
    std::uint32_t initializeBlocks(std::uint16_t part, std::uint8_t voiceType, const Selection& selection);
    // For the user, in voice mode.
    std::uint32_t initializeEditedVoice(std::uint8_t voiceType, const Selection& selection);

private:
    void initializeVoiceOtherBlocks(std::uint16_t part);
    void resendVoiceOtherBlocks(std::uint16_t part);
};

class SONORAK_TARNCMA_EXPORT JobVoiceInitNormal : public JobVoiceInitBase {
public:
    using JobVoiceInitBase::JobVoiceInitBase;

    // `all`, `waves`, `common` and the element mask, each a byte.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    std::uint32_t initialize(std::uint16_t part, bool all, bool waves, bool common, std::uint8_t elementMask);

private:
    static Selection select(bool all, bool waves, bool common, std::uint8_t elementMask);
};

class SONORAK_TARNCMA_EXPORT JobVoiceInitDrum : public JobVoiceInitBase {
public:
    using JobVoiceInitBase::JobVoiceInitBase;

    // `all`, `waves`, `common`, `oneKey` and the key, each a byte.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    std::uint32_t initialize(std::uint16_t part, bool all, bool waves, bool common, bool oneKey,
                             std::uint8_t key);
    // With `all`, the waves of all keys are initialised too.
    std::uint32_t initialize(std::uint16_t part, bool all, bool waves, bool common,
                             std::span<const bool> keys);

private:
    static Selection select(bool all, bool waves, bool common, bool oneKey, std::uint8_t key);
};

} // namespace CMA
