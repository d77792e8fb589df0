/*
 * Covers the workspace with a label that holds a coloured picture and a word, and keeps keys and
 * shortcuts from the editor windows meanwhile. Overlays share one group that counts them: the
 * first begin blocks the input, the last end gives it back. Each begin therefore needs exactly one
 * end, which m_shown ensures when show or hide is called twice in a row.
 */
#include "addons/maineditor/overlay.h"

#include "host/memapi/ieditorextensions.h"
#include "utilities/pictures.h"

#include <QLabel>
#include <QPainter>

namespace {

template <class Call>
void forEditorWindows(QWidget& workspace, Call call) {
    for (QWidget* window : workspace.findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
        if (dynamic_cast<IEditorExtensions*>(window)) call(*window);
}

} // namespace

void OverlayGroup::begin(QWidget& workspace) {
    if (m_count++ > 0) return;
    // Must be read before Overlay::show gives the focus to its label, or end would have the wrong
    // widget to return it to.
    m_focus = workspace.window()->focusWidget();
    forEditorWindows(workspace, [this](QWidget& window) {
        abortPendingInput(&window);
        setEventFilterInArea(&m_keyStop, &window, true);
        m_actions.hold(window);
    });
}

void OverlayGroup::end(QWidget* workspace) {
    if (--m_count > 0) return;
    if (workspace)
        forEditorWindows(*workspace,
                         [this](QWidget& window) { setEventFilterInArea(&m_keyStop, &window, false); });
    m_actions.release();
    if (m_focus && m_focus->isVisible()) m_focus->setFocus(Qt::OtherFocusReason);
}

Overlay::~Overlay() {
    delete m_veil.data();
}

void Overlay::show(QWidget& workspace) {
    if (m_shown) return;
    m_shown = true;
    m_workspace = &workspace;
    m_group.begin(workspace);
    // The label stays hidden between two shows. If the workspace has deleted it as its child, the
    // QPointer is null and a new one is made.
    if (!m_veil) {
        m_veil = new QLabel(&workspace);
        m_veil->setFocusPolicy(Qt::StrongFocus);
    }
    const QRect place = workspace.rect();
    QPixmap picture = pictureFor(workspace, place.size(), m_colour);
    const QPixmap word = NS_Utilities::loadPixmap(m_picture);
    QRect middle(QPoint(), word.deviceIndependentSize().toSize());
    middle.moveCenter(place.center());
    QPainter(&picture).drawPixmap(middle, word);
    m_veil->setPixmap(picture);
    m_veil->setGeometry(place);
    m_veil->raise();
    m_veil->show();
    m_veil->setFocus(Qt::OtherFocusReason);
    // Paints at once; update would wait for the event loop.
    m_veil->repaint();
}

void Overlay::hide() {
    if (!m_shown) return;
    m_shown = false;
    if (m_veil) m_veil->hide();
    m_group.end(m_workspace);
}
