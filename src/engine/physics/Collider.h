#pragma once

#include "engine/physics/StaticShapes.h"
#include "engine/world/Component.h"

namespace Engine {

class Collider;
class RigidBody;

namespace Detail {
struct PhysicsParts;
struct Shape;
}  // namespace Detail

/// Implemented by components that want to know what touches a collider of their entity, or of the body on their entity.
///
/// Two colliders touch when at least one is a trigger, at least one belongs to a RigidBody, their layers touch, and
/// they are no parts of one body. Both sides are told, in the physics step; disabled components are not. A collider
/// that is switched off or destroyed leaves without an OnTriggerExit.
class TriggerListener {
public:
    virtual ~TriggerListener() = default;
    virtual void OnTriggerEnter(Collider& other) { (void)other; }
    virtual void OnTriggerExit(Collider& other) { (void)other; }
};

/// A shape that queries hit and that triggers feel, on the layer of its entity. It moves, turns and grows with the
/// entity.
class Collider : public Component {
public:
    /// Triggers let bodies pass and report whom they touch.
    bool Trigger() const { return trigger; }
    void SetTrigger(bool value);
    /// The nearest active body, on this entity or above, as of when the collider or the body was last switched on; null
    /// for a part of the scenery.
    RigidBody* Body() const;
    /// In the world, as of now.
    Bounds WorldBounds() const;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Call it after changing the shape.
    void ShapeChanged();

private:
    friend struct Detail::PhysicsParts;
    /// As it stands in the world.
    virtual Detail::Shape MakeShape() const = 0;

    bool trigger = false;
    int32_t id = -1;
};

class BoxCollider : public Collider {
public:
    Vector3 Center() const { return center; }
    void SetCenter(Vector3 value);
    Vector3 Size() const { return size; }
    void SetSize(Vector3 value);
    void Describe(Fields& fields) override;

private:
    Detail::Shape MakeShape() const override;

    Vector3 center, size{1, 1, 1};
};

/// Stays round: it grows with the greatest scale.
class SphereCollider : public Collider {
public:
    Vector3 Center() const { return center; }
    void SetCenter(Vector3 value);
    float Radius() const { return radius; }
    void SetRadius(float value);
    void Describe(Fields& fields) override;

private:
    Detail::Shape MakeShape() const override;

    Vector3 center;
    float radius = 0.5f;
};

class CapsuleCollider : public Collider {
public:
    enum class Axis { X, Y, Z };

    Vector3 Center() const { return center; }
    void SetCenter(Vector3 value);
    float Radius() const { return radius; }
    void SetRadius(float value);
    /// From end to end, with both round caps.
    float Height() const { return height; }
    void SetHeight(float value);
    Axis Direction() const { return direction; }
    void Describe(Fields& fields) override;

private:
    Detail::Shape MakeShape() const override;

    Vector3 center;
    float radius = 0.5f, height = 1;
    Axis direction = Axis::Y;
};

/// Triangles that queries hit from their front, or the hull around them. Only hulls can be triggers or parts of moving
/// bodies: two meshes of triangles never touch each other.
class MeshCollider : public Collider {
public:
    const std::shared_ptr<const CollisionMesh>& Mesh() const { return mesh; }
    void SetMesh(std::shared_ptr<const CollisionMesh> value);
    bool Convex() const { return convex; }
    void SetConvex(bool value);
    void Describe(Fields& fields) override;

private:
    Detail::Shape MakeShape() const override;

    std::shared_ptr<const CollisionMesh> mesh;
    bool convex = false;
};

/// Ground: queries hit its surface from above, and whatever is below the surface touches it.
class HeightFieldCollider : public Collider {
public:
    const std::shared_ptr<const HeightField>& Field() const { return field; }
    void SetField(std::shared_ptr<const HeightField> value);
    void Describe(Fields& fields) override;

private:
    Detail::Shape MakeShape() const override;

    std::shared_ptr<const HeightField> field;
};

}  // namespace Engine
