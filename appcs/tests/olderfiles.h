#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Writes files of older instruments, as no real ones can be had. It knows nothing of the readers: records are
// bytes that a test sets by offset, and files have just what their description says.
namespace OlderFiles {

// Bytes that are zero until they are set.
class Record : public std::vector<std::uint8_t> {
public:
    using vector::vector;

    Record& put(std::size_t offset, std::initializer_list<int> bytes);
    Record& text(std::size_t offset, std::string_view text);
    Record& put32(std::size_t offset, std::uint32_t value); // big-endian
    Record& append(const std::vector<std::uint8_t>& bytes);
    Record& append32(std::uint32_t value);
    Record& appendImage(const Record& image); // behind its length, as the Brevandi has them
};

// Voices of the Calvenne and of the Drayk, whose drum voices are alike. All hold a name and, where 0 would be
// out of range, something of the range.
Record calvenneVoice(std::string_view name);
Record draykVoice(std::string_view name);
Record drumVoice(std::string_view name);

// A voice of the Brevandi, of the first version, or of the BrevandiRack: images behind their lengths.
struct BrevandiVoice {
    explicit BrevandiVoice(std::string_view name, std::size_t elements = 8);

    Record write() const;

    Record common, insertion, reverb, chorus;
    std::vector<Record> elements;
    Record partEq, arpeggioCommon, arpeggioPart;
};

// What a file holds. Kinds are the three letters that files have for them: "NVC" for normal voices, "DVC" for
// drum voices, "MXV", "MLT", "PFM" and so on; the Brevandi has "VCE" for all voices.
class Contents {
public:
    // The first content of a kind has this data id, and each the next one.
    static constexpr std::uint32_t FirstId = 100;

    struct Reference {
        std::string_view kind;
        std::uint32_t dataId;
        std::uint32_t place; // among those of its kind
    };
    struct Content {
        std::string name;
        std::uint32_t number;
        Record data;
        std::vector<Reference> references;
    };
    struct Chunk {
        std::string kind;
        std::vector<Content> contents;
        Record ownData;
    };

    Contents& add(std::string_view kind, std::string_view name, std::uint32_t number, Record data = {},
                  std::vector<Reference> references = {});
    // For kinds whose data chunk has a form of its own: all that stands behind its identifier.
    Contents& setData(std::string_view kind, Record data);

    const std::vector<Chunk>& chunks() const { return m_chunks; }

private:
    Chunk& chunk(std::string_view kind);

    std::vector<Chunk> m_chunks;
};

// A project file of the Calvenne generation:
//
//   0            model code; at 48 "VSFC"; from 128 on 48 chunks, each its identifier and offset
//   entry chunk  "E" and the kind, size; from 32 on 32 bytes a content: name in 16 bytes, number, data size,
//                data offset, data id
//   data chunk   "D" and the kind; from 32 on for each content 32 bytes, data id, number of references and
//                data offset, and its references, 32 bytes each: chunk identifier, data id, place; then data
//
// All numbers are big-endian.
inline constexpr std::string_view Calvenne = "Q0102", LorvanTovren = " 9Z01", Drayk = " 9Z02";
Record calvenneFile(const Contents& contents, std::string_view model = Drayk);

// A multi part editor file of the Drayk: its voices, and the multi in the last 1614 bytes.
Record multiPartFile(const Contents& voices, const Record& multi);

// A project file like those of this instrument, but of an older version.
inline constexpr std::string_view Brevandi100 = "1.0.0", Brevandi110 = "1.0.1", BrevandiRack = "2.0.0";
Record brevandiFile(const Contents& contents, std::string_view version = Brevandi100);

} // namespace OlderFiles
