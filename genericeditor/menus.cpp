/*
 * Builds the menus of the add-ons from what their features say about themselves. buildMenus()
 * collects and sorts the features, and addMenuItem() makes an action for each, with the menus
 * above it. Menus are kept by title in m_menus and are made on first request through menuRecord(),
 * so one that was asked for by title early is the same that later gets its place. The windows menu
 * follows, and at the end the add-ons hear that the menus are built.
 */
#include "genericeditor/compimpinitialise.h"
#include "genericeditor/cuserinterfaceserver.h"
#include "utilities/application.h"
#include "utilities/pictures.h"
#include "utilities/text.h"

#include <QAction>
#include <QMenu>
#include <QMenuBar>

#include <algorithm>
#include <tuple>

namespace {

constexpr QSize menuBarSize(1014, 24);
constexpr int windowsMenuOrder = 80;

} // namespace

CUserInterfaceServer::MenuRecord& CUserInterfaceServer::menuRecord(const QString& title, int order) {
    MenuRecord& record = m_menus[title];
    // The QPointer is null before the first request and after the menu was destroyed with its
    // parent. Once placed, a menu isn't made a second time; the pointer then stays null, and
    // menu() answers E_FAIL.
    if (!record.menu && !record.placed) {
        record.menu = new QMenu(title, m_workspace);
        record.menu->setStyle(&m_menuStyle);
        record.menu->setFont(NS_Utilities::menuFont());
    }
    record.order = order;
    return record;
}

HRESULT CUserInterfaceServer::menu(const QString& title, QMenu** out) {
    if (!out) return E_FAIL;
    *out = menuRecord(title, -1).menu;
    return *out ? S_OK : E_FAIL;
}

HRESULT CUserInterfaceServer::lookupId(int order, QMenu** out) {
    if (!out) return E_FAIL;
    // Several menus can share an order, as addMenuItem() gives the same one to each level of a
    // path. The first by title is found.
    const auto record = std::ranges::find(m_menus, order, &MenuRecord::order);
    *out = record != m_menus.end() ? record->menu.data() : nullptr;
    return *out ? S_OK : E_FAIL;
}

void CUserInterfaceServer::buildMenus() {
    // Without a bar nothing is built and the stage isn't announced.
    if (!m_menuBar) return;
    QPalette palette = m_menuBar->palette();
    palette.setBrush(m_menuBar->backgroundRole(),
                     NS_Utilities::loadPixmap(":/img/common/brvd_bak_menu_bar.png"));
    m_menuBar->setPalette(palette);
    m_menuBar->setAutoFillBackground(true);
    m_menuBar->setStyle(&m_menuStyle);
    m_menuBar->setFont(NS_Utilities::menuFont());
    m_menuBar->setFixedSize(menuBarSize);

    struct Item {
        const LoadedAddOn* addOn;
        int index;
        EditorFeatureDescriptor feature;
    };
    std::vector<Item> items;
    for (const LoadedAddOn& addOn : m_owner.addOns())
        for (int index = 1; index <= addOn.addOn->featureCount(); ++index) {
            auto feature = addOn.addOn->featureInfo(index);
            if (!feature) continue;
            // Done for features without a menu path as well, and before the description is moved
            // away below.
            if (!feature->windowControl.isEmpty() && m_owner.memAPI())
                m_owner.memAPI()->MAPI_registerWindowControl(feature->windowControl, feature->feature,
                                                             feature->windowControlValue);
            if (!feature->menuPath.isEmpty()) items.push_back({&addOn, index, std::move(*feature)});
        }
    // Group goes before position: group 1, position 9 comes ahead of group 2, position 0. As a
    // menu is placed with its first item, this also settles the order of the menus in the bar.
    std::ranges::sort(items, {}, [](const Item& item) {
        return std::tie(item.feature.group, item.feature.position, item.feature.menuPath);
    });
    for (const Item& item : items) addMenuItem(*item.addOn, item.index, item.feature);

    buildWindowsMenu();
    m_owner.announceUiStage(IGenericEditorPluginInterface::menusBuilt);
}

void CUserInterfaceServer::addMenuItem(const LoadedAddOn& addOn, int index,
                                       const EditorFeatureDescriptor& feature) {
    // The last part is the item and those before it are menus: "&Edit" and "&Undo" give the item
    // "&Undo" in the menu "&Edit". A path of a single part names no menu and gets no item.
    QStringList levels = feature.menuPath.split(menuLevelSeparator, Qt::SkipEmptyParts);
    if (levels.size() < 2) return;
    const QString text = levels.takeLast();
    QMenu* menu = nullptr;
    for (const QString& title : levels) {
        MenuRecord& record = menuRecord(title, feature.menuId);
        // The first level hangs on the bar, each further one in the menu before it. A placed menu
        // is just passed through, so a second item in it doesn't add it again.
        if (!record.placed) menu ? menu->addMenu(record.menu) : m_menuBar->addMenu(record.menu);
        record.placed = true;
        menu = record.menu;
    }
    // An empty menu gets no separator, as it would stand at the top.
    if (feature.has(EditorFeatureDescriptor::separatorBefore) && !menu->isEmpty()) menu->addSeparator();
    QAction* action = menu->addAction(text, feature.shortcut);
    action->setData(featureData(feature.feature, index));
    // The add-on is captured by reference, so it must stay where it is for as long as the action
    // can be triggered.
    connect(action, &QAction::triggered, this, [this, &addOn, index] {
        // This object may be destroyed during the wait, so it is checked again before use.
        const QPointer self(this);
        NS_Utilities::acceptTypedText(); // which may wait for the instrument
        if (self) openFeature(addOn, index, {});
    });
}

// No add-on has an item in this menu, so it doesn't reach the bar, and its shortcuts rest with it.
void CUserInterfaceServer::buildWindowsMenu() {
    QMenu* menu = menuRecord(tr("&Windows"), windowsMenuOrder).menu;
    if (!menu) return;
    // Null in an empty menu, where insertSeparator() then appends. What is there already stays
    // below the separator, and the new actions go above it in the order of the calls.
    QAction* first = menu->actions().value(0);
    QAction* separator = menu->insertSeparator(first);
    const auto add = [&](const QString& text, const char* shortcut, auto&& run) {
        auto* action = new QAction(text, menu);
        action->setShortcut(QKeySequence(shortcut));
        connect(action, &QAction::triggered, this, run);
        menu->insertAction(separator, action);
    };
    add(tr("Close"), "Ctrl+W", [this] { focusMainEditor(this); });
    add(tr("Close All"), "Ctrl+Alt+W", [this] { closeAllWindows(); });
}
