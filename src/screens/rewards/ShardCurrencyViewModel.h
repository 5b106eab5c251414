#pragma once

#include <string>

#include "data/economy/CurrenciesData.h"

namespace Stratolance {

class RemoteConfigCollection;

/// An amount of shards, ready to be shown.
struct ShardCurrencyViewModel {
    Stratolance::Shard shard;
    int64_t amount = 0;
    /// The name of a picture.
    std::string icon;
    /// The first word of the aircraft's name; empty for shards that serve any aircraft.
    std::string aircraftName;
    std::string rarityName;

    ShardCurrencyViewModel(const Stratolance::Shard& shard, int64_t amount, const RemoteConfigCollection& configs);

    const std::string& DisplayShortName() const { return shard.IsGenericShard() ? rarityName : aircraftName; }
    /// "Shard - Dart"
    std::string DisplayFullName() const;
    std::string Description() const;
};

}  // namespace Stratolance
