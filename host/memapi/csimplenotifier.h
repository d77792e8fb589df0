#pragma once

#include "host/memapi/tmemproxy.h"

#include <QObject>

// Follows one parameter for somebody who is no widget. It moves along when the tree that it stands in is
// bound to another channel, and reports its value after every binding.
class SONORAK_MEMAPI_EXPORT CSimpleNotifier : public QObject, public TMemProxy {
    Q_OBJECT

public:
    CSimpleNotifier(QObject* parent, const char* name);

    // A notifier whose changes call a slot of the receiver, SLOT(changed(int)) or SLOT(changed()), for the
    // first time before this returns. A new one is the receiver's child; or an existing one is bound.
    static CSimpleNotifier* Create(IMemAPI& memAPI, QObject* receiver, const QString& namedAddress,
                                   int channel, const char* slot, CSimpleNotifier* notifier = nullptr,
                                   void* reserved = nullptr);
    // The same for a parameter whose numbers are known.
    static CSimpleNotifier* Create(IMemAPI& memAPI, QObject* receiver,
                                   const IMemAPI::TSingleBaseAddress& address, const char* slot);

    int value() const { return m_value; } // as last reported
    int getValue() const;                 // as it is now, within its range
    void setValue(int value);             // within its range

    // Reports every write, also one that leaves the value as it was. Texts need that: they have no number.
    void setAlwaysUpdate(bool always) { m_alwaysUpdate = always; }

    void process(const std::uint8_t* data, int operation, std::uint32_t extra) override;

signals:
    void valueChanged(int value);

private:
    int m_value = 0;
    bool m_alwaysUpdate = false;
};
