/*
 * Maps addresses to blocks and lists the blocks of a whole program in sending order. Looking up a
 * header stores it with the list of blocks that belong to it; later lookups of program blocks and
 * footers are checked against that state, so the header must come first. For the voice of a part,
 * the list follows from the bank that the part has selected at that moment.
 */
#include "bulk-dump-assistant/bda/bulktable.h"
#include "base/ydebug.h"
#include "bulk-dump-assistant/bda/bulkexecutercontrol.h"
#include "bulk-dump-assistant/bda/utilities.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/multiparametermodel.h"

#include <algorithm>

namespace BDA {

namespace {

constexpr CMA::BankSelect sampleVoices{0x3F, 0x32}; // they don't travel

CMA::BankSelect voiceBankOf(CMA::JobTools& tools, std::uint8_t part) {
    auto& voice = tools.getMultiModel()->parts.getElement(part)->voice;
    return {voice.value(CMA::ProgramSelector::Msb), voice.value(CMA::ProgramSelector::Lsb)};
}

// Drum banks are sorted out first; another bank counts as a normal voice only if the table of
// voice banks, mixing voices included, knows it. An unknown bank gives no list.
std::optional<BlockList> listOfVoices(CMA::BankSelect bank) {
    constexpr bool WithMixingVoices = true;
    if (CMA::isDrumVoiceBank(bank)) return BlockList::DrumVoice;
    const auto known = CMA::ProgramBanks::ofVoices(WithMixingVoices).indexOf(bank);
    return known == CMA::ProgramBanks::NoBank ? std::nullopt : std::optional(BlockList::NormalVoice);
}

void reportMismatch(Address address) {
    dumpErrorPlace();
    BSTD::YDebug::dumpError("error : this footer don't much header! [hi=%02x, mid=%02x, lo=%02x]\n",
                            address.high, address.mid, address.low);
}

} // namespace

// A block without executer refuses data, while a request for it is simply left unanswered.
std::uint32_t BulkBlock::setBulkDumpMessage(std::span<const std::uint8_t> data) const {
    if (!executer) return BDAErr_Error;
    return executer->setBulkDumpMessage(place, data);
}

// Needs an executer. BulkTable puts no block into a request's holder before checking the one it
// looked up.
std::uint32_t BulkBlock::getBulkDumpMessage(std::vector<BulkMessage>& messages) const {
    return executer->getBulkDumpMessage(place, messages);
}

const BlockKind* BulkTable::findKind(Address address) const {
    const auto kinds = m_creator.kinds();
    const auto kind = std::ranges::find_if(kinds, [&](const auto& each) { return each.contains(address); });
    return kind == kinds.end() ? nullptr : &*kind;
}

std::optional<BulkBlock> BulkTable::findBulkBlock(Address address) {
    if (address.high == Address_Header) return findBulkDumpHeader(address);
    if (address.high == Address_Footer) return findBulkDumpFooter(address);
    const auto* kind = findKind(address);
    if (!kind) return std::nullopt;
    // A block of a program counts only while a header with the same list is current; a header
    // without a list matches none. The mismatch is reported here for normal and drum voices alone,
    // the other lists just aren't found.
    if (kind->isOfProgram() && (!m_header || m_header->list != kind->list)) {
        if (kind->list == BlockList::NormalVoice || kind->list == BlockList::DrumVoice)
            reportMismatch(address);
        return std::nullopt;
    }
    // The index is the distance from the first mid of the kind: if that is 0x40, an address with
    // mid 0x42 gets index 2.
    return BulkBlock{{address, static_cast<std::uint8_t>(address.mid - kind->first.mid)}, kind->executer};
}

std::optional<BlockList> BulkTable::blocksBehind(Address header) const {
    const auto* program = findProgram(header);
    if (!program) return std::nullopt;
    const auto list = blocksOf(*program, header.mid);
    // For the voice of a part the low byte of the header is the part number, and its bank decides
    // between normal and drum blocks.
    return list == BlockList::PartVoice ? listOfVoices(voiceBankOf(*m_tools, header.low))
                                        : std::optional(list);
}

std::optional<BulkBlock> BulkTable::findBulkDumpHeader(Address address) {
    if (!findProgram(address)) return std::nullopt;
    const bool isOfPart = address.mid == CMA::Target_PartVoice;
    // This return comes before m_header is set, so such a part doesn't become the current header.
    if (isOfPart && voiceBankOf(*m_tools, address.low) == sampleVoices) return BulkBlock{{address}, nullptr};
    m_header = {address, blocksBehind(address)};
    return BulkBlock{{address}, m_creator.getHeader()};
}

std::optional<BulkBlock> BulkTable::findBulkDumpFooter(Address address) {
    const auto isOfHeader = [&] {
        // The footer must repeat mid and low of the header. The bank of a part is read again,
        // because a change from a normal to a drum voice in between would make the blocks received
        // so far the wrong ones.
        return m_header && m_header->address == Address{Address_Header, address.mid, address.low} &&
               (address.mid != CMA::Target_PartVoice ||
                m_header->list == listOfVoices(voiceBankOf(*m_tools, address.low)));
    };
    if (!isOfHeader()) {
        reportMismatch(address);
        return std::nullopt;
    }
    return BulkBlock{{address}, m_creator.getFooter()};
}

bool BulkTable::getBulkBlockHolderForBulkReq(Address address, std::vector<BulkBlock>& holder) {
    holder.clear();
    // Looking up a header also makes it the current one, and addProgram relies on that.
    const auto block = findBulkBlock(address);
    if (!block) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("error : not found bulk block ! [ %02x %02x %02x ]\n", address.high,
                                address.mid, address.low);
        return false;
    }
    // Success with an empty holder: there is nothing to send, but the address was valid.
    if (!block->executer) return true;
    holder.push_back(*block);
    if (address.high == Address_Header) return addProgram(holder);
    const auto* kind = findKind(address);
    // Blocks of a program can't be asked for one by one, even while their header is current. A
    // footer has no such way either.
    if (kind && !kind->isOfProgram()) return true;
    dumpErrorPlace();
    BSTD::YDebug::dumpError("error : invalid bulk req address ! [ %02x %02x %02x ]\n", address.high,
                            address.mid, address.low);
    return false;
}

void BulkTable::listProgram(std::vector<Address>& addresses) const {
    addresses.clear();
    if (m_header && m_header->list)
        forEachOfProgram([&](const BulkBlock& block) { addresses.push_back(block.place.address); });
}

bool BulkTable::addProgram(std::vector<BulkBlock>& holder) const {
    if (!m_header->list) {
        dumpErrorPlace();
        BSTD::YDebug::dumpError("error : invalid bank Type !\n");
        return false;
    }
    forEachOfProgram([&](const BulkBlock& block) { holder.push_back(block); });
    return true;
}

// Needs a current header. The order is that of the creator's kinds, with the footer last; the
// header itself is left to the caller.
template <typename Operation>
void BulkTable::forEachOfProgram(Operation operation) const {
    const auto tell = [&](const BlockKind& kind, std::uint8_t index) {
        const auto mid = static_cast<std::uint8_t>(kind.first.mid + index);
        operation(BulkBlock{{{kind.first.high, mid, kind.first.low}, index}, kind.executer});
    };
    const auto kinds = m_creator.kinds();
    for (std::size_t i = 0; i < kinds.size(); ++i) {
        // A kind marked as alternate was already told together with the kind before it.
        if (kinds[i].list != m_header->list || kinds[i].alternates) continue;
        // Two kinds that alternate are interleaved by index: first 0, second 0, first 1, second 1
        // and so on. The second thus runs over the mids of the first.
        const bool alternate = i + 1 < kinds.size() && kinds[i + 1].alternates;
        for (std::uint8_t index = 0; index < kinds[i].mids; ++index) {
            tell(kinds[i], index);
            if (alternate) tell(kinds[i + 1], index);
        }
    }
    const auto header = m_header->address;
    // Mid and low are taken from the header, which is what findBulkDumpFooter compares.
    operation(BulkBlock{{{Address_Footer, header.mid, header.low}}, m_creator.getFooter()});
}

} // namespace BDA
