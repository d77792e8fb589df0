/*
 * Moves single records between the models and data, where the caller decides which comes next. A
 * serialize method writes one record at the data's position, so the order of the calls becomes the
 * layout of the content. A deserialize method reads one into its node and then flushes through the
 * send tools. The skip methods pass over a record and send the node's present values again, and
 * the initialize methods put initial values in its place; both end in the same flush. The
 * arpeggio's start and finish methods set a flag around its reading.
 */
#include "cma/jobtools/contentrecords.h"
#include "cma/jobtools/jobtools.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

using Content::Place;
using Content::Record;
using ContSrv::Data;

// Needs data, as it is dereferenced here; skip is the one that takes a null pointer. The default
// place serves records that a multi or the system has once.
void write(JobTools& tools, Data* data, const Record& record, Place place = {0}) {
    Content::write(*data, *tools.getCoreModel(), record, place);
}

void flush(JobTools& tools, const Record& record, std::uint16_t part) {
    // A pointer to a member function of the send tools. It is null for records that need no flush.
    if (record.flush) (tools.getSendMessageTools()->*record.flush)(part);
}

void read(JobTools& tools, Data* data, const Record& record, Place place = {0}) {
    Content::read(*data, *tools.getCoreModel(), record, place);
    // Comes after the read, so that it finds the new values. It goes by part even for an element:
    // {5, 2} flushes part 5.
    flush(tools, record, place.part);
}

// Reads over a record and has the updaters hand on the values that the node keeps.
template <typename Resend>
void skip(JobTools& tools, Data* data, const Record& record, Place place, Resend resend) {
    // Without data there is nothing to read over, and the call only sends the node's values again.
    if (data) tools.skipData(data);
    auto& models = *tools.getCoreModel();
    // Where the models have no node for this place, nothing is resent, but the record is still
    // read over and the flush still comes.
    if (auto* node = record.node(models, place)) {
        // Resending runs in the same kind of scope as initializing a common or element node does.
        // It closes with this block, before the flush.
        const Content::WriteScope scope(record, models, *node);
        resend();
    }
    flush(tools, record, place.part);
}

// Serves reverb and chorus. The 16-bit values go first here, whereas elements and insertions send
// their 8-bit ones first.
void resend(SystemEffectNode& effect) {
    effect.param16.resendAll(true);
    effect.param8.resendAll(true);
}

} // namespace

void JobTools::serializeDataFromVoiceCommonNode(Data* data, std::uint16_t part) {
    write(*this, data, Content::voiceCommon, {part});
}
void JobTools::serializeDataFromVoiceElementSum(Data* data, std::uint16_t part) {
    // The width is spelled out because readers take the count back as 32 bits. In a stored voice
    // it belongs behind the chorus and in front of element 0, and as many elements as it says have
    // to follow.
    data->write(std::uint32_t{getVoiceModel(part)->common.param8.value(VoiceCommonParam8::NumberOfElement)});
}
void JobTools::serializeDataFromVoiceElementNode(Data* data, std::uint16_t part, std::uint16_t element) {
    write(*this, data, Content::voiceElement, {part, element});
}
void JobTools::serializeDataFromVoiceInsertionNode(Data* data, std::uint16_t part) {
    write(*this, data, Content::voiceInsertion, {part});
}
void JobTools::serializeDataFromVoiceAuditionNode(Data* data, std::uint16_t part) {
    write(*this, data, Content::voiceAudition, {part});
}
void JobTools::serializeDataFromMultiCommonNode(Data* data) {
    write(*this, data, Content::multiCommon);
}
void JobTools::serializeDataFromMultiReverbNode(Data* data) {
    write(*this, data, Content::reverb);
}
void JobTools::serializeDataFromMultiChorusNode(Data* data) {
    write(*this, data, Content::chorus);
}
void JobTools::serializeDataFormMultiInsertionNode(Data* data) {
    write(*this, data, Content::adInsertion);
}
void JobTools::serializeDataFromMultiMasterEqNode(Data* data) {
    write(*this, data, Content::masterEq);
}
void JobTools::serializeDataFromMultiMasterEffectNode(Data* data) {
    write(*this, data, Content::masterEffect);
}
void JobTools::serializeDataFromMultiPartNode(Data* data, std::uint16_t part) {
    write(*this, data, Content::part, {part});
}
// In stored content this record belongs to a voice, behind its elements; the table of a multi has
// none.
void JobTools::serializeDataFromMultiPartEqNode(Data* data, std::uint16_t part) {
    write(*this, data, Content::partEq, {part});
}
// The index counts audio inputs, not parts. A stored multi has two of them, so 0 and 1.
void JobTools::serializeDataFromMultiAudioInputPartNode(Data* data, std::uint16_t index) {
    write(*this, data, Content::audioInputPart, {index});
}
void JobTools::serializeDataFromArpeggioCommonNode(Data* data) {
    write(*this, data, Content::arpeggioCommon);
}
void JobTools::serializeDataFromArpeggioPartNode(Data* data, std::uint16_t part) {
    write(*this, data, Content::arpeggioPart, {part});
}
void JobTools::serializeDataFromSystemNode(Data* data) {
    write(*this, data, Content::system);
}
void JobTools::serializeDataFromSystemMasterEqNode(Data* data) {
    write(*this, data, Content::systemMasterEq);
}
void JobTools::serializeDataFromSystemMasterEffectNode(Data* data) {
    write(*this, data, Content::systemMasterEffect);
}

void JobTools::deserializeDataToVoiceCommonNode(Data* data, std::uint16_t part) {
    read(*this, data, Content::voiceCommon, {part});
}
// The flush for the part follows each element, so reading four elements asks for it four times.
void JobTools::deserializeDataToVoiceElementNode(Data* data, std::uint16_t part, std::uint16_t element) {
    read(*this, data, Content::voiceElement, {part, element});
}
void JobTools::deserializeDataToVoiceInsertionNode(Data* data, std::uint16_t part) {
    read(*this, data, Content::voiceInsertion, {part});
}
void JobTools::deserializeDataToVoiceAuditionNode(Data* data, std::uint16_t part) {
    read(*this, data, Content::voiceAudition, {part});
}
void JobTools::deserializeDataToMultiCommonNode(Data* data) {
    read(*this, data, Content::multiCommon);
}
// The part also tells the flush whom the reverb is for, so it matters here although the model has
// a single reverb. The same holds for the chorus.
void JobTools::deserializeDataToMultiReverbNode(Data* data, std::uint16_t part) {
    read(*this, data, Content::reverb, {part});
}
void JobTools::deserializeDataToMultiChorusNode(Data* data, std::uint16_t part) {
    read(*this, data, Content::chorus, {part});
}
void JobTools::deserializeDataToMultiInsertionNode(Data* data) {
    read(*this, data, Content::adInsertion);
}
void JobTools::deserializeDataToMultiMasterEqNode(Data* data) {
    read(*this, data, Content::masterEq);
}
void JobTools::deserializeDataToMultiMasterEffectNode(Data* data) {
    read(*this, data, Content::masterEffect);
}
void JobTools::deserializeDataToMultiPartNode(Data* data, std::uint16_t part) {
    read(*this, data, Content::part, {part});
}
void JobTools::deserializeDataToMultiPartEqNode(Data* data, std::uint16_t part) {
    read(*this, data, Content::partEq, {part});
}
void JobTools::deserializeDataToMultiAudioInputPartNode(Data* data, std::uint16_t index) {
    read(*this, data, Content::audioInputPart, {index});
}
void JobTools::deserializeDataToArpeggioCommonNode(Data* data) {
    read(*this, data, Content::arpeggioCommon);
}
void JobTools::deserializeDataToArpeggioPartNode(Data* data, std::uint16_t part) {
    read(*this, data, Content::arpeggioPart, {part});
}
void JobTools::deserializeDataToWaveformCommonNode(Data* data, std::uint16_t part,
                                                   ModelSrv::ModelNode* node) {
    // Waveform nodes have no Record here: the caller hands in the node, and the part's buffer is
    // sent directly instead of through a record's flush.
    Content::readNode(*data, *node, true);
    m_sendTools->sendTgiWaveformBuffer(part);
}
void JobTools::deserializeDataToWaveformKeybankNode(Data* data, std::uint16_t part,
                                                    ModelSrv::ModelNode* node) {
    // Keybanks take the same path, so the buffer is sent again after each one.
    deserializeDataToWaveformCommonNode(data, part, node);
}

void JobTools::initializeDataToVoiceCommonNode(std::uint16_t part, std::uint8_t voiceType) {
    auto& common = getVoiceModel(part)->common;
    {
        // The block is there to end the scope before the flush.
        const Content::WriteScope scope(Content::voiceCommon, *m_coreModel, common);
        common.initialize(voiceType, true);
    }
    flush(*this, Content::voiceCommon, part);
}

// A normal voice keeps the waves that it plays.
void JobTools::initializeDataToVoiceElementNode(std::uint16_t part, std::uint16_t element,
                                                std::uint8_t voiceType) {
    const bool keepWave = voiceType == VoiceParameterModel::NormalVoice;
    auto& node = *getVoiceModel(part)->elements.getElement(element);
    {
        const Content::WriteScope scope(Content::voiceElement, *m_coreModel, node);
        for (std::uint16_t i = 0; i < node.param8.getElementSum(); ++i) {
            // Bank and waveform number belong together, so both are kept or both are reset. If
            // only the bank were kept, user waveform 12 would turn into whichever user waveform
            // has the default number. A kept value is still written, with the same flag as the
            // defaults, and so isn't left out of the pass.
            if (keepWave && i == VoiceElementParam8::WaveSelect)
                node.param8.write(i, node.param8.value(i), true);
            else
                node.param8.writeDefault(i, true);
        }
        if (keepWave)
            node.param16.write(0, node.param16.value(0), true);
        else
            node.param16.writeDefault(0, true);
    }
    flush(*this, Content::voiceElement, part);
}

void JobTools::initializeDataToVoiceInsertionNode(std::uint16_t part) {
    getVoiceModel(part)->insertion.initialize(true);
    flush(*this, Content::voiceInsertion, part);
}
void JobTools::initializeDataToMultiReverbNode(std::uint16_t part) {
    // There is one reverb in the multi model whatever the part; the part is only passed to the
    // flush.
    getMultiModel()->reverb.initialize(true);
    flush(*this, Content::reverb, part);
}
void JobTools::initializeDataToMultiChorusNode(std::uint16_t part) {
    getMultiModel()->chorus.initialize(true);
    flush(*this, Content::chorus, part);
}

void JobTools::skipDataToVoiceCommonNode(Data* data, std::uint16_t part) {
    skip(*this, data, Content::voiceCommon, {part},
         [&] { getVoiceModel(part)->common.param8.resendAll(true); });
}
void JobTools::skipDataToVoiceElementNode(Data* data, std::uint16_t part, std::uint16_t element) {
    skip(*this, data, Content::voiceElement, {part, element}, [&] {
        // The node is fetched without a check, which is fine because skip calls this only when the
        // record has found its node.
        auto& node = *getVoiceModel(part)->elements.getElement(element);
        node.param8.resendAll(true);
        node.param16.resendAll(true);
    });
}
void JobTools::skipDataToVoiceInsertionNode(Data* data, std::uint16_t part) {
    skip(*this, data, Content::voiceInsertion, {part}, [&] {
        auto& insertion = getVoiceModel(part)->insertion;
        insertion.param8.resendAll(true);
        insertion.param16.resendAll(true);
        // The blocks hold 16-bit values of their own, which the two calls above don't reach.
        for (std::uint16_t i = 0; i < insertion.blocks.getElementSum(); ++i)
            insertion.blocks.getElement(i)->param16.resendAll(true);
    });
}
void JobTools::skipDataToMultiReverbNode(Data* data, std::uint16_t part) {
    skip(*this, data, Content::reverb, {part}, [&] { resend(getMultiModel()->reverb); });
}
void JobTools::skipDataToMultiChorusNode(Data* data, std::uint16_t part) {
    skip(*this, data, Content::chorus, {part}, [&] { resend(getMultiModel()->chorus); });
}

void JobTools::startDeserializeDataToArpeggio() {
    // Stays 1 until finishDeserializeDataToArpeggio is called, so each start needs its finish,
    // also when reading fails in between. It is a flag and not a count: after two starts, the
    // first finish already clears it.
    getArpeggioModel()->commonFlag.param8.write(ArpeggioCommonFlagParam8::Reflect, 1);
}
void JobTools::finishDeserializeDataToArpeggio() {
    getArpeggioModel()->commonFlag.param8.write(ArpeggioCommonFlagParam8::Reflect, 0);
}

} // namespace CMA
