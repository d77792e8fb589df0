#pragma once

#include "utilities/cmenustyle.h"

#include <QLineEdit>

class QMenu;

namespace NS_Utilities {

// A line edit with the editor's context menu, in which Tab ends the input, and Escape brings back the text
// that it was entered with.
class SONORAK_UTILITIES_EXPORT CCustomLineEdit : public QLineEdit {
    Q_OBJECT

public:
    CCustomLineEdit(QWidget* parent, const char* name);

signals:
    void abortEdit();
    void focusOut(); // for deriving classes to emit

protected:
    // Whether Escape was pressed here, too, and not in a menu or a message that it has closed.
    bool endsEscape(const QKeyEvent& release) const;

    bool event(QEvent* event) override;
    bool focusNextPrevChild(bool next) override;
    void focusInEvent(QFocusEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    void createMenu(QMenu* menu);
    bool canPaste() const;

    QString m_savedText;
    bool m_escapePressed = false; // as the last key since it has them
    CMenuStyle m_menuStyle;
};

} // namespace NS_Utilities
