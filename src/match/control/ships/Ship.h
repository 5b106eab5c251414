#pragma once

#include "data/match/Team.h"
#include "engine/physics/Collider.h"
#include "match/control/ships/Movement.h"
#include "match/jets/model/AircraftVisual.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/IShip.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

class Ship;

/// One of the pieces of a ship that can be destroyed one by one.
class ShipPart : public Engine::Component, public IShipPart {
public:
    // With the part's index. A source may be absent.
    Engine::Event<int, const DamageSource*> OnDestroyed;
    Engine::Event<int, const DamageSource*, float> OnDamaged;
    Engine::Event<int> OnRevive;

    Companion<HealthComponent> healthComponent{this};
    Companion<TargetableComponent> targetableComponent{this};

    /// A part that is not enabled takes no part in the match.
    void Initialize(Ship& owner, bool enabled, int index, float maxHealth);
    void Revive();
    Ship* OwnerShip() const { return owner.Get(); }
    int Index() const { return index; }

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void SetSolid(bool solid);

    Companion<Engine::Collider> collider{this};
    Engine::Ref<Ship> owner;
    int index = 0;
    Engine::Subscriptions subscriptions;
};

/// How a ship is marked as a target, for those who defend it and for those who attack it.
class ShipObjectiveComponent : public Engine::Component {
public:
    /// Name of a picture.
    const std::string& GetIcon(bool isAlly) const { return isAlly ? allySprite : opponentSprite; }
    /// Of the text that says what to do about it.
    const std::string& GetDescriptionKey(bool isAlly) const {
        return isAlly ? allyDescriptionKey : opponentDescriptionKey;
    }
    void OverrideIconSprites(std::string ally, std::string opponent);

    void Describe(Engine::Fields& fields) override;

private:
    std::string allySprite, opponentSprite, allyDescriptionKey, opponentDescriptionKey;
};

/// How a ship takes part in a match.
struct ShipSetup {
    /// Otherwise it waits until it is revived.
    bool enabled = true;
    const Path* path = nullptr;
    int numberOfParts = 0;
    float partMaxHealth = 0;
    /// Seconds in which it travels the path, and the ticks that it waits before.
    float matchDuration = 0;
    int32_t delayTick = 0;
    /// Such as "Ufo".
    std::vector<std::string> liveEvents;
};

/// A large target made of parts: it is destroyed when the last of them is. What it looks like on a player's screen, its
/// radar pin and its sounds are components of their own, which listen to its events.
class Ship : public IShip {
public:
    // A source may be absent
    Engine::Event<const DamageSource*> OnPartDestroyed;
    /// With its id, for each part from the middle one on.
    Engine::Event<int> OnHalfPartsDestroyed;
    Engine::Event<const DamageSource*, const std::string&, const std::string&, Team> OnDestroyed;
    Engine::Event<> OnSpawned;

    Companion<Match::TeamComponent> teamComponent{this};
    Companion<ShipObjectiveComponent> objectiveComponent{this};
    Companion<Match::FollowPath> followPath{this};

    virtual void Initialize(const ShipSetup& setup);
    /// Brings it back as it was at the beginning, at the start of a new path.
    void Revive(int32_t delayTick, const Path* path);

    int Id() const { return id; }
    const std::vector<Engine::Ref<ShipPart>>& ShipParts() const { return parts; }
    const std::vector<Engine::Ref<TargetableComponent>>& Parts() const override { return targets; }
    /// 0 for a ship that doesn't take part.
    int AlivePartCount() const override { return alivePartCount; }
    /// Tells it from others of its kind; may be empty.
    const std::string& ShipLabel() const { return shipLabel; }
    const std::string& GetShipIcon(bool isAlly) const { return objectiveComponent->GetIcon(isAlly); }
    /// Which part of which ship a target is, tells its id: 305 is part 4 of ship 3, and 300 the ship as a whole.
    int TargetId() const { return id * 100; }
    /// A name of ShipShape, which says where the parts are.
    const std::string& Model() const { return model; }
    /// Null where nobody looks.
    Engine::Entity* Visuals() const { return visuals.Get(); }
    void SetVisuals(Engine::Entity* value) { visuals = value; }

    void Describe(Engine::Fields& fields) override;

protected:
    /// Before it is first set up.
    void SetModel(std::string value) { model = std::move(value); }
    virtual void HandleRevived();
    virtual void HandleDestroyed(const DamageSource* source);

    Engine::Subscriptions partSubscriptions;

private:
    void MakeParts();
    void MakeHull();
    void HandlePartDestroyed(const DamageSource* source);
    /// Whether it can be aimed at and run into.
    void SetPresent(bool present);
    void Travel(const Path* path, int32_t delayTick);

    int id = 0;
    std::string shipName, shipLabel;
    std::string model = "freighter";
    Engine::Ref<Engine::Entity> visuals;
    Companion<TargetableComponent> targetableComponent{this};
    Companion<IRadarPin> radarPin{this};

    /// May be absent.
    Engine::Ref<Engine::Collider> hull;
    std::vector<Engine::Ref<ShipPart>> parts;
    std::vector<Engine::Ref<TargetableComponent>> targets;
    int numberOfInitializedParts = 0;
    int alivePartCount = 0;
    float matchDuration = 0;
};

}  // namespace Stratolance::Match
