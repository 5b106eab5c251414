#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/physics/RigidBody.h"
#include "engine/world/World.h"

namespace Engine {

/// One bit for each of the 32 layers.
using LayerMask = uint32_t;
constexpr LayerMask AllLayers = ~LayerMask(0);
template <class... Layers>
constexpr LayerMask MaskOf(Layers... layers) {
    return (LayerMask(0) | ... | (LayerMask(1) << int(layers)));
}

struct RayHit {
    Collider* collider = nullptr;
    Vector3 point, normal;
    /// How far the ray or the sphere's centre went.
    float distance = 0;
};

enum class Triggers { Hit, Ignore };

/// The colliders of a world: what a ray or a sphere meets, and the fixed steps that move bodies and report contacts.
///
/// Queries see every entity where it is now; there is nothing to synchronise. They ignore colliders that contain the
/// ray's origin or touch the sphere where it starts. They allocate nothing: results go into the caller's buffers.
class Physics {
public:
    explicit Physics(World& world);
    ~Physics();

    static Physics& Of(World& world);
    static Physics& Current() { return Of(World::Current()); }

    /// The nearest hit. The direction need not be normalised; one without length hits nothing.
    bool Raycast(Vector3 origin, Vector3 direction, float length, LayerMask mask, RayHit& hit,
                 Triggers triggers = Triggers::Hit);
    /// Whether anything is in the way; quicker than looking for the nearest.
    bool Blocked(Vector3 from, Vector3 to, LayerMask mask, Triggers triggers = Triggers::Hit);

    bool SphereCast(Vector3 origin, float radius, Vector3 direction, float length, LayerMask mask, RayHit& hit,
                    Triggers triggers = Triggers::Hit);

    /// Colliders that the sphere touches or that contain it, in no particular order, as many as fit. A radius of 0 asks
    /// what contains a point. Returns how many it wrote.
    int OverlapSphere(Vector3 center, float radius, LayerMask mask, std::span<Collider*> found,
                      Triggers triggers = Triggers::Hit);

    /// Which layers touch each other, as contacts and as obstacles; at first all do. Queries go by their masks alone.
    void SetLayersTouch(int a, int b, bool touch);

    Vector3 Gravity() const;

    /// Moves bodies, then reports who touches whom. The frame loop calls it for every fixed step.
    void Step(float seconds);

private:
    friend class Collider;
    friend class RigidBody;

    std::unique_ptr<Detail::PhysicsParts> parts;
};

}  // namespace Engine
