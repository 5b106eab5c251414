/*
 * Turns a few points into a dense chain of vertices and looks up places on it by travelled
 * distance. The constructor computes the vertices and their running distances once. GetPoint and
 * GetRotation then share At, which finds the two vertices around a distance. Equal steps of t
 * therefore cover equal distances, however unevenly the points are spaced.
 */
#include "match/control/ships/Path.h"

#include <algorithm>

namespace Stratolance::Match {

using Engine::Quaternion;
using Engine::Vector3;

static constexpr int StepsPerPoint = 16;

/// Returns a point on a smooth curve from b to c. a is the point before b, and d the point after c.
static Vector3 Between(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) {
    // The slope at a point depends only on its two neighbours, so adjoining sections share it and
    // meet without a kink.
    const Vector3 leaves = (c - a) / 2, arrives = (d - b) / 2;
    const float t2 = t * t, t3 = t2 * t;
    return b * (2 * t3 - 3 * t2 + 1) + leaves * (t3 - 2 * t2 + t) + c * (3 * t2 - 2 * t3) + arrives * (t3 - t2);
}

Path::Path(std::vector<Vector3> through) : points(std::move(through)) {
    if (points.empty()) return;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vector3 before = points[i > 0 ? i - 1 : 0], after = points[std::min(i + 2, points.size() - 1)];
        for (int step = 0; step < StepsPerPoint; ++step) {
            vertices.push_back(Between(before, points[i], points[i + 1], after, float(step) / StepsPerPoint));
        }
    }
    // Each section stops at step 15 of 16, so the last point is added here. Three points give 33
    // vertices.
    vertices.push_back(points.back());
    distances.push_back(0);
    for (size_t i = 1; i < vertices.size(); ++i) {
        distances.push_back(distances.back() + Distance(vertices[i - 1], vertices[i]));
    }
}

Path::Place Path::At(float t) const {
    const float distance = Engine::Clamp01(t) * Length();
    // Finds the first vertex farther away than distance. As distances starts with 0, it is at
    // least 1, and the divisor below can't be 0 even if points coincide. With distances 0, 10, 30
    // and t = 0.5, distance is 15, after is 2 and between is 0.25.
    const size_t after = size_t(std::ranges::upper_bound(distances, distance) - distances.begin());
    if (after == distances.size()) return {after - 1, after - 1, 0};
    return {after - 1, after, (distance - distances[after - 1]) / (distances[after] - distances[after - 1])};
}

Vector3 Path::GetPoint(float t) const {
    if (vertices.empty()) return {};
    const Place place = At(t);
    return Lerp(vertices[place.before], vertices[place.after], place.between);
}

Vector3 Path::DirectionAt(size_t vertex) const {
    // Spans both neighbours, or just one section at the ends.
    return vertices[std::min(vertex + 1, vertices.size() - 1)] - vertices[vertex > 0 ? vertex - 1 : 0];
}

Quaternion Path::GetRotation(float t) const {
    if (vertices.empty()) return {};
    const Place place = At(t);
    return Quaternion::LookRotation(Lerp(DirectionAt(place.before), DirectionAt(place.after), place.between));
}

}  // namespace Stratolance::Match

using Stratolance::Match::Path;

void Engine::JsonForm<Path>::Read(const Json& json, Path& path, JsonReader& reader) {
    std::vector<Vector3> points;
    reader.Read(json, points);
    path = Path(std::move(points));
}

Engine::Json Engine::JsonForm<Path>::Write(const Path& path, const JsonWriter& writer) {
    return writer.Write(path.Points());
}
