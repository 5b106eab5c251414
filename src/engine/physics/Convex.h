#pragma once

#include "engine/physics/Shape.h"

namespace Engine::Detail {

/// A convex shape (sphere, capsule, box, hull or triangle) for distance tests and sweeps between any two of them.
/// Positions are relative to a nearby origin, because floats lose precision far from zero. Both shapes of a test must
/// use the same origin.
class Convex {
public:
    /// Keeps a reference to the shape.
    Convex(const Shape& shape, Vector3 origin);
    /// Takes a triangle of a mesh or height field. Its corners are relative to the owner's centre and axes.
    Convex(const Triangle& triangle, const Shape& owner, Vector3 origin);

    bool Touches(const Convex& other) const;
    /// Returns true if this shape hits the other one while it moves along the direction. Like Detail::Sweep, it returns
    /// false if the two already touch at the start.
    bool Sweep(Vector3 direction, float length, const Convex& other, PathHit& hit) const;

private:
    /// Returns the distance to the other shape after moving this one by `moved`; 0 or less if they touch. Sets
    /// `nearest` to the other shape's closest point and the normal there, unless the shapes overlap deeply.
    float Gap(Vector3 moved, const Convex& other, PathHit& nearest) const;
    /// Returns true if the centre is certainly inside the shape.
    bool ContainsCenter() const;
    /// Returns the shape's farthest point in a direction, without the margin.
    Vector3 Farthest(Vector3 direction) const;

    /// Null if this is a triangle.
    const Shape* shape = nullptr;
    /// Corners of the triangle. Unused by other shapes.
    Vector3 corners[3];
    Vector3 center;
    /// Radius around the core: a sphere is a point with a margin, a capsule a line with a margin. 0 for other shapes.
    float margin = 0;
};

}  // namespace Engine::Detail
