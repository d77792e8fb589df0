#pragma once

#include "console/cmidireceivethread.h"
#include "console/export.h"

#include <QObject>

#include <array>
#include <atomic>
#include <map>
#include <optional>
#include <set>

class ZentraIMemAPI;
class ZentraQObject;

// Takes what the instrument sends, and decides what it means.
//
// Two threads do that. The first only sees that the instrument is there and counts the blocks of a transfer,
// so that both go on while the second brings messages into the models.
class SONORAK_CONSOLE_EXPORT CMidiReceive final : public QObject {
    Q_OBJECT

public:
    using Address = ZentraEditorMidi::Address;
    using Message = ZentraEditorMidi::Message;

    CMidiReceive(ZentraIMemAPI& memAPI, ZentraQObject& face);

    // Takes a whole message, and never waits.
    void post(Message message);
    // See CMidiReceiveThread. Programs that were asked for are awaited as well, and once more asked for where
    // they don't come whole. The call hears whether all have come. It is posted to the receiver, which lives
    // as long as this object on the GUI thread.
    void whenQuiet(QObject& receiver, std::function<void(bool isWhole)> call);
    void waitUntilQuiet() { m_thread.waitUntilQuiet(); }
    // What has come of a transfer counts, though more was asked for.
    void storeReceived() {
        m_thread.whenQuiet([this] { endFileDumps(); });
    }
    // Nothing is received afterwards. Don't hold the memory's lock.
    void stop();

    // The next step of a transfer follows when this many replies have come; -1 for never.
    void setExpectedReplyNum(int number);
    // A synchronisation has asked for this parameter. The answer is no edit.
    void expectAnswer(Address address);
    // Reads again what has changed at the instrument, unless somebody transfers programs.
    void refresh();
    // The same for the edited program, whether it has changed or not.
    void readProgram();
    // A multi that was chosen at the instrument will be read.
    bool isMultiDue();
    // The edited program was changed. While it is read, the instrument may have sent what was there before.
    // Callers hold the lock of the memory.
    void programChanged();
    // What the player has turned while the edited program was on its way goes after it, which may have put it
    // back.
    void resendTurned();
    // What the instrument still reports of other modes is outdated, for a moment. Callers hold the lock of
    // the memory.
    void modeSent(int mode);
    // The parameters have just been synchronised: what the instrument reports next is an echo of that.
    void parametersSynchronised();
    // The editor gets another document. What is read of the instrument, and what it still sends of that until
    // it is silent, would replace it.
    void documentChanges();

signals:
    // A parameter change of any device, on a thread of this object.
    void parameterChangeReceive(ZentraEditorMidi::Address address, int value);

private:
    using Data = std::span<const std::uint8_t>;

    bool isOwnDevice(const Message& message) const;
    bool isTransferring() const; // by others
    bool isOverruled(Address address, Data data);

    void preReceive(const Message& message);
    void receiveAlive();
    void countReply(bool isDump);

    void handleMessage(const Message& message);
    void handleNote(const Message& message);
    void dispatch(const Message& message, Address address, Data data);
    void receiveOnline(const Message& message, Address address, Data data);
    void receiveDump(const Message& message, Address block);
    void receiveEditedProgram(int part);
    bool receiveNames(Address block, Data data);
    void endFileDumps();
    void storeFileDumps();
    void receiveMode(int mode);
    void programLeft();
    bool isProgramComing();
    void receiveVoiceSelect(const Message& message, Data data);
    void readStoredVoice(int lsb, int program);
    bool choosesMulti(Address address) const;
    void multiChosen();
    void multiStored();
    void voiceChosen(int part, bool isOwnChoice);
    void programEdited(int bulkType);
    bool receiveByModels(const Message& message);
    bool isAsked(Address address);
    bool takeAnswer(Address address);

    enum class Search { Begins, MayStillCome, AskedForAgain }; // for programs that are missing
    void findMissing(Search search, QObject& receiver, const std::function<void(bool)>& call);
    void fetchAgain();
    void requestRefresh(int bulkType);
    void leaveVoicesOfMulti();
    void bulkEnded(bool ok);
    void endRefresh(bool ok);

    ZentraIMemAPI& m_memAPI;
    ZentraQObject& m_face;

    // Under the memory's lock.
    int m_expectedReplies = 0;
    int m_receivedReplies = 0;
    std::map<Address, int> m_asked;   // and how many answers will come
    std::set<int> m_pendingRefreshes; // bulk types
    std::optional<int> m_refreshing;
    bool m_dropsPrograms = false;
    bool m_isMultiChosen = false; // and will be read
    bool m_readsChosenMulti = false;
    std::set<Address> m_turned;

    int m_sentMode = -1; // until the instrument has reported it
    std::int64_t m_modeSent = 0;
    std::atomic<std::int64_t> m_synchronised = 0; // in milliseconds of the steady clock
    std::atomic<bool> m_fetchesAgain = false;     // what has come without a transfer

    // Of the second thread.
    std::array<Address, 2> m_lastChanges; // before the message at work, the last one first
    bool m_hasChangedVoice = false;       // the message at work
    bool m_hasFileDumps = false;          // that don't count yet
    bool m_isWithinProgram = false;       // between its first dump and its last

    CMidiReceiveThread m_preThread;
    CMidiReceiveThread m_thread;
};
