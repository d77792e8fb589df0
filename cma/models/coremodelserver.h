/*
 * Owns the models and the updaters that react to their changes, and maps each public switch to a
 * group of updaters. An updater sits in the slot of its enum value; create fills the slot and the
 * enable methods act on it if it is filled. Some updaters belong to several groups, so the order
 * in which groups are switched matters.
 */
#pragma once

#include "cma/models/coremodel.h"
#include "cma/models/triggerupdater.h"

#include <array>
#include <initializer_list>
#include <memory>

namespace CMA {

// The live models, each served under its name from the start. System and additional model start initialised;
// the others hold zeros until a program is loaded.
//
// The updaters that keep the models consistent are handed in later, so that those of the instrument's
// messages are the first on every block.
class SONORAK_TARNCMA_EXPORT CoreModelServer : public CoreModel {
public:
    CoreModelServer(EvtSrv::EventPortManager* manager, const CoreModelSpec& spec);
    ~CoreModelServer() override;

    // The getters hand out plain pointers; ownership stays here, so they are valid only as long as
    // this object.
    MultiParameterModel* getMultiModel() override { return m_multi.get(); }
    VoiceParameterModel* getVoiceModel(std::uint16_t part) override { return m_voices.parts(part); }
    VoiceParameterModelMap* getVoiceModels() override { return &m_voices; }
    // Kept in the same map as the voices of the parts, under a part number of its own.
    VoiceParameterModel* getMetronomeModel() override {
        return m_voices.parts(VoiceParameterModel::MetronomePart);
    }
    WaveParameterModel* getWaveformModel() override { return m_wave.get(); }
    ArpeggioParameterModel* getArpeggioModel() override { return m_arpeggio.get(); }
    SystemParameterModel* getSystemModel() override { return m_system.get(); }
    MasterParameterModel* getMasterModel() override { return m_master.get(); }
    RemoteParameterModel* getRemoteModel() override { return m_remote.get(); }
    AdditionalParameterModel* getAdditionalModel() override { return m_additional.get(); }
    InsertionUnitManagementTool* getInsertionUnitManagementTool() override { return &m_insertionUnits; }

    void enableRemoteChange(bool on) override { enable({RemoteChange}, on); }
    void enableMasterChange(bool on) override { enable({MasterChange}, on); }
    void enableMasterProgramChange(bool on) override { enable({MasterProgramChange}, on); }
    void enablePerformanceChange(bool on) override { enable({PerformanceChange}, on); }
    // Also covers the two correctors that have switches of their own below, so enabling this group
    // turns them back on even if they were switched off separately.
    void enableMultiChange(bool on) override {
        enable({MultiChange, MultiCommonCorrect, MultiPartCorrect}, on);
    }
    void enableDemoChange(bool on) override { enable({DemoChange}, on); }
    // Shares VoiceCommonCorrect with enableVoiceCommonCorrect; the later call decides.
    void enableProgramChange(bool on) override {
        enable({ProgramChange, PartProgramChange, VoiceCommonCorrect}, on);
    }
    void enableWaveformChange(bool on) override { enable({WaveSelectChange, WaveNumberChange}, on); }
    void enableVoiceTypeChange(bool on) override { enable({VoiceTypeChange}, on); }
    void enableMetronomeChange(bool on) override { enable({MetronomeChange}, on); }
    // MasterEqCorrect is in this group and in that of enableSystemCorrect. After
    // enableMultiCommonCorrect(false) and enableSystemCorrect(true) it is on again, while
    // MultiCommonCorrect stays off.
    void enableMultiCommonCorrect(bool on) override { enable({MultiCommonCorrect, MasterEqCorrect}, on); }
    void enableMultiPartCorrect(bool on) override { enable({MultiPartCorrect}, on); }
    void enableVoiceCommonCorrect(bool on) override { enable({VoiceCommonCorrect}, on); }
    void enableVoiceElementCorrect(bool on) override { enable({VoiceElementCorrect}, on); }
    void enableSystemCorrect(bool on) override { enable({MasterEqCorrect, SystemCorrect}, on); }
    void enableCurrentNumberCorrect(bool on) override {
        enable({AddVoiceCorrect, AddMultiCorrect, AddPerformanceCorrect, AddMasterCorrect}, on);
    }

    // The values index m_updaters, so they have to run from 0 without gaps, and UpdaterSum has to
    // stay last because it is the size of the array.
    enum Updater {
        RemoteChange,
        MasterChange,
        MasterProgramChange,
        PerformanceChange,
        MultiChange,
        DemoChange,
        ProgramChange,
        PartProgramChange,
        WaveSelectChange,
        WaveNumberChange,
        VoiceTypeChange,
        MetronomeChange,
        VoiceCommonCorrect,
        VoiceElementCorrect,
        MultiCommonCorrect,
        MultiPartCorrect,
        MasterEqCorrect,
        SystemCorrect,
        AddVoiceCorrect,
        AddMultiCorrect,
        AddPerformanceCorrect,
        AddMasterCorrect,
        UpdaterSum
    };

    // The updater of that kind, which is made unless there is one.
    template <typename Class, typename... Arguments>
    Class& create(Updater updater, Arguments&... arguments) {
        // The arguments are used only when the slot is empty; a later call ignores them and gets
        // the existing updater.
        if (!m_updaters[updater]) m_updaters[updater] = std::make_unique<Class>(arguments...);
        // The cast is unchecked, so each slot has to be asked for with the same Class every time.
        return static_cast<Class&>(*m_updaters[updater]);
    }
    // Null until create has filled the slot. The server keeps ownership.
    Trigger* getUpdater(Updater updater) const { return m_updaters[updater].get(); }

private:
    void start(bool localOnly);
    void switchInsertionsOn();
    void enable(std::initializer_list<Updater> updaters, bool on);

    // ModelPtr stops a model before releasing it, so a plain unique_ptr would not do here.
    ModelPtr<MultiParameterModel> m_multi;
    VoiceParameterModelMap m_voices; // and that of the metronome
    ModelPtr<WaveParameterModel> m_wave;
    ModelPtr<ArpeggioParameterModel> m_arpeggio;
    ModelPtr<SystemParameterModel> m_system;
    ModelPtr<MasterParameterModel> m_master;
    ModelPtr<RemoteParameterModel> m_remote;
    ModelPtr<AdditionalParameterModel> m_additional;
    InsertionUnitManagementTool m_insertionUnits;
    // Declared last and therefore destroyed first, so the updaters are gone before the models are.
    std::array<std::unique_ptr<Trigger>, UpdaterSum> m_updaters;
};

} // namespace CMA
