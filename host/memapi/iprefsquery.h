#pragma once

#include "platform/hresult.h"

#include <QDataStream>
#include <QSettings>
#include <QUuid>
#include <QVariant>

// The user's preferences by number.
class IPrefsQuery {
public:
    virtual QVariant* value(QVariant* out, int number) = 0;
    virtual QUuid* midiPort(QUuid* out, bool output) = 0;
    virtual HRESULT setValue(int number, const QVariant& value) = 0;
    virtual HRESULT hostPreferences(void** out) = 0;
    virtual HRESULT save(QDataStream& stream) = 0;
    virtual HRESULT load(QDataStream& stream) = 0;
    virtual HRESULT readSettings(QSettings* settings) = 0;
    virtual HRESULT writeSettings(QSettings* settings) = 0;
    virtual HRESULT selectSet(bool second) = 0;
    virtual ~IPrefsQuery() = default;

    int number(int preference) {
        QVariant found;
        return value(&found, preference)->toInt();
    }
    QString text(int preference) {
        QVariant found;
        return value(&found, preference)->toString();
    }
};
