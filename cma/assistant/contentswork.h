#pragma once

#include "cma/export.h"
#include "contsrv/work.h"
#include "syssrv/modelsrv/modelupdater.h"

namespace CMA {

class JobTools;
class MultiStore;

// The assistant's client of the content server. It brings the models in line with what the server has loaded,
// tells it the current multi, and carries out the instrument's power-on mode.
//
// The content server greets it before the models are known, which then changes nothing.
class SONORAK_TARNCMA_EXPORT ContentsWork : public ContSrv::Work {
public:
    ContentsWork(EvtSrv::EventPortManager* manager, const char* portName);
    ~ContentsWork() override;

    // Once, as soon as the models and jobs are there.
    void initialize(JobTools& tools, MultiStore& multiStore);

    void postCopyVoiceInMultiStore() override;
    void postLoadSystem(const char* path, ContSrv::_LoadSystemType type) override;
    void postLoadWaveform() override;
    void postLoadArpeggio() override;

private:
    // Hears what is asked for in the additional model.
    class Listener : public ModelSrv::ModelUpdater<std::uint8_t> {
    public:
        explicit Listener(ContentsWork& owner) : m_owner(owner) {}
        using ModelUpdater::update;
        void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t element) override;

    private:
        ContentsWork& m_owner;
    };

    void resetSelections();
    void executePowerOnMode(bool loaded);

    JobTools* m_tools = nullptr;
    MultiStore* m_multiStore = nullptr;
    Listener m_listener{*this};
};

} // namespace CMA
