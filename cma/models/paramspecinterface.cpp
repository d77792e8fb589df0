/*
 * Words and moves the values of described parameters. The description comes from the virtual
 * spec(i), asked anew for a question, so a derived class changes the answers by choosing another
 * table. Texts come from the table where it has them; numbers are written into one buffer per
 * thread, which the next such text overwrites.
 */
#include "cma/models/paramspecinterface.h"

#include "cma/models/modelparams.h"

#include <algorithm>
#include <array>
#include <string>

namespace CMA {

// Text beyond 23 characters is cut, since the last of the 24 bytes is for the terminating zero.
const char* keepText(std::string_view text) {
    thread_local std::array<char, 24> kept;
    const auto length = text.copy(kept.data(), kept.size() - 1);
    kept[length] = '\0';
    return kept.data();
}

template <typename T>
const char* ParamSpecInterface<T>::textOfIndex(std::uint16_t i, std::uint8_t, std::uint8_t, std::uint32_t k) {
    const auto text = spec(i).textOfIndex(k);
    return text.empty() ? keepText(std::to_string(this->valueOfIndex(i, k))) : text.data();
}

template <typename T>
const char* ParamSpecInterface<T>::textOfValue(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                                               const T& value) {
    if (!this->isValid(i)) return spec(i).texts.at(0).data();
    const auto k = this->indexOfValue(i, value);
    // An index at or past valueCount means that the table has no place for the value, so it reads
    // as its plain number.
    return k < this->valueCount(i) ? this->textOfIndex(i, length, format, k)
                                   : keepText(std::to_string(value));
}

template <typename T>
void ParamSpecInterface<T>::increment(ModelSrv::ModelPart* owner, std::uint16_t i, T& value) {
    const auto values = spec(i).values;
    if (values.empty()) return Base::increment(owner, i, value);
    // The first entry above the value, which needn't be in the list itself: with 1, 3, 7 a 4
    // becomes 7 and a 7 stays. The list must ascend.
    const auto next = std::ranges::upper_bound(values, value);
    if (next != values.end()) value = *next;
}

template <typename T>
void ParamSpecInterface<T>::decrement(ModelSrv::ModelPart* owner, std::uint16_t i, T& value) {
    const auto values = spec(i).values;
    if (values.empty()) return Base::decrement(owner, i, value);
    // The entry before the first one that isn't below the value: with 1, 3, 7 a 4 becomes 3 and a
    // 1 stays.
    const auto next = std::ranges::lower_bound(values, value);
    if (next != values.begin()) value = *std::prev(next);
}

template <typename T>
bool ParamSpecInterface<T>::correct(ModelSrv::ModelPart* owner, std::uint16_t i, T& value) {
    const auto& described = spec(i);
    // A list refuses by returning false and leaves the value alone; a range pulls it to the nearer
    // end and accepts.
    if (!described.values.empty()) return std::ranges::binary_search(described.values, value);
    value = std::clamp(value, described.minValue, described.maxValue);
    return true;
}

template <typename T>
std::uint32_t ParamSpecTableInterface<T>::currentTable() const {
    // A type past the last table falls back to 0, so the result is an index into m_tables as long
    // as there is one table.
    const std::uint32_t type = m_typeSource ? storedValue<std::uint8_t>(*m_typeSource, 0) : 0;
    return type < m_tables.size() ? type : 0;
}

// The templates' bodies are in this source alone, so another T needs a line here and its extern
// twin in the header.
template class ParamSpecInterface<std::uint8_t>;
template class ParamSpecInterface<std::uint16_t>;
template class ParamSpecInterface<std::uint32_t>;
template class ParamSpecTableInterface<std::uint8_t>;
template class ParamSpecTableInterface<std::uint16_t>;

} // namespace CMA
