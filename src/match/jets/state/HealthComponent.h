#pragma once

#include <optional>
#include <vector>

#include "engine/base/Event.h"
#include "engine/world/Entity.h"
#include "match/jets/state/Damage.h"
#include "match/jets/state/DamageMultiplier.h"

namespace Stratolance::Match {

/// The health of anything that can be destroyed: jets, parts of ships, target drones.
class HealthComponent : public Engine::Component {
public:
    struct DamageDealt {
        int32_t jetIndex;
        float amount;
    };

    float health = 0, maxHealth = 0;
    /// Each destruction takes one.
    int32_t lives = 0;
    /// Factor of all damage that goes through Damage.
    DamageMultiplier damageMultiplier;
    /// Destroyed, and waiting for the permission to come back.
    bool reviving = false;
    /// Seconds that are left of that wait.
    float cooldown = 0;
    /// Match tick before which ordinary damage is ignored.
    int32_t invulnerabilityTick = 0;
    /// By each attacker since the last revival, in order of their first hits.
    std::vector<DamageDealt> damagePerPlayer;

    // A source may be absent
    Engine::Event<const DamageSource*, float> OnDamaged;
    Engine::Event<const DamageSource*> OnDestroyed;
    /// With the health that was really restored.
    Engine::Event<float> OnHealed;
    Engine::Event<> OnReviveAllowed;
    Engine::Event<> OnRevived;

    bool IsAlive() const { return health > 0; }
    bool Invulnerable() const;
    /// Whatever the tick.
    bool ForceInvulnerable() const { return forceInvulnerable; }
    void SetForceInvulnerable(bool value) { forceInvulnerable = value; }
    /// -1 when there is none.
    int32_t LastKillerJetIndex() const { return lastKillerJetIndex; }
    void ResetLastKiller() { lastKillerJetIndex = -1; }

    void Initialize(float maxHealth, int32_t lives, int32_t invulnerabilityTick);
    DamageReport Damage(const DamageSource* source, float amount, bool ignoreInvulnerability = false) {
        return DamageInternal(source, amount * damageMultiplier, ignoreInvulnerability);
    }
    /// For final amounts, which the multiplier has been applied to.
    DamageReport DamageInternal(const DamageSource* source, float amount, bool ignoreInvulnerability = false);
    /// Up to the maximum. Brings nobody back to life.
    void Heal(float amount);
    void ApplyDamageMultiplier(float multiplier) { damageMultiplier *= multiplier; }

    void Revive();
    void ReviveInvulnerable(int32_t untilTick);
    /// Ends the wait early.
    void AllowRevive();
    /// The attacker with the most damage, if that is at least half of the maximum health; of equals the later one.
    std::optional<int32_t> GetAssistantJetIndex() const;

    void Describe(Engine::Fields& fields) override;

private:
    bool forceInvulnerable = false;
    /// Until it is revived.
    bool destroyed = false;
    int32_t lastKillerJetIndex = -1;
};

}  // namespace Stratolance::Match
