#pragma once

#include "appcs/stationserver.h"
#include "cma/assistant/assistant.h"
#include "cma/client/modelinterface.h"
#include "cma/updaters/sendmessagebridge.h"
#include "console/czentrabulkassistant.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <QByteArray>

#include <optional>

class ZentraIMemAPI;

// Sends what the models have to say, once the instrument is in step with them or is being brought there.
class CEditorSendMessage final : public CMA::SendMessageBridge {
public:
    explicit CEditorSendMessage(ZentraIMemAPI& memAPI) : m_memAPI(memAPI) {}

    using SendMessageBridge::sendMIDICommonMessage;
    void sendMIDICommonMessage(EvtSrv::MemoryHolder& message, std::uint16_t word) override;

private:
    ZentraIMemAPI& m_memAPI;
};

// The instrument's back end: models, contents, and those who work on them.
struct ZentraBackEnd {
    ZentraBackEnd(ZentraIMemAPI& memAPI, const std::string& presetRoot, const std::string& userRoot);
    ~ZentraBackEnd();

    const std::string userRoot;
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    CEditorSendMessage messageBridge;
    std::optional<ContSrv::StationServer> server;
    std::optional<CMA::Assistant> instrument;
    std::optional<CMA::ModelInterface> jobs; // the client that asks for them
    std::optional<CZentraBulkAssistant> bulk;
};

// A file of the content store; nothing when there is none.
QByteArray readWholeFile(const std::string& path);
