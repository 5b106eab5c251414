#pragma once

#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"

namespace protos {
class Currencies;
class Shard;
}  // namespace protos

namespace Stratolance {

/// Of aircraft and their shards.
enum class ShardRarity { Rare, Epic, Legendary };

/// A currency that improves one aircraft, or any aircraft of a rarity.
struct Shard {
    std::string id;
    /// Empty for the shard of a rarity.
    std::string aircraftId;
    ShardRarity rarity = ShardRarity::Rare;
    Engine::Color rarityColor;

    Shard() = default;
    /// Throws std::invalid_argument for an unknown rarity.
    explicit Shard(const protos::Shard& message);

    bool IsGenericShard() const { return aircraftId.empty(); }
    /// By which texts show it.
    std::string GetShardIconName() const;
    /// Of the shard that serves any aircraft of the same rarity.
    std::string ShardRarityToShardId() const;
    static ShardRarity ShardRarityFromString(std::string_view rarity);
};

/// The shards of the new economy, from the login. One that was handed out stays valid until the next login but one.
class CurrenciesData {
public:
    using Shards = Engine::OrderedMap<std::string, Shard>;

    /// Shards that can't be understood are logged and left out.
    void SetCurrenciesConfig(const protos::Currencies& message);

    /// Null for what is no shard.
    const Shard* TryGetShard(std::string_view shardId) const { return shards.Find(shardId); }
    std::vector<std::string> GetCurrencyIds() const;
    /// Of the shard that serves any aircraft of a rarity: "epic_shard".
    static std::string RarityToCurrencyID(ShardRarity rarity);

    /// The name of the shard's picture.
    std::string GetShardIcon(const Shard& shard) const;
    /// Empty for what is no shard.
    std::string TryGetShardIcon(std::string_view shardId) const;

private:
    Shards shards, shardsBefore;
};

}  // namespace Stratolance
