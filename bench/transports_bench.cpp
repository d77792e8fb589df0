// A question to a port in another process, beside a write and a read of as many bytes in both directions.

#include "platform/environment.h"
#include "syssrv/evtsrv/eventport.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <benchmark/benchmark.h>

#include <csignal>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using namespace EvtSrv;

// Runs a piece of work in a forked child for as long as this object lives. In the child the
// constructor never returns, so the code after it runs in the parent only.
class OtherProcess {
public:
    explicit OtherProcess(const std::function<void()>& work) : m_pid(::fork()) {
        if (m_pid != 0) return;
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        // If the work returns, _exit ends the child without running the destructors and exit
        // handlers it inherited from the parent.
        work();
        ::_exit(0);
    }
    // The work may loop for ever, so the child is killed. Waiting for it afterwards leaves no
    // zombie.
    ~OtherProcess() {
        ::kill(m_pid, SIGKILL);
        ::waitpid(m_pid, nullptr, 0);
    }

private:
    const pid_t m_pid;
};

void writeAndReadBetweenProcesses(benchmark::State& state) {
    int ends[2];
    if (::socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) return state.SkipWithError("no sockets");
    // With a header's size added, as many bytes travel as an event takes. After the fork each
    // process has a buffer of its own.
    std::vector<char> bytes(MemoryHolder::HeaderSize + static_cast<std::size_t>(state.range(0)));
    // MSG_WAITALL waits for the full size, as a stream may deliver it in pieces. A closed end
    // gives 0 and so false.
    const auto read = [&](int end) { return ::recv(end, bytes.data(), bytes.size(), MSG_WAITALL) > 0; };
    // With MSG_NOSIGNAL a closed end gives an error and not a SIGPIPE that would end the process.
    const auto write = [&](int end) { return ::send(end, bytes.data(), bytes.size(), MSG_NOSIGNAL) > 0; };
    const OtherProcess other([&] {
        while (read(ends[1]) && write(ends[1])) {
        }
    });
    for (auto _ : state)
        if (!write(ends[0]) || !read(ends[0])) return state.SkipWithError("the other process has gone");
    for (const int end : ends) ::close(end);
}
BENCHMARK(writeAndReadBetweenProcesses)->Arg(8)->Arg(4096)->UseRealTime();

// Appends the whole event to the reply, so the client can compare what comes back.
class EchoPort : public EventPort {
public:
    using EventPort::EventPort;
    std::uint32_t receiveMain(const char*, std::uint32_t, MemoryHolder* event, MemoryHolder* reply) override {
        *reply += *event;
        return EvtRes_Success;
    }
};

void questionToAnotherProcess(benchmark::State& state) {
    // Everything that UseNothing sets stays set but the one bit that would shut out other
    // processes.
    constexpr auto flags = ConBehave_UseNothing & ~ConBehave_DisableOtherProcess;
    // Made before the fork, so both processes have the same name. The process number keeps two
    // runs at the same time apart.
    const auto name = "Port_Bench" + std::to_string(processId());
    // Each process makes its own manager after the fork, so neither inherits the state of the
    // other's.
    const OtherProcess other([&] {
        EventPortManager manager(flags);
        const std::lock_guard lock(manager);
        EchoPort server(&manager);
        server.makePublic(name.c_str(), nullptr);
        // Never ends by itself; the destructor of OtherProcess kills it.
        for (;;) manager.receiveEvent(1000);
    });
    EventPortManager manager(flags);
    EventPort client(&manager);
    if (client.connect(name.c_str(), nullptr, nullptr, nullptr, ConBehave_Void) != EvtRes_Success)
        return state.SkipWithError("no connection");
    // The text is four shorter than the argument: 4 characters for 8, and 4092 for 4096.
    const std::string text(static_cast<std::size_t>(state.range(0)) - 4, 'x');
    MemoryHolder reply;
    for (auto _ : state) {
        MemoryHolder question;
        question.writeString(text);
        client.sendServerPort(0, &question, &reply, EvtBehave_Void);
        if (reply.readString() != text) return state.SkipWithError("a wrong answer");
    }
}
BENCHMARK(questionToAnotherProcess)->Arg(8)->Arg(4096)->UseRealTime();

} // namespace
