/*
 * Fetches leaderboards from the server and hands the replies to the leaderboards cache.
 * GetLeaderboard checks that the type is enabled, looks up its route and passes Fetch a pace that
 * is kept separately for each type. On each tick while the client is connected, the leaderboards
 * that either the leaderboards cache or the arms race cache reports as outdated go through the
 * same function, without callbacks.
 */
#include "metagame/leaderboards/MetagameLeaderboardRequestor.h"

#include "data/RemoteConfigCollection.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/arms_race.pb.h"
#include "protocol/social/clan_leaderboard.pb.h"
#include "protocol/social/leaderboard.pb.h"

namespace Stratolance {
namespace {

constexpr float LongestLeaderboardDelay = 1;

// Every LeaderboardType needs an entry, because GetLeaderboard uses the result of its search
// without comparing it with the end. The tick loop walks this table too, so a type that isn't
// listed would never be refreshed.
constexpr std::pair<LeaderboardType, const char*> LeaderboardMethods[] = {
    {LeaderboardType::Global, "getGlobalPlayerLeaderboard"},
    {LeaderboardType::Regional, "getRegionalPlayerLeaderboard"},
    {LeaderboardType::League, "getLeagueLeaderboard"},
    {LeaderboardType::Power, "getTotalPowerLeaderboard"},
    {LeaderboardType::Clans, "getClansLeaderboard"},
    {LeaderboardType::StratoCup, "getStratoCupPlayerLeaderboard"},
    {LeaderboardType::ArmsRace, "getArmsRacePlayerLeaderboard"},
};

}  // namespace

MetagameLeaderboardRequestor::MetagameLeaderboardRequestor(const MetagameServices& services)
    : MetagameRequestor(services) {
    ticks.AddRunner(*this);
}

bool MetagameLeaderboardRequestor::IsEnabled(LeaderboardType type) const {
    const LeaderboardToggles& toggles = caches.featureToggles->Toggles().leaderboards;
    auto economy = configs.NewEconomyConfiguration();
    // Without a default case, compilers can warn about a new type that isn't handled here. Such a
    // type counts as disabled.
    switch (type) {
        case LeaderboardType::Global:
            return toggles.globalEnabled;
        case LeaderboardType::Regional:
            return toggles.regionalEnabled;
        case LeaderboardType::League:
            return toggles.leagueEnabled;
        case LeaderboardType::Clans:
            return toggles.clansEnabled;
        case LeaderboardType::Power:
            // A missing economy configuration disables the power leaderboard.
            return economy && economy->IsPowerLeaderboardEnable();
        case LeaderboardType::StratoCup:
            return caches.stratoCup->IsStratoCupAvailable();
        case LeaderboardType::ArmsRace:
            return caches.armsRace->CurrentOuterEventInfo() && !caches.armsRace->IsOuterEventInvalidated();
    }
    return false;
}

/// Returns the argument of the request.
Quenza::Body MetagameLeaderboardRequestor::ArgumentOf(LeaderboardType type) const {
    const OuterEventInfo* race = caches.armsRace->CurrentOuterEventInfo();
    // Only the arms race request carries ids, which name the event and the bracket. The other
    // types send an empty message.
    if (type != LeaderboardType::ArmsRace || !race) return protos::Response();
    protos::GetArmsRaceLeaderboardArgs args;
    args.set_outer_event_id(race->outerEventId);
    args.set_outer_event_unique_id(race->outerEventUniqueId);
    args.set_bracket_id(race->bracketId);
    return args;
}

void MetagameLeaderboardRequestor::GetLeaderboard(LeaderboardType type, OnSuccess<> success, OnFailure failure) {
    // Neither callback runs if the leaderboard is disabled, so a caller must not wait for one.
    if (!IsEnabled(type)) return;
    auto method = std::find_if(std::begin(LeaderboardMethods), std::end(LeaderboardMethods),
                               [&](auto& one) { return one.first == type; });
    std::string route = std::string("metagame.leaderboardHandler.") + method->second;
    // The first use of a type creates its pace. Later insertions don't move it, because std::map
    // keeps references to its elements valid.
    FetchPace& pace = paces[type];
    // Clans arrive in a message type of their own and have their own UpdateCache overload.
    if (type == LeaderboardType::Clans) {
        auto received = [=, this](const protos::ClanLeaderboard& reply) {
            caches.leaderboards->UpdateCache(reply);
            success();
        };
        return Fetch<protos::ClanLeaderboard>(pace, LongestLeaderboardDelay, route, protos::Response(), received,
                                              std::move(failure));
    }
    auto received = [=, this](const protos::PlayerLeaderboard& reply) {
        // The cache is filled before success is called, so the callback can already read the new
        // entries.
        caches.leaderboards->UpdateCache(type, reply);
        if (type == LeaderboardType::ArmsRace) caches.armsRace->SetScoreOutdated(false);
        success();
    };
    Fetch<protos::PlayerLeaderboard>(pace, LongestLeaderboardDelay, route, ArgumentOf(type), received,
                                     std::move(failure));
}

void MetagameLeaderboardRequestor::ExecuteOnTick() {
    if (!client.IsConnected()) return;
    for (auto& [type, method] : LeaderboardMethods) {
        // The fetch time in the cache only advances when a reply arrives, so an outdated
        // leaderboard gets here again on each tick until then. The pace in GetLeaderboard keeps
        // this from becoming one request per tick.
        const bool isOutdated = type == LeaderboardType::ArmsRace && caches.armsRace->IsLeaderboardInvalidated();
        if (isOutdated || caches.leaderboards->IsCacheInvalidated(type)) GetLeaderboard(type);
    }
}

}  // namespace Stratolance
