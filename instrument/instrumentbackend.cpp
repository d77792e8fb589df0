/*
 * Acts as the instrument at the other end of a MIDI connection: it takes messages, keeps a content
 * server and an assistant with the sound models, and hands its answers to m_output.
 * receiveSystemExclusive sorts what comes in, deals with some of it here and leaves the rest to
 * the assistant. Notes only feed m_keys and m_loudness, from which sendLevels makes the values for
 * the meters that answer has noted as wanted. The server and the assistant are made and destroyed
 * under the lock of m_manager, and other objects depend on them, so the order in constructor and
 * destructor matters.
 */
#include "instrument/instrumentbackend.h"

#include "cma/models/coremodelserver.h"
#include "cma/tables/elements.h"
#include "cma/tables/messages.h"
#include "cma/tables/parameterblocks.h"
#include "cma/updaters/sendmessagetools.h"
#include "cma/updaters/sysexmessagebuffer.h"
#include "contsrv/file.h"
#include "contsrv/work.h"
#include "factory/factorycontent.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <utility>

namespace {

using namespace std::chrono_literals;
using CMA::MakerId;
using CMA::MessageKind;
using CMA::SysExAddress;
using Bytes = std::span<const std::uint8_t>;

constexpr std::uint8_t AnyPort = 255;

// Before it come F0, the maker, the status byte, two fixed bytes and three of address, as
// setParameter lays them out.
constexpr std::size_t ValueOffset = 8;

struct ModeState {
    CMA::ModeNumber mode;
    std::uint32_t state;
};
constexpr ModeState modeStates[] = {
    {CMA::ModeNumber::Voice, StmcSrv::StateTyp_GeneralVoice},
    {CMA::ModeNumber::Performance, StmcSrv::StateTyp_GeneralPerformance},
    {CMA::ModeNumber::Multi, StmcSrv::StateTyp_GeneralMulti},
};

std::string newRoot() {
    // Each back end gets a folder of its own, "/Instrument1", "/Instrument2" and so on, so that
    // several in one process don't share files.
    static std::atomic<int> count = 0;
    return "/Instrument" + std::to_string(++count);
}

} // namespace

InstrumentBackEnd::InstrumentBackEnd(Output output) : m_output(std::move(output)), m_root(newRoot()) {
    Factory::registerPresets(m_root);
    Factory::registerUserArea(m_root);
    {
        const std::lock_guard lock(m_manager);
        m_server.emplace(&m_manager, ContSrv::instrumentCapacities, (m_root + "/Preset").c_str(),
                         (m_root + "/UserTemplate").c_str(), true, ContSrv::ClavierType_88);
        m_assistant.emplace(&m_manager, CMA::instrumentModelSpec, &m_parameterBridge, nullptr, nullptr,
                            nullptr, false);
    }
    m_client.emplace(&m_manager, nullptr);
    m_bulkNotices.emplace(&m_manager, CMA::BDA::ModelName, true);
    m_bulk.emplace(&m_manager, m_assistant->getBulkReceiver(), m_assistant->getJobTools(),
                   m_assistant->getWork());
    m_dumpBridge.emplace(&*m_bulk, m_output);

    setDeviceNumber(0);
    // Comes last, since loading the multi needs m_client and the assistant. m_output may already
    // be called from here.
    changeMode(CMA::ModeNumber::Multi);
}

InstrumentBackEnd::~InstrumentBackEnd() {
    // Once the server has stopped, things go in the reverse order of the constructor: the dump
    // bridge first, as it refers to m_bulk, and the files last, when the server is gone.
    m_server->stop();
    m_dumpBridge.reset();
    m_bulk.reset();
    m_bulkNotices.reset();
    m_client.reset();
    {
        const std::lock_guard lock(m_manager);
        m_assistant.reset();
        m_server.reset();
    }
    ContSrv::File::remove(m_root + "/*");
}

void InstrumentBackEnd::ParameterBridge::sendMIDICommonMessage(EvtSrv::MemoryHolder& message, std::uint16_t) {
    const auto said = CMA::SysExMessageBuffer::messageOf(message);
    // The length is checked first, because the address is read from inside the message.
    if (said.size() > ValueOffset &&
        BDA::addressAt(said, BDA::BulkRequest_Address) == CMA::Messages::VoiceStored)
        hasStoredVoice = true;
    m_output(said);
}

void InstrumentBackEnd::DumpBridge::send(Bytes message, BDA::DevicePortNum port) {
    if (port != BDA::DevicePort_Echo) m_output(message);
}

void InstrumentBackEnd::setDeviceNumber(std::uint8_t device) {
    m_assistant->getSystemModel()->system.param8.write(CMA::SystemParam8::DeviceNumber, device);
}

void InstrumentBackEnd::receiveSystemExclusive(Bytes message) {
    // The length comes first, as a shorter message might not have the bytes that are read next.
    const bool isOwn = message.size() >= BDA::BulkRequest_Size && message[1] == MakerId;
    if (!isOwn) return handToAssistant(message);
    if (!isForThisDevice(message)) return;
    const auto kind = CMA::kindOf(message);
    if (kind == MessageKind::BulkDump || kind == MessageKind::BulkDumpRequest) return receiveBulk(message);

    const auto address = BDA::addressAt(message, BDA::BulkRequest_Address);
    if (kind == MessageKind::ParameterRequest) return answer(address) ? void() : handToAssistant(message);
    const auto value = message[ValueOffset];
    // An unknown mode or the current one is not handled here and goes on to the assistant.
    if (address == CMA::Messages::Mode && changeMode(CMA::ModeNumber{value})) return;
    // The assistant would answer with the same message, and so does an editor: without end.
    if (address == CMA::Messages::VoicePart && kind == MessageKind::ParameterChange)
        return m_assistant->setPartSetControl(value);
    // The upper limit on value keeps out the F7 that stands here when a message ends without a
    // value.
    if (address == CMA::Messages::MultiNumber && m_assistant->isStateMulti() && value <= 0x7F)
        return selectMulti(value, kind == MessageKind::ParameterChangeRequest);
    handToAssistant(message);
    // Set during the call above, if the assistant reported a stored voice. The exchange clears it,
    // so that the next message doesn't select the voice again.
    if (std::exchange(m_parameterBridge.hasStoredVoice, false))
        selectVoice(message[ValueOffset], message[ValueOffset + 1], message[ValueOffset + 2]);
    if (address == CMA::Messages::VoiceProgram && kind == MessageKind::ParameterChange && value <= 0x7F)
        m_assistant->getSendMessageTools()->sendParameterChange(address.high, address.mid, address.low,
                                                                value);
    if (m_assistant->isStateMulti() && value <= 0x7F) followArpeggio(address);
}

void InstrumentBackEnd::handToAssistant(Bytes message) {
    m_assistant->receiveSystemExclusive(static_cast<std::uint32_t>(message.size()), message.data(),
                                        CMA::GroupWord_Cable, AnyPort);
}

bool InstrumentBackEnd::isForThisDevice(Bytes message) const {
    // The device number is in the lower four bits: 0x13 is for device 3. While
    // isEnableDeviceNumber says no, nothing passes.
    return m_assistant->isEnableDeviceNumber() && (message[2] & 0x0F) == m_assistant->getDeviceNumber();
}

// Whoever sends a program waits until each block has been taken.
void InstrumentBackEnd::receiveBulk(Bytes message) {
    constexpr std::uint8_t acknowledged[] = {0x00, 0x0C, 0x0F, 0x11, 0x71};
    if (m_bulk->receiveBulkDump(message, BDA::DevicePort_Instrument) != BDA::BulkMsgType_BulkDump) return;
    if (std::ranges::find(acknowledged, message[BDA::BulkDump_Address]) == std::end(acknowledged)) return;
    m_output(Message{0xF0, MakerId, CMA::statusByte(MessageKind::BulkAcknowledge, message[2]), 0x02, 0xF7});
}

// The requests that the assistant doesn't know.
bool InstrumentBackEnd::answer(SysExAddress request) {
    constexpr auto listening = 10s;
    if (request == CMA::Messages::Presence) {
        m_assistant->getSendMessageTools()->sendParameterChange(request.high, request.mid, request.low, 0);
        return true;
    }
    const bool isMeter = request.high >= 0x61 && request.high <= 0x63 && request.low == 0;
    if (!isMeter) return false;
    const auto meter = std::ranges::find(m_meters, request, &Meter::address);
    const auto end = Clock::now() + listening;
    // Asking again extends the ten seconds instead of adding a second entry, which would send each
    // level twice.
    if (meter == m_meters.end())
        m_meters.push_back({request, end});
    else
        meter->end = end;
    return true;
}

void InstrumentBackEnd::play(Bytes message) {
    constexpr std::uint8_t noteOff = 0x80, noteOn = 0x90;
    // A key above 127 would be a status byte and no index for m_keys.
    if (message.size() < 3 || message[1] > 127) return;
    const int kind = message[0] & 0xF0;
    if (kind != noteOff && kind != noteOn) return;
    // A note on with velocity 0 is a release. A velocity of 100 raises the loudness to 0.79; a
    // softer key doesn't lower it.
    m_keys[message[1]] = kind == noteOn && message[2] > 0;
    if (m_keys[message[1]]) m_loudness = std::max(m_loudness, message[2] / 127.0);
}

// Tells how many steps the meter at this address can show with the effect that is selected now; 0
// means it has none to show.
int InstrumentBackEnd::meterSteps(SysExAddress meter) {
    constexpr int wahSteps = 8, compressorSteps = 31;
    constexpr int autoWah = 35, pedalWah = 37, compressor = 32, masterCompressor = 2;
    constexpr std::uint8_t master = 0x61, insertionA = 0x62, inputs = 0x40, partSum = 16;
    CMA::MultiParameterModel& multi = *m_assistant->getMultiModel();
    const auto typeIn = [](auto& effect) { return effect.value(CMA::EffectParam16::TypeIndex); };
    if (meter.high == master)
        return typeIn(multi.masterEffect.param16) == masterCompressor ? compressorSteps : 0;
    // Parts are 0 to 15 and the inputs 0x40; the rest must not reach getVoiceModel.
    if (meter.mid > inputs || (meter.mid < inputs && meter.mid >= partSum)) return 0;
    const int block = meter.high - insertionA;
    const int type =
        meter.mid == inputs
            ? typeIn(multi.adInsertion.blocks.getElement(block)->param16)
            : typeIn(m_assistant->getVoiceModel(meter.mid)->insertion.blocks.getElement(block)->param16);
    return type == compressor ? compressorSteps : type >= autoWah && type <= pedalWah ? wahSteps : 0;
}

// Returns when it wants to be called again, or nothing while no meter is wanted. An earlier call
// sends nothing and gets the same time.
std::optional<InstrumentBackEnd::Clock::time_point> InstrumentBackEnd::sendLevels() {
    constexpr auto period = 100ms;
    const auto now = Clock::now();
    std::erase_if(m_meters, [&](const Meter& meter) { return meter.end < now; });
    if (m_meters.empty()) return std::nullopt;
    if (now < m_levelsDue) return m_levelsDue;
    for (const auto& [address, end] : m_meters) {
        // Levels run from 0 to one less than the steps: full loudness gives 30 of 31 steps, and
        // half of it gives 4 of 8. Without steps, the maximum with 0 avoids a -1.
        const auto level =
            static_cast<std::int8_t>(std::lround(m_loudness * std::max(meterSteps(address) - 1, 0)));
        m_assistant->getSendMessageTools()->sendParameterChange(address.high, address.mid, address.low, level,
                                                                level);
    }
    // A held key dies away slowly.
    m_loudness *= std::ranges::count(m_keys, true) ? 0.95 : 0.6;
    return m_levelsDue = now + period;
}

// Takes three address bytes and the value, and sends them the same way as a message from outside:
// 37 02 0E 21 becomes ten bytes, with 0x21 at ValueOffset.
void InstrumentBackEnd::setParameter(Bytes parameter) {
    const auto device = m_assistant->getDeviceNumber();
    Message message{0xF0, MakerId, CMA::statusByte(MessageKind::ParameterChangeRequest, device), 0x7F, 0x0D};
    message.insert(message.end(), parameter.begin(), parameter.end());
    message.push_back(0xF7);
    receiveSystemExclusive(message);
}

bool InstrumentBackEnd::changeMode(CMA::ModeNumber mode) {
    const auto* known = std::ranges::find(modeStates, mode, &ModeState::mode);
    if (known == std::end(modeStates) || known->state == m_assistant->currentState()) return false;
    m_assistant->changeState(known->state, StmcSrv::StateTyp_GeneralMain);
    // The multi is loaded before the new mode is announced, so whoever asks on that notice finds
    // it in place.
    if (m_assistant->isStateMulti()) loadMulti();
    m_assistant->getSendMessageTools()->sendModeStatus(mode);
    return true;
}

std::uint8_t InstrumentBackEnd::currentMulti() const {
    return m_assistant->getAdditionalModel()->multi.param8.value(CMA::ADD::MultiParam8::CurrentNumber);
}

// Also the one that is selected already: what was edited in it is gone then.
void InstrumentBackEnd::selectMulti(std::uint8_t number, bool reports) {
    {
        const CMA::GroupIdScope scope(m_assistant->getGroupIdTool(),
                                      reports ? CMA::GroupId_Edit : CMA::GroupId_Mirror);
        m_assistant->getAdditionalModel()->multi.param8.writeAnyway(CMA::ADD::MultiParam8::ProgramNumber,
                                                                    number);
    }
    // Reads the number back with currentMulti, so the write above has to come first.
    loadMulti();
}

void InstrumentBackEnd::loadMulti() {
    m_assistant->getWork()->setCurrentMultiNumber(ContSrv::ContType_Multi, currentMulti());
    m_client->reflectMulti(currentMulti(), true);
    m_assistant->getSendMessageTools()->sendSysExGeneralOperateChangeMulti();
}

// A part plays its voice from where it was stored. Editors know that by the notice of the store.
void InstrumentBackEnd::selectVoice(std::uint8_t part, std::uint8_t bank, std::uint8_t program) {
    constexpr std::uint8_t userBanks = 0x3F;
    const CMA::GroupIdScope scope(m_assistant->getGroupIdTool(), CMA::GroupId_Mirror);
    auto& selection = m_assistant->isStateVoice()
                          ? m_assistant->getAdditionalModel()->voice.param8
                          : m_assistant->getMultiModel()->parts.getElement(part)->voice;
    selection.write(CMA::ProgramSelector::Msb, userBanks);
    selection.write(CMA::ProgramSelector::Lsb, bank);
    selection.write(CMA::ProgramSelector::ProgramNumber, program);
}

// Where a part wants it, another arpeggio brings the voice that belongs to it.
void InstrumentBackEnd::followArpeggio(SysExAddress changed) {
    std::uint8_t part = 0;
    const auto place = CMA::findAddress(changed, part);
    // Without a field the address is unknown, and place.block is not looked at.
    if (!place.field || place.block->program != CMA::Program::Multi) return;
    const auto list = place.field->list;
    const auto parameter = place.field->parameter;
    const auto current =
        m_assistant->getArpeggioModel()->common.param8.value(CMA::ArpeggioCommonParam8::Index);
    // A new index concerns the arpeggio of each part; a new type matters only for the part it
    // belongs to, and only if it is for the index in use.
    if (list == CMA::ParameterList::Arpeggio && parameter == CMA::ArpeggioCommonParam8::Index)
        for (part = 0; part < m_assistant->getMultiModel()->getPartSum(); ++part) selectVoiceOfArpeggio(part);
    else if (list == CMA::ParameterList::ArpeggioPartTypes && parameter == current)
        selectVoiceOfArpeggio(part);
}

void InstrumentBackEnd::selectVoiceOfArpeggio(std::uint8_t part) {
    auto& arpeggios = *m_assistant->getArpeggioModel();
    const auto current = arpeggios.common.param8.value(CMA::ArpeggioCommonParam8::Index);
    const auto voice = Factory::voiceOfArpeggio(arpeggios.parts.getElement(part)->param16.value(current));
    auto& settings = *m_assistant->getMultiModel()->parts.getElement(part);
    if (settings.param8.value(CMA::MultiPartParam8::ArpTypeToVoiceSwitch) == 0 ||
        settings.param8.value(CMA::MultiPartParam8::ReceiveProgramChange) == 0 ||
        voice == ContSrv::ContentNumber_Void)
        return;
    // One number holds bank and program: 0x3F0805 is bank 0x3F, 0x08 and program 5. The bank is
    // written first, so that the program change finds it.
    settings.voice.write(CMA::MultiPartVoice::BankSelectMsb, static_cast<std::uint8_t>(voice >> 16));
    settings.voice.write(CMA::MultiPartVoice::BankSelectLsb, static_cast<std::uint8_t>(voice >> 8));
    m_assistant->receiveProgramChange(part, voice & 0xFF, CMA::GroupWord_PartVoice);
}
