/*
 * Implements what the screens of the editor area share: following the mode, the veil during a
 * comparison, the edit letters and held-back repaints. A screen is bound once by setMemAPI(). Part
 * and element screens are bound again by setPart() or setPartElement(), which run through
 * bindAll() so that the screen repaints once at the end.
 */
#include "addons/maineditor/ceditor.h"

#include "addons/maineditor/screenhost.h"
#include "addons/maineditor/services.h"
#include "console/zentraimemapi.h"
#include "host/memapi/csimplenotifier.h"
#include "utilities/pictures.h"
#include "widgets/cexpress.h"

#include <QLabel>

CEditor::CEditor(ScreenHost* host) : CBgFrame(nullptr), host(host), m_veil(new QLabel(this)) {
    m_veil->hide();
}

void CEditor::setMemAPI(ZentraIMemAPI* api) {
    memAPI = api;
    memAPI->assignProxyChannel(this, -1, -1, -1);
    modeNotifier = follow(*memAPI, *this, "00kEditorState/kMode", 0, [this] { updateMode(); });
    updateMode();
}

void CEditor::updateMode() {
    // Mode 0 is voice mode. Without a notifier the last known mode stays.
    if (modeNotifier) voiceMode = modeNotifier->value() == 0;
    widgetShowHide();
}

void CEditor::compareMode(bool on) {
    // The veil is shown first, because renewCompareVeil() returns early while it is hidden.
    m_veil->setVisible(on);
    if (on) renewCompareVeil();
    if (host) setEventFilterInArea(host->comparison().keyStop(), this, on);
}

void CEditor::renewCompareVeil() {
    // isHidden() tells whether the veil itself was hidden, so it is also renewed while the whole
    // screen isn't visible yet.
    if (m_veil->isHidden() || !host) return;
    showVeil(*m_veil, rect(), compareColour(host->comparison().kind()));
}

void CEditor::resizeEvent(QResizeEvent* event) {
    CBgFrame::resizeEvent(event);
    renewCompareVeil();
}

void CEditor::showEvent(QShowEvent* event) {
    m_suspensions = 0;
    restartUpdate();
    CBgFrame::showEvent(event);
}

void CEditor::takeCopyFocus() {
    if (host) host->takeCopyFocus(*this);
}

CExpress& CEditor::editFlagLed(EditFlag flag) {
    // Made at the first request and owned by the screen. The enum value indexes both arrays, so
    // the looks have to keep the order of EditFlag.
    CExpress*& led = m_leds[static_cast<std::size_t>(flag)];
    if (!led) {
        struct Look {
            const char* picture;
            int x;
        };
        constexpr Look looks[] = {{":/img/editor/brvd_led_editflag_v_l.png", 465},
                                  {":/img/editor/brvd_led_editflag_m_l.png", 476},
                                  {":/img/editor/brvd_led_editflag_g_l.png", 487},
                                  {":/img/editor/brvd_led_editflag_f_l.png", 498}};
        const Look& look = looks[static_cast<std::size_t>(flag)];
        led = new CExpress(this);
        led->hide();
        led->setGeometry(look.x, 2, 9, 9);
        led->setBackgroundPixmap(NS_Utilities::loadPixmap(look.picture));
    }
    return *led;
}

CEditorUpdateGuard::CEditorUpdateGuard(CEditor& editor) : m_editor(editor) {
    // Guards can be nested; just the outermost one stops the updates.
    if (m_editor.m_suspensions++ == 0) m_editor.suspendUpdate();
}

CEditorUpdateGuard::~CEditorUpdateGuard() {
    // Shown in between, the screen has forgotten its suspensions.
    if (m_editor.m_suspensions > 1) {
        --m_editor.m_suspensions;
        return;
    }
    // Also reached with a count of 0, after showEvent() has reset it. Setting it rather than
    // counting down keeps it from becoming negative.
    m_editor.m_suspensions = 0;
    m_editor.restartUpdate();
    m_editor.repaint();
}

void CPartEditor::setMemAPI(ZentraIMemAPI* api) {
    memAPI = api;
    const QScopedValueRollback binding(m_binding, true); // to a part, right after this
    modeNotifier = follow(*memAPI, *this, "00kEditorState/kMode", 0, [this] { updateMode(); });
    updateMode();
}

void CPartEditor::setPart(int newPart) {
    part = newPart;
    bindAll([this] { memAPI->assignProxyPart(this, part); });
}

void CPartEditor::setPartNumber(int newPart) {
    part = newPart;
    renewCompareVeil();
}

void CPartEditor::setDrumVoice(bool drum) {
    drumVoice = drum;
    updateVoiceType();
}

void CElementEditor::setPartElement(int newPart, int newElement) {
    part = newPart;
    element = newElement;
    bindAll([this] { memAPI->assignProxyPartElement(this, part, element); });
}
