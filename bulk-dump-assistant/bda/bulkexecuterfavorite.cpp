/*
 * Moves the favourite flags of a bank between a block and the content store, where byte n belongs
 * to the n-th voice of the bank. Both directions find the bank's first voice from the middle byte
 * of the address. Received flags are set one after another without writing the catalogue, which is
 * then written together with the last flag that was changed.
 */
#include "bulk-dump-assistant/bda/bulkexecuterfavorite.h"
#include "base/ydebug.h"
#include "bulk-dump-assistant/bda/bulkexecutercontrol.h"
#include "contsrv/results.h"
#include "contsrv/work.h"

#include <optional>

namespace BDA {

using ContSrv::ContType_Voice;

std::uint32_t BulkExecuterFavorite::setBulkDumpMessage(const BulkPlace& place,
                                                       std::span<const std::uint8_t> data) {
    constexpr const char* wrongLength =
        "error : invalid length. ( %s ): Correct = [0x%02x], Data = [0x%02x]\n";
    // The length equals the number of voices, so after this check the loop can't run past the
    // bank's voices.
    if (data.size() != getDataSize()) return refuseLength(data.size(), "Favorite", wrongLength);
    const auto first = voiceContentNumber(place.address.mid, 0);
    // With rewrite, the catalogue is written as well.
    const auto setFlag = [&](std::uint32_t voice, bool rewrite) {
        const auto flag = static_cast<ContSrv::_ContFavoriteFlag>(data[voice]);
        return m_state.work->setContentFavoriteFlag(ContType_Voice, first + voice, flag, rewrite);
    };
    std::uint32_t result = BDAInfo_EditorDone;
    std::optional<std::uint32_t> lastSet; // voices that aren't stored have no flag
    for (std::uint32_t voice = 0; voice < data.size(); ++voice) {
        const auto set = setFlag(voice, false);
        // Remembers a voice whose flag was really set. That flag is set again after the loop to
        // get the catalogue written; if no flag was set, there is no write.
        if (set == ContSrv::ContRes_Success) lastSet = voice;
        if (set == ContSrv::ContRes_Success || set == ContSrv::ContRes_DoNothing) continue;
        dumpErrorPlace();
        BSTD::YDebug::dumpError("error : contWork->setContentFavoriteFlag() ! [ ContSrvResult = %d, "
                                "contType = %d, contNum = 0x%x ]\n",
                                set, ContType_Voice, first + voice);
        result = BDAErr_Error;
        // Stops at the first failure, but the flags set before it stay and still reach the
        // catalogue.
        break;
    }
    // The catalogue is written once for all of them.
    if (lastSet) setFlag(*lastSet, true);
    return result;
}

// A voice without content doesn't stop the block, whereas another failure discards it, even if it
// comes at the last voice.
std::uint32_t BulkExecuterFavorite::readBlock(const BulkPlace& place, std::span<std::uint8_t> data) {
    const auto first = voiceContentNumber(place.address.mid, 0);
    for (std::uint32_t i = 0; i < data.size(); ++i) {
        ContSrv::_ContentInfo info;
        const auto result = m_state.work->getContentInformation(ContType_Voice, first + i, info);
        if (result != ContSrv::ContRes_Success && result != ContSrv::ContRes_EmptyContent) {
            dumpErrorPlace();
            BSTD::YDebug::dumpError("error : contWork->getContentInformation() ! [ ContSrvResult = %d, "
                                    "contType = %d, contNum = 0x%x ]\n",
                                    result, ContType_Voice, first + i);
            return BDAErr_Error;
        }
        data[i] = info.favoriteFlag;
    }
    return BDAInfo_EditorDone;
}

} // namespace BDA
