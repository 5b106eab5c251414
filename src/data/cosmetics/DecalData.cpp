/*
 * Describes, names, orders and filters the configured decals. The lists are built by walking the
 * map in RemoteConfig() and hold pointers to its entries, so a list must not outlive them.
 * GetForBotsByTier narrows the full list from DecalItems, while the economy override changes the
 * stored entries themselves.
 */
#include "data/cosmetics/DecalData.h"

#include "data/Services.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/items/Rarity.h"

namespace Stratolance {

void DecalConfig::Describe(Engine::Fields& fields) {
    CosmeticConfig::Describe(fields);
    fields("EffectTime", effectTime);
}

std::string DecalConfig::GetNameLocalized() const {
    return Services::GetLocalizedString(LocalizationKey());
}

// The time is read once because a sale that starts or ends during a sort would move a decal to
// another group and make the comparisons contradict each other.
DecalConfig::Compare::Compare() : now(Services::UtcNow()) {}

// IsLiveOps() is tested first, so liveOpsInfo is read only for decals that are sold for a limited
// time.
int DecalConfig::Compare::Group(const DecalConfig& decal) const {
    return !decal.IsLiveOps() ? 2 : decal.liveOpsInfo->IsActive(now) ? 0 : 1;
}

// The group outweighs rarity: a common decal on sale now (0) precedes the rarest permanent one
// (2).
bool DecalConfig::Compare::operator()(const DecalConfig* a, const DecalConfig* b) const {
    int groupA = Group(*a), groupB = Group(*b);
    return groupA != groupB ? groupA < groupB : Rarity::CompareRarityDesc(a->rarity, b->rarity) < 0;
}

DecalData::DecalList DecalData::DecalItems() const {
    DecalList list;
    for (auto& [id, decal] : RemoteConfig().items) list.push_back(&decal);
    return list;
}

DecalData::DecalList DecalData::GetForBotsByTier(int tier) const {
    DecalList list = DecalItems();
    std::erase_if(list, [&](auto decal) { return decal->disableForBots || decal->tierToUnlock != tier; });
    return list;
}

void DecalData::SetupNewEconomyParameters(const NewEconomyConfiguration& economy) {
    ChangeConfig([&](Stratolance::Decals& decals) {
        OverrideTierMultipliers(decals.items, economy.tierMultiplierOverride.decals);
    });
}

void Decals::Describe(Engine::Fields& fields) {
    fields("MaxEquipped", maxEquipped)("Items", items);
}

}  // namespace Stratolance
