#pragma once

#include "syssrv/evtsrv/eventport.h"
#include "syssrv/evtsrv/memorypool.h"
#include "syssrv/modelsrv/modelnode.h"

#include <map>

namespace ModelSrv {

// The top of a parameter model. It owns the memory of all values and is an event port: a server that others
// subscribe to, or a client that forwards its reads and writes and hears of changes.
//
// Events address a part by the ids on the way down to it. A server and its clients in one process are used by
// one thread at a time.
class SONORAK_TARNSYSSRV_EXPORT ModelRoot : public ModelNode, public EvtSrv::EventPort {
public:
    static constexpr std::uint32_t CachePeriod_Stop = 0xFFFFFFFF; // share the server's memory

    static constexpr std::uint32_t EvtTyp_Model_Void = 0;
    static constexpr std::uint32_t EvtTyp_Model_Set = 10;
    static constexpr std::uint32_t EvtTyp_Model_Get = 11;
    static constexpr std::uint32_t EvtTyp_Model_Subscribe = 12;
    static constexpr std::uint32_t EvtTyp_Model_CompleteSubscribe = 13;
    static constexpr std::uint32_t EvtTyp_Model_Unsubscribe = 14;
    static constexpr std::uint32_t EvtTyp_Model_RequestUpdate = 15;
    static constexpr std::uint32_t EvtTyp_Model_Update = 16;
    static constexpr std::uint32_t EvtTyp_Model_Initialize = 17;
    static constexpr std::uint32_t EvtTyp_Model_IncreaseToServer = 20;
    static constexpr std::uint32_t EvtTyp_Model_IncreaseToClient = 21;
    static constexpr std::uint32_t EvtTyp_Model_DecreaseToServer = 22;
    static constexpr std::uint32_t EvtTyp_Model_DecreaseToClient = 23;
    static constexpr std::uint32_t EvtTyp_Model_SerializeToMemory = 30;
    static constexpr std::uint32_t EvtTyp_Model_SerializeToHolder = 31;
    static constexpr std::uint32_t EvtTyp_Model_SerializeToString = 32;
    static constexpr std::uint32_t EvtTyp_Model_DeserializeFromMemory = 33;
    static constexpr std::uint32_t EvtTyp_Model_DeserializeFromHolder = 34;
    static constexpr std::uint32_t EvtTyp_Model_DeserializeFromString = 35;
    static constexpr std::uint32_t EvtTyp_Model_RequestDeserializeFromHolder = 36;
    static constexpr std::uint32_t EvtTyp_Model_ChildIds = 40;
    static constexpr std::uint32_t EvtTyp_Model_ChildNames = 41;
    static constexpr std::uint32_t EvtTyp_Model_MemorySize = 42;
    static constexpr std::uint32_t EvtTyp_Model_ElementSum = 43;
    static constexpr std::uint32_t EvtTyp_Model_ElementNames = 44;

    // A connected client.
    struct PortInfo {
        std::uint32_t portIndex = EvtSrv::EvtPortIndex_Max;
        std::int32_t cachePeriod = -1; // milliseconds between refreshes of its own copy; -1: it has none
        std::uint32_t elapsed = 0;     // since the last refresh
    };

    explicit ModelRoot(EvtSrv::EventPortManager* manager);
    ~ModelRoot() override;

    using EvtSrv::EventPort::connect;
    using EvtSrv::EventPort::disconnect;
    using ModelNode::connect;
    using ModelNode::disconnect;

    std::uint8_t getClass() const override { return ModelPartClass_Root; }
    ModelRoot* getRoot() override { return this; }

    // A server under a public name. Takes the adapter over; null stands for memory that clients can share.
    std::uint32_t startAsServer(const char* name, bool dynamic, EvtSrv::MemoryAdapter* adapter);
    // A server that is found through getModelClientProxy only.
    std::uint32_t startAsLocalServer(const char* name, bool dynamic);
    std::uint32_t start(bool dynamic) { return startAsLocalServer("", dynamic); }
    // A copy that stands alone: its memory is its own and writes apply to it.
    std::uint32_t startAsLocalClient(bool dynamic);
    std::uint32_t startAsClient(const char* serverName, std::uint32_t cachePeriod, std::uint32_t conBehave);
    // With `finish`, the memory goes too.
    std::uint32_t stop(bool finish);

    bool isServer() const { return m_roleFlags & Role_Server; }
    // A client that has its server.
    bool isConnected() const { return getServerPortsSum() > 0; }
    EvtSrv::MemoryPool* getMemoryPool() const { return m_memoryPool.get(); }

    void increaseReferenceCount() { ++m_referenceCount; }
    void decreaseReferenceCount() { --m_referenceCount; }
    bool isNoReferenceCount() const { return m_referenceCount <= 0; }
    // The model of this process that is registered under the name, with one more reference; null when there
    // is none.
    static ModelRoot* getModelClientProxy(EvtSrv::EventPortManager* manager, const char* name);
    // Stops and deletes the model with its last reference.
    static void releaseModel(ModelRoot* model);

    void enableSendEventToClient(bool enable) { m_sendEventToClientEnabled = enable; }
    void enableSendEventToServer(bool enable) { m_sendEventToServerEnabled = enable; }
    // Enough time has passed since the last unsubscription for it to have reached the server.
    bool isCompletedUnsubscribe() const;
    PortInfo* getPortInfo(std::uint16_t subscriber);

    // Requests of a client about one of its parts.
    using ModelNode::getFromServer;
    using ModelNode::requestUpdateToServer;
    using ModelNode::setToServer;
    using ModelNode::subscribeToServer;
    using ModelNode::unsubscribeToServer;
    std::uint32_t setToServer(ModelPart* part, const void* value, std::uint16_t index, bool force);
    std::uint32_t getFromServer(ModelPart* part, void* out, std::uint16_t index);
    std::uint32_t subscribeToServer(ModelPart* part, std::uint8_t behave, const void* value,
                                    std::uint16_t index);
    std::uint32_t unsubscribeToServer(ModelPart* part);
    std::uint32_t requestUpdateToServer(ModelPart* part, std::uint16_t index, bool toAll, const void* value);
    std::uint32_t serializeFromServer(ModelPart* part, void*& buffer, std::uint32_t& size,
                                      std::uint16_t index);
    std::uint32_t serializeFromServer(ModelPart* part, MemoryHolder& holder, std::uint16_t index);
    std::uint32_t serializeFromServer(ModelPart* part, std::ostringstream& stream, std::uint16_t index);
    std::uint32_t deserializeToServer(ModelPart* part, const void* image, std::uint32_t length,
                                      std::uint16_t index, bool force);
    std::uint32_t deserializeToServer(ModelPart* part, MemoryHolder& holder, std::uint16_t index, bool force);
    std::uint32_t deserializeToServer(ModelPart* part, std::istringstream& stream, std::uint16_t index,
                                      bool force);
    std::uint32_t requestDeserializeFromServer(ModelPart* part, std::uint16_t index, bool force);
    std::uint32_t increaseToServer(ModelPart* part, std::uint16_t& index, std::uint32_t& value);
    std::uint32_t decreaseToServer(ModelPart* part, std::uint16_t index);
    std::uint32_t getChildIdsFromServer(ModelPart* part, std::vector<std::uint16_t>& ids);
    std::uint32_t getChildNamesFromServer(ModelPart* part, std::vector<std::string>& names);
    std::uint32_t getMemorySizeFromServer(ModelPart* part, std::uint16_t index);
    std::uint16_t getElementSumFromServer(ModelPart* part);
    std::uint32_t getElementNamesFromServer(ModelPart* part, std::vector<std::string>& names);

    // News of a server about one of its parts.
    std::uint32_t sendUpdateToClient(ModelPart* part, const void* value, std::uint16_t index,
                                     std::uint16_t subscriber);
    std::uint32_t sendEventToClient(ModelPart* part, std::uint32_t eventType);
    std::uint32_t increaseToClient(ModelPart* part, std::uint16_t index, std::uint32_t value,
                                   std::uint16_t subscriber, std::uint16_t exceptSubscriber);
    std::uint32_t decreaseToClient(ModelPart* part, std::uint16_t index);
    std::uint32_t sendEventToClient(std::uint32_t portIndex, std::uint32_t type, MemoryHolder* holder,
                                    MemoryHolder* reply, std::uint32_t behave);
    std::uint32_t sendEventToServer(std::uint32_t type, MemoryHolder* holder, MemoryHolder* reply,
                                    std::uint32_t behave);

    // Whether the part's memory holds the value that comes next in the buffer.
    using ModelNode::isEqualMemory;
    bool isEqualMemory(ModelPart* part, std::uint16_t index, MemoryHolder& holder, const void* value);
    // Write and read the way to a part.
    void setChildPart(ModelPart* part, MemoryHolder& holder);
    using ModelNode::getChildPart;
    ModelPart* getChildPart(MemoryHolder& holder);

    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, MemoryHolder* holder,
                              MemoryHolder* reply) override;
    std::uint32_t receiveConnection(const char* clientName, MemoryHolder* holder,
                                    MemoryHolder* reply) override;
    void receiveDisconnection(const char* clientName, MemoryHolder* holder) override;
    void notifyConnectCarrierKind(EvtSrv::_CarrierKind kind) override { m_carrierKind = kind; }
    void finishActiveTerm(int elapsed) override;

private:
    static constexpr std::uint32_t Role_Server = 0x1;
    static constexpr std::uint32_t Role_Client = 0x2;
    static constexpr std::uint32_t Role_Local = 0x4;
    static constexpr std::uint32_t Role_OwnMemory = 0x8;

    // An event about a part: the way to it, and whatever the caller appends.
    struct Request : MemoryHolder {
        Request(ModelRoot& root, ModelPart* part) { root.setChildPart(part, *this); }
    };

    void createMemory(bool dynamic, EvtSrv::MemoryAdapter* adapter, bool create);
    void bindToServerMemory(MemoryHolder& reply);
    bool isOverNetwork() const { return m_carrierKind > EvtSrv::CarrierKind_Direct; }
    std::uint16_t newSubscriberId();
    std::uint16_t findSubscriber(const char* clientName);
    std::uint32_t getNamesFromServer(ModelPart* part, std::uint32_t eventType,
                                     std::vector<std::string>& names);
    std::uint32_t sendToSubscriber(std::uint16_t subscriber, std::uint32_t type, MemoryHolder& event,
                                   std::uint32_t behave);
    template <typename Condition>
    std::uint32_t sendToSubscribers(ModelPart* part, std::uint32_t type, MemoryHolder& event,
                                    std::uint32_t behave, Condition condition);

    std::uint32_t answerSubscribe(ModelPart* part, std::uint16_t subscriber, MemoryHolder& holder);
    std::uint32_t answerRequestUpdate(ModelPart* part, std::uint16_t subscriber, MemoryHolder& holder);
    std::uint32_t applyUpdate(ModelPart* part, MemoryHolder& holder);
    void keepCopy(ModelPart* part, const void* value, std::uint16_t index);
    std::uint32_t pushValues(ModelPart* part, std::uint16_t subscriber, MemoryHolder& holder);
    std::uint32_t deserializeFrom(ModelPart* part, std::uint32_t eventType, MemoryHolder& holder);
    std::uint32_t answerQuestion(ModelPart* part, std::uint32_t eventType, std::uint16_t subscriber,
                                 MemoryHolder& holder, MemoryHolder& reply);

    std::int32_t m_referenceCount = 1;
    std::unique_ptr<EvtSrv::MemoryPool> m_memoryPool;
    std::uint32_t m_roleFlags = 0;
    std::uint32_t m_carrierKind = 0;
    bool m_dynamicMemory = false;
    std::uint16_t m_subscriberId = 0; // a client's own; the last one given by a server
    bool m_sendEventToClientEnabled = true;
    bool m_sendEventToServerEnabled = true;
    std::uint32_t m_cachingClientSum = 0;
    std::map<std::uint16_t, PortInfo> m_portInfos; // by subscriber id
    std::uint32_t m_activeTerm = 0;                // milliseconds since the last unsubscription
};

} // namespace ModelSrv
