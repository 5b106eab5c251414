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

/// A source of one reading a frame. Its name becomes part of what is reported.
class ITessalLogger {
public:
    virtual ~ITessalLogger() = default;
    virtual float LogFrame() = 0;
    virtual std::unique_ptr<ITessalStats> CreateTessalStatsObject() const = 0;
    virtual const std::string& GetName() const = 0;
};

/// What the loggers read. The optional ones are null when nothing needs them.
struct TessalSources {
    const FrameRateCache& frameRateCache;
    const SegmentedFrameTimer* segmentedFrameTimer = nullptr;
    const TessalAndroidMonitor* androidMonitor = nullptr;
    const NativeMemoryMonitor* nativeMemoryMonitor = nullptr;
};

/// The enabled loggers whose sources there are, always in the same order.
std::vector<std::unique_ptr<ITessalLogger>> MakeTessalLoggers(const LoggerConfigs& configs,
                                                              const TessalSources& sources);

}  // namespace Stratolance
