/*
 * Checks what a memory answers for single parameters: numbers, texts, names, records and the
 * refusal of addresses that lead nowhere. Each test builds its own InstrumentMemory and compares
 * the answers with a table or with values written before. The last test turns to the factory,
 * whose QueryInterface hands out a memory rather than an interface of its own.
 */
#include "host/memapi/tmemproxy.h"
#include "modelservice/modelservicefactory.h"
#include "modelservice/tests/instrument.h"
#include "platform/classobject.h"

#include <gtest/gtest.h>

namespace {

using Address = IMemAPI::TSingleBaseAddress;

constexpr Address volume{1, 0, 1}, name{1, 0, 2}, tuning2{1, 0, 4}, depth{2, 5, 2}, time{2, 5, 3},
    part{3, 0, 1};
// Parts have the indices 0 to 15, so 16 is the first without a parameter.
constexpr Address unknown{2, 16, 1};

TEST(Values, HaveARangeADefaultAndWhatWasWritten) {
    // standard is the default, kept is what a read gives after written, and text is the display of
    // written, not of kept: 300 shows as "300" though the volume keeps 100.
    struct Case {
        Address address;
        int minimum, maximum, standard;
        int written, kept;
        const char* text;
    };
    // Limits differ by kind: a tuning turns -1 into 255, while the part on the screen turns -5
    // into 0. A depth of 7 has no text of its own and shows as its number. The volume's default is
    // 0 although its range begins at 1.
    const Case cases[] = {
        {volume, 1, 100, 0, 64, 64, "64"},     {volume, 1, 100, 0, 300, 100, "300"},
        {tuning2, 0, 255, 0, 300, 255, "300"}, {tuning2, 0, 255, 0, -1, 255, "-1"},
        {depth, 0, 2, 0, 1, 1, "medium"},      {depth, 0, 2, 0, 7, 2, "7"},
        {time, 0, 500, 200, 12, 12, "12"},     {part, 0, 15, 3, 20, 15, "Part 21"},
        {part, 0, 15, 3, -5, 0, "Part -4"},
    };
    InstrumentMemory memory;
    for (const auto& [at, minimum, maximum, standard, written, kept, text] : cases) {
        SCOPED_TRACE(testing::Message() << at.block << ' ' << at.param << ' ' << written);
        HRESULT error = E_FAIL;
        EXPECT_EQ(memory.set(at, written), S_OK);
        EXPECT_EQ(memory.get(at), kept);
        EXPECT_EQ(memory.MAPI_getIndParamMin(at.block, at.param, at.index), minimum);
        EXPECT_EQ(memory.MAPI_getIndParamMax(at.block, at.param, at.index), maximum);
        EXPECT_EQ(memory.MAPI_getIndParamDefault(at.block, at.param, at.index, true), standard);
        EXPECT_EQ(memory.MAPI_getIndParam(at.block, at.param, at.index, true, &error), standard);
        EXPECT_EQ(error, S_OK);
        QString shown;
        memory.MAPI_getDisplayStringForValue(at.index, 0, &shown, nullptr, written, 0, at.block, at.param);
        EXPECT_EQ(shown, text);
    }
    int raw = 0;
    EXPECT_EQ(memory.MAPI_getIndParamDirectMemAPI(raw, time.block, time.param, time.index), S_OK);
    // The loop left the time at position 12; the raw value counts from 100.
    EXPECT_EQ(raw, 112);
}

// Checks that each call fails and leaves raw and text alone, which start with marks that must
// survive. error starts as S_OK, so E_FAIL can only come from the call.
void expectUnknown(InstrumentMemory& memory, const Address& at) {
    HRESULT error = S_OK;
    int raw = 7;
    QString text = "as it was";
    EXPECT_EQ(memory.MAPI_getIndParam(at.block, at.param, at.index, false, &error), 0);
    EXPECT_EQ(error, E_FAIL);
    EXPECT_EQ(memory.set(at, 1), E_FAIL);
    EXPECT_EQ(memory.MAPI_getIndParamDirectMemAPI(raw, at.block, at.param, at.index), E_FAIL);
    EXPECT_EQ(memory.MAPI_getDisplayStringForValue(at.index, 0, &text, nullptr, 1, 0, at.block, at.param),
              E_FAIL);
    EXPECT_EQ(memory.MAPI_getParamName(at.block, at.param, at.index, text), E_FAIL);
    EXPECT_EQ(memory.MAPI_getParamPath(at.block, at.param, at.index, text), E_FAIL);
    EXPECT_EQ(memory.MAPI_setStringParam(at.block, at.param, at.index, "new"), E_FAIL);
    EXPECT_EQ(raw, 7);
    EXPECT_EQ(text, "as it was");
}

TEST(Values, AreRefusedWhereThereIsNoParameter) {
    InstrumentMemory memory;
    expectUnknown(memory, unknown);
    memory.terminate();
    // After terminate() even a registered address is refused.
    expectUnknown(memory, volume);
}

TEST(Texts, KeepWhatFitsAndEveryCharacterOfTheInstrument) {
    InstrumentMemory memory;
    // The name has 8 places and keeps 7 characters, as in "Grand P". The accented text takes 8
    // bytes in UTF-8 but has 6 characters and stays whole, so the limit counts characters.
    for (const auto& [written, kept] : {std::pair{"Bass", "Bass"},
                                        {"Grand Piano", "Grand P"},
                                        {"Caf\u00e9 \u00ff", "Caf\u00e9 \u00ff"},
                                        {"", ""}}) {
        QString text;
        EXPECT_EQ(memory.MAPI_setStringParam(name.block, name.param, name.index, written), S_OK);
        EXPECT_EQ(memory.MAPI_getStringParam(name.block, name.param, name.index, text), S_OK);
        EXPECT_EQ(text, kept);
    }
    QString text;
    EXPECT_TRUE(memory.MAPI_isStringParam(name.block, name.param, name.index));
    EXPECT_FALSE(memory.MAPI_isStringParam(volume.block, volume.param, volume.index));
    EXPECT_EQ(memory.MAPI_getStringParam(volume.block, volume.param, volume.index, text), E_FAIL);
}

TEST(Names, ComeFromTheModelsUnlessTheProductHasOthers) {
    struct Case {
        Address address;
        const char *name, *path;
    };
    // A name given by the assistant replaces the model's, as with "Coarse"; the second tuning has
    // none and gives an empty text, yet counts as found. The path leaves out the parts, and is
    // empty for the editor's own value.
    const Case cases[] = {
        {volume, "volume", "Synth"},      {{1, 0, 3}, "Coarse", "Synth - tuning"},
        {tuning2, "", "Synth - tuning"},  {depth, "depth", "Synth - effect"},
        {part, "Part on the screen", ""},
    };
    InstrumentMemory memory;
    for (const auto& [at, expected, expectedPath] : cases) {
        QString name, path;
        bool found = false;
        EXPECT_EQ(memory.MAPI_getParamName(at.block, at.param, at.index, name, &found), S_OK);
        EXPECT_TRUE(found);
        EXPECT_EQ(name, expected);
        memory.MAPI_getParamPath(at.block, at.param, at.index, path);
        EXPECT_EQ(path, expectedPath);
    }
}

TEST(Records, BringBackNumbersAndTexts) {
    InstrumentMemory memory;
    memory.set(time, 12);
    memory.MAPI_setStringParam(name.block, name.param, name.index, "Bass");
    // The kind of the last field decides what a record carries: a whole number uses value, a text
    // uses variant, and 1.5 is neither, so that record is passed over and the volume stays at 50.
    TParamInfo number{time, 0, 0}, text{name, 0, ""}, other{volume, 5, 1.5};
    for (TParamInfo* info : {&number, &text, &other}) memory.getParamInfo(*info);
    EXPECT_EQ(number.value, 12);
    EXPECT_EQ(text.variant, QVariant("Bass"));

    memory.set(time, 99);
    memory.set(volume, 50);
    memory.MAPI_setStringParam(name.block, name.param, name.index, "Lead");
    for (const TParamInfo& info : {number, text, other}) memory.setParamInfo(info);
    EXPECT_EQ(memory.get(time), 12);
    EXPECT_EQ(memory.get(volume), 50);
    EXPECT_EQ(memory.model->name.getString(), "Bass");
}

// Answers whatever memory the test puts into available, null at first, and clears the caller's
// flag when it is destroyed.
class Factory final : public ModelServiceFactory {
public:
    explicit Factory(bool& alive) : m_alive(alive) { m_alive = true; }
    ~Factory() override { m_alive = false; }
    IMemAPI* createModelServiceIMemAPI() override {
        ++made;
        return available;
    }
    IMemAPI* available = nullptr;
    int made = 0;

private:
    bool& m_alive;
};

TEST(ModelServiceFactory, MakesMemoriesAndNothingElse) {
    InstrumentMemory memory;
    bool alive = false;
    // Comes with one reference; the last Release() gives it up and deletes the factory, so the
    // test does not.
    auto* factory = new Factory(alive);
    void* object = &memory;
    EXPECT_EQ(factory->QueryInterface(IID_IClassFactory, &object), E_NOINTERFACE);
    EXPECT_EQ(object, nullptr);
    EXPECT_EQ(factory->QueryInterface(IID_IMemAPI, nullptr), E_NOINTERFACE);
    EXPECT_EQ(factory->made, 0);
    EXPECT_EQ(factory->QueryInterface(IID_IMemAPI, &object), E_NOINTERFACE);
    factory->available = &memory;
    EXPECT_EQ(factory->QueryInterface(IID_IMemAPI, &object), S_OK);
    // Compared as IMemAPI, since that base may lie at another address than the memory as a whole.
    EXPECT_EQ(object, static_cast<IMemAPI*>(&memory));
    EXPECT_EQ(factory->AddRef(), 2u);
    EXPECT_EQ(factory->Release(), 1u);
    EXPECT_TRUE(alive);
    EXPECT_EQ(factory->Release(), 0u);
    EXPECT_FALSE(alive);
}

} // namespace
