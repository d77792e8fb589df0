#pragma once

#include <QList>
#include <QObject>

#include <functional>
#include <initializer_list>

class CEqCurve;
class QWidget;

// Lights the handle of a graph while the mouse is on a control that edits the same, or a dial for it is open.
// The dial that was opened last comes first, then the control that the mouse came to last.
class Spotlight final : public QObject {
public:
    struct Target {
        QWidget* control;
        int handle;
    };
    using Targets = std::initializer_list<Target>;

    // `light` gets each other handle, -1 for none.
    Spotlight(QObject* parent, Targets targets, std::function<void(int handle)> light);

    template <class Graph>
    Spotlight(Graph* graph, Targets targets)
        : Spotlight(graph, targets, [graph](int handle) { graph->setSpotlight(handle); }) {}

    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void note(QList<int>& handles, int target, bool on);

    QList<Target> m_targets;
    QList<int> m_under, m_open; // targets, the latest one last
    int m_lit = -1;
    std::function<void(int)> m_light;
};

// The same for the bands of an equaliser. A square in the band's colour stands above the first of its
// controls, also while the mouse is on the handle itself.
void lightBands(CEqCurve& curve, Spotlight::Targets targets);
