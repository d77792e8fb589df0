#include "platform/environment.h"
#include "syssrv/utilsrv/measure.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

namespace {

using namespace UtilSrv;

class Report : public Measure {
public:
    using Measure::Measure;
    void processMeasureData(std::int32_t growths, std::int32_t, std::int32_t, std::int32_t thousand,
                            const std::vector<std::string>& names,
                            const std::vector<_MeasureInfo>& infos) override {
        text += std::to_string(growths) + "/" + std::to_string(thousand) + ":";
        for (std::size_t i = 0; i < names.size(); ++i) {
            text += names[i] + std::to_string(infos[i].type) + " ";
            EXPECT_GE(infos[i].microseconds, 0);
        }
    }
    std::string text;
};

class Measuring : public testing::Test {
protected:
    Measuring() {
        setEnvironmentVariable("MEASURE_REPORT_FILE", file);
        setEnvironmentVariable("MEASURE_MEMORY_SIZE", "64");
        setEnvironmentVariable("MEASURE_MEMORY_EXPAND_SIZE", "32");
    }
    ~Measuring() override {
        for (const auto* name :
             {"MEASURE_REPORT_FILE", "MEASURE_MEMORY_SIZE", "MEASURE_MEMORY_EXPAND_SIZE", "MEASURE_DEBUG"})
            unsetEnvironmentVariable(name);
        std::filesystem::remove(file);
    }
    std::string read() {
        Report report(nullptr);
        report.loadMeasureData();
        return report.text;
    }
    const std::string file =
        std::filesystem::temp_directory_path() / ("measure_test-" + std::to_string(processId()));
};

TEST_F(Measuring, KeepsEveryDump) {
    {
        Measure measure;
        measure.check(100, "load");
        measure.dump();
        measure.check(101, "a");
        measure.check(102, "bcdefg"); // makes the memory grow
        measure.check(103, "too long a name for the memory that is left, even when it grows once more");
    }
    EXPECT_EQ(read(), "0/1000:load100 1/1000:a101 bcdefg102 ");
    std::filesystem::resize_file(file, std::filesystem::file_size(file) - 1);
    EXPECT_EQ(read(), "0/1000:load100 ") << "the second block is cut";
    EXPECT_TRUE(Measure().isRemoveReportFile());
}

TEST_F(Measuring, TellsHowStepsAreNested) {
    setEnvironmentVariable("MEASURE_DEBUG", "ON");
    setEnvironmentVariable("MEASURE_MEMORY_SIZE", "1000");
    {
        Measure measure;
        measure.start();
        measure.start();
        measure.stop();
        measure.stop();
        measure.stop(); // one too many
    }
    EXPECT_EQ(read(), "0/1000:4 6 7 5 4 5 ") << "the last two are the dump's own";
}

TEST_F(Measuring, WritesNothingUnlessItIsAskedFor) {
    unsetEnvironmentVariable("MEASURE_MEMORY_SIZE");
    {
        Measure measure;
        measure.check(1, "a");
        measure.start();
        measure.stop();
        measure.dump();
    }
    EXPECT_FALSE(std::filesystem::exists(file));
}

} // namespace
