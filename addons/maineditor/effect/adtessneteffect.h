#pragma once

#include "addons/maineditor/effect/effectsuperclass.h"
#include "widgets/forms/ui_effectadinsertion.h"
#include "widgets/forms/ui_effectoutput.h"

// The effects of the two audio inputs. Only the first one, A/D, has insertion effects.
class ADTessnetEffect final : public EffectSuperClass {
    Q_OBJECT

public:
    explicit ADTessnetEffect(ScreenHost* host);

    void setPart(int part) override;

public slots:
    void widgetShowHide() override;

protected:
    bool hasPage(int page) const override;
    QWidget& pageOf(int page) override;

private:
    bool hasInsertion() const;

    CBgFrame &m_output, &m_insertion;
    Ui::EffectOutput m_outputUi;
    Ui::EffectADInsertion m_insertionUi;
    EffectParam& m_insertionPage;
};
