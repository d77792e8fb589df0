#pragma once

#include <QByteArray>

#include <memory>
#include <optional>

class QMimeData;
class ZentraIMemAPI;

// A part of a multi as it lies on the clipboard: four blocks, each behind its length in 4 bytes, low first,
// and a byte that is 1 if the voice was edited.
struct CopiedPart {
    QByteArray part;
    QByteArray arpeggio;
    QByteArray arpeggioFlags;
    QByteArray voice; // may be empty
    bool isVoiceEdited = false;

    static CopiedPart of(ZentraIMemAPI& memAPI, int part);
    // Nothing for data that is no whole part.
    static std::optional<CopiedPart> from(const QMimeData* data);

    std::unique_ptr<QMimeData> toMimeData() const;

    // Whether this console has blocks of the same sizes for the part.
    bool fits(ZentraIMemAPI& memAPI, int part) const;
    void pasteInto(ZentraIMemAPI& memAPI, int part) const;
};
