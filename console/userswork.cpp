/*
 * Keeps one bit mask of what is the user's own and one of what has been synchronised, and answers
 * for groups and voice numbers by turning them into bits and testing those masks. Edits set bits
 * in the first mask; a feature that a synchronisation completes sets bits in the second and may
 * clear them in the first. The order is synchronisationBegins, synchronised for the features,
 * synchronisationEnds, because the first notes names and images that the last compares. Separate
 * marks tell whether the multi and the voices still match what is stored under their numbers.
 */
#include "console/userswork.h"

#include "console/cmidireceive.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "contsrv/contenttypes.h"
#include "contsrv/voicenumbers.h"

#include <algorithm>
#include <utility>

namespace {

// UserBank1 gives 8, the group after it 16. A group before UserBank1 would shift by a negative
// count, so workOf handles such groups in cases of their own.
constexpr unsigned bitOf(CSyncManager::Group group) {
    return UsersWork::FirstBank << (group - CSyncManager::UserBank1);
}

} // namespace

unsigned UsersWork::workOf(CSyncManager::Group group) const {
    switch (group) {
    case CSyncManager::Global:
        return Master;
    case CSyncManager::Current:
        return m_memAPI.isVoiceMode() ? SingleVoice : Multi;
    case CSyncManager::Voice:
        return StoredVoices;
    default:
        return bitOf(group);
    }
}

bool UsersWork::isWithin(CSyncManager::Group group) const {
    // Unless the mode is shared, Current asks for both program bits (2 | 4 = 6), so an edited
    // single voice counts even while a multi is shown.
    const bool isOfAnyMode =
        group == CSyncManager::Current && (!m_modeIsShared || !m_memAPI.isInstrumentsMode());
    return m_own & (isOfAnyMode ? Multi | SingleVoice : workOf(group));
}

bool UsersWork::isKnown(CSyncManager::Group group) const {
    return (~m_known & workOf(group)) == 0;
}

unsigned UsersWork::bankOf(std::uint32_t voice) {
    // The answer 0 means no bank of the user's. Masked with anything it stays 0, which is how
    // mayDiffer comes to be false for presets.
    if (ContSrv::MixingVoiceAliases.contains(voice)) return VoicesOfMulti;
    if (ContSrv::DrumVoices.contains(voice)) return bitOf(CSyncManager::UserDrum);
    // Each bank spans 256 numbers: an offset of 0 to 255 gives 8, and 256 to 511 gives 16.
    return ContSrv::NormalVoices.contains(voice) ? FirstBank << ((voice - ContSrv::NormalVoices.first) >> 8)
                                                 : 0;
}

bool UsersWork::mayDiffer(std::uint32_t voice) const {
    // One reason is enough: the bank was never synchronised, or it was and the user has changed it
    // since.
    return (bankOf(voice) & (~m_known | m_own)) != 0;
}

bool UsersWork::mayVoicesDiffer(CSyncManager::Group banks) const {
    return (workOf(banks) & (~m_known | m_own)) != 0;
}

void UsersWork::voiceStored(std::uint32_t number) {
    if (bankOf(number) == VoicesOfMulti) edited(Multi);
    if (!m_memAPI.isSynchronised()) voiceKept(number); // else the instrument gets it
}

// With its own voices, a multi is the user's, too.
void UsersWork::voiceKept(std::uint32_t number) {
    const unsigned bank = bankOf(number);
    // For a voice outside the user's banks this is edited(0), which returns at once, as no bit is
    // missing.
    edited(bank == VoicesOfMulti ? bank | Multi : bank);
}

void UsersWork::favoriteChanged(std::uint32_t voice) {
    const unsigned bank = bankOf(voice);
    // A preset has no bank to travel with, so its favourite counts for the Favorites group
    // instead.
    if (!m_memAPI.isSynchronised()) edited(bank ? bank : bitOf(CSyncManager::Favorites));
}

int UsersWork::placeOfMulti() const {
    return m_isMultiNumbered ? m_memAPI.get(kMultiParam8::kCurrentNumber) : -1;
}

unsigned UsersWork::strayOf(int part) const {
    // The voice edited alone has the bit after those of the parts, so its mark and that of part 0
    // survive a change of mode.
    return 1U << (m_memAPI.isVoiceMode() ? ZentraIMemAPI::partCount : part);
}

int UsersWork::partSum() const {
    return m_memAPI.isVoiceMode() ? 1 : ZentraIMemAPI::partCount;
}

QString UsersWork::storedNameOfMulti() const {
    return m_memAPI.getMultiNameList().value(placeOfMulti());
}

QString UsersWork::storedName(int part) const {
    return m_memAPI.assistant()->voiceName(m_memAPI.voiceOfPart(part));
}

void UsersWork::programRead() {
    const MemAPILock lock(m_memAPI);
    // The catalogue has the category of a voice before its name.
    const auto isNamed = [this](const ParameterAddress& address, const QString& stored) {
        QString name;
        m_memAPI.MAPI_getStringParam(address.block, address.param, address.index, name);
        // Only the trimmed text after the last colon counts: "Pad:Warm " and "Warm" are the same
        // name.
        return name.section(':', -1).trimmed() == stored.section(':', -1).trimmed();
    };
    const bool isVoice = m_memAPI.isVoiceMode();
    if (!isVoice && !isNamed(kMultiCommonName::kName, storedNameOfMulti())) m_isMultiNumbered = false;
    for (int part = 0; part < partSum(); ++part) {
        // The old mark goes first, so that the result rests on this comparison alone.
        voiceLoaded(part);
        if (!isNamed(kVoiceCommon::kName.at(part), storedName(part))) voiceStrays(part);
    }
}

void UsersWork::readPlaces() {
    const MemAPILock lock(m_memAPI);
    m_nameOfMulti = storedNameOfMulti();
    m_namesOfVoices.clear();
    for (int part = 0; part < partSum(); ++part)
        m_namesOfVoices[m_memAPI.voiceOfPart(part)] = storedName(part);
}

// After a synchronisation, as stored voices come last. Where a program has stayed, the instrument may have
// another one in its place by now. In voice mode, the multi has stayed.
void UsersWork::checkPlaces() {
    const MemAPILock lock(m_memAPI);
    // The names are empty once synchronised() has seen a program come in, so both conditions
    // together mean that the edited one has stayed.
    const bool isKept = (m_own & workOf(CSyncManager::Current)) && !m_namesOfVoices.empty();
    if ((isKept || m_memAPI.isVoiceMode()) && storedNameOfMulti() != m_nameOfMulti) m_isMultiNumbered = false;
    // A program that has come is compared by its own name, not by what the catalogue held before.
    // The lock is taken again in there, so it has to allow nesting.
    if (!isKept) return programRead();
    for (int part = 0; part < partSum(); ++part) {
        // None if it was chosen meanwhile.
        const auto before = m_namesOfVoices.find(m_memAPI.voiceOfPart(part));
        if (before != m_namesOfVoices.end() && before->second != storedName(part)) voiceStrays(part);
    }
}

void UsersWork::setVoicesOfMultiShared(bool areShared) {
    m_own &= ~VoicesOfMulti;
    // Not shared leaves the voices neither own nor known, and mayDiffer then answers true for
    // them.
    areShared ? m_known |= VoicesOfMulti : m_known &= ~VoicesOfMulti;
}

void UsersWork::documentChanges() {
    // The user's own work is left as it is here; begin() replaces it.
    m_known = 0;
    m_isMultiNumbered = false;
    m_strays = 0;
    m_modeIsShared = false;
}

void UsersWork::begin(unsigned work) {
    m_own = work;
    m_wasSynchronised = false;
}

// What was edited meanwhile stays.
bool UsersWork::end(unsigned work) {
    // With own 6 and work 2, own becomes 4 and the answer is true. If bit 2 is also in m_recent,
    // own stays 6 and the answer is false, which keeps the edit flag lit.
    m_own &= ~work | m_recent;
    return (m_own & work) == 0;
}

// What marks tell of, and the stored voices.
ModelImages UsersWork::readDocument() const {
    using namespace ContSrv;
    const MemAPILock lock(m_memAPI);
    ModelImages images = m_memAPI.documentImages().value_or(ModelImages());
    for (const auto type : {ContType_EditorData, ContType_AdditionalCommonModel}) images.erase(type);
    QByteArray settings(1, static_cast<char>(m_memAPI.get(kSystemParam8::kMasterVolume)));
    // Only the master volume and this run of parameters stand for the system model, so a change to
    // its other settings won't mark the document. Both ends of the run have to be in one block, as
    // only param counts up.
    for (ParameterAddress each = kSystemParam8::kRbControlNumber;
         each.param <= kSystemParam8::kAssignableSwitch2Assign.param; ++each.param)
        settings += static_cast<char>(m_memAPI.get(each));
    images[ContType_SystemModel] = {settings};
    images[ContType_Voice] = {m_memAPI.assistant()->readStoredVoices()};
    return images;
}

void UsersWork::synchronisationBegins() {
    // From here on, edits are recorded anew, and end() won't take them away.
    m_recent = 0;
    m_isSynchronising = true;
    readPlaces();
    // A document without a file, or one already marked, needs no comparison, so nothing is kept
    // for it.
    const bool isAsItsFile = !m_memAPI.face()->isFreshDocument() && m_memAPI.get(kEditFlag::kAll) == 0;
    m_document = isAsItsFile ? std::optional(readDocument()) : std::nullopt;
}

void UsersWork::synchronisationEnds(bool ok) {
    // The exchange tests and clears in one step, so a second call does nothing.
    if (!m_isSynchronising.exchange(false)) return; // it failed before it began
    if (const auto before = std::exchange(m_document, std::nullopt)) {
        const ModelImages now = readDocument();
        const bool isSame = std::ranges::all_of(*before, [&](const auto& image) {
            const auto found = now.find(image.first);
            return found != now.end() && found->second == image.second;
        });
        if (!isSame) m_memAPI.markEdited();
    }
    if (!m_memAPI.midiReceive()->isMultiDue()) checkPlaces(); // else it is read with its own
    // What comes before also runs after a failure, since some features may have been replaced by
    // then.
    if (!ok) return;
    m_wasSynchronised = true;
    m_modeIsShared = false;
}

void UsersWork::synchronised(CSyncManager::SyncFeature feature, ZentraEditorMidi::SyncDirection direction) {
    const bool isReplaced = direction == ZentraEditorMidi::SyncDirection::Receive;
    using enum CSyncManager::SyncFeature;
    // Stays 0 for a feature that has no bit, and then no mask or flag changes.
    unsigned work = 0;
    if (feature == SyncFeature_AllVoices)
        work = workOf(CSyncManager::Voice);
    else if (feature >= SyncFeature_UserBank1 && feature <= SyncFeature_Favorites)
        work = FirstBank << (feature - SyncFeature_UserBank1);
    else if (feature == SyncFeature_GlobalData)
        work = workOf(CSyncManager::Global);
    else if (feature == SyncFeature_VoiceModeData && m_memAPI.isVoiceMode())
        work = VoiceModeSettings;
    else if (feature == SyncFeature_CurrentData)
        work = workOf(CSyncManager::Current);
    m_known |= work;
    if (work == Multi && isReplaced) setVoicesOfMultiShared(true);
    // Without names, checkPlaces reads the program as a new one, even where end() leaves it the
    // user's own.
    if (feature == SyncFeature_CurrentData && isReplaced) m_namesOfVoices.clear(); // though edited since
    // The instrument forgets what it hasn't stored.
    const bool isOver = (isReplaced || (work & StoredVoices)) && end(work);
    // Sending the master's data or a multi never gets here with isOver set: only receiving, or
    // stored voices in either direction, end the user's own work.
    if (isOver && work == Master) m_memAPI.set(kEditFlag::kGlobal, 0);
    if (isOver && work == Multi) m_memAPI.set(kEditFlag::kMulti, 0);
}

bool UsersWork::isUntouched() const {
    // A synchronisation may leave no edit flag behind, so it is asked for separately.
    return m_memAPI.face()->isFreshDocument() && !m_wasSynchronised && m_memAPI.get(kEditFlag::kAll) == 0;
}

ExchangeScope::ExchangeScope(ZentraIMemAPI& memAPI, bool applies)
    : m_lock(memAPI), m_work(memAPI.usersWork()), m_before(m_work.m_isExchanging) {
    // An inner scope that doesn't apply can't switch off an outer one that does.
    m_work.m_isExchanging = m_before || applies;
}

ExchangeScope::~ExchangeScope() {
    // This runs before m_lock is released, as members are destroyed after the body, so no other
    // holder of the lock sees the flag of a scope that has ended.
    m_work.m_isExchanging = m_before;
}
