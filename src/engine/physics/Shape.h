#pragma once

#include "engine/physics/Geometry.h"
#include "engine/physics/StaticShapes.h"

/// Collision geometry for queries and contacts. Only engine/physics includes this.
namespace Engine::Detail {

/// An axis-aligned box, given by its lowest and highest corners.
struct Box {
    Vector3 low, high;

    void Include(const Box& other);
};

enum class ShapeKind : uint8_t { None, Sphere, Capsule, Box, Hull, Mesh, Field };

/// The shape of a collider in world space.
struct Shape {
    ShapeKind kind = ShapeKind::None;
    /// Radius of a sphere or capsule; 0 for other shapes.
    float radius = 0;
    /// World position of the shape's local origin.
    Vector3 center;
    /// Directions of the shape's local axes in the world, normalised.
    Vector3 axes[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    /// For a box, half of its size. For a capsule, y is half the length of its core line. For hulls, meshes and height
    /// fields, their scale.
    Vector3 size;
    union {
        const CollisionMesh* mesh = nullptr;
        const HeightField* field;
    };

    /// TurnOut rotates a vector from the shape's local axes to world axes, TurnIn the other way.
    Vector3 TurnOut(Vector3 own) const { return axes[0] * own.x + axes[1] * own.y + axes[2] * own.z; }
    Vector3 TurnIn(Vector3 world) const { return {Dot(axes[0], world), Dot(axes[1], world), Dot(axes[2], world)}; }
    Box Bounds() const;
};

Shape SphereAt(Vector3 center, float radius);

/// Finds the first contact of a path with the shape. Returns false if there is none or if the path begins in contact.
bool Cast(const Path& path, const Shape& shape, PathHit& hit);
bool Touch(const Shape& a, const Shape& b);
/// Quick test before Touch. Returns false only if nothing inside the box can touch the shape. The box must overlap the
/// shape's bounds.
bool MayTouch(const Box& box, const Shape& shape);
/// Like Cast, for a sphere, capsule, box or hull that moves along a normalised direction.
bool Sweep(const Shape& moving, Vector3 direction, float length, const Shape& still, PathHit& hit);

}  // namespace Engine::Detail
