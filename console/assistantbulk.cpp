/*
 * Passes received bulk messages to the back end's bulk receiver. The queue methods do nothing and
 * answer false or 0.
 */
#include "console/zentraassistant.h"
#include "console/zentrabackend.h"

void ZentraAssistant::setBulkDeviceNumber(int) {}

bool ZentraAssistant::queueBulkType(int) {
    return false;
}

bool ZentraAssistant::queueBulkBlock(int, int) {
    return false;
}

bool ZentraAssistant::sendNextBulk() {
    return false;
}

bool ZentraAssistant::requestNextBulk() {
    return false;
}

int ZentraAssistant::bulkProgress() const {
    return 0;
}

void ZentraAssistant::clearBulkQueue() {}

bool ZentraAssistant::sendBulkEnd() {
    return false;
}

bool ZentraAssistant::isBulkReceiving() const {
    return false;
}

bool ZentraAssistant::receiveBulk(std::span<const std::uint8_t> message) {
    // The receiver gets every message, but the answer is true for a bulk dump alone; other kinds
    // of message give false.
    return m_backEnd->bulk->receiveBulkDump(message, BDA::DevicePort_Instrument) == BDA::BulkMsgType_BulkDump;
}
