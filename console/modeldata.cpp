// The edited programs as images, the banks of voices, and what gives parameters their initial values.

#include "cma/assistant/assistant.h"
#include "console/csynchronousbulksender.h"
#include "console/userswork.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "contsrv/contenttypes.h"

#include <QDataStream>
#include <QIODevice>
#include <QScopedValueRollback>

#include <algorithm>

namespace {

// Callers know a bank by its position in the table below, while MIDI knows it by the bank select
// pair msb and lsb. The two flags are independent: Drum User has both, Normal GM has neither, and
// Mixing counts as a user bank without being a drum bank.
struct Bank {
    int msb;
    int lsb;
    const char* name;
    const char* shortName;
    bool isDrum = false;
    bool isUser = false;
};
// The order matters, because the position is the bank number that the methods below take and
// return. A row put in the middle would shift the numbers after it; Drum Preset, for one, is 14
// since fourteen rows come before it. The pairs of msb and lsb have to stay distinct, as the
// search by bank select stops at the first match.
constexpr Bank banks[] = {
    {63, 0, "Normal Preset 1", "PR1"},
    {63, 1, "Normal Preset 2", "PR2"},
    {63, 2, "Normal Preset 3", "PR3"},
    {63, 3, "Normal Preset 4", "PR4"},
    {63, 4, "Normal Preset 5", "PR5"},
    {63, 5, "Normal Preset 6", "PR6"},
    {63, 6, "Normal Preset 7", "PR7"},
    {63, 7, "Normal Preset 8", "PR8"},
    {63, 8, "Normal User 1", "US1", false, true},
    {63, 9, "Normal User 2", "US2", false, true},
    {63, 10, "Normal User 3", "US3", false, true},
    {63, 11, "Normal User 4", "US4", false, true},
    {0, 0, "Normal GM", "GM"},
    {127, 0, "Drum GM", "GD", true},
    {63, 32, "Drum Preset", "PD", true},
    {63, 40, "Drum User", "UD", true, true},
    {63, 60, "Mixing", "MV", false, true},
};

// Gives null for a position outside the table, which the callers turn into E_FAIL or false. With
// 17 rows, 16 is the last valid position, and both -1 and 17 give null.
const Bank* bankAt(int index) {
    return index >= 0 && index < static_cast<int>(std::size(banks)) ? &banks[index] : nullptr;
}

// What a part does to its voice, in the order in which it is copied.
constexpr ParameterAddress partOffsets[] = {
    kMultiPartParam8::kPartMode,
    kMultiPartParam8::kPitchBendRangeUpper,
    kMultiPartParam8::kPitchBendRangeLower,
    kMultiPartParam8::kNoteShift,
    kMultiPartParam8::kPortamentoSwitch,
    kMultiPartParam8::kPortamentoTime,
    kMultiPartParam8::kPortamentoMode,
    kMultiPartParam8::kAegAttackTime,
    kMultiPartParam8::kAegDecayTime,
    kMultiPartParam8::kAegSustainLevel,
    kMultiPartParam8::kAegReleaseTime,
    kMultiPartParam8::kFegAttackTime,
    kMultiPartParam8::kFegDecayTime,
    kMultiPartParam8::kFegSustainLevel,
    kMultiPartParam8::kFegReleaseTime,
    kMultiPartParam8::kFegDepth,
    kMultiPartParam8::kFilterCutoffFrequency,
    kMultiPartParam8::kFilterResonanceWidth,
};

HRESULT resultOf(bool done) {
    return done ? S_OK : E_FAIL;
}

// Both hand on to the assistant, under the lock.
template <typename... Arguments, typename... Values>
HRESULT readImage(ZentraIMemAPI& memAPI, QByteArray& data, QByteArray (ZentraAssistant::*read)(Arguments...),
                  Values... values) {
    // The image goes into a local first, so data keeps its old bytes when there is no assistant or
    // the image is empty; both count as failure. Arguments and Values are deduced apart, which
    // lets a caller pass an int where the method takes another integer type.
    const MemAPILock lock(memAPI);
    QByteArray image = memAPI.assistant() ? (memAPI.assistant()->*read)(values...) : QByteArray();
    if (image.isEmpty()) return E_FAIL;
    data = std::move(image);
    return S_OK;
}
template <typename... Arguments, typename... Values>
HRESULT writeImage(ZentraIMemAPI& memAPI, const QByteArray& data,
                   bool (ZentraAssistant::*write)(const QByteArray&, Arguments...), Values... values) {
    // Some callers, such as setArpeggioData, hold the lock already when they get here, so one
    // thread has to be able to take MemAPILock more than once.
    const MemAPILock lock(memAPI);
    return resultOf(memAPI.assistant() && (memAPI.assistant()->*write)(data, values...));
}

} // namespace

HRESULT ZentraIMemAPI::bankIndexFromBankSelect(int msb, int lsb, int& bank) {
    // Both halves have to match: 63 with 32 gives 14, while 63 with 12 is in no row, so the call
    // fails and bank keeps its value.
    const auto found =
        std::ranges::find_if(banks, [&](const Bank& each) { return each.msb == msb && each.lsb == lsb; });
    if (found == std::end(banks)) return E_FAIL;
    bank = static_cast<int>(found - banks);
    return S_OK;
}

HRESULT ZentraIMemAPI::bankSelectFromBankIndex(int bank, int& msb, int& lsb) {
    const Bank* found = bankAt(bank);
    if (!found) return E_FAIL;
    msb = found->msb;
    lsb = found->lsb;
    return S_OK;
}

HRESULT ZentraIMemAPI::getBankName(int bank, QString& name) {
    const Bank* found = bankAt(bank);
    if (found) name = found->name;
    return resultOf(found);
}

HRESULT ZentraIMemAPI::getBankShortName(int bank, QString& name) {
    const Bank* found = bankAt(bank);
    if (found) name = found->shortName;
    return resultOf(found);
}

bool ZentraIMemAPI::isDrumBank(int bank) {
    const Bank* found = bankAt(bank);
    return found && found->isDrum;
}

// Also false for a number outside the table, so setContentData and renameVoice need no range check
// of their own for the bank.
bool ZentraIMemAPI::isUserBank(int bank) {
    const Bank* found = bankAt(bank);
    return found && found->isUser;
}

HRESULT ZentraIMemAPI::getMultiCommonData(QByteArray& data) {
    return readImage(*this, data, &ZentraAssistant::readMultiData, m_voiceMode.load());
}

HRESULT ZentraIMemAPI::setMultiCommonData(const QByteArray& data) {
    return writeImage(*this, data, &ZentraAssistant::writeMultiData, m_voiceMode.load());
}

HRESULT ZentraIMemAPI::getPartData(QByteArray& data, int part) {
    return readImage(*this, data, &ZentraAssistant::readMultiPartData, part);
}

HRESULT ZentraIMemAPI::setPartData(const QByteArray& data, int part) {
    return writeImage(*this, data, &ZentraAssistant::writeMultiPartData, part);
}

HRESULT ZentraIMemAPI::getPartVoiceOffsets(QByteArray& data, int part) {
    // Checked before data is cleared, so a wrong part leaves the caller's bytes alone.
    if (!isPart(part)) return E_FAIL;
    const MemAPILock lock(*this);
    data.clear();
    QDataStream stream(&data, QIODevice::WriteOnly);
    // The values follow each other without names or a count. Their meaning rests on the position
    // in partOffsets alone, so a change to that list changes how existing images are read.
    for (const auto& offset : partOffsets) stream << get(offset.at(part));
    return S_OK;
}

HRESULT ZentraIMemAPI::setPartVoiceOffsets(const QByteArray& data, int part) {
    // The 18 addresses at 4 bytes each make 72 bytes, and another size is refused before a
    // parameter is touched. This also ensures that each read below finds a whole value.
    if (!isPart(part) || data.size() != sizeof(std::int32_t) * std::size(partOffsets)) return E_FAIL;
    const MemAPILock lock(*this);
    QDataStream stream(data);
    for (const auto& offset : partOffsets) {
        std::int32_t value;
        stream >> value;
        set(offset.at(part), value);
    }
    return S_OK;
}

HRESULT ZentraIMemAPI::restoreKnob(const ParameterAddress& knob, int value) {
    const MemAPILock lock(*this);
    // The status has to last while set runs. It does, because the return value is computed before
    // the locals are destroyed.
    const CMA::ActionStatusScope unturned(assistant()->instrument()->getActionStateTool(),
                                          CMA::ActionStatus_ResetControllers);
    return set(knob, value);
}

HRESULT ZentraIMemAPI::getArpeggioData(QByteArray& data) {
    return readImage(*this, data, &ZentraAssistant::readArpeggioData);
}

HRESULT ZentraIMemAPI::setArpeggioData(const QByteArray& data) {
    const MemAPILock lock(*this);
    // The flag is off only while the image is written. Being declared after the lock, the rollback
    // is destroyed first, so the flag has its old value again before the lock is released.
    const QScopedValueRollback keepsVoices(m_followsArpeggios, false);
    return writeImage(*this, data, &ZentraAssistant::writeArpeggioData);
}

HRESULT ZentraIMemAPI::getPartArpeggioData(QByteArray& data, int part) {
    return readImage(*this, data, &ZentraAssistant::readPartArpeggioData, part);
}

HRESULT ZentraIMemAPI::setPartArpeggioData(const QByteArray& data, int part) {
    const MemAPILock lock(*this);
    // The same guard as in setArpeggioData, since the arpeggio data of a single part is written
    // here.
    const QScopedValueRollback keepsVoices(m_followsArpeggios, false);
    return writeImage(*this, data, &ZentraAssistant::writePartArpeggioData, part);
}

HRESULT ZentraIMemAPI::getPartArpeggioFlags(QByteArray& data, int part) {
    return readImage(*this, data, &ZentraAssistant::readPartArpeggioFlags, part);
}

HRESULT ZentraIMemAPI::setPartArpeggioFlags(const QByteArray& data, int part) {
    return writeImage(*this, data, &ZentraAssistant::writePartArpeggioFlags, part);
}

HRESULT ZentraIMemAPI::getPartVoiceData(QByteArray& data, int part) {
    return readImage(*this, data, &ZentraAssistant::readVoiceData, part);
}

HRESULT ZentraIMemAPI::setPartVoiceData(const QByteArray& data, int part) {
    const MemAPILock lock(*this);
    // Effect types are not followed during the write. The rollback restores the previous value
    // when the write fails, too.
    const QScopedValueRollback announcesTypes(m_followsEffectTypes, false);
    return writeImage(*this, data, &ZentraAssistant::writeVoiceData, part);
}

HRESULT ZentraIMemAPI::getContentData(QByteArray& data, int bank, int program) {
    const MemAPILock lock(*this);
    const auto number = voiceNumber(bank, program);
    // A bank and program that have no voice number fail here. Unlike in readImage, an empty
    // content is handed on with S_OK.
    if (number == ContSrv::ContentNumber_Void || !assistant()) return E_FAIL;
    data = assistant()->readContent(number);
    return S_OK;
}

bool ZentraIMemAPI::isVoiceStored(int part) {
    const MemAPILock lock(*this);
    // Without an assistant the voice counts as stored, so the caller sees nothing unsaved.
    return !assistant() || assistant()->isVoiceStored(part);
}

HRESULT ZentraIMemAPI::setContentData(const QString& name, const QByteArray& data, int bank, int program) {
    const MemAPILock lock(*this);
    // Only a null name is refused; QString tells it apart from an empty one, which passes. The
    // bank check keeps the presets from being overwritten.
    if (name.isNull() || !isUserBank(bank) || !assistant()) return E_FAIL;
    const std::uint32_t number = voiceNumber(bank, program);
    // Has to be read before the write replaces it. The old content goes to the bulk sender and
    // later decides whether the edit flags change: writing the same bytes again sets none.
    const QByteArray before = assistant()->readContent(number);
    if (!assistant()->writeContent(name, data, number)) return E_FAIL;
    if (isSynchronised()) m_bulkSender->enqueue({bank, program, before});
    // Parts that play what was there have a voice now that is stored nowhere.
    for (int part = 0; before != data && part < (m_voiceMode ? 1 : partCount); ++part)
        if (voiceOfPart(part) == number) set(kEditFlag::kVoice.at(part), 1);
    return markEdited();
}

HRESULT ZentraIMemAPI::renameVoice(int bank, int program, const QString& name) {
    const MemAPILock lock(*this);
    const std::uint32_t number = voiceNumber(bank, program);
    if (!isUserBank(bank) || !assistant()) return E_FAIL;
    const QByteArray before = assistant()->readContent(number);
    if (!assistant()->renameVoice(number, name)) return E_FAIL;
    // Queued only once the renaming has worked, together with the content from before it. The edit
    // flags of parts that play this voice stay as they are, unlike in setContentData.
    if (isSynchronised()) m_bulkSender->enqueue({bank, program, before});
    return markEdited();
}

bool ZentraIMemAPI::isVoice(const QByteArray& data, bool drum) {
    const MemAPILock lock(*this);
    return assistant() && assistant()->isVoice(data, drum);
}

HRESULT ZentraIMemAPI::resetParamToDefault(std::int16_t block, std::int16_t param, std::int16_t index) {
    // The default is written through the ordinary setter, so a refused write shows in the result.
    return MAPI_setIndParam(block, param, index, MAPI_getIndParamDefault(block, param, index));
}

bool ZentraIMemAPI::initializeMicroTuning(int tuning) {
    const MemAPILock lock(*this);
    return assistant() && assistant()->initializeMicroTuning(tuning);
}

bool ZentraIMemAPI::initializeAllMicroTunings() {
    const MemAPILock lock(*this);
    return assistant() && assistant()->initializeAllMicroTunings();
}

HRESULT ZentraIMemAPI::resetControllerAssignments() {
    HRESULT result = S_OK;
    const auto first = kSystemParam8::kRbControlNumber;
    const auto last = kSystemParam8::kAssignableSwitch2Assign;
    // Walks through the numbers from first to last, both included, and so resets the parameters
    // between them without naming them. This needs both addresses to share a block and to keep
    // this order. A failure is remembered, but the rest are still reset.
    for (std::int16_t param = first.param; param <= last.param; ++param)
        if (resetParamToDefault(first.block, param, 0) != S_OK) result = E_FAIL;
    return result;
}

HRESULT ZentraIMemAPI::clearEffectBypass() {
    HRESULT result = S_OK;
    for (const auto& bypass :
         {kEfBypassSwitchParam8::kReverb, kEfBypassSwitchParam8::kChorus, kEfBypassSwitchParam8::kInsertion})
        if (set(bypass, 0) != S_OK) result = E_FAIL;
    return result;
}

HRESULT ZentraIMemAPI::arpeggioTypeParam(int slot, std::int16_t& block, std::int16_t& param) {
    if (slot < 0 || slot > 4) return E_FAIL;
    const auto first = kArpeggioPartParam16::kAssignTypeSf1;
    block = first.block;
    // The five slots have consecutive numbers, so slot 3 is first.param + 3. The sum is an int,
    // hence the cast.
    param = static_cast<std::int16_t>(first.param + slot);
    return S_OK;
}

HRESULT ZentraIMemAPI::initializeMixing(bool all, bool gm, bool common, std::bitset<partCount> parts,
                                        std::bitset<2> audioInputs, bool fromTemplate, int templateNumber) {
    {
        const MemAPILock lock(*this);
        // The inner block ends the suspension and then the lock before sendEditedProgram is
        // called, so MIDI output is no longer suspended by this object when the program is sent.
        const SuspendedMidiOutput silence(*this);
        if (!assistant()) return E_FAIL;
        // From a template, only its number reaches the assistant. A failure leaves before the
        // compare baseline and the edit flags are touched, and nothing is sent.
        const bool done = fromTemplate ? assistant()->reflectInitialMulti(templateNumber)
                                       : assistant()->initializeMixing(all, gm, common, parts, audioInputs);
        if (!done) return E_FAIL;
        if (all && gm && !fromTemplate) m_usersWork->setVoicesOfMultiShared(false); // they are removed here
        captureCompareBaseline();
        for (int part = 0; part < partCount; ++part)
            if (all || parts[part]) set(kEditFlag::kVoice.at(part), 0);
        MAPI_flushUndoBuffers();
    }
    sendEditedProgram();
    return S_OK;
}

HRESULT ZentraIMemAPI::initializePartVoice(int part, bool all, bool waves, bool common,
                                           std::bitset<8> elements) {
    // The job runs inside initializeVoice, under its lock and after its check for an assistant, so
    // it can use the pointer directly. Capturing by reference works because the job has finished
    // when the call returns.
    return initializeVoice(
        part, [&] { return assistant()->initializePartVoice(part, all, waves, common, elements); });
}

HRESULT ZentraIMemAPI::initializeDrumKeys(int part, bool all, bool waves, bool common,
                                          std::bitset<drumKeyCount> keys) {
    return initializeVoice(part,
                           [&] { return assistant()->initializeDrumKeys(part, all, waves, common, keys); });
}

HRESULT ZentraIMemAPI::initializeVoice(int part, const std::function<bool()>& job) {
    {
        const MemAPILock lock(*this);
        const SuspendedMidiOutput silence(*this);
        // When the job fails, the edit flag, the undo buffers and the baseline stay as they are,
        // and nothing is sent.
        if (!assistant() || !job()) return E_FAIL;
        set(kEditFlag::kVoice.at(part), 1); // it is stored nowhere
        MAPI_flushUndoBuffers();
        // Follows the job, so that later comparisons start from the initialised voice. Only this
        // part is captured, whereas initializeMixing captures the whole baseline.
        capturePartCompareBaseline(part);
    }
    sendEditedProgram();
    return S_OK;
}

void ZentraIMemAPI::sendEditedProgram() {
    m_bulkSender->sendProgram();
}
