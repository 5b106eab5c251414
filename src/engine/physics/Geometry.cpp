/*
 * Finds nearest points on segments and triangles, the distance between segments, and the first
 * contact of a moving sphere with a shape. The casts build on each other: CastAtTriangle tries the
 * face and then its edges as capsules, and CastAtCapsule tries the side or passes a round end to
 * CastAtSphere. They need a path direction of length 1 and don't fill in the hit's point. The
 * sphere and capsule casts use their radius argument and ignore `path.radius`.
 */
#include "engine/physics/Geometry.h"

namespace Engine::Detail {

// Clamping keeps the result between the ends: for a line from x = 0 to x = 4, a point at x = 6
// gives 24 / 16 = 1.5, clamped to 1, which is b.
Vector3 NearestOnLine(Vector3 point, Vector3 a, Vector3 b) {
    Vector3 line = b - a;
    float square = LengthSquared(line);
    return square > 0 ? a + line * Clamp01(Dot(point - a, line) / square) : a;
}

// Uses the same order of tests as Simplex::NearestOf, with the point in place of the origin. For
// (0, 0, 0), (4, 0, 0), (0, 4, 0) and the point (1, 1, 5), va, vb and vc are 128, 64 and 64, which
// gives (1, 1, 0).
Vector3 NearestOnTriangle(Vector3 point, const Triangle& t) {
    Vector3 ab = t.b - t.a, ac = t.c - t.a, ap = point - t.a;
    float d1 = Dot(ab, ap), d2 = Dot(ac, ap);
    if (d1 <= 0 && d2 <= 0) return t.a;
    Vector3 bp = point - t.b;
    float d3 = Dot(ab, bp), d4 = Dot(ac, bp);
    if (d3 >= 0 && d4 <= d3) return t.b;
    float vc = d1 * d4 - d3 * d2;
    if (vc <= 0 && d1 >= 0 && d3 <= 0) return t.a + ab * (d1 / (d1 - d3));
    Vector3 cp = point - t.c;
    float d5 = Dot(ab, cp), d6 = Dot(ac, cp);
    if (d6 >= 0 && d5 <= d6) return t.c;
    float vb = d5 * d2 - d1 * d6;
    if (vb <= 0 && d2 >= 0 && d6 <= 0) return t.a + ac * (d2 / (d2 - d6));
    float va = d3 * d6 - d5 * d4;
    if (va <= 0 && d4 >= d3 && d5 >= d6) return t.b + (t.c - t.b) * ((d4 - d3) / ((d4 - d3) + (d5 - d6)));
    float scale = 1 / (va + vb + vc);
    return t.a + ab * (vb * scale) + ac * (vc * scale);
}

// Treats both lines as segments, with s and t as the shares along them. A segment of zero length
// counts as a point and keeps its share at 0.
float DistanceOfLinesSquared(Vector3 a, Vector3 a2, Vector3 b, Vector3 b2) {
    Vector3 along = a2 - a, alongB = b2 - b, between = a - b;
    float lengthA = LengthSquared(along), lengthB = LengthSquared(alongB), f = Dot(alongB, between);
    float s = 0, t = 0;
    if (lengthA > 0) {
        float c = Dot(along, between);
        if (lengthB > 0) {
            float both = Dot(along, alongB), scale = lengthA * lengthB - both * both;
            // For parallel lines scale is 0 and s stays 0; t is then fitted to that.
            if (scale > 0) s = Clamp01((both * f - c * lengthB) / scale);
            t = (both * s + f) / lengthB;
            if (t < 0 || t > 1) {
                t = Clamp01(t);
                // Clamping t moved the point on b, so s has to be fitted again.
                s = Clamp01((both * t - c) / lengthA);
            }
        } else {
            s = Clamp01(-c / lengthA);
        }
    } else if (lengthB > 0) {
        t = Clamp01(f / lengthB);
    }
    return LengthSquared(between + along * s - alongB * t);
}

bool CastAtSphere(const Path& path, Vector3 center, float radius, PathHit& hit) {
    // Measures from the path's nearest point to the centre, which stays precise over long distances.
    Vector3 toStart = path.start - center;
    float along = -Dot(toStart, path.direction);
    // Rejects paths that lead away from the centre or start inside the sphere.
    if (along <= 0 || LengthSquared(toStart) <= radius * radius) return false;
    Vector3 nearest = toStart + path.direction * along;
    float depth = radius * radius - LengthSquared(nearest);
    if (depth < 0) return false;
    // Steps back from the nearest point to the surface: 10 units before the centre of a sphere of
    // radius 2, heading straight at it, along is 10 and depth is 4, so the distance is 8.
    float distance = along - std::sqrt(depth);
    if (distance > path.length) return false;
    hit = {std::max(distance, 0.0f), (nearest - path.direction * (along - distance)) / radius, {}};
    return true;
}

bool CastAtCapsule(const Path& path, Vector3 a, Vector3 b, float radius, PathHit& hit) {
    if (LengthSquared(path.start - NearestOnLine(path.start, a, b)) <= radius * radius) return false;
    Vector3 line = b - a;
    float lineSquare = LengthSquared(line), turned = Dot(line, path.direction);
    // The squared length of the line times the squared sine of its angle to the path. It is near 0
    // if the two are almost parallel, where dividing by it would be imprecise.
    float across = lineSquare - turned * turned;
    if (across > 1e-6f * lineSquare) {
        // First hits the infinite cylinder around the line. Measures from near its middle for precision.
        float shift = Dot((a + b) * 0.5f - path.start, path.direction);
        Vector3 from = path.start + path.direction * shift - a;
        float alongLine = Dot(line, from), alongPath = Dot(path.direction, from);
        float half = lineSquare * alongPath - alongLine * turned;
        float rest = lineSquare * (LengthSquared(from) - radius * radius) - alongLine * alongLine;
        float depth = half * half - across * rest;
        // A path that misses the infinite cylinder misses the round ends too, as they lie within
        // it.
        if (depth < 0) return false;
        float distance = (-half - std::sqrt(depth)) / across;
        float place = alongLine + distance * turned;
        // `place` is the position along the line times lineSquare. Between 0 and lineSquare the
        // path meets the side; otherwise only the round end on that side can be hit first.
        if (place > 0 && place < lineSquare) {
            distance += shift;
            if (distance < 0 || distance > path.length) return false;
            Vector3 center = path.start + path.direction * distance;
            hit = {distance, (center - a - line * (place / lineSquare)) / radius, {}};
            return true;
        }
        return CastAtSphere(path, place <= 0 ? a : b, radius, hit);
    }
    // An almost parallel path meets the end it comes from first. A line of zero length also gets
    // here, and then both ends are the same.
    return CastAtSphere(path, turned > 0 ? a : b, radius, hit);
}

bool CastAtTriangle(Path& path, const Triangle& triangle, PathHit& hit) {
    Vector3 normal = Cross(triangle.b - triangle.a, triangle.c - triangle.a);
    float square = LengthSquared(normal);
    if (square == 0) return false;
    normal = normal / std::sqrt(square);
    float towards = -Dot(path.direction, normal);
    // Only paths heading against the normal can hit, so the back of a triangle is ignored.
    if (towards <= 0) return false;
    float above = Dot(path.start - triangle.a, normal) - path.radius;
    if (above >= 0) {
        float distance = above / towards;
        // The edges lie in the same plane, so they are out of reach as well.
        if (distance > path.length) return false;
        Vector3 point = path.start + path.direction * distance - normal * path.radius;
        // Treats the triangle as slightly larger, so that nothing slips through between two neighbours.
        auto inside = [&](Vector3 from, Vector3 to) {
            Vector3 edge = to - from;
            // The allowance is 1e-5 of the edge's length: 0.0001 for an edge of 10.
            return Dot(Cross(edge, point - from), normal) >= -1e-5f * LengthSquared(edge);
        };
        if (inside(triangle.a, triangle.b) && inside(triangle.b, triangle.c) && inside(triangle.c, triangle.a)) {
            path.length = distance;
            hit = {distance, normal, {}};
            return true;
        }
    }
    // A ray has no width to catch an edge with. A sphere still can, even if it missed the face or
    // already crosses the plane at the start.
    if (path.radius == 0) return false;
    bool found = false;
    const Vector3 corners[] = {triangle.a, triangle.b, triangle.c, triangle.a};
    for (int i = 0; i < 3; ++i) {
        if (CastAtCapsule(path, corners[i], corners[i + 1], path.radius, hit)) {
            // Shortening the path makes the next casts reject anything farther, so `hit` ends up
            // with the nearest contact.
            path.length = hit.distance;
            found = true;
        }
    }
    return found;
}

}  // namespace Engine::Detail
