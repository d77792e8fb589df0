#pragma once

#include "host/memapi/csimplenotifier.h"
#include "utilities/application.h"
#include "widgets/buffered.h"

#include <QDataStream>
#include <QEnterEvent>
#include <QPointer>

// What forms set of a control's binding. Stands below Q_OBJECT in the class of every bound control.
#define BOUND_CONTROL                                                                                        \
    Q_PROPERTY(QString namedAddress READ namedAddress WRITE setNamedAddress)                                 \
    Q_PROPERTY(bool undoEnable READ isUndoEnable WRITE setUndoEnable)                                        \
    Q_PROPERTY(int numDefaultKind READ numDefaultKind WRITE setNumDefaultKind)

// Makes the notifiers one for each of several named addresses in a text, separated by ";". They belong to the
// widget, and binding its window binds them. An empty entry keeps its place. Those that follow these
// addresses already stay as they are; the answer is false then.
SONORAK_WIDGETS_EXPORT bool followParameters(const QString& namedAddresses, QWidget* widget,
                                             QList<CSimpleNotifier*>& notifiers);

// A control on a parameter. While the pointer is over it, the editor tells about the parameter.
//
// A deriving class shows the value, and writes what the user does. One on several parameters says how all of
// them are copied and reset, too.
template <class Base>
class SONORAK_WIDGETS_EXPORT Bound : public Buffered<Base>, public TMemProxy {
public:
    using Buffered<Base>::Buffered;

    // Further parameters, separated by ";", that are copied and undone together with the control's own.
    const QString& undoNamedAddressList() const { return m_companionAddresses; }
    void setUndoNamedAddressList(const QString& addresses) {
        m_companionAddresses = addresses;
        followParameters(addresses, this, m_companions);
    }

    void process(const std::uint8_t* data, int operation, std::uint32_t extra) override {
        if (!memAPIReady()) return;
        if (!NS_Utilities::mainThreadRunning()) return MAPI_postObserverEvent(binding.memAPI, this);
        auto* stream = reinterpret_cast<QDataStream*>(const_cast<std::uint8_t*>(data));
        const bool needsStream = operation == MemOperation::copy || operation == MemOperation::paste;
        if (needsStream && !stream) return;
        switch (operation) {
        case MemOperation::copy:
            copyTo(*stream);
            for (CSimpleNotifier* companion : m_companions) companion->copyParameters(*stream);
            return;
        case MemOperation::setDefault:
        case MemOperation::setAltDefault:
            return resetToDefault(operation == MemOperation::setAltDefault);
        case MemOperation::paste:
            return pasteFrom(*stream);
        }
        if (!isBound()) return;
        const TMemSilentHelper onlyShown(silent, MemOperation::changed);
        showValue(operation == MemOperation::showExtra ? static_cast<int>(extra) : readValue());
    }

protected:
    // Called when the parameter has changed and when the control is bound. Meanwhile it is silent.
    virtual void showValue(int value) = 0;

    virtual void copyTo(QDataStream& stream) {
        if (isBound()) TParamInfoWriter(*this, readValue(), stream);
    }
    virtual void resetToDefault(bool alternative) { writeNew(readDefault(alternative)); }
    virtual void pasteFrom(QDataStream& stream) {
        writeNew(valueFor(reinterpret_cast<const std::uint8_t*>(&stream), MemOperation::paste, 0));
    }

    const QList<CSimpleNotifier*>& companions() const { return m_companions; }

    void enterEvent(QEnterEvent* event) override {
        Base::enterEvent(event);
        showInformation();
    }
    void leaveEvent(QEvent* event) override {
        Base::leaveEvent(event);
        hideInformation();
    }

private:
    void writeNew(int value) {
        if (value != readValue()) writeValue(value);
    }

    QString m_companionAddresses;
    QList<CSimpleNotifier*> m_companions;
};
