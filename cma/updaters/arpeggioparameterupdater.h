/*
 * Declares the object that keeps the arpeggio's specs and updaters together, so that its lifetime
 * is the time in which changes are sent.
 */
#pragma once

#include "cma/updaters/markingupdaters.h"
#include "cma/updaters/sysexspecinterfaces.h"

namespace CMA {

// ProgramUpdater makes an arpeggio edit mark the multi or performance, or in voice mode the voice,
// since every program has arpeggios.
template <typename T>
using ArpeggioUpdaterToSendMIDIMeassage = ProgramUpdater<UpdaterToSendMIDIMeassage<T>>;

// Sends what changes in the arpeggios, from its construction on.
class SONORAK_TARNCMA_EXPORT ArpeggioParameterUpdater {
public:
    ArpeggioParameterUpdater(Assistant* assistant, SysExMessageBuffer* sysExBuffer);

private:
    // The specs stand before the updaters because members are built in this order and destroyed in
    // reverse: the updaters are built on them and must not outlive them.
    CommonParamsSysExSpecIFaceTableForAllMode<std::uint8_t> m_common8Spec;
    CommonParamsSysExSpecIFaceTableForAllMode<std::uint16_t> m_common16Spec;
    PartParamsSysExSpecIFaceTableForAllMode<std::uint8_t> m_part8Spec;
    PartParamsSysExSpecIFaceTableForAllMode<std::uint16_t> m_part16Spec;

    ArpeggioUpdaterToSendMIDIMeassage<std::uint8_t> m_common8;
    ArpeggioUpdaterToSendMIDIMeassage<std::uint16_t> m_common16;
    ArpeggioUpdaterToSendMIDIMeassage<std::uint8_t> m_part8;
    ArpeggioUpdaterToSendMIDIMeassage<std::uint16_t> m_part16;
};

} // namespace CMA
