#include "appcs/contentconverter.h"
#include "appcs/tests/olderfiles.h"
#include "cma/jobtools/contentdata.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "contsrv/results.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

namespace ContSrv {

namespace {

using OlderFiles::Record;

constexpr bool hasUserWaveforms = true;

// Converts contents and shows what the instrument's models make of them.
class ContentConverterTest : public testing::Test {
protected:
    static Data dataOf(const Record& record) {
        Data data;
        data.write(record.data(), static_cast<std::uint32_t>(record.size()));
        return data;
    }

    std::uint32_t convert(OlderInstrument instrument, std::uint32_t type, const Record& record) {
        content.clear();
        return converter.convert(instrument, _ContType(type), dataOf(record), content);
    }

    EvtSrv::EventPortManager manager;
    CMA::TemporaryCoreModel models{&manager, CMA::instrumentModelSpec};
    ContentConverter converter{hasUserWaveforms};
    Data content;
};

TEST_F(ContentConverterTest, KnowsWhatToDoWithEachKindOfContent) {
    using enum OlderInstrument;
    const struct {
        OlderInstrument instrument;
        std::uint32_t type, result;
        std::size_t length;
    } cases[] = {{Calvenne, ContType_SongChain, ContRes_Success, 4},
                 {LorvanTovren, ContType_SongChain, ContRes_Success, 4},
                 {Calvenne, ContType_PatternChain, ContRes_Success, 0},
                 {Drayk, ContType_SongChain, ContRes_DoNothing, 0},
                 {Drayk, ContType_SeqChain, ContRes_Success, 0},
                 {Brevandi, ContType_Favorite, ContRes_Success, 4},
                 {BrevandiRack, ContType_Favorite, ContRes_DoNothing, 0}};
    for (const auto& [instrument, type, result, length] : cases) {
        SCOPED_TRACE(testing::Message() << int(instrument) << ' ' << type);
        EXPECT_EQ(convert(instrument, type, {1, 2, 3, 4}), result);
        EXPECT_EQ(content.getRestSize(), length) << "it is read from the start";
    }
}

} // namespace

} // namespace ContSrv
