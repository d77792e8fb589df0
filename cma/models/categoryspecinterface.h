/*
 * Makes the range of the sub-category depend on the category that is stored in the same block, and
 * leaves the other parameters to Base. The limit is looked up anew on each call, so a category has
 * to be written before its sub-category.
 */
#pragma once

#include "cma/models/modelparams.h"
#include "cma/models/paramspecinterface.h"

#include <algorithm>

namespace CMA {

// The first two parameters of voices and performances are a category and its sub-category, which has another
// range in each.
template <typename Base>
class SONORAK_TARNCMA_EXPORT CategorySpecInterface : public Base {
    static constexpr std::uint16_t MainCategory = 0;
    static constexpr std::uint16_t SubCategory = 1;

public:
    template <typename Table>
    CategorySpecInterface(const Table& table, std::span<const std::uint8_t> subCategoryMaximum)
        : Base(table), m_subCategoryMaximum(subCategoryMaximum) {}

    void attachLeaves(ModelSrv::ModelParameters<std::uint8_t>* leaves) override { m_leaves = leaves; }
    std::uint32_t valueCount(std::uint16_t i) override {
        return i == SubCategory ? maxValue(i) + 1u : Base::valueCount(i);
    }
    std::uint8_t maxValue(std::uint16_t i) override {
        if (i != SubCategory) return Base::maxValue(i);
        // Without attached leaves, category 0 decides. A category beyond the table leaves 0 as the
        // only sub-category.
        const std::size_t category = m_leaves ? storedValue<std::uint8_t>(*m_leaves, MainCategory) : 0;
        return category < m_subCategoryMaximum.size() ? m_subCategoryMaximum[category] : 0;
    }

    bool correct(ModelSrv::ModelPart* owner, std::uint16_t i, std::uint8_t& value) override {
        if (i != SubCategory) return Base::correct(owner, i, value);
        // Too large a value is lowered, not refused: with a maximum of 5, a 9 becomes 5 and
        // valueCount is 6.
        value = std::min(value, maxValue(i));
        return true;
    }

private:
    // Only a view, so the table has to outlive this object.
    std::span<const std::uint8_t> m_subCategoryMaximum;
    ModelSrv::ModelParameters<std::uint8_t>* m_leaves = nullptr;
};

} // namespace CMA
