#pragma once

#include "base/export.h"

#include <cstdint>
#include <string>

namespace BSTD {

enum YTIME_UNIT : std::uint32_t {
    YTIME_UNIT_TIMES, // a count of occurrences
    YTIME_UNIT_USEC,
    YTIME_UNIT_MSEC,
    YTIME_UNIT_SEC,
    YTIME_UNIT_MIN,
    YTIME_UNIT_HOUR,
};

enum YTIME_ERR : std::uint32_t {
    YTIME_ERR_NONE,
    YTIME_ERR_RANGE,
};

// An amount of time and its unit. Units are never converted: operations on two different ones are
// reported and change nothing. Sums and differences stop at the ends of the range and report it.
class SONORAK_TARNBSTD_EXPORT YTime {
public:
    YTime(std::uint32_t time = 0, YTIME_UNIT unit = YTIME_UNIT_MSEC) : m_time(time), m_unit(unit) {}
    YTime(const YTime&) = default;
    YTime& operator=(const YTime&) = default;
    virtual ~YTime() = default;

    // These keep the unit.
    YTime& operator=(std::uint32_t time) { return setTime(time); }
    YTime& setTime(std::uint32_t time);
    YTime& setTime(const YTime& other) { return setTime(other.m_time); }

    std::uint32_t getTime() const { return m_time; }
    operator unsigned int() const { return m_time; }
    YTIME_UNIT getUnit() const { return m_unit; }
    std::string getString() const;

    YTIME_ERR add(std::uint32_t time);
    YTIME_ERR sub(std::uint32_t time);

    // The time from this reading of a counter to a later one, also when the counter wrapped in between.
    std::uint32_t getElapse(std::uint32_t now) const { return now - m_time; }

    YTime operator+(std::uint32_t time) const { return {sum(time), m_unit}; }
    YTime operator-(std::uint32_t time) const { return {difference(time), m_unit}; }
    YTime operator+(const YTime& other) const { return sameUnit(other) ? *this + other.m_time : *this; }
    YTime operator-(const YTime& other) const { return sameUnit(other) ? *this - other.m_time : *this; }

    bool operator<(const YTime& other) const { return sameUnit(other) && m_time < other.m_time; }
    bool operator>(const YTime& other) const { return sameUnit(other) && m_time > other.m_time; }
    bool operator==(const YTime& other) const { return m_unit == other.m_unit && m_time == other.m_time; }

    // Shows nothing in this system.
    YTIME_ERR dump() const { return YTIME_ERR_NONE; }

private:
    std::uint32_t sum(std::uint32_t time) const;
    std::uint32_t difference(std::uint32_t time) const;
    bool sameUnit(const YTime& other) const;

    std::uint32_t m_time;
    YTIME_UNIT m_unit;
};

// The milliseconds of a clock that wraps to 0 after 2^32 of them.
SONORAK_TARNBSTD_EXPORT YTime getMSecCount();

} // namespace BSTD
