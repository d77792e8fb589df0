#pragma once

#include "widgets/cgraphedit.h"
#include "widgets/lfowave.h"

// The wave of an LFO from the start of a note on: it waits, fades in, holds and fades out. Handles set these
// times; the controls of the wave tell the graph what else it shows.
//
// Its addresses: the times of the delay, the fade in, the hold and the fade out.
class SONORAK_WIDGETS_EXPORT CCommonLFO : public CGraphEdit {
    Q_OBJECT
    Q_PROPERTY(HANDLEMODE handleCount READ handleCount WRITE setHandleCount)

public:
    enum HANDLEMODE { k2Handle = 2, k3Handle, k4Handle }; // without a fade out, it holds for ever
    Q_ENUM(HANDLEMODE)

    explicit CCommonLFO(QWidget* parent, const char* name = nullptr) : CGraphEdit(parent, name) {}

    HANDLEMODE handleCount() const { return m_handleCount; }
    void setHandleCount(HANDLEMODE count);

    // While the LFO follows the tempo, its own speed doesn't count.
    bool tempoSyncState() const { return m_followsTempo; }
    void setTempoSyncState(bool follows) { m_followsTempo = follows; }

public slots:
    void changeWave(int wave); // with two handles one of three
    void changePhase(int phase);
    void changePlaymode(int mode); // 1: the wave runs once
    void changeInterval(int speed);
    void changeTempoSpeed(int note); // which note a cycle lasts
    void changeSpeed(bool byTempo);

    // The wave that the user draws, from values of its steps.
    void userValues(const QList<int>& values);
    void userSlope(int slope);
    void userStep(int choice);

protected:
    void UpdatePoints(PointList& points) override;
    void DrawLines(QPainter& painter, const PointList& points) override;
    void createValueText(const GraphPoint& point, QString& text) override;
    void placeValueText(const GraphPoint& point, QRect& text) const override;
    void checkHandleValue() override;
    void takeParameters() override { InitGraph(); }
    void resetToDefault(bool alternative) override;

private:
    void InitGraph();
    bool holdsForEver() const;
    QPolygonF cycle(int number) const;
    QPolygonF wave(double end) const;
    void drawWave(QPainter& painter, const PointList& points) const;

    HANDLEMODE m_handleCount = k4Handle;
    int m_wave = LfoWave::none;
    int m_phase = 0;
    bool m_runsOnce = false;
    int m_speed = 1;
    bool m_followsTempo = false;
    int m_tempoNote = 0;
    QList<int> m_userLevels = QList<int>(16);
    int m_userSlope = LfoWave::off;
    int m_userSteps = 0;
};
