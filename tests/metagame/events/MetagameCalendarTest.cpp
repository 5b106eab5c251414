/*
 * Checks that the frame after midnight notifies the player cache's observers once and marks the
 * inbox as outdated.
 */
#include "metagame/Support.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/inbox.pb.h"

using namespace Stratolance;

using MetagameCalendarTest = MetagameTest;

TEST_F(MetagameCalendarTest, NotifiesOpenPagesWhenADayEnds) {
    // A whole number of days in Unix time, so it falls on midnight UTC. One second earlier must
    // not notify anyone.
    constexpr int64_t Midnight = 20'000 * 24 * 3600;
    SetTime(Midnight - 2);
    caches.inbox->UpdateCache(protos::GetPlayerInboxResponse());
    world.RunFor(0.5f);
    int told = 0;
    const auto page = caches.player->AddCacheObserverCallback([&](const auto&) { ++told; }, true);
    SetTime(Midnight - 1);
    world.RunFor(0.5f);
    EXPECT_EQ(told, 0);
    SetTime(Midnight);
    world.RunFor(0.5f);
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(caches.inbox->Dirty());
}
