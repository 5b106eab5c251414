/*
 * Counts a value by turning its distance from the minimum into a bucket index.
 */
#include "core/performance/Histogram.h"

#include <algorithm>
#include <cmath>

namespace Stratolance {

// At least one bucket exists, so the division for the step never divides by zero.
Histogram::Histogram(float min, float max, int bucketCount)
    : buckets(size_t(std::max(bucketCount, 1))), min(min), step((max - min) / float(buckets.size())) {}

void Histogram::AddValue(float value) {
    ++buckets[size_t(GetBucketForValue(value))];
    ++sampleCount;
}

void Histogram::ClearData() {
    std::fill(buckets.begin(), buckets.end(), 0);
    sampleCount = 0;
}

int Histogram::GetBucketForValue(float value) const {
    if (!std::isfinite(value)) return 0;
    // From 0 to 100 with 10 buckets, 37 falls in bucket 3 and 250 in bucket 9.
    return int(std::clamp((value - min) / step, 0.0f, float(BucketCount() - 1)));
}

HistogramRange Histogram::GetRangeForBucket(int bucket) const {
    return {step * float(bucket), step * float(bucket + 1)};
}

}  // namespace Stratolance
