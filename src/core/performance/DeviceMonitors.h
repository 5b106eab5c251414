#pragma once

#include <array>
#include <limits>

namespace Engine {
class World;
}

namespace Stratolance {

class SegmentedFrameTimer;

/// Counts of the system's warnings that memory is short; each is the place of that count among the device's figures.
enum class MemoryEventType { Low = 2, Moderate = 3, Critical = 4, Background = 5 };

/// What only the device's system knows: heat and memory warnings. Asked rarely. A device without such a class is not
/// running, which is no fault.
class TessalAndroidMonitor {
public:
    TessalAndroidMonitor(Engine::World& world, float sampleInterval);

    bool Running() const { return javaMonitor != nullptr; }
    void Update();

    float BatteryTemperature() const { return latestMetrics[0]; }
    float ThermalStatus() const { return latestMetrics[1]; }
    float GetMemoryEventCount(MemoryEventType type) const { return latestMetrics[size_t(type)]; }

private:
    Engine::World& world;
    const char* javaMonitor = nullptr;
    double nextUpdate = 0;
    float sampleInterval;
    std::array<float, 6> latestMetrics;
};

/// The memory that the process holds, in the machine and on disk. Read rarely.
class NativeMemoryMonitor {
public:
    NativeMemoryMonitor(Engine::World& world, float sampleInterval);
    void Update();
    /// Bytes; no number when it can't be read.
    float LatestReading() const { return latestReading; }

private:
    Engine::World& world;
    double nextTime = 0;
    float sampleInterval, latestReading = 0;
};

/// The share of frames that took too long.
class SlowSessionMonitor {
public:
    SlowSessionMonitor(const SegmentedFrameTimer& timer, float threshold)
        : timer(timer), slowSessionThreshold(threshold) {}
    void Update();
    float GetSlowSessionPercentile() const { return float(slowSessionFrameCount) / float(sampleCount); }

private:
    const SegmentedFrameTimer& timer;
    float slowSessionThreshold;
    int sampleCount = 0, slowSessionFrameCount = 0;
};

}  // namespace Stratolance
