#pragma once

#include "data/RemoteConfigurableData.h"
#include "data/aircraft/AircraftAttributes.h"

namespace Stratolance {

/// Inner control points of a Bézier curve from (0, 0) to (1, 1). Only their y values are used.
struct BezierControlConfig {
    Point2D p1{1.0f / 3, 1.0f / 3}, p2{2.0f / 3, 2.0f / 3};
    void Describe(Engine::Fields& fields) { fields("P1", p1)("P2", p2); }
};

struct GyroAxisConfig {
    /// Tilt at which the axis reaches its maximum, in units of gravity.
    float clamp = 0.5f;
    BezierControlConfig bezierControl;
    void Describe(Engine::Fields& fields) { fields("Clamp", clamp)("BezierControl", bezierControl); }
};

struct GyroConfig {
    GyroAxisConfig roll, pitch;
    void Describe(Engine::Fields& fields) { fields("Roll", roll)("Pitch", pitch); }
};

/// Configuration of how the jet is steered by tilting the phone.
class GyroData : public RemoteConfigurableData<GyroConfig> {
public:
    const GyroAxisConfig& Roll() const { return RemoteConfig().roll; }
    const GyroAxisConfig& Pitch() const { return RemoteConfig().pitch; }

    // Return the input for a tilt, both from 0 to 1.
    float GetRollCurveValue(float t) const { return GetBezierCurveValue(t, Roll().bezierControl); }
    float GetPitchCurveValue(float t) const { return GetBezierCurveValue(t, Pitch().bezierControl); }
    static float GetBezierCurveValue(float t, const BezierControlConfig& control) {
        const float rest = 1 - t;
        return 3 * t * rest * rest * control.p1.y + 3 * t * t * rest * control.p2.y + t * t * t;
    }

protected:
    void Repair(GyroConfig& config) const override;
};

}  // namespace Stratolance
