/*
 * Draws the response curves and handles of equaliser bands and turns drags of a handle into
 * parameter values. Painting reads the parameters anew: responseOf() packs a band's values,
 * drawEQLine() plots the calculated response, and handlePosition() places the handle on the same
 * axes. hover() makes the band under the mouse current, a press notes its values, and dragTo()
 * sets new ones from the whole way since the press. m_current and m_drag tie both sides together,
 * as painting takes from them what lies on top.
 */
#include "widgets/ceqcurve.h"

#include "widgets/handling.h"

#include <QMouseEvent>

#include <algorithm>
#include <cmath>

namespace {

constexpr int neutralGain = 64;
constexpr int unitsPerGain = 512; // in a response
constexpr double lineWidth = 1.2;
constexpr int handleReach = 2; // around it
constexpr int plainHandle = 6; // across a handle without a picture
constexpr QColor sumColor(255, 255, 255);

} // namespace

QList<CEqCurve::Band> CEqCurve::bandsFromPairs(const QList<CSimpleNotifier*>& parameters, int bandWithQ) {
    QList<Band> bands;
    // Eleven parameters give five bands, from the entries 1-2, 3-4 and so on to 9-10; entry 0 is
    // the Q. A bandWithQ past the last band leaves the Q unused.
    for (qsizetype i = 1; i + 1 < parameters.size(); i += 2)
        bands << Band{.frequency = parameters[i], .gain = parameters[i + 1]};
    if (bandWithQ < bands.size()) bands[bandWithQ].q = parameters.first();
    return bands;
}

CEqCurve::CEqCurve(QWidget* parent, const char* name) : PluralControl(parent, name) {
    setFocusPolicy(Qt::ClickFocus);
    setUndoEnable(true);
}

QList<IMemAPI::TSingleBaseAddress> CEqCurve::getAddressList() {
    QList<IMemAPI::TSingleBaseAddress> addresses;
    if (!isBound() || m_current < 0) return addresses;
    for (const CSimpleNotifier* parameter :
         {getFreqIndex(m_current), getGainIndex(m_current), hasQ(m_current) ? getQIndex(m_current) : nullptr})
        if (parameter) addresses << parameter->binding.address;
    return addresses;
}

// Those of the current band, or all.
void CEqCurve::resetToDefault(bool alternative) {
    if (alternative) return;
    // For a band of -1 the getters give null, because QList::value() returns an empty Band for an
    // index out of range. The list can thus be built before m_current is tested.
    const QList<CSimpleNotifier*> ofCurrent{getFreqIndex(m_current), getGainIndex(m_current),
                                            getQIndex(m_current), getShaIndex(m_current)};
    for (CSimpleNotifier* parameter : m_current < 0 ? parameters() : ofCurrent)
        if (parameter) parameter->reset2defaults();
}

int CEqCurve::getGainDefaultParameter(int band) const {
    return getGainIndex(band) ? getGainIndex(band)->readDefault() : 0;
}

int CEqCurve::getFreqMinParameter(int band) const {
    return getFreqIndex(band) ? getFreqIndex(band)->readMinimum() : 0;
}

int CEqCurve::getFreqMaxParameter(int band) const {
    return getFreqIndex(band) ? getFreqIndex(band)->readMaximum() : 0;
}

void CEqCurve::setSpotlight(int band) {
    if (band == m_spotlight) return;
    m_spotlight = band;
    updateFace();
}

double CEqCurve::columnsPerPosition() const {
    const SEqResponse axis;
    // N columns have N - 1 gaps, so the ends of the axis fall on the first and the last column.
    // The lower bound of 1 matters because dragTo() divides by the result.
    return double(std::max(graphArea().width() - 1, 1)) / (axis.axisEnd - axis.axisStart);
}

// The default lies in the middle of the graph even if gainMin and gainMax are lopsided, as only
// their difference counts. With -64 and 63 and a height of 128, a step is one pixel and +10 lies
// ten pixels above the middle.
double CEqCurve::GainMemToYPos(double stepsFromDefault) const {
    const int steps = std::max(gainMax() - gainMin(), 1);
    return QRectF(graphArea()).center().y() - stepsFromDefault * (graphArea().height() - 1) / steps;
}

// Where the band's frequency and gain meet, in the middle of a pixel.
QPointF CEqCurve::handlePosition(int band) const {
    return {graphArea().left() + 0.5 + getFreqParameter(band) * ratioValue() * columnsPerPosition(),
            GainMemToYPos(getGainParameter(band) - getGainDefaultParameter(band))};
}

SEqBand CEqCurve::responseOf(int band) const {
    SEqBand response;
    response.group = static_cast<std::uint8_t>(band);
    // Counted from 64, so a gain of 74 becomes 1000; handlePosition() counts from the parameter's
    // default instead.
    response.gain = (getGainParameter(band) - neutralGain) * 100;
    // Cut down to a whole axis position: with a ratio of 1.5 a parameter of 5 becomes 7.
    response.frequency = static_cast<std::uint16_t>(static_cast<int>(getFreqParameter(band) * ratioValue()));
    describe(band, response);
    return response;
}

void CEqCurve::repaintScreenPrimitive(QPainter& painter) {
    painter.drawPixmap(0, 0, pixmap());
    if (isBound() && !graphArea().isEmpty()) {
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setClipRect(graphArea());
        if (isDrawEqLine())
            drawCurves(painter);
        else
            drawBoostLine(painter);
        // A handle at the edge of the graph reaches beyond it and would be cut off.
        painter.setClipping(false);
        drawHandles(painter);
    }
    if (m_spotlight < 0) emit mouseOnHandle(m_current);
}

void CEqCurve::drawEQLine(QPainter& painter, const SEqBandSet& bands, const QColor& color) const {
    SEqResponse response;
    response.values.resize(graphArea().width());
    Calc_EQResponse(response, bands);
    QPolygonF line;
    // One value for each pixel column; a value of 1024 is drawn two gain steps above the middle.
    for (std::size_t column = 0; column < response.values.size(); ++column)
        line << QPointF(graphArea().left() + 0.5 + column,
                        GainMemToYPos(double(response.values[column]) / unitsPerGain));
    painter.setPen(QPen(color, lineWidth));
    painter.drawPolyline(line);
}

void CEqCurve::readyDrawEQLine(QPainter& painter, int band, const QColor& color) const {
    SEqBandSet alone;
    alone.count = 1;
    alone.bands[0] = responseOf(band);
    // Keeps the group equal to the band's index in its set, as it is in drawCurves(); here the
    // band stands alone at index 0.
    alone.bands[0].group = 0;
    drawEQLine(painter, alone, color);
}

// The line of each band, the dragged one last, and over them what they make together.
void CEqCurve::drawCurves(QPainter& painter) {
    const int dragged = m_drag == Drag::none ? -1 : m_current;
    SEqBandSet all;
    all.count = static_cast<std::uint8_t>(std::clamp<int>(bandCount(), 0, all.bands.size()));
    for (int band = 0; band < all.count; ++band) {
        all.bands[band] = responseOf(band);
        // A band without a handle gets no line of its own here but still counts in the sum.
        if (band != dragged && isDrawHandle(band)) readyDrawEQLine(painter, band, colorOf(band).otherwise);
    }
    if (dragged >= 0) readyDrawEQLine(painter, dragged, colorOf(dragged).dragged);
    drawEQLine(painter, all, sumColor);
}

void CEqCurve::drawHandles(QPainter& painter) {
    const int onTop = m_spotlight >= 0 ? m_spotlight : m_current;
    const QSize strip = handleImage().deviceIndependentSize().toSize();
    const int rows = 2 * std::max(nHandleImages(), 1);
    const auto draw = [&](int index) {
        if (!isDrawHandle(index)) return;
        const QPointF middle = handlePosition(index);
        if (strip.isEmpty()) {
            painter.setPen(index == onTop ? Qt::white : colorOf(index).dragged);
            return painter.drawEllipse(middle, plainHandle / 2.0, plainHandle / 2.0);
        }
        const QPoint corner = (middle - QPointF(strip.width() / 2.0, strip.height() / rows / 2.0)).toPoint();
        // With five handle images the strip has ten rows: band 2 takes row 4, or row 5 when it is
        // lit.
        NS_Utilities::drawPartialPixmap(painter, {0, 2 * index + (index == onTop)}, handleImage(), {1, rows},
                                        &corner);
    };
    // Going backwards leaves the lower bands on top, in keeping with bandAt(), which searches from
    // 0 upwards.
    for (int index = bandCount() - 1; index >= 0; --index)
        if (index != onTop) draw(index);
    if (onTop >= 0) draw(onTop);
}

// The first one lies on top of the others.
int CEqCurve::bandAt(QPointF position) const {
    const int width = handleImage().isNull() ? plainHandle : handleImage().deviceIndependentSize().width();
    // The reach is a square around the middle, taken from the width alone. Without a picture it is
    // 6 / 2 + 2 = 5 pixels to each side.
    const double reach = width / 2.0 + handleReach;
    for (int index = 0; index < bandCount() && isBound(); ++index) {
        const QPointF way = position - handlePosition(index);
        if (isDrawHandle(index) && std::max(std::abs(way.x()), std::abs(way.y())) <= reach) return index;
    }
    return -1;
}

void CEqCurve::setCurrent(int band) {
    if (band == m_current) return;
    m_current = band;
    updateFace();
}

void CEqCurve::hover(QPointF position) {
    setCurrent(bandAt(position));
    setCursor(m_current < 0 ? Qt::ArrowCursor : Qt::PointingHandCursor);
    if (m_current < 0)
        hideInformation();
    else
        showInformation();
}

void CEqCurve::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton || event->modifiers() & Qt::ControlModifier) return;
    m_press = event->position();
    // Looks up the band again, so that the press counts for what lies under it now and not at the
    // last move.
    hover(m_press);
    if (m_current < 0) return;
    m_drag = Drag::undecided;
    m_pressedFrequency = getFreqParameter(m_current);
    m_pressedGain = getGainParameter(m_current);
    m_pressedQ = getQParameter(m_current);
    updateFace();
}

// Asked once, at the first move after a press; keys pressed or let go later do not change the kind
// of drag. With Shift, a way of 3 across and 1 up means frequency, and a tie means gain. Shift
// goes before Alt.
CEqCurve::Drag CEqCurve::decide(QPointF way, Qt::KeyboardModifiers modifiers) const {
    if (modifiers & Qt::ShiftModifier)
        return std::abs(way.x()) > std::abs(way.y()) ? Drag::frequency : Drag::gain;
    return modifiers & Qt::AltModifier ? Drag::q : Drag::frequencyAndGain;
}

void CEqCurve::mouseMoveEvent(QMouseEvent* event) {
    if (m_drag == Drag::none) return hover(event->position());
    if (m_drag == Drag::undecided) m_drag = decide(event->position() - m_press, event->modifiers());
    dragTo(event->position());
    setCursor(mouseCursorKind());
}

void CEqCurve::dragTo(QPointF position) {
    const QPointF way = position - m_press;
    const bool setsBoth = m_drag == Drag::frequencyAndGain;
    CSimpleNotifier* frequency = getFreqIndex(m_current);
    if (frequency && (setsBoth || m_drag == Drag::frequency)) {
        // The reverse of handlePosition(): 30 pixels at 2 columns for each position and a ratio of
        // 1.5 are 10 steps. Adding them to the pressed value keeps rounding errors from piling up
        // over many moves.
        const int steps = std::lround(way.x() / columnsPerPosition() / ratioValue());
        // Should the limits cross, the minimum wins; std::clamp() would not allow that case.
        frequency->setValue(std::max(std::min(m_pressedFrequency + steps, getFreqMaxParameter(m_current)),
                                     getFreqMinParameter(m_current)));
    }
    CSimpleNotifier* gain = getGainIndex(m_current);
    if (gain && (setsBoth || m_drag == Drag::gain)) {
        const int standard = getGainDefaultParameter(m_current);
        // The divisor is the height of one step. The sign turns because y grows downwards: 6
        // pixels up at 2 pixels a step add 3.
        const int steps = std::lround(-way.y() / (GainMemToYPos(0) - GainMemToYPos(1)));
        gain->setValue(
            std::max(std::min(m_pressedGain + steps, standard + realgainMax()), standard + realgainMin()));
    }
    CSimpleNotifier* q = getQIndex(m_current);
    // Two pixels make one step, so 10 pixels up raise the Q by 5.
    if (q && m_drag == Drag::q && hasQ(m_current)) q->setValue(m_pressedQ - static_cast<int>(way.y() / 2));
}

QCursor CEqCurve::mouseCursorKind() const {
    const auto limits = [](const CSimpleNotifier* parameter) {
        return parameter ? limitCursorRow(parameter->readValue(), parameter->readMinimum(),
                                          parameter->readMaximum())
                         : 0;
    };
    const int frequency = limits(getFreqIndex(m_current)), gain = limits(getGainIndex(m_current));
    switch (m_drag) {
    case Drag::frequency:
        return cursorFromStrip(crossLrCursorPixmap(), crossLrCursorPixmapCount(), frequency);
    case Drag::gain:
        return cursorFromStrip(crossUpDownCursorPixmap(), crossUpDownCursorPixmapCount(), gain);
    case Drag::q:
        if (!hasQ(m_current)) return Qt::ArrowCursor;
        return cursorFromStrip(upDownCursorPixmap(), upDownCursorPixmapCount(), limits(getQIndex(m_current)));
    default:
        // A row of 1 or 2 clears one flag of its parameter. Row 0, which a missing parameter gets
        // too, leaves both set.
        return cursorFromStrip(crossCursorPixmap(), crossCursorPixmapCount(),
                               toImageNo(gain != 1, frequency != 2, frequency != 1, gain != 2));
    }
}

void CEqCurve::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    m_drag = Drag::none;
    updateFace();
    // The handle may have stopped at a limit while the mouse went on, so the current band is
    // looked up again. The drag must be over by then, as the lit line depends on it.
    hover(event->position());
}

void CEqCurve::leaveEvent(QEvent* event) {
    // With a drag left on, the next move would go to dragTo() without a current band.
    m_drag = Drag::none;
    setCurrent(-1);
    setCursor(Qt::ArrowCursor);
    PluralControl::leaveEvent(event);
}
