#pragma once

#include "cma/export.h"
#include "cma/models/programselector.h"

#include <array>
#include <cstdint>

namespace CMA {

// Keeps a bank select until the program number that it is meant for. Hung on the block that selects a
// program, it forgets the bank whenever that number is written, from wherever.
class SONORAK_TARNCMA_EXPORT BankSelectManagementTool : public ModelSrv::ModelUpdater<std::uint8_t> {
public:
    static constexpr std::uint8_t NotReceived = 0xFF;

    using ModelUpdater::update;
    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t element) override {
        constexpr std::uint16_t ProgramNumber = 2;
        if (element == ProgramNumber) reset();
    }

    void reset() { m_msb = m_lsb = NotReceived; }
    bool setMsb(std::uint8_t msb) {
        m_msb = msb;
        return true;
    }
    bool setLsb(std::uint8_t lsb) {
        m_lsb = lsb;
        return true;
    }
    std::uint8_t getMsb() const { return m_msb; }
    std::uint8_t getLsb() const { return m_lsb; }
    bool isReceivedMsb() const { return m_msb != NotReceived; }
    bool isReceivedLsb() const { return m_lsb != NotReceived; }

    // Gives the block the received bank, if it is one of the accepted ones, and forgets it. A byte that was
    // not received is the block's own.
    void selectBank(ModelParams<std::uint8_t>& block, const ProgramBanks& accepted) {
        const BankSelect bank{isReceivedMsb() ? m_msb : block.value(ProgramSelector::Msb),
                              isReceivedLsb() ? m_lsb : block.value(ProgramSelector::Lsb)};
        if (accepted.indexOf(bank) != ProgramBanks::NoBank) {
            block.writeAnyway(ProgramSelector::Msb, bank.msb);
            block.writeAnyway(ProgramSelector::Lsb, bank.lsb);
        }
        reset();
    }

private:
    std::uint8_t m_msb = NotReceived;
    std::uint8_t m_lsb = NotReceived;
};

// One for each place where a program is selected.
struct BankSelects {
    BankSelectManagementTool voice;
    BankSelectManagementTool performance;
    std::array<BankSelectManagementTool, 16> parts;
};

} // namespace CMA
