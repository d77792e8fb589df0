#pragma once

#include "utilities/inlineeditors.h"
#include "widgets/bound.h"

#include <QLabel>

// Shows the text of a parameter's value, or one that a screen gives it. An editable label lets the user type
// a number over it with a double click.
class SONORAK_WIDGETS_EXPORT CLabelDisplay : public Bound<QLabel> {
    Q_OBJECT
    BOUND_CONTROL
    Q_PROPERTY(QString undoNamedAddressList READ undoNamedAddressList WRITE setUndoNamedAddressList)

public:
    LOOK(QPixmap, combinedImage, setcombinedImage, {}) // a strip: the first picture, the last while disabled
    LOOK(int, nSubImages, setnSubImages, 1)
    LOOK(QPixmap, bgPixmap, setBgPixmap, {}) // stretched over the label
    LOOK(QColor, backgroundColor, setBackgroundColor, {})
    LOOK(QColor, foregroundColor, setForegroundColor, {})
    LOOK(int, lineSpace, setLineSpace, 0) // the gap between lines; 0 for a label of one line
    LOOK(bool, trim, setTrim, false)
    LOOK(QString, trimLabel, setTrimLabel, "...")
    LOOK(int, tableId, setTableId, 0)
    LOOK(bool, editable, setEditable, false)
    LOOK(QString, editFormat, setEditFormat, {}) // of the number as it is edited

    explicit CLabelDisplay(QWidget* parent, const char* name = nullptr);

    // A label that can't be edited only shows its parameter.
    void process(const std::uint8_t* data, int operation, std::uint32_t extra) override {
        Bound::process(data, editable() ? operation : MemOperation::changed, extra);
    }

    QSize sizeHint() const override { return {50, 13}; }
    QSize minimumSizeHint() const override { return {0, 0}; }
    void repaintScreenPrimitive(QPainter& painter) override;

public slots:
    virtual void setText(const QString& text);
    // Leaves out the last two characters.
    virtual void setTextNoUnit(const QString& text) { setText(text.chopped(qMin(text.size(), 2))); }

    // What is set between these two is shown for a while, then the label has its own text again. They nest.
    void altDisplayBegin();
    void altDisplayEnd();

signals:
    void valueChanged(double number); // the user has typed it; what becomes of it is up to the screen
    void clicked();

protected:
    void showValue(int value) override;
    void paintEvent(QPaintEvent*) override {}
    bool isGrey() const override { return Bound::isGrey() && nSubImages() == 1; }
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;

private:
    void handle_altDisplayEnd();
    void acceptNum(double number);
    void abortNum();
    void drawBackground(QPainter& painter);

    QString m_ownText;
    int m_alternatives = 0;
    NS_Utilities::CNumEdit m_editor{this, nullptr};
    bool m_editing = false;
};
