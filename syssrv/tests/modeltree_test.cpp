#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/modelsrv/modelleafstring.h"
#include "syssrv/modelsrv/modelnodearray.h"
#include "syssrv/modelsrv/modelnodevector.h"
#include "syssrv/modelsrv/modelparameters.h"
#include "syssrv/stmcsrv/results.h"
#include "syssrv/stmcsrv/states.h"
#include "syssrv/strmsrv/results.h"
#include "syssrv/utilsrv/results.h"

#include <gtest/gtest.h>
namespace {
TEST(A, B) {
    EvtSrv::EventPortManager manager;
    ModelSrv::ModelRoot root(&manager);
    ModelSrv::ModelNodeArray<ModelSrv::ModelLeafString<9>, 0> arr(&root, "a", 3);
    ModelSrv::ModelNodeVector<ModelSrv::ModelLeafString<9>> vec(&root, "v");
    static constexpr ModelSrv::limit_t<std::uint8_t> limits[] = {{1, 2, 1}, {3, 4, 3}};
    ModelSrv::ModelLeavesLimit<std::uint8_t, 2, limits> l(&root, "l");
    root.start(true);
    std::uint8_t v = 200;
    EXPECT_EQ(l.setValue(&v, 1, false), ModelSrv::ModelRes_Success);
    EXPECT_EQ(l.getValue(&v, 1, false), ModelSrv::ModelRes_Success);
    EXPECT_EQ(v, 4);
}
} // namespace
