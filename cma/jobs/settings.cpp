#include "cma/jobs/settings.h"

#include "base/ydebug.h"
#include "cma/jobs/storedcontent.h"
#include "cma/jobs/switchedoff.h"
#include "cma/jobs/voices.h"
#include "cma/jobtools/contentdata.h"
#include "cma/models/actionstatemanagementtool.h"
#include "cma/updaters/sendmessagetools.h"
#include "contsrv/file.h"

namespace CMA {

namespace {

// False when the data is missing or ends early; then the system has some of its values only.
bool readSystem(JobTools& tools, const char* path) {
    auto file = tools.openContentDataFile(path, ContSrv::OpenMode_Read);
    if (!file) {
        BSTD::YDebug::dumpError("Data doesn't break out in the specified system file. ( path=%s )\n", path);
        return false;
    }
    const auto content = tools.catchContentData(file.get());
    tools.closeContentDataFile(std::move(file));
    if (content && Content::readSystem(*tools.getCoreModel(), *content) == JOB::Result_Success) return true;
    BSTD::YDebug::dumpError("The specified system file doesn't open it. ( path=%s )\n", path);
    return false;
}

} // namespace

void loadSystem(JobTools& tools, const char* path) {
    {
        const SwitchedOff silent(*tools.getCoreModel(), &CoreModel::enableMetronomeChange);
        if (!readSystem(tools, path)) tools.getSystemModel()->initialize(true);
    }
    tools.getAdditionalModel()->utility.param8.write(ADD::UtilityParam8::ModeEdit, 0);
    loadClickVoice(tools);
}

std::uint32_t storeSystem(JobTools& tools) {
    const auto write = [&](ContSrv::Data& content) { Content::writeSystem(*tools.getCoreModel(), content); };
    const auto result = writeContent(tools, ContSrv::ContType_System, 0, write);
    if (result != JOB::Result_Success) {
        BSTD::YDebug::dumpError("Data doesn't break out in the specified system file. \n");
        return result;
    }
    tools.getAdditionalModel()->utility.param8.write(ADD::UtilityParam8::ModeEdit, 0);
    tools.sendStore(&SendMessageTools::sendSysExGeneralOperateStoreSystem);
    return result;
}

std::uint32_t loadRemote(JobTools& tools, std::uint8_t number) {
    auto& state = tools.getAdditionalModel()->remote.param8;
    auto result = JOB::Result_Success;
    {
        const ActionStatusScope loading(tools.getActionStateTool(), ActionStatus_ReflectRemote);
        state.write(ADD::RemoteParam8::ReflectFlag, 1);
        ContSrv::Data content;
        if (!readContent(tools, ContSrv::ContType_Remote, number, content) ||
            Content::readRemote(*tools.getCoreModel(), content) != JOB::Result_Success) {
            result = JOB::Result_OpenContentsError;
            tools.getRemoteModel()->initialize(true);
        }
        tools.setRemoteEdited(false);
    }
    state.write(ADD::RemoteParam8::ReflectFlag, 0);
    return result;
}

} // namespace CMA
