/*
 * Does the arithmetic behind the statistics. The Update functions keep no state: the caller passes
 * in the current value and a count that starts at 1 after each reset, so no list of measurements
 * is needed. Stability and quartiles can't be updated that way and are calculated from a histogram
 * on request.
 */
#include "core/performance/TessalMathUtils.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/performance/Histogram.h"

namespace Stratolance {
namespace {
constexpr int FewestSamplesWithQuartiles = 5;

// With a target of 60 where higher is better, 72 becomes 60 and 50 stays 50. For times it works
// the other way round.
float NoBetterThan(float target, float measurement, bool higherIsBetter) {
    return higherIsBetter ? std::min(target, measurement) : std::max(target, measurement);
}
}  // namespace

void TessalMathUtils::UpdateMinimum(float& minimum, float measurement) {
    minimum = std::min(minimum, measurement);
}

void TessalMathUtils::UpdateMaximum(float& maximum, float measurement) {
    maximum = std::max(maximum, measurement);
}

// An average of 10 over two values and a new 16 give (10 * 2 + 16) / 3 = 12. With a count of 1 the
// old average is multiplied by zero and drops out.
void TessalMathUtils::UpdateAverage(float& average, float measurement, int count) {
    average = (average * float(count - 1) + measurement) / float(count);
}

// There is one difference fewer than there are measurements, hence the divisor count - 1 and the
// separate case for the first one. For 10, 14 and 12 the result goes 0, 4, (4 * 1 + 2) / 2 = 3.
void TessalMathUtils::UpdateVariability(float& variability, float& last, float measurement, int count) {
    if (count < 2) {
        variability = 0;
    } else {
        variability = (variability * float(count - 2) + std::abs(measurement - last)) / float(count - 1);
    }
    last = measurement;
}

// The clamped value is also what last remembers, so changes beyond the target count as no change.
void TessalMathUtils::UpdateVariabilityClamped(float& variability, float& last, float measurement, int count,
                                               float target, bool higherIsBetter) {
    UpdateVariability(variability, last, NoBetterThan(target, measurement, higherIsBetter), count);
}

void TessalMathUtils::UpdateMeanAbsoluteError(float& error, float target, float measurement, int count) {
    error = (std::abs(target - measurement) + error * float(count - 1)) / float(count);
}

void TessalMathUtils::UpdateMeanAbsoluteErrorClamped(float& error, float target, float measurement, int count,
                                                     bool higherIsBetter) {
    UpdateMeanAbsoluteError(error, target, NoBetterThan(target, measurement, higherIsBetter), count);
}

// Counts by whole buckets, and the two buckets at the limits count as inside. With 3 of 20 samples
// outside, the result is 0.85.
float TessalMathUtils::CalculateStability(const Histogram& histogram, float target, float acceptance) {
    const int first = histogram.GetBucketForValue((1 - acceptance) * target);
    const int last = histogram.GetBucketForValue((1 + acceptance) * target);
    int outside = 0;
    for (int i = 0; i < histogram.BucketCount(); ++i) {
        if (i < first || i > last) outside += histogram[i];
    }
    return 1 - float(outside) / float(histogram.SampleCount());
}

Quartiles TessalMathUtils::CalculateQuartiles(const Histogram& histogram) {
    constexpr float None = std::numeric_limits<float>::quiet_NaN();
    Quartiles result{None, None, None};
    const int samples = histogram.SampleCount();
    if (samples < FewestSamplesWithQuartiles) return result;

    // The rank that each quartile must reach, rounded up: 3, 5 and 8 for ten samples.
    const std::pair<float*, int> wanted[] = {{&result.qt1, int(std::ceil(samples * 0.25))},
                                             {&result.qt2, int(std::ceil(samples * 0.5))},
                                             {&result.qt3, int(std::ceil(samples * 0.75))}};
    int sum = 0;
    for (int i = 0; i < histogram.BucketCount(); ++i) {
        sum += histogram[i];
        for (auto& [quartile, threshold] : wanted) {
            // NaN marks a quartile that isn't found yet, so only the first bucket to reach the
            // rank sets it. Ten samples in buckets of 2, 3 and 5 give sums of 2, 5 and 10: the
            // second bucket supplies qt1 and qt2, the third qt3. The result is the middle of a
            // bucket, not a measured value.
            if (std::isnan(*quartile) && sum >= threshold) *quartile = histogram.GetRangeForBucket(i).Mid();
        }
    }
    return result;
}

}  // namespace Stratolance
