#pragma once

#include "cma/jobs/comparison.h"
#include "cma/jobs/voicereflect.h"
#include "cma/models/programselector.h"
#include "contsrv/data.h"

#include <map>

namespace CMA {

// Parameters of a part, by element.
using PartValues = std::map<std::uint16_t, std::uint8_t>;

// Lets the user hear other voices on a part. This class compares with the stored voice; its arguments are the
// part.
class SONORAK_TARNCMA_EXPORT VoiceRecallCompare : public Comparison<VoiceReflect> {
public:
    using Comparison::Comparison;

protected:
    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;

    // Whether the part has another voice than the one that is to come back, which must not be kept.
    bool isComparing(std::uint16_t part);
    // Rewound. Empty until something is kept in it.
    ContSrv::Data& getRecallBuffer(std::uint16_t key);
    void releaseRecallBuffer(std::uint16_t key) { m_recallBuffers.erase(key); }
    // Without telling the instrument.
    void recallVoiceFromBuffer(ContSrv::Data& buffer, std::uint16_t part);
    // Take a voice away, let the part play others, and bring it back. A part has parameters that follow its
    // voice: they come back too.
    ContSrv::Data& escapeEditedVoice(std::uint16_t part);
    std::uint32_t reflectComparedVoice(std::uint32_t contentNumber, std::uint16_t part);
    void recallEditedVoice(ContSrv::Data& buffer, std::uint16_t part);

private:
    // Loads a voice and remembers the part's parameters that it changes.
    template <typename Load>
    void loadVoice(std::uint16_t part, Load load);

    std::map<std::uint16_t, ContSrv::Data> m_recallBuffers;
    std::map<std::uint16_t, PartValues> m_changedPartValues;
};

// Tries stored voices on a part, whose models take no other values meanwhile.
class SONORAK_TARNCMA_EXPORT VoiceTryComparison : public VoiceRecallCompare {
public:
    using VoiceRecallCompare::VoiceRecallCompare;

    // Bank select MSB and LSB, program, and part.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

protected:
    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;
};

// The search for a voice by category. It ends with the voice that was selected before, edited or not, or with
// the one that was found.
class SONORAK_TARNCMA_EXPORT VoiceTryComparisonOfCtgrySrch : public VoiceRecallCompare {
public:
    using VoiceRecallCompare::VoiceRecallCompare;

protected:
    // Part and `keepEdited`.
    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    // Part, `goBack` and `withEdited`.
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;

    void beginSearch(std::uint16_t part, bool keepEdited);
    void endSearch(std::uint16_t part, bool goBack, bool withEdited);
    virtual void saveVoiceSelect(std::uint16_t part);
    // With `keepProgramChange`, the selection loads its stored voice.
    virtual void restoreVoiceSelect(std::uint16_t part, bool keepProgramChange);
    // The candidates are not to be kept for the edit recall. The edited voice is, when the search ends
    // without it.
    virtual void setRecallEnabled(bool enable);
    virtual void copyToRecallBuffer(const ContSrv::Data& buffer, std::uint16_t part);

    ProgramSelection m_savedSelect{0x3F, 0, 0};

private:
    std::uint8_t m_savedVoiceType = 0;
    PartValues m_savedPartValues; // which follow the voice of the part
};

// Keeps the last edited voice of voice mode, of each type, until another one is edited and left. It can be
// recalled any number of times.
class SONORAK_TARNCMA_EXPORT JobVoiceRecall : public VoiceRecallCompare {
public:
    using VoiceRecallCompare::VoiceRecallCompare;

    // Whether it keeps and recalls.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    void keep(const ContSrv::Data& voice, std::uint8_t voiceType);

protected:
    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;

private:
    bool m_isEnabled = true;
};

} // namespace CMA
