#include "console/cmidireceive.h"
#include "console/zentraimemapi.h"

// Called while a port may be closing under the memory's lock: takes no lock, and waits for nobody.
HRESULT ZentraIMemAPI::MAPI_readMIDIFromPort(int port, const void* bytes, int length, bool prependF0,
                                             bool channelMessage) {
    if (length < 1) return E_FAIL;
    const auto* first = static_cast<const std::uint8_t*>(bytes);
    CMidiReceive::Message message(first, first + length);
    if (prependF0) message.insert(message.begin(), 0xF0);
    const bool isNote = (message[0] & 0xE0) == 0x80 && message.size() == 3;
    if (channelMessage ? port != 0 || !isNote : port != 1 || message[0] != 0xF0) return E_FAIL;
    m_receive->post(std::move(message));
    return S_OK;
}

HRESULT ZentraIMemAPI::wakeMidiReceiveThread() {
    m_receive->waitUntilQuiet();
    return S_OK;
}

CMidiReceive* ZentraIMemAPI::midiReceive() const {
    return m_receive.get();
}
