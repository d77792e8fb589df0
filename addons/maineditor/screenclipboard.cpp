/*
 * Carries settings from screen to screen through the clipboard. collect walks the tree of objects
 * below a screen and files the parameters of bound controls under their named addresses;
 * toMimeData packs them, from unpacks them, and apply walks another tree and writes what it finds
 * under the same names. The binding of the receiving control thus decides where a value lands.
 * collect adds to the values that are there and leaves voiceMode and drumVoice alone.
 */
#include "addons/maineditor/screenclipboard.h"

#include "console/zentraimemapi.h"
#include "host/memapi/tmemproxy.h"
#include "widgets/cgraphedit.h"

#include <QDataStream>
#include <QMimeData>

namespace {

constexpr qint32 numberType = 2, textType = 10;

// "AB" takes six bytes: 2, 0, 0, 0, 65, 66. The low byte leads only because toMimeData has set the
// stream so. Characters outside Latin-1 don't survive.
void writeText(QDataStream& stream, const QString& text) {
    const QByteArray bytes = text.toLatin1();
    stream << static_cast<qint32>(bytes.size());
    stream.writeRawData(bytes.constData(), static_cast<int>(bytes.size()));
}

// The length is checked before memory is taken for it: 1000 with 20 bytes left gives nothing. If
// the stream ends within the length, the text comes out empty, and the caller has to look at the
// status.
std::optional<QString> readText(QDataStream& stream) {
    qint32 length = 0;
    stream >> length;
    if (length < 0 || length > stream.device()->bytesAvailable()) return std::nullopt;
    QByteArray bytes(length, '\0');
    stream.readRawData(bytes.data(), length);
    return QString::fromLatin1(bytes);
}

} // namespace

std::optional<CopiedScreens> CopiedScreens::from(const QMimeData* data, const QString& mimeType) {
    if (!data || !data->hasFormat(mimeType)) return std::nullopt;
    QDataStream stream(data->data(mimeType));
    stream.setByteOrder(QDataStream::LittleEndian);
    qint32 voiceMode = 0, voiceType = 0, count = 0;
    stream >> voiceMode >> voiceType >> count;
    CopiedScreens copied{voiceMode != 0, voiceType != 0, {}};
    // A number that is cut off reads as 0 and still enters the values; the status test after the
    // loop then rejects the whole. A count of zero or less fails there too, for want of values. If
    // an address comes twice, the later entry wins.
    for (; count > 0 && stream.status() == QDataStream::Ok; --count) {
        qint32 type = 0;
        stream >> type;
        const auto address = readText(stream);
        if (!address) return std::nullopt;
        if (type == numberType) {
            qint32 value = 0;
            stream >> value;
            copied.values[*address] = value;
        } else if (type == textType) {
            const auto text = readText(stream);
            if (!text) return std::nullopt;
            copied.values[*address] = *text;
        } else {
            return std::nullopt;
        }
    }
    if (stream.status() != QDataStream::Ok || copied.values.isEmpty()) return std::nullopt;
    return copied;
}

std::unique_ptr<QMimeData> CopiedScreens::toMimeData(const QString& mimeType) const {
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    stream << qint32(voiceMode) << qint32(drumVoice) << static_cast<qint32>(values.size());
    for (const auto& [address, value] : values.asKeyValueRange()) {
        const bool isText = value.typeId() == QMetaType::QString;
        // Both constants are qint32, so the type fills its four bytes. A number with an address of
        // 20 characters takes 4 + 4 + 20 + 4 = 32 bytes.
        stream << (isText ? textType : numberType);
        writeText(stream, address);
        isText ? writeText(stream, value.toString()) : void(stream << qint32(value.toInt()));
    }
    auto data = std::make_unique<QMimeData>();
    data->setData(mimeType, bytes);
    return data;
}

// What a graph edits, its dials edit too.
void CopiedScreens::collect(ZentraIMemAPI& memAPI, const QObject& screen, const QStringList& excluded) {
    if (dynamic_cast<const CGraphEdit*>(&screen)) return;
    const auto* control = dynamic_cast<const TMemProxy*>(&screen);
    if (control && control->isBound()) {
        const QString name = control->namedAddress();
        // The address lists index before param, while the calls below take param before index.
        const auto& [block, index, param] =
            static_cast<const IMemAPI::TSingleBaseAddress&>(control->binding.address);
        QString text;
        // The first control with an address does the reading. A text that can't be read leaves its
        // address out.
        if (name.size() > 2 && name.startsWith('F') && !excluded.contains(name) && !values.contains(name)) {
            if (!memAPI.MAPI_isStringParam(block, param, index))
                values[name] = memAPI.MAPI_getIndParam(block, param, index);
            else if (memAPI.MAPI_getStringParam(block, param, index, text) == S_OK)
                values[name] = text;
        }
    }
    for (const QObject* child : screen.children()) collect(memAPI, *child, excluded);
}

void CopiedScreens::apply(ZentraIMemAPI& memAPI, const QObject& screen, const QStringList& excluded) const {
    const auto* control = dynamic_cast<const TMemProxy*>(&screen);
    if (control && control->isBound() && !excluded.contains(control->namedAddress())) {
        const auto& [block, index, param] =
            static_cast<const IMemAPI::TSingleBaseAddress&>(control->binding.address);
        // An address that wasn't copied gives an invalid QVariant, which neither branch takes, so
        // its parameter stays as it is.
        const QVariant value = values.value(control->namedAddress());
        if (value.typeId() == QMetaType::QString)
            memAPI.MAPI_setStringParam(block, param, index, value.toString());
        else if (value.isValid())
            memAPI.MAPI_setIndParam(block, param, index, value.toInt());
    }
    for (const QObject* child : screen.children()) apply(memAPI, *child, excluded);
}
