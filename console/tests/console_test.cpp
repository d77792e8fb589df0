/*
 * Checks how a console is made and released, that it opens no sockets beside an instrument, and
 * that it starts in the preferred mode. One test goes through the factory and counts the
 * references; the others use a console that releases itself. Preferences are only lent to the
 * console, and have to be taken back before they go.
 */
#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "contsrv/file.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/preferences.h"
#include "instrument/softwareinstrument.h"
#include "platform/environment.h"

#include <gtest/gtest.h>

#include <filesystem>

TEST(Console, IsMadeByTheOneFactoryAndLeavesNothingBehind) {
    IUnknown* factory = MemAPI_Factory();
    IUnknown* again = MemAPI_Factory();
    EXPECT_EQ(factory, again);
    again->Release();

    void* object = nullptr;
    ASSERT_EQ(factory->QueryInterface(IID_IMemAPI, &object), S_OK);
    factory->Release();
    auto* console = dynamic_cast<ZentraIMemAPI*>(static_cast<IMemAPI*>(object));
    ASSERT_TRUE(console);
    const std::string root = console->contentRoot();
    EXPECT_EQ(console->Release(), 0u);
    // With the last reference its content has gone as well, so there is nothing to remove.
    EXPECT_FALSE(ContSrv::File::remove(root + "/*"));
}

// No more than the instrument beside it, also where no variable says so.
TEST(Console, ListensOnNothing) {
    const auto socketSum = [] {
        int sum = 0;
        std::error_code ignored;
        // A handle may be gone before its link is read; the error then leaves an empty path, which
        // doesn't count.
        for (const auto& file : std::filesystem::directory_iterator("/proc/self/fd"))
            sum += std::filesystem::read_symlink(file, ignored).string().starts_with("socket:");
        return sum;
    };
    constexpr const char* variables[] = {"EVTSRV_STOP_THREAD", "EVTSRV_STOP_FIFO", "EVTSRV_STOP_SOCKET"};
    for (const auto* variable : variables) unsetEnvironmentVariable(variable);
    const int before = socketSum();
    {
        const Console console;
        const SoftwareInstrument instrument([](int, auto) {});
        EXPECT_EQ(socketSum(), before);
    }
    for (const auto* variable : variables) setEnvironmentVariable(variable, "1");
}

TEST(Console, StartsInTheModeThatItsUserPrefers) {
    const Console console;
    TestPreferences preferences;
    console->MAPI_associate(nullptr, &preferences, 0, nullptr);
    // Voice comes twice, so that it is also seen to replace Multi.
    for (const auto& [preferred, mode] :
         {std::pair(0, EditorMode::Voice), {5, EditorMode::Multi}, {0, EditorMode::Voice}}) {
        preferences.setValue(Preferences::startMode, preferred);
        EXPECT_EQ(console->applyModeFromPreferences(), S_OK);
        EXPECT_EQ(console->get(kEditorState::kMode), mode);
    }
    console->MAPI_associate(nullptr, nullptr, 0, nullptr);
}
