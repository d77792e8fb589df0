#pragma once

#include "widgets/buffered.h"

#include <QFrame>

// A frame with a background picture: every screen and panel of the editor.
class SONORAK_WIDGETS_EXPORT CBgFrame : public Buffered<QFrame> {
    Q_OBJECT
    Q_PROPERTY(QPixmap backgroundPixmap READ backgroundPixmap WRITE setBackgroundPixmap)

public:
    using Buffered::Buffered;

    const QPixmap& backgroundPixmap() const { return m_background; }

    void repaintScreenPrimitive(QPainter& painter) override;

    QSize sizeHint() const override { return {100, 100}; }
    QSize minimumSizeHint() const override { return {0, 0}; }

public slots:
    void setBackgroundPixmap(const QPixmap& picture);

protected:
    // What lies in it is grey by itself.
    bool isGrey() const override { return false; }

private:
    QPixmap m_background;
};
