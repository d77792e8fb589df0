/*
 * Runs a synchronisation as a queue of features, whose contents, weights and directions come from
 * the tables below. A derived class takes the transfer with begin(), fills a queue and passes it
 * to run(). From there each feature makes a round: runWhenQuiet() waits, runNextFeature() settles
 * the last feature and starts the next, and progressed(100) leads back to the wait. An empty queue
 * is the success; that and all failures go through end(), which frees the transfer and tells the
 * windows. The automatic one checks the identity of the instrument between begin() and run().
 */
#include "console/csyncmanager.h"

#include "cma/tables/messages.h"
#include "console/cidentityrequest.h"
#include "console/cmidireceive.h"
#include "console/syncchoice.h"
#include "console/userswork.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/preferences.h"

#include <algorithm>
#include <numeric>

using ZentraEditorMidi::Address;
using ZentraEditorMidi::SyncDirection;
namespace Messages = CMA::Messages;

namespace {

// How much a feature counts in the progress, and which choice of the user decides on it.
struct Feature {
    int weight;
    int group;                  // -1: always from the instrument
    bool isOfVoiceMode = false; // settings that only voice mode has
};

// Indexed by SyncFeature, so the rows must keep the order of that enum. A weight of 0 leaves the
// progress as it is.
constexpr Feature features[] = {
    {1, -1}, // Mode
    {1, -1}, // State
    {2, -1}, // Names
    {1, -1}, // QuickSetups
    {3, CSyncManager::Global},
    {3, CSyncManager::Global},
    {5, CSyncManager::Current},
    {1, CSyncManager::Current},
    {50, CSyncManager::Voice},
    {10, CSyncManager::UserBank1},
    {10, CSyncManager::UserBank2},
    {10, CSyncManager::UserBank3},
    {10, CSyncManager::UserBank4},
    {8, CSyncManager::UserDrum},
    {10, CSyncManager::Favorites},
    {0, -1}, // Switches
    {0, CSyncManager::Global, true},
    {0, CSyncManager::Global, true},
};

// What belongs to one mode only.
enum Mode : std::uint8_t { Voice = 1, Multi = 2, Both = Voice | Multi };

// A run of `count` addresses that differ in their low byte, starting at `first`.
struct Parameters {
    CSyncManager::SyncFeature feature;
    Mode modes;
    Address first;
    std::uint8_t count = 1;
};

// Rows of one feature add up, in this order, as far as they fit the mode. The assignable switches
// stand here twice: once as global parameters, and once for the end of a run with the current
// program.
constexpr Parameters parameters[] = {
    {CSyncManager::SyncFeature_Mode, Both, Messages::Mode},
    {CSyncManager::SyncFeature_State, Both, Messages::QuickSetup},
    {CSyncManager::SyncFeature_State, Both, {0x00, 0x00, 0x01}, 2},
    {CSyncManager::SyncFeature_State, Both, {0x00, 0x00, 0x06}},
    {CSyncManager::SyncFeature_State, Both, {0x00, 0x00, 0x09}, 3},
    {CSyncManager::SyncFeature_State, Both, {0x00, 0x00, 0x14}, 2},
    {CSyncManager::SyncFeature_State, Both, {0x00, 0x00, 0x1E}},
    {CSyncManager::SyncFeature_State, Both, {0x00, 0x05, 0x0B}, 2},
    {CSyncManager::SyncFeature_State, Multi, Messages::MultiNumber},
    {CSyncManager::SyncFeature_State, Both, Messages::TempoSource},
    {CSyncManager::SyncFeature_GlobalParameters, Both, {0x00, 0x00, 0x00}},
    {CSyncManager::SyncFeature_GlobalParameters, Both, Messages::AssignableSwitches},
    {CSyncManager::SyncFeature_GlobalParameters, Both, Messages::EffectBypass},
    {CSyncManager::SyncFeature_VoiceModeParameters, Voice, {0x00, 0x00, 0x28}, 2},
    {CSyncManager::SyncFeature_VoiceModeParameters, Voice, {0x00, 0x00, 0x23}},
    {CSyncManager::SyncFeature_GlobalParameters, Multi, Messages::PartMute},
    {CSyncManager::SyncFeature_GlobalParameters, Multi, Messages::PartSolo},
    {CSyncManager::SyncFeature_GlobalParameters, Both, {0x00, 0x00, 0x2A}, 9},
    {CSyncManager::SyncFeature_CurrentVoice, Voice, Messages::VoiceBankMsb, 3},
    {CSyncManager::SyncFeature_Switches, Both, Messages::AssignableSwitches},
};

struct BulkTypes {
    CSyncManager::SyncFeature feature;
    Mode modes;
    std::initializer_list<int> types;
};

// A feature has its rows either here or among the parameters. With rows in both, the parameters
// would win and the bulk types would be left out.
const BulkTypes bulkTypes[] = {
    {CSyncManager::SyncFeature_Names, Both, {Bulk::BulkType_ArpeggioNames, Bulk::BulkType_MultiNames}},
    {CSyncManager::SyncFeature_QuickSetups, Both, {Bulk::BulkType_QuickSetups}},
    {CSyncManager::SyncFeature_VoiceModeData, Voice, {Bulk::BulkType_System}},
    {CSyncManager::SyncFeature_GlobalData, Both, {Bulk::BulkType_MicroTunings}},
    {CSyncManager::SyncFeature_CurrentData, Both, {Bulk::BulkType_Current}},
    {CSyncManager::SyncFeature_AllVoices,
     Both,
     {Bulk::BulkType_UserBank1, Bulk::BulkType_UserBank2, Bulk::BulkType_UserBank3, Bulk::BulkType_UserBank4,
      Bulk::BulkType_UserDrum, Bulk::BulkType_Favorites}},
    {CSyncManager::SyncFeature_UserBank1, Both, {Bulk::BulkType_UserBank1}},
    {CSyncManager::SyncFeature_UserBank2, Both, {Bulk::BulkType_UserBank2}},
    {CSyncManager::SyncFeature_UserBank3, Both, {Bulk::BulkType_UserBank3}},
    {CSyncManager::SyncFeature_UserBank4, Both, {Bulk::BulkType_UserBank4}},
    {CSyncManager::SyncFeature_UserDrum, Both, {Bulk::BulkType_UserDrum}},
    {CSyncManager::SyncFeature_Favorites, Both, {Bulk::BulkType_Favorites}},
};

} // namespace

CSyncManager::CSyncManager(ZentraIMemAPI& memAPI) : m_memAPI(memAPI), m_parameters(memAPI) {
    // Has to come before the move, which takes children along. Otherwise the sender would stay on
    // the thread that built it.
    m_parameters.setParent(this);
    moveToThread(memAPI.face()->thread());
    connect(&m_parameters, &CSyncParamSender::progress, this, &CSyncManager::progressed);
    connect(memAPI.face(), &ZentraQObject::bulkProgress, this, &CSyncManager::progressed);
    connect(memAPI.face(), &ZentraQObject::bulkError, this, [this](Bulk::Error error) {
        if (m_hasBegun) fail(error); // before, it is about an earlier transfer
    });
}

CSyncManager::~CSyncManager() = default;

bool CSyncManager::startSoon() {
    // True means here that it is noted. If the later start fails, startAfterWait() tells that as
    // an end at 0.
    if (!m_memAPI.isReading()) return start();
    m_isWaiting = true;
    return true;
}

void CSyncManager::startAfterWait() {
    // The ready check comes first, so that the wish isn't used up while the transfer is still
    // taken.
    if (!m_memAPI.isReady() || !m_isWaiting.exchange(false)) return;
    if (!start()) emit syncAbort(0);
}

bool CSyncManager::replacesOtherVoices() const {
    return std::ranges::any_of(std::array{Voice, UserBank1, UserBank2, UserBank3, UserBank4, UserDrum},
                               [this](Group banks) {
                                   // 0 is the way to the instrument. Banks that come here replace
                                   // nothing there.
                                   return groupEnabled[banks] && groupDirection[banks] == 0 &&
                                          m_memAPI.usersWork().mayVoicesDiffer(banks);
                               });
}

void CSyncManager::cancel() {
    // One that waits has no run yet, so end() would return without a signal.
    if (m_isWaiting.exchange(false)) emit syncAbort(0);
    finish(false);
}

bool CSyncManager::begin() {
    if (!m_memAPI.beginTransfer(this)) return false;
    m_isRunning = true;
    // Marks callbacks that an earlier run has left behind as outdated.
    ++m_runs;
    m_progress = 0;
    // This ends the run at once, with its signals and the transfer given back, so the caller has
    // nothing to clean up.
    if (!m_memAPI.portsConnected()) fail(Bulk::Error::NotConnected);
    return m_isRunning;
}

void CSyncManager::run(std::deque<SyncFeature> queue) {
    m_features = std::move(queue);
    // Last of all, because the current program resets the switches on its way.
    if (groupEnabled[Current]) m_features.push_back(SyncFeature_Switches);
    // Taken before the first feature leaves the queue. With all three choices of the automatic run
    // it is 5 for the fixed features, 6 for Global, 6 for Current and 50 for Voice, so 67.
    m_totalWeight = weightOfQueue();
    m_memAPI.usersWork().synchronisationBegins();
    m_sendsProgram = groupEnabled[Current] && groupDirection[Current] == 0;
    runWhenQuiet();
}

// Goes through the enum backwards. Global gives the two voice mode features, then
// GlobalParameters, then GlobalData; Current tells which voice it is before its data come.
void CSyncManager::addGroup(std::deque<SyncFeature>& queue, Group group) const {
    if (!groupEnabled[group]) return;
    // The parameters of a group come before its data.
    for (int feature = std::size(features); feature-- > 0;)
        if (features[feature].group == group) queue.push_back(static_cast<SyncFeature>(feature));
}

// The feature that is running has left the queue and doesn't count here.
int CSyncManager::weightOfQueue() const {
    return std::accumulate(m_features.begin(), m_features.end(), 0,
                           [](int sum, SyncFeature feature) { return sum + features[feature].weight; });
}

SyncDirection CSyncManager::directionOf(SyncFeature feature) const {
    int group = features[feature].group;
    // The mode has no group, but an edited program needs its own mode at the other end, so both go
    // the same way.
    if (feature == SyncFeature_Mode && groupEnabled[Current]) group = Current;
    // Without voice mode settings of its own the editor has nothing to send, whatever is chosen
    // for Global.
    if (features[feature].isOfVoiceMode && !m_memAPI.usersWork().hasVoiceModeSettings())
        return SyncDirection::Receive;
    return group >= 0 && groupDirection[group] == 0 ? SyncDirection::Send : SyncDirection::Receive;
}

bool CSyncManager::dependsOnMode() const {
    return m_isRunning && m_hasBegun && m_feature != SyncFeature_Mode;
}

void CSyncManager::runWhenQuiet() {
    m_memAPI.midiReceive()->whenQuiet(*this, [this, run = m_runs](bool isWhole) {
        // The run may have ended during the wait, and another one may have begun.
        if (!m_isRunning || run != m_runs) return;
        // Losses before the first feature concern other traffic. Later ones mean that the last
        // feature is incomplete, so it must not count as synchronised.
        if (isWhole || !m_hasBegun)
            runNextFeature();
        else
            fail(Bulk::Error::General);
    });
}

void CSyncManager::runNextFeature() {
    // Not told until the instrument is quiet and nothing was lost, as a transfer that has ended
    // may still have messages on their way.
    if (m_hasBegun) m_memAPI.usersWork().synchronised(m_feature, directionOf(m_feature));
    if (m_hasBegun && m_feature == SyncFeature_CurrentData) m_sendsProgram = false;
    if (m_features.empty()) return end(100);
    m_hasBegun = true;
    m_feature = m_features.front();
    m_features.pop_front();
    if (features[m_feature].group >= Current) m_hasProgram = true;
    // Read anew for each feature, since the mode itself may just have come from the instrument.
    const Mode mode = m_memAPI.get(kEditorState::kMode) == EditorMode::Voice ? Mode::Voice : Mode::Multi;

    std::deque<Address> addresses;
    // For example, 0x2A with a count of 9 gives the low bytes 0x2A to 0x32.
    for (const auto& [feature, modes, first, count] : parameters) {
        if (feature != m_feature || !(modes & mode)) continue;
        for (std::uint8_t i = 0; i < count; ++i)
            addresses.push_back({first.high, first.mid, static_cast<std::uint8_t>(first.low + i)});
    }
    if (!addresses.empty()) return m_parameters.start(std::move(addresses), directionOf(m_feature));

    bool isQueued = false;
    for (const auto& [feature, modes, types] : bulkTypes) {
        if (feature != m_feature || !(modes & mode)) continue;
        for (const int type : types) m_memAPI.queueBulkType(type);
        isQueued = true;
    }
    // For example, the data of voice mode while the editor is in a multi. The feature counts as
    // done, and the queue goes on.
    if (!isQueued) return progressed(100); // nothing to do in this mode
    const auto direction = directionOf(m_feature);
    emit syncNext(m_feature, direction);
    if (direction == SyncDirection::Receive)
        m_memAPI.receiveQueuedBulk();
    else
        m_memAPI.sendQueuedBulk();
}

void CSyncManager::progressed(int percent) {
    // The total is 0 until run() has set it, so progress of other transfers during the identity
    // check can't divide by zero.
    if (!m_isRunning || m_totalWeight == 0) return;
    const int begun = m_totalWeight - weightOfQueue();
    // `begun` includes the running feature in full, and the second term takes off what it still
    // lacks. With two banks of weight 10, the first at 50 percent gives (10 * 100 - 10 * 50) / 20
    // = 25, the second at 50 percent gives 75.
    int progress = (begun * 100 + features[m_feature].weight * (percent - 100)) / m_totalWeight;
    const bool isLast = percent == 100 && m_features.empty();
    progress = isLast ? 100 : std::min(progress, 99);
    if (std::exchange(m_progress, progress) != progress) emit syncProgress(std::min(progress, 99));
    // Asked again because a receiver of the signal may have cancelled the run.
    if (percent == 100 && m_isRunning) runWhenQuiet();
}

// A success is only what runs to its end.
void CSyncManager::finish(bool ok) {
    if (!ok) fail(Bulk::Error::None);
}

void CSyncManager::fail(Bulk::Error error) {
    // After its last feature the progress is 100 already, but 100 at the end means success. So a
    // late failure is held at 99.
    end(std::min(m_progress, 99), error);
}

void CSyncManager::end(int percent, Bulk::Error error) {
    // Lets a run end once, even if one of the calls below leads back here.
    if (!std::exchange(m_isRunning, false)) return;
    m_features.clear();
    m_hasBegun = false;
    m_totalWeight = 0;
    m_parameters.stop();
    m_sendsProgram = false;
    m_memAPI.usersWork().synchronisationEnds(percent == 100);
    // Still with the transfer taken, so nothing else can get in before the editor is set online.
    syncFinished(percent);
    m_hasProgram = false;
    m_memAPI.stopBulk();
    // Given back before the signals, so that a receiver can start the next run at once.
    m_memAPI.endTransfer(this);
    if (error != Bulk::Error::None) emit syncError(error);
    emit syncAbort(percent);
}

CAutoSyncManager::CAutoSyncManager(ZentraIMemAPI& memAPI) : CSyncManager(memAPI) {
    const auto* identity = memAPI.identityRequest();
    const auto failHere = [this](Bulk::Error error) {
        // The identity may also be asked for by others, whose failures don't concern this run.
        if (m_awaitsIdentity) fail(error);
    };
    connect(identity, &CIdentityRequest::emitMachineVersion, this, &CAutoSyncManager::recieveMachineVer);
    connect(identity, &CIdentityRequest::emitTimeOutErr, this, failHere);
    connect(identity, &CIdentityRequest::emitIncorrectHardware, this,
            [failHere] { failHere(Bulk::Error::IncorrectHardware); });
}

bool CAutoSyncManager::start() {
    if (!begin()) return false;
    m_memAPI.onlineSyncBegins();
    // Set before the request, whose answer is ignored without it. The run then holds the transfer
    // with an empty queue until the answer comes.
    m_awaitsIdentity = true;
    m_memAPI.identityRequest()->start();
    return true;
}

bool CAutoSyncManager::readPreferences() {
    if (!m_memAPI.preference(Preferences::deviceNumber)) return false;
    for (const Group group : {Global, Current, Voice}) {
        const auto [isOn, toEditor] = SyncChoice::stored(m_memAPI, group);
        groupEnabled[group] = isOn;
        groupDirection[group] = toEditor;
    }
    return true;
}

bool CAutoSyncManager::startAutomatically() {
    if (!readPreferences()) return false;
    // The stored choices are dropped again. What remains are the four fixed features, which are
    // received as no group is enabled.
    groupEnabled.fill(false);
    return start();
}

void CAutoSyncManager::recieveMachineVer(int version) {
    if (!m_awaitsIdentity) return;
    // The flag is still set here; syncFinished() clears it.
    if (version != 0) return fail(Bulk::Error::FirmwareVersion);
    m_awaitsIdentity = false;
    m_memAPI.MAPI_flushUndoBuffers();
    m_memAPI.requestCompareStateFromInstrument();
    // The mode comes first, because it decides which parts of the later features apply.
    std::deque queue{SyncFeature_Mode, SyncFeature_State, SyncFeature_QuickSetups, SyncFeature_Names};
    for (const Group group : {Global, Current}) addGroup(queue, group);
    addVoices(queue);
    run(std::move(queue));
}

void CAutoSyncManager::addVoices(std::deque<SyncFeature>& queue) {
    const UsersWork& work = m_memAPI.usersWork();
    // All banks go as one feature if they are sent, or if the user has none of his own here.
    if (groupDirection[Voice] == 0 || !work.hasOwnBanks()) return addGroup(queue, Voice);
    for (int bank = UserBank1; bank <= Favorites; ++bank) {
        // Taken bank by bank, so that those within the user's own work stay out and aren't
        // overwritten. The loop relies on the banks standing together in the enum, up to
        // Favorites.
        groupEnabled[bank] = groupEnabled[Voice] && !work.isWithin(static_cast<Group>(bank));
        groupDirection[bank] = groupDirection[Voice];
        addGroup(queue, static_cast<Group>(bank));
    }
}

void CAutoSyncManager::instrumentCompares() {
    // Before the identity is known, nothing has been transferred that this could spoil. Without a
    // run, fail() does nothing.
    if (!m_awaitsIdentity) fail(Bulk::Error::General);
}

void CAutoSyncManager::syncFinished(int percent) {
    m_awaitsIdentity = false;
    // A complete run still doesn't take the editor online if the instrument is in another mode by
    // now.
    if (percent < 100 || !m_memAPI.isInstrumentsMode()) return;
    m_memAPI.set(kEditorState::kOnline, OnlineState::Synchronised);
    // Voices that are stored from a multi get effects by it.
    if (!m_memAPI.isVoiceMode()) m_memAPI.resendParameter(Messages::SelectedPart);
    m_memAPI.requestCompareStateFromInstrument();
}

bool CDataSyncManager::start() {
    std::deque<SyncFeature> queue;
    for (int group = 0; group < groupSum; ++group)
        if (group != Voice) addGroup(queue, static_cast<Group>(group));
    // The queue is checked first, so that a start with nothing chosen doesn't take the transfer.
    if (queue.empty() || !begin()) return false;
    run(std::move(queue));
    return true;
}
