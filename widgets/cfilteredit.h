#pragma once

#include "widgets/cgraphedit.h"
#include "widgets/filterresponse.h"

// The filter of an element. One handle sets its cutoff and resonance, and with filters of two cutoffs another
// one sets how far the second lies from the first.
//
// Its addresses: resonance, cutoff and distance.
class SONORAK_WIDGETS_EXPORT CFilterEdit : public CGraphEdit {
    Q_OBJECT

public:
    explicit CFilterEdit(QWidget* parent, const char* name = nullptr) : CGraphEdit(parent, name) {}

public slots:
    void setType(int type); // a FilterResponse::EFilterType

protected:
    void takeParameters() override { setType(m_type); }
    void UpdatePoints(PointList& points) override;
    void DrawLines(QPainter& painter, const PointList& points) override;

private:
    int m_type = FilterResponse::Lpf24D;
};
