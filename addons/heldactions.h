#pragma once

#include "addons/export.h"

#include <QPointer>

#include <vector>

class QAction;
class QWidget;

// The shortcuts of windows that something else covers. Where several things do so, they come back with the
// last.
class SONORAK_ADDONS_EXPORT HeldActions {
public:
    HeldActions() = default;
    HeldActions(const HeldActions&) = delete;
    HeldActions& operator=(const HeldActions&) = delete;
    ~HeldActions() { release(); }

    void hold(const QWidget& window);
    void release();

private:
    std::vector<QPointer<QAction>> m_actions;
};
