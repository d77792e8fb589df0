/*
 * Switches a comparison on and off in the console and lets the window and the listeners of changed
 * know. toggle and end go through set, which asks the console first; only on S_OK does tell record
 * the new state and emit, between its two modeChanging calls.
 */
#include "addons/maineditor/comparison.h"

#include "addons/maineditor/mainwindow.h"
#include "console/zentraimemapi.h"

void Comparison::toggle(Compare kind) {
    // Read before the running comparison ends, since that resets m_running. With voice on,
    // toggling mixing ends voice and then starts mixing; toggling voice only ends it.
    const bool on = m_running != kind;
    if (isOn() && !set(m_running, false)) return;
    if (on) set(kind, true);
}

void Comparison::end() {
    if (isOn()) set(m_running, false);
}

// The console says whether there is anything to compare; only then the panels are told.
bool Comparison::set(Compare kind, bool on) {
    if (on) m_part = m_window.editedPart();
    CBulkEditGuard guard(m_window, true);
    ZentraIMemAPI& memAPI = *m_window.memAPI();
    const HRESULT result =
        kind == Compare::mixing ? memAPI.setMultiCompare(on) : memAPI.setVoiceCompare(m_part, on);
    if (result != S_OK) {
        guard.disarm();
        return false;
    }
    tell(kind, on);
    return true;
}

void Comparison::tell(Compare kind, bool on) {
    m_window.modeChanging(true);
    m_running = on ? kind : Compare::none;
    m_kind = kind;
    emit changed(kind, on);
    m_window.modeChanging(false);
}

void Comparison::voiceChanged(int part) {
    // A change in another part, or during a mixing comparison, leaves all as it is.
    if (m_running != Compare::voice || part != m_part) return;
    m_window.memAPI()->cancelVoiceCompare(m_part);
    tell(Compare::voice, false);
}
