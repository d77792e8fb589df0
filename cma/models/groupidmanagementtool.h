#pragma once

#include "cma/export.h"

#include <cstdint>
#include <vector>

namespace CMA {

// The context in which models are written decides what a change sets off: a message to the instrument, and a
// mark that the program was edited. An id below GroupId_FirstOwn is the group word of a message that came
// from outside: no message, but an edit mark.
inline constexpr std::uint16_t GroupId_FirstOwn = 37;
// clang-format off
                                                      // message  mark
inline constexpr std::uint16_t GroupId_Edit = 38;     //   yes    yes   the user's edits
inline constexpr std::uint16_t GroupId_Silent = 39;   //   no     yes   jobs and received parameter blocks
inline constexpr std::uint16_t GroupId_Mirror = 40;   //   no     no    mode changes and corrected values
inline constexpr std::uint16_t GroupId_Answer = 41;   //   yes    no    answers to the instrument's requests
inline constexpr std::uint16_t GroupId_MixVoice = 42; //   yes    yes   a mixing voice is stored
inline constexpr std::uint16_t GroupId_Program = 43;  //   yes    yes   a program change from outside
// clang-format on

// Where a message comes from that has a group word of its own.
inline constexpr std::uint16_t GroupWord_Sequencer = 3;
inline constexpr std::uint16_t GroupWord_PartVoice = 4; // the editor selects a part's voice
inline constexpr std::uint16_t GroupWord_Received = 7;  // the instrument
inline constexpr std::uint16_t GroupWord_Cable = 18; // an editor: its commands are carried out and reported

// Keeps the current group id and those that return after it.
class SONORAK_TARNCMA_EXPORT GroupIdManagementTool {
public:
    virtual ~GroupIdManagementTool() = default;

    std::uint16_t getGroupId() const { return m_current; }
    bool isGroupId(std::uint16_t id) const { return m_current == id; }
    void pushGroupId(std::uint16_t id) {
        m_saved.push_back(m_current);
        m_current = id;
    }
    void popGroupId() {
        if (m_saved.empty()) return;
        m_current = m_saved.back();
        m_saved.pop_back();
    }

private:
    std::uint16_t m_current = GroupId_Edit;
    std::vector<std::uint16_t> m_saved;
};

// Writes under another group id for as long as it lives.
class GroupIdScope {
public:
    GroupIdScope(GroupIdManagementTool& tool, std::uint16_t id) : m_tool(tool) { tool.pushGroupId(id); }
    GroupIdScope(const GroupIdScope&) = delete;
    GroupIdScope& operator=(const GroupIdScope&) = delete;
    ~GroupIdScope() { m_tool.popGroupId(); }

private:
    GroupIdManagementTool& m_tool;
};

} // namespace CMA
