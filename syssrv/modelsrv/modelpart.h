#pragma once

#include "syssrv/export.h"
#include "syssrv/modelsrv/results.h"

#include <cstdint>
#include <cstring>
#include <memory>
#include <sstream>
#include <string>
#include <vector>

namespace EvtSrv {
class MemoryHolder;
class MemoryPool;
} // namespace EvtSrv

namespace ModelSrv {

using EvtSrv::MemoryHolder;

class ModelRoot;

inline constexpr std::uint8_t ModelPartClass_Part = 0;
inline constexpr std::uint8_t ModelPartClass_Node = 1;
inline constexpr std::uint8_t ModelPartClass_Root = 2;

inline constexpr std::uint16_t ModelPartId_Void = 0xFFFF; // not in a node; ends a part path
inline constexpr std::uint16_t ModelPartIndex_All = 0xFFFE;
inline constexpr std::uint16_t ModelPartIndex_Void = 0xFFFF;

inline constexpr std::uint8_t ModelPartStatus_Void = 0;
inline constexpr std::uint8_t ModelPartStatus_InProcessUnsubscribe = 0x01; // updaters are not run
inline constexpr std::uint8_t ModelPartStatus_InProcessSubscribe = 0x02;
inline constexpr std::uint8_t ModelPartStatus_SentCheckUpdate = 0x04;

inline constexpr std::uint8_t SubscribeBehave_Void = 0;
inline constexpr std::uint8_t SubscribeBehave_CheckUpdate = 0x01; // correct the client's value if it differs
inline constexpr std::uint8_t SubscribeBehave_NotifyComplete = 0x02; // tell the client when it is subscribed

inline constexpr std::uint16_t SubscriberId_Server = 0xFFFE; // the server's own updaters
inline constexpr std::uint16_t SubscriberId_Void = 0xFFFF;   // all subscribers

inline constexpr std::uint8_t PartTagTyp_Void = 0;
inline constexpr std::uint8_t PartTagTyp_Name = 1;
inline constexpr std::uint8_t PartTagTyp_Id = 2;
inline constexpr char delmtr = '\n'; // behind every item of the text form

inline constexpr std::uint8_t StringFormat_Void = 0;
inline constexpr std::uint8_t StringFormat_WithUnit = 1;

// A part of a parameter model: a typed view on its slice of the one block of memory that the model's root
// owns. `index` names an element of the part, or all with ModelPartIndex_All; `root` is the part's root.
//
// A value that is set is corrected, compared, stored and announced: the updaters of the server have run, and
// its clients have been told, when the call returns. Updaters may write again or load whole programs, so keep
// no pointer into a part's memory across a write.
//
// Three forms carry values: raw memory, the items of an event buffer, and a text in which every item ends
// with a line feed. Reading an item of the text form skips the one line feed that the item before it left.
class SONORAK_TARNSYSSRV_EXPORT ModelPart {
public:
    // Joins the parent. The name is kept by its pointer.
    ModelPart(ModelPart* parent, const char* name);
    ModelPart(const ModelPart&) = delete;
    ModelPart& operator=(const ModelPart&) = delete;
    virtual ~ModelPart();

    virtual std::uint8_t getClass() const { return ModelPartClass_Part; }
    // Binds the part to its memory and answers how much of it the part takes.
    virtual std::uint32_t init(void* memory);
    virtual void fin() { m_memory = nullptr; }
    virtual void connect(ModelRoot* root) {}
    virtual void disconnect(ModelRoot* root) {}
    virtual std::uint16_t getId() const { return m_id; }
    virtual std::uint32_t getChildIds(std::vector<std::uint16_t>& ids) { return ModelRes_DoNothing; }
    virtual std::uint32_t getChildNames(std::vector<std::string>& names) { return ModelRes_DoNothing; }
    virtual void* getMemory(std::uint16_t index) { return m_memory; }
    virtual std::uint32_t getMemorySize(std::uint16_t index) { return 0; }
    virtual ModelPart* getChildPart(std::uint16_t id) { return nullptr; }
    virtual ModelPart* getParentNode() const { return m_parentNode; }
    virtual ModelRoot* getRoot();
    virtual std::uint32_t getUpdaterSum() { return 0; }
    virtual std::uint16_t getElementSum() { return 0; }
    virtual std::uint32_t getElementNames(std::vector<std::string>& names) { return ModelRes_DoNothing; }
    virtual std::uint32_t add(ModelPart* child) { return ModelRes_DoNothing; }
    virtual std::uint32_t remove(ModelPart* child) { return ModelRes_DoNothing; }
    virtual std::uint32_t addSubscriber(std::uint16_t subscriber);
    virtual std::uint32_t removeSubscriber(std::uint16_t subscriber);
    virtual bool isEqualMemory(const void* a, const void* b, std::uint16_t index);
    // Makes a value legal before it is stored; false refuses it.
    virtual bool correctMemory(void* value, std::uint16_t index) { return true; }
    virtual std::uint32_t copyMemory(void* destination, const void* source, std::uint16_t index);
    virtual std::uint32_t encode(MemoryHolder& holder, const void* value, std::uint16_t index);
    virtual std::uint32_t decode(MemoryHolder& holder, void* value, std::uint16_t index);
    virtual std::uint32_t toString(std::ostringstream& stream, const void* value, std::uint16_t index);
    virtual std::uint32_t fromString(std::istringstream& stream, void* value, std::uint16_t index);
    // Reverses the byte order of a raw value and answers its size.
    virtual std::uint32_t invert(void* value, std::uint16_t index);
    virtual std::uint32_t writeTo(std::ostringstream& stream, std::uint16_t index);
    virtual std::uint32_t writeTo(MemoryHolder& holder, std::uint16_t index);
    // Copies the raw value, and answers its size.
    virtual std::uint32_t serialize(void* out, std::uint16_t index);
    // Apply a value; with `force`, store and announce it even when it is what the memory holds already.
    virtual std::uint32_t readFrom(std::istringstream& stream, std::uint16_t index, ModelRoot* root,
                                   bool force);
    virtual std::uint32_t readFrom(MemoryHolder& holder, std::uint16_t index, ModelRoot* root, bool force);
    // Answers the size that the value took, also when it was refused or is unchanged. The caller knows that
    // the memory holds that much.
    virtual std::uint32_t deserialize(const void* value, std::uint16_t index, ModelRoot* root, bool force);
    // Announces a value to a subscriber.
    virtual std::uint32_t sendUpdate(const void* value, std::uint16_t index, ModelRoot* root,
                                     std::uint16_t subscriber);
    virtual std::uint32_t handleEvent(std::uint32_t eventType) { return ModelRes_DoNothing; }
    // Runs the part's updaters.
    virtual std::uint32_t update(const void* value, std::uint16_t index) { return ModelRes_DoNothing; }
    virtual void notifyConnectionFromClient(std::uint16_t subscriber) {}
    virtual void notifyDisconnectionFromClient(std::uint16_t subscriber);
    virtual std::uint32_t notifyIncreaseFromServer(std::uint16_t index, std::uint32_t value);
    virtual std::uint32_t notifyIncreaseFromClient(std::uint16_t subscriber, std::uint16_t& index,
                                                   std::uint32_t& value);
    virtual std::uint32_t notifyDecreaseFromServer(std::uint16_t index) { return ModelRes_DoNothing; }
    virtual std::uint32_t notifyDecreaseFromClient(std::uint16_t index) { return ModelRes_DoNothing; }

    std::uint32_t setToServer(const void* value, std::uint16_t index, ModelRoot* root, bool force);
    std::uint32_t getFromServer(void* out, std::uint16_t index, ModelRoot* root, bool force);
    std::uint32_t subscribeToServer(ModelRoot* root, std::uint8_t behave, const void* value,
                                    std::uint16_t index);
    std::uint32_t unsubscribeToServer(ModelRoot* root);
    // Asks for an announcement, which is not made when `value` is what the server holds.
    std::uint32_t requestUpdateToServer(ModelRoot* root, std::uint16_t index, bool toAll, const void* value);

    // The raw value in a buffer of its own, made by growing `buffer`; free it with destroyMemoryImage.
    void* createMemoryImage(std::uint32_t& size, void* buffer, std::uint16_t index);
    static void destroyMemoryImage(void* image);
    void invertMemoryImageEndian(void* image, std::uint16_t index) { invert(image, index); }
    // An image that is too short for the part changes nothing and is answered ModelRes_StructureFailed.
    std::uint32_t setMemoryImage(const void* image, std::uint32_t length, bool force, std::uint16_t index);

    std::uint32_t save(MemoryHolder& holder, std::uint16_t index);
    std::uint32_t save(std::ostringstream& stream, std::uint16_t index);
    std::uint32_t load(MemoryHolder& holder, bool force, std::uint16_t index);
    std::uint32_t load(std::istringstream& stream, bool force, std::uint16_t index);
    // Send a client's values to its server, or fetch the server's.
    std::uint32_t upload(bool force, std::uint16_t index);
    std::uint32_t download(bool byServerPush, bool force, std::uint16_t index);
    std::uint32_t sendEvent(ModelRoot* root, std::uint32_t eventType);

    bool isServer();
    EvtSrv::MemoryPool* getMemoryPool();
    std::uint16_t getSubscriberSum() const;
    const std::vector<std::uint16_t>* getSubscriberIds() const { return m_subscriberIds.get(); }
    const char* getName() const { return m_name; }
    void setName(const char* name) { m_name = name; }
    void setId(std::uint16_t id) { m_id = id; }
    void setParentNode(ModelPart* parent) { m_parentNode = parent; }

    bool isInProcessUnsubscribe() const { return m_status & ModelPartStatus_InProcessUnsubscribe; }
    bool isInProcessSubscribe() const { return m_status & ModelPartStatus_InProcessSubscribe; }
    bool isSentCheckUpdate() const { return m_status & ModelPartStatus_SentCheckUpdate; }
    void setInProcessUnsubscribe(const ModelRoot* root); // on clients only
    void setInProcessSubscribe() { m_status |= ModelPartStatus_InProcessSubscribe; }
    void setSentCheckUpdate() { m_status |= ModelPartStatus_SentCheckUpdate; }
    void clearInProcessUnsubscribe() { m_status &= ~ModelPartStatus_InProcessUnsubscribe; }
    void clearInProcessSubscribe() { m_status &= ~ModelPartStatus_InProcessSubscribe; }
    void clearSentCheckUpdate() { m_status &= ~ModelPartStatus_SentCheckUpdate; }
    void incWaitToCompleteSubscribeCount() { ++m_waitToCompleteSubscribeCount; }
    void decWaitToCompleteSubscribeCount();

protected:
    // Corrects, compares, stores and announces a value of the caller's, which may be changed.
    void apply(void* value, std::uint16_t index, ModelRoot* root, bool force);

    std::uint8_t* m_memory = nullptr; // null while unbound

private:
    std::uint16_t m_id = ModelPartId_Void;
    std::uint8_t m_status = ModelPartStatus_Void;
    std::uint8_t m_waitToCompleteSubscribeCount = 0;
    ModelPart* m_parentNode = nullptr;
    const char* m_name;
    std::unique_ptr<std::vector<std::uint16_t>> m_subscriberIds;
};

// Memory for one value while it is checked. Small values, which are nearly all, take none from the heap.
class ValueBuffer {
public:
    explicit ValueBuffer(std::uint32_t size) {
        if (size > sizeof m_small)
            m_large = std::make_unique<std::uint8_t[]>(size);
        else
            std::memset(m_small, 0, size);
    }
    void* get() { return m_large ? m_large.get() : m_small; }

private:
    alignas(8) std::uint8_t m_small[264];
    std::unique_ptr<std::uint8_t[]> m_large;
};

// Every part starts on a multiple of 4 in its model's memory.
constexpr std::uint32_t alignedSize(std::uint32_t size) {
    return (size + 3) & ~3u;
}

} // namespace ModelSrv
