#pragma once

#include "host/memapi/export.h"
#include "platform/hresult.h"

#include <QObject>

class TMemProxy;

// Binds widgets whose named addresses leave open which part, element or item they show. A parameter memory
// that knows such addresses has this interface too; it is found by a cast from the IMemAPI. -1 leaves a level
// as it is.
class SONORAK_MEMAPI_EXPORT IProxyAssignment {
public:
    virtual HRESULT rebindProxy(TMemProxy* proxy, int element, int param, int channel) = 0;
    virtual HRESULT assignProxyChannel(QObject* root, int channel, int element, int param) = 0;
    virtual HRESULT assignProxyElement(QObject* root, int element) = 0;
    virtual HRESULT assignProxyPart(QObject* root, int part) = 0;
    virtual HRESULT assignProxyPartElement(QObject* root, int part, int element) = 0;
    virtual HRESULT assignProxyPartDrumKey(QObject* root, int part, int key) = 0;

protected:
    virtual ~IProxyAssignment();
};
