#pragma once

#include <BulletCollision/CollisionShapes/btConvexPointCloudShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include <variant>

#include "engine/physics/MeshParts.h"
#include "engine/physics/Shape.h"

namespace Engine::Detail {

inline btTransform PlaceOf(const Shape& shape, Vector3 origin = {}) {
    const Vector3* axes = shape.axes;
    btMatrix3x3 turned(axes[0].x, axes[1].x, axes[2].x, axes[0].y, axes[1].y, axes[2].y, axes[0].z, axes[1].z,
                       axes[2].z);
    return btTransform(turned, ToBullet(shape.center - origin));
}

/// A sphere, capsule, box, hull or triangle for Bullet, which tells how far any two of them are apart. Only .cpp files
/// of engine/physics include this.
///
/// Stands on the stack. Positions are relative to an origin nearby, which keeps them exact.
class Convex {
public:
    Convex(const Shape& s, Vector3 origin) : place(PlaceOf(s, origin)) {
        if (s.kind == ShapeKind::Sphere) {
            shape = &storage.emplace<btSphereShape>(s.radius);
        } else if (s.kind == ShapeKind::Capsule) {
            shape = &storage.emplace<btCapsuleShape>(s.radius, s.size.y * 2);
        } else if (s.kind == ShapeKind::Box) {
            shape = &storage.emplace<btBoxShape>(ToBullet(s.size));
            shape->setMargin(0);
        } else {
            auto& hull = s.mesh->Parts().hull;
            shape = &storage.emplace<btConvexPointCloudShape>(const_cast<btVector3*>(hull.data()), int(hull.size()),
                                                              ToBullet(s.size), false);
            shape->setMargin(0);
        }
    }
    Convex(const Triangle& t, const Shape& owner, Vector3 origin) {
        auto corner = [&](Vector3 v) { return ToBullet(owner.TurnOut(v) + (owner.center - origin)); };
        place.setIdentity();
        shape = &storage.emplace<btTriangleShape>(corner(t.a), corner(t.b), corner(t.c));
        shape->setMargin(0);
    }

    bool Touches(const Convex& other) const {
        PathHit nearest;
        return Gap(other, place, nearest) <= 0;
    }

    /// Goes on by the gap that is left, as far as that can't lead past the other one.
    bool Sweep(Vector3 direction, float length, const Convex& other, PathHit& hit) const {
        constexpr float Near = 1e-3f;
        btTransform at = place;
        PathHit nearest{};
        float gap = Gap(other, at, nearest);
        if (gap <= 0) return false;
        for (int i = 0; i < 64 && gap > Near; ++i) {
            float closing = -Dot(nearest.normal, direction);
            if (closing <= 0) return false;
            nearest.distance += gap / closing;
            if (nearest.distance > length) return false;
            at.setOrigin(place.getOrigin() + ToBullet(direction * nearest.distance));
            gap = Gap(other, at, nearest);
        }
        hit = nearest;
        return true;
    }

private:
    /// Between this one, were it at a place, and the other; 0 or less when they touch. Tells the other's nearest point
    /// and the normal there; both stay as they are when they touch.
    float Gap(const Convex& other, const btTransform& at, PathHit& nearest) const {
        btGjkEpaSolver2::sResults result;
        btVector3 guess = at.getOrigin() - other.place.getOrigin();
        if (!btGjkEpaSolver2::Distance(shape, at, other.shape, other.place, guess, result)) return 0;
        float gap = result.distance - shape->getMargin() - other.shape->getMargin();
        if (gap <= 0) return gap;
        nearest.normal = FromBullet(result.normal);
        nearest.point = FromBullet(result.witnesses[1] + result.normal * other.shape->getMargin());
        return gap;
    }

    std::variant<std::monostate, btSphereShape, btCapsuleShape, btBoxShape, btConvexPointCloudShape, btTriangleShape>
        storage;
    btTransform place;
    btConvexShape* shape;
};

}  // namespace Engine::Detail
