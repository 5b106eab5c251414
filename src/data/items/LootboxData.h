#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/economy/CurrenciesData.h"
#include "data/items/LootboxQuality.h"

namespace Stratolance {

class NewEconomyConfiguration;
struct LootboxBonuses;

struct GenericCurrencyDrawConfig {
    int min = 0, max = 0;
    float drawChanceThreshold = 0;

    void Describe(Engine::Fields& fields);
};

struct ShardDrawConfig : GenericCurrencyDrawConfig {
    Stratolance::Shard shard;
};

/// What a box of one quality may hold for players of one tier.
class LootboxRewardsConfig {
public:
    int64_t minSoftCurrency = 0, maxSoftCurrency = 0, minHardCurrency = 0, maxHardCurrency = 0;
    int consumablesAmount = 0;
    double patternDecalChance = 0, energyRefillChance = 0;
    Engine::OrderedMap<std::string, int> guaranteedAmountByRarity;
    /// How likely an item that isn't guaranteed is better than common.
    Engine::OrderedMap<std::string, float> rarityUpgradeChance;
    Engine::OrderedMap<std::string, GenericCurrencyDrawConfig> genericCurrencies;

    void Describe(Engine::Fields& fields);

    int GetGuaranteedAmountOfRarity(std::string_view rarity) const;
    /// Of an item that isn't guaranteed, from 0 to 1.
    float GetAdditionalItemChance(std::string_view rarity) const;

    // Known while the new economy is on
    const std::vector<ShardDrawConfig>& ShardDrawConfigs() const { return shardDrawConfigs; }
    int MinAmountOfGuaranteedShards() const { return minAmountOfGuaranteedShards; }
    int MaxAmountOfShards() const { return maxAmountOfShards; }
    void SetupShardsDrawConfigs(const CurrenciesData& currencies, bool newEconomy);

    /// A richer copy; amounts are rounded up.
    LootboxRewardsConfig ApplySupplyRushMultipliers(const LootboxBonuses& bonuses) const;

private:
    std::vector<ShardDrawConfig> shardDrawConfigs;
    int minAmountOfGuaranteedShards = 0, maxAmountOfShards = 0;
};

struct LootboxQualityConfig {
    // By player tier: look them up with OfTier
    std::vector<LootboxRewardsConfig> tierRewards;
    /// The ids of what can be in the box.
    std::vector<std::vector<std::string>> consumables;
    int64_t deliveryDurationSeconds = 0;

    void Describe(Engine::Fields& fields);
};

struct LootboxConfig {
    int inventoryLimit = 0, simultaneousDeliveryLimit = 0;
    bool displaySlotsFullPopup = false;
    int displaySlotsFullPopupCooldownMinutes = 0;
    Engine::OrderedMap<std::string, LootboxQualityConfig> qualities;

    void Describe(Engine::Fields& fields);
};

/// What lootboxes hold and how many a player can keep.
class LootboxData : public RemoteConfigurableData<LootboxConfig> {
public:
    /// Without the slots of club members.
    int InventoryLimit() const { return RemoteConfig().inventoryLimit; }
    int SimultaneousDeliveryLimit() const { return RemoteConfig().simultaneousDeliveryLimit; }
    bool DisplaySlotsFullPopup() const { return RemoteConfig().displaySlotsFullPopup; }
    /// How long the warning that all slots are full stays away once it was closed.
    int DisplaySlotsFullPopupCooldownMinutes() const { return RemoteConfig().displaySlotsFullPopupCooldownMinutes; }

    /// Null when the server left the quality out.
    const LootboxQualityConfig* TryGetQualityConfig(LootboxQuality quality) const {
        return RemoteConfig().qualities.Find(quality.Id());
    }
    /// Throws MissingEntry when the server left the quality out.
    const LootboxQualityConfig& GetQualityConfig(LootboxQuality quality) const;
    const LootboxQualityConfig& GetQualityConfig(std::string_view quality) const {
        return GetQualityConfig(LootboxQuality::FromString(quality));
    }

    /// The useless are consumables that no box holds then.
    void SetupNewEconomyParameters(const NewEconomyConfiguration& economy, const CurrenciesData& currencies,
                                   const std::vector<std::string>& useless = {});
};

}  // namespace Stratolance
