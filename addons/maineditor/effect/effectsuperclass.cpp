/*
 * Builds the chorus and reverb half of an effect screen and decides which effect's page is open.
 * Dial changes go straight into the route that the diagram draws, while focus in a block or a
 * press on its title ends in effectSelect. The chosen page and the open one are kept apart:
 * showChosenPage asks hasPage whether the chosen effect exists, falls back to another if not, and
 * fetches the widget from pageOf. Subclasses override these two, register their own blocks while
 * they are constructed, and call showTitles when the set of effects has changed.
 */
#include "addons/maineditor/effect/effectsuperclass.h"

#include "addons/maineditor/effect/effectconnection.h"
#include "addons/maineditor/screenhost.h"
#include "addons/maineditor/services.h"
#include "console/zentraimemapi.h"
#include "utilities/pictures.h"
#include "widgets/cfocusframe.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"
#include "widgets/cvpopup.h"

#include <QStackedWidget>

EffectSuperClass::EffectSuperClass(ScreenHost* host)
    : CPartEditor(host), m_diagram(*new EffectConnection(this)),
      m_chorusPage(*new EffectParam(EffectParam::chorus, this)),
      m_reverbPage(*new EffectParam(EffectParam::reverb, this)) {
    m_ui.setupUi(this);
    m_diagram.move(7, 240);
    m_ui.stackEffectParam->addWidget(&m_chorusPage);
    m_ui.stackEffectParam->addWidget(&m_reverbPage);
    addEffect(chorus, *m_ui.chorus, *m_ui.selectChorus, *m_ui.chorusCategory, *m_ui.chorusType);
    addEffect(reverb, *m_ui.reverb, *m_ui.selectReverb, *m_ui.reverbCategory, *m_ui.reverbType);
    // A second block of the form that belongs to chorus but has no title of its own.
    connect(m_ui.chorus2, &CFocusFrame::hadFocus, this, [this] { effectSelect(chorus); });

    showLevel(*m_ui.dialChorusSend, &EffectRoute::partToChorus);
    showLevel(*m_ui.dialReverbSend, &EffectRoute::partToReverb);
    showLevel(*m_ui.dialInsChorusSend, &EffectRoute::insertionToChorus);
    showLevel(*m_ui.dialInsReverbSend, &EffectRoute::insertionToReverb);
    showLevel(*m_ui.dialChorusSendToReverb, &EffectRoute::chorusToReverb);
    showLevel(*m_ui.dialChorusReturn, &EffectRoute::chorusReturn);
    showLevel(*m_ui.dialChorusPan, &EffectRoute::chorusPan);
    showLevel(*m_ui.dialReverbReturn, &EffectRoute::reverbReturn);
    showLevel(*m_ui.dialReverbPan, &EffectRoute::reverbPan);

    // The switch of a part shows whether it goes through the vocoder.
    for (int part = 0; part < ZentraIMemAPI::partCount; ++part) {
        // The names count from 1, so part 0 has insertionEffectSw1. The form must have such a
        // button for each part, because the pointer is dereferenced without a check.
        auto* button = findChild<COnOffButton*>(QStringLiteral("insertionEffectSw%1").arg(part + 1));
        // The part is one upper-case hexadecimal digit: part 3 gives 03kVoiceInsertionParam8, part
        // 10 would give 0AkVoiceInsertionParam8.
        const QString connectionOf =
            QStringLiteral("0%1kVoiceInsertionParam8/kConnectType").arg(QString::number(part, 16).toUpper());
        follow(*button, connectionOf, [button](int connection) {
            button->setCombinedImage(NS_Utilities::loadPixmap(connection == EffectRoute::vocoder
                                                                  ? ":/img/common/brvd_nsw_1_l_vco.png"
                                                                  : ":/img/common/brvd_nsw_1_l.png"));
        });
    }
}

// The base runs first because the lines below use the member memAPI, not the argument.
void EffectSuperClass::setMemAPI(ZentraIMemAPI* api) {
    CPartEditor::setMemAPI(api);
    memAPI->assignProxyChannel(this, -1, -1, -1);
    for (CVPopup* types : m_types) fillEffectTypePopup(types, memAPI, 0);
    // The search covers all descendants, so it also reaches pages that a subclass has added to the
    // stack, such as the one for insertion effects.
    for (EffectParam* page : findChildren<EffectParam*>()) page->setMemAPI(memAPI);
}

// The pointer to member picks the field of the route, so one handler serves dials of quite
// different levels. The diagram is the receiver, and the connection ends with it.
void EffectSuperClass::showLevel(CPopupDial& dial, int EffectRoute::*level) {
    connect(&dial, &CDial::memoryAPIValueChange, &m_diagram, [this, level](int value) {
        m_diagram.changeRoute([=](EffectRoute& route) { route.*level = value; });
    });
}

void EffectSuperClass::addEffect(Page page, CFocusFrame& block, COnOffButton& title, CLabelDisplay& category,
                                 CVPopup& types) {
    addBlock(page, block, title);
    // setMemAPI fills the lists collected here, so an effect has to be added before that call.
    m_types.append(&types);
    connect(&category, &CLabelDisplay::clicked, &types, [&types] { types.openConfirm(); });
}

void EffectSuperClass::addBlock(Page page, CFocusFrame& block, COnOffButton& title) {
    // The place is measured before setParent, which changes what the title's coordinates refer to.
    // A title at (10, 5) in a panel at (82, 43) lands at (92, 48), so the panel must already stand
    // where it stays and be a descendant of this screen.
    const QPoint corner = title.mapTo(this, QPoint());
    title.setParent(this);
    title.move(corner);
    m_titles.append({page, &title});
    connect(&block, &CFocusFrame::hadFocus, this, [this, page] { effectSelect(page); });
    connect(&title, &QAbstractButton::pressed, this, [this, page] { effectSelect(page); });
}

void EffectSuperClass::showTitles() {
    for (const auto& [page, title] : m_titles) title->setVisible(hasPage(page));
    showChosenPage();
}

void EffectSuperClass::effectSelect(int page) {
    // The wish is stored even if there is no such effect now; its page opens once showTitles finds
    // that it exists.
    m_chosenPage = page;
    showChosenPage();
}

// Tries the chosen page, then its counterpart, then chorus. With insertionB chosen and the vocoder
// connected, hasPage(insertionB) fails and vocoder opens; with the insertion off both fail and
// chorus is taken without a test. m_chosenPage stays insertionB throughout, so that page comes
// back when the vocoder goes.
void EffectSuperClass::showChosenPage() {
    int page = m_chosenPage;
    for (const int other : {page == vocoder ? insertionA : vocoder, chorus}) {
        if (hasPage(page)) break;
        page = other;
    }
    // Returning here also keeps pageOf from being called again, which in a subclass may bind the
    // page to another block.
    if (page == m_page) return;
    m_page = page;
    const CEditorUpdateGuard atOnce(*this);
    for (const auto& [ofTitle, title] : m_titles) title->setCurrentImage(ofTitle == page);
    m_ui.stackEffectParam->setCurrentWidget(&pageOf(page));
    if (m_comparing) compareMode(true); // for the new page, too
}

void EffectSuperClass::compareMode(bool on) {
    m_comparing = on;
    CPartEditor::compareMode(on);
    if (!host) return;
    // This follows the base's call, so that the titles are excepted from what it has set up and
    // can still open their pages.
    for (const auto& [page, title] : m_titles)
        setEventFilterInArea(host->comparison().keyStop(), title, false);
}

void EffectSuperClass::renewCompareVeil() {
    CPartEditor::renewCompareVeil();
    // Raising works among siblings, which is one reason why addBlock makes the titles direct
    // children of the screen. It has to follow the base, which has just renewed the veil.
    for (const auto& [page, title] : m_titles) title->raise();
}
