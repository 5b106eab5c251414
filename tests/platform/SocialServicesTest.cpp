/*
 * Lets two players meet through leaderboards, friends and clans by taking turns at one machine.
 * Play ends the current platform and services, starts both anew and returns once the clans are
 * ready. What the players did to each other survives in accounts.json, and each player's own files
 * lie in a folder of his name, so he returns with the same id. The accessors reach into the
 * current platform, so a reference taken from them must not be used after the next Play. The
 * analytics, by contrast, gather events over all turns.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/Support.h"
#include "platform/services/clans/ClanBuilder.h"
#include "platform/services/clans/ClanError.h"
#include "platform/services/clans/ClansCenter.h"
#include "platform/services/deeplink/DeepLinkService.h"
#include "platform/services/friends/FriendsService.h"
#include "platform/services/leaderboards/LeaderboardsService.h"
#include "standins/platform/LocalServices.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

namespace {

/// Two players of a game that switches everything social on. They take turns at one machine, and the services start
/// anew each time.
struct SocialServicesTest : testing::Test {
    Engine::World world;
    // Stands before the platform, so that at the end of a test the platform is destroyed first, as
    // in Play.
    std::unique_ptr<Stratolance::LocalServices> services;
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();
    std::unique_ptr<HarrowenPlatform> platform;
    // Gets one entry for each claimed link: true only if the claim succeeded and IsFirstTime was
    // set, so false covers failures too.
    std::vector<bool> claims;
    // Grows over all turns and is not set back, so a wait has to compare it with an earlier value
    // or know the total.
    int clansReady = 0;

    SocialServicesTest() {
        std::filesystem::create_directories(world.Options().data / "settings");
        // Is written before the first Play, so that the platform built with WithDeepLink finds it.
        Engine::ReplaceFile(world.Options().data / "settings/DeepLinkConfig.json",
                            R"({"domains": ["go.example.com"]})");
    }
    /// Returns his id.
    std::string Play(const std::string& player) {
        // The platform goes before the services it talks to. Without the second reset, make_unique
        // would start new services on accounts.json while the old ones were still alive.
        platform.reset();
        services.reset();
        services = std::make_unique<Stratolance::LocalServices>(world.Options().data / "accounts.json");
        PlatformServiceHosts hosts;
        // Holds pointers so that the loop writes into hosts itself; one local address serves all
        // six.
        for (std::string* host : {&hosts.AuthenticationHost, &hosts.DeepLinkHost, &hosts.LeaderboardsHost,
                                  &hosts.FriendsHost, &hosts.ClansHost, &hosts.ClanRecommendationHost}) {
            *host = services->Url();
        }
        // Is taken before Build, so that a callback during Build counts as well.
        const int readyBefore = clansReady;
        platform =
            HarrowenPlatformBuilder({})
                .WithServiceHosts(hosts)
                .WithNetworkingOptions({.ExponentialBackoffMaxAttempts = 1})
                .WithCustomStoragePath(world.Options().data / player)
                .WithAnalytics(analytics)
                .WithDeepLink()
                .WithLeaderboards()
                .WithFriends({[this](const Result<FriendshipStarted>& claimed) {
                    claims.push_back(claimed.IsSuccessful() && claimed.Value().IsFirstTime);
                }})
                .WithClans({[this](ClansCenter* clans, const std::exception_ptr&) { clansReady += clans != nullptr; }})
                .Build();
        Support::RunUntil(world, [&] { return clansReady > readyBefore; });
        return platform->Identification().Player().AccountId();
    }
    LeaderboardsService& Leaderboards() { return *platform->Services().Leaderboards; }
    FriendsService& Friends() { return *platform->Services().Friends; }
    ClansCenter& Clans() { return *platform->Services().Clans; }

    // Is for calls that have to succeed, and reports a failure with its text. Works and ErrorOf
    // take a failure as an answer instead.
    template <class T>
    T Get(const Engine::Task<Result<T>>& task) {
        const Result<T> result = Support::Await(world, task);
        EXPECT_TRUE(result.IsSuccessful()) << Result<>::Error(result.Exception()).ToString();
        return result.Value();
    }
    bool Works(const Engine::Task<Result<>>& task) { return Support::Await(world, task).IsSuccessful(); }
    // Returns NotInitialized for a call that succeeded. No test expects that value, so a call that
    // should have been refused fails the comparison.
    Clans::ClanErrorType ErrorOf(const Engine::Task<Result<>>& task) {
        const Result<> result = Support::Await(world, task);
        return result.IsSuccessful() ? Clans::ClanErrorType::NotInitialized : Clans::ErrorOf(result.Exception()).Error;
    }
};

}  // namespace

TEST_F(SocialServicesTest, RanksPlayersByTheirOwnScores) {
    const std::string anna = Play("anna");
    EXPECT_EQ(Get(Leaderboards().Fetch("league").UpsertScore(anna, 10)).rank, 1);
    const std::string ben = Play("ben");
    const auto league = Leaderboards().Fetch("league");
    // Ben's 20 beats Anna's 10, as the higher score comes first; Anna drops from rank 1 to 2.
    EXPECT_EQ(Get(league.UpsertScore(ben, 20)).rank, 1);
    // Ben is logged in here but names Anna, and a player may set only his own score.
    const auto cheat = league.UpsertScore(anna, 1);
    EXPECT_FALSE(Support::Await(world, cheat).IsSuccessful());
    EXPECT_EQ(Get(league.FetchEntity(anna)).rank, 2);
    EXPECT_EQ(Get(league.FetchTopEntities(1)).at(0).id, ben);
    // The entries around Anna include her own, which makes two on a board of two players.
    EXPECT_EQ(Get(league.FetchEntitiesAroundEntity(anna)).size(), 2u);
}

TEST_F(SocialServicesTest, MakesFriendsByALink) {
    const std::string anna = Play("anna");
    const std::string link = Get(Friends().GenerateInviteLink(false));
    const std::string ben = Play("ben");
    const auto open = [&] {
        // Comparing with the size before the link is opened, and not with a fixed number, lets
        // this be called repeatedly.
        const size_t before = claims.size();
        world.OnOpenedByLink.Raise(link);
        Support::RunUntil(world, [&] { return claims.size() > before; });
        return claims.back();
    };
    EXPECT_TRUE(open());
    // The same link does not work twice for Ben: the second claim is recorded as a failure.
    EXPECT_FALSE(open());
    EXPECT_EQ(analytics->events["friends:LinkClaimed"].size(), 1u);
    EXPECT_EQ(analytics->events["friends:LinkClaimFailed"].size(), 1u);

    Play("anna");
    EXPECT_EQ(Get(Friends().ListAllRelationships()).Items.Friends.at(0).AccountId, ben);
    EXPECT_TRUE(Works(Friends().CreateBlockRelationship(ben)));
    Play("ben");
    // The block works from Ben's side too: he cannot invite Anna, no longer sees her as a friend,
    // and cannot lift a block that she has set.
    EXPECT_FALSE(Works(Friends().CreateRelationshipInvite(anna)));
    EXPECT_TRUE(Get(Friends().ListAllRelationships()).Items.Friends.empty());
    EXPECT_FALSE(Works(Friends().DestroyBlockRelationship(anna)));

    Play("anna");
    // Anna set the block, so she can lift it, and then an invitation goes through again.
    EXPECT_TRUE(Works(Friends().DestroyBlockRelationship(ben)));
    EXPECT_TRUE(Works(Friends().CreateRelationshipInvite(ben)));
    Play("ben");
    EXPECT_EQ(Get(Friends().ListAllRelationships()).Items.Incoming.at(0).AccountId, anna);
    // The two were friends before through the link, and the block has not wiped that out, so this
    // is not their first time.
    EXPECT_FALSE(Get(Friends().AcceptRelationshipInvite(anna)).IsFirstTime);
}

TEST_F(SocialServicesTest, ManagesClansByRank) {
    using namespace Clans;
    const std::string anna = Play("anna");
    const Clan clan =
        Get(Clans().CreateClan(ClanBuilder("Wolves").WithPrivacySettings(PrivacySettings::Private).Build()));
    EXPECT_EQ(analytics->events["Clans:ClanCreatedSucceeded"].at(0)["clanId"], clan.Id);

    const std::string ben = Play("ben");
    // A part of the name is enough, and upper and lower case do not matter.
    EXPECT_EQ(Get(Clans().SearchClans({"wolv"})).at(0).ClanID, clan.Id);
    EXPECT_EQ(Get(Clans().GetClanRecommendation({})).at(0).ClanName, "Wolves");
    // The clan is private, so joining only files a request that someone in the clan has to
    // approve.
    EXPECT_EQ(Get(Clans().JoinClan(clan.Id, "Member", "hi")), JoinClanResult::PendingApproval);
    // An applicant may neither change the clan nor approve himself.
    EXPECT_EQ(ErrorOf(Clans().UpdateClan(clan)), ClanErrorType::Forbidden);
    EXPECT_EQ(ErrorOf(Clans().ApproveMembership(clan.Id, ben)), ClanErrorType::Forbidden);
    EXPECT_EQ(ErrorOf(Clans().RemoveMember(clan.Id, anna)), ClanErrorType::MembershipNotFound);
    // A pending request is not a membership and is listed apart from them.
    EXPECT_TRUE(Get(Clans().GetPlayerMemberships(ben)).empty());
    EXPECT_EQ(Get(Clans().GetPlayerMembershipRequests(ben)).at(0).Message, "hi");

    Play("anna");
    EXPECT_TRUE(Clans().Player().IsOwner(clan.Id));
    EXPECT_EQ(Get(Clans().GetClanMembershipRequests(clan.Id)).at(0).MemberID, ben);
    EXPECT_TRUE(Works(Clans().ApproveMembership(clan.Id, ben)));
    // The approval has settled the request, so it can no longer be denied.
    EXPECT_EQ(ErrorOf(Clans().DenyMembership(clan.Id, ben)), ClanErrorType::AlreadyProcessed);
    EXPECT_TRUE(Works(Clans().PromoteMember(clan.Id, ben)));
    // The first promotion has brought Ben to level 2, and PromoteMember goes no higher.
    EXPECT_EQ(ErrorOf(Clans().PromoteMember(clan.Id, ben)), ClanErrorType::MaxLevelReached);
    EXPECT_EQ(Get(Clans().GetClanById(clan.Id)).Roster.at(1).MembershipLevel, 2);
    // The owner leaves, and the clan passes to Ben, the only member left.
    EXPECT_TRUE(Works(Clans().LeaveClan(clan.Id)));
    EXPECT_EQ(analytics->events["Clans:ClanOwnershipTransferredSucceeded"].at(0)["previousOwnerId"], anna);

    Play("ben");
    EXPECT_TRUE(Clans().Player().IsOwner(clan.Id));
    // Takes the latest sync, because the list still holds events from earlier turns.
    EXPECT_EQ(analytics->events["Clans:PlayerSyncSucceeded"].back()["clanNames"], "Wolves");
}

TEST_F(SocialServicesTest, KnowsTheClansOfThePlayerWhoTookOver) {
    const std::string anna = Play("anna");
    EXPECT_EQ(Clans().Player().PublicID, anna);
    // Play has already waited for the clans to be ready, so a second start is refused.
    EXPECT_FALSE(Clans().Initialize().IsSuccessful());
    const std::string other = "4f0bd9f2-3c1e-4f6c-9d2e-0a6c1f1f2a11";
    // Changes the player inside the running platform, without the fresh start that Play makes.
    platform->Account().SwitchAccount(other);
    // Play brought the count to 1; the clans have to report ready once more for the new player.
    Support::RunUntil(world, [&] { return clansReady == 2; });
    EXPECT_EQ(Clans().Player().PublicID, other);
}
