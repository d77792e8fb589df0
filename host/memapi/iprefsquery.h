/*
 * Looks up preferences by number, with helpers that convert a value to an integer or text and
 * write the preferences to the user's settings.
 */
#pragma once

#include "platform/guid.h"
#include "platform/hresult.h"

#include <QDataStream>
#include <QSettings>
#include <QUuid>
#include <QVariant>

inline constexpr GUID IID_IPrefsQuery{
    0x0958ECAA, 0x6709, 0x4267, {0x96, 0x96, 0x33, 0xD5, 0x6F, 0xEC, 0x4F, 0x6A}};

// The user's preferences by number.
class IPrefsQuery {
public:
    // number() and text() read through the returned pointer, not through out, so an implementation
    // must not return null.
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

    // In the user's settings, from one start to the next.
    void keep() {
        QSettings settings(QSettings::UserScope, "VELTRIX", "SonorakEditor");
        // What is written here is flushed at the latest when the local QSettings is destroyed; the
        // result is dropped.
        writeSettings(&settings);
    }

    int number(int preference) {
        QVariant found;
        return value(&found, preference)->toInt();
    }
    QString text(int preference) {
        QVariant found;
        return value(&found, preference)->toString();
    }
};
