/*
 * Moves remote templates between the content store and the live remote model. Loading falls back
 * to initial values and clears the edit mark either way. Storing writes the content and its name
 * first, and changes the selection and the edit mark only when both have worked.
 */
#include "cma/jobs/remotejobs.h"

#include "cma/jobs/storedcontent.h"
#include "cma/jobs/switchscope.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

std::uint32_t RemoteReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    return arg ? reflectRemote(arg->read<std::uint8_t>()) : JOB::Result_NoneArgumentBufferError;
}

std::uint32_t RemoteReflect::reflectRemote(std::uint8_t number) {
    const SwitchScope reflecting(*m_tools, &JobTools::changeStatusReflectRemoteExecut, true);
    auto result = JOB::Result_Success;
    ContSrv::Data content;
    // A missing template and one with cut data end alike: the live model gets initial values and
    // the caller an error. An error therefore doesn't mean that the former template is still
    // there.
    if (!readContent(*m_tools, ContSrv::ContType_Remote, number, content) || !recallRemoteData(&content)) {
        result = JOB::Result_OpenContentsError;
        getRmtModel()->initialize(true);
    }
    m_tools->clearEditFlagToRemote();
    return result;
}

bool RemoteReflect::recallRemoteData(ContSrv::Data* data) {
    return m_tools->deserializeRemoteDataToTemporaryModel(m_tools->getCoreModel(), data) ==
           JOB::Result_Success;
}

std::uint32_t RemoteReflect::getRemoteData(std::uint32_t number, ContSrv::Data& out, bool makeInitial) {
    if (readContent(*m_tools, ContSrv::ContType_Remote, number, out)) return JOB::Result_Success;
    if (!makeInitial) return JOB::Result_OpenContentsError;
    // The initial template is made in models of its own, so that asking for data leaves the live
    // one alone.
    const std::unique_ptr<TemporaryCoreModel> models(m_tools->createTemporaryModel());
    m_tools->initTemporaryRemoteModel(models.get());
    return m_tools->serializeRemoteDataFromTemporaryModel(models.get(), &out);
}

std::uint32_t JobRemoteStore::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto number = arg->read<std::uint8_t>();
    const bool setCurrent = arg->read<std::uint8_t>() != 0;
    auto result = storeRemoteContent(number);
    if (result == JOB::Result_Success) result = m_tools->setRemoteContentName(number, nullptr, nullptr);
    if (result != JOB::Result_Success) return result;
    auto& selection = getAddModel()->remote.param8;
    if (setCurrent) selection.write(ADD::RemoteParam8::CurrentTemplateStore, number, true);
    {
        // The live template is already the stored one, so the new number must not set off a change
        // of template. The braces end the scope right after the write.
        const SwitchScope scope(*m_tools, &JobTools::enableRemoteChangeFromParamUpdate, false);
        selection.write(ADD::RemoteParam8::ControlTemplateNumber, number);
    }
    m_tools->clearEditFlagToRemote();
    return result;
}

std::uint32_t JobRemoteStore::storeRemoteContent(std::uint32_t number) {
    // The content is filled from the live models inside the callback, for writeContent to store.
    return writeContent(*m_tools, ContSrv::ContType_Remote, number, [this](ContSrv::Data& content) {
        m_tools->serializeRemoteDataFromTemporaryModel(m_tools->getCoreModel(), &content);
    });
}

} // namespace CMA
