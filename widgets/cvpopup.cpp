/*
 * Shows a value as text and runs the life of its list: opening it, keeping the values for a
 * cancel, closing it. The text comes from the labels or, for a bound control whose labels don't
 * match its range, from valueText(); splitCategory() then leaves the item to be drawn. A left
 * press opens the list, while wheel and keys go to the spin, even when that is hidden.
 */
#include "widgets/cvpopup.h"

#include "widgets/cvpopuplist.h"

#include <QMouseEvent>

CVPopup::CVPopup(QWidget* parent) : RangeControl(parent), m_spin(new CVPopupPrivateSpin(*this, this)) {
    m_spin->hide();
}

CVPopup::~CVPopup() = default;

void CVPopup::polish() {
    if (spinImage().isNull() || !spinRect().isValid()) return;
    m_spin->setUp();
    m_spin->show();
}

// What is open would go on with the parameter that the control had.
void CVPopup::connectMemAPI() {
    popupClose();
    RangeControl::connectMemAPI();
    // After the base class has connected, since the spin is bound after this control's example.
    bindLike(*m_spin, *this);
}

void CVPopup::setLabels(const QString& labels) {
    m_labels = labels;
    m_texts = labels.isEmpty() ? QStringList() : labels.split(';');
    if (isBound()) return process(nullptr, MemOperation::changed, 0);
    // Without a parameter the labels set the range: three give 0 to 2, none gives 0 to 0.
    setRange(0, std::max<int>(m_texts.size() - 1, 0));
    showLabelOf(value());
}

void CVPopup::splitCategory(const QString& text, QString& category, QString& item) const {
    // Cuts at the first separator: "A:B:C" gives "A" and "B:C". Without one, category is left
    // untouched, so callers pass it in empty.
    const auto split = categorySplit().isEmpty() ? -1 : text.indexOf(categorySplit());
    if (split >= 0) category = text.left(split);
    item = split < 0 ? text : text.mid(split + categorySplit().size());
}

QString CVPopup::textOf(int value) const {
    const bool labelled = m_texts.size() == maximum() - minimum() + 1;
    return isBound() && !labelled ? valueText(value, tableId()) : m_texts.value(value - minimum());
}

void CVPopup::setText(const QString& item) {
    m_text = item;
    updateFace();
}

void CVPopup::showLabelOf(int value) {
    // A value beyond the labels keeps the text that is there.
    if (value - minimum() >= m_texts.size()) return;
    QString category, item;
    splitCategory(textOf(value), category, item);
    setText(item);
}

void CVPopup::valueChange(int value) {
    RangeControl::valueChange(value);
    if (!isBound()) showLabelOf(value);
}

void CVPopup::showValue(int value) {
    RangeControl::showValue(value);
    QString category, item;
    splitCategory(textOf(value), category, item);
    setText(item);
    if (!categorySplit().isEmpty()) emit categoryChanged(category);
    emit valueChanged(item);
}

void CVPopup::repaintScreenPrimitive(QPainter& painter) {
    if (!selectRect().isValid()) return;
    if (backgroundColor().isValid()) painter.fillRect(selectRect(), backgroundColor());
    if (foregroundColor().isValid()) painter.setPen(foregroundColor());
    CVPopupPrivatePopup::drawText(painter, *this, selectRect(), textOffset(), alignment(), m_text);
}

void CVPopup::popupOpen(bool openFromSpin, bool containsSelectRect) {
    if (!m_list) m_list = new CVPopupPrivatePopup(*this);
    QStringList texts = m_texts;
    if (isBound() && texts.size() != maximum() - minimum() + 1) {
        texts.clear();
        for (int value = minimum(); value <= maximum(); ++value) texts << valueText(value, tableId());
    }
    // Choices in the list take effect at once, so what a cancel needs is saved before it opens.
    m_savedValue = value();
    m_savedCompanions.clear();
    for (CSimpleNotifier* companion : companions())
        m_savedCompanions.append({companion, companion->getValue()});

    bindLike(*m_list, *this);
    m_list->open(texts, openFromSpin, containsSelectRect);
}

void CVPopup::popupClose() {
    // From here on selectCancel() does nothing, so a cancel has to come before the close. Hiding
    // the list calls this again through its hideEvent(), which finds it hidden already.
    m_savedValue.reset();
    if (m_list) m_list->hide();
}

bool CVPopup::isPopupOpened() const {
    return m_list && m_list->isVisible();
}

void CVPopup::openConfirm(bool openFromSpin, bool containsSelectRect) {
    if (!isPopupOpened()) popupOpen(openFromSpin, containsSelectRect);
}

void CVPopup::selectCancel() {
    if (!m_savedValue) return;
    // Emptied before it is set, so that a second call finds nothing. The companions follow, to
    // overwrite whatever the value's change did to them.
    setValue(*std::exchange(m_savedValue, std::nullopt));
    for (const auto& [companion, value] : std::exchange(m_savedCompanions, {}))
        if (companion) companion->setValue(value);
}

void CVPopup::popupSelected(int index) {
    // Rows count from 0: with a minimum of 1, index 2 is value 3.
    setValue(index + minimum());
    emit selected(value());
}

void CVPopup::mousePressEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    if (event->button() == Qt::LeftButton)
        openConfirm(false, selectRect().contains(at) && !spinRect().contains(at));
}

void CVPopup::hideEvent(QHideEvent* event) {
    RangeControl::hideEvent(event);
    popupClose();
}

void CVPopup::wheelEvent(QWheelEvent* event) {
    m_spin->wheelEvent(event);
}

void CVPopup::keyPressEvent(QKeyEvent* event) {
    m_spin->keyPressEvent(event);
}

void CVPopup::keyReleaseEvent(QKeyEvent* event) {
    m_spin->keyReleaseEvent(event);
}
