/*
 * Moves one block of bulk data between its bytes and the models, guided by the rows of a
 * CMA::ParameterBlock. Receiving goes through setBulkDumpMessage, which checks the length,
 * prepares the models and hands the bytes to moveToModels; sending goes through readBlock. Both
 * walk the rows with forEachList, which finds the list behind each run of rows and lets the
 * overloads of moveTo and moveFrom treat numbers and text differently. Which models are used
 * depends on the shared transfer state, so the edit buffer flag and part number must be set before
 * either direction runs.
 */
#include "bulk-dump-assistant/bda/bulkexecuterparameters.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/parameterlists.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace BDA {

namespace {

using CMA::BlockField;
using CMA::BlockFields;
using CMA::ParameterList;
using CMA::Program;

// A text field has to be shorter than this, so that the zeroed buffers below still end in a zero.
constexpr std::size_t LongestText = 32;
// Bounds the local copy in setBulkDumpMessage: a block with a part's voice must not be longer.
constexpr std::size_t LongestBlock = 127;

std::uint16_t partSumOf(Program program) {
    return program == Program::Performance ? CMA::MultiParameterModel::PerformancePartSum
                                           : CMA::instrumentModelSpec.multi.partSum;
}

// One row can cover several consecutive parameters. With a count of 3 and a width of 2, the values
// at bytes 0, 2 and 4 go to parameter, parameter + 1 and parameter + 2.
template <typename T>
void moveTo(CMA::ModelParams<T>* list, ModelSrv::ModelRoot* root, const BlockField& field,
            std::span<const std::uint8_t> bytes) {
    const auto width = field.encoding.bytes;
    for (std::uint16_t i = 0; i < field.count; ++i) {
        const auto value = static_cast<T>(field.encoding.valueIn(bytes.subspan(i * width, width)));
        list->setToServer(&value, field.parameter + i, root, true);
    }
}
// The text ends at the first zero byte, or at the end of the field if it has none.
void moveTo(CMA::TextLeaf* leaf, ModelSrv::ModelRoot* root, const BlockField&,
            std::span<const std::uint8_t> bytes) {
    char text[LongestText] = {};
    std::copy(bytes.begin(), std::ranges::find(bytes, 0), text);
    leaf->setToServer(text, ModelSrv::ModelPartIndex_All, root, true);
}

template <typename T>
void moveFrom(CMA::ModelParams<T>* list, const BlockField& field, std::span<std::uint8_t> bytes) {
    const auto width = field.encoding.bytes;
    for (std::uint16_t i = 0; i < field.count; ++i)
        field.encoding.put(list->value(field.parameter + i), bytes.subspan(i * width, width));
}
void moveFrom(CMA::TextLeaf* leaf, const BlockField&, std::span<std::uint8_t> bytes) {
    char text[LongestText] = {};
    leaf->getFromServer(text, ModelSrv::ModelPartIndex_All, leaf->getRoot(), false);
    // Copies no more than the field holds and no terminator; bytes behind a shorter text stay as
    // the caller left them.
    std::copy_n(text, strnlen(text, bytes.size()), bytes.begin());
}

const char* wrongLengthOf(Program program) {
    if (program == Program::Master) return "error : invalid length. (%s): correct = [%02x], data = [%02x]\n";
    if (program == Program::Remote)
        return "error : wrong data length. (%s): Correct = [%02x], Data = [%02x]\n";
    return WrongLength;
}

} // namespace

BulkExecuterParameters::BulkExecuterParameters(BulkTransferState& state, const CMA::ParameterBlock& block)
    : BulkExecuter(state, block.size), m_block(block) {
    // Notes which lists the rows name, since some of them need extra steps around the writing.
    for (const auto& field : block.fields) m_lists.set(static_cast<std::size_t>(field.list));
}

// The system has no scratch models.
CMA::CoreModel& BulkExecuterParameters::models() const {
    if (m_state.editBufferFlag || m_block.program == Program::System)
        return *m_state.jobTools->getCoreModel();
    return *m_state.scratchModel;
}

// Most rows are about the same list as the one before: it is looked up once for all of them.
template <typename Operation>
void BulkExecuterParameters::forEachList(std::uint8_t index, Operation operation) const {
    // Only voice blocks take their part from the transfer state; for others it is 0 and the index
    // alone selects.
    const auto part = isVoice(m_block.program) ? m_state.partNumber : std::uint8_t{0};
    for (auto first = m_block.fields.begin(); first != m_block.fields.end();) {
        // Only neighbouring rows form a run: rows of lists A, A, B, A give three runs and look A
        // up twice.
        const auto last = std::find_if(first, m_block.fields.end(),
                                       [&](const BlockField& each) { return each.list != first->list; });
        const auto leaf = CMA::findList(first->list, models(), part, index);
        std::visit([&](auto list) { operation(list, BlockFields(first, last)); }, leaf);
        first = last;
    }
}

void BulkExecuterParameters::moveToModels(std::uint8_t index, std::span<const std::uint8_t> data) const {
    const auto bytesOf = [&](const BlockField& row) { return data.subspan(row.byte, row.size()); };
    forEachList(index, [&](auto list, BlockFields rows) {
        if constexpr (std::is_same_v<decltype(list), CMA::InsertionSwitches>) {
            // The switches are written from the first row of the run alone, one value serving both
            // the parts and the audio input.
            const auto switches = rows.front().encoding.valueIn(bytesOf(rows.front()));
            list.setParts(switches, partSumOf(m_block.program));
            list.setAudioInput(switches);
        } else {
            auto* root = list->getRoot();
            for (const auto& row : rows)
                if (row.travels != CMA::Travels::InChanges) moveTo(list, root, row, bytesOf(row));
        }
    });
}

// Fills only the bytes that rows cover, so the caller decides what the gaps contain. Rows that
// travel only in changes are left out, as they are when receiving.
std::uint32_t BulkExecuterParameters::readBlock(const BulkPlace& place, std::span<std::uint8_t> data) {
    forEachList(place.index, [&](auto list, BlockFields rows) {
        for (const auto& row : rows) {
            const auto bytes = data.subspan(row.byte, row.size());
            if constexpr (std::is_same_v<decltype(list), CMA::InsertionSwitches>)
                row.encoding.put(list.get(partSumOf(m_block.program)), bytes);
            else if (row.travels != CMA::Travels::InChanges)
                moveFrom(list, row, bytes);
        }
    });
    return done();
}

// The break points of an element's scaling curves agree only when all of them are written, and the shape that
// an equaliser had before must not change its frequency.
void BulkExecuterParameters::enableCorrection(std::uint8_t index, bool enable) const {
    if (contains(ParameterList::SystemMasterEq))
        models().getSystemModel()->masterEq.param8.changeCorrectType(enable);
    if (m_block.program == Program::NormalVoice && contains(ParameterList::VoiceElement))
        models()
            .getVoiceModel(m_state.partNumber)
            ->elements.getElement(index)
            ->param8.changeCorrectType(enable);
}

std::uint32_t BulkExecuterParameters::setBulkDumpMessage(const BulkPlace& place,
                                                         std::span<const std::uint8_t> data) {
    // Comes before any change to the models: a refused block leaves them untouched, and the rows
    // can then take their bytes without checking again.
    if (data.size() != m_block.size)
        return refuseLength(data.size(), m_block.label, wrongLengthOf(m_block.program));
    std::array<std::uint8_t, LongestBlock> corrected;
    // Only so many insertion effects can be on at once: those of before must not take the room.
    if (contains(ParameterList::InsertionSwitches)) models().getMultiModel()->insertionSwitchAllOff();
    // A part keeps its bank where it would get one that doesn't exist.
    if (contains(ParameterList::PartVoice)) {
        constexpr bool WithMixingVoices = true;
        constexpr std::size_t BankSelect = 1;
        std::ranges::copy(data, corrected.begin());
        // Bank MSB, bank LSB and program number lie in bytes 1 to 3 of the block.
        auto* program = &corrected[BankSelect];
        CMA::ProgramSelection selection{program[0], program[1], program[2]};
        models()
            .getMultiModel()
            ->parts.getElement(place.index)
            ->programs(WithMixingVoices)
            .correctBankSelAndProgramNum(selection);
        program[0] = selection.msb;
        program[1] = selection.lsb;
        program[2] = selection.program;
        // From here on the corrected copy, which has the same length, is written instead of the
        // received bytes.
        data = std::span(corrected).first(data.size());
    }
    // Correction stays off until the last row is written, so that no value is adjusted against
    // neighbours that are still old.
    enableCorrection(place.index, false);
    moveToModels(place.index, data);
    enableCorrection(place.index, true);
    return done();
}

} // namespace BDA
