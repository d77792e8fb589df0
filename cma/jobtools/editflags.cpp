/*
 * Sets and clears the marks for edited programs in the additional model by writing 1 or 0. The
 * multi has one mark in the common block, and each voice has one in the block of its part. Master
 * and remote have theirs in their own nodes, under another parameter.
 */
#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

void JobTools::setEditFlagToMulti() {
    getAdditionalModel()->common.param8.write(ADD::CommonParam8::ModeEditCompare, 1);
}
void JobTools::clearEditFlagToMulti() {
    getAdditionalModel()->common.param8.write(ADD::CommonParam8::ModeEditCompare, 0);
}
// The mark belongs to this part alone, so other edited voices keep theirs. The part must be one
// that the additional model has, since the element is used without a test.
void JobTools::setEditFlagToVoice(std::uint16_t part) {
    getAdditionalModel()->parts.getElement(part)->param8.write(ADD::PartParam8::ModeEditCompare, 1);
}
void JobTools::clearEditFlagToVoice(std::uint16_t part) {
    getAdditionalModel()->parts.getElement(part)->param8.write(ADD::PartParam8::ModeEditCompare, 0);
}
void JobTools::setEditFlagToMaster() {
    getAdditionalModel()->master.param8.write(ADD::MasterParam8::ModeEdit, 1);
}
void JobTools::clearEditFlagToMaster() {
    getAdditionalModel()->master.param8.write(ADD::MasterParam8::ModeEdit, 0);
}
void JobTools::setEditFlagToRemote() {
    getAdditionalModel()->remote.param8.write(ADD::RemoteParam8::ModeEdit, 1);
}
void JobTools::clearEditFlagToRemote() {
    getAdditionalModel()->remote.param8.write(ADD::RemoteParam8::ModeEdit, 0);
}

bool JobTools::setCompareStateFlag(bool comparing) {
    getAdditionalModel()->common.param8.write(ADD::CommonParam8::CompareStateFlag, comparing);
    return true;
}

} // namespace CMA
