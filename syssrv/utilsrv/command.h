#pragma once

#include "syssrv/evtsrv/memoryholder.h"
#include "syssrv/utilsrv/results.h"

#include <cstdint>
#include <deque>
#include <memory>

namespace EvtSrv {
class EventPort;
}

namespace UtilSrv {

// Something that can be done and taken back.
class SONORAK_TARNSYSSRV_EXPORT Command {
public:
    virtual ~Command() = default;
    virtual bool execute() { return true; }
    virtual bool unexecute() { return true; }
    // Notes before the first execution what taking it back will need.
    virtual bool prepareUnexecute() { return true; }
};

// Several commands as one. All of them run, also behind one that fails.
class SONORAK_TARNSYSSRV_EXPORT CommandContainer : public Command {
public:
    ~CommandContainer() override;

    bool execute() override;
    bool unexecute() override;
    bool prepareUnexecute() override;
    virtual void add(std::unique_ptr<Command> command) { m_commands.push_back(std::move(command)); }
    // Adds the command even if it fails.
    bool executeToAdd(std::unique_ptr<Command> command);

protected:
    std::deque<std::unique_ptr<Command>> m_commands;
};

// The last commands, with those at the end that have been taken back. They go when another one is added.
class SONORAK_TARNSYSSRV_EXPORT CommandManager : public CommandContainer {
public:
    static constexpr std::uint32_t DefaultMaxUndoNum = 100;

    explicit CommandManager(std::uint32_t maxCount = DefaultMaxUndoNum) : m_maxCount(maxCount) {}

    bool canUndo() const { return m_undone < m_commands.size(); }
    bool canRedo() const { return m_undone > 0; }
    // A command that fails counts as taken back, or done again, all the same.
    std::uint32_t undo();
    std::uint32_t redo();
    void add(std::unique_ptr<Command> command) override;

private:
    std::uint32_t m_maxCount;
    std::uint32_t m_undone = 0;
};

// A command that is an event to the port's servers, and another one that takes it back.
class SONORAK_TARNSYSSRV_EXPORT EventServerCommand : public Command {
public:
    // Without a reply, the events are sent without waiting for their answer.
    EventServerCommand(EvtSrv::EventPort* port, std::uint32_t executeType,
                       const EvtSrv::MemoryHolder& executeEvent, std::uint32_t revertType,
                       const EvtSrv::MemoryHolder& revertEvent, std::unique_ptr<EvtSrv::MemoryHolder> reply)
        : m_port(port), m_execute{executeType, executeEvent}, m_revert{revertType, revertEvent},
          m_reply(std::move(reply)) {}

    bool execute() override { return send(m_execute); }
    bool unexecute() override { return send(m_revert); }

private:
    struct Event {
        std::uint32_t type;
        EvtSrv::MemoryHolder holder;
    };
    bool send(Event& event);

    EvtSrv::EventPort* m_port;
    Event m_execute, m_revert;
    std::unique_ptr<EvtSrv::MemoryHolder> m_reply;
};

} // namespace UtilSrv
