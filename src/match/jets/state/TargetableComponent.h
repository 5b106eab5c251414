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
class IdComponent;
class MissileComponent;
class NameComponent;
class PhysicsComponent;
class IShip;
class TeamComponent;

/// Anything that can be aimed at: jets, parts of ships, target drones. Registered while it is enabled, if it has an id.
class TargetableComponent : public Engine::Component {
public:
    // Everything that is registered
    /// By id; null when there is none.
    static TargetableComponent* Find(int32_t id);
    /// In order of enabling.
    static const std::vector<TargetableComponent*>& PoolList();
    /// With one that has just left.
    static Engine::Event<TargetableComponent&>& OnDisabled();

    /// What inputs and network messages call it; for a jet its index. Set before it is enabled.
    int32_t id = -1;

    // How the interface shows it. Without a reticle, nobody aims at it by himself.
    bool showDirection = false, showInfo = false, showLeadingIndicator = false, showReticle = true;
    bool reticleAlwaysVisible = false, alwaysShowOuterFollow = false;

    /// A countermeasure keeps missiles from choosing it.
    bool lockImmune = false;
    bool insideCloud = false;
    float insideCloudDeltaTimeInSeconds = 0;

    /// The point to aim at; its own object when none is set.
    Engine::Ref<Engine::Entity> center;
    Engine::Ref<Engine::Entity> pictureInPictureAnchor;

    Engine::Event<MissileComponent&> OnMissileAdded, OnMissileRemoved;
    /// Nobody held it as a target before.
    Engine::Event<> OnTargetLockAdded;
    /// Nobody does any more.
    Engine::Event<> OnTargetLockLost;

    Companion<HealthComponent> healthComponent{this};
    Companion<NameComponent> nameComponent{this};
    Companion<TeamComponent> teamComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    /// Only jets have one.
    Companion<IdComponent> idComponent{this};

    Engine::Vector3 Position() const;
    bool IsAlive() const;

    void AddLock();
    void RemoveLock();
    bool HasLock() const { return lockCount > 0; }

    void AddMissile(MissileComponent& missile);
    void RemoveMissile(MissileComponent& missile);
    bool HasMissile() const { return !missiles.empty(); }
    std::span<MissileComponent* const> TargetingMissiles() const { return missiles; }
    /// Null when none homes on it.
    MissileComponent* ClosestMissile() const;

    bool TimeInsideCloudToLoseTargetHasExpired(const CloudsData& clouds) const;

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// The missiles that home on it hear of its countermeasures and of its end.
    void ListenForMissiles();
    template <class Tell>
    void TellMissiles(Tell tell);

    std::vector<MissileComponent*> missiles;
    Engine::Subscriptions listening;
    /// Jets whose current target this is.
    int32_t lockCount = 0;
    /// Under which it stands in the registry; -1 when it doesn't.
    int32_t registeredId = -1;
};

}  // namespace Stratolance::Match
