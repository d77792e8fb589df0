#pragma once

#include <QByteArray>
#include <QObject>
#include <QTimer>

#include <atomic>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <vector>

class Reply;
class ZentraIMemAPI;

// Where a voice is stored, and what the editor had there before.
struct StoredPlace {
    int bank = 0, program = 0;
    QByteArray before;
    bool isStarNew = false;
};
using StoredPlaces = std::vector<StoredPlace>;

// What the console transfers by itself while the editor is online, as soon as nobody else transfers programs:
// a look at voices that are stored in the instrument, those that were stored in the editor, and the edited
// program.
class CSynchronousBulkSender final : public QObject {
public:
    struct SeenVoice {
        QByteArray name;
        bool isSame;     // as the editor has there now
        bool isExpected; // as it had there before, or none
    };
    using Seen = std::optional<std::vector<SeenVoice>>; // none without an answer

    // Tells `sent` when all voices are sent, or can't be.
    CSynchronousBulkSender(ZentraIMemAPI& memAPI, Reply& sent);

    // On every thread.

    void enqueue(StoredPlace place);
    void clear(); // they stay in the editor
    StoredPlaces waitingPlaces();
    // The mark of a voice as a favourite goes with it. False when none waits there.
    bool takeStar(int bank, int program);
    // The voices that the edited multi has of its own, after it was stored in the instrument. Nobody has to
    // allow that. They stay once another multi is chosen there, which would get them.
    void sendVoicesOfMulti();
    void leaveVoicesOfMulti();
    // Voices that hadn't gone there yet are the user's own, before he is asked what goes where.
    void instrumentReturns();
    // A voice was chosen, at either end, of which the instrument may have another one. If so, the other end
    // gets the whole program: a part takes values from its voice, and a multi that comes loads the stored
    // voices of all its parts.
    void voiceChosen(int bank, int program, bool atInstrument);
    // The player has chosen another program while the edited one was on its way, which goes once more. An
    // instrument that doesn't stay with it then, either, isn't in step.
    void repeatProgram();
    bool isSendingProgram() const { return m_task == Task::Program; }
    bool isProgramDue() const { return m_dueMode.load().has_value(); }
    bool isLooking() const { return m_task == Task::Look; }

    // The rest is for the GUI thread.

    // Hears what the instrument has in these places.
    void look(StoredPlaces places, std::function<void(const Seen&)> then);
    // The edited program takes the place of what the instrument has. Windows that are covered for it get free
    // when it is there, or can't go.
    void sendProgram();
    // Starts what is due, if the instrument is free.
    void proceed();

private:
    enum class Task { None, Look, Voices, Program };
    struct Look {
        StoredPlaces places;
        std::function<void(const Seen&)> then;
    };

    StoredPlaces takePlaces();
    StoredPlaces takeVoicesOfMulti();
    void keep(const StoredPlaces& places);
    void sendStars(const StoredPlaces& places);
    void lookAtChosen();
    Seen seenIn(const StoredPlaces& places);
    void tellVoiceSelection();
    void giveUp();
    Task nextTask();
    void start(Task task);
    void bulkEnded(bool ok);
    void finish(bool ok);

    ZentraIMemAPI& m_memAPI;
    Reply& m_sent;
    std::atomic<Task> m_task = Task::None;
    bool m_hasEnded = false; // and the instrument isn't quiet yet

    std::deque<Look> m_looks;
    StoredPlaces m_chosen;
    bool m_isChosenHere = false; // at least one of them
    QTimer m_pause{this};        // in which another one may be chosen

    std::atomic<std::optional<bool>> m_dueMode; // whether the program that is due is a single voice
    bool m_isRepeatDue = false, m_isRepeat = false;

    StoredPlaces m_sending;
    std::mutex m_lock;
    StoredPlaces m_places; // that wait
    std::atomic<bool> m_areVoicesOfMultiDue = false;
};
