/*
 * Stores the latest reply for each leaderboard with the time it arrived, from which its age is
 * derived. Player leaderboards share one map and the clan leaderboard has a field of its own, but
 * the times of both are in requestedAt, so expiry and invalidation treat them alike. Observers are
 * notified of new data, not of invalidation.
 */
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"

#include <algorithm>

#include "data/RemoteConfigCollection.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/progress/LeaderboardData.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance {

LeaderboardType MetagameLeaderboardsCache::WorldType() const {
    const auto economy = configs.NewEconomyConfiguration();
    return economy && economy->IsPowerLeaderboardEnable() ? LeaderboardType::Power : LeaderboardType::Global;
}

void MetagameLeaderboardsCache::UpdateCache(LeaderboardType type, const protos::PlayerLeaderboard& message) {
    leaderboards[type] = PlayerLeaderboard(message, flags, configs.Ranks());
    requestedAt[type] = AppDateTime::UtcNow();
    NotifyObservers();
}
void MetagameLeaderboardsCache::UpdateCache(const protos::ClanLeaderboard& message) {
    clanLeaderboard = ClanLeaderboard(message);
    requestedAt[LeaderboardType::Clans] = AppDateTime::UtcNow();
    NotifyObservers();
}

const PlayerLeaderboard* MetagameLeaderboardsCache::GetLeaderboard(LeaderboardType type) const {
    auto found = leaderboards.find(type);
    return found == leaderboards.end() ? nullptr : &found->second;
}

bool MetagameLeaderboardsCache::IsCacheInvalidated(LeaderboardType type) const {
    auto requested = requestedAt.find(type);
    if (requested == requestedAt.end()) return false;
    // With 0 seconds, each leaderboard would be outdated before anybody has seen it.
    auto lifetime = Engine::TimeSpan::FromSeconds(std::max(configs.Leaderboard().CacheTimeInSeconds(), 1));
    // With a lifetime of 60 seconds, a leaderboard is still current at an age of exactly 60
    // seconds and outdated after that.
    return AppDateTime::UtcNow() - requested->second > lifetime;
}
void MetagameLeaderboardsCache::InvalidateLeaderboard(LeaderboardType type) {
    auto requested = requestedAt.find(type);
    // A type without a time is left alone. Adding one here would make the tick loop fetch a
    // leaderboard that was never requested.
    if (requested != requestedAt.end()) requested->second = {};
}
void MetagameLeaderboardsCache::InvalidateAll() {
    for (auto& [type, requested] : requestedAt) requested = {};
}
void MetagameLeaderboardsCache::EndFlagChange() {
    // Changes may overlap: after two begins, the first end leaves 1, and IsCurrent stays false
    // until the second.
    --flagChanges;
    InvalidateAll();
}

}  // namespace Stratolance
