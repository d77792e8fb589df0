#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::MAPI_writeMIDI(const void*, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::MAPI_associate(TMIDIProxyInOut*, IPrefsQuery*, int, IClientServices*) {
    return E_FAIL;
}

TMIDIProxyInOut* ZentraIMemAPI::MAPI_ioProxy(int) const {
    return nullptr;
}

HRESULT ZentraIMemAPI::MAPI_setPortsFromPreferences() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::applyMidiPortsFromPreferences(bool) {
    return E_FAIL;
}

CMidiPortNameManager* ZentraIMemAPI::portNameManager() {
    return nullptr;
}

bool ZentraIMemAPI::refreshMidiPorts() {
    return false;
}

void ZentraIMemAPI::setMidiOutputSuspended(bool) {}

void ZentraIMemAPI::releasePortIdentities() {}

bool ZentraIMemAPI::portsConnected() {
    return false;
}

std::optional<int> ZentraIMemAPI::preference(int) {
    return {};
}

HRESULT ZentraIMemAPI::sendToInstrument(ZentraEditorMidi::MessageKind, ZentraEditorMidi::Address,
                                        std::initializer_list<std::uint8_t>) {
    return E_FAIL;
}

bool ZentraIMemAPI::isMidiOutputSuspended() const {
    return false;
}
