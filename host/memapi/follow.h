#pragma once

#include "host/memapi/csimplenotifier.h"

// Each follows a parameter for its owner, and calls back when it changes.

// One of what the owner's tree is bound to. The first call comes with the next binding.
template <class Changed>
CSimpleNotifier* follow(QObject& owner, const QString& namedAddress, Changed changed) {
    auto* notifier = new CSimpleNotifier(&owner, nullptr);
    notifier->setNamedAddress(namedAddress);
    QObject::connect(notifier, &CSimpleNotifier::valueChanged, &owner, changed);
    return notifier;
}

// One of a channel. The first call comes before this returns.
template <class Changed>
CSimpleNotifier* follow(IMemAPI& memAPI, QObject& owner, const QString& namedAddress, int channel,
                        Changed changed) {
    CSimpleNotifier* notifier = follow(owner, namedAddress, changed);
    memAPI.MAPI_assignServer(notifier, channel);
    return notifier;
}

// One whose numbers are known. The first call comes before this returns.
template <class Changed>
CSimpleNotifier* follow(IMemAPI& memAPI, QObject& owner, const IMemAPI::TSingleBaseAddress& address,
                        Changed changed) {
    auto* notifier = new CSimpleNotifier(&owner, nullptr);
    notifier->binding.address = {address};
    QObject::connect(notifier, &CSimpleNotifier::valueChanged, &owner, changed);
    memAPI.MAPI_assignServer(notifier, 0);
    return notifier;
}
