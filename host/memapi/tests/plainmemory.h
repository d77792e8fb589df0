/*
 * Implements the parameter memory over two maps: names lead to block and parameter, and these to
 * limits, a standard value and the values by index. Binding walks a tree of objects, looks up the
 * proxies' names with MAPI_parse, adds the channel to the index and then has them show their
 * values. A set clamps and stores the value, then calls notifyObservers of the base class, which
 * brings bound proxies up to date. Tests steer other answers through public members and read
 * counters such as writes. Parameters have to be added before proxies that name them are bound.
 */
#pragma once

#include "host/memapi/csimplenotifier.h"
#include "host/memapi/stdimemapi.h"

#include <QBuffer>

#include <algorithm>
#include <functional>
#include <map>

// A parameter memory for tests: a few parameters with names and plain numbers, each change told at once.
// A named address is just a name here, and stands for the parameter's index 0 plus the channel.
class PlainMemory final : public StdIMemAPI {
public:
    struct Parameter {
        int minimum = 0;
        int maximum = 127;
        int standard = 64;
        // An index without an entry reads as the standard value.
        std::map<int, int> values; // by index
        std::function<QString(int)> text = [](int value) { return QString::number(value); };
    };

    // Replaces a parameter that is already there, along with its stored values, without telling
    // observers.
    void add(const QString& name, std::int16_t block, std::int16_t param, Parameter parameter) {
        m_names[name] = {block, param};
        m_parameters[{block, param}] = std::move(parameter);
    }
    bool has(const QString& name) const { return m_names.contains(name); }
    // Counts sets that found their parameter, even where the value stayed the same.
    int writes = 0;

    // An unknown name throws std::out_of_range, here and in set().
    int get(const QString& name) {
        const auto& [block, param] = m_names.at(name);
        return MAPI_getIndParam(block, param, 0, false, nullptr);
    }
    void set(const QString& name, int value) {
        const auto& [block, param] = m_names.at(name);
        MAPI_setIndParam(block, param, 0, value, allFlags, postChange);
    }

    using StdIMemAPI::m_qself;

    HRESULT QueryInterface(const GUID&, void**) override { return E_NOINTERFACE; }
    // References are not counted: the memory lives as long as its owner keeps it, and Release
    // deletes nothing.
    std::uint32_t AddRef() override { return 1; }
    std::uint32_t Release() override { return 1; }

    // An unknown parameter gives 0, which may also be a real value; the error tells them apart.
    int MAPI_getIndParam(std::int16_t block, std::int16_t param, std::int16_t index, bool,
                         HRESULT* error) override {
        const Parameter* parameter = find(block, param, error);
        if (!parameter) return 0;
        const auto found = parameter->values.find(index);
        return found == parameter->values.end() ? parameter->standard : found->second;
    }
    int MAPI_getIndParamDefault(std::int16_t block, std::int16_t param, std::int16_t, bool alternative,
                                HRESULT* error) override {
        const Parameter* parameter = find(block, param, error);
        // There is no alternative default, so this replaces the S_OK that find may have written.
        if (error && alternative) *error = E_FAIL;
        return parameter && !alternative ? parameter->standard : 0;
    }
    int MAPI_getIndParamMin(std::int16_t block, std::int16_t param, std::int16_t, HRESULT* error) override {
        const Parameter* parameter = find(block, param, error);
        return parameter ? parameter->minimum : 0;
    }
    int MAPI_getIndParamMax(std::int16_t block, std::int16_t param, std::int16_t, HRESULT* error) override {
        const Parameter* parameter = find(block, param, error);
        return parameter ? parameter->maximum : 0;
    }
    // Values beyond the limits are clamped, not refused: 200 with a maximum of 127 is stored as
    // 127. An unknown parameter returns E_FAIL before anything is counted.
    HRESULT MAPI_setIndParam(std::int16_t block, std::int16_t param, std::int16_t index, int value,
                             std::uint32_t, EPostAction) override {
        const MemAPILock lock(*this);
        const auto found = m_parameters.find({block, param});
        if (found == m_parameters.end()) return E_FAIL;
        Parameter& parameter = found->second;
        ++writes;
        parameter.values[index] = std::clamp(value, parameter.minimum, parameter.maximum);
        // Comes after the value is stored, as observers may read it back, and happens even if the
        // value is unchanged.
        notifyObservers({block, index, param});
        return S_OK;
    }
    HRESULT MAPI_getDisplayStringForValue(std::int16_t, int, QString* text, QPixmap*, int value, int,
                                          std::int16_t block, std::int16_t param) override {
        const Parameter* parameter = find(block, param, nullptr);
        if (parameter) *text = parameter->text(value);
        return parameter ? S_OK : E_FAIL;
    }

    HRESULT MAPI_parse(TCompleteAddress& address, const QString& text) override {
        // Cleared first, so an unknown name leaves an empty list and not the addresses of an
        // earlier one.
        address.clear();
        const auto found = m_names.find(text);
        if (found == m_names.end()) return E_FAIL;
        address.push_back({{found->second.first, 0, found->second.second}, 0, 16});
        return S_OK;
    }
    // A name is parsed anew at each binding; a proxy without one uses the list it has. With an
    // empty list no address is set, yet applyConnection is called and S_OK returned.
    HRESULT MAPI_assignServerChannel(TMemProxy* proxy, int channel) override {
        auto& binding = proxy->binding;
        binding.memAPI = this;
        if (binding.bound) proxy->disconnectMemAPI();
        if (!proxy->namedAddress().isEmpty()) MAPI_parse(binding.addressList, proxy->namedAddress());
        if (!binding.addressList.empty()) {
            binding.address = binding.addressList.front();
            // Changes the copy, while the list keeps the base: binding to channel 3 and then to 2
            // gives index 2, not 5.
            binding.address.index += channel;
            binding.bound = true;
        }
        proxy->applyConnection(channel);
        return S_OK;
    }
    // Works in three passes: block signals, bind, show. A signal sent during binding thus cannot
    // reach widgets that are not bound yet.
    HRESULT MAPI_assignServer(QObject* root, int channel) override {
        const MemAPILock lock(*this);
        forEachProxy(root, [](QObject* object, TMemProxy*) { object->blockSignals(true); });
        forEachProxy(root, [&](QObject*, TMemProxy* proxy) {
            // Names the members in their declared order, so a change to the binding's layout has
            // to be followed here. Being a reference, it lets the assignment to list reach the
            // proxy.
            auto& [memAPI, bound, filtersEvents, address, list] = proxy->binding;
            // A numeric address becomes the base before the channel is added: {1, 7, 2} on channel
            // 2 gets index 9, while the list keeps 7 for later bindings.
            if (address.block != -1 && list.empty()) list = {address};
            MAPI_assignServerChannel(proxy, channel);
        });
        forEachProxy(root, [](QObject* object, TMemProxy* proxy) {
            // Has to come before process, so that a changed value reaches the slots connected to
            // the object.
            object->blockSignals(false);
            proxy->process(nullptr, MemOperation::changed, 1);
        });
        return S_OK;
    }

    HRESULT MAPI_totalRecall(void*, bool, std::uint32_t, IMPClientProgressHandler*, HRESULT*) override {
        return E_NOTIMPL;
    }
    HRESULT MAPI_pairCopy(std::int16_t, int, int, bool) override { return E_NOTIMPL; }
    HRESULT MAPI_pairBreak(std::int16_t, int, int) override { return E_NOTIMPL; }
    std::int16_t MAPI_getNumElements(HRESULT*) override { return 0; }
    int MAPI_getNumParams(std::int16_t, HRESULT*) override { return 0; }
    std::int16_t MAPI_getNumChannels(std::int16_t, HRESULT*) override { return 16; }
    HRESULT MAPI_getLibData(bool, int, std::int16_t, std::int16_t, std::uint8_t*, int, int*) override {
        return E_NOTIMPL;
    }
    HRESULT MAPI_setLibData(int, std::int16_t, std::int16_t, const std::uint8_t*, int, bool) override {
        return E_NOTIMPL;
    }
    HRESULT MAPI_getLibInfo(int, std::int16_t, QObject**, TLibData*, bool, std::uint8_t) override {
        return E_NOTIMPL;
    }
    std::uint32_t MAPI_dirtyAllFlags(HRESULT*) override { return allFlags; }
    std::uint32_t MAPI_lcdFlags(HRESULT*) override { return 0; }
    std::uint32_t MAPI_smFlags(HRESULT*) override { return 1; }
    HRESULT MAPI_setIncomingMidiMsgParamChangeHandle(TResponseHandler*) override { return E_NOTIMPL; }
    MemAPITask* MAPI_memApiTaskObject(HRESULT*) override { return nullptr; }
    HRESULT MAPI_writeMIDI(const void*, int) override { return E_NOTIMPL; }
    HRESULT MAPI_readMIDI(const void*, int, bool, bool) override { return E_NOTIMPL; }
    HRESULT MAPI_getIndParamDirectMemAPI(int&, std::int16_t, std::int16_t, std::int16_t) override {
        return E_NOTIMPL;
    }
    int MAPI_getElementDirty(std::int16_t, std::uint32_t) override { return 1; }
    HRESULT MAPI_getIndParamDirty(std::int16_t, std::int16_t, std::int16_t, std::uint32_t, bool) override {
        return E_NOTIMPL;
    }
    float MAPI_getIndFloatParam(int, float, int) override { return 0; }
    int MAPI_frequency(HRESULT*) override { return 48000; }
    // With measuresFaders set, a way of 10 gives the value 20. Otherwise the value is left as it
    // is.
    HRESULT MAPI_faderConvertLinearToNonLinear(int& value, std::int16_t, std::int16_t, int way) override {
        if (measuresFaders) value = 2 * way;
        return measuresFaders ? S_OK : E_NOTIMPL;
    }
    HRESULT MAPI_faderConvertNonLinearToLinear(int& way, std::int16_t, std::int16_t, int value) override {
        // Integer division drops the half: a value of 7 gives 3, which converts back to 6.
        if (measuresFaders) way = value / 2;
        return measuresFaders ? S_OK : E_NOTIMPL;
    }
    void* MAPI_xtndInterface(HRESULT*) override { return nullptr; }
    HRESULT MAPI_translateSymbolicNames(TSymbolQuery*) override { return E_NOTIMPL; }
    int MAPI_maxAllChannels(HRESULT*) override { return 0; }
    HRESULT MAPI_postParamChangeMIDImsg(std::int16_t, std::int16_t, std::int16_t, int) override {
        return E_NOTIMPL;
    }
    // The addresses are ignored and the error is not written; pastes alone decides.
    bool MAPI_identicalElements(std::int16_t, std::int16_t, std::int16_t, HRESULT*) override {
        return pastes;
    }
    // The comma operator stores the proxy and then yields S_OK; the next three methods work the
    // same way.
    HRESULT MAPI_showInformation(TMemProxy* proxy) override { return informedAbout = proxy, S_OK; }
    HRESULT MAPI_hideInformation(TMemProxy*) override { return informedAbout = nullptr, S_OK; }
    HRESULT MAPI_save4undo(TMemProxy*) override { return ++undoSteps, S_OK; }
    // Takes over the buffer, which is destroyed unread; just the step is counted.
    HRESULT MAPI_pushUndoObject(std::unique_ptr<QBuffer>) override { return ++undoSteps, S_OK; }
    bool MAPI_guideMode() override { return guideMode; }
    int MAPI_knobMode() override { return knobMode; }
    int MAPI_sliderMode() override { return sliderMode; }
    int MAPI_spinButtonMode() override { return spinButtonMode; }

    bool pastes = false;         // whether values may be pasted
    bool measuresFaders = false; // a pixel is worth two values
    int undoSteps = 0;
    const TMemProxy* informedAbout = nullptr;
    // The user's choices.
    bool guideMode = false;
    int knobMode = 0;
    int sliderMode = 0;
    int spinButtonMode = 0;

private:
    // Children come before their parents.
    template <class Operation>
    static void forEachProxy(QObject* object, const Operation& operation) {
        // Loops over a copy, as the operation may change the list of children. Objects without a
        // proxy are still searched for proxies below them.
        for (QObject* child : QObjectList(object->children())) forEachProxy(child, operation);
        auto* proxy = dynamic_cast<TMemProxy*>(object);
        if (!proxy) return;
        // Lasts for the operation, so that a value shown by a widget is not written back to the
        // memory.
        const TMemSilentHelper silence(proxy->silent, MemOperation::changed);
        operation(object, proxy);
    }

    // The pointer stays valid while other parameters are added, since a std::map does not move its
    // entries.
    const Parameter* find(std::int16_t block, std::int16_t param, HRESULT* error) const {
        const auto found = m_parameters.find({block, param});
        const bool known = found != m_parameters.end();
        if (error) *error = known ? S_OK : E_FAIL;
        return known ? &found->second : nullptr;
    }

    // Holds block and parameter, the key into m_parameters.
    std::map<QString, std::pair<std::int16_t, std::int16_t>> m_names;
    std::map<std::pair<std::int16_t, std::int16_t>, Parameter> m_parameters;
};
