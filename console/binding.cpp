#include "console/zentraimemapi.h"

void ZentraIMemAPI::updateLeaf(ModelSrv::ModelPart* node, std::int32_t leafIndex) {
    ModelServiceIMemAPI::updateLeaf(node, leafIndex);
}

void ZentraIMemAPI::initializeLeaves(ModelSrv::ModelPart*) {}

int ZentraIMemAPI::effectTypeFromPosition(std::int16_t, std::int16_t, std::int16_t, int) {
    return 0;
}

HRESULT ZentraIMemAPI::rebindProxy(TMemProxy*, int, int, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::assignProxyChannel(QObject*, int, int, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::assignProxyElement(QObject*, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::assignProxyPart(QObject*, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::assignProxyPartElement(QObject*, int, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::assignProxyPartDrumKey(QObject*, int, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::registerTypeChangeReceiver(TMemProxy*, QObject*, const char*) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::unregisterTypeChangeReceiver(TMemProxy*) {
    return E_FAIL;
}

void ZentraIMemAPI::addVoiceModeParamMap(const TMemLeaf&, const TMemLeaf&) {}

TMemLeaf ZentraIMemAPI::leafFromAddress(std::int16_t block, std::int16_t param, std::int16_t index) {
    return ModelServiceIMemAPI::leafFromAddress(block, param, index);
}
