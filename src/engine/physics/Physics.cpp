/*
 * Answers ray, sphere and overlap queries and connects the loop's fixed steps to the PhysicsParts
 * that do the work. A cast becomes a Path, which the parts walk layer by layer after updating
 * moved colliders. The visitor and the walk share that Path, so shortening it on a hit narrows the
 * rest of the search.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/PhysicsParts.h"

namespace Engine {

using Detail::Known;
using Detail::Path;
using Detail::PathHit;

namespace {
const WorldLocal<Physics> physics;

/// Upper limit for the length of a query. It exceeds the size of any scene; longer paths would only lose precision.
constexpr float LongestWay = 1e6f;

/// Returns a path with a negative length, which hits nothing, if the direction is zero or a value isn't finite.
Path PathOf(Vector3 origin, Vector3 direction, float length, float radius = 0) {
    // An infinite length is cut to LongestWay, and a negative radius becomes 0, which makes the
    // path a ray.
    Path path{origin, Normalized(direction), std::min(length, LongestWay), std::max(radius, 0.0f)};
    if (path.direction == Vector3() || !IsFinite(origin) || !IsFinite(path.direction)) path.length = -1;
    return path;
}

RayHit HitOf(const Known& known, const PathHit& hit) {
    return {known.collider, hit.point, hit.normal, hit.distance};
}

// Each hit cuts the path to its own distance, so the last one stored is the nearest. If colliders
// at 8, 5 and 7 are visited in that order, the length drops to 8, then 5, and the one at 7 is out
// of reach.
bool CastNearest(Detail::PhysicsParts& parts, Path path, LayerMask mask, RayHit& nearest, Triggers triggers) {
    bool found = false;
    parts.Along(path, mask, triggers, [&](const Known& known, const PathHit& hit) {
        found = true;
        path.length = hit.distance;
        nearest = HitOf(known, hit);
    });
    return found;
}
}  // namespace

Physics::Physics(World& world) : parts(std::make_unique<Detail::PhysicsParts>()) {
    LoopSystem* system = FindSystem(world.Loop(), typeid(Phase::StepPhysics));
    if (system) system->update = [this, &world] { Step(world.Time().FixedDelta()); };
}
Physics::~Physics() = default;

Physics& Physics::Of(World& world) {
    return physics.Get(world);
}

bool Physics::Raycast(Vector3 origin, Vector3 direction, float length, LayerMask mask, RayHit& hit, Triggers triggers) {
    return CastNearest(*parts, PathOf(origin, direction, length), mask, hit, triggers);
}

bool Physics::Blocked(Vector3 from, Vector3 to, LayerMask mask, Triggers triggers) {
    // Equal points give a zero direction, so the path hits nothing and the result is false.
    Path path = PathOf(from, to - from, Distance(from, to));
    bool found = false;
    parts->Along(path, mask, triggers, [&](const Known&, const PathHit&) {
        found = true;
        path.length = -1;
    });
    return found;
}

bool Physics::SphereCast(Vector3 origin, float radius, Vector3 direction, float length, LayerMask mask, RayHit& hit,
                         Triggers triggers) {
    return CastNearest(*parts, PathOf(origin, direction, length, radius), mask, hit, triggers);
}

int Physics::OverlapSphere(Vector3 center, float radius, LayerMask mask, std::span<Collider*> found,
                           Triggers triggers) {
    // This query doesn't go through Along, so it has to update moved colliders itself.
    parts->Sync();
    Detail::Shape sphere = Detail::SphereAt(center, std::max(radius, 0.0f));
    Detail::Box bounds = sphere.Bounds();
    size_t count = 0;
    // Clearing the lowest set bit visits the layers upwards: a mask of 18 gives layer 1, then
    // layer 4.
    for (LayerMask left = mask & parts->usedLayers; left; left &= left - 1) {
        parts->layers[std::countr_zero(left)].Within(bounds, [&](int id) {
            const Known& known = parts->known[size_t(id)];
            if (count == found.size() || (triggers == Triggers::Ignore && known.trigger)) return;
            if (Touch(sphere, known.shape)) found[count++] = known.collider;
        });
    }
    return int(count);
}

// Sets both masks because a step may look up a pair from either collider's layer. Layer numbers
// wrap, so 33 means 1.
void Physics::SetLayersTouch(int a, int b, bool touch) {
    auto set = [touch](LayerMask& mask, int layer) { mask = touch ? mask | MaskOf(layer) : mask & ~MaskOf(layer); };
    set(parts->touches[a & 31], b & 31);
    set(parts->touches[b & 31], a & 31);
}

Vector3 Physics::Gravity() const {
    return parts->gravity;
}
void Physics::Step(float seconds) {
    parts->Step(seconds);
}

}  // namespace Engine
