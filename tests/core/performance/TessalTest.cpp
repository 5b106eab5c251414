/*
 * Checks how frame timings become figures, from the single statistics classes up to the recorded
 * profile. The plain tests feed FrameTimeStats by hand, time real frames, or insert systems into a
 * player loop. The fixture tests drive the static Tessal interface through simulated frames: a
 * configuration is applied, a marker names the section being measured, frames run, and the figures
 * come back as strings under marker, logger and figure names. The last two tests attach a streamer
 * and read the file it leaves in the world's data folder.
 */
#include "core/performance/SegmentedFrameTimer.h"
#include "core/performance/Tessal.h"

#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

#include "core/performance/PlayerLoopHelper.h"
#include "core/performance/ProfileReport.h"
#include "core/performance/TessalMathUtils.h"
#include "core/performance/TessalStats.h"
#include "core/performance/TessalStreamers.h"
#include "data/game/TessalConfigData.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"

using namespace Stratolance;
using testing::FloatNear;

namespace {

// Turns the list of figures into a map by name, where a repeated name keeps its last value. The
// tests index it with [], which inserts 0 for a name that was not reported.
std::map<std::string, float> StatsOf(const ITessalStats& stats) {
    std::vector<TessalStat> list;
    stats.PopulateStats(list);
    std::map<std::string, float> result;
    for (auto& one : list) result[std::string(one.name)] = one.value;
    return result;
}

TEST(TessalStats, FramesBetterThanTheTargetCountAsOnTarget) {
    const FrameRateCache sixty{60};
    FrameTimeStats stats(sixty, 2, 1, false);
    for (float milliseconds : {10.0f, 20.0f, 16.0f}) stats.AddMeasurement(milliseconds);
    auto figures = StatsOf(stats);
    // The target is 1000 / 60 = 16.667 ms. Only the 20 ms frame misses it, by 3.333 ms, and that
    // spread over three samples gives 1.111. The frames of 10 and 16 ms add nothing.
    EXPECT_THAT(figures["Mae"], FloatNear(1.111f, 0.001f));
    // Fits frames held at the target: 16.667, 20, 16.667 has steps of 3.333 up and down. The raw
    // values would give steps of 10 and 4. Min, in contrast, is the raw 10.
    EXPECT_THAT(figures["Vrb"], FloatNear(3.3333f, 0.001f));
    EXPECT_EQ(figures["Min"], 10);
    EXPECT_TRUE(std::isnan(figures["Med"])) << "three samples are too few for a median";

    stats.ClearData();
    for (float milliseconds : {15.0f, 16.0f, 16.2f, 16.4f, 500.0f}) stats.AddMeasurement(milliseconds);
    figures = StatsOf(stats);
    // The sorted middle value is 16.2, which falls into the bucket from 16 to 16.5, so its centre
    // 16.25 is reported.
    EXPECT_FLOAT_EQ(figures["Med"], 16.25f) << "the middle of a histogram bucket, which is half a millisecond wide";
    // Four of the five samples lie close together and the 500 ms outlier does not: 4 / 5 = 0.8.
    EXPECT_FLOAT_EQ(figures["Stb"], 0.8f);
    EXPECT_EQ(figures["Max"], 500);
}

TEST(TessalStats, CountsNoMissedFramesWithoutATargetRate) {
    const FrameRateCache none{0};
    FrameTimeStats time(none, 1, 1, false), idle(none, 1, 0.1f, true);
    for (float value : {10.0f, 30.0f, 20.0f}) time.AddMeasurement(value), idle.AddMeasurement(value);
    EXPECT_EQ(StatsOf(time)["Mae"], 0);
    EXPECT_EQ(StatsOf(idle)["Mae"], 0);
}

TEST(SegmentedFrameTimer, CountsTheWaitForTheNextFrameAsIdle) {
    // Real time is needed here because the wait for the next frame has to really pass for the
    // timer to see it.
    Engine::World world({.realTime = true});
    SegmentedFrameTimer timer(world);
    world.Time().SetTargetFrameRate(50);
    double longestIdle = 0;  // a frame that begins late on a busy machine is followed by a shorter one
    for (int frame = 0; frame < 8; ++frame) {
        world.RunFrame();
        longestIdle = std::max(longestIdle, timer.LastFrameRoundtripInterval() - timer.LastTotalCPUInterval());
    }
    // At 50 frames a second a frame lasts 20 ms and the empty world needs little of it, so at
    // least one frame should idle for more than 10 ms.
    EXPECT_GT(longestIdle, 0.01);
}

// Positions refer to the list as passed in. Inserting New1, New2 and New3 in this order must not
// shift the places that later entries refer to.
TEST(PlayerLoop, InsertsSystemsWhereTheirNeighbourStoodBefore) {
    struct A {};
    struct B {};
    struct C {};
    struct New1 {};
    struct New2 {};
    struct New3 {};
    struct Missing {};
    using enum PlayerLoopInsertionPoint;
    using Order = std::vector<std::type_index>;
    auto system = [](std::type_index id) { return Engine::LoopSystem{id, {}, {}}; };
    const std::vector<Engine::LoopSystem> list{system(typeid(A)), system(typeid(B)), system(typeid(C))};
    auto ids = [](const std::vector<Engine::LoopSystem>& systems) {
        std::vector<std::type_index> result;
        for (auto& one : systems) result.push_back(one.id);
        return result;
    };
    EXPECT_EQ(ids(PlayerLoopHelper::InsertPlayerLoopSystemsIntoArray(
                  list, {{system(typeid(New1)), AfterReference, typeid(C)},
                         {system(typeid(New2)), Beginning},
                         {system(typeid(New3)), BeforeReference, typeid(B)}})),
              Order({typeid(New2), typeid(A), typeid(New3), typeid(B), typeid(C), typeid(New1)}));
    // With a neighbour that is not in the list, BeforeReference falls back to the front and
    // AfterReference to the end, so the system is not lost.
    EXPECT_EQ(ids(PlayerLoopHelper::InsertPlayerLoopSystemsIntoArray(
                  list, {{system(typeid(New1)), BeforeReference, typeid(Missing)},
                         {system(typeid(New2)), AfterReference, typeid(Missing)}})),
              Order({typeid(New1), typeid(A), typeid(B), typeid(C), typeid(New2)}));
}

// Gives each test its own world and a configuration in which one sample is enough for a report and
// only the frame time logger has been switched on. Tests adjust the configuration before they pass
// it to Configure.
struct TessalTest : testing::Test {
    Engine::World world;
    TessalConfig config;

    TessalTest() {
        config.minimumSamples = 1;
        config.loggers.frameTimeLogger.enabled = true;
    }
    // Runs frames of a given simulated length, so 0.01 seconds shows up as exactly 10 ms in the
    // figures.
    void Frames(int count, double seconds) {
        for (int i = 0; i < count; ++i) world.RunFrame(seconds);
    }
};

TEST_F(TessalTest, EachMarkerHasFiguresOfItsOwn) {
    EXPECT_TRUE(Tessal::GetQuarnFormattedData().empty()) << "nothing is configured yet";
    // A marker started before Configure is kept and gets figures once the configuration arrives.
    Tessal::StartMarker("Match Scene_1");
    Tessal::Configure(config);
    Frames(3, 0.01);
    Tessal::StartMarker("Hangar");
    // Stops the older marker while Hangar is running. Each keeps its own maximum, 10 and 50 ms, so
    // stopping one must not end the other.
    Tessal::StopMarker("Match Scene_1");
    Frames(3, 0.05);
    auto data = Tessal::GetQuarnFormattedData();
    // Keys are built from the marker name without its space and underscore, then the logger and
    // the figure.
    ASSERT_TRUE(data.contains("MatchScene1_FrameTimeLogger_Max"));
    EXPECT_EQ(data.at("MatchScene1_FrameTimeLogger_Max"), "10");
    EXPECT_EQ(data.at("Hangar_FrameTimeLogger_Max"), "50");
    // A figure that cannot be computed is left out of the data instead of being written as a
    // number.
    EXPECT_FALSE(data.contains("Hangar_FrameTimeLogger_Med"));

    // Clearing with true also stops recording under Hangar: three more frames leave the data
    // empty.
    Tessal::ClearData(true);
    Frames(3, 0.05);
    EXPECT_TRUE(Tessal::GetQuarnFormattedData().empty());
}

TEST_F(TessalTest, FirstReadingsAfterAStartOrAFocusChangeAreDropped) {
    config.warmUpFrames = 2;
    Tessal::Configure(config);
    Tessal::StartMarker("Hangar");
    // These two frames use up the warm-up of 2. If one of them were counted, the maximum would be
    // 500 instead of 10.
    Frames(2, 0.5);
    Frames(1, 0.01);
    // Losing the focus starts the warm-up again, so the next two slow frames are dropped as well.
    world.OnFocus(false);
    Frames(2, 0.5);
    Frames(1, 0.01);
    EXPECT_EQ(Tessal::GetQuarnFormattedData().at("Hangar_FrameTimeLogger_Max"), "10");
}

TEST_F(TessalTest, ReportsTemperatureOnlyIfTheDeviceMeasuresIt) {
    config.loggers.thermalStatusLogger.enabled = config.loggers.memoryLowEventLogger.enabled = true;
    config.loggers.segmentedUpdateTimeLogger.enabled = config.subsystems.slowSessionMonitor.enabled = true;
    {
        // A second world without the monitor classes stands for a device with no sensors. The
        // thermal and memory figures must be absent although their loggers are enabled, while the
        // update time and slow session figures do not depend on the device.
        Engine::World plain;
        Tessal::Configure(config);
        Tessal::StartMarker("Hangar");
        plain.RunFor(0.1);
        EXPECT_FALSE(Tessal::GetQuarnFormattedData().contains("Hangar_ThermalStatusLogger_Max"));
        EXPECT_FALSE(Tessal::GetQuarnFormattedMetadata(false).contains("MemoryLowEventCount"));
        EXPECT_TRUE(Tessal::GetQuarnFormattedData().contains("Hangar_SegmentedUpdateTimeLogger_Max"));
        EXPECT_TRUE(Tessal::GetQuarnFormattedMetadata(false).contains("SlowSessionPercentile"));
    }
    // Captured by reference below, so raising it later changes what the device answers on the next
    // query.
    int warnings = 3;
    auto phone = [&](std::string_view method, auto&, auto&) {
        return method == "getMetrics" ? Engine::Json{31.5, 2, warnings, 0, 0, 0} : Engine::Json(true);
    };
    Engine::Device::Of(world).SetClass("TessalAndroidMonitorThermal", phone);
    Engine::Device::Of(world).SetClass("TessalAndroidMonitor", phone);
    Tessal::Configure(config);
    Tessal::StartMarker("Hangar");
    Frames(2, 0.1);
    warnings = 5;
    // Six simulated seconds leave time for the device to be asked again after the count has
    // changed.
    Frames(60, 0.1);
    EXPECT_EQ(Tessal::GetQuarnFormattedData().at("Hangar_ThermalStatusLogger_Max"), "2");
    // The logger reports the increase since its first reading, 5 - 3 = 2, whereas the metadata
    // below holds the device's total of 5.
    EXPECT_EQ(Tessal::GetQuarnFormattedData().at("Hangar_MemoryLowEventLogger_Max"), "2");
    EXPECT_EQ(Tessal::GetQuarnFormattedMetadata(false, "High").at("MemoryLowEventCount"), "5");
}

TEST_F(TessalTest, TheReportListsSlowFrames) {
    Tessal::Configure(config);
    auto& streamer = Engine::Entity::Create("Profile").Add<TessalProfilingStreamer>();
    Frames(2, 0.9);
    Tessal::StopMarker("Hangar");  // This marker was never started, so the frames before the match belong to no marker.
    Tessal::StartMarker("desert");
    Frames(4, 0.02);
    Frames(1, 0.5);
    Tessal::StopMarker("desert");
    Frames(1, 0.9);
    // The file is opened only after the streamer's entity was destroyed and one more frame has
    // run.
    streamer.Owner().Destroy();
    Frames(1, 0.1);
    std::ifstream file(world.Options().data / "tessal_readings.bin", std::ios::binary);
    const std::string report = ReportProfile(file);
    // Four frames of 20 ms and one of 500 ms belong to desert. The 900 ms frames on either side of
    // the marker must not be listed.
    EXPECT_TRUE(report.starts_with("desert: 5 frames")) << report;
    EXPECT_NE(report.find(" 500.0 "), std::string::npos) << report;
    EXPECT_EQ(report.find("900.0"), std::string::npos) << report;

    std::istringstream other("PNG or anything else");
    // Input that does not begin like a recording is refused with an exception rather than reported
    // as an empty profile.
    EXPECT_THROW(ReportProfile(other), std::runtime_error);
}

TEST_F(TessalTest, TheProfileContainsEveryFrame) {
    config.loggers.frameRateLogger.enabled = true;
    Tessal::Configure(config);
    auto& streamer = Engine::Entity::Create("Profile").Add<TessalProfilingStreamer>();
    Tessal::StartMarker("Hangar");
    Frames(3, 0.1);
    streamer.Owner().Destroy();
    Frames(1, 0.1);
    std::ifstream file(world.Options().data / "tessal_readings.bin", std::ios::binary);
    const std::string content{std::istreambuf_iterator<char>(file), {}};
    // The header is a four-byte count, lowest byte first, followed by each logger's name after a
    // byte with its length. Both names have 15 characters, so the header takes 4 + 2 * 16 = 36
    // bytes.
    std::string layout(4, '\0');
    layout[0] = 2;
    for (const char* name : {"FrameRateLogger", "FrameTimeLogger"}) layout.append(1, char(15)).append(name);
    EXPECT_EQ(content.substr(0, layout.size()), layout);
    // The marker's entry starts with byte 1, then the length 6 and the name, 8 bytes together.
    EXPECT_EQ(content.substr(layout.size(), 8), "\1\6Hangar");
    // Four frames ran, including the one after Destroy. Each takes 9 bytes, a leading byte and
    // four for each of the two loggers, so the file has 36 + 8 + 36 = 80 bytes.
    EXPECT_EQ(content.size(), layout.size() + 8 + 4 * 9);
    float milliseconds = 0;
    std::memcpy(&milliseconds, content.data() + layout.size() + 8 + 5, 4);
    EXPECT_EQ(content[layout.size() + 8], 0);
}

}  // namespace
