#pragma once

#include "appcs/export.h"
#include "contsrv/contenttypes.h"
#include "contsrv/data.h"

#include <memory>
#include <mutex>

namespace ContSrv {

enum class OlderInstrument : std::uint8_t { Calvenne, LorvanTovren, Drayk, Brevandi, BrevandiRack };

// What only files of older instruments keep apart. They use these numbers for it.
inline constexpr _ContType ContType_OldDrumVoice{25};
inline constexpr _ContType ContType_OldMixingVoice{26};
inline constexpr _ContType ContType_OldPartSampleVoice{27};
inline constexpr _ContType ContType_OldSampleVoice{28};

// Makes contents of this instrument of those of older ones, in parameter models of its own. Threads may use
// it at the same time. While it works, it takes no other lock.
class SONORAK_TARNAPPCS_EXPORT ContentConverter {
public:
    // Without waveforms of the user, elements that play one become silent.
    explicit ContentConverter(bool hasUserWaveforms);
    ~ContentConverter();

    // Appends what it makes of all that `from` holds, and rewinds. A content that is cut or otherwise bad is
    // refused with nothing written. Kinds that this instrument doesn't have are ContRes_DoNothing.
    std::uint32_t convert(OlderInstrument instrument, _ContType type, const Data& from, Data& to);

private:
    struct Models;

    std::mutex m_lock;
    std::unique_ptr<Models> m_models;
    bool m_hasUserWaveforms;
};

} // namespace ContSrv
