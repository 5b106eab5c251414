/*
 * Plays a strato conquest tower from the client's side: the requestor sends an action, Answer
 * supplies the server's reply, and the cache is then read for status, territory and retries. The
 * fixture stores a tower with two territories, one free run and a price list, and both tests start
 * from it. Currency lives in the player cache, so a step is checked in two places: what the tower
 * has become and what the player has paid or won.
 */
#include "metagame/Support.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/rewards.pb.h"
#include "protocol/social/strato_conquest.pb.h"

using namespace Stratolance;
using Tower = StratoConquestTowerCache;

class MetagameStratoConquestTest : public MetagameTest {
protected:
    MetagameStratoConquestTest() {
        protos::AuthenticateResponse login;
        login.set_player_hard_currency(1000);
        // Only two entry fees are configured below, 5 and 15, so tier 7 lies beyond the end of the
        // list and shows how a missing price is handled.
        login.set_tier(7);
        caches.player->UpdateCache(login);

        protos::StratoConquestTowerSummary& tower = *Protocol::At(*summary.mutable_towers(), Id).mutable_value();
        protos::StratoConquestTowerConfig& config = *tower.mutable_configs();
        tower.set_free_runs_available(1);
        tower.set_status(Tower::StateNotStarted);
        // The tower is open for 100 seconds on either side of Now, far less than the two hours a
        // run may take. A run can therefore outlast its tower.
        config.mutable_live_ops_info()->set_start_date_unix(Now - 100);
        config.mutable_live_ops_info()->mutable_end_date_unix()->set_value(Now + 100);
        config.set_run_time_limit_in_hours(2);
        config.set_amount_of_free_runs_per_day(1);
        for (int i = 0; i < 2; ++i) config.add_territories()->mutable_territory_reward()->set_soft(10);
        for (int fee : {5, 15}) config.mutable_prices()->add_entry_fee()->set_hard(fee);
        auto& continues = *config.mutable_prices()->add_continue_fee();
        for (int fee : {10, 40}) continues.add_price()->set_hard(fee);
        caches.stratoConquest->UpdateCache(summary);
    }
    // Looks the tower up again for each expectation, so the current state is read even if an
    // answer has replaced the object. The result is dereferenced unchecked, so the tower must be
    // in the cache.
    const Tower& Run() const { return *caches.stratoConquest->FindTower(Id); }
    void Draw(bool lose) {
        protos::StratoConquestWithdrawnCardResult card;
        card.set_lose(lose);
        requestors.stratoConquest->WithdrawnCard(Id, success, failure);
        Answer(card);
    }

    const std::string Id = "tower";
    protos::StratoConquestSummaryResult summary;
};

TEST_F(MetagameStratoConquestTest, APlayerPaysForRunsAndClimbsATower) {
    MetagameStratoConquestRequestor& conquest = *requestors.stratoConquest;
    EXPECT_TRUE(conquest.StartRun(Id, success, failure));
    // The first start is still unanswered, so the second is turned down. That happens silently:
    // failures is still empty at the end of the test.
    EXPECT_FALSE(conquest.StartRun(Id, success, failure));
    Answer(protos::StratoConquestStartResult());
    EXPECT_EQ(caches.player->HardCurrency(), 1000);  // The first run is free.
    Draw(false);
    EXPECT_EQ(Run().currentTerritory, 1);

    // The list of continue fees ends at 40, and the third continue costs 40 again. The loop takes
    // 90 in total, from 1000 to 910.
    for (int fee : {10, 40, 40}) {
        Draw(true);
        EXPECT_EQ(Run().status, Tower::StateWaitingEndDecision);
        const int64_t before = caches.player->HardCurrency();
        conquest.PurchaseKeepPlaying(Id, success, failure);
        Answer(protos::Response());
        EXPECT_EQ(caches.player->HardCurrency(), before - fee);
        EXPECT_EQ(Run().status, Tower::StateDrawCardAfterContinue);
    }
    // The lost draws did not move the player, so this second win completes the last of the two
    // territories. Each is worth 10, which makes 20.
    Draw(false);
    EXPECT_EQ(Run().status, Tower::StateWaitingClaimRewards);
    EXPECT_EQ(Run().GetAccumulatedTerritoryRewards().currency.soft, 20);

    protos::Rewards won;
    // This differs from the accumulated 20 on purpose: the player must receive the amount in the
    // server's answer.
    won.set_soft(70);
    conquest.EndRun(Id, {}, failure);
    Answer(won);
    EXPECT_EQ(caches.player->SoftCurrency(), 70);
    EXPECT_EQ(Run().status, Tower::StateFinished);
    EXPECT_EQ(Run().retryCount, 0);

    const int64_t before = caches.player->HardCurrency();
    conquest.StartRun(Id, success, failure);
    Answer(protos::StratoConquestStartResult());
    EXPECT_EQ(caches.player->HardCurrency(), before - 15);  // The price is that of the highest tier that has one.
    Draw(true);
    conquest.EndRun(Id, {}, failure);
    Answer(protos::Rewards());
    EXPECT_EQ(Run().status, Tower::StatePlayerGaveUp);
    EXPECT_THAT(failures, testing::IsEmpty());
}

TEST_F(MetagameStratoConquestTest, ARunContinuesAfterItsTowerHasEnded) {
    SetTime(Now + 3600);
    EXPECT_FALSE(caches.stratoConquest->HasTowersAvailable());
    EXPECT_FALSE(requestors.stratoConquest->StartRun(Id, success, failure));
    EXPECT_THAT(failures, testing::ElementsAre(MetagameClientErrors::BadRequest));
    // With a run in progress the tower counts as available although it closed at Now + 100. Three
    // hours after Now that has ended too, as a run is limited to two hours.
    caches.stratoConquest->ChangeTowerStatus(Id, Tower::StateDrawingCard);
    EXPECT_TRUE(caches.stratoConquest->HasTowersAvailable());
    SetTime(Now + 3 * 3600);
    EXPECT_FALSE(caches.stratoConquest->HasTowersAvailable());
}
