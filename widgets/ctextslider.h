#pragma once

#include "utilities/inlineeditors.h"
#include "widgets/draggedcontrol.h"

#include <optional>

// A value as a text, which the mouse drags up and down without end. A double click on an editable one lets
// the user type a number or a text instead.
class SONORAK_WIDGETS_EXPORT CTextSlider : public DraggedControl {
    Q_OBJECT

public:
    enum TEditType {
        editNumber,
        editString,
        editShown // what the values show, or a number, with a k for thousands
    };
    Q_ENUM(TEditType)

    LOOK(QColor, foregroundColor, setForegroundColor, {})
    LOOK(QColor, backgroundColor, setBackgroundColor, {})
    LOOK(QPixmap, backgroundPixmap, setBackgroundPixmap, {})
    LOOK(Qt::Alignment, alignment, setAlignment, Qt::AlignLeft | Qt::AlignVCenter)
    LOOK(bool, enableFocusRect, setEnableFocusRect, false)
    LOOK(bool, trim, setTrim, false)
    LOOK(QString, trimLabel, setTrimLabel, "...")

    // The texts: that of one value by itself, a printf format for a slider without a parameter, and what all
    // of them have replaced.
    LOOK(QString, matchLabel, setMatchLabel, {})
    LOOK(int, matchValue, setMatchValue, 0)
    LOOK(QString, formatLabel, setFormatLabel, {})
    LOOK(QString, replaceBefore, setReplaceBefore, {})
    LOOK(QString, replaceAfter, setReplaceAfter, {})
    LOOK(Qt::CaseSensitivity, caseSensitivity, setCaseSensitivity, Qt::CaseSensitive)

    LOOK(bool, editable, setEditable, false)
    LOOK(TEditType, editType, setEditType, editNumber)
    // A typed number is looked for in the texts. Otherwise it is (value + rangeOffset) / rangeDiv.
    LOOK(bool, useTableId, setUseTableId, true)
    LOOK(bool, convertK, setConvertK, false) // 1.2k is 1200
    LOOK(int, rangeDiv, setRangeDiv, 1)
    LOOK(int, rangeOffset, setRangeOffset, 0)
    // What may be typed, and what doesn't count when that is compared with the texts.
    LOOK(QString, editStrRule, setEditStrRule, {})
    LOOK(QString, evaluateRemove, setEvaluateRemove, {})

    explicit CTextSlider(QWidget* parent, const char* name = nullptr, Qt::WindowFlags flags = {});

    // Takes all texts from a function.
    void setLookupFunc(void (*lookup)(QString& text, int value)) { m_lookup = lookup; }

    void stringForValue(int value, QString& text) const;
    // The number in a value's text. That of the left side is negative.
    double editValue(int value) const;

    bool isEditing() const { return m_editing; }
    void acceptEditing();
    void abortEditing();

    QSize sizeHint() const override { return {50, 13}; }
    QSize minimumSizeHint() const override { return {0, 0}; }
    void repaintScreenPrimitive(QPainter& painter) override;

public slots:
    void acceptNum(double number);
    void acceptStr(const QString& text);
    void abortEdit();

protected:
    void showValue(int value) override;
    void resetToDefault(bool alternative) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    QRegularExpression pattern(const QString& text) const;
    QString printed(double number) const;
    QString textToEdit() const;
    int valueFromNumber(double number) const;
    std::optional<int> valueFromText(const QString& typed) const;
    std::optional<int> valueFromShown(const QString& typed) const;
    QString comparable(QString text) const;
    NS_Utilities::InlineEditor& editor();
    void takeTypedValue(int value);

    void (*m_lookup)(QString&, int) = nullptr;
    NS_Utilities::CNumEdit m_numberEditor{this, nullptr};
    NS_Utilities::CStrEdit m_textEditor{this, nullptr};
    bool m_editing = false;
};
