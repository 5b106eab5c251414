#pragma once

#include "engine/physics/Geometry.h"
#include "engine/physics/StaticShapes.h"

/// The geometry behind queries and contacts. Only engine/physics includes this.
namespace Engine::Detail {

struct Box {
    Vector3 low, high;

    void Include(const Box& other);
};

enum class ShapeKind : uint8_t { None, Sphere, Capsule, Box, Hull, Mesh, Field };

/// A collider's shape as it stands in the world.
struct Shape {
    ShapeKind kind = ShapeKind::None;
    /// Of spheres and capsules.
    float radius = 0;
    /// Where the shape's own origin lies.
    Vector3 center;
    /// Where its own axes point; each 1 long.
    Vector3 axes[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    /// Half the sizes of a box; in y half the core line of a capsule; the scale of the others.
    Vector3 size;
    union {
        const CollisionMesh* mesh = nullptr;
        const HeightField* field;
    };

    Vector3 TurnOut(Vector3 own) const { return axes[0] * own.x + axes[1] * own.y + axes[2] * own.z; }
    Vector3 TurnIn(Vector3 world) const { return {Dot(axes[0], world), Dot(axes[1], world), Dot(axes[2], world)}; }
    Box Bounds() const;
};

Shape SphereAt(Vector3 center, float radius);

/// Whether the path meets the shape before its end, and where. Not when it begins in touch with it.
bool Cast(const Path& path, const Shape& shape, PathHit& hit);
bool Touch(const Shape& a, const Shape& b);
/// A quick first look at what stands in a box that overlaps the shape's bounds. No only when nothing there touches it.
bool MayTouch(const Box& box, const Shape& shape);
/// Like Cast, for a sphere, capsule, box or hull that moves along a direction 1 long.
bool Sweep(const Shape& moving, Vector3 direction, float length, const Shape& still, PathHit& hit);

}  // namespace Engine::Detail
