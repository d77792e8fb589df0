#pragma once

#include "widgets/rangecontrol.h"

#include <optional>

class CVPopupPrivatePopup;
class CVPopupPrivateSpin;

// A value as a text, with a list of all values that opens over it and a spin beside it that steps through
// them. The texts may be divided into categories: "Reverb:Hall".
class SONORAK_WIDGETS_EXPORT CVPopup : public RangeControl {
    Q_OBJECT

public:
    LOOK(QRect, selectRect, setSelectRect, {}) // of the text; the list's current row opens right over it
    LOOK(QPoint, textOffset, setTextOffset, {})
    LOOK(Qt::Alignment, alignment, setAlignment, Qt::AlignLeft | Qt::AlignVCenter)
    LOOK(QColor, foregroundColor, setForegroundColor, {})
    LOOK(QColor, backgroundColor, setBackgroundColor, {})
    LOOK(bool, trim, setTrim, false)
    LOOK(QString, trimLabel, setTrimLabel, "...")
    LOOK(Qt::Alignment, trimAlignment, setTrimAlignment, Qt::AlignRight)
    LOOK(QString, categorySplit, setCategorySplit, {}) // stands between category and item
    LOOK(bool, loop, setLoop, false)                   // one end of the list leads to the other

    LOOK(QPixmap, spinImage, setSpinImage, {}) // without it there is no spin
    LOOK(QRect, spinRect, setSpinRect, {})

    // The list. Where it opens counts from the control's corner.
    LOOK(QRect, popupGeometry, setPopupGeometry, {})
    LOOK(int, popupItems, setPopupItems, 13)
    LOOK(int, popupItemVSpacer, setPopupItemVSpacer, 1)
    LOOK(double, popupOpacity, setPopupOpacity, 1.0)
    LOOK(QPixmap, popupBackgroundPixmap, setPopupBackgroundPixmap, {})
    LOOK(QColor, popupBackgroundColor, setPopupBackgroundColor, {})
    LOOK(QColor, popupForegroundColor, setPopupForegroundColor, {})
    LOOK(QColor, oddLineColor, setOddLineColor, {})
    LOOK(QColor, evenLineColor, setEvenLineColor, {})
    LOOK(QColor, selectForegroundColor, setSelectForegroundColor, {}) // of the current row
    LOOK(QColor, selectBackgroundColor, setSelectBackgroundColor, {})
    LOOK(QColor, focusForegroundColor, setFocusForegroundColor, {}) // of the row under the mouse
    LOOK(QColor, focusBackgroundColor, setFocusBackgroundColor, {})
    LOOK(Qt::Alignment, itemAlignment, setItemAlignment, Qt::AlignLeft | Qt::AlignVCenter)
    LOOK(QPixmap, itemUpImage, setItemUpImage, {}) // an arrow, and below it the same one lit
    LOOK(QPixmap, itemDownImage, setItemDownImage, {})

    // Its column of categories, and how it marks the items of the current one.
    LOOK(int, categoryWidth, setCategoryWidth, 0)
    LOOK(int, categoryHSpacer, setCategoryHSpacer, 0)
    LOOK(QPoint, categoryTextOffset, setCategoryTextOffset, {})
    LOOK(Qt::Alignment, categoryAlignment, setCategoryAlignment, Qt::AlignLeft | Qt::AlignVCenter)
    LOOK(QPixmap, categoryUpImage, setCategoryUpImage, {})
    LOOK(QPixmap, categoryDownImage, setCategoryDownImage, {})
    LOOK(QColor, partitionColor, setPartitionColor, {})
    LOOK(int, categorizeWidth, setCategorizeWidth, 0)
    LOOK(QColor, categorizeColor, setCategorizeColor, {})
    LOOK(QColor, categorizeForegroundColor, setCategorizeForegroundColor, {})
    LOOK(QColor, categorizeBackgroundColor, setCategorizeBackgroundColor, {})
    Q_PROPERTY(QString labels READ labels WRITE setLabels)

    explicit CVPopup(QWidget* parent);
    ~CVPopup() override;

    // Texts for the values, separated by ";". They count while there is one for each value, or no parameter.
    const QString& labels() const { return m_labels; }
    void setLabels(const QString& labels);

    void splitCategory(const QString& text, QString& category, QString& item) const;
    const QString& text() const { return m_text; }
    void setText(const QString& item);

    virtual void popupOpen(bool openFromSpin, bool containsSelectRect);
    virtual void popupClose();
    bool isPopupOpened() const;

    // The user has chosen a row of the list.
    void popupSelected(int index);
    void popupSelected() { emit selected(value()); }

    void connectMemAPI() override;
    void polish() override;
    void repaintScreenPrimitive(QPainter& painter) override;
    // A line above and below the letters.
    QRect keyedPlace() const override { return selectRect().adjusted(0, -1, 0, 1); }

    QSize sizeHint() const override { return {100, 100}; }
    QSize minimumSizeHint() const override { return {0, 0}; }

    using QAbstractSlider::valueChanged;

public slots:
    void valueChange(int value) override;
    // Gives the parameters the values back that they had when the list opened.
    void selectCancel();
    void openConfirm(bool openFromSpin = true, bool containsSelectRect = false);

signals:
    void valueChanged(const QString& item);
    void categoryChanged(const QString& category);
    void selected(int value);

protected:
    void showValue(int value) override;
    void mousePressEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    friend class CVPopupPrivatePopup;

    QString textOf(int value) const;
    void showLabelOf(int value);

    QString m_labels;
    QStringList m_texts; // the labels, one by one
    QString m_text;
    CVPopupPrivateSpin* m_spin;
    QPointer<CVPopupPrivatePopup> m_list;
    QList<std::pair<QPointer<CSimpleNotifier>, int>> m_savedCompanions;
    std::optional<int> m_savedValue;
};
