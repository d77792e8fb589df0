#pragma once

#include <cstdint>

namespace CMA {

// The parameter that a channel's data entry is meant for: a registered one (RPN) or another (NRPN). The kind
// that got a byte last is selected, once it has both.
class RegisteredParameterManagementTool {
public:
    void setRpnMsb(std::uint8_t msb) { set(Rpn, Msb, msb); }
    void setRpnLsb(std::uint8_t lsb) { set(Rpn, Lsb, lsb); }
    void setNrpnMsb(std::uint8_t msb) { set(Nrpn, Msb, msb); }
    void setNrpnLsb(std::uint8_t lsb) { set(Nrpn, Lsb, lsb); }

    // False while no registered parameter is selected.
    bool getRpn(std::uint16_t& number) const {
        number = static_cast<std::uint16_t>((m_bytes[Rpn][Msb] & 0x7F) << 8 | (m_bytes[Rpn][Lsb] & 0x7F));
        return m_selected == Rpn;
    }

private:
    enum Kind : std::uint8_t { Rpn, Nrpn, None };
    enum Place : std::uint8_t { Msb, Lsb };
    static constexpr std::uint8_t NotReceived = 0xFF;

    void set(Kind kind, Place place, std::uint8_t byte) {
        auto& bytes = m_bytes[kind];
        bytes[place] = byte;
        m_selected = bytes[Msb] != NotReceived && bytes[Lsb] != NotReceived ? kind : None;
    }

    std::uint8_t m_bytes[2][2] = {{NotReceived, NotReceived}, {NotReceived, NotReceived}};
    Kind m_selected = None;
};

} // namespace CMA
