/*
 * Serves reads and writes of parameters that are addressed by block, param and index. An access
 * looks for a model leaf first, which it handles through the assistant, and then for an inside
 * value kept here. Changes come in through updateLeaf and updateInside; announceOrQueue either
 * announces them at once or leaves them in m_updates for updateCommit, and the way ends at the
 * task's proxies. One lock guards the assistant, the maps and the queue. Methods that hold it call
 * others that take it again, so it has to be recursive.
 */
#include "modelservice/modelserviceimemapi.h"

#include "base/ydebug.h"
#include "host/memapi/tmemproxy.h"
#include "modelservice/modelserviceassistant.h"
#include "modelservice/modelserviceqobject.h"
#include "utilities/application.h"

#include <algorithm>

namespace {

// Texts of the instrument have one byte a character.
QString fromInstrument(const std::string& text) {
    // The size is passed along so that a zero byte inside the text does not end it.
    return QString::fromLatin1(text.data(), static_cast<qsizetype>(text.size()));
}

// Other numeric types, such as a double, count as neither number nor text, and getParamInfo and
// setParamInfo then do nothing.
bool isNumber(const QVariant& value) {
    return value.typeId() == QMetaType::Int || value.typeId() == QMetaType::UInt;
}

bool isText(const QVariant& value) {
    return value.typeId() == QMetaType::QString;
}

} // namespace

ModelServiceIMemAPI::ModelServiceIMemAPI() = default;

ModelServiceIMemAPI::~ModelServiceIMemAPI() {
    // Does nothing when terminate() has already released the assistant.
    releaseAssistant();
}

HRESULT ModelServiceIMemAPI::terminate() {
    if (m_task) m_task->stop();
    releaseAssistant();
    return StdIMemAPI::terminate();
}

// Other threads may be reading and writing until they find no assistant. It is deleted without the lock: what
// goes with it may wait for them.
void ModelServiceIMemAPI::releaseAssistant() {
    // Declared before the lock, so it is destroyed after it: locals go in reverse order. Swapping
    // the two lines would delete the assistant with the lock held.
    std::unique_ptr<ModelServiceAssistant> released;
    const MemAPILock lock(*this);
    if (!m_assistant) return;
    // The updaters go while the assistant is still in place. std::as_const keeps the loop from
    // detaching the shared set.
    for (ModelSrv::ModelPart* node : std::as_const(m_nodesWithUpdater)) m_assistant->deleteUpdater(node);
    released = std::move(m_assistant);
}

ModelServiceQObject* ModelServiceIMemAPI::qself() const {
    // Null when there is no object or one of another class, so callers have to check.
    return qobject_cast<ModelServiceQObject*>(m_qself.get());
}

MemAPITask* ModelServiceIMemAPI::MAPI_memApiTaskObject(HRESULT* error) {
    // The task is made on first use. The lock keeps two threads from each making one, and the
    // memory goes on owning what it returns.
    const MemAPILock lock(*this);
    if (!m_task) m_task = std::make_unique<MemAPITask>(this);
    report(error, S_OK);
    return m_task.get();
}

HRESULT ModelServiceIMemAPI::MAPI_showInformation(TMemProxy* proxy) {
    ModelServiceQObject* face = qself();
    if (face) emit face->showInformation(proxy);
    return face ? S_OK : E_FAIL;
}

HRESULT ModelServiceIMemAPI::MAPI_hideInformation(TMemProxy* proxy) {
    ModelServiceQObject* face = qself();
    if (face) emit face->hideInformation(proxy);
    return face ? S_OK : E_FAIL;
}

std::uint32_t ModelServiceIMemAPI::MAPI_dirtyAllFlags(HRESULT* error) {
    report(error, S_OK);
    // The conversion of -1 sets all 32 bits.
    return static_cast<std::uint32_t>(kDirtyAllFlags);
}

std::uint32_t ModelServiceIMemAPI::MAPI_lcdFlags(HRESULT* error) {
    report(error, E_FAIL);
    return 0;
}

std::uint32_t ModelServiceIMemAPI::MAPI_smFlags(HRESULT* error) {
    report(error, S_OK);
    return 1;
}

HRESULT ModelServiceIMemAPI::MAPI_getIndParamDirty(std::int16_t, std::int16_t, std::int16_t, std::uint32_t,
                                                   bool) {
    BSTD::YDebug::dumpError("MAPI_getIndParamDirty : Not implement !!\n");
    return E_NOTIMPL;
}

HRESULT ModelServiceIMemAPI::MAPI_translateSymbolicNames(TSymbolQuery*) {
    BSTD::YDebug::dumpError("MAPI_translateSymbolicNames : Not implement !!\n");
    return E_NOTIMPL;
}

int ModelServiceIMemAPI::MAPI_frequency(HRESULT* error) {
    report(error, S_OK);
    return 48000;
}

void* ModelServiceIMemAPI::MAPI_xtndInterface(HRESULT* error) {
    report(error, E_FAIL);
    return nullptr;
}

int ModelServiceIMemAPI::MAPI_maxAllChannels(HRESULT* error) {
    report(error, S_OK);
    return 0;
}

bool ModelServiceIMemAPI::MAPI_identicalElements(std::int16_t, std::int16_t, std::int16_t, HRESULT* error) {
    report(error, S_OK);
    return false;
}

// A leaf whose models are gone is none.
TMemLeaf ModelServiceIMemAPI::modelLeaf(const TSingleBaseAddress& address) {
    // Callers hold the lock, or the assistant could go while they use the leaf. A leaf from here
    // also means that m_assistant is set, so they use it without another check.
    return m_assistant ? leafFromAddress(address.block, address.param, address.index) : TMemLeaf();
}

TMemLeaf ModelServiceIMemAPI::leafFromAddress(std::int16_t block, std::int16_t param, std::int16_t index) {
    const MemAPILock lock(*this);
    // The key has the order block, index, param, while the arguments have param before index:
    // block 2, param 1, index 5 is looked up as {2, 5, 1}. An unknown address gives a default
    // Parameter and with it an empty leaf.
    return m_parameters.value({block, index, param}).leaf;
}

std::optional<IMemAPI::TSingleBaseAddress> ModelServiceIMemAPI::addressFromLeaf(const TMemLeaf& leaf) {
    const MemAPILock lock(*this);
    const auto found = m_addresses.constFind(leaf);
    // A leaf that was never registered has no address, and announce() drops its changes.
    if (found == m_addresses.cend()) return {};
    return *found;
}

// Reads a number of a parameter: the operation gets it from a leaf, knowing whether positions are wanted.
template <typename OfLeaf>
int ModelServiceIMemAPI::read(const TSingleBaseAddress& address, HRESULT* error, int InsideValue::*ofInside,
                              OfLeaf ofLeaf) {
    const MemAPILock lock(*this);
    // A leaf takes precedence over an inside value with the same address. The lock stays held
    // while the operation runs, as it uses the assistant.
    if (const TMemLeaf leaf = modelLeaf(address)) {
        report(error, S_OK);
        return static_cast<int>(ofLeaf(leaf, m_parameters.value(address).indexUsed));
    }
    const auto inside = m_insideValues.constFind(address);
    const bool known = inside != m_insideValues.cend();
    report(error, known ? S_OK : E_FAIL);
    // A failed read gives 0, which can also be a proper value, so only the error tells them apart.
    return known ? *inside.*ofInside : 0;
}

int ModelServiceIMemAPI::MAPI_getIndParam(std::int16_t block, std::int16_t param, std::int16_t index,
                                          bool useDefault, HRESULT* error) {
    // Chooses the member that read() takes if the address turns out to be an inside value.
    const auto ofInside = useDefault ? &InsideValue::standard : &InsideValue::current;
    return read({block, index, param}, error, ofInside, [&](const TMemLeaf& leaf, bool indexUsed) {
        const std::uint32_t value =
            useDefault ? m_assistant->getDefault(leaf) : m_assistant->getCurrent(leaf);
        // The assistant works with values, the caller with positions in the list of legal values,
        // so the result is converted on the way out.
        return indexUsed ? m_assistant->getIndexFromValue(leaf, value) : value;
    });
}

int ModelServiceIMemAPI::MAPI_getIndParamDefault(std::int16_t block, std::int16_t param, std::int16_t index,
                                                 bool, HRESULT* error) {
    // The alternative flag is ignored: there is one default for each parameter.
    return MAPI_getIndParam(block, param, index, true, error);
}

// Positions start at 0 whatever the smallest legal value is. Together with the maximum below, a
// leaf with 5 legal values has the range 0 to 4.
int ModelServiceIMemAPI::MAPI_getIndParamMin(std::int16_t block, std::int16_t param, std::int16_t index,
                                             HRESULT* error) {
    return read(
        {block, index, param}, error, &InsideValue::minimum,
        [&](const TMemLeaf& leaf, bool indexUsed) { return indexUsed ? 0 : m_assistant->getMinimum(leaf); });
}

int ModelServiceIMemAPI::MAPI_getIndParamMax(std::int16_t block, std::int16_t param, std::int16_t index,
                                             HRESULT* error) {
    return read({block, index, param}, error, &InsideValue::maximum,
                [&](const TMemLeaf& leaf, bool indexUsed) {
                    return indexUsed ? m_assistant->getIndexCount(leaf) - 1 : m_assistant->getMaximum(leaf);
                });
}

HRESULT ModelServiceIMemAPI::MAPI_getIndParamDirectMemAPI(int& value, std::int16_t block, std::int16_t param,
                                                          std::int16_t index) {
    HRESULT error = S_OK;
    // Reads the leaf's value as it is, even where MAPI_getIndParam would give its position. The
    // caller's variable is left alone on failure.
    const int current = read({block, index, param}, &error, &InsideValue::current,
                             [&](const TMemLeaf& leaf, bool) { return m_assistant->getCurrent(leaf); });
    if (error == S_OK) value = current;
    return error;
}

// The flags and the post action are ignored. A leaf is written through the assistant without a
// range check here, whereas an inside value is clamped, stored and announced by this method
// itself.
HRESULT ModelServiceIMemAPI::MAPI_setIndParam(std::int16_t block, std::int16_t param, std::int16_t index,
                                              int value, std::uint32_t, EPostAction) {
    const MemAPILock lock(*this);
    const TSingleBaseAddress address{block, index, param};
    if (const TMemLeaf leaf = modelLeaf(address)) {
        const Parameter parameter = m_parameters.value(address);
        auto stored = static_cast<std::uint32_t>(value);
        // The reverse of the conversion in MAPI_getIndParam: the caller's position becomes the
        // value that the model stores.
        if (parameter.indexUsed) stored = m_assistant->getValueFromIndex(leaf, stored);
        m_assistant->setCurrent(leaf, stored, parameter.forceUpdate);
        return S_OK;
    }
    const auto inside = m_insideValues.find(address);
    if (inside == m_insideValues.end()) return E_FAIL;
    // With a range of 0 to 127, 200 becomes 127 and -5 becomes 0. Should the minimum exceed the
    // maximum, the minimum wins, a case in which std::clamp would be undefined.
    value = std::max(inside->minimum, std::min(inside->maximum, value));
    // The new value is stored before the announcement, since observers may read it back at once.
    // Comparing after clamping means that writing 200 to a value already at its maximum of 127
    // announces nothing.
    if (std::exchange(inside->current, value) != value) updateInside(block, param, index);
    return S_OK;
}

std::string ModelServiceIMemAPI::textOfValue(const TSingleBaseAddress& address, const TMemLeaf& leaf,
                                             int value) {
    const auto number = static_cast<std::uint32_t>(value);
    const auto name = m_parameters.value(address).indexUsed ? m_assistant->getNameFromIndex(leaf, number)
                                                            : m_assistant->getNameFromValue(leaf, number);
    // Without a name the number itself is shown, signed as it was passed in: -3 reads "-3", not
    // its unsigned form. For a parameter with positions it is the position.
    return name.value_or(std::to_string(value));
}

// The table, the picture and the reserved argument play no part. The given value is put into
// words, not the current one, so lists can show values that are not set.
HRESULT ModelServiceIMemAPI::MAPI_getDisplayStringForValue(std::int16_t index, int, QString* text, QPixmap*,
                                                           int value, int, std::int16_t block,
                                                           std::int16_t param) {
    const MemAPILock lock(*this);
    if (!text) return E_FAIL;
    const TSingleBaseAddress address{block, index, param};
    if (const TMemLeaf leaf = modelLeaf(address)) {
        *text = fromInstrument(textOfValue(address, leaf, value));
        return S_OK;
    }
    const ParamDescription description = describe(block, param);
    // An inside value needs a registered text function. That function belongs to block and param,
    // so all indexes share it, and it gets the value unclamped.
    if (!m_insideValues.contains(address) || !description.toText) return E_FAIL;
    *text = fromInstrument(description.toText(value));
    return S_OK;
}

HRESULT ModelServiceIMemAPI::MAPI_getRawStringForValue(std::int16_t block, std::int16_t param,
                                                       std::int16_t index, int value, std::string* text) {
    const MemAPILock lock(*this);
    const TSingleBaseAddress address{block, index, param};
    const TMemLeaf leaf = modelLeaf(address);
    // Inside values have no raw text, so they fail here even if MAPI_getDisplayStringForValue can
    // show them.
    if (!text || !leaf) return E_FAIL;
    *text = textOfValue(address, leaf, value);
    return S_OK;
}

HRESULT ModelServiceIMemAPI::MAPI_getParamName(std::int16_t block, std::int16_t param, std::int16_t index,
                                               QString& name, bool* found) {
    const MemAPILock lock(*this);
    const TSingleBaseAddress address{block, index, param};
    const TMemLeaf leaf = modelLeaf(address);
    const bool isInside = !leaf && m_insideValues.contains(address);
    // A leaf may exist without having a name at the moment. The call then succeeds but reports
    // `found` as false.
    const auto ownName = leaf ? m_assistant->getParamName(leaf) : std::nullopt;
    if (found) *found = isInside || ownName;
    if (!isInside && !leaf) return E_FAIL;
    // A registered name goes before the model's own. With neither, `name` keeps what the caller
    // put in, although the result is S_OK.
    if (const char* registered = describe(block, param).name)
        name = registered;
    else if (ownName)
        name = fromInstrument(*ownName);
    return S_OK;
}

HRESULT ModelServiceIMemAPI::MAPI_getParamPath(std::int16_t block, std::int16_t param, std::int16_t index,
                                               QString& path) {
    const MemAPILock lock(*this);
    const TMemLeaf leaf = modelLeaf({block, index, param});
    if (!leaf) return E_FAIL;
    // The path is that of the node, so leaves of one node share it.
    path = fromInstrument(m_assistant->getParamPath(leaf.node));
    return S_OK;
}

bool ModelServiceIMemAPI::MAPI_isStringParam(std::int16_t block, std::int16_t param, std::int16_t index) {
    const MemAPILock lock(*this);
    const TMemLeaf leaf = modelLeaf({block, index, param});
    return leaf && m_assistant->isString(leaf);
}

HRESULT ModelServiceIMemAPI::MAPI_getStringParam(std::int16_t block, std::int16_t param, std::int16_t index,
                                                 QString& text) {
    const MemAPILock lock(*this);
    // The check and the access below happen under one lock, so the leaf found by the first is
    // still there for the second.
    if (!MAPI_isStringParam(block, param, index)) return E_FAIL;
    text = fromInstrument(m_assistant->getString(modelLeaf({block, index, param})));
    return S_OK;
}

HRESULT ModelServiceIMemAPI::MAPI_setStringParam(std::int16_t block, std::int16_t param, std::int16_t index,
                                                 const QString& text) {
    const MemAPILock lock(*this);
    if (!MAPI_isStringParam(block, param, index)) return E_FAIL;
    // The instrument's texts are Latin-1; characters outside that set do not survive the
    // conversion.
    m_assistant->setString(modelLeaf({block, index, param}), text.toLatin1().toStdString());
    return S_OK;
}

// The caller sets the variant to a value of the wanted type beforehand, as only its type decides
// what is read. A number ends up in both `value` and the variant, where an unsigned one becomes an
// int.
void ModelServiceIMemAPI::getParamInfo(TParamInfo& info) {
    if (isNumber(info.variant)) {
        info.value = MAPI_getIndParam(info.block, info.param, info.index);
        info.variant = info.value;
    } else if (isText(info.variant)) {
        QString text;
        MAPI_getStringParam(info.block, info.param, info.index, text);
        info.variant = text;
    }
}

void ModelServiceIMemAPI::setParamInfo(const TParamInfo& info) {
    // A number is taken from `value` and the variant gives only its type, while a text is taken
    // from the variant itself.
    if (isNumber(info.variant))
        MAPI_setIndParam(info.block, info.param, info.index, info.value);
    else if (isText(info.variant))
        MAPI_setStringParam(info.block, info.param, info.index, info.variant.toString());
}

HRESULT ModelServiceIMemAPI::MAPI_setUpdatesEnabled(bool enabled) {
    const MemAPILock lock(*this);
    // Fails when the state is already the wanted one, so a caller can tell whether its call made
    // the switch. The flag has to change before the commit below, which returns early while
    // updates are disabled.
    if (m_updatesEnabled.exchange(enabled) == enabled) return E_FAIL;
    if (!enabled || m_updates.empty()) return S_OK;
    if (NS_Utilities::mainThreadRunning())
        updateCommit();
    else
        updateRequest();
    return S_OK;
}

void ModelServiceIMemAPI::updateLeaf(ModelSrv::ModelPart* node, std::int32_t leafIndex) {
    announceOrQueue(TMemLeaf{node, leafIndex});
}

void ModelServiceIMemAPI::updateInside(std::int16_t block, std::int16_t param, std::int16_t index) {
    announceOrQueue(TSingleBaseAddress{block, index, param});
}

void ModelServiceIMemAPI::announceOrQueue(const UpdateQueue::Change& change) {
    const MemAPILock lock(*this);
    // Without the object there is no way to hand a change to the GUI thread, so every thread then
    // counts as the right one.
    const bool isOffGuiThread = qself() && !NS_Utilities::mainThreadRunning();
    // A waiting change makes later ones wait too. If a worker's change A is still queued when the
    // GUI thread makes change B, announcing B directly would put it ahead of A.
    if (m_updatesEnabled && m_updates.empty() && !isOffGuiThread) return announce(change);
    m_updates.add(change);
    updateRequest();
}

// Asks the GUI thread to commit, unless it will anyway.
void ModelServiceIMemAPI::updateRequest() {
    ModelServiceQObject* face = qself();
    // Callers hold the lock, which guards the request flag. One posted commit serves whatever is
    // queued until it runs: ten changes in a row post a single call.
    if (!m_updatesEnabled || m_updateRequested || !face) return;
    m_updateRequested = true;
    QMetaObject::invokeMethod(face, &ModelServiceQObject::updateCommit, Qt::QueuedConnection);
}

void ModelServiceIMemAPI::updateCommit() {
    const MemAPILock lock(*this);
    // Cleared before the check below. If the posted call arrives while updates are disabled, a
    // flag left set would keep updateRequest from ever posting again.
    m_updateRequested = false;
    // The changes stay queued, and MAPI_setUpdatesEnabled commits them later.
    if (!m_updatesEnabled) return;
    // The queue is empty from here on: what observers write is announced at once, not lost.
    for (const UpdateQueue::Change& change : m_updates.take()) announce(change);
}

void ModelServiceIMemAPI::announce(const UpdateQueue::Change& change) {
    // An inside value carries its own address. A leaf is translated only now, when it is
    // announced, so an override of addressFromLeaf answers by the state of this moment.
    if (const auto* inside = std::get_if<TSingleBaseAddress>(&change))
        update(*inside);
    else if (const auto address = addressFromLeaf(std::get<TMemLeaf>(change)))
        update(*address);
}

void ModelServiceIMemAPI::update(const TSingleBaseAddress& address) {
    if (MAPI_suspended() && NS_Utilities::mainThreadRunning()) return triggerMemAPITask(address);
    // The address is captured by copy because the lambda runs after this call has returned. Qt
    // discards the posted call if its receiver is destroyed first.
    if (QObject* face = m_qself.get())
        QMetaObject::invokeMethod(
            face, [this, address] { triggerMemAPITask(address); }, Qt::QueuedConnection);
}

void ModelServiceIMemAPI::triggerMemAPITask(const TSingleBaseAddress& address) {
    if (!MAPI_closingDown(false)) return;
    MAPI_memApiTaskObject()->alertProxy(address.block, address.param, address.index);
}
