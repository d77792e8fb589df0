/*
 * Runs a tree of tab and item buttons that open editor screens. A choice runs the button's stored
 * action, then openChosen, which a derived class implements and which can call open to fetch a
 * screen and hand it to the window. Screens are created on demand and kept by class name; the
 * effect page and comparison state are remembered so that later screens start with them. setMemAPI
 * has to come before a screen can be made.
 */
#include "addons/maineditor/navigationtree.h"

#include "addons/maineditor/filters.h"
#include "addons/maineditor/places.h"
#include "console/zentraimemapi.h"
#include "host/memapi/csimplenotifier.h"
#include "utilities/pictures.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/cnameeditor.h"
#include "widgets/cradiobutton.h"

#include <QKeyEvent>
#include <QPainter>

namespace {

constexpr QColor lineColour(255, 102, 102);

QPixmap centrePicture(const QString& name) {
    return NS_Utilities::loadPixmap(":/img/center/brvd_" + name + ".png");
}

// Hidden buttons are passed over even if checked, so the keyboard cannot land on something
// invisible. Returns null if none is left.
CRadioButton* checkedOf(const QList<CRadioButton*>& buttons) {
    for (CRadioButton* button : buttons)
        if (button->isChecked() && !button->isHidden()) return button;
    return nullptr;
}

} // namespace

NavigationTree::NavigationTree(QWidget* parent, MainEditorIEditorExtensions& mainWindow)
    : CBgFrame(parent), m_window(mainWindow), m_screenMenu(new CEditEventFilter(&mainWindow, this)),
      m_buttonMenu(new CTreeRadioEventFilter(&mainWindow, this, [this](CRadioButton& button) {
          button.setChecked(true);
          choose(button);
      })) {
    installEventFilter(m_screenMenu);
    hide();
}

NavigationTree::~NavigationTree() {
    // A screen may already have been deleted elsewhere; its QPointer is then null and the delete
    // does nothing.
    for (const QPointer<CEditor>& screen : m_screens) delete screen.data();
}

void NavigationTree::setMemAPI(ZentraIMemAPI* memAPI) {
    m_memAPI = memAPI;
    for (const char* flag : {"FEkEditFlag/kAll", "FEkEditFlag/kGlobal", "FEkEditFlag/kMulti"})
        follow(*memAPI, *this, flag, 0, [this] { updateEditFlags(); });
}

void NavigationTree::refresh() {
    for (const QPointer<CEditor>& screen : m_screens)
        if (screen) screen->refresh();
}

void NavigationTree::compareMode(bool on) {
    if (on == m_comparing) return;
    // Kept for screens that are made while the comparison is on; screen() passes it on to them.
    m_comparing = on;
    for (const QPointer<CEditor>& screen : m_screens)
        if (screen) screen->compareMode(on);
}

void NavigationTree::selected(bool on) {
    // Set before openChosen, because open() does nothing while the tree is inactive.
    m_active = on;
    setVisible(on);
    if (on) openChosen();
}

int NavigationTree::effectPage() const {
    // The first of these screens that exists supplies the page; the remembered one serves until
    // then.
    for (const char* name : {"PartCommonEffect", "MultiCommonEffect", "ADTessnetEffect"})
        if (CEditor* screen = existing(name)) return screen->effectPage();
    return m_effectPage;
}

void NavigationTree::setEffectPage(int page) {
    m_effectPage = page;
    for (const char* name : {"PartCommonEffect", "MultiCommonEffect", "ADTessnetEffect"})
        if (CEditor* screen = existing(name)) screen->effectSelect(page);
}

void NavigationTree::choose(CRadioButton& button) {
    // The action must run before openChosen, which relies on the state it sets. The button must
    // have gone through connectButton: for any other, the lookup yields an empty function, and
    // calling that throws.
    m_choices[&button]();
    m_window.setCopyFocus(CopyFocus::tree);
    m_window.closeOtherLibrary();
    openChosen();
    m_window.updateMenuEnable();
}

// A click chooses and lets the window expand; a menu only chooses. The slide waits until the click is dealt
// with.
void NavigationTree::connectButton(CRadioButton* button, std::function<void()> chosen) {
    m_choices[button] = std::move(chosen);
    connect(button, &QAbstractButton::clicked, this, [this, button] { choose(*button); });
    connect(
        button, &QAbstractButton::clicked, &m_window, [this] { m_window.screenSlide(true); },
        Qt::QueuedConnection);
    button->installEventFilter(m_buttonMenu);
    // Qt asks the filter installed last first, so the tree sees key presses before the menu filter
    // does.
    button->installEventFilter(this);
}

void NavigationTree::joinByKeys(const QList<CRadioButton*>& tabs, const QList<CRadioButton*>& items) {
    m_keyRows.append({tabs, items});
}

bool NavigationTree::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() != QEvent::KeyPress) return CBgFrame::eventFilter(watched, event);
    const int key = static_cast<QKeyEvent*>(event)->key();
    auto* button = qobject_cast<CRadioButton*>(watched);
    // Right on a tab looks for the checked item of its row, Left on an item for the checked tab.
    // If there is no visible target, the key goes on to the usual handling.
    for (const KeyRow& row : m_keyRows) {
        CRadioButton* next = nullptr;
        if (key == Qt::Key_Right && row.tabs.contains(button)) next = checkedOf(row.items);
        if (key == Qt::Key_Left && row.items.contains(button)) next = checkedOf(row.tabs);
        if (!next) continue;
        // Focus moves without choose(), so no screen is opened here; derived trees react through
        // keysMovedTo.
        next->setFocus(Qt::OtherFocusReason);
        keysMovedTo(*next);
        m_window.setCopyFocus(CopyFocus::tree);
        m_window.updateMenuEnable();
        // Consumed, or the button would also act on the arrow key itself.
        return true;
    }
    return CBgFrame::eventFilter(watched, event);
}

CEditor* NavigationTree::screen(const char* screenClass) {
    // The reference points into the hash, so nothing below, bind included, may make another screen
    // of this tree: an insertion can move the entries. A screen deleted elsewhere reads as null
    // and is made again.
    QPointer<CEditor>& screen = m_screens[screenClass];
    // An existing screen is returned even when GUI handles are short; the check holds back new
    // ones.
    if (screen || !m_memAPI || !m_window.hasEnoughGuiHandles()) return screen;
    screen = makeScreen(screenClass, m_window);
    if (!screen) return nullptr;
    NS_Utilities::adjustFont(screen);
    installEventFilterRecursive(screen, m_screenMenu);
    // A name is typed, and has the usual menu for that.
    if (auto* name = screen->findChild<CNameEditor*>()) name->removeEventFilter(m_screenMenu);
    screen->setMemAPI(m_memAPI);
    bind(*screen);
    screen->effectSelect(m_effectPage);
    if (m_comparing) screen->compareMode(true);
    return screen;
}

void NavigationTree::open(const char* screenClass) {
    if (!m_active) return;
    // Looked up before screen() can create it. On a first opening this is null, differs from the
    // new screen, and so bind is not run twice.
    const CEditor* before = existing(screenClass);
    m_current = screen(screenClass);
    if (m_current) {
        const CEditorUpdateGuard atOnce(*m_current);
        if (m_current == before) bind(*m_current); // a new one is bound already
        updateEditFlags();
    }
    // Also reached with null when no screen could be made. The guard has ended by this point.
    m_window.edit(m_current);
}

void NavigationTree::updateEditFlags() {
    if (!m_current || !m_memAPI) return;
    const bool multi = !m_window.voiceMode();
    m_current->editFlagLed(EditFlag::favorite).setVisible(m_memAPI->get(kEditFlag::kAll));
    m_current->editFlagLed(EditFlag::global).setVisible(m_memAPI->get(kEditFlag::kGlobal));
    // The multi flag is shown outside voice mode only, even if it is set.
    m_current->editFlagLed(EditFlag::multi).setVisible(multi && m_memAPI->get(kEditFlag::kMulti));
}

void NavigationTree::showTab(CRadioButton* button, const char* letter) {
    button->setCombinedImage(centrePicture(QStringLiteral("nsw_inf_tab_on_") + letter));
}

void NavigationTree::showItem(CRadioButton* button, const char* name, bool on) {
    button->setCombinedImage(centrePicture(QStringLiteral("txt_inf_%1_%2").arg(name, on ? "on" : "off")));
}

void NavigationTree::showLine(const QWidget* tab, const QWidget* item) {
    if (tab && item) {
        // Both ends are mapped to the tree's coordinates, so tab and item may lie in different
        // containers within it.
        m_lineFrom = tab->mapTo(this, QPoint(tab->width(), tab->height() / 2));
        m_lineTo = item->mapTo(this, QPoint(7, item->height() / 2 - 1));
    } else {
        // Equal ends mean no line to paintEvent.
        m_lineFrom = m_lineTo = {};
    }
    update();
}

void NavigationTree::paintEvent(QPaintEvent* event) {
    CBgFrame::paintEvent(event);
    if (m_lineFrom == m_lineTo) return;
    QPainter painter(this);
    painter.setPen(lineColour);
    // The line bends halfway: from (40,20) to (100,60) it turns at x 70, passing (70,20) and
    // (70,60).
    const int middle = (m_lineFrom.x() + m_lineTo.x()) / 2;
    painter.drawPolyline(QPolygon{m_lineFrom, {middle, m_lineFrom.y()}, {middle, m_lineTo.y()}, m_lineTo});
}
