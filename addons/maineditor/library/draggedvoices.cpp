/*
 * Turns stored voices into bytes for clipboard or drag and back. add() collects voices from the
 * memory, bytes() writes them and from() reads them, checking each voice against the memory and
 * giving nothing at the first misfit. Both directions must keep the same order and widths of
 * fields.
 */
#include "addons/maineditor/library/draggedvoices.h"

#include "console/zentraimemapi.h"

#include <QDataStream>
#include <QIODevice>
#include <QMimeData>

namespace {

// The head of 16 bytes and one voice of 16, with neither name nor data.
constexpr int smallest = 32;

} // namespace

std::optional<DraggedVoices> DraggedVoices::from(const QMimeData& data, ZentraIMemAPI& memAPI) {
    const QByteArray bytes = data.data(format);
    if (bytes.size() < smallest) return std::nullopt;
    QDataStream stream(bytes);
    stream.setByteOrder(QDataStream::LittleEndian);
    const auto take = [&](std::uint32_t length) {
        // A length beyond the rest is refused before anything is read. The device doesn't tell the
        // stream of a short read, so the status is set here.
        if (length > stream.device()->bytesAvailable()) {
            stream.setStatus(QDataStream::ReadPastEnd);
            return QByteArray();
        }
        return stream.device()->read(length);
    };

    DraggedVoices dragged;
    std::uint8_t isBank, isMixed;
    std::uint16_t unused;
    std::uint32_t isDrum, count;
    stream >> dragged.window >> isBank >> isMixed >> unused >> isDrum >> count;
    dragged.isBank = isBank;
    dragged.isMixed = isMixed;
    dragged.isDrum = isDrum;
    for (std::uint32_t i = 0; i < count; ++i) {
        std::int32_t bank, program;
        std::uint32_t nameLength, dataLength;
        stream >> bank >> program >> nameLength >> dataLength;
        const QByteArray name = take(nameLength), voice = take(dataLength);
        QString bankName;
        // The status comes first, so the values are judged only if they were really read. It also
        // ends the loop when count promises more voices than there are.
        const bool fits = stream.status() == QDataStream::Ok && memAPI.getBankName(bank, bankName) == S_OK &&
                          memAPI.isDrumBank(bank) == dragged.isDrum && program >= 0 && program < 128 &&
                          (name.isEmpty() || name.endsWith('\0')) &&
                          (voice.isEmpty() || memAPI.isVoice(voice, dragged.isDrum));
        if (!fits) return std::nullopt;
        // Length 0 gives a null name, a single zero byte an empty one.
        const QString text = name.isEmpty() ? QString() : QString::fromLatin1(name.constData());
        dragged.voices.append({bank, program, text, voice});
    }
    // Bytes left over after the last voice are a misfit, too.
    if (dragged.voices.isEmpty() || !stream.atEnd()) return std::nullopt;
    return dragged;
}

QByteArray DraggedVoices::bytes() const {
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    stream << window << std::uint8_t(isBank) << std::uint8_t(isMixed) << std::uint16_t(0)
           << std::uint32_t(isDrum) << std::uint32_t(voices.size());
    for (const Voice& voice : voices) {
        // The zero counts in the length: "Pad" is written with length 4.
        const QByteArray name = voice.name.toLatin1() + '\0';
        stream << std::int32_t(voice.bank) << std::int32_t(voice.program) << std::uint32_t(name.size())
               << std::uint32_t(voice.data.size());
        // Raw, because the lengths are already written and << would add one of its own.
        stream.writeRawData(name.data(), int(name.size()));
        stream.writeRawData(voice.data.data(), int(voice.data.size()));
    }
    return bytes;
}

void DraggedVoices::add(ZentraIMemAPI& memAPI, int bank, int program) {
    Voice voice{bank, program, {}, {}};
    if (memAPI.getVoiceName(bank, program, voice.name) != S_OK ||
        memAPI.getContentData(voice.data, bank, program) != S_OK)
        return;
    // The first voice decides for all, and from() refuses a mixture, so callers must not add drum
    // voices to others. Comparing each bank with the first is enough to notice several.
    if (voices.isEmpty()) isDrum = memAPI.isDrumBank(bank);
    isMixed |= !voices.isEmpty() && voices.front().bank != bank;
    voices.append(voice);
}
