/*
 * Links the content server with its clients and gives both the catalogue, m_model. The server
 * counts the presets, opens its port and starts the model; a client connects to that port, takes
 * the capacities and the stand-alone flag from the reply, and then finds or starts a client model.
 * Requests go through send and ask, while the getters and setters at the end work on the model
 * directly. An updater on the voice numbers maintains m_userVoiceIds, where getUserVoiceId looks
 * up slots.
 */
#include "contsrv/interface.h"

#include "contsrv/configuration.h"
#include "contsrv/results.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <algorithm>
#include <array>
#include <bit>

namespace ContSrv {

namespace {

using ModelSrv::ModelPartId_Void;
using ModelSrv::ModelPartIndex_All;

using CapacityItems = std::array<std::uint16_t, sizeof(Capacities) / sizeof(std::uint16_t)>;

} // namespace

void Interface::VoiceContentNumberUpdater::update(ModelSrv::ModelPart* part, const std::uint32_t& number,
                                                  std::uint16_t) {
    // The updater sits on the contentNumber of a voice element, so the parent of the changed part
    // is that element, and its id is the slot.
    const auto slot = part->getParentNode()->getId();
    if (number == ContentNumber_Void)
        m_owner.updateVoiceDecrease(slot);
    else
        m_owner.updateVoiceIncrease(slot, number);
}

Interface::Interface(EvtSrv::EventPortManager* manager, const Capacities& capacities, const char* presetRoot,
                     bool local)
    : EventPort(manager), m_capacities(capacities), m_server(true) {
    // The root must not be null, as a std::string is built from it. These eight counts replace
    // whatever the caller's capacities held for them.
    const auto directory = std::string(presetRoot) + "/contents/";
    const auto count = [&](const char* file) { return getConfigurationEntrySum(directory + file); };
    m_capacities.clickVoices = count("click_voice.cfg");
    m_capacities.presetVoices = count("voice.cfg");
    m_capacities.presetWaveforms = count("waveform.cfg");
    m_capacities.presetArpeggios = count("arpeggio.cfg");
    m_capacities.presetPatterns = count("pattern.cfg");
    m_capacities.presetSongs = count("song.cfg");
    m_capacities.presetMultis = count("template.cfg");
    m_capacities.initialMultis = count("inittemplate.cfg");

    // The counts must be complete by now, because receiveConnection hands them to clients and the
    // model is built with them.
    makePublic(PortName, nullptr);
    m_model = new ContentsServiceModel(manager, m_capacities);
    if (local)
        m_model->startAsLocalServer(ContentsServiceModel::Name, true);
    else
        m_model->startAsServer(ContentsServiceModel::Name, true, nullptr);
}

Interface::Interface(EvtSrv::EventPortManager* manager, const char* portName)
    : EventPort(manager), m_server(false) {
    EvtSrv::MemoryHolder reply;
    // Without a connection m_model stays null, and the getters and setters below answer
    // ContRes_ModelError.
    if (connect(PortName, portName, nullptr, &reply, EvtSrv::ConBehave_Void) != ContRes_Success) return;
    CapacityItems capacities;
    // Reads in the order in which receiveConnection writes: the capacities as a plain row of
    // 16-bit values, then the stand-alone flag. Both sides must agree on the layout of Capacities.
    for (auto& capacity : capacities) capacity = reply.read<std::uint16_t>();
    m_capacities = std::bit_cast<Capacities>(capacities);
    m_standAlone = reply.read<std::uint8_t>() != 0;

    const auto* name = ContentsServiceModel::Name;
    m_model = dynamic_cast<ContentsServiceModel*>(ModelSrv::ModelRoot::getModelClientProxy(manager, name));
    // The cast also gives null for a model of another class, and then a new one is started.
    if (m_model) return;
    m_model = new ContentsServiceModel(manager, m_capacities);
    m_model->startAsClient(name, ModelSrv::ModelRoot::CachePeriod_Stop, EvtSrv::ConBehave_Void);
}

Interface::~Interface() {
    if (m_server)
        makeLocal(nullptr);
    else
        disconnect(PortName, nullptr);
    if (!m_model) return;
    // The model is shared and can outlive this object, but the updater is a member and dies with
    // it, so it has to come off every slot before the model is released.
    for (std::uint16_t slot = 0; slot < m_model->userVoices.getElementSum(); ++slot)
        m_model->userVoices.getElement(slot)->contentNumber.removeUpdater(&m_voiceNumberUpdater, false);
    if (m_server) withdrawModel();
    ModelSrv::ModelRoot::releaseModel(m_model);
}

// Clients may hold the catalogue for longer, but those of the next server must not find it.
void Interface::withdrawModel() {
    m_model->makeLocal(nullptr);
    if (auto* manager = getEventPortManager()) manager->removeFurtherName(m_model);
}

std::uint32_t Interface::receiveConnection(const char* client, EvtSrv::MemoryHolder* request,
                                           EvtSrv::MemoryHolder* reply) {
    const auto result = EventPort::receiveConnection(client, request, reply);
    setClientPortIndex(getClientPortIndex(client), client);
    if (!reply) return result;
    for (const auto capacity : std::bit_cast<CapacityItems>(m_capacities)) reply->write(capacity);
    reply->write(m_standAlone);
    return result;
}

std::uint32_t Interface::send(std::uint32_t request, EvtSrv::MemoryHolder&& data) {
    // No reply is asked for, so the result tells only how the sending went, not what the server
    // made of the request.
    return sendServerPort(request, &data, nullptr, EvtSrv::EvtBehave_Void);
}

// The reply begins with the result.
std::uint32_t Interface::ask(std::uint32_t request, EvtSrv::MemoryHolder&& data,
                             EvtSrv::MemoryHolder& reply) {
    const auto sent = sendServerPort(request, &data, &reply, EvtSrv::EvtBehave_Void);
    // Either failure comes back the same way: that of the sending, when the reply isn't read, or
    // the one that the server reports.
    return sent == ContRes_Success ? reply.read<std::uint32_t>() : sent;
}

std::uint32_t Interface::ask(std::uint32_t request, EvtSrv::MemoryHolder&& data) {
    EvtSrv::MemoryHolder reply;
    return ask(request, std::move(data), reply);
}

// Call this once the derived object is complete. The updater leads to the virtual
// updateVoiceIncrease and updateVoiceDecrease, whose overrides can't be reached while the
// constructor of Interface runs.
void Interface::watchVoiceNumbers() {
    if (!m_model) return;
    for (std::uint16_t slot = 0; slot < m_model->userVoices.getElementSum(); ++slot)
        m_model->userVoices.getElement(slot)->contentNumber.addUpdater(&m_voiceNumberUpdater, true,
                                                                       ModelPartIndex_All);
}

void Interface::updateVoiceIncrease(std::uint16_t slot, std::uint32_t number) {
    // emplace keeps an entry that is there: if number 500 belongs to slot 3 and is then reported
    // for slot 7, it still leads to slot 3.
    m_userVoiceIds.emplace(number, slot);
}

void Interface::updateVoiceDecrease(std::uint16_t slot) {
    // A slot that isn't removable keeps its entry. For the others the old number is no longer
    // known here, so the map, which is ordered by number, is searched for the slot instead.
    if (!isRemovable(ContType_Voice, slot)) return;
    const auto found = std::find_if(m_userVoiceIds.begin(), m_userVoiceIds.end(),
                                    [&](const auto& entry) { return entry.second == slot; });
    if (found != m_userVoiceIds.end()) m_userVoiceIds.erase(found);
}

std::uint16_t Interface::getUserVoiceId(std::uint32_t number) const {
    const auto found = m_userVoiceIds.find(number);
    return found == m_userVoiceIds.end() ? ModelPartId_Void : found->second;
}

namespace {

// The member pointer picks the text within the model. Without a model the caller's string stays as
// it was.
template <typename Text>
std::uint32_t getText(ContentsServiceModel* model, Text ContentsServiceModel::*leaf, std::string& text) {
    if (!model) return ContRes_ModelError;
    text = (model->*leaf).getString();
    return ContRes_Success;
}

template <typename Text>
std::uint32_t setText(ContentsServiceModel* model, Text ContentsServiceModel::*leaf, const char* text) {
    if (!model) return ContRes_ModelError;
    (model->*leaf).setString(text, false);
    return ContRes_Success;
}

template <typename Leaf, typename Value>
std::uint32_t getNumber(ContentsServiceModel* model, Leaf ContentsServiceModel::*leaf, Value& value) {
    if (!model) return ContRes_ModelError;
    (model->*leaf).getValue(&value, false);
    return ContRes_Success;
}

// The value is passed by address with the type of the caller's parameter, 16 bits for messageId
// and 8 for the others, so that type must suit the leaf. Only setMessageId passes true for
// `force`.
template <typename Leaf, typename Value>
std::uint32_t setNumber(ContentsServiceModel* model, Leaf ContentsServiceModel::*leaf, Value value,
                        bool force) {
    if (!model) return ContRes_ModelError;
    (model->*leaf).setValue(&value, force);
    return ContRes_Success;
}

} // namespace

std::uint32_t Interface::getWorkDirectory(std::string& text) {
    return getText(m_model, &ContentsServiceModel::workDirectoryName, text);
}
std::uint32_t Interface::setWorkDirectory(const char* text) {
    return setText(m_model, &ContentsServiceModel::workDirectoryName, text);
}
std::uint32_t Interface::getPresetDirectory(std::string& text) {
    return getText(m_model, &ContentsServiceModel::presetDirectoryName, text);
}
std::uint32_t Interface::setPresetDirectory(const char* text) {
    return setText(m_model, &ContentsServiceModel::presetDirectoryName, text);
}
std::uint32_t Interface::getStorageDirectory(std::string& text) {
    return getText(m_model, &ContentsServiceModel::storageDirectoryName, text);
}
std::uint32_t Interface::setStorageDirectory(const char* text) {
    return setText(m_model, &ContentsServiceModel::storageDirectoryName, text);
}
std::uint32_t Interface::getFirmwareVersion(std::string& text) {
    return getText(m_model, &ContentsServiceModel::firmwareVersion, text);
}
std::uint32_t Interface::setFirmwareVersion(const char* text) {
    return setText(m_model, &ContentsServiceModel::firmwareVersion, text);
}
std::uint32_t Interface::getKernelVersion(std::string& text) {
    return getText(m_model, &ContentsServiceModel::kernelVersion, text);
}
std::uint32_t Interface::setKernelVersion(const char* text) {
    return setText(m_model, &ContentsServiceModel::kernelVersion, text);
}
std::uint32_t Interface::getContentsVersion(std::string& text) {
    return getText(m_model, &ContentsServiceModel::contentsVersion, text);
}
std::uint32_t Interface::setContentsVersion(const char* text) {
    return setText(m_model, &ContentsServiceModel::contentsVersion, text);
}

std::uint32_t Interface::getIdentifyVersion(std::uint8_t& version) {
    return getNumber(m_model, &ContentsServiceModel::identifyVersion, version);
}
std::uint32_t Interface::setIdentifyVersion(std::uint8_t version) {
    return setNumber(m_model, &ContentsServiceModel::identifyVersion, version, false);
}
std::uint32_t Interface::getClavierType(std::uint8_t& type) {
    return getNumber(m_model, &ContentsServiceModel::clavierType, type);
}
std::uint32_t Interface::setClavierType(std::uint8_t type) {
    return setNumber(m_model, &ContentsServiceModel::clavierType, type, false);
}
std::uint32_t Interface::setMessageId(std::uint16_t id) {
    return setNumber(m_model, &ContentsServiceModel::messageId, id, true);
}

std::uint32_t Interface::clearFavoriteEditFlag() {
    if (!m_model) return ContRes_ModelError;
    // One flag for voices at index 0 and one for performances at index 1, the places that
    // overwriteFavoriteEditFlag uses. ModelPartIndex_All sets both in one call.
    const std::uint8_t flags[] = {0, 0};
    m_model->favoriteEditFlag.setValue(flags, ModelPartIndex_All, false);
    return ContRes_Success;
}

std::uint32_t Interface::overwriteFavoriteEditFlag(_ContType type) {
    if (!m_model) return ContRes_ModelError;
    const std::uint8_t flag = 1;
    // Setting one index leaves the other flag alone. Any other type changes nothing and still
    // answers ContRes_Success.
    if (type == ContType_Voice) m_model->favoriteEditFlag.setValue(&flag, 0, false);
    if (type == ContType_Performance) m_model->favoriteEditFlag.setValue(&flag, 1, false);
    return ContRes_Success;
}

} // namespace ContSrv
