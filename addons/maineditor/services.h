#pragma once

#include "host/memapi/csimplenotifier.h"

#include <QColor>
#include <QObject>
#include <QPixmap>
#include <QRect>

#include <initializer_list>

class CVPopup;
class IMemAPI;
class MainEditorIEditorExtensions;
class QLabel;
class QWidget;
class ZentraIMemAPI;

// What is being compared with what is stored.
enum class Compare { mixing, voice, none };

constexpr QColor compareColour(Compare kind) {
    return kind == Compare::mixing ? QColor(255, 255, 255, 128) : QColor(125, 170, 255, 128);
}

inline const QString kCtrlKeyName = QStringLiteral("Ctrl");

// A picture for something of this size in the widget, as sharp as its screen.
QPixmap pictureFor(const QWidget& widget, const QSize& size, const QColor& fill = Qt::transparent);

// Covers a place of the label's parent with one colour, above everything else.
void showVeil(QLabel& veil, const QRect& place, const QColor& colour);

void setAllVisible(std::initializer_list<QWidget*> widgets, bool visible);

// Installs or removes a filter on a widget and on those inside it that lie in an area of it; on all of them
// without an area.
void setEventFilterInArea(QObject* filter, QWidget* widget, bool install, const QRect& area = {});
void installEventFilterRecursive(QWidget* widget, QObject* filter);

// Gives a list of effect types their texts, "Comp:Comp 376", in place of those that its parameter has.
void fillEffectTypePopup(CVPopup* popup, IMemAPI* memAPI, int index);

// Gives up a number, text or name that is being typed in the widget.
void abortPendingInput(QWidget* widget);

// Follows a parameter of what the owner's tree is bound to: calls back when it changes, and after each binding.
template <class Changed>
CSimpleNotifier* follow(QObject& owner, const QString& namedAddress, Changed changed) {
    auto* notifier = new CSimpleNotifier(&owner, nullptr);
    notifier->setNamedAddress(namedAddress);
    QObject::connect(notifier, &CSimpleNotifier::valueChanged, &owner, changed);
    return notifier;
}

// A key that works anywhere in a window.
void addShortcut(QWidget* window, const QString& keys, const char* slot);

// Brackets an edit of many parameters: the instrument gets them in one transfer at the end, not one by one.
class CBulkEditGuard {
public:
    CBulkEditGuard(MainEditorIEditorExtensions& mainWindow, bool showWait);
    ~CBulkEditGuard();
    CBulkEditGuard(const CBulkEditGuard&) = delete;
    CBulkEditGuard& operator=(const CBulkEditGuard&) = delete;

    // Nothing has changed after all.
    void disarm() { m_armed = false; }

private:
    MainEditorIEditorExtensions& m_window;
    ZentraIMemAPI* const m_memAPI;
    bool m_armed = true;
};
