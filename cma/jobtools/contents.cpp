/*
 * Works out the numbers of stored contents, opens and closes their files, gets and sets their
 * names, and turns the results of these calls into job results. Voice and performance numbers come
 * from bank and program alone, while the rest goes through m_work or a file that it has opened.
 * The name setters take the text out of a model and end in one shared helper. Mixing voices answer
 * with error codes of their own instead of the general one.
 */
#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/bankselect.h"
#include "cma/tables/elements.h"
#include "cma/updaters/sendmessagetools.h"
#include "contsrv/results.h"
#include "contsrv/work.h"

namespace CMA {

namespace {

using ContSrv::_ContType;
using ContSrv::ContentNumber_All;
using ContSrv::ContentNumber_Temporary;
using ContSrv::ContentNumber_Void;
using namespace JOB;

// Any failure becomes the same Result_UnknownError, so callers can't tell the reasons apart.
// Results that matter to them have to be picked out before this is called.
constexpr std::uint32_t succeeded(std::uint32_t result) {
    return result == ContSrv::ContRes_Success ? Result_Success : Result_UnknownError;
}

// An empty content has a name too.
std::uint32_t getName(ContSrv::Work& work, _ContType type, std::uint32_t number, std::string& name) {
    // The empty content is handled ahead of succeeded, which would report it as an error.
    const auto result = work.getContentName(type, number, name);
    return result == ContSrv::ContRes_EmptyContent ? Result_Success : succeeded(result);
}

std::uint32_t getName(ContSrv::Work& work, _ContType preset, _ContType user, std::uint32_t number,
                      std::uint8_t bank, std::string& name) {
    // A bank other than 0 or 1 is refused before the contents are asked, and the name stays as it
    // was.
    return bank > 1 ? Result_ArgumentError : getName(work, bank == 1 ? user : preset, number, name);
}

std::uint32_t setName(ContSrv::Work& work, _ContType type, std::uint32_t number, const std::string& name) {
    return succeeded(work.setContentName(type, number, name.c_str(), true));
}

// The name is taken by value because addCategoryString changes it in place; the caller's text
// stays without the category. Only one pair of categories is given, and the other pair is passed
// as void.
std::uint32_t setName(ContSrv::Work& work, _ContType type, std::uint32_t number, std::string name,
                      std::uint8_t categoryMain, std::uint8_t categorySub) {
    ContSrv::Work::addCategoryString(name, categoryMain, categorySub, ContentNumber_Void, ContentNumber_Void);
    return setName(work, type, number, name);
}

} // namespace

std::uint32_t JobTools::getVoiceContentNumber(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program) {
    // Each value gets a byte of its own, so different banks and programs can't share a number. Msb
    // 63, lsb 8 and program 5 give 0x3F0805.
    return std::uint32_t{msb} << 16 | std::uint32_t{lsb} << 8 | program;
}

std::uint32_t JobTools::getVoiceContentNumber(std::uint8_t bankIndex, std::uint8_t program) {
    // An index past the table has no bank select to build a number from, so the void number tells
    // the caller that there is no such voice.
    if (bankIndex >= std::size(voiceBankSelTable)) return ContentNumber_Void;
    const auto bank = voiceBankSelTable[bankIndex];
    return getVoiceContentNumber(bank.msb, bank.lsb, program);
}

// A bank that isn't in the table needs no test of its own. The search then returns the end, the
// index becomes the table's size, and the overload below answers with the temporary number. This
// holds as long as the table's size fits into 8 bits.
std::uint32_t JobTools::getPerfContentNumber(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program) {
    const auto* bank = std::ranges::find(multiBankSelTable, BankSelect{msb, lsb});
    const auto index = static_cast<std::uint8_t>(bank - std::begin(multiBankSelTable));
    return getPerfContentNumber(index, program);
}

std::uint32_t JobTools::getPerfContentNumber(std::uint8_t bankIndex, std::uint8_t program) {
    // Banks follow each other in steps of 128: bank 2 and program 5 give 2 * 128 + 5 = 261. The
    // program has to be from 0 to 127, as 128 would already be the first of the next bank.
    return bankIndex < std::size(multiBankSelTable) ? bankIndex * 128u + program : ContentNumber_Temporary;
}

std::unique_ptr<ContSrv::DataFile> JobTools::openContentDataFile(_ContType type, std::uint32_t number,
                                                                 std::uint32_t mode) {
    std::string path;
    // The path is used only when the lookup succeeded; otherwise null is returned without trying
    // to open anything.
    const auto result = m_work->getDataFilePath(type, number, path);
    return result == ContSrv::ContRes_Success ? openContentDataFile(path.c_str(), mode) : nullptr;
}
std::unique_ptr<ContSrv::DataFile> JobTools::openContentDataFile(const char* path, std::uint32_t mode) {
    return m_work->openDataFile(path, mode);
}
std::unique_ptr<ContSrv::Data> JobTools::catchContentData(ContSrv::DataFile* file) {
    return file->openData();
}
// Ownership of the data passes to the file here, so the caller must not keep pointers into it. The
// file itself stays open until closeContentDataFile takes it.
std::uint32_t JobTools::releaseContentData(ContSrv::DataFile* file, std::unique_ptr<ContSrv::Data> data) {
    return succeeded(file->closeData(std::move(data)));
}
std::uint32_t JobTools::closeContentDataFile(std::unique_ptr<ContSrv::DataFile> file) {
    return succeeded(m_work->closeDataFile(std::move(file), ContSrv::ContType_Void));
}

std::uint32_t JobTools::getWaveformContentName(std::uint32_t number, std::uint8_t bank, std::string& name) {
    return getName(*m_work, ContSrv::ContType_PresetWaveform, ContSrv::ContType_Waveform, number, bank, name);
}
std::uint32_t JobTools::getArpeggioContentName(std::uint32_t number, std::uint8_t bank, std::string& name) {
    return getName(*m_work, ContSrv::ContType_PresetArpeggio, ContSrv::ContType_Arpeggio, number, bank, name);
}

std::uint32_t JobTools::setVoiceContentName(std::uint32_t number, VoiceParameterModel& voice) {
    auto& block = voice.common.param8;
    return setName(*m_work, ContSrv::ContType_Voice, number, voice.common.name.getString(),
                   block.value(VoiceCommonParam8::VoiceCategory1Main),
                   block.value(VoiceCommonParam8::VoiceCategory1Sub));
}

std::uint32_t JobTools::setMultiContentName(_ContType type, std::uint32_t number,
                                            MultiParameterModel& multi) {
    const auto name = multi.common.name.getString();
    // Only a performance has a category in its name. Any other type is stored under the multi
    // type, whatever was passed in.
    if (type != ContSrv::ContType_Performance) return setName(*m_work, ContSrv::ContType_Multi, number, name);
    auto& block = multi.common.param8;
    return setName(*m_work, type, number, name, block.value(MultiCommonParam8::PerformanceCategoryMain),
                   block.value(MultiCommonParam8::PerformanceCategorySub));
}

std::uint32_t JobTools::setMasterContentName(std::uint32_t number, MasterParameterModel& master) {
    return setName(*m_work, ContSrv::ContType_Master, number, master.common.name.getString());
}

// Both names stand in one text, in columns of 13 and 12 characters.
std::uint32_t JobTools::setRemoteContentName(std::uint32_t number, RemoteParameterModel& remote) {
    auto text = remote.common.templateName.getString();
    // resize cuts as well as pads, so the second name starts at offset 13 in either case. A name
    // of 5 characters gets 8 spaces, and one of 15 loses its last 2.
    text.resize(13, ' ');
    text += remote.common.vstiName.getString();
    // 25 is 13 + 12, the end of the second column.
    text.resize(25, ' ');
    return setName(*m_work, ContSrv::ContType_Remote, number, text);
}

std::uint32_t JobTools::copyMixingVoiceAll(_ContType sourceType, std::uint32_t sourceNumber,
                                           _ContType targetType, std::uint32_t targetNumber) {
    const auto result = m_work->copyMixingVoice(sourceType, sourceNumber, ContentNumber_All, targetType,
                                                targetNumber, ContentNumber_All);
    switch (result) {
    case ContSrv::ContRes_Success:
        return Result_Success;
    // Having had nothing to copy is kept apart from success and from failure, so the caller can
    // decide what it means.
    case ContSrv::ContRes_DoNothing:
        return Result_DoNothing;
    case ContSrv::ContRes_MixingVoiceFull:
        // Only a full store sends this message; the other failures are just returned.
        m_sendTools->sendBdaMessage();
        return Result_MixingVoiceFullError;
    default:
        return Result_MixingVoiceContentsError;
    }
}

std::uint32_t JobTools::removeMixingVoice(_ContType type, std::uint32_t number, std::uint32_t voice) {
    const auto result = m_work->removeMixingVoice(type, number, voice);
    if (result == ContSrv::ContRes_DoNothing) return Result_DoNothing;
    return result == ContSrv::ContRes_Success ? Result_Success : Result_MixingVoiceContentsError;
}

// Asks for the sum over all multis. One free place is enough: with a capacity of 128, 127 used
// passes and 128 doesn't. The message is sent only when the store is full and `notify` is set, so
// a caller can also check quietly; a failed query never sends it.
std::uint32_t JobTools::checkMixingVoiceStoreSpace(bool notify) {
    std::uint32_t used = 0;
    std::uint32_t capacity = 0;
    const auto result = m_work->getMixingVoiceSum(ContSrv::ContType_Multi, ContentNumber_All, used, capacity);
    if (result != ContSrv::ContRes_Success) return Result_MixingVoiceContentsError;
    if (used < capacity) return Result_Success;
    if (notify) m_sendTools->sendBdaMessage();
    return Result_MixingVoiceFullError;
}

} // namespace CMA
