// Jobs on whole programs, edited and stored.

#include "cma/jobs/transfers.h"
#include "cma/jobs/voiceinit.h"
#include "cma/jobs/voices.h"
#include "cma/jobtools/contentdata.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "console/userswork.h"
#include "console/zentraassistant.h"
#include "console/zentrabackend.h"
#include "console/zentraimemapi.h"
#include "contsrv/data.h"
#include "contsrv/file.h"
#include "contsrv/voicenumbers.h"
#include "contsrv/work.h"

#include <algorithm>
#include <array>

namespace {

using namespace ContSrv;

// Any result but Result_Success counts as not done, including those that are no real error.
bool isDone(std::uint32_t result) {
    return result == CMA::JOB::Result_Success;
}

} // namespace

// The conditions run from left to right: the part is checked before it is cast and used, and the
// voice is counted as stored only after the job has succeeded. The number is split into bank MSB,
// bank LSB and program, so 0x3F0805 becomes 63, 8 and 5.
bool ZentraAssistant::storePartVoice(int part, std::uint32_t number) {
    return ZentraIMemAPI::isPart(part) &&
           isDone(m_backEnd->jobs->storeMixVoice(
               static_cast<std::uint16_t>(part), static_cast<std::uint8_t>(number >> 16),
               static_cast<std::uint8_t>(number >> 8), static_cast<std::uint8_t>(number), true)) &&
           countStored(number);
}

// Works without a part, so there is no part to check. The number is split as in storePartVoice().
bool ZentraAssistant::storeVoice(std::uint32_t number) {
    return isDone(m_backEnd->jobs->storeVoice(static_cast<std::uint8_t>(number >> 16),
                                              static_cast<std::uint8_t>(number >> 8),
                                              static_cast<std::uint8_t>(number), true)) &&
           countStored(number);
}

// The instrument may lack what the user has stored.
bool ZentraAssistant::countStored(std::uint32_t number) {
    // The result is true in every case, which lets the call stand at the end of a chain of
    // conditions without changing its outcome.
    usersWork().voiceStored(number);
    return true;
}

bool ZentraAssistant::initializeMixing(bool all, bool gm, bool common, std::bitset<16> parts,
                                       std::bitset<2> audioInputs) {
    // The sets travel as bit masks, with part 0 in the lowest bit: parts 0 and 2 give 1 + 4 = 5.
    return isDone(
        m_backEnd->jobs->ask(CMA::InitMix{all, gm, common, static_cast<std::uint16_t>(parts.to_ulong()),
                                          static_cast<std::uint8_t>(audioInputs.to_ulong())}));
}

bool ZentraAssistant::initializePartVoice(int part, bool all, bool waves, bool common,
                                          std::bitset<8> elements) {
    // Building the job changes nothing in the voice yet. It runs only if the part is valid, and
    // takes the elements as a mask in which 0 and 3 give 1 + 8 = 9.
    CMA::JobVoiceInitNormal job(*instrument()->getJobTools());
    return ZentraIMemAPI::isPart(part) &&
           isDone(job.initialize(static_cast<std::uint16_t>(part), all, waves, common,
                                 static_cast<std::uint8_t>(elements.to_ulong())));
}

bool ZentraAssistant::initializeDrumKeys(int part, bool all, bool waves, bool common, std::bitset<73> keys) {
    // The array starts without defined values, so the loop has to fill all 73 places, false ones
    // included.
    std::array<bool, 73> selected;
    for (std::size_t key = 0; key < selected.size(); ++key) selected[key] = keys[key];
    CMA::JobVoiceInitDrum job(*instrument()->getJobTools());
    return ZentraIMemAPI::isPart(part) &&
           isDone(job.initialize(static_cast<std::uint16_t>(part), all, waves, common, selected));
}

bool ZentraAssistant::reflectInitialMulti(int templateNumber) {
    constexpr bool withResult = true;
    return isDone(
        m_backEnd->jobs->reflectInitialMulti(static_cast<std::uint16_t>(templateNumber), withResult));
}

// Loads a stored multi, whose mixing voices count from then on.
bool ZentraAssistant::selectMultiNumber(int number) {
    constexpr bool force = true;
    constexpr bool withResult = true;
    // The number is cut to a byte, so it must lie between 0 and 255; 256 would select multi 0.
    const auto stored = static_cast<std::uint8_t>(number);
    // The catalogue and the model learn the new number before the multi is loaded. Loading it
    // first would happen while both still name the previous multi.
    work()->setCurrentMultiNumber(ContType_Multi, stored);
    instrument()->getAdditionalModel()->multi.param8.write(CMA::ADD::MultiParam8::ProgramNumber, stored,
                                                           force);
    return isDone(m_backEnd->jobs->reflectMulti(stored, withResult));
}

// A voice that isn't there has no bytes.
QByteArray ZentraAssistant::readContent(std::uint32_t number) const {
    std::string path;
    // The path is used only if the catalogue has found the voice.
    const bool exists = work()->getDataFilePath(ContType_Voice, number, path) == ContRes_Success;
    return exists ? readWholeFile(path) : QByteArray();
}

bool ZentraAssistant::isVoiceStored(int part) const {
    // The namespace is needed, because the plain name would find this method instead of the
    // function.
    return CMA::isVoiceStored(*instrument()->getJobTools(), static_cast<std::uint16_t>(part));
}

QByteArray ZentraAssistant::readStoredVoices() const {
    std::vector<_ContentInfo> voices;
    work()->getContentInfoList(ContType_Voice, voices);
    // The bytes of all voices follow each other without lengths or separators. They serve to see
    // whether anything differs, not to be taken apart again. A voice called "Pad" with flag 2
    // starts with four bytes: the three letters and a 2.
    QByteArray bytes;
    for (const auto& voice : voices) {
        bytes += voice.contentName.c_str();
        bytes += static_cast<char>(voice.favoriteFlag);
        // Presets and mixing voices add their name and flag alone, as the file is read just for
        // the user's normal and drum voices.
        const bool isUsers =
            NormalVoices.contains(voice.contentNumber) || DrumVoices.contains(voice.contentNumber);
        if (isUsers) bytes += readContent(voice.contentNumber);
    }
    return bytes;
}

// Without bytes, the place is emptied. The name finds the place, so it comes first.
bool ZentraAssistant::writeContent(const QString& name, const QByteArray& data, std::uint32_t number,
                                   bool last) {
    if (data.isEmpty()) {
        // A mixing voice is removed by its place in the multi, which is the low byte of the
        // number: 0x05 at the end means place 5. Other voices are removed by their whole number.
        const auto removed = MixingVoiceAliases.contains(number)
                                 ? work()->removeMixingVoice(ContType_Multi, 0, number & 0xFF)
                                 : work()->removeContent(ContType_Voice, number);
        // A place that was empty before counts as emptied, so repeating the call does no harm to
        // the result.
        return (removed == ContRes_Success || removed == ContRes_DoNothing ||
                removed == ContRes_EmptyContent) &&
               countStored(number);
    }
    std::string path;
    // Each step runs only if the one before it succeeded, so a place without a name gets no file,
    // and the voice counts as stored after the file is written.
    return work()->setContentName(ContType_Voice, number, name.toLatin1(), last) == ContRes_Success &&
           work()->getDataFilePath(ContType_Voice, number, path) == ContRes_Success &&
           File::setFile(path, data.data(), static_cast<std::uint32_t>(data.size())) && countStored(number);
}

// Tries the bytes out in a temporary model, so the voices being edited stay as they are. Bytes
// that can't be read as a voice give false whether drum is true or false.
bool ZentraAssistant::isVoice(const QByteArray& data, bool drum) const {
    Data content(OpenMode_Read, static_cast<std::uint32_t>(data.size()));
    // The buffer was made with the size of the data, so the copy fills it exactly.
    std::ranges::copy(data, reinterpret_cast<char*>(content.getData()));
    const auto models = instrument()->getJobTools()->createTemporaryModel();
    if (!isDone(CMA::Content::readVoice(*models, content, 0))) return false;
    return (models->getVoiceModel(0)->getVoiceType() == CMA::VoiceParameterModel::DrumVoice) == drum;
}

bool ZentraAssistant::renameVoice(std::uint32_t number, const QString& name) {
    auto& tools = *instrument()->getJobTools();
    // The stored voice is read into a temporary model, renamed there and stored under the same
    // number. The parts' edited voices are not involved, and a voice that can't be read is not
    // written back.
    const auto models = tools.createTemporaryModel();
    if (!isDone(CMA::readVoice(tools, number, *models))) return false;
    models->getVoiceModel(0)->common.name.setString(name.toLatin1().constData(), false);
    return isDone(CMA::storeVoice(tools, *models, 0, number)) && countStored(number);
}
