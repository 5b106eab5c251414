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
    /// Number of lives left. Each destruction takes one.
    int32_t lives = 0;
    /// Multiplies all damage that is applied with Damage.
    DamageMultiplier damageMultiplier;
    /// True if the object is destroyed and waits until AllowRevive is called.
    bool reviving = false;
    /// Seconds until the destroyed object may return.
    float cooldown = 0;
    /// Match tick until which damage is ignored, unless it is applied with ignoreInvulnerability.
    int32_t invulnerabilityTick = 0;
    /// Damage by each attacker since the last revival, in order of their first hits.
    std::vector<DamageDealt> damagePerPlayer;

    // The source may be null
    Engine::Event<const DamageSource*, float> OnDamaged;
    Engine::Event<const DamageSource*> OnDestroyed;
    /// Passes the amount of health that was actually restored.
    Engine::Event<float> OnHealed;
    Engine::Event<> OnReviveAllowed;
    Engine::Event<> OnRevived;

    bool IsAlive() const { return health > 0; }
    bool Invulnerable() const;
    /// True if the object is invulnerable at any time, not only until invulnerabilityTick.
    bool ForceInvulnerable() const { return forceInvulnerable; }
    void SetForceInvulnerable(bool value) { forceInvulnerable = value; }
    /// Index of the jet that last destroyed this object; -1 if there is none.
    int32_t LastKillerJetIndex() const { return lastKillerJetIndex; }
    void ResetLastKiller() { lastKillerJetIndex = -1; }

    void Initialize(float maxHealth, int32_t lives, int32_t invulnerabilityTick);
    DamageReport Damage(const DamageSource* source, float amount, bool ignoreInvulnerability = false) {
        return DamageInternal(source, amount * damageMultiplier, ignoreInvulnerability);
    }
    /// Applies a final amount, without the damage multiplier.
    DamageReport DamageInternal(const DamageSource* source, float amount, bool ignoreInvulnerability = false);
    /// Restores health up to the maximum. Does nothing if the object is destroyed.
    void Heal(float amount);
    void ApplyDamageMultiplier(float multiplier) { damageMultiplier *= multiplier; }

    void Revive();
    void ReviveInvulnerable(int32_t untilTick);
    /// Ends the wait for a revival. The match controller then revives the object.
    void AllowRevive();
    /// Returns the attacker who caused the most damage, if that is at least half of the maximum health. If several
    /// caused the same amount, returns the one whose first hit came last.
    std::optional<int32_t> GetAssistantJetIndex() const;

    void Describe(Engine::Fields& fields) override;

private:
    bool forceInvulnerable = false;
    /// True from destruction to revival.
    bool destroyed = false;
    int32_t lastKillerJetIndex = -1;
};

}  // namespace Stratolance::Match
