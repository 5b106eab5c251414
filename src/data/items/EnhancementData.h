#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/KnownNames.h"
#include "data/RemoteConfigurableData.h"
#include "data/economy/Price.h"
#include "data/items/UpgradeInfo.h"

namespace Stratolance {

/// What enhancements do for the jet while they are active.
enum class EnhancementEffect { StrengthenMissiles, ReduceDamage, Heal };

/// Types of enhancements. They are archetypes of consumables.
struct EnhancementType {
    static constexpr const char* AttackDoubleDamage = "attack_double_damage";
    static constexpr const char* DefenseHalfDamage = "defense_half_damage";
    static constexpr const char* HealBig = "heal_big";
    static constexpr const char* HealSmall = "heal_small";

    static KnownNames All();
    /// Returns what enhancements of this type do. Empty if the type is unknown.
    static std::optional<EnhancementEffect> EffectOf(std::string_view type);
};

/// A consumable that improves a jet for some time during a match.
struct Enhancement {
    std::string id;
    // Durations in seconds.
    int64_t effectTime = 0, cooldownTime = 0;
    /// Factor for the damage that is dealt or taken, or percentage of the health that is restored.
    float modifier = 0;
    int maxPerMatch = 0;
    Stratolance::PurchaseInfo purchaseInfo;
    Stratolance::UpgradeInfo upgradeInfo;

    void Describe(Engine::Fields& fields);
    /// Returns the percentage of damage that is prevented, such as "50" for a factor of 0.5.
    static std::string GetDefensePercentage(float factor);
};

/// Configuration of the enhancements, by consumable id.
class EnhancementData : public RemoteConfigurableData<Engine::OrderedMap<std::string, Enhancement>> {
public:
    const Engine::OrderedMap<std::string, Enhancement>& Enhancements() const { return RemoteConfig(); }
    /// Throws MissingEntry if the id is unknown.
    const Enhancement& GetEnhancementById(std::string_view id) const;
};

}  // namespace Stratolance
