#include "widgets/ctextslider.h"

#include "utilities/text.h"

#include <QMouseEvent>

#include <algorithm>
#include <cmath>

CTextSlider::CTextSlider(QWidget* parent, const char*, Qt::WindowFlags flags) : DraggedControl(parent) {
    if (flags) setWindowFlags(flags);
    connect(&m_numberEditor, &NS_Utilities::CNumEdit::numberProposed, this, &CTextSlider::acceptNum);
    connect(&m_textEditor, &NS_Utilities::CStrEdit::stringProposed, this, &CTextSlider::acceptStr);
    for (NS_Utilities::InlineEditor* editor : {static_cast<NS_Utilities::InlineEditor*>(&m_numberEditor),
                                               static_cast<NS_Utilities::InlineEditor*>(&m_textEditor)})
        connect(editor, &NS_Utilities::InlineEditor::aborted, this, &CTextSlider::abortEdit);
}

QString CTextSlider::printed(double number) const {
    return QString::asprintf(formatLabel().isEmpty() ? "%.0f" : formatLabel().toUtf8().constData(), number);
}

void CTextSlider::stringForValue(int value, QString& text) const {
    if (m_lookup)
        m_lookup(text, value);
    else if (!matchLabel().isEmpty() && value == matchValue())
        text = matchLabel();
    else
        text = hasTexts() ? textOf(value) : printed(value);
    if (!replaceBefore().isEmpty()) text.replace(pattern(replaceBefore()), replaceAfter());
}

QRegularExpression CTextSlider::pattern(const QString& text) const {
    const bool anyCase = caseSensitivity() == Qt::CaseInsensitive;
    return QRegularExpression(text, anyCase ? QRegularExpression::CaseInsensitiveOption
                                            : QRegularExpression::NoPatternOption);
}

double CTextSlider::editValue(int value) const {
    static const QRegularExpression otherThanNumber("[^\\-0-9.]");
    static const QRegularExpression thousands("^ *[\\-0-9.]+[Kk]");
    QString text;
    stringForValue(value, text);
    const double unit = convertK() && text.contains(thousands) ? 1000 : 1;
    return text.remove(otherThanNumber).toDouble() * unit;
}

void CTextSlider::repaintScreenPrimitive(QPainter& painter) {
    if (m_editing) return;
    if (backgroundColor().isValid()) painter.fillRect(rect(), backgroundColor());
    painter.drawPixmap(0, 0, backgroundPixmap());
    if (foregroundColor().isValid()) painter.setPen(foregroundColor());
    QString text;
    stringForValue(value(), text);
    if (trim()) text = NS_Utilities::trimText(this, font(), text, width(), trimLabel(), Qt::AlignRight);
    painter.drawText(rect(), int(alignment()), text);
    if (hasFocus() && enableFocusRect()) painter.fillRect(rect(), foregroundColor());
}

void CTextSlider::wheelEvent(QWheelEvent* event) {
    if (!m_editing) DraggedControl::wheelEvent(event);
}

void CTextSlider::keyPressEvent(QKeyEvent* event) {
    if (!m_editing) DraggedControl::keyPressEvent(event);
}

void CTextSlider::keyReleaseEvent(QKeyEvent* event) {
    if (!m_editing) DraggedControl::keyReleaseEvent(event);
}

void CTextSlider::focusInEvent(QFocusEvent* event) {
    DraggedControl::focusInEvent(event);
    updateFace();
}

void CTextSlider::focusOutEvent(QFocusEvent* event) {
    DraggedControl::focusOutEvent(event);
    updateFace();
}

void CTextSlider::mouseDoubleClickEvent(QMouseEvent* event) {
    if (!editable()) return DraggedControl::mouseDoubleClickEvent(event);
    const auto color = [this](NS_Utilities::InlineEditor& editor) {
        if (backgroundColor().isValid()) editor.setBackgroundColor(backgroundColor());
        if (foregroundColor().isValid()) editor.setForegroundColor(foregroundColor());
    };
    m_editing = true;
    updateFace();
    if (editType() == editString) {
        QString text;
        stringForValue(value(), text);
        color(m_textEditor);
        m_textEditor.doEdit(text, pattern(editStrRule()));
        return;
    }
    const double shown =
        useTableId() ? editValue(value()) : double(value() + rangeOffset()) / std::max(rangeDiv(), 1);
    const QByteArray format = formatLabel().isEmpty() ? "%.1f" : formatLabel().toUtf8();
    color(m_numberEditor);
    m_numberEditor.doEdit(printed(shown), format.constData());
}

void CTextSlider::acceptEditing() {
    if (!m_editing) return;
    if (editType() == editString)
        m_textEditor.acceptInput();
    else
        m_numberEditor.acceptInput();
}

void CTextSlider::abortEditing() {
    if (!m_editing) return;
    if (editType() == editString)
        m_textEditor.abortInput();
    else
        m_numberEditor.abortInput();
}

// The numbers in the texts grow or shrink with the values, so the nearest one is where the distance is about
// to grow.
int CTextSlider::valueFromNumber(double number) const {
    if (!useTableId()) return static_cast<int>(number * std::max(rangeDiv(), 1) - rangeOffset());
    const auto distance = [&](int value) { return std::abs(editValue(value) - number); };
    int nearest = minimum();
    double least = distance(nearest);
    for (int value = minimum() + 1; value <= maximum(); ++value) {
        const double next = distance(value);
        if (next > least) break;
        nearest = value;
        least = next;
    }
    return nearest;
}

void CTextSlider::acceptNum(double number) {
    if (m_editing) takeTypedValue(valueFromNumber(number));
    abortEdit();
}

QString CTextSlider::comparable(QString text) const {
    if (!evaluateRemove().isEmpty()) text.remove(pattern(evaluateRemove()));
    return caseSensitivity() == Qt::CaseInsensitive ? text.toUpper() : text;
}

void CTextSlider::acceptStr(const QString& typed) {
    const QString wanted = comparable(typed);
    for (int value = minimum(); m_editing && value <= maximum(); ++value) {
        QString text;
        stringForValue(value, text);
        if (comparable(text) != wanted) continue;
        takeTypedValue(value);
        break;
    }
    abortEdit();
}

void CTextSlider::takeTypedValue(int value) {
    setFocus(Qt::OtherFocusReason);
    if (isBound() && value != this->value()) binding.memAPI->MAPI_save4undo(this);
    setValue(value);
}

void CTextSlider::abortEdit() {
    m_editing = false;
    updateFace();
}

// A parameter that changes under the editor ends the edit.
void CTextSlider::showValue(int value) {
    abortEditing();
    DraggedControl::showValue(value);
    updateFace();
}

// There is no alternative one here.
void CTextSlider::resetToDefault(bool alternative) {
    if (!alternative) DraggedControl::resetToDefault(alternative);
}
