#include "addons/maineditor/effect/multicommoneffect.h"

#include "addons/maineditor/effect/effectconnection.h"
#include "utilities/pictures.h"

MultiCommonEffect::MultiCommonEffect(MainEditorIEditorExtensions* mainWindow) : EffectSuperClass(mainWindow) {
    constexpr int ofTheMulti = 1;
    m_ui.showIn(ofTheMulti);
    setBackgroundPixmap(NS_Utilities::loadPixmap(Forms::EffectSuperClass.backgrounds[ofTheMulti].path));
    m_diagram.show([](EffectRoute& route) { route.kind = EffectRoute::multi; });
    effectSelect(chorus);
}

void MultiCommonEffect::updateMode() {
    EffectSuperClass::updateMode();
    m_ui.insertionEffectSwBackground->setVisible(!voiceMode);
}
