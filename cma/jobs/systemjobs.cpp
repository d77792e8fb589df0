/*
 * Moves the system settings between the models and their content file. One table lists the
 * records, and loading and storing both walk it through forEachRecord, so the two directions keep
 * the same order and the same number of records. Loading resets ModeEdit whether or not the file
 * could be read, while storing resets it only after the content is written.
 */
#include "cma/jobs/systemjobs.h"

#include "base/ydebug.h"
#include "cma/jobs/metronomereflect.h"
#include "cma/jobs/storedcontent.h"
#include "cma/jobs/switchscope.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/tables/elements.h"
#include "contsrv/file.h"

namespace CMA {

namespace {

using System = SystemParameterModel;

struct Section {
    const Content::Record& record;
    std::uint16_t (System::*sum)() = nullptr; // as many as the system has; one without it
};
// The rows follow the layout of the data, as reading takes one record after another from the same
// source. Moving or inserting a row changes the format, and files stored before no longer fit it.
constexpr Section systemContent[] = {
    {Content::system},
    {Content::systemAudioInputPart, &System::getAudioInputPartSum},
    {Content::systemAdInsertion},
    {Content::systemMasterEq},
    {Content::systemMasterEffect},
    {Content::systemMicroTuning, &System::getMicroTuningSum},
    {Content::systemSequencer},
    {Content::systemQuickSetup, &System::getQuickSetupSum},
    {Content::systemRemote},
};

// In the order of the content, until `operation` answers false.
template <typename Operation>
bool forEachRecord(System& system, Operation operation) {
    for (const auto& section : systemContent) {
        // A section with a getter is repeated as often as the system has it, and a count of 0
        // skips it; one without a getter runs once, with place 0.
        const std::uint16_t sum = section.sum ? (system.*section.sum)() : 1;
        for (std::uint16_t i = 0; i < sum; ++i)
            if (!operation(section.record, Content::Place{i})) return false;
    }
    return true;
}

} // namespace

void SystemReflect::loadSystemFile(const char* path) {
    {
        // Off just inside this block, so that values arriving from the file don't work on the
        // metronome one by one. The closing brace switches it on again before the click voice is
        // reflected once.
        const SwitchScope silent(*m_tools, &JobTools::enableMetronomeChangeFromParamUpdate, false);
        // Also overwrites what a file that ended early has already set.
        if (reflectSystemFile(path) != JOB::Result_Success) getSysModel()->initialize(true);
    }
    getAddModel()->utility.param8.write(ADD::UtilityParam8::ModeEdit, 0);
    MetronomeReflect(m_tools).reflectClickVoice();
}

std::uint32_t SystemReflect::reflectSystemFile(const char* path) {
    auto file = m_tools->openContentDataFile(path, ContSrv::OpenMode_Read);
    if (!file) {
        BSTD::YDebug::dumpError("Data doesn't break out in the specified system file. ( path=%s )\n", path);
        return JOB::Result_OpenContentsError;
    }
    const auto content = m_tools->catchContentData(file.get());
    m_tools->closeContentDataFile(std::move(file));
    if (content && recallSystemData(*content)) return JOB::Result_Success;
    BSTD::YDebug::dumpError("The specified system file doesn't open it. ( path=%s )\n", path);
    return JOB::Result_OpenContentsError;
}

// False when the data ends early; then the system has some of its values only.
bool SystemReflect::recallSystemData(ContSrv::Data& data) {
    return forEachRecord(*getSysModel(), [&](const Content::Record& record, Content::Place place) {
        return Content::read(data, *m_tools->getCoreModel(), record, place);
    });
}

std::uint32_t SystemStore::execEvent(EvtSrv::MemoryHolder*, EvtSrv::MemoryHolder*) {
    const auto result = storeSystemContent();
    if (result != JOB::Result_Success) return result;
    // A failed store has returned before this, so the mark stays and no message is sent.
    getAddModel()->utility.param8.write(ADD::UtilityParam8::ModeEdit, 0);
    m_tools->sendSysExGeneralOperateStoreSystem();
    return result;
}

std::uint32_t SystemStore::storeSystemContent() {
    const auto write = [this](ContSrv::Data& content) {
        forEachRecord(*getSysModel(), [&](const Content::Record& record, Content::Place place) {
            Content::write(content, *m_tools->getCoreModel(), record, place);
            return true;
        });
    };
    const auto result = writeContent(*m_tools, ContSrv::ContType_System, 0, write);
    if (result != JOB::Result_Success)
        BSTD::YDebug::dumpError("Data doesn't break out in the specified system file. \n");
    return result;
}

} // namespace CMA
