#pragma once

#include "store/daily-login-rewards/PlayerRewardTrack.h"

namespace Harrowen::DailyLoginRewards {

/// The configuration of a reward track.
struct DailyLoginRewardsConfig {
    struct Item {
        std::string id;
        /// Contains the ItemFacts.
        Engine::Json metadata;
        void Describe(Engine::Fields& fields);
    };
    struct ItemFacts {
        std::string type;
        int amount = 0;
        void Describe(Engine::Fields& fields) { fields("type", type)("amount", amount); }
    };
    struct Day {
        Engine::OrderedMap<std::string, int64_t> currencies;
        std::vector<Item> items;
        void Describe(Engine::Fields& fields) { fields("Currencies", currencies)("Items", items); }
    };
    /// The same kinds as ProgressionType, but with other numbers.
    enum class Progression { Cumulative, Streak };

    std::string trackId, nextTrackId;
    bool allowClaimPendingRewardsAfterExpiration = false;
    std::string expiresAt;
    Engine::Json metadata;
    /// Rewards by the number of the day, beginning with "1".
    Engine::OrderedMap<std::string, Day> rewardsPerDay;
    Progression progressionType = Progression::Cumulative;

    void Describe(Engine::Fields& fields);
};

/// Creates a reward track from its configuration, so that the next track can be shown before the server sends it.
class DailyLoginRewardsConfigProvider {
public:
    void UpdateConfig(std::vector<DailyLoginRewardsConfig> newConfigs);
    /// Returns null if there is no such track, or if it has expired.
    std::shared_ptr<PlayerRewardTrack> BuildRewardTrackFromConfig(const std::string& id,
                                                                  const std::string& trackId) const;

private:
    std::vector<DailyLoginRewardsConfig> configs;
};

}  // namespace Harrowen::DailyLoginRewards
