#pragma once

#include "bulk-dump-assistant/bda/bulkexecutercreator.h"

#include <optional>

namespace BDA {

// A block at its address. One without executer belongs to a part whose voice doesn't travel.
struct BulkBlock {
    BulkPlace place;
    BulkExecuter* executer;

    std::uint32_t setBulkDumpMessage(std::span<const std::uint8_t> data) const;
    std::uint32_t getBulkDumpMessage(std::vector<BulkMessage>& messages) const;
};

// Finds blocks by their addresses. A header that is looked up stays the current one until it is reset or
// another follows: only the blocks and the footer of its program are found then.
class BulkTable {
public:
    BulkTable(const BulkExecuterCreator& creator, CMA::JobTools* tools)
        : m_creator(creator), m_tools(tools) {}

    std::optional<BulkBlock> findBulkBlock(Address address);
    // The blocks that answer a request, in the order in which they are sent: all of a program for its header,
    // else the one. False for what can't be asked for.
    bool getBulkBlockHolderForBulkReq(Address address, std::vector<BulkBlock>& holder);
    // Those that follow a header. None do where it names no program, or a voice that doesn't travel.
    std::optional<BlockList> blocksBehind(Address header) const;
    // The blocks with which the program of the current header is sent, and its footer.
    void listProgram(std::vector<Address>& addresses) const;
    void resetHeader() { m_header.reset(); }

private:
    struct Header {
        Address address;
        std::optional<BlockList> list; // whose blocks follow
    };

    const BlockKind* findKind(Address address) const;
    std::optional<BulkBlock> findBulkDumpHeader(Address address);
    std::optional<BulkBlock> findBulkDumpFooter(Address address);
    bool addProgram(std::vector<BulkBlock>& holder) const;
    template <typename Operation>
    void forEachOfProgram(Operation operation) const;

    const BulkExecuterCreator& m_creator;
    CMA::JobTools* m_tools;
    std::optional<Header> m_header;
};

} // namespace BDA
