/*
 * Paints labels that are plain objects onto their parent widget by filtering its paint events. A
 * change of place, font, visibility or parent asks the parent to repaint the label's area. The
 * first visible label that the event touches has the parent paint itself, then draws the labels
 * concerned in child order. m_painting, set on all siblings at once, lets the repeated event pass
 * their filters.
 */
#include "widgets/cexpress.h"

#include "utilities/text.h"

#include <QCoreApplication>
#include <QPaintEvent>

CExpress::CExpress(QWidget* parent) {
    // Goes through the class's own setParent(), which also installs the event filter.
    setParent(parent);
}

// A parent that is being destroyed itself never gets to the call.
CExpress::~CExpress() {
    if (!isVisible()) return;
    // The call runs after the label is gone, so it holds copies and not the label itself.
    const auto uncover = [parent = parentWidget(), place = m_geometry] { parent->update(place); };
    QMetaObject::invokeMethod(parentWidget(), uncover, Qt::QueuedConnection);
}

void CExpress::setParent(QWidget* parent) {
    if (this->parent()) {
        update();
        parentWidget()->removeEventFilter(this);
    }
    QObject::setParent(parent);
    if (parent) parent->installEventFilter(this);
    update();
}

void CExpress::update() {
    if (parent()) parentWidget()->update(m_geometry);
}

void CExpress::setGeometry(const QRect& place) {
    // Once for the place that is uncovered, once more for the new one.
    update();
    m_geometry = place;
    update();
}

QFont CExpress::font() const {
    return m_font ? *m_font : parent() ? parentWidget()->font() : QFont();
}

void CExpress::setFont(const QFont& font) {
    m_font = font;
    update();
}

void CExpress::setVisible(bool visible) {
    m_visible = visible;
    update();
}

QList<CExpress*> CExpress::siblings() const {
    return parent()->findChildren<CExpress*>(Qt::FindDirectChildrenOnly);
}

// A child that gets its parent anew becomes the last one.
void CExpress::raise() {
    QWidget* parent = parentWidget();
    setParent(nullptr);
    setParent(parent);
}

void CExpress::lower() {
    if (!parent()) return;
    // Raising the others in turn keeps their order: A, B, C becomes C, A, B when C is lowered.
    for (CExpress* label : siblings())
        if (label != this) label->raise();
}

// The parent paints itself first, then the first of its labels to hear of it paints all of them.
bool CExpress::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() != QEvent::Paint || m_painting || watched != parent()) return false;
    const QRegion& region = static_cast<QPaintEvent*>(event)->region();
    const auto isSeen = [&](const CExpress* label) {
        return label->m_visible && region.intersects(label->m_geometry);
    };
    // Lets the event go on to the next label's filter, or to the parent if none is touched.
    if (!isSeen(this)) return false;

    const QList<CExpress*> labels = siblings();
    for (CExpress* label : labels) label->m_painting = true;
    QCoreApplication::sendEvent(watched, event);
    QPainter painter(parentWidget());
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    for (CExpress* label : labels) {
        label->m_painting = false;
        if (!isSeen(label)) continue;
        painter.save();
        painter.translate(label->pos());
        painter.setClipRect(label->rect());
        label->draw(&painter);
        painter.restore();
    }
    // The parent has already painted; handling the event again would cover the labels.
    return true;
}

void CExpress::draw(QPainter* painter) {
    if (backgroundColor().isValid()) painter->fillRect(rect(), backgroundColor());
    painter->drawPixmap(0, 0, backgroundPixmap());
    if (text().isEmpty() || !foregroundColor().isValid()) return;
    painter->setPen(foregroundColor());
    painter->setFont(font());
    const QString shown =
        trim() ? NS_Utilities::trimText(parentWidget(), font(), text(), width(), trimLabel(), Qt::AlignRight)
               : text();
    painter->drawText(rect(), int(alignment()), shown);
}
