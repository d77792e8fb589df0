#include "console/zentraassistant.h"

#include "appcs/stationserver.h"
#include "cma/assistant/assistant.h"
#include "cma/assistant/sendmessagebridge.h"
#include "cma/models/coremodelserver.h"
#include "console/zentraimemapi.h"
#include "contsrv/work.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/stmcsrv/states.h"

namespace {

constexpr std::uint16_t editorContext = 38;
constexpr ContSrv::Capacities capacities{.multis = 128,
                                         .masters = 128,
                                         .performances = 512,
                                         .normalVoices = 512,
                                         .drumVoices = 32,
                                         .mixingVoices = 256,
                                         .waveforms = 1,
                                         .arpeggios = 256,
                                         .remotes = 30};

} // namespace

struct ZentraAssistant::BackEnd {
    EvtSrv::EventPortManager manager;
    CMA::SendMessageBridge bridge;
    std::optional<ContSrv::StationServer> server;
    std::optional<CMA::Assistant> assistant;
};

ZentraAssistant::ZentraAssistant(ZentraIMemAPI* memAPI, const std::string& presetRoot,
                                 const std::string& userRoot)
    : ModelServiceAssistant(memAPI), m_backEnd(std::make_unique<BackEnd>()) {
    {
        const std::lock_guard lock(m_backEnd->manager);
        m_backEnd->server.emplace(&m_backEnd->manager, capacities, presetRoot.c_str(), userRoot.c_str(), true,
                                  ContSrv::ClavierType_88);
        m_backEnd->assistant.emplace(&m_backEnd->manager, CMA::instrumentModelSpec, &m_backEnd->bridge,
                                     nullptr, nullptr, nullptr, false);
    }
    switchMode(5);
    selectCurrentMulti(0);
}

ZentraAssistant::~ZentraAssistant() {
    m_backEnd->server->stop();
    const std::lock_guard lock(m_backEnd->manager);
    m_backEnd->assistant.reset();
    m_backEnd->server.reset();
}

CMA::Assistant* ZentraAssistant::instrument() const {
    return &*m_backEnd->assistant;
}

ContSrv::Work* ZentraAssistant::work() const {
    return m_backEnd->assistant->getWork();
}

ContSrv::StationServer* ZentraAssistant::server() const {
    return &*m_backEnd->server;
}

EvtSrv::EventPortManager* ZentraAssistant::manager() const {
    return &m_backEnd->manager;
}

bool ZentraAssistant::switchMode(int mode) {
    if (mode != 0 && mode != 5) return false;
    return true;
}

void ZentraAssistant::setCurrent(const TMemLeaf& leaf, std::uint32_t value, bool force) {
    ModelServiceAssistant::setCurrent(leaf, value, force);
}

void ZentraAssistant::setString(const TMemLeaf& leaf, const std::string& text) {
    ModelServiceAssistant::setString(leaf, text);
}

std::optional<std::string> ZentraAssistant::getNameFromValue(const TMemLeaf& leaf, std::uint32_t value) {
    return ModelServiceAssistant::getNameFromValue(leaf, value);
}

std::optional<std::string> ZentraAssistant::getParamName(const TMemLeaf& leaf) {
    return ModelServiceAssistant::getParamName(leaf);
}

std::string ZentraAssistant::getParamNodeName(ModelSrv::ModelPart* node) {
    return ModelServiceAssistant::getParamNodeName(node);
}

int ZentraAssistant::multiDataSize() const {
    return 0;
}

QByteArray ZentraAssistant::readMultiData(bool) {
    return {};
}

bool ZentraAssistant::writeMultiData(const QByteArray&, bool) {
    return false;
}

int ZentraAssistant::multiPartDataSize() const {
    return 0;
}

QByteArray ZentraAssistant::readMultiPartData(int) {
    return {};
}

bool ZentraAssistant::writeMultiPartData(const QByteArray&, int) {
    return false;
}

int ZentraAssistant::arpeggioDataSize() const {
    return 0;
}

QByteArray ZentraAssistant::readArpeggioData() {
    return {};
}

bool ZentraAssistant::writeArpeggioData(const QByteArray&) {
    return false;
}

int ZentraAssistant::partArpeggioDataSize() const {
    return 0;
}

QByteArray ZentraAssistant::readPartArpeggioData(int) {
    return {};
}

bool ZentraAssistant::writePartArpeggioData(const QByteArray&, int) {
    return false;
}

int ZentraAssistant::partArpeggioFlagsSize() const {
    return 0;
}

QByteArray ZentraAssistant::readPartArpeggioFlags(int) {
    return {};
}

bool ZentraAssistant::writePartArpeggioFlags(const QByteArray&, int) {
    return false;
}

int ZentraAssistant::voiceDataSize() const {
    return 0;
}

QByteArray ZentraAssistant::readVoiceData(int) {
    return {};
}

bool ZentraAssistant::writeVoiceData(const QByteArray&, int) {
    return false;
}

int ZentraAssistant::partOfVoiceModel(const ModelSrv::ModelPart*) const {
    return -1;
}

int ZentraAssistant::effectTypeNumber(ModelSrv::ModelPart*, int) const {
    return 0;
}

bool ZentraAssistant::programChange(int, int) {
    return false;
}

bool ZentraAssistant::receiveSysEx(std::span<const std::uint8_t>) {
    return false;
}

QString ZentraAssistant::voiceName(std::uint32_t) const {
    return {};
}

QString ZentraAssistant::arpeggioName(int) const {
    return {};
}

QString ZentraAssistant::waveformName(bool, int) const {
    return {};
}

void ZentraAssistant::setUserArpeggioName(int, const QString&) {}

void ZentraAssistant::setMultiName(int, const QString&) {}

ZentraAssistant::Names ZentraAssistant::voiceNameList() const {
    return {};
}

ZentraAssistant::Names ZentraAssistant::arpeggioNameList() const {
    return {};
}

ZentraAssistant::Names ZentraAssistant::waveformNameList() const {
    return {};
}

ZentraAssistant::Names ZentraAssistant::multiNameList() const {
    return {};
}

ZentraAssistant::Names ZentraAssistant::templateNameList() const {
    return {};
}

bool ZentraAssistant::voiceFavoriteState(std::uint32_t, bool&, bool&) const {
    return false;
}

bool ZentraAssistant::setVoiceFavorite(std::uint32_t, bool) {
    return false;
}

bool ZentraAssistant::clearVoiceFavorites(bool) {
    return false;
}

bool ZentraAssistant::initializeMicroTuning(int) {
    return false;
}

bool ZentraAssistant::initializeAllMicroTunings() {
    return false;
}

bool ZentraAssistant::initializeSystemEffects() {
    return false;
}

bool ZentraAssistant::setElementTypeCorrection(int, int, bool) {
    return false;
}

void ZentraAssistant::reloadAllConfiguration() {}

bool ZentraAssistant::readContent(QByteArray&, int, int) {
    return false;
}

bool ZentraAssistant::writeContent(const QString&, const QByteArray&, int, int) {
    return false;
}

bool ZentraAssistant::storePartVoice(int, int, int) {
    return false;
}

bool ZentraAssistant::storeVoice(int, int) {
    return false;
}

bool ZentraAssistant::initializeMixing(bool, bool, bool, std::bitset<16>, std::bitset<2>) {
    return false;
}

bool ZentraAssistant::initializePartVoice(int, bool, bool, bool, std::bitset<8>) {
    return false;
}

bool ZentraAssistant::initializeDrumKeys(int, bool, bool, bool, std::bitset<73>) {
    return false;
}

bool ZentraAssistant::reflectInitialMulti(int) {
    return false;
}

bool ZentraAssistant::storeMixing(int, int) {
    return false;
}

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

void ZentraAssistant::setBulkDeviceNumber(int) {}

bool ZentraAssistant::queueBulkType(int) {
    return false;
}

bool ZentraAssistant::queueBulkBlock(int, int) {
    return false;
}

bool ZentraAssistant::sendNextBulk() {
    return false;
}

bool ZentraAssistant::requestNextBulk() {
    return false;
}

int ZentraAssistant::bulkProgress() const {
    return 0;
}

void ZentraAssistant::clearBulkQueue() {}

bool ZentraAssistant::sendBulkEnd() {
    return false;
}

bool ZentraAssistant::isBulkReceiving() const {
    return false;
}

bool ZentraAssistant::receiveBulk(std::span<const std::uint8_t>) {
    return false;
}

bool ZentraAssistant::selectCurrentMulti(int) {
    return false;
}
