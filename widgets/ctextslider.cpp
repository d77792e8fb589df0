/*
 * Shows a value as text and turns typed text or numbers back into a value. stringForValue() makes
 * the text for painting, and the searches run it, or editValue() on top of it, over the whole
 * range to find the value that fits. A double click sets m_editing and opens one of two editors,
 * whose proposals arrive in acceptNum() or acceptStr(). Both set a value if one is found and end
 * in abortEdit(), which clears m_editing. While that is set, painting, wheel and keys are held
 * back.
 */
#include "widgets/ctextslider.h"

#include "utilities/text.h"

#include <QMouseEvent>

#include <algorithm>
#include <cmath>

namespace {

// "8.00k" and "Hz", for example. Another text than that of a quantity has neither.
struct Quantity {
    QString number, unit;
};
// The whole text must fit: "8.00k Hz" gives "8.00k" and "Hz", while "Off" gives two empty strings,
// which callers take as no quantity.
Quantity quantityIn(const QString& text) {
    static const QRegularExpression withUnit("^ *([-+]?[0-9.]+k?) *(Hz|dB|ms|s|m|%|bit|cent|deg)?$",
                                             QRegularExpression::CaseInsensitiveOption);
    const QRegularExpressionMatch match = withUnit.match(text);
    return {match.captured(1), match.captured(2)};
}

// Without what doesn't count when one types it.
QString essential(const QString& text) {
    return text.toLower().remove(' ');
}

} // namespace

CTextSlider::CTextSlider(QWidget* parent, const char*, Qt::WindowFlags flags) : DraggedControl(parent) {
    if (flags) setWindowFlags(flags);
    connect(&m_numberEditor, &NS_Utilities::CNumEdit::numberProposed, this, &CTextSlider::acceptNum);
    connect(&m_textEditor, &NS_Utilities::CStrEdit::stringProposed, this, &CTextSlider::acceptStr);
    for (NS_Utilities::InlineEditor* editor : {static_cast<NS_Utilities::InlineEditor*>(&m_numberEditor),
                                               static_cast<NS_Utilities::InlineEditor*>(&m_textEditor)})
        connect(editor, &NS_Utilities::InlineEditor::aborted, this, &CTextSlider::abortEdit);
}

QString CTextSlider::printed(double number) const {
    // The format has to take one double, such as "%.1f"; an integer conversion would be undefined
    // behaviour. The UTF-8 bytes live until the end of this statement, long enough for the call.
    return QString::asprintf(formatLabel().isEmpty() ? "%.0f" : formatLabel().toUtf8().constData(), number);
}

void CTextSlider::stringForValue(int value, QString& text) const {
    // The lookup function goes before the text of a single value, and that before the table or the
    // printf format. The replacement below applies to whichever was chosen.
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
    static const QRegularExpression leftSide("^ *L(?=[0-9])");
    static const QRegularExpression otherThanNumber("[^\\-0-9.]");
    static const QRegularExpression thousands("^ *[\\-0-9.]+[Kk]");
    QString text;
    stringForValue(value, text);
    // The k has to be looked for before the letters are removed. With convertK, "1.2k" becomes 1.2
    // times 1000. "L50" becomes "-50", and a text without a number ends as 0.
    const double unit = convertK() && text.contains(thousands) ? 1000 : 1;
    return text.replace(leftSide, "-").remove(otherThanNumber).toDouble() * unit;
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

// The number of a value that shows one, and the whole text of any other.
QString CTextSlider::textToEdit() const {
    QString text;
    stringForValue(value(), text);
    if (editType() == editString) return text;
    // This is the inverse of the formula in valueFromNumber(), and the two have to change
    // together. A divisor below 1 counts as 1 in both.
    if (!useTableId()) return printed(double(value() + rangeOffset()) / std::max(rangeDiv(), 1));
    const bool isNumber = editType() == editNumber || !quantityIn(text).number.isEmpty();
    return isNumber ? printed(editValue(value())) : text;
}

void CTextSlider::mouseDoubleClickEvent(QMouseEvent* event) {
    if (!editable()) return DraggedControl::mouseDoubleClickEvent(event);
    if (backgroundColor().isValid()) editor().setBackgroundColor(backgroundColor());
    if (foregroundColor().isValid()) editor().setForegroundColor(foregroundColor());
    // This has to be set before doEdit(), since acceptNum() and acceptStr() take a value only
    // during an edit.
    m_editing = true;
    updateFace();
    if (editType() == editNumber) {
        const QByteArray format = formatLabel().isEmpty() ? "%.1f" : formatLabel().toUtf8();
        return m_numberEditor.doEdit(textToEdit(), format.constData());
    }
    constexpr int anyLength = 100;
    if (editType() == editShown) m_textEditor.setMaxLength(anyLength);
    m_textEditor.doEdit(textToEdit(), pattern(editStrRule()));
}

// The editor is chosen from editType() at each call, so the type has to stay the same while one is
// open.
NS_Utilities::InlineEditor& CTextSlider::editor() {
    if (editType() == editNumber) return m_numberEditor;
    return m_textEditor;
}

void CTextSlider::acceptEditing() {
    if (m_editing) editor().acceptInput();
}

void CTextSlider::abortEditing() {
    if (m_editing) editor().abortInput();
}

// The numbers in the texts grow or shrink with the values, so the nearest one is where the distance is about
// to grow.
int CTextSlider::valueFromNumber(double number) const {
    if (!useTableId()) {
        const double value = number * std::max(rangeDiv(), 1) - rangeOffset();
        // The number is clamped while still a double, because converting one that doesn't fit an
        // int is undefined.
        return static_cast<int>(std::clamp<double>(value, minimum(), maximum()));
    }
    const auto distance = [&](int value) { return std::abs(editValue(value) - number); };
    int nearest = minimum();
    double least = distance(nearest);
    for (int value = minimum() + 1; value <= maximum(); ++value) {
        const double next = distance(value);
        // If the texts show 10, 20 and 40, then 25 has the distances 15, 5 and 15, and the search
        // ends with 20. Equal distances go on, so neighbours with the same number don't end it
        // early; at a tie the later value wins.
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

// If several values show the same text, the lowest one is taken. Without a match the edit ends and
// the value stays.
std::optional<int> CTextSlider::valueFromText(const QString& typed) const {
    const QString wanted = comparable(typed);
    for (int value = minimum(); value <= maximum(); ++value) {
        QString text;
        stringForValue(value, text);
        if (comparable(text) == wanted) return value;
    }
    return {};
}

// A text that a value shows comes first, then one with or without its unit, then a number.
std::optional<int> CTextSlider::valueFromShown(const QString& typed) const {
    QString wanted = essential(typed);
    if (wanted.isEmpty()) return {};
    const auto firstThat = [this](auto fits) -> std::optional<int> {
        for (int value = minimum(); value <= maximum(); ++value)
            if (fits(value)) return value;
        return {};
    };
    const auto shows = [&](int value) {
        QString text;
        stringForValue(value, text);
        return essential(text) == wanted;
    };
    const auto hasUnit = [&](int value) {
        const QString text = textOf(value);
        // The table's text counts here even if the display replaces it. A text without a quantity
        // has an empty number, which can't match because an empty input was turned away above.
        return essential(text) == wanted || essential(quantityIn(text).number) == wanted;
    };
    if (const auto value = firstThat(shows)) return value;
    if (const auto value = hasTexts() ? firstThat(hasUnit) : std::nullopt) return value;

    // A decimal comma becomes a point only now, after the texts were compared as typed. The unit
    // is already in lower case, which is why isInUnit() lowers those of the texts.
    Quantity quantity = quantityIn(wanted.replace(',', '.'));
    const auto isInUnit = [&](int value) {
        return essential(quantityIn(textOf(value)).unit) == quantity.unit;
    };
    // A unit that none of the texts has is refused, so "5 ms" isn't taken as 5 where the values
    // are in Hz.
    if (!quantity.unit.isEmpty() && !firstThat(isInUnit)) return {};
    const bool isThousands = quantity.number.endsWith('k');
    if (isThousands) quantity.number.chop(1);
    bool isNumber = false;
    const double number = quantity.number.toDouble(&isNumber) * (isThousands ? 1000 : 1);
    if (!isNumber) return {};
    // Texts such as "Off" and "On" all count as 0, so a typed number would be equally far from
    // each, and the search would run on to the maximum. At least one number other than 0 is
    // needed.
    const bool haveNumbers = !useTableId() || firstThat([this](int value) { return editValue(value) != 0; });
    return haveNumbers ? std::optional(valueFromNumber(number)) : std::nullopt;
}

void CTextSlider::acceptStr(const QString& typed) {
    if (!m_editing) return;
    const std::optional<int> value = editType() == editShown ? valueFromShown(typed) : valueFromText(typed);
    if (value) takeTypedValue(*value);
    abortEdit();
}

void CTextSlider::takeTypedValue(int value) {
    setFocus(Qt::OtherFocusReason);
    // Saved only when the value really changes, and before setValue(), while the old one still
    // stands.
    if (isBound() && value != this->value()) binding.memAPI->MAPI_save4undo(this);
    setValue(value);
}

// This only clears the control's own state. To close an open editor, abortEditing() is the one to
// call.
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
