/*
 * Keeps the tone generator's insertion effects in step with how a voice connects them. A change of
 * the connection is handled by the base first; then the effects that the new type uses are sent
 * again. Commands are drawn up only for a part that an insertion unit serves.
 */
#include "cma/updaters/insertionupdaters.h"

namespace CMA {

void resendEffect(EffectNodelParams& block, bool toAll) {
    block.resendAll(toAll);
    block.sendInitialize(block.getRoot());
}

void EffectInsertionParam8ConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                                 std::uint16_t index) {
    VoiceUpdater::update(part, value, index);
    // While a bulk for the tone generator is under way, the effects aren't sent again from here.
    if (!isTgiBulkExecut()) updateToConnectType(part, value);
}

// The tone generator gets the effects that are in use now; the instrument knows them all.
void EffectInsertionParam8ConvertUpdater::updateToConnectType(ModelSrv::ModelPart* part, std::uint8_t type) {
    const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
    auto& insertion = voiceOf(part).insertion;
    if (type == ConnectType_Vocoder) {
        resendEffect(insertion.param16);
    } else if (type < ConnectType_Vocoder) {
        // Types below the vocoder, 0 to 2, resend every insertion block; the vocoder resends its
        // own block alone, and a value above 3 resends nothing.
        for (std::uint16_t i = 0; i < insertion.blocks.getElementSum(); ++i)
            resendEffect(insertion.blocks.getElement(i)->param16);
    }
}

bool EffectInsertionParam8ConvertUpdater::drawUpTgIParameterCode(ModelSrv::ModelPart* part,
                                                                 const std::uint8_t& value, std::uint16_t) {
    const auto& units = *m_assistant->getInsertionUnitTool();
    std::uint8_t unit;
    // The unit has no value until the search succeeds, so it may be read only after this check.
    // False means there is no command for this part.
    if (!units.findUnitOfPart(tgCommandOption(part), unit)) return false;
    m_tgBuffer->addParameInterface({0, units.tgiUnitCode(unit)}, std::uint32_t{value});
    return true;
}

} // namespace CMA
