#pragma once

#include "console/export.h"
#include "console/midimessages.h"
#include "host/memapi/csimplenotifier.h"

#include <QTimer>

class ZentraIMemAPI;

// Follows a level meter of an effect, and keeps the instrument sending its levels while the editor is online.
// The value has one level in its low byte and one in its high byte.
class SONORAK_CONSOLE_EXPORT CMeterNotifier final : public CSimpleNotifier {
    Q_OBJECT

public:
    // The slot of the receiver, whose child this is, is called with each new value.
    CMeterNotifier(ZentraIMemAPI& memAPI, QObject* receiver, const QString& namedAddress, int index,
                   const char* slot);

    void applyConnection(int channel) override;

public slots:
    void start();
    void stop();

private slots:
    void updateOnline();

private:
    void request();
    void receive(ZentraEditorMidi::Address address, int levels);

    ZentraIMemAPI& m_memAPI;
    ZentraEditorMidi::Address m_meter;
    QTimer m_requests;
};
