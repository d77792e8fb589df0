#pragma once

#include "widgets/export.h"

#include <QFrame>

// A frame that tells when the keyboard comes to it or to anything in it.
class SONORAK_WIDGETS_EXPORT CFocusFrame : public QFrame {
    Q_OBJECT

public:
    explicit CFocusFrame(QWidget* parent, const char* name = nullptr);

    QSize sizeHint() const override { return {100, 100}; }
    QSize minimumSizeHint() const override { return {0, 0}; }

signals:
    void hadFocus(bool focus = true);

private:
    void focusChange(QWidget* old, QWidget* now);
};
