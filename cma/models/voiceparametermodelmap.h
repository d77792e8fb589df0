#pragma once

#include "cma/models/voiceparametermodel.h"

#include <map>
#include <span>

namespace CMA {

// The voices of the parts. The metronome's voice can stand among them, as that of a part behind the last.
class SONORAK_TARNCMA_EXPORT VoiceParameterModelMap {
public:
    using Models = std::map<std::uint16_t, ModelPtr<VoiceParameterModel>>;

    // Creates the voices of all parts at once, or each when it is first asked for.
    VoiceParameterModelMap(EvtSrv::EventPortManager* manager, const VoiceModelSpec& spec, bool createAll);

    // The voice of a part. One that is missing is created and started for this process alone.
    VoiceParameterModel* parts(std::uint16_t part);
    bool contains(std::uint16_t part) const { return m_models.contains(part); }
    void add(ModelPtr<VoiceParameterModel> model);
    const Models& models() const { return m_models; }
    // Calls the operation with every element of the parts' voices, that of the metronome left out.
    template <typename Operation>
    void forEachElement(Operation operation) {
        for (std::uint16_t part = 0; part < getPartSum(); ++part) {
            auto& elements = parts(part)->elements;
            for (std::uint16_t i = 0; i < elements.getElementSum(); ++i) operation(*elements.getElement(i));
        }
    }

    std::uint16_t getPartSum() const { return m_spec.partSum; }
    std::uint16_t getElementSum() const { return m_spec.elementSum; }
    std::uint16_t getInsBlockSum() const { return m_spec.insertionSum; }

    // Those that have a name, each under its own.
    void startAsServer(std::span<const char* const> names, bool dynamic);
    void startAsLocalServer(std::span<const char* const> names, bool dynamic);
    void start();
    // Makes all of them the initial normal voice.
    void initialize();

private:
    EvtSrv::EventPortManager* m_manager;
    VoiceModelSpec m_spec;
    Models m_models;
};

} // namespace CMA
