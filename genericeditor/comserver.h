#pragma once

#include "genericeditor/export.h"
#include "platform/guid.h"
#include "platform/hresult.h"

// What the host looks for in this library.
extern "C" {
// The factory of the plug-in's classes (host/qtplugserver/hostplugin.h).
SONORAK_GENERICEDITOR_EXPORT HRESULT DllGetClassObject(const GUID& classId, const GUID& iid, void** object);
SONORAK_GENERICEDITOR_EXPORT HRESULT DllCanUnloadNow(); // S_FALSE while anything of it is in use
SONORAK_GENERICEDITOR_EXPORT HRESULT DllRegisterServer();
SONORAK_GENERICEDITOR_EXPORT HRESULT DllUnregisterServer();
}

// Each object that a factory has made counts until it is deleted.
void countObject(int change);
