#pragma once

#include <map>
#include <optional>

#include "metagame/cache/MetagameCache.h"
#include "metagame/leaderboards/Leaderboard.h"

namespace Stratolance {

class RemoteConfigCollection;

/// The last copy of each leaderboard.
class MetagameLeaderboardsCache final : public MetagameCache<MetagameLeaderboardsCache> {
public:
    MetagameLeaderboardsCache(const RemoteConfigCollection& configs, const FlagCollection& flags)
        : configs(configs), flags(flags) {}

    void UpdateCache(LeaderboardType type, const protos::PlayerLeaderboard& message);
    void UpdateCache(const protos::ClanLeaderboard& message);

    // Null until it was fetched

    const PlayerLeaderboard* GetLeaderboard(LeaderboardType type) const;
    const ClanLeaderboard* GetClanLeaderboard() const { return clanLeaderboard ? &*clanLeaderboard : nullptr; }

    /// Whether one that is there has become too old.
    bool IsCacheInvalidated(LeaderboardType type) const;
    /// It stays until the next one is there.
    void InvalidateLeaderboard(LeaderboardType type);
    /// Call it if the player's own row has changed: all boards have one.
    void InvalidateAll();

private:
    const RemoteConfigCollection& configs;
    const FlagCollection& flags;
    std::map<LeaderboardType, PlayerLeaderboard> leaderboards;
    std::optional<ClanLeaderboard> clanLeaderboard;
    /// The smallest date for one that is out of date.
    std::map<LeaderboardType, Engine::DateTime> requestedAt;
};

}  // namespace Stratolance
