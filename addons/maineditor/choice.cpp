/*
 * Keeps what the user edits and mirrors it into the editor's state. The choosing methods change
 * the fields first, send the part to the instrument where needed, and end with tell(), which
 * writes the state and then emits changed(). Listeners therefore find both up to date.
 */
#include "addons/maineditor/choice.h"

#include "console/parameternames.h"
#include "console/zentraimemapi.h"

#include <algorithm>

void Choice::setMemAPI(ZentraIMemAPI& memAPI) {
    m_memAPI = &memAPI;
    m_part = std::clamp(memAPI.get(kPartSoloParam8::kCurrentSelectPart), 0, 15);
}

void Choice::chooseCommon() {
    // Clears the flag of the open tab alone, so the other tab still has its choice when showTab()
    // returns to it.
    m_selection = Selection::multiCommon;
    (m_partTab ? m_hasPart : m_hasAudioInput) = false;
    tell();
}

void Choice::choosePart(int part) {
    m_selection = Selection::part;
    m_hasPart = true;
    m_part = part;
    if (!m_voiceMode) sendPart();
    tell();
}

void Choice::chooseAudioInput(int audioInput) {
    m_selection = Selection::audioInput;
    m_hasAudioInput = true;
    m_audioInput = audioInput;
    tell();
}

void Choice::showTab(bool ofParts) {
    m_partTab = ofParts;
    chooseOfTab();
    tell();
}

void Choice::setVoiceMode(bool voice) {
    m_voiceMode = voice;
    if (m_partTab) chooseOfTab();
    tell();
}

void Choice::followPart(int part) {
    m_part = part;
    // In voice mode the part is just remembered; leaving that mode brings it back.
    if (!m_voiceMode) tell();
}

void Choice::chooseOfTab() {
    const bool isCommon = !(m_partTab ? m_hasPart : m_hasAudioInput);
    m_selection = isCommon ? Selection::multiCommon : m_partTab ? Selection::part : Selection::audioInput;
    if (m_selection == Selection::part && !m_voiceMode) sendPart();
}

void Choice::sendPart() {
    constexpr ParameterAddress part = kPartSoloParam8::kCurrentSelectPart;
    // Skips the write when the instrument is there already.
    if (m_memAPI->get(part) != m_part) m_memAPI->set(part, m_part);
}

// The other windows of the editor begin with what is chosen here.
void Choice::tell() {
    m_memAPI->set(kEditorState::kSelectTab, !m_partTab);
    m_memAPI->set(kEditorState::kSelectPartBar, m_hasPart);
    m_memAPI->set(kEditorState::kSelectAudioInputPartBar, m_hasAudioInput);
    m_memAPI->set(kEditorState::kSelectPart, editedPart());
    m_memAPI->set(kEditorState::kSelectAudioInputPart, m_audioInput);
    emit changed();
}
