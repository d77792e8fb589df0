/*
 * Opens the parameter models that a client works on and asks how large they have to be. The
 * createClientModel overloads hand a name and a maker to open, which looks for an existing model
 * before it builds one. For models of variable size the maker first calls askSize, which uses the
 * port connected in the constructor. getVoiceModel keeps the voices in m_voices by part and
 * releases them with the client.
 */
#include "cma/client/clientinterface.h"
#include "cma/models/modelnames.h"

namespace CMA {

namespace {

// Shares the model that is known under the name, or makes one and connects it to its server.
template <typename Model, typename Make>
CreateResult open(EvtSrv::EventPortManager* manager, const char* name, Model*& model, CreateResult ifNew,
                  Make make) {
    // The cast is unchecked, so a name has to stand for one and the same model type wherever it is
    // used.
    model = static_cast<Model*>(ModelSrv::ModelRoot::getModelClientProxy(manager, name));
    if (model) return CreateResult_Shared;
    // The maker runs after the lookup has failed, so sharing a model sends no size request.
    model = make();
    model->startAsClient(name, ModelSrv::ModelRoot::CachePeriod_Stop, EvtSrv::ConBehave_Void);
    return ifNew;
}

} // namespace

ClientInterface::ClientInterface(EvtSrv::EventPortManager* manager, const char* name)
    : EventPort(manager), m_manager(manager) {
    connect(CmaEventPortName, name, nullptr, nullptr, EvtSrv::ConBehave_Void);
}

// The port is disconnected before the members go: m_voices is destroyed next and m_models after
// it, which releases the kept models.
ClientInterface::~ClientInterface() {
    disconnect(nullptr, nullptr);
}

// A model is as large as its server. What the assistant doesn't answer keeps its value.
template <std::uint32_t Event>
void ClientInterface::askSize(std::initializer_list<std::uint16_t*> counts) {
    auto argument = argumentOf(Ask<Event>{});
    EvtSrv::MemoryHolder reply;
    const auto result = sendServerPort(Event, &argument, &reply, EvtSrv::EvtBehave_BypassSuspend);
    if (result != EvtSrv::EvtRes_Success) return;
    reply.read<std::uint32_t>(); // the job's result
    // Counts are filled in list order, so the list must follow the order of the reply and not that
    // of the spec. If a reply to the multi request ended after two counts, partSum and
    // audioInputPartSum would be set and adInsertionSum would stay 2.
    for (auto* count : counts)
        if (!reply.isEnd()) *count = reply.read<std::uint16_t>();
}

CreateResult ClientInterface::createClientModel(MultiParameterModel*& model) {
    return open(m_manager, ModelName::Multi, model, CreateResult_NewOfAskedSize, [&] {
        MultiModelSpec spec{.partSum = 1, .audioInputPartSum = 1, .adInsertionSum = 2};
        askSize<EvtTyp_GetInfoFromMultiModel>({&spec.partSum, &spec.audioInputPartSum, &spec.adInsertionSum});
        return new MultiParameterModel(m_manager, spec);
    });
}
CreateResult ClientInterface::createClientModel(WaveParameterModel*& model) {
    return open(m_manager, ModelName::Wave, model, CreateResult_NewOfAskedSize, [&] {
        WaveformModelSpec spec{.partSum = 1, .elementSum = 1, .keybankSum = 1};
        askSize<EvtTyp_GetInfoFromWaveModel>({&spec.partSum, &spec.elementSum, &spec.keybankSum});
        return new WaveParameterModel(m_manager, spec);
    });
}
CreateResult ClientInterface::createClientModel(MasterParameterModel*& model) {
    return open(m_manager, ModelName::Master, model, CreateResult_NewOfAskedSize, [&] {
        MasterModelSpec spec{.zoneSum = 4};
        askSize<EvtTyp_GetInfoFromMasterModel>({&spec.zoneSum});
        return new MasterParameterModel(m_manager, spec);
    });
}
CreateResult ClientInterface::createClientModel(RemoteParameterModel*& model) {
    return open(m_manager, ModelName::Remote, model, CreateResult_NewOfAskedSize, [&] {
        RemoteModelSpec spec{.controllerSum = 12};
        askSize<EvtTyp_GetInfoFromRemoteModel>({&spec.controllerSum});
        return new RemoteParameterModel(m_manager, spec);
    });
}
CreateResult ClientInterface::createClientModel(SystemParameterModel*& model) {
    return open(m_manager, ModelName::System, model, CreateResult_NewOfAskedSize, [&] {
        SystemModelSpec spec{
            .audioInputPartSum = 1, .adInsertionSum = 2, .microTuningSum = 1, .quickSetupSum = 1};
        // adInsertionSum is not asked for here, so it stays 2 whatever the reply holds.
        askSize<EvtTyp_GetInfoFromSystemModel>(
            {&spec.audioInputPartSum, &spec.microTuningSum, &spec.quickSetupSum});
        return new SystemParameterModel(m_manager, spec);
    });
}
CreateResult ClientInterface::createClientModel(ArpeggioParameterModel*& model) {
    return open(m_manager, ModelName::Arpeggio, model, CreateResult_New,
                [&] { return new ArpeggioParameterModel(m_manager); });
}
CreateResult ClientInterface::createClientModel(AdditionalParameterModel*& model) {
    return open(m_manager, ModelName::Additional, model, CreateResult_New,
                [&] { return new AdditionalParameterModel(m_manager); });
}
CreateResult ClientInterface::createClientModel(VoiceParameterModel*& model, std::uint16_t part) {
    // Set first so that the early return for an unknown part leaves null behind. That return also
    // says CreateResult_Shared, so callers have to test the pointer and not the result.
    model = nullptr;
    // Tested before the range check, which would turn the metronome away since its number lies
    // behind the last part.
    if (part == VoiceParameterModel::MetronomePart)
        return open(m_manager, ModelName::Metronome, model, CreateResult_New,
                    [&] { return new VoiceParameterModel(m_manager, part, instrumentModelSpec.metronome); });
    if (part >= std::size(ModelName::Voices)) return CreateResult_Shared;
    return open(m_manager, ModelName::Voices[part], model, CreateResult_NewOfAskedSize, [&] {
        VoiceModelSpec spec{.partSum = 1, .insertionSum = 2, .elementSum = 1};
        // The reply has the elements before the insertions, unlike the spec: counts 1, 8, 2 give
        // elementSum 8 and insertionSum 2.
        askSize<EvtTyp_GetInfoFromVoiceModel>({&spec.partSum, &spec.elementSum, &spec.insertionSum});
        return new VoiceParameterModel(m_manager, part, spec);
    });
}

VoiceParameterModel* ClientInterface::getVoiceModel(std::uint16_t part) {
    // The lookup adds an empty entry for a new part. For a part that doesn't exist it stays null,
    // and the next call tries again. The pointer returned still belongs to m_voices, so callers
    // must not destroy it.
    auto& kept = m_voices[part];
    if (!kept) {
        VoiceParameterModel* model;
        createClientModel(model, part);
        kept.reset(model);
    }
    return kept.get();
}

} // namespace CMA
