#pragma once

#include "host/memapi/tmemproxy.h"
#include "modelservice/export.h"
#include "utilities/tdocusaveload.h"

#include <QObject>

class ModelServiceIMemAPI;

// The side of a parameter memory that the GUI thread sees: its signals, and the editor's document. It lives
// on the GUI thread, whichever thread makes it.
class SONORAK_MODELSERVICE_EXPORT ModelServiceQObject : public QObject, public NS_Utilities::TDocuSaveLoad {
    Q_OBJECT

public:
    explicit ModelServiceQObject(ModelServiceIMemAPI* server);

    ModelServiceIMemAPI* server() const { return m_server; }

    QString DSL_moduleName() override;
    const char* DSL_hostAppName() override;
    void DSL_newSession() override {}
    HRESULT DSL_saveViaStream(QDataStream& stream, int kind) override { return S_OK; }
    HRESULT DSL_loadViaStream(QDataStream& stream, int kind) override { return S_OK; }
    void DSL_eraseCurrentDocument(int kind) override {}
    void DSL_updateDocumentStatus(QString& path) override {}

public slots:
    void updateCommit();

signals:
    // The pointer is over a widget, or has left it.
    void showInformation(TMemProxy* proxy);
    void hideInformation(TMemProxy* proxy);

private:
    ModelServiceIMemAPI* m_server;
};
