#pragma once

#include <QObject>

class ZentraIMemAPI;

// What the trees and mixers show.
enum class Selection { multiCommon, part, audioInput, nothing };

// What the user has chosen to edit: a part, an audio input, or what all parts have in common. Mixers, trees,
// keyboard and information follow it by themselves.
//
// There is a tab for the parts, or the single voice, and one for the audio inputs; each keeps its choice.
// What chooses tells it, also where it was chosen already.
class Choice final : public QObject {
    Q_OBJECT

public:
    // Begins with the part that the instrument has chosen.
    void setMemAPI(ZentraIMemAPI& memAPI);

    Selection selection() const { return m_selection; }
    bool showsPartTab() const { return m_partTab; }
    bool voiceMode() const { return m_voiceMode; }
    int part() const { return m_part; } // of the multi, also in voice mode
    int editedPart() const { return m_voiceMode ? 0 : m_part; }
    int audioInput() const { return m_audioInput; }
    // Whether the tabs have something else than the common row.
    bool hasPart() const { return m_hasPart; }
    bool hasAudioInput() const { return m_hasAudioInput; }

    void chooseCommon();
    void choosePart(int part);
    void chooseAudioInput(int audioInput);
    void showTab(bool ofParts);
    void setVoiceMode(bool voice);
    // The instrument has gone to another part. Whether a part is chosen here doesn't change.
    void followPart(int part);
    void sendPart(); // makes the instrument go to the part

signals:
    void changed();

private:
    void chooseOfTab();
    void tell();

    ZentraIMemAPI* m_memAPI = nullptr;
    Selection m_selection = Selection::nothing;
    bool m_partTab = true;
    bool m_hasPart = true;
    bool m_hasAudioInput = true;
    bool m_voiceMode = false;
    int m_part = 0;
    int m_audioInput = 0;
};
