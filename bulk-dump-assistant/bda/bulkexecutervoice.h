/*
 * Binds block layouts to executers at compile time. The aliases add no code of their own:
 * BulkExecuterOf takes the layout as a template argument, and the oscillator and filter blocks of
 * an element also pass a base class that overrides how fields are written.
 */
#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"

namespace BDA {

// These serve as template arguments by reference, so extern matters: a const without it would be
// internal to each source file, and the aliases would name different types there.
extern const BlockLayout normalVoiceCommon;
extern const BlockLayout drumVoiceCommon;
extern const BlockLayout reverb;
extern const BlockLayout chorus;
extern const BlockLayout insertionA;
extern const BlockLayout insertionB;
extern const BlockLayout insertionL;
extern const BlockLayout normalVoiceController;
extern const BlockLayout drumVoiceController;
extern const BlockLayout voiceArpeggio;
extern const BlockLayout elementOscillator;
extern const BlockLayout elementFilter;
extern const BlockLayout drumKey;

// The break points of an element's scaling curves agree only when all of them are written.
class BulkExecuterNormalVoiceElm : public BulkLayoutExecuter {
public:
    using BulkLayoutExecuter::BulkLayoutExecuter;

protected:
    void writeFields(const BlockModels& models, std::span<const std::uint8_t> data) override;
};

// The layout stays a parameter because normal and drum voices have one each.
template <const BlockLayout& Layout>
using BulkExecuterVoiceCommon = BulkExecuterOf<Layout>;
using BulkExecuterVoiceCommonRev = BulkExecuterOf<reverb>; // of multis and performances too
using BulkExecuterVoiceCommonCho = BulkExecuterOf<chorus>;
template <const BlockLayout& Layout>
using BulkExecuterVoiceCommonInsAB = BulkExecuterOf<Layout>;
using BulkExecuterVoiceCommonInsL = BulkExecuterOf<insertionL>;
template <const BlockLayout& Layout>
using BulkExecuterVoiceCommonCtrl = BulkExecuterOf<Layout>;
using BulkExecuterVoiceCommonArp = BulkExecuterOf<voiceArpeggio>;
using BulkExecuterNormalVoiceElmOsc = BulkExecuterOf<elementOscillator, BulkExecuterNormalVoiceElm>;
using BulkExecuterNormalVoiceElmFilter = BulkExecuterOf<elementFilter, BulkExecuterNormalVoiceElm>;
using BulkExecuterDrumVoiceKey = BulkExecuterOf<drumKey>;

} // namespace BDA
