#include "base/bytereader.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"

#include <optional>

namespace CMA {

namespace {

using Content::Place;
using Content::Record;
using ContSrv::Data;
using JOB::Result_Success;
using JOB::Result_UnknownError;

// How often a record comes: once; as often as the count in front of the first one says; as often again.
enum class Times : std::uint8_t { Once, Twice, Counted, AsCounted };

struct Section {
    const Record& record;
    Times times = Times::Once;
    std::optional<JobTools::SearchPos> position = {};
};
using Layout = std::span<const Section>;

// Parts and elements beyond the count are not stored. Voices from before the audition end in front of it.
// clang-format off
constexpr Section multiContent[] = {
    {Content::multiCommon,    Times::Once,      JobTools::SearchPos_Common},
    {Content::reverb,         Times::Once,      JobTools::SearchPos_Reverb},
    {Content::chorus,         Times::Once,      JobTools::SearchPos_Chorus},
    {Content::adInsertion,    Times::Once,      JobTools::SearchPos_Insertion},
    {Content::masterEq,       Times::Once,      JobTools::SearchPos_MasterEq},
    {Content::masterEffect,   Times::Once,      JobTools::SearchPos_MasterEffect},
    {Content::part,           Times::Counted,   JobTools::SearchPos_Part},
    {Content::audioInputPart, Times::Twice,     JobTools::SearchPos_AudioInputPart},
    {Content::arpeggioCommon, Times::Once,      JobTools::SearchPos_ArpeggioCommon},
    {Content::arpeggioPart,   Times::AsCounted, JobTools::SearchPos_ArpeggioPart},
};
constexpr Section voiceContent[] = {
    {Content::voiceCommon,    Times::Once,      JobTools::SearchPos_Common},
    {Content::voiceInsertion, Times::Once,      JobTools::SearchPos_Insertion},
    {Content::reverb,         Times::Once,      JobTools::SearchPos_Reverb},
    {Content::chorus,         Times::Once,      JobTools::SearchPos_Chorus},
    {Content::voiceElement,   Times::Counted,   JobTools::SearchPos_Element},
    {Content::partEq,         Times::Once,      JobTools::SearchPos_PartEq},
    {Content::arpeggioCommon, Times::Once,      JobTools::SearchPos_ArpeggioCommon},
    {Content::arpeggioPart,   Times::Once,      JobTools::SearchPos_ArpeggioPart},
    {Content::voiceAudition},
};
constexpr Section masterContent[] = {
    {Content::masterCommon},
    {Content::masterZone, Times::Counted},
};
constexpr Section remoteContent[] = {
    {Content::remoteCommon},
    {Content::remoteController, Times::Counted},
};
// clang-format on

std::uint32_t recordsOf(const Section& section, std::uint32_t count) {
    if (section.times == Times::Once) return 1;
    return section.times == Times::Twice ? 2 : count;
}

// False when the data ends before the section's count.
bool takeCount(const Section& section, Data& data, std::uint32_t& count) {
    return section.times != Times::Counted || data.read(&count) == 1;
}

// A record that comes once is that of the part.
Place placeOf(const Section& section, std::uint16_t part, std::uint32_t i) {
    return section.times == Times::Once ? Place{part} : Place{part, i};
}

std::uint32_t writeContent(Data* data, CoreModel& models, Layout layout, std::uint16_t part,
                           std::uint32_t count) {
    if (!data || data->getOpenMode() == ContSrv::OpenMode_Read) return Result_UnknownError;
    for (const auto& section : layout) {
        if (section.times == Times::Counted) data->write(count);
        for (std::uint32_t i = 0; i < recordsOf(section, count); ++i)
            Content::write(*data, models, section.record, placeOf(section, part, i));
    }
    data->setCurrentOffset(data->cursor()); // a longer content that was there before ends here too
    data->rewind();
    return Result_Success;
}

// Has each record taken, until one isn't.
template <typename Take>
bool takeRecords(Data& data, Layout layout, std::uint16_t part, std::uint32_t& count, Take take) {
    count = 0;
    for (const auto& section : layout) {
        if (!takeCount(section, data, count)) return false;
        for (std::uint32_t i = 0; i < recordsOf(section, count); ++i)
            if (!take(section.record, placeOf(section, part, i))) return false;
    }
    return true;
}

// Whether all records are there and fill their nodes. The data stays where it is.
bool isWhole(Data& data, CoreModel& models, Layout layout, std::uint16_t part) {
    const auto start = data.tell();
    std::uint32_t count;
    const bool result = takeRecords(data, layout, part, count, [&](const Record& record, Place place) {
        return Content::skip(data, models, record, place);
    });
    data.seek(start, 0);
    return result;
}

// Records that the models have no room for are read over. Content that isn't whole changes nothing.
std::uint32_t readContent(Data* data, CoreModel& models, Layout layout, std::uint16_t part,
                          std::uint32_t& count) {
    count = 0;
    if (!data || !isWhole(*data, models, layout, part)) return Result_UnknownError;
    takeRecords(*data, layout, part, count, [&](const Record& record, Place place) {
        return Content::read(*data, models, record, place);
    });
    return Result_Success;
}

bool search(Data& data, Layout layout, JobTools::SearchPos position, std::uint32_t index) {
    data.rewind();
    std::uint32_t count = 0;
    for (const auto& section : layout) {
        if (!takeCount(section, data, count)) return false;
        const auto records = recordsOf(section, count);
        const bool isFound = section.position == position;
        const auto wanted = section.times == Times::Once ? 0 : index;
        if (isFound && wanted >= records) return false;
        for (std::uint32_t i = 0; i < (isFound ? wanted : records); ++i)
            if (!Content::takeRecord(data).data()) return false;
        if (!isFound) continue;
        const auto offset = data.tell();
        const bool isWhole = Content::takeRecord(data).data() != nullptr;
        data.seek(offset, 0);
        return isWhole;
    }
    return false;
}

} // namespace

void JobTools::serializeDataFromOptionalNode(Data* data, ModelSrv::ModelNode* node) {
    Content::writeNode(*data, *node);
}
void JobTools::deserializeDataToOptionalNode(Data* data, ModelSrv::ModelNode* node, bool force) {
    Content::readNode(*data, *node, force);
}
void JobTools::skipData(Data* data) {
    Content::takeRecord(*data);
}
void JobTools::skipData(Data* data, ModelSrv::ModelNode* node) {
    Content::writeEmptyNode(*data, *node);
}

std::uint32_t JobTools::serializeMultiDataFromTemporaryModel(CoreModel* set, Data* data,
                                                             std::uint32_t partSum) {
    if (!set) return Result_UnknownError;
    return writeContent(data, *set, multiContent, 0,
                        std::min<std::uint32_t>(partSum, set->getMultiModel()->getPartSum()));
}

std::uint32_t JobTools::serializeVoiceDataFromTemporaryModel(TemporaryCoreModel* set, Data* data,
                                                             std::uint16_t part) {
    auto* voice = getTemporaryVoiceModel(set, part);
    if (!voice) return Result_UnknownError;
    const auto elements = voice->common.param8.value(VoiceCommonParam8::NumberOfElement);
    return writeContent(data, *set, voiceContent, part,
                        std::min<std::uint32_t>(elements, voice->getElementSum()));
}

std::uint32_t JobTools::serializeMasterDataFromTemporaryModel(CoreModel* set, Data* data) {
    if (!set) return Result_UnknownError;
    return writeContent(data, *set, masterContent, 0, set->getMasterModel()->getZoneSum());
}

std::uint32_t JobTools::serializeRemoteDataFromTemporaryModel(CoreModel* set, Data* data) {
    if (!set) return Result_UnknownError;
    return writeContent(data, *set, remoteContent, 0, set->getRemoteModel()->getControllerSum());
}

std::uint32_t JobTools::deserializeMultiDataToTemporaryModel(CoreModel* set, Data* data,
                                                             std::uint32_t& partSum) {
    partSum = 0;
    if (!set || !data || !isWhole(*data, *set, multiContent, 0)) return Result_UnknownError;
    auto& multi = *set->getMultiModel();
    auto& arpeggioFlags = set->getArpeggioModel()->commonFlag.param8;
    multi.insertionSwitchAllOff();
    set->enableProgramChange(false);
    arpeggioFlags.write(ArpeggioCommonFlagParam8::Reflect, 1);
    readContent(data, *set, multiContent, 0, partSum);
    arpeggioFlags.write(ArpeggioCommonFlagParam8::Reflect, 0);
    set->enableProgramChange(true);
    partSum = std::min<std::uint32_t>(partSum, multi.getPartSum());
    return Result_Success;
}

std::uint32_t JobTools::deserializeVoiceDataToTemporaryModel(TemporaryCoreModel* set, Data* data,
                                                             std::uint16_t part) {
    auto* voice = getTemporaryVoiceModel(set, part);
    if (!voice) return Result_UnknownError;
    std::uint32_t elementSum;
    const auto withoutAudition = Layout(voiceContent).first(std::size(voiceContent) - 1);
    const auto result = readContent(data, *set, withoutAudition, part, elementSum);
    if (result != Result_Success) return result;
    if (data->isEnd()) {
        voice->audition.initialize(true);
        return Result_Success;
    }
    return Content::readNode(*data, voice->audition, true) ? Result_Success : Result_UnknownError;
}

std::uint32_t JobTools::deserializeMasterDataToTemporaryModel(CoreModel* set, Data* data) {
    std::uint32_t zoneSum;
    return set ? readContent(data, *set, masterContent, 0, zoneSum) : Result_UnknownError;
}

std::uint32_t JobTools::deserializeRemoteDataToTemporaryModel(CoreModel* set, Data* data) {
    std::uint32_t controllerSum;
    return set ? readContent(data, *set, remoteContent, 0, controllerSum) : Result_UnknownError;
}

bool JobTools::multiSearchHead(Data* data, SearchPos position, std::uint16_t index) {
    return search(*data, multiContent, position, index);
}
bool JobTools::voiceSearchHead(Data* data, SearchPos position, std::uint16_t index) {
    return search(*data, voiceContent, position, index);
}

} // namespace CMA
