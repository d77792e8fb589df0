#include "widgets/cfocusframe.h"

#include <QApplication>

CFocusFrame::CFocusFrame(QWidget* parent, const char* name) : QFrame(parent) {
    setObjectName(name);
    connect(qApp, &QApplication::focusChanged, this, &CFocusFrame::focusChange);
}

void CFocusFrame::focusChange(QWidget*, QWidget* now) {
    if (now == this || isAncestorOf(now)) emit hadFocus(true);
}
