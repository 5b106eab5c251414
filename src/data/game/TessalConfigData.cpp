/*
 * Maps the performance monitor's settings to named fields and prints them as text.
 * TessalConfig::Describe passes the loggers and subsystems on as nested structures, and each of
 * these names its own values. ToString reads the current configuration through Config() and
 * appends block after block to one string, leaving out the details of disabled loggers.
 */
#include "data/game/TessalConfigData.h"

#include "engine/base/Format.h"

using Engine::Format;

namespace Stratolance {

// The strings name the values independently of the members, so renaming a member must not change
// its string.
void LoggerData::Describe(Engine::Fields& fields) {
    fields("Enabled", enabled)("HistogramPrecision", histogramPrecision);
    fields("FrameTimeTargetPercentage", frameTimeTargetPercentage);
}

// A logger added to the structure needs an entry here too, or the description leaves it out.
void LoggerConfigs::Describe(Engine::Fields& fields) {
    fields("AllocatedMemoryLogger", allocatedMemoryLogger)("BatteryTemperatureLogger", batteryTemperatureLogger);
    fields("FrameRateLogger", frameRateLogger)("FrameTimeLogger", frameTimeLogger);
    fields("MemoryLowEventLogger", memoryLowEventLogger)("MemoryModerateEventLogger", memoryModerateEventLogger);
    fields("MemoryCriticalEventLogger", memoryCriticalEventLogger);
    fields("MemoryBackgroundEventLogger", memoryBackgroundEventLogger);
    fields("NativeMemoryLogger", nativeMemoryLogger)("ReservedMemoryLogger", reservedMemoryLogger);
    fields("SegmentedIdleTimeLogger", segmentedIdleTimeLogger)("SegmentedOtherTimeLogger", segmentedOtherTimeLogger);
    fields("SegmentedRenderTimeLogger", segmentedRenderTimeLogger);
    fields("SegmentedUpdateTimeLogger", segmentedUpdateTimeLogger);
    fields("ThermalStatusLogger", thermalStatusLogger)("TotalGCLogger", totalGCLogger);
}

void SubsystemConfigs::Describe(Engine::Fields& fields) {
    fields("NativeMemoryMonitor", nativeMemoryMonitor)("AndroidMonitor", androidMonitor);
    fields("SlowSessionMonitor", slowSessionMonitor);
}

void TessalConfig::Describe(Engine::Fields& fields) {
    fields("Enabled", enabled)("WarmUpFrames", warmUpFrames)("MinimumSamples", minimumSamples);
    fields("Loggers", loggers)("Subsystems", subsystems);
}

std::string TessalConfigData::ToString() const {
    // The references taken below point into this configuration, so none of the settings are
    // copied.
    const TessalConfig& config = Config();
    const SlowSessionData& slow = config.subsystems.slowSessionMonitor;
    std::string text = Format("[TessalConfiguration]\nEnabled: {0}\nWarm-up Frames: {1}\nMinimum Samples: {2}",
                              config.enabled, config.warmUpFrames, config.minimumSamples);
    text += Format("\nLoggers: \n\t\tEnabled: {0}", slow.enabled);
    // The interval is listed only while the monitor is enabled.
    if (slow.enabled) text += Format("\n\t\tSlow Session Interval: {0}", slow.slowSessionInterval);

    // Appends to the text, which it captures by reference. SubsystemData has no switch, so the
    // interval is printed in every case.
    auto addSubsystem = [&](const char* name, const SubsystemData& subsystem) {
        text += Format("\n\t{0}\n\t\tSample Interval: {1}", name, subsystem.sampleInterval);
    };
    addSubsystem("NativeMemoryMonitor", config.subsystems.nativeMemoryMonitor);
    addSubsystem("AndroidMonitor", config.subsystems.androidMonitor);

    const LoggerConfigs& all = config.loggers;
    // Pairs each label with a reference to its settings. The order here is the order in the text,
    // and a logger that isn't in this table, such as thermalStatusLogger, doesn't appear.
    const std::pair<const char*, const LoggerData&> loggers[] = {
        {"AllocatedMemoryLogger", all.allocatedMemoryLogger},
        {"BatteryTemperatureLogger", all.batteryTemperatureLogger},
        {"FrameRateLogger", all.frameRateLogger},
        {"FrameTimeLogger", all.frameTimeLogger},
        {"NativeMemoryLogger", all.nativeMemoryLogger},
        {"ReservedMemoryLogger", all.reservedMemoryLogger},
        {"SegmentedIdleTimeLogger", all.segmentedIdleTimeLogger},
        {"SegmentedOtherTimeLogger", all.segmentedOtherTimeLogger},
        {"SegmentedRenderTimeLogger", all.segmentedRenderTimeLogger},
        {"SegmentedUpdateTimeLogger", all.segmentedUpdateTimeLogger},
        {"TotalGCLogger", all.totalGCLogger}};
    for (auto& [name, logger] : loggers) {
        text += Format("\n\t{0}\n\t\tEnabled: {1}", name, logger.enabled);
        // A disabled logger gets two lines, its name and its state. An enabled one gets four, as
        // the precision and the target follow.
        if (!logger.enabled) continue;
        text += Format("\n\t\tHistogram Precision: {0}\n\t\tFrame Time Target Percentage: {1}",
                       logger.histogramPrecision, logger.frameTimeTargetPercentage);
    }
    return text;
}

}  // namespace Stratolance
