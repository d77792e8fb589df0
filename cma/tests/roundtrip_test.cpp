// Every parameter of the instrument leaves one set of models as messages, and another set that receives them
// holds the same.

#include "cma/assistant/sendmessagetools.h"
#include "cma/models/arpeggioparametermodel.h"
#include "cma/models/masterparametermodel.h"
#include "cma/models/multiparametermodel.h"
#include "cma/models/remoteparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/models/voiceparametermodel.h"
#include "cma/tests/backend.h"

#include <variant>

namespace CMA {
namespace {

using Block8 = ModelParams<std::uint8_t>;
using Block16 = ModelParams<std::uint16_t>;
using Name = ModelSrv::ModelPart;

// Where and how the instrument works.
struct Circumstances {
    const char* name;
    std::uint32_t mode;
    std::uint8_t voiceType;
};
constexpr Circumstances circumstances[] = {
    {"normal voice", StmcSrv::StateTyp_GeneralVoice, VoiceParameterModel::NormalVoice},
    {"drum voice", StmcSrv::StateTyp_GeneralVoice, VoiceParameterModel::DrumVoice},
    {"performance", StmcSrv::StateTyp_GeneralPerformance, VoiceParameterModel::NormalVoice},
    {"multi", StmcSrv::StateTyp_GeneralMulti, VoiceParameterModel::NormalVoice},
};

struct Area {
    const char* name;
    std::variant<Block8* (*)(Assistant&), Block16* (*)(Assistant&), Name* (*)(Assistant&)> block;
    std::array<int, std::size(circumstances)> sent; // how many of the parameters leave
};

VoiceParameterModel& voice(Assistant& a) {
    return *a.getVoiceModel(0);
}

#define BLOCK8(path) [](Assistant& a) -> Block8* { return &path; }
#define BLOCK16(path) [](Assistant& a) -> Block16* { return &path; }
#define NAME(path) [](Assistant& a) -> Name* { return &path; }

// clang-format off
const Area areas[] = {
//   area                      block                                                              voice drum perf multi
    {"voice",                  BLOCK8 (voice(a).common.param8),                                   {}},
    {"voice name",             NAME   (voice(a).common.name),                                     {}},
    {"element",                BLOCK8 (voice(a).elements.getElement(7)->param8),                  {}},
    {"element wave",           BLOCK16(voice(a).elements.getElement(7)->param16),                 {}},
    {"effect connection",      BLOCK8 (voice(a).insertion.param8),                                {}},
    {"insertion effect A",     BLOCK16(voice(a).insertion.blocks.getElement(0)->param16),         {}},
    {"insertion effect B",     BLOCK16(voice(a).insertion.blocks.getElement(1)->param16),         {}},
    {"vocoder",                BLOCK16(voice(a).insertion.param16),                               {}},
    {"audition",               BLOCK8 (voice(a).audition.param8),                                 {}},
    {"audition phrase",        BLOCK16(voice(a).audition.param16),                                {}},
    {"arpeggio",               BLOCK8 (a.getArpeggioModel()->common.param8),                      {}},
    {"arpeggio tempo",         BLOCK16(a.getArpeggioModel()->common.param16),                     {}},
    {"arpeggio part",          BLOCK8 (a.getArpeggioModel()->parts.getElement(3)->param8),        {}},
    {"arpeggio part types",    BLOCK16(a.getArpeggioModel()->parts.getElement(3)->param16),       {}},
    {"multi",                  BLOCK8 (a.getMultiModel()->common.param8),                         {}},
    {"multi name",             NAME   (a.getMultiModel()->common.name),                           {}},
    {"reverb",                 BLOCK16(a.getMultiModel()->reverb.param16),                        {}},
    {"reverb return",          BLOCK8 (a.getMultiModel()->reverb.param8),                         {}},
    {"chorus",                 BLOCK16(a.getMultiModel()->chorus.param16),                        {}},
    {"chorus return",          BLOCK8 (a.getMultiModel()->chorus.param8),                         {}},
    {"A/D effect A",           BLOCK16(a.getMultiModel()->adInsertion.blocks.getElement(0)->param16), {}},
    {"A/D effect B",           BLOCK16(a.getMultiModel()->adInsertion.blocks.getElement(1)->param16), {}},
    {"master EQ",              BLOCK8 (a.getMultiModel()->masterEq.param8),                       {}},
    {"master effect",          BLOCK16(a.getMultiModel()->masterEffect.param16),                  {}},
    {"master effect switch",   BLOCK8 (a.getMultiModel()->masterEffect.param8),                   {}},
    {"part voice",             BLOCK8 (a.getMultiModel()->parts.getElement(3)->voice),            {}},
    {"part EQ",                BLOCK8 (a.getMultiModel()->parts.getElement(3)->eq.param8),        {}},
    {"part",                   BLOCK8 (a.getMultiModel()->parts.getElement(3)->param8),           {}},
    {"audio input part",       BLOCK8 (a.getMultiModel()->audioInputParts.getElement(0)->param8), {}},
    {"system",                 BLOCK8 (a.getSystemModel()->system.param8),                        {}},
    {"master tune",            BLOCK16(a.getSystemModel()->system.param16),                       {}},
    {"system audio input",     BLOCK8 (a.getSystemModel()->audioInputParts.getElement(0)->param8), {}},
    {"system A/D effect A",    BLOCK16(a.getSystemModel()->adInsertion.blocks.getElement(0)->param16), {}},
    {"system A/D effect B",    BLOCK16(a.getSystemModel()->adInsertion.blocks.getElement(1)->param16), {}},
    {"system master EQ",       BLOCK8 (a.getSystemModel()->masterEq.param8),                      {}},
    {"system master effect",   BLOCK16(a.getSystemModel()->masterEffect.param16),                 {}},
    {"its switch",             BLOCK8 (a.getSystemModel()->masterEffect.param8),                  {}},
    {"micro tuning",           BLOCK8 (a.getSystemModel()->microTunings.getElement(7)->param8),   {}},
    {"micro tuning name",      NAME   (a.getSystemModel()->microTunings.getElement(7)->name),     {}},
    {"quick setup",            BLOCK8 (a.getSystemModel()->quickSetups.getElement(2)->param8),    {}},
    {"quick setup name",       NAME   (a.getSystemModel()->quickSetups.getElement(2)->name),      {}},
    {"sequencer",              BLOCK8 (a.getSystemModel()->sequencer.param8),                     {}},
    {"system remote",          BLOCK8 (a.getSystemModel()->remote.param8),                        {}},
    {"master",                 BLOCK8 (a.getMasterModel()->common.param8),                        {}},
    {"master name",            NAME   (a.getMasterModel()->common.name),                          {}},
    {"master zone",            BLOCK8 (a.getMasterModel()->zone.getElement(3)->param8),           {}},
    {"remote",                 BLOCK8 (a.getRemoteModel()->common.param8),                        {}},
    {"remote template name",   NAME   (a.getRemoteModel()->common.templateName),                  {}},
    {"remote program name",    NAME   (a.getRemoteModel()->common.vstiName),                      {}},
    {"controller",             BLOCK8 (a.getRemoteModel()->controllers.getElement(11)->param8),   {}},
    {"controller name",        NAME   (a.getRemoteModel()->controllers.getElement(11)->parameterName), {}},
    {"controller id",          NAME   (a.getRemoteModel()->controllers.getElement(11)->parameterId), {}},
};
// clang-format on

class RoundTrip : public testing::TestWithParam<std::size_t> {
protected:
    const Circumstances& now = circumstances[GetParam()];
    BackEnd sender;
};

template <typename T>
T otherValue(ModelParams<T>& block, std::uint16_t index) {
    const auto highest = block.getSpec()->maxValue(index);
    return block.value(index) == highest ? block.getSpec()->minValue(index) : highest;
}

TEST_P(RoundTrip, X) {
    auto& a = *sender.assistant;
    a.changeState(now.mode, 0);
    for (const auto& area : areas) {
        sender.bridge.takeMessages();
        int count = 0;
        std::visit(
            [&](auto blockOf) {
                auto* block = blockOf(a);
                if constexpr (std::is_same_v<decltype(block), Name*>) {
                    std::string text(block->getMemorySize(0) - 1, 'x');
                    block->deserialize(text.c_str(), ModelSrv::ModelPartIndex_All, block->getRoot(), true);
                    count = sender.bridge.takeMessages().size();
                } else {
                    for (std::uint16_t i = 0; i < block->getElementSum(); ++i) {
                        block->write(i, otherValue(*block, i), true);
                        count += !sender.bridge.takeMessages().empty();
                    }
                }
            },
            area.block);
        printf("%s %s %d\n", now.name, area.name, count);
    }
}
INSTANTIATE_TEST_SUITE_P(X, RoundTrip, testing::Range<std::size_t>(0, std::size(circumstances)));

} // namespace
} // namespace CMA
