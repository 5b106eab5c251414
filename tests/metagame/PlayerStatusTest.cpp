/*
 * Checks the parameters of the event that reports a player's status. The test fills the caches
 * step by step with a login, a clan and a war, and sends a new report after each step. Values
 * without a basis must be absent or "NA".
 */
#include "libs/analytics/SentEvents.h"
#include "metagame/Support.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/facts/PlayerStatus.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/authenticate.pb.h"

using namespace Stratolance;

using PlayerStatusTest = MetagameTest;

TEST_F(PlayerStatusTest, ReportsTheClanAndItsWarOnlyIfTheyExist) {
    Support::SentEvents events;
    // Every call sends another event, and only the latest is looked at.
    const auto report = [&] {
        ReportPlayerStatus(caches, configs);
        return events.all.back().parameters;
    };
    protos::AuthenticateResponse login;
    login.set_player_id("me");
    auto& flares = *login.add_consumables();
    flares.set_item_id("flare_1");
    flares.set_amount(3);
    // No amount is set, which protobuf reads as 0, so the item must not appear in the inventory.
    login.add_consumables()->set_item_id("chaff_1");
    caches.HookPlayerData(login);
    caches.paintJobs->Add({});
    EXPECT_EQ(report().at("Inventory"), "flare_1:3|:1");
    EXPECT_EQ(report().at("DivAduzTimeLeftInSeconds"), "NA");
    EXPECT_FALSE(report().contains("ClanId"));

    protos::Clan clan;
    clan.set_has_clan(true);
    clan.set_id("ours");
    caches.clan->UpdateCache(clan);
    EXPECT_EQ(report().at("ClanId"), "ours");
    EXPECT_FALSE(report().contains("ClanWarStatus"));

    protos::ClanWarInfo war;
    war.set_status("waiting");
    // The war starts 100 seconds from now, so its status is known but its id isn't reported yet.
    war.set_start_date(Now + 100);
    war.set_war_id("w");
    caches.clanWars->UpdateCache(war);
    EXPECT_EQ(report().at("ClanWarStatus"), "Waiting");
    EXPECT_FALSE(report().contains("ClanWarId"));
    war.set_status("ongoing");
    auto& own = *war.add_contributions();
    // The same id as in the login marks this contribution as the player's own.
    own.set_id("me");
    own.set_score(70);
    caches.clanWars->UpdateCache(war);
    EXPECT_EQ(report().at("PlayerContribution"), "70");
}
