/*
 * Implements amounts of time that stop at 0 and at the largest 32-bit value instead of wrapping.
 * sum() and difference() limit and report, while add() and sub() store their results and turn the
 * same condition into an error code.
 */
#include "base/ytime.h"

#include "base/ydebug.h"
#include "platform/environment.h"

#include <cinttypes>
#include <limits>

namespace BSTD {

namespace {

constexpr std::uint32_t longest = std::numeric_limits<std::uint32_t>::max();

// Indexed by YTIME_UNIT, so the order has to follow the enumerators.
constexpr const char* unitTexts[] = {"time(s)", "us", "ms", "sec", "min", "hour"};

void report(const char* what, const YTime* time) {
    YDebug::dumpError("[YTime] %s : adr=%" PRIXPTR "\n", what, reinterpret_cast<std::uintptr_t>(time));
}

} // namespace

YTime& YTime::setTime(std::uint32_t time) {
    m_time = time;
    return *this;
}

std::string YTime::getString() const {
    const auto digits = std::to_string(m_time);
    if (m_unit < std::size(unitTexts)) return digits + unitTexts[m_unit];
    report("Unknown unit", this);
    return digits;
}

YTIME_ERR YTime::add(std::uint32_t time) {
    // Decided before m_time changes. Subtracting from the maximum cannot overflow, as m_time +
    // time could: at 0xFFFFFFF0 there is room for 0x0F.
    const bool fits = time <= longest - m_time;
    m_time = sum(time);
    return fits ? YTIME_ERR_NONE : YTIME_ERR_RANGE;
}

YTIME_ERR YTime::sub(std::uint32_t time) {
    const bool fits = time <= m_time;
    m_time = difference(time);
    return fits ? YTIME_ERR_NONE : YTIME_ERR_RANGE;
}

std::uint32_t YTime::sum(std::uint32_t time) const {
    if (time <= longest - m_time) return m_time + time;
    report("Overflow", this);
    return longest;
}

std::uint32_t YTime::difference(std::uint32_t time) const {
    if (time <= m_time) return m_time - time;
    report("Underflow", this);
    return 0;
}

bool YTime::sameUnit(const YTime& other) const {
    if (m_unit == other.m_unit) return true;
    // Names the left operand's address. The operators then return that operand unchanged, or
    // false.
    report("Different unit", this);
    return false;
}

YTime getMSecCount() {
    return {millisecondCount(), YTIME_UNIT_MSEC};
}

} // namespace BSTD
