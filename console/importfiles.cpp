// Files that aren't documents of the editor: their voices, and the multis of the instrument's own ones.

#include "appcs/brevandiprojectfile.h"
#include "appcs/calvenneprojectfile.h"
#include "appcs/stationserver.h"
#include "console/csynchronousbulksender.h"
#include "console/draykmultipart.h"
#include "console/editorprojectfile.h"
#include "console/importfile.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "contsrv/contenttypes.h"
#include "contsrv/voicenumbers.h"
#include "host/memapi/editorstate.h"

#include <QFile>

#include <algorithm>
#include <map>

using namespace ContSrv;

namespace {

// Each extension stands in upper and in lower case because kindOf compares with regard to case; a
// mixed one such as ".K2e" matches neither column, and its file stays Unknown.
struct Extension {
    const char* upper;
    const char* lower;
    ImportFile::Kind kind;
};
constexpr Extension extensions[] = {
    {".K0E", ".k0e", ImportFile::BrevandiEditor},
    {".K1E", ".k1e", ImportFile::BrevandiRackEditor},
    {".K0A", ".k0a", ImportFile::BrevandiVoices},
    {".K0V", ".k0v", ImportFile::BrevandiVoices},
    {".K2E", ".k2e", ImportFile::Editor},
    {".K2A", ".k2a", ImportFile::Voices},
    {".K2V", ".k2v", ImportFile::Voices},
    {".R7E", ".r7e", ImportFile::DraykEditor},
    {".N6E", ".n6e", ImportFile::DraykMultiPartEditor},
};

QString textOf(const std::string& text) {
    return QString::fromLatin1(text.data(), static_cast<qsizetype>(text.size()));
}

// The map is ordered by number, and of two entries with the same number the later one gives the
// name.
QMap<std::uint32_t, QString> voiceNamesIn(ProjectFile& file) {
    std::vector<ProjectFile::EntryElement> entries;
    file.getEntryList(entries, ContType_Voice, ContentNumber_All);
    QMap<std::uint32_t, QString> names;
    for (const auto& entry : entries) names[entry.contentNumber] = textOf(entry.contentName);
    return names;
}

// A file of this instrument, whose voices are taken as they are.
class OwnFile final : public ImportFile {
public:
    OwnFile(Server& server, const QByteArray& file) : m_file(server, file) {}

    bool isSound() const { return m_file.isSound(); }

    QMap<std::uint32_t, QString> names() override { return voiceNamesIn(m_file); }
    // Lists the entries anew at each call. An entry without bytes still counts as found and gives
    // an empty array, while a missing number gives nothing.
    std::optional<QByteArray> voice(std::uint32_t number) override {
        const auto entries = m_file.entries(ContType_Voice);
        const auto found = std::ranges::find(entries, number, &ProjectFile::EntryElement::contentNumber);
        return found == entries.end() ? std::nullopt : std::optional(m_file.dataOf(*found));
    }

private:
    EditorProjectFile m_file;
};

// A file of the Drayk's editors, whatever model it names.
class DraykFile final : public CalvenneProjectFile {
public:
    DraykFile(Data* buffer, Server* server, std::uint32_t projectId, std::uint32_t& result)
        : CalvenneProjectFile(buffer, server, projectId, result) {
        convertAsDrayks();
    }
};

// Whether its voices are those of an older instrument, whatever the file is called.
bool isOlder(const BrevandiProjectFile& file) {
    return file.isOlder();
}
bool isOlder(const CalvenneProjectFile&) {
    return true;
}

// A file of an older instrument, whose voices become those of this one.
template <typename Reader>
class OlderFile final : public ImportFile {
public:
    OlderFile(Server& server, QByteArrayView file)
        : m_bytes(bufferOf(file)), m_file(&m_bytes, &server, projectId, m_opened) {}

    bool isSound() { return m_opened == ContRes_Success && isOlder(m_file) && m_file.hasWholeVoices(); }

    QMap<std::uint32_t, QString> names() override { return voiceNamesIn(m_file); }
    std::optional<QByteArray> voice(std::uint32_t number) override {
        Data voice;
        const bool isFound = m_file.extractVoiceEntry(voice, number) == ContRes_Success;
        return isFound ? std::optional(bytesOf(voice)) : std::nullopt;
    }

private:
    static constexpr std::uint32_t projectId = 1;

    Data m_bytes;
    // Declared before m_file, because members are initialised in this order: the reader's
    // constructor receives m_opened by reference, and if m_opened came after it, ContRes_Void
    // would overwrite the result. m_bytes comes first for the same reason, as the reader gets its
    // address.
    std::uint32_t m_opened = ContRes_Void;
    Reader m_file;
};

// Bytes is a QByteArray or, for the voices cut out of a multi part file, a QByteArrayView. An
// unsound file is destroyed here, so callers get either a sound one or null.
template <typename File, typename Bytes>
std::unique_ptr<ImportFile> openSound(Server& server, const Bytes& bytes) {
    auto file = std::make_unique<File>(server, bytes);
    return file->isSound() ? std::move(file) : nullptr;
}

// The voices of a multi part editor file; nothing for a file of another size.
QByteArrayView voicesOfMultiPartFile(const QByteArray& file) {
    // Both sizes exceed the 522624 bytes taken, by 2052 and 2126, so first() stays within the
    // file. With the empty view for another size OlderFile is still built, and isSound judges it.
    constexpr qsizetype sizes[] = {524676, 524750};
    constexpr qsizetype voicesSize = 522624;
    return std::ranges::count(sizes, file.size()) > 0 ? QByteArrayView(file).first(voicesSize)
                                                      : QByteArrayView();
}

struct NamedVoice {
    QString name;
    QByteArray data;
};

// The user's voices of an older instrument's multi part editor, all converted before others make room for
// them.
std::optional<std::map<std::uint32_t, NamedVoice>> userVoicesIn(const QByteArray& data, Server& server) {
    const auto file =
        isDraykMulti(data) ? ImportFile::open(ImportFile::DraykMultiPartEditor, data, server) : nullptr;
    if (!file) return std::nullopt;
    std::map<std::uint32_t, NamedVoice> voices;
    const auto names = file->names();
    for (auto name = names.begin(); name != names.end(); ++name) {
        if (!NormalVoices.contains(name.key()) && !DrumVoices.contains(name.key())) continue;
        auto voice = file->voice(name.key());
        // One voice that fails discards them all, so loadMultiPartData never starts with half a
        // set. A file without such voices gives an empty map, which still counts as a result.
        if (!voice) return std::nullopt;
        voices[name.key()] = {*name, std::move(*voice)};
    }
    return voices;
}

using Entries = std::vector<ProjectFile::EntryElement>;

// The multi takes the place of the first one, too. False when it isn't there.
bool makeFirst(std::uint32_t multi, Entries& multis) {
    const auto found = std::ranges::find(multis, multi, &ProjectFile::EntryElement::contentNumber);
    if (found == multis.end()) return false;
    // A copy, because erasing below invalidates the iterator. The chosen multi also stays under
    // its own number: with 5 chosen, entries 0, 5 and 9 become 5, 9 and a new 0. With 0 chosen,
    // its entry only moves to the end.
    auto first = *found;
    first.contentNumber = 0;
    std::erase_if(multis, [](const auto& entry) { return entry.contentNumber == 0; });
    multis.push_back(std::move(first));
    return true;
}

// Of the voices that belong to multis, only those of this one stay, and become the first one's.
void keepVoicesOf(std::uint32_t multi, Entries& voices) {
    // Erasing comes before renumbering, since afterwards multiOf would no longer give the chosen
    // multi. Voices that belong to no multi stay as they are.
    std::erase_if(voices, [&](const auto& voice) {
        return isMixingVoice(voice.contentNumber) && multiOf(voice.contentNumber) != multi;
    });
    // The voices of neighbouring multis lie 0x100 apart: for multi 3 each number drops by 0x300,
    // for multi 0 by nothing.
    for (auto& voice : voices)
        if (isMixingVoice(voice.contentNumber)) voice.contentNumber -= 0x100 * multi;
}

void enterMultiMode(ZentraIMemAPI& memAPI) {
    memAPI.set(kEditorState::kMode, EditorMode::Multi);
    memAPI.switchEditorMode(EditorMode::Multi); // which screens may ask for later only
}

} // namespace

ImportFile::Kind ImportFile::kindOf(const QString& path) {
    const auto found = std::ranges::find_if(extensions, [&](const Extension& extension) {
        // The length check refuses a path that is only an extension: ".K2E" has 4 characters and
        // is Unknown, "a.K2E" has 5 and is an Editor file.
        return path.size() > 4 && (path.endsWith(QLatin1String(extension.upper)) ||
                                   path.endsWith(QLatin1String(extension.lower)));
    });
    return found == std::end(extensions) ? Unknown : found->kind;
}

std::unique_ptr<ImportFile> ImportFile::open(Kind kind, const QByteArray& file, Server& server) {
    switch (kind) {
    case Unknown:
        return nullptr;
    case BrevandiEditor:
    case BrevandiRackEditor:
    case BrevandiVoices:
        return openSound<OlderFile<BrevandiProjectFile>>(server, file);
    case Editor:
    case Voices:
        return openSound<OwnFile>(server, file);
    case DraykEditor:
        return openSound<OlderFile<DraykFile>>(server, file);
    case DraykMultiPartEditor:
        return openSound<OlderFile<DraykFile>>(server, voicesOfMultiPartFile(file));
    }
    return nullptr;
}

// readImportFileEntries and extractImportFileEntry already hold this lock when they call here, so
// it has to be one that a thread can take again. The result uses the assistant's server and
// mustn't outlive it.
std::unique_ptr<ImportFile> ZentraIMemAPI::openImportFile(const QString& path) {
    const MemAPILock lock(*this);
    QFile file(path);
    if (!assistant() || !file.open(QIODevice::ReadOnly)) return nullptr;
    return ImportFile::open(ImportFile::kindOf(path), readProject(file), *assistant()->server());
}

HRESULT ZentraIMemAPI::readImportFileEntries(const QString& path, QMap<std::uint32_t, QString>& names) {
    const MemAPILock lock(*this);
    names.clear();
    const auto file = openImportFile(path);
    if (!file) return E_FAIL;
    names = file->names();
    return S_OK;
}

HRESULT ZentraIMemAPI::extractImportFileEntry(const QString& path, std::uint32_t voice, QByteArray& data) {
    const MemAPILock lock(*this);
    const auto file = openImportFile(path);
    auto found = file ? file->voice(voice) : std::nullopt;
    // On a failure the caller's data stays as it was. Success with empty data means an initial
    // voice.
    if (!found) return E_FAIL;
    data = std::move(*found);
    return S_OK;
}

HRESULT ZentraIMemAPI::getAllFileMultiNames(const QByteArray& data, QStringList& names) {
    const MemAPILock lock(*this);
    if (!assistant()) return E_FAIL;
    EditorProjectFile file(*assistant()->server(), data);
    if (!file.isSound()) return E_FAIL;
    names.clear();
    // Shown from 1 on, so multi 0 is listed as 1, while loadAllFileMulti expects the number from
    // 0. The name is inserted last, so a "%1" in it isn't taken for a place marker.
    for (const auto& multi : file.entries(ContType_Multi))
        names << QStringLiteral("%1 : %2").arg(multi.contentNumber + 1).arg(textOf(multi.contentName));
    return S_OK;
}

bool ZentraIMemAPI::isMultiPartData(const QByteArray& data) {
    return assistant() && userVoicesIn(data, *assistant()->server());
}

bool ZentraIMemAPI::loadMultiPartData(const QByteArray& data) {
    // Everything is converted before prepareToLoad and the removal of the old voices, so data that
    // can't be read changes nothing.
    const auto voices = assistant() ? userVoicesIn(data, *assistant()->server()) : std::nullopt;
    if (!voices) return false;
    prepareToLoad();
    enterMultiMode(*this);

    const MemAPILock lock(*this);
    // Locals end in reverse order: updates resume first, then the output, and the lock is released
    // last.
    const SuspendedMidiOutput silence(*this);
    const SuspendedUpdates updates(*this);
    bool done = assistant()->removeVoices();
    // writeContent stands before the old value of done, so the remaining voices are still written
    // after one fails. Its last argument is true for the highest number only, which the ordered
    // map gives last.
    for (const auto& [number, voice] : *voices)
        done = assistant()->writeContent(voice.name, voice.data, number, number == voices->rbegin()->first) &&
               done;
    constexpr bool all = true, gm = false, common = true;
    return done && assistant()->initializeMixing(all, gm, common, 0xFFFF, 0b11) &&
           loadDraykMulti(*this, data);
}

// The chosen multi becomes the user's first one, which is edited. The voices of the others stay in the file.
HRESULT ZentraIMemAPI::loadAllFileMulti(const QByteArray& data, int multi) {
    if (!assistant()) return E_FAIL;
    EditorProjectFile file(*assistant()->server(), data);
    if (!file.isSound()) return E_FAIL;
    // The content number from 0, neither the place in the list of names nor the number shown
    // there.
    const auto number = static_cast<std::uint32_t>(multi);
    auto multis = file.entries(ContType_Multi);
    auto voices = file.entries(ContType_Voice);
    if (!makeFirst(number, multis)) return E_FAIL;
    keepVoicesOf(number, voices);
    prepareToLoad();
    enterMultiMode(*this);

    const MemAPILock lock(*this);
    const SuspendedMidiOutput silence(*this);
    const SuspendedUpdates updates(*this);
    // Old contents go before new ones come, and the multi is selected once it is loaded. The chain
    // stops at the first failure, and what was removed by then isn't brought back here.
    const bool done = assistant()->removeVoices() && assistant()->removeMultis() &&
                      file.load(ContType_Voice, std::move(voices)) &&
                      file.load(ContType_Multi, std::move(multis)) && file.load(ContType_SongMixing) &&
                      assistant()->selectCurrentMulti(0);
    // Told after a failure, too, because contents may have been left out before a later step
    // failed.
    if (file.hasLeftOut()) face()->tellLeftOut();
    return done ? S_OK : E_FAIL;
}
