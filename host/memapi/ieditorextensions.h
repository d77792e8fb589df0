#pragma once

#include "host/memapi/export.h"
#include "platform/hresult.h"

#include <QVariant>

class IGenericEditorPluginInterface;
class IMemAPI;

// The window of an add-on, as its host sees it. It is found by a cast from the widget.
class SONORAK_MEMAPI_EXPORT IEditorExtensions {
public:
    // The window's view state, which the host keeps in its documents.
    virtual HRESULT saveState(QVariant* out) = 0;
    virtual HRESULT restoreState(QVariant* state) = 0;

    // Binds the window. The host calls it right after it made the window.
    virtual HRESULT setMemAPI(IMemAPI* memAPI) = 0;
    // Called on one-shot windows before they are deleted.
    virtual HRESULT reserved3() = 0;
    virtual HRESULT ownerAddOn(IGenericEditorPluginInterface** out) = 0;

    virtual ~IEditorExtensions();
};
