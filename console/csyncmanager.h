#pragma once

#include "console/bulktypes.h"
#include "console/csyncparamsender.h"
#include "console/export.h"

#include <array>
#include <atomic>
#include <deque>

class ZentraIMemAPI;

// How windows drive a synchronisation.
class ISyncManager {
public:
    // False when none can start now. A reason that the user should know is told as an error before.
    virtual bool start() = 0;
    virtual void cancel() = 0;
    // Ends the one that runs. One that has succeeded ends by itself.
    virtual void finish(bool ok) = 0;

protected:
    ~ISyncManager() = default;
};

// Brings editor and instrument into step, feature by feature: a feature is a list of single parameters, or
// some types of bulk dumps.
//
// It holds the ready flag while it runs, works on the GUI thread only, and waits there for nothing: after
// each feature it goes on when the instrument is quiet.
class SONORAK_CONSOLE_EXPORT CSyncManager : public QObject, public ISyncManager {
    Q_OBJECT

public:
    enum SyncFeature {
        SyncFeature_Mode,
        SyncFeature_State,
        SyncFeature_Names,
        SyncFeature_QuickSetups,
        SyncFeature_GlobalData,
        SyncFeature_GlobalParameters,
        SyncFeature_CurrentData,
        SyncFeature_CurrentVoice, // which it is
        SyncFeature_AllVoices,
        SyncFeature_UserBank1,
        SyncFeature_UserBank2,
        SyncFeature_UserBank3,
        SyncFeature_UserBank4,
        SyncFeature_UserDrum,
        SyncFeature_Favorites,
        SyncFeature_Switches,      // that the current voice has reset on its way
        SyncFeature_VoiceModeData, // settings that only voice mode has
        SyncFeature_VoiceModeParameters,
    };
    enum Group { Global, Current, Voice, UserBank1, UserBank2, UserBank3, UserBank4, UserDrum, Favorites };
    static constexpr int groupSum = 9;

    // What is synchronised, and whether the instrument's data comes here (1) or the editor's goes there (0).
    std::array<int, groupSum> groupDirection{};
    std::array<bool, groupSum> groupEnabled{};

    ~CSyncManager() override;

    // The same, but while the console reads something by itself, this begins afterwards.
    bool startSoon();
    bool isWaiting() const { return m_isWaiting; } // for that; also for other threads
    void startAfterWait();

    // Whether it would send banks in whose place the instrument may have other ones.
    bool replacesOtherVoices() const;

    bool isRunning() const { return m_isRunning; }
    bool receivesProgram() const { return groupEnabled[Current] && groupDirection[Current] != 0; }
    // It has come to data that belong to the editor's mode.
    bool dependsOnMode() const;
    // For all threads: the edited program has set off, in either direction. It goes to the instrument, and
    // isn't there yet.
    bool hasProgram() const { return m_hasProgram; }
    bool sendsProgram() const { return m_sendsProgram; }
    void cancel() override;
    void finish(bool ok) override;
    void messagesLost() { fail(Bulk::Error::General); }

signals:
    void syncNext(CSyncManager::SyncFeature feature, ZentraEditorMidi::SyncDirection direction);
    void syncProgress(int percent);    // up to 99
    void syncError(Bulk::Error error); // followed by the end
    void syncAbort(int percent);       // the end: 100 after a success

protected:
    explicit CSyncManager(ZentraIMemAPI& memAPI);

    // Takes the ready flag.
    bool begin();
    void run(std::deque<SyncFeature> features);
    void fail(Bulk::Error error);
    // In any way. The ready flag is still taken.
    virtual void syncFinished(int percent) {}

    // The features of a group, if that is enabled.
    void addGroup(std::deque<SyncFeature>& features, Group group) const;

    ZentraIMemAPI& m_memAPI;

private:
    using Direction = ZentraEditorMidi::SyncDirection;

    Direction directionOf(SyncFeature feature) const;
    int weightOfQueue() const;
    void runWhenQuiet();
    void runNextFeature();
    void progressed(int percent);
    void end(int percent, Bulk::Error error = Bulk::Error::None);

    CSyncParamSender m_parameters;
    std::deque<SyncFeature> m_features; // still to come
    SyncFeature m_feature{};
    int m_totalWeight = 0;
    int m_progress = 0;
    int m_runs = 0;
    bool m_isRunning = false;
    bool m_hasBegun = false; // with the first feature
    std::atomic<bool> m_isWaiting = false, m_hasProgram = false, m_sendsProgram = false;
};

// The one that takes the editor online. It makes sure that the right instrument is at the other end first.
class SONORAK_CONSOLE_EXPORT CAutoSyncManager final : public CSyncManager {
    Q_OBJECT

public:
    explicit CAutoSyncManager(ZentraIMemAPI& memAPI);

    bool start() override;
    // Takes over what the user has chosen. False when the host has given no preferences.
    bool readPreferences();
    // Without asking the user: only what the editor has to know of the instrument.
    bool startAutomatically();
    // The instrument plays something else than the edited programs.
    void instrumentCompares();

private:
    void recieveMachineVer(int version);
    void addVoices(std::deque<SyncFeature>& features);
    void syncFinished(int percent) override;

    bool m_awaitsIdentity = false;
};

// The one for chosen kinds of data, while the editor is online.
class SONORAK_CONSOLE_EXPORT CDataSyncManager final : public CSyncManager {
    Q_OBJECT

public:
    explicit CDataSyncManager(ZentraIMemAPI& memAPI) : CSyncManager(memAPI) {}

    bool start() override;
};
