#include "utilities/inlineeditors.h"

#include "utilities/ccustomlineedit.h"

#include <QDoubleValidator>
#include <QFocusEvent>
#include <QRegularExpressionValidator>

namespace NS_Utilities {

namespace {

constexpr char boxName[] = "private.veltrix/fw/dynamic_edit_control";
constexpr char openedWith[] = "openedWith"; // the text of the box at first
constexpr QChar unformattedMark(0x20AC);

// Takes a comma for the point that it is in many countries.
class NumberValidator final : public QDoubleValidator {
public:
    using QDoubleValidator::QDoubleValidator;

    State validate(QString& input, int& position) const override {
        return QDoubleValidator::validate(input.replace(',', '.'), position);
    }
};

} // namespace

InlineEditor::InlineEditor(QWidget* widget, const char* name) : QObject(widget) {
    setObjectName(name);
}

QLineEdit* InlineEditor::editBox() {
    auto* widget = qobject_cast<QWidget*>(parent());
    if (!widget) return nullptr;
    if (auto* box = widget->findChild<QLineEdit*>(boxName, Qt::FindDirectChildrenOnly)) return box;

    auto* box = new CCustomLineEdit(widget, boxName);
    box->hide();
    box->setFrame(false);
    box->setFocusPolicy(Qt::ClickFocus);
    box->setAlignment(Qt::AlignCenter);
    QPalette palette = box->palette();
    palette.setColor(QPalette::Base, m_background);
    if (m_foreground.alpha() > 0) palette.setColor(QPalette::Text, m_foreground);
    box->setPalette(palette);
    setUp(box);
    connect(box, &QLineEdit::returnPressed, this, &InlineEditor::acceptInput);
    connect(box, &CCustomLineEdit::abortEdit, this, &InlineEditor::abortInput);
    box->installEventFilter(this);
    return box;
}

void InlineEditor::open(const QString& text) {
    QLineEdit* box = editBox();
    if (!box) return;
    box->setGeometry(box->parentWidget()->rect());
    box->setText(text);
    box->setProperty(openedWith, box->text());
    box->selectAll();
    box->show();
    box->setFocus();
}

// Answers whether the box was open. The focus goes back to the widget first, or hiding the box would hand it
// to whatever comes next; blocked signals tell that this is not the user leaving.
bool InlineEditor::close(QLineEdit* box) {
    if (!box || box->isHidden()) return false;
    const QSignalBlocker closing(box);
    if (box->hasFocus()) box->parentWidget()->setFocus();
    box->hide();
    return true;
}

void InlineEditor::acceptInput() {
    QLineEdit* box = editBox();
    if (!close(box)) return;
    // The text that was there may tell less than the value does, so it proposes nothing.
    if (box->hasAcceptableInput() && box->text() != box->property(openedWith).toString())
        propose(box->text());
    else
        emit aborted();
}

void InlineEditor::abortInput() {
    if (close(editBox())) emit aborted();
}

bool InlineEditor::eventFilter(QObject* watched, QEvent* event) {
    // A line edit that is being destroyed loses the focus too, and is none any longer.
    if (event->type() != QEvent::FocusOut || !qobject_cast<QLineEdit*>(watched) || watched->signalsBlocked())
        return false;
    const Qt::FocusReason reason = static_cast<QFocusEvent*>(event)->reason();
    if (reason != Qt::PopupFocusReason && reason != Qt::ActiveWindowFocusReason) acceptInput();
    return false;
}

void CNumEdit::doEdit(const QString& text, const char* format) {
    static const QRegularExpression letter("\\p{L}");
    QString number = text.left(text.indexOf(letter));
    if (!number.contains(unformattedMark)) number = QString::asprintf(format, number.toDouble());
    open(number);
}

void CNumEdit::setUp(QLineEdit* box) {
    auto* validator = new NumberValidator(-999999.9, 999999.9, 6, this);
    validator->setLocale(QLocale::c());
    validator->setNotation(QDoubleValidator::StandardNotation); // the e of a unit is no exponent
    box->setValidator(validator);
    box->setMaxLength(6);
}

void CNumEdit::propose(const QString& text) {
    emit numberProposed(text.toDouble());
}

void CStrEdit::doEdit(const QString& text, const QRegularExpression& pattern) {
    m_pattern = pattern;
    open(text);
}

void CStrEdit::setUp(QLineEdit* box) {
    box->setValidator(new QRegularExpressionValidator(m_pattern, this));
    box->setMaxLength(m_maxLength);
}

void CStrEdit::propose(const QString& text) {
    emit stringProposed(text);
}

} // namespace NS_Utilities
