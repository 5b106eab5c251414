#pragma once

#include <optional>

#include "metagame/arena/ArenaInfo.h"
#include "metagame/arena/ArenaMatch.h"
#include "metagame/cache/MetagameCache.h"

namespace Stratolance {

class MetagamePlayerCache;

/// The current arena season, and the last match that the player fought.
class MetagameArenaCache final : public MetagameCache<MetagameArenaCache> {
public:
    explicit MetagameArenaCache(const MetagamePlayerCache& player) : player(player) {}

    void UpdateCache(Stratolance::ArenaInfo info);
    // The following overloads do nothing before the first fetch.

    void UpdateCache(SquadInfo squad);
    void UpdateCache(ArenaMatch match);
    void UpdateCache(const DailyMatchCountData& count);

    /// Null before the first fetch.
    const Stratolance::ArenaInfo* ArenaInfo() const { return info ? &*info : nullptr; }
    /// Returns whether the arena must be fetched again. If the server has switched the arena off, it isn't fetched
    /// again until the game restarts.
    bool IsExpired() const;
    /// Makes the next look at the arena fetch it again. Call it when the player's name, flag or clan has changed.
    void Invalidate() { lastCacheUpdate = {}; }
    int AvailableChallengersCount() const { return info ? int(info->challengeLineup.size()) : 0; }
    bool IsAircraftOnSquad(std::string_view aircraftId) const {
        return info && info->squad.FindAircraft(aircraftId).has_value();
    }
    /// Null if the player isn't in the ranking.
    const ArenaPlayerEntry* LocalPlayer() const;
    /// Returns the player's rank, starting at 1, or 0 if they aren't in the ranking.
    int64_t LocalPosition() const { return LocalPlayer() ? LocalPlayer()->position : 0; }

    /// Null if the player hasn't fought in the arena since the game started.
    const ArenaMatch* LastMatch() const { return lastMatch ? &*lastMatch : nullptr; }
    // Both players' entries as they were before LastMatch. Empty if they weren't in the ranking or the line-up.

    const std::optional<ArenaPlayerEntry>& LocalPlayerBeforeLastMatch() const { return localPlayerBefore; }
    const std::optional<ArenaPlayerEntry>& OpponentBeforeLastMatch() const { return opponentBefore; }
    /// Returns whether LastMatch used a free attempt. Free attempts are used before bought ones.
    bool HadFreeAttemptsBeforeLastMatch() const { return freeAttemptsBefore > 0; }

private:
    const MetagamePlayerCache& player;
    std::optional<Stratolance::ArenaInfo> info;
    std::optional<ArenaMatch> lastMatch;
    std::optional<ArenaPlayerEntry> localPlayerBefore, opponentBefore;
    int freeAttemptsBefore = 0;
    Engine::DateTime lastCacheUpdate;
};

}  // namespace Stratolance
