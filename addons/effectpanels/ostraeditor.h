#pragma once

#include "addons/effectpanels/panels.h"
#include "host/memapi/ieditorextensions.h"
#include "widgets/cbgframe.h"
#include "widgets/forms/ui.h"

#include <QTimer>

class CLabelDisplay;
class CMeterNotifier;
class RangeControl;
class ZentraIMemAPI;

// The panel of a modelled effect. Its controls edit the instrument's effect once it is bound, and one of its
// own until then; that starts with its first preset.
class SONORAK_EFFECTPANELS_EXPORT OstraEditor : public CBgFrame, public IEditorExtensions, private Forms::Ui {
    Q_OBJECT

public:
    OstraEditor(const EffectPanel& panel, EffectPanel::Block block,
                IGenericEditorPluginInterface* owner = nullptr);
    ~OstraEditor() override;

    // What the controls show. Whoever has no instrument can play into it.
    YEffect& effect() { return *m_effect; }
    void showLevels();

    HRESULT saveState(QVariant*) override { return S_OK; }
    HRESULT restoreState(QVariant*) override { return S_OK; }
    HRESULT setMemAPI(IMemAPI* memAPI) override;
    HRESULT reserved3() override { return E_NOTIMPL; }
    HRESULT ownerAddOn(IGenericEditorPluginInterface** out) override;

    bool eventFilter(QObject* watched, QEvent* event) override;

public slots:
    void meterChanged(int levels); // one in each byte

signals:
    void startMeter();
    void stopMeter();

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;

private:
    // A control of one of the effect's parameters.
    struct Knob {
        const Forms::Control& row;
        RangeControl& control;
        int slot, parameter;
    };

    void report(const Knob& knob);
    void showParameter(int parameter);
    void showWhatCounts();
    void setGreyed(const Knob& knob, bool greyed);
    void tell(const Knob& knob);
    void showTold();
    void tellNothing();

    const EffectPanel& m_panel;
    const EffectPanel::Block m_block;
    IGenericEditorPluginInterface* const m_owner;
    const std::unique_ptr<YEffect> m_effect;
    ZentraIMemAPI* m_console = nullptr;
    QPointer<CMeterNotifier> m_meter;
    std::vector<Knob> m_knobs;
    // Only reverbs have these.
    CReverbGraph* m_graph = nullptr;
    CLabelDisplay *m_shownName = nullptr, *m_shownValue = nullptr;
    bool m_showing = false;       // the effect's value in its controls
    bool m_counts = true;         // the value that doesn't always
    const Knob* m_told = nullptr; // whose value the information line shows
    QTimer m_telling;
};
