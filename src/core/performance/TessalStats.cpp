/*
 * Holds the statistics that a marker keeps for a logger, and the frame rate cache that some of
 * them depend on. AddMeasurement updates the running figures, PopulateStats lists them by short
 * names and ClearData returns them to the starting values. The frame statistics also fill a
 * histogram and compare each reading with a target that the derived class works out from the
 * cached frame rate.
 */
#include "core/performance/TessalStats.h"

#include <algorithm>

#include "core/performance/TessalMathUtils.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
// Starting values for minimum and maximum, chosen so that the first measurement replaces both.
constexpr float HighestReading = std::numeric_limits<float>::max(), LowestReading = -HighestReading;
constexpr int HighestFrameRate = 120, LongestFrame = 67;
constexpr float StabilityAcceptance = 0.1f;
}  // namespace

// Must run before the loggers are read in a frame. In real time the engine's delta is replaced by
// the time between two calls of this method, taken from a clock that never goes back. The first
// call has no earlier time to compare with and keeps the engine's value.
void FrameRateCache::Update() {
    Engine::World& world = Engine::World::Current();
    cachedTargetFramerate = world.Time().TargetFrameRate();
    lastFrameSeconds = world.Time().UnscaledDelta();
    if (!world.Options().realTime) return;
    const auto now = std::chrono::steady_clock::now();
    if (readAt) lastFrameSeconds = std::chrono::duration<float>(now - *readAt).count();
    readAt = now;
}

void DefaultStats::AddMeasurement(float value) {
    TessalMathUtils::UpdateMaximum(max, value);
    TessalMathUtils::UpdateMinimum(min, value);
    // The count is raised before it is passed, because UpdateAverage expects it to include this
    // value.
    TessalMathUtils::UpdateAverage(avg, value, ++sampleAmount);
}

void DefaultStats::ClearData() {
    avg = 0;
    sampleAmount = 0;
    max = LowestReading;
    min = HighestReading;
}

void DefaultStats::PopulateStats(std::vector<TessalStat>& stats) const {
    stats.push_back({"Avg", avg});
    stats.push_back({"Min", min});
    stats.push_back({"Max", max});
}

// The first reading sets both ends, so the result starts at 0 whatever the counter had reached
// before. After ClearData the next reading is the new base.
void DeltaStats::AddMeasurement(float value) {
    TessalMathUtils::UpdateMinimum(min, value);
    TessalMathUtils::UpdateMaximum(max, value);
    val = max - min;
    ++sampleAmount;
}

void DeltaStats::ClearData() {
    val = 0;
    sampleAmount = 0;
    min = HighestReading;
    max = LowestReading;
}

void DeltaStats::PopulateStats(std::vector<TessalStat>& stats) const {
    // The figure is called "Max" but is the distance between the lowest and the highest reading.
    stats.push_back({"Max", val});
}

FrameStats::FrameStats(Histogram histogram, bool higherIsBetter)
    : higherIsBetter(higherIsBetter), histogram(std::move(histogram)) {
    ClearData();
}

// The histogram comes first because its sample count, including this value, is the count for the
// running figures. The target is read anew each time, so a changed frame rate affects only later
// readings.
void FrameStats::AddMeasurement(float value) {
    histogram.AddValue(value);
    TessalMathUtils::UpdateMinimum(min, value);
    TessalMathUtils::UpdateMaximum(max, value);
    const int count = histogram.SampleCount();
    const float target = Target();
    TessalMathUtils::UpdateVariabilityClamped(vrb, last, value, count, target, higherIsBetter);
    TessalMathUtils::UpdateMeanAbsoluteErrorClamped(mae, target, value, count, higherIsBetter);
}

void FrameStats::ClearData() {
    histogram.ClearData();
    min = HighestReading;
    max = LowestReading;
    vrb = mae = last = 0;
}

void FrameStats::PopulateStats(std::vector<TessalStat>& stats) const {
    const Quartiles quartiles = TessalMathUtils::CalculateQuartiles(histogram);
    stats.push_back({"Min", min});
    stats.push_back({"Max", max});
    stats.push_back({"Med", quartiles.qt2});
    // Stability is measured around the median, not the target: a steady 30 frames per second is
    // stable even if 60 are wanted.
    stats.push_back({"Stb", TessalMathUtils::CalculateStability(histogram, quartiles.qt2, StabilityAcceptance)});
    stats.push_back({"Mae", mae});
    stats.push_back({"Vrb", vrb});
    stats.push_back({"Qt1", quartiles.qt1});
    stats.push_back({"Qt3", quartiles.qt3});
}

// A precision below 1 counts as 1, so the histogram's third argument is 120 or a multiple of it.
FrameRateStats::FrameRateStats(const FrameRateCache& frameRateCache, int precision)
    : FrameStats(Histogram(0, HighestFrameRate, HighestFrameRate * std::max(precision, 1)), true),
      frameRateCache(frameRateCache) {}

float FrameRateStats::Target() const {
    return float(frameRateCache.cachedTargetFramerate);
}

FrameTimeStats::FrameTimeStats(const FrameRateCache& frameRateCache, int precision, float frameTimeTargetPercentage,
                               bool higherIsBetter)
    : FrameStats(Histogram(0, LongestFrame, LongestFrame * std::max(precision, 1)), higherIsBetter),
      frameRateCache(frameRateCache),
      frameTimeTargetPercentage(frameTimeTargetPercentage) {}

// With an unlimited frame rate the target is the extreme value that all readings are clamped to,
// so the error and the variability stay 0.
float FrameTimeStats::Target() const {
    // The frame rate is unlimited, so no frame can miss the target.
    if (frameRateCache.cachedTargetFramerate <= 0) return higherIsBetter ? 0 : HighestReading;
    // In milliseconds: a share of 1 at 50 frames per second gives 20, a share of 0.25 gives 5.
    return frameTimeTargetPercentage / float(frameRateCache.cachedTargetFramerate) * 1000;
}

}  // namespace Stratolance
