/*
 * Answers the host's calls from the add-on's table. The host counts features from 1, while the
 * table and the list of windows start at 0, so one is taken off after the range check. initialize
 * has to come before executeFeature, which fails without both pointers. The object counts its
 * references and deletes itself at the last Release.
 */
#include "addons/addon.h"

#include <QCoreApplication>

HRESULT AddOn::QueryInterface(const GUID& iid, void** object) {
    *object = iid == IID_IUnknown || iid == IID_IGenericEditorPluginInterface ? this : nullptr;
    if (!*object) return E_NOINTERFACE;
    AddRef();
    return S_OK;
}

std::uint32_t AddOn::Release() {
    // The count starts at 1 for whoever made the object. The result of the atomic decrement is
    // kept, as reading the count again could show another thread's change.
    const std::uint32_t references = --m_references;
    if (references == 0) delete this;
    return references;
}

HRESULT AddOn::initialize(IMemAPI* memAPI, IClientServices* services) {
    m_memAPI = memAPI;
    m_services = services;
    return S_OK;
}

std::optional<EditorFeatureDescriptor> AddOn::featureInfo(int index) {
    if (index < 1 || index > featureCount()) return std::nullopt;
    const Feature& row = m_table.features[index - 1];
    EditorFeatureDescriptor feature;
    feature.feature = QUuid::fromString(QString::fromStdString(toString(m_table.feature)));
    feature.title = m_table.title;
    if (row.menu)
        feature.menuPath = QCoreApplication::translate(m_table.name, row.menu) + menuLevelSeparator +
                           QCoreApplication::translate(m_table.name, row.item);
    if (row.shortcut) feature.shortcut = QKeySequence(row.shortcut);
    feature.group = row.group;
    feature.position = row.position;
    feature.flags |= row.flags;
    feature.gdiHandles = row.gdiHandles;
    feature.userHandles = row.userHandles;
    feature.warnsWhenShort = row.warnsWhenShort;
    return feature;
}

QWidget* AddOn::executeFeature(int index, HRESULT* result) {
    // E_FAIL stays if the index is out of range or initialize hasn't given both pointers.
    HRESULT own = E_FAIL;
    QWidget* window = nullptr;
    if (index >= 1 && index <= featureCount() && m_memAPI && m_services) {
        own = S_OK;
        window = m_table.features[index - 1].run(*this, own);
        // A command returns null and leaves the window remembered before.
        if (window) m_windows[index - 1] = window;
    }
    if (result) *result = own;
    return window;
}

IEditorExtensions* AddOn::editorExtensionsOf(QWidget* window) {
    return dynamic_cast<IEditorExtensions*>(window);
}

QWidget* AddOn::dialogParent() const {
    QWidget* workspace = nullptr;
    if (m_services) m_services->mainEditorWindow(&workspace);
    return workspace ? workspace->parentWidget() : nullptr;
}
