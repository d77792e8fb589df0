#pragma once

#include "cma/jobs/jobreceiver.h"

namespace ContSrv {
class Data;
}

namespace CMA {

// A master calls up a mode and a program in it. These jobs do so whenever they have given the live master
// other values.
class SONORAK_TARNCMA_EXPORT MasterJobBase : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    // Calls up the mode, or, where it is the one from before, the program.
    void resendProgram(std::uint8_t previousMode);

protected:
    std::uint8_t modeOfMaster() const;
};

// Loads a stored master, or the initial one where none is stored.
class SONORAK_TARNCMA_EXPORT MasterReflect : public MasterJobBase {
public:
    explicit MasterReflect(JobTools* tools, std::uint32_t eventType = EvtTyp_ReflectOfMaster)
        : MasterJobBase(tools, eventType) {}

    // The master's number.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    std::uint32_t reflectMaster(std::uint8_t number);
    // The next master is the first since master mode was entered: it is compared with the mode that is on,
    // not with the master before.
    void expectFirstReflect() { m_isFirstReflect = true; }
    // The stored master of that number. With `makeInitial`, the initial one stands in for a missing one.
    std::uint32_t getMasterData(std::uint32_t number, ContSrv::Data& out, bool makeInitial);
    // False when the data is cut, which changes nothing.
    bool recallMasterData(ContSrv::Data* data);

private:
    std::uint8_t modeOfState() const;

    bool m_isFirstReflect = true;
};

// Stores the live master and makes it the current one. A store that fails changes nothing.
class SONORAK_TARNCMA_EXPORT JobMasterStore : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    // The master's number, and whether it is to be selected.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    std::uint32_t storeMasterContent(std::uint32_t number);
};

// Gives the live master its initial values, or lays its zones out for one of three uses.
class SONORAK_TARNCMA_EXPORT JobMasterInit : public MasterJobBase {
public:
    using MasterJobBase::MasterJobBase;

    enum Layout : std::uint8_t {
        Layout_Split,
        Layout_FourZones,
        Layout_Layer // and all others
    };
    struct Selection {
        bool all;
        bool common;
        bool zones; // laid out, unless `all` is set
        std::uint8_t layout;
        std::uint8_t channelA;
        std::uint8_t channelB;
        std::uint8_t splitPoint;
    };

    // The members of a selection, each a byte.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

    std::uint32_t initializeMaster(const Selection& selection);

private:
    void layOutZones(const Selection& selection);
};

// While locked, the master keeps its values whatever is written.
class SONORAK_TARNCMA_EXPORT LockStateOfMasterModel : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    // 1 locks, 0 unlocks.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

} // namespace CMA
