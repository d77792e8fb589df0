#pragma once

#include "widgets/buffered.h"

#include <QCommonStyle>
#include <QScrollBar>

class CScrollBar;

// Draws a scroll bar from its pictures.
class SONORAK_WIDGETS_EXPORT CScrollBarStyle : public QCommonStyle {
    Q_OBJECT

public:
    explicit CScrollBarStyle(const CScrollBar& bar) : m_bar(bar) {}

    void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                            const QWidget* widget) const override;
    SubControl hitTestComplexControl(ComplexControl control, const QStyleOptionComplex* option,
                                     const QPoint& position, const QWidget* widget) const override;
    QRect subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                         const QWidget* widget) const override;
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* answer) const override;

private:
    // The places of the parts. Those of a bar that has nothing to scroll are empty.
    struct Layout {
        QRect up, down, groove, handle;

        QRect above() const { return {groove.topLeft(), QPoint(groove.right(), handle.top() - 1)}; }
        QRect below() const { return {QPoint(groove.left(), handle.bottom() + 1), groove.bottomRight()}; }
    };
    Layout layout(const QStyleOptionComplex* option) const;
    void drawHandle(QPainter& painter, const QRect& place) const;

    const CScrollBar& m_bar;
};

// The vertical scroll bar of lists. Its handle is put together from pieces.
class SONORAK_WIDGETS_EXPORT CScrollBar : public QScrollBar {
    Q_OBJECT

public:
    // The buttons, normal and below it pressed.
    LOOK(QPixmap, scrollUpImage, setScrollUpImage, {})
    LOOK(QPixmap, scrollDownImage, setScrollDownImage, {})
    LOOK(QPixmap, handleUpperImage, setHandleUpperImage, {})
    LOOK(QPixmap, handleLowerImage, setHandleLowerImage, {})
    LOOK(QPixmap, handleCenterImage, setHandleCenterImage, {})
    LOOK(QPixmap, handleGapImage, setHandleGapImage, {}) // stretched between the others

    explicit CScrollBar(QWidget* parent);

    void updateFace() { update(); }

private:
    CScrollBarStyle m_style{*this};
};
