#pragma once

#include <vector>

#include "engine/base/Json.h"

namespace Engine {

/// A value that changes over time, given by points with a smooth curve between them. Designers use it for easing,
/// weapons and flight. Before the first point and after the last one, the value stays constant.
struct Curve {
    struct Point {
        float time = 0, value = 0;
        /// Slopes of the curve just before (in) and just after (out) the point. An infinite slope makes a step: the
        /// value stays the same until the next point.
        float in = 0, out = 0;

        friend bool operator==(const Point&, const Point&) = default;
    };
    /// Must be sorted by time.
    std::vector<Point> points;

    /// Returns a straight line.
    static Curve Line(float fromTime = 0, float fromValue = 0, float toTime = 1, float toValue = 1);
    /// Returns a curve that starts slowly, speeds up and ends slowly.
    static Curve EaseInOut(float fromTime = 0, float fromValue = 0, float toTime = 1, float toValue = 1);
    static Curve Constant(float value);
    /// Returns a smooth curve through the given (time, value) points, in any order. Between two points, the curve stays
    /// between their values.
    static Curve Through(std::vector<Vector2> points);

    /// Returns the value at a time; 0 if the curve has no points.
    float At(float time) const;
    /// Returns the time of the last point.
    float Duration() const { return points.empty() ? 0 : points.back().time; }

    friend bool operator==(const Curve&, const Curve&) = default;
};

/// A curve in JSON is a list of points. Each is either [time, value], which gives a smooth curve like Curve::Through,
/// or [time, value, in, out] with explicit slopes. The two forms can't be mixed.
template <>
struct JsonForm<Curve> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, Curve& value, JsonReader& reader);
    static Json Write(const Curve& value, const JsonWriter& writer);
};

}  // namespace Engine
