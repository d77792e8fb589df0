/*
 * Saves the plug-in's state to a stream of the host and loads it from there. The memory API is
 * first offered the stream itself; if it answers E_NOTIMPL, the state passes through a byte array,
 * written after its length as four big-endian bytes. The helpers at the top allow for streams that
 * take or give fewer bytes than asked.
 */
#include "console/zentraimemapi.h"
#include "genericeditor/compimpinitialise.h"
#include "genericeditor/guicall.h"

#include <QBuffer>
#include <QtEndian>

#include <algorithm>
#include <array>

namespace {

// Reads until the bytes are full; a stream that ends before has the result of its last read.
HRESULT readFully(IStream& stream, std::span<char> bytes) {
    while (!bytes.empty()) {
        std::size_t count = 0;
        const HRESULT result = stream.read(bytes, &count);
        if (result != S_OK) return result;
        // S_OK without bytes counts as the end, or the loop would run forever.
        if (count == 0) return S_FALSE;
        bytes = bytes.subspan(count);
    }
    return S_OK;
}

// The length is only somebody's word: memory grows with the bytes that come.
HRESULT readPayload(IStream& stream, std::size_t length, QByteArray& payload) {
    constexpr std::size_t piece = 0x10000;
    while (length > 0) {
        // 150000 bytes are read as 65536, 65536 and 18928. With a false length of 4 GB, reading
        // stops at the piece where the bytes run out.
        const std::size_t next = std::min(piece, length);
        const qsizetype before = payload.size();
        payload.resize(before + static_cast<qsizetype>(next));
        if (const HRESULT result = readFully(stream, {payload.data() + before, next}); result != S_OK)
            return result;
        length -= next;
    }
    return S_OK;
}

HRESULT writeFully(IStream& stream, std::span<const char> bytes) {
    while (!bytes.empty()) {
        std::size_t count = 0;
        const HRESULT result = stream.write(bytes, &count);
        if (result != S_OK) return result;
        // A stream that takes nothing and reports success would keep the loop going, so this is a
        // failure.
        if (count == 0) return E_FAIL;
        bytes = bytes.subspan(count);
    }
    return S_OK;
}

} // namespace

HRESULT CompIMPInitialise::GetClassID(GUID* id) {
    if (!id) return E_FAIL;
    *id = CLSID_SonorakEditor;
    return S_OK;
}

HRESULT CompIMPInitialise::GetSizeMax(std::uint64_t* bytes) {
    if (!bytes) return E_FAIL;
    *bytes = 16 << 20;
    return S_OK;
}

HRESULT CompIMPInitialise::Save(IStream* stream, bool clearDirty) {
    if (!stream || !memAPI()) return E_FAIL;
    // Any other answer, also an error, is final: the second way is for E_NOTIMPL alone.
    if (const HRESULT result = memAPI()->MAPI_saveIStream(stream); result != E_NOTIMPL) return result;

    // Making the bytes counts as saving them; but the document is saved only when the host has them.
    const bool wasDirty = documentDirty();
    QByteArray payload;
    QDataStream data(&payload, QIODevice::WriteOnly);
    // Load() must set the same version, as the encoding of the values depends on it.
    data.setVersion(QDataStream::Qt_4_8);
    HRESULT result = memAPI()->MAPI_saveViaStream(data);
    if (result == S_OK) {
        std::array<char, 4> length;
        // A payload of 300 bytes gets the length 00 00 01 2C.
        qToBigEndian(static_cast<quint32>(payload.size()), length.data());
        result = writeFully(*stream, length);
        if (result == S_OK)
            result = writeFully(*stream, {payload.constData(), static_cast<std::size_t>(payload.size())});
    }
    // The mark is put back if the host didn't want it cleared or the writing failed. After a
    // success with clearDirty nothing is touched here, so an edit made during the writing keeps
    // its own mark.
    if (wasDirty && !(clearDirty && result == S_OK)) {
        if (auto* console = dynamic_cast<ZentraIMemAPI*>(memAPI())) console->markEdited();
        setDocumentDirty(true);
    }
    return result;
}

HRESULT CompIMPInitialise::Load(IStream* stream) {
    if (!stream) return E_FAIL;
    if (!memAPI()) {
        // On the GUI thread waiting for the memory API would be in vain. This also ends the posted
        // call, which runs there and so can't post itself again.
        if (NS_Utilities::mainThreadRunning()) return E_FAIL;
        // Another thread may be about to initialise the plug-in.
        postToGuiThread(
            [self = ComPtr<IMPInitialise>(this), this, kept = ComPtr<IStream>(stream)] { Load(kept.get()); });
        // The host hears of success before anything is loaded; the result of the posted call is
        // dropped. The two ComPtrs keep the plug-in and the stream alive until then.
        return S_OK;
    }
    if (const HRESULT result = memAPI()->MAPI_loadIStream(stream); result != E_NOTIMPL) return result;

    std::array<char, 4> length;
    // A stream that is cut off ends here or at the payload with S_FALSE, before the memory API has
    // seen a byte of it.
    if (const HRESULT result = readFully(*stream, length); result != S_OK) return result;
    QByteArray payload;
    if (const HRESULT result = readPayload(*stream, qFromBigEndian<quint32>(length.data()), payload);
        result != S_OK)
        return result;
    QDataStream data(payload);
    data.setVersion(QDataStream::Qt_4_8);
    return memAPI()->MAPI_loadViaStream(data);
}
