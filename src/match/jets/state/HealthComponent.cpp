/*
 * Keeps an object's health through damage, destruction and revival, and raises an event at each
 * step. Damage is credited to attackers so that an assistant can be named later. The destroyed
 * flag makes a destruction count once and blocks healing until Revive or Initialize clears it.
 */
#include "match/jets/state/HealthComponent.h"

#include <algorithm>
#include <limits>

#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<HealthComponent> registered;
// The least positive float: comparing with it rejects zero and negative amounts but accepts any
// positive one.
constexpr float Smallest = std::numeric_limits<float>::denorm_min();

void HealthComponent::Describe(Engine::Fields& fields) {
    fields("health", health)("maxHealth", maxHealth)("lives", lives);
}

bool HealthComponent::Invulnerable() const {
    // The tick itself is no longer protected: with invulnerabilityTick 100, damage counts from
    // tick 100 on.
    return forceInvulnerable || NetTime::Now().tick < invulnerabilityTick;
}

void HealthComponent::Initialize(float maximum, int32_t livesLeft, int32_t untilTick) {
    health = maxHealth = maximum;
    lives = livesLeft;
    invulnerabilityTick = untilTick;
    lastKillerJetIndex = -1;
    destroyed = false;
}

DamageReport HealthComponent::DamageInternal(const DamageSource* source, float amount, bool ignoreInvulnerability) {
    // Written this way so that NaN counts as no damage.
    if (!(amount >= Smallest)) return {};
    if (!ignoreInvulnerability && Invulnerable()) return {};

    const bool wasAlive = IsAlive();
    // Health may fall below zero, and the full amount is still credited and reported: 50 damage to
    // 30 health leaves -20 and reports 50.
    health -= amount;
    if (source) {
        auto attacker = std::find_if(damagePerPlayer.begin(), damagePerPlayer.end(),
                                     [&](const DamageDealt& one) { return one.jetIndex == source->jetIndex; });
        if (attacker == damagePerPlayer.end()) {
            damagePerPlayer.push_back({source->jetIndex, amount});
        } else {
            attacker->amount += amount;
        }
        if (source->damageType == DamageType::MachineGun || source->damageType == DamageType::Missile) {
            MatchContext::Current().OnWeaponDamage(*source, amount);
        }
    }
    OnDamaged(source, amount);
    // Read the health again: handlers of OnDamaged may have healed the damage.
    const bool killingBlow = wasAlive && !IsAlive() && !destroyed;
    if (killingBlow) {
        // Set before OnDestroyed, so that its handlers can't heal the object or cause a second
        // kill. If a handler of OnDamaged deals the fatal damage in a nested call, that call
        // reports the kill and this one doesn't.
        destroyed = true;
        lastKillerJetIndex = source ? source->jetIndex : -1;
        --lives;
        OnDestroyed(source);
    }
    return {amount, killingBlow};
}

void HealthComponent::Heal(float amount) {
    if (destroyed) return;
    // At 90 of 100 health, healing 25 restores and reports 10. At full health nothing is left, so
    // no event is raised.
    amount = std::min(amount, maxHealth - health);
    if (!(amount >= Smallest)) return;
    health += amount;
    OnHealed(amount);
}

void HealthComponent::Revive() {
    // The state is reset before OnRevived, so handlers see a living object. Lives and the last
    // killer stay as they are.
    reviving = destroyed = false;
    health = maxHealth;
    damagePerPlayer.clear();
    OnRevived();
}

void HealthComponent::ReviveInvulnerable(int32_t untilTick) {
    // Must come before Revive, so that handlers of OnRevived already find the object invulnerable.
    invulnerabilityTick = untilTick;
    Revive();
}

void HealthComponent::AllowRevive() {
    reviving = false;
    OnReviveAllowed();
}

std::optional<int32_t> HealthComponent::GetAssistantJetIndex() const {
    std::optional<int32_t> assistant;
    // Starts as the threshold and then rises to the best amount so far. With a maximum of 100,
    // damages of 40, 60 and 60 select the third attacker, because an equal amount replaces the
    // earlier one.
    float most = maxHealth / 2;
    for (const DamageDealt& one : damagePerPlayer) {
        if (one.amount < most) continue;
        assistant = one.jetIndex;
        most = one.amount;
    }
    return assistant;
}

}  // namespace Stratolance::Match
