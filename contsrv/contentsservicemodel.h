#pragma once

#include "contsrv/contenttypes.h"
#include "contsrv/export.h"
#include "syssrv/modelsrv/modelleafstring.h"
#include "syssrv/modelsrv/modelleaves.h"
#include "syssrv/modelsrv/modelnodearray.h"
#include "syssrv/modelsrv/modelnodevector.h"

namespace ContSrv {

// How many contents of each kind there is room for. A client that connects receives the counts in this order.
struct Capacities {
    std::uint16_t multis = 0;
    std::uint16_t masters = 0;
    std::uint16_t performances = 0;
    std::uint16_t normalVoices = 0;
    std::uint16_t drumVoices = 0;
    std::uint16_t mixingVoices = 0;
    std::uint16_t sampleVoices = 0;
    std::uint16_t waveforms = 0; // with the dummy waveform, which is number 0
    std::uint16_t arpeggios = 0;
    std::uint16_t patterns = 0;
    std::uint16_t songs = 0;
    std::uint16_t remotes = 0;
    // The server counts these in the catalogue files of the presets.
    std::uint16_t clickVoices = 0;
    std::uint16_t presetVoices = 0;
    std::uint16_t presetWaveforms = 0;
    std::uint16_t presetArpeggios = 0;
    std::uint16_t presetPatterns = 0;
    std::uint16_t presetSongs = 0;
    std::uint16_t presetMultis = 0;
    std::uint16_t initialMultis = 0;

    std::uint16_t userVoices() const {
        return static_cast<std::uint16_t>(normalVoices + drumVoices + mixingVoices + sampleVoices);
    }
};

// Those of the instrument.
inline constexpr Capacities instrumentCapacities{.multis = 128,
                                                 .masters = 128,
                                                 .performances = 512,
                                                 .normalVoices = 512,
                                                 .drumVoices = 32,
                                                 .mixingVoices = 256,
                                                 .waveforms = 1,
                                                 .arpeggios = 256,
                                                 .remotes = 30};

// One slot for a content of the user. It is empty while its number is ContentNumber_Void.
class SONORAK_TARNCONTSRV_EXPORT Content : public ModelSrv::ModelNode {
public:
    using ModelNode::ModelNode;

    std::uint32_t number();
    bool isEmpty() { return number() == ContentNumber_Void; }

    ModelSrv::ModelLeafString<32> contentName{this, "ContentName"};
    ModelSrv::ModelLeafString<32> fileName{this, "FileName"};
    ModelSrv::ModelLeaf<std::uint8_t> favoriteFlag{this, "FavoriteFlag"};
    ModelSrv::ModelLeaf<std::uint32_t> contentNumber{this, "ContentNumber"};
    ModelSrv::ModelNodeVector<ModelSrv::ModelLeafString<32>> relatedFiles{this, "RelatedFiles"};
};

using UserContentsTable = ModelSrv::ModelNodeArray<Content, 1>;

// A text that fills its field has no terminator.
struct SONORAK_TARNCONTSRV_EXPORT _PresetContentInfo {
    std::uint32_t contentNumber;
    std::uint32_t favoriteFlag;
    char contentName[32];
    char fileName[32];

    operator _ContentInfo() const;
};
static_assert(sizeof(_PresetContentInfo) == 72);

// The text form holds the first record only.
class SONORAK_TARNCONTSRV_EXPORT PresetContentsTable : public ModelSrv::ModelLeavesBase<_PresetContentInfo> {
    using Base = ModelLeavesBase<_PresetContentInfo>;

public:
    using Base::Base;

    // The record at this index; one without a number where there is none.
    _PresetContentInfo record(std::uint16_t index);

    std::uint32_t encodeValue(EvtSrv::MemoryHolder& holder, const _PresetContentInfo* value) override;
    std::uint32_t decodeValue(EvtSrv::MemoryHolder& holder, _PresetContentInfo* value) override;
    std::uint32_t toString(std::ostringstream& stream, const void* value, std::uint16_t index) override;
    std::uint32_t fromString(std::istringstream& stream, void* value, std::uint16_t index) override;
    using Base::deserialize;
    std::uint32_t readFrom(std::istringstream& stream, std::uint16_t index, ModelSrv::ModelRoot* root,
                           bool force) override;
};

// The catalogue: which contents there are, under which numbers and names. The server fills it, and its
// clients in the same process share it.
class SONORAK_TARNCONTSRV_EXPORT ContentsServiceModel : public ModelSrv::ModelRoot {
public:
    static constexpr const char* Name = "Model_ContentsService";

    ContentsServiceModel(EvtSrv::EventPortManager* manager, const Capacities& capacities);

    // The table of a type, null when the type has none.
    UserContentsTable* userTable(_ContType type);
    PresetContentsTable* presetTable(_ContType type);

    // Clients know these by their order.
    PresetContentsTable clickVoices;
    PresetContentsTable presetVoices;
    PresetContentsTable presetWaveforms;
    PresetContentsTable presetArpeggios;
    PresetContentsTable presetPatterns;
    PresetContentsTable presetSongs;
    PresetContentsTable presetMultis;
    PresetContentsTable initialMultis;
    UserContentsTable userMultis;
    UserContentsTable userMasters;
    UserContentsTable userPerformances;
    UserContentsTable userVoices; // normal, drum, mixing, sample voices
    UserContentsTable userWaveforms;
    UserContentsTable userArpeggios;
    UserContentsTable userPatterns;
    UserContentsTable userSongs;
    UserContentsTable userRemotes;
    // What the alias numbers of mixing and of sample voices are off from those of the current owner's voices.
    ModelSrv::ModelLeaves<std::uint32_t, 2> voiceOffset{this, "VoiceOffset"};
    ModelSrv::ModelLeafString<256> workDirectoryName{this, "WorkDirectoryName"};
    ModelSrv::ModelLeafString<256> presetDirectoryName{this, "PresetDirectoryName"};
    ModelSrv::ModelLeafString<256> storageDirectoryName{this, "StorageDirectoryName"};
    ModelSrv::ModelLeafString<64> firmwareVersion{this, "FirmwareVersion"};
    ModelSrv::ModelLeafString<64> kernelVersion{this, "KernelVersion"};
    ModelSrv::ModelLeafString<64> contentsVersion{this, "ContentsVersion"};
    ModelSrv::ModelLeaf<std::uint8_t> identifyVersion{this, "IdentifyVersion"};
    ModelSrv::ModelLeaf<std::uint16_t> messageId{this, "MessageID"};
    ModelSrv::ModelLeaves<std::uint8_t, 2> favoriteEditFlag{this, "FavoriteEditFlag"}; // voices, performances
    ModelSrv::ModelLeafLimit<std::uint8_t, 0, 1> clavierType{this, "ClavierType",
                                                             ModelSrv::ModelLimitPolicy_Limit};
};

} // namespace ContSrv
