#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"
#include "data/economy/Price.h"
#include "data/items/UpgradeInfo.h"

namespace Stratolance {

/// The kinds of enhancements: archetypes of consumables.
struct EnhancementType {
    static constexpr const char* AttackDoubleDamage = "attack_double_damage";
    static constexpr const char* DefenseHalfDamage = "defense_half_damage";
    static constexpr const char* HealBig = "heal_big";
    static constexpr const char* HealSmall = "heal_small";
};

/// A consumable that strengthens a jet for a while during a match.
struct Enhancement {
    std::string id;
    // Seconds
    int64_t effectTime = 0, cooldownTime = 0;
    /// A factor of the damage dealt or taken, or the percentage of the health that is healed.
    float modifier = 0;
    int maxPerMatch = 0;
    Stratolance::PurchaseInfo purchaseInfo;
    Stratolance::UpgradeInfo upgradeInfo;

    void Describe(Engine::Fields& fields);
    /// How much of the damage is kept off, as text: "50" for a factor of 0.5.
    static std::string GetDefensePercentage(float factor);
};

/// By consumable id.
class EnhancementData : public RemoteConfigurableData<Engine::OrderedMap<std::string, Enhancement>> {
public:
    const Engine::OrderedMap<std::string, Enhancement>& Enhancements() const { return RemoteConfig(); }
    /// Throws MissingEntry for an unknown id.
    const Enhancement& GetEnhancementById(std::string_view id) const;
};

}  // namespace Stratolance
