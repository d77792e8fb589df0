#pragma once

#include "host/memapi/csimplenotifier.h"
#include "utilities/application.h"
#include "widgets/buffered.h"

#include <QEnterEvent>
#include <QPointer>

// What forms set of a control's binding. Stands below Q_OBJECT in the class of every bound control.
#define BOUND_CONTROL                                                                                        \
    Q_PROPERTY(QString namedAddress READ namedAddress WRITE setNamedAddress)                                 \
    Q_PROPERTY(bool undoEnable READ isUndoEnable WRITE setUndoEnable)                                        \
    Q_PROPERTY(int numDefaultKind READ numDefaultKind WRITE setNumDefaultKind)

// The stream that a notification wants records in; null unless it asks for a copy.
inline QDataStream* copyStream(const std::uint8_t* data, int operation) {
    if (operation != MemOperation::copy) return nullptr;
    return reinterpret_cast<QDataStream*>(const_cast<std::uint8_t*>(data));
}

// A control on one parameter or several. While the pointer is over it, the editor tells about them.
template <class Base>
class SONORAK_WIDGETS_EXPORT Bound : public Buffered<Base>, public TMemProxy {
public:
    using Buffered<Base>::Buffered;

    void process(const std::uint8_t* data, int operation, std::uint32_t extra) override {
        if (!memAPIReady()) return;
        if (NS_Utilities::mainThreadRunning())
            serve(data, operation, extra);
        else
            MAPI_postObserverEvent(binding.memAPI, this);
    }

protected:
    // Does what a notification asks for (see MemOperation), on the GUI thread and with a memory in service.
    virtual void serve(const std::uint8_t* data, int operation, std::uint32_t extra) = 0;

    // The value to show for a notification. If it gives the parameter a new one, that is written first.
    int valueAfter(const std::uint8_t* data, int operation, std::uint32_t extra) {
        const int value = valueFor(data, operation, extra);
        if (operation <= MemOperation::changed || value == readValue()) return value;
        writeValue(value);
        return readValue();
    }

    void enterEvent(QEnterEvent* event) override {
        Base::enterEvent(event);
        showInformation();
    }
    void leaveEvent(QEvent* event) override {
        Base::leaveEvent(event);
        hideInformation();
    }
};

// Lets a part of a control, such as its pop-up, stand for the same parameter where the memory asks for one:
// for copies, undo steps and information. It observes nothing by that.
SONORAK_WIDGETS_EXPORT void bindLike(TMemProxy& part, const TMemProxy& control);

// Makes the notifiers one for each of several named addresses in a text, separated by ";". They belong to the
// widget, and binding its window binds them. An empty entry keeps its place. Those that follow these
// addresses already stay as they are; the answer is false then.
SONORAK_WIDGETS_EXPORT bool follow(const QString& namedAddresses, QWidget* widget,
                                   QList<CSimpleNotifier*>& notifiers);

// Further parameters that are copied and undone together with a control's own.
class SONORAK_WIDGETS_EXPORT UndoCompanions {
public:
    const QString& namedAddresses() const { return m_addresses; }
    void set(QWidget* control, const QString& namedAddresses);

    const QList<CSimpleNotifier*>& all() const { return m_notifiers; }
    void copy(QDataStream& stream) const;

private:
    QString m_addresses;
    QList<CSimpleNotifier*> m_notifiers;
};
