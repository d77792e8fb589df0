/*
 * Maps the bytes of two bulk blocks, one common and one per controller, to the remote model's
 * texts and parameters. Each table row joins an offset and a format to an accessor, which finds
 * its target in the models of the current transfer. The layouts at the end bind each table to its
 * model and length, for the executers that the header names.
 */
#include "bulk-dump-assistant/bda/bulkexecuterremote.h"
#include "cma/models/remoteparametermodel.h"

namespace BDA {

namespace {

using List8 = CMA::ModelParams<std::uint8_t>;

constexpr const char* wrongLength = "error : wrong data length. (%s): Correct = [%02x], Data = [%02x]\n";

// clang-format off
constexpr TextLeaf templateName  = [](const BlockModels& m) -> ModelSrv::ModelPart& { return m.remote->common.templateName; };
constexpr TextLeaf vstiName      = [](const BlockModels& m) -> ModelSrv::ModelPart& { return m.remote->common.vstiName; };
constexpr Params8  common        = [](const BlockModels& m) -> List8& { return m.remote->common.param8; };
// The block's index picks the controller, so one table serves them all.
constexpr TextLeaf parameterId   = [](const BlockModels& m) -> ModelSrv::ModelPart& { return m.remote->controllers.getElement(m.index)->parameterId; };
constexpr TextLeaf parameterName = [](const BlockModels& m) -> ModelSrv::ModelPart& { return m.remote->controllers.getElement(m.index)->parameterName; };
constexpr Params8  controller    = [](const BlockModels& m) -> List8& { return m.remote->controllers.getElement(m.index)->param8; };

constexpr BlockField commonFields[] = {
    { 0, text(13), templateName},
    {13, text(12), vstiName},
    {25, Byte,     common,         0}, // Knob/Slider Out Select
    {26, Byte,     common,         1}, // Slider Remote Polarity
};

constexpr BlockField controllerFields[] = {
    { 0, text(9),  parameterId},
    { 9, text(15), parameterName},
    {24, Byte,     controller,      0}, // Control Change Number
    {25, Byte,     controller,      1}, // Parameter Display Type
};
// clang-format on

} // namespace

// The length reaches just past the last field: 13 + 12 text bytes, then bytes 25 and 26, make 27.
// The header's extern declaration gives this constant external linkage, which constexpr alone
// would not.
constexpr BlockLayout remoteCommon{"Remote Common", BlockModel_Remote, 27, commonFields, wrongLength};
constexpr BlockLayout remoteController{"Remote Controller", BlockModel_Remote, 26, controllerFields,
                                       wrongLength};
static_assert(areSound({remoteCommon, remoteController}));

} // namespace BDA
