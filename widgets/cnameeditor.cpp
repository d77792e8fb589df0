/*
 * Edits a name that lives in a bound memory parameter, or just shows text while no such memory is
 * bound. Focus starts an edit; Return or losing focus stores it, while Escape or a change of the
 * memory from outside drops it and shows the stored name again. m_editing tells these paths apart
 * and is cleared before focus is given up, so that an edit ends only once.
 */
#include "widgets/cnameeditor.h"

#include "modelservice/modelserviceimemapi.h"

#include <QApplication>
#include <QKeyEvent>
#include <QRegularExpressionValidator>

CNameEditor::CNameEditor(QWidget* parent, const char* name) : CCustomLineEdit(parent, name) {
    setFocusPolicy(Qt::ClickFocus);
    // What an instrument can show: all of ASCII but the colon.
    setValidator(new QRegularExpressionValidator(QRegularExpression("[\\s!-9;-~]*"), this));
}

void CNameEditor::setColor(QPalette::ColorRole role, const QColor& color) {
    QPalette colors = palette();
    colors.setColor(role, color);
    const int grey = qGray(color.rgb()) / 2;
    if (role == QPalette::Text) colors.setColor(QPalette::Disabled, role, {grey, grey, grey});
    setPalette(colors);
}

ModelServiceIMemAPI* CNameEditor::memory() const {
    return isBound() ? dynamic_cast<ModelServiceIMemAPI*>(&*binding.memAPI) : nullptr;
}

QString CNameEditor::storedName() const {
    const auto& at = binding.address;
    QString name;
    memory()->MAPI_getStringParam(at.block, at.param, at.index, name);
    return name;
}

void CNameEditor::setText(const QString& name) {
    // Without memory there is nothing to store or to undo.
    if (!memory()) return showName(name);
    if (name != storedName()) {
        const auto& at = binding.address;
        // The undo state must be taken while the old name is still stored.
        memory()->MAPI_save4undo(this);
        memory()->MAPI_setStringParam(at.block, at.param, at.index, name);
    }
    showName(storedName()); // which may have room for less
}

void CNameEditor::showName(const QString& name) {
    // Indexed by m_trancateMode: 0 keeps all spaces, 1 removes leading ones, 2 trailing ones, 3
    // both. A name of spaces alone survives 1 and 2, but 3 empties it.
    static constexpr const char* spaces[] = {"", "^\\s+(?=\\S)", "(?<=\\S)\\s+$", "^\\s+|\\s+$"};
    // The base method shows the text without storing it and resets isModified(), which
    // finishEditing() relies on.
    QLineEdit::setText(QString(name).remove(QRegularExpression(spaces[m_trancateMode])));
}

void CNameEditor::finishEditing() {
    // Cleared before storing, so that process() doesn't take a change made here for one from
    // outside.
    m_editing = false;
    if (isModified()) setText(text()); // one that was only looked at keeps its spaces
    emit acceptEdit();
}

void CNameEditor::forceAbort() {
    m_editing = false;
    emit abortEdit();
    if (memory()) showName(storedName());
}

void CNameEditor::copyParameters(QDataStream& stream, int) {
    if (memory()) TParamInfoWriter(*this, storedName(), stream);
}

void CNameEditor::process(const std::uint8_t*, int operation, std::uint32_t) {
    // Widgets may be touched only in the main thread.
    if (!memory() || !NS_Utilities::mainThreadRunning()) return;
    if (m_editing && operation == MemOperation::changed) {
        forceAbort();
        leave();
    }
    if (!m_editing) showName(storedName());
}

void CNameEditor::leave() {
    clearFocus();
    if (parentWidget()) parentWidget()->setFocus(Qt::OtherFocusReason);
}

void CNameEditor::keyPressEvent(QKeyEvent* event) {
    const bool accepts = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (accepts && m_editing) {
        finishEditing();
        leave();
    }
    CCustomLineEdit::keyPressEvent(event);
}

void CNameEditor::keyReleaseEvent(QKeyEvent* event) {
    if (!endsEscape(*event)) return CCustomLineEdit::keyReleaseEvent(event);
    if (!m_editing) return;
    // Must come before leave(), or focusOutEvent() would store the text that is being given up.
    forceAbort();
    leave();
}

void CNameEditor::focusInEvent(QFocusEvent* event) {
    m_editing = true;
    CCustomLineEdit::focusInEvent(event);
}

// The context menu only borrows the focus.
void CNameEditor::focusOutEvent(QFocusEvent* event) {
    if (QApplication::focusWidget() == this) return;
    if (m_editing) finishEditing();
    CCustomLineEdit::focusOutEvent(event);
}

void CNameEditor::enterEvent(QEnterEvent* event) {
    CCustomLineEdit::enterEvent(event);
    showInformation();
}

void CNameEditor::leaveEvent(QEvent* event) {
    CCustomLineEdit::leaveEvent(event);
    hideInformation();
}
