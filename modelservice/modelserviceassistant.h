#pragma once

#include "modelservice/export.h"
#include "modelservice/tmemleaf.h"
#include "syssrv/modelsrv/modelupdater.h"

#include <optional>

class ModelServiceIMemAPI;

// The way of a parameter memory to the models behind it. Reads and writes single leaves, and reports every
// change of a node that has the updater to the memory.
//
// A leaf is a described parameter, an element of a plain array, a single 8-bit value, or a text. Questions
// about numbers are answered 0xFFFFFFFF where a leaf has none. It has no lock: the memory holds its own.
class SONORAK_MODELSERVICE_EXPORT ModelServiceAssistant {
public:
    explicit ModelServiceAssistant(ModelServiceIMemAPI* memAPI);
    virtual ~ModelServiceAssistant();
    ModelServiceAssistant(const ModelServiceAssistant&) = delete;
    ModelServiceAssistant& operator=(const ModelServiceAssistant&) = delete;

    ModelServiceIMemAPI* memapi() const { return m_memAPI; }

    // Tells the memory which parameters there are, once the models exist.
    virtual void registerParameterNames() = 0;

    // All nodes share the updaters, so take them off before a node goes.
    virtual void addUpdater(ModelSrv::ModelPart* node);
    virtual void deleteUpdater(ModelSrv::ModelPart* node);

    virtual std::uint32_t getDefault(const TMemLeaf& leaf);
    virtual std::uint32_t getMinimum(const TMemLeaf& leaf);
    virtual std::uint32_t getMaximum(const TMemLeaf& leaf);
    virtual std::uint32_t getCurrent(const TMemLeaf& leaf);
    // With `force`, also stores and announces a value that is there already.
    virtual void setCurrent(const TMemLeaf& leaf, std::uint32_t value, bool force);

    // The legal values of a described parameter, in order. For others, a value is its own position.
    virtual std::uint32_t getIndexCount(const TMemLeaf& leaf);
    virtual std::uint32_t getValueFromIndex(const TMemLeaf& leaf, std::uint32_t position);
    virtual std::uint32_t getIndexFromValue(const TMemLeaf& leaf, std::uint32_t value);

    // How a value reads on the display, if it has a text.
    virtual std::optional<std::string> getNameFromValue(const TMemLeaf& leaf, std::uint32_t value);
    virtual std::optional<std::string> getNameFromIndex(const TMemLeaf& leaf, std::uint32_t position);

    // Nothing when the parameter doesn't exist, an empty text when it has no name.
    virtual std::optional<std::string> getParamName(const TMemLeaf& leaf);
    // The names of the nodes down to a parameter: "Multi - Part1 - EQ".
    virtual std::string getParamPath(ModelSrv::ModelPart* node);

    virtual bool isString(const TMemLeaf& leaf);
    virtual std::string getString(const TMemLeaf& leaf);
    virtual void setString(const TMemLeaf& leaf, const std::string& text); // keeps what fits

protected:
    // What a node is called in a path; it is left out when that is empty.
    virtual std::string getParamNodeName(ModelSrv::ModelPart* node);

private:
    template <typename Operation>
    void withUpdaterOf(ModelSrv::ModelPart* node, Operation operation);

    ModelServiceIMemAPI* m_memAPI;
    std::unique_ptr<ModelSrv::ModelUpdater<std::uint8_t>> m_updater8;
    std::unique_ptr<ModelSrv::ModelUpdater<std::uint16_t>> m_updater16;
    std::unique_ptr<ModelSrv::ModelUpdater<char*>> m_textUpdater;
};
