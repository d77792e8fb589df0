/*
 * Tests a monitor that reads two meter values from the tone generator and shows them as segments.
 * Meters takes the place of the tone generator: switching the monitor on and running enough cycles
 * lead to requests, which it counts and answers with readings set beforehand. What the monitor
 * made of them is read back from Value1 and Value2.
 */
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

namespace CMA {

namespace {

using namespace ADD::OstraMonitorParam8;

// A tone generator that answers every request for meters with the same readings.
class Meters : public SendMessageBridge {
public:
    void sendTgCommand(std::uint32_t code, std::uint8_t* data) override {
        if (code != 0xF4308004) return;
        // Has to be kept before the loop, which writes the two readings, high byte first, over the
        // same four bytes.
        request = hexText({data, 4});
        ++requests;
        for (const auto reading : {first, second}) {
            *data++ = reading >> 8;
            *data++ = reading & 0xFF;
        }
    }

    std::uint16_t first = 0;
    std::uint16_t second = 0;
    std::string request;
    int requests = 0;
};

class OstraMonitor : public testing::Test {
protected:
    OstraMonitor() {
        effect.write(EffectParameterSpecTableInterface::Type, Compressor);
        monitor.write(Effect, 1);
    }

    // The meter is chosen in the effect and in the monitor before the switch goes on, so that the
    // request is for the new meter.
    void watch(std::uint8_t meter) {
        effect.write(MeterSelect, meter);
        monitor.write(Type, meter);
        monitor.write(Switch, 1);
    }
    std::pair<int, int> shown() { return {monitor.value(Value1), monitor.value(Value2)}; }

    static constexpr std::uint16_t Compressor = 2;
    static constexpr std::uint16_t MeterSelect = 10;

    Meters meters;
    BackEnd backEnd{&meters};
    Assistant& assistant = *backEnd.assistant;
    ModelParams<std::uint8_t>& monitor = assistant.getAdditionalModel()->ostra.monitor.getElement(0)->param8;
    ModelParams<std::uint16_t>& effect = assistant.getMultiModel()->masterEffect.param16;
};

TEST_F(OstraMonitor, ShowsLevelsInSegments) {
    monitor.write(OutMeterAdjustment, 1);
    monitor.write(OutMeterOffset, 0);
    const std::pair<std::uint16_t, int> cases[] = {{0, 0}, {32767, 31}, {16384, 19}, {65535, 31}, {104, 1}};
    for (const auto& [reading, segments] : cases) {
        meters.first = reading;
        // Off first, so that watch switches on anew and fetches the new reading. Only the first
        // reading varies, hence the 0 in the expected pair.
        monitor.write(Switch, 0);
        watch(0);
        EXPECT_EQ(shown(), std::pair(segments, 0)) << reading;
    }
    EXPECT_EQ(meters.request, "01 00 00 01");
}

TEST_F(OstraMonitor, ReadsWhileItIsOn) {
    watch(1);
    EXPECT_EQ(meters.requests, 1);
    monitor.writeAnyway(Switch, 1);
    // Fifty cycles pass without a request, and the next one makes it.
    for (int i = 0; i < 50; ++i) assistant.cycleOstraMonitoring();
    EXPECT_EQ(meters.requests, 1);
    assistant.cycleOstraMonitoring();
    EXPECT_EQ(meters.requests, 2);
    // A change of part switches the monitor off, so even 99 cycles add no request.
    monitor.write(Part, 3);
    EXPECT_EQ(monitor.value(Switch), 0);
    for (int i = 0; i < 99; ++i) assistant.cycleOstraMonitoring();
    EXPECT_EQ(meters.requests, 2);
}

TEST_F(OstraMonitor, ShowsNothingOfAPartWithoutInsertionEffect) {
    monitor.write(Effect, 0);
    monitor.write(Part, 15);
    assistant.getInsertionUnitTool()->setUnitPart(7, InsertionUnitManagementTool::FreeUnit);
    // A 9 that is there beforehand shows that the values are cleared, although no request is sent.
    monitor.write(Value1, 9);
    monitor.write(Switch, 1);
    EXPECT_EQ(shown(), std::pair(0, 0));
    EXPECT_EQ(meters.requests, 0);
}

} // namespace

} // namespace CMA
