#include "cma/jobtools/jobtools.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"
#include "contsrv/data.h"

namespace CMA {

using ContSrv::Data;
using JobToolsContent = BackEndTest;

namespace {

// The memory that a content holds for a record: where it begins, as it stands in the data.
std::uint32_t u32At(Data& data, std::uint32_t offset) {
    const auto* bytes = data.getData() + offset;
    return bytes[0] << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
}

TEST_F(JobToolsContent, MultisAndVoicesAreLaidOutAsFilesKnowThem) {
    auto& tools = *assistant.getJobTools();
    auto* set = tools.createTemporaryModel();
    tools.initTemporaryMultiModel(set, StmcSrv::StateTyp_GeneralMulti);
    tools.initTemporaryVoiceModel(set, 2, true);

    Data data;
    EXPECT_EQ(tools.serializeMultiDataFromTemporaryModel(set, &data, 16), JOB::Result_Success);
    EXPECT_EQ(data.getSize(), 2500u);
    EXPECT_EQ(u32At(data, 344), 16u);
    EXPECT_EQ(u32At(data, 348), 72u);

    EXPECT_EQ(tools.serializeVoiceDataFromTemporaryModel(set, &data, 2), JOB::Result_Success);
    const auto elements = u32At(data, 404);
    EXPECT_EQ(data.getSize(), 504 + 148 * elements);
    EXPECT_EQ(std::string(reinterpret_cast<char*>(data.getData() + 4)), "Initialized Voice");
    tools.destroyTemporaryModel(set);
}

} // namespace

} // namespace CMA
