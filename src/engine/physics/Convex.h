#pragma once

#include "engine/physics/Shape.h"

namespace Engine::Detail {

/// A sphere, capsule, box, hull or triangle, to find out how far any two of them are apart. Positions are relative to
/// an origin nearby, which keeps them exact.
class Convex {
public:
    /// The shape must outlive this.
    Convex(const Shape& shape, Vector3 origin);
    /// The triangle is in the owner's own axes.
    Convex(const Triangle& triangle, const Shape& owner, Vector3 origin);

    bool Touches(const Convex& other) const;
    /// Like Sweep of shapes.
    bool Sweep(Vector3 direction, float length, const Convex& other, PathHit& hit) const;

private:
    /// From the other to this one, were it moved; 0 or less when they touch. Unless they are deep in each other, it
    /// tells the other's nearest point and the normal there.
    float Gap(Vector3 moved, const Convex& other, PathHit& nearest) const;
    /// The farthest point in a direction, without the margin.
    Vector3 Farthest(Vector3 direction) const;

    const Shape* shape = nullptr;
    /// Of triangles.
    Vector3 corners[3];
    Vector3 center;
    /// Round shapes are a point or a line with so much around it.
    float margin = 0;
};

}  // namespace Engine::Detail
