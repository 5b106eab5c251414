#pragma once

#include <string_view>

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;
struct Reward;

/// Adds rewards that the server grants to the player's caches, so that the game shows them at once.
class MetagameRewardApplier {
public:
    MetagameRewardApplier(MetagameCacheCollection& caches, const RemoteConfigCollection& configs)
        : caches(caches), configs(configs) {}

    /// `reason` is sent to analytics, for example "lootbox" or "questCompletion".
    void ApplyReward(const Reward& reward, std::string_view reason);

private:
    void ApplyAircrafts(const Reward& reward);

    MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
};

}  // namespace Stratolance
