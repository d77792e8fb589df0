/*
 * Tests a block of 16-bit parameters whose meaning comes from a spec: its ranges, its texts, and
 * which values start over when another one changes. The fixture starts the model, sets the
 * defaults and only then adds the recorder, so news holds just what a test causes. Values go
 * through the block, and the recorder notes what the block tells its updaters.
 */
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/tests/effectspec.h"

#include <gtest/gtest.h>

namespace {

using namespace ModelSrv;

class Recorder : public ModelUpdater<std::uint16_t> {
public:
    void update(ModelPart*, const std::uint16_t& value, std::uint16_t index) override {
        news += std::to_string(index) + "=" + std::to_string(value) + " ";
    }
    void initialize(ModelPart*) override { news += "initialize "; }
    std::string news;
};

class Parameters : public testing::Test {
protected:
    Parameters() {
        model.start(false);
        block.setDefaults(&model, 0, 3);
        block.addUpdater(recorder, false, ModelPartIndex_All);
    }
    int value(std::uint16_t index) {
        std::uint16_t value = 0;
        block.getValue(&value, index, false);
        return value;
    }
    void set(std::uint16_t index, std::uint16_t value) { block.setValue(&value, index, false); }

    EvtSrv::EventPortManager manager;
    ModelRoot model{&manager};
    EffectSpec spec;
    ModelParameters<std::uint16_t> block{&model, "param16", &spec};
    Recorder* recorder = new Recorder;
};

TEST_F(Parameters, StayWithinTheirRange) {
    set(2, 5000);
    set(2, 700);
    block.incValue(2, false);
    EXPECT_EQ(recorder->news, "2=600 ") << "told once";
    set(2, 3);
    EXPECT_EQ(value(2), 100);
    // Positions count from the lower end, 100, so position 400 is 500.
    EXPECT_EQ(spec.valueOfIndex(2, 400), 500) << "positions above 255 count";
    EXPECT_EQ(spec.indexOfValue(2, 500), 400u);
}

TEST_F(Parameters, StartOverWhenASelectorChanges) {
    set(1, 2);
    recorder->news.clear();
    set(0, 1);
    // Parameter 0 selects the type. Its change is told first, then the values reset because of it,
    // and initialize comes last.
    EXPECT_EQ(recorder->news, "0=1 1=0 2=301 initialize ");
    recorder->news.clear();
    set(0, 1);
    EXPECT_EQ(recorder->news, "");
}

TEST_F(Parameters, OfAClientFollowItsServerAndChangeNothingThere) {
    model.startAsServer("effect", false, nullptr);
    set(0, 1);
    set(2, 450);
    ModelRoot copy(&manager);
    EffectSpec copySpec;
    ModelParameters<std::uint16_t> copied(&copy, "param16", &copySpec);
    copy.startAsLocalClient(false);
    copy.startAsClient("effect", 500, EvtSrv::ConBehave_Void);
    // Lets the cache period of 500 run out, so that the copy fetches the values of the server.
    manager.finishActiveTerm(500);
    EXPECT_EQ(value(2), 450) << "only the server resets what depends on the type";
    EXPECT_EQ(static_cast<std::uint16_t*>(copied.getMemory(0))[2], 450);
}

TEST_F(Parameters, AreSilentWhereTheyDoNotExist) {
    const std::uint16_t value = 0;
    // Three parameters have a meaning, 0 to 2, and even force brings no news of a fourth.
    block.setValue(&value, 3, true);
    EXPECT_EQ(recorder->news, "");
}

TEST_F(Parameters, ReadTheTextsThatTheyWrite) {
    set(0, 1);
    set(1, 2);
    set(2, 450);
    std::ostringstream written;
    block.save(written, ModelPartIndex_All);
    // Choice 2 of parameter 1 is written by its text, "10", while the fourth place, which has no
    // meaning, is written as 0.
    EXPECT_EQ(written.str(), "1\n10\n450\n0\n");
    // Each text begins with the type, since a change of type resets the values after it. The last
    // case has a blank inside a choice, so a line has to be read whole.
    for (const auto& [text, depth] :
         {std::pair{written.str(), 2}, {"0\nmedium\n120\n0\n", 1}, {"0\nvery light\n120\n0\n", 0}}) {
        std::istringstream stream(text);
        block.load(stream, false, ModelPartIndex_All);
        EXPECT_EQ(value(1), depth) << text;
    }
    EXPECT_EQ(value(2), 120);
}

} // namespace
