/*
 * Determines how messages about the system, master and remote control parameters are written to
 * the model and how requests for them are answered. Most receivers are templates filled with a
 * lambda that finds the block, where in.number chooses among equal ones. The structs below differ
 * from these in how they read the data or in what they do with it. systemReceivers() joins each
 * receiver to its data sizes and addresses, and SystemExclusiveHolder enters them in its map when
 * it is built. From then on in.index is the position in the address table, so that table has to
 * follow the order of the block's parameters.
 */
#include "cma/receivers/receivedblocks.h"
#include "cma/receivers/receivedtexts.h"
#include "cma/tables/sysexsizes.h"

namespace CMA {

namespace {

// Texts of the remote control are answered through this method instead of the default one of
// ReceivedText. It is called with the same arguments, the address, one character and three times
// -1, so both methods have to accept those.
constexpr auto SendForRemote = &SendMessageTools::sendParameterChangeEx;

// clang-format off
using RecevedMicroTuningName               = ReceivedText  <[](In in) -> auto& { return in.system().microTunings.getElement(in.number)->name; }, Colons::Kept>;
using RecevedQuickSetupName                = ReceivedText  <[](In in) -> auto& { return in.system().quickSetups.getElement(in.number)->name; }, Colons::Kept>;
using RecevedSystemInsertionAParam16       = ReceivedEffect<[](In in) -> auto& { return in.system().adInsertion.blocks.getElement(0)->param16; }>;
using RecevedSystemInsertionBParam16       = ReceivedEffect<[](In in) -> auto& { return in.system().adInsertion.blocks.getElement(1)->param16; }>;
using RecevedSystemSeqSetupParam8          = ReceivedBlock <[](In in) -> auto& { return in.system().sequencer.param8; }>;
using RecevedSystemRemoteParam8            = ReceivedBlock <[](In in) -> auto& { return in.system().remote.param8; }>;
using RecevedSystemMasterEqParam8          = ReceivedBlock <[](In in) -> auto& { return in.system().masterEq.param8; }>;
using RecevedSystemMasterEffParam16        = ReceivedEffect<[](In in) -> auto& { return in.system().masterEffect.param16; }>;
using RecevedSystemMasterEffParam8         = ReceivedBlock <[](In in) -> auto& { return in.system().masterEffect.param8; }>;
using RecevedSystemMicroTuningParam8       = ReceivedBlock <[](In in) -> auto& { return in.system().microTunings.getElement(in.number)->param8; }>;
using RecevedSystemAudioInPartParam8       = ReceivedBlock <[](In in) -> auto& { return in.system().audioInputParts.getElement(in.number)->param8; }>;
using RecevedSystemQuickSetupParam8        = ReceivedBlock <[](In in) -> auto& { return in.system().quickSetups.getElement(in.number)->param8; }>;
using RecevedSystemParam8                  = ReceivedPackedBlock<[](In in) -> auto& { return in.system().system.param8; }, systemPacked>;
using SystemParam16                        = ReceivedBlock <[](In in) -> auto& { return in.system().system.param16; }>;

using RecevedMasterCommonName              = ReceivedText  <[](In in) -> auto& { return in.master().common.name; }, Colons::Blanked>;
using RecevedMasterCommonParam8            = ReceivedPackedBlock<[](In in) -> auto& { return in.master().common.param8; }, masterCommonPacked>;
using RecevedMasterZoneParam8              = ReceivedPackedBlock<[](In in) -> auto& { return in.master().zone.getElement(in.number)->param8; }, masterZonePacked>;

using RecevedRemoteCommonTemplateName      = ReceivedText  <[](In in) -> auto& { return in.remote().common.templateName; }, Colons::Blanked, SendForRemote>;
using RecevedRemoteCommonVSTiName          = ReceivedText  <[](In in) -> auto& { return in.remote().common.vstiName; }, Colons::Blanked, SendForRemote>;
using RecevedRemoteCommonParam8            = ReceivedBlock <[](In in) -> auto& { return in.remote().common.param8; }>;
using RecevedRemoteControllerParameterName = ReceivedText  <[](In in) -> auto& { return in.remote().controllers.getElement(in.number)->parameterName; }, Colons::Kept, SendForRemote>;
using RecevedRemoteControllerParam8        = ReceivedBlock <[](In in) -> auto& { return in.remote().controllers.getElement(in.number)->param8; }>;
// clang-format on

// "Master Tune" has half a byte in each data byte.
struct RecevedSystemParam16 : SystemParam16 {
    // Four data bytes 00 04 00 00 make 0x0400, which is 1024; with seven bits from each they would
    // make 65536. Only the low half of a byte counts, so 1F is read as F. This hides the method of
    // the base without being virtual, so the table below has to name this struct and not
    // SystemParam16. Requests still go to the inherited method.
    static std::uint32_t receivedParameterChange(In in) { return write(in, joinData(in.data, 4)); }
};

// The id of the parameter that a controller moves, which comes in one message.
struct RecevedRemoteControllerParameterId {
    // Sizes are read by the position of the address, so with this single entry the address table
    // may have no existing address after its first. The holder drops a message with more or fewer
    // than nine data bytes.
    static constexpr std::uint8_t sizes[] = {9};

    // Unlike the names, which travel character by character, the id is replaced as a whole, and
    // in.index plays no part.
    static std::uint32_t receivedParameterChange(In in) {
        return write(in, std::string(in.data.begin(), in.data.end()));
    }
    // Its updater sends it.
    static std::uint32_t receivedRequest(In in) { return write(in, idOf(in).getString()); }

private:
    // The number comes from the series that starts at 0x01 0x10: a message with the middle byte
    // 0x12 is about the controller with number 2, as long as there are that many.
    static ModelLeafStr<10>& idOf(In in) {
        return in.remote().controllers.getElement(in.number)->parameterId;
    }
    // Changes and requests both end here. A request writes back the text that the model already
    // holds, so the id stays the same and the write serves to have it sent. It therefore depends
    // on an updater that reacts to an unchanged text too.
    static std::uint32_t write(In in, const std::string& id) {
        idOf(in).setString(id.c_str(), true);
        return JOB::Result_Success;
    }
};

// The template that is selected, and the number that it is stored under.
struct ReceiveRemoteTemplateNumber {
    // One address sets a value and the other starts an operation. Every index but
    // ControlTemplateNumber counts as an order to store, so no other parameter of this block may
    // get an address in the table without a branch of its own here.
    static std::uint32_t receivedParameterChange(In in) {
        if (in.index == ControlTemplateNumber)
            in.additional().remote.param8.write(ControlTemplateNumber, in.data[0], true);
        else
            in.assistant.ask(StoreRemote{.number = in.data[0]});
        return JOB::Result_Success;
    }
    // Storing is an operation and has no value to report, so a request for it succeeds without an
    // answer being sent.
    static std::uint32_t receivedRequest(In in) {
        if (in.index == ControlTemplateNumber) answer(in.additional().remote.param8, ControlTemplateNumber);
        return JOB::Result_Success;
    }

private:
    static constexpr auto ControlTemplateNumber = ADD::RemoteParam8::ControlTemplateNumber;
};

} // namespace

std::span<const ReceivedAddresses> systemReceivers() {
    // The spans that are returned point into this array, so it has to be static to outlive the
    // call. In each row the sizes and the addresses belong together by position. Where two rows
    // share an address, the upper one receives it, and this list as a whole comes before those of
    // the multi and voice blocks. The master EQ, master effect and audio input parts of the system
    // stand at address tables that have the voice in their names.
    static constexpr ReceivedAddresses blocks[] = {
        {receiver<RecevedSystemParam8>, sysExSystemParam8SpecTable, sysExSystemParam8AddrTable},
        {receiver<RecevedSystemParam16>, sysExSystemParam16SpecTable, sysExSystemParam16AddrTable},
        {receiver<RecevedSystemInsertionAParam16>, sysExADInsAParam16SpecTable, sysExADInsAParam16AddrTable},
        {receiver<RecevedSystemInsertionBParam16>, sysExADInsBParam16SpecTable, sysExADInsBParam16AddrTable},
        {receiver<RecevedSystemSeqSetupParam8>, sysExSeqSetupParam8SpecTable,
         sysExSystemSeqSetupParam8AddrTable},
        {receiver<RecevedSystemRemoteParam8>, sysExRemoteParam8SpecTable, sysExSystemRemoteParam8AddrTable},
        {receiver<RecevedSystemMasterEqParam8>, sysExMasterEqParam8SpecTable,
         sysExVoiceMasterEqParam8AddrTable},
        {receiver<RecevedSystemMasterEffParam16>, sysExMasterEffectParam16SpecTable,
         sysExVoiceMasterEffectParam16AddrTable},
        {receiver<RecevedSystemMasterEffParam8>, sysExMasterEffectParam8SpecTable,
         sysExVoiceMasterEffectParam8AddrTable},
        {receiver<RecevedSystemMicroTuningParam8>, sysExMicroTuningParam8SpecTable,
         sysExSystemMicroTuningParam8AddrTable},
        {receiver<RecevedMicroTuningName>, nameSizes, sysExMicroTuningNameAddrTable},
        {receiver<RecevedSystemAudioInPartParam8>, sysExMultiAudioPartParam8SpecTable,
         sysExVoiceAudioPartParam8AddrTable},
        {receiver<RecevedQuickSetupName>, nameSizes, sysExQuickSetupNameAddrTable},
        {receiver<RecevedSystemQuickSetupParam8>, sysExQuickSetupParam8SpecTable,
         sysExSystemQuickSetupParam8AddrTable},
        {receiver<RecevedMasterCommonName>, nameSizes, sysExMasterNameAddrTable},
        {receiver<RecevedMasterCommonParam8>, sysExMasterCommonParam8SpecTable,
         sysExMasterCommonParam8AddrTable},
        {receiver<RecevedMasterZoneParam8>, sysExMasterZoneParam8SpecTable, sysExMasterZoneParam8AddrTable},
        {receiver<RecevedRemoteCommonTemplateName>, nameSizes, sysExRemoteTemplateNameAddrTable},
        {receiver<RecevedRemoteCommonVSTiName>, nameSizes, sysExRemoteVSTiNameAddrTable},
        {receiver<RecevedRemoteCommonParam8>, sysExRemoteCommonParam8SpecTable,
         sysExRemoteCommonParam8AddrTable},
        {receiver<RecevedRemoteControllerParameterName>, nameSizes, sysExRemoteControllerNameAddrTable},
        {receiver<RecevedRemoteControllerParameterId>, RecevedRemoteControllerParameterId::sizes,
         sysExRemoteControllerIdAddrTable},
        {receiver<RecevedRemoteControllerParam8>, sysExRemoteControllerParam8SpecTable,
         sysExRemoteControllerParam8AddrTable},
        {receiver<ReceiveRemoteTemplateNumber>, sysExAddRemoteParam8SpecTable, sysExAddRemoteParam8AddrTable},
    };
    return blocks;
}

} // namespace CMA
