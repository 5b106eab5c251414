/*
 * Checks how leagues, their periods, their display data and the quest chests are looked up after
 * loading. Ladder supplies a small league configuration, which a test may change before it passes
 * it to Load. Divisions of all tiers share one running index, while chests repeat in a cycle.
 * Lookups with unknown values are expected to return a fallback instead of failing.
 */
#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/progress/LeagueCollection.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/QuestData.h"

using namespace Stratolance;
using testing::ElementsAre;

using LeaguesTest = DataTest;

namespace {

/// Returns leagues of 3, 3 and 2 divisions, with periods of 100 seconds.
LeagueConfig Ladder() {
    // Bronze takes the indices 0 to 2, silver 3 to 5 and gold 6 and 7. Just two divisions carry
    // values, at the indices 0 and 4, so that a test can tell whether it got the right one.
    return Engine::FromJson<LeagueConfig>(R"({
        "Leagues": [{"Id": "bronze", "Divisions": [{"Progress": {"Promoted": 7}}, {}, {}]},
                    {"Id": "silver", "Divisions": [{}, {"WinMatchBonusReward": {"Currency": {"Soft": 40}}}, {}]},
                    {"Id": "gold", "Divisions": [{}, {}]}],
        "Schedule": {"BaseStart": 1000, "Duration": 100}})");
}

}  // namespace

TEST_F(LeaguesTest, NumbersDivisionsAcrossAllTiers) {
    LeaguesData leagues;
    leagues.Load(Ladder());
    struct {
        int index;
        const char* tier;
        int division;
    } cases[] = {{0, "bronze", 3}, {4, "silver", 2}, {7, "gold", 1}, {8, "bronze", 3}, {-1, "bronze", 3}};
    for (auto& [index, tier, division] : cases) {
        League league = leagues.GetByIndex(index);
        EXPECT_EQ(league.tierId, tier) << index;
        EXPECT_EQ(league.division, division) << index;
    }
    EXPECT_EQ(leagues.GetByIndex(0).promotedCount, 7);
    EXPECT_EQ(leagues.GetByIndex(4).winMatchBonusReward.currency.soft, 40);
    for (int i = 0; i < 7; ++i) EXPECT_LT(leagues.GetByIndex(i), leagues.GetByIndex(i + 1)) << i;
    EXPECT_EQ(leagues.GetByIndex(3), leagues.GetByIndex(3));
}

TEST_F(LeaguesTest, ATierWithoutDivisionsKeepsItsIndex) {
    LeagueConfig ladder = Ladder();
    ladder.leagues[0].divisions.clear();
    LeaguesData leagues;
    leagues.Load(ladder);
    // The empty tier takes up no index, so index 0 is now silver, but silver's tierIndex still
    // counts bronze.
    EXPECT_EQ(leagues.GetByIndex(0).tierId, "silver");
    EXPECT_EQ(leagues.GetByIndex(0).tierIndex, 1);
    EXPECT_EQ(leagues.GetByIndex(99), leagues.GetByIndex(0)) << "an unknown index returns the lowest division";
}

TEST_F(LeaguesTest, RunsInPeriodsThatEndOneSecondEarly) {
    LeaguesData leagues;
    leagues.Load(Ladder());
    // With a base of 1000 and a length of 100, a period covers 1000 to 1099 and the next one
    // starts at 1100. Times before the base get the period that follows: 950 gives 1000, and 850
    // gives 900.
    for (auto [time, start] : {std::pair(1050, 1000), {1100, 1100}, {950, 1000}, {850, 900}}) {
        auto period = leagues.GetPeriodForTimestamp(Engine::DateTime::FromUnixSeconds(time));
        EXPECT_EQ(period.first.ToUnixSeconds(), start) << time;
        EXPECT_EQ(period.second.ToUnixSeconds(), start + 99) << time;
    }
    // This is the last second of the period from 1200 to 1299.
    SetTime(1299);
    EXPECT_EQ(leagues.GetRemainingTime(), Engine::TimeSpan::Zero());
}

TEST_F(LeaguesTest, WorksWithoutLeagues) {
    LeaguesData leagues;
    leagues.Load(Engine::FromJson<LeagueConfig>(R"({"Leagues": [{"Id": "empty"}], "Schedule": {"Duration": 0}})"));
    // A length of zero can't divide time into periods, so it is replaced by a week: 7 * 86400 =
    // 604800 seconds.
    EXPECT_THAT(Errors(), ElementsAre("League periods need a length: they last 604800 s",
                                      "Nobody can be in the league empty: it has no divisions"));
    EXPECT_EQ(leagues.GetByIndex(2).tierId, "");
    EXPECT_GT(leagues.GetRemainingTime(), Engine::TimeSpan::Zero());
}

TEST_F(LeaguesTest, FindsTheDisplayDataOfLeagues) {
    auto looks = Engine::FromJson<LeagueCollection>(
        R"({"leagues": [{"id": "bronze", "localizationKey": "b"}], "divisionImages": ["one", "two"]})");
    EXPECT_EQ(looks.GetById("bronze")->NameLocalized(), "b");
    EXPECT_FALSE(looks.GetById("gold"));
    // Divisions count from 1, so 1 is the first image, while 0 and 3 have none.
    EXPECT_EQ(looks.GetDivisionSprite(1), "one");
    EXPECT_EQ(looks.GetDivisionSprite(3), "");
    EXPECT_EQ(looks.GetDivisionSprite(0), "");
}

TEST_F(LeaguesTest, FillsOneQuestChestAfterAnother) {
    QuestData quests;
    EXPECT_EQ(quests.GetPointsToOpenByCycleCount(0), INT32_MAX) << "the server sent no chests";
    quests.Load(Engine::FromJson<QuestConfig>(R"({
        "QuestChest": {"Cycle": ["Bronze", "Silver", "Bronze", "gold"], "PointsPerQuest": {"easy": 10},
                       "PointsToOpen": {"Bronze": 50, "Silver": 80, "gold": 120}},
        "Templates": {"win": {"metadata": {"localizationKey": "quest_win"}}, "fly": {}}})"));
    // The count wraps around the four chests: 4 is the first again, and 7 % 4 = 3 is the gold one.
    for (auto [count, points] : {std::pair(0, 50), {1, 80}, {3, 120}, {4, 50}, {7, 120}}) {
        EXPECT_EQ(quests.GetPointsToOpenByCycleCount(count), points) << count;
    }
    EXPECT_EQ(quests.GetBoxQualityByCycleCount(7), LootboxQuality::Gold);
    EXPECT_EQ(quests.GetQuestChestPointsByDifficulty("easy"), 10);
    EXPECT_EQ(quests.GetQuestChestPointsByDifficulty("hard"), 0);
    EXPECT_EQ(quests.GetTemplateById("win").LocalizationKey(), "quest_win");
    EXPECT_EQ(quests.GetTemplateById("fly").LocalizationKey(), "");
    EXPECT_EQ(quests.GetTemplateById("swim").LocalizationKey(), "");

    // Bronze has no price here and drops out of the cycle, so Silver comes first and costs 80.
    // Loading also replaces the old chests, as the empty configuration below shows.
    quests.Load(Engine::FromJson<QuestConfig>(
        R"({"QuestChest": {"Cycle": ["Bronze", "Silver"], "PointsToOpen": {"Silver": 80}}})"));
    EXPECT_EQ(quests.GetPointsToOpenByCycleCount(0), 80);
    EXPECT_EQ(quests.GetBoxQualityByCycleCount(1), LootboxQuality::Silver);
    quests.Load(QuestConfig());
    EXPECT_EQ(quests.GetPointsToOpenByCycleCount(5), INT32_MAX);
    EXPECT_EQ(quests.GetBoxQualityByCycleCount(5), LootboxQuality::Bronze);
}
