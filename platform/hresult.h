/*
 * Defines the result codes that calls return and the tests that tell success from failure, which
 * look only at the sign.
 */
#pragma once

#include <cstdint>

// The result of an operation that crosses libraries: negative values are failures.
using HRESULT = std::int32_t;

inline constexpr HRESULT S_OK = 0;
// Also a success: succeeded() accepts it, a comparison with S_OK does not.
inline constexpr HRESULT S_FALSE = 1;
// As an unsigned number this is above the range of HRESULT; the cast keeps the bits and makes it
// negative, which failed() relies on. The same goes for the codes below.
inline constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001);
inline constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002);
inline constexpr HRESULT E_POINTER = static_cast<HRESULT>(0x80004003);
inline constexpr HRESULT E_ABORT = static_cast<HRESULT>(0x80004004);
inline constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005);
inline constexpr HRESULT E_UNEXPECTED = static_cast<HRESULT>(0x8000FFFF);
inline constexpr HRESULT E_ACCESSDENIED = static_cast<HRESULT>(0x80070005);
inline constexpr HRESULT E_OUTOFMEMORY = static_cast<HRESULT>(0x8007000E);
inline constexpr HRESULT E_INVALIDARG = static_cast<HRESULT>(0x80070057);
inline constexpr HRESULT CLASS_E_NOAGGREGATION = static_cast<HRESULT>(0x80040110);
inline constexpr HRESULT CLASS_E_CLASSNOTAVAILABLE = static_cast<HRESULT>(0x80040111);

constexpr bool succeeded(HRESULT result) {
    return result >= 0;
}
constexpr bool failed(HRESULT result) {
    return result < 0;
}
