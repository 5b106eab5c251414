#include <algorithm>
#include <set>

#include "protocol/economy/inbox.pb.h"
#include "protocol/social/clan_war_info.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "protocol/social/kick_member.pb.h"
#include "protocol/social/search_clan.pb.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/NeighbourClans.h"
#include "standins/metagame/Support.h"

namespace Stratolance::Local {
namespace {

struct ClansTest : MetagameTest {
    Client client = NewPlayer();
};

TEST_F(ClansTest, NeighboursBelongToOneClanEach) {
    const auto found = client.Ask<protos::SearchClanResponse>("clanHandler.getClanSuggestions");
    ASSERT_EQ(found.clans_size(), int(std::size(NeighbourClans)));
    std::set<std::string> known;
    for (auto& clan : found.clans()) {
        EXPECT_GT(clan.members_size(), 3);
        for (auto& member : clan.members()) EXPECT_TRUE(known.insert(std::string(member.player_id())).second);
    }
}

TEST_F(ClansTest, NeighbourClansAcceptApplicationsAtTheNextLogin) {
    const auto careful = std::ranges::find(NeighbourClans, false, &NeighbourClan::takesEverybody);
    protos::JoinClanArgs args;
    args.set_clan_id(careful->id);
    const auto applied = client.Ask<protos::JoinClanResponse>("clanHandler.joinClan", args);
    EXPECT_FALSE(applied.approved());
    EXPECT_FALSE(applied.clan().has_clan()) << "only members have it";
    EXPECT_TRUE(client.LogIn().clan().has_clan());
}

TEST_F(ClansTest, MembersWithoutTheRoleCantKickOthers) {
    const auto open = std::ranges::find(NeighbourClans, true, &NeighbourClan::takesEverybody);
    protos::JoinClanArgs args;
    args.set_clan_id(open->id);
    const auto joined = client.Ask<protos::JoinClanResponse>("clanHandler.joinClan", args);
    protos::KickMemberArgs kick;
    kick.set_kicked_player_id(joined.clan().members(0).player_id());
    const auto answer = client.Ask<protos::KickMemberResponse>("clanHandler.kickMember", kick);
    EXPECT_EQ(answer.clan().members_size(), joined.clan().members_size());
}

TEST_F(ClansTest, NeighbourClansHaveAConsistentWarHistory) {
    const auto open = std::ranges::find(NeighbourClans, true, &NeighbourClan::takesEverybody);
    protos::JoinClanArgs args;
    args.set_clan_id(open->id);
    const auto joined = client.Ask<protos::JoinClanResponse>("clanHandler.joinClan", args);
    ASSERT_TRUE(joined.approved());
    protos::GetClanWarsHistoryArgs asked;
    asked.set_clan_id(open->id);
    const auto history = client.Ask<protos::ClanWarsHistory>("clanWarsHandler.getHistory", asked);
    ASSERT_EQ(history.entries_size(), 5);
    std::string results;
    int honorAfterIt = joined.clan().score();
    for (auto& war : history.entries()) {
        protos::GetClanWarInfoArgs one;
        one.set_war_id(war.war_id());
        const int before = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfoByID", one).starting_honor();
        EXPECT_EQ(war.result() == "victory", std::exchange(honorAfterIt, before) > before);
        EXPECT_NE(war.opponent_id(), open->id);
        EXPECT_EQ(war.result() == "victory", war.score() > war.opponent_score());
        results.insert(0, 1, war.result() == "victory" ? 'w' : 'l');
    }
    EXPECT_EQ(joined.clan().war_retrospective(), results);
}

TEST_F(ClansTest, NewMembersAndClansWaitForTheNextWar) {
    const auto open = std::ranges::find(NeighbourClans, true, &NeighbourClan::takesEverybody);
    Client member = NewPlayer();
    const auto join = [&](Client& player) {
        protos::JoinClanArgs args;
        args.set_clan_id(open->id);
        ASSERT_TRUE(player.Ask<protos::JoinClanResponse>("clanHandler.joinClan", args).approved());
    };
    const auto fight = [&](Client& player) {
        metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(player.playerId), 500); });
        const auto war = player.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        EXPECT_EQ(war.status(), "ongoing");
        return std::ranges::find(war.contributions(), player.playerId, &protos::ClanWarPlayerInfo::id)->score();
    };
    join(member);
    const auto isAtWar = [&] {
        return member.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").status() == "ongoing";
    };
    while (isAtWar()) now += 3600;
    while (!isAtWar()) now += 3600;
    now += 60;
    join(client);
    EXPECT_EQ(fight(member), 500);
    EXPECT_EQ(fight(client), -1);

    Client founder = NewPlayer();
    metagame->Change([&](Request& request) { request.Find(founder.playerId)->AddExperience(5000); });
    protos::CreateClanArgs args;
    args.set_name("Late birds");
    args.set_tag("LTE");
    args.set_auto_join(true);
    founder.Ask<protos::CreateClanResponse>("clanHandler.createClan", args);
    EXPECT_EQ(founder.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").status(), "none");
}

TEST_F(ClansTest, ALostWarBringsTheLootboxThatWasShown) {
    const auto change = [&](const std::function<void(StoredClan&)>& change) {
        metagame->Change([&](Request& request) {
            StoredClan clan(request, request.Find(client.playerId)->player.clan_id());
            change(clan);
            clan.Save();
        });
    };
    metagame->Change([&](Request& request) { request.Find(client.playerId)->AddExperience(5000); });
    protos::CreateClanArgs args;
    args.set_name("Unlucky ones");
    args.set_tag("OUT");
    args.set_auto_join(true);
    client.Ask<protos::CreateClanResponse>("clanHandler.createClan", args);
    const int silver = metagame->Content().clanLeagues[1].honor;
    change([&](StoredClan& clan) {
        clan.Clan().set_score(silver);
        clan.Clan().set_league("silver");
    });
    now = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").start_date() + 60;
    client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 8000); });
    change([](StoredClan& clan) { clan.record.mutable_wars(0)->set_opponent_best_score(1'000'000); });
    const auto war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    EXPECT_EQ(war.status(), "ongoing");
    EXPECT_EQ(war.reward_level(), "PlatinumWar");
    now = war.end_date();
    const auto result = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    EXPECT_EQ(result.status(), "defeat");
    EXPECT_EQ(client.LogIn().clan().league(), "bronze");
    EXPECT_EQ(result.reward_level(), "PlatinumWar");
}

TEST_F(ClansTest, UnclaimedLootboxesOfWarsAreSentToTheInbox) {
    protos::JoinClanArgs open;
    open.set_clan_id(std::ranges::find(NeighbourClans, true, &NeighbourClan::takesEverybody)->id);
    client.Ask<protos::JoinClanResponse>("clanHandler.joinClan", open);
    const auto nextWar = [&] {
        auto war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        do {
            now += 3600;
            war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
        } while (war.status() != "ongoing" || war.start_date() < now - 3600);
        return war;
    };
    const auto fight = [&] {
        const protos::ClanWarInfo war = nextWar();
        metagame->Change(
            [&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 9000); });
        now = war.end_date();
        return std::string(war.war_id());
    };
    const auto letters = [&] {
        const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        return std::ranges::count(inbox.inboxes(), "clanWars", &protos::InboxMessage::title);
    };
    protos::ClaimRewardsClanWarsArgs claim;
    claim.set_clan_war_id(fight());
    EXPECT_EQ(letters(), 0) << "the hangar still offers them";
    now += Day;
    EXPECT_EQ(letters(), 1);
    EXPECT_EQ(client.Ask<protos::ClanWarRewards>("clanWarsHandler.claimRewards", claim).lootboxes_size(), 0);

    claim.set_clan_war_id(fight());
    EXPECT_GT(client.Ask<protos::ClanWarRewards>("clanWarsHandler.claimRewards", claim).lootboxes_size(), 0);
    now += Day;
    EXPECT_EQ(letters(), 1) << "the player has claimed them";

    fight();
    client.Ask<protos::Response>("clanHandler.leaveClan");
    EXPECT_EQ(letters(), 2) << "former members can't claim them in the clan";

    client.Ask<protos::JoinClanResponse>("clanHandler.joinClan", open);
    Client other = NewPlayer();
    other.Ask<protos::JoinClanResponse>("clanHandler.joinClan", open);
    const int64_t end = nextWar().end_date();
    metagame->Change([&](Request& request) { CountMatchForClanWar(request, *request.Find(client.playerId), 9000); });
    client.Ask<protos::Response>("clanHandler.leaveClan");
    EXPECT_EQ(letters(), 2);
    now = end;
    other.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    EXPECT_EQ(letters(), 3) << "the player fought for the clan before leaving it";
}

TEST_F(ClansTest, OnlyClansWithEnoughActiveMembersFight) {
    metagame->Change([&](Request& request) { request.Find(client.playerId)->AddExperience(5000); });
    protos::CreateClanArgs args;
    args.set_name("Lone wolves");
    args.set_tag("LNE");
    client.Ask<protos::CreateClanResponse>("clanHandler.createClan", args);
    metagame->Change([&](Request& request) {
        StoredClan clan(request, request.Find(client.playerId)->player.clan_id());
        clan.Clan().set_score(100);
        clan.Save();
    });
    const auto status = [&] { return client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").status(); };
    for (int hour = 0; hour < 7 * 24; hour += 6, now += 6 * 3600) EXPECT_EQ(status(), "none");
    EXPECT_LT(client.LogIn().clan().eligible_until(), now);
    EXPECT_EQ(client.LogIn().clan().score(), 100 - 3 * 5) << "three wars were missed";
}

}  // namespace
}  // namespace Stratolance::Local
