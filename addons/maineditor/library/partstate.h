#pragma once

#include <QByteArray>
#include <QString>

class MainEditorIEditorExtensions;
class ZentraIMemAPI;

// What the choice of a voice or an arpeggio changes of a part: its voice with all edits, also those that a
// comparison hides, its arpeggio, its offsets, and the mark of an edited voice.
class PartState {
public:
    enum Arpeggios { OfPart, All };

    PartState() = default;
    PartState(ZentraIMemAPI& memAPI, int part, Arpeggios arpeggios);

    // Has the instrument select the voice, which may take some seconds. False when it doesn't answer.
    bool selectVoice(ZentraIMemAPI& memAPI) const;
    // Brings back everything, here and at the instrument.
    void restore(MainEditorIEditorExtensions& mainWindow) const;

    bool isVoice(int msb, int lsb, int program) const {
        return msb == m_msb && lsb == m_lsb && program == m_program;
    }

    void rename(const QString& name) { m_newName = name; }
    // What is stored now where the voice comes from; once that is another one, it counts as edited.
    QByteArray storedVoice(ZentraIMemAPI& memAPI) const;
    void markEdited() { m_edited = 1; }
    bool isEdited() const { return m_edited != 0; }

private:
    int m_part = 0;
    bool m_voiceMode = false;
    Arpeggios m_arpeggios = OfPart;
    int m_msb = 0, m_lsb = 0, m_program = 0;
    int m_knobs[2]{};
    int m_edited = 0;
    bool m_isPlaced = true, m_isMultiEdited = false, m_isOwn = false;
    QByteArray m_edits; // of the whole multi
    QString m_newName;  // of a voice that has been renamed since
    QByteArray m_voice, m_comparedVoice, m_arpeggio, m_offsets;
    QByteArray m_multi, m_comparedMulti, m_comparedArpeggio; // of a voice that is edited alone
};
