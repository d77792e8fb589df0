#pragma once

#include "widgets/cgraphedit.h"

// An envelope as a chain of points, each at a time and a level.
//
// Its addresses: pairs of a time and a level for pitch and filter; for the amplitude the first level, three
// such pairs, the release time, the sustain time and the half-damper switch.
class SONORAK_WIDGETS_EXPORT CEnvelopeEdit : public CGraphEdit {
    Q_OBJECT
    Q_PROPERTY(EnvType envelopeType READ envelopeType WRITE setEnvelopeType)

public:
    LOOK(int, alpha, setAlpha, 0) // of the area that shows the half damper

    enum EnvType { pitch, amplitude, amplitudeHalfDamper, filter, drumAmplitude };
    Q_ENUM(EnvType)

    explicit CEnvelopeEdit(QWidget* parent, const char* name = nullptr) : CGraphEdit(parent, name) {}

    EnvType envelopeType() const { return m_type; }
    // Of both amplitude envelopes of a voice, the half-damper switch chooses the one that is shown.
    void setEnvelopeType(EnvType type);

public slots:
    void setAmplituedKind(int halfDamper);

protected:
    void takeParameters() override;
    void UpdatePoints(PointList& points) override;
    void DrawLines(QPainter& painter, const PointList& points) override;
    void createValueText(const GraphPoint& point, QString& text) override;

private:
    bool isVoiceAmplitude() const { return m_type == amplitude || m_type == amplitudeHalfDamper; }
    bool hasLevelEnds() const { return m_type == pitch || m_type == filter; }
    CSimpleNotifier* halfDamper() const; // null for other envelopes
    void readyGraph();

    EnvType m_type = filter;
};
