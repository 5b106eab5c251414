#pragma once

#include <map>
#include <optional>

#include "metagame/cache/MetagameCache.h"
#include "metagame/leaderboards/Leaderboard.h"

namespace Stratolance {

class RemoteConfigCollection;

/// The latest fetched version of each leaderboard.
class MetagameLeaderboardsCache final : public MetagameCache<MetagameLeaderboardsCache> {
public:
    MetagameLeaderboardsCache(const RemoteConfigCollection& configs, const FlagCollection& flags)
        : configs(configs), flags(flags) {}

    void UpdateCache(LeaderboardType type, const protos::PlayerLeaderboard& message);
    void UpdateCache(const protos::ClanLeaderboard& message);

    /// Returns the leaderboard of all players: by total power if the new economy says so, otherwise by experience.
    LeaderboardType WorldType() const;

    // The following functions return null if the leaderboard hasn't been fetched yet.

    const PlayerLeaderboard* GetLeaderboard(LeaderboardType type) const;
    const ClanLeaderboard* GetClanLeaderboard() const { return clanLeaderboard ? &*clanLeaderboard : nullptr; }

    /// Returns whether a leaderboard must be fetched again. False if it was never fetched.
    bool IsCacheInvalidated(LeaderboardType type) const;
    /// Marks a leaderboard as outdated. Its entries stay until the next fetch.
    void InvalidateLeaderboard(LeaderboardType type);
    /// Marks all leaderboards as outdated. Call it when the player's name, flag or clan has changed, because every
    /// leaderboard shows them.
    void InvalidateAll();

    /// Call it when the player chooses another flag, and EndFlagChange once the server has answered. Leaderboards that
    /// arrive in between may still show the former flag, and the players of the former country.
    void BeginFlagChange() { ++flagChanges; }
    void EndFlagChange();
    /// False if a leaderboard must be fetched again, or if the player's flag is being changed.
    bool IsCurrent(LeaderboardType type) const { return flagChanges == 0 && !IsCacheInvalidated(type); }

private:
    const RemoteConfigCollection& configs;
    const FlagCollection& flags;
    std::map<LeaderboardType, PlayerLeaderboard> leaderboards;
    std::optional<ClanLeaderboard> clanLeaderboard;
    /// Time of the last fetch. DateTime() if the leaderboard was marked as outdated.
    std::map<LeaderboardType, Engine::DateTime> requestedAt;
    int flagChanges = 0;
};

}  // namespace Stratolance
