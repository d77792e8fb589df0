#pragma once

#include "genericeditor/export.h"
#include "host/memapi/iclientservices.h"
#include "host/memapi/igenericeditorplugininterface.h"
#include "utilities/cmenustyle.h"

#include <QBuffer>
#include <QMap>
#include <QPointer>

#include <memory>
#include <vector>

class CompIMPInitialise;
class QMenuBar;
struct LoadedAddOn;

// The windows and menus of the add-ons. It belongs to the GUI thread.
//
// A window is known by a key of its instance number and its feature's id, "1;{...}". Windows are made, bound,
// closed and destroyed under the memory-API lock.
class SONORAK_GENERICEDITOR_EXPORT CUserInterfaceServer final : public QObject, public IClientServices {
    Q_OBJECT

public:
    explicit CUserInterfaceServer(CompIMPInitialise& owner) : m_owner(owner) {}
    ~CUserInterfaceServer() override;

    HRESULT mainEditorWindow(QWidget** out) override;
    HRESULT addOnDirectory(IGenericEditorPluginInterface* addOn, QString* out) override;
    HRESULT findAddOn(const QUuid& id, IGenericEditorPluginInterface** out) override;
    HRESULT findEditorWindow(const QUuid& feature, int instance, QWidget** out) override;
    HRESULT embedWindow(QWidget* window, QWidget* parent, const QPoint& position, bool show) override;
    HRESULT createEditorWindow(const QUuid& feature, int index, QWidget** out, const QRect* geometry,
                               bool show) override;
    HRESULT closeEditorWindows(QWidget* window) override;
    HRESULT reopenEditorWindows(bool now) override;
    HRESULT menu(const QString& title, QMenu** out) override;
    HRESULT lookupId(int order, QMenu** out) override;
    HRESULT focusMainEditor(void* argument) override;
    HRESULT refreshMIDIPorts() override;
    HRESULT closeMainEditor() override;
    HRESULT showHelp(const QString& name) override;
    HRESULT saveEditorWindows(QDataStream* stream) override;
    HRESULT restoreEditorWindows(QDataStream* stream) override;
    CompIMPInitialise* plugin() override { return &m_owner; }
    HRESULT notifyAddOns(int value) override;

    // The widget in which the windows live, and the bar for their menus; null for both takes all windows off.
    void setHostWindow(QMenuBar* menuBar, QWidget* workspace);
    QWidget* workspace() const { return m_workspace; }

    // One item for each feature that names a menu.
    void buildMenus();

    // Windows that are open when the page goes come back with it, one after the other, from the event loop.
    void keepWindowsOnHide();
    void reopenKeptWindows();

    void closeAllWindows();
    void destroyHiddenWindows();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    struct Opening {
        bool show = true;
        QWidget** out = nullptr;
        const QRect* geometry = nullptr;
        bool shownByCaller = false; // once it has its state
    };
    struct EditorWindow {
        QString key;
        QWidget* widget;
        int instance;
        bool kept; // in window lists
        bool embedded = false;
        bool holdsLock = false; // from the start of its deletion to its end
    };
    struct MenuRecord {
        QPointer<QMenu> menu;
        int order = -1;
        bool placed = false;
    };
    struct KeptWindow {
        QString key;
        QRect place;
        QVariant state;
    };

    void openFeature(const LoadedAddOn& addOn, int index, const Opening& opening);
    void openStartFeatures();
    QWidget* openFromKey(const QString& key, const Opening& opening);
    bool enoughHandles(const EditorFeatureDescriptor& feature);
    void registerWindow(QWidget& window, const QString& key, int instance, const EditorFeatureDescriptor&);
    void windowDestroyed(QObject* window);
    EditorWindow* find(const QObject* window);
    QWidget* windowOf(const QString& key) const;

    void showStartPicture();
    void closeWindow(QWidget* window);

    MenuRecord& menuRecord(const QString& title, int order);
    void addMenuItem(const LoadedAddOn& addOn, int index, const EditorFeatureDescriptor& feature);
    void buildWindowsMenu();

    void writeWindowList(QDataStream& stream);
    void readWindowList(QDataStream& stream);
    void scheduleReopen(bool force);
    void reopenWindows();

    CompIMPInitialise& m_owner;
    QPointer<QWidget> m_workspace;
    QPointer<QMenuBar> m_menuBar;
    QPointer<QWidget> m_startPicture;
    CMenuStyle m_menuStyle;
    QMap<QString, MenuRecord> m_menus; // by title

    std::vector<EditorWindow> m_windows;
    QMap<QString, QRect> m_lastPlaces; // by key

    QByteArray m_keptWindows;
    std::vector<KeptWindow> m_reopening;
    bool m_reopenPosted = false;
    bool m_busy = false; // reopening: no list is kept or written now
};
