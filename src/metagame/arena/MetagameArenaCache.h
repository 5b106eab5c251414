#pragma once

#include <optional>

#include "metagame/arena/ArenaInfo.h"
#include "metagame/arena/ArenaMatch.h"
#include "metagame/cache/MetagameCache.h"

namespace Stratolance {

class MetagamePlayerCache;

/// The arena's season, and the last battle that the player fought in it.
class MetagameArenaCache final : public MetagameCache<MetagameArenaCache> {
public:
    explicit MetagameArenaCache(const MetagamePlayerCache& player) : player(player) {}

    void UpdateCache(Stratolance::ArenaInfo info);
    // Without an arena these change nothing

    void UpdateCache(SquadInfo squad);
    void UpdateCache(ArenaMatch match);
    void UpdateCache(const DailyMatchCountData& count);

    /// Null before the first fetch.
    const Stratolance::ArenaInfo* ArenaInfo() const { return info ? &*info : nullptr; }
    /// Whether it should be fetched again. One that is switched off stays so until the game restarts.
    bool IsExpired() const;
    int AvailableChallengersCount() const { return info ? int(info->challengeLineup.size()) : 0; }
    bool IsAircraftOnSquad(std::string_view aircraftId) const {
        return info && info->squad.FindAircraft(aircraftId).has_value();
    }
    /// Null when the ranking doesn't have him.
    const ArenaPlayerEntry* LocalPlayer() const;
    /// 0 when the ranking doesn't have him.
    int64_t LocalPosition() const { return LocalPlayer() ? LocalPlayer()->position : 0; }

    /// Null before the first battle of this run of the game.
    const ArenaMatch* LastMatch() const { return lastMatch ? &*lastMatch : nullptr; }
    // As they were before it

    const std::optional<ArenaPlayerEntry>& LocalPlayerBeforeLastMatch() const { return localPlayerBefore; }
    const std::optional<ArenaPlayerEntry>& OpponentBeforeLastMatch() const { return opponentBefore; }
    /// Those of the day are used first.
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
