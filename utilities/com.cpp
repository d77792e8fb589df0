/*
 * Makes zero-terminated texts and objects for the caller to take over, answering null when that
 * fails.
 */
#include "utilities/com.h"

#include "platform/classobject.h"
#include "platform/sharedmemory.h"

#include <algorithm>
#include <string_view>

char16_t* CreateOLEString(const char16_t* text) {
    // Counts up to the first zero, so the text must not be null. "abc" takes 8 bytes with its end.
    const std::size_t length = std::u16string_view(text).size();
    auto* copy = static_cast<char16_t*>(sharedAllocate((length + 1) * sizeof(char16_t)));
    if (copy) std::copy_n(text, length + 1, copy);
    return copy;
}

char16_t* CreateOLEString(const QString& text) {
    return CreateOLEString(reinterpret_cast<const char16_t*>(text.utf16()));
}

IUnknown* CreateIUnknown(const GUID& interfaceId, const GUID& classId) {
    void* object = nullptr;
    // The cast holds as long as interfaceId names an interface that derives from IUnknown.
    return succeeded(createInstance(classId, interfaceId, &object)) ? static_cast<IUnknown*>(object)
                                                                    : nullptr;
}
