/*
 * Tests a model that is served under a name and used by clients in the same process. A write on
 * either side ends up at the server, which tells the subscribed clients; a client without a
 * subscription asks again once its cache period is over or when forced. Clients differ in memory:
 * some start directly and see the server's values, others first start as local clients and keep a
 * copy. The fixture has one running server and one client that each test starts as it needs.
 * Updaters added with new are left to the model unless a test takes them back.
 */
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/modelsrv/modelleafstring.h"
#include "syssrv/modelsrv/modelleaves.h"
#include "syssrv/modelsrv/modelnodevector.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

using namespace ModelSrv;

// Children get their ids in the order of these members: mode 0, names 1, counts 2. The destructor
// stops the model itself, because the members are gone by the time the base class destructor runs.
struct Catalogue : ModelRoot {
    using ModelRoot::ModelRoot;
    ~Catalogue() override { stop(true); }

    ModelLeaf<std::uint8_t> mode{this, "mode"};
    ModelNodeVector<ModelLeafString<16>> names{this, "names"};
    ModelLeaves<std::uint16_t, 3> counts{this, "counts"};
};

template <typename T>
class Recorder : public ModelUpdater<T> {
public:
    void update(ModelPart*, const char* text, std::uint16_t) override { texts.push_back(text); }
    void update(ModelPart*, const T& value, std::uint16_t) override {
        // With char* as the type, values of int couldn't take the pointer, so this overload must
        // compile to nothing; texts arrive through the other one.
        if constexpr (!std::is_pointer_v<T>) values.push_back(value);
    }
    std::vector<int> values;
    std::vector<std::string> texts;
};

class ElementRecorder : public ModelUpdater<ModelLeafString<16>> {
public:
    void postIncrease(ModelPart*, std::uint16_t id) override { news.push_back(id); }
    // A minus marks an element about to go. Id 0 looks the same both ways, so tests that care
    // about the direction use other ids.
    void preDecrease(ModelPart*, std::uint16_t id) override { news.push_back(-id); }
    std::vector<int> news;
};

class ServedModel : public testing::Test {
protected:
    ServedModel() {
        // EXPECT and not ASSERT, which returns without a value and can't be used in a constructor,
        // nor in get below.
        EXPECT_EQ(server.startAsServer("catalogue", true, nullptr), ModelRes_Success);
        set(server, 5);
    }
    static void set(Catalogue& model, std::uint8_t value) { model.mode.setValue(&value, false); }
    static int get(Catalogue& model, bool force) {
        std::uint8_t value = 0;
        EXPECT_EQ(model.mode.getValue(&value, force), ModelRes_Success);
        return value;
    }
    static std::string textOf(Catalogue& model, std::uint16_t id) {
        auto* element = model.names.getElement(id);
        // A missing element becomes "none", so one comparison covers both its existence and its
        // text.
        return element ? static_cast<char*>(element->getMemory(0)) : "none";
    }

    // Declared first so that it is destroyed last, after the models that point to it.
    EvtSrv::EventPortManager manager;
    Catalogue server{&manager};
    Catalogue client{&manager};
};

TEST_F(ServedModel, TellsEachClientEachChangeOnce) {
    Catalogue other(&manager);
    ASSERT_EQ(client.startAsClient("catalogue", ModelRoot::CachePeriod_Stop, 0), ModelRes_Success);
    ASSERT_EQ(other.startAsClient("catalogue", ModelRoot::CachePeriod_Stop, 0), ModelRes_Success);
    auto* ofServer = new Recorder<std::uint8_t>;
    auto* ofClient = new Recorder<std::uint8_t>;
    auto* ofOther = new Recorder<std::uint8_t>;
    server.mode.addUpdater(ofServer, false, ModelPartIndex_All);
    // true asks for the present value at once, so this recorder starts with 5 and the others
    // don't.
    client.mode.addUpdater(ofClient, true, ModelPartIndex_All);
    other.mode.addUpdater(ofOther, false, ModelPartIndex_All);

    set(client, 6);
    set(client, 6);
    set(server, 7);
    EXPECT_EQ(ofServer->values, (std::vector{6, 7}));
    EXPECT_EQ(ofClient->values, (std::vector{5, 6, 7})) << "it asked for the value that was there";
    EXPECT_EQ(ofOther->values, (std::vector{6, 7}));

    // false takes the updater back without destroying it, so the test can still read it and
    // deletes it at the end. With its last updater gone, other no longer counts as a subscriber.
    other.mode.removeUpdater(ofOther, false);
    client.stop(true);
    set(server, 8);
    EXPECT_EQ(ofClient->values.size(), 3u);
    EXPECT_EQ(ofOther->values.size(), 2u);
    EXPECT_EQ(server.mode.getSubscriberSum(), 1u) << "only the server's own updater is left";
    delete ofOther;
}

TEST_F(ServedModel, SubscribesAClientThatComesBack) {
    auto* recorder = new Recorder<std::uint8_t>;
    // Added while the client isn't connected. Each start has to subscribe for it anew, and each
    // stop has to end that, or a value would be missing or come twice.
    client.mode.addUpdater(recorder, false, ModelPartIndex_All);
    for (int value = 10; value < 13; ++value) {
        ASSERT_EQ(client.startAsClient("catalogue", ModelRoot::CachePeriod_Stop, 0), ModelRes_Success);
        set(server, static_cast<std::uint8_t>(value));
        client.stop(true);
    }
    EXPECT_EQ(recorder->values, (std::vector{10, 11, 12}));
}

TEST_F(ServedModel, ForgetsItsClientsWhenItStops) {
    auto* recorder = new Recorder<std::uint8_t>;
    client.mode.addUpdater(recorder, false, ModelPartIndex_All);
    for (int value = 10; value < 13; ++value) {
        ASSERT_EQ(client.startAsClient("catalogue", ModelRoot::CachePeriod_Stop, 0), ModelRes_Success);
        set(server, static_cast<std::uint8_t>(value));
        // The server goes first here, so the client stops when there is nobody left to tell. The
        // server has no updater of its own, which is why the sum falls to 0.
        server.stop(false);
        EXPECT_EQ(server.mode.getSubscriberSum(), 0u);
        client.stop(true);
        ASSERT_EQ(server.startAsServer("catalogue", true, nullptr), ModelRes_Success);
    }
    EXPECT_EQ(recorder->values, (std::vector{10, 11, 12}));
}

TEST_F(ServedModel, ServesClientsWithACopyOfTheirOwn) {
    client.startAsLocalClient(true);
    set(client, 99);
    EXPECT_EQ(get(server, false), 5) << "a local client stands alone";
    ASSERT_EQ(client.startAsClient("catalogue", 500, 0), ModelRes_Success);
    // Connecting doesn't overwrite the client's copy; 99 stays until something fetches the
    // server's value.
    EXPECT_EQ(get(client, false), 99);
    EXPECT_EQ(get(client, true), 5) << "force asks the server";
    EXPECT_EQ(get(client, false), 5);

    set(server, 6);
    EXPECT_EQ(get(client, false), 5) << "nobody has subscribed to it";
    // The forced read began a new period of 500. After 499 the copy still counts, and one more
    // makes the next read ask the server.
    manager.finishActiveTerm(499);
    EXPECT_EQ(get(client, false), 5);
    manager.finishActiveTerm(1);
    EXPECT_EQ(get(client, false), 6);
}

TEST_F(ServedModel, AnswersEveryQuestionOfAClient) {
    client.startAsLocalClient(true);
    client.startAsClient("catalogue", ModelRoot::CachePeriod_Stop, 0);
    std::vector<std::uint16_t> ids;
    std::vector<std::string> names;
    EXPECT_EQ(client.getChildIdsFromServer(&client, ids), ModelRes_Success);
    EXPECT_EQ(client.getChildNamesFromServer(&client, names), ModelRes_Success);
    EXPECT_EQ(ids, (std::vector<std::uint16_t>{0, 1, 2}));
    EXPECT_EQ(names, (std::vector<std::string>{"mode", "names", "counts"}));
    EXPECT_EQ(client.getMemorySizeFromServer(&client.counts, 0), 2u);
    EXPECT_EQ(client.getElementSumFromServer(&client.counts), 3);

    const std::uint16_t counts[] = {1, 2, 3};
    server.counts.setValue(counts, ModelPartIndex_All, false);
    std::uint32_t size = 0;
    // The image comes from the server, although the client has memory of its own and hasn't
    // downloaded anything.
    void* image = client.counts.createMemoryImage(size, nullptr, ModelPartIndex_All);
    ASSERT_EQ(size, sizeof counts);
    EXPECT_EQ(std::memcmp(image, counts, size), 0);
    static_cast<std::uint16_t*>(image)[1] = 20;
    // One byte short is refused as a whole: the server still has 2, not 20.
    EXPECT_EQ(client.counts.setMemoryImage(image, size - 1, false, ModelPartIndex_All),
              ModelRes_StructureFailed);
    EXPECT_EQ(static_cast<std::uint16_t*>(server.counts.getMemory(1))[0], 2);
    EXPECT_EQ(client.counts.setMemoryImage(image, size, false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_EQ(static_cast<std::uint16_t*>(server.counts.getMemory(1))[0], 20);
    ModelPart::destroyMemoryImage(image);

    EXPECT_EQ(client.counts.download(false, false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_EQ(static_cast<std::uint16_t*>(client.counts.getMemory(1))[0], 20);
    // Writing straight into the client's memory tells nobody; the server learns of 21 only through
    // upload.
    static_cast<std::uint16_t*>(client.counts.getMemory(1))[0] = 21;
    EXPECT_EQ(client.counts.upload(false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_EQ(static_cast<std::uint16_t*>(server.counts.getMemory(1))[0], 21);

    std::ostringstream text;
    EXPECT_EQ(client.counts.save(text, ModelPartIndex_All), ModelRes_Success);
    EXPECT_EQ(text.str(), "1\n21\n3\n");
    std::istringstream changed("4\n5\n6\n");
    // Loading on the client writes through to the server, while the client's own memory is brought
    // up to date by the download after it.
    EXPECT_EQ(client.counts.load(changed, false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_EQ(static_cast<std::uint16_t*>(server.counts.getMemory(2))[0], 6);
    EXPECT_EQ(client.counts.download(true, false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_EQ(static_cast<std::uint16_t*>(client.counts.getMemory(2))[0], 6);
}

TEST_F(ServedModel, SharesElementsThatComeAndGo) {
    const auto early = server.names.addElement();
    server.names.getElement(early)->setString("early", false);
    ASSERT_EQ(client.startAsClient("catalogue", ModelRoot::CachePeriod_Stop, 0), ModelRes_Success);
    auto* recorder = new ElementRecorder;
    client.names.addUpdater(recorder, false, ModelPartIndex_All);
    EXPECT_EQ(textOf(client, early), "early") << "a late client gets what is there";

    std::vector<std::uint16_t> ids;
    // Elements added through the client get their ids from the server. There are enough to need
    // more memory while both sides are running, and each side must then find what the other writes
    // into the new part.
    for (int i = 0; i < 2000; ++i)
        ids.push_back(client.names.addElement()); // beyond the first block of memory
    server.names.getElement(ids.back())->setString("last", false);
    EXPECT_EQ(textOf(client, ids.back()), "last");
    client.names.getElement(ids[7])->setString("seventh", false);
    EXPECT_EQ(textOf(server, ids[7]), "seventh");

    EXPECT_EQ(client.names.removeElement(ids[7]), ModelRes_Success);
    EXPECT_EQ(textOf(server, ids[7]), "none");
    EXPECT_EQ(textOf(client, ids[7]), "none");
    // A second removal isn't an error, just nothing to do.
    EXPECT_EQ(client.names.removeElement(ids[7]), ModelRes_DoNothing);
    // The early element was there before the recorder and wasn't asked for, so the first news is
    // the first element added later.
    EXPECT_EQ(recorder->news.front(), ids.front());
    EXPECT_EQ(recorder->news.back(), -ids[7]);
}

TEST_F(ServedModel, GivesALateClientEachElementInItsPlace) {
    std::vector<std::uint16_t> ids;
    for (int i = 0; i < 2000; ++i) ids.push_back(server.names.addElement());
    const auto write = [&](std::uint16_t id, const char* text) {
        server.names.getElement(id)->setString(text, false);
    };
    write(ids[1], "first");
    write(ids[1999], "last");
    // Leaves a gap at the start: 1999 elements remain, and a client that counted instead of using
    // ids would find each text one place off.
    server.names.removeElement(ids[0]);
    const std::uint16_t count = 7;
    server.counts.setValue(&count, 2, false);

    auto* recorder = new ElementRecorder;
    client.names.addUpdater(recorder, false, ModelPartIndex_All);
    // The second round connects the same client again after the text has changed, so anything kept
    // from the first round would show.
    for (const char* text : {"first", "changed"}) {
        ASSERT_EQ(client.startAsClient("catalogue", ModelRoot::CachePeriod_Stop, 0), ModelRes_Success);
        EXPECT_EQ(textOf(client, ids[0]), "none");
        EXPECT_EQ(textOf(client, ids[1]), text);
        EXPECT_EQ(textOf(client, ids[1999]), "last");
        // The counts come after the names in the tree, so this also checks that what follows 2000
        // elements is found in its place.
        EXPECT_EQ(*static_cast<std::uint16_t*>(client.counts.getMemory(2)), 7);
        client.names.addUpdater(new ElementRecorder, true, ModelPartIndex_All);
        client.stop(true);
        // Starting reports 1999 elements as new and stopping reports the same number as leaving,
        // 3998 in all.
        EXPECT_EQ(recorder->news.size(), 2 * 1999u) << "each has come and gone";
        recorder->news.clear();
        write(ids[1], "changed");
    }
}

TEST_F(ServedModel, KeepsWhatFitsIntoAClientsOwnMemory) {
    // The client's memory is laid out now, while the server has no elements yet. The 2000 that
    // come later don't fit into it and must not spoil what does.
    client.startAsLocalClient(false);
    ASSERT_EQ(client.startAsClient("catalogue", 500, 0), ModelRes_Success);
    const std::uint16_t count = 7;
    server.counts.setValue(&count, 2, false);
    EXPECT_EQ(client.counts.download(false, false, ModelPartIndex_All), ModelRes_Success);
    std::uint16_t last = 0;
    for (int i = 0; i < 2000; ++i) last = server.names.addElement();
    auto* recorder = new Recorder<char*>;
    // The element has to work on the client all the same: it can be subscribed to and tells its
    // text.
    client.names.getElement(last)->addUpdater(recorder, false, ModelPartIndex_All);
    server.names.getElement(last)->setString("last", false);
    EXPECT_EQ(recorder->texts, std::vector<std::string>{"last"});
    client.names.addUpdater(new ElementRecorder, true, ModelPartIndex_All);
    // Still 7 after the elements were made on the client, so none of them was laid over the
    // counts.
    EXPECT_EQ(*static_cast<std::uint16_t*>(client.counts.getMemory(2)), 7);
}

TEST_F(ServedModel, MakesTheElementsThatItReads) {
    EvtSrv::MemoryHolder saved;
    for (const char* name : {"zero", "one", "two"})
        server.names.getElement(server.names.addElement())->setString(name, false);
    // Ids start at 0, so this removes "one" and leaves 0 and 2 to be saved.
    server.names.removeElement(1);
    server.names.save(saved, ModelPartIndex_All);
    server.names.removeElement(0);
    const auto extra = server.names.addElement();
    // Loading makes the elements match the data: 0 comes back under its old id and extra, which
    // the data doesn't name, goes. The holder needs no rewind first.
    EXPECT_EQ(server.names.load(saved, false, ModelPartIndex_All), ModelRes_Success);
    EXPECT_EQ(textOf(server, 0), "zero");
    EXPECT_EQ(textOf(server, 2), "two");
    EXPECT_EQ(textOf(server, extra), "none");
    // The id of extra isn't given again, even though loading removed it.
    EXPECT_GT(server.names.addElement(), extra);

    EvtSrv::MemoryHolder twice;
    for (const char* name : {"first", "second"}) {
        // An element is written as its id and its text. The same id twice makes one element that
        // keeps the later text, and the end of the data ends the list.
        twice.write(std::uint16_t{99});
        twice.writeString(name);
    }
    server.names.load(twice, false, ModelPartIndex_All);
    std::vector<std::uint16_t> ids;
    server.names.getChildIds(ids);
    EXPECT_EQ(ids, std::vector<std::uint16_t>{99});
    EXPECT_EQ(textOf(server, 99), "second");
}

TEST_F(ServedModel, IsFoundByNameWhileItIsThere) {
    EvtSrv::EventPort plain(&manager);
    // A port that has the name but isn't a model must be passed over, also later when the model
    // shares the name with it.
    manager.addPort(&plain, "local");
    EXPECT_EQ(ModelRoot::getModelClientProxy(&manager, "local"), nullptr);
    auto* local = new Catalogue(&manager);
    local->startAsLocalServer("local", false);
    EXPECT_EQ(ModelRoot::getModelClientProxy(&manager, "local"), local);
    ModelRoot::releaseModel(local);
    // Finding a model takes a hold on it that releaseModel gives back. The release before this
    // line returned the first find, so the model is still there, and this find takes a new hold.
    EXPECT_EQ(ModelRoot::getModelClientProxy(&manager, "local"), local);
    local->stop(true);
    EXPECT_EQ(ModelRoot::getModelClientProxy(&manager, "local"), nullptr);
    local->startAsLocalServer("local", false);
    ModelRoot::releaseModel(local);
    // The first release returns the hold of the second find, this one the hold that came with new.
    // The model goes with it, so local must not be used any more.
    ModelRoot::releaseModel(local);
    EXPECT_EQ(ModelRoot::getModelClientProxy(&manager, "local"), nullptr);
}

TEST_F(ServedModel, SurvivesEventsThatNameWhatIsNotThere) {
    client.startAsLocalClient(true);
    client.startAsClient("catalogue", ModelRoot::CachePeriod_Stop, 0);
    const auto send = [&](std::uint32_t type, std::initializer_list<std::uint32_t> items) {
        EvtSrv::MemoryHolder request;
        // The first item counts the ids of the way to a part, and 0xFFFF stands for the root. The
        // event's own arguments follow.
        for (const auto item : items) request.write(item);
        EvtSrv::MemoryHolder reply;
        return client.sendServerPort(type, &request, &reply, 0);
    };
    // Seven ids are promised but only four items follow.
    EXPECT_EQ(send(ModelRoot::EvtTyp_Model_Set, {7, 0xFFFF, 0, 0, 1}), ModelRes_StructureFailed);
    EXPECT_EQ(send(ModelRoot::EvtTyp_Model_Set, {1}), ModelRes_StructureFailed) << "the way has no end";
    EXPECT_EQ(send(ModelRoot::EvtTyp_Model_DeserializeFromMemory, {2, 0xFFFF, 0xFFFFFF, 0xFFFE, 1, 2}),
              ModelRes_StructureFailed);
    EXPECT_EQ(send(99, {1, 0xFFFF}), EvtSrv::EvtRes_UnknownError);
    // The root has the ids 0 to 2, so 3 and 1000 lead nowhere. Results aren't compared here; it is
    // enough that the server gets through.
    send(ModelRoot::EvtTyp_Model_Set, {2, 0xFFFF, 3, 0, 1});
    send(ModelRoot::EvtTyp_Model_Get, {2, 0xFFFF, 1000});
    send(ModelRoot::EvtTyp_Model_RequestUpdate, {2, 0xFFFF, 1000, 1, 0});
}

} // namespace
