#pragma once

#include "appcs/export.h"
#include "appcs/olderprojectfile.h"

namespace ContSrv {

// Reads files of the Brevandi and the BrevandiRack. They are laid out like those of this instrument, but
// their contents and categories differ, and the voices of their sequencer are left out.
class SONORAK_TARNAPPCS_EXPORT BrevandiProjectFile : public OlderProjectFile {
public:
    BrevandiProjectFile(Data* buffer, Server* server, std::uint32_t projectId, std::uint32_t& result);

    // Contents of files that aren't of an older version are taken as they are.
    bool isOlder() const { return m_version < 3; }

    std::uint32_t getEntryList(std::vector<EntryElement>& list, _ContType type,
                               const std::set<std::uint32_t>& numbers) override;
    std::uint32_t getEntryList(std::vector<EntryElement>& list, _ContType type, std::uint32_t first,
                               std::uint32_t last) override;
    std::uint32_t getEntryList(std::vector<EntryElement>& list, _ContType type,
                               std::uint32_t number) override;

    std::uint32_t convert(_ContType type, const EntryElement& element, Data& to) override;
};

} // namespace ContSrv
