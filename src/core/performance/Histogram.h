#pragma once

#include <vector>

namespace Stratolance {

struct HistogramRange {
    float min = 0, max = 0;
    float Mid() const { return (min + max) / 2; }
};

/// Counts values in buckets of equal width. Values outside the range are counted in the first or last bucket.
class Histogram {
public:
    Histogram(float min, float max, int bucketCount);

    int BucketCount() const { return int(buckets.size()); }
    int SampleCount() const { return sampleCount; }
    int operator[](int bucket) const { return buckets[size_t(bucket)]; }

    void AddValue(float value);
    void ClearData();
    int GetBucketForValue(float value) const;
    /// Ignores the histogram's minimum: the range of the first bucket always starts at 0.
    HistogramRange GetRangeForBucket(int bucket) const;

private:
    std::vector<int> buckets;
    float min, step;
    int sampleCount = 0;
};

}  // namespace Stratolance
