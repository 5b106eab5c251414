/*
 * Takes a cup through its states, from starting over ongoing and claim to none, by moving the
 * clock and running frames or calling UpdateState. The configuration supplies the schedule and the
 * filter, and the server's reply supplies the player's standing; there is no active cup until that
 * reply is in the cache. Claiming goes through the requestor and pays into the player cache. When
 * the claim period is over, the inbox is marked as outdated.
 */
#include "data/events/StratoCupData.h"
#include "metagame/Support.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/social/strato_cup.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

class MetagameStratoCupTest : public MetagameTest {
protected:
    /// Configures a cup that starts at the given time, lasts two hours and leaves one hour to claim rewards. Of the two
    /// cups in the configuration, only the second one is for everybody.
    void HoldCup(int64_t start, bool countsFromServer = false) {
        // With a start at Now + 300, Now lies within the 600 starting seconds. The cup then ends
        // at Now + 7500, and claiming closes at Now + 11100.
        const std::string schedule = R"("UniqueId": "spring", "LiveOpsInfo": {"StartUnix": )" + std::to_string(start) +
                                     R"(, "Duration": 7200, "ClaimDuration": 3600, "StartingDuration": 600})";
        const std::string filter = countsFromServer ? R"("IsServerEvent": {"Value": true})" : "";
        // Both cups share one id and one schedule, so only the filter can tell them apart. The
        // first demands a billion XP, which the test player does not have.
        const std::string json = R"({"CacheTimeInSeconds": 60, "Cups": {
            "veterans": {)" + schedule +
                                 R"(, "Filter": {"MinXP": {"Value": 1000000000}}},
            "all": {)" + schedule +
                                 R"(, "Filter": {)" + filter + R"(}}}})";
        Configure(configs.StratoCup(), json.c_str());
    }
    protos::GetPlayerPerfomanceResponse Standing() {
        protos::GetPlayerPerfomanceResponse reply;
        reply.set_score(500);
        reply.set_absolute_position(3);
        reply.add_achieved_rewards(true);
        reply.set_strato_cup_unique_id("spring");
        return reply;
    }
};

TEST_F(MetagameStratoCupTest, RunsFromItsAnnouncementToItsReward) {
    HoldCup(Now + 300);
    MetagameStratoCupCache& cup = *caches.stratoCup;
    EXPECT_FALSE(cup.GetActiveCup());
    // Without an active cup the claim fails at once, with no answer from the server.
    requestors.stratoCup->ClaimRewards({}, failure);
    EXPECT_THAT(failures, ElementsAre(MetagameClientErrors::BadRequest));

    requestors.stratoCup->GetPlayerPerformance(success);
    // The repeated request is absorbed by the first one, and only one caller is told. Claims
    // behave differently: there, both callers get the answer.
    requestors.stratoCup->GetPlayerPerformance(success);
    world.RunFor(0.2);
    Answer(Standing());
    EXPECT_EQ(successes, 1);
    EXPECT_EQ(cup.State(), StratoCupState::Starting);
    EXPECT_TRUE(cup.IsStratoCupStarting());
    EXPECT_FALSE(cup.IsStratoCupAvailable());

    // The ticks notice that the cup has begun, and fetch the player's rank again when it is outdated.
    SetTime(Now + 301);
    RunFrame();
    EXPECT_EQ(cup.State(), StratoCupState::Ongoing);
    // The standing is about 300 seconds old and the cache time is 60, so a new request is due.
    // Once it is answered, the next frames send nothing more.
    world.RunFor(0.2);
    Answer(Standing());
    world.RunFor(0.2);
    EXPECT_THAT(client.Routes(), IsEmpty());

    // This is the very last second of the cup. It must still count as available here, and the
    // claim period begins one second later.
    SetTime(Now + 300 + 7200);
    cup.UpdateState();
    EXPECT_TRUE(cup.IsStratoCupAvailable()) << "otherwise the ticks would no longer update it";
    SetTime(Now + 300 + 7201);
    cup.UpdateState();
    EXPECT_EQ(cup.State(), StratoCupState::Claim);
    protos::ClaimRewardsResponse won;
    won.mutable_rewards()->set_soft(100);
    // Lootbox contents are paid along with the direct reward: 100 + 20 gives 120. The two claims
    // must not pay it twice.
    won.add_lootbox_reward()->mutable_rewards()->set_soft(20);
    const int64_t before = caches.player->SoftCurrency();
    // Clears earlier requests so that Answer meets the claim.
    client.requests.clear();
    int answers = 0;
    const auto claimed = [&](const protos::ClaimRewardsResponse&) { ++answers; };
    requestors.stratoCup->ClaimRewards(claimed, failure);
    // A page that was closed and opened again repeats the request.
    requestors.stratoCup->ClaimRewards(claimed, failure);
    Answer(won);
    EXPECT_EQ(answers, 2);
    EXPECT_EQ(caches.player->SoftCurrency(), before + 120);
    EXPECT_TRUE(cup.ClaimedRewards());

    // Gives the inbox fresh contents first, since otherwise finding it dirty at the end would
    // prove nothing.
    caches.inbox->UpdateCache(protos::GetPlayerInboxResponse());
    RunFrame();
    EXPECT_FALSE(caches.inbox->Dirty());
    SetTime(Now + 300 + 7200 + 3601);
    RunFrame();
    EXPECT_EQ(cup.State(), StratoCupState::None);
    EXPECT_FALSE(cup.IsStratoCupAvailable());
    EXPECT_TRUE(caches.inbox->Dirty()) << "unclaimed prizes arrive there";
}

TEST_F(MetagameStratoCupTest, OnNewServersTheCupStartsRelativeToTheirOpening) {
    // The configured start is 4000 seconds after the reference time of Now - 104,000. Added to the
    // server's opening at Now - 5000, that gives a start at Now - 1000.
    HoldCup(Now - 100'000, true);
    protos::AuthenticateResponse login;
    login.mutable_server_data()->set_creation_timestamp_unix(Now - 5000);
    login.mutable_server_data()->set_liveops_reference_unix(Now - 104'000);
    caches.player->UpdateCache(login);
    caches.stratoCup->UpdateCache(Standing());
    ASSERT_TRUE(caches.stratoCup->GetActiveCup());
    EXPECT_EQ(caches.stratoCup->GetActiveCup()->liveOpsInfo->GetStartsAt().ToUnixSeconds(), Now - 1000);
    // The shift must not be written back into the configuration, or the next update would shift a
    // start that was already moved.
    EXPECT_EQ(configs.StratoCup().StratoCupConfig().cups.at("all").liveOpsInfo->GetStartUnix(), Now - 100'000);
}
