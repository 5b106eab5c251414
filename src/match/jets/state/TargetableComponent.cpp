/*
 * Registers targets by id and in a list, and links each one with the jets that select it and the
 * missiles that follow it. Enabling registers a target and disabling removes it, after which other
 * code hears of it through OnDisabled. Locks are only counted, while missiles are kept in a list
 * so that the target's destruction and its countermeasures can be passed on to them.
 */
#include "match/jets/state/TargetableComponent.h"

#include <algorithm>
#include <limits>
#include <unordered_map>

#include "data/match/CloudsData.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/MissileComponent.h"
#include "match/jets/state/WeaponComponents.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<TargetableComponent> registered;

namespace {
struct Registry {
    std::unordered_map<int32_t, TargetableComponent*> byId;
    std::vector<TargetableComponent*> inOrder;
    Engine::Event<TargetableComponent&> onDisabled;
};
Engine::WorldLocal<Registry> registry;
}  // namespace

TargetableComponent* TargetableComponent::Find(int32_t id) {
    auto found = registry->byId.find(id);
    return found == registry->byId.end() ? nullptr : found->second;
}
const std::vector<TargetableComponent*>& TargetableComponent::PoolList() {
    return registry->inOrder;
}
Engine::Event<TargetableComponent&>& TargetableComponent::OnDisabled() {
    return registry->onDisabled;
}

void TargetableComponent::Describe(Engine::Fields& fields) {
    fields("id", id)("center", center)("pictureInPictureAnchor", pictureInPictureAnchor);
    fields("showDirection", showDirection)("showInfo", showInfo)("showLeadingIndicator", showLeadingIndicator);
    fields("showReticle", showReticle)("reticleAlwaysVisible", reticleAlwaysVisible);
    fields("alwaysShowOuterFollow", alwaysShowOuterFollow);
}

void TargetableComponent::OnEnable() {
    insideCloud = false;  // the target may have been moved
    if (id < 0) return;
    // The second target with an id stays unregistered and keeps registeredId at -1. Its OnDisable
    // then returns early and can't erase the entry of the first.
    if (!registry->byId.emplace(id, this).second) {
        return Logger::LogError("Two targets have the id " + std::to_string(id));
    }
    registry->inOrder.push_back(this);
    registeredId = id;
}

void TargetableComponent::OnDisable() {
    if (registeredId < 0) return;
    // Uses the id from registration, because the public id may have changed since. Resetting it to
    // -1 makes a repeated call do nothing.
    registry->byId.erase(std::exchange(registeredId, -1));
    std::erase(registry->inOrder, this);
    registry->onDisabled(*this);
}

Engine::Vector3 TargetableComponent::Position() const {
    const Engine::Entity* place = center.Get();
    return (place ? *place : Owner()).Position();
}

// A target without a health component counts as alive.
bool TargetableComponent::IsAlive() const {
    return !healthComponent || healthComponent->IsAlive();
}

void TargetableComponent::AddLock() {
    // The event comes before the count rises, so HasLock is still false in its listeners.
    if (lockCount == 0) OnTargetLockAdded();
    ++lockCount;
}

void TargetableComponent::RemoveLock() {
    if (--lockCount == 0) OnTargetLockLost();
}

void TargetableComponent::AddMissile(MissileComponent& missile) {
    // Subscribes with the first missile and keeps the subscriptions for later ones; subscribing
    // again would tell each missile twice.
    if (listening.Empty()) ListenForMissiles();
    missiles.push_back(&missile);
    OnMissileAdded(missile);
}

template <class Tell>
void TargetableComponent::TellMissiles(Tell tell) {
    // Uses an index because a missile may remove itself while being told. With A, B, C and index
    // 0, B moves to index 0 if A leaves and is told next; if A stays, the index becomes 1.
    for (size_t i = 0; i < missiles.size();) {
        MissileComponent* missile = missiles[i];
        tell(*missile);
        if (i < missiles.size() && missiles[i] == missile) ++i;  // the missile may have left the list
    }
}

void TargetableComponent::ListenForMissiles() {
    if (healthComponent) {
        listening += healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) {
            TellMissiles([](MissileComponent& missile) { missile.OnTargetDestroyed(); });
        });
    }
    if (auto countermeasures = Get<CountermeasureComponent>()) {
        listening += countermeasures->OnShot.Subscribe([this](const std::string& id) {
            TellMissiles([&](MissileComponent& missile) { missile.OnCountermeasure(id); });
        });
    }
}

void TargetableComponent::RemoveMissile(MissileComponent& missile) {
    // Removing a missile that isn't in the list raises no event.
    if (std::erase(missiles, &missile)) OnMissileRemoved(missile);
}

MissileComponent* TargetableComponent::ClosestMissile() const {
    MissileComponent* closest = nullptr;
    float smallest = std::numeric_limits<float>::infinity();
    for (MissileComponent* missile : missiles) {
        const float distance = LengthSquared(missile->Owner().Position() - Position());
        // Squared distances give the same order without a square root. At equal distance the later
        // missile wins.
        if (distance > smallest) continue;
        closest = missile;
        smallest = distance;
    }
    return closest;
}

bool TargetableComponent::TimeInsideCloudToLoseTargetHasExpired(const CloudsData& clouds) const {
    // Only compares: a time exactly at the limit hasn't expired yet.
    return insideCloudDeltaTimeInSeconds > clouds.InsideCloudTimeToLoseTargetInSeconds();
}

}  // namespace Stratolance::Match
