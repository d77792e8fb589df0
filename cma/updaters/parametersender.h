#pragma once

#include "cma/models/parameterlists.h"
#include "cma/models/watchingupdater.h"

#include <deque>
#include <optional>

namespace CMA {

class SysExMessageBuffer;
class ToneGenerator;
struct InstrumentLink;

// What a change of a list sets off.
struct SendSwitches {
    bool anything = true; // also the mark
    bool messages = true; // to the instrument
    bool commands = true; // to the tone generator
};

// A list of parameters in the live models.
struct LiveList {
    // The value that the model holds.
    std::uint32_t value(std::uint16_t index) const;

    ParameterList list;
    std::uint8_t part;   // whose voice it belongs to
    std::uint8_t number; // of its element, part, zone, controller, tuning or setup
    bool isWide;         // its values have 16 bits
    ModelSrv::ModelPart* leaf;
    SendSwitches switches{};
};

// Tells the instrument of each parameter that changes, and marks its program as edited. It is the sender
// of every list that the blocks of cma/tables/parameterblocks.h have.
class SONORAK_TARNCMA_EXPORT ParameterSender {
public:
    ParameterSender(const InstrumentLink& link, ToneGenerator& toneGenerator, SysExMessageBuffer& buffer);
    ParameterSender(const ParameterSender&) = delete;
    ParameterSender& operator=(const ParameterSender&) = delete;
    ~ParameterSender();

    void setSwitches(const ModelSrv::ModelPart& leaf, SendSwitches switches);

private:
    template <typename T>
    class Updater;

    void watch(ParameterList list, std::uint8_t part, std::uint8_t number);
    void changed(const LiveList& list, std::uint16_t index, std::uint32_t value);
    void changed(const LiveList& list, const char* text);
    bool isSilenced(const LiveList& element) const;
    std::uint32_t valueToSend(const LiveList& list, std::uint16_t index, std::uint32_t value);
    std::uint32_t addCommonEq(std::uint16_t index, std::uint32_t value);
    void send(const LiveList& list, std::uint16_t index, std::uint32_t value);
    void send(const LiveList& list, SysExAddress address, std::span<const std::uint8_t> data);
    ParameterPlace findPlace(const LiveList& list, std::uint16_t index) const;
    std::optional<Program> programNow(const LiveList& list) const;
    void mark(const LiveList& list);

    const InstrumentLink& m_link;
    ToneGenerator& m_toneGenerator;
    SysExMessageBuffer& m_buffer;
    std::deque<LiveList> m_lists; // they stay where they are
    std::vector<std::unique_ptr<AnyUpdater>> m_updaters;
};

// Sets an edit mark of the editor's own state. Nearly always it stands already.
inline void markEdited(ModelParams<std::uint8_t>& block, std::uint16_t mark) {
    constexpr std::uint8_t edited = 1;
    if (block.value(mark) != edited) block.write(mark, edited);
}

} // namespace CMA
