#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::MAPI_readMIDIFromPort(int, const void*, int, bool, bool) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::wakeMidiReceiveThread() {
    return E_FAIL;
}

CMidiReceive* ZentraIMemAPI::midiReceive() const {
    return nullptr;
}
