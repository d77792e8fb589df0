// The editor's document: the user's voices, the edited programs of both modes and the settings.

#include "appcs/stationserver.h"
#include "console/cmidireceive.h"
#include "console/comparebuffers.h"
#include "console/editorprojectfile.h"
#include "console/userswork.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "contsrv/contenttypes.h"
#include "contsrv/file.h"
#include "contsrv/work.h"
#include "factory/factorycontent.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/iprefsquery.h"

#include <algorithm>

using namespace ContSrv;

namespace {

// The types of a mode's program.
struct ProgramTypes {
    _ContType multi, arpeggio, voices;
    // How many voice images a whole program of the mode has; areWhole and programIn count on it.
    std::size_t voiceCount;
};
constexpr ProgramTypes typesOfMulti{ContType_MultiModel, ContType_ArpeggioModel, ContType_VoiceModel, 16};
constexpr ProgramTypes typesOfVoice{ContType_VoiceModeMultiModel, ContType_VoiceModeArpeggioModel,
                                    ContType_VoiceModeVoiceModel, 1};

// Replaces what the images have under these three types. Types of the other mode stay, so both
// programs can be added to the same images.
void addProgram(ModelImages& images, const ProgramTypes& types, const EditedProgram& program) {
    images[types.multi] = {program.multi};
    images[types.arpeggio] = {program.arpeggio};
    images[types.voices] = program.voices;
}

// What a file holds beside the user's voices.
struct Document {
    // Tells which mode edited belongs to; otherMode is then the program of the opposite one, if
    // the file has it.
    bool ofVoiceMode;
    EditedProgram edited;
    std::optional<EditedProgram> otherMode;
    ModelImages images; // with the settings
};

// Images as many and as large as those of a document have to be.
std::optional<ModelImages> expectedImages(ZentraIMemAPI& memAPI) {
    // The program being edited serves as a pattern for the sizes, so its content doesn't matter.
    // Without a readable one there is nothing to compare with, and no file is accepted.
    const MemAPILock lock(memAPI);
    const auto edited = EditedProgram::read(memAPI);
    if (!edited) return std::nullopt;
    ModelImages images = memAPI.assistant()->readSettings();
    for (const auto& types : {typesOfMulti, typesOfVoice}) {
        addProgram(images, types, *edited);
        // The program read has the voice count of the current mode only. Its first voice is
        // repeated 16 times for the multi and once for the voice mode, so that either kind of file
        // can be checked in either mode.
        images[types.voices].assign(types.voiceCount, edited->voices.front());
    }
    // Only the size counts here: the mode takes one byte.
    images[ContType_EditorData] = {"m"};
    return images;
}

// Compares the number of images and the size of each, but not their content. A type that the file
// lacks isn't noticed here; readDocument looks after the programs itself. An image that couldn't
// be read is empty and fails by its size.
bool areWhole(const ModelImages& images, const ModelImages& expected) {
    return std::ranges::all_of(images, [&](const auto& ofType) {
        const auto& [type, found] = ofType;
        // The favourites may have any length, so only their number is fixed.
        if (type == ContType_FavoriteData) return found.size() == 1;
        return std::ranges::equal(found, expected.at(type), {}, &QByteArray::size, &QByteArray::size);
    });
}

// Looks for the multi alone and takes the other two for granted, so the caller has to make sure
// first that the three types come together. The images have no voice flags, hence one with its
// default value for each voice.
std::optional<EditedProgram> programIn(const ModelImages& images, const ProgramTypes& types) {
    if (!images.contains(types.multi)) return std::nullopt;
    EditedProgram program;
    program.multi = images.at(types.multi).front();
    program.arpeggio = images.at(types.arpeggio).front();
    program.voices = images.at(types.voices);
    program.voiceFlags.resize(types.voiceCount);
    return program;
}

// Nothing for what isn't a document, or is a damaged one.
std::optional<Document> readDocument(ZentraIMemAPI& memAPI, EditorProjectFile& file) {
    auto images = file.isSound() ? file.images() : std::nullopt;
    const auto expected = expectedImages(memAPI);
    if (!images || !expected || !areWhole(*images, *expected)) return std::nullopt;
    for (const auto& types : {typesOfMulti, typesOfVoice}) {
        // Each count is 0 or 1, so the sum is 0 for an absent program and 3 for a complete one.
        // Anything between would make programIn fail on a missing type.
        const auto present =
            images->count(types.multi) + images->count(types.arpeggio) + images->count(types.voices);
        if (present != 0 && present != 3) return std::nullopt;
    }
    // A file without a mode counts as one of the multi mode. Where there is one, areWhole has seen
    // to it that it has exactly one byte.
    const char mode = images->contains(ContType_EditorData) ? images->at(ContType_EditorData).front()[0]
                                                            : EditorMode::Multi;
    const bool ofVoiceMode = mode == EditorMode::Voice;
    auto edited = programIn(*images, ofVoiceMode ? typesOfVoice : typesOfMulti);
    // Refuses an unknown mode, and a file that has only the program of the mode it wasn't saved
    // in.
    if ((!ofVoiceMode && mode != EditorMode::Multi) || !edited) return std::nullopt;
    // Braces are evaluated from left to right, so the other program is copied out of the images
    // before they are moved away. The order of the members matters for this.
    return Document{ofVoiceMode, std::move(*edited),
                    programIn(*images, ofVoiceMode ? typesOfMulti : typesOfVoice), std::move(*images)};
}

} // namespace

// What a document holds beside the user's voices.
std::optional<ModelImages> ZentraIMemAPI::documentImages() {
    // Held to the end, so that programs, settings and mode belong to the same moment.
    // saveDocumentData has the lock already, so it has to allow nesting.
    const MemAPILock lock(*this);
    const auto edited = EditedProgram::read(*this);
    if (!edited) return std::nullopt;
    ModelImages images = assistant()->readSettings();
    addProgram(images, m_voiceMode ? typesOfVoice : typesOfMulti, *edited);
    if (m_compare->otherMode)
        addProgram(images, m_voiceMode ? typesOfMulti : typesOfVoice, *m_compare->otherMode);
    images[ContType_EditorData] = {QByteArray(1, m_voiceMode ? EditorMode::Voice : EditorMode::Multi)};
    images[ContType_FavoriteData] = {assistant()->readFavoriteFile()};
    return images;
}

bool ZentraIMemAPI::saveDocumentData(QByteArray& data) {
    if (!assistant()) return false;
    // Comes first, so that the edited program is saved and not the one that a comparison plays.
    endCompare();
    const MemAPILock lock(*this);
    const auto images = documentImages();
    QByteArray file = images ? EditorProjectFile::make(*assistant()->server(), *images) : QByteArray();
    if (file.isEmpty()) return false;
    // The caller's data and the count of saved edits change only here, once the file is complete.
    // After a failure the document still counts as edited.
    data = std::move(file);
    forgetEdits();
    return true;
}

HRESULT ZentraIMemAPI::markEdited() {
    const MemAPILock lock(*this);
    // Edits are counted rather than flagged. A save at 5 edits sets m_savedEdits to 5, and the
    // next edit makes 6, which isEditedSinceSaved finds different.
    ++m_edits;
    return set(kEditFlag::kAll, 1);
}

bool ZentraIMemAPI::isEditedSinceSaved() {
    const MemAPILock lock(*this);
    return m_edits != m_savedEdits;
}

void ZentraIMemAPI::forgetEdits() {
    const MemAPILock lock(*this);
    m_savedEdits = m_edits;
}

// Goes through the same checks as loadDocumentData, so what is accepted here is refused there only
// if the editor's state changes between.
bool ZentraIMemAPI::isDocumentData(const QByteArray& data) {
    if (!assistant()) return false;
    EditorProjectFile file(*assistant()->server(), data);
    return readDocument(*this, file).has_value();
}

// Nothing changes before the whole file is known to be sound.
bool ZentraIMemAPI::loadDocumentData(const QByteArray& data) {
    if (!assistant()) return false;
    EditorProjectFile file(*assistant()->server(), data);
    auto document = readDocument(*this, file);
    if (!document) return false;
    // Ends a comparison and counts the document as saved, all before the lock is taken. On a
    // thread other than that of face(), the end of the transfers is only queued and may come
    // later.
    prepareToLoad();

    const MemAPILock lock(*this);
    const SuspendedMidiOutput silence(*this);
    const SuspendedUpdates updates(*this);
    // The program kept from the document before goes before the mode may change; the one from the
    // file is put in only after that.
    m_compare->otherMode.reset();
    // The voices are loaded only if the old ones could be removed.
    bool done = assistant()->removeVoices() && file.load(ContType_Voice);
    assistant()->work()->setCurrentMultiNumber(ContType_Multi, 0);
    // The call stands in front of done, so that the mode changes even after an earlier failure.
    // The program below is written likewise, and it needs the mode to be the right one by then.
    if (document->ofVoiceMode != m_voiceMode) done = enterMode(document->ofVoiceMode) && done;
    done = document->edited.write(*this) && done;
    m_compare->otherMode = std::move(document->otherMode);
    const auto edited = m_voiceMode ? UsersWork::SingleVoice : UsersWork::Multi;
    // With programs of both modes in the file both are marked, otherwise only that of the mode now
    // in force.
    m_usersWork->begin(UsersWork::Master | UsersWork::StoredVoices |
                       (m_compare->otherMode ? UsersWork::SingleVoice | UsersWork::Multi : edited));
    if (m_voiceMode || m_compare->otherMode) m_usersWork->edited(UsersWork::VoiceModeSettings);
    assistant()->writeSettings(document->images);
    // A file without favourites leaves those of the editor in place.
    const auto favorites = document->images.find(ContType_FavoriteData);
    if (favorites != document->images.end()) assistant()->writeFavoriteFile(favorites->second.front());
    set(kEditorState::kMode, document->ofVoiceMode ? EditorMode::Voice : EditorMode::Multi);
    validatePartVoiceBanks();
    // Voices that were left out are reported, but don't make the loading fail.
    if (file.hasLeftOut()) face()->tellLeftOut();
    return done;
}

// What comes isn't what the instrument has, and the edited program isn't the one that a comparison plays. A
// transfer would replace what comes, or bring it where the one before should have gone.
void ZentraIMemAPI::prepareToLoad() {
    if (isSynchronised()) set(kEditorState::kOnline, OnlineState::Found);
    m_receive->documentChanges();
    // A host may load on a thread of its own.
    QMetaObject::invokeMethod(face(), [this] { endTransfers(); });
    m_usersWork->documentChanges();
    endCompare();
    // Sets both counts equal, so that what comes starts as a saved document.
    forgetEdits();
}

// As the instrument comes from the factory, but in the mode in which the editor is.
HRESULT ZentraIMemAPI::resetUserArea() {
    if (!assistant()) return E_FAIL;
    prepareToLoad();
    {
        // The block ends the lock and both suspensions before face() is called.
        const MemAPILock lock(*this);
        const SuspendedMidiOutput silence(*this);
        const SuspendedUpdates updates(*this);
        // The old files go before the factory registers its own, and the configuration is read
        // again only after that.
        File::remove(m_contentRoot + "/UserTemplate/*");
        Factory::registerUserArea(m_contentRoot);
        assistant()->reloadAllConfiguration();
        // By now the user area is already that of the factory, so this failure doesn't mean that
        // nothing has changed.
        if (!initializeCurrentModeData()) return E_FAIL;
        initializeAllMicroTunings();
        resetControllerAssignments();
        clearEffectBypass();
        const auto volume = kSystemParam8::kMasterVolume;
        resetParamToDefault(volume.block, volume.param, volume.index);
        clearStoredModeData();
    }
    face()->DSL_eraseCurrentDocument(0);
    m_usersWork->begin(0);
    return S_OK;
}

// The host's document has the preferences in front.

HRESULT ZentraIMemAPI::MAPI_saveViaStream(QDataStream& stream) {
    IPrefsQuery* preferences = m_prefs;
    if (!preferences) return E_FAIL;
    // The document is written only after the preferences succeed, and MAPI_loadViaStream reads
    // both in the same order from the one stream.
    if (const HRESULT result = preferences->save(stream); result != S_OK) return result;
    const HRESULT result = face()->DSL_saveViaStream(stream, 0);
    if (result == S_OK) face()->documentSaved();
    return result;
}

HRESULT ZentraIMemAPI::MAPI_loadViaStream(QDataStream& stream) {
    IPrefsQuery* preferences = m_prefs;
    if (!preferences) return E_FAIL;
    // Set before the preferences can bring in ports, and not lifted again here, on failure either.
    setOnlineSyncSuppressed(true);
    HRESULT result = preferences->load(stream);
    // The ports are set even if the preferences failed to load, hence the check of the result only
    // afterwards.
    MAPI_setPortsFromPreferences();
    if (result != S_OK) return result;
    result = face()->DSL_loadViaStream(stream, 0);
    if (result == S_OK) face()->DSL_eraseCurrentDocument(0);
    // Sent also when the document failed to load, but not when the preferences did.
    emit face()->projectRestored();
    return result;
}
