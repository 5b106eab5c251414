#pragma once

#include <map>

#include "core/ticks/TickSystem.h"
#include "metagame/leaderboards/Leaderboard.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Fetches leaderboards. On its ticks it renews those that have become too old.
class MetagameLeaderboardRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameLeaderboardRequestor(const MetagameServices& services);

    /// Into the cache. Nothing happens for one that is switched off, while it is on its way, or soon after a failure.
    void GetLeaderboard(LeaderboardType type, OnSuccess<> success = {}, OnFailure failure = {});
    bool IsEnabled(LeaderboardType type) const;

    void ExecuteOnTick() override;

private:
    Quenza::Body ArgumentOf(LeaderboardType type) const;

    std::map<LeaderboardType, FetchPace> paces;
};

}  // namespace Stratolance
