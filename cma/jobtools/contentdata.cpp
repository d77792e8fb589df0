/*
 * Turns whole programs into stored bytes and back, led by tables that list the records in their
 * order. Writing, reading and searching walk the same table, so a change to its order or repeats
 * changes the format. A counted section has a 32-bit count in front, which stays in force for a
 * later section that goes by it. Reading a program first walks its records to see that they are
 * there, and then fills the models; a voice's audition is read apart. System settings have no
 * counts and no first walk: their repeats come from the models.
 */
#include "cma/jobtools/contentdata.h"

#include "cma/jobtools/contentrecords.h"
#include "cma/tables/elements.h"

namespace CMA::Content {

namespace {

using ContSrv::Data;
using JOB::Result_Success;
using JOB::Result_UnknownError;

// How often a record comes: once; as often as the count in front of the first one says; as often again.
enum class Times : std::uint8_t { Once, Twice, Counted, AsCounted };

struct Section {
    // A reference and not a copy, as find tells records apart by their address.
    const Record& record;
    Times times = Times::Once;
};
using Layout = std::span<const Section>;

// Parts and elements beyond the count are not stored. Voices from before the audition end in front of it.
// clang-format off
constexpr Section multiContent[] = {
    {multiCommon},
    {reverb},
    {chorus},
    {adInsertion},
    {masterEq},
    {masterEffect},
    {part,           Times::Counted},
    {audioInputPart, Times::Twice},
    {arpeggioCommon},
    {arpeggioPart,   Times::AsCounted},
};
constexpr Section voiceContent[] = {
    {voiceCommon},
    {voiceInsertion},
    {reverb},
    {chorus},
    {voiceElement,   Times::Counted},
    {partEq},
    {arpeggioCommon},
    {arpeggioPart},
    {voiceAudition},
};
constexpr Section masterContent[] = {
    {masterCommon},
    {masterZone,     Times::Counted},
};
constexpr Section remoteContent[] = {
    {remoteCommon},
    {remoteController, Times::Counted},
};

// The system has no counts: there are as many records as the models have nodes.
constexpr struct {
    const Record& record;
    std::uint16_t (SystemParameterModel::*sum)() = nullptr; // one without it
} systemContent[] = {
    {system},
    {systemAudioInputPart, &SystemParameterModel::getAudioInputPartSum},
    {systemAdInsertion},
    {systemMasterEq},
    {systemMasterEffect},
    {systemMicroTuning,    &SystemParameterModel::getMicroTuningSum},
    {systemSequencer},
    {systemQuickSetup,     &SystemParameterModel::getQuickSetupSum},
    {systemRemote},
};
// clang-format on

std::uint32_t recordsOf(const Section& section, std::uint32_t count) {
    // With a count of 16, a multi has 1 reverb, 16 parts, 2 audio inputs and 16 arpeggio parts.
    if (section.times == Times::Once) return 1;
    return section.times == Times::Twice ? 2 : count;
}

// False when the data ends before the section's count.
bool takeCount(const Section& section, Data& data, std::uint32_t& count) {
    // Other sections leave `count` alone, so the arpeggio parts of a multi still see the count of
    // its parts.
    return section.times != Times::Counted || data.read(&count) == 1;
}

// A record that comes once is that of the part.
Place placeOf(const Section& section, std::uint16_t part, std::uint32_t i) {
    // Element 2 of the voice in part 5 gets {5, 2}. Part 2 of a multi gets {0, 2}, as multis are
    // handled with part 0.
    return section.times == Times::Once ? Place{part} : Place{part, i};
}

std::uint32_t writeProgram(Data& data, CoreModel& models, Layout layout, std::uint16_t part,
                           std::uint32_t count) {
    // Refused before the first write, so data that is open for reading stays as it is.
    if (data.getOpenMode() == ContSrv::OpenMode_Read) return Result_UnknownError;
    for (const auto& section : layout) {
        if (section.times == Times::Counted) data.write(count);
        for (std::uint32_t i = 0; i < recordsOf(section, count); ++i)
            write(data, models, section.record, placeOf(section, part, i));
    }
    data.setCurrentOffset(data.cursor()); // a longer content that was there before ends here too
    data.rewind();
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
    // The walk starts where the data stands, not at its beginning, and the data returns there
    // whatever the result, so that the same records can then be read.
    const auto start = data.tell();
    std::uint32_t count;
    const bool result = takeRecords(data, layout, part, count, [&](const Record& record, Place place) {
        return skip(data, models, record, place);
    });
    data.seek(start, 0);
    return result;
}

// Records that the models have no room for are read over. Content that isn't whole changes nothing.
std::uint32_t readProgram(Data& data, CoreModel& models, Layout layout, std::uint16_t part,
                          std::uint32_t& count) {
    count = 0;
    if (!isWhole(data, models, layout, part)) return Result_UnknownError;
    // The same walk has just succeeded, so its answer isn't looked at. `count` is the stored one
    // and can be larger than what the models have room for.
    takeRecords(data, layout, part, count,
                [&](const Record& record, Place place) { return read(data, models, record, place); });
    return Result_Success;
}

bool find(Data& data, Layout layout, const Record& record, std::uint32_t index) {
    // The search starts from the beginning wherever the data stood. When it fails, the data stays
    // where the walk ended.
    data.rewind();
    std::uint32_t count = 0;
    for (const auto& section : layout) {
        if (!takeCount(section, data, count)) return false;
        const auto records = recordsOf(section, count);
        const bool isFound = &section.record == &record;
        // The index means nothing for a record that comes once: any index finds that one.
        const auto wanted = section.times == Times::Once ? 0 : index;
        if (isFound && wanted >= records) return false;
        // Sections in front are passed in full, the wanted one only up to the record. For element
        // 2 of a voice that is common, insertion, reverb and chorus, then the count, then elements
        // 0 and 1.
        for (std::uint32_t i = 0; i < (isFound ? wanted : records); ++i)
            if (!takeRecord(data).data()) return false;
        if (!isFound) continue;
        const auto offset = data.tell();
        // Taking the record shows whether it is whole; the seek then goes back in front of it, so
        // that the caller's next read gets it.
        const bool isWhole = takeRecord(data).data() != nullptr;
        data.seek(offset, 0);
        return isWhole;
    }
    return false;
}

// In the order of the content, until `operation` answers false.
template <typename Operation>
bool forEachSystemRecord(CoreModel& models, Operation operation) {
    for (const auto& section : systemContent) {
        // Each sum is a member function of the system model; a record without one comes once.
        const std::uint16_t sum = section.sum ? (models.getSystemModel()->*section.sum)() : 1;
        for (std::uint16_t i = 0; i < sum; ++i)
            if (!operation(section.record, Place{i})) return false;
    }
    return true;
}

} // namespace

std::uint32_t writeVoice(CoreModel& models, Data& data, std::uint16_t part) {
    auto* voice = voiceOf(models, part);
    if (!voice) return Result_UnknownError;
    const auto elements = voice->common.param8.value(VoiceCommonParam8::NumberOfElement);
    // The smaller number is both written as the count and used for the records, so the two can't
    // differ: with 8 elements set and 4 nodes, the count says 4 and 4 elements follow.
    return writeProgram(data, models, voiceContent, part,
                        std::min<std::uint32_t>(elements, voice->getElementSum()));
}
std::uint32_t writeMulti(CoreModel& models, Data& data, std::uint32_t partSum) {
    return writeProgram(data, models, multiContent, 0,
                        std::min<std::uint32_t>(partSum, models.getMultiModel()->getPartSum()));
}
std::uint32_t writeMaster(CoreModel& models, Data& data) {
    return writeProgram(data, models, masterContent, 0, models.getMasterModel()->getZoneSum());
}
std::uint32_t writeRemote(CoreModel& models, Data& data) {
    return writeProgram(data, models, remoteContent, 0, models.getRemoteModel()->getControllerSum());
}
std::uint32_t writeSystem(CoreModel& models, Data& data) {
    // No rewind follows the records here, unlike for programs: the data stays behind the last one,
    // and the caller decides where the content ends.
    if (data.getOpenMode() == ContSrv::OpenMode_Read) return Result_UnknownError;
    forEachSystemRecord(models, [&](const Record& record, Place place) {
        write(data, models, record, place);
        return true;
    });
    return Result_Success;
}

std::uint32_t readVoice(CoreModel& models, Data& data, std::uint16_t part) {
    auto* voice = voiceOf(models, part);
    if (!voice) return Result_UnknownError;
    std::uint32_t elementSum;
    // Relies on the audition being last in the table. With another record behind it, that one
    // would be left out instead.
    const auto withoutAudition = Layout(voiceContent).first(std::size(voiceContent) - 1);
    const auto result = readProgram(data, models, withoutAudition, part, elementSum);
    if (result != Result_Success) return result;
    // Data that ends here has no audition. It gets its initial values, so that none from an
    // earlier voice stays.
    if (data.isEnd()) {
        voice->audition.initialize(true);
        return Result_Success;
    }
    return readNode(data, voice->audition, true) ? Result_Success : Result_UnknownError;
}

std::uint32_t readMulti(CoreModel& models, Data& data, std::uint32_t& partSum) {
    partSum = 0;
    // readProgram checks this too, but only after the switches below are already off. A multi that
    // is cut has to be turned away before that.
    if (!isWhole(data, models, multiContent, 0)) return Result_UnknownError;
    auto& multi = *models.getMultiModel();
    multi.insertionSwitchAllOff();
    // Held off while the records of the parts are read, so that these keep their voices. Nothing
    // may return before it is enabled again.
    models.enableProgramChange(false);
    {
        // The braces end this scope before program changes are enabled again.
        const ArpeggioScope loading(models);
        readProgram(data, models, multiContent, 0, partSum);
    }
    models.enableProgramChange(true);
    // With 20 parts stored and room for 16, the caller gets 16.
    partSum = std::min<std::uint32_t>(partSum, multi.getPartSum());
    return Result_Success;
}

std::uint32_t readMaster(CoreModel& models, Data& data) {
    // Needed for the walk only. Zones beyond the stored count get no record and are left alone.
    std::uint32_t zoneSum;
    return readProgram(data, models, masterContent, 0, zoneSum);
}
std::uint32_t readRemote(CoreModel& models, Data& data) {
    std::uint32_t controllerSum;
    return readProgram(data, models, remoteContent, 0, controllerSum);
}
std::uint32_t readSystem(CoreModel& models, Data& data) {
    const bool isWhole = forEachSystemRecord(
        models, [&](const Record& record, Place place) { return read(data, models, record, place); });
    return isWhole ? Result_Success : Result_UnknownError;
}

bool findInVoice(Data& data, const Record& record, std::uint32_t index) {
    return find(data, voiceContent, record, index);
}
bool findInMulti(Data& data, const Record& record, std::uint32_t index) {
    return find(data, multiContent, record, index);
}

} // namespace CMA::Content
