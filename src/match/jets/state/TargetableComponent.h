#pragma once

#include <span>
#include <vector>

#include "engine/base/Event.h"
#include "engine/world/Entity.h"
#include "match/jets/scene/Companion.h"

namespace Stratolance {
class CloudsData;
}

namespace Stratolance::Match {

class HealthComponent;
class CountermeasureComponent;
class EchoSystem;
class IdComponent;
class MissileComponent;
class NameComponent;
class PhysicsComponent;
class IShip;
class TeamComponent;

/// Anything that can be aimed at: jets, parts of ships, target drones. While it is enabled and has an id, Find and
/// PoolList return it.
class TargetableComponent : public Engine::Component {
public:
    // The registered targets
    /// Returns the target with this id. Null if there is none.
    static TargetableComponent* Find(int32_t id);
    /// Returns all registered targets, in the order in which they were enabled.
    static const std::vector<TargetableComponent*>& PoolList();
    /// Raised after a target was disabled and removed from the list.
    static Engine::Event<TargetableComponent&>& OnDisabled();

    /// Id in inputs and network messages. For a jet, its index. Set it before the component is enabled.
    int32_t id = -1;

    // How the HUD shows the target. Aim assist and bots ignore targets without a reticle.
    bool showDirection = false, showInfo = false, showLeadingIndicator = false, showReticle = true;
    bool reticleAlwaysVisible = false, alwaysShowOuterFollow = false;

    /// True while a countermeasure protects this target: bots and the automatic aim of missiles ignore it.
    bool lockImmune = false;
    bool insideCloud = false;
    float insideCloudDeltaTimeInSeconds = 0;

    /// The point to aim at. If it is null, the position of this entity is used.
    Engine::Ref<Engine::Entity> center;
    Engine::Ref<Engine::Entity> pictureInPictureAnchor;

    Engine::Event<MissileComponent&> OnMissileAdded, OnMissileRemoved;
    /// Raised when the first jet selects this target.
    Engine::Event<> OnTargetLockAdded;
    /// Raised when no jet has this target selected any more.
    Engine::Event<> OnTargetLockLost;

    Companion<HealthComponent> healthComponent{this};
    Companion<NameComponent> nameComponent{this};
    Companion<TeamComponent> teamComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    /// Null if the target isn't a jet.
    Companion<IdComponent> idComponent{this};
    /// Null if the target isn't a jet.
    Companion<EchoSystem> echoSystem{this};

    Engine::Vector3 Position() const;
    bool IsAlive() const;

    void AddLock();
    void RemoveLock();
    bool HasLock() const { return lockCount > 0; }

    void AddMissile(MissileComponent& missile);
    void RemoveMissile(MissileComponent& missile);
    bool HasMissile() const { return !missiles.empty(); }
    std::span<MissileComponent* const> TargetingMissiles() const { return missiles; }
    /// Null if no missile follows this target.
    MissileComponent* ClosestMissile() const;

    bool TimeInsideCloudToLoseTargetHasExpired(const CloudsData& clouds) const;

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// Forwards countermeasures and the destruction of this target to the missiles that follow it.
    void ListenForMissiles();
    template <class Tell>
    void TellMissiles(Tell tell);

    std::vector<MissileComponent*> missiles;
    Engine::Subscriptions listening;
    /// Number of jets that have selected this target.
    int32_t lockCount = 0;
    /// The id under which the target is registered; -1 if it isn't.
    int32_t registeredId = -1;
};

}  // namespace Stratolance::Match
