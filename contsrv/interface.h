#pragma once

#include "contsrv/contentsservicemodel.h"
#include "contsrv/export.h"
#include "syssrv/evtsrv/eventport.h"
#include "syssrv/modelsrv/modelupdater.h"

#include <map>
#include <set>

namespace ContSrv {

// What the content server and its clients have in common: the way to each other, the catalogue, and how
// contents are numbered and named.
//
// A slot is the place of a content in the table of its type. For all types but voices it is the content's
// number. Without catalogue, which is so when a client found no server, the operations on it answer
// ContRes_ModelError, or ModelPartId_Void instead of a slot.
class SONORAK_TARNCONTSRV_EXPORT Interface : public EvtSrv::EventPort {
public:
    static constexpr const char* PortName = "Port_ContentsService";

    // Ranges of voices for operations on many of them.
    enum _VoiceType : std::uint32_t {
        VoiceType_Single = 0,
        VoiceType_UserBank = 1,
        VoiceType_Song = 2,
        VoiceType_Pattern = 3,
        VoiceType_Sequencer = 4,
        VoiceType_Multi = 5,
        VoiceType_PresetSong = 6,
        VoiceType_PresetMulti = 7,
        VoiceType_InitialMulti = 8,
    };

    // The server. Counts the presets under their root; with `local`, only this process finds the catalogue.
    Interface(EvtSrv::EventPortManager* manager, const Capacities& capacities, const char* presetRoot,
              bool local);
    // A client under this name, or a generated one.
    Interface(EvtSrv::EventPortManager* manager, const char* portName);
    ~Interface() override;

    std::uint32_t receiveConnection(const char* client, EvtSrv::MemoryHolder* request,
                                    EvtSrv::MemoryHolder* reply) override;
    // Answer ContRes_DoNothing for a type whose contents have no file of their own.
    virtual std::uint32_t createDataFilename(_ContType type, std::uint32_t number, std::string& name);
    virtual std::uint32_t createTemporaryFilename(_ContType type, std::string& name);
    virtual std::uint32_t getContentNumberFromFilename(_ContType type, const char* name);
    // A slot of the user voices has got a number, or lost it.
    virtual void updateVoiceIncrease(std::uint16_t slot, std::uint32_t number);
    virtual void updateVoiceDecrease(std::uint16_t slot);
    // The server has numbered a client that connects.
    virtual void setClientPortIndex(std::uint32_t index, const char* client) {}

    ContentsServiceModel* getModelRoot() const { return m_model; }
    const Capacities& getCapacities() const { return m_capacities; }
    // Without storage of its own, a server counts every file size as 0.
    void setStandAlone() { m_standAlone = true; }

    // Files of a type. Types that have none answer an empty text.
    static const char* getConfigurationName(_ContType type);
    static const char* getSubDirectoryName(_ContType type);
    static const char* getDataFileExtension(_ContType type);
    static std::uint32_t exchangeExtension(std::string& name, const char* from, const char* to);
    // In kilobytes; 0 stands for no limit.
    static std::uint32_t getContentsCapacity(_ContType type);

    // Numbers. A range runs from `low` to `high`, both included.
    const char* getEmptyContnetName(_ContType type, std::uint16_t slot) const;
    std::uint32_t getMixingVoiceNumber(_ContType owner, std::uint32_t n, std::uint32_t part) const;
    std::uint32_t getSampleVoiceNumber(_ContType owner, std::uint32_t n, std::uint32_t index) const;
    std::uint32_t getMixingVoiceCapacity(_ContType owner) const;
    std::uint32_t getSampleVoiceCapacity(_ContType owner) const;
    static void getPerformanceContentNumberLimit(std::uint32_t n, std::uint32_t& low, std::uint32_t& high);
    static void getVoiceContentNumberLimit(_VoiceType type, std::uint32_t n, std::uint32_t& low,
                                           std::uint32_t& high);
    std::uint16_t getNormalVoiceIdMin() const { return 0; }
    std::uint16_t getNormalVoiceIdMax() const;
    std::uint16_t getDrumVoiceIdMin() const;
    std::uint16_t getDrumVoiceIdMax() const;
    std::uint16_t getMixingVoiceIdMin() const;
    std::uint16_t getMixingVoiceIdMax() const;
    std::uint16_t getSampleVoiceIdMin() const;
    std::uint16_t getSampleVoiceIdMax() const;
    // The slots in which a voice of this number may live.
    std::uint16_t getUserVoiceIdMin(std::uint32_t number) const;
    std::uint16_t getUserVoiceIdMax(std::uint32_t number) const;
    // Performances, normal and drum voices are reset, never removed.
    bool isRemovable(_ContType type, std::uint16_t slot) const;

    // An empty text ends a list, so a list can't hold one.
    static void encodeStringList(EvtSrv::MemoryHolder& holder, const std::vector<std::string>& list);
    static void decodeStringList(EvtSrv::MemoryHolder& holder, std::vector<std::string>& list);

    // The owner whose voices the alias numbers of mixing and sample voices mean.
    std::uint32_t setCurrentMultiNumber(std::uint32_t n);
    std::uint32_t setCurrentSongNumber(std::uint32_t n) { return setCurrentMultiNumber(n); }
    std::uint32_t setCurrentPatternNumber(std::uint32_t n);
    std::uint32_t setCurrentPresetSongNumber(std::uint32_t n);
    std::uint32_t setCurrentPresetMultiNumber(std::uint32_t n);
    std::uint32_t setCurrentInitialMultiNumber(std::uint32_t n);
    std::uint32_t getVoiceContentNumber(std::uint32_t number);

    // Where contents are.
    std::uint16_t getUserVoiceId(std::uint32_t number) const;
    Content* getContentNode(_ContType type, std::uint16_t slot);
    std::uint16_t getContentId(_ContType type, std::uint32_t number);
    std::uint32_t getContentNumber(_ContType type, std::uint16_t slot, std::uint32_t& number);
    std::uint16_t getUnusedContentId(UserContentsTable& table, std::uint16_t first, std::uint16_t last);
    std::uint16_t getVoiceUnusedContentId(UserContentsTable& table, std::uint32_t number);

    // One content. An empty slot answers ContRes_EmptyContent.
    std::uint32_t getContentName(_ContType type, std::uint16_t slot, std::string& name);
    std::uint32_t setContentName(_ContType type, std::uint16_t slot, const char* name);
    std::uint32_t getFilename(_ContType type, std::uint16_t slot, std::string& path); // appends to the path
    std::uint32_t setContentFavoriteFlag(_ContType type, std::uint16_t slot, _ContFavoriteFlag flag);
    std::uint32_t getContentInformation(_ContType type, std::uint16_t slot, _ContentInfo& info);
    std::uint32_t getContentInformationWithoutNumber(Content& node, _ContentInfo& info);
    std::uint32_t setContentInformation(_ContType type, Content& node, _ContentInfo& info,
                                        std::uint16_t slot);
    // Answers the slot, and takes the number of the record: ContentNumber_Unused becomes the one it got.
    std::uint16_t addContentInformation(_ContType type, _ContentInfo& info, std::uint32_t& result);
    // ModelPartId_Void stands for every slot.
    std::uint32_t removeContent(_ContType type, std::uint16_t slot, bool clearFavorite);
    std::uint32_t removeContentFromModel(_ContType type, std::uint16_t slot, UserContentsTable& table,
                                         bool clearFavorite);

    std::uint32_t getRelatedFiles(Content& node, std::vector<std::string>& names);
    std::uint32_t addRelatedFile(Content& node, const std::string& name);
    std::uint32_t setRelatedFiles(Content& node, const std::vector<std::string>& names);
    std::uint32_t setRelatedFiles(_ContType type, std::uint16_t slot, const std::vector<std::string>& names);
    std::uint32_t removeRelatedFiles(Content& node);

    // Many contents. The lists are appended to.
    std::uint32_t getContentInfoList(UserContentsTable& table, std::vector<_ContentInfo>& list,
                                     bool includeEmpty, std::uint16_t first, std::uint16_t last);
    // With the current owner's mixing and sample voices under their alias numbers.
    std::uint32_t getVoiceInfoListForWork(UserContentsTable& table, std::vector<_ContentInfo>& list);
    std::uint32_t getSampleVoiceInfoList(UserContentsTable& table, std::vector<_ContentInfo>& list);
    // How many voices of multis, songs and patterns there are, without one of this number.
    std::uint32_t getSequencerVoiceSum(std::uint32_t& mixing, std::uint32_t& sample, std::uint32_t exclude);
    std::uint32_t getSequencerVoiceSum(std::uint32_t& mixing, std::uint32_t& sample, _ContType owner,
                                       std::uint32_t n);
    std::uint32_t getSampleVoiceContainer(_ContType owner, std::uint32_t n, std::set<std::uint32_t>& used);
    // Fills the vector with as many free ones as it has room for.
    std::uint32_t getUnusedSampleVoiceNumber(_ContType owner, std::uint32_t n,
                                             std::vector<std::uint32_t>& free);

    // Values of the whole catalogue.
    std::uint32_t getWorkDirectory(std::string& name);
    std::uint32_t getPresetDirectory(std::string& name);
    std::uint32_t getStorageDirectory(std::string& name);
    std::uint32_t setWorkDirectory(const char* name);
    std::uint32_t setPresetDirectory(const char* name);
    std::uint32_t setStorageDirectory(const char* name);
    std::uint32_t getFirmwareVersion(std::string& version);
    std::uint32_t getKernelVersion(std::string& version);
    std::uint32_t getContentsVersion(std::string& version);
    std::uint32_t setFirmwareVersion(const char* version);
    std::uint32_t setKernelVersion(const char* version);
    std::uint32_t setContentsVersion(const char* version);
    std::uint32_t getIdentifyVersion(std::uint8_t& version);
    std::uint32_t setIdentifyVersion(std::uint8_t version);
    std::uint32_t getClavierType(std::uint8_t& type);
    std::uint32_t setClavierType(std::uint8_t type);
    std::uint32_t setMessageId(std::uint16_t id);
    std::uint32_t clearFavoriteEditFlag();
    std::uint32_t overwriteFavoriteEditFlag(_ContType type);
    // The type whose configuration a new voice changes besides its own: none.
    _ContType addSongPatternInformation(const _ContentInfo& info) { return ContType_Void; }

    // What files on the disk take, in kilobytes; 0 for what can't be examined.
    std::uint32_t getFileSize(const char* path) const;
    std::uint32_t getContentSize(_ContType type, std::string& path) const;
    std::uint32_t getContentsFileSize(const char* directory) const;
    std::uint32_t getFixedDataFileSize(_ContType type, const std::string& directory) const;
    std::uint32_t getContentsSize(_ContType type, const std::string& directory) const;

protected:
    using VoiceIds = std::map<std::uint32_t, std::uint16_t>; // slots by number

    // A client's requests to the server. An answer begins with the result; what follows is left in `reply`.
    std::uint32_t send(std::uint32_t request, EvtSrv::MemoryHolder&& data);
    std::uint32_t ask(std::uint32_t request, EvtSrv::MemoryHolder&& data);
    std::uint32_t ask(std::uint32_t request, EvtSrv::MemoryHolder&& data, EvtSrv::MemoryHolder& reply);

    // Keeps the slots of the user voices known by number, from now on and for those that are there.
    void watchVoiceNumbers();
    // The range of the voices that an owner has; that of all owners for ContType_Void.
    static _VoiceType getVoiceType(_ContType owner);
    // The numbers of the voices that there are in a range.
    std::vector<std::uint32_t> getMixingVoices(_VoiceType type, std::uint32_t n);
    std::vector<std::uint32_t> getSampleVoices(_VoiceType type, std::uint32_t n);

private:
    class VoiceContentNumberUpdater : public ModelSrv::ModelUpdater<std::uint32_t> {
    public:
        explicit VoiceContentNumberUpdater(Interface& owner) : m_owner(owner) {}
        using ModelUpdater::update;
        void update(ModelSrv::ModelPart* part, const std::uint32_t& number, std::uint16_t index) override;

    private:
        Interface& m_owner;
    };

    void withdrawModel();
    std::uint32_t findUsedContent(_ContType type, std::uint16_t slot, Content*& node);
    std::uint16_t chooseSlot(_ContType type, UserContentsTable& table, std::uint32_t& number);
    void resetContent(_ContType type, std::uint16_t slot, Content& node, bool clearFavorite);
    std::vector<std::uint32_t> getVoiceNumbers(std::uint16_t firstSlot, std::uint16_t count, _VoiceType type,
                                               std::uint32_t n);
    // Makes the alias numbers mean the voices of the owner whose first one this is.
    std::uint32_t setCurrentVoices(std::uint32_t first);

    ContentsServiceModel* m_model = nullptr; // shared, counted
    Capacities m_capacities;
    VoiceContentNumberUpdater m_voiceNumberUpdater{*this};
    bool m_server;
    bool m_standAlone = false;
    VoiceIds m_userVoiceIds;
};

} // namespace ContSrv
