/*
 * Checks how a console turns parameter names into block, param and index addresses, and what
 * depends on those addresses: display texts, paths, widget bindings, effect type announcements,
 * arpeggio voices and edit flags. Some tests run a table of cases through one loop, while others
 * go step by step, with each step building on the state the last one left. Proxies get their name
 * first and their part or element second, and from then on values pass both ways between them and
 * the console. The moc include at the end has to stay below the QObject class declared here.
 */
#include "console/tests/console.h"
#include "factory/factorycontent.h"
#include "host/memapi/csimplenotifier.h"
#include "host/memapi/editorstate.h"
#include "widgets/cbgframe.h"
#include "widgets/cnameeditor.h"
#include "widgets/cpopupdial.h"
#include "widgets/forms/allforms.h"
#include "widgets/forms/ui_partcommongeneral.h"

#include <gtest/gtest.h>

namespace {

// GoogleTest builds a new fixture object for each test, so every test starts with its own Console
// and must set up whatever state it relies on.
class Parameters : public testing::Test {
protected:
    // The address of "FEkVoiceCommon/kName" and the like for a part and an element.
    IMemAPI::TSingleBaseAddress find(const char* name, int part = 0, int element = -1) {
        // The notifier lives only for this call. It serves to run the same name and part
        // resolution that bound widgets use, and its address is returned by value.
        CSimpleNotifier notifier(nullptr, nullptr);
        notifier.setNamedAddress(name);
        console->assignProxyPartElement(&notifier, part, element);
        // A name that doesn't resolve gives a default address, which the table below expects to
        // equal {-1, -1, -1}.
        return notifier.isBound() ? notifier.binding.address : IMemAPI::TSingleBaseAddress();
    }
    // The index goes first and block and param last. Any result but S_OK becomes "none", so an
    // accepted value with an empty text stays distinct from a refused one.
    QString text(const IMemAPI::TSingleBaseAddress& at, int value) {
        QString text;
        const HRESULT result =
            console->MAPI_getDisplayStringForValue(at.index, 0, &text, nullptr, value, 0, at.block, at.param);
        return result == S_OK ? text : "none";
    }

    Console console;
};

// Expected addresses read block, param, index. With "FE" the part becomes the index, with "FD" the
// element moves the block, and with "FC" both happen: part 3 and element 72 give block 139 and
// index 3. "FE07" has its element in the name and takes just the part from the caller. "FE73"
// doesn't resolve, though element 72 does.
TEST_F(Parameters, AreFoundByNumberAndName) {
    const struct {
        const char* name;
        int part, element;
        ParameterAddress expected;
    } cases[] = {
        {"00kSystemParam8/kDeviceNumber", 0, -1, {1, 19, 0}},
        {"0002kSystemQuickSetupParam8/kMidiSync", 0, -1, {10, 2, 0}},
        {"FDkSystemMicroTuningParam8/kKeyB", 0, 7, {34, 12, 0}},
        {"FEkVoiceCommonParam8/kNumberOfElement", 15, -1, {62, 19, 15}},
        {"FCkVoiceElementParam8/kReciveNoteOff", 3, 72, {139, 4, 3}},
        {"FE07kVoiceElementParam16/kWaveNumber", 3, -1, {147, 1, 3}},
        {"FDkMultiInsertionBlockParam16/kParameter16", 0, 1, {44, 21, 0}},
        {"00kEditorState/kSelectElement", 0, -1, {220, 10, 0}},
        {"FE73kVoiceElementParam8/kPan", 0, -1, {-1, -1, -1}},
    };
    for (const auto& [name, part, element, expected] : cases)
        EXPECT_TRUE(find(name, part, element) == expected) << name;
}

// Collects the addresses of each control together with those its own settings carry, joined by
// ';', and expects the console to parse every one. A control without an address of its own leaves
// a leading ';', which SkipEmptyParts drops.
TEST_F(Parameters, OfAllFormsAreThere) {
    for (const Forms::Form* form : Forms::all) {
        for (const Forms::Control& control : form->controls) {
            QString addresses = control.address.list;
            for (const Forms::Setting& setting : control.own.all())
                if (const auto* own = std::get_if<Forms::Address>(&setting.value))
                    addresses = addresses + ';' + own->list;
            // Some are told their effect, or their element, when they are made.
            const bool isElement = std::string_view(form->name) == "ElementAllParam";
            // The placeholder is filled in before the split, so it is replaced in each address of
            // the list. Addresses without it pass unchanged.
            addresses.replace("%1", isElement ? "FE00kVoiceElementParam8" : "00kMultiChorusParam16");
            for (const QString& address : addresses.split(';', Qt::SkipEmptyParts)) {
                IMemAPI::TCompleteAddress parsed;
                EXPECT_EQ(console->MAPI_parse(parsed, address), S_OK) << qPrintable(address);
            }
        }
    }
}

// Many texts depend on other parameters, so these are set before the table runs. The 64 in
// kFsAssign turns up in "FootSw(064)", the 0 in kRbControlNumber in "Ribbon(off)", and the effect
// type of part 2 decides which destinations have a name.
TEST_F(Parameters, ReadAsOnTheInstrument) {
    console->set(kVoiceInsertionBlockParam16::kTypeIndex.at(2), 1); // insertion effect A: "Marden Hall"
    console->set(kVoiceCommon::kType.at(3), 1);                     // a drum voice
    console->set(kSystemParam8::kFsAssign, 64);
    console->set(kSystemParam8::kRbControlNumber, 0);
    console->set(kMultiInsertionBlockParam16::kTypeIndex, 32); // a compressor
    console->set(kMultiPartVoice::kBankSelectMsb.at(3), 63);

    // Master tune counts tenths around 1024: 1020 gives (1020 - 1024) / 10 = -0.4 and 2047 gives
    // +102.3. Several pairs probe the end of a range, as with effect type 54, which has a name,
    // and 55, which is refused. The same effect parameter is destination 4 of a controller set but
    // 3 of an LFO box. Element 73 is accepted with an empty text.
    const struct {
        ParameterAddress at;
        int value;
        const char* text;
    } cases[] = {
        {kSystemParam16::kMasterTune, 1024, "+0.0"},
        {kSystemParam16::kMasterTune, 1020, "-0.4"},
        {kSystemParam16::kMasterTune, 2047, "+102.3"},
        {kMultiPartVoice::kProgramNumber.at(5), 0, "001"},
        {kMultiPartParam8::kReceiveChannel.at(5), 16, "off"},
        {kMultiPartParam8::kOutputSelect.at(5), 0, "L&R"},
        {kMultiPartParam8::kOutputSelect.at(5), 4, "L&R(dr)"},
        {kVoiceCommonParam8::kVoiceCategory1Main, 17, "No Assign"},
        {kVoiceCommonParam8::kVoiceCategory1Main, 18, "none"},
        // The list of sources leaves "AfterTch" out.
        {kVoiceCommonParam8::kControllerSet1Source.at(2), 1, "ModWheel"},
        {kVoiceCommonParam8::kControllerSet1Source.at(2), 2, "FootCtrl(11)"},
        {kVoiceCommonParam8::kControllerSet1Source.at(2), 3, "FootSw(064)"},
        {kVoiceCommonParam8::kControllerSet6Source.at(2), 4, "Ribbon(off)"},
        {kVoiceCommonParam8::kControllerSet6Source.at(2), 5, "Breath(02)"},
        {kVoiceCommonParam8::kControllerSet1Destination.at(2), 0, "off"},
        {kVoiceCommonParam8::kControllerSet1Destination.at(2), 3, "InsA --- (prm 3)"},
        {kVoiceCommonParam8::kControllerSet1Destination.at(2), 4, "InsA HPF Cutoff"},
        {kVoiceCommonParam8::kControllerSet1Destination.at(2), 64, "Voco --- (prm 32)"},
        {kVoiceCommonParam8::kControllerSet1Destination.at(3), 33, "volume"},
        {kVoiceCommonParam8::kLfoBox3Destination.at(2), 3, "InsA HPF Cutoff"},
        {kVoiceCommonParam8::kLfoPhase.at(2), 1, "90ﬁ"},
        {kVoiceElementParam8::kCommonLfoPhaseOffset.of(7).at(2), 1, "90ﬁ"},
        {kVoiceInsertionParam8::kConnectType.at(2), 1, "ins A º B"},
        {kArpeggioPartParam8::kQuantizeValue.at(2), 6, "Éá320"},
        {kMultiInsertionBlockParam16::kParameter1, 0, "-†dB"},
        {kVoiceInsertionBlockParam16::kTypeIndex.of(1), 54, "Noise Gate+Comp+Eq"},
        {kVoiceInsertionBlockParam16::kTypeIndex.of(1), 55, "none"},
        {kEditorState::kSelectElement, 12, "C  1"},
        {kEditorState::kSelectElement, 73, ""},
        {kEditorState::kMicroTuningNumber, 7, "8"},
    };
    for (const auto& [at, value, expected] : cases)
        EXPECT_EQ(text(at, value), expected) << at.block << '/' << at.param << " value " << value;
}

// Indexes count from 0 but paths from 1, so index 5 reads "Part6" and element 7 reads "Element8".
// The audio input part shows a name in place of a number.
TEST_F(Parameters, AreNamedWithTheirPath) {
    const struct {
        ParameterAddress at;
        const char* path;
        const char* name;
    } cases[] = {
        {kSystemParam8::kMasterVolume, "Global", "Master Volume"},
        {kMultiPartEqParam8::kEqLowGain.at(5), "Multi - Part6 - EQ", "EQ Low Gain"},
        {kMultiAudioInputPartParam8::kPan.at(1), "Multi - Tessnet", "Pan"},
        {kArpeggioPartParam8::kHold.at(15), "Arpeggio - Part16", "Hold"},
        {kVoiceCommon::kName.at(2), "Part3", "Voice Name"},
        {kVoiceElementParam8::kPan.of(7).at(2), "Part3 - Element8", "Pan"},
    };
    for (const auto& [at, expectedPath, expectedName] : cases) {
        QString path, name;
        // Here the order is block, param, index, unlike the display string call in text(), which
        // starts with the index.
        console->MAPI_getParamPath(at.block, at.param, at.index, path);
        console->MAPI_getParamName(at.block, at.param, at.index, name);
        EXPECT_EQ(path, expectedPath);
        EXPECT_EQ(name, expectedName);
    }
}

// Binds a whole form through its top widget: assignProxyPart on the screen reaches the name edit
// and the dial inside it, so setupUi must have created them first.
TEST_F(Parameters, FollowTheFormThatShowsThem) {
    CBgFrame screen;
    Ui::PartCommonGeneral ui;
    ui.setupUi(&screen);
    console->MAPI_setStringParam(kVoiceCommon::block, kVoiceCommon::kName.param, 5, "Grand");
    console->assignProxyPart(&screen, 5);
    EXPECT_EQ(ui.voiceNameEdit->text(), "Grand");
    ui.noteShift->setValue(70);
    EXPECT_EQ(console->get(kMultiPartParam8::kNoteShift.at(5)), 70);

    // The form still shows part 5 here, so the 58 can reach the dial only through the switch to
    // part 6 that follows.
    console->set(kMultiPartParam8::kNoteShift.at(6), 58);
    console->assignProxyPart(&screen, 6);
    EXPECT_EQ(ui.noteShift->value(), 58);
    // Part -1 doesn't unbind. The dial keeps writing to part 6 and keeps following it, which the
    // next lines check in both directions.
    console->assignProxyPart(&screen, -1);
    ui.noteShift->setValue(60);
    EXPECT_EQ(console->get(kMultiPartParam8::kNoteShift.at(6)), 60) << "it stays where it was";
    console->set(kMultiPartParam8::kNoteShift.at(6), 66);
    EXPECT_EQ(ui.noteShift->value(), 66);
}

// Element blocks follow one another: element 3 gives 70 here and element 72 gave 139 above, both
// 67 plus the element. Assigning a part alone changes the index to 4 and leaves the block at 70.
TEST_F(Parameters, OfElementsKeepTheirElement) {
    CSimpleNotifier pan(nullptr, nullptr);
    pan.setNamedAddress("FCkVoiceElementParam8/kPan");
    console->assignProxyPartElement(&pan, 2, 3);
    EXPECT_EQ(pan.binding.address.block, 70);
    console->assignProxyPart(&pan, 4);
    EXPECT_EQ(pan.binding.address.block, 70);
    EXPECT_EQ(pan.binding.address.index, 4);
    // A new name discards the remembered element. Had element 3 been kept, the block would be 27 +
    // 3 = 30 instead of 27.
    pan.setNamedAddress("FDkSystemMicroTuningParam8/kKeyA");
    console->assignProxyPart(&pan, 0);
    EXPECT_EQ(pan.binding.address.block, 27) << "what it was before doesn't count under another name";
    // A rebind that fails reports E_FAIL and leaves the block as it was.
    EXPECT_EQ(console->rebindProxy(&pan, 1, -1, -2), E_FAIL);
    EXPECT_EQ(pan.binding.address.block, 27);
}

TEST_F(Parameters, OfTheMultiStandForASingleVoiceInVoiceMode) {
    CSimpleNotifier ofMulti(nullptr, nullptr), ofVoice(nullptr, nullptr), midiOut(nullptr, nullptr);
    ofMulti.setNamedAddress("FEkMultiPartParam8/kVolume");
    ofVoice.setNamedAddress("FEkVoiceCommonParam8/kVolume");
    midiOut.setNamedAddress("FEkArpeggioPartParam8/kMidiOutChannel");
    for (CSimpleNotifier* notifier : {&ofMulti, &ofVoice, &midiOut}) console->assignProxyPart(notifier, 0);
    // Read before the mode changes, because it is compared again after the return to multi mode.
    const int volumeInMulti = ofMulti.value();

    // An ASSERT ends the test at once, since the checks below mean nothing if the mode didn't
    // change.
    ASSERT_TRUE(console->switchEditorMode(EditorMode::Voice));
    ofMulti.setValue(12);
    EXPECT_EQ(ofVoice.value(), 12);
    EXPECT_EQ(ofMulti.value(), 12);
    // The system has one MIDI channel for what all parts have one of their own for in a multi.
    console->set(kArpeggioPartParam8::kMidiOutChannel.at(15), 7);
    EXPECT_EQ(midiOut.value(), 7);

    ASSERT_TRUE(console->switchEditorMode(EditorMode::Multi));
    EXPECT_EQ(ofMulti.getValue(), volumeInMulti);
    EXPECT_NE(ofVoice.getValue(), 12) << "the first part has its own voice again";
}

// Counts how often the console calls its slot. Registration finds the slot by its text signature
// through SLOT(), so a renamed slot would still compile there but no longer connect.
class Screen : public QObject {
    Q_OBJECT
public:
    int changes = 0;
public slots:
    void beforeTypeChange() { ++changes; }
};

// Two notifiers on elements 0 and 1 of the same part register the same receiver. Removing one
// registration must leave the other working, and a change to the unregistered one must not reach
// the receiver.
TEST_F(Parameters, OfEffectsAreAnnouncedBeforeTheirTypeChanges) {
    Screen screen;
    CSimpleNotifier type(nullptr, nullptr), other(nullptr, nullptr);
    for (CSimpleNotifier* notifier : {&type, &other}) {
        notifier->setNamedAddress("FCkVoiceInsertionBlockParam16/kTypeIndex");
        console->assignProxyPartElement(notifier, 1, notifier == &other ? 1 : 0);
        console->registerTypeChangeReceiver(notifier, &screen, SLOT(beforeTypeChange()));
    }
    console->unregisterTypeChangeReceiver(&other);
    other.setValue(4);
    EXPECT_EQ(screen.changes, 0);
    type.setValue(4);
    // Requires at least one call, without fixing how many a single type change makes.
    EXPECT_GT(screen.changes, 0);
    EXPECT_EQ(type.value(), 4);
    EXPECT_EQ(console->effectTypeFromPosition(65, 3, 1, 4), 2) << "a delay";
    EXPECT_EQ(console->effectTypeFromPosition(65, 6, 1, 4), 0) << "no effect type";

    // The first removal succeeds and the second fails, as nothing is registered for this notifier
    // any more.
    EXPECT_EQ(console->unregisterTypeChangeReceiver(&type), S_OK);
    EXPECT_EQ(console->unregisterTypeChangeReceiver(&type), E_FAIL);
    screen.changes = 0;
    type.setValue(17);
    EXPECT_EQ(screen.changes, 0);
}

TEST_F(Parameters, OfArpeggiosBringTheirVoice) {
    constexpr int part = 3, arpeggio = 5000;
    // Packs bank MSB, LSB and program into one number, the form voiceOfArpeggio is compared in.
    // For example, 63, 2 and 5 give 0x3F0205. It reads the console anew at each call.
    const auto voice = [&] {
        return console->get(kMultiPartVoice::kBankSelectMsb.at(part)) << 16 |
               console->get(kMultiPartVoice::kBankSelectLsb.at(part)) << 8 |
               console->get(kMultiPartVoice::kProgramNumber.at(part));
    };
    const int expected = static_cast<int>(Factory::voiceOfArpeggio(arpeggio));
    // If the part already had this voice, the later checks would pass without anything being
    // brought.
    ASSERT_NE(voice(), expected);
    console->set(kArpeggioPartParam16::kAssignTypeSf3.at(part), arpeggio);
    console->set(kArpeggioCommonParam8::kIndex, 2);
    EXPECT_NE(voice(), expected) << "the part doesn't want it";
    console->set(kMultiPartParam8::kArpTypeToVoiceSwitch.at(part), 1);
    // The index is already 2, so it goes to 1 and back to make selecting the third arpeggio a
    // change again now that the switch is on.
    console->set(kArpeggioCommonParam8::kIndex, 1);
    console->set(kArpeggioCommonParam8::kIndex, 2);
    EXPECT_EQ(voice(), expected);
    // The third slot is still selected, so assigning another arpeggio to it brings that voice
    // without the index being touched.
    console->set(kArpeggioPartParam16::kAssignTypeSf3.at(part), 1);
    const int brought = voice();
    EXPECT_EQ(brought, static_cast<int>(Factory::voiceOfArpeggio(1)));

    // With program changes refused, the new arpeggio is assigned but the voice brought before
    // stays.
    console->set(kMultiPartParam8::kReceiveProgramChange.at(part), 0);
    console->set(kArpeggioPartParam16::kAssignTypeSf3.at(part), arpeggio);
    EXPECT_EQ(voice(), brought);
    console->set(kMultiPartParam8::kReceiveProgramChange.at(part), 1);

    // A single voice has its arpeggios, and not the other way round.
    ASSERT_TRUE(console->switchEditorMode(EditorMode::Voice));
    // Serves as a mark on the edited voice: loading another voice would be expected to overwrite
    // the 77.
    const auto cutoff = kVoiceElementParam8::kFilterCutoffFrequency;
    console->set(cutoff, 77);
    console->set(kArpeggioCommonParam8::kIndex, 1);
    console->set(kArpeggioCommonParam8::kIndex, 2);
    EXPECT_EQ(console->get(cutoff), 77);
}

// Changes one parameter at a time and collects the four edit flags as bits. The reverb return
// gives All | Multi = 5 in multi mode and All | Voice = 9 in voice mode. Parameters with 0 must
// leave all four flags clear.
TEST_F(Parameters, MarkAsEditedWhatTheyBelongTo) {
    enum Flag { All = 1, Global = 2, Multi = 4, Voice = 8 };
    // The order must match the enum, because the flag at position i becomes bit i.
    const ParameterAddress flags[] = {kEditFlag::kAll, kEditFlag::kGlobal, kEditFlag::kMulti,
                                      kEditFlag::kVoice.at(0)};
    const struct {
        ParameterAddress at;
        int inMultiMode, inVoiceMode;
    } cases[] = {
        {kSystemParam8::kMasterVolume, All | Global, All | Global},
        {kSystemParam8::kLocalSwitch, 0, 0},
        {kSystemParam8::kFsAssign, All | Global, All | Global},
        {kEfBypassSwitchParam8::kReverb, All, All},
        {kPartSoloParam8::kCurrentSelectPart, 0, 0},
        {kSystemMicroTuningParam8::kKeyC.of(7), All | Global, All | Global},
        {kMultiReverbParam8::kReturn, All | Multi, All | Voice},
        {kMultiMasterEqParam8::kEqGain1, All | Multi, All | Global},
        {kMultiPartParam8::kVolume, All | Multi, All | Voice},
        {kArpeggioPartParam8::kHold, All | Multi, All | Voice},
        {kArpeggioPartParam8::kMidiOutChannel, All | Multi, All | Global},
        {kVoiceElementParam8::kPan.of(7), All | Voice, All | Voice},
    };
    for (const int mode : {EditorMode::Multi, EditorMode::Voice}) {
        console->switchEditorMode(mode);
        for (const auto& [at, inMultiMode, inVoiceMode] : cases) {
            // Clears what the previous case, or the mode switch, has marked, so the result belongs
            // to this change alone.
            for (const ParameterAddress& flag : flags) console->set(flag, 0);
            const int maximum = console->MAPI_getIndParamMax(at.block, at.param, at.index);
            // Picks a value that surely differs from the current one. With a maximum of 127, 100
            // becomes 127 and 127 becomes 126. This matters in the second mode, where parameters
            // may still be at the maximum from the first.
            console->set(at, console->get(at) == maximum ? maximum - 1 : maximum);
            int edited = 0;
            for (int i = 0; i < 4; ++i) edited |= console->get(flags[i]) << i;
            EXPECT_EQ(edited, mode == EditorMode::Multi ? inMultiMode : inVoiceMode)
                << at.block << '/' << at.param << " in mode " << mode;
        }
    }
}

} // namespace

#include "parameters_test.moc"
