#pragma once

#include <string_view>

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;
struct Reward;

/// Gives the player what the server says he got.
class MetagameRewardApplier {
public:
    MetagameRewardApplier(MetagameCacheCollection& caches, const RemoteConfigCollection& configs)
        : caches(caches), configs(configs) {}

    /// The reason is a word for the analytics: "lootbox", "questCompletion", …
    void ApplyReward(const Reward& reward, std::string_view reason);

private:
    void ApplyAircrafts(const Reward& reward);

    MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
};

}  // namespace Stratolance
