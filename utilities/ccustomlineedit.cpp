/*
 * Lets the user edit a line and take the whole edit back with Escape. Gaining focus stores the
 * text, the press of Escape is noted, and its release puts the stored text back and reports the
 * abort. The context menu is built anew for each request, so its entries show what can be done at
 * that moment.
 */
#include "utilities/ccustomlineedit.h"

#include "utilities/text.h"

#include <QClipboard>
#include <QContextMenuEvent>
#include <QCoreApplication>
#include <QGuiApplication>
#include <QMenu>
#include <QPointer>
#include <QValidator>

namespace NS_Utilities {

CCustomLineEdit::CCustomLineEdit(QWidget* parent, const char* name) : QLineEdit(parent) {
    setObjectName(name);
    QPalette colors = palette();
    colors.setColor(QPalette::Highlight, QColor(0, 51, 153));
    colors.setColor(QPalette::HighlightedText, QColor(0, 255, 255));
    setPalette(colors);
}

void CCustomLineEdit::focusInEvent(QFocusEvent* event) {
    m_escapePressed = false;
    // Coming back from the context menu or another window goes on with the same edit.
    if (event->reason() != Qt::PopupFocusReason && event->reason() != Qt::ActiveWindowFocusReason)
        m_savedText = text();
    QLineEdit::focusInEvent(event);
}

bool CCustomLineEdit::endsEscape(const QKeyEvent& release) const {
    return release.key() == Qt::Key_Escape && m_escapePressed;
}

// A shortcut of the window may take the press itself.
bool CCustomLineEdit::event(QEvent* event) {
    // ShortcutOverride comes before the key press itself, so a shortcut that takes the key cannot
    // hide it. Another key pressed before the release clears the note.
    if (event->type() == QEvent::ShortcutOverride)
        m_escapePressed = static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape;
    return QLineEdit::event(event);
}

// Screens have no order of fields in which Tab could go on.
bool CCustomLineEdit::focusNextPrevChild(bool) {
    if (parentWidget()) parentWidget()->setFocus(Qt::TabFocusReason);
    // True tells Qt that Tab is dealt with, so it does not go on as a key press, even without a
    // parent.
    return true;
}

void CCustomLineEdit::keyReleaseEvent(QKeyEvent* event) {
    if (endsEscape(*event)) {
        setText(m_savedText);
        emit abortEdit();
    }
    // QLineEdit's own handler is passed over. QWidget's ignores the event, so the release goes on
    // to the parent, Escape included.
    QWidget::keyReleaseEvent(event);
}

void CCustomLineEdit::contextMenuEvent(QContextMenuEvent* event) {
    // The line edit may go, and the menu with it, while the menu is open.
    const QPointer<QMenu> menu = new QMenu(this);
    menu->setStyle(&m_menuStyle);
    menu->setFont(menuFont());
    createMenu(menu);
    menu->exec(event->globalPos());
    if (!menu) return;
    delete menu.data();
    activateWindow();
    setFocus();
}

void CCustomLineEdit::createMenu(QMenu* menu) {
    const auto add = [&](const char* text, auto slot, const char* shortcut, bool enabled) {
        QAction* action = menu->addAction(QCoreApplication::translate("CCustomLineEdit", text),
                                          QKeySequence(shortcut), this, slot);
        action->setEnabled(enabled);
    };
    add("&Undo", &QLineEdit::undo, "Ctrl+Z", isUndoAvailable());
    add("&Redo", &QLineEdit::redo, "Ctrl+Y", isRedoAvailable());
    menu->addSeparator();
    add("Cu&t", &QLineEdit::cut, "Ctrl+X", hasSelectedText());
    add("&Copy", &QLineEdit::copy, "Ctrl+C", hasSelectedText());
    add("&Paste", &QLineEdit::paste, "Ctrl+V", canPaste());
}

bool CCustomLineEdit::canPaste() const {
    if (!validator()) return true;
    QString text = QGuiApplication::clipboard()->text();
    int position = 0;
    // The clipboard text is judged by itself, not as part of the line: for a QIntValidator from 10
    // to 99, "5" is Intermediate and leaves Paste disabled.
    return !text.isEmpty() && validator()->validate(text, position) == QValidator::Acceptable;
}

} // namespace NS_Utilities
