/*
 * Determines how messages about a voice and about arpeggios reach the model. Normal and drum
 * voices share their receivers: each lambda goes through in.voice(), and a row of the table has
 * one list of addresses for either kind. The arpeggio blocks are listed twice, once at the
 * addresses of performances and multis and once, behind ForVoiceMode, at those of the voice. Type
 * bytes of effects, packed bytes and names are treated by the templates, so that only the common
 * parameters need a struct here. SystemExclusiveHolder takes the table over once, when it is
 * built.
 */
#include "cma/receivers/receivedblocks.h"
#include "cma/receivers/receivedtexts.h"
#include "cma/tables/sysexsizes.h"

namespace CMA {

namespace {

// clang-format off
using RecevedVoiceCommonName         = ReceivedText  <[](In in) -> auto& { return in.voice().common.name; }, Colons::Blanked>;
using RecevedVoiceElementParam16     = ReceivedBlock <[](In in) -> auto& { return in.voice().elements.getElement(in.number)->param16; }>;
using RecevedVoiceInsertionParam8    = ReceivedBlock <[](In in) -> auto& { return in.voice().insertion.param8; }>;
using RecevedVoiceInsertionParam16   = ReceivedEffect<[](In in) -> auto& { return in.voice().insertion.param16; }>;
using RecevedVoiceInsertionAParam16  = ReceivedEffect<[](In in) -> auto& { return in.voice().insertion.blocks.getElement(0)->param16; }>;
using RecevedVoiceInsertionBParam16  = ReceivedEffect<[](In in) -> auto& { return in.voice().insertion.blocks.getElement(1)->param16; }>;
using RecevedVoiceAuditionParam8     = ReceivedBlock <[](In in) -> auto& { return in.voice().audition.param8; }>;
using RecevedVoiceAuditionParam16    = ReceivedBlock <[](In in) -> auto& { return in.voice().audition.param16; }>;
using RecevedArpeggioCommonParam8    = ReceivedBlock <[](In in) -> auto& { return in.arpeggio().common.param8; }>;
using RecevedArpeggioCommonParam16   = ReceivedBlock <[](In in) -> auto& { return in.arpeggio().common.param16; }>;
using RecevedArpeggioPartParam8      = ReceivedBlock <[](In in) -> auto& { return in.arpeggio().parts.getElement(in.number)->param8; }>;
using RecevedArpeggioPartParam16     = ReceivedBlock <[](In in) -> auto& { return in.arpeggio().parts.getElement(in.number)->param16; }>;
using RecevedVoiceElementParam8      = ReceivedPackedBlock<[](In in) -> auto& { return in.voice().elements.getElement(in.number)->param8; }, voiceElementPacked>;

using CommonParam8                   = ReceivedPackedBlock<[](In in) -> auto& { return in.voice().common.param8; }, voiceCommonPacked>;
// clang-format on

struct RecevedVoiceCommonParam8 : CommonParam8 {
    // The number of data bytes alone decides. For 01 45 the value is 0x45, or 69, where joining
    // both bytes would give 1 * 128 + 69 = 197. Such a message goes straight to write() and skips
    // the search for packed parameters, so no parameter of this block that shares its byte may
    // have a message of two bytes. Messages of any other size take the usual way, and requests use
    // the inherited method.
    static std::uint32_t receivedParameterChange(In in) {
        // The destinations of the controller sets have a byte in front that means nothing.
        return in.data.size() == 2 ? write(in, in.data[1]) : CommonParam8::receivedParameterChange(in);
    }
};

} // namespace

// These come last of the three lists that the holder reads, so an address that a system or multi
// block already has stays with that block.
std::span<const ReceivedAddresses> voiceReceivers() {
    // Both address lists of a row use the same sizes and the same index. The tables for normal and
    // drum voices must therefore name the parameters in the same order, and one that a kind of
    // voice lacks needs an entry that does not exist, to keep the place of those after it. The
    // rows with ForVoiceMode are stricter than the areas of the holder: at an address from 0x40 to
    // 0x42 the area also admits multi mode while the part plays a normal voice, but these
    // receivers then answer Result_CurrentStateError.
    static constexpr ReceivedAddresses blocks[] = {
        {receiver<RecevedVoiceCommonName>, nameSizes, sysExNormalVoiceNameAddrTable,
         sysExDrumVoiceNameAddrTable},
        {receiver<RecevedVoiceCommonParam8>, sysExVoiceCommonParam8SpecTable,
         sysExNormalVoiceCommonParam8AddrTable, sysExDrumVoiceCommonParam8AddrTable},
        {receiver<RecevedVoiceElementParam8>, sysExVoiceElementParam8SpecTable,
         sysExNormalVoiceElementParam8AddrTable, sysExDrumVoiceElementParam8AddrTable},
        {receiver<RecevedVoiceElementParam16>, sysExVoiceElementParam16SpecTable,
         sysExNormalVoiceElementParam16AddrTable, sysExDrumVoiceElementParam16AddrTable},
        {receiver<RecevedVoiceInsertionParam8>, sysExInsParam8SpecTable, sysExNormalVoiceInsParam8AddrTable,
         sysExDrumVoiceInsParam8AddrTable},
        {receiver<RecevedVoiceInsertionParam16>, sysExInsLParam16SpecTable,
         sysExNormalVoiceInsLParam16AddrTable, sysExDrumVoiceInsLParam16AddrTable},
        {receiver<RecevedVoiceInsertionAParam16>, sysExMultiInsAParam16SpecTable,
         sysExNormalVoiceInsAParam16AddrTable, sysExDrumVoiceInsAParam16AddrTable},
        {receiver<RecevedVoiceInsertionBParam16>, sysExMultiInsBParam16SpecTable,
         sysExNormalVoiceInsBParam16AddrTable, sysExDrumVoiceInsBParam16AddrTable},
        {receiver<RecevedVoiceAuditionParam8>, sysExVoiceAuditionParam8SpecTable,
         sysExNormalVoiceAuditionParam8AddrTable, sysExDrumVoiceAuditionParam8AddrTable},
        {receiver<RecevedVoiceAuditionParam16>, sysExVoiceAuditionParam16SpecTable,
         sysExNormalVoiceAuditionParam16AddrTable, sysExDrumVoiceAuditionParam16AddrTable},
        {receiver<RecevedArpeggioCommonParam8>, sysExArpCommonParam8SpecTable,
         sysExPerfArpCommonParam8AddrTable, sysExMultiArpCommonParam8AddrTable},
        {receiver<RecevedArpeggioCommonParam16>, sysExArpCommonParam16SpecTable,
         sysExPerfArpCommonParam16AddrTable, sysExMultiArpCommonParam16AddrTable},
        {receiver<RecevedArpeggioPartParam8>, sysExArpPartParam8SpecTable, sysExPerfArpPartParam8AddrTable,
         sysExMultiArpPartParam8AddrTable},
        {receiver<RecevedArpeggioPartParam16>, sysExArpPartParam16SpecTable, sysExPerfArpPartParam16AddrTable,
         sysExMultiArpPartParam16AddrTable},
        {receiver<ForVoiceMode<RecevedArpeggioCommonParam8>>, sysExArpCommonParam8SpecTable,
         sysExNormalVoiceArpCommonParam8AddrTable, sysExDrumVoiceArpCommonParam8AddrTable},
        {receiver<ForVoiceMode<RecevedArpeggioCommonParam16>>, sysExArpCommonParam16SpecTable,
         sysExNormalVoiceArpCommonParam16AddrTable, sysExDrumVoiceArpCommonParam16AddrTable},
        {receiver<ForVoiceMode<RecevedArpeggioPartParam8>>, sysExArpPartParam8SpecTable,
         sysExNormalVoiceArpPartParam8AddrTable, sysExDrumVoiceArpPartParam8AddrTable},
        {receiver<ForVoiceMode<RecevedArpeggioPartParam16>>, sysExArpPartParam16SpecTable,
         sysExNormalVoiceArpPartParam16AddrTable, sysExDrumVoiceArpPartParam16AddrTable},
    };
    return blocks;
}

} // namespace CMA
