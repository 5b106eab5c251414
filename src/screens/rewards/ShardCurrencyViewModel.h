#pragma once

#include <string>

#include "data/economy/CurrenciesData.h"

namespace Stratolance {

class RemoteConfigCollection;

/// An amount of shards, with the texts and the picture to show for it.
struct ShardCurrencyViewModel {
    Stratolance::Shard shard;
    int64_t amount = 0;
    /// Name of the picture.
    std::string icon;
    /// First word of the aircraft's name. Empty for shards that can be used for any aircraft.
    std::string aircraftName;
    std::string rarityName;

    ShardCurrencyViewModel(const Stratolance::Shard& shard, int64_t amount, const RemoteConfigCollection& configs);

    const std::string& DisplayShortName() const { return shard.IsGenericShard() ? rarityName : aircraftName; }
    /// Returns the name with the aircraft or the rarity, such as "Shard - Dart".
    std::string DisplayFullName() const;
    std::string Description() const;
};

}  // namespace Stratolance
