#pragma once

#include <array>
#include <limits>

namespace Engine {
class World;
}

namespace Stratolance {

class SegmentedFrameTimer;

/// Kinds of low-memory warnings from the system. The value is the index of the kind's counter in the readings of
/// TessalAndroidMonitor.
enum class MemoryEventType { Low = 2, Moderate = 3, Critical = 4, Background = 5 };

/// Reads the temperature and low-memory warnings from the device's system every few seconds. Running() is false if the
/// device doesn't provide them.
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

/// Measures the memory of this process every few seconds, including what was swapped to disk.
class NativeMemoryMonitor {
public:
    NativeMemoryMonitor(Engine::World& world, float sampleInterval);
    void Update();
    /// Bytes. NaN if the memory can't be read.
    float LatestReading() const { return latestReading; }

private:
    Engine::World& world;
    double nextTime = 0;
    float sampleInterval, latestReading = 0;
};

/// Measures the fraction of frames that took longer than a threshold.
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
