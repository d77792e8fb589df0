/*
 * Registers an observer for a parameter and turns notifications into values. A change posted from
 * another thread becomes a queued call on the GUI thread, which takes the memory's lock and ends
 * in process(). Copy, paste and reset requests call process() directly, with the stream passed as
 * its data pointer. valueFor() works out the value that such an operation asks for. Reads and
 * writes depend on isBound(), which connecting doesn't set.
 */
#include "host/memapi/tmemproxy.h"

#include "host/memapi/stdimemapi.h"

#include <QCoreApplication>
#include <QWidget>

TMemProxyBasic::~TMemProxyBasic() {
    stopObserving(); // first: no other thread posts a call after that
    // A queued call shares this cell, so it outlives the observer, and null tells the call to do
    // nothing. The pointer is a plain one: destroy observers on the thread that runs the calls.
    if (m_self) *m_self = nullptr;
}

void TMemProxyBasic::stopObserving() {
    if (IMemAPI* memAPI = m_observed) static_cast<StdIMemAPI*>(memAPI)->forgetObserver(*this);
}

void MAPI_postObserverEvent(IMemAPI* memAPI, TMemProxyBasic* observer) {
    // Ten changes before the GUI thread runs give one call: the first sets m_posted, the other
    // nine return. The flag also keeps two threads from creating m_self at once. Without an
    // application it stays clear.
    if (!qApp || observer->m_posted.exchange(true)) return;
    if (!observer->m_self) observer->m_self = std::make_shared<TMemProxyBasic*>(observer);
    const auto call = [target = observer->m_self, memory = MemAPIPointer(memAPI)] {
        if (!*target) return;
        (*target)->m_posted = false;
        // m_posted is already clear, so a change that arrives during process() posts a new call,
        // and returning here doesn't block later ones.
        if (!memory) return;
        const MemAPILock lock(*memory);
        (*target)->process(nullptr, MemOperation::changed, 0);
    };
    QMetaObject::invokeMethod(qApp, call, Qt::QueuedConnection);
}

TMemProxy::TMemProxy() = default;
TMemProxy::~TMemProxy() = default;

bool TMemProxy::memAPIReady() const {
    return binding.memAPI && binding.memAPI->MAPI_closingDown(false);
}

void TMemProxy::connectMemAPI() {
    if (isBound()) binding.memAPI->MAPI_registerObserver(this, IMemAPI::observerKey(binding.address));
}

void TMemProxy::disconnectMemAPI() {
    stopObserving();
    // The address stays, but isBound() is now false, so reads give 0 and writes do nothing.
    binding.bound = false;
}

void TMemProxy::applyConnection(int) {
    connectMemAPI();
}

void TMemProxy::copyParameters(QDataStream& stream, int) {
    process(reinterpret_cast<const std::uint8_t*>(&stream), MemOperation::copy, 0);
}

void TMemProxy::pasteParameters(QDataStream& stream, int) {
    process(reinterpret_cast<const std::uint8_t*>(&stream), MemOperation::paste, 0);
}

void TMemProxy::reset2defaults(int) {
    process(nullptr, MemOperation::setDefault, 0);
}

void TMemProxy::reset2AltDefaults(int) {
    process(nullptr, MemOperation::setAltDefault, 0);
}

void TMemProxy::getInformation(double& value, double& minimum, double& maximum, bool& known) {
    value = readValue();
    minimum = readMinimum();
    maximum = readMaximum();
    known = isBound();
}

void TMemProxy::setInformation(double value) {
    writeValue(static_cast<int>(value));
}

void TMemProxy::setNamedAddress(const QString& address) {
    if (address == m_namedAddress) return;
    m_namedAddress = address;
    binding.addressList.clear();
}

QList<IMemAPI::TSingleBaseAddress> TMemProxy::getAddressList() {
    if (!isBound()) return {};
    return {binding.address};
}

void TMemProxy::setWidgetShowState(QWidget* widget) {
    if (!isBound() || disableAutoHide()) return;
    const auto& [block, index, param] = static_cast<const IMemAPI::TSingleBaseAddress&>(binding.address);
    bool shown = true, editable = true;
    binding.memAPI->MAPI_getIndParamEditState(block, param, index, shown, editable);
    // Goes on only when the state flips: shown with m_autoHidden false returns here, not shown
    // with it false hides the widget. One hidden for another reason is left alone while its
    // parameter can be shown.
    if (shown != m_autoHidden) return;
    m_autoHidden = !shown;
    widget->setVisible(shown);
}

void TMemProxy::showInformation() {
    if (memAPIReady()) binding.memAPI->MAPI_showInformation(this);
}

void TMemProxy::hideInformation() {
    if (memAPIReady()) binding.memAPI->MAPI_hideInformation(this);
}

int TMemProxy::readValue() const {
    const auto& at = binding.address;
    return isBound() ? binding.memAPI->MAPI_getIndParam(at.block, at.param, at.index) : 0;
}

int TMemProxy::readMinimum() const {
    const auto& at = binding.address;
    return isBound() ? binding.memAPI->MAPI_getIndParamMin(at.block, at.param, at.index) : 0;
}

int TMemProxy::readMaximum() const {
    const auto& at = binding.address;
    return isBound() ? binding.memAPI->MAPI_getIndParamMax(at.block, at.param, at.index) : 0;
}

int TMemProxy::readDefault(bool alternative) const {
    if (!isBound()) return 0;
    const auto& at = binding.address;
    HRESULT error = S_OK;
    const int value =
        binding.memAPI->MAPI_getIndParamDefault(at.block, at.param, at.index, alternative, &error);
    // The second call asks for the plain default, so it can't recurse again.
    return error != S_OK && alternative ? readDefault() : value;
}

void TMemProxy::writeValue(int value) {
    const auto& at = binding.address;
    if (isBound()) binding.memAPI->MAPI_setIndParam(at.block, at.param, at.index, value);
}

QString TMemProxy::valueText(int value, int tableId, QPixmap* picture) const {
    QString text;
    const auto& at = binding.address;
    if (isBound())
        binding.memAPI->MAPI_getDisplayStringForValue(at.index + at.firstChannel, tableId, &text, picture,
                                                      value, 0, at.block, at.param);
    return text;
}

int TMemProxy::valueFor(const std::uint8_t* data, int operation, std::uint32_t extra) {
    // Undoes the cast in copyParameters() and pasteParameters(): the pointer is the stream object
    // itself, not bytes to read.
    auto* stream = reinterpret_cast<QDataStream*>(const_cast<std::uint8_t*>(data));
    const auto& at = binding.address;
    switch (operation) {
    case MemOperation::showExtra:
        return static_cast<int>(extra);
    case MemOperation::setDefault:
        return readDefault();
    case MemOperation::setAltDefault:
        return readDefault(true);
    case MemOperation::copy:
        if (stream && isBound()) TParamInfoWriter(*this, readValue(), *stream);
        break;
    case MemOperation::paste: {
        if (!stream || !isBound()) break;
        const TParamInfoReader record(*stream);
        if (record.ok && binding.memAPI->MAPI_identicalElements(at.block, at.param, record.info.index))
            return record.info.value;
        break;
    }
    }
    // Also the result after a copy, and for a paste without a usable record, which leaves the
    // present value.
    return readValue();
}

TParamInfoWriter::TParamInfoWriter(const TParamInfo& info, QDataStream& stream) {
    // TParamInfoReader depends on this order. A value of 64 without a variant goes out as the
    // variant 64, so the reader gets 64 in both fields.
    stream << info.block << info.index << info.param
           << (info.variant.isValid() ? info.variant : QVariant(info.value));
}

TParamInfoWriter::TParamInfoWriter(const TMemProxy& proxy, const QVariant& value, QDataStream& stream)
    : TParamInfoWriter(TParamInfo{proxy.binding.address, value.toInt(), value}, stream) {}

TParamInfoReader::TParamInfoReader(QDataStream& stream) {
    stream >> info.block >> info.index >> info.param >> info.variant;
    // A text that isn't a number gives 0 here but stays whole in the variant.
    info.value = info.variant.toInt();
    ok = stream.status() == QDataStream::Ok;
}
