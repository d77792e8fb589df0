/*
 * Sets up the shared effect screen for the multi: the constructor takes the form's second look,
 * draws the diagram for the multi and opens chorus. Each change of mode shows that look again and
 * hides the background of the insertion switches for a single voice.
 */
#include "addons/maineditor/effect/multicommoneffect.h"

#include "addons/maineditor/effect/effectconnection.h"
#include "widgets/cbgframe.h"

namespace {

constexpr int ofTheMulti = 1; // the second look of the page

} // namespace

MultiCommonEffect::MultiCommonEffect(ScreenHost* host) : EffectSuperClass(host) {
    m_ui.showIn(ofTheMulti);
    m_diagram.changeRoute([](EffectRoute& route) { route.kind = EffectRoute::multi; });
    effectSelect(chorus);
}

void MultiCommonEffect::updateMode() {
    EffectSuperClass::updateMode();
    m_ui.insertionEffectSwBackground->setVisible(!voiceMode);
    m_ui.showPage(ofTheMulti);
}
