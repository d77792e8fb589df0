// The names of parameters, and the binding of widgets by them.

#include "modelservice/modelserviceimemapi.h"

#include "host/memapi/tmemproxy.h"
#include "modelservice/modelserviceassistant.h"

#include <QPointer>
#include <QSignalBlocker>

#include <algorithm>
#include <charconv>

namespace {

// MAPI_parse looks at this many pieces of a text and ignores what follows. Empty pieces count too.
constexpr int mostItems = 16;

// Indexes and parameter numbers of an address that depend on the channel.
constexpr int channelIndex = -2;
// As bytes of an address text, these two are "FE" for -2 and "FD" for -3.
constexpr int nextChannelIndex = -3;
// A negative parameter p stands for -1 - p plus the channel: -5 is 4 + channel, thus 7 on channel
// 3. Below -1000 the same holds after taking 1000 off, so -1005 also gives 7, but such an item
// serves every channel, whatever its range.
constexpr int channelParams = 1000;

// Takes two hexadecimal digits off a text: -128 to 127.
std::optional<std::int16_t> takeByte(std::string_view& text) {
    std::uint8_t byte = 0;
    if (text.size() < 2) return {};
    const char* end = text.data() + 2;
    // Both characters must be digits; with "0k" the conversion stops early and the text stays
    // untouched. "7F" gives 127 and "FF" gives -1.
    if (std::from_chars(text.data(), end, byte, 16).ptr != end) return {};
    text.remove_prefix(2);
    return static_cast<std::int8_t>(byte);
}

// The text up to a separator; the rest stays behind it.
std::string_view takePiece(std::string_view& text, char separator) {
    const std::string_view piece = text.substr(0, text.find(separator));
    // Without a separator the piece is the whole text, and the minimum keeps the step over the
    // separator from going past the end.
    text.remove_prefix(std::min(text.size(), piece.size() + 1));
    return piece;
}

bool isAbsolute(const IMemAPI::TSingleBaseAddress& address) {
    // An index of -1, which leaves the index open, still counts as absolute; only lower ones
    // depend on the channel.
    return address.index >= -1 && address.param >= 0;
}

// The address for a channel, with what depends on the channel resolved.
std::optional<IMemAPI::TChannelAddress> addressFor(const IMemAPI::TCompleteAddress& list, int channel) {
    if (list.empty()) return {};
    // An absolute address in front serves every channel, and the rest of the list is not looked
    // at.
    if (isAbsolute(list.front())) return list.front();
    const auto found = std::ranges::find_if(list, [&](const IMemAPI::TChannelAddress& item) {
        const int place = channel - item.firstChannel;
        return (place >= 0 && place < item.channelCount) || item.param < -channelParams;
    });
    if (found == list.end()) return {};

    IMemAPI::TChannelAddress address = *found;
    // The index counts from the item's first channel: if that is 4, channel 6 gives index 2, or 3
    // with nextChannelIndex. Both tests read the item found and not the copy, so an index just
    // worked out can't be taken for a marker.
    if (found->index == channelIndex) address.index = channel - address.firstChannel;
    if (found->index == nextChannelIndex) address.index = channel - address.firstChannel + 1;
    if (address.param < 0) {
        const int param = -1 - address.param;
        // Unlike the index, the parameter moves with the full channel, not with the place inside
        // the item.
        address.param = (param >= channelParams ? param - channelParams : param) + channel;
    }
    return address;
}

} // namespace

void ModelServiceIMemAPI::addUpdater(ModelSrv::ModelPart* node) {
    // Many parameters can share a node, such as the elements of an array, yet it must get the
    // updater only once. Without an assistant the node isn't noted, so a later call can still add
    // it.
    if (!m_assistant || m_nodesWithUpdater.contains(node)) return;
    m_nodesWithUpdater.insert(node);
    m_assistant->addUpdater(node);
}

void ModelServiceIMemAPI::addNamedAddressMap(std::string_view group, std::string_view name,
                                             std::int16_t block, std::int16_t param) {
    const auto addName = [](Names& names, std::string_view name, std::int16_t number) {
        // The first number given to a name stays; later ones are ignored.
        if (names.find(name) == names.end()) names.emplace(name, number);
    };
    addName(m_groups, group, block);
    addName(m_blocks[block].names, name, param);
}

void ModelServiceIMemAPI::addAssistantMap(std::string_view group, std::string_view name, std::int16_t block,
                                          std::int16_t param, std::int16_t index, ModelSrv::ModelPart* node,
                                          std::int32_t leafIndex) {
    addUpdater(node);
    addNamedAddressMap(group, name, block, param);
    m_blocks[block].addIndex(index);
    // Marks the parameter for modelParams. Inside values don't get this mark, so they are left out
    // of the counts of parameters and elements.
    m_blocks[block].params[param].inModel = true;
    const TMemLeaf leaf{node, leafIndex};
    const TSingleBaseAddress address{block, index, param};
    m_parameters[address].leaf = leaf;
    // Several addresses may lead to one leaf. Each of them finds the leaf, but the way back from
    // the leaf leads to the address that was added first.
    if (!m_addresses.contains(leaf)) m_addresses.insert(leaf, address);
}

void ModelServiceIMemAPI::addInsideValMap(std::string_view group, std::string_view name, std::int16_t block,
                                          std::int16_t param, std::int16_t index, int minimum, int maximum,
                                          int standard) {
    addNamedAddressMap(group, name, block, param);
    m_blocks[block].addIndex(index);
    // The standard is entered twice, as the last two fields. Adding the same address again
    // replaces the whole entry.
    m_insideValues[{block, index, param}] = {minimum, maximum, standard, standard};
}

void ModelServiceIMemAPI::addIndexUsedMap(std::int16_t block, std::int16_t param, std::int16_t index) {
    // Creates the entry if the address has none yet. addAssistantMap sets only the leaf of an
    // entry, so flags may be set before or after it.
    m_parameters[{block, index, param}].indexUsed = true;
}

void ModelServiceIMemAPI::addForceUpdateMap(std::int16_t block, std::int16_t param, std::int16_t index) {
    m_parameters[{block, index, param}].forceUpdate = true;
}

void ModelServiceIMemAPI::addInsideValNameMap(std::int16_t block, std::int16_t param,
                                              std::string (*toText)(int)) {
    m_blocks[block].params[param].toText = toText;
}

void ModelServiceIMemAPI::addParamNameMap(std::int16_t block, std::int16_t param, const char* text) {
    m_blocks[block].params[param].name = text;
}

ModelServiceIMemAPI::ParamDescription ModelServiceIMemAPI::describe(std::int16_t block,
                                                                    std::int16_t param) const {
    // Looks up with find, so that asking for an unknown block or parameter gives an empty
    // description and doesn't create an entry.
    const auto found = m_blocks.find(block);
    if (found == m_blocks.end()) return {};
    const auto description = found->second.params.find(param);
    return description == found->second.params.end() ? ParamDescription() : description->second;
}

void ModelServiceIMemAPI::Block::addIndex(std::int16_t index) {
    // The count follows the highest index, gaps included: indexes 0 and 15 alone make 16 channels.
    // An index of -1 adds nothing.
    channelCount = std::max<std::int16_t>(channelCount, index + 1);
}

int ModelServiceIMemAPI::Block::modelParams() const {
    // The size of params would be too high, since texts and names also create entries for
    // parameters that have no model.
    return static_cast<int>(
        std::ranges::count_if(params, [](const auto& param) { return param.second.inModel; }));
}

std::int16_t ModelServiceIMemAPI::MAPI_getNumElements(HRESULT* error) {
    const MemAPILock lock(*this);
    report(error, S_OK);
    // A block that holds nothing but inside values is no element. Having no elements at all is
    // still reported as S_OK, unlike a count of 0 in the next two methods.
    return static_cast<std::int16_t>(
        std::ranges::count_if(m_blocks, [](const auto& block) { return block.second.modelParams() > 0; }));
}

int ModelServiceIMemAPI::MAPI_getNumParams(std::int16_t block, HRESULT* error) {
    const MemAPILock lock(*this);
    const auto found = m_blocks.find(block);
    const int count = found == m_blocks.end() ? 0 : found->second.modelParams();
    report(error, count ? S_OK : E_FAIL);
    return count;
}

std::int16_t ModelServiceIMemAPI::MAPI_getNumChannels(std::int16_t block, HRESULT* error) {
    const MemAPILock lock(*this);
    const auto found = m_blocks.find(block);
    const std::int16_t count = found == m_blocks.end() ? 0 : found->second.channelCount;
    report(error, count ? S_OK : E_FAIL);
    return count;
}

// The block and parameter of a name; their index is open.
std::optional<IMemAPI::TSingleBaseAddress>
ModelServiceIMemAPI::searchNamedAddress(std::string_view group, std::string_view name) const {
    const auto block = m_groups.find(group);
    if (block == m_groups.end()) return {};
    // The block is there because addNamedAddressMap creates it together with its group.
    const Names& names = m_blocks.at(block->second).names;
    const auto param = names.find(name);
    if (param == names.end()) return {};
    // The -1 is a placeholder that MAPI_parse replaces with the index from the text.
    return TSingleBaseAddress{block->second, -1, param->second};
}

// Items between ";", each an index and a name: "00kEditorState/kOnline". In front of all but the first stands
// how many channels they serve.
HRESULT ModelServiceIMemAPI::MAPI_parse(TCompleteAddress& address, const QString& text) {
    // The lock is taken again by MAPI_getNumChannels below, and MAPI_assignServerChannel already
    // holds it when it gets here, so it must allow nesting.
    const MemAPILock lock(*this);
    address.clear();
    // Items are gathered apart, so one bad item leaves the caller's list empty and not half
    // filled.
    TCompleteAddress parsed;
    int nextChannel = 0;
    const std::string items = text.toStdString();
    std::string_view rest = items;
    for (int i = 0; i < mostItems; ++i) {
        std::string_view item = takePiece(rest, ';');
        if (item.empty()) continue;
        std::optional<std::int16_t> channelCount = 0;
        if (i > 0) channelCount = takeByte(item);
        const auto index = takeByte(item);
        const std::string_view group = takePiece(item, '/');
        const auto named = searchNamedAddress(group, takePiece(item, '/'));
        if (!channelCount || !index || !named) return E_FAIL;
        // The first item serves as many channels as its block has, and each item starts where the
        // one before it ended. If that block has 4 channels and the next item begins with "10",
        // hexadecimal for 16, they serve channels 0 to 3 and 4 to 19.
        if (i == 0) channelCount = MAPI_getNumChannels(named->block);
        parsed.push_back(
            {{named->block, *index, named->param}, static_cast<std::int16_t>(nextChannel), *channelCount});
        nextChannel += *channelCount;
    }
    address = std::move(parsed);
    return address.empty() ? E_FAIL : S_OK;
}

HRESULT ModelServiceIMemAPI::MAPI_assignServerChannel(TMemProxy* proxy, int channel) {
    if (!proxy || channel < 0) return E_FAIL;
    const MemAPILock lock(*this);
    assignServerInit(proxy);
    // Without an address for this channel, the proxy is still told the channel and the result is
    // still S_OK, so S_OK doesn't mean that it is bound.
    if (const auto address = addressFor(proxy->binding.addressList, channel)) {
        proxy->binding.address = *address;
        proxy->binding.bound = true;
    }
    proxy->applyConnection(channel);
    return S_OK;
}

void ModelServiceIMemAPI::assignServerInit(TMemProxy* proxy) {
    TMemProxy::Binding& binding = proxy->binding;
    // Must come before the next line, while the binding still names the memory that it was
    // connected to.
    if (binding.bound) proxy->disconnectMemAPI();
    binding.memAPI = this;
    auto* widget = dynamic_cast<QObject*>(proxy);
    // The exchange comes last, so the flag is set only when the filter really gets installed, and
    // then just once for each proxy.
    if (m_qself && widget && !std::exchange(binding.filtersEvents, true))
        widget->installEventFilter(m_qself.get());
    // A proxy without a name keeps the address that it was given by numbers.
    const QString name = proxy->namedAddress();
    // A name that can't be parsed leaves the list empty, so addressFor finds nothing afterwards.
    if (!name.isEmpty()) MAPI_parse(binding.addressList, name);
}

HRESULT ModelServiceIMemAPI::MAPI_assignServer(QObject* root, int channel) {
    bindTree(root, [&](TMemProxy* proxy) { MAPI_assignServerChannel(proxy, channel); });
    return S_OK;
}

void ModelServiceIMemAPI::bindTree(QObject* root, const std::function<void(TMemProxy*)>& bind) {
    listOwnAddress(root);
    // Here and in forEachProxy, true is the answer that lets the work go on.
    if (!MAPI_closingDown(false)) return;
    const MemAPILock lock(*this);
    {
        const QSignalBlocker quiet(m_qself.get());
        // All widgets fall silent before the first is bound, so none reacts to another while the
        // tree is only partly bound. Once all are bound, each is released and brought up to date
        // in turn.
        forEachProxy(root, [](QObject* widget, TMemProxy*) { widget->blockSignals(true); });
        forEachProxy(root, [&](QObject*, TMemProxy* proxy) { bind(proxy); });
    }
    forEachProxy(root, [](QObject* widget, TMemProxy* proxy) {
        widget->blockSignals(false);
        proxy->process(nullptr, MemOperation::changed, 1);
    });
}

// Gives a proxy that was bound by numbers an address list.
void ModelServiceIMemAPI::listOwnAddress(QObject* object) {
    auto* proxy = dynamic_cast<TMemProxy*>(object);
    if (!proxy || !proxy->binding.addressList.empty() || !proxy->namedAddress().isEmpty()) return;
    const TSingleBaseAddress& address = proxy->binding.address;
    // A -1 in any of the three means that no full address was given. Other negative numbers pass,
    // as they depend on the channel and are resolved by addressFor.
    if (address.block == -1 || address.index == -1 || address.param == -1) return;
    proxy->binding.addressList = {{address, 0, MAPI_getNumChannels(address.block)}};
}

void ModelServiceIMemAPI::forEachProxy(QObject* object, const ProxyOperation& operation) {
    if (!object || !MAPI_closingDown(false)) return;
    // Widgets may add and remove others when they are bound or shown.
    const QList<QPointer<QObject>> children(object->children().begin(), object->children().end());
    // Children come before their parent. One deleted in the meantime has become a null QPointer,
    // which the check at the top of the call passes over; one added in the meantime isn't visited
    // in this pass.
    for (const QPointer<QObject>& child : children) forEachProxy(child, operation);

    auto* proxy = dynamic_cast<TMemProxy*>(object);
    if (!proxy) return;
    // Lasts only while the proxy's own operation runs, not while its children are visited.
    const TMemSilentHelper silence(proxy->silent, MemOperation::changed);
    operation(object, proxy);
}
