#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::MAPI_getDisplayStringForValue(std::int16_t index, int tableId, QString* text,
                                                     QPixmap* picture, int value, int reserved,
                                                     std::int16_t block, std::int16_t param) {
    return ModelServiceIMemAPI::MAPI_getDisplayStringForValue(index, tableId, text, picture, value, reserved,
                                                              block, param);
}

HRESULT ZentraIMemAPI::renderVoiceCommonValue(int, QString&) {
    return E_FAIL;
}
