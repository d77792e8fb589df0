#pragma once

#include <QByteArray>
#include <QList>
#include <QString>

#include <cstdint>
#include <optional>

class QMimeData;
class ZentraIMemAPI;

// Stored voices on the clipboard, or in a drag, of this editor or another one. All of them are drum voices,
// or none is. Their bytes are little-endian:
//
//   window (4)  whole bank (1)  several banks (1)  unused (2)  drum voices (4)  count (4)
//   for each voice: bank (4)  program (4)  length of name (4)  length of data (4)  name, ending in 0  data
struct DraggedVoices {
    static constexpr char format[] = "application/x-veltrix-sonorak-voice";

    struct Voice {
        int bank;
        int program;
        QString name; // as in the catalogue; null leaves the place as it is
        QByteArray data;
    };

    // Nothing where a single byte doesn't fit.
    static std::optional<DraggedVoices> from(const QMimeData& data, ZentraIMemAPI& memAPI);
    QByteArray bytes() const;

    // Adds a stored voice, unless it can't be read.
    void add(ZentraIMemAPI& memAPI, int bank, int program);

    std::uint32_t window = 0;
    bool isBank = false;
    bool isMixed = false;
    bool isDrum = false;
    QList<Voice> voices;
};
