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

/// Rarity of aircraft and their shards.
enum class ShardRarity { Rare, Epic, Legendary };

/// A currency for buying and improving a particular aircraft, or any aircraft of one rarity.
struct Shard {
    std::string id;
    /// Empty if the shard can be used for any aircraft of its rarity.
    std::string aircraftId;
    ShardRarity rarity = ShardRarity::Rare;
    Engine::Color rarityColor;

    Shard() = default;
    /// Throws std::invalid_argument if the rarity is unknown.
    explicit Shard(const protos::Shard& message);

    bool IsGenericShard() const { return aircraftId.empty(); }
    /// Returns the name of the icon that texts show for the shard.
    std::string GetShardIconName() const;
    /// Returns the id of the shard for any aircraft of the same rarity.
    std::string ShardRarityToShardId() const;
    static ShardRarity ShardRarityFromString(std::string_view rarity);
};

/// The shards of the new economy, which come with the login. Pointers to shards stay valid during the next login, but
/// not after the one that follows.
class CurrenciesData {
public:
    using Shards = Engine::OrderedMap<std::string, Shard>;

    /// Logs an error and skips shards that can't be parsed.
    void SetCurrenciesConfig(const protos::Currencies& message);

    /// Null if no shard has this id.
    const Shard* TryGetShard(std::string_view shardId) const { return shards.Find(shardId); }
    std::vector<std::string> GetCurrencyIds() const;
    /// Returns the id of the shard for any aircraft of this rarity, such as "epic_shard".
    static std::string RarityToCurrencyID(ShardRarity rarity);
    /// Returns the colour behind aircraft of this rarity. White if it has no shard.
    Engine::Color RarityColor(ShardRarity rarity) const;

    /// Returns the name of the shard's picture.
    std::string GetShardIcon(const Shard& shard) const;
    /// Empty if no shard has this id.
    std::string TryGetShardIcon(std::string_view shardId) const;

private:
    Shards shards, shardsBefore;
};

}  // namespace Stratolance
