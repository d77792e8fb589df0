/*
 * Keeps two texts apart: the label's own one, and a passing one set between altDisplayBegin and
 * altDisplayEnd. A counter decides whether a new text replaces the own one, and a timer brings
 * that back after the last end. Painting is done by hand over an optional background and stops
 * while the number editor is open. A typed number leaves through valueChanged and doesn't touch
 * the text here.
 */
#include "widgets/clabeldisplay.h"

#include "utilities/text.h"

#include <QMouseEvent>
#include <QRegularExpression>
#include <QTimer>

namespace {

constexpr int alternativeMilliseconds = 700;
constexpr QColor disabledColor(52, 54, 63);

} // namespace

CLabelDisplay::CLabelDisplay(QWidget* parent, const char* name) : Bound(parent, name) {
    setAlignment(alignment() | Qt::AlignHCenter);
    setFocusPolicy(Qt::ClickFocus);
    setTextFormat(Qt::PlainText);
    connect(&m_editor, &NS_Utilities::CNumEdit::numberProposed, this, &CLabelDisplay::acceptNum);
    connect(&m_editor, &NS_Utilities::CNumEdit::aborted, this, &CLabelDisplay::abortNum);
}

void CLabelDisplay::setText(const QString& text) {
    // Stored before the comparison below, and left alone during an alternative, so that
    // handle_altDisplayEnd has a text to go back to.
    if (!m_alternatives) m_ownText = text;
    if (text == QLabel::text()) return;
    QLabel::setText(text);
    updateFace();
}

void CLabelDisplay::altDisplayBegin() {
    ++m_alternatives;
}

void CLabelDisplay::altDisplayEnd() {
    // The count drops only when the timer fires. With begin, end, begin it goes 1, 1, 2 and after
    // 700 ms back to 1, so the second alternative isn't cut short by the first one's end.
    if (m_alternatives)
        QTimer::singleShot(alternativeMilliseconds, this, &CLabelDisplay::handle_altDisplayEnd);
}

void CLabelDisplay::handle_altDisplayEnd() {
    // Tested again because two ends can start two timers for a single begin; the second one then
    // finds 0.
    if (m_alternatives && --m_alternatives == 0) setText(m_ownText);
}

void CLabelDisplay::showValue(int value) {
    m_ownText = valueText(value, tableId());
    if (!m_alternatives) setText(m_ownText);
}

void CLabelDisplay::repaintScreenPrimitive(QPainter& painter) {
    if (m_editing) return;
    drawBackground(painter);
    if (foregroundColor().isValid()) painter.setPen(foregroundColor());
    if (!lineSpace()) {
        const QString shown =
            trim() ? NS_Utilities::trimText(this, font(), text(), width(), trimLabel(), Qt::AlignRight)
                   : text();
        painter.drawText(rect(), int(alignment()), shown);
        return;
    }
    static const QRegularExpression lineEnd("[{}\\r\\n]");
    QRect line = rect();
    for (const QString& part : text().split(lineEnd)) {
        QRect drawn;
        painter.drawText(line, int(alignment()), part, &drawn);
        line.translate(0, drawn.height() + lineSpace());
    }
}

void CLabelDisplay::drawBackground(QPainter& painter) {
    // A strip of one picture serves only the enabled label; a disabled one falls through to the
    // pixmap or the colour. With 3 pictures the disabled label takes row 2.
    if (!combinedImage().isNull() && (nSubImages() > 1 || isEnabled()))
        NS_Utilities::drawPartialPixmap(painter, {0, isEnabled() ? 0 : nSubImages() - 1}, combinedImage(),
                                        {1, nSubImages()});
    else if (!bgPixmap().isNull())
        painter.drawPixmap(rect(), bgPixmap());
    else if (backgroundColor().isValid())
        painter.fillRect(rect(), isEnabled() ? backgroundColor() : disabledColor);
}

void CLabelDisplay::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) emit clicked();
    Bound::mousePressEvent(event);
}

void CLabelDisplay::mouseDoubleClickEvent(QMouseEvent*) {
    if (!editable()) return;
    if (backgroundColor().isValid()) m_editor.setBackgroundColor(backgroundColor());
    if (foregroundColor().isValid()) m_editor.setForegroundColor(foregroundColor());
    m_editing = true;
    updateFace();
    m_editor.doEdit(text(), editFormat().isEmpty() ? "%.1f" : editFormat().toUtf8().constData());
}

void CLabelDisplay::acceptNum(double number) {
    setFocus(Qt::OtherFocusReason);
    abortNum();
    emit valueChanged(number);
}

void CLabelDisplay::abortNum() {
    m_editing = false;
    updateFace();
}
