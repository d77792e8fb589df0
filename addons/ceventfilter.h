#pragma once

#include "addons/export.h"
#include "utilities/cmenustyle.h"

#include <QObject>
#include <QPointer>
#include <QWidget>

#include <span>

// A context menu: watched widgets open it, and its entries call slots of the receiver. Only what makes sense
// now is shown, and what can't be done now is disabled.
class SONORAK_ADDONS_EXPORT CEventFilter : public QObject {
    Q_OBJECT

public:
    struct Entry {
        const char* text = nullptr; // a separator without one
        const char* slot = nullptr; // "doUndo()"
        const char* shortcut = "";
    };

    CEventFilter(QWidget* receiver, std::span<const Entry> menu, QObject* parent)
        : QObject(parent), m_receiver(receiver), m_menu(menu) {}

    bool eventFilter(QObject* watched, QEvent* event) override;

protected:
    // Entries are known by their row in the menu.
    virtual bool isEntryVisible(int row) { return true; }
    virtual bool isEntryDisabled(int row) { return false; }

    // Before the menu opens over a widget, and after it has closed.
    virtual void aboutToOpen(QObject* watched) {}
    virtual void closed() {}

    QWidget* receiver() const { return m_receiver; }
    const QPoint& position() const { return m_position; } // of the last click, on the screen

private:
    void showMenu(const QPoint& global);

    QPointer<QWidget> m_receiver;
    const std::span<const Entry> m_menu;
    CMenuStyle m_style;
    QPoint m_position;
    bool m_open = false;
};
