#pragma once

#include "cma/models/insertionunitmanagementtool.h"
#include "cma/updaters/markingupdaters.h"

// The updaters of multis and performances, but for the effects. One serves the same block of all parts.
namespace CMA {

inline constexpr TGInterfaceTable tgiMultiCommonParam8Table{0xF0000200};
inline constexpr TGInterfaceTable tgiMultiPartParam8Table{0xF0000200, {{0, 57}}};
inline constexpr TGInterfaceTable tgiMultiPartEqParam8Table{0xF0000200, {{0, 6}}};
inline constexpr TGInterfaceTable tgiAudioInputPartParam8Table{0xF0000300, {{0, 6}}};

// A block that stands in its part's node.
template <typename Base>
class SONORAK_TARNCMA_EXPORT PartUpdater : public Base {
public:
    using Base::Base;

    std::uint16_t tgCommandOption(ModelSrv::ModelPart* part) override { return this->getParentNodeId(part); }
};

// Tells the tone generator also how its insertion units are used.
class SONORAK_TARNCMA_EXPORT InsertionUnitUpdater : public UpdaterToSendMeassage<std::uint8_t> {
public:
    using UpdaterToSendMeassage::UpdaterToSendMeassage;

protected:
    InsertionUnitManagementTool& units() { return *m_assistant->getInsertionUnitTool(); }

    // Gives the part the lowest free unit, if it has none yet, or takes its unit away.
    void switchInsertion(std::uint16_t part, bool on);
    void updateToAdInputInsertionConnectType(std::uint8_t type);

private:
    void sendUnitCommand(std::uint32_t command, const TGInterfaceBuffer::Bytes& code, std::uint16_t value);
};

// In a performance, some of the common parameters act on those of the parts.
class SONORAK_TARNCMA_EXPORT MultiCommonParam8ConvertUpdater : public MultiUpdater<InsertionUnitUpdater> {
public:
    using MultiUpdater::MultiUpdater;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;

private:
    void updateToParts(std::uint16_t index);
};

using MultiCommonNameConvertUpdater = MultiUpdater<StringUpdaterToSendMIDIMeassage>;
using MultiPartVoiceConvertUpdater = MultiUpdater<UpdaterToSendMIDIMeassage<std::uint8_t>>;

class SONORAK_TARNCMA_EXPORT MultiPartParam8ConvertUpdater
    : public MultiUpdater<PartUpdater<InsertionUnitUpdater>> {
public:
    using MultiUpdater::MultiUpdater;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
    void sendTgInterface(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                std::uint16_t index) override;

private:
    void updateToInsSwitch(std::uint16_t part, bool on);
    void clearFirstUnit();
    void updateToAssignableKnobValue(std::uint16_t part, std::uint8_t value, std::uint16_t controlNumber);
    bool isSilenced(std::uint16_t part);
    std::uint8_t soundingValue(std::uint8_t value, std::uint16_t index);
};

// Multis have no place for the common EQ, so that of a part goes out with the common one added.
class SONORAK_TARNCMA_EXPORT MultiPartEqParam8ConvertUpdater
    : public ProgramUpdater<UpdaterToSendMeassage<std::uint8_t>> {
public:
    using ProgramUpdater::ProgramUpdater;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
    std::uint16_t tgCommandOption(ModelSrv::ModelPart* part) override { return getGrandparentNodeId(part); }
};

class SONORAK_TARNCMA_EXPORT MultiAudioInputPartParam8ConvertUpdater
    : public MultiUpdater<PartUpdater<InsertionUnitUpdater>> {
public:
    using MultiUpdater::MultiUpdater;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;

private:
    void updateToInsertionEffects();
};

} // namespace CMA
