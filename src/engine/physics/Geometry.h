#pragma once

#include <algorithm>

#include "engine/base/Math.h"

/// Points, lines and triangles, and what a moving sphere meets. Only engine/physics includes this.
namespace Engine::Detail {

struct Triangle {
    Vector3 a, b, c;
};

/// The way of a sphere; with a radius of 0 a ray.
struct Path {
    Vector3 start;
    /// 1 long.
    Vector3 direction;
    float length;
    float radius;
};

struct PathHit {
    float distance;
    /// Of the surface that was hit, against the direction.
    Vector3 normal;
    Vector3 point;
};

inline Vector3 Least(Vector3 a, Vector3 b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
inline Vector3 Greatest(Vector3 a, Vector3 b) {
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}
inline Vector3 Absolute(Vector3 v) {
    return {std::abs(v.x), std::abs(v.y), std::abs(v.z)};
}
inline Vector3 Divide(Vector3 v, Vector3 by) {
    return {v.x / by.x, v.y / by.y, v.z / by.z};
}

Vector3 NearestOnLine(Vector3 point, Vector3 a, Vector3 b);
Vector3 NearestOnTriangle(Vector3 point, const Triangle& triangle);
float DistanceOfLinesSquared(Vector3 a, Vector3 a2, Vector3 b, Vector3 b2);

// Each finds where the path first touches something, not when it begins in touch. The hit's point is left open. Against
// round things the radius is that of both together.
bool CastAtSphere(const Path& path, Vector3 center, float radius, PathHit& hit);
/// Everything within a radius of the line from a to b.
bool CastAtCapsule(const Path& path, Vector3 a, Vector3 b, float radius, PathHit& hit);
/// Only from its front, where the corners run clockwise. Shortens the path to the hit.
bool CastAtTriangle(Path& path, const Triangle& triangle, PathHit& hit);

}  // namespace Engine::Detail
