#pragma once

#include "contsrv/file.h"
#include "contsrv/genericwavefile.h"
#include "contsrv/interface.h"
#include "contsrv/requests.h"

#include <memory>

namespace ContSrv {

class WaveformFile;

// One keybank of a waveform.
struct _KeybankListElement {
    std::uint8_t lowestKey;
    std::uint8_t highestKey;
    std::uint8_t lowestVelocity;
    std::uint8_t highestVelocity;
    std::uint8_t centerKey;
    std::uint8_t sampleBlockCount;
    std::uint32_t sampleRate;
    std::uint32_t sampleLength;
    bool firstFlag;
    bool secondFlag;
};

// A client of the content server: the way in which the rest of the system works with contents. It reads the
// catalogue itself and asks the server for everything that changes files.
//
// Contents are given by number: those of the user, of the presets, click voices, and the alias numbers of the
// current owner's voices. What a number doesn't name answers ContRes_DoNothing and sends nothing. A request
// that can't be sent answers the event port's result.
class SONORAK_TARNCONTSRV_EXPORT Work : public Interface {
public:
    using Callback = void (*)(_ContType type, void* context);

    Work(EvtSrv::EventPortManager* manager, const char* portName);

    std::uint32_t receiveMain(const char* sender, std::uint32_t event, EvtSrv::MemoryHolder* data,
                              EvtSrv::MemoryHolder* reply) override;

    // What a derived client does when the server has loaded contents. The event that greets a client comes
    // while this base is constructed, so a derived client doesn't hear it. Paths are valid during the call.
    virtual void postCopyVoiceInMultiStore() {}
    virtual void postLoadSystem(const char* path, _LoadSystemType type) {}
    virtual void postLoadSongChain(const char* path) {}
    virtual void postLoadSeqChain(const char* path) {}
    virtual void postLoadSongPattern(_LoadSystemType type) {}
    virtual void postLoadWaveform() {}
    virtual void postLoadArpeggio() {}
    // Read and write standard MIDI files for the server, which hears the end by finishSmfLoad and -Save.
    virtual void loadSongFromSmf(std::uint32_t portIndex, std::uint32_t projectId, const char* path,
                                 std::uint32_t a) {}
    virtual void loadPatternFromSmf(std::uint32_t portIndex, std::uint32_t projectId, const char* path,
                                    std::uint32_t a, std::uint32_t b) {}
    virtual void saveSongToSmf(std::uint32_t portIndex, std::uint32_t projectId, const char* path,
                               std::uint32_t a) {}
    virtual void savePatternToSmf(std::uint32_t portIndex, std::uint32_t projectId, const char* path,
                                  std::uint32_t a, std::uint32_t b) {}

    // Calls back whenever the server has written a type's configuration anew.
    void registerCallbackFunction(Callback function, void* context);
    void deregisterCallbackFunction(void* context);
    void sync() {}

    // The slot of a content, or its record with `table` set to the table of its preset. Without a `table`,
    // presets are not found. An alias number becomes the one that it stands for.
    std::uint16_t getContentId(_ContType type, std::uint32_t& number, PresetContentsTable** table);

    // An empty or unknown voice answers ContRes_EmptyContent with the name that it would be shown with.
    std::uint32_t getContentName(_ContType type, std::uint32_t number, std::string& name);
    std::uint32_t getMixingVoiceName(_ContType owner, std::uint32_t n, std::uint32_t part, std::string& name);
    std::uint32_t getSampleVoiceName(_ContType owner, std::uint32_t n, std::uint32_t index,
                                     std::string& name);
    std::uint32_t getContentInformation(_ContType type, std::uint32_t number, _ContentInfo& info);
    std::uint32_t getContentInfoList(_ContType type, std::vector<_ContentInfo>& list); // appends
    std::uint32_t getPresetContentName(PresetContentsTable& table, std::uint16_t index, std::string& name);
    std::uint32_t getPresetContentPath(PresetContentsTable& table, std::uint16_t index, std::string& path);
    std::uint32_t getPresetContentInformation(PresetContentsTable& table, std::uint16_t index,
                                              _ContentInfo& info);
    std::uint32_t getPresetContentInfoList(PresetContentsTable& table, std::vector<_ContentInfo>& list);
    std::uint32_t getRelatedFileNames(_ContType type, std::vector<std::uint32_t>& numbers,
                                      std::vector<std::string>& names);
    // Of one owner, or of all with ContentNumber_All.
    std::uint32_t getMixingVoiceSum(_ContType owner, std::uint32_t n, std::uint32_t& used,
                                    std::uint32_t& capacity);
    std::uint32_t getSampleVoiceSum(_ContType owner, std::uint32_t n, std::uint32_t& used,
                                    std::uint32_t& capacity);
    std::uint32_t getUnusedSampleVoiceNumberList(_ContType owner, std::uint32_t n,
                                                 std::vector<std::uint32_t>& numbers);
    std::uint32_t getUnusedSampleVoiceNumber(_ContType owner, std::uint32_t n, std::uint32_t& number);
    // 0xFFFF when all are used.
    std::uint32_t getUnusedWaveformNumber();
    std::uint32_t getVersionStrings(std::string& firmware, std::string& kernel, std::string& contents);
    std::uint32_t getVersionValue(std::uint8_t& version) { return getIdentifyVersion(version); }

    // Puts one or two categories in front of a name. Void stands for no second one and for no subcategory.
    static std::uint32_t addCategoryString(std::string& name, std::uint32_t main1, std::uint32_t sub1,
                                           std::uint32_t main2, std::uint32_t sub2);

    // With `rewrite`, the server writes the type's configuration afterwards. Naming an empty slot or an
    // unknown voice enters it into the catalogue.
    std::uint32_t setContentName(_ContType type, std::uint32_t number, const char* name, bool rewrite);
    std::uint32_t setContentFavoriteFlag(_ContType type, std::uint32_t number, _ContFavoriteFlag flag,
                                         bool rewrite);
    std::uint32_t setContentFavoriteFlag(_ContType type, std::uint32_t number, bool rewrite) {
        return setContentFavoriteFlag(type, number, ContFavoriteFlag_On, rewrite);
    }
    std::uint32_t clearContentFavoriteFlag(_ContType type, std::uint32_t number, bool rewrite) {
        return setContentFavoriteFlag(type, number, ContFavoriteFlag_Off, rewrite);
    }
    std::uint32_t setPresetVoiceFavoriteFlag(std::uint16_t index, _ContFavoriteFlag flag, bool send);
    std::uint32_t setRelatedWaveformFiles(std::uint32_t voice, std::vector<std::uint32_t>& waveforms,
                                          bool rewrite);

    // Change contents and their files.
    [[nodiscard]] std::uint32_t copyContent(_ContType type, std::uint32_t from, std::uint32_t to);
    // With ContentNumber_All as a part, all of the owner's voices: those that the source lacks are removed.
    // A failure doesn't keep the others from being copied.
    [[nodiscard]] std::uint32_t copyMixingVoice(_ContType fromOwner, std::uint32_t fromN,
                                                std::uint32_t fromPart, _ContType toOwner, std::uint32_t toN,
                                                std::uint32_t toPart);
    [[nodiscard]] std::uint32_t copySampleVoice(_ContType fromOwner, std::uint32_t fromN,
                                                std::uint32_t fromIndex, _ContType toOwner, std::uint32_t toN,
                                                std::uint32_t toIndex);
    [[nodiscard]] std::uint32_t renameContent(_ContType type, std::uint32_t number, const char* name,
                                              bool rewrite);
    std::uint32_t removeContent(_ContType type, std::uint32_t number);
    // Leaves the numbers in the vector that were sent.
    std::uint32_t removeContents(_ContType type, std::vector<std::uint32_t>& numbers, bool clearFavorite);
    std::uint32_t removeMixingVoice(_ContType owner, std::uint32_t n, std::uint32_t part);
    std::uint32_t removeSampleVoice(_ContType owner, std::uint32_t n, std::uint32_t index);
    std::uint32_t removeSampleVoice(std::uint32_t waveform); // all that use it
    // Songs and patterns only.
    std::uint32_t moveContentToUndo(_ContType type, std::uint32_t number);
    std::uint32_t executeUndoContent(_ContType type, std::uint32_t number);
    std::uint32_t destroyUndoContent(_ContType type);

    // Requests as they are sent. An asynchronous one answers only whether it was sent.
    std::uint32_t sendCopyContentSync(_ContType type, std::uint32_t from, std::uint32_t to);
    std::uint32_t sendCopyContentAsync(_ContType type, std::uint32_t from, std::uint32_t to);
    std::uint32_t sendRemoveContentSync(_ContType type, std::uint32_t number, bool undo);
    std::uint32_t sendRemoveContentAsync(_ContType type, std::uint32_t number, bool undo);
    std::uint32_t sendRemoveContentsSync(_ContType type, const std::vector<std::uint32_t>& numbers,
                                         bool clearFavorite);
    std::uint32_t requestOverWriteConfig(_ContType type, bool announce = true);
    std::uint32_t getStorageDeviceFreeSize(const char* path, std::uint32_t& free);
    std::uint32_t getKeybankList(std::uint32_t waveform, std::vector<_KeybankListElement>& list);
    std::uint32_t getContentsSize(_ContType type, std::uint32_t& used, std::uint32_t& budget); // kilobytes
    std::uint32_t reflectNetworkSetup();
    void finishSmfSave(std::uint32_t portIndex, std::uint32_t projectId, std::uint32_t result);
    void finishSmfLoad(std::uint32_t portIndex, std::uint32_t projectId, std::uint32_t result);
    std::uint32_t setLastSampleVoice(std::uint32_t number);
    std::uint32_t getLastSampleVoice(std::uint32_t& number);
    std::uint8_t getLoadSaveFlag(); // 1 during a load or save
    std::uint32_t setCurrentMultiNumber(_ContType type, std::uint32_t number);
    std::uint32_t getMixingVoiceSumSync(std::uint32_t& used, std::uint32_t& capacity);
    std::uint32_t checkCopyVoiceInMultiStore();

    // The files behind the catalogue, in the content store.
    std::uint32_t getDataFilePath(_ContType type, std::uint32_t number, std::string& path);
    // Null for a file that isn't there to be read, and for a preset that is to be written.
    std::unique_ptr<DataFile> openDataFile(const char* path, std::uint32_t openMode) const;
    // Removes what was written when the contents of the type have grown beyond their memory. ContType_Void
    // leaves that out.
    [[nodiscard]] std::uint32_t closeDataFile(std::unique_ptr<DataFile> file, _ContType type);
    std::unique_ptr<WaveformFile> openWaveformFile(std::uint32_t number, std::uint32_t openMode);
    std::uint32_t closeWaveformFile(std::unique_ptr<WaveformFile> file);

    // Keep a data file while it is edited. Restoring removes a file that wasn't there before.
    std::uint32_t getBackupFileNames(const char* path, std::string& backup) const;
    [[nodiscard]] std::uint32_t createBackupDataFile(const char* path) const;
    [[nodiscard]] std::uint32_t restoreBackupDataFile(const char* path) const;
    std::uint32_t removeBackupDataFile(const char* path) const;

    // Sample files on the disk: ".wav" and ".aif". Paths are relative to the storage directory, unless a
    // drive's letter and a colon begin them.
    std::unique_ptr<GenericWaveFile> openWaveFile(const char* path, std::uint32_t& result);
    // Under the first free name from "000.wav" on.
    std::unique_ptr<GenericWaveFile> createWaveFile(const char* directory, std::string& created,
                                                    std::uint32_t& result);
    // The path as it stands.
    std::unique_ptr<GenericWaveFile> createGenericWaveFile(const char* path, std::uint32_t openMode,
                                                           std::uint32_t& result);
    // What was written is on the disk only then, unless it is to be removed.
    [[nodiscard]] std::uint32_t closeWaveFile(std::unique_ptr<GenericWaveFile> file, bool remove);

    // Makes an empty file with a new name on the storage device.
    std::uint32_t createDataFilePathOnStorage(std::string& path);

private:
    enum class VoiceKind { Mixing, Sample };
    struct OwnedVoice {
        _ContType owner;
        std::uint32_t n;
        std::uint32_t index;
    };
    struct CallbackEntry {
        Callback function;
        void* context;
        bool operator==(const CallbackEntry&) const = default;
    };

    void receiveSmfRequest(std::uint32_t event, EvtSrv::MemoryHolder& data);
    void callBack(_ContType type);

    std::uint16_t getVoiceId(std::uint32_t& number, PresetContentsTable** table);
    // The slot of a content of the user.
    std::uint16_t getUserSlot(_ContType type, std::uint32_t& number);
    // The slot of the dummy waveform, if that is what is meant.
    Content* getDummyWaveform(_ContType type, std::uint32_t number);
    std::uint32_t getVoiceName(_ContType owner, std::uint32_t n, std::uint32_t voice, std::string& name);
    std::uint32_t getVoiceSums(_ContType owner, std::uint32_t n, std::uint32_t& mixing,
                               std::uint32_t& sample);
    std::uint32_t addNamedContent(_ContType type, std::uint32_t number, const char* name);

    std::uint32_t getVoiceNumber(VoiceKind kind, const OwnedVoice& voice) const;
    std::uint32_t getVoiceCapacity(VoiceKind kind, _ContType owner) const;
    std::uint32_t copyVoices(VoiceKind kind, OwnedVoice from, OwnedVoice to);
    bool hasRoomForCopy(VoiceKind kind, const OwnedVoice& from, const OwnedVoice& to);
    std::uint32_t removeVoices(VoiceKind kind, OwnedVoice voices);

    std::string getStoragePath(const char* path);
    std::uint32_t getUsedMemory(_ContType type, const std::string& path) const;

    VoiceIds m_presetVoices; // records by number
    std::string m_workDirectory;
    std::string m_presetDirectory;
    std::vector<CallbackEntry> m_callbacks;
};

} // namespace ContSrv
