#pragma once

#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Math.h"

namespace Engine {

/// A colour for each position from 0 to 1, interpolated between its points.
struct Gradient {
    struct Point {
        float at = 0;
        Color color;

        friend bool operator==(const Point&, const Point&) = default;
    };
    /// Sorted by position. If empty, the gradient is white.
    std::vector<Point> points;

    Gradient() = default;
    Gradient(Color color) : points{{0, color}} {}
    Gradient(std::vector<Point> points) : points(std::move(points)) {}

    Color At(float t) const;

    friend bool operator==(const Gradient&, const Gradient&) = default;
};

/// JSON form: [[position, colour], …], or a single colour.
template <>
struct JsonForm<Gradient> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, Gradient& value, JsonReader& reader);
    static Json Write(const Gradient& value, const JsonWriter& writer);
};

}  // namespace Engine
