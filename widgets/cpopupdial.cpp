/*
 * A press on the dial opens a larger one over it, in the same window, and binds it like the small
 * one. Requests to open or close go through popupAction(), whose conditions may refuse them; only
 * hideEvent() calls close() directly. m_open tells what is wanted, while m_zoom may still be on
 * its way there, so the large dial is hidden when the shrinking ends and not when close() returns.
 * It is then kept, and open() copies the look and the binding to it afresh.
 */
#include "widgets/cpopupdial.h"

#include "utilities/text.h"
#include "widgets/controlpart.h"

#include <QMouseEvent>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace {

constexpr int zoomMilliseconds = 200;

// Of the value in the enlarged dial.
QFont largeFont() {
    QFont font("Brevandi font 10");
    font.setPixelSize(10);
    return font;
}

bool closes(int key) {
    return key == Qt::Key_Escape || key == Qt::Key_Return || key == Qt::Key_Enter;
}

} // namespace

// The enlarged dial.
class CPopupDialChildPopup : public ControlPart<CDial, CPopupDial> {
public:
    // Tracking brings the moves without a button, too. closeOutside() needs them, since the
    // corners of a round dial still belong to the widget and cause no leaveEvent().
    CPopupDialChildPopup(QWidget* window, CPopupDial& owner) : ControlPart(owner, window) {
        setMouseTracking(true);
    }

    // From the size of the small dial at 0 to its own at 1.
    void setScale(double scale) {
        m_scale = scale;
        updateFace();
    }

    bool isInside(QPoint position) const {
        if (!rect().contains(position)) return false;
        const QPoint way = position - QPoint(width() / 2, height() / 2);
        return !m_whole.circlePopup() || std::hypot(way.x(), way.y()) <= std::min(width(), height()) / 2;
    }

    void repaintScreenPrimitive(QPainter& painter) override {
        if (m_scale <= 0) return;
        if (m_scale < 1) {
            // With a small dial of 40 and a large one of 100, halfway gives (40 + 60 * 0.5) / 100
            // = 0.7, so it appears 70 wide.
            const auto zoom = [this](double small, double large) {
                return (small + (large - small) * m_scale) / large;
            };
            const QPointF middle = QRectF(rect()).center();
            painter.translate(middle);
            painter.scale(zoom(m_whole.width(), width()), zoom(m_whole.height(), height()));
            painter.translate(-middle);
        }
        CDial::repaintScreenPrimitive(painter);
        if (m_whole.popupLabelRect().isEmpty()) return;
        if (m_whole.popupLabelColor().isValid()) painter.setPen(m_whole.popupLabelColor());
        painter.drawText(m_whole.popupLabelRect(), Qt::AlignCenter | Qt::TextSingleLine,
                         m_whole.popupLabelText());
    }

protected:
    void mouseMoveEvent(QMouseEvent* event) override {
        CDial::mouseMoveEvent(event);
        closeOutside(event);
    }
    void mouseReleaseEvent(QMouseEvent* event) override {
        CDial::mouseReleaseEvent(event);
        closeOutside(event);
    }
    // The keyboard stays here, or the large dial would close.
    void wheelEvent(QWheelEvent* event) override { setValue(value() + m_wheel.take(*event)); }
    void keyPressEvent(QKeyEvent* event) override {
        // Such a key closes the dial on its release. Closing here would send the release to the
        // widget that has the focus by then.
        if (!closes(event->key())) CDial::keyPressEvent(event);
    }
    void keyReleaseEvent(QKeyEvent* event) override {
        CDial::keyReleaseEvent(event);
        if (event->key() == Qt::Key_Shift) m_whole.highPrecisionUpdate(false);
        if (closes(event->key())) m_whole.popupAction(false);
    }
    void focusOutEvent(QFocusEvent* event) override {
        CDial::focusOutEvent(event);
        m_whole.popupAction(false);
    }
    void leaveEvent(QEvent* event) override {
        CDial::leaveEvent(event);
        ControlPart::leaveEvent(event);
        m_whole.popupAction(false);
    }

private:
    void closeOutside(QMouseEvent* event) {
        if (!event->buttons() && !isInside(event->position().toPoint())) m_whole.popupAction(false);
    }

    double m_scale = 0;
    WheelSteps m_wheel;
};

CPopupDial::CPopupDial(QWidget* parent) : CDial(parent) {
    connect(this, &CDial::textualValueChange, this, &CPopupDial::setPopupLabelText);
    m_zoom.setDuration(zoomMilliseconds);
    m_zoom.setStartValue(0.0);
    m_zoom.setEndValue(1.0);
    connect(&m_zoom, &QVariantAnimation::valueChanged, this, [this](const QVariant& scale) {
        if (m_large) m_large->setScale(scale.toDouble());
    });
    connect(&m_zoom, &QVariantAnimation::finished, this, [this] {
        if (m_large && !m_open) m_large->hide();
    });
}

CPopupDial::~CPopupDial() {
    m_zoom.stop();
    // Its parent is the window, so it would outlive this dial. If the window has deleted it
    // already, the QPointer is null.
    delete m_large;
}

void CPopupDial::setPopupLabelText(const QString& text) {
    m_text = text;
    if (m_large) m_large->updateFace();
}

QString CPopupDial::popupLabelText() const {
    QString text = m_text;
    // An empty pattern would match at every position and put replaceAfter between all characters.
    if (!replaceBefore().isEmpty()) text.replace(QRegularExpression(replaceBefore()), replaceAfter());
    return NS_Utilities::trimText(this, largeFont(), text, popupLabelRect().width(), trimLabel(),
                                  Qt::AlignRight);
}

void CPopupDial::connectMemAPI() {
    CDial::connectMemAPI();
    if (m_large) bindLike(*m_large, *this);
}

// Asking for the present state does nothing, which also stops the call that returns through
// focusOutEvent() when close() moves the focus. An opening is dropped, not deferred, while the
// zoom runs; closing is refused while either dial hides the pointer.
void CPopupDial::popupAction(bool opens) {
    if (opens == m_open || popupImage().isNull()) return;
    if (opens && popup() && m_zoom.state() == QVariantAnimation::Stopped) open();
    if (!opens && m_large && !isPointerHidden() && !m_large->isPointerHidden()) close();
}

void CPopupDial::open() {
    m_open = true;
    if (!m_large) m_large = new CPopupDialChildPopup(window(), *this);
    if (m_large->parentWidget() != window()) m_large->setParent(window());

    // Over the middle of the dial, but within the window.
    QSize size = popupImage().deviceIndependentSize().toSize();
    size.setHeight(size.height() / std::max(nSubImages(), 1));
    const QPoint room(window()->width() - size.width(), window()->height() - size.height());
    const QPoint corner =
        mapTo(window(), QPoint((width() - size.width()) / 2, (height() - size.height()) / 2));
    // A dial 30 wide at x = 10 would put a large one of 80 at 10 - 25 = -15, so it goes to 0. In
    // too small a window room is negative, and std::clamp must not get an upper bound below the
    // lower.
    m_large->setGeometry(std::clamp(corner.x(), 0, std::max(room.x(), 0)),
                         std::clamp(corner.y(), 0, std::max(room.y(), 0)), size.width(), size.height());

    m_large->setFocusPolicy(focusPolicy());
    m_large->setPalette(palette());
    m_large->setFont(largeFont());
    m_large->setCombinedImage(popupImage());
    m_large->setnSubImages(nSubImages());
    m_large->setInverted(inverted());
    m_large->setMagnification(magnification());
    m_large->setSingleStep(singleStep());
    m_large->setPageStep(pageStep());
    bindLike(*m_large, *this);
    // At 0 nothing is drawn, so the dial can't flash up in full size before the zoom begins.
    m_large->setScale(0);
    m_large->raise();
    m_large->show();
    m_large->setFocus(Qt::OtherFocusReason);

    m_zoom.setDirection(QVariantAnimation::Forward);
    m_zoom.start();
    emit popupOpened(this);
}

void CPopupDial::close() {
    m_open = false;
    QWidget* next = this;
    while (next && !next->isVisible()) next = next->parentWidget();
    if (next) next->setFocus(Qt::OtherFocusReason);

    m_zoom.setDirection(QVariantAnimation::Backward);
    // A zoom that is still growing only needs the new direction: after 50 ms it shrinks for
    // another 50 from the size it has reached. A finished one starts again from its end.
    if (m_zoom.state() == QVariantAnimation::Stopped) m_zoom.start();
    emit popupClosed(this);
}

void CPopupDial::mousePressEvent(QMouseEvent* event) {
    m_waitsForMove = false;
    const bool guided = !binding.memAPI || binding.memAPI->MAPI_guideMode();
    if (!m_open && guided && event->button() != Qt::RightButton) {
        popupAction(true);
        // In this mode CDial doesn't get the press, whether or not the large dial has opened. With
        // the left button, mouseMoveEvent() passes it on at the first move.
        if (knobMode() == jump) {
            m_waitsForMove = event->button() == Qt::LeftButton;
            return;
        }
    }
    CDial::mousePressEvent(event);
}

void CPopupDial::mouseMoveEvent(QMouseEvent* event) {
    CDial::mouseMoveEvent(event);
    if (m_waitsForMove && !isDragging() && event->buttons() & Qt::LeftButton)
        mousePress(event->position().toPoint());
}

// Qt sends the moves and the release to the widget that was pressed, so a drag begun here stays
// here although the large dial lies on top. Its end decides whether that one takes the focus or
// closes.
void CPopupDial::mouseReleaseEvent(QMouseEvent* event) {
    CDial::mouseReleaseEvent(event);
    if (event->buttons() || !m_large || !m_large->isVisible()) return;
    if (m_large->isInside(m_large->mapFromGlobal(event->globalPosition().toPoint())))
        m_large->setFocus(Qt::OtherFocusReason);
    else
        popupAction(false);
}

void CPopupDial::hideEvent(QHideEvent* event) {
    CDial::hideEvent(event);
    // close() may start the zoom, so stop() has to come after it. A zoom stopped early emits no
    // finished(), hence the hide() below.
    if (m_open) close();
    m_zoom.stop();
    if (m_large) m_large->hide(); // or it would go on turning the parameter
}
