/*
 * Turns operations on one bound parameter into a signal. Both Create overloads set an address,
 * connect the slot and then assign the server; afterwards process() compares what comes in with
 * the last reported value. getValue() reads past that cache while bound, and setValue() writes
 * without touching it directly.
 */
#include "host/memapi/csimplenotifier.h"

#include <algorithm>

CSimpleNotifier::CSimpleNotifier(QObject* parent, const char* name) : QObject(parent) {
    setObjectName(name);
}

CSimpleNotifier* CSimpleNotifier::Create(IMemAPI& memAPI, QObject* receiver, const QString& namedAddress,
                                         int channel, const char* slot, CSimpleNotifier* notifier, void*) {
    if (!notifier) notifier = new CSimpleNotifier(receiver, nullptr);
    notifier->setNamedAddress(namedAddress);
    // Connected before the assignment, because the binding itself reports the first value.
    connect(notifier, SIGNAL(valueChanged(int)), receiver, slot);
    memAPI.MAPI_assignServer(notifier, channel);
    return notifier;
}

CSimpleNotifier* CSimpleNotifier::Create(IMemAPI& memAPI, QObject* receiver,
                                         const IMemAPI::TSingleBaseAddress& address, const char* slot) {
    auto* notifier = new CSimpleNotifier(receiver, nullptr);
    notifier->binding.address = {address};
    connect(notifier, SIGNAL(valueChanged(int)), receiver, slot);
    memAPI.MAPI_assignServer(notifier, 0);
    return notifier;
}

int CSimpleNotifier::getValue() const {
    return isBound() ? std::max(std::min(readValue(), readMaximum()), readMinimum()) : m_value;
}

void CSimpleNotifier::setValue(int value) {
    // With a range of 0 to 100, 130 becomes 100 and -5 becomes 0.
    writeValue(std::max(std::min(value, readMaximum()), readMinimum()));
}

void CSimpleNotifier::process(const std::uint8_t* data, int operation, std::uint32_t extra) {
    if (!isBound()) return;
    const int value = valueFor(data, operation, extra);
    switch (operation) {
    case MemOperation::copy:
        return;
    case MemOperation::paste:
    case MemOperation::setDefault:
    case MemOperation::setAltDefault:
        // These write to the parameter and return before the report below.
        return writeValue(value);
    }
    // A nonzero extra forces a report even when the value is equal.
    if (value == m_value && !m_alwaysUpdate && !extra) return;
    m_value = value;
    emit valueChanged(value);
}
