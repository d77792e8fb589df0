#pragma once

#include "genericeditor/export.h"
#include "host/memapi/iprefsquery.h"

#include <QMap>

#include <array>
#include <functional>
#include <mutex>

class IMemAPI;

// Takes a value from a host's project. One that may hold others is refused, as lists within lists would use
// up the stack.
void readPlainValue(QDataStream& stream, QVariant& value);

// The editor's preferences: two sets of which one is active, and defaults for both. Any thread may read and
// write them.
class SONORAK_GENERICEDITOR_EXPORT EditorIPrefsQuery final : public IPrefsQuery {
public:
    // Four preferences live in the parameter memory, while there is one. `hostPreferences` asks the host for
    // its own.
    EditorIPrefsQuery(std::function<IMemAPI*()> memAPI, std::function<HRESULT(void**)> hostPreferences);

    QVariant* value(QVariant* out, int number) override;
    QUuid* midiPort(QUuid* out, bool output) override;
    HRESULT setValue(int number, const QVariant& value) override;
    HRESULT hostPreferences(void** out) override;

    // The active set within a document: a count, then numbers and values from the highest number down. What
    // belongs to this computer is neither written nor read.
    HRESULT save(QDataStream& stream) override;
    HRESULT load(QDataStream& stream) override;

    HRESULT readSettings(QSettings* settings) override;
    HRESULT writeSettings(QSettings* settings) override;
    HRESULT selectSet(bool second) override;

private:
    using Values = QMap<int, QVariant>;

    QVariant valueOf(int number);

    const std::function<IMemAPI*()> m_memAPI;
    const std::function<HRESULT(void**)> m_hostPreferences;

    std::mutex m_lock; // never held while the memory is asked
    std::array<Values, 2> m_sets;
    bool m_second = false;
};
