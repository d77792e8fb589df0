/*
 * Lights the handle of a graph while the pointer is on a control that belongs to it or the popup
 * of its dial is open. Enter and Leave events and the popup signals all end in note, which picks
 * one handle and reports it only when it changes. lightBands applies this to an equalizer curve
 * and adds a small coloured mark.
 */
#include "addons/maineditor/spotlight.h"

#include "widgets/ceqcurve.h"
#include "widgets/cexpress.h"
#include "widgets/cpopupdial.h"

#include <QEvent>

#include <algorithm>
#include <map>

Spotlight::Spotlight(QObject* parent, Targets targets, std::function<void(int)> light)
    : QObject(parent), m_targets(targets), m_light(std::move(light)) {
    for (int target = 0; target < m_targets.size(); ++target) {
        QWidget* control = m_targets[target].control;
        control->installEventFilter(this);
        if (const auto* dial = qobject_cast<CPopupDial*>(control)) {
            connect(dial, &CPopupDial::popupOpened, this, [=, this] { note(m_open, target, true); });
            connect(dial, &CPopupDial::popupClosed, this, [=, this] { note(m_open, target, false); });
        }
    }
}

bool Spotlight::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::Enter || event->type() == QEvent::Leave) {
        const auto target = std::ranges::find(m_targets, watched, &Target::control);
        if (target != m_targets.end())
            note(m_under, int(target - m_targets.begin()), event->type() == QEvent::Enter);
    }
    return false;
}

// The newest target is last and wins, and open popups go before the pointer: with the popup of
// target 0 open, entering target 1 changes nothing until it closes. No target gives -1.
void Spotlight::note(QList<int>& targets, int target, bool on) {
    if (!on) targets.removeAll(target);
    if (on && !targets.contains(target)) targets << target;
    const QList<int>& first = m_open.isEmpty() ? m_under : m_open;
    const int handle = first.isEmpty() ? -1 : m_targets[first.last()].handle;
    if (std::exchange(m_lit, handle) != handle) m_light(handle);
}

void lightBands(CEqCurve& curve, Spotlight::Targets targets) {
    std::map<int, QPoint> corners;
    // The first control of a band places its mark: one at (40, 100) puts it at (50, 90). The
    // controls must share the curve's parent for that to fit, and later moves aren't followed.
    for (const auto& [control, band] : targets) corners.try_emplace(band, control->pos() + QPoint(10, -10));
    auto* mark = new CExpress(curve.parentWidget());
    mark->hide();
    const auto show = [=, &curve](int band) {
        const auto corner = corners.find(band);
        if (corner != corners.end()) {
            mark->setBackgroundColor(curve.bandColor(band));
            mark->setGeometry({corner->second, QSize(5, 5)});
        }
        mark->setVisible(corner != corners.end());
    };
    QObject::connect(&curve, &CEqCurve::mouseOnHandle, mark, show);
    new Spotlight(&curve, targets, [=, &curve](int band) {
        curve.setSpotlight(band);
        show(band);
    });
}
