/*
 * Answers false to each request to save, load, list or import, and touches neither its arguments
 * nor the instrument. Callers have to be ready for that answer and can't count on an output
 * argument being filled.
 */
#include "console/zentraassistant.h"
#include "console/zentrabackend.h"

bool ZentraAssistant::saveDocument(QByteArray&, const QByteArray&) {
    return false;
}

bool ZentraAssistant::loadDocument(const QByteArray&, QByteArray&) {
    return false;
}

bool ZentraAssistant::loadDocumentViaStream(const QByteArray&) {
    return false;
}

bool ZentraAssistant::loadLegacyMultiPart(const QByteArray&) {
    return false;
}

bool ZentraAssistant::listAllFileMultiNames(const QByteArray&, Names&) {
    return false;
}

bool ZentraAssistant::readImportEntries(int, const QByteArray&, QMap<std::uint32_t, QString>&) {
    return false;
}

bool ZentraAssistant::extractImportEntry(int, const QByteArray&, std::uint32_t, QByteArray&) {
    return false;
}
