/*
 * Converts single contents of older instruments to the form used here. A table gives each pair of
 * instrument and type its function, and convert looks the pair up, packs record, target and models
 * into a Task and calls what it found. The small templates give converters of different signatures
 * the one form that the table can hold. The models are made once and serve every conversion of a
 * ContentConverter, therefore convert lets only one run at a time.
 */
#include "appcs/contentconverter.h"

#include "appcs/oldermultis.h"
#include "appcs/oldersequences.h"
#include "appcs/oldersettings.h"
#include "appcs/oldervoices.h"
#include "cma/models/temporarycoremodel.h"
#include "contsrv/results.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <algorithm>

namespace ContSrv {

namespace {

// Lives for one call only: content and models are references to what convert was given or holds.
// Each wrapper takes from it what its converter needs.
struct Task {
    OlderRecord record;
    Data& content;
    CMA::TemporaryCoreModel& models;
    bool hasUserWaveforms;
};

// The kind is a template argument, so each kind becomes a plain function whose address fits in the
// table. The same goes for the wrappers below.
template <OlderMulti kind>
std::uint32_t multi(const Task& task) {
    return convertMulti(kind, task.record, task.content, task.models);
}

template <OlderMaster kind>
std::uint32_t master(const Task& task) {
    return convertMaster(kind, task.record, task.content, task.models);
}

template <OlderSystem kind>
std::uint32_t system(const Task& task) {
    return convertSystem(kind, task.record, task.content, task.models);
}

// The only wrapper that passes on hasUserWaveforms.
template <OlderVoice kind>
std::uint32_t voice(const Task& task) {
    return convertVoice(kind, task.record, task.content, task.models, task.hasUserWaveforms);
}

// Takes the converter itself as its argument, since these share a signature and need neither
// models nor a kind.
template <std::uint32_t (*convert)(OlderRecord, Data&)>
std::uint32_t sequence(const Task& task) {
    return convert(task.record, task.content);
}

// The content has been the same since.
std::uint32_t copy(const Task& task) {
    // A write that falls short counts as failed, even if part of the record has arrived.
    const auto size = static_cast<std::uint32_t>(task.record.size());
    return task.content.write(task.record.data(), size) == size ? ContRes_Success : ContRes_WriteError;
}

// Nothing of it can be used here, and nobody misses it.
std::uint32_t leaveOut(const Task&) {
    return ContRes_Success;
}

// One row of the table. The first row that matches is taken, so a second one for the same pair
// would have no effect.
struct Conversion {
    OlderInstrument instrument;
    _ContType type;
    std::uint32_t (*convert)(const Task& task);
};

using enum OlderInstrument;

// clang-format off
constexpr Conversion conversions[] = {
    {Calvenne,     ContType_Multi,              multi<OlderMulti::Calvenne>},
    {Calvenne,     ContType_PatternMixing,      multi<OlderMulti::Calvenne>},
    {Calvenne,     ContType_SongMixing,         multi<OlderMulti::Calvenne>},
    {Calvenne,     ContType_Performance,        multi<OlderMulti::Performance>},
    {Calvenne,     ContType_Master,             master<OlderMaster::Calvenne>},
    {Calvenne,     ContType_Voice,              voice<OlderVoice::Calvenne>},
    {Calvenne,     ContType_OldMixingVoice,     voice<OlderVoice::Calvenne>},
    {Calvenne,     ContType_OldDrumVoice,       voice<OlderVoice::Drum>},
    {Calvenne,     ContType_OldPartSampleVoice, voice<OlderVoice::Sample>},
    {Calvenne,     ContType_OldSampleVoice,     voice<OlderVoice::Sample>},
    {Calvenne,     ContType_Arpeggio,           sequence<convertArpeggio>},
    {Calvenne,     ContType_Pattern,            sequence<convertPattern>},
    {Calvenne,     ContType_Song,               sequence<convertSong>},
    {Calvenne,     ContType_System,             system<OlderSystem::Calvenne>},
    {Calvenne,     ContType_SongChain,          copy},
    {Calvenne,     ContType_PatternChain,       leaveOut},
    {LorvanTovren, ContType_System,             system<OlderSystem::LorvanTovren>},
    {Drayk,        ContType_Multi,              multi<OlderMulti::Drayk>},
    {Drayk,        ContType_Performance,        multi<OlderMulti::Performance>},
    {Drayk,        ContType_Master,             master<OlderMaster::Drayk>},
    {Drayk,        ContType_Voice,              voice<OlderVoice::Drayk>},
    {Drayk,        ContType_OldMixingVoice,     voice<OlderVoice::Drayk>},
    {Drayk,        ContType_OldDrumVoice,       voice<OlderVoice::Drum>},
    {Drayk,        ContType_Arpeggio,           sequence<convertArpeggio>},
    {Drayk,        ContType_System,             system<OlderSystem::Drayk>},
    {Drayk,        ContType_SeqChain,           leaveOut},
    {Brevandi,     ContType_Multi,              multi<OlderMulti::Brevandi>},
    {Brevandi,     ContType_PatternMixing,      multi<OlderMulti::Brevandi>},
    {Brevandi,     ContType_SongMixing,         multi<OlderMulti::Brevandi>},
    {Brevandi,     ContType_Performance,        multi<OlderMulti::Brevandi>},
    {Brevandi,     ContType_Master,             master<OlderMaster::Brevandi>},
    {Brevandi,     ContType_Voice,              voice<OlderVoice::Brevandi>},
    {Brevandi,     ContType_Arpeggio,           copy},
    {Brevandi,     ContType_Pattern,            copy},
    {Brevandi,     ContType_Song,               copy},
    {Brevandi,     ContType_System,             system<OlderSystem::Brevandi>},
    {Brevandi,     ContType_Favorite,           copy},
    {Brevandi,     ContType_SongChain,          copy},
    {Brevandi,     ContType_PatternChain,       copy},
    {BrevandiRack, ContType_Voice,              voice<OlderVoice::BrevandiRack>},
};
// clang-format on

const Conversion* findConversion(OlderInstrument instrument, _ContType type) {
    // An instrument's own row goes before any borrowed one: the system of the LorvanTovren is
    // found here, while its voices fall through to the rows of the Calvenne. That second search
    // can't go on to a third, as the Calvenne borrows from nobody.
    const auto* found = std::ranges::find_if(conversions, [&](const Conversion& conversion) {
        return conversion.instrument == instrument && conversion.type == type;
    });
    if (found != std::end(conversions)) return found;
    // It has the voices and multis of the Calvenne.
    return instrument == LorvanTovren ? findConversion(Calvenne, type) : nullptr;
}

} // namespace

// Their ports belong to a manager of their own, so that nobody else ever sees them.
struct ContentConverter::Models {
    // Has to stand before models, which gets its address: members are made in this order and
    // destroyed in the reverse one, so the ports outlive their user.
    EvtSrv::EventPortManager ports{EvtSrv::ConBehave_DirectOnly};
    // Elements are converted one by one.
    CMA::TemporaryCoreModel models{
        &ports, {.multi = CMA::instrumentModelSpec.multi, .system = CMA::instrumentModelSpec.system}};
};

// The models are built here and not for each conversion; hasUserWaveforms holds for all voices
// converted by this object.
ContentConverter::ContentConverter(bool hasUserWaveforms)
    : m_models(std::make_unique<Models>()), m_hasUserWaveforms(hasUserWaveforms) {}

// Defined here, where Models is complete, because unique_ptr must know the type to delete it.
ContentConverter::~ContentConverter() = default;

std::uint32_t ContentConverter::convert(OlderInstrument instrument, _ContType type, const Data& from,
                                        Data& to) {
    // A pair without a row gives ContRes_DoNothing and leaves the target alone, for example a song
    // of the Drayk. This differs from leaveOut, whose types are known and succeed with nothing
    // written.
    const auto* conversion = findConversion(instrument, type);
    if (!conversion) return ContRes_DoNothing;
    if (to.getOpenMode() == OpenMode_Read) return ContRes_WriteError;
    // Converters work in the shared models, and two at once would mix their contents. The lock is
    // held until the target is rewound.
    const std::lock_guard lock(m_lock);
    // The record covers all of from, wherever its read position stands, whereas the target is
    // written from its current position.
    const auto result =
        conversion->convert({{from.getData(), from.getSize()}, to, m_models->models, m_hasUserWaveforms});
    // Done after a failure too, so the caller finds the target at its start in either case and has
    // to go by the result.
    to.rewind();
    return result;
}

} // namespace ContSrv
