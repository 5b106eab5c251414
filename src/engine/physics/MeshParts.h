#pragma once

#include <btBulletCollisionCommon.h>

#include "engine/physics/StaticShapes.h"

namespace Engine::Detail {

/// Data that Bullet needs for a CollisionMesh. Only .cpp files of engine/physics include this.
struct MeshParts {
    /// Corners of the mesh's convex hull.
    std::vector<btVector3> hull;
    /// True if the mesh's origin is inside the hull, and not only just.
    bool hullContainsOrigin = false;
    btTriangleIndexVertexArray triangles;
    /// Search tree over the triangles. Null if the mesh has none.
    std::unique_ptr<btBvhTriangleMeshShape> tree;
};

inline btVector3 ToBullet(Vector3 v) {
    return {v.x, v.y, v.z};
}
inline Vector3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}

}  // namespace Engine::Detail
