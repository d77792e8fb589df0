/*
 * Moves the memory of model nodes to and from stored data by way of a table of Record constants. A
 * Place goes through the record's finder and comes out as a node or null; read then fills that
 * node under a WriteScope, and write appends its memory to the data. load puts the record's flush
 * behind read, so that what the write collected is sent once following is on again. copy
 * serializes into a scratch Data and calls load, so a copied node takes the same path as a stored
 * one.
 */
#include "cma/jobtools/contentrecords.h"

#include "base/bytereader.h"
#include "cma/jobtools/jobtools.h"

#include <algorithm>

namespace CMA::Content {

// The metronome's part is tested first because its number lies outside the range that the second
// test accepts. Other numbers from getPartSum() on give null, which the finders below pass on.
VoiceParameterModel* voiceOf(CoreModel& models, std::uint16_t part) {
    if (part == VoiceParameterModel::MetronomePart) return models.getMetronomeModel();
    return part < models.getVoiceModels()->getPartSum() ? models.getVoiceModel(part) : nullptr;
}

namespace {

using ModelSrv::ModelNode;
using ModelSrv::ModelPartIndex_All;
using Arpeggio = ArpeggioParameterModel;
using Master = MasterParameterModel;
using Multi = MultiParameterModel;
using Remote = RemoteParameterModel;
using System = SystemParameterModel;
using Tools = SendMessageTools;
using Voice = VoiceParameterModel;

// The getters are constants so that they can be template arguments of one and oneOf. auto can
// deduce their type only while CoreModel doesn't overload them, so adding a const twin to a getter
// would stop this from compiling.
constexpr auto multi = &CoreModel::getMultiModel;
constexpr auto arpeggio = &CoreModel::getArpeggioModel;
constexpr auto master = &CoreModel::getMasterModel;
constexpr auto remote = &CoreModel::getRemoteModel;
// A plain `system` would be ambiguous with the record of that name.
constexpr auto systemModel = &CoreModel::getSystemModel;

template <typename Array>
auto* elementOf(Array& nodes, std::uint32_t index) {
    // The index is compared in its full 32 bits before it is narrowed. Index 65536 is refused
    // here, whereas casting first would turn it into element 0.
    return index < nodes.getElementSum() ? nodes.getElement(static_cast<std::uint16_t>(index)) : nullptr;
}

template <auto getModel, auto node>
ModelNode* one(CoreModel& models, Place) {
    return &((models.*getModel)()->*node);
}

template <auto getModel, auto nodes>
ModelNode* oneOf(CoreModel& models, Place place) {
    return elementOf((models.*getModel)()->*nodes, place.index);
}

// Goes by place.part alone, so the metronome's voice can be reached too; the index is ignored.
template <auto node>
ModelNode* ofVoice(CoreModel& models, Place place) {
    auto* voice = voiceOf(models, place.part);
    return voice ? &(voice->*node) : nullptr;
}

// Needs both halves of the Place. Since the index defaults to the part, Place{3} means element 3
// of part 3, not its first element; callers have to give the index as well.
ModelNode* elementOfVoice(CoreModel& models, Place place) {
    auto* voice = voiceOf(models, place.part);
    return voice ? elementOf(voice->elements, place.index) : nullptr;
}

// Here the index selects the part. Place{5} works as well as a full Place because its index
// becomes 5.
ModelNode* eqOfPart(CoreModel& models, Place place) {
    auto* part = elementOf(models.getMultiModel()->parts, place.index);
    return part ? &part->eq : nullptr;
}

void followVoiceType(CoreModel& models, ModelNode&, bool enable) {
    models.enableVoiceTypeChange(enable);
}

// The cast isn't checked at run time. It holds because this function is paired only with
// elementOfVoice, which returns nodes out of voice->elements; a new record that uses it must find
// nodes of the same type. The same goes for the casts in the functions below.
void followElement(CoreModel& models, ModelNode& node, bool enable) {
    static_cast<Voice::ElementNode&>(node).param8.changeCorrectType(enable);
    models.enableWaveformChange(enable);
    models.enableVoiceElementCorrect(enable);
}

void followEffect(CoreModel&, ModelNode& node, bool enable) {
    static_cast<EffectNodeBase&>(node).param16.enableFollowing(enable);
}

void followEffects(BlockNodeArray& blocks, bool enable) {
    for (std::uint16_t i = 0; i < blocks.getElementSum(); ++i)
        blocks.getElement(i)->param16.enableFollowing(enable);
}

void followAdInsertion(CoreModel&, ModelNode& node, bool enable) {
    followEffects(static_cast<ADInsertionNode&>(node).blocks, enable);
}

// The insertion has a param16 of its own beside those of its blocks, so both levels are switched.
// Leaving one out would let its values pull others along in the middle of a write.
void followInsertion(CoreModel&, ModelNode& node, bool enable) {
    auto& insertion = static_cast<Voice::InsertionNode&>(node);
    insertion.param16.enableFollowing(enable);
    followEffects(insertion.blocks, enable);
}

void followMasterEq(CoreModel&, ModelNode& node, bool enable) {
    static_cast<MasterEqNode&>(node).param8.changeCorrectType(enable);
}

} // namespace

// clang-format off
const Record voiceCommon         {ofVoice<&Voice::common>,                 followVoiceType,   &Tools::sendTgiVoiceBuffer};
const Record voiceInsertion      {ofVoice<&Voice::insertion>,              followInsertion,   &Tools::sendTgiInsertionBuffer};
const Record voiceElement        {elementOfVoice,                          followElement,     &Tools::sendTgiVoiceBuffer};
// Without the last two entries the pointers stay null, and both WriteScope and flush then do
// nothing.
const Record voiceAudition       {ofVoice<&Voice::audition>};
const Record multiCommon         {one<multi, &Multi::common>};
const Record reverb              {one<multi, &Multi::reverb>,              followEffect,      &Tools::sendTgiEffectBuffer};
const Record chorus              {one<multi, &Multi::chorus>,              followEffect,      &Tools::sendTgiEffectBuffer};
const Record adInsertion         {one<multi, &Multi::adInsertion>,         followAdInsertion, &Tools::sendTgiInsertionBuffer};
// Following is held back during a write, but there is no flush, so load sends nothing of its own
// accord after reading this node.
const Record masterEq            {one<multi, &Multi::masterEq>,            followMasterEq};
const Record masterEffect        {one<multi, &Multi::masterEffect>,        followEffect};
const Record part                {oneOf<multi, &Multi::parts>};
const Record partEq              {eqOfPart};
const Record audioInputPart      {oneOf<multi, &Multi::audioInputParts>};
const Record arpeggioCommon      {one<arpeggio, &Arpeggio::common>};
const Record arpeggioPart        {oneOf<arpeggio, &Arpeggio::parts>};
const Record masterCommon        {one<master, &Master::common>};
const Record masterZone          {oneOf<master, &Master::zone>};
const Record remoteCommon        {one<remote, &Remote::common>};
const Record remoteController    {oneOf<remote, &Remote::controllers>};
const Record system              {one<systemModel, &System::system>};
const Record systemAudioInputPart{oneOf<systemModel, &System::audioInputParts>};
const Record systemAdInsertion   {one<systemModel, &System::adInsertion>,  followAdInsertion};
const Record systemMasterEq      {one<systemModel, &System::masterEq>,     followMasterEq};
const Record systemMasterEffect  {one<systemModel, &System::masterEffect>, followEffect};
const Record systemMicroTuning   {oneOf<systemModel, &System::microTunings>};
const Record systemSequencer     {one<systemModel, &System::sequencer>};
const Record systemQuickSetup    {oneOf<systemModel, &System::quickSetups>};
const Record systemRemote        {one<systemModel, &System::remote>};
// clang-format on

std::span<const std::byte> takeRecord(ContSrv::Data& data) {
    BSTD::ByteReader reader(data.rest());
    const auto length = reader.u32();
    const auto memory = reader.bytes(length);
    // The step is what the reader has used up. With 10 bytes left and a length of 4, it takes 4 +
    // 4 and leaves 2, so the data moves on by 8. Nothing may move the data before this point, or
    // the difference would be wrong.
    data.seek(static_cast<std::int32_t>(data.getRestSize() - reader.left()), 1);
    return memory;
}

bool readNode(ContSrv::Data& data, ModelNode& node, bool force) {
    const auto memory = takeRecord(data);
    const auto length = static_cast<std::uint32_t>(memory.size());
    // The record has already been passed by now, so a refused image doesn't keep the caller from
    // going on with the next one.
    return node.setMemoryImage(memory.data(), length, force, ModelPartIndex_All) ==
           ModelSrv::ModelRes_Success;
}

namespace {

std::uint8_t* writeZeros(ContSrv::Data& data, ModelNode& node) {
    const auto length = node.getMemorySize(ModelPartIndex_All);
    if (data.write(length) == 0) return nullptr; // opened to be read
    // fill_n returns the end of what it filled, so taking off the length gives the start again.
    // The zeros are what remains wherever serialize doesn't write.
    return std::fill_n(data.getCurrentPointer(length), length, std::uint8_t{0}) - length;
}

} // namespace

void writeNode(ContSrv::Data& data, ModelNode& node) {
    if (auto* memory = writeZeros(data, node)) node.serialize(memory, ModelPartIndex_All);
}

void writeEmptyNode(ContSrv::Data& data, ModelNode& node) {
    writeZeros(data, node);
}

bool read(ContSrv::Data& data, CoreModel& models, const Record& record, Place place) {
    auto* node = record.node(models, place);
    if (!node) return takeRecord(data).data() != nullptr;
    // The scope ends after readNode has produced its result, so following comes back on whether or
    // not the image was accepted.
    const WriteScope scope(record, models, *node);
    return readNode(data, *node, true);
}

bool skip(ContSrv::Data& data, CoreModel& models, const Record& record, Place place) {
    auto* node = record.node(models, place);
    const auto memory = takeRecord(data);
    // A record may be longer than the node but not shorter: for a node of 40 bytes, 48 pass and 39
    // don't. Without a node, it is enough that the record is whole.
    return memory.data() && (!node || memory.size() >= node->getMemorySize(ModelPartIndex_All));
}

// A missing node still takes up a record, so the ones behind it keep their places. Its size is
// borrowed from the node at part 0 and index 0, which therefore has to exist for any record that
// can come up empty.
void write(ContSrv::Data& data, CoreModel& models, const Record& record, Place place) {
    if (auto* node = record.node(models, place))
        writeNode(data, *node);
    else
        writeEmptyNode(data, *record.node(models, {0}));
}

void load(JobTools& tools, ContSrv::Data& data, const Record& record, Place place) {
    read(data, *tools.getCoreModel(), record, place);
    flush(tools, record, place.part);
}

void copy(JobTools& tools, ModelNode& from, const Record& record, Place place) {
    ContSrv::Data data;
    writeNode(data, from);
    // Writing leaves the position at the end, where load would find no record.
    data.rewind();
    load(tools, data, record, place);
}

void flush(JobTools& tools, const Record& record, std::uint16_t part) {
    if (record.flush) (tools.getSendMessageTools()->*record.flush)(part);
}

} // namespace CMA::Content
