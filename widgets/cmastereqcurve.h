#pragma once

#include "widgets/ceqcurve.h"

// An equaliser of five bands. The outer ones are shelves, or bands with a Q like the others.
//
// Its addresses: gain, frequency, Q and shape of each band; an empty one stands for a shape that can't be
// chosen.
class SONORAK_WIDGETS_EXPORT CMasterEqCurve : public CEqCurve {
    Q_OBJECT

public:
    using CEqCurve::CEqCurve;

    // The width that a Q of 1 to 120 has in a response.
    static std::uint8_t widthOf(int q);

protected:
    QList<Band> bandsFrom(const QList<CSimpleNotifier*>& parameters) const override;
    BandColor colorOf(int band) const override;
    void describe(int band, SEqBand& response) const override;
    bool hasQ(int band) const override { return CEqCurve::hasQ(band) || getShaParameter(band) != 0; }
};
