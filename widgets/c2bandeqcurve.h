#pragma once

#include "widgets/ceqcurve.h"

// An equaliser whose type is a parameter of its own: 0 has a low and a high shelf, 1 one band with a Q, 2 to
// 4 only raise everything, and 5 does nothing.
//
// Its addresses: the Q, then frequency and gain of each band.
class SONORAK_WIDGETS_EXPORT C2BandEqCurve : public CEqCurve {
    Q_OBJECT

public:
    using CEqCurve::CEqCurve;

    int getTypeParameter() const { return m_type; }

    // Limits the first band's frequency more than its parameter does.
    void setCustomMinMax(bool use, int minimum, int maximum);
    bool isUseCustomMinMax() const { return m_limited; }

public slots:
    void setTypeParameter(int type);

protected:
    QList<Band> bandsFrom(const QList<CSimpleNotifier*>& parameters) const override {
        return bandsFromPairs(parameters, 0);
    }
    BandColor colorOf(int band) const override { return band == 0 ? red : violet; }
    void describe(int band, SEqBand& response) const override;
    bool hasQ(int band) const override { return m_type == peak && band == 0; }
    bool isDrawHandle(int band) const override { return m_type == shelves || hasQ(band); }
    bool isDrawEqLine() const override { return m_type == shelves || m_type == peak || m_type == flat; }
    void drawBoostLine(QPainter& painter) override;
    int getFreqMinParameter(int band) const override;
    int getFreqMaxParameter(int band) const override;

private:
    enum Type { shelves, peak, boost6, boost12, boost18, flat };

    int m_type = shelves;
    bool m_limited = false;
    int m_minimum = 0;
    int m_maximum = 0;
};
