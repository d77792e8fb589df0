/*
 * Turns the context menu event of a watched widget into a menu built afresh from the entries.
 * aboutToOpen comes first, so that what is visible or disabled can depend on the widget. closed
 * comes last, also when no menu could be shown, unless the filter itself has been deleted.
 */
#include "addons/ceventfilter.h"

#include "utilities/text.h"

#include <QApplication>
#include <QContextMenuEvent>
#include <QMenu>

bool CEventFilter::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() != QEvent::ContextMenu) return false;
    // The menu runs its own event loop, in which further requests can arrive; they are swallowed.
    if (m_open) return true;
    const QPointer self(this);
    aboutToOpen(watched);
    if (self) showMenu(static_cast<QContextMenuEvent*>(event)->globalPos());
    return true;
}

void CEventFilter::showMenu(const QPoint& global) {
    if (!m_receiver || QApplication::activePopupWidget()) return closed();
    m_position = global;
    const QPointer<QMenu> menu = new QMenu(m_receiver);
    menu->setStyle(&m_style);
    menu->setFont(NS_Utilities::menuFont());
    bool separate = false;
    for (int row = 0; row < static_cast<int>(m_menu.size()); ++row) {
        const Entry& entry = m_menu[row];
        // A separator is only noted here and added before the next visible entry, so none comes
        // first, last or twice in a row.
        if (!entry.text) {
            separate = !menu->isEmpty();
            continue;
        }
        if (!isEntryVisible(row)) continue;
        if (std::exchange(separate, false)) menu->addSeparator();
        QAction* action = menu->addAction(QCoreApplication::translate("CEventFilter", entry.text));
        action->setShortcut(QKeySequence(entry.shortcut));
        action->setEnabled(!isEntryDisabled(row));
        // The "1" is what Qt's SLOT macro puts before a signature.
        connect(action, SIGNAL(triggered()), m_receiver, (QByteArray("1") + entry.slot).constData());
    }

    // Everything may be gone when the menu has closed.
    const QPointer self(this);
    m_open = true;
    if (!menu->isEmpty()) menu->exec(global);
    delete menu.data();
    if (!self) return;
    m_open = false;
    closed();
}
