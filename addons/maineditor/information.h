#pragma once

#include "host/memapi/imemapi.h"
#include "widgets/clabeldisplay.h"

#include <QHash>
#include <QObject>
#include <QPointer>
#include <QTimer>

class CSimpleNotifier;
class Choice;
class TMemProxy;
class ZentraIMemAPI;

// The text below the tree: what the control under the pointer edits and its value, what an undo has just
// changed, or what the editor is doing.
class Information final : public QObject {
    Q_OBJECT

public:
    explicit Information(const Choice& choice);

    // Comes after that of the panels: a control that the information is about is bound to another part first.
    void setMemAPI(ZentraIMemAPI& memAPI);
    void setView(CLabelDisplay* view) { m_view = view; }

    // In place of what the memory knows about the control, where that doesn't tell enough.
    void setText(TMemProxy* control, const QString& text);
    void removeText(TMemProxy* control);

    bool isShownWithin(const QWidget& widget) const;

public slots:
    void showInfoParam(TMemProxy* control);
    void showInfoMessage(const QString& text);
    void hideInfo();
    void setInfoHideMessage(const QString& text); // while there is nothing else to tell
    void performUndoRedo(bool undo, QList<IMemAPI::TSingleBaseAddress> addresses);

private slots:
    void updateInfo();

private:
    void follow(const IMemAPI::TSingleBaseAddress& address);
    void followShownControl();
    QString textOfControl() const;
    QString textOf(const QList<IMemAPI::TSingleBaseAddress>& addresses) const;
    QString targetsOf(const IMemAPI::TSingleBaseAddress& knob) const;

    const Choice& m_choice;
    ZentraIMemAPI* m_memAPI = nullptr;
    QPointer<CLabelDisplay> m_view;
    QHash<const QObject*, QString> m_texts;
    QPointer<QObject> m_control; // the widget behind the shown proxy
    QList<CSimpleNotifier*> m_notifiers;
    QString m_message;
    QString m_hideMessage;
    QTimer m_undoMessage;
};
