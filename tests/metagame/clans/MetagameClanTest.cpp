/*
 * Checks how the client's caches follow a player into, within and out of a clan. No server takes
 * part: the tests hold back the requests, answer or refuse them by hand, and push the messages
 * that a server would send. The player is always "p1", and a clan counts as their own if it lists
 * that id. The money, the leaderboards and the inbox are checked too, since changes of the clan
 * affect them.
 */
#include "data/economy/PurchasableData.h"
#include "data/social/ClanData.h"
#include "metagame/Support.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/get_clan.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "protocol/social/promote_clan_member.pb.h"
#include "protocol/social/update_clan.pb.h"

using namespace Stratolance;
using testing::ElementsAre;

namespace {

class MetagameClanTest : public MetagameTest {
protected:
    // Logs the player in as "p1", the id that MakeClan() looks for among the members.
    MetagameClanTest() {
        protos::AuthenticateResponse login;
        login.set_player_id("p1");
        player.UpdateCache(login);
    }
    static protos::Clan MakeClan(const char* id, std::vector<std::string> members) {
        protos::Clan clan;
        clan.set_id(id);
        for (const std::string& member : members) clan.add_members()->set_player_id(member);
        // Keeps the flag and the list of members consistent, so a test chooses whether the player
        // belongs to the clan just by naming "p1".
        clan.set_has_clan(std::ranges::find(members, "p1") != members.end());
        return clan;
    }
    void PushStatus(const protos::Clan& clan) {
        protos::GetClanResponse push;
        *push.mutable_clan() = clan;
        client.Push("client.clanHandler.clanStatusUpdate", push);
    }
    MetagamePlayerCache& player = *caches.player;
    MetagameClanCache& clan = *caches.clan;
};

TEST_F(MetagameClanTest, CanBeFoundedOnlyWithAValidNameAndEnoughMoney) {
    Configure(configs.Purchasables(),
              R"({"DirectPurchases": {"clan.create": {"Id": "clan.create", "Price": {"Soft": 500}}}})");
    Configure(configs.Clans(), "{}");
    auto create = [&](const char* name) { requestors.clan->CreateClan({.name = name}, "ACE", success, failure); };
    // The first three names fail the check of the name: one is empty, one too short and one too
    // long. "Aces" passes it, but the player can't pay 500. Nothing is answered here, so all four
    // are refused before the server is involved.
    for (const char* name : {"", "ab", "a name that is too long", "Aces"}) create(name);
    EXPECT_THAT(failures, ElementsAre("QV-NAME-000", "QV-NAME-001", "QV-NAME-001", "QV-CURR-000"));

    // With 600 the request goes out. A refusal by the server must leave all 600, and the later
    // success takes 500 and leaves 100.
    player.AddSoftCurrency(600, "test");
    protos::CreateClanResponse reply;
    reply.set_error_code("QV-MOD-000");
    create("Rude");
    Answer(reply);
    EXPECT_EQ(failures.back(), "QV-MOD-000");
    EXPECT_EQ(player.SoftCurrency(), 600);

    // The same reply is used again, so its error has to go, or the second attempt would fail too.
    reply.clear_error_code();
    *reply.mutable_clan() = MakeClan("c1", {"p1"});
    create("Aces");
    Answer(reply);
    EXPECT_EQ(player.SoftCurrency(), 100);
    EXPECT_EQ(player.ClanId(), "c1");
    EXPECT_TRUE(clan.HasClan());
}

TEST_F(MetagameClanTest, FollowsThePlayerIntoAndOutOfAClan) {
    PushStatus(MakeClan("c1", {"p2"}));
    EXPECT_FALSE(clan.HasClan());
    PushStatus(MakeClan("c1", {"p1", "p2"}));
    EXPECT_EQ(clan.ClanId(), "c1");
    // News of a foreign clan says nothing about the player's own one. Only a status of c1 that no
    // longer lists "p1" ends the membership.
    PushStatus(MakeClan("c2", {"p3"}));
    EXPECT_EQ(clan.ClanId(), "c1");
    PushStatus(MakeClan("c1", {"p2"}));
    EXPECT_FALSE(clan.HasClan());
    EXPECT_FALSE(player.HasClan());
}

TEST_F(MetagameClanTest, ANewClanTagMakesTheLeaderboardsOutdated) {
    const auto isOutdatedAfter = [this](const std::function<void()>& change) {
        // Fresh data makes the leaderboard valid first, so an outdated one afterwards can only be
        // the result of the change.
        caches.leaderboards->UpdateCache(LeaderboardType::Global, protos::PlayerLeaderboard());
        change();
        return caches.leaderboards->IsCacheInvalidated(LeaderboardType::Global);
    };
    EXPECT_TRUE(isOutdatedAfter([&] { PushStatus(MakeClan("c1", {"p1"})); }));
    EXPECT_FALSE(isOutdatedAfter([&] { PushStatus(MakeClan("c1", {"p1", "p2"})); })) << "the tag is the same";
    EXPECT_TRUE(isOutdatedAfter([&] { PushStatus(MakeClan("c1", {"p2"})); }));
    // The player has just lost c1 and needs a clan again to be able to leave one.
    PushStatus(MakeClan("c2", {"p1"}));
    EXPECT_FALSE(isOutdatedAfter([&] { requestors.clan->LeaveClan(); })) << "the server doesn't know it yet";
    // Answers the request to leave that the line before has sent. Only now is the player's tag
    // gone from the server's leaderboards.
    EXPECT_TRUE(isOutdatedAfter([&] { Answer(protos::Response()); }));
}

TEST_F(MetagameClanTest, LearnsWhatHappenedWhileTheConnectionWasLost) {
    // Opens the page of a clan and returns the id of the player's own clan afterwards. The
    // callback does nothing, because the caches must learn from the answer in any case.
    const auto look = [&](const char* id, const protos::Clan& found) {
        protos::GetClanResponse page;
        *page.mutable_clan() = found;
        requestors.clan->GetClan(id, [](auto&) {});
        Answer(page);
        return clan.ClanId();
    };
    EXPECT_EQ(look("c1", MakeClan("c1", {"p1", "p2"})), "c1");
    EXPECT_EQ(look("c2", {}), "c1") << "another clan was dissolved";
    EXPECT_EQ(look("c1", MakeClan("c1", {"p2"})), "");
    look("c1", MakeClan("c1", {"p1", "p2"}));
    // An empty page for the player's own clan means that it no longer exists, so the membership
    // ends. For c2 above, the same answer changed nothing.
    EXPECT_EQ(look("c1", {}), "");
    PushStatus(MakeClan("c1", {"p1"}));
    // An empty status names no clan at all and ends the membership too, unlike the status of a
    // foreign clan.
    PushStatus({});
    EXPECT_FALSE(clan.HasClan());
    EXPECT_FALSE(player.HasClan());
}

TEST_F(MetagameClanTest, ApplicantsMayHaveToWaitForApproval) {
    protos::JoinClanResponse reply;
    *reply.mutable_clan() = MakeClan("c1", {});
    // Fills the inbox so that it is up to date. Otherwise it could be dirty from the start, and
    // the last check would prove nothing.
    caches.inbox->UpdateCache(protos::GetPlayerInboxResponse());
    // Counts the answer only if it isn't an approval; the reply leaves that field unset, which
    // reads as false.
    requestors.clan->JoinClan("c1", "Hello", [this](auto& answer) { successes += !answer.approved(); });
    Answer(reply);
    EXPECT_EQ(successes, 1);
    EXPECT_FALSE(player.HasClan());
    EXPECT_TRUE(caches.inbox->Dirty()) << "the next hangar asks for the answer";
}

TEST_F(MetagameClanTest, ShowsChangesOfRolesUntilTheServerRefusesThem) {
    PushStatus(MakeClan("c1", {"p1", "p2"}));
    requestors.clan->PromoteMember("p2", success, failure);
    // The new role is visible before any answer has come.
    EXPECT_EQ(clan.PlayerClan().GetMemberByPlayerId("p2")->roleIndex, 1);
    client.Refuse("QV-500");
    // The refusal is handled in a frame, and that puts the old role back.
    RunFrame();
    EXPECT_EQ(clan.PlayerClan().GetMemberByPlayerId("p2")->roleIndex, 0);
}

TEST_F(MetagameClanTest, ALeaderStaysInTheClanWhateverTheAnswerHolds) {
    PushStatus(MakeClan("c1", {"p1", "p2"}));
    protos::PromoteClanMemberResponse other;
    *other.mutable_clan() = MakeClan("c1", {});
    // One answer holds no clan, the other a clan without members and without the flag. Taken
    // literally, either would throw the leader out of the clan.
    for (const auto& reply : {protos::PromoteClanMemberResponse(), other}) {
        requestors.clan->PromoteMember("p2", success, failure);
        Answer(reply);
        EXPECT_EQ(clan.ClanId(), "c1");
        EXPECT_TRUE(player.HasClan());
    }
    EXPECT_EQ(successes, 2);
}

TEST_F(MetagameClanTest, KeepsItsNameIfTheServerRefusesTheNewOne) {
    PushStatus(MakeClan("c1", {"p1"}));
    protos::UpdateClanResponse reply;
    reply.set_error_code("QV-CLAN-000");
    requestors.clan->EditClan({.name = "Taken"}, success, failure);
    Answer(reply);
    EXPECT_THAT(failures, ElementsAre("QV-CLAN-000"));
    EXPECT_EQ(clan.PlayerClan().name, "");
    requestors.clan->EditClan({.name = "Free"}, success, failure);
    // The answer holds no clan, so the new name can only come from the request itself.
    Answer(protos::UpdateClanResponse());
    EXPECT_EQ(clan.PlayerClan().name, "Free");
}

}  // namespace
