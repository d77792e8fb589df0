// Stands in for the panel of an effect: plain windows, one for each block that can have the effect, with a
// number for each of its parameters.

#include "addons/addon.h"
#include "widgets/ctextslider.h"

namespace {

#ifdef COMPRESSOR
constexpr const char* blocks[] = {"FCkVoiceInsertionBlockParam16", "FDkMultiInsertionBlockParam16",
                                  "00kMultiMasterEffectParam16"};
constexpr GUID id{0x571AC43B, 0xF1E4, 0x483F, {0xB5, 0x16, 0x3D, 0xBB, 0x61, 0x9A, 0x46, 0x7F}};
#else // an auto wah
constexpr const char* blocks[] = {"FCkVoiceInsertionBlockParam16", "FDkMultiInsertionBlockParam16"};
constexpr GUID id{0x92CFD0B7, 0x155C, 0x4524, {0x8E, 0xBC, 0x03, 0x84, 0xBC, 0xA4, 0x41, 0xA8}};
#endif

template <int instance>
QWidget* open(AddOn&, HRESULT&) {
    auto* window = new QWidget;
    window->setObjectName("PlainEffect");
    window->resize(300, 120);
    for (int i = 0; i < 16; ++i) {
        auto* value = new CTextSlider(window);
        value->setObjectName(QString("parameter%1").arg(i + 1));
        value->setGeometry(10 + i % 4 * 70, 10 + i / 4 * 25, 60, 10);
        value->setForegroundColor(Qt::white);
        value->setNamedAddress(QString("%1/kParameter%2").arg(blocks[instance - 1]).arg(i + 1));
    }
    return window;
}

constexpr Feature features[] = {
    {open<1>},
    {open<2>},
#ifdef COMPRESSOR
    {open<3>},
#endif
};

constexpr AddOnTable table{"plainEffect", "Effect", id, features};

} // namespace

SONORAK_ADDON(AddOn(table))
