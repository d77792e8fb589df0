#pragma once

#include "platform/unknown.h"

#include <QKeySequence>
#include <QString>
#include <QUuid>
#include <QVariant>

#include <optional>

class IClientServices;
class IEditorExtensions;
class IGenericEditorPluginInterface;
class IMemAPI;
class QWidget;

// One thing that an add-on offers: a window or a command.
struct EditorFeatureDescriptor {
    enum Flag : std::uint16_t {
        singleInstance = 0x0001,  // shown again when it is open already, not made anew
        separatorBefore = 0x0002, // in its menu
        oneShot = 0x0008,         // deleted once it is bound
        command = 0x0010,         // makes no window
        keptForCaller = 0x0020,   // a one-shot window that its caller may keep
        openedAtStart = 0x0040,   // when no windows are kept from before
        toolWindow = 0x0080,      // stays on top
        mainWindow = 0x0100,      // hidden when it is closed, not deleted
        exclusive = 0x0200,       // closes the other windows of its add-on first
    };

    QUuid feature;
    IGenericEditorPluginInterface* handler = nullptr; // who runs it; the add-on itself for null
    int windowId = 0;
    QString title;    // the product's name when empty
    QString menuPath; // menus and item joined by "[/]"; without one, there is no menu item
    QKeySequence shortcut;
    std::uint16_t group = 2100, position = 2100; // in the menus, in this order
    std::uint16_t flags = singleInstance;
    QByteArray windowControl; // registered under this name, with the value below
    int windowControlValue = 0;
    int gdiHandles = 100, userHandles = 100; // what the window takes of the desktop's
    bool warnsWhenShort = true;              // of these
    int instance = 0;                        // the feature's index for 0
    int menuId = -1;                         // by which IClientServices::lookupId finds the menu

    bool has(Flag flag) const { return flags & flag; }
};

inline const QString menuLevelSeparator = QStringLiteral("[/]");

// What the QAction of a feature's menu item has as its data().
inline QVariant featureData(const QUuid& feature, int index) {
    return QVariantList{feature, index};
}

inline constexpr GUID IID_IGenericEditorPluginInterface{
    0x6E5CB24E, 0xA0BB, 0x400D, {0x9B, 0x75, 0x04, 0x23, 0x34, 0xA0, 0xC7, 0x6A}};

// An add-on of the editor. Its library exports `zentra_factory`, which makes one.
class IGenericEditorPluginInterface : public IUnknown {
public:
    // Comes once, before any feature runs.
    virtual HRESULT initialize(IMemAPI* memAPI, IClientServices* services) = 0;

    enum UiStage { menusBuilt, uiRemoved, windowsReopened };
    virtual HRESULT uiStage(int stage) = 0;

    // Features count from 1.
    virtual int featureCount() = 0;
    virtual std::optional<EditorFeatureDescriptor> featureInfo(int index) = 0;

    // The feature's new window; null for a command, whose result is told.
    virtual QWidget* executeFeature(int index, HRESULT* result) = 0;
    virtual IEditorExtensions* editorExtensionsOf(QWidget* window) = 0;
    virtual HRESULT windowOpened(QWidget* window, int windowId) = 0;

    // Ends the round of IClientServices::notifyAddOns by anything but 0.
    virtual HRESULT broadcast(int message) = 0;

protected:
    ~IGenericEditorPluginInterface() = default;
};

using AddOnFactory = IGenericEditorPluginInterface* (*)();
inline constexpr const char* addOnFactoryName = "zentra_factory";
