#pragma once

#include "syssrv/evtsrv/eventport.h"
#include "syssrv/modelsrv/modelupdater.h"
#include "syssrv/strmsrv/results.h"

#include <cstdint>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace StrmSrv {

class PortStatuses;
class StreamPort;

// By stream type: MIDI, audio and video.
inline constexpr const char* StreamTypeNameTable[] = {"MIDI", "Audio", "Video"};
inline constexpr const char* PatcherPortNameTable[] = {"Port_PatcherMIDI", "Port_PatcherAudio",
                                                       "Port_PatcherVideo"};
inline constexpr const char* StreamModelNameTable[] = {"Model_StreamMIDI", "Model_StreamAudio",
                                                       "Model_StreamVideo"};
// By group id.
inline constexpr const char* GroupNameTable[] = {"Void",
                                                 "Sequencer_Track",
                                                 "Sequencer_Common",
                                                 "Metronome",
                                                 "Arpeggio",
                                                 "ArpeggioOut",
                                                 "Channel",
                                                 "Common",
                                                 "Part_Channel",
                                                 "Part_Common",
                                                 "Keyboard",
                                                 "Midi1_Channel",
                                                 "Midi1_Common",
                                                 "Midi2_Channel",
                                                 "Midi2_Common",
                                                 "Midi3_Channel",
                                                 "Midi3_Common",
                                                 "Midi4_Channel",
                                                 "Midi4_Common",
                                                 "Remote_Channel",
                                                 "Remote_Common",
                                                 "CtrlFunc1_Channel",
                                                 "CtrlFunc1_Common",
                                                 "CtrlFunc2_Channel",
                                                 "CtrlFunc2_Common",
                                                 "Knob_Channel",
                                                 "Knob_Common",
                                                 "Voice",
                                                 "Performance",
                                                 "Multi",
                                                 "Song",
                                                 "Pattern",
                                                 "SequencerEdit",
                                                 "Master",
                                                 "MasterZone",
                                                 "Sampling",
                                                 "KeyboardSelect"};
inline constexpr const char* StreamPortKindNameTable[] = {"Src", "Snk"};

// The switchboard for streams of one type. One patcher knows all groups of source and sink ports, and keeps
// which are connected in a model; the others, in any process, are its clients. Each has stream ports of its
// own, which it connects and disconnects as the model says.
class SONORAK_TARNSYSSRV_EXPORT Patcher : public EvtSrv::EventPort {
public:
    static constexpr std::uint32_t EvtTyp_Stream_Add_Group = 0;
    static constexpr std::uint32_t EvtTyp_Stream_Add_Port = 1;
    static constexpr std::uint32_t EvtTyp_Stream_Remove_Group = 2;

    struct _PortInfo {
        std::uint16_t groupId;
        std::uint16_t port; // a port's number, or in a list of groups how many ports the group has
        bool operator==(const _PortInfo&) const = default;
    };
    using PortInfos = std::vector<_PortInfo>;

    // The server.
    Patcher(EvtSrv::EventPortManager* manager, std::uint32_t streamType, PortInfos sources, PortInfos sinks);
    // A client. Without a server, its operations answer StrmRes_CanNotConnect.
    Patcher(EvtSrv::EventPortManager* manager, std::uint32_t streamType);
    ~Patcher() override;

    // An empty name for what doesn't exist.
    static std::string makeStreamPortName(std::uint32_t streamType, std::uint16_t groupId, std::uint16_t port,
                                          bool sink);

    using EventPort::connect;
    using EventPort::disconnect;
    std::uint32_t connect(std::uint16_t sourceGroupId, std::uint16_t sourcePort, std::uint16_t sinkGroupId,
                          std::uint16_t sinkPort);
    std::uint32_t disconnect(std::uint16_t sourceGroupId, std::uint16_t sourcePort, std::uint16_t sinkGroupId,
                             std::uint16_t sinkPort);
    bool isConnected(std::uint16_t sourceGroupId, std::uint16_t sourcePort, std::uint16_t sinkGroupId,
                     std::uint16_t sinkPort) const;
    // Null where there is no such port.
    PortStatuses* getStreamModelStatuses(std::uint16_t sourceGroupId, std::uint16_t sourcePort,
                                         std::uint16_t sinkGroupId) const;
    // Append the other ends of a port's connections.
    std::uint32_t getConnectSourcePorts(std::uint16_t sinkGroupId, std::uint16_t sinkPort,
                                        PortInfos& out) const;
    std::uint32_t getConnectSinkPorts(std::uint16_t sourceGroupId, std::uint16_t sourcePort,
                                      PortInfos& out) const;

    // Ports stay alive until their group is removed; with `ownsPorts` they are deleted then. A group that is
    // there already makes room. A refused group stays the caller's.
    std::uint32_t addGroup(bool sink, std::uint16_t groupId, const std::vector<StreamPort*>& ports,
                           bool ownsPorts);
    std::uint32_t addPort(bool sink, std::uint16_t groupId, StreamPort* port);
    // Cuts the group's connections. Group 0 stands for all groups.
    std::uint32_t removeGroup(bool sink, std::uint16_t groupId);
    // Hear of all connections of a group through notifyConnect() and notifyDisconnect(). Unsubscribing from
    // group 0 means all groups.
    std::uint32_t subscribeGroup(bool sink, std::uint16_t groupId);
    std::uint32_t unsubscribeGroup(bool sink, std::uint16_t groupId);

    // What the server hears of groups, its own and those of clients.
    virtual void notifyAddGroup(bool sink, std::uint16_t groupId, std::uint16_t portSum) {}
    virtual void notifyAddPort(bool sink, std::uint16_t groupId, std::uint16_t portSum) {}
    virtual void notifyRemoveGroup(bool sink, std::uint16_t groupId) {}
    // Connect and disconnect the source port, if it is one of this patcher's.
    virtual void notifyConnect(std::uint16_t sourceGroupId, std::uint16_t sourcePort,
                               std::uint16_t sinkGroupId, std::uint16_t sinkPort);
    virtual void notifyDisconnect(std::uint16_t sourceGroupId, std::uint16_t sourcePort,
                                  std::uint16_t sinkGroupId, std::uint16_t sinkPort);

    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, EvtSrv::MemoryHolder* holder,
                              EvtSrv::MemoryHolder* reply) override;
    std::uint32_t receiveConnection(const char* clientName, EvtSrv::MemoryHolder* holder,
                                    EvtSrv::MemoryHolder* reply) override;

private:
    struct Group {
        bool sink;
        std::uint16_t groupId;
        std::vector<StreamPort*> ports; // by their number
        bool ownsPorts;
    };
    class PatcherUpdater : public ModelSrv::ModelUpdater<std::uint8_t> {
    public:
        explicit PatcherUpdater(Patcher& patcher) : m_patcher(patcher) {}
        void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t sinkPort) override;

    private:
        Patcher& m_patcher;
    };

    ModelSrv::ModelRoot* createModel();
    std::uint32_t write(const _PortInfo& source, const _PortInfo& sink, std::uint8_t status);
    template <typename Operation>
    void forEachStatuses(Operation operation) const;
    std::vector<Group>::iterator findGroup(bool sink, std::uint16_t groupId);
    bool hasRoom(bool sink, std::uint16_t groupId, std::size_t portSum) const;
    void openPort(bool sink, std::uint16_t groupId, StreamPort* port);
    void watch();
    std::uint32_t announce(std::uint32_t eventType, bool sink, std::uint16_t groupId, std::uint16_t portSum);
    std::uint32_t handleNews(std::uint32_t eventType, bool sink, std::uint16_t groupId,
                             std::uint16_t portSum);

    bool m_isServer;
    std::uint32_t m_streamType;
    PortInfos m_sourceGroups, m_sinkGroups;
    ModelSrv::ModelRoot* m_model = nullptr; // one reference of it
    std::vector<Group> m_groups;
    std::set<std::pair<bool, std::uint16_t>> m_subscriptions; // sink or source, and the group's id
    PatcherUpdater m_updater{*this};
    std::set<PortStatuses*> m_watched; // those that have the updater
};

} // namespace StrmSrv
