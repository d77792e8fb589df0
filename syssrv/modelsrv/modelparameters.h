#pragma once

#include "syssrv/modelsrv/modelleaves.h"
#include "syssrv/modelsrv/parameterspecinterface.h"

namespace ModelSrv {

// A block of parameters whose limits, defaults and texts come from a description. The description belongs to
// the node that owns the block.
template <typename T>
class SONORAK_TARNSYSSRV_EXPORT ModelParameters : public ModelLeavesBase<T> {
    using Base = ModelLeavesBase<T>;
    static constexpr std::uint8_t FullText = 255;

public:
    ModelParameters(ModelPart* parent, const char* name, ParameterSpecInterface<T>* spec)
        : Base(parent, name, spec->parameterSum()), m_spec(spec),
          m_hasSelectors(spec->firstParameterIndex() > 0) {
        spec->attachLeaves(this);
    }

    ParameterSpecInterface<T>* getSpec() const { return m_spec; }

    std::uint32_t getElementNames(std::vector<std::string>& names) override {
        for (std::uint16_t i = 0; i < m_spec->parameterSum(); ++i) names.emplace_back(m_spec->name(i));
        return ModelRes_Success;
    }

    // A selector that asks for another set of parameters resets all that depend on it; a client gets their
    // values from its server.
    std::uint32_t sendUpdate(const void* value, std::uint16_t index, ModelRoot* root,
                             std::uint16_t subscriber) override {
        const bool isHeard = Base::getUpdaterSum() > 0 || Base::getSubscriberSum() > 0;
        const bool isSelector = m_hasSelectors && m_spec->isSelectorIndex(index);
        if (!isHeard && !isSelector) return ModelRes_DoNothing; // most scratch models
        if (!m_spec->isValid(index)) return ModelRes_DoNothing;
        const auto result = Base::sendUpdate(value, index, root, subscriber);
        if (isSelector && m_spec->leafChanged(Base::elementAt(value, 0), index, this) &&
            !(root && root->isConnected())) {
            setDefaults(root, m_spec->firstParameterIndex(),
                        static_cast<std::uint16_t>(m_spec->parameterSum() - 1));
            sendInitialize(root);
        }
        return result;
    }

    std::uint32_t incValue(std::uint16_t index, bool force) override {
        return step(index, force, &ParameterSpecInterface<T>::increment);
    }
    std::uint32_t decValue(std::uint16_t index, bool force) override {
        return step(index, force, &ParameterSpecInterface<T>::decrement);
    }
    std::uint32_t encodeValue(MemoryHolder& holder, const T* value) override {
        holder.write(*value);
        return ModelRes_Success;
    }
    std::uint32_t decodeValue(MemoryHolder& holder, T* value) override {
        *value = holder.read<T>();
        return ModelRes_Success;
    }
    std::uint32_t valueToString(std::ostringstream& stream, const T* value, std::uint16_t index) override {
        if (m_spec->hasTexts(index))
            stream << m_spec->textOfValue(index, FullText, StringFormat_Void, *value) << delmtr;
        else
            writeNumberItem(stream, *value);
        return ModelRes_Success;
    }
    std::uint32_t valueFromString(std::istringstream& stream, T* value, std::uint16_t index) override {
        const auto text = readTextItem(stream);
        if (m_spec->valueOfText(index, FullText, StringFormat_Void, text.c_str(), *value))
            return ModelRes_Success;
        std::istringstream number(text);
        return readNumberItem(number, *value);
    }
    bool correctValue(T* value, std::uint16_t index) override { return m_spec->correct(this, index, *value); }
    bool getMaxValue(T& value, std::uint16_t index) override {
        value = m_spec->maxValue(index);
        return true;
    }
    bool getMinValue(T& value, std::uint16_t index) override {
        value = m_spec->minValue(index);
        return true;
    }

    // Both ends are included.
    virtual std::uint32_t setDefaults(ModelRoot* root, std::uint16_t first, std::uint16_t last) {
        return writeDefaults(root, first, last, false);
    }
    virtual std::uint32_t sendInitialize(ModelRoot* root) {
        return Base::sendEvent(root, ModelRoot::EvtTyp_Model_Initialize);
    }
    virtual std::uint32_t currentType() { return m_spec->currentType(); }
    virtual std::uint32_t typeCount() { return m_spec->typeCount(); }
    virtual const char* typeName(std::uint32_t type, std::uint8_t length) {
        return m_spec->typeName(type, length);
    }
    virtual std::uint32_t currentTemplate() { return m_spec->currentTemplate(); }
    virtual std::uint32_t templateCount() { return m_spec->templateCount(); }
    virtual const char* templateName(std::uint32_t number, std::uint8_t length) {
        return m_spec->templateName(number, length);
    }
    virtual T defaultValue(std::uint16_t index) { return m_spec->defaultValue(index); }

protected:
    std::uint32_t writeDefaults(ModelRoot* root, std::uint16_t first, std::uint16_t last, bool force) {
        std::uint32_t result = ModelRes_DoNothing;
        for (std::uint32_t i = first; i <= last && i < Base::getElementSum(); ++i) {
            const T value = m_spec->defaultValue(static_cast<std::uint16_t>(i));
            result = Base::setToServer(&value, static_cast<std::uint16_t>(i), root, force);
        }
        return result;
    }

private:
    using Step = void (ParameterSpecInterface<T>::*)(ModelPart*, std::uint16_t, T&);

    std::uint32_t step(std::uint16_t index, bool force, Step operation) {
        if (index >= Base::getElementSum()) return ModelRes_OutOfRange;
        T value{};
        const auto result = Base::getValue(&value, index, false);
        if (result != ModelRes_Success) return result;
        (m_spec->*operation)(this, index, value);
        return Base::setValue(&value, index, force);
    }

    ParameterSpecInterface<T>* m_spec;
    bool m_hasSelectors;
};

} // namespace ModelSrv
