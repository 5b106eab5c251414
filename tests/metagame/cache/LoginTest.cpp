/*
 * Checks what a login does to the caches and to what is stored on the device. The first answer,
 * whether from a new account or from a login, fills the caches, and later ones leave them as they
 * are except for a ban from the chat. Loadouts and unreported matches are kept on the device for a
 * player, so a login has to find the ones that belong to the player who logs in. The tests
 * therefore set the owner of the stored data first, store something and only then log in.
 */
#include "metagame/Support.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "metagame/store/MetagameStoreCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/create_account.pb.h"
#include "protocol/account_match/end_local_match.pb.h"

using namespace Stratolance;
using testing::ElementsAre;

class LoginTest : public MetagameTest {
protected:
    /// Ends a match against bots that the server doesn't hear of.
    void LoseResult(const char* playerId) {
        protos::EndMatchArgs result;
        result.add_teams()->add_players()->set_player_id(playerId);
        requestors.localMatch->EndLocalMatch(result, {}, {});
        client.Refuse("QNZ-LIB-CON");
        RunFrame();
    }
    // Sends the stored match and checks whose it is. Exactly one request may go out, so a match of
    // another player must not be reported along with it.
    void ExpectReport(const char* playerId) {
        requestors.localMatch->EndEarlierMatch({});
        ASSERT_THAT(client.Routes(), ElementsAre("metagame.localMatchHandler.endLocalMatch"));
        EXPECT_EQ(client.Argument<protos::EndLocalMatchArgs>().result().teams(0).players(0).player_id(), playerId);
    }
};

namespace {

// An account with something for every cache that the first test reads. Large integers such as
// "playerXp" are written as strings, which is how the JSON format of protobuf represents 64-bit
// numbers.
protos::AuthenticateResponse FullAccount() {
    protos::AuthenticateResponse reply;
    EXPECT_TRUE(Protocol::FromJson(R"({
        "playerId": "p1", "playerName": "Ace", "playerHardCurrency": "5", "playerXp": "120", "tier": 2,
        "playerEnergy": {"Charges": "3"}, "playerOnboarding": {"FirstBattleStep": 1}, "playerCurrencies": {"a": "7"},
        "aircrafts": [{"aircraftId": "dart", "upgrades": {"wings": 2}}, {"aircraftId": "kite", "selected": true}],
        "consumables": [{"itemId": "flare_1", "amount": 4}],
        "freeItem": {"Type": "soft", "Amount": 9, "RefreshedAt": "1709251200"},
        "lootboxes": [{"lootboxId": "l1", "quality": "Gold"}, {"lootboxId": "l2", "quality": "Mud"}],
        "pendingDeliveries": [{"itemId": "l1", "itemType": "Lootbox", "createdAtUnix": "1709251200", "deliverTime": "60"}],
        "decals": [{"id": "d", "aircraftId": "kite", "selected": true, "createdAtUnix": "1709251200", "effectTime": "60"}],
        "paintJobs": [{"id": "red", "aircraftId": "kite", "selected": true, "type": "Skin"}],
        "clanId": "c1", "clan": {"hasClan": true, "id": "c1", "tag": "ACE"},
        "deliverResults": [{"itemId": "gift", "deliverType": "consumable"}],
        "featureToggles": {"chatEnabled": true, "regionsAvailable": ["eu"]}})",
                                   reply));
    return reply;
}

}  // namespace

TEST_F(LoginTest, FillsAllCachesOnce) {
    protos::AuthenticateResponse reply = FullAccount();
    caches.HookPlayerData(reply);
    EXPECT_EQ(caches.player->Name(), "Ace");
    EXPECT_EQ(caches.player->GetCurrencyBalance("a"), 7);
    EXPECT_TRUE(caches.player->HasCompletedOnboardingStep("FirstBattleStep"));
    EXPECT_TRUE(caches.player->HasPendingDeliveredItems());
    EXPECT_EQ(caches.energy->Charges(), 3);
    EXPECT_EQ(caches.aircrafts->SelectedAircraft()->aircraftId, "kite");
    EXPECT_EQ(caches.aircrafts->TryGetOwnedAircraftById("dart")->UpgradesToString(), "wings:2");
    EXPECT_EQ(caches.consumables->GetAmount("flare_1"), 4);
    // The item was refreshed at midnight UTC one day earlier, so it is due again 24 hours after
    // that.
    EXPECT_EQ(caches.store->FreeItem()->refreshAt, Engine::DateTime(2024, 3, 2));
    ASSERT_EQ(caches.lootboxes->Lootboxes().size(), 1u);  // The other lootbox has an unknown quality.
    // The delivery time is given in seconds, so 60 becomes one minute.
    EXPECT_EQ(caches.pendingDeliveries->GetLootboxPendingDelivery()->TimeRemaining(), Engine::TimeSpan::FromMinutes(1));
    EXPECT_THAT(caches.decals->GetSelectedAndActiveDecals("kite"), ElementsAre("d"));
    EXPECT_TRUE(caches.paintJobs->GetSelectedPaintJobForAircraft("kite"));
    // The brackets come from the cache, as the answer contains only the plain tag.
    EXPECT_EQ(caches.clan->Tag(), "[ACE]");
    EXPECT_TRUE(caches.featureToggles->Toggles().chatEnabled);
    // An unknown quality costs only that one lootbox. The error is logged once, and the rest of
    // the login still goes through.
    EXPECT_THAT(Errors(), ElementsAre(testing::HasSubstr("Lootbox l2 is left out")));

    // After a reconnection, the login contains older values than the caches.
    reply.set_player_name("Other");
    // Only the ban from the chat is always newer: the server ended the connection because of it.
    reply.set_banned_from_chat_until_unix(4'102'444'800);
    reply.set_banned_from_chat_abuse_type("insults");
    caches.HookPlayerData(reply);
    EXPECT_EQ(caches.player->Name(), "Ace");
    EXPECT_TRUE(caches.player->IsPlayerBannedFromChat());
    EXPECT_EQ(caches.player->BannedFromChatAbuseType(), "insults");
}

TEST_F(LoginTest, ANewAccountFillsTheCachesUntilTheFirstLogin) {
    protos::CreateAccountResponse reply;
    ASSERT_TRUE(
        Protocol::FromJson(R"({"playerName": "New", "aircrafts": [{"aircraftId": "kite", "selected": true}]})", reply));
    caches.HookPlayerCreated(reply);
    // Kept to compare the address later: the login that follows must not rebuild the list, or
    // pointers like this one would dangle.
    const MetagameAircraft* kite = caches.aircrafts->SelectedAircraft();
    ASSERT_TRUE(kite);
    EXPECT_TRUE(caches.player->FirstHardCurrencyPack());

    // This is the first login, but the caches are already filled, so it counts like a repeated
    // one. The name stays "New", and "dart" from the full account is not added to the single
    // aircraft.
    caches.HookPlayerData(FullAccount());
    EXPECT_EQ(caches.player->Name(), "New");
    EXPECT_EQ(caches.aircrafts->SelectedAircraft(), kite);
    EXPECT_EQ(caches.aircrafts->OwnedAircrafts().size(), 1u);
}

TEST_F(LoginTest, ANewPlayerOnTheDeviceGetsTheDefaultLoadout) {
    // The stored data belongs to somebody else, so the login of p1 must not take over their
    // loadout. The default is made from what p1 owns, here the single "flare_1".
    EnvPlayerPrefs::BelongTo("the pilot before him");
    caches.consumables->ClearLoadouts();
    caches.HookPlayerData(FullAccount());
    EXPECT_THAT(caches.consumables->CountermeasureLoadout(), ElementsAre("flare_1"));
}

TEST_F(LoginTest, AReturningPlayerFindsTheirLoadoutAndUnreportedMatch) {
    EnvPlayerPrefs::BelongTo("p1");
    // Differs from the default "flare_1", so the check below shows that the stored loadout was
    // used.
    EnvPlayerPrefs::SetConsumableLoadouts({.countermeasures = {"chaff_2"}});
    LoseResult("p1");
    // From here on the device belongs to p2, who leaves a match behind as well. When p1 returns,
    // the login has to bring back the data of p1 and leave this later match unreported.
    EnvPlayerPrefs::BelongTo("p2");
    LoseResult("p2");

    caches.HookPlayerData(FullAccount());
    EXPECT_THAT(caches.consumables->CountermeasureLoadout(), ElementsAre("chaff_2"));
    ExpectReport("p1");
}

TEST_F(LoginTest, AReturningPlayerIsPaidForAMatchThatAnEarlierVersionStored) {
    // The owner of the stored data and the player in the match differ here. The match must be
    // found by the player it names, since looking only at the data of p1 would miss it.
    EnvPlayerPrefs::BelongTo("p2");
    LoseResult("p1");  // earlier versions left it there when p2 logged in
    caches.HookPlayerData(FullAccount());
    ExpectReport("p1");
}
