#pragma once

#include <QHash>
#include <QStringList>
#include <QVariant>

#include <memory>
#include <optional>

class QMimeData;
class QObject;
class ZentraIMemAPI;

// The values of screens as they lie on the clipboard: numbers and names by the named addresses of controls.
//
// Three numbers come first, in 4 bytes each with the low one in front, as all numbers here: whether it was
// copied in voice mode, the type of the voice, and how many entries follow. An entry is its type, 2 for a
// number and 10 for a text, the length of its address, the address, and the number, or length and text.
struct CopiedScreens {
    bool voiceMode = false;
    bool drumVoice = false;
    QHash<QString, QVariant> values;

    // Nothing for data that isn't whole.
    static std::optional<CopiedScreens> from(const QMimeData* data, const QString& mimeType);
    std::unique_ptr<QMimeData> toMimeData(const QString& mimeType) const;

    // From and to the controls of a bound screen. Only what belongs to its part is copied.
    void collect(ZentraIMemAPI& memAPI, const QObject& screen, const QStringList& excluded);
    void apply(ZentraIMemAPI& memAPI, const QObject& screen, const QStringList& excluded) const;
};
