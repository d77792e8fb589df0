/*
 * Loads a voice for the metronome from stored content into a part, then the waveform files it
 * needs. The part and voice come either from an event's argument or, for the click, from the
 * system's click type; both ways meet in reflectVoiceWithWaveformFiles. The content is read in
 * sequence, so the recall has to follow the order in which it is laid out.
 */
#include "cma/jobs/metronomereflect.h"

#include "cma/jobs/storedcontent.h"
#include "cma/jobs/switchscope.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

// The reads have to keep this order and these widths: 16 bits for the part, then a byte each.
std::uint32_t MetronomeReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto part = arg->read<std::uint16_t>();
    const auto msb = arg->read<std::uint8_t>();
    const auto lsb = arg->read<std::uint8_t>();
    const auto program = arg->read<std::uint8_t>();
    return reflectVoiceWithWaveformFiles(JobTools::getVoiceContentNumber(msb, lsb, program), part);
}

std::uint32_t MetronomeReflect::reflectVoiceWithWaveformFiles(std::uint32_t contentNumber,
                                                              std::uint16_t part) {
    ContSrv::Data content;
    // Checked before any status or model is touched, so a failure has nothing to undo.
    if (!readContent(*m_tools, ContSrv::ContType_Voice, contentNumber, content))
        return JOB::Result_OpenContentsError;
    const SwitchScope reflecting(*m_tools, &JobTools::changeStatusReflectVoiceExecut, true);
    recallMetronomeVoiceData(&content, part);
    reflectWaveformFiles(part);
    return JOB::Result_Success;
}

// The click type serves as the program number within one fixed bank: type 2 is program 2 of
// clickVoiceBank.
std::uint32_t MetronomeReflect::reflectClickVoice() {
    const auto clickType = getSysModel()->sequencer.param8.value(SequencerParam8::ClickType);
    return reflectVoiceWithWaveformFiles(
        JobTools::getVoiceContentNumber(clickVoiceBank.msb, clickVoiceBank.lsb, clickType),
        VoiceParameterModel::MetronomePart);
}

// It has no effects and no arpeggio.
void MetronomeReflect::recallMetronomeVoiceData(ContSrv::Data* data, std::uint16_t part) {
    const SwitchScope transfer(*m_tools, &JobTools::changeStatusSendTgiType, true);
    m_tools->deserializeDataToVoiceCommonNode(data, part);
    // The blocks are passed over, not left out, as the elements come after them in the data.
    for (int i = 0; i < 3; ++i) m_tools->skipData(data); // insertion, reverb and chorus
    recallElements(data, part);
    m_tools->storeTgBulkVoice(part, false);
}

} // namespace CMA
