/*
 * Answers requests about contents by type and number, for presets and user contents alike.
 * getContentId is the hub: it turns a number into a slot and, for a preset, also hands out the
 * table, so callers start with a null table and branch on it afterwards. Preset rows are read
 * here, while user slots go on to Interface. Voices take their own route through getVoiceId and
 * the index of preset voices that the constructor fills. Events arrive in receiveMain, which
 * passes each to its handler or to the registered callbacks.
 */
#include "contsrv/work.h"

#include "contsrv/results.h"
#include "contsrv/voicenumbers.h"

#include <algorithm>

namespace ContSrv {

using ModelSrv::ModelPartId_Void;

namespace {

// A main category has room for 16 sub-categories: main 2 and sub 3 give 2 * 16 + 3, so "35:". A
// void sub counts as 0, which gives "32:".
std::string categoryText(std::uint32_t main, std::uint32_t sub) {
    return std::to_string(main * 16 + (sub == ContentNumber_Void ? 0 : sub)) + ":";
}

} // namespace

Work::Work(EvtSrv::EventPortManager* manager, const char* portName) : Interface(manager, portName) {
    auto* model = getModelRoot();
    // Without a model the directories and the index of preset voices aren't filled here, and voice
    // numbers aren't watched.
    if (!model) return;
    getWorkDirectory(m_workDirectory);
    getPresetDirectory(m_presetDirectory);
    // Maps the content number of a preset voice to its row, so getVoiceId needn't walk the table.
    for (std::uint16_t i = 0; i < model->presetVoices.getElementSum(); ++i)
        m_presetVoices.emplace(model->presetVoices.record(i).contentNumber, i);
    watchVoiceNumbers();
}

// Events that carry values read them from data, which must not be null for those; the others don't
// look at it. An event without a case is ignored and still answered with success.
std::uint32_t Work::receiveMain(const char*, std::uint32_t event, EvtSrv::MemoryHolder* data,
                                EvtSrv::MemoryHolder*) {
    switch (event) {
    case EvtTyp_LoadSongFromSmf:
    case EvtTyp_LoadPatternFromSmf:
    case EvtTyp_SaveSongToSmf:
    case EvtTyp_SavePatternToSmf:
        receiveSmfRequest(event, *data);
        break;
    case EvtTyp_OverwrittenConfiguration:
        callBack(data->read<_ContType>());
        break;
    case EvtTyp_PostLoadSystem:
        postLoadSystem((m_workDirectory + DataFileName_System).c_str(), data->read<_LoadSystemType>());
        break;
    case EvtTyp_PostLoadSongChain:
        postLoadSongChain((m_workDirectory + DataFileName_SongChain).c_str());
        break;
    case EvtTyp_PostLoadSeqChain:
        postLoadSeqChain((m_workDirectory + DataFileName_SeqChain).c_str());
        break;
    case EvtTyp_PostLoadSongPattern:
        postLoadSongPattern(data->read<_LoadSystemType>());
        break;
    case EvtTyp_PostLoadWaveform:
        postLoadWaveform();
        break;
    case EvtTyp_PostLoadArpeggio:
        postLoadArpeggio();
        break;
    case EvtTyp_PostCopyVoiceInMultiStore:
        postCopyVoiceInMultiStore();
        break;
    default:
        break;
    }
    return EvtSrv::EvtRes_Success;
}

// The order of the reads is the layout of the message: port, project, path, then two numbers. Both
// numbers are read for each of the four events, though the song calls use only the first.
void Work::receiveSmfRequest(std::uint32_t event, EvtSrv::MemoryHolder& data) {
    const auto portIndex = data.read<std::uint32_t>();
    const auto projectId = data.read<std::uint32_t>();
    const std::string path(data.readString());
    const auto a = data.read<std::uint32_t>();
    const auto b = data.read<std::uint32_t>();
    if (event == EvtTyp_LoadSongFromSmf) loadSongFromSmf(portIndex, projectId, path.c_str(), a);
    if (event == EvtTyp_LoadPatternFromSmf) loadPatternFromSmf(portIndex, projectId, path.c_str(), a, b);
    if (event == EvtTyp_SaveSongToSmf) saveSongToSmf(portIndex, projectId, path.c_str(), a);
    if (event == EvtTyp_SavePatternToSmf) savePatternToSmf(portIndex, projectId, path.c_str(), a, b);
}

// A callback may take out others.
void Work::callBack(_ContType type) {
    // The round runs over a copy, because a change to the list during a call would invalidate the
    // iteration. Each entry is looked up in the live list before its turn, so one taken out
    // meanwhile is skipped, and a new one waits for the next round.
    for (const auto& entry : std::vector(m_callbacks))
        if (std::find(m_callbacks.begin(), m_callbacks.end(), entry) != m_callbacks.end())
            entry.function(type, entry.context);
}

// Duplicates aren't filtered, so a pair registered twice is called twice.
void Work::registerCallbackFunction(Callback function, void* context) {
    m_callbacks.push_back({function, context});
}

// The context alone is the key: all entries that have it go, whatever their function.
void Work::deregisterCallbackFunction(void* context) {
    std::erase_if(m_callbacks, [&](const auto& entry) { return entry.context == context; });
}

// number may come back changed: a voice gets the number that getVoiceContentNumber answers, a
// preset arpeggio its row. table is written only when a preset row was found, so a table still
// null means a user slot or ModelPartId_Void. A caller that passes no table gets ModelPartId_Void
// for a preset.
std::uint16_t Work::getContentId(_ContType type, std::uint32_t& number, PresetContentsTable** table) {
    auto* model = getModelRoot();
    if (!model || number == ContentNumber_Void) return ModelPartId_Void;
    if (type == ContType_Voice) return getVoiceId(number, table);
    auto* presets = model->presetTable(type);
    if (!presets) return Interface::getContentId(type, number);
    if (!table) return ModelPartId_Void;
    if (type == ContType_PresetArpeggio) { // numbered from 1
        // 0 must be refused before the decrement, which would wrap it. Number 1 becomes row 0, and
        // the range check below then fits all types.
        if (number == 0) return ModelPartId_Void;
        --number;
    }
    if (number >= presets->getElementSum()) return ModelPartId_Void;
    *table = presets;
    return static_cast<std::uint16_t>(number);
}

// A number that is neither a preset voice nor in the range of click voices is taken for a user
// voice. The model isn't checked here, so this relies on getContentId having done it.
std::uint16_t Work::getVoiceId(std::uint32_t& number, PresetContentsTable** table) {
    number = getVoiceContentNumber(number);
    const auto preset = m_presetVoices.find(number);
    if (preset == m_presetVoices.end() && !ClickVoices.contains(number)) return getUserVoiceId(number);
    if (!table) return ModelPartId_Void;
    auto* model = getModelRoot();
    if (preset != m_presetVoices.end()) {
        *table = &model->presetVoices;
        return preset->second;
    }
    // 0xFF0005 becomes row 5. The range spans 256 numbers, but the table may have fewer rows,
    // hence the check.
    const auto index = static_cast<std::uint16_t>(number - ClickVoices.first);
    if (index >= model->clickVoices.getElementSum()) return ModelPartId_Void;
    *table = &model->clickVoices;
    return index;
}

std::uint16_t Work::getUserSlot(_ContType type, std::uint32_t& number) {
    // With no table to hand out, presets answer ModelPartId_Void, so a valid answer is a user
    // slot. number may still be rewritten for a voice.
    return getContentId(type, number, nullptr);
}

Content* Work::getDummyWaveform(_ContType type, std::uint32_t number) {
    auto* model = getModelRoot();
    if (!model || type != ContType_Waveform || number != ContentNumber_DummyWaveform) return nullptr;
    // Slot 0 of the user waveforms serves as the dummy, which is why getContentInfoList and
    // getUnusedWaveformNumber begin at 1.
    return model->userWaveforms.getElementSum() > 0 ? model->userWaveforms.getElement(0) : nullptr;
}

std::uint32_t Work::getContentName(_ContType type, std::uint32_t number, std::string& name) {
    if (!getModelRoot()) return ContRes_ModelError;
    PresetContentsTable* table = nullptr;
    const auto slot = getContentId(type, number, &table);
    if (table) return getPresetContentName(*table, slot, name);
    // A voice without a slot counts as empty and gets a name further down. For the other types
    // only the dummy waveform is left to try.
    if (slot == ModelPartId_Void && type != ContType_Voice) {
        auto* dummy = getDummyWaveform(type, number);
        if (!dummy) return ContRes_DoNothing;
        name = dummy->contentName.getString();
        return ContRes_Success;
    }
    const auto result =
        slot == ModelPartId_Void ? ContRes_EmptyContent : Interface::getContentName(type, slot, name);
    // The caller gets a name to show, but the result stays ContRes_EmptyContent.
    if (result == ContRes_EmptyContent) name = getEmptyContnetName(type, slot);
    return result;
}

std::uint32_t Work::getVoiceName(_ContType owner, std::uint32_t n, std::uint32_t voice, std::string& name) {
    // The owner needs a user slot, so voices of a preset owner aren't named. n is a copy, so a
    // change that getUserSlot makes to it stays in here.
    if (getUserSlot(owner, n) == ModelPartId_Void || voice == ContentNumber_Void) return ContRes_DoNothing;
    return getContentName(ContType_Voice, voice, name);
}

std::uint32_t Work::getMixingVoiceName(_ContType owner, std::uint32_t n, std::uint32_t part,
                                       std::string& name) {
    return getVoiceName(owner, n, getMixingVoiceNumber(owner, n, part), name);
}

std::uint32_t Work::getSampleVoiceName(_ContType owner, std::uint32_t n, std::uint32_t index,
                                       std::string& name) {
    return getVoiceName(owner, n, getSampleVoiceNumber(owner, n, index), name);
}

std::uint32_t Work::getContentInformation(_ContType type, std::uint32_t number, _ContentInfo& info) {
    if (!getModelRoot()) return ContRes_ModelError;
    PresetContentsTable* table = nullptr;
    const auto slot = getContentId(type, number, &table);
    if (table) return getPresetContentInformation(*table, slot, info);
    if (slot == ModelPartId_Void && type != ContType_Voice) return ContRes_DoNothing;
    const auto result =
        slot == ModelPartId_Void ? ContRes_EmptyContent : Interface::getContentInformation(type, slot, info);
    if (result == ContRes_EmptyContent) {
        // An empty content still gets its number, a name and a file name, while the result goes on
        // saying that it is empty.
        info = {number, getEmptyContnetName(type, slot), {}, 0, {}};
        createDataFilename(type, number, info.fileName);
    }
    return result;
}

std::uint32_t Work::getContentInfoList(_ContType type, std::vector<_ContentInfo>& list) {
    auto* model = getModelRoot();
    if (!model) return ContRes_ModelError;
    if (type == ContType_Voice) {
        // The presets come first, and the user voices are added behind them in the same list.
        getPresetContentInfoList(model->presetVoices, list);
        return getVoiceInfoListForWork(model->userVoices, list);
    }
    if (auto* table = model->userTable(type)) {
        const bool includeEmpty =
            type == ContType_Performance || type == ContType_Arpeggio || type == ContType_Waveform;
        // Leaves out slot 0, the dummy waveform.
        const std::uint16_t first = type == ContType_Waveform ? 1 : 0;
        return Interface::getContentInfoList(*table, list, includeEmpty, first, ModelPartId_Void);
    }
    // This type is treated as if it had no table, so its list is refused with ContRes_DoNothing.
    auto* presets = type == ContType_PresetSongMixing ? nullptr : model->presetTable(type);
    return presets ? getPresetContentInfoList(*presets, list) : ContRes_DoNothing;
}

// index must be an existing row, as getContentId hands out; it isn't checked again here.
std::uint32_t Work::getPresetContentName(PresetContentsTable& table, std::uint16_t index, std::string& name) {
    name = _ContentInfo(table.record(index)).contentName;
    return ContRes_Success;
}

std::uint32_t Work::getPresetContentPath(PresetContentsTable& table, std::uint16_t index, std::string& path) {
    // Appends, so path should already hold the directory, whereas getPresetContentName replaces
    // its string.
    path += _ContentInfo(table.record(index)).fileName;
    return ContRes_Success;
}

std::uint32_t Work::getPresetContentInformation(PresetContentsTable& table, std::uint16_t index,
                                                _ContentInfo& info) {
    info = table.record(index);
    return ContRes_Success;
}

std::uint32_t Work::getPresetContentInfoList(PresetContentsTable& table, std::vector<_ContentInfo>& list) {
    for (std::uint16_t i = 0; i < table.getElementSum(); ++i) list.push_back(table.record(i));
    return ContRes_Success;
}

std::uint32_t Work::getRelatedFileNames(_ContType type, std::vector<std::uint32_t>& numbers,
                                        std::vector<std::string>& names) {
    for (auto& number : numbers) {
        const auto slot = getUserSlot(type, number);
        // Numbers without a user slot are passed over, so names can be shorter than numbers and
        // the two don't match by position: three numbers with a preset among them give two names.
        if (slot == ModelPartId_Void) continue;
        std::string name;
        if (const auto result = getFilename(type, slot, name); result != ContRes_Success) return result;
        names.push_back(std::move(name));
    }
    return ContRes_Success;
}

// Counts both kinds of voices in one call. getMixingVoiceSum and getSampleVoiceSum each keep one
// count and drop the other.
std::uint32_t Work::getVoiceSums(_ContType owner, std::uint32_t n, std::uint32_t& mixing,
                                 std::uint32_t& sample) {
    return n == ContentNumber_All ? getSequencerVoiceSum(mixing, sample, ContentNumber_Void)
                                  : getSequencerVoiceSum(mixing, sample, owner, n);
}

std::uint32_t Work::getMixingVoiceSum(_ContType owner, std::uint32_t n, std::uint32_t& used,
                                      std::uint32_t& capacity) {
    std::uint32_t sample = 0;
    // The capacity is set before counting, so it is filled in even if the count fails. For
    // ContentNumber_All the owner has no meaning and ContType_Void takes its place.
    capacity = getMixingVoiceCapacity(n == ContentNumber_All ? ContType_Void : owner);
    return getVoiceSums(owner, n, used, sample);
}

std::uint32_t Work::getSampleVoiceSum(_ContType owner, std::uint32_t n, std::uint32_t& used,
                                      std::uint32_t& capacity) {
    std::uint32_t mixing = 0;
    capacity = getSampleVoiceCapacity(n == ContentNumber_All ? ContType_Void : owner);
    return getVoiceSums(owner, n, mixing, used);
}

std::uint32_t Work::getUnusedSampleVoiceNumberList(_ContType owner, std::uint32_t n,
                                                   std::vector<std::uint32_t>& numbers) {
    return Interface::getUnusedSampleVoiceNumber(owner, n, numbers);
}

std::uint32_t Work::getUnusedSampleVoiceNumber(_ContType owner, std::uint32_t n, std::uint32_t& number) {
    // The list goes in with one element, and its front is taken only on success. After a failure
    // number keeps its old value.
    std::vector<std::uint32_t> free(1);
    const auto result = getUnusedSampleVoiceNumberList(owner, n, free);
    if (result == ContRes_Success) number = free.front();
    return result;
}

std::uint32_t Work::getUnusedWaveformNumber() {
    auto* model = getModelRoot();
    // The search starts at 1, so the dummy in slot 0 is never given away.
    return model ? getUnusedContentId(model->userWaveforms, 1, ModelPartId_Void) : ContentNumber_Void;
}

std::uint32_t Work::getVersionStrings(std::string& firmware, std::string& kernel, std::string& contents) {
    if (!getModelRoot()) return ContRes_ModelError;
    getFirmwareVersion(firmware);
    getKernelVersion(kernel);
    return getContentsVersion(contents);
}

// Replaces the categories in front of a name. "35:Piano" with main 2, sub 4 and a second main 1
// without sub becomes "36:16:Piano". Only the second main category may be void; the first is
// written unchecked.
std::uint32_t Work::addCategoryString(std::string& name, std::uint32_t main1, std::uint32_t sub1,
                                      std::uint32_t main2, std::uint32_t sub2) {
    auto categories = categoryText(main1, sub1);
    if (main2 != ContentNumber_Void) categories += categoryText(main2, sub2);
    name = categories + name.substr(name.rfind(':') + 1); // all of it without a colon
    return ContRes_Success;
}

std::uint32_t Work::setContentName(_ContType type, std::uint32_t number, const char* name, bool rewrite) {
    if (!getModelRoot()) return ContRes_ModelError;
    PresetContentsTable* table = nullptr;
    const auto slot = getContentId(type, number, &table);
    // Presets can't be renamed. A voice without a slot may go on, because naming it creates it
    // below.
    if (table || (slot == ModelPartId_Void && type != ContType_Voice)) return ContRes_DoNothing;
    auto result =
        slot == ModelPartId_Void ? ContRes_EmptyContent : Interface::setContentName(type, slot, name);
    // Covers both a voice without a slot and a slot that Interface found empty: the name then
    // makes a new entry.
    if (result == ContRes_EmptyContent) result = addNamedContent(type, number, name);
    return result == ContRes_Success && rewrite ? requestOverWriteConfig(type) : result;
}

std::uint32_t Work::addNamedContent(_ContType type, std::uint32_t number, const char* name) {
    _ContentInfo info{number, name, {}, 0, {}};
    // The file name has to be there before the entry is added, and without one nothing is added.
    auto result = createDataFilename(type, number, info.fileName);
    if (result != ContRes_Success) return result;
    addContentInformation(type, info, result);
    const auto changed = addSongPatternInformation(info);
    // Another type's configuration may have changed along with this one. It is requested here,
    // whatever rewrite says, since setContentName requests only the type it was called with.
    if (result == ContRes_Success && changed != ContType_Void) requestOverWriteConfig(changed);
    return result;
}

std::uint32_t Work::setContentFavoriteFlag(_ContType type, std::uint32_t number, _ContFavoriteFlag flag,
                                           bool rewrite) {
    if (!getModelRoot()) return ContRes_ModelError;
    PresetContentsTable* table = nullptr;
    const auto slot = getContentId(type, number, &table);
    // Among the presets only the voices of this table take a flag; click voices and other presets
    // end in ContRes_DoNothing. Unlike a new name, a flag doesn't create a voice that has no slot.
    if (table == &getModelRoot()->presetVoices) return setPresetVoiceFavoriteFlag(slot, flag, rewrite);
    if (table || slot == ModelPartId_Void) return ContRes_DoNothing;
    const auto result = Interface::setContentFavoriteFlag(type, slot, flag);
    return result == ContRes_Success && rewrite ? requestOverWriteConfig(type, false) : result;
}

std::uint32_t Work::setPresetVoiceFavoriteFlag(std::uint16_t index, _ContFavoriteFlag flag, bool send) {
    auto* model = getModelRoot();
    if (!model) return ContRes_ModelError;
    if (index >= model->presetVoices.getElementSum()) return ContRes_DoNothing;
    // record is a copy, so the flag reaches the model only through setValue.
    auto record = model->presetVoices.record(index);
    record.favoriteFlag = flag;
    model->presetVoices.setValue(&record, index, false);
    // Without send the flag changes in the model alone. A caller with several flags can set them
    // so and send with the last.
    if (!send) return ContRes_Success;
    overwriteFavoriteEditFlag(ContType_Voice);
    // The flush comes before the request, so that the request doesn't run ahead of the changed
    // flags.
    model->flush(0);
    return sendServerPort(Request_OverwriteFavoriteFile, nullptr, nullptr, EvtSrv::EvtBehave_Void);
}

std::uint32_t Work::setRelatedWaveformFiles(std::uint32_t voice, std::vector<std::uint32_t>& waveforms,
                                            bool rewrite) {
    const auto slot = getUserSlot(ContType_Voice, voice);
    if (slot == ModelPartId_Void) return ContRes_DoNothing;
    std::vector<std::string> names;
    auto result = getRelatedFileNames(ContType_Waveform, waveforms, names);
    // The voice's files are set only after all names were found, so a failure on the way leaves
    // them as they were. Waveforms without a user slot are dropped from the list without an error.
    if (result == ContRes_Success) result = setRelatedFiles(ContType_Voice, slot, names);
    return result == ContRes_Success && rewrite ? requestOverWriteConfig(ContType_Voice) : result;
}

} // namespace ContSrv
