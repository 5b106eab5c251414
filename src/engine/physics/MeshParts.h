#pragma once

#include <btBulletCollisionCommon.h>

#include "engine/physics/StaticShapes.h"

namespace Engine::Detail {

/// What Bullet makes of a CollisionMesh. Only .cpp files of engine/physics include this.
struct MeshParts {
    /// The corners of the hull.
    std::vector<btVector3> hull;
    btTriangleIndexVertexArray triangles;
    /// Null without triangles.
    std::unique_ptr<btBvhTriangleMeshShape> tree;
};

inline btVector3 ToBullet(Vector3 v) {
    return {v.x, v.y, v.z};
}
inline Vector3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}

}  // namespace Engine::Detail
