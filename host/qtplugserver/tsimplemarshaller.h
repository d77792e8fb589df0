#pragma once

#include "platform/unknown.h"

#include <QObject>

#include <atomic>

// Carries a call on an object to the GUI thread, and its result back to a caller who waits for it. What the
// call is given stands in a derived class; the routine of the TMarshallEvent makes it and completes it.
class TSimpleMarshaller : public QObject {
public:
    explicit TSimpleMarshaller(IUnknown* target) : m_target(target) {}

    IUnknown* target() const { return m_target.get(); }

    void complete(HRESULT result) {
        m_result = result;
        m_completed = true;
    }
    bool completed() const { return m_completed; }
    HRESULT result() const { return m_result; }

private:
    std::atomic<HRESULT> m_result = S_OK;
    ComPtr<IUnknown> m_target;
    std::atomic<bool> m_completed = false;
};
