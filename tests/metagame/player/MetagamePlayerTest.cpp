/*
 * Covers what the game knows about a player: money, temporary benefits, name, onboarding, match
 * histories, accounts and profiles. The player cache holds this state and tells its observers
 * about changes, while the player requestor fetches or changes it on the server and updates the
 * cache with the answer. A new name also has to reach the clan and the leaderboards, which keep
 * copies of it. Tests move the clock with SetTime and then run frames, because the end of a
 * benefit is noticed in a frame.
 */
#include "data/economy/PurchasableData.h"
#include "data/game/DivAduzData.h"
#include "metagame/Support.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/player/MetagameProfile.h"
#include "metagame/requests/AuthFile.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/change_name.pb.h"
#include "protocol/account_match/end_match.pb.h"
#include "protocol/account_match/match_history.pb.h"
#include "protocol/account_match/profile.pb.h"
#include "protocol/account_match/switch_account.pb.h"
#include "protocol/account_match/update_onboarding.pb.h"
#include "protocol/social/leaderboard.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

class MetagamePlayerTest : public MetagameTest {
protected:
    MetagamePlayerTest() {
        // Switches the pass and its free trial on, which the test of the benefits needs.
        Configure(configs.DivAduz(), R"({"EnabledForActiveMembers": true, "Enabled": true, "DaysBeforeRenewal": 1})");
    }
    MetagamePlayerCache& player = *caches.player;
};

TEST_F(MetagamePlayerTest, PaysInTheCurrencyOfThePrice) {
    player.AddSoftCurrency(100, "test");
    player.AddHardCurrency(5, "test");
    // An amount of zero leaves no entry behind, so only "shard" is listed.
    player.AddCurrencies({{"none", 0}, {"shard", 7}}, "test");
    EXPECT_THAT(player.PlayerCurrencies(), ElementsAre(Pair("shard", 7)));

    // Zero shards leave the third currency out of the price altogether instead of asking for none
    // of it.
    auto price = [](int64_t soft, int64_t hard, int64_t shards) {
        PurchaseInfo info;
        info.soft = soft;
        info.hard = hard;
        if (shards) info.genericCurrencyCost = GenericCurrencyCost{"shard", shards, ""};
        return info;
    };
    EXPECT_TRUE(player.CanPurchase(price(100, 0, 0)));
    // One more than the player owns is too much, while exactly the balance is enough. The same
    // limit is tried for each currency.
    EXPECT_FALSE(player.CanPurchase(price(101, 0, 0)));
    EXPECT_TRUE(player.CanPurchase(price(0, 5, 0)));
    EXPECT_FALSE(player.CanPurchase(price(0, 6, 0)));
    EXPECT_TRUE(player.CanPurchase(price(0, 0, 7)));
    EXPECT_FALSE(player.CanPurchase(price(0, 0, 8)));
    // The balance may become negative, 100 - 200 = -100. Something free can be had even then.
    player.AddSoftCurrency(-200, "test");
    EXPECT_TRUE(player.CanPurchase(price(0, 0, 0)));
    EXPECT_TRUE(player.HasCurrencyBelowZero());
}

TEST_F(MetagamePlayerTest, NotifiesWhenTemporaryBenefitsEnd) {
    int changes = 0;
    auto observer = player.AddCacheObserverCallback([&](auto&) { ++changes; }, true);
    EXPECT_TRUE(player.CanActivateDivAduzFreeTrial());
    player.AddDivAduzPassTime(60);
    player.UpdateRewardsMultiplier(2, Engine::TimeSpan::FromMinutes(10));
    // The times add up, 10 + 60 = 70 minutes, but the factor is replaced: it is 3 and neither 2 *
    // 3 nor 2 + 3.
    player.UpdateRewardsMultiplier(3, Engine::TimeSpan::FromHours(1));
    EXPECT_EQ(player.RewardsMultiplier().TimeRemaining(), Engine::TimeSpan::FromMinutes(70));
    RunFrame();
    RunFrame();
    // Resets the counter, so that the next check counts only what the end of the pass causes.
    EXPECT_EQ(std::exchange(changes, 0), 3);
    EXPECT_TRUE(player.HasDivAduzPass());
    EXPECT_EQ(player.RewardMultiplierFactor(), 3);

    // The pass lasted 60 seconds and is over at exactly this moment. The second frame shows that
    // its end is reported once and not in every frame.
    SetTime(Now + 60);
    RunFrame();
    RunFrame();
    EXPECT_EQ(std::exchange(changes, 0), 1);
    EXPECT_FALSE(player.HasDivAduzPass());
    // The trial is for players who never had a pass, so it does not come back when one runs out.
    EXPECT_FALSE(player.CanActivateDivAduzFreeTrial());
    // 70 minutes after the start both multipliers are used up, and the factor falls back to 1.
    SetTime(Now + 70 * 60);
    RunFrame();
    RunFrame();
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(player.RewardMultiplierFactor(), 1);
}

TEST_F(MetagamePlayerTest, ChangesTheNameOnceTheServerAcceptsIt) {
    protos::Clan clan;
    clan.set_has_clan(true);
    // The clan keeps a copy of its members' names. The player has to be among them for the last
    // check of this test.
    clan.add_members()->set_player_id("");
    caches.clan->UpdateCache(clan);

    protos::ChangeNameResponse reply;
    // The request itself succeeds and the error is inside the answer. It must still count as a
    // failure and leave the name alone.
    reply.set_error_code("QV-NAME-001");
    requestors.player->ChangeName("Rude", success, failure);
    Answer(reply);
    EXPECT_THAT(failures, ElementsAre("QV-NAME-001"));
    EXPECT_EQ(player.Name(), "");
    EXPECT_EQ(app.restarts, 0);

    // Fills the cache first, since one that was never loaded could not show that the new name made
    // it outdated.
    caches.leaderboards->UpdateCache(LeaderboardType::League, protos::PlayerLeaderboard());
    requestors.player->ChangeName("Ace", success, failure);
    Answer(protos::ChangeNameResponse());
    EXPECT_TRUE(caches.leaderboards->IsCacheInvalidated(LeaderboardType::League))
        << "the leaderboard still shows the old name";
    EXPECT_EQ(successes, 1);
    EXPECT_EQ(player.Name(), "Ace");
    // Only the accepted change counts. The refused one has not used anything up.
    EXPECT_EQ(player.NameChanges(), 1);
    EXPECT_EQ(caches.clan->PlayerClan().members[0].name, "Ace");
}

TEST_F(MetagamePlayerTest, ReportsOnboardingStepsUntilTheServerHasThem) {
    EXPECT_TRUE(player.AddOnboardingStepCompleted("First"));
    // False for a step that is already known, so callers can tell when it is new.
    EXPECT_FALSE(player.AddOnboardingStepCompleted("First"));
    client.connected = false;
    RunFrame();
    // The step is kept while there is no connection, instead of being sent and lost.
    EXPECT_THAT(client.Routes(), IsEmpty());

    client.connected = true;
    RunFrame();
    EXPECT_EQ(client.Argument<protos::UpdateOnboardingArgs>().onboarding_size(), 1);
    client.Refuse("QV-500");
    RunFrame();
    RunFrame();
    // After the refusal the step is either still marked for sending or already on its way again.
    // Which of the two depends on the frame, so both are accepted.
    EXPECT_TRUE(player.OnboardingDirty() || !client.requests.empty());
}

TEST_F(MetagamePlayerTest, CachesMatchHistories) {
    protos::MatchHistory history;
    history.add_entries()->set_won(true);
    requestors.player->GetMatchHistory("p2", success, failure);
    Answer(history);
    ASSERT_TRUE(player.GetMatchHistoryByPlayerId("p2"));
    EXPECT_TRUE(player.GetMatchHistoryByPlayerId("p2")->entries(0).won());
    // An hour later the stored history counts as outdated and should be fetched again.
    SetTime(Now + 3600);
    EXPECT_TRUE(player.IsMatchHistoryInvalid("p2"));
}

TEST_F(MetagamePlayerTest, RequestsTheDetailsOfOneMatchAtATime) {
    auto received = [this](const protos::EndMatchArgs&) { ++successes; };
    requestors.player->GetMatchDetails("m1", received);
    // Asked while "m1" is still waiting for its answer.
    requestors.player->GetMatchDetails("m2", received);
    Answer(protos::EndMatchArgs());
    requestors.player->GetMatchDetails("m3", received);
    Answer(protos::EndMatchArgs());
    // Three calls and two answers give two callbacks: the answer for "m1" was not also handed to
    // the caller who wanted "m2".
    EXPECT_EQ(successes, 2);
}

TEST_F(MetagamePlayerTest, SwitchesAccountsOnlyWithATokenForTheOther) {
    requestors.player->SwitchAccount("p2", success, failure);
    // An answer without a token must not write the file, or the next login would have nothing to
    // identify itself with.
    Answer(protos::SwitchAccountResponse());
    EXPECT_FALSE(AuthFile::HasLocalAuthData());
    protos::SwitchAccountResponse reply;
    reply.set_token("secret");
    requestors.player->SwitchAccount("p2", success, failure);
    Answer(reply);
    // The file now belongs to the other player, and only this second attempt has counted as a
    // success.
    EXPECT_EQ(AuthFile::GetPlayerIdFromAuthFile(), "p2");
    EXPECT_EQ(successes, 1);
}

TEST_F(MetagamePlayerTest, ReadsProfiles) {
    protos::Profile message;
    message.set_player_name("Rival");
    for (int wins : {1, 5, 3}) message.add_aircrafts()->set_wins(wins);
    requestors.player->GetProfile("p2", [this](const MetagameProfile& profile) {
        EXPECT_EQ(profile.playerName, "Rival");
        EXPECT_FALSE(profile.HasClan());
        // The profile is only lent to the callback as constant, so sorting needs a copy.
        MetagameProfile sorted = profile;
        sorted.SortAirplanesByWinsLosses();
        EXPECT_EQ(sorted.aircrafts[0].wins, 5);
        // Proves to the check below that the callback ran. Otherwise its expectations could be
        // skipped unnoticed.
        ++successes;
    });
    Answer(message);
    EXPECT_EQ(successes, 1);
    // Built from the caches, a profile describes the player of this device and needs no request.
    EXPECT_EQ(MetagameProfile(caches).playerName, player.Name());
}

}  // namespace
