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

/// Interface for components that react when a trigger is touched. Put the component on the entity of the collider or of
/// its RigidBody.
///
/// A contact is reported if at least one of the two colliders is a trigger, at least one belongs to a RigidBody, their
/// layers touch (Physics::SetLayersTouch), and they don't belong to the same body. Listeners on both sides are called
/// during the physics step, unless they are disabled. If a collider is disabled or destroyed, OnTriggerExit is not
/// called.
class TriggerListener {
public:
    virtual ~TriggerListener() = default;
    virtual void OnTriggerEnter(Collider& other) { (void)other; }
    virtual void OnTriggerExit(Collider& other) { (void)other; }
};

/// Base class of the shapes that physics queries and triggers detect. A collider follows the position, rotation and
/// scale of its entity and is on the entity's layer.
class Collider : public Component {
public:
    /// A trigger doesn't block rigid bodies; it only reports contacts to TriggerListeners.
    bool Trigger() const { return trigger; }
    void SetTrigger(bool value);
    /// Returns the nearest active RigidBody on this entity or its ancestors, or null if there is none (static scenery).
    /// Only updated when the collider or a body is enabled or disabled.
    RigidBody* Body() const;
    /// Returns the current bounding box in world space.
    Bounds WorldBounds() const;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Call this after changing anything that MakeShape uses.
    void ShapeChanged();

private:
    friend struct Detail::PhysicsParts;
    /// Returns the shape in world space, at the entity's current position, rotation and scale.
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

/// A sphere. If its entity is scaled unevenly, it stays round and uses the largest of the three scales.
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
    float Radius() const { return radius; }
    /// Total length, including both round caps.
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

/// A triangle mesh, or its convex hull after SetConvex(true). Rays hit triangles only from the front. Only a convex
/// collider can be a trigger or part of a moving body, because two triangle meshes never touch each other.
class MeshCollider : public Collider {
public:
    const std::shared_ptr<const CollisionMesh>& Mesh() const { return mesh; }
    void SetMesh(std::shared_ptr<const CollisionMesh> value);
    void SetConvex(bool value);
    void Describe(Fields& fields) override;

private:
    Detail::Shape MakeShape() const override;

    std::shared_ptr<const CollisionMesh> mesh;
    bool convex = false;
};

/// Terrain made of a grid of heights. Queries hit its surface from above. The ground is solid: everything below the
/// surface touches it.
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
