#include "cma/jobs/storedcontent.h"

#include "cma/jobs/jobresults.h"
#include "contsrv/file.h"

namespace CMA {

std::unique_ptr<ContSrv::Data> readContent(JobTools& tools, ContSrv::_ContType type, std::uint32_t number) {
    auto file = tools.openContentDataFile(type, number, ContSrv::OpenMode_Read);
    if (!file) return nullptr;
    auto content = tools.catchContentData(file.get());
    tools.closeContentDataFile(std::move(file));
    return content && content->getSize() > 0 ? std::move(content) : nullptr;
}

std::uint32_t writeContent(JobTools& tools, ContSrv::_ContType type, std::uint32_t number,
                           const std::function<void(ContSrv::Data&)>& write) {
    auto file = tools.openContentDataFile(type, number, ContSrv::OpenMode_ReadWrite);
    if (!file) return JOB::Result_OpenContentsError;
    auto content = std::make_unique<ContSrv::Data>();
    write(*content);
    const auto result = tools.releaseContentData(file.get(), std::move(content));
    tools.closeContentDataFile(std::move(file));
    return result == JOB::Result_Success ? result : JOB::Result_OpenContentsError;
}

} // namespace CMA
