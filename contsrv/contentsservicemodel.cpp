/*
 * Holds the tables of preset and user contents, and converts preset records between memory, event
 * messages and text streams. A record is a fixed structure with two 32-byte name fields, which
 * fieldText and setField translate from and to texts. Each pair of conversions has to keep the
 * same order of items: encodeValue with decodeValue, toString with fromString.
 * ContentsServiceModel creates the tables with their capacities and finds the one for a content
 * type.
 */
#include "contsrv/contentsservicemodel.h"

#include <algorithm>
#include <cstring>

namespace ContSrv {

namespace {

// A name may fill all 32 bytes without a terminator, so the search stops at the field's end.
std::string_view fieldText(const char (&field)[32]) {
    return {field, static_cast<std::size_t>(std::find(std::begin(field), std::end(field), '\0') - field)};
}

// At most 32 bytes may be asked for, as the copy relies on it. Zeroing first terminates shorter
// names and leaves nothing of a previous one.
void setField(char (&field)[32], std::string_view text, std::size_t most) {
    text = text.substr(0, most);
    std::memset(field, 0, sizeof field);
    std::memcpy(field, text.data(), text.size());
}

} // namespace

std::uint32_t Content::number() {
    // Remains the answer if neither way below provides a number.
    std::uint32_t number = ContentNumber_Void;
    // Asked of every slot whenever contents are stored. Only a client elsewhere has to ask the server.
    if (const void* memory = contentNumber.getMemory(ModelSrv::ModelPartIndex_All))
        std::memcpy(&number, memory, sizeof number);
    else
        contentNumber.getValue(&number, false);
    return number;
}

// Preset records carry no related files, so that list stays empty. The flag is narrowed to one
// byte.
_PresetContentInfo::operator _ContentInfo() const {
    return {contentNumber,
            std::string(fieldText(contentName)),
            std::string(fieldText(fileName)),
            static_cast<std::uint8_t>(favoriteFlag),
            {}};
}

_PresetContentInfo PresetContentsTable::record(std::uint16_t index) {
    // Starts out void, so that a record which getValue doesn't fill reads as an empty slot.
    _PresetContentInfo info{ContentNumber_Void, 0, {}, {}};
    getValue(&info, index, false);
    return info;
}

std::uint32_t PresetContentsTable::encodeValue(EvtSrv::MemoryHolder& holder,
                                               const _PresetContentInfo* value) {
    holder.write(value->contentNumber);
    holder.write(value->favoriteFlag);
    // Passes the whole field with its padding, since a full name has no terminator to stop at.
    holder.writeString({value->contentName, sizeof value->contentName});
    holder.writeString({value->fileName, sizeof value->fileName});
    return ModelSrv::ModelRes_Success;
}

std::uint32_t PresetContentsTable::decodeValue(EvtSrv::MemoryHolder& holder, _PresetContentInfo* value) {
    value->contentNumber = holder.read<std::uint32_t>();
    value->favoriteFlag = holder.read<std::uint32_t>();
    // Allows all 32 bytes, matching what encodeValue sends.
    setField(value->contentName, holder.readString(), sizeof value->contentName);
    setField(value->fileName, holder.readString(), sizeof value->fileName);
    return ModelSrv::ModelRes_Success;
}

std::uint32_t PresetContentsTable::toString(std::ostringstream& stream, const void* value,
                                            std::uint16_t index) {
    // A slot without memory writes nothing, and that isn't an error.
    if (getMemorySize(index) == 0) return ModelSrv::ModelRes_Success;
    // The value already points to the element to write, so it is taken at 0 and not at the index.
    const auto info = elementAt(value, 0);
    ModelSrv::writeNumberItem(stream, info.contentNumber);
    ModelSrv::writeNumberItem(stream, info.favoriteFlag);
    stream << fieldText(info.contentName) << ModelSrv::delmtr << fieldText(info.fileName) << ModelSrv::delmtr;
    return ModelSrv::ModelRes_Success;
}

std::uint32_t PresetContentsTable::fromString(std::istringstream& stream, void* value, std::uint16_t) {
    // Filled aside and copied at the end, so that a number that can't be read leaves the stored
    // value untouched.
    _PresetContentInfo info{};
    auto result = ModelSrv::readNumberItem(stream, info.contentNumber);
    if (result == ModelSrv::ModelRes_Success) result = ModelSrv::readNumberItem(stream, info.favoriteFlag);
    if (result != ModelSrv::ModelRes_Success) return result;
    // One byte less than the field: a name of 40 letters is cut to 31 and stays terminated.
    setField(info.contentName, ModelSrv::readTextItem(stream), sizeof info.contentName - 1);
    setField(info.fileName, ModelSrv::readTextItem(stream), sizeof info.fileName - 1);
    std::memcpy(value, &info, sizeof info);
    return result;
}

std::uint32_t PresetContentsTable::readFrom(std::istringstream& stream, std::uint16_t index,
                                            ModelSrv::ModelRoot* root, bool force) {
    // A table without elements takes nothing from the stream, and succeeds.
    if (getElementSum() == 0) return ModelSrv::ModelRes_Success;
    // A request for all parts starts at the first element.
    return Base::readFrom(stream, index == ModelSrv::ModelPartIndex_All ? 0 : index, root, force);
}

ContentsServiceModel::ContentsServiceModel(EvtSrv::EventPortManager* manager, const Capacities& capacities)
    : ModelRoot(manager), clickVoices(this, "ClickVoices", capacities.clickVoices),
      presetVoices(this, "PresetVoices", capacities.presetVoices),
      presetWaveforms(this, "PresetWavefoms", capacities.presetWaveforms),
      presetArpeggios(this, "PresetArpeggios", capacities.presetArpeggios),
      presetPatterns(this, "PresetPatterns", capacities.presetPatterns),
      presetSongs(this, "PresetSongs", capacities.presetSongs),
      presetMultis(this, "PresetMultiTemplates", capacities.presetMultis),
      initialMultis(this, "InitialMultiTemplates", capacities.initialMultis),
      userMultis(this, "UserMultiTemplates", capacities.multis),
      userMasters(this, "UserMasters", capacities.masters),
      userPerformances(this, "UserPerformances", capacities.performances),
      userVoices(this, "UserVoices", capacities.userVoices()),
      userWaveforms(this, "UserWaveforms", capacities.waveforms),
      userArpeggios(this, "UserArpeggios", capacities.arpeggios),
      userPatterns(this, "UserPatterns", capacities.patterns), userSongs(this, "UserSongs", capacities.songs),
      userRemotes(this, "UserRemotes", capacities.remotes) {}

// Null for types without a user table, presets among them, so callers have to check.
UserContentsTable* ContentsServiceModel::userTable(_ContType type) {
    switch (type) {
    case ContType_Multi:
        return &userMultis;
    case ContType_Master:
        return &userMasters;
    case ContType_Performance:
        return &userPerformances;
    case ContType_Voice:
        return &userVoices;
    case ContType_Waveform:
        return &userWaveforms;
    case ContType_Arpeggio:
        return &userArpeggios;
    case ContType_Pattern:
        return &userPatterns;
    case ContType_Song:
        return &userSongs;
    case ContType_Remote:
        return &userRemotes;
    default:
        return nullptr;
    }
}

// Null for user types. The click voices and preset voices have no type here either and are reached
// only as members.
PresetContentsTable* ContentsServiceModel::presetTable(_ContType type) {
    switch (type) {
    case ContType_PresetWaveform:
        return &presetWaveforms;
    case ContType_PresetArpeggio:
        return &presetArpeggios;
    case ContType_PresetSong:
    // Songs and their mixings share one table.
    case ContType_PresetSongMixing:
        return &presetSongs;
    case ContType_PresetPattern:
        return &presetPatterns;
    case ContType_PresetTemplate:
        return &presetMultis;
    case ContType_InitTemplate:
        return &initialMultis;
    default:
        return nullptr;
    }
}

} // namespace ContSrv
