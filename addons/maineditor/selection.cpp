#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/panels.h"
#include "addons/maineditor/treeandinfo.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/csimplenotifier.h"
#include "host/memapi/iclientservices.h"

#include <algorithm>

// Which part the window shows, and how it follows the console.

namespace {

constexpr int lowestNote = 21, highestNote = 108, allChannels = 16;

} // namespace

void MainEditorIEditorExtensions::setCurrentSelectPart(int part) {
    if (m_memAPI->get(kPartSoloParam8::kCurrentSelectPart) != part)
        m_memAPI->set(kPartSoloParam8::kCurrentSelectPart, part);
}

// What every selection ends with.
void MainEditorIEditorExtensions::selected(Selection selection) {
    m_selection = selection;
    m_copyFocus = CopyFocus::mixer;
    updateMenuEnable();
}

// Wave, arpeggio and multi libraries belong to what was selected before.
void MainEditorIEditorExtensions::closeOtherLibrary() {
    if (Library* library = openedLibrary(); library && !libraryFollowSuppressed) library->externalClose();
}

void MainEditorIEditorExtensions::bindVoiceNotifiers() {
    for (CSimpleNotifier* notifier : m_voiceNotifiers)
        if (notifier) m_memAPI->assignProxyPart(notifier, editedPart());
}

void MainEditorIEditorExtensions::selectMultiCommon(bool force) {
    if (!force && m_selection == Selection::multiCommon) return;
    selected(Selection::multiCommon);
    (m_partTab ? m_partTabHasPart : m_audioTabHasPart) = false;
    forMixers(m_partTab ? (m_voiceMode ? voiceMixer : partMixer) : audioMixer,
              [](Mixer& mixer) { mixer.setMultiCommon(); });
    m_memAPI->set(m_partTab ? kEditorState::kSelectPartBar : kEditorState::kSelectAudioInputPartBar, 0);
    m_tree->setMultiCommon();
    closeOtherLibrary();
}

// The instrument hears of it first: once a library has closed, the window follows the instrument again.
void MainEditorIEditorExtensions::selectMultiPart(int part, bool force, bool silentLibrary) {
    const bool acts = !m_voiceMode && (m_selection != Selection::part || part != m_part);
    if (part < 0 || part > 15) return;
    if (force || acts) m_part = part;
    setCurrentSelectPart(m_part);
    if (!force && !acts) return;
    m_partTabHasPart = true;
    selected(Selection::part);
    showSelectedPart();
    m_memAPI->set(kEditorState::kSelectPartBar, 1);
    if (Library* library = openedLibrary()) {
        if (m_libraryKind == LibraryKind::voice)
            library->followPart(part, silentLibrary);
        else
            closeOtherLibrary();
    }
}

void MainEditorIEditorExtensions::showSelectedPart() {
    if (m_selection == Selection::part) {
        forMixers(m_voiceMode ? voiceMixer : partMixer,
                  [this](Mixer& mixer) { mixer.setPart(editedPart()); });
        m_tree->setPart(editedPart());
    }
    m_keyboard->setPart(editedPart());
    bindVoiceNotifiers();
    m_information.controlsBoundAnew();
    m_memAPI->set(kEditorState::kSelectPart, editedPart());
}

void MainEditorIEditorExtensions::selectVoicePart(bool force) {
    if (!force && (!m_voiceMode || m_selection == Selection::part)) return;
    m_partTabHasPart = true;
    selected(Selection::part);
    forMixers(voiceMixer, [](Mixer& mixer) { mixer.setPart(0); });
    m_tree->setPart(0);
    m_memAPI->set(kEditorState::kSelectPartBar, 1);
    if (m_libraryKind != LibraryKind::voice) closeOtherLibrary();
}

void MainEditorIEditorExtensions::selectADTessnet(int audioInput, bool force) {
    if (!force && m_selection == Selection::audioInput && audioInput == m_audioInput) return;
    m_audioInput = audioInput;
    m_audioTabHasPart = true;
    selected(Selection::audioInput);
    forMixers(audioMixer, [=](Mixer& mixer) { mixer.setPart(audioInput); });
    m_tree->setADTessnet(audioInput);
    m_memAPI->set(kEditorState::kSelectAudioInputPartBar, 1);
    m_memAPI->set(kEditorState::kSelectAudioInputPart, audioInput);
}

void MainEditorIEditorExtensions::selectVoice(int part, int bank, int number) {
    Library* library = openedLibrary();
    if (!library || m_libraryKind != LibraryKind::voice) return;
    selectMultiPart(part, false, true);
    library->voiceChange(bank, number);
}

void MainEditorIEditorExtensions::selectPartTab(bool force) {
    if (!force && m_partTab) return;
    modeChanging(true);
    const bool hadPart = m_partTabHasPart;
    m_partTab = true;
    arrange();
    if (!hadPart)
        selectMultiCommon(true);
    else if (m_voiceMode)
        selectVoicePart(true);
    else
        selectMultiPart(m_part, true);
    m_memAPI->set(kEditorState::kSelectTab, 0);
    modeChanging(false);
}

void MainEditorIEditorExtensions::selectADTessnetTab(bool force) {
    if (!force && !m_partTab) return;
    modeChanging(true);
    m_partTab = false;
    closeOtherLibrary();
    arrange();
    if (m_audioTabHasPart)
        selectADTessnet(m_audioInput, true);
    else
        selectMultiCommon(true);
    m_memAPI->set(kEditorState::kSelectTab, 1);
    modeChanging(false);
}

void MainEditorIEditorExtensions::partUp() {
    if (m_comparing == Compare::voice) return;
    if (m_selection == Selection::part) {
        if (m_voiceMode || m_part == 0)
            selectMultiCommon();
        else
            selectMultiPart(m_part - 1);
    } else if (m_selection == Selection::audioInput) {
        if (m_audioInput == 0)
            selectMultiCommon();
        else
            selectADTessnet(m_audioInput - 1);
    }
    shownPair().narrow->isHidden() ? shownPair().wide->setFocusSelect()
                                   : shownPair().narrow->setFocusSelect();
}

void MainEditorIEditorExtensions::partDown() {
    if (m_comparing == Compare::voice) return;
    if (m_selection == Selection::multiCommon) {
        if (!m_partTab)
            selectADTessnet(0);
        else if (m_voiceMode)
            selectVoicePart();
        else
            selectMultiPart(0);
    } else if (m_selection == Selection::part && !m_voiceMode && m_part < 15) {
        selectMultiPart(m_part + 1);
    } else if (m_selection == Selection::audioInput && m_audioInput == 0) {
        selectADTessnet(1);
    }
    shownPair().narrow->isHidden() ? shownPair().wide->setFocusSelect()
                                   : shownPair().narrow->setFocusSelect();
}

// Following the console

void MainEditorIEditorExtensions::updateMode() {
    if (!m_mode || m_voiceMode == (m_mode->value() == 0)) return;
    modeChanging(true);
    allNoteOff();
    m_voiceMode = !m_voiceMode;
    forMixers(audioMixer, [this](Mixer& mixer) { mixer.voiceMode(m_voiceMode); });
    m_tree->voiceMode(m_voiceMode);
    m_keyboard->voiceMode(m_voiceMode);
    if (m_partTab) selectPartTab(true);
    showSelectedPart();
    closeOtherLibrary();
    updateMenuEnable();
    modeChanging(false);
}

void MainEditorIEditorExtensions::updateOnline() {
    if (!m_online) return;
    if (!isOnline()) {
        m_instrumentCompares = m_instrumentAuditions = false;
        updateLockOverlay();
    }
    updateMenuEnable();
}

// Another window in front may be choosing parts of its own.
void MainEditorIEditorExtensions::updateSelectPart() {
    const int part = m_memAPI->get(kPartSoloParam8::kCurrentSelectPart);
    if (m_comparing == Compare::voice || m_libraryOpen || part == m_part || part < 0 || part > 15) return;
    QWidget* workspace = nullptr;
    if (services()) services()->mainEditorWindow(&workspace);
    if (workspace)
        for (QWidget* other : workspace->findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
            if (other != this && !other->isHidden() && dynamic_cast<IEditorExtensions*>(other)) return;
    m_part = part;
    if (!m_voiceMode) showSelectedPart();
}

void MainEditorIEditorExtensions::updateVoiceType() {
    if (!m_voiceNotifiers[0]) return;
    m_drumVoice = m_voiceNotifiers[0]->value() != 0;
    updateMenuEnable();
}

// Repaints once after a change of many things.
void MainEditorIEditorExtensions::modeChanging(bool begins) {
    if (begins) {
        if (m_updateDepth++ == 0) setUpdatesEnabled(false);
        return;
    }
    if (m_updateDepth > 0 && --m_updateDepth == 0) setUpdatesEnabled(true);
}

// Notes come on the console's receive thread.

namespace {

void post(QObject* window, void (MainEditorIEditorExtensions::*receive)(int, int, int), int channel, int note,
          int velocity) {
    QMetaObject::invokeMethod(
        window,
        [=] { (static_cast<MainEditorIEditorExtensions*>(window)->*receive)(channel, note, velocity); },
        Qt::QueuedConnection);
}

} // namespace

void MainEditorIEditorExtensions::watchNotesOff() {
    m_memAPI->setNoteInputCallback(
        [](QObject* window, int channel, int note, int velocity) {
            post(window, &MainEditorIEditorExtensions::noteOffReceive, channel, note, velocity);
        },
        this);
}

void MainEditorIEditorExtensions::setNoteMonitor(bool on) {
    if (!m_memAPI) return;
    if (!on) return void(m_memAPI->clearNoteMonitorCallback());
    m_memAPI->setNoteMonitorCallback(
        [](QObject* window, int channel, int note, int velocity) {
            post(window, &MainEditorIEditorExtensions::noteOnReceive, channel, note, velocity);
        },
        this);
}

void MainEditorIEditorExtensions::noteOnReceive(int channel, int note, int velocity) {
    if (velocity == 0) return noteOffReceive(channel, note, 0);
    if (note < lowestNote || note > highestNote) return;
    if (m_voiceMode) {
        const int own = m_memAPI->get(kSystemParam8::kBasicReceiveChannel);
        if (own != channel && own != allChannels) return;
        m_voiceChannel = m_noteChannels[note] = channel;
        forMixers(voiceMixer, [](Mixer& mixer) { mixer.updateNoteOn(0, true); });
        m_keyboard->receiveNoteOn(channel, note, velocity);
        return;
    }
    for (int part = 0; part < 16; ++part) {
        if (m_memAPI->get(kMultiPartParam8::kReceiveChannel.at(part)) != channel) continue;
        m_partChannels[part] = channel;
        forMixers(partMixer, [=](Mixer& mixer) { mixer.updateNoteOn(part, true); });
        if (part != m_part) continue;
        m_noteChannels[note] = channel;
        m_keyboard->receiveNoteOn(channel, note, velocity);
    }
}

void MainEditorIEditorExtensions::noteOffReceive(int channel, int note, int velocity) {
    if (note < lowestNote || note > highestNote) return;
    if (m_voiceMode && channel == m_voiceChannel)
        forMixers(voiceMixer, [](Mixer& mixer) { mixer.updateNoteOn(0, false); });
    for (int part = 0; part < 16 && !m_voiceMode; ++part)
        if (m_partChannels[part] == channel)
            forMixers(partMixer, [=](Mixer& mixer) { mixer.updateNoteOn(part, false); });
    if (std::exchange(m_noteChannels[note], m_noteChannels[note] == channel ? -1 : m_noteChannels[note]) ==
        channel)
        m_keyboard->receiveNoteOff(channel, note, velocity);
}

void MainEditorIEditorExtensions::allNoteOff() {
    forMixers(voiceMixer, [](Mixer& mixer) { mixer.noteStatusClear(0); });
    for (int part = 0; part < 16; ++part)
        forMixers(partMixer, [=](Mixer& mixer) { mixer.noteStatusClear(part); });
    m_partChannels.fill(-1);
    m_noteChannels.fill(-1);
    m_voiceChannel = -1;
    m_keyboard->allNoteOff();
}
