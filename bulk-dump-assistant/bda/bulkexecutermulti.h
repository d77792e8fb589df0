#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"

// A performance is a multi of four parts.
namespace BDA {

extern const BlockLayout multiCommon;
extern const BlockLayout performanceCommon;
extern const BlockLayout audioInputInsertionA;
extern const BlockLayout audioInputInsertionB;
extern const BlockLayout multiMasterEq;
extern const BlockLayout multiMasterEffect;
extern const BlockLayout multiArpeggio;
extern const BlockLayout multiPart;
extern const BlockLayout performancePart;
extern const BlockLayout multiPartArpeggio;
extern const BlockLayout multiAudioInput;

// Only so many insertion effects can be on at once: those of before must not take the room.
class BulkExecuterCommonOfParts : public BulkLayoutExecuter {
public:
    using BulkLayoutExecuter::BulkLayoutExecuter;

protected:
    void writeFields(const BlockModels& models, std::span<const std::uint8_t> data) override;
};

// A part keeps its bank where it would get one that doesn't exist.
class BulkExecuterPart : public BulkLayoutExecuter {
public:
    using BulkLayoutExecuter::BulkLayoutExecuter;

protected:
    void writeFields(const BlockModels& models, std::span<const std::uint8_t> data) override;
};

using BulkExecuterMultiCommon = BulkExecuterOf<multiCommon, BulkExecuterCommonOfParts>;
using BulkExecuterPerfCommon = BulkExecuterOf<performanceCommon, BulkExecuterCommonOfParts>;
template <const BlockLayout& Layout>
using BulkExecuterMultiCommonInsAB = BulkExecuterOf<Layout>;
using BulkExecuterMultiCommonMeq = BulkExecuterOf<multiMasterEq>;
using BulkExecuterMultiCommonMef = BulkExecuterOf<multiMasterEffect>;
using BulkExecuterMultiCommonArp = BulkExecuterOf<multiArpeggio>;
using BulkExecuterMultiPart = BulkExecuterOf<multiPart, BulkExecuterPart>;
using BulkExecuterPerfPart = BulkExecuterOf<performancePart, BulkExecuterPart>;
using BulkExecuterMultiPartArp = BulkExecuterOf<multiPartArpeggio>;
using BulkExecuterMultiPartAd = BulkExecuterOf<multiAudioInput>;

} // namespace BDA
