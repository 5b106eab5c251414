/*
 * Turns collider components and their entity's transform into the world-space shapes that physics
 * works with. Enabling a collider registers it with the world's PhysicsParts, and disabling
 * removes it. Setters store the value and then call ShapeChanged, which has an effect only while
 * the collider is registered. MakeShape computes the shape afresh from the current transform and
 * stores nothing.
 */
#include "engine/physics/Collider.h"

#include "engine/physics/PhysicsParts.h"

namespace Engine {

using Detail::Shape;
using Detail::ShapeKind;

namespace {
const RegisterComponents<BoxCollider, SphereCollider, CapsuleCollider, MeshCollider, HeightFieldCollider> registered;

/// Returns a shape with the entity's position and rotation. Its size is the entity's scale.
Shape Placed(const Entity& entity, ShapeKind kind, Vector3 center = {}) {
    const Matrix4& matrix = entity.LocalToWorld();
    Shape shape;
    shape.kind = kind;
    shape.center = TransformPoint(matrix, center);
    for (int i = 0; i < 3; ++i) {
        Vector3 axis = matrix.Axis(i);
        float length = Length(axis);
        // The scale is the length of the axis and so never negative; mirroring shows only in the
        // direction. An axis (0, -3, 0) gives size 3 and direction (0, -1, 0).
        shape.size[i] = length;
        // An axis scaled to zero has no direction. Boxes and the kinds before them keep the
        // default axis, later kinds yield a default shape.
        if (length > 0) {
            shape.axes[i] = axis / length;
        } else if (kind > ShapeKind::Box) {
            return {};
        }
    }
    return shape;
}
}  // namespace

void Collider::OnEnable() {
    Physics::Of(GetWorld()).parts->Add(*this);
}
void Collider::OnDisable() {
    Physics::Of(GetWorld()).parts->Remove(*this);
}

void Collider::ShapeChanged() {
    if (id >= 0) Physics::Of(GetWorld()).parts->ShapeChanged(*this);
}

void Collider::SetTrigger(bool value) {
    trigger = value;
    ShapeChanged();
}

RigidBody* Collider::Body() const {
    return id < 0 ? nullptr : Physics::Of(GetWorld()).parts->known[size_t(id)].body;
}

Bounds Collider::WorldBounds() const {
    Detail::Box box = MakeShape().Bounds();
    return {(box.low + box.high) * 0.5f, (box.high - box.low) * 0.5f};
}

void Collider::Describe(Fields& fields) {
    fields("trigger", trigger);
}

// Box

void BoxCollider::SetCenter(Vector3 value) {
    center = value;
    ShapeChanged();
}
void BoxCollider::SetSize(Vector3 value) {
    size = value;
    ShapeChanged();
}
void BoxCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    fields("center", center)("size", size);
}
Shape BoxCollider::MakeShape() const {
    Shape shape = Placed(Owner(), ShapeKind::Box, center);
    // The shape's size holds half lengths: a box of 2 on a scale of 3 gives 3. Negative sizes
    // count as positive.
    shape.size = Scale(shape.size, {std::abs(size.x) / 2, std::abs(size.y) / 2, std::abs(size.z) / 2});
    return shape;
}

// Sphere

void SphereCollider::SetCenter(Vector3 value) {
    center = value;
    ShapeChanged();
}
void SphereCollider::SetRadius(float value) {
    radius = value;
    ShapeChanged();
}
void SphereCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    fields("center", center)("radius", radius);
}
Shape SphereCollider::MakeShape() const {
    const Matrix4& matrix = Owner().LocalToWorld();
    float square = 0;
    // A sphere can't be stretched, so the largest scale counts. Comparing squares leaves a single
    // root: scales 1, 2 and 3 give 9, and a radius of 0.5 becomes 1.5.
    for (int i = 0; i < 3; ++i) square = std::max(square, LengthSquared(matrix.Axis(i)));
    return Detail::SphereAt(TransformPoint(matrix, center), std::abs(radius) * std::sqrt(square));
}

// Capsule

void CapsuleCollider::SetHeight(float value) {
    height = value;
    ShapeChanged();
}
void CapsuleCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    fields("center", center)("radius", radius)("height", height)("direction", direction);
}
Shape CapsuleCollider::MakeShape() const {
    Shape shape = Placed(Owner(), ShapeKind::Capsule, center);
    // The capsule's core line must lie along the shape's second axis.
    for (int turns = (int(direction) + 2) % 3; turns > 0; --turns) {
        std::rotate(shape.axes, shape.axes + 1, shape.axes + 3);
        shape.size = {shape.size.y, shape.size.z, shape.size.x};
    }
    shape.radius = std::abs(radius) * std::max(shape.size.x, shape.size.z);
    // Half the height minus one round end: height 2 and radius 0.5 leave 0.5. A capsule shorter
    // than its diameter becomes a sphere.
    shape.size.y = std::max(std::abs(height) * shape.size.y / 2 - shape.radius, 0.0f);
    return shape;
}

// Mesh

void MeshCollider::SetMesh(std::shared_ptr<const CollisionMesh> value) {
    mesh = std::move(value);
    ShapeChanged();
}
void MeshCollider::SetConvex(bool value) {
    convex = value;
    ShapeChanged();
}
void MeshCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    fields("mesh", mesh)("convex", convex);
}
Shape MeshCollider::MakeShape() const {
    if (!mesh) return {};
    Shape shape = Placed(Owner(), convex ? ShapeKind::Hull : ShapeKind::Mesh);
    shape.mesh = mesh.get();
    return shape;
}

// Height field

void HeightFieldCollider::SetField(std::shared_ptr<const HeightField> value) {
    field = std::move(value);
    ShapeChanged();
}
void HeightFieldCollider::Describe(Fields& fields) {
    Collider::Describe(fields);
    fields("field", field);
}
Shape HeightFieldCollider::MakeShape() const {
    if (!field) return {};
    Shape shape = Placed(Owner(), ShapeKind::Field);
    // Borrowed, so the field must outlive the shape.
    shape.field = field.get();
    return shape;
}

}  // namespace Engine
