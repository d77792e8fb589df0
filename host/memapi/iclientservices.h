#pragma once

#include "platform/hresult.h"

#include <QDataStream>
#include <QMenu>
#include <QUuid>
#include <QWidget>

class CompIMPInitialise;
class IGenericEditorPluginInterface;

// What the host of the editor's windows offers to add-ons. A feature's window is named by the feature's id
// and an instance number.
class IClientServices {
public:
    // The widget in which the editor windows live.
    virtual HRESULT mainEditorWindow(QWidget** out) = 0;
    virtual HRESULT addOnDirectory(IGenericEditorPluginInterface* addOn, QString* out) = 0;
    virtual HRESULT findAddOn(const QUuid& id, IGenericEditorPluginInterface** out) = 0;
    // Succeeds with a null window when the feature has none open.
    virtual HRESULT findEditorWindow(const QUuid& feature, int instance, QWidget** out) = 0;
    virtual HRESULT embedWindow(QWidget* window, QWidget* parent, const QPoint& position, bool show) = 0;
    virtual HRESULT createEditorWindow(const QUuid& feature, int index, QWidget** out, const QRect* geometry,
                                       bool show) = 0;
    virtual HRESULT closeEditorWindows(QWidget* window) = 0; // all of them for null
    virtual HRESULT reopenEditorWindows(bool now) = 0;
    virtual HRESULT menu(const QString& title, QMenu** out) = 0;
    virtual HRESULT lookupId(int order, QMenu** out) = 0;
    virtual HRESULT focusMainEditor(void* argument) = 0;
    virtual HRESULT refreshMIDIPorts() = 0;
    virtual HRESULT closeMainEditor() = 0;
    virtual HRESULT showHelp(const QString& name) = 0;
    virtual HRESULT saveEditorWindows(QDataStream* stream) = 0;
    virtual HRESULT restoreEditorWindows(QDataStream* stream) = 0;
    virtual CompIMPInitialise* plugin() = 0;
    virtual HRESULT notifyAddOns(int value) = 0; // ends with the first add-on that doesn't answer 0

protected:
    ~IClientServices() = default;
};
