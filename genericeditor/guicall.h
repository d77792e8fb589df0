#pragma once

#include "host/qtplugserver/cappserver.h"
#include "host/qtplugserver/tmarshallevent.h"
#include "utilities/application.h"

#include <QCoreApplication>

#include <chrono>
#include <functional>
#include <future>
#include <memory>

// Calls on the GUI thread, in the order in which they were posted.
inline void postToGuiThread(std::function<void()> call) {
    QObject* dispatcher = CAppServer::s_marshallDispatcher;
    if (!dispatcher) return;
    QCoreApplication::postEvent(
        dispatcher, new TMarshallEvent(dispatcher, [call = std::move(call)](QObject*) { call(); }));
}

// At once where this is the GUI thread.
inline void callOnGuiThread(std::function<void()> call) {
    if (NS_Utilities::mainThreadRunning())
        call();
    else
        postToGuiThread(std::move(call));
}

// Other threads wait until it is done, but no longer than 10 seconds: the GUI thread may be waiting for them.
inline void callOnGuiThreadAndWait(std::function<void()> call) {
    if (NS_Utilities::mainThreadRunning()) return call();
    const auto done = std::make_shared<std::promise<void>>();
    postToGuiThread([call = std::move(call), done] {
        call();
        done->set_value();
    });
    done->get_future().wait_for(std::chrono::seconds(10));
}
