/*
 * Plays an arms race in which actions of the player add points to the current day, milestones of
 * the day add points to the whole race, and both must agree with a server that answers late or not
 * at all. Fetch() loads the race and has to come before any points are added. From then on the
 * cache counts points by itself, keeps a log of them for display and compares the clock with the
 * dates of the day and the race. Claims go through the requestor, and their answers feed the
 * player, consumables and arms race caches.
 */
#include "metagame/Support.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/social/arms_race.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

class MetagameArmsRaceTest : public MetagameTest {
protected:
    // One kill is worth 0.7 points. The divider of 2 halves the 100 points for "spend", so 3 spent
    // give 150. The day starts with 150 points, which is past the milestone at 100 and short of
    // those at 200 and 300.
    MetagameArmsRaceTest() {
        protos::ArmsRaceConfig& config = *reply.mutable_arms_race_config();
        config.set_enable(true);
        protos::ArmsRaceOuterEventConfig& outer = *config.add_arms_race_outer_events();
        outer.set_event_id("race");
        outer.add_outer_event_milestone_rewards()->set_score(40);
        Protocol::Set(*outer.mutable_action_score_divider(), std::string("spend"), 2);
        protos::ArmsRaceInnerEventConfig& inner = *outer.add_arms_race_inner_events();
        inner.set_inner_event_id("day");
        Protocol::Set(*inner.mutable_score_actions(), std::string("kill"), 0.7f);
        Protocol::Set(*inner.mutable_score_actions(), std::string("spend"), 100.0f);
        for (int score : {100, 200, 300}) inner.add_milestone_rewards()->set_score(score);

        // The future race comes first in the list and the running one second, so the cache has to
        // choose by date, and tests that change the running race use index 1. That race lasts from
        // Now - 1000 to Now + 1000, but its day ends earlier, at Now + 500.
        for (int64_t start : {Now + 100'000, Now - 1000}) {
            protos::OuterEventInfo& event = *reply.add_outer_events();
            event.set_outer_event_id("race");
            event.set_outer_event_unique_id("from " + std::to_string(start));
            event.set_outer_event_start_date(start);
            event.set_outer_event_end_date(start + 2000);
            protos::InnerEventInfo& today = *event.add_inner_event_infos();
            today.set_inner_event_id("day");
            today.set_inner_event_unique_id("day of " + std::to_string(start));
            today.set_inner_event_start_date(start);
            today.set_inner_event_end_date(start + 1500);
            today.set_score(150);
        }
    }
    /// Fetches the race, after which the next ticks fetch its leaderboard.
    void Fetch() {
        requestors.armsRace->GetArmsRaceEvents(success, failure);
        // A failed ASSERT leaves only this function, and the test that called it goes on.
        ASSERT_THAT(client.Routes(), ElementsAre("metagame.armsRaceHandler.getArmsRaceEvents"));
        client.Answer(reply);
        world.RunFor(1.1);
        ASSERT_THAT(client.Routes(), ElementsAre("metagame.leaderboardHandler.getArmsRacePlayerLeaderboard"));
        // The leaderboard belongs to the running race, although the other one comes first in the
        // reply.
        EXPECT_EQ(client.Argument<protos::GetArmsRaceLeaderboardArgs>().outer_event_unique_id(),
                  "from " + std::to_string(Now - 1000));
        // Removes the leaderboard request without an answer, so that tests can check for requests
        // of their own.
        client.requests.clear();
    }

    protos::GetArmsRaceEventsResponse reply;
    MetagameArmsRaceCache& race = *caches.armsRace;
};

TEST_F(MetagameArmsRaceTest, ActionsAddPointsImmediately) {
    race.AddInnerScoreInCache("kill", 10);  // Has no effect, because the race isn't loaded yet.
    Fetch();
    race.AddInnerScoreInCache("kill", 10);
    EXPECT_EQ(race.GetActiveInnerEventInfo()->score, 156);  // As a float, 0.7 is slightly less than 0.7.
    // Neither an action without a configured score nor an amount of zero adds points or leaves an
    // entry in the log.
    race.AddInnerScoreInCache("walk", 10);
    race.AddInnerScoreInCache("kill", 0);
    race.AddInnerScoreInCache("kill", 1);  // One kill isn't enough for a point yet.
    // The score goes from 156 to 306 and so passes 200 and 300 in one step. Both become claimable,
    // while 100 is not listed, since the day began above it.
    race.AddInnerScoreInCache("spend", 3);
    EXPECT_THAT(race.GetActiveInnerEventInfo()->milestonesClaimStatus,
                ElementsAre(std::pair(200, false), std::pair(300, false)));
    EXPECT_TRUE(race.IsAnyMilestoneToClaim());
    // Gives 13 points and not 14, for the same reason as the 6 above, and brings the score to 319.
    race.AddInnerScoreInCache("kill", 20);

    const auto first = race.GetNextEventScoreLog();
    ASSERT_TRUE(first);
    EXPECT_EQ(first->action, "spend");
    EXPECT_THAT(first->reachedMilestones, ElementsAre(200, 300));
    // All kills share one entry, which comes after the spending: 10 + 1 + 20 = 31 kills for 0 + 6
    // + 13 points. It runs from 300 to 319, so a display that shows the entries in turn only moves
    // up.
    const auto next = race.GetNextEventScoreLog();
    ASSERT_TRUE(next);
    EXPECT_GT(next->previous, first->previous) << "the displayed score must not decrease";
    EXPECT_EQ(next->amount, 31);
    EXPECT_EQ(next->current - next->previous, 6 + 13) << "excludes the points of other players";
    EXPECT_EQ(next->current, race.GetActiveInnerEventInfo()->score);
    EXPECT_EQ(next->max, 300);
    EXPECT_FALSE(race.GetNextEventScoreLog());

    // The end is exclusive: at exactly Now + 500 the day no longer takes points.
    SetTime(Now + 500);
    race.AddInnerScoreInCache("kill", 100);  // Has no effect, because this day's part of the race is over.
    EXPECT_FALSE(race.GetNextEventScoreLog());
    // The race ends at Now + 1000 but stays valid for some seconds more. The two checks put the
    // limit between 4 and 6 seconds.
    SetTime(Now + 1004);
    EXPECT_FALSE(race.IsOuterEventInvalidated());
    SetTime(Now + 1006);
    EXPECT_TRUE(race.IsOuterEventInvalidated());
}

TEST_F(MetagameArmsRaceTest, MilestonesAddPointsForTheWholeRace) {
    Fetch();
    // Half of 100 points lifts the score from 150 to exactly 200, which is enough to reach that
    // milestone.
    race.AddInnerScoreInCache("spend", 1);
    protos::ClaimArmsRaceMilestoneResponse won;
    won.mutable_rewards()->set_soft(5);
    // This consumable is not kept as an item. Its 50 points go to the score of the race, which
    // passes the milestone at 40, and the amount in the consumables cache stays 0.
    Protocol::Set(*won.mutable_rewards()->mutable_consumables(), std::string("milestoneScore"), 50);
    // The contents of lootboxes are paid out together with the direct rewards: 5 + 7 = 12.
    won.add_lootbox_reward()->mutable_rewards()->set_soft(7);
    client.requests.clear();
    requestors.armsRace->ClaimMilestone(race.CurrentOuterEventInfo()->outerEventUniqueId,
                                        race.GetActiveInnerEventInfo()->innerEventUniqueId, 200, {}, failure);
    Answer(won);
    EXPECT_TRUE(race.GetActiveInnerEventInfo()->milestonesClaimStatus.at(200));
    EXPECT_EQ(race.CurrentOuterEventInfo()->score, 50);
    EXPECT_THAT(race.CurrentOuterEventInfo()->milestoneStatus, ElementsAre(std::pair(40, false)));
    EXPECT_EQ(caches.player->SoftCurrency(), 12);
    EXPECT_EQ(caches.consumables->GetAmount("milestoneScore"), 0);
    EXPECT_THAT(failures, IsEmpty());

    // The second click of a double click, after the answer to the first one has arrived.
    client.requests.clear();
    requestors.armsRace->ClaimMilestone(race.CurrentOuterEventInfo()->outerEventUniqueId,
                                        race.GetActiveInnerEventInfo()->innerEventUniqueId, 200, {}, failure);
    // The cache already knows the milestone as claimed, so the second click fails without a
    // request and can't pay twice.
    EXPECT_THAT(client.requests, IsEmpty());
    EXPECT_EQ(failures.size(), 1u);
}

TEST_F(MetagameArmsRaceTest, UnclaimedRewardsAreFetchedWhenTheNextEventBegins) {
    protos::InnerEventInfo& last = *reply.mutable_outer_events(1)->mutable_inner_event_infos(0);
    // The day has a milestone that was reached but not claimed. Its reward, set below, is worth 50
    // points for the race.
    Protocol::Set(*last.mutable_milestones_claim_status(), int64_t(100), false);
    protos::RewardConfig& points = *reply.mutable_arms_race_config()
                                        ->mutable_arms_race_outer_events(0)
                                        ->mutable_arms_race_inner_events(0)
                                        ->mutable_milestone_rewards(0)
                                        ->add_rewards();
    points.set_type("milestoneScore");
    points.set_amount(50);
    protos::InnerEventInfo& next = *reply.mutable_outer_events(1)->add_inner_event_infos();
    // The copy is made after the milestone was added, so the next event has an open milestone at
    // 100 too. It begins at Now + 500, just when the first one ends.
    next = reply.outer_events(1).inner_event_infos(0);
    next.set_inner_event_unique_id("next");
    next.set_inner_event_start_date(Now + 500);
    next.set_inner_event_end_date(Now + 1000);
    Fetch();
    caches.inbox->UpdateCache(protos::GetPlayerInboxResponse());
    SetTime(Now + 400);
    RunFrame();
    EXPECT_THAT(client.Routes(), IsEmpty());
    const std::string outerId = race.CurrentOuterEventInfo()->outerEventUniqueId;
    // This claim is still unanswered when the next event begins.
    requestors.armsRace->ClaimMilestone(outerId, race.GetActiveInnerEventInfo()->innerEventUniqueId, 100);
    // The change of events adds the 50 points from the configured reward and marks the inbox as
    // dirty, without waiting for the answer to the claim.
    SetTime(Now + 501);
    RunFrame();
    EXPECT_TRUE(caches.inbox->Dirty());
    EXPECT_EQ(race.CurrentOuterEventInfo()->score, 50);
    EXPECT_THAT(race.CurrentOuterEventInfo()->milestoneStatus, ElementsAre(std::pair(40, false)));

    protos::ClaimArmsRaceMilestoneResponse late;
    Protocol::Set(*late.mutable_rewards()->mutable_consumables(), std::string("milestoneScore"), 50);
    // The answer arrives when its event is no longer the active one. It must neither add the 50
    // points again nor mark the milestone with the same score in the new event.
    client.Answer(late);
    EXPECT_EQ(race.CurrentOuterEventInfo()->score, 50) << "the points count only once";
    EXPECT_FALSE(race.GetActiveInnerEventInfo()->milestonesClaimStatus.at(100)) << "belongs to the next event";
}

TEST_F(MetagameArmsRaceTest, RequestsTheRaceOnceAMinuteIfThereIsNone) {
    reply.clear_outer_events();
    requestors.armsRace->GetArmsRaceEvents(success, failure);
    Answer(reply);
    // This frame asks again right away, and the answer below belongs to that request. Only after a
    // second empty answer does the next frame stay quiet, until a minute has passed.
    RunFrame();
    Answer(reply);
    RunFrame();
    EXPECT_THAT(client.Routes(), IsEmpty());
    SetTime(Now + 61);
    RunFrame();
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.armsRaceHandler.getArmsRaceEvents"));
}
