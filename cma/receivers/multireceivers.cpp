/*
 * Ties the parameter blocks of the multi model to the system exclusive addresses at which they are
 * received. Each receiver type is a shared template given a lambda that finds its leaf, with
 * in.number choosing the part where there are several. Two part receivers replace the handling of
 * single parameter changes, for bank selection and for bytes or masks that hold several switches.
 * The table at the end joins receivers, sizes and addresses, and uses some receivers a second time
 * for voice mode.
 */
#include "cma/receivers/receivedblocks.h"
#include "cma/receivers/receivedtexts.h"
#include "cma/tables/sysexsizes.h"

namespace CMA {

namespace {

// clang-format off
using RecevedMultiCommonName        = ReceivedText  <[](In in) -> auto& { return in.multi().common.name; }, Colons::Blanked>;
using RecevedMultiReverbParam8      = ReceivedBlock <[](In in) -> auto& { return in.multi().reverb.param8; }>;
using RecevedMultiReverbParam16     = ReceivedEffect<[](In in) -> auto& { return in.multi().reverb.param16; }>;
using RecevedMultiChorusParam8      = ReceivedBlock <[](In in) -> auto& { return in.multi().chorus.param8; }>;
using RecevedMultiChorusParam16     = ReceivedEffect<[](In in) -> auto& { return in.multi().chorus.param16; }>;
using RecevedMultiInsertionAParam16 = ReceivedEffect<[](In in) -> auto& { return in.multi().adInsertion.blocks.getElement(0)->param16; }>;
using RecevedMultiInsertionBParam16 = ReceivedEffect<[](In in) -> auto& { return in.multi().adInsertion.blocks.getElement(1)->param16; }>;
using RecevedMultiMasterEqParam8    = ReceivedBlock <[](In in) -> auto& { return in.multi().masterEq.param8; }>;
using RecevedMultiMasterEffParam8   = ReceivedBlock <[](In in) -> auto& { return in.multi().masterEffect.param8; }>;
using RecevedMultiMasterEffParam16  = ReceivedEffect<[](In in) -> auto& { return in.multi().masterEffect.param16; }>;
using RecevedMultiPartEqParam8      = ReceivedBlock <[](In in) -> auto& { return in.multi().parts.getElement(in.number)->eq.param8; }>;
using RecevedMultiAudioInPartParam8 = ReceivedBlock <[](In in) -> auto& { return in.multi().audioInputParts.getElement(in.number)->param8; }>;
using RecevedMultiCommonParam8      = ReceivedPackedBlock<[](In in) -> auto& { return in.multi().common.param8; }, multiCommonPacked>;

using PartVoice  = ReceivedBlock      <[](In in) -> auto& { return in.multi().parts.getElement(in.number)->voice; }>;
using PartParam8 = ReceivedPackedBlock<[](In in) -> auto& { return in.multi().parts.getElement(in.number)->param8; }, multiPartPacked>;
// clang-format on

// A bank select counts when its program number arrives.
struct RecevedMultiPartVoice : PartVoice {
    // Three messages work together here. The two bank bytes are merely stored in the part's bank
    // select tool and report success without a change to the model; the third, the program number,
    // applies them. A sender therefore has to send the bank bytes first, or the program number is
    // taken with the bank bytes that the tool held before.
    static std::uint32_t receivedParameterChange(In in) {
        auto& bankSelect = *in.assistant.getBankSelectManagementTool(in.number);
        if (in.index == ProgramSelector::Msb) bankSelect.setMsb(in.data[0]);
        if (in.index == ProgramSelector::Lsb) bankSelect.setLsb(in.data[0]);
        if (in.index != ProgramSelector::ProgramNumber) return JOB::Result_Success;

        auto& part = *in.multi().parts.getElement(in.number);
        // The bank has to be selected before its index is read below, since the highest program
        // number allowed depends on the bank that the part has by then.
        bankSelect.selectBank(part.voice, ProgramBanks::ofVoices(true));
        const auto bank = part.programs(true).currentBankSelectIndx();
        // Banks differ in size, so the number is held to the last program of this one. In a bank
        // of 64 programs, 100 is written as 63 and 10 stays 10.
        return write(in, std::min<std::uint8_t>(in.data[0], voiceProgramNumberSum[bank] - 1));
    }
};

// Sorts the parameters of a part by how their data is laid out. Detune is joined from its data
// bytes, the insertion switch is a mask for all parts, and a packed byte of a performance gets
// some bits forced on. Everything else is left to the base receiver.
struct RecevedMultiPartParam8 : PartParam8 {
    static std::uint32_t receivedParameterChange(In in) {
        using namespace MultiPartParam8;
        if (in.index == Detune) return write(in, joinData(in.data, 4));
        if (in.index == InsertionSwitch) return switchInsertions(in);
        // The lookup is made for performances alone. In other modes the pointer is null, as it is
        // for an index that isn't packed, and both cases end in the base receiver without forced
        // bits.
        const auto* packed =
            in.assistant.isStatePerformance() ? findPacked(multiPartPacked, in.index) : nullptr;
        return packed ? unpack(in, packed, in.data[0] | alwaysReceived(packed->byte))
                      : PartParam8::receivedParameterChange(in);
    }

private:
    // The parts of a performance can't refuse some messages.
    static std::uint8_t alwaysReceived(std::uint8_t byte) {
        // Gives the bits of this one byte that belong to the three receive switches. They are
        // combined with the data by OR, so a 0 sent for such a switch still arrives as 1, while
        // the other bits pass as they were sent. A byte with none of the three gives 0 and changes
        // nothing.
        return packedByte(multiPartPacked, byte, [](std::uint16_t index) {
            using namespace MultiPartParam8;
            return index == ReceiveBankSelect || index == ReceiveProgramChange || index == ReceivePan;
        });
    }

    // Of all parts, whatever the mode. Each is written under the limit that holds at its turn.
    static std::uint32_t switchInsertions(In in) {
        // One number carries a bit for each part, counted from bit 0, and one for the audio input.
        // A mask of 5, binary 101, turns parts 0 and 2 on and part 1 off.
        const auto mask = joinData(in.data, 7);
        const auto isOn = [mask](int bit) { return static_cast<std::uint8_t>(mask >> bit & 1); };
        auto& multi = in.multi();
        {
            // The braces end this scope before the audio input is written. The part switches are
            // written under the silent group, the last write under the group that was set before.
            const GroupIdScope scope(in.assistant.getGroupIdTool(), GroupId_Silent);
            // Parts take their turn in ascending order. One that goes off makes room for higher
            // parts, but not for lower ones, which were written already.
            for (std::uint16_t part = 0; part < multi.getPartSum(); ++part)
                multi.parts.getElement(part)->param8.write(MultiPartParam8::InsertionSwitch, isOn(part),
                                                           true);
        }
        // The audio input has a bit of its own in the same mask, so it is written even if no part
        // changes.
        multi.audioInputParts.getElement(0)->param8.write(AudioInputPartParam8::InsertionSwitch,
                                                          isOn(audioInputInsertionBit), true);
        return JOB::Result_Success;
    }
};

} // namespace

// Each row names a receiver, its table of sizes and two address tables. In the first rows these
// are the addresses of performances and of multis; in the last five, wrapped in ForVoiceMode,
// those of normal and drum voices. A row's size table has to fit both address tables, as they
// share it.
std::span<const ReceivedAddresses> multiReceivers() {
    static constexpr ReceivedAddresses blocks[] = {
        {receiver<RecevedMultiCommonName>, nameSizes, sysExPerfNameAddrTable, sysExMultiNameAddrTable},
        {receiver<RecevedMultiCommonParam8>, sysExMultiCommonParam8SpecTable, sysExPerfCommonParam8AddrTable,
         sysExMultiCommonParam8AddrTable},
        {receiver<RecevedMultiReverbParam8>, sysExMultiReverbParam8SpecTable, sysExPerfReverbParam8AddrTable,
         sysExMultiReverbParam8AddrTable},
        {receiver<RecevedMultiReverbParam16>, sysExMultiReverbParam16SpecTable,
         sysExPerfReverbParam16AddrTable, sysExMultiReverbParam16AddrTable},
        {receiver<RecevedMultiChorusParam8>, sysExMultiChorusParam8SpecTable, sysExPerfChorusParam8AddrTable,
         sysExMultiChorusParam8AddrTable},
        {receiver<RecevedMultiChorusParam16>, sysExMultiChorusParam16SpecTable,
         sysExPerfChorusParam16AddrTable, sysExMultiChorusParam16AddrTable},
        {receiver<RecevedMultiInsertionAParam16>, sysExMultiInsAParam16SpecTable,
         sysExPerfInsAParam16AddrTable, sysExMultiInsAParam16AddrTable},
        {receiver<RecevedMultiInsertionBParam16>, sysExMultiInsBParam16SpecTable,
         sysExPerfInsBParam16AddrTable, sysExMultiInsBParam16AddrTable},
        {receiver<RecevedMultiMasterEqParam8>, sysExMasterEqParam8SpecTable, sysExPerfMasterEqParam8AddrTable,
         sysExMultiMasterEqParam8AddrTable},
        {receiver<RecevedMultiMasterEffParam8>, sysExMasterEffectParam8SpecTable,
         sysExPerfMasterEffectParam8AddrTable, sysExMultiMasterEffectParam8AddrTable},
        {receiver<RecevedMultiMasterEffParam16>, sysExMasterEffectParam16SpecTable,
         sysExPerfMasterEffectParam16AddrTable, sysExMultiMasterEffectParam16AddrTable},
        {receiver<RecevedMultiPartVoice>, sysExMultiPartVoiceSpecTable, sysExPerfPartVoiceAddrTable,
         sysExMultiPartVoiceAddrTable},
        {receiver<RecevedMultiPartParam8>, sysExMultiPartParam8SpecTable, sysExPerfPartParam8AddrTable,
         sysExMultiPartParam8AddrTable},
        {receiver<RecevedMultiPartEqParam8>, sysExMultiPartEqParam8SpecTable, sysExPerfPartEqParam8AddrTable,
         sysExMultiPartEqParam8AddrTable},
        {receiver<RecevedMultiAudioInPartParam8>, sysExMultiAudioPartParam8SpecTable,
         sysExPerfAudioPartParam8AddrTable, sysExMultiAudioPartParam8AddrTable},
        {receiver<ForVoiceMode<RecevedMultiReverbParam8>>, sysExMultiReverbParam8SpecTable,
         sysExNormalVoiceReverbParam8AddrTable, sysExDrumVoiceReverbParam8AddrTable},
        {receiver<ForVoiceMode<RecevedMultiReverbParam16>>, sysExMultiReverbParam16SpecTable,
         sysExNormalVoiceReverbParam16AddrTable, sysExDrumVoiceReverbParam16AddrTable},
        {receiver<ForVoiceMode<RecevedMultiChorusParam8>>, sysExMultiChorusParam8SpecTable,
         sysExNormalVoiceChorusParam8AddrTable, sysExDrumVoiceChorusParam8AddrTable},
        {receiver<ForVoiceMode<RecevedMultiChorusParam16>>, sysExMultiChorusParam16SpecTable,
         sysExNormalVoiceChorusParam16AddrTable, sysExDrumVoiceChorusParam16AddrTable},
        {receiver<ForVoiceMode<RecevedMultiPartEqParam8>>, sysExMultiPartEqParam8SpecTable,
         sysExNormalVoicePartEqParam8AddrTable, sysExDrumVoicePartEqParam8AddrTable},
    };
    // The array is static, so the span stays valid after the return.
    return blocks;
}

} // namespace CMA
