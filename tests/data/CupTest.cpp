#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/events/ArmsRaceData.h"
#include "data/events/StratoCupData.h"
#include "protocol/Message.h"
#include "protocol/social/arms_race.pb.h"
#include "protocol/social/strato_cup.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

using CupTest = DataTest;
using ArmsRaceTest = DataTest;

TEST_F(CupTest, KnowsWhatItCounts) {
    auto cup = Engine::FromJson<Cup>(R"({"Scores": {
        "skirmish": {"PlayedMatchWithCondition": {"flare": 2}, "Generic": {"Kills": 0}},
        "payload": {"Generic": {"Objectives": 1}, "MissilesFired": {"any": 3}}, "deathmatch": {}}})");
    EXPECT_TRUE(cup.GameModeHasScores("skirmish"));
    EXPECT_FALSE(cup.GameModeHasScores("deathmatch"));
    EXPECT_FALSE(cup.GameModeHasScores(""));
    for (auto [name, counts] : {std::pair("Kills", false), {"Objectives", true}, {"any", true}, {"flare", false}}) {
        EXPECT_EQ(cup.HasScoreInSomeGameMode(name), counts) << name;
    }
    EXPECT_TRUE(cup.HasMissilesFiredScores());
    EXPECT_FALSE(cup.HasKillByMissilesScores());
    EXPECT_FALSE(cup.HasWonWithConditionScores());
}

TEST_F(CupTest, RunsByItsSchedule) {
    Cup cup;
    EXPECT_FALSE(cup.IsAvailable());
    EXPECT_FALSE(cup.IsStarting());
    EXPECT_EQ(cup.EventId(), "");

    Engine::ReadJson(R"({"UniqueId": "A1", "LiveOpsInfo": {"StartDateUnix": 1706659200, "Duration": "1d",
        "RepeatAfter": "10d", "ClaimDuration": 86400, "StartingDuration": 3600}})",
                     cup);
    EXPECT_EQ(cup.EventId(), "StratoCup-A1-3");  // it is 30 days later
    EXPECT_TRUE(cup.IsAvailableAndCanNotClaim());
    SetTime(Now + 90'000);
    EXPECT_FALSE(cup.IsAvailableAndCanNotClaim());
    EXPECT_TRUE(cup.IsAvailable());
    SetTime(Now + 10 * 86400 - 60);
    EXPECT_FALSE(cup.IsAvailable());
    EXPECT_TRUE(cup.IsStarting());
}

TEST_F(CupTest, GivesCurrenciesBoxesAndItems) {
    protos::EventRewards message;
    ASSERT_TRUE(Protocol::FromJson(R"({"soft": 5, "consumables": {"flare": 2}, "lootbox": {"Gold": 1}})", message));
    Cup::Rewards rewards = Cup::EventRewardsToRewards(message);
    EXPECT_EQ(rewards.currency.soft, 5);
    EXPECT_EQ(rewards.consumables.at(0).itemID, "flare");
    EXPECT_EQ(rewards.lootboxes.at(0).quality, "Gold");
}

TEST_F(ArmsRaceTest, TakesItsEventsFromRepliesThatHaveSome) {
    protos::ArmsRaceConfig message;
    ASSERT_TRUE(Protocol::FromJson(R"({"enable": true, "armsRaceOuterEvents": [{
        "eventId": "season", "actionScoreDivider": {"fly": 3, "idle": 0},
        "ostrelRewards": {"0": {"rewards": [{"id": "camo", "type": "paintJob", "amount": 1}]}},
        "outerEventMilestoneRewards": [{"score": 4294967297, "rewards": [{"type": "milestoneScore"}]}],
        "armsRaceInnerEvents": [{"eventNameLocalization": "arms_race_treasure_surge",
            "scoreActions": {"fly": 1.1, "kill": 0.25, "win": 1, "open": 12.5, "spend": 12500000}}]}]})",
                                   message));
    ArmsRaceData data;
    data.ArmsRaceConfig().LoadFromProto(message);
    EXPECT_FALSE(data.Loaded());
    EXPECT_THAT(Errors(), ElementsAre("The points of idle can't be divided by 0"));

    const OuterEvent& season = *data.ArmsRaceConfig().armsRaceOuterEvents.at(0);
    EXPECT_EQ(season.actionScoreDivider.at("fly"), 3);
    EXPECT_EQ(season.GetRewardsForPosition(1).at(0).id, "camo");
    EXPECT_THAT(season.GetRewardsForPosition(0), IsEmpty());
    EXPECT_EQ(season.outerEventMilestoneRewards.at(0).score, 1);
    EXPECT_TRUE(season.outerEventMilestoneRewards[0].rewards.at(0).IsOuterEventScore());
    EXPECT_FALSE(season.filterInfo);

    const InnerEvent& inner = season.armsRaceInnerEvents.at(0);
    EXPECT_EQ(inner.EventCategory(), EventCategoryEnum::Treasure);
    EXPECT_EQ(InnerEvent().EventCategory(), EventCategoryEnum::Arsenal);
    EXPECT_EQ(inner.GetScoreActionUnit("fly"), "arms_race_fly_action_unit");
    for (auto [action, points] : {std::pair("fly", "1.1"),
                                  {"kill", "0.25"},
                                  {"win", "1"},
                                  {"open", "12.5"},
                                  {"spend", "12500000"},
                                  {"sleep", "0"}}) {
        EXPECT_EQ(inner.GetScorePerActionUnit(action), points) << action;
    }

    message.Clear();
    data.ArmsRaceConfig().LoadFromProto(message);
    EXPECT_FALSE(data.ArmsRaceConfig().enable);
    EXPECT_EQ(data.ArmsRaceConfig().armsRaceOuterEvents.size(), 1u);
}
