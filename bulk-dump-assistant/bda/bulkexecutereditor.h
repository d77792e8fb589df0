#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"
#include "contsrv/contenttypes.h"

namespace BDA {

// The names in a block. Those of the next block, whose low byte is one higher, follow on.
struct EditorNames {
    ContSrv::_ContType type;
    std::uint32_t first; // content number
    std::uint32_t count;
    std::uint32_t length; // of the field that each stands in
    const char* label;
    const char* requestOnly;
    const char* notFound;
    const char* tooLong;
};
extern const EditorNames waveNames;
extern const EditorNames arpNames;
extern const EditorNames multiNames;

// Sends the names of stored contents, so that the instrument can show them. They are not received.
class BulkExecuterEditor : public BulkExecuter {
public:
    BulkExecuterEditor(BulkTransferState& state, const EditorNames& names)
        : BulkExecuter(state, names.count * names.length), m_names(names) {}

    std::uint32_t setBulkDumpMessage(const BulkPlace& place, std::span<const std::uint8_t> data) override;

protected:
    std::uint32_t readBlock(const BulkPlace& place, std::span<std::uint8_t> data) override;

private:
    const EditorNames& m_names;
};

} // namespace BDA
