// What the console keeps of the instrument's programs: images, names, categories and favourites.

#include "cma/assistant/assistant.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "console/tests/console.h"
#include "console/userswork.h"
#include "console/zentraassistant.h"
#include "contsrv/work.h"
#include "host/memapi/editorstate.h"

#include <gtest/gtest.h>

using namespace CMA;

// For each kind of image, the state is read, edited and read again. Then both images are written
// back in turn, and reading must give the very same bytes.
TEST(Programs, AnImageBringsBackWhatWasEdited) {
    Console console;
    auto& models = *console->assistant()->instrument();
    // The accessors capture nothing, so plain function pointers will do. The edits capture the
    // models and need std::function.
    struct Case {
        const char* what;
        HRESULT (*get)(ZentraIMemAPI&, QByteArray&);
        HRESULT (*set)(ZentraIMemAPI&, const QByteArray&);
        std::function<void()> edit;
    };
    const Case cases[] = {
        {"multi", [](auto& c, auto& data) { return c.getMultiCommonData(data); },
         [](auto& c, const auto& data) { return c.setMultiCommonData(data); },
         [&] {
             // The edit goes straight into the model and not through the console's set, so the
             // image has to be made from what the model holds.
             models.getMultiModel()->common.name.setString("Edited", false);
             models.getMultiModel()->reverb.param16.write(EffectParameterSpecTableInterface::Type, 3);
         }},
        {"part", [](auto& c, auto& data) { return c.getPartData(data, 15); },
         [](auto& c, const auto& data) { return c.setPartData(data, 15); },
         [&] { models.getMultiModel()->parts.getElement(15)->param8.write(MultiPartParam8::Volume, 11); }},
        {"arpeggio", [](auto& c, auto& data) { return c.getArpeggioData(data); },
         [](auto& c, const auto& data) { return c.setArpeggioData(data); },
         [&] { models.getArpeggioModel()->common.param16.write(0, 444); }},
        {"part's arpeggio", [](auto& c, auto& data) { return c.getPartArpeggioData(data, 3); },
         [](auto& c, const auto& data) { return c.setPartArpeggioData(data, 3); },
         [&] { models.getArpeggioModel()->parts.getElement(3)->param16.write(2, 1000); }},
    };
    for (const auto& [what, get, set, edit] : cases) {
        SCOPED_TRACE(what);
        QByteArray before, edited, after;
        ASSERT_EQ(get(*console, before), S_OK);
        edit();
        ASSERT_EQ(get(*console, edited), S_OK);
        // Without this, an edit that the image doesn't contain would pass all the comparisons
        // below.
        EXPECT_NE(edited, before);
        EXPECT_EQ(set(*console, before), S_OK);
        EXPECT_EQ(get(*console, after), S_OK);
        EXPECT_EQ(after, before);
        EXPECT_EQ(set(*console, edited), S_OK);
        EXPECT_EQ(get(*console, after), S_OK);
        EXPECT_EQ(after, edited);
        // An image that is one byte short must be refused as a whole. The state read afterwards is
        // still the edited one, so nothing of the short image was written.
        EXPECT_EQ(set(*console, before.chopped(1)), E_FAIL);
        EXPECT_EQ(get(*console, after), S_OK);
        EXPECT_EQ(after, edited);
    }
    QByteArray data;
    // Parts are numbered from 0 to 15, so 16 and -1 are the nearest numbers outside on either
    // side.
    EXPECT_EQ(console->getPartVoiceData(data, 16), E_FAIL);
    EXPECT_EQ(console->getPartData(data, -1), E_FAIL);
}

// A voice lacks some of the elements and parameters that there is room for; these don't count.
TEST(Programs, TheImageOfAVoiceReplacesOneOfAnotherType) {
    Console console;
    auto& models = *console->assistant()->instrument();
    auto& voice = *models.getVoiceModel(0);
    // Collects what counts of the voice that is there now. A parameter that the block's
    // specification calls invalid is entered as -1, whatever its memory holds, so leftovers of the
    // other type can't make two lists differ.
    const auto values = [&] {
        std::vector<int> values;
        const auto add = [&](auto& block) {
            for (std::uint16_t i = 0; i < block.getElementSum(); ++i)
                values.push_back(block.getSpec()->isValid(i) ? block.value(i) : -1);
        };
        add(voice.common.param8);
        add(voice.insertion.blocks.getElement(0)->param16);
        // The number of elements is asked for the present type, so the same function serves normal
        // and drum voices.
        for (std::uint16_t i = 0; i < voice.getElementSumOf(voice.getVoiceType()); ++i) {
            add(voice.elements.getElement(i)->param8);
            add(voice.elements.getElement(i)->param16);
        }
        return values;
    };
    // Writes 63, the lsb and the program into the first three parameters of the part's voice
    // selection, in that order.
    const auto select = [&](std::uint8_t lsb, std::uint8_t program) {
        auto& selection = models.getMultiModel()->parts.getElement(0)->voice;
        for (std::uint16_t i = 0; const std::uint8_t value : {std::uint8_t{63}, lsb, program})
            selection.writeAnyway(i++, value);
    };
    QByteArray normal, drum;
    select(3, 100);
    const auto ofNormal = values();
    EXPECT_EQ(console->getPartVoiceData(normal, 0), S_OK);
    select(32, 5);
    // If both selections gave a voice of the same type, the rest would not test a change of type.
    ASSERT_EQ(voice.getVoiceType(), VoiceParameterModel::DrumVoice);
    const auto ofDrum = values();
    EXPECT_EQ(console->getPartVoiceData(drum, 0), S_OK);
    // The drum voice is still there when the normal image arrives, and the other way round below,
    // so the type changes in both directions.
    EXPECT_EQ(console->setPartVoiceData(normal, 0), S_OK);
    EXPECT_EQ(values(), ofNormal);
    EXPECT_EQ(console->setPartVoiceData(drum, 0), S_OK);
    EXPECT_EQ(values(), ofDrum);
}

TEST(Programs, BanksAndCategoriesHaveNames) {
    Console console;
    int bank, msb, lsb;
    // The loop ends at the first index that is refused. As every index must come back from its own
    // pair of numbers, no two banks can share a pair.
    for (bank = 0; console->bankSelectFromBankIndex(bank, msb, lsb) == S_OK; ++bank) {
        int found = -1;
        EXPECT_EQ(console->bankIndexFromBankSelect(msb, lsb, found), S_OK);
        EXPECT_EQ(found, bank);
    }
    EXPECT_EQ(bank, 17);
    // A pair that belongs to no bank is an error, not bank 0.
    EXPECT_EQ(console->bankIndexFromBankSelect(0, 1, bank), E_FAIL);
    EXPECT_TRUE(console->isUserBank(15) && console->isUserBank(16) && !console->isUserBank(12));
    // Index 17 is one past the last bank. It may be asked about and counts as no drum bank.
    EXPECT_TRUE(console->isDrumBank(13) && !console->isDrumBank(12) && !console->isDrumBank(17));

    QString name;
    // An existing subcategory may have an empty name and still succeed. An unknown main category
    // fails, but a name to show is filled in all the same.
    EXPECT_EQ(console->getSubCategoryName(16, 2, name), S_OK);
    EXPECT_EQ(name, "");
    EXPECT_EQ(console->getSubCategoryName(18, 0, name), E_FAIL);
    EXPECT_EQ(name, "No Assign");
}

TEST(Programs, NamesInListsAreThoseOfSingleNumbers) {
    Console console;
    // The outer key is the bank and the inner one the program, the same two numbers that
    // getVoiceName takes.
    const auto voices = console->getVoiceNameList();
    EXPECT_EQ(voices.size(), 17);
    int count = 0;
    for (auto bank = voices.begin(); bank != voices.end(); ++bank) {
        for (auto voice = bank->begin(); voice != bank->end(); ++voice, ++count) {
            QString name;
            EXPECT_EQ(console->getVoiceName(bank.key(), voice.key(), name), S_OK);
            EXPECT_EQ(name, *voice);
        }
        EXPECT_TRUE(bank->first().contains(':')) << bank->first().toStdString();
    }
    // Thirteen banks of 128 voices and four of 64, 32, 1 and 16 are the 17 banks from above, 1777
    // voices in all.
    EXPECT_EQ(count, 13 * 128 + 64 + 32 + 1 + 16);

    const auto arpeggios = console->getArpeggioNameList();
    const auto waveforms = console->getWaveformNameList();
    // Waveforms count from 1. Both ends of the range are looked up one by one below, where an
    // error by one would show.
    EXPECT_EQ(waveforms[0].firstKey(), 1);
    EXPECT_EQ(waveforms[0].lastKey(), 2763);
    for (const int number : {1, 6779, 8192, 8200}) {
        QString name;
        EXPECT_EQ(console->getArpeggioName(number, name), S_OK);
        EXPECT_EQ(name, arpeggios[number]) << number;
    }
    for (const int number : {1, 2763}) {
        QString name;
        EXPECT_EQ(console->getWaveformName(0, number, name), S_OK);
        EXPECT_EQ(name, waveforms[0][number]) << number;
    }
}

TEST(Programs, MultisAreListedByTheirNumbers) {
    Console console;
    console->assistant()->setMultiName(2, "Third", false);
    console->assistant()->setMultiName(100, "Hundred and first", true);
    EXPECT_EQ(console->getMultiNameList()[2], "Third");
    EXPECT_EQ(console->getMultiNameList()[100], "Hundred and first");
    // Reloading must not lose the name that was set with true as its last argument. The other one
    // isn't asked for again.
    console->assistant()->reloadAllConfiguration();
    EXPECT_EQ(console->getMultiNameList()[100], "Hundred and first");

    // The second round finds nothing left to remove, which counts as success too.
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(console->assistant()->removeMultis());
    EXPECT_TRUE(console->getMultiNameList().isEmpty());
}

TEST(Programs, FavouritesAreKeptAndStayCleared) {
    Console console;
    constexpr std::pair<int, int> voices[] = {{0, 5}, {7, 127}, {8, 0}, {15, 31}};
    // Counts how many of the four are marked. Each question must succeed as well, so a refused
    // place can't pass for one that isn't marked.
    const auto favorites = [&] {
        int count = 0;
        for (const auto& [bank, program] : voices) {
            bool favorite = false;
            EXPECT_EQ(console->isVoiceFavorite(bank, program, favorite), S_OK);
            count += favorite;
        }
        return count;
    };
    for (const auto& [bank, program] : voices) console->setVoiceFavorite(bank, program, true);
    EXPECT_EQ(favorites(), 4);
    EXPECT_EQ(console->get(kEditFlag::kAll), 1) << "closing would not ask";
    // The marks must survive a reload once they are set, and below a reload must not revive them
    // once they are cleared.
    console->assistant()->reloadAllConfiguration();
    EXPECT_EQ(favorites(), 4);
    console->usersWork().begin(0);
    console->clearVoiceFavorites();
    EXPECT_EQ(favorites(), 0);
    EXPECT_TRUE(console->usersWork().isWithin(CSyncManager::Voice)) << "they would come back";
    console->assistant()->reloadAllConfiguration();
    EXPECT_EQ(favorites(), 0);
}

TEST(Programs, VoicesAreStoredCopiedAndRemoved) {
    Console console;
    constexpr std::pair<int, int> places[] = {{8, 127}, {11, 0}, {16, 3}};
    QByteArray preset, found;
    QString name;
    EXPECT_EQ(console->getContentData(preset, 3, 17), S_OK);
    EXPECT_FALSE(preset.isEmpty());
    for (const auto& [bank, program] : places) {
        SCOPED_TRACE(bank);
        // The name is given apart from the image. The same call with an empty name and no data
        // empties the place again.
        EXPECT_EQ(console->setContentData("16:Copied", preset, bank, program), S_OK);
        EXPECT_EQ(console->getContentData(found, bank, program), S_OK);
        EXPECT_EQ(found, preset);
        EXPECT_EQ(console->getVoiceName(bank, program, name), S_OK);
        EXPECT_EQ(name, "16:Copied");
        EXPECT_EQ(console->setContentData("", {}, bank, program), S_OK);
        // Reading an empty place succeeds and gives no data, so callers have to look at the data
        // and not at the result.
        EXPECT_EQ(console->getContentData(found, bank, program), S_OK);
        EXPECT_TRUE(found.isEmpty());
    }
    EXPECT_EQ(console->setContentData("16:Copied", preset, 3, 17), E_FAIL) << "a preset stays as it is";

    const auto cutoff = kVoiceElementParam8::kFilterCutoffFrequency.at(5);
    // The value 77 marks the edited voice of part 5, so that the following steps can tell it from
    // any other.
    console->set(cutoff, 77);
    EXPECT_EQ(console->selectPartVoice(5, 15, 3), E_FAIL) << "it is no drum voice";
    EXPECT_EQ(console->get(cutoff), 77);
    // This stores the edited voice in bank 9 as program 40 and selects it there. The value
    // therefore stays, where a mere choice would replace it.
    EXPECT_EQ(console->selectPartVoice(5, 9, 40), S_OK);
    EXPECT_EQ(console->get(cutoff), 77);
    // Another voice must bring another value first. Only then does the return of 77 show that it
    // was really stored in bank 9, whose numbers are 63 and 9.
    console->sendPartVoiceSelect(5, 63, 0, 0, true, false);
    EXPECT_NE(console->get(cutoff), 77);
    console->sendPartVoiceSelect(5, 63, 9, 40, true, false);
    EXPECT_EQ(console->get(cutoff), 77);
}

TEST(Programs, VoicesOfAMultiFindPlacesBesideThoseOfAllOthers) {
    using ContSrv::ContType_Multi;
    Console console;
    auto& work = *console->assistant()->work();
    std::uint32_t others = 0, used = 0, capacity = 0;
    // Fills all sixteen places of every multi but the first, so others ends as 16 times the number
    // of multis less one. Giving a name is enough to occupy a place.
    for (std::uint32_t multi = 1; multi < work.getCapacities().multis; ++multi)
        for (std::uint32_t part = 0; part < 16; ++part, ++others)
            work.setContentName(ContSrv::ContType_Voice,
                                work.getMixingVoiceNumber(ContType_Multi, multi, part), "Other", false);
    QByteArray preset, found;
    console->getContentData(preset, 3, 17);
    // Fifteen of the sixteen places are filled directly. The last one is taken by storing the
    // voice of part 5, so both ways have to find room.
    for (int program = 0; program < 15; ++program)
        EXPECT_EQ(console->setContentData("16:Copied", preset, 16, program), S_OK);
    EXPECT_EQ(console->selectPartVoice(5, 16, 15), S_OK);
    // The neighbour of the place that was filled last must still hold its own voice.
    console->getContentData(found, 16, 14);
    EXPECT_EQ(found, preset);

    QByteArray document;
    Console another;
    // The count is made in a second console, so it covers what a document really carries and not
    // just what the first console holds.
    EXPECT_TRUE(console->saveDocumentData(document) && another->loadDocumentData(document));
    another->assistant()->work()->getMixingVoiceSum(ContType_Multi, ContSrv::ContentNumber_All, used,
                                                    capacity);
    // The 16 are the fifteen voices set directly and the one stored from part 5.
    EXPECT_EQ(used, others + 16);
}

TEST(Programs, ARenamedVoiceDiffersOnlyInItsName) {
    Console console;
    QByteArray preset, before, after;
    QString name;
    console->getContentData(preset, 3, 17);
    EXPECT_TRUE(console->isVoice(preset, false));
    // One place is in a bank of stored voices, the other in the bank of the multi's own voices.
    for (const auto& [bank, program] : {std::pair(8, 5), std::pair(16, 2)}) {
        SCOPED_TRACE(bank);
        console->setContentData("16:Before", preset, bank, program);
        // The first renaming gives both images the same treatment. The two names are equally long,
        // so replacing one by the other in the bytes must give the second image exactly.
        EXPECT_EQ(console->renameVoice(bank, program, "Before"), S_OK);
        console->getContentData(before, bank, program);
        EXPECT_EQ(console->renameVoice(bank, program, "Behind"), S_OK);
        console->getContentData(after, bank, program);
        EXPECT_EQ(before.replace("Before", "Behind"), after);
        EXPECT_TRUE(console->isVoice(after, false));
        EXPECT_FALSE(console->isVoice(after, true)) << "it is no drum voice";
        EXPECT_FALSE(console->isVoice(after.chopped(200), false));
        EXPECT_EQ(console->getVoiceName(bank, program, name), S_OK);
        // The given name had no prefix, yet the one read back has a colon before it: renaming
        // leaves what stands in front.
        EXPECT_TRUE(name.endsWith(":Behind")) << name.toStdString();
    }
    EXPECT_EQ(console->renameVoice(3, 17, "Preset"), E_FAIL);
}

TEST(Programs, InitialisingReplacesOnlyWhatIsSelected) {
    Console console;
    console->set(kEditorState::kMode, EditorMode::Multi);
    const auto pan = kVoiceElementParam8::kPan;
    const auto mono = kMultiPartParam8::kPartMode.at(2), time = kMultiPartParam8::kPortamentoTime.at(2);
    console->set(mono, 0);
    console->set(time, 100);
    for (const int element : {0, 1}) console->set(pan.of(element).at(2), 100);
    // The last argument has a bit for each element. 0b10 picks element 1 alone, whose pan returns
    // to 64 while that of element 0 stays at 100.
    EXPECT_EQ(console->initializePartVoice(2, false, false, false, 0b10), S_OK);
    EXPECT_EQ(console->get(pan.of(0).at(2)), 100);
    EXPECT_EQ(console->get(pan.of(1).at(2)), 64);
    EXPECT_EQ(console->get(mono), 0);
    EXPECT_EQ(console->get(time), 100);
    // Now no element is chosen, but the third switch is on. The part's mode and portamento time,
    // which the call before left alone, go to 1 and 64.
    EXPECT_EQ(console->initializePartVoice(2, false, false, true, 0), S_OK);
    EXPECT_EQ(console->get(mono), 1) << "the part follows a new voice";
    EXPECT_EQ(console->get(time), 64);

    const auto volume = kMultiPartParam8::kVolume;
    // The default is asked for and not written down here, so the test holds for whatever default
    // the table has for part 3.
    const int initial = console->MAPI_getIndParamDefault(volume.block, volume.param, 3);
    for (const int part : {3, 4}) console->set(volume.at(part), 9);
    // The parts are chosen by bits as well: 1 << 3 is part 3, and part 4 keeps its 9.
    EXPECT_EQ(console->initializeMixing(false, false, false, 1 << 3, 0, false, 0), S_OK);
    EXPECT_EQ(console->get(volume.at(3)), initial);
    EXPECT_EQ(console->get(volume.at(4)), 9);

    // The last two arguments take template 5 instead. The name in the multi may be padded, so it
    // is trimmed before it is compared with the end of the template's name.
    EXPECT_EQ(console->initializeMixing(false, false, false, 0, 0, true, 5), S_OK);
    QString name;
    console->MAPI_getStringParam(kMultiCommonName::kName.block, kMultiCommonName::kName.param, 0, name);
    EXPECT_TRUE(console->getTemplateNameList()[5].endsWith(name.trimmed())) << qPrintable(name);
    EXPECT_EQ(console->initializePartVoice(16, true, true, true, 0), E_FAIL);
}

// The knobs that come with a program have the number of the volume, as a foot controller has.
TEST(Programs, ChoosingOneTurnsNoKnob) {
    Console console;
    // Takes the volume of the part and that of its voice for all parts, as either could be the one
    // that a knob moves.
    const auto volumes = [&] {
        std::vector<int> values;
        for (int part = 0; part < ZentraIMemAPI::partCount; ++part) {
            values.push_back(console->get(kMultiPartParam8::kVolume.at(part)));
            values.push_back(console->get(kVoiceCommonParam8::kVolume.at(part)));
        }
        return values;
    };
    const auto assign = [&](int number) {
        for (const auto& controller : {kSystemParam8::kFc1ControlNumber, kSystemParam8::kAssign1ControlNumber,
                                       kSystemParam8::kAssign2ControlNumber})
            console->set(controller, number);
    };
    // Both images are taken from part 2 before anything is changed. The choices write them to
    // other parts.
    QByteArray voice, multi, part;
    console->getPartVoiceData(voice, 2);
    console->getPartData(part, 2);
    // The image of the multi is still empty here. The choice captures it by reference and so uses
    // the one that is read anew in each mode.
    const std::pair<const char*, std::function<void()>> choices[] = {
        {"voice", [&] { console->sendPartVoiceSelect(0, 63, 3, 17, true, false); }},
        {"multi", [&] { console->assistant()->selectCurrentMulti(5); }},
        {"image of a voice", [&] { console->setPartVoiceData(voice, 0); }},
        {"image of a part", [&] { console->setPartData(part, 3); }},
        {"image of a multi", [&] { console->setMultiCommonData(multi); }},
        {"initial voice", [&] { console->initializePartVoice(0, true, true, true, 0xFF); }},
    };
    for (const int mode : {EditorMode::Multi, EditorMode::Voice}) {
        console->set(kEditorState::kMode, mode);
        ASSERT_TRUE(console->switchEditorMode(mode));
        console->getMultiCommonData(multi);
        // The knob belongs to the multi's part in one mode and to the voice in the other.
        const auto turned = mode == EditorMode::Multi ? kMultiPartParam8::kAssignableKnob1Value
                                                      : kVoiceCommonParam8::kAssignableKnob1Value;
        // Gives both runs the same start. Parts 0 and 3 are those that the choices write to. The
        // knob stands at 21 and the volume at 99, so a knob that took effect would show.
        const auto begin = [&](int number) {
            assign(number);
            for (const int part : {0, 3}) {
                console->set(turned.at(part), 21);
                console->set(kMultiPartParam8::kVolume.at(part), 99);
            }
        };
        for (const auto& [what, choose] : choices) {
            SCOPED_TRACE(testing::Message() << what << " in mode " << mode);
            // The first run has the controllers on number 0 and tells what the choice itself does
            // to the volumes. The second has them on 7 and must end the same.
            begin(0);
            choose();
            const auto expected = volumes();
            begin(7);
            choose();
            EXPECT_EQ(volumes(), expected);
        }
        // The counterproof: number 7 is still assigned, and a knob that is really turned does set
        // the volume. Without it, the comparisons above could pass because the knobs are not
        // connected at all.
        console->set(turned, 22);
        EXPECT_EQ(
            console->get(mode == EditorMode::Multi ? kMultiPartParam8::kVolume : kVoiceCommonParam8::kVolume),
            22);
    }
}
