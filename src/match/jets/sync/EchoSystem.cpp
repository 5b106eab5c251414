/*
 * Builds a second entity from the owner's collision shapes and moves it along the path that the
 * owner took earlier. OnStart makes the copy once; after that, each tick stores the owner's
 * present pose under a future tick and reads the timeline at the current one. Disabling forgets
 * the stored poses and hides the echo, so that it doesn't glide from an old place to a new one.
 */
#include "match/jets/sync/EchoSystem.h"

#include "data/game/GameUtils.h"
#include "engine/physics/RigidBody.h"
#include "match/jets/state/CollisionReference.h"

namespace Stratolance::Match {

using Engine::Entity;

const Engine::RegisterComponents<EchoSystem> registered;

namespace {

bool IsShape(const Engine::Component& component) {
    return dynamic_cast<const Engine::Collider*>(&component) || dynamic_cast<const Engine::RigidBody*>(&component) ||
           dynamic_cast<const CollisionReference*>(&component);
}

// Searches the whole subtree, so that CopyShapes can leave out branches that have nothing to hit.
bool HasShapes(const Entity& entity) {
    for (auto& component : entity.Components()) {
        if (IsShape(*component)) return true;
    }
    for (int i = 0; i < entity.ChildCount(); ++i) {
        if (HasShapes(entity.Child(i))) return true;
    }
    return false;
}

}  // namespace

void EchoSystem::CopyShapes(const Entity& from, Entity& to) {
    to.SetLayer(int(Layer::Echo));
    to.SetLocalPosition(from.LocalPosition());
    to.SetLocalRotation(from.LocalRotation());
    to.SetLocalScale(from.LocalScale());
    for (auto& component : from.Components()) {
        if (!IsShape(*component)) continue;
        Engine::Component& copy = to.AddCopy(*component);
        // Only colliders are paired. Their position in shapes is their bit number in every
        // snapshot, so the order must not change afterwards.
        if (auto collider = dynamic_cast<Engine::Collider*>(component.get())) {
            shapes.push_back({collider, static_cast<Engine::Collider*>(&copy)});
        }
    }
    for (int i = 0; i < from.ChildCount(); ++i) {
        const Entity& child = from.Child(i);
        if (HasShapes(child)) CopyShapes(child, Entity::Create(child.Name(), &to));
    }
}

// Colliders 0 and 2 active give binary 101, which is 5. The number has room for the first 64
// colliders.
uint64_t EchoSystem::SolidShapes() const {
    uint64_t solid = 0;
    for (size_t i = 0; i < shapes.size() && i < 64; ++i) {
        const Engine::Collider* shape = shapes[i].original.Get();
        if (shape && shape->IsActiveAndEnabled()) solid |= uint64_t(1) << i;
    }
    return solid;
}

void EchoSystem::OnEnable() {
    subscription = MatchClock().OnTick.Subscribe([this](int) { HandleTick(); });
}

void EchoSystem::OnStart() {
    if (!HasShapes(Owner())) return;
    Entity* parent = Owner().Parent();
    const std::string name = "Echo " + Owner().Name();
    Entity& made = parent ? Entity::Create(name, parent) : Entity::Create(name, GetScene());
    // Inactive while the shapes are added, so that no half-built echo can be hit.
    made.SetActive(false);
    CopyShapes(Owner(), made);
    made.SetActive(true);
    echo = &made;
}

void EchoSystem::OnDisable() {
    subscription = {};  // drop it at once, or a tick in progress would add a new snapshot
    snapshots.Clear();
    if (echo) echo->SetActive(false);  // until there are enough snapshots again
}

void EchoSystem::OnDestroy() {
    if (echo) echo->Destroy();
}

void EchoSystem::HandleTick() {
    if (!echo) return;
    const int32_t now = NetTime::Now().tick;
    // If the delay were 10 ticks, the pose of tick 100 would be stored as 110 and reached by the
    // echo at tick 110.
    snapshots.Add(now + NetConstants::DelayCompensation, {Owner().Rotation(), Owner().Position(), SolidShapes()});
    int32_t inForce = INT32_MIN;
    snapshots.Lerp(float(now), [&](auto a, auto b, float factor) {
        echo->SetPlace(Lerp(a.data.position, b.data.position, factor), Lerp(a.data.rotation, b.data.rotation, factor));
        echo->SetActive(true);
        // Bits can't be blended, so the earlier snapshot's bits hold until the factor reaches 1.
        const uint64_t solid = factor < 1 ? a.data.solid : b.data.solid;
        for (size_t i = 0; i < shapes.size() && i < 64; ++i) {
            if (shapes[i].copy) shapes[i].copy->SetEnabled(solid >> i & 1);
        }
        inForce = a.tick;
    });
    // The earlier snapshot of the pair is kept for the next blend. If nothing was blended, inForce
    // is still INT32_MIN and nothing is removed.
    snapshots.RemoveBefore(inForce);
}

}  // namespace Stratolance::Match
