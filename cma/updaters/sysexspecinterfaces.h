/*
 * Decides for each parameter of a model to which address a change goes, which number travels and
 * how many data bytes it takes. init() looks at the changed part and notes what the address
 * depends on, such as the type of a voice or the number of a part, so it has to run before
 * address(). The plain blocks choose one of their address tables by mode. The templates with a
 * Base parameter are layers around such a block: each changes one step and leaves the rest to its
 * base. What init() noted stays until the next init(), so an object serves one change at a time.
 */
#pragma once

#include "cma/models/multiparametermodel.h"
#include "cma/models/voiceparametermodel.h"
#include "cma/tables/packedparameters.h"
#include "cma/tables/sysexsizes.h"
#include "cma/updaters/meassagespecinterface.h"

#include <utility>

namespace CMA {

using SysExAddresses = std::span<const SysExAddress>;
using SysExSizes = std::span<const std::uint8_t>;

// A block whose data sizes stand in a table.
template <typename T>
class SONORAK_TARNCMA_EXPORT SizedSpecInterface : public MeassageSpecInterface<T> {
public:
    // The number of sizes is also the number of parameters in the block. The spans here and in the
    // classes below don't own their tables, which have to outlive the object.
    explicit SizedSpecInterface(SysExSizes sizes)
        : MeassageSpecInterface<T>(static_cast<std::uint16_t>(sizes.size())), m_sizes(sizes) {}

    void setValue(std::uint32_t, std::uint16_t index, SysExMessageBuffer& message,
                  std::uint32_t value) const override {
        // An index behind the table gets size 0, for which the buffer appends nothing. Otherwise
        // the size says how many 7-bit bytes carry the value: 300 with size 2 travels as 02 2C.
        message.setData(value, index < m_sizes.size() ? m_sizes[index] : std::uint8_t{0});
    }

private:
    SysExSizes m_sizes;
};

// A block with the same addresses in every mode.
template <typename T>
class SONORAK_TARNCMA_EXPORT MIDIMeassageSpecInterface : public SizedSpecInterface<T> {
public:
    MIDIMeassageSpecInterface(SysExAddresses addresses, SysExSizes sizes)
        : SizedSpecInterface<T>(sizes), m_addresses(addresses) {}

    // The mode is ignored, so a subclass that is limited to certain modes has to test the state
    // before it calls this.
    SysExAddress address(std::uint32_t, std::uint16_t index) const override {
        return this->entry(m_addresses, index);
    }

private:
    SysExAddresses m_addresses;
};

// The modes in which voices are edited for themselves.
constexpr bool isVoiceOrMultiMode(std::uint32_t state) {
    return state == StmcSrv::StateTyp_GeneralVoice || state == StmcSrv::StateTyp_GeneralMulti;
}

// A block of a voice: sent in voice and multi mode, to the addresses of its voice's type.
template <typename T>
class SONORAK_TARNCMA_EXPORT CommonParamsSysExSpecIFaceTableForVoiceMode : public SizedSpecInterface<T> {
public:
    CommonParamsSysExSpecIFaceTableForVoiceMode(SysExAddresses normal, SysExAddresses drum, SysExSizes sizes)
        : SizedSpecInterface<T>(sizes), m_addresses{normal, drum} {}

    // The type comes from the root of the changed part, which must be a VoiceParameterModel
    // because the cast doesn't check it. Without this call the type stays 0 and the normal table
    // is used.
    void init(ModelSrv::ModelPart* part, std::uint32_t) override {
        m_voiceType = static_cast<VoiceParameterModel*>(part->getRoot())->getVoiceType();
    }
    SysExAddress address(std::uint32_t state, std::uint16_t index) const override {
        // A type above DrumVoice has no table, so it gets an empty address before it can serve as
        // an index.
        if (!isVoiceOrMultiMode(state) || m_voiceType > VoiceParameterModel::DrumVoice) return {};
        return this->entry(m_addresses[m_voiceType], index);
    }

protected:
    std::uint8_t m_voiceType = 0;

private:
    SysExAddresses m_addresses[2];
};

class SONORAK_TARNCMA_EXPORT CommonNameSysExSpecIFaceTableForVoiceMode
    : public CommonParamsSysExSpecIFaceTableForVoiceMode<std::uint8_t> {
public:
    // Takes the whole of nameSizes, unlike NameSpecInterface, which cuts the sizes to the number
    // of its addresses.
    CommonNameSysExSpecIFaceTableForVoiceMode(SysExAddresses normal, SysExAddresses drum)
        : CommonParamsSysExSpecIFaceTableForVoiceMode(normal, drum, nameSizes) {}
};

// The same addresses in every mode.
class SONORAK_TARNCMA_EXPORT NameSpecInterface : public MIDIMeassageSpecInterface<std::uint8_t> {
public:
    // first() requires that nameSizes has at least as many entries as there are addresses. The cut
    // leaves one size for each address, and so sets the number of parameters too.
    explicit NameSpecInterface(SysExAddresses addresses)
        : MIDIMeassageSpecInterface(addresses, SysExSizes(nameSizes).first(addresses.size())) {}
};

// A name that is sent in multi mode only.
class SONORAK_TARNCMA_EXPORT CommonNameSysExSpecIFaceTableForPerfMode : public NameSpecInterface {
public:
    using NameSpecInterface::NameSpecInterface;

    SysExAddress address(std::uint32_t state, std::uint16_t index) const override {
        return state == StmcSrv::StateTyp_GeneralMulti ? MIDIMeassageSpecInterface::address(state, index)
                                                       : SysExAddress{};
    }
};

// A block of performances and multis alone.
template <typename T>
class SONORAK_TARNCMA_EXPORT CommonParamsSysExSpecIFaceTableForMultiMode : public SizedSpecInterface<T> {
public:
    CommonParamsSysExSpecIFaceTableForMultiMode(SysExAddresses performance, SysExAddresses multi,
                                                SysExSizes sizes)
        : SizedSpecInterface<T>(sizes), m_performance(performance), m_multi(multi) {}

    // The state alone chooses the table, so init() has nothing to note for this block. In voice
    // mode and any other state the address is empty, unless a subclass handles that state first.
    SysExAddress address(std::uint32_t state, std::uint16_t index) const override {
        switch (state) {
        case StmcSrv::StateTyp_GeneralPerformance:
            return this->entry(m_performance, index);
        case StmcSrv::StateTyp_GeneralMulti:
            return this->entry(m_multi, index);
        default:
            return {};
        }
    }

private:
    SysExAddresses m_performance;
    SysExAddresses m_multi;
};

// A block that every mode has: in voice mode it is that of the current voice.
template <typename T>
class SONORAK_TARNCMA_EXPORT CommonParamsSysExSpecIFaceTableForAllMode
    : public CommonParamsSysExSpecIFaceTableForMultiMode<T> {
    using Base = CommonParamsSysExSpecIFaceTableForMultiMode<T>;

public:
    CommonParamsSysExSpecIFaceTableForAllMode(SysExAddresses performance, SysExAddresses multi,
                                              SysExAddresses normal, SysExAddresses drum, SysExSizes sizes)
        : Base(performance, multi, sizes), m_voice{normal, drum} {}

    // Has to come before an init() in voice mode, which follows this pointer without testing it.
    void initAssistant(Assistant* assistant) override { m_assistant = assistant; }
    // The changed part is no help here, since it needn't belong to a voice: the type is asked of
    // the assistant's voice model 0. Outside voice mode the type isn't used and is set to 0.
    void init(ModelSrv::ModelPart*, std::uint32_t state) override {
        m_voiceType =
            state == StmcSrv::StateTyp_GeneralVoice ? m_assistant->getVoiceModel(0)->getVoiceType() : 0;
    }
    SysExAddress address(std::uint32_t state, std::uint16_t index) const override {
        if (state != StmcSrv::StateTyp_GeneralVoice) return Base::address(state, index);
        // The comparison keeps the index within the two voice tables. Other types get an empty
        // address.
        return m_voiceType < 2 ? this->entry(m_voice[m_voiceType], index) : SysExAddress{};
    }

private:
    SysExAddresses m_voice[2];
    Assistant* m_assistant = nullptr;
    std::uint8_t m_voiceType = 0;
};

// Effects: the two bytes of the type travel together, with the second one.
template <typename Base>
class SONORAK_TARNCMA_EXPORT EffectTypeSpecInterface : public Base {
public:
    using Base::Base;

    // Msb 1 and Lsb 5 give 1 * 128 + 5 = 133, which two data bytes carry as 01 05. Msb is read
    // from the part at this moment, so a change of both has to store Msb before Lsb is reported,
    // or the message would carry the old one.
    std::uint32_t convertValue(ModelSrv::ModelPart* part, std::uint32_t state, std::uint16_t index,
                               const std::uint16_t& value) const override {
        using Effect = EffectParameterSpecTableInterface;
        return index == Effect::Lsb ? this->getValueFromIndx(part, Effect::Msb) * 128u + value
                                    : Base::convertValue(part, state, index, value);
    }
};

// Sends parameters that share a data byte together.
template <typename Base, const auto& Packed>
class SONORAK_TARNCMA_EXPORT PackedSpecInterface : public Base {
public:
    using Base::Base;

    std::uint32_t convertValue(ModelSrv::ModelPart* part, std::uint32_t state, std::uint16_t index,
                               const std::uint8_t& value) const override {
        // A parameter that isn't in the packed table has a data byte to itself and goes to the
        // base unchanged.
        const auto* parameter = findPacked(Packed, index);
        if (!parameter) return Base::convertValue(part, state, index, value);
        // Rebuilds the whole shared byte, because sending the changed parameter alone would
        // overwrite its neighbours. The changed one is taken from `value`, and the others are read
        // from the part.
        return packedByte(Packed, parameter->byte, [&](std::uint16_t i) {
            return i == index ? value : this->getValueFromIndx(part, i);
        });
    }
};

// Adds the number of the changed element, part or zone to the address's middle byte. `Levels` nodes stand
// between its leaf and the node that has the number.
template <typename Base, int Levels = 0>
class SONORAK_TARNCMA_EXPORT NumberedSpecInterface : public Base {
public:
    using Base::Base;

    // The base gets the changed part itself, since it may look up the root from there. Only then
    // does the loop climb: Levels = 0 takes the number at the changed part, and Levels = 1 takes
    // it at its parent.
    void init(ModelSrv::ModelPart* part, std::uint32_t state) override {
        Base::init(part, state);
        for (int level = 0; level < Levels; ++level) part = part->getParentNode();
        m_number = static_cast<std::uint8_t>(this->getParentNodeId(part));
    }
    SysExAddress address(std::uint32_t state, std::uint16_t index) const override {
        auto address = Base::address(state, index);
        // With 0x20 as the table's middle byte, part 3 gets 0x23. The tables therefore list the
        // addresses of number 0 only.
        address.mid += m_number;
        return address;
    }

protected:
    std::uint8_t m_number = 0;
};

using InsParamsSysExSpecIFaceTableForVoiceMode =
    EffectTypeSpecInterface<CommonParamsSysExSpecIFaceTableForVoiceMode<std::uint16_t>>;
using InsLParamsSysExSpecIFaceTableForVoiceMode = InsParamsSysExSpecIFaceTableForVoiceMode;
using EffectParamsSysExSpecIFaceTableForAllMode =
    EffectTypeSpecInterface<CommonParamsSysExSpecIFaceTableForAllMode<std::uint16_t>>;
using MasterEffectParamsSysExSpecIFaceTableForMultiMode =
    EffectTypeSpecInterface<CommonParamsSysExSpecIFaceTableForMultiMode<std::uint16_t>>;
using VoiceCommonParam8SysExSpecInterfaceTable =
    PackedSpecInterface<CommonParamsSysExSpecIFaceTableForVoiceMode<std::uint8_t>, voiceCommonPacked>;
using MultiCommonParam8SysExSpecInterfaceTable =
    PackedSpecInterface<CommonParamsSysExSpecIFaceTableForMultiMode<std::uint8_t>, multiCommonPacked>;
// The voice's type picks the table first, then the number of the element is added to its address.
template <typename T>
using ElementParamsSysExSpecIFaceTableForVoiceMode =
    NumberedSpecInterface<CommonParamsSysExSpecIFaceTableForVoiceMode<T>>;
// The same numbering on top of the tables for performances and multis.
template <typename T>
using PartParamsSysExSpecIFaceTableForMultiMode =
    NumberedSpecInterface<CommonParamsSysExSpecIFaceTableForMultiMode<T>>;

// A part's block that every mode has. In voice mode the table's own middle byte stands.
template <typename T, int Levels = 0>
class SONORAK_TARNCMA_EXPORT PartParamsSysExSpecIFaceTableForAllMode
    : public NumberedSpecInterface<CommonParamsSysExSpecIFaceTableForAllMode<T>, Levels> {
    using Common = CommonParamsSysExSpecIFaceTableForAllMode<T>;
    using Base = NumberedSpecInterface<Common, Levels>;

public:
    using Base::Base;

    // Voice mode calls the common block directly and so leaves out the number, although init() has
    // noted one. Going through Base there would move the address to that of another part.
    SysExAddress address(std::uint32_t state, std::uint16_t index) const override {
        return state == StmcSrv::StateTyp_GeneralVoice ? Common::address(state, index)
                                                       : Base::address(state, index);
    }
};

using PartEqParamsSysExSpecIFaceTableForAllMode = PartParamsSysExSpecIFaceTableForAllMode<std::uint8_t, 1>;

// The halves of a value's bytes as data bytes of their own, the highest first.
constexpr std::uint32_t splitHalves(std::uint16_t value) {
    // Each half of 4 bits moves into a group of 7 bits, the unit in which setData() cuts a value.
    // 0x12AB sent in 4 bytes gives 01 02 0A 0B. For an 8-bit value the two upper groups are 0, so
    // 2 bytes are enough: 0xA5 gives 0A 05.
    std::uint32_t data = 0;
    for (int half = 0; half < 4; ++half) data |= (value >> 4 * half & 0x0Fu) << 7 * half;
    return data;
}

// The insertion switches of all parts and of the first audio part, as they travel.
SONORAK_TARNCMA_EXPORT std::uint32_t insertionSwitchMask(MultiParameterModel& multi);

// Handles two parameters apart from the packed and numbered ones: Detune, whose value is split
// into halves, and the insertion switch, which stands for the switches of all parts.
class SONORAK_TARNCMA_EXPORT PartParam8SysExSpecIFaceTableForMultiMode
    : public PackedSpecInterface<PartParamsSysExSpecIFaceTableForMultiMode<std::uint8_t>, multiPartPacked> {
    using Base = PackedSpecInterface;

public:
    using Base::Base;

    SysExAddress address(std::uint32_t state, std::uint16_t index) const override;
    std::uint32_t convertValue(ModelSrv::ModelPart* part, std::uint32_t state, std::uint16_t index,
                               const std::uint8_t& value) const override;
};

// Has a table for voice mode besides the two of its base. It adds the part's number itself,
// because the insertion switch must go without one.
class SONORAK_TARNCMA_EXPORT AudioPartParam8SysExSpecIFaceTableForMultiMode
    : public NumberedSpecInterface<CommonParamsSysExSpecIFaceTableForMultiMode<std::uint8_t>> {
public:
    // The sizes hold for all three tables, so a parameter needs the same number of data bytes in
    // each mode.
    AudioPartParam8SysExSpecIFaceTableForMultiMode(SysExAddresses performance, SysExAddresses multi,
                                                   SysExAddresses voice, SysExSizes sizes)
        : NumberedSpecInterface(performance, multi, sizes), m_voice(voice) {}

    SysExAddress address(std::uint32_t state, std::uint16_t index) const override;
    // Only the insertion switch is converted, into the mask of all switches. Its size in the table
    // must have room for the highest bit of that mask.
    std::uint32_t convertValue(ModelSrv::ModelPart* part, std::uint32_t state, std::uint16_t index,
                               const std::uint8_t& value) const override;

private:
    SysExAddresses m_voice;
};

// The program that is selected in voice mode.
class SONORAK_TARNCMA_EXPORT AdditionalVoiceParam8MIDIMeassageSpecInterface
    : public MIDIMeassageSpecInterface<std::uint8_t> {
public:
    using MIDIMeassageSpecInterface::MIDIMeassageSpecInterface;

    // In performance mode, as in any other state, the address is empty although the table has an
    // entry.
    SysExAddress address(std::uint32_t state, std::uint16_t index) const override {
        return isVoiceOrMultiMode(state) ? MIDIMeassageSpecInterface::address(state, index) : SysExAddress{};
    }
};

// What the editor mutes and switches on a part. The assignable switches share a byte with the part's number.
class SONORAK_TARNCMA_EXPORT AdditionalPartParam8MIDIMeassageSpecInterface
    : public MIDIMeassageSpecInterface<std::uint8_t> {
public:
    using MIDIMeassageSpecInterface::MIDIMeassageSpecInterface;

    std::uint32_t convertValue(ModelSrv::ModelPart*, std::uint32_t, std::uint16_t index,
                               const std::uint8_t& value) const override {
        using enum ADD::PartParam8::Element;
        // A switch value of 0x31 becomes 3 * 128 + 1 = 385, which two data bytes carry as 03 01.
        // Unsplit, a value above 0x7F would not fit into one data byte.
        return index == AssignableSwitch1 || index == AssignableSwitch2 ? splitHalves(value) : value;
    }
};

} // namespace CMA
