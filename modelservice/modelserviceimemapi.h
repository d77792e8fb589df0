#pragma once

#include "host/memapi/stdimemapi.h"
#include "modelservice/export.h"
#include "modelservice/updatequeue.h"

#include <QSet>

#include <functional>
#include <optional>
#include <string_view>
#include <unordered_map>

class ModelServiceAssistant;
class ModelServiceQObject;
struct TParamInfo;

// The parameter memory over a product's parameter models.
//
// An address stands for a leaf of a model or for an inside value, which the memory keeps itself. The product
// derives from this class, creates the assistant and the object with the signals, and registers its
// parameters; from then on the registrations stay.
//
// A change is announced before the write returns when the GUI thread makes it, and otherwise as soon as that
// thread gets to it: each leaf once, in the order of the last changes.
class SONORAK_MODELSERVICE_EXPORT ModelServiceIMemAPI : public StdIMemAPI {
public:
    static constexpr std::int32_t kDirtyAllFlags = -1;

    ModelServiceIMemAPI();
    ~ModelServiceIMemAPI() override;

    // Registrations, made while the product starts. The first one of a name counts, and a change of a leaf is
    // announced under the first address that the leaf was given.
    void addNamedAddressMap(std::string_view group, std::string_view name, std::int16_t block,
                            std::int16_t param);
    void addAssistantMap(std::string_view group, std::string_view name, std::int16_t block,
                         std::int16_t param, std::int16_t index, ModelSrv::ModelPart* node,
                         std::int32_t leafIndex);
    void addInsideValMap(std::string_view group, std::string_view name, std::int16_t block,
                         std::int16_t param, std::int16_t index, int minimum, int maximum, int standard);
    // The parameter's value is a position in the list of the leaf's legal values.
    void addIndexUsedMap(std::int16_t block, std::int16_t param, std::int16_t index);
    // Writes go through to the instrument also when they change nothing.
    void addForceUpdateMap(std::int16_t block, std::int16_t param, std::int16_t index);
    // What an inside value reads like, and what a parameter is called in place of its own name.
    void addInsideValNameMap(std::int16_t block, std::int16_t param, std::string (*toText)(int));
    void addParamNameMap(std::int16_t block, std::int16_t param, const char* text); // kept by its pointer

    HRESULT MAPI_totalRecall(void*, bool, std::uint32_t, IMPClientProgressHandler*, HRESULT*) override {
        return E_FAIL;
    }
    HRESULT MAPI_pairCopy(std::int16_t, int, int, bool) override { return E_FAIL; }
    HRESULT MAPI_pairBreak(std::int16_t, int, int) override { return E_FAIL; }
    std::int16_t MAPI_getNumElements(HRESULT* error = nullptr) override;
    int MAPI_getNumParams(std::int16_t block, HRESULT* error = nullptr) override;
    std::int16_t MAPI_getNumChannels(std::int16_t block, HRESULT* error = nullptr) override;
    HRESULT MAPI_getLibData(bool, int, std::int16_t, std::int16_t, std::uint8_t*, int, int*) override {
        return S_OK;
    }
    HRESULT MAPI_setLibData(int, std::int16_t, std::int16_t, const std::uint8_t*, int, bool) override {
        return S_OK;
    }
    HRESULT MAPI_getLibInfo(int, std::int16_t, QObject**, TLibData*, bool, std::uint8_t) override {
        return E_FAIL;
    }
    int MAPI_getIndParamDefault(std::int16_t block, std::int16_t param, std::int16_t index,
                                bool alternative = false, HRESULT* error = nullptr) override;
    int MAPI_getIndParamMin(std::int16_t block, std::int16_t param, std::int16_t index,
                            HRESULT* error = nullptr) override;
    int MAPI_getIndParamMax(std::int16_t block, std::int16_t param, std::int16_t index,
                            HRESULT* error = nullptr) override;
    int MAPI_getIndParam(std::int16_t block, std::int16_t param, std::int16_t index, bool useDefault = false,
                         HRESULT* error = nullptr) override;
    HRESULT MAPI_setIndParam(std::int16_t block, std::int16_t param, std::int16_t index, int value,
                             std::uint32_t flags = allFlags, EPostAction post = postChange) override;
    std::uint32_t MAPI_dirtyAllFlags(HRESULT* error = nullptr) override;
    std::uint32_t MAPI_lcdFlags(HRESULT* error = nullptr) override;
    std::uint32_t MAPI_smFlags(HRESULT* error = nullptr) override;
    HRESULT MAPI_parse(TCompleteAddress& address, const QString& text) override;
    HRESULT MAPI_assignServerChannel(TMemProxy* proxy, int channel) override;
    HRESULT MAPI_assignServer(QObject* root, int channel) override;
    HRESULT MAPI_setIncomingMidiMsgParamChangeHandle(TResponseHandler*) override { return S_OK; }
    MemAPITask* MAPI_memApiTaskObject(HRESULT* error = nullptr) override;
    HRESULT MAPI_writeMIDI(const void*, int) override { return E_FAIL; }
    HRESULT MAPI_readMIDI(const void*, int, bool, bool) override { return E_FAIL; }
    HRESULT MAPI_getIndParamDirectMemAPI(int& value, std::int16_t block, std::int16_t param,
                                         std::int16_t index) override;
    int MAPI_getElementDirty(std::int16_t, std::uint32_t) override { return 1; }
    HRESULT MAPI_getIndParamDirty(std::int16_t, std::int16_t, std::int16_t, std::uint32_t, bool) override;
    float MAPI_getIndFloatParam(int, float, int) override { return 0; }
    HRESULT MAPI_getDisplayStringForValue(std::int16_t index, int tableId, QString* text, QPixmap* picture,
                                          int value, int reserved, std::int16_t block,
                                          std::int16_t param) override;
    int MAPI_frequency(HRESULT* error = nullptr) override;
    HRESULT MAPI_faderConvertLinearToNonLinear(int&, std::int16_t, std::int16_t, int) override {
        return E_NOTIMPL;
    }
    HRESULT MAPI_faderConvertNonLinearToLinear(int&, std::int16_t, std::int16_t, int) override {
        return E_NOTIMPL;
    }
    void* MAPI_xtndInterface(HRESULT* error = nullptr) override;
    HRESULT MAPI_translateSymbolicNames(TSymbolQuery*) override;
    int MAPI_maxAllChannels(HRESULT* error = nullptr) override;
    HRESULT MAPI_postParamChangeMIDImsg(std::int16_t, std::int16_t, std::int16_t, int) override {
        return S_OK;
    }
    bool MAPI_identicalElements(std::int16_t, std::int16_t, std::int16_t, HRESULT* error = nullptr) override;
    HRESULT MAPI_showInformation(TMemProxy* proxy) override;
    HRESULT MAPI_hideInformation(TMemProxy* proxy) override;

    HRESULT terminate() override;

    // While updates are disabled, changes wait. Enabling announces them.
    virtual HRESULT MAPI_setUpdatesEnabled(bool enabled);
    virtual bool MAPI_isUpdatesEnabled() { return m_updatesEnabled; }

    // `found` tells whether the parameter exists in the current state of the instrument.
    virtual HRESULT MAPI_getParamName(std::int16_t block, std::int16_t param, std::int16_t index,
                                      QString& name, bool* found = nullptr);
    virtual HRESULT MAPI_getParamPath(std::int16_t block, std::int16_t param, std::int16_t index,
                                      QString& path);

    // Texts such as the name of a voice.
    virtual bool MAPI_isStringParam(std::int16_t block, std::int16_t param, std::int16_t index);
    virtual HRESULT MAPI_getStringParam(std::int16_t block, std::int16_t param, std::int16_t index,
                                        QString& text);
    virtual HRESULT MAPI_setStringParam(std::int16_t block, std::int16_t param, std::int16_t index,
                                        const QString& text);

    virtual HRESULT MAPI_getRawStringForValue(std::int16_t block, std::int16_t param, std::int16_t index,
                                              int value, std::string* text);

    // A leaf has changed, an inside value has, or all leaves of a node have got another meaning.
    virtual void updateLeaf(ModelSrv::ModelPart* node, std::int32_t leafIndex);
    virtual void updateInside(std::int16_t block, std::int16_t param, std::int16_t index);
    virtual void initializeLeaves(ModelSrv::ModelPart* node) {}

protected:
    // Fill in or apply the value of a record, whose variant tells whether it is a number or a text.
    virtual void getParamInfo(TParamInfo& info);
    virtual void setParamInfo(const TParamInfo& info);

    // Every access asks these for the way from an address to its leaf and back.
    virtual TMemLeaf leafFromAddress(std::int16_t block, std::int16_t param, std::int16_t index);
    virtual std::optional<TSingleBaseAddress> addressFromLeaf(const TMemLeaf& leaf);

    // Attaches the assistant's updater to a node that has none yet.
    void addUpdater(ModelSrv::ModelPart* node);

    // Binds the proxies of a tree by an operation, children before parents. They are silent meanwhile, and
    // show their values afterwards.
    void bindTree(QObject* root, const std::function<void(TMemProxy*)>& bind);
    // Takes a proxy off its parameter and parses its named address.
    void assignServerInit(TMemProxy* proxy);

    ModelServiceQObject* qself() const;

    std::unique_ptr<ModelServiceAssistant> m_assistant;

private:
    friend class ModelServiceQObject;

    struct Parameter {
        TMemLeaf leaf;
        bool indexUsed = false;
        bool forceUpdate = false;
    };
    struct InsideValue {
        int minimum;
        int maximum;
        int standard;
        int current;
    };

    // What the parameter numbers of a block stand for.
    struct ParamDescription {
        bool inModel = false;
        const char* name = nullptr;
        std::string (*toText)(int) = nullptr;
    };
    struct NameHash : std::hash<std::string_view> {
        using is_transparent = void; // names are found without making a string of them
    };
    using Names = std::unordered_map<std::string, std::int16_t, NameHash, std::equal_to<>>;
    struct Block {
        Names names;
        std::unordered_map<std::int16_t, ParamDescription> params;
        std::int16_t channelCount = 0; // one more than the highest index

        void addIndex(std::int16_t index);
        int modelParams() const;
    };

    using ProxyOperation = std::function<void(QObject*, TMemProxy*)>;

    void listOwnAddress(QObject* object);
    void forEachProxy(QObject* object, const ProxyOperation& operation);

    TMemLeaf modelLeaf(const TSingleBaseAddress& address);
    template <typename OfLeaf>
    int read(const TSingleBaseAddress& address, HRESULT* error, int InsideValue::*ofInside, OfLeaf ofLeaf);
    std::string textOfValue(const TSingleBaseAddress& address, const TMemLeaf& leaf, int value);
    ParamDescription describe(std::int16_t block, std::int16_t param) const;
    std::optional<TSingleBaseAddress> searchNamedAddress(std::string_view group, std::string_view name) const;
    void releaseAssistant();

    void announceOrQueue(const UpdateQueue::Change& change);
    void updateRequest();
    void updateCommit();
    void announce(const UpdateQueue::Change& change);
    void update(const TSingleBaseAddress& address);
    void triggerMemAPITask(const TSingleBaseAddress& address);

    Names m_groups;
    std::unordered_map<std::int16_t, Block> m_blocks;
    QHash<TSingleBaseAddress, Parameter> m_parameters;
    QHash<TMemLeaf, TSingleBaseAddress> m_addresses;
    QHash<TSingleBaseAddress, InsideValue> m_insideValues;
    QSet<ModelSrv::ModelPart*> m_nodesWithUpdater;

    UpdateQueue m_updates;
    std::atomic<bool> m_updatesEnabled = true;
    bool m_updateRequested = false;
};
