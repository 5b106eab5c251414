/*
 * Holds the performance monitor's settings as a tree of plain structures. TessalConfig is the root
 * and contains the loggers and subsystems, while TessalConfigData gives access to the tree and
 * prints it. Until a configuration supplies values, the defaults leave the switches off and the
 * numbers at zero.
 */
#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

// Settings of one logger. The loggers share this type, so a new field applies to all of them.
struct LoggerData {
    bool enabled = false;
    int histogramPrecision = 0;
    float frameTimeTargetPercentage = 0;

    void Describe(Engine::Fields& fields);
};

struct LoggerConfigs {
    LoggerData allocatedMemoryLogger, batteryTemperatureLogger, frameRateLogger, frameTimeLogger;
    LoggerData memoryLowEventLogger, memoryModerateEventLogger, memoryCriticalEventLogger, memoryBackgroundEventLogger;
    LoggerData nativeMemoryLogger, reservedMemoryLogger;
    LoggerData segmentedIdleTimeLogger, segmentedOtherTimeLogger, segmentedRenderTimeLogger, segmentedUpdateTimeLogger;
    LoggerData thermalStatusLogger, totalGCLogger;

    void Describe(Engine::Fields& fields);
};

// Has no switch of its own, unlike SlowSessionData.
struct SubsystemData {
    float sampleInterval = 0;
    void Describe(Engine::Fields& fields) { fields("SampleInterval", sampleInterval); }
};

struct SlowSessionData {
    bool enabled = false;
    float slowSessionInterval = 0;
    void Describe(Engine::Fields& fields) { fields("Enabled", enabled)("SlowSessionInterval", slowSessionInterval); }
};

struct SubsystemConfigs {
    SubsystemData nativeMemoryMonitor, androidMonitor;
    SlowSessionData slowSessionMonitor;

    void Describe(Engine::Fields& fields);
};

struct TessalConfig {
    bool enabled = false;
    int warmUpFrames = 0, minimumSamples = 0;
    LoggerConfigs loggers;
    SubsystemConfigs subsystems;

    void Describe(Engine::Fields& fields);
};

/// Configuration of the performance monitor.
class TessalConfigData : public RemoteConfigurableData<TessalConfig> {
public:
    // Returns a reference to the configuration that the base class holds, not a copy.
    const TessalConfig& Config() const { return RemoteConfig(); }
    /// Returns most of the settings as readable text.
    std::string ToString() const;
};

}  // namespace Stratolance
