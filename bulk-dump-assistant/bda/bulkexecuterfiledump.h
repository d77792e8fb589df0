#pragma once

#include "bulk-dump-assistant/bda/bulkexecuter.h"
#include "contsrv/contenttypes.h"

namespace BDA {

// Stored contents as they are, with their names:
//
//   nh nl  name...  dh dl  data...      nh nl, dh dl: number of the bytes that follow
//
// Name and data travel as groups of up to 7 bytes, each behind a byte with their highest bits. Contents that
// are received wait for the end marker, which writes all of them; one without data is removed.
class SONORAK_TARNBDA_EXPORT BulkExecuterFileDump : public BulkExecuter {
public:
    explicit BulkExecuterFileDump(BulkTransferState& state) : BulkExecuter(state, 0) {}

    std::uint32_t setBulkDumpMessage(const BulkPlace& place, std::span<const std::uint8_t> data) override;
    std::uint32_t getBulkDumpMessage(const BulkPlace& place, std::vector<BulkMessage>& messages) override;

    static std::vector<std::uint8_t> encode(std::span<const std::uint8_t> bytes);
    // False for bytes that nothing is encoded as.
    static bool decode(std::span<const std::uint8_t> encoded, std::vector<std::uint8_t>& bytes);
    // False for data that isn't there whole, or that nothing is encoded as.
    static bool readContent(std::span<const std::uint8_t> dump, std::vector<std::uint8_t>& name,
                            std::vector<std::uint8_t>& data);

private:
    struct FileDumpBuffer {
        ContSrv::_ContType type;
        std::uint32_t number;
        std::vector<std::uint8_t> data;
    };
    struct Content {
        ContSrv::_ContType type;
        std::uint32_t number;
        std::vector<std::uint8_t> name;
        std::vector<std::uint8_t> data;
    };
    struct MixingVoices {
        std::uint32_t used;
        std::uint32_t capacity;
    };

    std::uint32_t endTransfer(const BulkPlace& place);
    std::uint32_t removeMixingVoices();
    std::uint32_t writeFileDumps(const std::vector<Content>& contents);
    std::uint32_t writeFileDump(const Content& content, MixingVoices& mixingVoices,
                                std::vector<std::uint32_t>& removed);
    std::uint32_t readFileDump(const BulkPlace& place, std::vector<std::uint8_t>& data);

    std::vector<FileDumpBuffer> m_buffers;
};

} // namespace BDA
