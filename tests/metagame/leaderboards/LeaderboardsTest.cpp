/*
 * Checks leaderboards and leagues, which the client keeps up to date by itself while the world
 * runs. A leaderboard is requested only if its toggle is on, is sorted when it arrives and is
 * fetched again when it is outdated. A league period that has ended leads to a request for the
 * player's new league and reward. Tests let the world run for some seconds before they look for a
 * request.
 */
#include "data/progress/LeaderboardData.h"
#include "data/progress/LeaguesData.h"
#include "metagame/Support.h"
#include "metagame/leaderboards/MetagameLeaderboardRequestor.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/leagues/MetagameLeagueRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "protocol/account_match/feature_toggles.pb.h"
#include "protocol/economy/get_league_info.pb.h"
#include "protocol/social/clan_leaderboard.pb.h"
#include "protocol/social/leaderboard.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

using LeaderboardsTest = MetagameTest;

TEST_F(LeaderboardsTest, AreFetchedAndRefreshed) {
    Configure(configs.Leaderboard(), R"({"CacheTimeInSeconds": 60})");
    requestors.leaderboard->GetLeaderboard(LeaderboardType::Global, success, failure);
    world.RunFor(2);
    EXPECT_THAT(client.Routes(), IsEmpty());  // Leaderboards are switched off.

    protos::FeatureToggles toggles;
    toggles.mutable_leaderboards()->set_global(true);
    caches.featureToggles->UpdateCache(toggles);
    requestors.leaderboard->GetLeaderboard(LeaderboardType::Global, success, failure);
    // Asking twice leads to one answer and one success.
    requestors.leaderboard->GetLeaderboard(LeaderboardType::Global, success, failure);
    world.RunFor(2);
    protos::PlayerLeaderboard reply;
    for (int position : {3, 1, 2}) reply.add_leaders()->set_position(position);
    Answer(reply);
    EXPECT_EQ(successes, 1);
    EXPECT_EQ(caches.leaderboards->GetLeaderboard(LeaderboardType::Global)->leaders[0].position, 1);

    // At exactly 60 seconds the leaderboard is still fresh. The refresh comes one second later and
    // needs no call from the test.
    SetTime(Now + 60);
    world.RunFor(2);
    EXPECT_THAT(client.Routes(), IsEmpty());
    SetTime(Now + 61);
    world.RunFor(2);
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.leaderboardHandler.getGlobalPlayerLeaderboard"));
}

TEST_F(LeaderboardsTest, SkipClansWithoutPoints) {
    protos::ClanLeaderboard reply;
    // This clan has the default score of zero and is dropped. The other one names no league and is
    // given bronze.
    reply.add_leaders();
    reply.add_leaders()->set_score(5);
    caches.leaderboards->UpdateCache(reply);
    ASSERT_EQ(caches.leaderboards->GetClanLeaderboard()->leaders.size(), 1u);
    EXPECT_EQ(caches.leaderboards->GetClanLeaderboard()->leaders[0].league, "bronze");
}

TEST_F(LeaderboardsTest, MoveThePlayerToAnotherLeagueAfterEachPeriod) {
    // The first period ends at Now + 1000. The 6 seconds of waiting are also over at Now + 1010,
    // when the test expects a request.
    configs.Leagues().Load(LeagueConfig{.schedule = {.baseStart = Now, .duration = 1000}, .waitProcessTime = 6});
    world.RunFor(20);
    EXPECT_THAT(client.Routes(), IsEmpty());

    SetTime(Now + 1010);
    world.RunFor(20);
    // An answer without a result does not settle the matter, so the client asks again later.
    Answer(protos::GetLeagueInfoResponse());  // The server hasn't calculated the new league yet.
    SetTime(Now + 1020);
    world.RunFor(20);
    protos::GetLeagueInfoResponse reply;
    reply.mutable_result()->set_current_league_index(3);
    reply.mutable_result()->mutable_rewards()->set_soft(500);
    Answer(reply);
    EXPECT_EQ(caches.player->LeagueIndex(), 3);
    EXPECT_TRUE(caches.player->LeagueChanged());
    EXPECT_EQ(caches.player->SoftCurrency(), 500);
    // The second period lasts until Now + 2000 and the result of the first has arrived, so nothing
    // more is requested.
    SetTime(Now + 1100);
    world.RunFor(20);
    EXPECT_THAT(client.Routes(), IsEmpty());
}
