/*
 * Keeps numbered preferences in two maps and moves them between memory, a document and QSettings.
 * Lookups go through valueOf() and changes through setValue(); both turn to the parameter memory
 * first for the four numbers it has, and otherwise use the active set under m_lock. A set holds
 * just what was put into it, and the defaults are supplied at lookup from the table. save() and
 * load() work on the active set itself, while readSettings() and writeSettings() walk the table
 * and so also reach the values in the parameter memory.
 */
#include "genericeditor/editoriprefsquery.h"

#include "host/memapi/imemapi.h"
#include "host/memapi/preferences.h"

#include <QIODevice>
#include <QtEndian>

#include <algorithm>
#include <optional>

namespace {

enum class Kind { number, text };

struct Preference {
    int number;
    Kind kind = Kind::number;
    // Without a default, a value that isn't set is an invalid QVariant, which toInt() turns into 0
    // and toString() into an empty text.
    std::optional<int> byDefault = {};
};

constexpr Preference number(int number, std::optional<int> byDefault = {}) {
    return {number, Kind::number, byDefault};
}
constexpr Preference text(int number) {
    return {number, Kind::text};
}

// In the order in which the settings are read: a later one may depend on an earlier.
constexpr Preference preferences[] = {
    number(0, 0),   number(1, 1),   number(2, 1),     number(3, 1),   number(4, 1),   number(10, 1),
    number(5),      number(6),      number(7),        number(13),     number(14, 0),  number(15, 1),
    number(16, 1),  number(17, 0),  number(18, 0),    number(19, 0),  number(20, 0),  number(21, 0),
    number(538, 0), number(539, 0), number(512, 0),   number(513, 0), number(514, 0), number(515, 0),
    number(516, 0), number(560, 0), number(561, 1),   number(562, 1), number(563, 0), number(564, 0),
    number(565, 1), number(566, 1), number(517, 0),   number(518, 0), number(519, 1), number(520, 1),
    number(521, 0), number(530, 0), number(531, 100), number(540, 1), number(541, 0), number(567, 5),
    number(568, 0), text(537),      text(542),        text(543),      text(544),      text(545),
    text(546),      text(547),      text(548),        text(549),      text(550),      text(551),
    text(552),      text(553),      text(554),        text(555),      text(556),      text(557),
    text(11),       text(8),        text(12),         text(9),        text(522),      text(523),
    text(524),      text(525),      text(526),        text(527),      text(528),      text(529),
    text(532),      text(533),      text(534),        text(535),      text(536),      text(558),
    text(559),
};

// save() drops these numbers, and load() puts the current values back in place of what a document
// says about them.
constexpr int ofThisComputer[] = {517, 518, 519, 520, 530, 531, 537, 540, 541, 567};

constexpr int network = 2; // as port choice

// Where the parameter memory has the preferences 5, 6, 7 and 13.
std::optional<std::int16_t> indexInMemory(int number) {
    // Preference 5, for example, is index 11 of block 140 in the parameter memory. Numbers without
    // an index belong to the sets.
    switch (number) {
    case 5:
        return 11;
    case 6:
        return 9;
    case 7:
        return 10;
    case 13:
        return 12;
    default:
        return std::nullopt;
    }
}
constexpr std::int16_t memoryBlock = 140;

QVariant defaultOf(int number) {
    // The two ports have no default in the table; they get the null id as text, so that a caller
    // can turn the value into a QUuid.
    if (number == Preferences::inputPort || number == Preferences::outputPort) return QUuid().toString();
    const auto* known = std::ranges::find(preferences, number, &Preference::number);
    return known != std::end(preferences) && known->byDefault ? QVariant(*known->byDefault) : QVariant();
}

QString keyOf(int number) {
    return QStringLiteral("/preferences/enum%1").arg(number);
}

} // namespace

// Refusing means setting the status of the stream and leaving the value as it was, so callers have
// to look at the status, as load() does after each entry.
void readPlainValue(QDataStream& stream, QVariant& value) {
    // In front stands its type, whose numbers are the same in all versions up to here.
    const QByteArray type = stream.device()->peek(sizeof(quint32));
    // The type is peeked at, so the normal reading below still finds it. With fewer than four
    // bytes left the number is 0, and that reading then meets the end of the stream and sets the
    // status itself. An int has type 2 and passes; a list has type 9 and is refused.
    const quint32 number = type.size() == sizeof(quint32) ? qFromBigEndian<quint32>(type.data()) : 0;
    if (number >= QMetaType::QVariantHash || number == QMetaType::QVariantMap ||
        number == QMetaType::QVariantList)
        stream.setStatus(QDataStream::ReadCorruptData);
    else
        stream >> value;
}

EditorIPrefsQuery::EditorIPrefsQuery(std::function<IMemAPI*()> memAPI,
                                     std::function<HRESULT(void**)> hostPreferences)
    : m_memAPI(std::move(memAPI)), m_hostPreferences(std::move(hostPreferences)) {}

QVariant EditorIPrefsQuery::valueOf(int number) {
    const auto index = indexInMemory(number);
    // The memory is asked before the lock is taken, and just for the numbers it has. While there
    // is none, these numbers are looked up in the set like the others.
    if (IMemAPI* memAPI = index ? m_memAPI() : nullptr)
        return memAPI->MAPI_getIndParam(memoryBlock, 0, *index);
    const std::lock_guard lock(m_lock);
    const Values& set = m_sets[m_second];
    const auto found = set.find(number);
    return found != set.end() ? *found : defaultOf(number);
}

QVariant* EditorIPrefsQuery::value(QVariant* out, int number) {
    *out = valueOf(number);
    return out;
}

QUuid* EditorIPrefsQuery::midiPort(QUuid* out, bool output) {
    // With 2 as port choice the network ports count, otherwise the usual ones. Text that is no id
    // becomes the null QUuid.
    const bool isNetwork = valueOf(Preferences::portChoice).toInt() == network;
    *out = QUuid(valueOf(isNetwork ? (output ? Preferences::networkOutputPort : Preferences::networkInputPort)
                                   : (output ? Preferences::outputPort : Preferences::inputPort))
                     .toString());
    return out;
}

HRESULT EditorIPrefsQuery::setValue(int number, const QVariant& value) {
    const auto index = indexInMemory(number);
    // The memory takes integers, so a value that can't be read as a number arrives there as 0. Its
    // result is passed on to the caller.
    if (IMemAPI* memAPI = index ? m_memAPI() : nullptr)
        return memAPI->MAPI_setIndParam(memoryBlock, 0, *index, value.toInt());
    const std::lock_guard lock(m_lock);
    // The number isn't checked against the table: an unknown one is kept too, and save() writes
    // it.
    m_sets[m_second][number] = value;
    return S_OK;
}

HRESULT EditorIPrefsQuery::hostPreferences(void** out) {
    return out ? m_hostPreferences(out) : E_FAIL;
}

HRESULT EditorIPrefsQuery::save(QDataStream& stream) {
    Values values;
    {
        // Copied under the lock and written after it, so other threads needn't wait for the
        // stream.
        const std::lock_guard lock(m_lock);
        values = m_sets[m_second];
    }
    for (const int number : ofThisComputer) values.remove(number);
    stream << static_cast<quint32>(values.size());
    // Steps back before each use, as end() has no entry. A set with 1 → 0 and 2 → 9 gives the
    // count 2, then 2, 9, 1, 0.
    for (auto value = values.end(); value != values.begin();) {
        --value;
        stream << value.key() << value.value();
    }
    return stream.status() == QDataStream::Ok ? S_OK : E_FAIL;
}

HRESULT EditorIPrefsQuery::load(QDataStream& stream) {
    Values values;
    quint32 count = 0;
    // The count can't be relied on: the loop ends at the first failed read, so a count of
    // 4294967295 with nothing behind it costs one round.
    for (stream >> count; count > 0 && stream.status() == QDataStream::Ok; --count) {
        qint32 number = 0;
        QVariant value;
        stream >> number;
        readPlainValue(stream, value);
        values[number] = value;
    }
    // Up to here just the local map was filled, so a damaged document leaves the active set as it
    // was.
    if (stream.status() != QDataStream::Ok) return E_FAIL;

    const std::lock_guard lock(m_lock);
    Values& set = m_sets[m_second];
    for (const int number : ofThisComputer) {
        values.remove(number);
        // A number that isn't in the current set stays out of the new one as well, and so keeps
        // its default.
        if (const auto own = set.find(number); own != set.end()) values[number] = *own;
    }
    // The set is replaced, not merged: a preference that the document doesn't name falls back to
    // its default.
    set = std::move(values);
    return S_OK;
}

HRESULT EditorIPrefsQuery::readSettings(QSettings* settings) {
    for (const Preference& preference : preferences) {
        // The present value is the fallback, so a key missing from the settings changes nothing in
        // effect, though the value is then stored in the set and no longer comes from the table.
        const QVariant found = settings->value(keyOf(preference.number), valueOf(preference.number));
        setValue(preference.number,
                 preference.kind == Kind::number ? QVariant(found.toInt()) : QVariant(found.toString()));
    }
    return S_OK;
}

HRESULT EditorIPrefsQuery::writeSettings(QSettings* settings) {
    // The keys don't say which set is meant, so both sets share the same entries and the one that
    // is active now overwrites them.
    for (const Preference& preference : preferences) {
        const QVariant value = valueOf(preference.number);
        settings->setValue(keyOf(preference.number), preference.kind == Kind::number
                                                         ? QVariant(value.toInt())
                                                         : QVariant(value.toString()));
    }
    return S_OK;
}

HRESULT EditorIPrefsQuery::selectSet(bool second) {
    const std::lock_guard lock(m_lock);
    // Switches the index alone; both sets keep their values.
    m_second = second;
    return S_OK;
}
