#pragma once

namespace Stratolance {

class Histogram;

struct Quartiles {
    float qt1 = 0, qt2 = 0, qt3 = 0;
};

/// Running statistics. Each function updates a value with one more measurement; count includes that measurement. The
/// clamped versions treat a measurement that is better than the target as if it were exactly on target.
class TessalMathUtils {
public:
    static void UpdateMinimum(float& minimum, float measurement);
    static void UpdateMaximum(float& maximum, float measurement);
    static void UpdateAverage(float& average, float measurement, int count);
    /// Average difference between successive measurements.
    static void UpdateVariability(float& variability, float& last, float measurement, int count);
    static void UpdateVariabilityClamped(float& variability, float& last, float measurement, int count, float target,
                                         bool higherIsBetter);
    static void UpdateMeanAbsoluteError(float& error, float target, float measurement, int count);
    static void UpdateMeanAbsoluteErrorClamped(float& error, float target, float measurement, int count,
                                               bool higherIsBetter);

    /// Returns the fraction of samples that are close to the target. An acceptance of 0.1 accepts 90 to 110 % of the
    /// target.
    static float CalculateStability(const Histogram& histogram, float target, float acceptance);
    /// Returns NaN for all three if there are fewer than five samples.
    static Quartiles CalculateQuartiles(const Histogram& histogram);
};

}  // namespace Stratolance
