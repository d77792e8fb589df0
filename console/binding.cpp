// Which parameter a widget shows, which model holds it in the editor's mode, and what follows when it
// changes.

#include "cma/assistant/assistant.h"
#include "cma/models/effectnodes.h"
#include "cma/models/systemparametermodel.h"
#include "cma/tables/elements.h"
#include "console/cmidireceive.h"
#include "console/parameternames.h"
#include "console/userswork.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "contsrv/contenttypes.h"
#include "factory/factorycontent.h"
#include "host/memapi/tmemproxy.h"

#include <algorithm>

namespace {

// Indexes of a named address that stand for what the screen is bound to.
constexpr int currentPart = -2;
constexpr int currentItem = -3;
constexpr int currentElement = -4;
constexpr int currentElementParam = -5;

const IMemAPI::TChannelAddress* addressFor(const IMemAPI::TCompleteAddress& list, int channel) {
    if (list.empty()) return nullptr;
    const IMemAPI::TChannelAddress& first = list.front();
    if (first.param >= 0 && (first.index >= -1 || first.index == currentItem)) return &first;
    const auto found = std::ranges::find_if(list, [&](const IMemAPI::TChannelAddress& item) {
        return channel >= item.firstChannel && channel < item.firstChannel + item.channelCount;
    });
    return found == list.end() ? nullptr : &*found;
}

// Moves a number of an address on by an offset. Without one, it stays what it was before.
void moveOn(std::int16_t& number, int offset, std::int16_t before) {
    if (offset >= 0)
        number += offset;
    else if (before >= 0)
        number = before;
}

} // namespace

HRESULT ZentraIMemAPI::rebindProxy(TMemProxy* proxy, int element, int param, int channel) {
    if (!proxy || channel < -1) return E_FAIL;
    const MemAPILock lock(*this);
    TMemProxy::Binding& binding = proxy->binding;
    // A proxy with a new name was something else before.
    const bool isRenamed = binding.addressList.empty();
    const TChannelAddress before = isRenamed ? TChannelAddress() : binding.address;
    if (channel == -1) channel = std::max<int>(binding.address.index, 0);
    assignServerInit(proxy);
    TChannelAddress& address = binding.address;
    if (const TChannelAddress* found = addressFor(binding.addressList, channel)) {
        address = *found;
        binding.bound = true;
    }

    const int marker = address.index;
    const bool ofElement = marker == currentElement || marker == currentElementParam;
    if (ofElement || marker == currentItem) moveOn(address.block, element, before.block);
    if (marker == currentElementParam) moveOn(address.param, param, before.param);
    if (ofElement || marker == currentPart) address.index = channel - address.firstChannel;
    if (marker == currentItem) address.index = address.firstChannel;
    proxy->applyConnection(channel);
    return S_OK;
}

HRESULT ZentraIMemAPI::assignProxyChannel(QObject* root, int channel, int element, int param) {
    bindTree(root, [&](TMemProxy* proxy) { rebindProxy(proxy, element, param, channel); });
    return S_OK;
}

HRESULT ZentraIMemAPI::assignProxyElement(QObject* root, int element) {
    return assignProxyChannel(root, 0, element, -1);
}

HRESULT ZentraIMemAPI::assignProxyPart(QObject* root, int part) {
    return assignProxyChannel(root, part, -1, -1);
}

HRESULT ZentraIMemAPI::assignProxyPartElement(QObject* root, int part, int element) {
    return assignProxyChannel(root, part, element, -1);
}

HRESULT ZentraIMemAPI::assignProxyPartDrumKey(QObject* root, int part, int key) {
    return assignProxyPartElement(root, part, key);
}

void ZentraIMemAPI::addVoiceModeParamMap(const TMemLeaf& multi, const TMemLeaf& voice) {
    addUpdater(voice.node);
    m_voiceModeLeaves.insert(multi, voice);
    // A leaf that stands for those of all parts shows itself in the first one.
    if (!m_multiModeLeaves.contains(voice)) m_multiModeLeaves.insert(voice, multi);
}

TMemLeaf ZentraIMemAPI::leafFromAddress(std::int16_t block, std::int16_t param, std::int16_t index) {
    const MemAPILock lock(*this);
    const TMemLeaf leaf = ModelServiceIMemAPI::leafFromAddress(block, param, index);
    return m_voiceMode ? m_voiceModeLeaves.value(leaf, leaf) : leaf;
}

bool ZentraIMemAPI::isEffectType(const TMemLeaf& leaf) {
    return leaf.index == CMA::EffectParameterSpecTableInterface::Type &&
           dynamic_cast<CMA::EffectNodeParams*>(leaf.node);
}

int ZentraIMemAPI::effectTypeFromPosition(std::int16_t block, std::int16_t param, std::int16_t index,
                                          int position) {
    const MemAPILock lock(*this);
    const TMemLeaf leaf = leafFromAddress(block, param, index);
    return isEffectType(leaf) ? assistant()->effectTypeNumber(leaf.node, position) : 0;
}

HRESULT ZentraIMemAPI::registerTypeChangeReceiver(TMemProxy* proxy, QObject* receiver, const char* slot) {
    const MemAPILock lock(*this);
    if (!face()) return E_FAIL;
    m_typeChangeReceivers.push_back({proxy, dynamic_cast<QObject*>(proxy), receiver, slot});
    return S_OK;
}

HRESULT ZentraIMemAPI::unregisterTypeChangeReceiver(TMemProxy* proxy) {
    const MemAPILock lock(*this);
    const auto isOfProxy = [&](const TypeChangeReceiver& receiver) { return receiver.proxy == proxy; };
    return std::erase_if(m_typeChangeReceivers, isOfProxy) > 0 ? S_OK : E_FAIL;
}

// The leaf whose address widgets know a leaf by.
TMemLeaf ZentraIMemAPI::shownLeaf(const TMemLeaf& leaf) const {
    return m_voiceMode ? m_multiModeLeaves.value(leaf, leaf) : leaf;
}

// Tells the observers of a leaf, under both addresses where it has two.
void ZentraIMemAPI::announceLeaf(const TMemLeaf& leaf) {
    const TMemLeaf shown = shownLeaf(leaf);
    ModelServiceIMemAPI::updateLeaf(shown.node, shown.index);
    if (shown != leaf && addressFromLeaf(leaf)) ModelServiceIMemAPI::updateLeaf(leaf.node, leaf.index);
}

// An effect type is announced when the parameters of the new effect are there. Before that, screens hear of
// it that show other controls for it.
void ZentraIMemAPI::announceTypeChange(const TSingleBaseAddress& changed) {
    const auto receivers = m_typeChangeReceivers; // they may register others
    for (const auto& [proxy, widget, receiver, slot] : receivers) {
        if (!widget || !receiver || !proxy->isBound() || proxy->binding.address != changed) continue;
        const auto connection =
            QObject::connect(face(), SIGNAL(beforeTypeChange()), receiver, slot.constData());
        face()->emitBeforeTypeChange();
        QObject::disconnect(connection);
    }
}

// What both modes have has come from other models since the mode changed.
void ZentraIMemAPI::announceMode() {
    std::vector<TMemLeaf> types;
    for (auto pair = m_voiceModeLeaves.cbegin(); pair != m_voiceModeLeaves.cend(); ++pair) {
        if (isEffectType(pair.key())) {
            types.push_back(pair.key());
            continue;
        }
        for (const TMemLeaf& leaf : {pair.key(), pair.value()})
            ModelServiceIMemAPI::updateLeaf(leaf.node, leaf.index);
    }
    for (const TMemLeaf& type : types) {
        if (const auto address = addressFromLeaf(type)) announceTypeChange(*address);
        ModelServiceIMemAPI::updateLeaf(type.node, type.index);
    }
}

void ZentraIMemAPI::initializeLeaves(ModelSrv::ModelPart* node) {
    const MemAPILock lock(*this);
    const TMemLeaf type{node, CMA::EffectParameterSpecTableInterface::Type};
    if (isEffectType(type)) announceLeaf(type);
}

void ZentraIMemAPI::updateLeaf(ModelSrv::ModelPart* node, std::int32_t leafIndex) {
    const MemAPILock lock(*this);
    const TMemLeaf leaf{node, leafIndex};
    const TMemLeaf shown = shownLeaf(leaf);
    const auto address = addressFromLeaf(shown);
    if (!address) return;
    if (m_followsEffectTypes && isEffectType(shown) && face())
        announceTypeChange(*address);
    else
        announceLeaf(leaf);
    // Another category has other sub categories.
    if (*address == kVoiceCommonParam8::kVoiceCategory1Main.at(address->index))
        ModelServiceIMemAPI::updateLeaf(node, CMA::VoiceCommonParam8::VoiceCategory1Sub);
    if (!assistant()) return;
    follow(*address);
    markEdited(*address, leaf);
}

// Does what a change entails.
void ZentraIMemAPI::follow(const TSingleBaseAddress& changed) {
    const int part = changed.index;
    const auto is = [&](const ParameterAddress& address) { return changed == address.at(part); };

    if (is(kSystemVoicePartParam8::kChangeTrigger)) {
        set(kEditorState::kVoiceChange.at(part), 1);
        beginVoiceSelect(part);
    } else if (is(kSystemVoicePartParam8::kChangeExecute)) {
        capturePartCompareBaseline(part);
        set(kEditFlag::kVoice.at(part), 0);
        set(kEditorState::kVoiceChange.at(part), 0);
        m_usersWork->voiceLoaded(part);
        endVoiceSelect(part);
        if (face()) emit face()->voiceChanged(part);
    } else if (is(kPartMuteParam8::kMuteSwitch)) {
        if (isReady()) set(kPartSoloParam8::kSoloSwitch, 0);
    } else if (is(kVoiceCommon::kType)) {
        const ParameterAddress voiceChange = kEditorState::kVoiceChange.at(part);
        updateInside(voiceChange.block, voiceChange.param, voiceChange.index);
    } else if (is(kArpeggioCommonParam8::kIndex)) {
        for (int each = 0; each < partCount; ++each) selectVoiceOfArpeggio(each);
    } else if (changed.block == kArpeggioPartParam16::block && is(currentArpeggioType())) {
        selectVoiceOfArpeggio(part);
    }
}

// The type of the arpeggio that each part plays now.
ParameterAddress ZentraIMemAPI::currentArpeggioType() {
    const ParameterAddress first = kArpeggioPartParam16::kAssignTypeSf1;
    return {first.block, first.param + get(kArpeggioCommonParam8::kIndex)};
}

// Gives a part of a multi the voice that belongs to its arpeggio, if the part wants that. The instrument does
// the same by itself and isn't told. It reports the voice, which is no choice of the player's.
void ZentraIMemAPI::selectVoiceOfArpeggio(int part) {
    if (m_voiceMode || !m_followsArpeggios || get(kArpeggioCommonFlagParam8::kReflect) != 0 ||
        get(kMultiPartParam8::kArpTypeToVoiceSwitch.at(part)) == 0 ||
        get(kMultiPartParam8::kReceiveProgramChange.at(part)) == 0)
        return;
    const std::uint32_t voice = Factory::voiceOfArpeggio(get(currentArpeggioType().at(part)));
    if (voice == ContSrv::ContentNumber_Void) return;
    startVoiceSelectTimer(part);
    const SuspendedMidiOutput silence(*this);
    set(kMultiPartVoice::kBankSelectMsb.at(part), voice >> 16);
    set(kMultiPartVoice::kBankSelectLsb.at(part), voice >> 8 & 0xFF);
    assistant()->programChange(part, voice & 0xFF);
}

// Marks what was changed as edited: the settings, the multi or a voice, and the whole.
void ZentraIMemAPI::markEdited(const TSingleBaseAddress& changed, const TMemLeaf& leaf) {
    const auto within = [&](int first, int last) { return changed.block >= first && changed.block <= last; };
    const bool isController = changed.block == kSystemParam8::block &&
                              changed.param >= kSystemParam8::kRbControlNumber.param &&
                              changed.param <= kSystemParam8::kAssignableSwitch2Assign.param;
    if (changed != kSystemParam8::kMasterVolume && !isController &&
        !within(kEfBypassSwitchParam8::block, kVoiceElementParam16::block + drumKeyCount - 1))
        return;
    if (changed == kPartSoloParam8::kCurrentSelectPart) return; // whoever chooses a part only looks at it

    if (m_usersWork->isExchanging()) return;
    markEdited();
    ModelSrv::ModelRoot* model = leaf.node->getRoot();
    if (model == assistant()->instrument()->getSystemModel()) {
        set(kEditFlag::kGlobal, 1);
        m_usersWork->edited(UsersWork::Master);
        // In voice mode, what else belongs to the multi is a setting of the instrument.
        if (changed.block >= kMultiCommonParam8::block) m_usersWork->edited(UsersWork::VoiceModeSettings);
        return;
    }
    m_receive->programChanged();
    const auto program = m_voiceMode ? UsersWork::SingleVoice : UsersWork::Multi;
    if (!m_voiceMode && within(kMultiCommonName::block, kArpeggioPartFlagParam8::block)) {
        set(kEditFlag::kMulti, 1);
        m_usersWork->edited(program);
    }

    // What a single voice takes from the multi belongs to the voice then.
    const bool isOfSingleVoice = m_voiceMode && changed.block != kArpeggioCommonFlagParam8::block &&
                                 (within(kMultiReverbParam8::block, kMultiChorusParam16::block) ||
                                  within(kMultiPartEqParam8::block, kMultiPartEqParam8::block) ||
                                  within(kArpeggioCommonParam8::block, kArpeggioPartFlagParam8::block));
    int part = assistant()->partOfVoiceModel(model);
    if (part < 0 && isOfSingleVoice) part = 0;
    if (part < 0 || isSelectingVoice(part)) return;
    set(kEditFlag::kVoice.at(part), 1);
    m_usersWork->edited(program);
}
