#include "console/tests/console.h"
#include "contsrv/file.h"

#include <gtest/gtest.h>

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
    EXPECT_FALSE(ContSrv::File::remove(root + "/*"));
}
