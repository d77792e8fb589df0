/*
 * Registers the factory content under a root and reads it back through the jobs of the editor. The
 * tests compare catalogues with the programs behind them, follow the numbers that arpeggios and
 * templates hold to voices that exist, and check that registering the user area again restores a
 * voice that was overwritten.
 */
#include "cma/jobs/storedcontent.h"
#include "cma/jobs/transfers.h"
#include "cma/jobtools/contentdata.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"
#include "factory/factorycontent.h"

#include <gmock/gmock.h>

#include <set>

namespace Factory {

namespace {

using ContSrv::ContentNumber_Void;

class FactoryContent : public testing::Test {
protected:
    static std::string enter(const std::string& root) {
        registerPresets(root);
        registerUserArea(root);
        return root;
    }

    std::vector<ContSrv::_ContentInfo> catalogue(ContSrv::_ContType type) {
        std::vector<ContSrv::_ContentInfo> list;
        work.getContentInfoList(type, list);
        return list;
    }

    // The argument is worked out first, so the content is registered before the back end starts on
    // it. The two references below point into the back end and must stay declared after it.
    CMA::BackEnd backEnd{enter("/FactoryTest")};
    CMA::JobTools& tools = *backEnd.assistant->getJobTools();
    ContSrv::Work& work = *backEnd.assistant->getWork();
};

} // namespace

TEST_F(FactoryContent, EveryVoiceIsWhatTheCatalogueSays) {
    const auto models = tools.createTemporaryModel();
    std::set<std::string> names;
    std::set<std::vector<std::uint8_t>> sounds;
    std::size_t stored = 0;
    // The catalogue is in the order of the numbers, so its last record has the highest one.
    const auto lastWaveform = catalogue(ContSrv::ContType_PresetWaveform).back().contentNumber;
    for (const auto& info : catalogue(ContSrv::ContType_Voice)) {
        if (info.contentName.ends_with(":Initialized Voice")) continue; // the user's last bank is free
        SCOPED_TRACE(info.contentName + " " + std::to_string(info.contentNumber));
        ++stored;
        ContSrv::Data content;
        ASSERT_TRUE(CMA::readContent(tools, ContSrv::ContType_Voice, info.contentNumber, content));
        ASSERT_EQ(CMA::Content::readVoice(*models, content, 0), CMA::JOB::Result_Success);
        auto& voice = models->getVoiceModel(0)->common;
        // Built as makeRecord builds it, the main category times 16 plus the sub-category, so that
        // it can be compared with the number in front of the catalogue's name.
        const auto category = voice.param8.value(CMA::VoiceCommonParam8::VoiceCategory1Main) * 16 +
                              voice.param8.value(CMA::VoiceCommonParam8::VoiceCategory1Sub);
        const auto name = voice.name.getString();
        EXPECT_EQ(info.contentName, std::to_string(category) + ':' + name);
        EXPECT_TRUE(names.insert(name).second);
        // The name of a preset voice is also its file name in the archive, and a colon parts the
        // category from the name, so these characters must not occur.
        EXPECT_EQ(name.find_first_of("/*:"), name.npos);
        auto& elements = models->getVoiceModel(0)->elements;
        // An element with a number above the last waveform would refer to nothing. Number 0
        // passes, as the record for no waveform.
        for (std::uint16_t i = 0; i < elements.getElementSum(); ++i)
            EXPECT_LE(elements.getElement(i)->param16.value(0), lastWaveform) << i;
        auto& element = elements.getElement(0)->param8;
        const auto* memory = static_cast<const std::uint8_t*>(element.getMemory(0));
        // Only the 8-bit parameters of the first element are compared. This is enough to notice
        // dice that throw the same for many voices.
        sounds.emplace(memory, memory + element.getElementSum());
    }
    // The presets are 8 banks of 128, 64 drum voices, 129 General MIDI voices and 2 for templates,
    // 1219 in sum. The user has 3 banks of 128 and 32 drum voices, 416 in sum.
    EXPECT_EQ(stored, 1219u + 416u);
    // Some voices may sound alike: of 1635, more than 1471 must differ.
    EXPECT_GT(sounds.size(), stored * 9 / 10);
}

TEST_F(FactoryContent, EveryArpeggioHasAVoiceThatCanBeSelected) {
    const auto arpeggios = catalogue(ContSrv::ContType_PresetArpeggio);
    ASSERT_EQ(arpeggios.size(), 6779u);
    // Arpeggios count from 1. The pairs try both ends of the list and the first number beyond
    // each, which must give no voice, and a place where the voice changes, between 8 and 9.
    const std::pair<std::uint32_t, std::uint32_t> known[] = {{0, ContentNumber_Void},
                                                             {1, 0x3F0007},
                                                             {8, 0x3F0007},
                                                             {9, 0x3F0000},
                                                             {10, 0x3F0000},
                                                             {6779, 0x3F2001},
                                                             {6780, ContentNumber_Void}};
    for (const auto& [arpeggio, voice] : known) EXPECT_EQ(voiceOfArpeggio(arpeggio), voice) << arpeggio;
    std::string name;
    for (std::uint32_t i = 1; i <= arpeggios.size(); ++i)
        ASSERT_EQ(work.getContentName(ContSrv::ContType_Voice, voiceOfArpeggio(i), name),
                  ContSrv::ContRes_Success)
            << i;
}

TEST_F(FactoryContent, EachTemplatePlaysVoicesThatExist) {
    const auto templates = catalogue(ContSrv::ContType_InitTemplate);
    ASSERT_EQ(templates.size(), 32u);
    const auto models = tools.createTemporaryModel();
    for (const auto& info : templates) {
        std::uint32_t parts = 0;
        ASSERT_EQ(CMA::readMulti(tools, ContSrv::ContType_InitTemplate, info.contentNumber, *models, &parts),
                  CMA::JOB::Result_Success);
        // Fifteen parts from the plan and the drums behind them.
        EXPECT_EQ(parts, 16u);
        EXPECT_EQ(models->getMultiModel()->common.name.getString(), info.contentName);
        for (std::uint16_t i = 0; i < parts; ++i) {
            // The three values are bank select MSB, LSB and program, which are put together again
            // into the number of a voice.
            auto& voice = models->getMultiModel()->parts.getElement(i)->voice;
            std::string name;
            EXPECT_EQ(work.getContentName(ContSrv::ContType_Voice,
                                          CMA::JobTools::getVoiceContentNumber(voice.value(0), voice.value(1),
                                                                               voice.value(2)),
                                          name),
                      ContSrv::ContRes_Success);
        }
    }
}

TEST_F(FactoryContent, TheUsersVoicesCanBeBroughtBack) {
    const std::string path = "/FactoryTest/UserTemplate/contents/current/voice/3F0800-Voice.vce";
    const auto size = ContSrv::File::filesize(path);
    // Five bytes take the place of the voice. Only sizes are compared afterwards, so the test
    // relies on a voice not being five bytes long.
    ASSERT_TRUE(ContSrv::File::setFile(path, "other", 5));
    registerUserArea("/FactoryTest");
    EXPECT_EQ(ContSrv::File::filesize(path), size);
}

} // namespace Factory
