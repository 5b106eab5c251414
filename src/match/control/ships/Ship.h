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

/// A part of a ship that can be destroyed on its own.
class ShipPart : public Engine::Component, public IShipPart {
public:
    // These pass the part's index. The source may be null.
    Engine::Event<int, const DamageSource*> OnDestroyed;
    Engine::Event<int, const DamageSource*, float> OnDamaged;
    Engine::Event<int> OnRevive;

    Companion<HealthComponent> healthComponent{this};
    Companion<TargetableComponent> targetableComponent{this};

    /// If enabled is false, the part isn't used in this match.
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

/// The icon and text that mark a ship as an objective, for its defenders and for its attackers.
class ShipObjectiveComponent : public Engine::Component {
public:
    /// Returns the name of an image.
    const std::string& GetIcon(bool isAlly) const { return isAlly ? allySprite : opponentSprite; }
    /// Returns the localization key of the instruction, such as to protect or to destroy the ship.
    const std::string& GetDescriptionKey(bool isAlly) const {
        return isAlly ? allyDescriptionKey : opponentDescriptionKey;
    }
    void OverrideIconSprites(std::string ally, std::string opponent);

    void Describe(Engine::Fields& fields) override;

private:
    std::string allySprite, opponentSprite, allyDescriptionKey, opponentDescriptionKey;
};

/// Settings of a ship for a match.
struct ShipSetup {
    /// If false, the ship isn't in the match until it is revived.
    bool enabled = true;
    const Path* path = nullptr;
    int numberOfParts = 0;
    float partMaxHealth = 0;
    /// Seconds that the ship takes for the path, and ticks that it waits before it starts.
    float matchDuration = 0;
    int32_t delayTick = 0;
    /// Keys of the active live events, such as "Ufo".
    std::vector<std::string> liveEvents;
};

/// A large target made of parts. It is destroyed once all its parts are destroyed. Its model, radar pin and sounds are
/// separate components, which subscribe to its events.
class Ship : public IShip {
public:
    // The source may be null
    Engine::Event<const DamageSource*> OnPartDestroyed;
    /// Raised for each destroyed part when at most half of the parts are left. Passes the ship's id.
    Engine::Event<int> OnHalfPartsDestroyed;
    /// Passes the source, the ship's name, its label and its team.
    Engine::Event<const DamageSource*, const std::string&, const std::string&, Team> OnDestroyed;
    Engine::Event<> OnSpawned;

    Companion<Match::TeamComponent> teamComponent{this};
    Companion<ShipObjectiveComponent> objectiveComponent{this};
    Companion<Match::FollowPath> followPath{this};

    virtual void Initialize(const ShipSetup& setup);
    /// Restores the ship and moves it to the start of a path.
    void Revive(int32_t delayTick, const Path* path);

    int Id() const { return id; }
    const std::vector<Engine::Ref<ShipPart>>& ShipParts() const { return parts; }
    const std::vector<Engine::Ref<TargetableComponent>>& Parts() const override { return targets; }
    /// Number of parts that are left. 0 if the ship isn't in the match.
    int AlivePartCount() const override { return alivePartCount; }
    /// Distinguishes the ship from others of its type. May be empty.
    const std::string& ShipLabel() const { return shipLabel; }
    const std::string& GetShipIcon(bool isAlly) const { return objectiveComponent->GetIcon(isAlly); }
    /// Target id of the ship as a whole. Those of its parts follow: ship 3 has 300, and its parts have 301, 302 and so
    /// on.
    int TargetId() const { return id * 100; }
    /// Name of the ship's model, see ShipShape.
    const std::string& Model() const { return model; }
    /// Null if the match isn't drawn.
    Engine::Entity* Visuals() const { return visuals.Get(); }
    void SetVisuals(Engine::Entity* value) { visuals = value; }

    void Describe(Engine::Fields& fields) override;

protected:
    /// Call it before the first Initialize.
    void SetModel(std::string value) { model = std::move(value); }
    virtual void HandleRevived();
    virtual void HandleDestroyed(const DamageSource* source);

    Engine::Subscriptions partSubscriptions;

private:
    void MakeParts();
    void MakeHull();
    void HandlePartDestroyed(const DamageSource* source);
    /// Sets whether the ship can be aimed at and collided with.
    void SetPresent(bool present);
    void Travel(const Path* path, int32_t delayTick);

    int id = 0;
    std::string shipName, shipLabel;
    std::string model = "freighter";
    Engine::Ref<Engine::Entity> visuals;
    Companion<TargetableComponent> targetableComponent{this};
    Companion<IRadarPin> radarPin{this};

    /// Null if the ship has no hull to collide with.
    Engine::Ref<Engine::Collider> hull;
    std::vector<Engine::Ref<ShipPart>> parts;
    std::vector<Engine::Ref<TargetableComponent>> targets;
    int numberOfInitializedParts = 0;
    int alivePartCount = 0;
    float matchDuration = 0;
};

}  // namespace Stratolance::Match
