/*
 * Draws the select button of a mixer row and decides when it must be drawn again. The setters
 * store their flag and call updateFace only if the value changed, so repeated reports cost no
 * painting. Notes are counted, and the light follows the count: it goes on with the first note and
 * is put out by a timer after the last, or at once by clearNotes.
 */
#include "addons/maineditor/mixer/cmixerpartselect.h"

#include <QPainter>

#include <algorithm>

namespace {

constexpr QSize buttonSize(32, 20);
constexpr int afterglowMilliseconds = 100;
constexpr QColor orange(255, 153, 0), plate(70, 72, 76), chosenPlate(255, 102, 102),
    signOnChosenPlate(25, 18, 0);

} // namespace

CMixerPartSelect::CMixerPartSelect(QWidget* mixer, const QString& name, QPoint place)
    : CRadioButton(mixer), m_name(name) {
    setGeometry(QRect(place, buttonSize));
    setOnTrigger(buttonPush);
    m_afterglow.setSingleShot(true);
    m_afterglow.setInterval(afterglowMilliseconds);
    connect(&m_afterglow, &QTimer::timeout, this, [this] {
        m_lit = false;
        updateFace();
    });
}

void CMixerPartSelect::setEditFlag(bool edited) {
    if (std::exchange(m_edited, edited) != edited) updateFace();
}

void CMixerPartSelect::setNoteOn(bool on) {
    // The count stops at 0, so a note off without its note on can't push it below and keep the
    // next note dark. Two on and one off leave 1, and the light stays.
    m_notes = std::max(m_notes + (on ? 1 : -1), 0);
    if (m_notes == 0) return m_afterglow.start();
    // A new note within the 100 ms keeps the light on without a flicker.
    m_afterglow.stop();
    if (!std::exchange(m_lit, true)) updateFace();
}

void CMixerPartSelect::clearNotes() {
    m_notes = 0;
    m_afterglow.stop();
    if (std::exchange(m_lit, false)) updateFace();
}

void CMixerPartSelect::compareMode(bool on) {
    if (std::exchange(m_compares, on) != on) updateFace();
}

void CMixerPartSelect::repaintScreenPrimitive(QPainter& painter) {
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    if (m_compares) {
        painter.setBrush(isChecked() ? chosenPlate : plate);
        painter.drawRoundedRect(rect().adjusted(0, 1, 0, -1), 3, 3);
    }
    painter.setBrush(orange);
    if (m_edited) painter.drawRoundedRect(QRectF(width() - 7, 2, 5, 5), 1, 1);
    if (m_lit) painter.drawEllipse(QRectF(2, height() / 2.0 - 2.5, 5, 5));
    painter.setPen(m_compares && isChecked() ? signOnChosenPlate : QColor(Qt::white));
    painter.drawText(rect(), Qt::AlignCenter, m_name);
}
