/*
 * Runs the life of a ship through its parts. Damage reaches a part's health component; the part
 * passes the event on with its index, and the ship counts down the parts that are left. At 0 the
 * ship stops being a target and stops moving, but its entity remains for subclasses to remove or
 * hide. Initialize has to come before Revive, which restores as many parts as Initialize put to
 * use.
 */
#include "match/control/ships/Ship.h"

#include "data/game/GameUtils.h"
#include "match/control/ships/ShipShape.h"
#include "match/jets/state/CollisionReference.h"

namespace Stratolance::Match {

using Engine::Entity;

const Engine::RegisterComponents<ShipPart, ShipObjectiveComponent> registered;

// ShipPart

void ShipPart::Initialize(Ship& ship, bool enabled, int partIndex, float maxHealth) {
    owner = &ship;
    index = partIndex;
    healthComponent->Initialize(maxHealth, 1, 0);
    Owner().SetActive(enabled);
}

void ShipPart::OnEnable() {
    subscriptions += healthComponent->OnDestroyed.Subscribe([this](const DamageSource* source) {
        // Comes before the event, so listeners already find the part switched off.
        SetSolid(false);
        OnDestroyed(index, source);
    });
    subscriptions += healthComponent->OnDamaged.Subscribe(
        [this](const DamageSource* source, float amount) { OnDamaged(index, source, amount); });
}

/// Destroyed parts aren't solid: they would stop shots that are aimed at the parts behind them.
void ShipPart::SetSolid(bool solid) {
    targetableComponent->SetEnabled(solid);
    collider->SetEnabled(solid);
}

void ShipPart::Revive() {
    SetSolid(true);
    healthComponent->Revive();
    OnRevive(index);
}

// ShipObjectiveComponent

void ShipObjectiveComponent::OverrideIconSprites(std::string ally, std::string opponent) {
    allySprite = std::move(ally);
    opponentSprite = std::move(opponent);
}

void ShipObjectiveComponent::Describe(Engine::Fields& fields) {
    fields("allySprite", allySprite)("opponentSprite", opponentSprite);
    fields("allyDescriptionKey", allyDescriptionKey)("opponentDescriptionKey", opponentDescriptionKey);
}

// Ship

void Ship::Describe(Engine::Fields& fields) {
    fields("id", id)("shipName", shipName)("shipLabel", shipLabel)("model", model)("visuals", visuals);
}

void Ship::MakeParts() {
    for (const ShipShape::Part& shape : ShipShape::Of(model)->parts) {
        Entity& part = Entity::Create("Part " + std::to_string(parts.size()), &Owner());
        // Stays inactive while its components are added. ShipPart::Initialize activates the parts
        // that this match uses.
        part.SetActive(false);
        part.SetLayer(int(Layer::Plane));
        part.SetLocalPosition(shape.position);
        auto& box = part.Add<Engine::BoxCollider>();
        box.SetTrigger(true);
        box.SetCenter(shape.bounds.center);
        box.SetSize(shape.bounds.extents * 2);
        part.Add<CollisionReference>().owner = &part;
        part.Add<HealthComponent>();
        part.Add<TeamComponent>().team = teamComponent->team;  // otherwise nobody would aim at it
        targets.push_back(&part.Add<TargetableComponent>());
        // The size already counts the new target, so parts start at 1 and the ship's own id stays
        // free. Ids are 100 apart, which leaves room for 99 parts per ship.
        targets.back()->id = TargetId() + int(targets.size());
        parts.push_back(&part.Add<ShipPart>());
    }
}

// Keeps the entity's own collider unless the shape brings a hull, which then replaces it.
// SetPresent later switches only the chosen one, so the other has to be disabled here.
void Ship::MakeHull() {
    hull = Get<Engine::Collider>();
    const auto shape = ShipShape::Of(model);
    if (!shape->hull) return;
    if (hull) hull->SetEnabled(false);
    auto& round = Owner().Add<Engine::MeshCollider>();
    round.SetTrigger(true);
    round.SetConvex(true);
    round.SetMesh(shape->hull);
    hull = &round;
}

void Ship::Initialize(const ShipSetup& setup) {
    // Hull and parts are built on the first call only; later calls reuse them.
    if (parts.empty()) {
        MakeHull();
        MakeParts();
    }
    targetableComponent->id = TargetId();
    matchDuration = setup.matchDuration;
    // Asking for 8 parts of a model that has 6 gives 6.
    numberOfInitializedParts = std::clamp(setup.numberOfParts, 0, int(parts.size()));
    // Ships that wait for their wave must not count as alive for the referee and for bots.
    alivePartCount = setup.enabled ? numberOfInitializedParts : 0;

    // Without this, a second Initialize would subscribe twice, and one destroyed part would lower
    // alivePartCount by 2.
    partSubscriptions.Clear();
    for (int i = 0; i < int(parts.size()); ++i) {
        parts[size_t(i)]->Initialize(*this, i < numberOfInitializedParts, i, setup.partMaxHealth);
        partSubscriptions += parts[size_t(i)]->OnDestroyed.Subscribe(
            [this](int, const DamageSource* source) { HandlePartDestroyed(source); });
    }
    // Setup places the ship at once, so it is already on its path when it becomes active.
    Travel(setup.path, setup.delayTick);
    Owner().SetActive(setup.enabled);
    SetPresent(setup.enabled);
    if (setup.enabled) OnSpawned();
}

void Ship::Travel(const Path* path, int32_t delayTick) {
    // Time counts from tick 0, so delayTick is a tick of the match and not a wait from now: with
    // 600, the ship leaves the start of its path at tick 600.
    followPath->Setup(path, matchDuration, 0, delayTick);
    followPath->SetEnabled(true);
}

void Ship::HandlePartDestroyed(const DamageSource* source) {
    // Lowered first, so listeners of the events below see the new count.
    --alivePartCount;
    OnPartDestroyed(source);
    // The division rounds down: with 5 parts, the event comes at 2, 1 and 0 parts left.
    if (alivePartCount <= numberOfInitializedParts / 2) OnHalfPartsDestroyed(id);
    if (alivePartCount == 0) HandleDestroyed(source);
}

void Ship::SetPresent(bool present) {
    if (radarPin) radarPin->SetShown(present);
    targetableComponent->SetEnabled(present);
    if (hull) hull->SetEnabled(present);
}

void Ship::HandleDestroyed(const DamageSource* source) {
    SetPresent(false);
    followPath->SetEnabled(false);
    OnDestroyed(source, shipName, shipLabel, teamComponent->team);
}

void Ship::Revive(int32_t delayTick, const Path* path) {
    Owner().SetActive(true);
    // Counts up again from 0, so HandleRevived runs exactly once, with the first part. If no parts
    // are in use, it doesn't run and the ship stays untargetable.
    alivePartCount = 0;
    for (int i = 0; i < numberOfInitializedParts; ++i) {
        parts[size_t(i)]->Revive();
        if (++alivePartCount == 1) HandleRevived();
    }
    Travel(path, delayTick);
    OnSpawned();
}

void Ship::HandleRevived() {
    SetPresent(true);
}

}  // namespace Stratolance::Match
