#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"

// The system has no scratch models: its blocks count at once.
namespace BDA {

extern const BlockLayout systemCommon;
extern const BlockLayout systemAudioInput;
extern const BlockLayout systemInsertionA;
extern const BlockLayout systemInsertionB;
extern const BlockLayout systemMasterEq;
extern const BlockLayout systemMasterEffect;
extern const BlockLayout microTuning;
extern const BlockLayout microTuningName;
extern const BlockLayout userQuickSetup;
extern const BlockLayout systemSequencer;
extern const BlockLayout systemRemote;

// An equaliser is received as it is: the shape of before must not change its frequency.
class BulkExecuterSystemEq : public BulkLayoutExecuter {
public:
    using BulkLayoutExecuter::BulkLayoutExecuter;

protected:
    void writeFields(const BlockModels& models, std::span<const std::uint8_t> data) override;
};

using BulkExecuterSystemCommon = BulkExecuterOf<systemCommon>;
using BulkExecuterSystemAd = BulkExecuterOf<systemAudioInput>;
template <const BlockLayout& Layout>
using BulkExecuterSystemAdInsAB = BulkExecuterOf<Layout>;
using BulkExecuterSystemMeq = BulkExecuterOf<systemMasterEq, BulkExecuterSystemEq>;
using BulkExecuterSystemMef = BulkExecuterOf<systemMasterEffect>;
using BulkExecuterSystemMicroTuning = BulkExecuterOf<microTuning>;
using BulkExecuterSystemMicroTuningName = BulkExecuterOf<microTuningName>;
using BulkExecuterSystemUserQuickSetup = BulkExecuterOf<userQuickSetup>;
using BulkExecuterSystemSeq = BulkExecuterOf<systemSequencer>;
using BulkExecuterSystemRemote = BulkExecuterOf<systemRemote>;

} // namespace BDA
