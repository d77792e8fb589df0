#include "widgets/creverbgraph.h"

CReverbGraph::CReverbGraph(QWidget* parent) : Buffered(parent) {}

void CReverbGraph::setRoom(Room) {}

void CReverbGraph::setParameter(int, int) {}

void CReverbGraph::repaintScreenPrimitive(QPainter&) {}
