/*
 * Steps through programs as one row of banks laid end to end, and writes the result into a block.
 * A step reads the bank and the number from the block, moves both as plain integers, and passes
 * them to select, which writes only if something changes. ProgramBanks supplies the order of the
 * banks and their sizes; its two spans run in parallel, so one index serves both.
 */
#include "cma/models/programselector.h"

#include <algorithm>

namespace CMA {

bool isDrumVoiceBank(BankSelect bank) {
    constexpr BankSelect drumBanks[] = {voiceBankSelTable[12], voiceBankSelTable[13], voiceBankSelTable[15]};
    return std::ranges::find(drumBanks, bank) != std::end(drumBanks);
}

ProgramBanks ProgramBanks::ofVoices(bool withMixingVoices) {
    // Leaving out the mixing voices drops the last entry, so their bank must stay at the end of
    // both tables.
    const std::size_t count = std::size(voiceBankSelTable) - (withMixingVoices ? 0 : 1);
    return {std::span(voiceBankSelTable).first(count), std::span(voiceProgramNumberSum).first(count)};
}

ProgramBanks ProgramBanks::ofPerformances() {
    return {multiBankSelTable, multiProgramNumberSum};
}

std::uint16_t ProgramBanks::indexOf(BankSelect bank) const {
    const auto found = std::ranges::find(selects, bank);
    return found == selects.end() ? NoBank : static_cast<std::uint16_t>(found - selects.begin());
}

bool ProgramBanks::contains(BankSelect bank, std::uint8_t program) const {
    // Programs count from 0: a bank of 64 has 0 to 63.
    const auto index = indexOf(bank);
    return index != NoBank && program < programSums[index];
}

std::uint16_t ProgramSelector::currentBankSelectIndx() const {
    const auto index = m_banks.indexOf({m_block.value(Msb), m_block.value(Lsb)});
    return index == ProgramBanks::NoBank ? 0 : index;
}

bool ProgramSelector::stepBank(int by, bool correctProgram) {
    // Signed, so that a step down from bank 0 gives -1 and is refused instead of wrapping round.
    const int bank = currentBankSelectIndx() + by;
    if (bank < 0 || bank >= m_banks.count()) return false;
    writeBank(static_cast<std::uint16_t>(bank));
    if (correctProgram) {
        const int last = m_banks.programSums[bank] - 1;
        // Only ProgramNumber is written. With steps from CurrentNumber, that one keeps its value:
        // at 100, a bank of 64 programs gives 63, and a following bank of 128 gives 100 again.
        const int program = std::min<int>(m_block.value(m_stepsFrom), last);
        m_block.writeAnyway(ProgramNumber, static_cast<std::uint8_t>(program));
    }
    return true;
}

bool ProgramSelector::incrementProgramNumber(std::uint16_t step, bool crossBanks,
                                             ProgramSelection* selected) {
    auto bank = currentBankSelectIndx();
    int program = m_block.value(m_stepsFrom) + step;
    // A step may cross several banks. With 128 programs in the first bank, 126 plus 10 is 136,
    // which becomes 8 in the second. Without a bank to go on to, it stops at the last program.
    while (program >= m_banks.programSums[bank]) {
        if (!crossBanks || bank + 1 == m_banks.count())
            program = m_banks.programSums[bank] - 1;
        else
            program -= m_banks.programSums[bank++];
    }
    return select(bank, program, selected);
}

bool ProgramSelector::decrementProgramNumber(std::uint16_t step, bool crossBanks,
                                             ProgramSelection* selected) {
    auto bank = currentBankSelectIndx();
    int program = m_block.value(m_stepsFrom) - step;
    // The mirror image: 3 minus 10 is -7, which becomes 121 in a preceding bank of 128. The bank
    // is lowered first, because the size of the one entered counts.
    while (program < 0) {
        if (!crossBanks || bank == 0)
            program = 0;
        else
            program += m_banks.programSums[--bank];
    }
    return select(bank, program, selected);
}

bool ProgramSelector::select(std::uint16_t bank, int program, ProgramSelection* selected) {
    const auto number = static_cast<std::uint8_t>(program);
    if (selected) *selected = {m_banks.selects[bank].msb, m_banks.selects[bank].lsb, number};
    // An unknown bank in the block counts as index 0 here too, so arriving at the first bank with
    // the same number leaves the unknown bank standing.
    if (bank == currentBankSelectIndx() && number == m_block.value(m_stepsFrom)) return false;
    writeBank(bank);
    // Writes the same number into ProgramNumber and, if m_lastWritten is CurrentNumber, into that
    // as well.
    for (std::uint16_t i = ProgramNumber; i <= m_lastWritten; ++i) m_block.writeAnyway(i, number);
    return true;
}

void ProgramSelector::writeBank(std::uint16_t bank) {
    m_block.writeAnyway(Msb, m_banks.selects[bank].msb);
    m_block.writeAnyway(Lsb, m_banks.selects[bank].lsb);
}

void ProgramSelector::correctBankSelAndProgramNum(ProgramSelection& selection) const {
    auto bank = m_banks.indexOf({selection.msb, selection.lsb});
    // Uses indexOf itself, since currentBankSelectIndx would hide an unknown bank. If the block's
    // own bank is unknown too, its bytes are kept and the program becomes 0.
    if (bank == ProgramBanks::NoBank) {
        selection.msb = m_block.value(Msb);
        selection.lsb = m_block.value(Lsb);
        bank = m_banks.indexOf({selection.msb, selection.lsb});
    }
    const int last = bank == ProgramBanks::NoBank ? 0 : m_banks.programSums[bank] - 1;
    selection.program = static_cast<std::uint8_t>(std::min<int>(selection.program, last));
}

} // namespace CMA
