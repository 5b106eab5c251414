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

/// What is left of a stream of readings: a few named figures.
class ITessalStats {
public:
    virtual ~ITessalStats() = default;
    virtual void AddMeasurement(float value) = 0;
    virtual int GetSampleAmount() const = 0;
    virtual void ClearData() = 0;
    virtual void PopulateStats(std::vector<TessalStat>& stats) const = 0;
};

/// The frame rate that the engine aims at, and how long the last frame took by the machine's clock: the world's own
/// passes over most of a long standstill. Read once a frame.
struct FrameRateCache {
    int cachedTargetFramerate = 0;
    float lastFrameSeconds = 0;
    std::optional<std::chrono::steady_clock::time_point> readAt;
    void Update();
};

/// Average, lowest and highest.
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

/// How far a running count has risen.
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

/// How the frames came: their distribution, their unrest and how far they stayed behind the target.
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

/// Milliseconds. The target is a share of the time that a frame may last.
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
