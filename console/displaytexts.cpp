// How values read on the screens, where that depends on more than the parameter itself.

#include "console/invented/modulationnames.h"
#include "console/parameternames.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"

#include <algorithm>
#include <cstdlib>
#include <initializer_list>
#include <span>

namespace {

// The instrument's display has signs of its own in place of some characters. The editor's fonts have the
// signs at these characters.
constexpr struct {
    // This is compared with the characters of the models' text; one that has no entry here stays
    // as it is.
    char16_t code;
    char16_t shown;
} displaySigns[] = {
    {33, 0x00C5}, {34, 0x00C7}, {35, 0x00C9},  {36, 0x00D1},  {37, 0x00D6},  {38, 0x00DC},  {39, 0x00E1},
    {58, 0x00F6}, {59, 0x00F5}, {60, 0x00FA},  {62, 0x00FB},  {63, 0x00FC},  {64, 0x2020},  {92, 0x00BA},
    {94, 0x00E6}, {96, 0x00BF}, {123, 0x20AC}, {124, 0x2039}, {125, 0x203A}, {126, 0xFB01},
};

// Works on its own copy and exchanges a character at most once: code 34 comes out as 0x00C7. The
// signs all lie above 126, the highest code, so a second pass over the same text changes nothing.
QString withSigns(QString text) {
    for (QChar& character : text) {
        for (const auto& [code, shown] : displaySigns)
            if (character == code) {
                character = shown;
                break;
            }
    }
    return text;
}

// Controllers with a control number that the system sets, from number 3 on.
constexpr int firstController = 3;
// The place in this table counts from firstController, so the order carries meaning: the third
// entry, Ribbon, is controller 5, and the table covers 3 to 11. An entry put in the middle would
// rename all those after it.
constexpr struct {
    const char* name;
    ParameterAddress control;
} controllers[] = {
    {"FootCtrl", kSystemParam8::kFc1ControlNumber},
    {"FootSw", kSystemParam8::kFsAssign},
    {"Ribbon", kSystemParam8::kRbControlNumber},
    {"Breath", kSystemParam8::kBcControlNumber},
    {"Assign1", kSystemParam8::kAssign1ControlNumber},
    {"Assign2", kSystemParam8::kAssign2ControlNumber},
    {"FootCtrl2", kSystemParam8::kFc2ControlNumber},
    {"A.Func 1", kSystemParam8::kAssignableSwitch1Assign},
    {"A.Func 2", kSystemParam8::kAssignableSwitch2Assign},
};

// Levels of the compressors, which go down to minus infinity.
constexpr struct {
    // An effect has a type number for each kind of block: 32 as an insertion effect is 2 as a
    // master effect.
    int insertionType;
    int masterType;
    std::initializer_list<int> params;
} endlessLevels[] = {{32, 2, {6, 7}}, {34, 3, {9, 13, 17}}};

// Reads the control number from the system at the moment of the call, so the same controller reads
// differently once that setting changes. The result is null for a controller outside the table,
// and the models' text is used then.
QString controllerText(ZentraIMemAPI& memory, int controller) {
    const int place = controller - firstController;
    if (place < 0 || place >= static_cast<int>(std::size(controllers))) return {};
    const auto& [name, control] = controllers[place];
    const int number = memory.get(control);
    if (number == 0) return QString::asprintf("%s(off)", name);
    // The foot switch is padded to three digits and the others to two: number 7 gives FootSw(007)
    // but Ribbon(07).
    return QString::asprintf(control == kSystemParam8::kFsAssign ? "%s(%03d)" : "%s(%02d)", name, number);
}

// Controllers and the LFO can move 16 parameters of either insertion effect and 32 of the vocoder, which only
// normal voices have.
QString effectParameterText(ZentraIMemAPI& memory, int place, int part) {
    // Places 0 to 15 are insertion A, 16 to 31 insertion B and 32 to 63 the vocoder. Place 20, for
    // example, is block 1 and number 4, the fifth parameter of insertion B. The vocoder's places
    // give block 2 or 3, hence the test for 2 and above.
    constexpr int inInsertion = 16, inVocoder = 32;
    if (place < 0 || place >= 2 * inInsertion + inVocoder) return {};
    const int block = place / inInsertion;
    const bool isVocoder = block >= 2;
    if (isVocoder && memory.get(kVoiceCommon::kType.at(part)) != 0) return {};

    // The block number selects an address only for the insertions, where it is 0 or 1.
    const auto typeAddress =
        isVocoder ? kVoiceInsertionParam16::kTypeIndex : kVoiceInsertionBlockParam16::kTypeIndex.of(block);
    std::span<const invented::ModulationNames> types = invented::insertionModulationNames;
    if (isVocoder) types = invented::vocoderModulationNames;
    // A negative type becomes a huge unsigned number, so the one comparison below guards both ends
    // of the table.
    const auto type = static_cast<std::size_t>(memory.get(typeAddress.at(part)));
    if (type >= types.size()) return {};

    const char* prefix = isVocoder ? "Voco " : block == 0 ? "InsA " : "InsB ";
    const int number = isVocoder ? place - 2 * inInsertion : place % inInsertion;
    // The lists are searched by parameter number, not indexed, so they may have gaps. A parameter
    // without a name still gets a text: place 20 then reads "InsB --- (prm 5)", counted from 1.
    const auto named = std::ranges::find(types[type], number + kVoiceInsertionParam16::kParameter1.param,
                                         &invented::ModulationName::param);
    if (named != types[type].end()) return QString(prefix) + named->name;
    return QString::asprintf("%s--- (prm %d)", prefix, number + 1);
}

// The text of a voice's parameter that the models don't know; null where they do.
QString voiceText(ZentraIMemAPI& memory, const TMemLeaf& leaf, int param, int value, int part) {
    using namespace kVoiceCommonParam8;
    if (param >= kControllerSet1Source.param && param <= kControllerSet6Depth.param) {
        // The six sets follow each other in threes, so the remainder tells the field: an offset of
        // 7 is the destination of the third set.
        const int field = (param - kControllerSet1Source.param) % 3; // source, destination, depth
        // The value is a place in the list of those controllers that can be chosen.
        if (field == 0) return controllerText(memory, memory.assistant()->getValueFromIndex(leaf, value));
        // Destination 0 becomes place -1, which gives null and so leaves the text to the models.
        // The effect parameters start at 1 here.
        if (field == 1) return effectParameterText(memory, value - 1, part);
    }
    // The LFO's destinations have no such entry in front: value 0 is already the first parameter
    // of insertion A.
    for (const auto& destination : {kLfoBox1Destination, kLfoBox2Destination, kLfoBox3Destination})
        if (param == destination.param) return effectParameterText(memory, value, part);
    return {};
}

// Whether the models' texts of a parameter have signs of the display in them.
bool hasDisplaySigns(ZentraIMemAPI& memory, const IMemAPI::TSingleBaseAddress& at) {
    // Each address takes over the index in question, so the comparison holds for any part.
    for (const ParameterAddress& address :
         {kMultiCommonParam8::kAnalogInsertionConnectType, kArpeggioCommonParam8::kSynchroQuantizeValue,
          kArpeggioPartParam8::kQuantizeValue, kVoiceCommonParam8::kLfoPhase,
          kVoiceInsertionParam8::kConnectType})
        if (at == address.at(at.index)) return true;
    // The elements have a block each, from the first one up to where the 16 bit blocks begin, so
    // the block is tested as a range and only the parameter decides.
    if (at.block >= kVoiceElementParam8::block && at.block < kVoiceElementParam16::block)
        return at.param == kVoiceElementParam8::kCommonLfoPhaseOffset.param;

    const bool isMaster = at.block == kMultiMasterEffectParam16::block;
    const bool isInsertion = at.block == kMultiInsertionBlockParam16::block ||
                             at.block == kMultiInsertionBlockParam16::block + 1 ||
                             at.block == kVoiceInsertionBlockParam16::block ||
                             at.block == kVoiceInsertionBlockParam16::block + 1;
    if (!isMaster && !isInsertion) return false;
    // The type is read with the master effect's parameter number for the insertion blocks too,
    // which relies on it having the same number in all of them.
    const int type = memory.get({at.block, kMultiMasterEffectParam16::kTypeIndex.param, at.index});
    return std::ranges::any_of(endlessLevels, [&](const auto& levels) {
        // Type and parameter have to match together: parameter 6 counts for a master effect of
        // type 2, but not for one of type 3.
        return type == (isMaster ? levels.masterType : levels.insertionType) &&
               std::ranges::count(levels.params, at.param);
    });
}

} // namespace

// Tries the sources in order: category names, then texts made here, then those of the models,
// which are corrected afterwards. The picture is passed on only to the models, so the earlier ways
// leave it untouched.
HRESULT ZentraIMemAPI::MAPI_getDisplayStringForValue(std::int16_t index, int tableId, QString* text,
                                                     QPixmap* picture, int value, int reserved,
                                                     std::int16_t block, std::int16_t param) {
    if (!text) return E_FAIL;
    const MemAPILock lock(*this);
    const TSingleBaseAddress at{block, index, param};
    if (at == kVoiceCommonParam8::kVoiceCategory1Main.at(index)) return getMainCategoryName(value, *text);
    if (at == kVoiceCommonParam8::kVoiceCategory1Sub.at(index))
        return getSubCategoryName(get(kVoiceCommonParam8::kVoiceCategory1Main.at(index)), value, *text);

    const TMemLeaf leaf = leafFromAddress(block, param, index);
    // Stays null as long as nothing here knows the value, and null is what leads on to the models.
    QString special;
    if (at == kSystemParam16::kMasterTune && value >= 0 && value < 2048) {
        const int tenths = value - 1024;
        // The sign is written apart because the division would lose it: value 1019 is -5 tenths,
        // whose whole part is 0, and has to read -0.5. The centre, 1024, reads +0.0.
        special = QString::asprintf("%c%d.%d", tenths < 0 ? '-' : '+', std::abs(tenths) / 10,
                                    std::abs(tenths) % 10);
    } else if (at == kMultiPartVoice::kProgramNumber.at(index)) {
        special = QString::asprintf("%03d", value + 1);
    } else if (block == kVoiceCommonParam8::block) {
        special = voiceText(*this, leaf, param, value, index);
    }
    if (!special.isNull()) {
        *text = special;
        return S_OK;
    }

    // Called only for effect types, so other parameters reach the models without a check of their
    // range.
    const auto isInRange = [&] {
        return value >= MAPI_getIndParamMin(block, param, index) &&
               value <= MAPI_getIndParamMax(block, param, index);
    };
    if (isEffectType(leaf) && !isInRange()) return E_FAIL;
    const HRESULT result = ModelServiceIMemAPI::MAPI_getDisplayStringForValue(index, tableId, text, picture,
                                                                              value, reserved, block, param);
    if (result != S_OK) return result;
    if (hasDisplaySigns(*this, at)) *text = withSigns(*text);
    // The last output of a part, which leaves the choice to a drum voice, would read like the first.
    if (at == kMultiPartParam8::kOutputSelect.at(index) && value > 0 && *text == "L&R") *text = "L&R(dr)";
    return result;
}

HRESULT ZentraIMemAPI::renderVoiceCommonValue(int part, QString& text) {
    // Checked before the part becomes an index in an address.
    if (part < 0 || part >= partCount) return E_FAIL;
    const ParameterAddress name = kVoiceCommon::kName.at(part);
    return MAPI_getDisplayStringForValue(name.index, 0, &text, nullptr, 0, 0, name.block, name.param);
}
