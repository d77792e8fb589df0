#pragma once

#include "widgets/buffered.h"
#include "widgets/reverbresponse.h"

#include <QWidget>

// How a reverb dies away in its first four seconds, as dots in a grid.
class SONORAK_WIDGETS_EXPORT CReverbGraph : public Buffered<QWidget> {
    Q_OBJECT

public:
    using Room = ReverbRoom;
    using enum ReverbRoom;

    explicit CReverbGraph(QWidget* parent);

    // A room begins with the values of its preset.
    void setRoom(Room room);

    void repaintScreenPrimitive(QPainter& painter) override;

public slots:
    // One of the effect's parameters, by its slot. Only reverb time, initial delay, room size and decay
    // change the graph.
    void setParameter(int slot, int value);

private:
    Room m_room = hall;
    ReverbSettings m_settings = presetOf(hall);
};
