#pragma once

#include <algorithm>

#include "engine/base/Math.h"

/// Geometry of points, lines and triangles, and casts of rays and spheres against them. Only engine/physics includes
/// this.
namespace Engine::Detail {

struct Triangle {
    Vector3 a, b, c;
};

/// The path of a moving sphere, or of a ray if the radius is 0.
struct Path {
    Vector3 start;
    /// Normalised.
    Vector3 direction;
    float length;
    float radius;
};

struct PathHit {
    /// Distance that the sphere's centre has travelled along the path.
    float distance;
    /// Surface normal at the hit, pointing against the path's direction.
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

/// Returns the point between a and b that is nearest to the given one.
Vector3 NearestOnLine(Vector3 point, Vector3 a, Vector3 b);
Vector3 NearestOnTriangle(Vector3 point, const Triangle& triangle);
/// Returns the squared distance between the line segments a–a2 and b–b2.
float DistanceOfLinesSquared(Vector3 a, Vector3 a2, Vector3 b, Vector3 b2);

// These functions find the first contact of a path with a shape and return false if the path begins in contact. They
// don't set hit.point. For spheres and capsules, pass the shape's radius plus the path's.
bool CastAtSphere(const Path& path, Vector3 center, float radius, PathHit& hit);
/// The capsule is everything within the radius of the line from a to b.
bool CastAtCapsule(const Path& path, Vector3 a, Vector3 b, float radius, PathHit& hit);
/// Hits the triangle only from its front, where its corners run clockwise. Shortens path.length to the hit.
bool CastAtTriangle(Path& path, const Triangle& triangle, PathHit& hit);

}  // namespace Engine::Detail
