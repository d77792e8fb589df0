#pragma once

#include "cma/jobs/eventtypes.h"
#include "cma/models/jobresults.h"
#include "contsrv/contenttypes.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <type_traits>

// What the assistant can be asked for. A request is a struct that names its event; it travels as an event
// whose items are the kind and the members, in their order, each in a slot of 4 bytes.
namespace CMA {

namespace JOB {

// An event can stand for up to three requests.
enum Kind : std::uint8_t {
    Kind_Main = 1,  // 0 too
    Kind_End = 2,   // or recall what was kept
    Kind_Begin = 3, // or keep the edited program
};

} // namespace JOB

// The number of a part, which is checked when the request is read.
struct PartNumber {
    static constexpr std::uint16_t Sum = 16;
    constexpr operator std::uint16_t() const { return number; }

    std::uint16_t number;
};

// Requests without items.
template <std::uint32_t Event, JOB::Kind Kind = JOB::Kind_Main>
struct Ask {
    static constexpr auto event = Event;
    static constexpr auto kind = Kind;
};
template <std::uint32_t Event>
using Begin = Ask<Event, JOB::Kind_Begin>;
template <std::uint32_t Event>
using End = Ask<Event, JOB::Kind_End>;

template <std::uint32_t Event, JOB::Kind Kind>
struct AskForPart {
    static constexpr auto event = Event;
    static constexpr auto kind = Kind;
    PartNumber part;
};

// Voices

// With `isSelected`, the voice takes the place of another one, which is kept for the edit recall.
struct ReflectVoice {
    static constexpr auto event = EvtTyp_ReflectOfVoice;
    std::uint32_t number; // of its content
    PartNumber part;
    bool isSelected;
};
struct ReflectMetronome {
    static constexpr auto event = EvtTyp_ReflectOfMetronome;
    std::uint16_t part;
    std::uint8_t msb, lsb, program;
};
struct ReflectWaveform {
    static constexpr auto event = EvtTyp_ReflectOfWaveform;
    std::uint16_t part, element, waveform;
    std::uint8_t bank;
};
// For the voice of voice mode.
struct StoreVoice {
    static constexpr auto event = EvtTyp_StoreOfVoice;
    std::uint8_t msb, lsb, program;
    bool isLoaded = false; // once it is stored
};
struct StoreMixVoice {
    static constexpr auto event = EvtTyp_StoreOfMixVoice;
    PartNumber part;
    std::uint8_t msb, lsb, program;
    bool unused = false;
};
struct InitNormalVoice {
    static constexpr auto event = EvtTyp_JobVoiceInit_Normal;
    bool all, waves, common;
    std::uint8_t elements; // a bit for each
};
struct InitDrumVoice {
    static constexpr auto event = EvtTyp_JobVoiceInit_Drum;
    bool all, waves, common, oneKey;
    std::uint8_t key;
};
struct EnableVoiceRecall {
    static constexpr auto event = EvtTyp_JobVoiceRecall;
    bool isEnabled;
};
using BeginVoiceComparison = AskForPart<EvtTyp_RecallCompareOfVoice, JOB::Kind_Begin>;
using EndVoiceComparison = AskForPart<EvtTyp_RecallCompareOfVoice, JOB::Kind_End>;
using BeginVoiceTrial = AskForPart<EvtTyp_TryComparisonOfVoice, JOB::Kind_Begin>;
using EndVoiceTrial = AskForPart<EvtTyp_TryComparisonOfVoice, JOB::Kind_End>;
struct TryVoice {
    static constexpr auto event = EvtTyp_TryComparisonOfVoice;
    std::uint8_t msb, lsb, program;
    PartNumber part;
    bool unused = true;
};

// The search for a voice by category, in voice mode and for a part of a multi.
template <std::uint32_t Event>
struct BeginSearch {
    static constexpr auto event = Event;
    static constexpr auto kind = JOB::Kind_Begin;
    PartNumber part;
    bool keepEdited;
};
template <std::uint32_t Event>
struct EndSearch {
    static constexpr auto event = Event;
    static constexpr auto kind = JOB::Kind_End;
    PartNumber part;
    bool goBack, withEdited;
};
using BeginVoiceSearch = BeginSearch<EvtTyp_TryComparisonOfVoiceCtgrySrch>;
using EndVoiceSearch = EndSearch<EvtTyp_TryComparisonOfVoiceCtgrySrch>;
using BeginMixVoiceSearch = BeginSearch<EvtTyp_TryComparisonOfMultiVceCtgrySrch>;
using EndMixVoiceSearch = EndSearch<EvtTyp_TryComparisonOfMultiVceCtgrySrch>;
struct ReflectFoundVoice {
    static constexpr auto event = EvtTyp_TryComparisonOfVoiceCtgrySrch;
    std::uint32_t number;
    PartNumber part;
    bool isSelected;
};
struct ReflectFoundMixVoice {
    static constexpr auto event = EvtTyp_TryComparisonOfMultiVceCtgrySrch;
    std::uint8_t msb, lsb, program;
    PartNumber part;
    bool unused = true;
};

// Multis and demos

struct ReflectMulti {
    static constexpr auto event = EvtTyp_ReflectOfMulti;
    ContSrv::_ContType type;
    std::uint32_t number;
    bool isSelected;
};
struct ReflectMultiAtPreStore {
    static constexpr auto event = EvtTyp_ReflectOfMultiAtPreStore;
    std::uint32_t number;
};
struct ReflectMultiCommon {
    static constexpr auto event = EvtTyp_ReflectOfMultiCommonBlock;
    std::uint32_t number;
    bool unused, isSelected;
};
struct ReflectDemoCommon {
    static constexpr auto event = EvtTyp_ReflectOfDemoCommonBlock;
    std::uint32_t number;
    bool isSelected;
};
// Behind the last part comes AllPartsDone: the instrument is to hear that the program has changed.
template <std::uint32_t Event>
struct ReflectPart {
    static constexpr auto event = Event;
    static constexpr std::uint8_t AllPartsDone = 16;
    std::uint8_t part;
    bool unused = false;
};
using ReflectMultiPart = ReflectPart<EvtTyp_ReflectOfMultiPartBlock>;
using ReflectDemoPart = ReflectPart<EvtTyp_ReflectOfDemoPartBlock>;
using ReflectPerfPart = ReflectPart<EvtTyp_ReflectOfPerfPartBlock>;
struct StoreMix {
    static constexpr auto event = EvtTyp_StoreOfMix;
    static constexpr std::uint8_t TellInstrument = 2;
    std::uint8_t number;
    bool copyMixingVoices = false, isSelected = false;
    std::uint8_t notice = 0;
};
// With `all` and `gm`, the multi loses its mixing voices.
struct InitMix {
    static constexpr auto event = EvtTyp_JobMixInit;
    bool all, gm, common = false;
    std::uint16_t parts = 0; // a bit for each
    std::uint8_t audioInputParts = 0;
};
struct Effects {
    bool chorus, reverb, masterEffect, masterEq;
};
// A block is the common one, 0, a part, from 1 on, or an audio input.
struct CopyMixPart {
    static constexpr auto event = EvtTyp_JobMixCopy_Part;
    bool fromStored;
    std::uint8_t number, source, target;
};
struct CopyMixVoice {
    static constexpr auto event = EvtTyp_JobMixCopy_Voice;
    std::uint8_t bankIndex, program;
    Effects effects;
};
struct CopyMixPerf {
    static constexpr auto event = EvtTyp_JobMixCopy_Perf;
    std::uint8_t bankIndex, program;
    Effects effects;
    bool insertion, insertionSwitch;
    std::uint16_t part; // the first one to copy to
};
struct TryMulti {
    static constexpr auto event = EvtTyp_TryComparisonOfMulti;
    std::uint8_t number;
};
// The voice of a part of a stored program. The reply gets its content number, or ContentNumber_Void.
struct GetVoiceOfPart {
    static constexpr auto event = EvtTyp_GetProgramNumberForAppointPart;
    ContSrv::_ContType type;
    std::uint32_t number;
    std::uint16_t part;
};

// Performances

template <std::uint32_t Event>
struct SelectPerf {
    static constexpr auto event = Event;
    std::uint8_t msb, lsb, number;
};
using ReflectPerf = SelectPerf<EvtTyp_ReflectOfPerf>;
using TryPerf = SelectPerf<EvtTyp_TryComparisonOfPerf>;
using ReflectFoundPerf = SelectPerf<EvtTyp_TryComparisonOfPerfCtgrySrch>;
struct ReflectPerfCommon {
    static constexpr auto event = EvtTyp_ReflectOfPerfCommonBlock;
    std::uint8_t msb, lsb, number;
    bool unused, alsoUnused = true;
};
struct StorePerf {
    static constexpr auto event = EvtTyp_JobPerformanceStore;
    std::uint8_t msb, lsb, number;
    bool isSelected;
};
struct InitPerf {
    static constexpr auto event = EvtTyp_JobPerfInit;
    bool all, common, part1, part2, part3, part4, audioInputs;
};
struct CopyPerfPart {
    static constexpr auto event = EvtTyp_JobPerfCopy_Part;
    bool fromEdited;
    std::uint8_t msb = 0, lsb = 0, number = 0, source, target;
};
struct CopyPerfVoice {
    static constexpr auto event = EvtTyp_JobPerfCopy_Voice;
    std::uint8_t msb, lsb, program;
    Effects effects;
};
struct EnablePerfRecall {
    static constexpr auto event = EvtTyp_JobPerfRecall;
    bool isEnabled;
};
struct BeginPerfSearch {
    static constexpr auto event = EvtTyp_TryComparisonOfPerfCtgrySrch;
    static constexpr auto kind = JOB::Kind_Begin;
    bool keepEdited;
};
struct EndPerfSearch {
    static constexpr auto event = EvtTyp_TryComparisonOfPerfCtgrySrch;
    static constexpr auto kind = JOB::Kind_End;
    bool goBack, withEdited;
};
// The search for a voice of a performance, or for one that the performance creator adds.
struct BeginPerfVoiceSearch {
    static constexpr auto event = EvtTyp_TryComparisonOfPerfVceCtgrySrch;
    static constexpr auto kind = JOB::Kind_Begin;
    bool keepEdited;
    PartNumber userPart;
    std::uint8_t creation, origin; // as PerformanceCreator names them
    std::uint8_t targetPart;
};
struct ReflectFoundPerfVoice {
    static constexpr auto event = EvtTyp_TryComparisonOfPerfVceCtgrySrch;
    std::uint8_t msb, lsb, program, splitPoint, splitSide;
};
struct EndPerfVoiceSearch {
    static constexpr auto event = EvtTyp_TryComparisonOfPerfVceCtgrySrch;
    static constexpr auto kind = JOB::Kind_End;
    bool goBack, withEdited;
};

// Masters and remote templates

struct ReflectMaster {
    static constexpr auto event = EvtTyp_ReflectOfMaster;
    std::uint8_t number;
};
struct StoreMaster {
    static constexpr auto event = EvtTyp_StoreOfMaster;
    std::uint8_t number;
    bool isSelected;
};
struct InitMaster {
    enum Layout : std::uint8_t {
        Layout_Split,
        Layout_FourZones,
        Layout_Layer // and all others
    };
    static constexpr auto event = EvtTyp_JobMasterInit;
    bool all, common;
    bool zones; // laid out, unless `all` is set
    std::uint8_t layout = 0, channelA = 0, channelB = 0, splitPoint = 0;
};
// While locked, the master keeps its values whatever is written.
struct LockMaster {
    static constexpr auto event = EvtTyp_ChangeLockStateOfMasterModel;
    bool isLocked;
};
struct ReflectRemote {
    static constexpr auto event = EvtTyp_ReflectOfRemote;
    std::uint8_t number;
};
struct StoreRemote {
    static constexpr auto event = EvtTyp_StoreOfRemote;
    std::uint8_t number;
    bool isCurrent = false; // it becomes the instrument's
};

template <typename Request>
constexpr JOB::Kind kindOf() {
    if constexpr (requires { Request::kind; })
        return Request::kind;
    else
        return JOB::Kind_Main;
}

namespace Members {

struct Anything {
    template <typename T>
    operator T() const;
};

template <typename T, typename... Found>
consteval int count() {
    if constexpr (requires { T{Found{}..., Anything{}}; })
        return count<T, Found..., Anything>();
    else
        return sizeof...(Found);
}

// Hands the operation each member of a plain struct, in their order.
template <typename T, typename Operation>
void forEach(T& object, Operation operation) {
    constexpr int sum = count<std::remove_const_t<T>>();
    const auto each = [&](auto&... members) { (operation(members), ...); };
    static_assert(sum <= 7);
    if constexpr (sum == 1) {
        auto& [a] = object;
        each(a);
    } else if constexpr (sum == 2) {
        auto& [a, b] = object;
        each(a, b);
    } else if constexpr (sum == 3) {
        auto& [a, b, c] = object;
        each(a, b, c);
    } else if constexpr (sum == 4) {
        auto& [a, b, c, d] = object;
        each(a, b, c, d);
    } else if constexpr (sum == 5) {
        auto& [a, b, c, d, e] = object;
        each(a, b, c, d, e);
    } else if constexpr (sum == 6) {
        auto& [a, b, c, d, e, f] = object;
        each(a, b, c, d, e, f);
    } else if constexpr (sum == 7) {
        auto& [a, b, c, d, e, f, g] = object;
        each(a, b, c, d, e, f, g);
    }
}

} // namespace Members

template <typename Items>
void writeItems(EvtSrv::MemoryHolder& out, const Items& items) {
    Members::forEach(items, [&](const auto& item) {
        if constexpr (std::is_class_v<std::remove_cvref_t<decltype(item)>>)
            writeItems(out, item);
        else
            out.write(item);
    });
}

// The event's argument, ready to be sent.
template <typename Request>
EvtSrv::MemoryHolder argumentOf(const Request& request) {
    EvtSrv::MemoryHolder argument;
    argument.write<std::uint8_t>(kindOf<Request>());
    writeItems(argument, request);
    argument.rewind();
    return argument;
}

// Reads the items behind the kind. Those that are missing are 0. False when one names a part that there is
// not.
template <typename Items>
bool readItems(EvtSrv::MemoryHolder& in, Items& items) {
    bool isValid = true;
    Members::forEach(items, [&]<typename Item>(Item& item) {
        if constexpr (std::is_same_v<Item, bool>)
            item = in.read<std::uint8_t>() != 0;
        else if constexpr (std::is_class_v<Item>)
            isValid &= readItems(in, item);
        else
            item = in.read<Item>();
        if constexpr (std::is_same_v<Item, PartNumber>) isValid &= item < PartNumber::Sum;
    });
    return isValid;
}

} // namespace CMA
