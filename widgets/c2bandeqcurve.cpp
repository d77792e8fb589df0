/*
 * Turns one type number into what the equaliser graph shows: setTypeParameter keeps it and has the
 * face redrawn, and describe and drawBoostLine then go by it.
 */
#include "widgets/c2bandeqcurve.h"

#include "widgets/c3bandeqcurve.h"

namespace {

constexpr int boostSteps = 16; // of a gain parameter, for each type of boost

} // namespace

void C2BandEqCurve::setTypeParameter(int type) {
    m_type = type;
    updateFace();
}

void C2BandEqCurve::setCustomMinMax(bool use, int minimum, int maximum) {
    m_limited = use;
    m_minimum = use ? minimum : 0;
    m_maximum = use ? maximum : 0;
}

int C2BandEqCurve::getFreqMinParameter(int band) const {
    // Band 1 keeps the range of its parameter.
    return m_limited && band == 0 ? m_minimum : CEqCurve::getFreqMinParameter(band);
}

int C2BandEqCurve::getFreqMaxParameter(int band) const {
    return m_limited && band == 0 ? m_maximum : CEqCurve::getFreqMaxParameter(band);
}

void C2BandEqCurve::describe(int band, SEqBand& response) const {
    response.type = m_type == peak ? SEqBand::peak : band == 0 ? SEqBand::lowShelf : SEqBand::highShelf;
    response.width = C3BandEqCurve::widthOf(getQParameter(band));
    // As a peak only band 0 is enabled, as a boost or flat neither.
    response.enabled = isDrawHandle(band);
}

void C2BandEqCurve::drawBoostLine(QPainter& painter) {
    if (m_type < boost6 || m_type > boost18) return;
    // Types 2, 3 and 4 stand at 16, 32 and 48 gain steps.
    const double y = GainMemToYPos((m_type - boost6 + 1) * boostSteps);
    painter.setPen(Qt::white);
    painter.drawLine(QPointF(graphArea().left(), y), QPointF(graphArea().right() + 1, y));
}
