/*
 * Decides what the main window shows of mixers, editor area and library, and moves them into
 * place. Two flags, m_expanded and m_libraryOpen, hold the state, and arrange() turns them into
 * places and visibility. screenShift() changes a flag and arranges at once, while screenSlide()
 * changes it when a movement starts; timerEvent() then moves pictures of the widgets until
 * endSlide() brings the real ones back. A library comes through openLibrary() and goes through
 * removeLibrary(), and m_libraryKind must name it until then.
 */
#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/filters.h"
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/panels.h"
#include "addons/maineditor/places.h"
#include "addons/maineditor/treeandinfo.h"
#include "utilities/application.h"
#include "widgets/conoffbutton.h"

#include <QLabel>
#include <QTimerEvent>

#include <algorithm>

// What of the window is seen, and how it changes before the user's eyes.

namespace {

constexpr int expandedX = 296, besideLibraryX = 499, restingX = 811; // of the editor area
constexpr QPoint libraryPlace(499, 3), editorPlace(203, 0);
// The distance follows the clock, not the number of ticks: from 811 to 296 are 515 pixels, about
// 258 ms, however late the ticks come.
constexpr int slideTick = 10, pixelsPerMillisecond = 2;
constexpr int gap = 6; // between the mixer and what moves over it

} // namespace

int MainEditorIEditorExtensions::editorX() const {
    return m_expanded ? expandedX : restingX;
}

// Shows what belongs to tab, mode, expansion and library.
void MainEditorIEditorExtensions::arrange() {
    // Each mixer pair has a narrow form for beside the editor and a wide one for the mix mode; one
    // mixer stays visible.
    const MixerPair& shown = shownPair();
    forAllMixers([&](Mixer& mixer) {
        if (&mixer != (m_expanded ? shown.narrow : shown.wide)) mixer.hide();
    });
    shown.wide->stretch(!m_libraryOpen);
    (m_expanded ? shown.narrow : shown.wide)->show();
    for (QLabel* snapshot : m_snapshots) snapshot->hide();

    m_editorArea->move(editorX(), m_editorArea->y());
    // With a library over the mix mode the area would lie beneath it, so it goes; the editor
    // inside needs the expanded mode and no library.
    m_editorArea->setVisible(m_expanded || !m_libraryOpen);
    if (m_editor) m_editor->setVisible(m_expanded && !m_libraryOpen);
    if (Library* library = openedLibrary()) {
        library->move(libraryPlace);
        library->show();
        library->raise();
    }
}

void MainEditorIEditorExtensions::describeSlideButton() {
    m_information.setText(m_tree->slideButton(),
                          "Edit Mode Switch\n  " +
                              QString(m_expanded ? "Part Edit Mode\n  " : "Mix Edit Mode\n  ") +
                              kCtrlKeyName + (m_expanded ? "+Right" : "+Left"));
}

// The change without movement. A slide under way is finished first, so that its flags and pictures
// don't get mixed up with the new state; where nothing is left to change, endSlide() has already
// arranged the window.
void MainEditorIEditorExtensions::screenShift(bool on, Area area) {
    const bool slides = m_slide.area != Area::elsewhere;
    if (slides) endSlide();
    if (area == Area::editor && on != m_expanded) {
        m_expanded = on;
        m_tree->slideButton()->setChecked(on);
        describeSlideButton();
    } else if (area == Area::library && on != m_libraryOpen) {
        m_libraryOpen = on;
        if (!on) removeLibrary();
    } else {
        return;
    }
    arrange();
    updateMenuEnable();
    setFocus();
}

void MainEditorIEditorExtensions::screenSlide(bool on, Area area) {
    // During a slide a new wish is dropped, except that to close the library: endSlide() makes up
    // for it. So a library that is decided upon while still coming in does go away.
    if (m_slide.area != Area::elsewhere) {
        m_slide.closesLibrary |= !on && area == Area::library;
        return;
    }
    if (area == Area::editor) {
        // The wave and arpeggio libraries work for the open screen, so the mode can't change under
        // them. The button is set back to the mode in force, whatever a click has made of it.
        const bool belongsToScreen =
            m_libraryOpen && (m_libraryKind == LibraryKind::wave || m_libraryKind == LibraryKind::arpeggio);
        if (on == m_expanded || belongsToScreen) {
            m_tree->slideButton()->setChecked(m_expanded);
            return;
        }
        // Before the flag changes: startSlide() takes its pictures from the old state.
        startSlide(on, area);
        m_expanded = on;
        m_tree->slideButton()->setChecked(on);
        describeSlideButton();
    } else if (area == Area::library && on != m_libraryOpen) {
        startSlide(on, area);
        m_libraryOpen = on;
    }
    updateMenuEnable();
}

// A picture of a widget in its place; the widget itself is hidden.
QLabel& MainEditorIEditorExtensions::snapshot(std::size_t index, QWidget& widget) {
    // Index 0 is the mixer, 1 the editor area, 2 the library. Each picture is raised as it is
    // made, so a later one lies above the earlier ones.
    QLabel& label = *m_snapshots[index];
    label.setPixmap(widget.grab());
    label.setGeometry(widget.geometry());
    widget.hide();
    label.show();
    label.raise();
    return label;
}

// The mixer lies still and is covered; editor area or library move over it.
void MainEditorIEditorExtensions::startSlide(bool on, Area area) {
    Mixer& mixer = *shownPair().wide;
    // Over the expanded editor a library leaves the narrow mixer as it is; slideTo() doesn't trim
    // its picture then.
    const bool narrow = m_expanded && area == Area::library;
    if (!narrow) {
        mixer.stretch(!m_libraryOpen && !(area == Area::library && !on));
        shownPair().narrow->hide();
    }
    snapshot(0, narrow ? *shownPair().narrow : mixer);
    m_slide.area = area;
    m_slide.on = on;
    m_slide.closesLibrary = false;
    if (area == Area::editor) {
        // Outside the expanded mode the editor is hidden and would be missing from the picture of
        // its area.
        if (m_editor) m_editor->setVisible(true);
        snapshot(1, *m_editorArea);
    } else {
        if (!on) snapshot(1, *m_editorArea);
        if (Library* library = m_libraries[static_cast<std::size_t>(m_libraryKind)]) {
            library->move(libraryPlace);
            snapshot(2, *library);
        }
    }
    m_slide.time.start();
    m_slide.timer.start(slideTick, Qt::PreciseTimer, this);
    slideTo(on ? (area == Area::editor ? restingX : width())
               : (area == Area::editor ? expandedX : libraryPlace.x()));
}

void MainEditorIEditorExtensions::slideTo(int x) {
    QLabel& moving = *m_snapshots[m_slide.area == Area::editor ? 1 : 2];
    moving.move(x, moving.y());
    // The mixer's picture ends 6 pixels before what moves: with x at 499 it is 493 wide.
    if (m_slide.area == Area::editor || !m_expanded) {
        QLabel& mixer = *m_snapshots[0];
        mixer.resize(std::max(0, x - gap), mixer.height());
    }
}

void MainEditorIEditorExtensions::endSlide() {
    m_slide.timer.stop();
    // The slide is cleared first, as screenSlide() below would otherwise take it for one still
    // running and only note the wish again.
    const Slide ended = std::exchange(m_slide, {});
    // A closing library was kept for its picture; only now is it told that it is closed.
    if (ended.area == Area::library && !ended.on) removeLibrary();
    if (ended.area == Area::library && ended.on) markLibrary(false);
    arrange();
    // What has come takes the keys, and an open library keeps them.
    if (!ended.on) (m_libraryOpen ? static_cast<QWidget*>(openedLibrary()) : this)->setFocus();
    updateMenuEnable();
    if (ended.closesLibrary) screenSlide(false, Area::library);
}

void MainEditorIEditorExtensions::timerEvent(QTimerEvent* event) {
    if (event->timerId() == m_slide.timer.timerId()) {
        const int low = m_slide.area == Area::editor ? expandedX : libraryPlace.x();
        const int high = m_slide.area == Area::editor ? (m_libraryOpen ? besideLibraryX : restingX) : width();
        // After 100 ms the way is 200: an opening editor stands at max(296, 811 - 200) = 611, a
        // closing one at min(811, 296 + 200) = 496.
        const int way = static_cast<int>(m_slide.time.elapsed()) * pixelsPerMillisecond;
        const int x = m_slide.on ? std::max(low, high - way) : std::min(high, low + way);
        slideTo(x);
        if (x == (m_slide.on ? low : high)) endSlide();
    } else {
        QFrame::timerEvent(event);
    }
}

void MainEditorIEditorExtensions::editMode() {
    screenSlide(true);
}

void MainEditorIEditorExtensions::mixerMode() {
    screenSlide(false);
}

bool MainEditorIEditorExtensions::canSwitchToMixerMode() const {
    return m_expanded &&
           !(m_libraryOpen && (m_libraryKind == LibraryKind::wave || m_libraryKind == LibraryKind::arpeggio));
}

void MainEditorIEditorExtensions::edit(CEditor* screen) {
    if (screen == m_editor) return;
    if (m_editor) {
        // Asked while the old editor still exists, since the information may be about one of its
        // controls.
        if (m_information.isShownWithin(*m_editor)) m_information.hideInfo();
        m_editor->hide();
        // A kept editor only loses its parent and can be shown again; another one is deleted here.
        m_editor->isKept() ? m_editor->setParent(nullptr) : delete m_editor.data();
    }
    m_editor = screen;
    if (!m_editor) return;
    m_editor->setParent(m_editorArea);
    m_editor->move(editorPlace);
    m_editor->lower();
    // Needed even for an editor that was visible before, because setParent() hides a widget.
    m_editor->setVisible(m_expanded && !m_libraryOpen);
    m_editor->restartUpdate();
}

Area MainEditorIEditorExtensions::areaAt(const QPoint& global) const {
    const auto holds = [&](const QWidget* widget) {
        return widget && widget->isVisible() && widget->rect().contains(widget->mapFromGlobal(global));
    };
    // From the top down, as the areas overlap: the library lies over everything, and the tree is
    // asked before the editor.
    if (holds(openedLibrary())) return Area::library;
    for (const MixerPair& pair : m_mixers)
        if (holds(pair.narrow) || holds(pair.wide)) {
            // The editor area may lie over the mixer.
            if (!holds(m_editorArea)) return Area::mixer;
        }
    if (holds(m_keyboard)) return Area::keyboard;
    if (!holds(m_editorArea)) return Area::elsewhere;
    if (holds(m_tree)) return Area::tree;
    return holds(m_editor) ? Area::editor : Area::elsewhere;
}

// Libraries

void MainEditorIEditorExtensions::markLibrary(bool open) {
    // Relies on kind, part and item as openLibrary() has set them, so these must be in place
    // before the first call.
    switch (m_libraryKind) {
    case LibraryKind::voice:
        forMixers(voiceMode() ? voiceMixer : partMixer,
                  [=, this](Mixer& mixer) { mixer.voiceLibraryOpen(m_libraryPart, open); });
        break;
    case LibraryKind::multi:
        forMixers(partMixer, [=](Mixer& mixer) { mixer.multiLibraryOpen(open); });
        break;
    case LibraryKind::arpeggio:
        m_tree->arpeggioLibraryOpen(open);
        break;
    case LibraryKind::wave:
        m_tree->waveLibraryOpen(open, open ? m_libraryItem : -1);
        break;
    }
}

Library* MainEditorIEditorExtensions::openedLibrary() const {
    // Null as soon as closing begins, although the library itself still waits for removeLibrary().
    return m_libraryOpen ? m_libraries[static_cast<std::size_t>(m_libraryKind)].data() : nullptr;
}

// A library is made once; closed, it waits for the next time.
void MainEditorIEditorExtensions::openLibrary(LibraryKind kind, int item) {
    if (m_libraryOpen && kind == m_libraryKind) openedLibrary()->setFocus(); // it shows the chosen part now
    if (m_libraryOpen || isComparing() || !m_memAPI) return;
    if (kind == LibraryKind::multi ? !isOnline() : selection() != Selection::part) return;
    // A closing library must be removed before m_libraryKind changes, or removeLibrary() would
    // close the new one in its place.
    if (m_slide.area != Area::elsewhere) endSlide(); // an earlier wish is done at once
    NS_Utilities::acceptTypedText();                 // before the library takes down what CANCEL brings back

    QPointer<Library>& library = m_libraries[static_cast<std::size_t>(kind)];
    const bool isNew = !library;
    if (isNew) {
        if (!hasEnoughGuiHandles()) return;
        library = makeLibrary(kind, *this);
        if (!library) return;
        library->hide();
        library->setMemAPI(m_memAPI);
    }
    m_libraryKind = kind;
    m_libraryItem = item;
    m_libraryPart = editedPart();
    markLibrary(true);
    library->open(m_libraryPart, item);
    // Only a new library needs its list mode back; one that has waited still has its buttons as
    // they were. Mode 0 means that there is nothing to restore.
    if (const int mode = m_listModes[static_cast<std::size_t>(kind)]; isNew && mode)
        library->restoreListMode(mode);
    screenSlide(true, Area::library);
}

void MainEditorIEditorExtensions::removeLibrary() {
    markLibrary(false);
    // Still found by kind, since openedLibrary() gives null once the flag is down.
    Library* library = m_libraries[static_cast<std::size_t>(m_libraryKind)];
    if (!library) return;
    m_listModes[static_cast<std::size_t>(m_libraryKind)] = library->listMode();
    library->hide();
    library->closed();
    updateSelectPart();
}

void MainEditorIEditorExtensions::cancelLibrary() {
    // Without a slide and without a decision, so the library finds itself still open in closed()
    // and abandons what was tried.
    if (m_libraryOpen) screenShift(false, Area::library);
}

void MainEditorIEditorExtensions::cancel() {
    cancelCompare();
    if (Library* library = openedLibrary()) library->cancel();
}
