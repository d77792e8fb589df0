#pragma once

#include "cma/models/watchingupdater.h"
#include "cma/tables/parameterblocks.h"
#include "cma/updaters/tginterfacebuffer.h"

#include <algorithm>
#include <array>

namespace CMA {

class InsertionUnitManagementTool;
struct InstrumentLink;
struct LiveList;

// Has a tone generator follow the models, by commands of its own beside the instrument's messages. This
// system has none, so none are made of parameters (SendMessageBridge::hasToneGenerator), and nothing else
// depends on them.
//
//   command word: the block, and the part or element      records of 8 bytes: code, value
//
// While a voice or waveform is transferred whole, the records are collected in place of being sent.
class SONORAK_TARNCMA_EXPORT ToneGenerator {
public:
    explicit ToneGenerator(const InstrumentLink& link);

    // A parameter has changed, or is passed on.
    void follow(const LiveList& list, std::uint16_t index, std::uint32_t value);
    // The parameters of an effect unit have been reset.
    void initialized(const LiveList& list);

    // What sounds depends on the user's solo, mute and bypass switches.
    void switchParts(std::uint16_t first, std::uint16_t sum);
    void switchElements(std::uint16_t part, std::uint16_t first, std::uint16_t sum);
    void bypass(std::uint16_t effect);

private:
    void watchMetronome();
    void watchWaveform();

    void followSystem(std::uint16_t index, std::uint32_t value);
    void followMultiCommon(std::uint16_t index, std::uint32_t value);
    void followPart(const LiveList& list, std::uint16_t index, std::uint32_t value);
    void followVoiceCommon(const LiveList& list, std::uint16_t index, std::uint32_t value);

    void tell(const LiveList& list, std::uint16_t index, std::uint32_t value);
    bool record(TGInterfaceBuffer& buffer, const LiveList& list, std::uint16_t index, std::uint32_t value);
    bool recordEffect(TGInterfaceBuffer& buffer, const LiveList& list, std::uint16_t index,
                      std::uint32_t value);
    void hand(TGInterfaceBuffer& buffer, std::uint32_t command);

    InsertionUnitManagementTool& units() const;
    void switchInsertion(std::uint16_t user, bool on);
    void switchPartInsertion(std::uint16_t part, bool on);
    void switchAudioInputInsertion(bool on);
    void clearFirstUnit();
    void connectAudioInput(std::uint32_t type);
    void connectVoice(std::uint16_t part, std::uint32_t type);
    void sendUnitCommand(std::uint32_t command, const TGInterfaceBuffer::Bytes& code, std::uint32_t value);
    bool isPartSilenced(std::uint16_t part) const;
    bool isTransferred(const LiveList& list) const;

    const InstrumentLink& m_link;
    const bool m_isThere;                                 // otherwise it is told of no parameters
    std::array<bool, ParameterListSum> m_presetChanges{}; // of effect units: their parameters are reset now
    Watches m_watches;
};

// A value moved by an offset that counts from `base`, within the tone generator's range.
constexpr int offsetData(int value, int offset, int maximum, int minimum = 0, int base = 64) {
    const int sum = value + offset;
    return sum < base ? minimum : std::min(sum - base, maximum);
}

} // namespace CMA
