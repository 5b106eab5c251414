/*
 * Links the names of enhancements to their effects, describes their settings and finds them by id.
 */
#include "data/items/EnhancementData.h"

#include "data/MissingEntry.h"
#include "data/economy/OnePrice.h"
#include "engine/base/Format.h"

namespace Stratolance {

// The only list of known types: All and EffectOf both read it, so a new type needs just one entry.
// Several names may share an effect, as the two heals do.
static constexpr std::pair<std::string_view, EnhancementEffect> EnhancementEffects[]{
    {EnhancementType::AttackDoubleDamage, EnhancementEffect::StrengthenMissiles},
    {EnhancementType::DefenseHalfDamage, EnhancementEffect::ReduceDamage},
    {EnhancementType::HealBig, EnhancementEffect::Heal},
    {EnhancementType::HealSmall, EnhancementEffect::Heal},
};

KnownNames EnhancementType::All() {
    return NamesIn(EnhancementEffects);
}

std::optional<EnhancementEffect> EnhancementType::EffectOf(std::string_view type) {
    return FindIn(EnhancementEffects, type);
}

void Enhancement::Describe(Engine::Fields& fields) {
    fields("Id", id)("EffectTime", effectTime)("CooldownTime", cooldownTime)("Modifier", modifier);
    fields("MaxPerMatch", maxPerMatch).As<OnePrice>("PurchaseInfo", purchaseInfo)("UpgradeInfo", upgradeInfo);
}

std::string Enhancement::GetDefensePercentage(float factor) {
    // Turns a factor into the percentage it takes away: 0.25 gives 100 - 25 = "75". Saturate
    // limits the product to the range of int16_t before the subtraction.
    return Engine::Format("{0:N0}", 100 - Engine::Saturate<int16_t>(factor * 100));
}

const Enhancement& EnhancementData::GetEnhancementById(std::string_view id) const {
    return EntryOf(*this, RemoteConfig(), id);
}

}  // namespace Stratolance
