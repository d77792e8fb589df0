#pragma once

#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "cma/updaters/sendmessagetools.h"
#include "contsrv/data.h"

// The records of stored programs. Each is the length of a node's memory and that memory, which the models lay
// out; the length is big-endian, like the counts between the records.
namespace CMA {
class JobTools;
}
namespace CMA::Content {

// Which of several nodes is meant.
struct Place {
    std::uint16_t part;         // whose voice
    std::uint32_t index = part; // of all others
};

struct Record {
    // Null when the models have no such node.
    ModelSrv::ModelNode* (*node)(CoreModel& models, Place place);
    // Whether a value pulls others along, which it doesn't while the whole node is written.
    void (*enableFollowing)(CoreModel& models, ModelSrv::ModelNode& node, bool enable) = nullptr;
    // Hands the tone generator what was collected for it meanwhile.
    void (SendMessageTools::*flush)(std::uint16_t part) = nullptr;
};

extern SONORAK_TARNCMA_EXPORT const Record voiceCommon, voiceInsertion, voiceElement, voiceAudition;
extern SONORAK_TARNCMA_EXPORT const Record multiCommon, reverb, chorus, adInsertion, masterEq, masterEffect;
extern SONORAK_TARNCMA_EXPORT const Record part, partEq, audioInputPart, arpeggioCommon, arpeggioPart;
extern SONORAK_TARNCMA_EXPORT const Record masterCommon, masterZone, remoteCommon, remoteController;
extern SONORAK_TARNCMA_EXPORT const Record system, systemAudioInputPart, systemAdInsertion, systemMasterEq,
    systemMasterEffect;
extern SONORAK_TARNCMA_EXPORT const Record systemMicroTuning, systemSequencer, systemQuickSetup, systemRemote;

// That of the metronome comes behind the last part. Null where there is none.
VoiceParameterModel* voiceOf(CoreModel& models, std::uint16_t part);

// Writes a whole node for as long as it lives.
class WriteScope {
public:
    WriteScope(const Record& record, CoreModel& models, ModelSrv::ModelNode& node)
        : m_record(record), m_models(models), m_node(node) {
        enableFollowing(false);
    }
    WriteScope(const WriteScope&) = delete;
    WriteScope& operator=(const WriteScope&) = delete;
    ~WriteScope() { enableFollowing(true); }

private:
    void enableFollowing(bool enable) {
        if (m_record.enableFollowing) m_record.enableFollowing(m_models, m_node, enable);
    }

    const Record& m_record;
    CoreModel& m_models;
    ModelSrv::ModelNode& m_node;
};

// The arpeggio model tells that a program brings its values for as long as this lives.
class ArpeggioScope {
public:
    explicit ArpeggioScope(CoreModel& models) : m_flags(models.getArpeggioModel()->commonFlag.param8) {
        m_flags.write(ArpeggioCommonFlagParam8::Reflect, 1);
    }
    ArpeggioScope(const ArpeggioScope&) = delete;
    ArpeggioScope& operator=(const ArpeggioScope&) = delete;
    ~ArpeggioScope() { m_flags.write(ArpeggioCommonFlagParam8::Reflect, 0); }

private:
    ModelParams<std::uint8_t>& m_flags;
};

// The memory that the next record holds, or a null view when the data ends before it does. Either way the
// data goes on behind it.
std::span<const std::byte> takeRecord(ContSrv::Data& data);

// False when the data has no whole record that fills the node, which then stays as it is.
bool readNode(ContSrv::Data& data, ModelSrv::ModelNode& node, bool force);
SONORAK_TARNCMA_EXPORT void writeNode(ContSrv::Data& data, ModelSrv::ModelNode& node);
// A record of zeros in the place of the node's.
void writeEmptyNode(ContSrv::Data& data, ModelSrv::ModelNode& node);

// The same for a node of the models. A record without a node is read over, and written as an empty one.
bool read(ContSrv::Data& data, CoreModel& models, const Record& record, Place place);
void write(ContSrv::Data& data, CoreModel& models, const Record& record, Place place);
// Passes the next record. False when it couldn't be read.
bool skip(ContSrv::Data& data, CoreModel& models, const Record& record, Place place);

// Reads a node of the live models, and hands the tone generator what that has changed.
SONORAK_TARNCMA_EXPORT void load(JobTools& tools, ContSrv::Data& data, const Record& record,
                                 Place place = {0});
void flush(JobTools& tools, const Record& record, std::uint16_t part);
// Gives a node of the live models all that its like has elsewhere.
void copy(JobTools& tools, ModelSrv::ModelNode& from, const Record& record, Place place = {0});

} // namespace CMA::Content
