#pragma once

#include "platform/guid.h"
#include "platform/hresult.h"

#include <cstddef>
#include <utility>

inline constexpr GUID IID_IUnknown{0x00000000, 0x0000, 0x0000, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};

// The base of every interface that libraries hand to each other. An object counts its references and
// deletes itself with the last one.
class IUnknown {
public:
    // Answers E_NOINTERFACE and a null object for an interface that the object does not have;
    // the object that it answers carries a reference for the caller.
    virtual HRESULT QueryInterface(const GUID& iid, void** object) = 0;
    virtual std::uint32_t AddRef() = 0;
    virtual std::uint32_t Release() = 0;

protected:
    ~IUnknown() = default;
};

// Holds one reference to a counted object.
template <typename T>
class ComPtr {
public:
    ComPtr() = default;
    ComPtr(std::nullptr_t) {}
    explicit ComPtr(T* object) : m_object(object) {
        if (m_object) m_object->AddRef();
    }
    ComPtr(const ComPtr& other) : ComPtr(other.m_object) {}
    ComPtr(ComPtr&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    ~ComPtr() { reset(); }

    ComPtr& operator=(ComPtr other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }

    // Takes over a reference that the caller already holds.
    static ComPtr adopt(T* object) {
        ComPtr pointer;
        pointer.m_object = object;
        return pointer;
    }

    // Where an operation with an out-parameter writes its object, reference included.
    void** out() {
        reset();
        return reinterpret_cast<void**>(&m_object);
    }

    void reset() {
        if (T* object = std::exchange(m_object, nullptr)) object->Release();
    }
    T* release() { return std::exchange(m_object, nullptr); }

    T* get() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }
    explicit operator bool() const { return m_object != nullptr; }
    friend bool operator==(const ComPtr& a, const ComPtr& b) { return a.m_object == b.m_object; }

private:
    T* m_object = nullptr;
};
