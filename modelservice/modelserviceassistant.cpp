/*
 * Reads, writes and describes parameter values in a tree of model nodes whose value type shows
 * only at run time. withNumber and withParameter find the type by dynamic_cast and hand the node
 * to a generic lambda, so a question is written once for 8 and 16 bits. Texts go their own way, as
 * character blocks filled up with zeros. In the other direction, three updaters, one for each
 * value type, are shared by all nodes and pass changes on to the memory, which must outlive them.
 */
#include "modelservice/modelserviceassistant.h"

#include "modelservice/modelserviceimemapi.h"
#include "syssrv/modelsrv/modelparameters.h"

#include <algorithm>
#include <limits>

using namespace ModelSrv;

namespace {

constexpr std::uint32_t noNumber = 0xFFFFFFFF;
constexpr std::uint8_t fullText = 255;

using TextLeaf = ModelUpdateManager<ModelPart, char*>;
using Name = std::optional<std::string>;

// Tells the memory only which leaf has changed. The new value is not passed on, so whoever needs
// it has to read it from the node.
template <typename T>
class ChangeReporter final : public ModelUpdater<T> {
public:
    explicit ChangeReporter(ModelServiceIMemAPI& memAPI) : m_memAPI(memAPI) {}

    void update(ModelPart* node, const char*, std::uint16_t index) override { report(node, index); }
    void update(ModelPart* node, const T&, std::uint16_t index) override { report(node, index); }
    void initialize(ModelPart* node) override { m_memAPI.initializeLeaves(node); }

private:
    void report(ModelPart* node, std::uint16_t index) {
        // A change that comes with ModelPartIndex_All is reported as leaf 0, the others under
        // their own index.
        m_memAPI.updateLeaf(node, index == ModelPartIndex_All ? 0 : index);
    }

    ModelServiceIMemAPI& m_memAPI;
};

// An element of an array, with the operations of a single value.
template <typename T>
struct Element {
    void getValue(T* value, bool force) { array.getValue(value, index, force); }
    void setValue(const T* value, bool force) { array.setValue(value, index, force); }
    bool getMinValue(T& value) { return array.getMinValue(value, index); }
    bool getMaxValue(T& value) { return array.getMaxValue(value, index); }

    ModelLeavesBase<T>& array;
    std::uint16_t index;
};

// Calls the operation with a number and a 0 of its type.
template <typename Operation>
std::uint32_t withNumber(const TMemLeaf& leaf, Operation operation) {
    const auto index = static_cast<std::uint16_t>(leaf.index);
    // An Element is passed as a temporary but a single value as an lvalue, which is why the
    // operations take auto&&. The 0 gives them a variable of the right width.
    if (auto* array = dynamic_cast<ModelLeavesBase<std::uint8_t>*>(leaf.node))
        return operation(Element<std::uint8_t>{*array, index}, std::uint8_t{});
    if (auto* array = dynamic_cast<ModelLeavesBase<std::uint16_t>*>(leaf.node))
        return operation(Element<std::uint16_t>{*array, index}, std::uint16_t{});
    if (auto* single = dynamic_cast<ModelLeafBase<std::uint8_t>*>(leaf.node))
        return operation(*single, std::uint8_t{});
    // Texts and other nodes end here, and so does a null node, since dynamic_cast turns null into
    // null.
    return noNumber;
}

// Calls the operation with the block of a described parameter, its place there and a 0 of its type.
template <typename Result, typename Operation>
Result withParameter(const TMemLeaf& leaf, const Result& otherwise, Operation operation) {
    const auto index = static_cast<std::uint16_t>(leaf.index);
    // The type of `otherwise` sets the result type, so an 8-bit or 16-bit answer is widened to it.
    if (auto* block = dynamic_cast<ModelParameters<std::uint8_t>*>(leaf.node))
        return operation(*block, index, std::uint8_t{});
    if (auto* block = dynamic_cast<ModelParameters<std::uint16_t>*>(leaf.node))
        return operation(*block, index, std::uint16_t{});
    return otherwise;
}

bool isArray(ModelPart* node) {
    return dynamic_cast<ModelLeavesBase<std::uint8_t>*>(node) ||
           dynamic_cast<ModelLeavesBase<std::uint16_t>*>(node);
}

} // namespace

ModelServiceAssistant::ModelServiceAssistant(ModelServiceIMemAPI* memAPI)
    : m_memAPI(memAPI), m_updater8(std::make_unique<ChangeReporter<std::uint8_t>>(*memAPI)),
      m_updater16(std::make_unique<ChangeReporter<std::uint16_t>>(*memAPI)),
      m_textUpdater(std::make_unique<ChangeReporter<char*>>(*memAPI)) {}

ModelServiceAssistant::~ModelServiceAssistant() = default;

template <typename Operation>
void ModelServiceAssistant::withUpdaterOf(ModelPart* node, Operation operation) {
    // Adding and removing both choose the updater here, so a node is always asked to remove the
    // one that it was given. A node of none of these types is passed over silently.
    if (auto* numbers = dynamic_cast<ModelUpdateManager<ModelPart, std::uint8_t>*>(node))
        operation(*numbers, m_updater8.get());
    else if (auto* numbers = dynamic_cast<ModelUpdateManager<ModelPart, std::uint16_t>*>(node))
        operation(*numbers, m_updater16.get());
    else if (auto* text = dynamic_cast<TextLeaf*>(node))
        operation(*text, m_textUpdater.get());
}

void ModelServiceAssistant::addUpdater(ModelPart* node) {
    // One registration with ModelPartIndex_All serves the whole node; elements of an array don't
    // get their own.
    withUpdaterOf(node,
                  [](auto& values, auto* updater) { values.addUpdater(updater, false, ModelPartIndex_All); });
}

void ModelServiceAssistant::deleteUpdater(ModelPart* node) {
    withUpdaterOf(node, [](auto& values, auto* updater) { values.removeUpdater(updater, false); });
}

std::uint32_t ModelServiceAssistant::getDefault(const TMemLeaf& leaf) {
    // The fallback comes first: 0 for a number without a description, noNumber for a leaf that has
    // no number.
    const std::uint32_t ofOthers = withNumber(leaf, [](auto&&, auto) { return 0; });
    return withParameter(leaf, ofOthers, [](auto& block, auto i, auto) { return block.defaultValue(i); });
}

std::uint32_t ModelServiceAssistant::getMinimum(const TMemLeaf& leaf) {
    return withNumber(leaf,
                      [](auto&& node, auto minimum) { return node.getMinValue(minimum) ? minimum : 0; });
}

std::uint32_t ModelServiceAssistant::getMaximum(const TMemLeaf& leaf) {
    return withNumber(leaf, [](auto&& node, auto maximum) {
        // Without a limit of its own, a leaf gets the highest value of its type: 255 for 8 bits,
        // 65535 for 16.
        return node.getMaxValue(maximum) ? maximum : std::numeric_limits<decltype(maximum)>::max();
    });
}

std::uint32_t ModelServiceAssistant::getCurrent(const TMemLeaf& leaf) {
    return withNumber(leaf, [](auto&& node, auto value) {
        node.getValue(&value, false);
        return value;
    });
}

void ModelServiceAssistant::setCurrent(const TMemLeaf& leaf, std::uint32_t value, bool force) {
    withNumber(leaf, [&](auto&& node, auto stored) {
        // The value is limited before it is narrowed: 300 for an 8-bit leaf becomes 255, where the
        // cast alone would make it 44. A leaf without a number is left as it is.
        const std::uint32_t highest = std::numeric_limits<decltype(stored)>::max();
        stored = static_cast<decltype(stored)>(std::min(value, highest));
        node.setValue(&stored, force);
        return stored;
    });
}

std::uint32_t ModelServiceAssistant::getIndexCount(const TMemLeaf& leaf) {
    return withParameter(leaf, noNumber,
                         [](auto& block, auto i, auto) { return block.getSpec()->valueCount(i); });
}

std::uint32_t ModelServiceAssistant::getValueFromIndex(const TMemLeaf& leaf, std::uint32_t position) {
    return withParameter(leaf, position, [&](auto& block, auto i, auto) {
        return block.getSpec()->valueOfIndex(i, position);
    });
}

std::uint32_t ModelServiceAssistant::getIndexFromValue(const TMemLeaf& leaf, std::uint32_t value) {
    return withParameter(leaf, value, [&](auto& block, auto i, auto stored) {
        stored = static_cast<decltype(stored)>(value);
        return block.getSpec()->indexOfValue(i, stored);
    });
}

Name ModelServiceAssistant::getNameFromValue(const TMemLeaf& leaf, std::uint32_t value) {
    // A text leaf is its own name, whatever the value.
    if (isString(leaf)) return getString(leaf);
    return withParameter(leaf, Name(), [&](auto& block, auto i, auto stored) -> Name {
        auto* spec = block.getSpec();
        // The range is checked on the full 32 bits, before the cast. Otherwise 300 would get the
        // text of 44 in an 8-bit parameter.
        if (!spec->hasTexts(i) || value < spec->minValue(i) || value > spec->maxValue(i)) return {};
        stored = static_cast<decltype(stored)>(value);
        return spec->textOfValue(i, fullText, StringFormat_Void, stored);
    });
}

Name ModelServiceAssistant::getNameFromIndex(const TMemLeaf& leaf, std::uint32_t position) {
    return withParameter(leaf, Name(), [&](auto& block, auto i, auto) -> Name {
        auto* spec = block.getSpec();
        if (!spec->hasTexts(i)) return {};
        return spec->textOfIndex(i, fullText, StringFormat_Void, position);
    });
}

Name ModelServiceAssistant::getParamName(const TMemLeaf& leaf) {
    if (!leaf) return {};
    if (!isArray(leaf.node)) return leaf.node->getName() ? leaf.node->getName() : "";
    std::vector<std::string> names;
    leaf.node->getElementNames(names);
    // A negative index becomes a huge number here, so it gets the empty name, like an index past
    // the end.
    const auto place = static_cast<std::size_t>(leaf.index);
    return place < names.size() ? names[place] : "";
}

std::string ModelServiceAssistant::getParamPath(ModelPart* node) {
    std::string path;
    // Starts at an array itself, because its elements are the parameters, but at the parent of any
    // other node, which is the parameter. Names are put in front on the way up: "EQ", then "Part1
    // - EQ", then "Multi - Part1 - EQ". The node must not be null.
    for (auto* part = isArray(node) ? node : node->getParentNode(); part; part = part->getParentNode()) {
        const std::string name = getParamNodeName(part);
        if (!name.empty()) path = path.empty() ? name : name + " - " + path;
    }
    return path;
}

std::string ModelServiceAssistant::getParamNodeName(ModelPart* node) {
    return node && node->getName() ? node->getName() : "";
}

bool ModelServiceAssistant::isString(const TMemLeaf& leaf) {
    return dynamic_cast<TextLeaf*>(leaf.node);
}

std::string ModelServiceAssistant::getString(const TMemLeaf& leaf) {
    if (!isString(leaf)) return {};
    std::string text(leaf.node->getMemorySize(ModelPartIndex_All), '\0');
    leaf.node->getFromServer(text.data(), ModelPartIndex_All, leaf.node->getRoot(), false);
    // The text ends at the first zero. If there is none, find gives npos and the minimum keeps the
    // whole block.
    text.resize(std::min(text.find('\0'), text.size()));
    return text;
}

void ModelServiceAssistant::setString(const TMemLeaf& leaf, const std::string& text) {
    if (!isString(leaf)) return;
    const std::size_t size = leaf.node->getMemorySize(ModelPartIndex_All);
    // The last byte stays free for the closing zero: of ten characters, a block of 8 keeps seven.
    // The resize then fills a shorter text with zeros, so that setToServer can read the full block
    // and nothing of an older, longer text remains.
    std::string value = text.substr(0, size - 1);
    value.resize(size);
    leaf.node->setToServer(value.data(), ModelPartIndex_Void, leaf.node->getRoot(), false);
}
