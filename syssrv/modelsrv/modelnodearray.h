#pragma once

#include "syssrv/modelsrv/modelnode.h"

#include <memory>

namespace ModelSrv {

// A node that owns a number of equal children, made once and kept in one block. Each is constructed with this
// node as parent, without a name, and with the further arguments. N tells the number for readers of the type;
// 0 stands for one that is known at run time only.
template <typename Node, std::uint16_t N>
class SONORAK_TARNSYSSRV_EXPORT ModelNodeArray : public ModelNode {
public:
    template <typename... Arguments>
    ModelNodeArray(ModelPart* parent, const char* name, std::uint16_t elementSum, Arguments&&... arguments)
        : ModelNode(parent, name), m_elements(std::allocator<Node>().allocate(elementSum)), m_elementSum(0),
          m_capacity(elementSum) {
        m_childParts.reserve(elementSum);
        try {
            for (; m_elementSum < elementSum; ++m_elementSum)
                std::construct_at(m_elements + m_elementSum, this, nullptr, arguments...);
        } catch (...) {
            destroyElements();
            throw;
        }
    }
    ~ModelNodeArray() override { destroyElements(); }

    std::uint16_t getElementSum() override { return m_elementSum; }
    virtual Node* getElement(std::uint16_t index) { return m_elements + index; }

private:
    void destroyElements() {
        while (m_elementSum > 0) std::destroy_at(m_elements + --m_elementSum);
        std::allocator<Node>().deallocate(m_elements, m_capacity);
    }

    Node* m_elements;
    std::uint16_t m_elementSum;
    std::uint16_t m_capacity;
};

} // namespace ModelSrv
