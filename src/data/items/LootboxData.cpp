/*
 * Reads the contents of lootboxes from the configuration and derives the values that depend on
 * other data. SetupNewEconomyParameters passes the currencies to the rewards of each quality and
 * tier, which then rebuild their shard lists and totals. These derived values aren't among the
 * described fields, so they stay empty until that call. Event bonuses are applied to a copy, which
 * leaves the configured amounts as they are.
 */
#include "data/items/LootboxData.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "data/MissingEntry.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/economy/Price.h"
#include "data/events/EventsData.h"
#include "data/items/Rarity.h"

namespace Stratolance {

LootboxQuality LootboxQuality::FromString(std::string_view quality) {
    if (auto known = Engine::EnumFromName<Value>(quality)) return *known;
    throw std::invalid_argument("Invalid lootbox quality " + std::string(quality));
}

std::string LootboxQuality::Id() const {
    return std::string(Engine::EnumName(value));
}

void LootboxRewardsConfig::Describe(Engine::Fields& fields) {
    fields("MinSoftCurrency", minSoftCurrency)("MaxSoftCurrency", maxSoftCurrency);
    fields("MinHardCurrency", minHardCurrency)("MaxHardCurrency", maxHardCurrency);
    fields("ConsumablesAmount", consumablesAmount)("PatternDecalChance", patternDecalChance);
    fields("EnergyRefillChance", energyRefillChance)("GenericCurrencies", genericCurrencies);
    fields.As<KnownKeys<Rarity::All>>("GuaranteedAmountByRarity", guaranteedAmountByRarity);
    fields.As<KnownKeys<Rarity::All>>("RarityUpgradeChance", rarityUpgradeChance);
}

int LootboxRewardsConfig::GetGuaranteedAmountOfRarity(std::string_view rarity) const {
    const int* amount = guaranteedAmountByRarity.Find(rarity);
    return amount ? *amount : 0;
}

float LootboxRewardsConfig::GetAdditionalItemChance(std::string_view rarity) const {
    // Common has no chance of its own here: it gets what the upgrade chances leave over. With 0.2
    // for Rare and 0.05 for Epic, it is 0.75.
    if (rarity != Rarity::Common) {
        const float* chance = rarityUpgradeChance.Find(rarity);
        return chance ? *chance : 0;
    }
    double better = 0;
    for (auto& [key, chance] : rarityUpgradeChance) better += chance;
    return 1 - float(better);
}

void LootboxRewardsConfig::SetupShardsDrawConfigs(const CurrenciesData& currencies, bool newEconomy) {
    // Starting from empty lets this run again without adding shards twice. It comes before the
    // check of the economy, so disabling that also removes shards from an earlier setup.
    shardDrawConfigs.clear();
    minAmountOfGuaranteedShards = maxAmountOfShards = 0;
    if (!newEconomy) return;
    for (auto& [id, draw] : genericCurrencies) {
        const Shard* shard = currencies.TryGetShard(id);
        // Generic currencies that aren't shards are left out of the list and the totals.
        if (!shard) continue;
        shardDrawConfigs.push_back({{draw.min, draw.max}, id, *shard});
        // A negative minimum counts as 0, so it can't reduce what other shards guarantee: minimums
        // of -1 and 3 give 3.
        minAmountOfGuaranteedShards += std::max(draw.min, 0);
        maxAmountOfShards += draw.max;
    }
}

LootboxRewardsConfig LootboxRewardsConfig::ApplySupplyRushMultipliers(const LootboxBonuses& bonuses) const {
    LootboxRewardsConfig richer = *this;
    auto raise = [](auto& amount, double bonus) {
        // A bonus is a fraction on top of the amount: 10 with a bonus of 0.25 becomes 12.5 and
        // then 13. The result is limited to the range of the field's own type, since the amounts
        // are a mix of int and int64_t.
        amount = Engine::Saturate<std::decay_t<decltype(amount)>>(double(RoundUp((1 + bonus) * double(amount))));
    };
    raise(richer.minSoftCurrency, bonuses.soft);
    raise(richer.maxSoftCurrency, bonuses.soft);
    raise(richer.minHardCurrency, bonuses.hard);
    raise(richer.maxHardCurrency, bonuses.hard);
    raise(richer.consumablesAmount, bonuses.items);
    // The guaranteed amounts grow by the same bonus as consumablesAmount. Chances and shards keep
    // their values.
    for (auto& [rarity, amount] : richer.guaranteedAmountByRarity) raise(amount, bonuses.items);
    return richer;
}

void LootboxQualityConfig::Describe(Engine::Fields& fields) {
    fields("TierRewards", tierRewards)("DeliveryDurationSeconds", deliveryDurationSeconds)("Consumables", consumables);
}

void LootboxConfig::Describe(Engine::Fields& fields) {
    fields("InventoryLimit", inventoryLimit)("SimultaneousDeliveryLimit", simultaneousDeliveryLimit);
    fields("DisplaySlotsFullPopup", displaySlotsFullPopup);
    fields("DisplaySlotsFullPopupCooldownMinutes", displaySlotsFullPopupCooldownMinutes)("Qualities", qualities);
}

const LootboxQualityConfig& LootboxData::GetQualityConfig(LootboxQuality quality) const {
    return EntryOf(*this, RemoteConfig().qualities, quality.Id());
}

void LootboxData::SetupNewEconomyParameters(const NewEconomyConfiguration& economy, const CurrenciesData& currencies) {
    ChangeConfig([&](LootboxConfig& config) {
        for (auto& [id, quality] : config.qualities) {
            for (LootboxRewardsConfig& rewards : quality.tierRewards) {
                // Also called if the economy is disabled, because this is what clears the shards.
                rewards.SetupShardsDrawConfigs(currencies, economy.enabled);
            }
        }
    });
}

void GenericCurrencyDrawConfig::Describe(Engine::Fields& fields) {
    fields("Min", min)("Max", max)("DrawChanceThreshold", drawChanceThreshold);
}

}  // namespace Stratolance
