/*
 * Gives the editor's window and screens their shared tools: overlays made of labels, event filters
 * for whole trees of widgets, undo records, popup texts and the end of unfinished typing. The free
 * functions keep no state and work on what they are passed. Two classes depend on time or order:
 * CopyFlash hides itself by a timer that each showing starts afresh, and CBulkEditGuard suspends
 * MIDI output from its construction to its destruction.
 */
#include "addons/maineditor/services.h"

#include "addons/maineditor/mainwindow.h"
#include "console/zentraimemapi.h"
#include "utilities/inlineeditors.h"
#include "utilities/pictures.h"
#include "widgets/cnameeditor.h"
#include "widgets/cradiobutton.h"
#include "widgets/cvpopup.h"

#include <QAction>
#include <QApplication>
#include <QBuffer>
#include <QPainter>

#include <array>

// Raised at each call, as widgets raised since the last one would otherwise cover it.
void showVeil(QLabel& veil, const QRect& place, const QColor& colour) {
    veil.setPixmap(pictureFor(veil, place.size(), colour));
    veil.setGeometry(place);
    veil.raise();
    veil.show();
}

void setAllVisible(std::initializer_list<QWidget*> widgets, bool visible) {
    for (QWidget* widget : widgets) widget->setVisible(visible);
}

// The buttons are taken in the order in which findChildren meets them, so their order in the form
// decides the colours, and the group may hold three at most. The second one, switched on, gets
// brvd_efc_arw_blu_on.png.
void lightOutputs(const QWidget& group, bool isOn) {
    constexpr const char* colours[] = {"gre", "blu", "ore"};
    const auto buttons = group.findChildren<CRadioButton*>();
    for (int i = 0; i < buttons.size(); ++i)
        buttons[i]->setCombinedImage(NS_Utilities::loadPixmap(
            QStringLiteral(":/img/editor/brvd_efc_arw_%1_%2.png").arg(colours[i], isOn ? "on" : "off")));
}

QStringList insertionTypes() {
    return {"FEkVoiceInsertionParam16/kTypeIndex", "FE00kVoiceInsertionBlockParam16/kTypeIndex",
            "FE01kVoiceInsertionBlockParam16/kTypeIndex"};
}

void showAgain(TMemProxy& control) {
    control.process(nullptr, MemOperation::changed, 0);
}

// Reads the values as they are now, so it has to run before the first of them changes. All records
// go into one buffer and thus make one undo object.
void saveForUndo(ZentraIMemAPI& memAPI, const QList<ParameterAddress>& parameters) {
    auto records = std::make_unique<QBuffer>();
    records->open(QIODevice::WriteOnly);
    QDataStream stream(records.get());
    for (const ParameterAddress& parameter : parameters) {
        const int value = memAPI.get(parameter);
        TParamInfoWriter({parameter, value, value}, stream);
    }
    records->close();
    memAPI.MAPI_pushUndoObject(std::move(records));
}

// Hidden explicitly, or it would appear together with its parent.
CopyFlash::CopyFlash(QWidget* parent) : QLabel(parent) {
    constexpr int milliseconds = 500;
    hide();
    m_end.setSingleShot(true);
    m_end.setInterval(milliseconds);
    connect(&m_end, &QTimer::timeout, this, &QLabel::hide);
}

// The place is in coordinates of the parent, but the corners count from the top left of the place,
// as they are drawn into the picture.
void CopyFlash::show(const QRect& place, const QPolygon& corners) {
    QPixmap picture = pictureFor(*this, place.size());
    QPainter painter(&picture);
    painter.setPen(Qt::white);
    // The polygon of a QRect reaches to x + width and y + height. For a place of 100 by 40, the
    // rectangle of 99 by 39 ends at (99, 39), the last pixel of the picture.
    painter.drawPolygon(corners.isEmpty() ? QPolygon(QRect(QPoint(), place.size() - QSize(1, 1))) : corners);
    painter.end();
    setPixmap(picture);
    setGeometry(place);
    raise();
    // The show of this class hides that of QLabel, hence setVisible. repaint then draws at once,
    // even if the caller keeps the event loop waiting.
    setVisible(true);
    repaint();
    m_end.start();
}

// Each level moves the area into the child's own coordinates: for a child at (20, 20), an area
// from (10, 10) starts at (-10, -10). An empty area stays empty on the way down and so means
// everything.
void setEventFilterInArea(QObject* filter, QWidget* widget, bool install, const QRect& area) {
    for (QWidget* child : widget->findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
        if (area.isNull() || area.intersects(child->geometry()))
            setEventFilterInArea(filter, child, install,
                                 area.translated(area.isNull() ? QPoint() : -child->pos()));
    // A widget that lies only partly in the area gets no change itself, though children of it may
    // have had theirs above.
    if (!area.isNull() && !area.contains(widget->rect())) return;
    widget->removeEventFilter(filter);
    if (install) widget->installEventFilter(filter);
}

void installEventFilterRecursive(QWidget* widget, QObject* filter) {
    if (!widget) return;
    for (QWidget* child : widget->findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
        installEventFilterRecursive(child, filter);
    widget->installEventFilter(filter);
}

// Other events pass, ShortcutOverride among them.
bool KeyStop::eventFilter(QObject*, QEvent* event) {
    return event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
}

// Does nothing unless the interface is a ZentraIMemAPI. The block comes from the popup's binding,
// the channel from index.
void fillEffectTypePopup(CVPopup* popup, IMemAPI* memAPI, int index) {
    auto* console = dynamic_cast<ZentraIMemAPI*>(memAPI);
    if (!popup || !console) return;
    constexpr std::int16_t typeIndex = 3, categoryIndex = 4;
    const std::int16_t block = popup->binding.address.block, channel = static_cast<std::int16_t>(index);
    const auto text = [&](std::int16_t param, int value) {
        QString found;
        console->MAPI_getDisplayStringForValue(channel, 0, &found, nullptr, value, 0, block, param);
        return found;
    };
    constexpr std::array<const char*, 2> shortNames[] = {
        {"Trem&Rotary", "T&R"}, {"Distortion", "Dist"}, {"Compressor", "Comp"}};

    QStringList labels;
    const int last = console->MAPI_getIndParamMax(block, typeIndex, channel);
    // The values are positions in the list, with both ends included. The category is asked for by
    // effect type, so the position is converted for it, while the type's own text takes the
    // position as it is.
    for (int value = console->MAPI_getIndParamMin(block, typeIndex, channel); value <= last; ++value) {
        QString category =
            text(categoryIndex, console->effectTypeFromPosition(block, typeIndex, channel, value));
        for (const auto& [whole, shortened] : shortNames)
            if (category == whole) category = shortened;
        labels << category + ':' + text(typeIndex, value);
    }
    popup->setLabels(labels.join(';'));
}

// Acts only if the focus is on the widget or inside it, so typing elsewhere goes on.
void abortPendingInput(QWidget* widget) {
    QWidget* focus = QApplication::focusWidget();
    if (!focus || (focus != widget && !widget->isAncestorOf(focus))) return;
    // The line edit of an inline editor lies in the control, and so does the editor.
    if (QWidget* control = focus->parentWidget())
        for (auto* editor :
             control->findChildren<NS_Utilities::InlineEditor*>(QString(), Qt::FindDirectChildrenOnly))
            editor->abortInput();
    // A name editor has the focus itself, so the focused widget is tested and not its neighbours.
    if (auto* name = qobject_cast<CNameEditor*>(focus)) {
        name->forceAbort();
        name->clearFocus();
        if (QWidget* parent = name->parentWidget()) parent->setFocus();
    }
}

// The slot must be wrapped in SLOT(), as this is a connection by text, which is checked only at
// run time. The window owns the action.
void addShortcut(QWidget* window, const QString& keys, const char* slot) {
    auto* action = new QAction(window);
    action->setShortcut(QKeySequence(keys));
    QObject::connect(action, SIGNAL(triggered()), window, slot);
    window->addAction(action);
}

CBulkEditGuard::CBulkEditGuard(MainEditorIEditorExtensions& mainWindow, bool showWait)
    : m_window(mainWindow), m_memAPI(mainWindow.memAPI()) {
    if (showWait) m_window.waitBulk(true);
    m_memAPI->setMidiOutputSuspended(true);
}

// Output resumes first, so that the transfer isn't held back as well. Without a transfer, nothing
// else would end the wait, so it ends here.
CBulkEditGuard::~CBulkEditGuard() {
    m_memAPI->setMidiOutputSuspended(false);
    if (m_armed && m_window.isOnline())
        m_memAPI->sendEditedProgram(); // the overlay goes when it has ended
    else
        m_window.waitBulk(false);
}
