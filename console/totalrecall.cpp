/*
 * Total recall is not offered: each of these calls ignores its arguments, writes nothing through
 * them and returns E_FAIL.
 */
#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::MAPI_totalRecall(void*, bool, std::uint32_t, IMPClientProgressHandler*, HRESULT*) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::MAPI_recallFeatureSet(std::uint32_t*, char16_t**, std::uint32_t*, bool*,
                                             std::uint32_t*) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::MAPI_cancelRecall() {
    return E_FAIL;
}
