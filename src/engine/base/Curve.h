#pragma once

#include <vector>

#include "engine/base/Json.h"

namespace Engine {

/// A value over time, drawn through points: what designers set for easing, weapons and flight. Constant before the
/// first point and after the last.
struct Curve {
    struct Point {
        float time = 0, value = 0;
        /// Slopes with which the curve arrives and leaves; an infinite one holds the value until the next point.
        float in = 0, out = 0;

        friend bool operator==(const Point&, const Point&) = default;
    };
    /// In order of time.
    std::vector<Point> points;

    /// A straight line; by default that from (0, 0) to (1, 1).
    static Curve Line(float fromTime = 0, float fromValue = 0, float toTime = 1, float toValue = 1);
    /// Leaves and arrives level.
    static Curve EaseInOut(float fromTime = 0, float fromValue = 0, float toTime = 1, float toValue = 1);
    static Curve Constant(float value);
    /// Smooth through all of them, without overshooting: [[0, 0], [0.5, 0.8], [1, 1]].
    static Curve Through(std::vector<Vector2> points);

    /// 0 when there are no points.
    float At(float time) const;
    /// Time of the last point.
    float Duration() const { return points.empty() ? 0 : points.back().time; }

    friend bool operator==(const Curve&, const Curve&) = default;
};

/// A list of points: [time, value], smooth through all of them, or [time, value, in, out].
template <>
struct JsonForm<Curve> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, Curve& value, JsonReader& reader);
    static Json Write(const Curve& value, const JsonWriter& writer);
};

}  // namespace Engine
