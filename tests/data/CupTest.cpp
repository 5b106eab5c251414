/*
 * Checks which actions a cup scores, how its state follows the clock, and how its rewards are
 * converted from a protocol message. The cups are read from JSON, and the schedule test moves the
 * fixture's time to reach each phase.
 */
#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/events/StratoCupData.h"
#include "protocol/Message.h"
#include "protocol/social/strato_cup.pb.h"

using namespace Stratolance;

using CupTest = DataTest;

TEST_F(CupTest, KnowsWhichActionsScorePoints) {
    auto cup = Engine::FromJson<Cup>(R"({"Scores": {
        "skirmish": {"PlayedMatchWithCondition": {"flare": 2}, "Generic": {"Kills": 0}},
        "payload": {"Generic": {"Objectives": 1}, "MissilesFired": {"any": 3}}, "deathmatch": {}}})");
    EXPECT_TRUE(cup.GameModeHasScores("skirmish"));
    EXPECT_FALSE(cup.GameModeHasScores("deathmatch"));
    EXPECT_FALSE(cup.GameModeHasScores(""));
    // An action needs a score above zero, so "Kills" fails. "flare" fails despite its 2, because
    // names under PlayedMatchWithCondition are not searched. The first pair fixes the element type
    // for the braces after it.
    for (auto [name, counts] : {std::pair("Kills", false), {"Objectives", true}, {"any", true}, {"flare", false}}) {
        EXPECT_EQ(cup.HasScoreInSomeGameMode(name), counts) << name;
    }
    EXPECT_TRUE(cup.HasMissilesFiredScores());
    EXPECT_FALSE(cup.HasKillByMissilesScores());
    EXPECT_FALSE(cup.HasWonWithConditionScores());
}

TEST_F(CupTest, FollowsItsSchedule) {
    Cup cup;
    EXPECT_FALSE(cup.IsAvailable());
    EXPECT_FALSE(cup.IsStarting());
    EXPECT_EQ(cup.EventId(), "");

    Engine::ReadJson(R"({"UniqueId": "A1", "LiveOpsInfo": {"StartDateUnix": 1706659200, "Duration": "1d",
        "RepeatAfter": "10d", "ClaimDuration": 86400, "StartingDuration": 3600}})",
                     cup);
    EXPECT_EQ(cup.EventId(), "StratoCup-A1-3");  // The cup started 30 days ago and repeats every 10 days.
    EXPECT_TRUE(cup.IsAvailableAndCanNotClaim());
    // The run lasts 86400 seconds, so this is 3600 seconds past its end but within the further day
    // for claiming.
    SetTime(Now + 90'000);
    EXPECT_FALSE(cup.IsAvailableAndCanNotClaim());
    EXPECT_TRUE(cup.IsAvailable());
    // One minute before the next repeat: claiming is over and the 3600 seconds of StartingDuration
    // have begun.
    SetTime(Now + 10 * 86400 - 60);
    EXPECT_FALSE(cup.IsAvailable());
    EXPECT_TRUE(cup.IsStarting());
}

TEST_F(CupTest, RewardsCurrenciesBoxesAndItems) {
    protos::EventRewards message;
    ASSERT_TRUE(Protocol::FromJson(R"({"soft": 5, "consumables": {"flare": 2}, "lootbox": {"Gold": 1}})", message));
    // The map keys become fields of the list entries: itemID for consumables, quality for
    // lootboxes.
    Cup::Rewards rewards = Cup::EventRewardsToRewards(message);
    EXPECT_EQ(rewards.currency.soft, 5);
    EXPECT_EQ(rewards.consumables.at(0).itemID, "flare");
    EXPECT_EQ(rewards.lootboxes.at(0).quality, "Gold");
}
