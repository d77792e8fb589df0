/*
 * Builds the effect screen of the audio inputs on the layout of EffectSuperClass and keeps it in
 * step with the settings. The constructor connects the insertion connection, the output and the
 * insertion switch to widgetShowHide. That slot reads them, shows or hides what applies and hands
 * the same state to the diagram. hasInsertion is the one condition behind the insertion pages, the
 * insertion frame and the route.
 */
#include "addons/maineditor/effect/adtessneteffect.h"

#include "addons/maineditor/effect/effectconnection.h"
#include "addons/maineditor/services.h"
#include "console/zentraimemapi.h"
#include "widgets/cfocusframe.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

#include <QStackedWidget>

// The references stand for widgets created with a parent, so Qt deletes them along with it and no
// destructor is needed here.
ADTessnetEffect::ADTessnetEffect(ScreenHost* host)
    : EffectSuperClass(host), m_output(*new CBgFrame(this)), m_insertion(*new CBgFrame(this)),
      m_insertionPage(*new EffectParam(EffectParam::inputInsertion, this)) {
    m_outputUi.setupUi(&m_output);
    m_ui.stackElementOut->addWidget(&m_output);
    addInsertions(m_insertion, m_insertionUi);
    m_ui.stackEffectParam->addWidget(&m_insertionPage);
    setAllVisible(
        {m_ui.dialInsChorusSend, m_ui.textInsChorusSend, m_ui.dialInsReverbSend, m_ui.textInsReverbSend},
        false); // a voice has them

    // Dial and text get the same address, so both stand for one value. The list names its type
    // because the two are of different classes that share TMemProxy.
    for (TMemProxy* send : std::initializer_list<TMemProxy*>{m_ui.dialChorusSend, m_ui.textChorusSend})
        send->setNamedAddress("FEkMultiAudioInputPartParam8/kChorusSend");
    for (TMemProxy* send : std::initializer_list<TMemProxy*>{m_ui.dialReverbSend, m_ui.textReverbSend})
        send->setNamedAddress("FEkMultiAudioInputPartParam8/kReverbSend");
    m_ui.insertionEffectSwCurrent->setNamedAddress("00kMultiAudioInputPartParam8/kInsertionSwitch");

    connect(m_insertionUi.insertionEffectConnectType, qOverload<int>(&CVPopup::valueChanged), this,
            &ADTessnetEffect::widgetShowHide);
    connect(m_outputUi.outputSelect, qOverload<int>(&CVPopup::valueChanged), this,
            &ADTessnetEffect::widgetShowHide);
    connect(m_ui.insertionEffectSwCurrent, &QAbstractButton::toggled, this, &ADTessnetEffect::widgetShowHide);
}

void ADTessnetEffect::setPart(int input) {
    part = input;
    bindAll([this] {
        memAPI->assignProxyPart(&m_output, part);
        memAPI->assignProxyPart(m_ui.upperRightBackground, part);
    });
}

// A single voice has no switch for it.
bool ADTessnetEffect::hasInsertion() const {
    // Part 1 has no insertion whatever the switch says. Part 0 follows the switch in a multi and
    // has the insertion in voice mode regardless of it.
    return part == 0 && (voiceMode || m_ui.insertionEffectSwCurrent->isChecked());
}

bool ADTessnetEffect::hasPage(int page) const {
    return page == insertionA || page == insertionB ? hasInsertion() : EffectSuperClass::hasPage(page);
}

QWidget& ADTessnetEffect::pageOf(int page) {
    if (page != insertionA && page != insertionB) return EffectSuperClass::pageOf(page);
    // One widget serves both insertions and is bound anew to the one asked for. The page number is
    // passed on as the block number, so the two must keep agreeing.
    m_insertionPage.setBlock(0, page);
    return m_insertionPage;
}

void ADTessnetEffect::widgetShowHide() {
    if (isBinding()) return; // once, when all is bound
    const CEditorUpdateGuard atOnce(*this);
    const bool goesToEffects = m_outputUi.outputSelect->value() == 0;
    // With an output other than 0, the dry level and both sends disappear together, dials and
    // texts alike.
    setAllVisible({m_outputUi.dialDryLevel, m_outputUi.textDryLevel, m_ui.dialChorusSend, m_ui.textChorusSend,
                   m_ui.dialReverbSend, m_ui.textReverbSend},
                  goesToEffects);
    m_ui.insertionEffectSwBackground->setVisible(part == 0);
    m_ui.insertionEffectSwFrame->setVisible(!voiceMode);
    m_insertion.setVisible(hasInsertion());
    m_outputUi.showPage();
    m_ui.showPage();
    // The face is updated once, after the lambda, so the diagram gets kind, switch and connection
    // in one step.
    m_diagram.changeRoute([this](EffectRoute& route) {
        route.kind = part == 0 ? EffectRoute::audioInput : EffectRoute::networkInput;
        route.insertionIsOn = hasInsertion();
        route.connection = m_insertionUi.insertionEffectConnectType->value();
    });
    showTitles();
}
