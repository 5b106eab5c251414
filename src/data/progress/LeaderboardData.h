/*
 * Holds how many leaders a leaderboard shows and how long a fetched one stays valid. Both come
 * from the remote configuration.
 */
#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

// Both values are 0 unless the configuration sets them.
struct LeaderboardConfigs {
    int numberOfLeadersToShow = 0, cacheTimeInSeconds = 0;
    void Describe(Engine::Fields& fields) {
        fields("NumberOfLeadersToShow", numberOfLeadersToShow)("CacheTimeInSeconds", cacheTimeInSeconds);
    }
};

class LeaderboardData : public RemoteConfigurableData<LeaderboardConfigs> {
public:
    // The name differs from the setting, which is "NumberOfLeadersToShow".
    int LeaderboardSize() const { return RemoteConfig().numberOfLeadersToShow; }
    /// Seconds after which a leaderboard is fetched again.
    int CacheTimeInSeconds() const { return RemoteConfig().cacheTimeInSeconds; }
};

}  // namespace Stratolance
