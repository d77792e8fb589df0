/*
 * Replaces the parts of Fusion that draw and measure menus: Qt calls the public overrides, and
 * drawControl hands a single item on to the private painting methods.
 */
#pragma once

#include "utilities/export.h"

#include <QProxyStyle>
#include <QStyleOptionMenuItem>

// The editor's dark menu bars and menus. Whoever makes one keeps it for as long as its menus live.
class SONORAK_UTILITIES_EXPORT CMenuStyle : public QProxyStyle {
    Q_OBJECT

public:
    CMenuStyle();

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget = nullptr) const override;
    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget = nullptr) const override;
    QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& size,
                           const QWidget* widget) const override;
    int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override;

private:
    // The painting methods expect drawControl to have saved the painter, and do not put back what
    // they change.
    void drawMenuBarItem(const QStyleOptionMenuItem& item, QPainter* painter, const QWidget* widget) const;
    void drawMenuItem(const QStyleOptionMenuItem& item, QPainter* painter, const QWidget* widget) const;
    void drawSeparator(const QStyleOptionMenuItem& item, QPainter* painter) const;
    void drawIconColumn(const QStyleOptionMenuItem& item, QPainter* painter, const QWidget* widget) const;
    // To be joined with the caller's alignment: a single line, unclipped, its mnemonic underlined
    // or not as the style hint says.
    int textFlags(const QStyleOptionMenuItem& item, const QWidget* widget) const;
};
