#include "cma/jobs/storedcontent.h"

#include "cma/models/jobresults.h"
#include "contsrv/file.h"

namespace CMA {

bool readContent(JobTools& tools, ContSrv::_ContType type, std::uint32_t number, ContSrv::Data& out) {
    auto file = tools.openContentDataFile(type, number, ContSrv::OpenMode_Read);
    if (!file) return false;
    const auto content = tools.catchContentData(file.get());
    tools.closeContentDataFile(std::move(file));
    if (!content || content->getSize() == 0) return false;
    out.MemoryHolder::operator=(*content);
    return true;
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
