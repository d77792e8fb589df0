/*
 * Tests a single model without server or clients: how its values lie in memory, the forms in which
 * they are saved and loaded, and how updaters are told. The fixture fills one leaf of each kind
 * with known values that many expected results start from. Recorders note what they are told and
 * can call back into the model at that moment, which is how the tests reach removal and writing
 * while updaters are running. Messages to the debugger are caught in a transcript and compared in
 * full.
 */
#include "base/tests/debuggertranscript.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/modelsrv/modelleafstring.h"
#include "syssrv/modelsrv/modelleaves.h"
#include "syssrv/modelsrv/modelnodearray.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

using namespace ModelSrv;
using namespace std::string_literals;

// Writes down what a leaf tells, as "index=value", and may do something about it.
template <typename T>
class Recorder : public ModelUpdater<T> {
public:
    void update(ModelPart*, const char* text, std::uint16_t) override { record(text); }
    void update(ModelPart*, const T& value, std::uint16_t index) override {
        // Leaves of text also have this overload, but std::to_string takes no pointer, so it must
        // compile to nothing for them.
        if constexpr (!std::is_pointer_v<T>)
            record((index == ModelPartIndex_All ? "" : std::to_string(index) + "=") + std::to_string(value));
    }
    void initialize(ModelPart*) override { record("initialize"); }

    std::vector<std::string> news;
    std::function<void()> onNews;

private:
    void record(const std::string& text) {
        news.push_back(text);
        // Comes last, so the callback finds its own news at the back of the list and may take this
        // updater out of the leaf.
        if (onNews) onNews();
    }
};

using News = std::vector<std::string>;

// A model with one of each kind of leaf.
class Instrument : public ModelRoot {
public:
    explicit Instrument(EvtSrv::EventPortManager* manager) : ModelRoot(manager) {}
    // Stops while the leaves still exist; they are destroyed before the base class destructor
    // runs.
    ~Instrument() override { stop(true); }

    ModelLeafString<6> name{this, "name"};
    ModelLeaf<std::uint8_t> volume{this, "volume"};
    ModelNode parts{this, "parts"};
    ModelLeaves<std::uint8_t, 5> pans{&parts, nullptr};
    ModelLeaf<std::uint16_t> tempo{&parts, "tempo"};
};

class ModelTree : public testing::Test {
protected:
    ModelTree() {
        EXPECT_EQ(model.start(false), ModelRes_Success);
        const std::uint8_t volume = 200, pan = 64;
        const std::uint16_t tempo = 0x1234;
        // The leaf has 6 bytes, so "Grand" and its zero are kept.
        model.name.setString("Grand piano", false);
        model.volume.setValue(&volume, false);
        model.pans.setValue(&pan, 2, false);
        model.tempo.setValue(&tempo, false);
    }

    EvtSrv::EventPortManager manager;
    Instrument model{&manager};
};

TEST_F(ModelTree, LaysItsValuesOutOnMultiplesOfFour) {
    // The name takes 6 bytes and is filled up to 8, volume stands at 8, the five pans at 12 and
    // tempo at 20. Pan 2 is therefore byte 14, and the whole is 24 bytes.
    const std::uint8_t expected[] = {'G', 'r', 'a', 'n', 'd', 0, 0, 0, 200,  0,    0, 0,
                                     0,   0,   64,  0,   0,   0, 0, 0, 0x34, 0x12, 0, 0};
    ASSERT_EQ(model.getMemorySize(ModelPartIndex_All), sizeof expected);
    EXPECT_EQ(std::memcmp(model.getMemory(ModelPartIndex_All), expected, sizeof expected), 0);

    std::uint32_t size = 0;
    void* image = model.createMemoryImage(size, nullptr, ModelPartIndex_All);
    ASSERT_EQ(size, sizeof expected);
    model.invertMemoryImageEndian(image, ModelPartIndex_All);
    // Tempo is 0x1234 and starts with 0x34 in memory; once inverted, its first byte is 0x12.
    // Single bytes such as volume have nothing to swap.
    EXPECT_EQ(static_cast<std::uint8_t*>(image)[20], 0x12);
    // The old image is handed in and the returned one takes its place, so there is just one to
    // destroy.
    image = model.createMemoryImage(size, image, 1);
    EXPECT_EQ(size, sizeof expected) << "a node has no elements; its image is always whole";
    ModelPart::destroyMemoryImage(image);
}

TEST_F(ModelTree, ReadsBackEachFormThatItWrites) {
    Instrument copy(&manager);
    copy.start(false);
    const auto same = [&] {
        const auto size = model.getMemorySize(ModelPartIndex_All);
        const auto equal =
            std::memcmp(model.getMemory(ModelPartIndex_All), copy.getMemory(ModelPartIndex_All), size) == 0;
        // Empties the copy after comparing, so that the next form has to bring back all the values
        // and can't pass on what the last one left.
        std::memset(copy.getMemory(ModelPartIndex_All), 0, size);
        return equal;
    };
    EvtSrv::MemoryHolder holder;
    EXPECT_EQ(model.save(holder, ModelPartIndex_All), ModelRes_Success);
    EXPECT_EQ(copy.load(holder, false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_TRUE(same());

    std::ostringstream text;
    EXPECT_EQ(model.save(text, ModelPartIndex_All), ModelRes_Success);
    // 1 is followed by a child's name and 2 by its id, which is how pans appears, having no name.
    // 0 closes a node: the first closes parts, the last the model. The suffix s keeps these zeros
    // in the string, which would otherwise end at the first.
    EXPECT_EQ(text.str(), "\1\nname\n5\nGrand\n\1\nvolume\n200\n\1\nparts\n"
                          "\2\n0\n0\n0\n64\n0\n0\n\1\ntempo\n4660\n\0\n\0\n"s);
    std::istringstream back(text.str());
    EXPECT_EQ(copy.load(back, false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_TRUE(same());

    std::uint32_t size = 0;
    void* image = model.createMemoryImage(size, nullptr, ModelPartIndex_All);
    EXPECT_EQ(copy.setMemoryImage(image, size - 1, false, ModelPartIndex_All), ModelRes_StructureFailed);
    // The copy was emptied by the last comparison, so a letter here would mean that part of the
    // image had been used.
    EXPECT_EQ(*static_cast<char*>(copy.getMemory(0)), 0) << "a short image changes nothing";
    EXPECT_EQ(copy.setMemoryImage(image, size, false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_TRUE(same());
    ModelPart::destroyMemoryImage(image);
}

TEST_F(ModelTree, TakesChildrenInAnyOrderAndReportsWhatIsWrong) {
    struct {
        // In a holder a child is named by its id and 0xFFFF ends the list. In parts, 1 is tempo
        // with one value and 0 is pans with five.
        std::vector<std::uint16_t> items; // ids and values of two leaves
        std::uint32_t result;
        const char* message;
    } const cases[] = {
        {{1, 7, 0, 1, 2, 3, 4, 5, 0xFFFF}, ModelRes_Success, ""},
        {{0, 1, 2, 3, 4, 5, 0xFFFF},
         ModelRes_StructureFailed,
         "test> ModelNode::deserialize :: couldn't decode some child parts / remain [1].\n"},
        {{1, 7, 1, 7, 0xFFFF},
         ModelRes_NoId,
         "test> ModelNode::deserialize :: don't have a child part. / id [1]\n"},
    };
    DebuggerTranscript transcript;
    for (const auto& c : cases) {
        EvtSrv::MemoryHolder holder;
        for (const auto item : c.items) holder.write(item);
        EXPECT_EQ(model.parts.load(holder, false, ModelPartIndex_All), c.result);
        EXPECT_EQ(transcript.take(), c.message);
    }
    // The known child comes first, so the error arises in the middle of the text.
    std::istringstream unknown("\1\nvolume\n7\n\1\nmissing\n");
    EXPECT_EQ(model.load(unknown, false, ModelPartIndex_All), ModelRes_NoId);
    std::istringstream garbage("x\n");
    EXPECT_EQ(model.load(garbage, false, ModelPartIndex_All), ModelRes_UnknownError);
    // 120 is the code of "x", read where a tag should be.
    EXPECT_EQ(transcript.take(),
              "test> ModelNode::deserialize :: don't have a child part. / name [missing]\n"
              "test> ModelNode::deserialize :: can't understand a part tag. / type [120]\n");
}

TEST_F(ModelTree, KeepsWhatFitsOfALongText) {
    const auto text = [&] { return std::string(static_cast<char*>(model.name.getMemory(0))); };
    // 13 counts the two blanks and "Grand piano". Five characters fit, but all 13 have to be read,
    // or the rest would be taken for the next part.
    std::istringstream stream("13\n  Grand piano\n");
    EXPECT_EQ(model.name.load(stream, false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_EQ(text(), "  Gra") << "blanks belong to the text";
    EXPECT_EQ(stream.get(), '\n') << "the whole text is read";

    EvtSrv::MemoryHolder holder;
    holder.writeText("Warm concert grand");
    EXPECT_EQ(model.name.load(holder, false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_EQ(text(), "Warm ");
}

TEST_F(ModelTree, TellsUpdatersWhatHasChangedAndNothingElse) {
    auto* recorder = new Recorder<std::uint8_t>;
    model.pans.addUpdater(recorder, false, ModelPartIndex_All);
    // Pans hold 0, 0, 64, 0, 0 at this point, so only elements 1 and 3 differ.
    const std::uint8_t values[] = {0, 1, 64, 3, 0};
    model.pans.setValue(values, ModelPartIndex_All, false);
    EXPECT_EQ(recorder->news, (News{"1=1", "3=3"}));
    recorder->news.clear();
    model.pans.setValue(values, 1, true);
    EXPECT_EQ(recorder->news, News{"1=0"}) << "the first of the values given, for element 1";
    recorder->news.clear();
    model.pans.setValue(values, 1, true);
    EXPECT_EQ(recorder->news, News{"1=0"}) << "force tells an unchanged value again";
    // The elements are 0 to 4, and force doesn't get past the check.
    EXPECT_EQ(model.pans.setValue(values, 5, true), ModelRes_StructureFailed) << "there is no sixth element";
}

TEST_F(ModelTree, TellsItsSenderFirstAndAloneWhatIsPassedOn) {
    News news;
    auto* other = new Recorder<std::uint8_t>;
    auto* sender = new Recorder<std::uint8_t>;
    other->onNews = [&] { news.push_back("other " + other->news.back()); };
    sender->onNews = [&] { news.push_back("sender " + sender->news.back()); };
    model.pans.addUpdater(other, false, ModelPartIndex_All);
    // Added second but told first, since a sender goes before the updaters.
    model.pans.addSender(sender);
    const std::uint8_t value = 65;
    model.pans.setValue(&value, 2, false);
    // The 9 reaches only the sender. Sending again afterwards brings the stored 65, which shows
    // that passing on left the value alone.
    model.pans.pass(2, 9);
    model.pans.resendToUpdaters(2);
    EXPECT_EQ(news, (News{"sender 2=65", "other 2=65", "sender 2=9", "sender 2=65", "other 2=65"}))
        << "what is passed on is not stored";
    model.pans.removeUpdater(sender, true);
    model.pans.pass(2, 9);
    // The two are 65 from setting and 65 from sending again; the second pass went to nobody.
    EXPECT_EQ(other->news.size(), 2u) << "nobody takes its place";
}

TEST_F(ModelTree, RunsEachUpdaterOnceWhoeverLeavesMeanwhile) {
    auto* first = new Recorder<std::uint8_t>;
    auto* second = new Recorder<std::uint8_t>;
    auto* third = new Recorder<std::uint8_t>;
    for (auto* each : {first, second, third}) model.volume.addUpdater(each, false, ModelPartIndex_All);
    // Second removes one that has had its turn and then itself, in the middle of the round. Third
    // must still be reached, and only once.
    second->onNews = [&] {
        model.volume.removeUpdater(first, true);
        // false, because this function belongs to second and is still running. It is deleted at
        // the end of the test.
        model.volume.removeUpdater(second, false);
    };
    const std::uint8_t value = 1;
    model.volume.setValue(&value, false);
    EXPECT_EQ(second->news, News{"1"});
    EXPECT_EQ(third->news, News{"1"});
    EXPECT_EQ(model.volume.getUpdaterSum(), 1u);
    delete second;
}

TEST_F(ModelTree, AcceptsWritesFromItsUpdaters) {
    auto* recorder = new Recorder<std::uint8_t>;
    // The present value, 200, is told at once, before onNews is set, so it starts no steps.
    model.volume.addUpdater(recorder, true, ModelPartIndex_All);
    recorder->onNews = [&] {
        std::uint8_t value = 0;
        model.volume.getValue(&value, false);
        // Each step down tells the updater again from inside its own call. It ends at 100, where
        // the condition fails.
        if (value > 100) model.volume.decValue();
    };
    const std::uint8_t value = 103;
    model.volume.setValue(&value, false);
    EXPECT_EQ(recorder->news, (News{"200", "103", "102", "101", "100"}));
}

TEST_F(ModelTree, StepsValuesAsTheirKindSays) {
    std::uint8_t value = 255;
    model.volume.setValue(&value, false);
    // A leaf without limits wraps round at the end of its type, from 255 to 0.
    model.volume.incValue();
    model.volume.getValue(&value, false);
    EXPECT_EQ(value, 0);

    // The first two numbers are the lowest and highest value of an element. The array is static
    // because a template argument needs an address fixed at compile time.
    static constexpr limit_t<std::uint8_t> limits[] = {{0, 127, 64}, {10, 12, 10}};
    struct Limited : ModelRoot {
        using ModelRoot::ModelRoot;
        ~Limited() override { stop(true); }
        ModelLeafLimit<std::uint8_t, 0, 1> toggle{this, nullptr};
        ModelLeafLimit<std::uint8_t, 0, 1> strict{this, nullptr, ModelLimitPolicy_Cut};
        ModelLeavesLimit<std::uint8_t, 2, limits> leaves{this, nullptr};
    } limited(&manager);
    limited.start(false);
    value = 7;
    // With this policy a value outside the range is refused instead of being fitted in.
    EXPECT_EQ(limited.strict.setValue(&value, false), ModelRes_OutOfRange);
    limited.toggle.setValue(&value, false);
    limited.toggle.incValue(true);
    limited.toggle.getValue(&value, false);
    EXPECT_EQ(value, 1);
    const std::uint8_t both[] = {200, 200};
    limited.leaves.setValue(both, ModelPartIndex_All, false);
    limited.leaves.incValue(1, false);
    limited.leaves.decValue(0, false);
    // 200 is cut to 127 and 12. The step up leaves 12 at its top, the step down makes 127 into
    // 126, so the bytes are 0x7E and 0x0C.
    EXPECT_EQ(std::memcmp(limited.leaves.getMemory(0), "\x7E\x0C", 2), 0);
    EXPECT_EQ(limited.leaves.incValue(2, false), ModelRes_OutOfRange);
    EXPECT_EQ(model.pans.incValue(ModelPartIndex_All, false), ModelRes_OutOfRange)
        << "steps are for one element";
    limited.leaves.getMinValue(value, 1);
    EXPECT_EQ(value, 10);
}

TEST_F(ModelTree, CountsNamesAndRemovesItsChildren) {
    std::vector<std::string> names;
    model.parts.getChildNames(names);
    EXPECT_EQ(names, (News{"", "tempo"}));
    {
        // Lives only in this block; its destructor takes it out of parts and its id 2 stays
        // unused.
        ModelLeaf<std::uint8_t> passing(&model.parts, "passing");
        EXPECT_EQ(passing.getId(), 2);
    }
    ModelLeaf<std::uint8_t> next(&model.parts, "next");
    EXPECT_EQ(next.getId(), 3) << "ids are not given again";
    EXPECT_EQ(model.parts.getChildPart(3), &next);
    EXPECT_EQ(model.parts.getChildPart(2), nullptr);
    // Next is a child of parts, and a node removes only its own children.
    EXPECT_EQ(model.remove(&next), ModelRes_StructureFailed);

    ModelNodeArray<ModelLeaf<std::uint16_t>, 0> array(&model, "array", 3);
    // Each element is a leaf of its own and takes a slot of four bytes, so three of them need 12,
    // where the values of one ModelLeaves lie side by side.
    EXPECT_EQ(array.getMemorySize(ModelPartIndex_All), 12u);
    EXPECT_EQ(array.getElement(2)->getId(), 2);
}

} // namespace
