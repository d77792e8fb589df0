#pragma once

#include <QObject>

#include <array>

class Choice;
class ZentraIMemAPI;

// Notes from the instrument light their part in the mixers, and their key if they are of the part that is
// edited. Each is put out where it was lit, whatever has been chosen since.
class NoteLamps final : public QObject {
    Q_OBJECT

public:
    explicit NoteLamps(const Choice& choice);
    ~NoteLamps() override;

    void setMemAPI(ZentraIMemAPI& memAPI);
    void setOn(bool on); // while off, no further notes light
    void putOut();

signals:
    void partChanged(int part, bool on); // 0 in voice mode
    void keyOn(int channel, int note, int velocity);
    void keyOff(int channel, int note, int velocity);
    void allOff();

private:
    using Receive = void (NoteLamps::*)(int channel, int note, int velocity);
    template <Receive receive>
    static void post(QObject* lamps, int channel, int note, int velocity);

    void noteOn(int channel, int note, int velocity);
    void noteOff(int channel, int note, int velocity);

    const Choice& m_choice;
    ZentraIMemAPI* m_memAPI = nullptr;
    bool m_voiceMode = false;
    std::array<int, 16> m_partChannels;
    int m_voiceChannel = -1;
    std::array<int, 128> m_noteChannels;
};
