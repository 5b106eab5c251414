#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/performance/TessalStats.h"

namespace Stratolance {

struct LoggerConfigs;
class NativeMemoryMonitor;
class SegmentedFrameTimer;
class TessalAndroidMonitor;

/// Supplies one reading per frame. Its name is part of the reported statistic's name.
class ITessalLogger {
public:
    virtual ~ITessalLogger() = default;
    virtual float LogFrame() = 0;
    virtual std::unique_ptr<ITessalStats> CreateTessalStatsObject() const = 0;
    virtual const std::string& GetName() const = 0;
};

/// Objects that the loggers read from. Pointers are null if no enabled logger needs them or the device lacks them.
struct TessalSources {
    const FrameRateCache& frameRateCache;
    const SegmentedFrameTimer* segmentedFrameTimer = nullptr;
    const TessalAndroidMonitor* androidMonitor = nullptr;
    const NativeMemoryMonitor* nativeMemoryMonitor = nullptr;
};

/// Creates the enabled loggers, always in the same order. Leaves out those whose source is null.
std::vector<std::unique_ptr<ITessalLogger>> MakeTessalLoggers(const LoggerConfigs& configs,
                                                              const TessalSources& sources);

}  // namespace Stratolance
