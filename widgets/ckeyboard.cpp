#include "widgets/ckeyboard.h"

#include "host/memapi/iproxyassignment.h"

#include <QMouseEvent>

#include <algorithm>
#include <chrono>

namespace {

constexpr int selectionDelay = 100;    // in milliseconds
constexpr std::int64_t patience = 500; // with a repaint that doesn't come

QColor withAlpha(QColor color, int alpha) {
    color.setAlpha(alpha);
    return color;
}

} // namespace

CKeyboard::CKeyboard(QWidget* parent, const char* name) : PluralControl(parent, name) {
    connect(this, &CKeyboard::emitRecieveNoteOn, this, [this] {
        showReceived(m_askedForOn);
        if (m_drumMode) m_selectReceived.start(selectionDelay);
    });
    connect(this, &CKeyboard::emitRecieveNoteOff, this, [this] { showReceived(m_askedForOff); });
    m_selectReceived.setSingleShot(true);
    connect(&m_selectReceived, &QTimer::timeout, this, [this] { setMouseElement(m_lastReceived); });
}

void CKeyboard::setDrumMode(bool drums) {
    m_drumMode = drums;
    updateFace();
}

void CKeyboard::setNamedAddress(const QString& address) {
    const QStringList ofEach(m_drumsOn.size(), address);
    PluralControl::setNamedAddress(ofEach.join(';'));
}

void CKeyboard::setPart(int part) {
    auto* assignment = dynamic_cast<IProxyAssignment*>(static_cast<IMemAPI*>(binding.memAPI));
    if (!assignment || !isBound()) return;
    for (int drum = 0; drum < parameters().size(); ++drum)
        assignment->assignProxyPartDrumKey(parameters()[drum], part, drum);
}

void CKeyboard::setElementNamedAddress(const QString& address) {
    if (address.isEmpty() || !followParameters(address, this, m_selection)) return;
    connect(m_selection.first(), &CSimpleNotifier::valueChanged, this, [this] { updateFace(); });
}

void CKeyboard::copyTo(QDataStream& stream) {
    if (m_drumMode) PluralControl::copyTo(stream);
}

void CKeyboard::showValues() {
    updateFace();
    emit elementOnOffChanged();
}

int CKeyboard::getElementOnOffStateValue(int note) const {
    if (!checkElementRange(note)) return -1;
    const int drum = note - drumKeyMin();
    const CSimpleNotifier* parameter = parameters().value(drum);
    return parameter && parameter->isBound() ? parameter->readValue() : m_drumsOn.value(drum);
}

void CKeyboard::setElementOnOffStateValue(int note, int value) {
    if (getElementOnOffStateValue(note) == value || !checkElementRange(note)) return;
    const int drum = note - drumKeyMin();
    CSimpleNotifier* parameter = parameters().value(drum);
    if (parameter && parameter->isBound()) return parameter->writeValue(value);
    if (drum >= m_drumsOn.size()) return;
    m_drumsOn[drum] = value != 0;
    showValues();
}

void CKeyboard::allOnOff(bool on) {
    for (int note = drumKeyMin(); note <= drumKeyMax(); ++note) setElementOnOffStateValue(note, on);
}

int CKeyboard::getSelectElementValue() const {
    const CSimpleNotifier* selection = m_selection.value(0);
    return selection && selection->isBound() ? selection->readValue() + drumKeyMin() : -1;
}

void CKeyboard::setMouseElement(int note) {
    if (!m_selection.isEmpty() && checkElementRange(note))
        m_selection.first()->writeValue(note - drumKeyMin());
}

bool CKeyboard::ask(Asked& asked) {
    using namespace std::chrono;
    const std::int64_t now = duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
    const std::int64_t before = asked;
    if (before != 0 && now - before <= patience) return false;
    asked = now;
    return true;
}

// From now on notes ask again: those before are seen by the repaint.
void CKeyboard::showReceived(Asked& asked) {
    asked = 0;
    updateFace();
}

void CKeyboard::receiveNoteOn(int, int note, int) {
    if (!keys().has(note) || m_held.at(note).exchange(true)) return;
    m_lastReceived = note;
    if (ask(m_askedForOn)) emit emitRecieveNoteOn();
}

void CKeyboard::receiveNoteOff(int, int note, int) {
    if (!keys().has(note) || !m_held.at(note).exchange(false)) return;
    if (ask(m_askedForOff)) emit emitRecieveNoteOff();
}

void CKeyboard::allNoteOff() {
    for (std::atomic<bool>& held : m_held) held = false;
    showReceived(m_askedForOn);
    showReceived(m_askedForOff);
}

// A key sounds louder the lower it is hit, down to the end of the black ones.
void CKeyboard::setMouseNote(int note, QPoint at) {
    if (note == m_mouseNote) return;
    const double share = double(at.y()) / std::max(blackKeySize().height() - 1, 1);
    const int velocity =
        std::max(std::min(static_cast<int>(velocityMax() * share), velocityMax()), velocityMin());
    if (const int before = std::exchange(m_mouseNote, note); before >= 0) {
        m_held.at(before) = false;
        emit keyOff(before, velocity);
    }
    if (note >= 0) {
        m_held.at(note) = true;
        emit keyOn(note, velocity);
    }
    updateFace();
}

void CKeyboard::beginSwitching(QPoint at) {
    const int note = keys().noteOver(at);
    m_switchesOn = getElementOnOffStateValue(std::max(std::min(note, drumKeyMax()), drumKeyMin())) == 0;
    m_switchedTo = at;
    setElementOnOffStateValue(note, m_switchesOn);
}

// A fast drag leaves none out.
void CKeyboard::switchTo(QPoint at) {
    const QPoint way = at - m_switchedTo;
    const int steps = std::max(std::abs(way.x()), std::abs(way.y()));
    for (int step = 1; step <= steps; ++step)
        setElementOnOffStateValue(keys().noteOver(m_switchedTo + way * step / steps), m_switchesOn);
    m_switchedTo = at;
}

bool CKeyboard::switchesDrums(const QMouseEvent& event) const {
    return m_drumMode && !m_compareMode && event.modifiers() & Qt::ShiftModifier;
}

void CKeyboard::mousePressEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    const int note = keys().noteAt(at);
    if (event->button() != Qt::LeftButton || note < 0) return;
    m_switching = switchesDrums(*event);
    if (m_switching) return beginSwitching(at);
    if (m_drumMode) setMouseElement(note);
    setMouseNote(note, at);
}

void CKeyboard::mouseMoveEvent(QMouseEvent* event) {
    if (!(event->buttons() & Qt::LeftButton)) return;
    const QPoint at = event->position().toPoint();
    const bool switched = std::exchange(m_switching, switchesDrums(*event));
    if (m_switching) {
        setMouseNote(-1, at);
        if (!switched) beginSwitching(at);
        return switchTo(at);
    }
    const int note = keys().noteAt(at);
    if (m_drumMode && note != m_mouseNote) setMouseElement(note);
    setMouseNote(note, at);
}

void CKeyboard::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) setMouseNote(-1, event->position().toPoint());
}

// A dialog that opens keeps the release of the mouse to itself.
bool CKeyboard::event(QEvent* event) {
    if (event->type() == QEvent::WindowDeactivate) setMouseNote(-1, {});
    return PluralControl::event(event);
}

void CKeyboard::enterEvent(QEnterEvent* event) {
    QWidget::enterEvent(event);
    if (m_drumMode) showInformation();
}

void CKeyboard::drawKey(QPainter& painter, int note, const QColor& color) const {
    const auto [upper, lower] = keys().key(note);
    if (lower.isEmpty()) return painter.fillRect(upper.adjusted(1, 1, -1, -1), color);
    painter.fillRect(upper.adjusted(1, 1, -1, 0), color);
    painter.fillRect(lower.adjusted(1, 0, -1, 1), color);
}

void CKeyboard::drawDrumsThatAreOn(QPainter& painter) const {
    const QColor color = withAlpha(elementOnKeyColor(), elementOnKeyColorAlpha());
    for (int note = drumKeyMin(); note <= drumKeyMax(); ++note)
        if (getElementOnOffStateValue(note)) drawKey(painter, note, color);
}

void CKeyboard::drawHeldNotes(QPainter& painter) const {
    for (int note = keys().lowest; note <= keys().highest; ++note)
        if (m_held.at(note)) drawKey(painter, note, pushKeyColor());
}

void CKeyboard::repaintScreenPrimitive(QPainter& painter) {
    if (m_drumMode) {
        drawDrumsThatAreOn(painter);
        const QColor disabled = withAlpha(disableKeyColor(), disableKeyColorAlpha());
        for (int note = keys().lowest; note <= keys().highest; ++note)
            if (!checkElementRange(note)) drawKey(painter, note, disabled);
        const int selected = getSelectElementValue();
        if (selected >= 0)
            drawKey(painter, selected,
                    getElementOnOffStateValue(selected) ? elementSelectPlusOnColor()
                                                        : elementSelectKeyColor());
    }
    drawHeldNotes(painter);
}

void CDrumKeyboard::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    const QPoint at = event->position().toPoint();
    beginSwitching(at);
    setMouseNote(keys().noteAt(at), at);
}

void CDrumKeyboard::mouseMoveEvent(QMouseEvent* event) {
    if (!(event->buttons() & Qt::LeftButton)) return;
    const QPoint at = event->position().toPoint();
    switchTo(at);
    setMouseNote(keys().noteAt(at), at);
}

void CDrumKeyboard::repaintScreenPrimitive(QPainter& painter) {
    drawDrumsThatAreOn(painter);
    drawHeldNotes(painter);
}
