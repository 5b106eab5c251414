/*
 * Keeps the fetched arena season and merges later replies into it, so that a squad edit, a match
 * or a purchase shows up without another fetch. A fetch and a match restart the age that IsExpired
 * measures, while the squad and match count overloads leave it alone. Each change ends with
 * NotifyObservers, when the new data is already in place.
 */
#include "metagame/arena/MetagameArenaCache.h"

#include <algorithm>

#include "libs/clock/AppDateTime.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {

const ArenaPlayerEntry* MetagameArenaCache::LocalPlayer() const {
    return info ? info->FindArenaEntryWithId(player.PlayerId()) : nullptr;
}

// With a cacheTTLInSeconds of 60, an age of 59 seconds is still fresh and 60 is expired.
bool MetagameArenaCache::IsExpired() const {
    if (!info) return true;
    if (!info->enabled) return false;
    const double age = (AppDateTime::UtcNow() - lastCacheUpdate).TotalSeconds();
    return info->IsCurrentSeasonOver() || age >= double(info->cacheTTLInSeconds);
}

void MetagameArenaCache::UpdateCache(Stratolance::ArenaInfo fetched) {
    info = std::move(fetched);
    lastCacheUpdate = AppDateTime::UtcNow();
    NotifyObservers();
}
void MetagameArenaCache::UpdateCache(SquadInfo squad) {
    if (!info) return;
    info->squad = std::move(squad);
    NotifyObservers();
}
void MetagameArenaCache::UpdateCache(const DailyMatchCountData& count) {
    if (!info) return;
    info->UpdateDailyMatchCount(count);
    NotifyObservers();
}

void MetagameArenaCache::UpdateCache(ArenaMatch match) {
    if (!info) return;
    const std::string& opponentId = match.winner.id == player.PlayerId() ? match.loser.id : match.winner.id;
    // Taken before the ranking and the line-up are replaced below. The reset keeps an entry of the
    // previous match from surviving if a player isn't found this time.
    localPlayerBefore.reset();
    opponentBefore.reset();
    if (const ArenaPlayerEntry* local = LocalPlayer()) localPlayerBefore = *local;
    const auto opponent = std::ranges::find(info->challengeLineup, opponentId, &ArenaPlayerEntry::id);
    if (opponent != info->challengeLineup.end()) opponentBefore = *opponent;

    freeAttemptsBefore = info->GetDailyMatchCountData().freeMatchCount;

    info->ranking = match.ranking;
    // Needs the new ranking, because LocalPosition looks the player up in info.
    info->ReachPosition(LocalPosition());
    info->challengeLineup = match.challengeLineup;
    info->UpdateDailyMatchCount(match.dailyMatchCount);
    if (!match.battleHistory.battles.empty()) {
        info->battleHistory.AddInFirstPosition(match.battleHistory.battles.front());
    }
    // Moved last: the steps above copy from match, and opponentId refers into it.
    lastMatch = std::move(match);
    lastCacheUpdate = AppDateTime::UtcNow();
    NotifyObservers();
}

}  // namespace Stratolance
