#pragma once

#include <vector>

#include "engine/base/Json.h"

namespace Stratolance::Match {

/// A curve through points, on which ships and spawn points travel. Distances along it are shares of its length.
class Path {
public:
    Path() = default;
    explicit Path(std::vector<Engine::Vector3> points);

    // t below 0 is the start, above 1 the end. The origin when there are no points.

    Engine::Vector3 GetPoint(float t) const;
    /// Looks along the path, upright.
    Engine::Quaternion GetRotation(float t) const;

    /// Close together, in order.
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
    /// Of each vertex from the start.
    std::vector<float> distances;
};

}  // namespace Stratolance::Match

/// The list of its points.
template <>
struct Engine::JsonForm<Stratolance::Match::Path> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, Stratolance::Match::Path& path, JsonReader& reader);
    static Json Write(const Stratolance::Match::Path& path, const JsonWriter& writer);
};
