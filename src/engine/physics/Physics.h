#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/physics/RigidBody.h"
#include "engine/world/World.h"

namespace Engine {

/// A set of entity layers, with one bit for each of the 32 layers.
using LayerMask = uint32_t;
constexpr LayerMask AllLayers = ~LayerMask(0);
template <class... Layers>
constexpr LayerMask MaskOf(Layers... layers) {
    return (LayerMask(0) | ... | (LayerMask(1) << int(layers)));
}

struct RayHit {
    Collider* collider = nullptr;
    Vector3 point, normal;
    /// Distance that the ray or the sphere's centre travelled before the hit.
    float distance = 0;
};

/// Whether a query reports trigger colliders.
enum class Triggers { Hit, Ignore };

/// The physics of a world: ray, sphere and overlap queries, and the fixed steps that move rigid bodies and report
/// trigger contacts.
///
/// Queries use the current positions of all entities; no synchronisation is needed after moving one. Ray and sphere
/// casts ignore colliders that contain the ray's origin or touch the sphere at its start. Queries write into the
/// caller's buffers and allocate nothing.
class Physics {
public:
    explicit Physics(World& world);
    ~Physics();

    static Physics& Of(World& world);
    static Physics& Current() { return Of(World::Current()); }

    /// Finds the nearest collider on a ray. Returns false if nothing was hit. The direction doesn't need to be
    /// normalised; a zero vector hits nothing.
    bool Raycast(Vector3 origin, Vector3 direction, float length, LayerMask mask, RayHit& hit,
                 Triggers triggers = Triggers::Hit);
    /// Returns true if any collider lies between the two points. Faster than Raycast, which must find the nearest one.
    bool Blocked(Vector3 from, Vector3 to, LayerMask mask, Triggers triggers = Triggers::Hit);

    /// Like Raycast, for a sphere that moves along the ray.
    bool SphereCast(Vector3 origin, float radius, Vector3 direction, float length, LayerMask mask, RayHit& hit,
                    Triggers triggers = Triggers::Hit);

    /// Writes the colliders that touch or contain the sphere into `found`, in no particular order, until it is full.
    /// Returns their number. With a radius of 0, finds the colliders that contain a point.
    int OverlapSphere(Vector3 center, float radius, LayerMask mask, std::span<Collider*> found,
                      Triggers triggers = Triggers::Hit);

    /// Sets whether colliders of two layers collide and report trigger contacts. By default, all layers do. Queries
    /// such as Raycast only use the mask they are given.
    void SetLayersTouch(int a, int b, bool touch);

    Vector3 Gravity() const;

    /// Moves the rigid bodies, then reports trigger contacts. The frame loop calls it for every fixed step.
    void Step(float seconds);

private:
    friend class Collider;
    friend class RigidBody;

    std::unique_ptr<Detail::PhysicsParts> parts;
};

}  // namespace Engine
