#pragma once

#include "widgets/ceqcurve.h"

// An equaliser of two shelves and a band with a Q between them.
//
// Its addresses: that Q, then frequency and gain of each band.
class SONORAK_WIDGETS_EXPORT C3BandEqCurve : public CEqCurve {
    Q_OBJECT

public:
    using CEqCurve::CEqCurve;

    // The width that a Q of 0 to 31 has in a response.
    static std::uint8_t widthOf(int q);

protected:
    QList<Band> bandsFrom(const QList<CSimpleNotifier*>& parameters) const override {
        return bandsFromPairs(parameters, 1);
    }
    BandColor colorOf(int band) const override { return band == 0 ? red : band == 1 ? green : violet; }
    void describe(int band, SEqBand& response) const override;
};
