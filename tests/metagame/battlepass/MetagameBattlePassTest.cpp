/*
 * Checks how a battle pass moves on between two answers of the server: matches add experience,
 * claims take rewards and a new tier or the end of the pass leads to another fetch. The cache
 * works out levels and claimable rewards, and the requestor decides when to ask. Tests about
 * levels and claims call Fetch() first, since Pass() dereferences the cached pass. The others
 * start without one and watch which requests go out as time passes.
 */
#include "data/progress/BattlePassData.h"
#include "metagame/Support.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/battle_pass.pb.h"
#include "protocol/social/strato_cup.pb.h"

using namespace Stratolance;
using testing::ElementsAre;

namespace {

class MetagameBattlePassTest : public MetagameTest {
protected:
    MetagameBattlePassTest() { Configure(configs.BattlePassData(), R"({"Enabled": true})"); }

    /// Loads a pass with milestones at 100, 200 and 300 points, two of which are completed. The second one has a paint
    /// job on its free lane.
    void Fetch() {
        protos::GetActiveBattlePassesResponse reply;
        protos::BattlePass& pass = *reply.add_battle_passes();
        pass.set_id(7);
        pass.set_type("battlepass");
        pass.set_end_date(Now + 1000000);
        pass.set_current_experience(250);
        // The milestones arrive out of order, so levels and claims have to go by index and not by
        // place in the list. At 250 points those with index 0 and 1 are completed, and the one at
        // 300 is next.
        for (int index : {2, 0, 1}) {
            protos::Milestone& milestone = *pass.add_milestones();
            milestone.set_index(index);
            milestone.set_points(100 * (index + 1));
            milestone.set_completed(index < 2);
            for (int lane : {BattlePassLanes::Free, BattlePassLanes::Premium}) {
                protos::Achievement& achievement = *milestone.add_achievements();
                achievement.mutable_lane()->set_index(lane);
                if (index == 1 && lane == BattlePassLanes::Free) achievement.mutable_rewards()->add_paint_jobs();
            }
        }
        requestors.battlePass->RefreshBattlePasses(false);
        Answer(reply);
    }
    // Valid only after Fetch(), because the pointer from the cache is not checked.
    const MetagameBattlePass& Pass() const { return *caches.battlePass->GetBattlePassById(7); }
};

}  // namespace

TEST_F(MetagameBattlePassTest, MatchesCompleteMilestones) {
    Fetch();
    int changes = 0;
    auto observer = caches.battlePass->AddCacheObserverCallback([&](auto&) { ++changes; }, true);
    EXPECT_EQ(Pass().previousExperience, 200);
    // Ten points on top of 250 stay below 300. No milestone is completed, so no observer is
    // called.
    caches.battlePass->SyncExperience(7, 10);
    RunFrame();
    EXPECT_EQ(changes, 0);
    // Reaches 300, the last milestone. No other follows it, so the previous and the next
    // experience are both 300.
    caches.battlePass->SyncExperience(7, 50);
    RunFrame();
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Pass().level, 3);
    EXPECT_EQ(Pass().previousExperience, 300);
    EXPECT_EQ(Pass().nextExperience, 300);
}

TEST_F(MetagameBattlePassTest, IsNotFetchedWhileItIsDisabled) {
    Configure(configs.BattlePassData(), R"({"Enabled": false})");
    // Even with true as its argument, the call sends nothing while the configuration disables the
    // pass.
    requestors.battlePass->RefreshBattlePasses(true);
    EXPECT_THAT(client.Routes(), testing::IsEmpty());
}

TEST_F(MetagameBattlePassTest, IsFetchedAgainWhenThePlayerReachesAnotherTier) {
    caches.player->UpdateTier(1);
    RunFrame();
    EXPECT_THAT(client.Routes(), testing::IsEmpty()) << "the first tier comes with the login";
    caches.player->UpdateTier(2);
    RunFrame();
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.battlePassHandler.getActiveBattlePasses"));
}

TEST_F(MetagameBattlePassTest, IsFetchedAgainOnceItHasEnded) {
    // A pass of which only the end matters, since the tests below only watch when requests go out.
    const auto passUntil = [](int64_t end) {
        protos::GetActiveBattlePassesResponse reply;
        reply.add_battle_passes()->set_end_date(end);
        return reply;
    };
    world.RunFor(15);
    EXPECT_THAT(client.Routes(), testing::IsEmpty()) << "the hangar fetches the first one";
    requestors.battlePass->RefreshBattlePasses(false);
    Answer(passUntil(Now + 60));
    world.RunFor(15);
    EXPECT_THAT(client.Routes(), testing::IsEmpty());

    // The pass ended a second ago, but the request waits: none goes out within 9 seconds, and one
    // does within the 12 that follow.
    SetTime(Now + 61);
    world.RunFor(9);
    EXPECT_THAT(client.Routes(), testing::IsEmpty()) << "the server's clock may be behind";
    world.RunFor(12);
    Answer(passUntil(Now + 60));  // The server hasn't ended it yet.
    // An answer that still contains the ended pass must not lead to a request in every frame. The
    // next one comes after more than 45 and at most 60 seconds.
    world.RunFor(45);
    EXPECT_THAT(client.Routes(), testing::IsEmpty());
    world.RunFor(15);
    ASSERT_EQ(client.requests.size(), 1u);
    // A refused request doesn't stop the polling: within another minute there is one more to
    // answer.
    client.Refuse("QV-500");
    world.RunFor(60);
    // The new end lies well beyond the 75 seconds that follow, so it stays quiet again.
    Answer(passUntil(Now + 600));
    world.RunFor(75);
    EXPECT_THAT(client.Routes(), testing::IsEmpty());
}

TEST_F(MetagameBattlePassTest, ClaimsAllMilestonesAtOnce) {
    Fetch();
    // Only the free lane is open, and both completed milestones have a reward there. With false,
    // the one with the paint job isn't counted.
    EXPECT_EQ(Pass().GetAvailableClaimsCount(true), 2);
    EXPECT_EQ(Pass().GetAvailableClaimsCount(false), 1);
    caches.battlePass->UnlockPremiumLane(7);
    auto all = Pass().GetClaimableMilestones(false);
    // The paint job is left out of the common claim, so milestone 1 is missing on the free lane
    // but present on the premium one.
    EXPECT_THAT(all.at(BattlePassLanes::Free), ElementsAre(0));
    EXPECT_THAT(all.at(BattlePassLanes::Premium), ElementsAre(0, 1));

    protos::ClaimRewardsResponse reply;
    reply.mutable_rewards()->set_soft(100);
    reply.add_lootbox_reward()->mutable_rewards()->set_soft(50);
    int answers = 0;
    const auto claimed = [&](const protos::ClaimRewardsResponse&) { ++answers; };
    requestors.battlePass->ClaimBattlePassMultipleMilestones(7, all, claimed, failure);
    // A page that was closed and opened again repeats the request.
    requestors.battlePass->ClaimBattlePassMultipleMilestones(7, all, claimed, failure);
    // One answer serves both callers. The reward is still paid once: 100 + 50 = 150.
    Answer(reply);
    EXPECT_EQ(answers, 2);
    EXPECT_EQ(caches.player->SoftCurrency(), 150);
    // What remains is the paint job of milestone 1, which is claimed on its own below, together
    // with the name of an aircraft.
    EXPECT_EQ(Pass().GetAvailableClaimsCount(true), 1);
    EXPECT_EQ(Pass().GetFirstUnclaimedMilestoneIndex(), 1);

    // The reply still contains the rewards from before. The error code takes precedence, so
    // nothing is paid and the milestone can be claimed again.
    reply.set_error_code("QV-BP-000");
    requestors.battlePass->ClaimBattlePassMilestoneLane(7, 1, BattlePassLanes::Free, "jet", {}, failure);
    Answer(reply);
    EXPECT_THAT(failures, ElementsAre("QV-BP-000"));
    EXPECT_EQ(caches.player->SoftCurrency(), 150);
    EXPECT_EQ(Pass().GetAvailableClaimsCount(true), 1);
}
