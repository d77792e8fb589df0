#pragma once

#include "cma/models/modelparams.h"
#include "cma/tables/bankselect.h"

#include <span>

namespace CMA {

SONORAK_TARNCMA_EXPORT bool isDrumVoiceBank(BankSelect bank);

// The banks that a program can be selected from, and the number of programs in each.
struct SONORAK_TARNCMA_EXPORT ProgramBanks {
    static constexpr std::uint16_t NoBank = 0xFFFF;

    // Multi mode has one more voice bank, that of the mixing voices.
    static ProgramBanks ofVoices(bool withMixingVoices);
    static ProgramBanks ofPerformances();

    std::uint16_t count() const { return static_cast<std::uint16_t>(selects.size()); }
    std::uint16_t indexOf(BankSelect bank) const; // NoBank when it is none of them
    bool contains(BankSelect bank, std::uint8_t program) const;

    std::span<const BankSelect> selects;
    std::span<const std::uint8_t> programSums;
};

struct ProgramSelection {
    std::uint8_t msb;
    std::uint8_t lsb;
    std::uint8_t program;
};

// Changes the program that a block selects. Its first elements are bank select MSB and LSB and "Program
// Number"; some blocks have a "Current Number" behind them, from which they step. A bank that is none of the
// known ones counts as the first. All writes are forced, so each element is announced.
class SONORAK_TARNCMA_EXPORT ProgramSelector {
public:
    enum Element : std::uint16_t { Msb, Lsb, ProgramNumber, CurrentNumber };

    ProgramSelector(ModelParams<std::uint8_t>& block, const ProgramBanks& banks, Element stepsFrom,
                    Element lastWritten)
        : m_block(block), m_banks(banks), m_stepsFrom(stepsFrom), m_lastWritten(lastWritten) {}

    std::uint16_t currentBankSelectIndx() const;
    // One bank on. False at the last one, or the first.
    bool incrementBankSelect(bool correctProgram) { return stepBank(1, correctProgram); }
    bool decrementBankSelect(bool correctProgram) { return stepBank(-1, correctProgram); }
    // A step leads into the next bank only with `crossBanks`, and never from the last bank to the first.
    // False when that leaves all as it was. `selected` gets the selection in any case.
    bool incrementProgramNumber(std::uint16_t step, bool crossBanks, ProgramSelection* selected = nullptr);
    bool decrementProgramNumber(std::uint16_t step, bool crossBanks, ProgramSelection* selected = nullptr);
    // Makes a selection valid and writes nothing: the block's own bank stands in for an unknown one.
    void correctBankSelAndProgramNum(ProgramSelection& selection) const;

private:
    bool stepBank(int by, bool correctProgram);
    bool select(std::uint16_t bank, int program, ProgramSelection* selected);
    void writeBank(std::uint16_t bank);

    ModelParams<std::uint8_t>& m_block;
    ProgramBanks m_banks;
    Element m_stepsFrom;
    Element m_lastWritten;
};

} // namespace CMA
