#pragma once

#include <vector>

#include "engine/base/Json.h"

namespace Stratolance::Match {

/// A smooth curve through points, along which ships and spawn points move. Positions on it are fractions of its length,
/// from 0 to 1.
class Path {
public:
    Path() = default;
    explicit Path(std::vector<Engine::Vector3> points);

    // If t is below 0 or above 1, these return the start or the end. Without points, GetPoint returns the origin.

    Engine::Vector3 GetPoint(float t) const;
    /// Returns an upright rotation that looks along the path.
    Engine::Quaternion GetRotation(float t) const;

    /// Points of the smoothed curve, close together and in order.
    const std::vector<Engine::Vector3>& Vertices() const { return vertices; }
    const std::vector<Engine::Vector3>& Points() const { return points; }
    float Length() const { return distances.empty() ? 0 : distances.back(); }

private:
    struct Place {
        size_t before, after;
        float between;
    };
    Place At(float t) const;
    Engine::Vector3 DirectionAt(size_t vertex) const;

    std::vector<Engine::Vector3> points, vertices;
    /// Distance of each vertex from the start.
    std::vector<float> distances;
};

}  // namespace Stratolance::Match

/// In JSON, a path is the list of its points.
template <>
struct Engine::JsonForm<Stratolance::Match::Path> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, Stratolance::Match::Path& path, JsonReader& reader);
    static Json Write(const Stratolance::Match::Path& path, const JsonWriter& writer);
};
