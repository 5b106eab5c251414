#include "data/progress/LeaguesData.h"
#include "metagame/Support.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/social/leaderboard.pb.h"

using namespace Stratolance;

using MetagameCalendarTest = MetagameTest;

TEST_F(MetagameCalendarTest, NotifiesOpenPagesWhenAWeekEnds) {
    const int64_t end = configs.Leagues().GetLeagueEndDateTime().ToUnixSeconds();
    SetTime(end - 1);
    caches.leaderboards->UpdateCache(LeaderboardType::League, protos::PlayerLeaderboard());
    caches.inbox->UpdateCache(protos::GetPlayerInboxResponse());
    world.RunFor(0.5f);
    int told = 0;
    const auto page = caches.player->AddCacheObserverCallback([&](const auto&) { ++told; }, true);
    SetTime(end);
    world.RunFor(0.5f);
    EXPECT_EQ(told, 0);
    SetTime(end + 1);
    world.RunFor(0.5f);
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(caches.leaderboards->IsCacheInvalidated(LeaderboardType::League));
    EXPECT_TRUE(caches.inbox->Dirty());
}
