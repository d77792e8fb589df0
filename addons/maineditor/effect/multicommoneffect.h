#pragma once

#include "addons/maineditor/effect/effectsuperclass.h"

// Chorus and reverb of the multi, and which parts have insertion effects.
class MultiCommonEffect final : public EffectSuperClass {
    Q_OBJECT

public:
    explicit MultiCommonEffect(ScreenHost* host);

public slots:
    void updateMode() override;
};
