#pragma once

#include "appcs/stationserver.h"
#include "bulk-dump-assistant/bda/bulkdumpassistant.h"
#include "cma/assistant/assistant.h"
#include "cma/client/clientinterface.h"
#include "cma/models/messagemodel.h"
#include "cma/updaters/sendmessagebridge.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <array>
#include <chrono>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

// What answers in the instrument: the editor's own back end, which keeps all programs and knows every
// message, in the instrument's place. One thread uses it.
class InstrumentBackEnd {
public:
    using Message = std::vector<std::uint8_t>;
    using Clock = std::chrono::steady_clock;
    using Output = std::function<void(std::span<const std::uint8_t> message)>;

    explicit InstrumentBackEnd(Output output);
    InstrumentBackEnd(const InstrumentBackEnd&) = delete;
    InstrumentBackEnd& operator=(const InstrumentBackEnd&) = delete;
    ~InstrumentBackEnd();

    void setDeviceNumber(std::uint8_t device);
    void receiveSystemExclusive(std::span<const std::uint8_t> message);
    // A parameter is set at the panel, by its address and data.
    void setParameter(std::span<const std::uint8_t> parameter);
    // False when it is in that mode already, or doesn't know it.
    bool changeMode(CMA::ModeNumber mode);

    // A note or something else that is played, at the panel or by the computer.
    void play(std::span<const std::uint8_t> message);
    // Sends the levels that are due. Answers when the next ones are, while somebody wants them.
    std::optional<Clock::time_point> sendLevels();

private:
    class ParameterBridge : public CMA::SendMessageBridge {
    public:
        explicit ParameterBridge(const Output& output) : m_output(output) {}
        using SendMessageBridge::sendMIDICommonMessage;
        void sendMIDICommonMessage(EvtSrv::MemoryHolder& message, std::uint16_t word) override;

        bool hasStoredVoice = false; // it has just said so

    private:
        const Output& m_output;
    };
    class DumpBridge : public BDA::BulkDumpBridge {
    public:
        DumpBridge(BDA::BulkDumpAssistant* assistant, const Output& output)
            : BulkDumpBridge(assistant), m_output(output) {}
        void send(std::span<const std::uint8_t> message, BDA::DevicePortNum port) override;

    private:
        const Output& m_output;
    };
    struct Meter {
        CMA::SysExAddress address;
        Clock::time_point end;
    };

    void handToAssistant(std::span<const std::uint8_t> message);
    bool isForThisDevice(std::span<const std::uint8_t> message) const;
    void receiveBulk(std::span<const std::uint8_t> message);
    bool answer(CMA::SysExAddress request);
    // How many steps the meter of the effect at this address has; 0 for one without.
    int meterSteps(CMA::SysExAddress meter);
    std::uint8_t currentMulti() const;
    void selectMulti(std::uint8_t number, bool reports);
    void loadMulti();
    void selectVoice(std::uint8_t part, std::uint8_t bank, std::uint8_t program);
    void followArpeggio(CMA::SysExAddress changed);
    void selectVoiceOfArpeggio(std::uint8_t part);

    const Output m_output;
    const std::string m_root;
    EvtSrv::EventPortManager m_manager{EvtSrv::ConBehave_DirectOnly};
    ParameterBridge m_parameterBridge{m_output};
    std::optional<ContSrv::StationServer> m_server;
    std::optional<CMA::Assistant> m_assistant;
    std::optional<CMA::ClientInterface> m_client;
    std::optional<CMA::MessageModelInterface> m_bulkNotices;
    std::optional<BDA::BulkDumpAssistant> m_bulk;
    std::optional<DumpBridge> m_dumpBridge;
    std::vector<Meter> m_meters;
    Clock::time_point m_levelsDue;
    std::array<bool, 128> m_keys{};
    double m_loudness = 0; // from 0 to 1, of all that is played
};
