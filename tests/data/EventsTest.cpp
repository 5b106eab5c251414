/*
 * Builds event sections from short JSON texts and asks them what is running at a given time, on a
 * given server or for a given player. Section parses a text and hands it to SetDefault, and the
 * tests then query the finished object. The clock belongs to the fixture, so a SetTime call
 * affects the checks that follow it.
 */
#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/events/EventsData.h"
#include "data/events/SeasonalEventsData.h"
#include "data/events/SegmentationFilter.h"

using namespace Stratolance;

namespace {

template <class Data>
Data Section(std::string_view json) {
    Data data;
    data.SetDefault(Engine::ParseJson(json));
    return data;
}

}  // namespace

using EventsTest = DataTest;

// The shift is the creation time minus the reference time: 5000 - 2000 = 3000, so the start moves
// from 1000 to 4000. The event therefore runs at 4000 but not at 1000. Without a server, or on a
// legacy one, the start stays at 1000.
TEST_F(EventsTest, ShiftsTheJetRushByTheAgeOfNewServers) {
    auto events = Section<EventsData>(R"({
        "JetRush": {"EventType": "JetRush", "LiveOpsInfo": {"StartUnix": 1000, "Duration": 50}},
        "JetRushSplitServer": {"EventType": "JetRushSplitServer",
                               "Metadata": {"CostDiscount": "0.2", "TimeReduction": 0.29},
                               "LiveOpsInfo": {"StartUnix": 1000, "Duration": 50}}})");
    protos::SplitServer server;
    server.set_creation_timestamp_unix(5000);
    server.set_liveops_reference_unix(2000);

    auto rush = events.JetRushConfig(&server);
    ASSERT_TRUE(rush);
    EXPECT_EQ(rush->eventType, "JetRush");
    EXPECT_EQ(rush->metadata.CostDiscountPercentage(), 20);
    // In binary floating point 0.29 * 100 is slightly below 29, and the fraction is cut off rather
    // than rounded, hence 28.
    EXPECT_EQ(rush->metadata.TimeReductionPercentage(), 28);
    SetTime(4000);
    EXPECT_TRUE(rush->IsAvailable());
    SetTime(1000);
    EXPECT_FALSE(rush->IsAvailable());
    EXPECT_TRUE(events.JetRushConfig(nullptr)->IsAvailable());
    server.set_is_legacy(true);
    EXPECT_EQ(events.JetRushConfig(&server)->liveOpsInfo->startUnix, 1000);

    EventsConfig all = events.GetAllEvents(&server);
    EXPECT_EQ(all.size(), 1u);
    EXPECT_FALSE(events.SupplyRushConfig());
}

TEST_F(EventsTest, ReadsSupplyRushBonuses) {
    auto events = Section<EventsData>(
        R"({"SupplyRush": {"Metadata": {"Gold": {"Soft": 0.5}, "Silver": 3, "Bronze": {"Items": []}}}})");
    // Drops earlier messages, so that the one about Silver must come from reading the metadata
    // below.
    log.Take();
    SupplyRushMetadata rush = events.SupplyRushConfig()->metadata;
    EXPECT_THAT(log.Take(), testing::Contains("info: [SupplyRushMetadata] Silver bonuses configs not found"));
    EXPECT_TRUE(rush.HasBonus("gold"));
    EXPECT_EQ(rush.Gold().soft, 0.5);
    EXPECT_FALSE(rush.HasBonus("Silver") || rush.HasBonus("Bronze") || rush.HasBonus("unknown"));
    EXPECT_FALSE(events.SupplyRushConfig()->IsAvailable());  // Not available, because it has no schedule.
}

TEST_F(EventsTest, KnowsWhetherTheUfoEventIsRunning) {
    auto ufo = [](const char* name, int64_t start) {
        auto text =
            Engine::Format(R"({{"{0}": {{"LiveOpsInfo": {{"StartUnix": {1}, "Duration": 10}}}}}})", name, start);
        return Section<SeasonalEventsData>(text).IsUfoAvailable();
    };
    EXPECT_TRUE(ufo("Ufo", Now));
    EXPECT_FALSE(ufo("ufo", Now));
    // The end is exclusive: an event of 10 seconds that started 10 seconds ago is over.
    EXPECT_FALSE(ufo("Ufo", Now - 10));
    // 5 lies between 0 and 10, but a start of 0 doesn't count as a schedule.
    SetTime(5);
    EXPECT_FALSE(ufo("Ufo", 0));
}

TEST_F(EventsTest, FiltersPlayersByTheirProgress) {
    TestPlayer player;
    player.xp = 100;
    player.tier = 2;
    player.createdAt = 50;
    player.divAduz = true;
    // Captures the player by reference, so the server added further down is seen by the next call.
    auto admits = [&](std::string_view filter) {
        return Engine::FromJson<SegmentationFilter>(filter).IsEntryValid(SegmentationEntry::Create(player));
    };
    EXPECT_TRUE(admits("{}"));
    EXPECT_TRUE(admits(R"({"MinXP": {"Value": 100}, "MaxXP": {"Value": 100}, "MaxTier": {"Value": 2}})"));
    EXPECT_FALSE(admits(R"({"MinXP": {"Value": 101}})"));
    EXPECT_FALSE(admits(R"({"MaxTier": {"Value": 1}})"));
    EXPECT_FALSE(admits(R"({"HasDivAduz": {"Value": false}})"));
    EXPECT_FALSE(admits(R"({"MinCreatedAtDate": {"Value": 51}})"));
    EXPECT_FALSE(admits(R"({"IsServerEvent": {"Value": true}})"));
    player.server.emplace();
    EXPECT_TRUE(admits(R"({"IsServerEvent": {"Value": true}})"));
    // An entry made without a player passes even a filter that asks for 9 XP.
    EXPECT_TRUE(Engine::FromJson<SegmentationFilter>(std::string_view(R"({"MinXP": {"Value": 9}})")).IsEntryValid({}));
}
