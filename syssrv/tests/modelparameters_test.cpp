#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/modelsrv/modelparameters.h"

#include <gtest/gtest.h>

#include <array>

namespace {

using namespace ModelSrv;

// An effect: a type, its depth, and a time whose range and default the type decides. Element 3 doesn't exist.
class EffectSpec : public ParameterSpecInterface<std::uint16_t> {
public:
    void attachLeaves(ModelParameters<std::uint16_t>*) override {}
    bool leafChanged(const std::uint16_t& value, std::uint16_t, ModelParameters<std::uint16_t>*) override {
        const bool changed = m_type != value;
        m_type = value;
        return changed;
    }
    std::uint16_t firstParameterIndex() override { return 1; }
    bool isSelectorIndex(std::uint16_t i) override { return i == 0; }
    void enableFollowing(bool) override {}
    std::uint32_t currentType() override { return m_type; }
    std::uint32_t typeCount() override { return 2; }
    const char* typeName(std::uint32_t type, std::uint8_t) override { return type ? "hall" : "room"; }
    std::uint32_t currentTemplate() override { return 0; }
    std::uint32_t templateCount() override { return 0; }
    const char* templateName(std::uint32_t, std::uint8_t) override { return ""; }
    std::uint16_t parameterSum() override { return 4; }
    const char* name(std::uint16_t i) override { return std::array{"type", "depth", "time", "--"}[i]; }
    std::uint32_t valueCount(std::uint16_t i) override { return maxValue(i) - minValue(i) + 1; }
    std::uint16_t defaultValue(std::uint16_t i) override { return i == 2 ? 300 + m_type : minValue(i); }
    std::uint16_t maxValue(std::uint16_t i) override { return std::array{1, 2, 600, 0}[i]; }
    std::uint16_t minValue(std::uint16_t i) override { return i == 2 ? 100 : 0; }
    std::uint16_t referenceValue(std::uint16_t) override { return 0; }
    bool hasTexts(std::uint16_t i) override { return i == 1; }
    const char* textOfIndex(std::uint16_t, std::uint8_t, std::uint8_t, std::uint32_t k) override {
        return std::array{"very light", "medium", "10"}[k];
    }
    const char* textOfValue(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                            const std::uint16_t& value) override {
        return textOfIndex(i, length, format, indexOfValue(i, value));
    }
    bool isValid(std::uint16_t i) override { return i != 3; }

private:
    std::uint32_t m_type = 0;
};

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
    block.setSelectedIndex(2);
    EXPECT_EQ(block.valueOfIndex(400), 500) << "positions above 255 count";
    EXPECT_EQ(block.indexOfValue(500), 400u);
}

TEST_F(Parameters, StartOverWhenASelectorChanges) {
    set(1, 2);
    recorder->news.clear();
    set(0, 1);
    EXPECT_EQ(recorder->news, "0=1 1=0 2=301 initialize ");
    recorder->news.clear();
    set(0, 1);
    EXPECT_EQ(recorder->news, "");
}

TEST_F(Parameters, AreSilentWhereTheyDoNotExist) {
    const std::uint16_t value = 0;
    block.setValue(&value, 3, true);
    EXPECT_EQ(recorder->news, "");
}

TEST_F(Parameters, ReadTheTextsThatTheyWrite) {
    set(0, 1);
    set(1, 2);
    set(2, 450);
    std::ostringstream written;
    block.save(written, ModelPartIndex_All);
    EXPECT_EQ(written.str(), "1\n10\n450\n0\n");
    for (const auto& [text, depth] :
         {std::pair{written.str(), 2}, {"0\nmedium\n120\n0\n", 1}, {"0\nvery light\n120\n0\n", 0}}) {
        std::istringstream stream(text);
        block.load(stream, false, ModelPartIndex_All);
        EXPECT_EQ(value(1), depth) << text;
    }
    EXPECT_EQ(value(2), 120);
}

} // namespace
