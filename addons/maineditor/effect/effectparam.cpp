/*
 * Shows the parameters of one effect block, either on named dials or in an add-on's window
 * embedded in the page. A change of type goes to changeTypeIn, which freezes the old page and
 * starts m_change; the timeout calls showType, which builds the new page. Showing the widget and
 * changing the block can call showType directly. It needs the console from setMemAPI and a visible
 * widget, otherwise it leaves the page as it is. m_shownType remembers the type on display.
 */
#include "addons/maineditor/effect/effectparam.h"

#include "addons/maineditor/services.h"
#include "console/zentraimemapi.h"
#include "host/memapi/iclientservices.h"
#include "utilities/pictures.h"
#include "widgets/cexpress.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cpopupdial.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

#include <QApplication>
#include <QStackedWidget>

#include <algorithm>
#include <span>

namespace {

constexpr char flanger[] = "{0642D776-AA2E-4A3A-95D3-9F619A81186E}";
constexpr char monoPhaser[] = "{0B6364F7-5001-444B-A9DD-8CC020E12A3B}";
constexpr char stereoPhaser[] = "{D577377B-3003-49BB-B0EC-5C01694FBDA7}";
constexpr char compressor[] = "{571AC43B-F1E4-483F-B516-3DBB619A467F}";
constexpr char autoWah[] = "{92CFD0B7-155C-4524-8EBC-0384BCA441A8}";
constexpr char touchWah[] = "{6FF672DD-60B1-4C8C-90DB-BB79C1A33738}";
constexpr char pedalWah[] = "{6F3D7A35-134B-4086-93BA-5FB9E9C0B658}";
constexpr char equaliser[] = "{6CF6426E-4B07-453C-AF0D-F36444049E2F}";
constexpr char hall[] = "{B0C4803F-A6D3-4503-B7ED-5EA18B21EA4A}";
constexpr char room[] = "{FE6DE772-986C-4181-AEC5-9773AA39EA08}";

// An effect type that an add-on has a window for. The add-on makes another one for each kind of effect.
struct Panel {
    int type;
    const char* feature;
    int instance;
};

// The type is the value of the type popup, and both numbers depend on the kind of effect: the
// flanger is type 17, instance 1 here, instance 3 for the inputs, and type 16, instance 2 for the
// chorus.
constexpr Panel partInsertionPanels[] = {
    {17, flanger, 1}, {21, monoPhaser, 1}, {22, stereoPhaser, 1}, {32, compressor, 1},
    {35, autoWah, 1}, {36, touchWah, 1},   {37, pedalWah, 1},     {48, equaliser, 1},
};
constexpr Panel inputInsertionPanels[] = {
    {17, flanger, 3}, {21, monoPhaser, 3}, {22, stereoPhaser, 3}, {32, compressor, 2},
    {35, autoWah, 2}, {36, touchWah, 2},   {37, pedalWah, 2},     {48, equaliser, 2},
};
constexpr Panel chorusPanels[] = {{16, flanger, 2}, {19, monoPhaser, 2}, {20, stereoPhaser, 2}};
constexpr Panel reverbPanels[] = {{1, hall, 1}, {4, room, 1}};
constexpr Panel masterPanels[] = {{2, compressor, 3}};

// In the order of EffectParam::Effect.
struct Page {
    const char* parameters;
    const char* title;
    std::span<const Panel> panels;
};
constexpr Page pages[] = {
    {"FCkVoiceInsertionBlockParam16", "ins_a", partInsertionPanels},
    {"FDkMultiInsertionBlockParam16", "ins_a", inputInsertionPanels},
    {"00kMultiChorusParam16", "cho", chorusPanels},
    {"00kMultiReverbParam16", "rev", reverbPanels},
    {"00kMultiMasterEffectParam16", nullptr, masterPanels},
};

QPixmap titlePicture(const char* name) {
    return NS_Utilities::loadPixmap(QStringLiteral(":/img/editor/brvd_bar_efc_%1.png").arg(name));
}

// The console announces a type when its parameters are there. If that should fail, they are shown after a
// while.
constexpr int afterAnnouncement = 1000, afterChange = 10;

} // namespace

// Finds the companions of a dial by object name: replacing Dial by Title and by Text must give a
// CExpress and a CTextSlider that exist in the panel. A parameter the effect does not use loses
// its title, and its dial and text are hidden.
void nameParameters(QWidget& panel, ZentraIMemAPI& memAPI) {
    for (CPopupDial* dial : panel.findChildren<CPopupDial*>()) {
        const auto& [block, index, param] =
            static_cast<const IMemAPI::TSingleBaseAddress&>(dial->binding.address);
        QString name;
        bool isUsed = false;
        memAPI.MAPI_getParamName(block, param, index, name, &isUsed);
        const auto beside = [&](const char* kind) { return dial->objectName().replace("Dial", kind); };
        panel.findChild<CExpress*>(beside("Title"))->setText(isUsed ? name : QString());
        auto* text = panel.findChild<CTextSlider*>(beside("Text"));
        // They belong to another effect now, whose values read differently.
        dial->process(nullptr, MemOperation::changed, 0);
        text->process(nullptr, MemOperation::changed, 0);
        dial->setVisible(isUsed);
        text->setVisible(isUsed);
    }
}

EffectParam::EffectParam(Effect effect, QWidget* parent) : CBgFrame(parent), m_effect(effect) {
    const Page& page = pages[effect];
    m_ui.setupUi(this, page.parameters);
    if (page.title) m_ui.effectTitleLabel->setBackgroundPixmap(titlePicture(page.title));
    m_change.setSingleShot(true);
    connect(&m_change, &QTimer::timeout, this, &EffectParam::showType);
    // Binding to another block can also change the popup's value. m_binding keeps that from
    // starting the timer, as setBlock decides by itself what to show.
    connect(m_ui.effectType, qOverload<int>(&CVPopup::valueChanged), this, [this] {
        if (!m_binding) changeTypeIn(afterChange);
    });
    connect(m_ui.effectCategory, &CLabelDisplay::clicked, m_ui.effectType,
            [this] { m_ui.effectType->openConfirm(); });
}

// Takes back the registration from setMemAPI, which names this object as the receiver, while the
// popup still exists.
EffectParam::~EffectParam() {
    if (m_memAPI) m_memAPI->unregisterTypeChangeReceiver(m_ui.effectType);
    closeWindow();
}

void EffectParam::setMemAPI(ZentraIMemAPI* memAPI) {
    m_memAPI = memAPI;
    fillEffectTypePopup(m_ui.effectType, m_memAPI, 0);
    m_memAPI->registerTypeChangeReceiver(m_ui.effectType, this, SLOT(typeChangeStart()));
}

void EffectParam::setBlock(int part, int block) {
    // Makes repeated calls for the same block cheap, so a caller need not remember which one is
    // set.
    if (part == m_part && block == m_block) return;
    m_part = part;
    m_block = block;
    m_ui.effectTitleLabel->setBackgroundPixmap(titlePicture(block == 0 ? "ins_a" : "ins_b"));
    if (!m_memAPI) return;
    // No window comes or goes while the page is being bound.
    m_binding = true;
    m_memAPI->assignProxyPartElement(this, part, block);
    m_binding = false;
    // If both blocks have the same type, say 17, and no change is pending, the page stays and only
    // its binding differs. A pending change is settled now, since showType stops the timer.
    if (m_change.isActive() || m_ui.effectType->value() != m_shownType) showType();
}

void EffectParam::typeChangeStart() {
    // If the popup already has the new type, a short wait will do. If it still has the old one,
    // the long wait is the fallback; a valueChanged in the meantime restarts the timer with the
    // short one.
    const bool isThere = m_ui.effectType->value() != m_shownType;
    changeTypeIn(isThere ? afterChange : afterAnnouncement);
}

// The old page stays before the user's eyes until the new one stands, but takes no input: that would go into
// the new effect.
void EffectParam::changeTypeIn(int milliseconds) {
    // A hidden page needs no timer, as showEvent calls showType.
    if (!isVisible()) return;
    QStackedWidget& panels = *m_ui.stackParamAddOn;
    // Moved before the hiding below, because Qt would otherwise pass the focus on to some other
    // widget.
    if (panels.isAncestorOf(QApplication::focusWidget())) setFocus(Qt::OtherFocusReason);
    // Must come before hide, so that the old picture stays on the screen. showType switches the
    // updates on again.
    panels.setUpdatesEnabled(false);
    panels.currentWidget()->hide();
    m_change.start(milliseconds);
}

// Null tells showType to use the dials. That happens when the table has no such type, such as 17
// for the reverb, when there are no client services, or when no window was handed out.
QWidget* EffectParam::makeWindow() const {
    const auto& panels = pages[m_effect].panels;
    const auto panel = std::ranges::find(panels, m_ui.effectType->value(), &Panel::type);
    IClientServices* services = m_memAPI->MAPI_cs();
    QWidget* window = nullptr;
    if (panel != panels.end() && services)
        services->createEditorWindow(QUuid(panel->feature), panel->instance, &window, nullptr, false);
    return window;
}

void EffectParam::showType() {
    m_change.stop();
    if (!m_memAPI || !isVisible()) return;
    const MemAPILock lock(*m_memAPI);
    m_shownType = m_ui.effectType->value();
    // As long as a feature's window lives, the host hands out that one.
    QWidget* window = makeWindow();
    // The new window is asked for before the old one is closed. If the host returns the same one,
    // it must survive; only a different one, or none, ends the old window.
    if (window != m_window) closeWindow();
    m_window = window;

    QWidget& dials = *m_ui.effectParamBackground;
    QWidget& place = *m_ui.effectAddOnBackground;
    if (window) {
        // Centres the window: one 300 wide in a place 500 wide starts at 100. A larger one gets a
        // negative corner and sticks out evenly on both sides.
        const QPoint corner((place.width() - window->width()) / 2, (place.height() - window->height()) / 2);
        m_memAPI->MAPI_cs()->embedWindow(window, &place, corner, true);
        m_memAPI->assignProxyChannel(window, m_part, m_block, -1);
    } else {
        nameParameters(dials, *m_memAPI);
    }
    QWidget& shown = window ? place : dials;
    m_ui.stackParamAddOn->setCurrentWidget(&shown);
    // Needed even if the page is already the current one: changeTypeIn has hidden it, and
    // setCurrentWidget does nothing when the widget stays the same.
    shown.show();
    m_ui.showPage();
    // Comes last, so that the finished page replaces the old picture in one go.
    m_ui.stackParamAddOn->setUpdatesEnabled(true);
}

// At once: a window that only waits for its deletion would be handed out again.
void EffectParam::closeWindow() {
    // The focus has to leave the window before it is deleted, and stays on this page that way.
    if (m_window && m_window->isAncestorOf(QApplication::focusWidget())) setFocus(Qt::OtherFocusReason);
    delete m_window;
}

void EffectParam::showEvent(QShowEvent* event) {
    showType();
    CBgFrame::showEvent(event);
}

void EffectParam::hideEvent(QHideEvent* event) {
    CBgFrame::hideEvent(event);
    m_change.stop();
    // No type in the tables is -1, so the page counts as showing nothing until showType sets the
    // value anew.
    m_shownType = -1;
    closeWindow();
}
