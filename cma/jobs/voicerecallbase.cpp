#include "cma/jobs/voicerecallbase.h"

#include "cma/assistant/groupidmanagementtool.h"
#include "cma/jobs/storedcontent.h"
#include "cma/jobs/switchscope.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"

#include <algorithm>

namespace CMA {

namespace {

// Writes the record of another voice's data at that place, or an empty one.
void writeOtherRecord(JobTools& tools, ContSrv::Data& data, ModelSrv::ModelNode& node,
                      ContSrv::Data* otherVoice, JobTools::SearchPos position) {
    if (!otherVoice || !tools.voiceSearchHead(otherVoice, position, 0)) return tools.skipData(&data, &node);
    const auto record = Content::takeRecord(*otherVoice);
    data.write(static_cast<std::uint32_t>(record.size()));
    data.write(reinterpret_cast<const std::uint8_t*>(record.data()),
               static_cast<std::uint32_t>(record.size()));
}

} // namespace

void VoiceRecallBase::escapeVoiceData(ContSrv::Data* data, std::uint16_t part, ContSrv::Data* otherVoice) {
    if (data->getOpenMode() == ContSrv::OpenMode_Read) return;
    auto& voice = *getVceModel(part);
    auto& multi = *getMltModel();
    auto& arpeggio = *getArpModel();
    const bool hasEffects = isStateVoice();
    const bool hasArpeggio = !isProgramChange();
    const auto write = [&](ModelSrv::ModelNode& node) {
        m_tools->serializeDataFromOptionalNode(data, &node);
    };
    const auto writeIf = [&](bool isOfVoice, ModelSrv::ModelNode& node, JobTools::SearchPos position) {
        isOfVoice ? write(node) : writeOtherRecord(*m_tools, *data, node, otherVoice, position);
    };

    write(voice.common);
    write(voice.insertion);
    writeIf(hasEffects, multi.reverb, JobTools::SearchPos_Reverb);
    writeIf(hasEffects, multi.chorus, JobTools::SearchPos_Chorus);
    const auto elementSum = usedElementSum(part);
    data->write(std::uint32_t{elementSum});
    for (std::uint16_t i = 0; i < elementSum; ++i) write(*voice.elements.getElement(i));
    writeIf(hasEffects, multi.parts.getElement(part)->eq, JobTools::SearchPos_PartEq);
    writeIf(hasEffects && hasArpeggio, arpeggio.common, JobTools::SearchPos_ArpeggioCommon);
    writeIf(hasArpeggio, *arpeggio.parts.getElement(part), JobTools::SearchPos_ArpeggioPart);
    write(voice.audition);
    data->setCurrentOffset(data->cursor());
}

void VoiceRecallBase::recallVoiceData(ContSrv::Data* data, std::uint16_t part) {
    const SwitchScope transfer(*m_tools, &JobTools::changeStatusSendTgiType, true);
    m_tools->deserializeDataToVoiceCommonNode(data, part);
    m_tools->deserializeDataToVoiceInsertionNode(data, part);
    const auto systemEffects = data->tell();
    m_tools->skipData(data);
    m_tools->skipData(data);
    recallElements(data, part);
    m_tools->storeTgBulkVoice(part, false);

    // The effects come behind the voice, whatever their place in the data is.
    const auto partEq = data->tell();
    if (isStateVoice()) {
        data->seek(systemEffects, 0);
        m_tools->deserializeDataToMultiReverbNode(data, part);
        m_tools->deserializeDataToMultiChorusNode(data, part);
        data->seek(partEq, 0);
        m_tools->deserializeDataToMultiPartEqNode(data, part);
    } else {
        m_tools->skipData(data);
    }
    recallVoiceDataToArpeggioBlock(data, part);
    recallVoiceDataToAuditionBlock(data, part);
}

std::uint16_t VoiceRecallBase::usedElementSum(std::uint16_t part) const {
    auto& voice = *getVceModel(part);
    const std::uint16_t used = voice.common.param8.value(VoiceCommonParam8::NumberOfElement);
    return std::min(used, voice.getElementSum());
}

void VoiceRecallBase::recallElements(ContSrv::Data* data, std::uint16_t part) {
    const auto elementSum = getVceModel(part)->getElementSum();
    std::uint32_t count = 0;
    data->read(&count);
    for (std::uint32_t i = 0; i < count && !data->isEnd(); ++i) {
        if (i < elementSum)
            m_tools->deserializeDataToVoiceElementNode(data, part, static_cast<std::uint16_t>(i));
        else
            m_tools->skipData(data);
    }
}

void VoiceRecallBase::recallVoiceDataToArpeggioBlock(ContSrv::Data* data, std::uint16_t part) {
    if (isProgramChange()) {
        m_tools->skipData(data);
        m_tools->skipData(data);
        return;
    }
    m_tools->startDeserializeDataToArpeggio();
    if (isStateVoice())
        m_tools->deserializeDataToArpeggioCommonNode(data);
    else
        m_tools->skipData(data);
    if (isArpeggioOfVoice(part))
        m_tools->deserializeDataToArpeggioPartNode(data, part);
    else
        m_tools->skipData(data);
    m_tools->finishDeserializeDataToArpeggio();
}

// Voices from before there were audition phrases end in front of theirs.
void VoiceRecallBase::recallVoiceDataToAuditionBlock(ContSrv::Data* data, std::uint16_t part) {
    if (data->isEnd())
        getVceModel(part)->audition.initialize(true);
    else
        m_tools->deserializeDataToVoiceAuditionNode(data, part);
}

bool VoiceRecallBase::isProgramChange() const {
    return m_tools->currentGroupId() == GroupId_Program;
}

bool VoiceRecallBase::isArpeggioOfVoice(std::uint16_t part) const {
    if (isStateVoice()) return true;
    auto& block = getMltModel()->parts.getElement(part)->param8;
    return !m_tools->isStatusReflectMultiExecut() && block.value(MultiPartParam8::VoiceToArpTypeSwitch) == 1;
}

std::uint8_t VoiceRecallBase::traceVoiceType(std::uint32_t contentNumber) {
    const BankSelect bank{static_cast<std::uint8_t>(contentNumber >> 16),
                          static_cast<std::uint8_t>(contentNumber >> 8)};
    return isDrumVoiceBank(bank) ? VoiceParameterModel::DrumVoice : VoiceParameterModel::NormalVoice;
}

std::uint32_t VoiceRecallBase::getVoiceData(std::uint32_t contentNumber, ContSrv::Data& out,
                                            bool makeInitial) {
    ContSrv::Data stored;
    if (readContent(*m_tools, ContSrv::ContType_Voice, contentNumber, stored) &&
        m_tools->voiceSearchHead(&stored, JobTools::SearchPos_ArpeggioPart, 0)) {
        out.MemoryHolder::operator=(stored);
        return JOB::Result_Success;
    }
    if (!makeInitial) return JOB::Result_OpenContentsError;
    const std::unique_ptr<TemporaryCoreModel> models(m_tools->createTemporaryModel());
    m_tools->initTemporaryVoiceModel(models.get(), 0,
                                     traceVoiceType(contentNumber) == VoiceParameterModel::NormalVoice);
    m_tools->initTemporaryMultiModel(models.get(), StmcSrv::StateTyp_GeneralVoice);
    m_tools->initTemporaryArpeggioModel(models.get(), true, 0, true);
    return m_tools->serializeVoiceDataFromTemporaryModel(models.get(), &out, 0);
}

void VoiceRecallBase::reflectWaveformFiles(std::uint16_t part) {
    auto& voice = *getVceModel(part);
    for (std::uint16_t i = 0; i < usedElementSum(part); ++i) {
        auto& element = *voice.elements.getElement(i);
        reflectWaveform(element.param16.value(0), element.param8.value(VoiceElementParam8::WaveSelect), part,
                        i);
    }
}

} // namespace CMA
