#include "platform/environment.h"
#include "platform/guid.h"
#include "platform/module.h"
#include "platform/process.h"
#include "platform/unknown.h"
#include "platform/waitevent.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <thread>

#include <pthread.h>

namespace {

TEST(Guid, ReadsBackItsOwnTextAndRefusesEverythingElse) {
    const GUID guid{0x6E5CB24E, 0xA0BB, 0x400D, {0x9B, 0x75, 0x04, 0x23, 0x34, 0xA0, 0xC7, 0x6A}};
    EXPECT_EQ(toString(guid), "{6E5CB24E-A0BB-400D-9B75-042334A0C76A}");
    EXPECT_EQ(guidFromString(toString(guid)), guid);
    EXPECT_EQ(guidFromString("6e5cb24e-a0bb-400d-9b75-042334a0c76a"), guid);
    for (const char* text :
         {"", "{}", "{6E5CB24E-A0BB-400D-9B75-042334A0C76A", "6E5CB24E-A0BB-400D-9B75-042334A0C7 A",
          "6E5CB24E+A0BB-400D-9B75-042334A0C76A", "-E5CB24E-A0BB-400D-9B75-042334A0C76A"})
        EXPECT_FALSE(guidFromString(text)) << text;
}

class Counted final : public IUnknown {
public:
    HRESULT QueryInterface(const GUID& iid, void** object) override {
        *object = iid == IID_IUnknown ? this : nullptr;
        if (!*object) return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }
    std::uint32_t AddRef() override { return ++references; }
    std::uint32_t Release() override { return --references; }

    std::uint32_t references = 0;
};

TEST(ComPtr, HoldsExactlyOneReferenceWhateverIsDoneWithIt) {
    Counted object;
    {
        ComPtr<Counted> first(&object);
        ComPtr<Counted> second = first;
        ComPtr<Counted> moved = std::move(second);
        EXPECT_EQ(object.references, 2u);
        moved = moved;
        first = nullptr;
        EXPECT_EQ(object.references, 1u);

        ComPtr<IUnknown> found;
        EXPECT_EQ(moved->QueryInterface(IID_IUnknown, found.out()), S_OK);
        EXPECT_EQ(object.references, 2u);
        EXPECT_EQ(moved->QueryInterface(GUID{1}, found.out()), E_NOINTERFACE);
        EXPECT_FALSE(found);
    }
    EXPECT_EQ(object.references, 0u);
}

TEST(Module, FindsTheFileThatHoldsAnAddress) {
    EXPECT_EQ(
        modulePath(reinterpret_cast<const void*>(&hostName)).filename().string().find("libsonorak_platform"),
        0u);
    EXPECT_EQ(modulePath(reinterpret_cast<const void*>(&guidFromString)).parent_path(),
              moduleDirectory(reinterpret_cast<const void*>(&guidFromString)));
    static int ofProgram;
    EXPECT_EQ(modulePath(&ofProgram), std::filesystem::read_symlink("/proc/self/exe"));
    EXPECT_TRUE(modulePath(nullptr).empty());
}

TEST(RunProgram, GivesTheOutputOfOneThatSucceeds) {
    const std::string text(200000, 'x');
    EXPECT_EQ(runProgram({"/bin/sh", "-c", "printf '%s|' \"$@\"", "sh", "$HOME; exit 1", ""}),
              "$HOME; exit 1||");
    EXPECT_EQ(runProgram({"/bin/sh", "-c", "head -c 200000 /dev/zero | tr '\\0' x"}), text);
    EXPECT_EQ(runProgram({"/bin/sh", "-c", "echo no; exit 3"}), std::nullopt);
    EXPECT_EQ(runProgram({"/no/such/program"}), std::nullopt);
    EXPECT_EQ(runProgram({}), std::nullopt);
}

TEST(WaitForAny, GoesOnAfterASignal) {
    const auto previous = std::signal(SIGUSR1, [](int) {});
    for (const auto limit : {std::optional(20000), std::optional<int>()}) {
        WaitEvent event;
        std::thread other([&event, waiting = ::pthread_self()] {
            for (int i = 0; i < 10; ++i) {
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
                ::pthread_kill(waiting, SIGUSR1);
            }
            event.set();
        });
        void* const handle = event.handle();
        EXPECT_EQ(waitForAny({&handle, 1}, limit).kind, WaitResult::Signalled);
        other.join();
    }
    std::signal(SIGUSR1, previous);
}

} // namespace
