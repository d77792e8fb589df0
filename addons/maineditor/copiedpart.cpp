/*
 * Packs a part of a multi into clipboard bytes, unpacks it again and writes it into a part of a
 * console. toMimeData and from go through the blocks in the same order, since the format has no
 * names for them. pasteInto does not compare sizes itself, so fits has to be asked before it.
 */
#include "addons/maineditor/copiedpart.h"

#include "console/parameternames.h"
#include "console/zentraimemapi.h"

#include <QDataStream>
#include <QMimeData>

namespace {

constexpr const char* mimeType = "application/x-veltrix-sonorak-part";

// Not that of QDataStream, whose lengths have the other byte order.
void writeBlock(QByteArray& bytes, const QByteArray& block) {
    const quint32 length = static_cast<quint32>(block.size());
    // The low byte goes first: a length of 300 becomes 2C 01 00 00.
    for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(length >> shift);
    bytes += block;
}

std::optional<QByteArray> takeBlock(QByteArrayView& bytes) {
    if (bytes.size() < 4) return std::nullopt;
    quint32 length = 0;
    // Starts at the last of the four bytes, the highest one, so 2C 01 00 00 gives 300 again.
    for (int i = 3; i >= 0; --i) length = length << 8 | static_cast<std::uint8_t>(bytes[i]);
    bytes = bytes.sliced(4);
    // Has to stand before the cuts below, as first and sliced require a length within the view.
    if (length > static_cast<quint64>(bytes.size())) return std::nullopt;
    const QByteArray block = bytes.first(length).toByteArray();
    bytes = bytes.sliced(length);
    return block;
}

} // namespace

CopiedPart CopiedPart::of(ZentraIMemAPI& memAPI, int part) {
    CopiedPart copied;
    memAPI.getPartData(copied.part, part);
    memAPI.getPartArpeggioData(copied.arpeggio, part);
    memAPI.getPartArpeggioFlags(copied.arpeggioFlags, part);
    memAPI.getPartVoiceData(copied.voice, part);
    copied.isVoiceEdited = memAPI.get(kEditFlag::kVoice.at(part)) != 0;
    return copied;
}

std::optional<CopiedPart> CopiedPart::from(const QMimeData* data) {
    if (!data || !data->hasFormat(mimeType)) return std::nullopt;
    const QByteArray bytes = data->data(mimeType);
    // The view owns nothing: bytes must live as long as blocks are taken from rest.
    QByteArrayView rest(bytes);
    CopiedPart copied;
    for (QByteArray* block : {&copied.part, &copied.arpeggio, &copied.arpeggioFlags, &copied.voice}) {
        auto taken = takeBlock(rest);
        if (!taken) return std::nullopt;
        *block = std::move(*taken);
    }
    // Looks at what is left behind the four blocks. If the byte is missing, the voice counts as
    // unedited; further bytes are ignored.
    copied.isVoiceEdited = !rest.isEmpty() && rest.front() == 1;
    return copied;
}

std::unique_ptr<QMimeData> CopiedPart::toMimeData() const {
    QByteArray bytes;
    for (const QByteArray& block : {part, arpeggio, arpeggioFlags, voice}) writeBlock(bytes, block);
    bytes += static_cast<char>(isVoiceEdited);
    auto data = std::make_unique<QMimeData>();
    data->setData(mimeType, bytes);
    return data;
}

// The voice block is left out of the comparison, so a part without one can still fit.
bool CopiedPart::fits(ZentraIMemAPI& memAPI, int target) const {
    const CopiedPart own = of(memAPI, target);
    return part.size() == own.part.size() && arpeggio.size() == own.arpeggio.size() &&
           arpeggioFlags.size() == own.arpeggioFlags.size();
}

void CopiedPart::pasteInto(ZentraIMemAPI& memAPI, int target) const {
    // Comes first because the voice select below reads bank and program from the target.
    memAPI.setPartData(part, target);
    memAPI.sendPartVoiceSelect(target, memAPI.get(kMultiPartVoice::kBankSelectMsb.at(target)),
                               memAPI.get(kMultiPartVoice::kBankSelectLsb.at(target)),
                               memAPI.get(kMultiPartVoice::kProgramNumber.at(target)), true, false);
    memAPI.setPartData(part, target); // the voice has brought its own portamento
    memAPI.setPartArpeggioData(arpeggio, target);
    memAPI.setPartArpeggioFlags(arpeggioFlags, target);
    // Without a voice block, the target keeps the voice that was selected above.
    if (!voice.isEmpty()) memAPI.setPartVoiceData(voice, target);
    // Writing the voice counts as an edit of it, also where it is the stored one. Another multi has other
    // voices of its own, and another document other banks.
    memAPI.set(kEditFlag::kVoice.at(target), isVoiceEdited || !memAPI.isVoiceStored(target));
    memAPI.capturePartCompareBaseline(target);
    memAPI.MAPI_flushUndoBuffers();
}
