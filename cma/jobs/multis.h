#pragma once

#include "cma/jobs/voices.h"
#include "contsrv/contenttypes.h"

#include <map>

// Multis and performances as whole programs. Both live in the same models; a performance has fewer parts.
namespace CMA {

std::uint16_t programPartSum(JobTools& tools);

// Loads a stored program with the voices of its parts, or an initial one where none is stored, also into
// frozen models.
void loadMulti(JobTools& tools, ContSrv::_ContType type, std::uint32_t number, LoadFor purpose);
// The same without the voices. They can follow one by one.
void loadMultiCommon(JobTools& tools, ContSrv::_ContType type, std::uint32_t number, LoadFor purpose);
void loadPartVoice(JobTools& tools, std::uint16_t part, LoadFor purpose);

// The content server is to know it, as each multi has mixing voices of its own.
void setCurrentMulti(JobTools& tools, std::uint32_t number);

// An edited program that the user will come back to.
struct EditedMulti {
    bool isEmpty() const { return program.getSize() == 0; }

    ContSrv::Data program;
    std::map<std::uint16_t, ContSrv::Data> voices; // of the parts that have edited ones
    std::uint8_t editState = 0;
};
EditedMulti keepMulti(JobTools& tools, bool withVoices);
// The voices that weren't kept are loaded from the store. Result_DoNothing when nothing was kept at all.
std::uint32_t restoreMulti(JobTools& tools, const EditedMulti& edited);
// The same, and the program is as edited as it was.
std::uint32_t restoreMultiAndState(JobTools& tools, const EditedMulti& edited);

// The performance that is selected. The number is either that, or only the one that is shown as current.
ProgramSelection selectedPerformance(JobTools& tools);
void selectPerformance(JobTools& tools, const ProgramSelection& selection, ProgramSelector::Element number);
void loadPerformance(JobTools& tools, const ProgramSelection& performance);

// Which blocks get the values of the initial program.
struct MultiBlocks {
    bool all = false;
    bool common = false;
    std::uint16_t parts = 0; // a bit for each
    std::uint8_t audioInputParts = 0;
    bool gm = false; // the voices are those of General MIDI
};
enum class ProgramKind : std::uint8_t { Multi, Performance };
// For the user, with the voices that the parts select then.
std::uint32_t initializeEditedMulti(JobTools& tools, ProgramKind kind, MultiBlocks blocks);

} // namespace CMA
