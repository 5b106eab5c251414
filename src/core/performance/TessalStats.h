#pragma once

#include <chrono>
#include <limits>
#include <optional>
#include <string_view>
#include <vector>

#include "core/performance/Histogram.h"

namespace Stratolance {

struct TessalStat {
    std::string_view name;
    float value = 0;
};

/// Statistics of a series of readings. The readings themselves aren't stored.
class ITessalStats {
public:
    virtual ~ITessalStats() = default;
    virtual void AddMeasurement(float value) = 0;
    virtual int GetSampleAmount() const = 0;
    virtual void ClearData() = 0;
    virtual void PopulateStats(std::vector<TessalStat>& stats) const = 0;
};

/// The target frame rate and the duration of the last frame, updated once per frame. The duration is measured with the
/// system's clock, because the world's own clock skips most of a long pause.
struct FrameRateCache {
    int cachedTargetFramerate = 0;
    float lastFrameSeconds = 0;
    std::optional<std::chrono::steady_clock::time_point> readAt;
    void Update();
};

/// Average, minimum and maximum.
class DefaultStats final : public ITessalStats {
public:
    DefaultStats() { ClearData(); }
    void AddMeasurement(float value) override;
    int GetSampleAmount() const override { return sampleAmount; }
    void ClearData() override;
    void PopulateStats(std::vector<TessalStat>& stats) const override;

private:
    float max, min, avg;
    int sampleAmount;
};

/// Increase of a counter since the measurement began.
class DeltaStats final : public ITessalStats {
public:
    DeltaStats() { ClearData(); }
    void AddMeasurement(float value) override;
    int GetSampleAmount() const override { return sampleAmount; }
    void ClearData() override;
    void PopulateStats(std::vector<TessalStat>& stats) const override;

private:
    float val, min, max;
    int sampleAmount;
};

/// Statistics of frame rates or frame times: their distribution, how much they vary from frame to frame and how far
/// they missed the target.
class FrameStats : public ITessalStats {
public:
    void AddMeasurement(float value) override;
    int GetSampleAmount() const override { return histogram.SampleCount(); }
    void ClearData() override;
    void PopulateStats(std::vector<TessalStat>& stats) const override;

protected:
    FrameStats(Histogram histogram, bool higherIsBetter);
    virtual float Target() const = 0;
    const bool higherIsBetter;

private:
    Histogram histogram;
    float min = 0, max = 0, vrb = 0, mae = 0, last = 0;
};

class FrameRateStats final : public FrameStats {
public:
    FrameRateStats(const FrameRateCache& frameRateCache, int precision);

private:
    float Target() const override;
    const FrameRateCache& frameRateCache;
};

/// Times are in milliseconds. The target is a fraction of the time that a frame has at the target frame rate.
class FrameTimeStats final : public FrameStats {
public:
    FrameTimeStats(const FrameRateCache& frameRateCache, int precision, float frameTimeTargetPercentage,
                   bool higherIsBetter);

private:
    float Target() const override;
    const FrameRateCache& frameRateCache;
    float frameTimeTargetPercentage;
};

}  // namespace Stratolance
