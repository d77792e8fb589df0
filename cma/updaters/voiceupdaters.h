#pragma once

#include "cma/assistant/sendmessagetools.h"
#include "cma/models/additionalparametermodel.h"
#include "cma/tables/elements.h"
#include "cma/updaters/updatertosendmeassage.h"

#include <optional>

// The updaters of voices. One serves the same block of all parts and elements, and finds its place from the
// block that changed.
namespace CMA {

inline VoiceParameterModel& voiceOf(ModelSrv::ModelPart* part) {
    return *static_cast<VoiceParameterModel*>(part->getRoot());
}

// In multi mode, a message about a voice doesn't tell the part: another one does, in front.
template <typename Base>
class SONORAK_TARNCMA_EXPORT VoiceUpdater : public Base {
public:
    using Base::Base;

    void sendMidiMessageIntroduction(ModelSrv::ModelPart* part) override {
        if (this->isStateMulti())
            this->m_assistant->getSendMessageTools()->sendPartSetControl(getPartNumber(part));
    }
    void execEditFlag(ModelSrv::ModelPart* part, std::uint16_t) override {
        markEdited(this->getAddModel()->parts.getElement(getPartNumber(part))->param8,
                   ADD::PartParam8::ModeEditCompare);
    }

protected:
    static std::uint8_t getPartNumber(ModelSrv::ModelPart* part) {
        return static_cast<std::uint8_t>(voiceOf(part).getPart());
    }
};

using VoiceCommonNameConvertUpdater = VoiceUpdater<StringUpdaterToSendMIDIMeassage>;
using VoiceAuditionParam8ConvertUpdater = VoiceUpdater<UpdaterToSendMIDIMeassage<std::uint8_t>>;
using VoiceAuditionParam16ConvertUpdater = VoiceUpdater<UpdaterToSendMIDIMeassage<std::uint16_t>>;
using VoiceElementParam16ConvertUpdater = VoiceUpdater<UpdaterToSendBulkMeassage<std::uint16_t>>;

// Has the tone generator load a voice whose type changes.
class SONORAK_TARNCMA_EXPORT VoiceCommonTypeConvertUpdater : public WatchingUpdater<std::uint8_t> {
public:
    explicit VoiceCommonTypeConvertUpdater(SendMessageTools& tools) : m_tools(tools) {}

    using WatchingUpdater::update;
    void update(ModelSrv::ModelPart* part, const std::uint8_t& type, std::uint16_t) override;

private:
    SendMessageTools& m_tools;
};

inline constexpr TGInterfaceTable tgiVoiceCommonParam8Table{0xF0000700, {{5, 6}, {22, 92}}};
inline constexpr TGInterfaceTable tgiVoiceElementParam8Table{0xF0000700, {{0, 0}, {2, 136}}};
inline constexpr TGInterfaceTable tgiVoiceElementParam16Table{0xF0000700};

// The common parameters as the tone generator takes them.
template <typename Base>
class SONORAK_TARNCMA_EXPORT VoiceCommonCommands : public Base {
public:
    using Base::Base;

    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                std::uint16_t index) override {
        const bool isInverted = index == VoiceCommonParam8::MonoPolyMode;
        return Base::drawUpTgIParameterCode(part, isInverted ? std::uint8_t{value == 0} : value, index);
    }
};

class SONORAK_TARNCMA_EXPORT VoiceCommonParam8ConvertUpdater
    : public VoiceUpdater<VoiceCommonCommands<UpdaterToSendBulkMeassage<std::uint8_t>>> {
public:
    using VoiceUpdater::VoiceUpdater;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;

private:
    void updateToMultiPartParameter(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index);
};

// The switches that let the controller sets act on an element share a byte, and so do those of the LFO sets.
struct SharedSwitches {
    std::uint8_t byte;
    bool isLast; // of the parameters in the byte
};
std::optional<SharedSwitches> sharedSwitches(ModelSrv::ModelPart& element, std::uint16_t index);

// The parameters of an element as the tone generator takes them, with the element in the code.
template <typename Base>
class SONORAK_TARNCMA_EXPORT VoiceElementCommands : public Base {
public:
    using Base::Base;

    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                std::uint16_t index) override {
        const auto element = static_cast<std::uint8_t>(this->getParentNodeId(part));
        this->m_tgBuffer->addParameInterface({0, element}, std::uint32_t{value});
        return true;
    }
};

class SONORAK_TARNCMA_EXPORT VoiceElementParam8ConvertUpdater
    : public VoiceUpdater<VoiceElementCommands<UpdaterToSendBulkMeassage<std::uint8_t>>> {
public:
    using VoiceUpdater::VoiceUpdater;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;

private:
    bool isSilenced(ModelSrv::ModelPart* part);
};

} // namespace CMA
