/*
 * Declares the updaters that react to changes in the editor's additional parameters. The first
 * group builds on UpdaterToSendMIDIMeassage, the second on OperationUpdater, which watches a block
 * and keeps the send tools at hand. In both, a change arrives through update with the part, the
 * new value and the index of the parameter. Blocks that need no reaction of their own use the
 * sending base under an alias.
 */
#pragma once

#include "cma/models/additionalparametermodel.h"
#include "cma/updaters/updatertosendmeassage.h"

#include <array>

// The updaters of the editor's own state. What is selected, muted, bypassed or compared there acts on the
// models and on the instrument.
namespace CMA {

class SONORAK_TARNCMA_EXPORT AdditionalCommonParam8Updater : public UpdaterToSendMIDIMeassage<std::uint8_t> {
public:
    using UpdaterToSendMIDIMeassage::UpdaterToSendMIDIMeassage;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;

private:
    void updateToSoloSwitch(ModelSrv::ModelPart* part, std::uint8_t solo);
    // MultiUpdater and ProgramUpdater mark an edit in ModeEditCompare of the common block when the
    // mode isn't voice, so the flag changes through edits as well as through the user's choice.
    void updateToModeEditCompare(std::uint8_t mode);
    void updateToCompareStateFlag(std::uint8_t flag);
    // The kind is fixed at compile time, so each one is an instantiation of its own. The body has
    // to be visible wherever it is instantiated, or the program won't link.
    template <JOB::Kind kind>
    void compareProgram();

    // Both fields outlive a single call and start at 0. They belong to the updater and not to the
    // model, so a second updater on the same block would have its own.
    std::uint8_t m_lastMode = 0;
    std::uint8_t m_lastCompare = 0;
};

// One serves all parts.
class SONORAK_TARNCMA_EXPORT AdditionalPartParam8Updater : public UpdaterToSendMIDIMeassage<std::uint8_t> {
public:
    using UpdaterToSendMIDIMeassage::UpdaterToSendMIDIMeassage;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;

private:
    // In voice mode ProgramUpdater marks ModeEditCompare of part 0, whichever part the change came
    // from.
    void updateToModeEditCompare(std::uint16_t part, std::uint8_t mode);
    void updateToMuteSwitch(ModelSrv::ModelPart* part, std::uint8_t mute);
    void updateToSoloSwitch(std::uint16_t part);
    void updateToAssignableSwitch(ModelSrv::ModelPart* part, std::uint16_t index);

    // As one updater serves all parts, each needs its own slot, or the parts would overwrite each
    // other's mode. The braces set all slots to 0, and a part number has to stay below PartSum.
    std::array<std::uint8_t, AdditionalParameterModel::PartSum> m_lastMode{};
};

// One serves all elements of all parts.
class SONORAK_TARNCMA_EXPORT AdditionalElementParam8Updater : public UpdaterToSendMIDIMeassage<std::uint8_t> {
public:
    using UpdaterToSendMIDIMeassage::UpdaterToSendMIDIMeassage;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
};

class SONORAK_TARNCMA_EXPORT AdditionalBypassParam8Updater : public UpdaterToSendMIDIMeassage<std::uint8_t> {
public:
    using UpdaterToSendMIDIMeassage::UpdaterToSendMIDIMeassage;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;

private:
    // BypassableUpdater and MasterEqUpdater look at the bypass flag only while they draw up a
    // command. A changed flag alone therefore doesn't reach the tone generator; the effect has to
    // be sent again.
    void resendBypassed(std::uint16_t effect);
    void resendInsertions();
    void partInsertionBypassSwitch(std::uint16_t part);
    void adInsertionBypassSwitch();
};

using AdditionaVoiceParam8Updater = UpdaterToSendMIDIMeassage<std::uint8_t>;
using AdditionaMultiParam8Updater = UpdaterToSendMIDIMeassage<std::uint8_t>;
using AdditionalTempoParam8Updater = UpdaterToSendMIDIMeassage<std::uint8_t>;
using AdditionalRemoteParam8Updater = UpdaterToSendMIDIMeassage<std::uint8_t>;

// What these blocks tell the instrument goes out whatever the context.
template <typename T>
class SONORAK_TARNCMA_EXPORT OperationUpdater : public WatchingUpdater<T> {
public:
    // Only binds the reference, so the tools have to outlive the updater. No block is handed over
    // here; it has to be watched separately.
    explicit OperationUpdater(SendMessageTools& tools) : m_tools(tools) {}

protected:
    SendMessageTools& m_tools;
};

class SONORAK_TARNCMA_EXPORT AdditionalSystemParam8Updater : public OperationUpdater<std::uint8_t> {
public:
    using OperationUpdater::OperationUpdater;
    using OperationUpdater::update;

    // An override called update hides the base's overloads of that name. The using-declaration
    // above brings them back, so callers can still reach them through this class.
    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
};

class SONORAK_TARNCMA_EXPORT AdditionalUtilityParam8Updater : public OperationUpdater<std::uint8_t> {
public:
    using OperationUpdater::OperationUpdater;
    using OperationUpdater::update;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
};

class SONORAK_TARNCMA_EXPORT AdditionalTempoParam16Updater : public OperationUpdater<std::uint16_t> {
public:
    using OperationUpdater::OperationUpdater;
    using OperationUpdater::update;

    // Works on 16-bit values, unlike its neighbours, so it fits only blocks of std::uint16_t.
    void update(ModelSrv::ModelPart* part, const std::uint16_t& tempo, std::uint16_t index) override;
};

class SONORAK_TARNCMA_EXPORT AdditionalFavoriteParam8Updater : public OperationUpdater<std::uint8_t> {
public:
    using OperationUpdater::OperationUpdater;
    using OperationUpdater::update;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
};

} // namespace CMA
