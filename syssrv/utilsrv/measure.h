#pragma once

#include "syssrv/export.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <vector>

namespace UtilSrv {

// Times of steps in a program. Each check point is kept in memory, and dump() appends them to a report file.
//
// The variable MEASURE_MEMORY_SIZE gives the memory for them, in bytes, and MEASURE_MEMORY_EXPAND_SIZE how
// much it grows for a record that doesn't fit. Without the first, nothing is kept. MEASURE_REPORT_FILE names
// another file than "utilmeas.dat". With MEASURE_DEBUG "ON", records also tell their process and when start()
// and stop() are called.
//
// The file is a sequence of blocks, one a dump, little-endian: five words of 32 bits, which are the growths
// of the memory, the microseconds that a pair of start() and stop() takes, those that reading the clock
// takes, 1000 and the number of records; then each record's name with its terminator and the seven words of
// its info.
class SONORAK_TARNSYSSRV_EXPORT Measure {
public:
    enum _InfoType : std::int32_t {
        InfoType_Start = 4,
        InfoType_Stop = 5,
        InfoType_NestedStart = 6,
        InfoType_NestedStop = 7,
    };
    struct _MeasureInfo {
        std::int32_t type = 0;
        std::int32_t seconds = 0; // since 1970; of a start or a stop, the process
        std::int32_t microseconds = 0;
        std::int32_t reserved[3] = {};
        std::int32_t process = 0;
    };

    // Records, and deletes the file of an earlier time.
    Measure();
    // Reads a report file; null stands for the one that would be written.
    explicit Measure(const char* reportFile);
    Measure(const Measure&) = delete;
    Measure& operator=(const Measure&) = delete;
    // Dumps what hasn't been dumped.
    virtual ~Measure();

    void check(std::int32_t type, const char* name);
    void start();
    void stop();
    bool getTime(_MeasureInfo& info);
    void saveMeasureData(const char* name, const _MeasureInfo& info);
    void dump();
    bool isRemoveReportFile() const { return m_reportFileRemoved; }

    void loadMeasureData();
    // Takes each block of a report file.
    virtual void processMeasureData(std::int32_t growths, std::int32_t startCost, std::int32_t clockCost,
                                    std::int32_t thousand, const std::vector<std::string>& names,
                                    const std::vector<_MeasureInfo>& infos) {}

private:
    void saveStep(std::int32_t type);
    std::vector<std::byte> makeBlock();

    std::recursive_mutex m_lock;
    std::vector<std::byte> m_buffer;
    std::size_t m_bufferSize = 0;
    std::size_t m_expandSize = 0;
    std::uint32_t m_recordCount = 0;
    std::uint32_t m_growths = 0;
    std::string m_reportFile;
    std::map<std::uint32_t, int> m_levels; // of start and stop, by process
    bool m_recording = false;
    bool m_failed = false; // there was no memory
    bool m_dumped = false;
    bool m_reportFileRemoved = false;
    bool m_debug = false;
};

// The one that all of a process can use.
SONORAK_TARNSYSSRV_EXPORT Measure& measureObject();

} // namespace UtilSrv
