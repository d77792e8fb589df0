#pragma once

#include "cma/jobs/voicereflect.h"
#include "cma/models/programselector.h"
#include "contsrv/contenttypes.h"
#include "contsrv/data.h"

#include <map>

namespace CMA {

// An edited multi or performance that the user will come back to.
struct EditedMulti {
    bool isEmpty() const { return program.getSize() == 0; }

    ContSrv::Data program;
    std::map<std::uint16_t, ContSrv::Data> voices; // of the parts that have edited ones
    std::uint8_t editState = 0;
};

// Bank select MSB and LSB, and program.
ProgramSelection readSelection(EvtSrv::MemoryHolder& arg);

// Loads whole multis and performances into the live models, and takes them out. Both live in the same models;
// a performance has fewer parts.
class SONORAK_TARNCMA_EXPORT MultiRecallBase : public VoiceReflect {
public:
    using VoiceReflect::VoiceReflect;

    // Loads the stored program and the voices of its parts, or an initial one where none is stored, also into
    // frozen models. With `withRecall`, an edited multi is kept for the edit recall, and mute and solo are
    // switched off.
    void reflectMultiContents(ContSrv::_ContType type, std::uint32_t number, bool withRecall);
    // The same without the voices. They can follow one by one.
    void reflectMultiCommonBlock(ContSrv::_ContType type, std::uint32_t number, bool withRecall);
    void reflectPartVoice(std::uint16_t part);
    // The voices that weren't kept are loaded from the store. Result_DoNothing when nothing was kept at all.
    std::uint32_t recallEditedMulti(const EditedMulti& edited);

protected:
    // How many parts the current mode has.
    std::uint16_t currentPartSum() const;
    // The number is either the one that is selected, or only the one that is shown as current.
    ProgramSelection selectedPerformance() const;
    void selectPerformance(const ProgramSelection& selection, ProgramSelector::Element number);
    static std::uint32_t contentNumberOf(const ProgramSelection& performance);
    void reflectPerformance(const ProgramSelection& performance);

    void escapeEditedMulti(EditedMulti& edited, bool withVoices);
    // The same, and the program is as edited as it was.
    std::uint32_t recallEditedMultiAndState(const EditedMulti& edited);

private:
    void loadMultiContents(ContSrv::_ContType type, std::uint32_t number);
    void preReflectMulti(bool withRecall);
    void postReflectMulti();
    void keepEditedMulti();
};

} // namespace CMA
