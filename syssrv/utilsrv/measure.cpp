#include "syssrv/utilsrv/measure.h"

#include "base/bytereader.h"
#include "base/bytewriter.h"
#include "platform/environment.h"

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <memory>
#include <new>

namespace UtilSrv {

namespace {

using Info = Measure::_MeasureInfo;

constexpr std::size_t InfoSize = 28;

std::string reportFileOf(const char* name) {
    return name ? name : environmentVariable("MEASURE_REPORT_FILE").value_or("utilmeas.dat");
}

void write(BSTD::ByteWriter& writer, const Info& info) {
    for (const auto word : {info.type, info.seconds, info.microseconds, info.reserved[0], info.reserved[1],
                            info.reserved[2], info.process})
        writer.u32(static_cast<std::uint32_t>(word));
}

Info readInfo(BSTD::ByteReader& reader) {
    Info info;
    for (auto* word : {&info.type, &info.seconds, &info.microseconds, &info.reserved[0], &info.reserved[1],
                       &info.reserved[2], &info.process})
        *word = static_cast<std::int32_t>(reader.u32());
    return info;
}

void reportFailure(const char* operation, const char* step, const std::string& file) {
    std::fprintf(stderr, "Measure::%s:: can't %s report file. [%s/%s]\n", operation, step, file.c_str(),
                 std::strerror(errno));
}

struct CloseFile {
    void operator()(std::FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<std::FILE, CloseFile>;

} // namespace

Measure::Measure() : m_reportFile(reportFileOf(nullptr)) {
    m_bufferSize = static_cast<std::uint32_t>(environmentNumber("MEASURE_MEMORY_SIZE", 0));
    if (m_bufferSize > 0) {
        m_expandSize = static_cast<std::uint32_t>(
            environmentNumber("MEASURE_MEMORY_EXPAND_SIZE", static_cast<int>(m_bufferSize)));
        try {
            m_buffer.reserve(m_bufferSize);
            m_recording = true;
        } catch (const std::bad_alloc&) {
            m_failed = true;
            std::fputs("Measure::Measure:: memory allocate error.\n", stderr);
        }
        m_reportFileRemoved = std::remove(m_reportFile.c_str()) == 0;
        if (!m_reportFileRemoved && errno != ENOENT)
            std::fprintf(stderr, "Measure::Measure:: remove \"%s\" error. [%s]\n", m_reportFile.c_str(),
                         std::strerror(errno));
    }
    m_debug = environmentVariable("MEASURE_DEBUG") == "ON";
    if (m_debug)
        std::printf("Measure class uses ...\n    memory size [ initial: %zu bytes / expand: %zu bytes ]\n"
                    "    report file [ %s ]\n",
                    m_bufferSize, m_expandSize, m_reportFile.c_str());
}

Measure::Measure(const char* reportFile) : m_reportFile(reportFileOf(reportFile)) {}

Measure::~Measure() {
    if (!m_dumped || m_recordCount > 0) dump();
}

void Measure::check(std::int32_t type, const char* name) {
    if (!m_recording) return;
    Info info{.type = type};
    getTime(info);
    if (m_debug) info.process = static_cast<std::int32_t>(processId());
    saveMeasureData(name, info);
}

void Measure::start() {
    if (!m_recording) return;
    const std::lock_guard lock(m_lock);
    const int level = ++m_levels[processId()];
    saveStep(level > 1 ? InfoType_NestedStart : InfoType_Start);
}

void Measure::stop() {
    if (!m_recording) return;
    const std::lock_guard lock(m_lock);
    const auto level = m_levels.find(processId());
    if (level == m_levels.end()) {
        std::fputs("Measure::stop:: can't find SchedInfo.\n", stderr);
        return;
    }
    const bool isLast = --level->second == 0;
    if (isLast) m_levels.erase(level);
    saveStep(isLast ? InfoType_Stop : InfoType_NestedStop);
}

void Measure::saveStep(std::int32_t type) {
    if (m_debug) saveMeasureData("", {.type = type, .seconds = static_cast<std::int32_t>(processId())});
}

bool Measure::getTime(_MeasureInfo& info) {
    using namespace std::chrono;
    const auto now = duration_cast<microseconds>(system_clock::now().time_since_epoch()).count();
    info.seconds = static_cast<std::int32_t>(now / 1000000);
    info.microseconds = static_cast<std::int32_t>(now % 1000000);
    return true;
}

void Measure::saveMeasureData(const char* name, const _MeasureInfo& info) {
    if (!m_recording) return;
    const std::lock_guard lock(m_lock);
    const auto needed = m_buffer.size() + std::strlen(name) + 1 + InfoSize;
    if (needed >= m_bufferSize) {
        if (needed >= m_bufferSize + m_expandSize) return;
        try {
            m_buffer.reserve(m_bufferSize + m_expandSize);
        } catch (const std::bad_alloc&) {
            std::fputs("Measure::saveMeasureData:: memory reallocate error.\n", stderr);
            return;
        }
        m_bufferSize += m_expandSize;
        ++m_growths;
    }
    BSTD::ByteWriter record(std::endian::little);
    record.terminatedText(name);
    write(record, info);
    m_buffer.insert(m_buffer.end(), record.view().begin(), record.view().end());
    ++m_recordCount;
}

std::vector<std::byte> Measure::makeBlock() {
    BSTD::ByteWriter block(std::endian::little);
    if (m_failed) return block.terminatedText("fatal error!\n").take();

    using Clock = std::chrono::steady_clock;
    const auto microseconds = [](Clock::duration time) {
        return static_cast<std::uint32_t>(
            std::chrono::duration_cast<std::chrono::microseconds>(time).count());
    };
    block.u32(m_growths);
    const auto begin = Clock::now();
    start();
    stop();
    block.u32(microseconds(Clock::now() - begin));
    const auto first = Clock::now();
    block.u32(microseconds(Clock::now() - first));
    return block.u32(1000).u32(m_recordCount).bytes(m_buffer).take();
}

void Measure::dump() {
    if (!m_recording && !m_failed) return;
    const std::lock_guard lock(m_lock);
    constexpr const char* Name = "~Measure";
    File file(std::fopen(m_reportFile.c_str(), "ab"));
    if (!file) return reportFailure(Name, "open", m_reportFile);
    const auto block = makeBlock();
    if (std::fwrite(block.data(), 1, block.size(), file.get()) != block.size())
        return reportFailure(Name, "write", m_reportFile);
    if (std::fclose(file.release()) != 0) return reportFailure(Name, "close", m_reportFile);
    m_buffer.clear();
    m_recordCount = 0;
    m_dumped = true;
    if (m_debug) std::puts("Measure class generate a report file.");
}

void Measure::loadMeasureData() {
    File file(std::fopen(m_reportFile.c_str(), "rb"));
    if (!file) return reportFailure("loadMeasureData", "open", m_reportFile);
    std::vector<std::byte> data;
    std::byte part[8192];
    while (const auto length = std::fread(part, 1, sizeof part, file.get()))
        data.insert(data.end(), part, part + length);
    if (std::ferror(file.get())) std::fputs("Measure::loadMeasureData:: read error.\n", stderr);

    for (BSTD::ByteReader reader(data, std::endian::little); reader.left() > 0;) {
        std::int32_t header[4];
        for (auto& word : header) word = static_cast<std::int32_t>(reader.u32());
        std::vector<std::string> names;
        std::vector<Info> infos;
        for (auto rest = reader.u32(); rest > 0 && reader.ok(); --rest) {
            names.emplace_back(reader.terminatedText());
            infos.push_back(readInfo(reader));
        }
        if (!reader.ok()) {
            std::fputs("Measure::loadMeasureData:: data format error.\n", stderr);
            return;
        }
        processMeasureData(header[0], header[1], header[2], header[3], names, infos);
    }
}

Measure& measureObject() {
    static Measure measure;
    return measure;
}

} // namespace UtilSrv
