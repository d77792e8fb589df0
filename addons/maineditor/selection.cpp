#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/panels.h"
#include "addons/maineditor/treeandinfo.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/csimplenotifier.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/iclientservices.h"
#include "utilities/application.h"

#include <algorithm>

// Which part the window shows, and how it follows the console.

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

// Stores what is being typed, which belongs to the part that is left. That may wait for the instrument, and
// the window may be gone then. Answers false where one can't go on.
bool MainEditorIEditorExtensions::finishPart() {
    if (m_comparison.running() == Compare::voice) return false;
    const QPointer self(this);
    NS_Utilities::acceptTypedText();
    return self;
}

void MainEditorIEditorExtensions::partUp() {
    if (!finishPart()) return;
    if (selection() == Selection::part && !voiceMode() && currentPart() > 0)
        selectMultiPart(currentPart() - 1);
    else if (selection() == Selection::audioInput && currentAudioInput() > 0)
        selectADTessnet(currentAudioInput() - 1);
    else
        selectMultiCommon();
    focusMixer();
}

// The page of the network audio input is left out: no instrument takes what is set there.
void MainEditorIEditorExtensions::partDown() {
    if (!finishPart()) return;
    if (selection() == Selection::multiCommon) {
        if (!showsPartTab())
            selectADTessnet(0);
        else if (voiceMode())
            selectVoicePart();
        else
            selectMultiPart(0);
    } else if (selection() == Selection::part && !voiceMode() && currentPart() < 15) {
        selectMultiPart(currentPart() + 1);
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
    if (m_comparison.running() == Compare::voice || m_libraryOpen || part == currentPart() || part < 0 ||
        part > 15)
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

void MainEditorIEditorExtensions::modeChanging(bool begins) {
    if (begins) {
        if (m_updateDepth++ == 0) setUpdatesEnabled(false);
        return;
    }
    if (m_updateDepth > 0 && --m_updateDepth == 0) setUpdatesEnabled(true);
}
