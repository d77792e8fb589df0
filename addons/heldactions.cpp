/*
 * Disables a window's actions while they are held. The count of holders is kept on the action
 * itself, so separate objects share it and the last release enables the action.
 */
#include "addons/heldactions.h"

#include <QAction>
#include <QWidget>

#include <utility>

namespace {

constexpr char holders[] = "holders"; // how many hold an action

} // namespace

void HeldActions::hold(const QWidget& window) {
    for (QAction* action : window.actions()) {
        const int others = action->property(holders).toInt();
        // Disabled before anybody held it: not remembered, so release won't enable it.
        if (others == 0 && !action->isEnabled()) continue;
        action->setProperty(holders, others + 1);
        action->setEnabled(false);
        m_actions.emplace_back(action);
    }
}

void HeldActions::release() {
    for (const auto& action : std::exchange(m_actions, {})) {
        if (!action) continue;
        const int others = action->property(holders).toInt() - 1;
        action->setProperty(holders, others);
        if (others == 0) action->setEnabled(true);
    }
}
