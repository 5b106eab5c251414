/*
 * Tests two receivers of events: the attribution service, which gets a short name for certain
 * milestones of a player, and a file that gets one line of JSON per event. Both tests create a
 * World first, and the first one replaces its clock to move through the days.
 */
#include <gmock/gmock.h>

#include "analytics/EventFile.h"
#include "analytics/MMPAttributionManager.h"
#include "engine/base/Files.h"
#include "engine/world/World.h"

using namespace Stratolance;
using testing::ElementsAre;

TEST(Attribution, ReportsMilestonesOfThePlayer) {
    Engine::World world;
    Engine::DateTime now(2024, 3, 1);
    world.Time().SetWallClock([&] { return now; });
    std::vector<std::string> events;
    MMPAttributionManager::SetService([&](const std::string& name) { events.push_back(name); });

    const Engine::DateTime created = now;
    // The steps add up, so the player returns 0.5, 2, 2.1, 5.1 and 9.1 days after the account was
    // created. RR2 is sent at 2 but not again at 2.1, and RR5 at 5.1.
    for (double days : {0.5, 1.5, 0.1, 3.0, 4.0}) {
        now = now.AddDays(days);
        MMPAttributionManager::OnAuthenticate(created);
    }
    EXPECT_THAT(events, ElementsAre("RR2", "RR5"));
    events.clear();
    for (float price : {0.f, 5.f, 25.f, 50.f}) MMPAttributionManager::OnPurchaseSuccessful(price);
    // Each purchase sends PT, even at a price of 0, and the prices 5, 25 and 50 add low, mid and
    // high.
    EXPECT_THAT(events, ElementsAre("PT", "PT", "PT-low", "PT", "PT-mid", "PT", "PT-high"));
    events.clear();
    for (int times = 0; times < 2; ++times) MMPAttributionManager::OnRequestedToJoinClan();
    for (const char* rank : {"captain", "captain2", "SAM4"}) MMPAttributionManager::OnRankUp(rank);
    // The second request to join sends nothing, and neither does the rank captain2.
    EXPECT_THAT(events, ElementsAre("Squadron1", "ReachRankcaptain", "ReachRankSAM4"));
}

TEST(EventFile, WritesALineForEachEvent) {
    Engine::World world;
    const auto path = world.Options().data / "events";
    EventFile(path).LogEvent("Started", {{"Level", "3"}}, false);
    // A new EventFile on the same path must append to the earlier line, not replace it.
    EventFile(path).LogEvent("Ended", {}, false);
    EXPECT_EQ(Engine::ReadFile(path),
              "{\"event\":\"Started\",\"parameters\":{\"Level\":\"3\"}}\n{\"event\":\"Ended\",\"parameters\":{}}\n");
}
