/*
 * Reads and edits the records that describe user contents: name, file name, number, favorite flag
 * and related files. A content number is mapped to a slot, the slot to a node in the model's table
 * for that type, and the fields are then read or written on that node. Adding a content fills a
 * slot that already exists and removing one puts placeholder values back, so the tables keep their
 * size; only related file elements are created and deleted. Voices differ from other types in that
 * the number decides which range of slots may hold them, and those owned by songs, patterns and
 * multis are also counted against capacities.
 */
#include "contsrv/interface.h"
#include "contsrv/results.h"
#include "contsrv/voicenumbers.h"

#include <algorithm>

namespace ContSrv {

using ModelSrv::ModelPartId_Void;

// Null stands for four cases at once: no model, no table for the type, a slot past the end, and
// the dummy waveform. findUsedContent therefore reports all of them as ContRes_ModelError.
Content* Interface::getContentNode(_ContType type, std::uint16_t slot) {
    auto* table = m_model ? m_model->userTable(type) : nullptr;
    if (!table || slot >= table->getElementSum()) return nullptr;
    return type == ContType_Waveform && slot == ContentNumber_DummyWaveform ? nullptr
                                                                            : table->getElement(slot);
}

// Apart from voices and the types that return 0, a number is its own slot, so the work is to pick
// the table and check the bound. A number without a slot gives ModelPartId_Void.
std::uint16_t Interface::getContentId(_ContType type, std::uint32_t number) {
    if (!m_model) return ModelPartId_Void;
    switch (type) {
    case ContType_Voice:
        return getUserVoiceId(number);
    case ContType_Waveform:
        if (number == ContentNumber_DummyWaveform) return ModelPartId_Void;
        break;
    case ContType_System:
    case ContType_Favorite:
    case ContType_SongChain:
    case ContType_SeqChain:
        // The number is ignored for these types: slot 0 is the answer whatever the caller passes.
        return 0;
    case ContType_PatternChain:
    case ContType_PatternMixing:
        // Pattern chains and mixings are bounded by the size of the pattern table, as song mixings
        // are by that of the song table.
        type = ContType_Pattern;
        break;
    case ContType_SongMixing:
        type = ContType_Song;
        break;
    default:
        break;
    }
    auto* table = m_model->userTable(type);
    // The bound is tested on the 32-bit number before the cast; otherwise 65541 would narrow to 5
    // and select a wrong slot.
    return table && number < table->getElementSum() ? static_cast<std::uint16_t>(number) : ModelPartId_Void;
}

// Sets node even when the content is empty; it is null only together with ContRes_ModelError.
// Callers that may work on an empty node test the pointer, the others test for ContRes_Success.
std::uint32_t Interface::findUsedContent(_ContType type, std::uint16_t slot, Content*& node) {
    node = getContentNode(type, slot);
    if (!node) return ContRes_ModelError;
    return node->isEmpty() ? ContRes_EmptyContent : ContRes_Success;
}

std::uint32_t Interface::getContentNumber(_ContType type, std::uint16_t slot, std::uint32_t& number) {
    Content* node;
    const auto result = findUsedContent(type, slot, node);
    // An empty content still gives its number, along with ContRes_EmptyContent. Without a node the
    // caller's number stays as it was.
    if (node) number = node->number();
    return result;
}

std::uint16_t Interface::getUnusedContentId(UserContentsTable& table, std::uint16_t first,
                                            std::uint16_t last) {
    // Both ends are inclusive. The counter is wider than a slot, so it cannot wrap when last is
    // 65535.
    for (std::uint32_t slot = first; slot < table.getElementSum() && slot <= last; ++slot)
        if (table.getElement(static_cast<std::uint16_t>(slot))->isEmpty())
            return static_cast<std::uint16_t>(slot);
    return ModelPartId_Void;
}

// Looks only in the slots reserved for the kind of voice that number denotes, so a drum voice
// never lands among the normal ones even if those have room.
std::uint16_t Interface::getVoiceUnusedContentId(UserContentsTable& table, std::uint32_t number) {
    std::vector<bool> taken(table.getElementSum());
    // A slot listed in m_userVoiceIds counts as taken even while its node is empty, so it cannot
    // be given to a second voice number.
    for (const auto& [voice, slot] : m_userVoiceIds)
        if (slot < taken.size()) taken[slot] = true;
    for (std::uint32_t slot = getUserVoiceIdMin(number);
         slot < taken.size() && slot <= getUserVoiceIdMax(number); ++slot)
        if (!taken[slot] && table.getElement(static_cast<std::uint16_t>(slot))->isEmpty())
            return static_cast<std::uint16_t>(slot);
    return ModelPartId_Void;
}

std::uint32_t Interface::getContentName(_ContType type, std::uint16_t slot, std::string& name) {
    Content* node;
    const auto result = findUsedContent(type, slot, node);
    if (result == ContRes_Success) name = node->contentName.getString();
    return result;
}

std::uint32_t Interface::setContentName(_ContType type, std::uint16_t slot, const char* name) {
    Content* node;
    const auto result = findUsedContent(type, slot, node);
    if (result == ContRes_Success) node->contentName.setString(name, false);
    return result;
}

std::uint32_t Interface::getFilename(_ContType type, std::uint16_t slot, std::string& path) {
    Content* node;
    const auto result = findUsedContent(type, slot, node);
    // Appends rather than assigns, so a caller can pass in a directory and get the full path back;
    // getContentName, by contrast, replaces the text.
    if (result == ContRes_Success) path += node->fileName.getString();
    return result;
}

std::uint32_t Interface::setContentFavoriteFlag(_ContType type, std::uint16_t slot, _ContFavoriteFlag flag) {
    Content* node;
    const auto result = findUsedContent(type, slot, node);
    if (result != ContRes_Success) return result;
    // Only the fixed contents, performances and the normal and drum voices, take a favorite flag
    // here. Removable ones are left unchanged.
    if (isRemovable(type, slot)) return ContRes_DoNothing;
    const auto value = static_cast<std::uint8_t>(flag);
    node->favoriteFlag.setValue(&value, false);
    return overwriteFavoriteEditFlag(type);
}

std::uint32_t Interface::getContentInformation(_ContType type, std::uint16_t slot, _ContentInfo& info) {
    Content* node;
    const auto result = findUsedContent(type, slot, node);
    // The number is filled in for an empty content too; the remaining fields are written only on
    // success.
    if (node) info.contentNumber = node->number();
    return result == ContRes_Success ? getContentInformationWithoutNumber(*node, info) : result;
}

// Leaves info.contentNumber alone; getContentInformation and getContentInfoList fill it in
// beforehand.
std::uint32_t Interface::getContentInformationWithoutNumber(Content& node, _ContentInfo& info) {
    info.contentName = node.contentName.getString();
    info.fileName = node.fileName.getString();
    node.favoriteFlag.getValue(&info.favoriteFlag, false);
    getRelatedFiles(node, info.relatedFiles);
    return ContRes_Success;
}

std::uint32_t Interface::setContentInformation(_ContType type, Content& node, _ContentInfo& info,
                                               std::uint16_t slot) {
    // The generated name is stored in the caller's info as well. For a type without data file
    // names it stays empty.
    if (info.fileName.empty()) createDataFilename(type, info.contentNumber, info.fileName);
    node.contentName.setString(info.contentName.c_str(), false);
    node.fileName.setString(info.fileName.c_str(), false);
    // A fixed slot keeps its number, so info.contentNumber is not written there and the favorite
    // flag is stored instead.
    if (isRemovable(type, slot))
        node.contentNumber.setValue(&info.contentNumber, true);
    else
        node.favoriteFlag.setValue(&info.favoriteFlag, false);
    // If this fails, the names written above remain and the favorite edit flag is not updated.
    const auto result = setRelatedFiles(node, info.relatedFiles);
    return result == ContRes_Success ? overwriteFavoriteEditFlag(type) : result;
}

// Returns the slot that was filled, or ModelPartId_Void with the reason in result. The content
// number in info may be changed on the way, because chooseSlot assigns one when it is
// ContentNumber_Unused.
std::uint16_t Interface::addContentInformation(_ContType type, _ContentInfo& info, std::uint32_t& result) {
    // Preset for the early returns below: no table or no slot means ContRes_DoNothing, unless the
    // model itself is absent.
    result = m_model ? ContRes_DoNothing : ContRes_ModelError;
    auto* table = m_model ? m_model->userTable(type) : nullptr;
    if (!table) return ModelPartId_Void;
    const auto slot = chooseSlot(type, *table, info.contentNumber);
    // chooseSlot reports failure as ModelPartId_Void, and this bound is the only test for it
    // before the slot is used.
    if (slot >= table->getElementSum()) return ModelPartId_Void;
    result = setContentInformation(type, *table->getElement(slot), info, slot);
    return result == ContRes_Success ? slot : ModelPartId_Void;
}

std::uint16_t Interface::chooseSlot(_ContType type, UserContentsTable& table, std::uint32_t& number) {
    if (type == ContType_Voice) {
        // A voice must come with a real number, since the number decides which range of slots may
        // hold it.
        if (number == ContentNumber_Unused || number == ContentNumber_Void) return ModelPartId_Void;
        const auto slot = getUserVoiceId(number);
        // A voice that already has a slot is written over in place; only a new one searches for an
        // empty slot.
        return slot == ModelPartId_Void ? getVoiceUnusedContentId(table, number) : slot;
    }
    // The slot found becomes the content's number, so number and slot agree. Waveforms start the
    // search at slot 1, the other types at 0.
    if (number == ContentNumber_Unused)
        number = getUnusedContentId(table, type == ContType_Waveform ? 1 : 0, ModelPartId_Void);
    return getContentId(type, number);
}

// Passing ModelPartId_Void as the slot resets the whole table of the type.
std::uint32_t Interface::removeContent(_ContType type, std::uint16_t slot, bool clearFavorite) {
    if (!m_model) return ContRes_ModelError;
    auto* table = m_model->userTable(type);
    if (!table || (type == ContType_Waveform && slot == ContentNumber_DummyWaveform))
        return ContRes_DoNothing;
    return removeContentFromModel(type, slot, *table, clearFavorite);
}

std::uint32_t Interface::removeContentFromModel(_ContType type, std::uint16_t slot, UserContentsTable& table,
                                                bool clearFavorite) {
    if (slot != ModelPartId_Void) {
        if (slot >= table.getElementSum()) return ContRes_DoNothing;
        resetContent(type, slot, *table.getElement(slot), clearFavorite);
    } else {
        for (std::uint16_t each = 0; each < table.getElementSum(); ++each)
            resetContent(type, each, *table.getElement(each), clearFavorite);
    }
    return overwriteFavoriteEditFlag(type);
}

// Puts a slot back to its empty state without deleting the node. The placeholder name depends on
// the slot, as drum voices have their own.
void Interface::resetContent(_ContType type, std::uint16_t slot, Content& node, bool clearFavorite) {
    node.contentName.setString(getEmptyContnetName(type, slot), false);
    if (isRemovable(type, slot)) {
        // A removable content gives up its file name and number; ContentNumber_Void is what
        // getContentInfoList later skips. A fixed content keeps both.
        const auto number = ContentNumber_Void;
        node.fileName.setString("", false);
        node.contentNumber.setValue(&number, false);
    } else if (clearFavorite) {
        const std::uint8_t flag = 0;
        node.favoriteFlag.setValue(&flag, false);
    }
    removeRelatedFiles(node);
}

std::uint32_t Interface::getRelatedFiles(Content& node, std::vector<std::string>& names) {
    std::vector<std::uint16_t> ids;
    node.relatedFiles.getChildIds(ids);
    names.clear();
    for (const auto id : ids) names.push_back(node.relatedFiles.getElement(id)->getString());
    return ContRes_Success;
}

// Goes through the full list, so a name that is already present is not added again: with files a
// and b, adding b leaves two elements and still returns ContRes_Success.
std::uint32_t Interface::addRelatedFile(Content& node, const std::string& name) {
    std::vector<std::string> names;
    getRelatedFiles(node, names);
    names.push_back(name);
    return setRelatedFiles(node, names);
}

// Makes the stored list match names while reusing elements. With three elements and one name, the
// first is rewritten and the other two are removed; with one element and three names, two are
// added.
std::uint32_t Interface::setRelatedFiles(Content& node, const std::vector<std::string>& names) {
    auto& files = node.relatedFiles;
    std::vector<std::uint16_t> ids;
    files.getChildIds(ids);
    const auto kept = std::min(ids.size(), names.size());
    for (std::size_t i = 0; i < kept; ++i) files.getElement(ids[i])->setString(names[i].c_str(), false);
    for (auto i = kept; i < ids.size(); ++i) files.removeElement(ids[i]);
    // Holds views into names, which outlives the set. It starts with the names just written to
    // reused elements, so later ones are compared with those too.
    std::set<std::string_view> known(names.begin(), names.begin() + kept);
    for (auto i = kept; i < names.size(); ++i) {
        // Duplicates are dropped only among the names that need a new element; those written to
        // reused elements are stored as given.
        if (!known.insert(names[i]).second) continue;
        auto* file = files.getElement(files.addElement());
        if (!file) return ContRes_ModelError;
        file->setString(names[i].c_str(), false);
    }
    return ContRes_Success;
}

std::uint32_t Interface::setRelatedFiles(_ContType type, std::uint16_t slot,
                                         const std::vector<std::string>& names) {
    Content* node;
    const auto result = findUsedContent(type, slot, node);
    // A voice may receive related files while it is still empty; other types must be in use first.
    const bool allowed = result == ContRes_Success || (type == ContType_Voice && node);
    return allowed ? setRelatedFiles(*node, names) : result;
}

std::uint32_t Interface::removeRelatedFiles(Content& node) {
    // An empty list makes every existing element surplus, so all of them are removed.
    return setRelatedFiles(node, {});
}

// Appends to list without clearing it, which lets getVoiceInfoListForWork build its result in
// parts. The range is inclusive and is cut off at the end of the table.
std::uint32_t Interface::getContentInfoList(UserContentsTable& table, std::vector<_ContentInfo>& list,
                                            bool includeEmpty, std::uint16_t first, std::uint16_t last) {
    for (std::uint32_t slot = first; slot < table.getElementSum() && slot <= last; ++slot) {
        auto& node = *table.getElement(static_cast<std::uint16_t>(slot));
        const auto number = node.number();
        if (number == ContentNumber_Void && !includeEmpty) continue;
        auto& info = list.emplace_back();
        info.contentNumber = number;
        getContentInformationWithoutNumber(node, info);
    }
    return ContRes_Success;
}

// Lists the voices as seen from the current owner: first every normal and drum slot, empty ones
// included, then the mixing and sample voices of that owner under their alias numbers. The offsets
// must have been set by one of the setCurrent calls.
std::uint32_t Interface::getVoiceInfoListForWork(UserContentsTable& table, std::vector<_ContentInfo>& list) {
    if (!m_model) return ContRes_ModelError;
    const auto fixed = getMixingVoiceIdMin();
    if (fixed > 0) getContentInfoList(table, list, true, 0, static_cast<std::uint16_t>(fixed - 1));
    std::vector<_ContentInfo> owned;
    getContentInfoList(table, owned, false, fixed, ModelPartId_Void);
    for (auto& info : owned) {
        const bool mixing = isMixingVoice(info.contentNumber);
        const auto& aliases = mixing ? MixingVoiceAliases : SampleVoiceAliases;
        std::uint32_t offset = 0;
        m_model->voiceOffset.getValue(&offset, mixing ? 0 : 1, false);
        // Reverses the addition in getVoiceContentNumber. Voices of other owners come out beyond
        // the alias range and are dropped by the test below.
        info.contentNumber -= offset;
        if (aliases.contains(info.contentNumber)) list.push_back(std::move(info));
    }
    return ContRes_Success;
}

std::uint32_t Interface::getSampleVoiceInfoList(UserContentsTable& table, std::vector<_ContentInfo>& list) {
    return getContentInfoList(table, list, false, getSampleVoiceIdMin(), ModelPartId_Void);
}

Interface::_VoiceType Interface::getVoiceType(_ContType owner) {
    switch (owner) {
    case ContType_Void:
        return VoiceType_Sequencer;
    case ContType_Multi:
        return VoiceType_Multi;
    case ContType_Song:
        return VoiceType_Song;
    case ContType_Pattern:
        return VoiceType_Pattern;
    default:
        // VoiceType_Single marks an owner that has no voices of its own; getSequencerVoiceSum
        // tests for it.
        return VoiceType_Single;
    }
}

// Collects the numbers from count slots that fall within the range for type and n. It uses m_model
// unchecked, so callers must have tested it, and the slots must lie inside the voice table.
std::vector<std::uint32_t> Interface::getVoiceNumbers(std::uint16_t firstSlot, std::uint16_t count,
                                                      _VoiceType type, std::uint32_t n) {
    NumberRange range{};
    getVoiceContentNumberLimit(type, n, range.first, range.last);
    std::vector<std::uint32_t> numbers;
    for (std::uint16_t i = 0; i < count; ++i) {
        const auto number = m_model->userVoices.getElement(firstSlot + i)->number();
        if (range.contains(number)) numbers.push_back(number);
    }
    return numbers;
}

std::vector<std::uint32_t> Interface::getMixingVoices(_VoiceType type, std::uint32_t n) {
    return getVoiceNumbers(getMixingVoiceIdMin(), getCapacities().mixingVoices, type, n);
}

std::vector<std::uint32_t> Interface::getSampleVoices(_VoiceType type, std::uint32_t n) {
    return getVoiceNumbers(getSampleVoiceIdMin(), getCapacities().sampleVoices, type, n);
}

// Counts the mixing and sample voices of all owners together. The voice numbered exclude is left
// out; ContentNumber_Void excludes no voice in use.
std::uint32_t Interface::getSequencerVoiceSum(std::uint32_t& mixing, std::uint32_t& sample,
                                              std::uint32_t exclude) {
    if (!m_model) return ContRes_ModelError;
    const auto count = [&](std::vector<std::uint32_t> numbers) {
        std::erase(numbers, exclude);
        return static_cast<std::uint32_t>(numbers.size());
    };
    mixing = count(getMixingVoices(VoiceType_Sequencer, ContentNumber_All));
    sample = count(getSampleVoices(VoiceType_Sequencer, ContentNumber_All));
    return ContRes_Success;
}

std::uint32_t Interface::getSequencerVoiceSum(std::uint32_t& mixing, std::uint32_t& sample, _ContType owner,
                                              std::uint32_t n) {
    if (!m_model) return ContRes_ModelError;
    const auto type = getVoiceType(owner);
    // Both counts are left untouched in this case.
    if (type == VoiceType_Single) return ContRes_DoNothing;
    mixing = static_cast<std::uint32_t>(getMixingVoices(type, n).size());
    sample = static_cast<std::uint32_t>(getSampleVoices(type, n).size());
    return ContRes_Success;
}

std::uint32_t Interface::getSampleVoiceContainer(_ContType owner, std::uint32_t n,
                                                 std::set<std::uint32_t>& used) {
    if (!m_model) return ContRes_ModelError;
    if (owner != ContType_Song && owner != ContType_Pattern) return ContRes_DoNothing;
    // The low seven bits are the voice's index within its owner's block, so a voice 0x105 above
    // the start of the range gives index 5. Indexes are added to whatever the set already holds.
    for (const auto number : getSampleVoices(getVoiceType(owner), n)) used.insert(number & 0x7F);
    return ContRes_Success;
}

// The size of free on entry says how many sample voices are wanted; its values are overwritten
// with unused indexes inside the owner. On any other result than ContRes_Success they keep their
// old values.
std::uint32_t Interface::getUnusedSampleVoiceNumber(_ContType owner, std::uint32_t n,
                                                    std::vector<std::uint32_t>& free) {
    if (free.empty()) return ContRes_DoNothing;
    std::uint32_t mixing = 0;
    std::uint32_t sample = 0;
    auto result = getSequencerVoiceSum(mixing, sample, ContentNumber_Void);
    if (result != ContRes_Success) return result;
    // Two limits apply: the pool shared by all owners here, and the owner's own 128 voices further
    // down.
    if (free.size() + sample > getCapacities().sampleVoices) return ContRes_SampleVoiceFull;

    std::set<std::uint32_t> used;
    result = getSampleVoiceContainer(owner, n, used);
    if (result != ContRes_Success) return result;
    if (free.size() + used.size() > getSampleVoiceCapacity(owner)) return ContRes_SampleVoiceFull;
    // Takes the lowest gaps in rising order. With 0, 1 and 3 used and three wanted, the result is
    // 2, 4 and 5. The capacity test above keeps next from passing 127.
    std::uint32_t next = 0;
    for (auto& number : free) {
        while (used.contains(next)) ++next;
        number = next++;
    }
    return ContRes_Success;
}

} // namespace ContSrv
