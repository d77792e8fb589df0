#pragma once

#include "addons/maineditor/effect/effectsuperclass.h"
#include "widgets/forms/ui_effectelementoutdrum.h"
#include "widgets/forms/ui_effectelementoutnormal.h"
#include "widgets/forms/ui_effectparamvocoder.h"
#include "widgets/forms/ui_effectpartinsertion.h"

// The effects of a part: where its elements, or the drum key that is edited, go, two insertion effects or the
// vocoder, and the sends to chorus and reverb.
class PartCommonEffect final : public EffectSuperClass {
    Q_OBJECT

public:
    explicit PartCommonEffect(ScreenHost* host);

    void setPart(int part) override;

    QStringList copyExcludeList() override;
    QStringList pasteExcludeList() override;

public slots:
    void updateVoiceType() override;
    void widgetShowHide() override;

protected:
    bool hasPage(int page) const override;
    QWidget& pageOf(int page) override;

private:
    bool hasInsertion() const;
    bool hasVocoder() const;
    void connectOutputs();
    void selectDrumKey(int key);

    CBgFrame &m_elements, &m_drumKey, &m_insertion, &m_vocoderPage;
    Ui::EffectElementOutNormal m_elementsUi;
    Ui::EffectElementOutDrum m_drumKeyUi;
    Ui::EffectPartInsertion m_insertionUi;
    Ui::EffectParamVocoder m_vocoderUi;
    EffectParam& m_insertionPage;
    CSimpleNotifier *m_partOutput, *m_keyOutput;
    int m_key = 0;
    int m_block = 0; // the insertion effect that was open last
};
