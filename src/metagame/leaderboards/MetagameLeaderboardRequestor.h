#pragma once

#include <map>

#include "core/ticks/TickSystem.h"
#include "metagame/leaderboards/Leaderboard.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Fetches leaderboards. A leaderboard that was fetched once is fetched again automatically when it is outdated.
class MetagameLeaderboardRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameLeaderboardRequestor(const MetagameServices& services);

    /// Fetches a leaderboard into the cache. Does nothing if the leaderboard is disabled, or if a fetch of it is
    /// pending or has failed a moment ago.
    void GetLeaderboard(LeaderboardType type, OnSuccess<> success = {}, OnFailure failure = {});
    bool IsEnabled(LeaderboardType type) const;

    void ExecuteOnTick() override;

private:
    Quenza::Body ArgumentOf(LeaderboardType type) const;

    std::map<LeaderboardType, FetchPace> paces;
};

}  // namespace Stratolance
