#pragma once

namespace Stratolance {

class Histogram;

struct Quartiles {
    float qt1 = 0, qt2 = 0, qt3 = 0;
};

/// Running figures: each takes the figure so far and one more measurement. Counts include that measurement. The clamped
/// forms treat a measurement on the good side of the target as one exactly on target.
class TessalMathUtils {
public:
    static void UpdateMinimum(float& minimum, float measurement);
    static void UpdateMaximum(float& maximum, float measurement);
    static void UpdateAverage(float& average, float measurement, int count);
    /// The mean change from one measurement to the next.
    static void UpdateVariability(float& variability, float& last, float measurement, int count);
    static void UpdateVariabilityClamped(float& variability, float& last, float measurement, int count, float target,
                                         bool higherIsBetter);
    static void UpdateMeanAbsoluteError(float& error, float target, float measurement, int count);
    static void UpdateMeanAbsoluteErrorClamped(float& error, float target, float measurement, int count,
                                               bool higherIsBetter);

    /// The share of samples that lie within the accepted share of the target.
    static float CalculateStability(const Histogram& histogram, float target, float acceptance);
    /// No numbers when there are fewer than five samples.
    static Quartiles CalculateQuartiles(const Histogram& histogram);
};

}  // namespace Stratolance
