#include "syssrv/utilsrv/command.h"

#include "syssrv/evtsrv/eventport.h"

#include <ranges>

namespace UtilSrv {

namespace {

bool forAll(auto&& commands, bool (Command::*operation)()) {
    bool succeeded = true;
    for (const auto& command : commands) succeeded = (command.get()->*operation)() && succeeded;
    return succeeded;
}

} // namespace

CommandContainer::~CommandContainer() {
    while (!m_commands.empty()) m_commands.pop_back(); // the last one first
}

bool CommandContainer::execute() {
    return forAll(m_commands, &Command::execute);
}

bool CommandContainer::unexecute() {
    return forAll(std::views::reverse(m_commands), &Command::unexecute);
}

bool CommandContainer::prepareUnexecute() {
    return forAll(m_commands, &Command::prepareUnexecute);
}

bool CommandContainer::executeToAdd(std::unique_ptr<Command> command) {
    const bool prepared = command->prepareUnexecute();
    const bool executed = command->execute();
    add(std::move(command));
    return prepared && executed;
}

std::uint32_t CommandManager::undo() {
    if (!canUndo()) return UtilRes_NoCommand;
    ++m_undone;
    return m_commands[m_commands.size() - m_undone]->unexecute() ? UtilRes_Success : UtilRes_UnexecuteError;
}

std::uint32_t CommandManager::redo() {
    if (!canRedo()) return UtilRes_NoCommand;
    --m_undone;
    return m_commands[m_commands.size() - m_undone - 1]->execute() ? UtilRes_Success : UtilRes_ExecuteError;
}

void CommandManager::add(std::unique_ptr<Command> command) {
    if (m_maxCount == 0) return;
    if (m_commands.size() >= m_maxCount) m_commands.pop_front();
    for (; m_undone > 0; --m_undone)
        if (!m_commands.empty()) m_commands.pop_back();
    m_commands.push_back(std::move(command));
}

bool EventServerCommand::send(Event& event) {
    if (m_reply) m_reply->clear();
    return m_port->sendServerPort(event.type, &event.holder, m_reply.get(), EvtSrv::EvtBehave_Void) ==
           EvtSrv::EvtRes_Success;
}

} // namespace UtilSrv
