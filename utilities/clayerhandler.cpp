/*
 * Offers a screen's layers as a checkable menu and turns each choice into a change of what the
 * screen shows. A context menu event seen by the filter finds its layers by climbing the parents,
 * then fills a menu and runs it. The entries act on the handler's own parent, whatever layers the
 * menu was filled from. Default layers are kept in the settings as a bit mask under the screen's
 * component name.
 */
#include "utilities/clayerhandler.h"

#include <QContextMenuEvent>
#include <QPointer>
#include <QSettings>

namespace {

QSettings layerSettings() {
    return QSettings("VELTRIX", "Oblenza Editor Component");
}

QString defaultKey(const layerBase& layer) {
    return layer.componentName + "/Preferences/LayerDefault";
}

} // namespace

layerBase::~layerBase() = default;

CLayerHandler::CLayerHandler(QObject* screen) : QObject(screen) {}

bool CLayerHandler::populateLayerMenu(QMenu* menu, layerBase* layer) {
    if (!menu) return false;
    menu->clear();
    if (!layer) return false;

    QAction* show = menu->addAction("Show All", this, &CLayerHandler::showAll);
    QAction* fold = menu->addAction("Fold All", this, &CLayerHandler::foldAll);
    menu->addSeparator();

    int index = 0;
    int position = 0;
    // The screen may advance the position past layers that it leaves out, while the index counts
    // the entries made. The folded state and changeLayer go by the index.
    for (const char* name; (name = layer->layerName(position)); ++index, ++position) {
        QAction* entry = menu->addAction(QStringLiteral("Show %1").arg(name).replace('_', '-'), this,
                                         [this, index] { changeLayer(index); });
        entry->setCheckable(true);
        entry->setChecked(!layer->isLayerFolded(index));
    }
    show->setEnabled(index > 0);
    fold->setEnabled(index > 0);
    return index > 0;
}

bool CLayerHandler::runMenu(QWidget* parent, layerBase* layer, const QPoint& globalPosition) {
    // The widget may go, and the menu with it, while the menu is open.
    const QPointer<QMenu> menu = new QMenu(parent);
    const bool layered = populateLayerMenu(menu, layer);
    if (layered) menu->exec(globalPosition);
    // Deletes nothing when the parent has already taken the menu with it.
    delete menu.data();
    return layered;
}

bool CLayerHandler::executeLayerMenu(layerBase* layer, const QPoint& globalPosition) {
    // A cast across: layerBase is no widget itself, but the screen that derives from it may be
    // one.
    auto* screen = dynamic_cast<QWidget*>(layer);
    return screen && runMenu(screen, layer, globalPosition);
}

bool CLayerHandler::eventFilter(QObject* watched, QEvent* event) {
    auto* widget = qobject_cast<QWidget*>(watched);
    layerBase* layer = findLayer(watched);
    if (event->type() != QEvent::ContextMenu || !widget || !layer) return false;
    // True ends the event here. A screen without layers gives false, and the widget gets its event
    // as usual.
    return runMenu(widget, layer, static_cast<QContextMenuEvent*>(event)->globalPos());
}

void CLayerHandler::applyDefaultLayering(layerBase* layer) {
    if (!layer) return;
    const QVariant stored = layerSettings().value(defaultKey(*layer));
    // The mask is stored as a signed int: all bits set is kept as -1 and comes back as all bits
    // set.
    if (stored.isValid()) layer->setLayerBitMask(static_cast<std::uint32_t>(stored.toInt()));
}

void CLayerHandler::changeLayer(int index) {
    if (layerBase* layer = getCurrentLayerBase()) layer->setLayerFolded(index, !layer->isLayerFolded(index));
}

void CLayerHandler::showAll() {
    setBitMask(getCurrentLayerBase(), ~0u);
}

void CLayerHandler::foldAll() {
    setBitMask(getCurrentLayerBase(), 0);
}

void CLayerHandler::setDefault() {
    if (layerBase* layer = getCurrentLayerBase())
        layerSettings().setValue(defaultKey(*layer), static_cast<int>(layer->layerBitMask()));
}

layerBase* CLayerHandler::findLayer(QObject* object) {
    for (; object; object = object->parent())
        if (auto* layer = dynamic_cast<layerBase*>(object)) return layer;
    return nullptr;
}

layerBase* CLayerHandler::getCurrentLayerBase() const {
    return dynamic_cast<layerBase*>(parent());
}

std::uint32_t CLayerHandler::getBitMask(layerBase* layer) {
    return layer ? layer->layerBitMask() : 0;
}

void CLayerHandler::setBitMask(layerBase* layer, std::uint32_t mask) {
    if (layer) layer->setLayerBitMask(mask);
}

void CLayerData::appendUILayer(QWidget* widget, bool collapsible, const char* name) {
    if (!widget) return;
    // The bit is the layer's place before it is appended: the third layer sets bit 2. Places wrap
    // after 32 layers, as a shift by 32 is undefined.
    if (collapsible) m_collapsible |= 1u << (m_layers.size() % 32);
    m_layers.append(widget);
    m_names.append(name ? QString(name) : widget->objectName());
}
