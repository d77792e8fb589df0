#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"

#include <string>

namespace BDA {

struct EditorNames {
    std::uint32_t count;
    std::uint32_t length; // of the field that each stands in
    const char* label;
    // The name of the content in this field of a block; the blocks are numbered by their low bytes.
    std::uint32_t (*getName)(CMA::JobTools& tools, std::uint8_t block, std::uint32_t field,
                             std::string& name);
    const char* requestOnly;
    const char* notFound;
    const char* tooLong;
};
extern const EditorNames waveNames;
extern const EditorNames arpNames;
extern const EditorNames multiNames;

// Sends the names of stored contents, so that the instrument can show them. They are not received.
class BulkExecuterEditorBase : public BulkExecuter {
public:
    BulkExecuterEditorBase(BulkTransferState& state, const EditorNames& names)
        : BulkExecuter(state, names.count * names.length), m_names(names) {}

    std::uint32_t setBulkDumpMessage(std::span<const std::uint8_t> data) override;

protected:
    std::uint32_t readBlock(std::span<std::uint8_t> data) override;

private:
    const EditorNames& m_names;
};

using BulkExecuterEditorWaveName = BulkExecuterOf<waveNames, BulkExecuterEditorBase>;
using BulkExecuterEditorArpName = BulkExecuterOf<arpNames, BulkExecuterEditorBase>;
using BulkExecuterEditorMultiName = BulkExecuterOf<multiNames, BulkExecuterEditorBase>;

} // namespace BDA
