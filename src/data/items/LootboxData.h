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
    /// Currency in which players own the shards.
    std::string currencyId;
    Stratolance::Shard shard;
};

/// Possible contents of a lootbox of one quality for players of one tier.
class LootboxRewardsConfig {
public:
    int64_t minSoftCurrency = 0, maxSoftCurrency = 0, minHardCurrency = 0, maxHardCurrency = 0;
    int consumablesAmount = 0;
    double patternDecalChance = 0, energyRefillChance = 0;
    Engine::OrderedMap<std::string, int> guaranteedAmountByRarity;
    /// Probability that an item beyond the guaranteed ones has this rarity instead of being common.
    Engine::OrderedMap<std::string, float> rarityUpgradeChance;
    Engine::OrderedMap<std::string, GenericCurrencyDrawConfig> genericCurrencies;

    void Describe(Engine::Fields& fields);

    int GetGuaranteedAmountOfRarity(std::string_view rarity) const;
    /// Returns the probability that an item beyond the guaranteed ones has this rarity, from 0 to 1.
    float GetAdditionalItemChance(std::string_view rarity) const;

    // The following functions return 0 or an empty list if the new economy is disabled.
    const std::vector<ShardDrawConfig>& ShardDrawConfigs() const { return shardDrawConfigs; }
    int MinAmountOfGuaranteedShards() const { return minAmountOfGuaranteedShards; }
    int MaxAmountOfShards() const { return maxAmountOfShards; }
    void SetupShardsDrawConfigs(const CurrenciesData& currencies, bool newEconomy);

    /// Returns a copy with the bonuses of the supply rush event. Amounts are rounded up.
    LootboxRewardsConfig ApplySupplyRushMultipliers(const LootboxBonuses& bonuses) const;

private:
    std::vector<ShardDrawConfig> shardDrawConfigs;
    int minAmountOfGuaranteedShards = 0, maxAmountOfShards = 0;
};

struct LootboxQualityConfig {
    // Lists with one element for each player tier. Use OfTier to access them.
    std::vector<LootboxRewardsConfig> tierRewards;
    /// Ids of the consumables that the lootbox can contain.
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

/// Configuration of the contents of lootboxes, and of how many a player can store.
class LootboxData : public RemoteConfigurableData<LootboxConfig> {
public:
    /// Returns the number of slots without the extra slots of club members.
    int InventoryLimit() const { return RemoteConfig().inventoryLimit; }
    int SimultaneousDeliveryLimit() const { return RemoteConfig().simultaneousDeliveryLimit; }
    bool DisplaySlotsFullPopup() const { return RemoteConfig().displaySlotsFullPopup; }
    /// Returns the minutes after which the warning about full slots can be shown again.
    int DisplaySlotsFullPopupCooldownMinutes() const { return RemoteConfig().displaySlotsFullPopupCooldownMinutes; }

    /// Null if the server hasn't configured this quality.
    const LootboxQualityConfig* TryGetQualityConfig(LootboxQuality quality) const {
        return RemoteConfig().qualities.Find(quality.Id());
    }
    /// Throws MissingEntry if the server hasn't configured this quality.
    const LootboxQualityConfig& GetQualityConfig(LootboxQuality quality) const;
    const LootboxQualityConfig& GetQualityConfig(std::string_view quality) const {
        return GetQualityConfig(LootboxQuality::FromString(quality));
    }

    /// Adds the shards of the new economy to the contents.
    void SetupNewEconomyParameters(const NewEconomyConfiguration& economy, const CurrenciesData& currencies);
};

}  // namespace Stratolance
