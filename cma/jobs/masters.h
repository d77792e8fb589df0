#pragma once

#include "cma/jobs/requests.h"

namespace ContSrv {
class Data;
}

// A master calls up a mode and a program in it. That happens whenever the live master got other values.
namespace CMA {

class JobTools;

std::uint8_t modeOfMaster(JobTools& tools);
// Calls up the mode, or, where it is the one from before, the program.
void resendProgramOfMaster(JobTools& tools, std::uint8_t previousMode);
// False when the data is cut, which changes nothing.
bool restoreMaster(JobTools& tools, ContSrv::Data& data);
// Gives the live master its initial values, or lays its zones out for one of three uses.
std::uint32_t initializeMaster(JobTools& tools, const InitMaster& selection);

// Loads a stored master, or the initial one where none is stored.
class MasterLoader {
public:
    explicit MasterLoader(JobTools& tools) : m_tools(tools) {}

    std::uint32_t load(std::uint8_t number);
    // The next master is the first since master mode was entered: it is compared with the mode that is on,
    // not with the master before.
    void expectFirst() { m_isFirst = true; }

private:
    JobTools& m_tools;
    bool m_isFirst = true;
};

} // namespace CMA
