/*
 * Builds the list of loggers that supply one reading per frame. Each logger is a ValueLogger made
 * of a name, a function that reads the current value and a function that creates the matching
 * statistics object. MakeTessalLoggers picks these by the configuration and by which sources
 * exist. The functions run long after it has returned, so they hold references and pointers to the
 * sources, which must outlive the loggers, but copies of the settings.
 */
#include "core/performance/TessalLoggers.h"

#include <malloc.h>

#include <functional>

#include "core/performance/DeviceMonitors.h"
#include "core/performance/SegmentedFrameTimer.h"
#include "data/game/TessalConfigData.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
using StatsMaker = std::function<std::unique_ptr<ITessalStats>()>;

// One class serves for all loggers, since they differ only in the two functions. The statistics
// function is called once for each marker that accepts a reading, so it must return a new object
// every time.
class ValueLogger final : public ITessalLogger {
public:
    ValueLogger(std::string name, std::function<float()> read, StatsMaker makeStats)
        : name(std::move(name)), read(std::move(read)), makeStats(std::move(makeStats)) {}
    float LogFrame() override { return read(); }
    std::unique_ptr<ITessalStats> CreateTessalStatsObject() const override { return makeStats(); }
    const std::string& GetName() const override { return name; }

private:
    std::string name;
    std::function<float()> read;
    StatsMaker makeStats;
};

std::unique_ptr<ITessalStats> MakeDefaultStats() {
    return std::make_unique<DefaultStats>();
}
std::unique_ptr<ITessalStats> MakeDeltaStats() {
    return std::make_unique<DeltaStats>();
}
}  // namespace

std::vector<std::unique_ptr<ITessalLogger>> MakeTessalLoggers(const LoggerConfigs& configs,
                                                              const TessalSources& sources) {
    std::vector<std::unique_ptr<ITessalLogger>> loggers;
    // The order of the calls to add is the order of the loggers, and so the order in which they
    // are read in a frame.
    auto add = [&](const LoggerData& config, const char* name, std::function<float()> read, StatsMaker makeStats) {
        if (config.enabled)
            loggers.push_back(std::make_unique<ValueLogger>(name, std::move(read), std::move(makeStats)));
    };
    // This refers to the caller's cache itself, not to the TessalSources object, which may be a
    // temporary.
    const FrameRateCache& rate = sources.frameRateCache;
    // Returns a function that makes the statistics, not the statistics themselves. The precision
    // is copied out of the configuration, while the cache is kept by reference so that the target
    // follows a changed frame rate. A targetShare of 1 means the whole frame time.
    auto frameTimes = [&rate](const LoggerData& config, float targetShare, bool higherIsBetter) -> StatsMaker {
        return [&rate, precision = config.histogramPrecision, targetShare, higherIsBetter] {
            return std::make_unique<FrameTimeStats>(rate, precision, targetShare, higherIsBetter);
        };
    };

    // Memory in use: what is handed out from the heap (uordblks) plus the blocks mapped separately
    // (hblkhd), in bytes.
    add(
        configs.allocatedMemoryLogger, "AllocatedMemoryLogger",
        [] {
            const auto memory = mallinfo2();
            return float(memory.uordblks + memory.hblkhd);
        },
        MakeDefaultStats);
    // The check is needed in addition to the enabled flag, because the function would otherwise
    // keep a null pointer and use it in the first frame.
    if (auto device = sources.androidMonitor) {
        add(
            configs.batteryTemperatureLogger, "BatteryTemperatureLogger",
            [device] { return device->BatteryTemperature(); }, MakeDefaultStats);
    }
    // A frame of 0.02 seconds reads as 50. A frame of zero length gives infinity, which markers
    // ignore.
    add(
        configs.frameRateLogger, "FrameRateLogger", [&rate] { return 1 / rate.lastFrameSeconds; },
        [&rate, precision = configs.frameRateLogger.histogramPrecision] {
            return std::make_unique<FrameRateStats>(rate, precision);
        });
    // In milliseconds, so a frame of 0.02 seconds reads as 20.
    add(
        configs.frameTimeLogger, "FrameTimeLogger", [&rate] { return rate.lastFrameSeconds * 1000; },
        frameTimes(configs.frameTimeLogger, 1, false));
    if (auto device = sources.androidMonitor) {
        // The monitor supplies a count, and DeltaStats reports by how much it changed while the
        // marker was measuring: a count that goes from 3 to 5 is reported as 2.
        auto addEvents = [&](const LoggerData& config, const char* name, MemoryEventType type) {
            add(config, name, [device, type] { return device->GetMemoryEventCount(type); }, MakeDeltaStats);
        };
        addEvents(configs.memoryLowEventLogger, "MemoryLowEventLogger", MemoryEventType::Low);
        addEvents(configs.memoryModerateEventLogger, "MemoryModerateEventLogger", MemoryEventType::Moderate);
        addEvents(configs.memoryCriticalEventLogger, "MemoryCriticalEventLogger", MemoryEventType::Critical);
        addEvents(configs.memoryBackgroundEventLogger, "MemoryBackgroundEventLogger", MemoryEventType::Background);
    }
    if (auto memory = sources.nativeMemoryMonitor) {
        add(
            configs.nativeMemoryLogger, "NativeMemoryLogger", [memory] { return memory->LatestReading(); },
            MakeDefaultStats);
    }
    // Memory obtained from the system, whether in use or not: arena takes the place of uordblks,
    // so free heap space is included.
    add(
        configs.reservedMemoryLogger, "ReservedMemoryLogger",
        [] {
            const auto memory = mallinfo2();
            return float(memory.arena + memory.hblkhd);
        },
        MakeDefaultStats);
    if (auto timer = sources.segmentedFrameTimer) {
        // Turns a time in seconds into a logger in milliseconds. The part of the frame that the
        // segment may take comes from its own configuration: a share of 0.5 at 50 frames per
        // second makes the target 10 ms. Until the timer has measured a whole frame the readings
        // are NaN, which markers ignore.
        auto addSegment = [&](const LoggerData& config, const char* name, bool higherIsBetter, auto seconds) {
            add(
                config, name, [timer, seconds] { return float(seconds(*timer) * 1000); },
                frameTimes(config, config.frameTimeTargetPercentage, higherIsBetter));
        };
        using Timer = SegmentedFrameTimer;
        // Idle time is the wait, the whole frame minus the CPU's part: 20 ms with 14 ms of work
        // leave 6 ms. It is the one segment where more is better, since it is time to spare.
        addSegment(configs.segmentedIdleTimeLogger, "SegmentedIdleTimeLogger", true, [](const Timer& frame) {
            return frame.LastFrameRoundtripInterval() - frame.LastTotalCPUInterval();
        });
        addSegment(configs.segmentedOtherTimeLogger, "SegmentedOtherTimeLogger", false,
                   [](const Timer& frame) { return frame.LastOtherInterval(); });
        addSegment(configs.segmentedRenderTimeLogger, "SegmentedRenderTimeLogger", false,
                   [](const Timer& frame) { return frame.LastRenderInterval(); });
        addSegment(configs.segmentedUpdateTimeLogger, "SegmentedUpdateTimeLogger", false,
                   [](const Timer& frame) { return frame.LastUpdateInterval(); });
    }
    if (auto device = sources.androidMonitor) {
        add(
            configs.thermalStatusLogger, "ThermalStatusLogger", [device] { return device->ThermalStatus(); },
            MakeDefaultStats);
    }
    // Counts only the heap's blocks in use, without the separately mapped ones that
    // AllocatedMemoryLogger adds.
    add(configs.totalGCLogger, "TotalGCLogger", [] { return float(mallinfo2().uordblks); }, MakeDefaultStats);
    return loggers;
}

}  // namespace Stratolance
