/*
 * Ties a receiver's slot to the levels of one meter and drives the requests behind them. The
 * binding decides through meterAddress() what to ask for; start() sends a request and has the
 * timer repeat it, and receive() passes on only levels from that address. The online state is
 * followed as well: requests run while it is synchronised, and otherwise they stop and the value
 * falls to 0.
 */
#include "console/cmeternotifier.h"

#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"

using ZentraEditorMidi::Address;

namespace {

// Where the instrument keeps the levels of a parameter.
Address meterAddress(const IMemAPI::TSingleBaseAddress& parameter) {
    const auto part = static_cast<std::uint8_t>(parameter.index);
    // A voice's meters have the part as their middle byte, so index 3 gives 62 03 00 for the first
    // block. An index that is no part gives an empty address, and start() then asks for nothing.
    const bool ofPart = parameter.index >= 0 && parameter.index < ZentraIMemAPI::partCount;
    switch (parameter.block) {
    case kMultiInsertionBlockMeter::block:
        return {0x62, 0x40, 0x00};
    case kMultiInsertionBlockMeter::block + 1:
        return {0x63, 0x40, 0x00};
    case kMultiMasterEffectMeter::block:
        return {0x61, 0x00, 0x00};
    case kVoiceInsertionBlockMeter::block:
        return ofPart ? Address{0x62, part, 0x00} : Address{};
    case kVoiceInsertionBlockMeter::block + 1:
        return ofPart ? Address{0x63, part, 0x00} : Address{};
    default:
        return {};
    }
}

} // namespace

CMeterNotifier::CMeterNotifier(ZentraIMemAPI& memAPI, QObject* receiver, const QString& namedAddress,
                               int index, const char* slot)
    : CSimpleNotifier(receiver, nullptr), m_memAPI(memAPI) {
    // Shorter than the ten seconds that one request lasts, so the levels don't break off in
    // between.
    m_requests.setInterval(8000);
    connect(&m_requests, &QTimer::timeout, this, &CMeterNotifier::request);
    connect(memAPI.face(), &ZentraQObject::meterLevelReceived, this, &CMeterNotifier::receive);
    Create(memAPI, receiver, namedAddress, index, slot, this);
    Create(memAPI, this, "00kEditorState/kOnline", 0, SLOT(updateOnline()));
}

void CMeterNotifier::applyConnection(int channel) {
    CSimpleNotifier::applyConnection(channel);
    start();
}

void CMeterNotifier::start() {
    // Comes first, or a new binding without a meter would leave the old timer running.
    stop();
    m_meter = isBound() ? meterAddress(binding.address) : Address{};
    if (!m_meter.exists()) return;
    request();
    m_requests.start();
}

void CMeterNotifier::stop() {
    m_requests.stop();
}

void CMeterNotifier::updateOnline() {
    if (m_memAPI.get(kEditorState::kOnline) == OnlineState::Synchronised) return start();
    stop();
    setValue(0);
}

// The instrument sends levels for ten seconds.
void CMeterNotifier::request() {
    if (isBound() && m_memAPI.get(kEditorState::kOnline) == OnlineState::Synchronised)
        m_memAPI.sendToInstrument(ZentraEditorMidi::MessageKind::ParameterRequest, m_meter);
}

void CMeterNotifier::receive(Address address, int levels) {
    if (address == m_meter) setValue(levels);
}
