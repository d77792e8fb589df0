/*
 * Moves itself to the application's thread, so that commits posted to updateCommit run there, and
 * gives the document interface the application's name.
 */
#include "modelservice/modelserviceqobject.h"

#include "modelservice/modelserviceimemapi.h"

#include <QCoreApplication>

namespace {

constexpr char applicationName[] = "Sonorak Editor";

}

ModelServiceQObject::ModelServiceQObject(ModelServiceIMemAPI* server) : m_server(server) {
    // Without an application object it stays on the thread that made it.
    if (qApp) moveToThread(qApp->thread());
}

QString ModelServiceQObject::DSL_moduleName() {
    return applicationName;
}

const char* ModelServiceQObject::DSL_hostAppName() {
    return applicationName;
}

void ModelServiceQObject::updateCommit() {
    m_server->updateCommit();
}
