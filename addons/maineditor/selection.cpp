#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/panels.h"
#include "addons/maineditor/treeandinfo.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/csimplenotifier.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/iclientservices.h"

#include <algorithm>

// Which part the window shows, and how it follows the console.

namespace {

constexpr int lowestNote = 21, highestNote = 108, allChannels = 16;

} // namespace

// Before mixers and trees, which find the window arranged.
void MainEditorIEditorExtensions::followChoice() {
    const MixerPlace shown = !showsPartTab() ? audioMixer : voiceMode() ? voiceMixer : partMixer;
    if (std::exchange(m_shownMixer, shown) != shown) arrange();
    for (CSimpleNotifier* notifier : m_voiceNotifiers)
        if (notifier) m_memAPI->assignProxyPart(notifier, editedPart());
    updateMenuEnable();
}

// Wave, arpeggio and multi libraries belong to what was selected before.
void MainEditorIEditorExtensions::closeOtherLibrary() {
    if (Library* library = openedLibrary()) library->externalClose();
}

void MainEditorIEditorExtensions::selectMultiCommon() {
    if (selection() == Selection::multiCommon) return;
    m_copyFocus = CopyFocus::mixer;
    m_choice.chooseCommon();
    closeOtherLibrary();
}

// The instrument always hears of it: once a library has closed, the window follows the instrument again.
void MainEditorIEditorExtensions::selectMultiPart(int part, bool silentLibrary) {
    if (part < 0 || part > 15) return;
    const bool acts = !voiceMode() && (selection() != Selection::part || part != currentPart());
    if (!acts) return m_choice.sendPart();
    m_copyFocus = CopyFocus::mixer;
    m_choice.choosePart(part);
    Library* library = openedLibrary();
    if (library && m_libraryKind == LibraryKind::voice)
        library->followPart(part, silentLibrary);
    else
        closeOtherLibrary();
}

void MainEditorIEditorExtensions::selectVoicePart() {
    if (!voiceMode() || selection() == Selection::part) return;
    m_copyFocus = CopyFocus::mixer;
    m_choice.choosePart(currentPart());
    if (m_libraryKind != LibraryKind::voice) closeOtherLibrary();
}

void MainEditorIEditorExtensions::selectADTessnet(int audioInput) {
    if (selection() == Selection::audioInput && audioInput == currentAudioInput()) return;
    m_copyFocus = CopyFocus::mixer;
    m_choice.chooseAudioInput(audioInput);
}

void MainEditorIEditorExtensions::selectVoice(int part, int bank, int number) {
    Library* library = openedLibrary();
    if (!library || m_libraryKind != LibraryKind::voice) return;
    selectMultiPart(part, true);
    library->voiceChange(bank, number);
}

void MainEditorIEditorExtensions::selectTab(bool ofParts) {
    if (ofParts == showsPartTab()) return;
    modeChanging(true);
    if (!ofParts) closeOtherLibrary();
    m_copyFocus = CopyFocus::mixer;
    m_choice.showTab(ofParts);
    modeChanging(false);
}

void MainEditorIEditorExtensions::partUp() {
    if (m_comparing == Compare::voice) return;
    if (selection() == Selection::part && !voiceMode() && currentPart() > 0)
        selectMultiPart(currentPart() - 1);
    else if (selection() == Selection::audioInput && currentAudioInput() > 0)
        selectADTessnet(currentAudioInput() - 1);
    else
        selectMultiCommon();
    focusMixer();
}

void MainEditorIEditorExtensions::partDown() {
    if (m_comparing == Compare::voice) return;
    if (selection() == Selection::multiCommon) {
        if (!showsPartTab())
            selectADTessnet(0);
        else if (voiceMode())
            selectVoicePart();
        else
            selectMultiPart(0);
    } else if (selection() == Selection::part && !voiceMode() && currentPart() < 15) {
        selectMultiPart(currentPart() + 1);
    } else if (selection() == Selection::audioInput && currentAudioInput() == 0) {
        selectADTessnet(1);
    }
    focusMixer();
}

void MainEditorIEditorExtensions::focusMixer() {
    (shownPair().narrow->isHidden() ? shownPair().wide : shownPair().narrow)->setFocusSelect();
}

// Following the console

void MainEditorIEditorExtensions::updateMode() {
    if (!m_mode || voiceMode() == (m_mode->value() == EditorMode::Voice)) return;
    modeChanging(true);
    allNoteOff();
    if (showsPartTab()) m_copyFocus = CopyFocus::mixer;
    m_choice.setVoiceMode(!voiceMode());
    closeOtherLibrary();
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
    if (m_comparing == Compare::voice || m_libraryOpen || part == currentPart() || part < 0 || part > 15)
        return;
    QWidget* workspace = nullptr;
    if (services()) services()->mainEditorWindow(&workspace);
    if (workspace)
        for (QWidget* other : workspace->findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
            if (other != this && !other->isHidden() && dynamic_cast<IEditorExtensions*>(other)) return;
    m_choice.followPart(part);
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
    if (voiceMode()) {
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
        if (part != currentPart()) continue;
        m_noteChannels[note] = channel;
        m_keyboard->receiveNoteOn(channel, note, velocity);
    }
}

void MainEditorIEditorExtensions::noteOffReceive(int channel, int note, int velocity) {
    if (note < lowestNote || note > highestNote) return;
    if (voiceMode() && channel == m_voiceChannel)
        forMixers(voiceMixer, [](Mixer& mixer) { mixer.updateNoteOn(0, false); });
    for (int part = 0; part < 16 && !voiceMode(); ++part)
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
