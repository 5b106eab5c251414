/*
 * Checks how the client's cache of clan wars is fetched, grows old and is tied to the player's
 * clan. The tests move the time, look at the routes of the waiting requests and answer them by
 * hand in place of a server. Status and dates of a war decide what happens next: whether the
 * history or the inbox has to be loaded again, and when to ask for the war itself. The last test
 * calculates changes of honor without any request.
 */
#include "data/social/ClanWarsData.h"
#include "metagame/Support.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/clanwars/MetagameClanWarsRequestor.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/social/get_clan.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

using MetagameClanWarsTest = MetagameTest;

TEST_F(MetagameClanWarsTest, AreFetchedAndShowTheCurrentWar) {
    Configure(configs.ClanWars(), R"({"CacheTimeInSeconds": 100})");
    world.RunFor(11);
    EXPECT_THAT(client.Routes(), IsEmpty());  // Nothing is requested, because the player has no clan.
    EXPECT_FALSE(caches.clanWars->NextEventDate()) << "the server holds no wars";

    protos::Clan clan;
    clan.set_has_clan(true);
    clan.set_id("c1");
    caches.clan->UpdateCache(clan);
    // Having a clan is the only difference from the eleven seconds before, and now both the war
    // and the history are requested.
    world.RunFor(11);
    ASSERT_THAT(client.Routes(),
                ElementsAre("metagame.clanWarsHandler.getInfo", "metagame.clanWarsHandler.getHistory"));
    protos::ClanWarInfo war;
    war.set_war_id("w1");
    war.set_status("ongoing");
    war.set_end_date(Now + 50);
    // Answers go to the oldest request first, so the war has to come before the history, in the
    // order of the routes above.
    client.Answer(war);
    client.Answer(protos::ClanWarsHistory());
    world.RunFor(11);
    EXPECT_TRUE(caches.clanWars->IsClanWarOngoing());
    // The data is far younger than the 100 seconds of the configuration, so nothing is requested
    // again.
    EXPECT_THAT(client.Routes(), IsEmpty());

    SetTime(Now + 50);
    RunFrame();
    // The client sees by itself that the end date is reached. No answer has told it, and the
    // result isn't known yet.
    EXPECT_EQ(caches.clanWars->CurrentWar()->status, ClanWarStatus::Processing);

    // Loading an old war changes neither the current nor the next one.
    protos::ClanWarInfo old;
    old.set_war_id("w0");
    old.set_start_date(Now - 1000);
    old.set_status("victory");
    caches.clanWars->UpdateCache(old);
    EXPECT_EQ(caches.clanWars->CurrentWar()->warId, "w1");
    EXPECT_FALSE(caches.clanWars->NextWar());

    protos::ClanWarRewards rewards;
    rewards.add_lootboxes()->mutable_rewards()->set_soft(5);
    rewards.add_lootboxes()->mutable_rewards()->set_soft(6);
    requestors.clanWars->ClaimRewards("w0");
    Answer(rewards);
    // The two boxes hold 5 and 6, and both are credited. The claim is for the old war w0, not the
    // current one.
    EXPECT_EQ(caches.player->SoftCurrency(), 11);
}

TEST_F(MetagameClanWarsTest, AServerWithoutWarsIsAskedOnlyWhenTheCacheIsOld) {
    Configure(configs.ClanWars(), R"({"CacheTimeInSeconds": 100})");
    protos::Clan clan;
    clan.set_has_clan(true);
    caches.clan->UpdateCache(clan);
    // With a history in the cache, the only request to expect below is the one for the war.
    caches.clanWars->UpdateHistoryCache({});
    protos::ClanWarInfo planned, none;
    planned.set_status("none");
    planned.set_start_date(Now + 50);
    none.set_status("none");
    // The first answer announces a war at Now + 50, and the second one takes it back. Invalidating
    // the cache forces a request in each round.
    for (const protos::ClanWarInfo& answer : {planned, none}) {
        caches.clanWars->Invalidate();
        world.RunFor(11);
        ASSERT_THAT(client.Routes(), ElementsAre("metagame.clanWarsHandler.getInfo"));
        Answer(answer);
    }
    // The start that was announced first has passed, but it no longer counts, and the answer is
    // less than 100 seconds old. At Now + 200 it is older than that, so the server is asked again.
    SetTime(Now + 60);
    world.RunFor(11);
    EXPECT_THAT(client.Routes(), IsEmpty());
    SetTime(Now + 200);
    world.RunFor(11);
    EXPECT_THAT(client.Routes(), ElementsAre("metagame.clanWarsHandler.getInfo"));
}

TEST_F(MetagameClanWarsTest, TheInboxIsReloadedAfterAWar) {
    protos::Clan clan;
    clan.set_has_clan(true);
    caches.clan->UpdateCache(clan);
    caches.inbox->UpdateCache({});
    // Lets the server report a war and returns whether the inbox has to be loaded again
    // afterwards.
    const auto receive = [&](const char* id, const char* status, int64_t start) {
        protos::ClanWarInfo war;
        war.set_war_id(id);
        war.set_status(status);
        war.set_start_date(start);
        // Makes sure that a request for the war is waiting, so the loop below comes to an end. It
        // refuses whatever was requested earlier, such as the history, because answers go to the
        // oldest request.
        requestors.clanWars->GetInfo();
        world.RunFor(11);
        while (client.Routes().front() != "metagame.clanWarsHandler.getInfo") client.Refuse("");
        client.Answer(war);
        RunFrame();
        return caches.inbox->Dirty();
    };
    EXPECT_FALSE(receive("w1", "ongoing", Now - 60));
    EXPECT_FALSE(receive("w1", "victory", Now - 60));
    // The victory alone doesn't touch the inbox. It becomes outdated once the finished war w1 has
    // made way for the next one.
    EXPECT_TRUE(receive("", "none", Now + 3600));
}

TEST_F(MetagameClanWarsTest, TheHistoryIsReloadedIfTheComputerSleptThroughAWar) {
    protos::Clan clan;
    clan.set_has_clan(true);
    caches.clan->UpdateCache(clan);
    caches.clanWars->UpdateHistoryCache({});
    // Reports a planned war with the given start and returns whether the history has to be fetched
    // again.
    const auto receive = [&](int64_t start) {
        protos::ClanWarInfo war;
        war.set_status("none");
        war.set_start_date(start);
        requestors.clanWars->GetInfo();
        world.RunFor(1);
        Answer(war);
        return caches.clanWars->IsHistoryInvalidated();
    };
    EXPECT_FALSE(receive(Now + 3600));
    EXPECT_FALSE(receive(Now + 1800)) << "the war was moved";
    // Now itself stays fixed, so the announced start at Now + 1800 lies more than eleven hours in
    // the past from here on.
    SetTime(Now + 12 * 3600);
    EXPECT_FALSE(receive(Now + 1800)) << "the server hasn't started the war yet";
    // The known start has passed, and the server names a new one a week after Now. A war must have
    // taken place in between, although the client never saw it running.
    EXPECT_TRUE(receive(Now + 7 * 86400));
}

TEST_F(MetagameClanWarsTest, BelongToTheCurrentClanAndEnterTheHistoryWhenOver) {
    const auto enter = [&](const char* id) {
        protos::GetClanResponse push;
        push.mutable_clan()->set_id(id);
        push.mutable_clan()->set_has_clan(true);
        // The player has to be among the members, or the status wouldn't be about their own clan.
        push.mutable_clan()->add_members()->set_player_id(caches.player->PlayerId());
        client.Push("client.clanHandler.clanStatusUpdate", push);
    };
    enter("c1");
    protos::ClanWarInfo war;
    war.set_war_id("w1");
    war.set_status("ongoing");
    caches.clanWars->UpdateCache(war);
    caches.clanWars->UpdateHistoryCache({});
    EXPECT_FALSE(caches.clanWars->IsHistoryInvalidated());

    war.set_status("victory");
    caches.clanWars->UpdateCache(war);
    EXPECT_TRUE(caches.clanWars->IsHistoryInvalidated())
        << "the war has moved to the history, so that has to be fetched again";
    protos::ClanWarsHistory history;
    history.add_entries()->set_war_id("w1");
    caches.clanWars->UpdateHistoryCache(history);
    // The same finished war arrives once more, but the history already lists w1, so there is
    // nothing to fetch.
    caches.clanWars->UpdateCache(war);
    EXPECT_FALSE(caches.clanWars->IsHistoryInvalidated());

    // Another status of the same clan must not throw its war away.
    enter("c1");
    EXPECT_TRUE(caches.clanWars->CurrentWar());
    // This request leaves while the player is still in c1, and its answer comes only after the
    // change to c2. The client has to drop it, or c2 would show the war of c1.
    requestors.clanWars->GetInfo();
    enter("c2");
    EXPECT_FALSE(caches.clanWars->CurrentWar());
    EXPECT_FALSE(caches.clanWars->HistoryEntries());
    world.RunFor(1);
    while (client.Routes().front() != "metagame.clanWarsHandler.getInfo") client.Refuse("");
    war.set_status("ongoing");
    Answer(war);
    EXPECT_FALSE(caches.clanWars->CurrentWar()) << "this war belongs to the previous clan";
}

TEST_F(MetagameClanWarsTest, ChangeTheClansHonor) {
    HonorCalibration calibration{.aWin2x1 = 0.5, .aLose2x1 = 0.5, .bWin3x0 = 30, .bWin2x1 = 10, .bLose2x1 = 8};
    auto delta = [&](ClanWarStatus status, int64_t score, int64_t opponentScore, int startingHonor) {
        MetagameClanWar war;
        war.status = status;
        war.score = score;
        war.opponentScore = opponentScore;
        // Both clans start with the same honor, so the expected change is just the matching b
        // value: 30 for 3 to 1, 10 for 2 to 1, and a loss of 8 for 1 to 2.
        war.startingHonor = war.opponent.honor = startingHonor;
        return war.HonorDelta(calibration);
    };
    EXPECT_EQ(delta(ClanWarStatus::Victory, 3, 1, 100), 30);
    EXPECT_EQ(delta(ClanWarStatus::Victory, 2, 1, 100), 10);
    EXPECT_EQ(delta(ClanWarStatus::Defeat, 1, 2, 100), -8);
    // A loss never takes more than the clan has: of the 8 points, only 5 can be lost.
    EXPECT_EQ(delta(ClanWarStatus::Defeat, 1, 2, 5), -5);
}
