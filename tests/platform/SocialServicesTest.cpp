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
    std::unique_ptr<Stratolance::LocalServices> services;
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();
    std::unique_ptr<HarrowenPlatform> platform;
    std::vector<bool> claims;
    int clansReady = 0;

    SocialServicesTest() {
        std::filesystem::create_directories(world.Options().data / "settings");
        Engine::ReplaceFile(world.Options().data / "settings/DeepLinkConfig.json",
                            R"({"domains": ["go.example.com"]})");
    }
    /// Returns his id.
    std::string Play(const std::string& player) {
        platform.reset();
        services.reset();
        services = std::make_unique<Stratolance::LocalServices>(world.Options().data / "accounts.json");
        PlatformServiceHosts hosts;
        for (std::string* host : {&hosts.AuthenticationHost, &hosts.DeepLinkHost, &hosts.LeaderboardsHost,
                                  &hosts.FriendsHost, &hosts.ClansHost, &hosts.ClanRecommendationHost}) {
            *host = services->Url();
        }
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

    template <class T>
    T Get(const Engine::Task<Result<T>>& task) {
        const Result<T> result = Support::Await(world, task);
        EXPECT_TRUE(result.IsSuccessful()) << Result<>::Error(result.Exception()).ToString();
        return result.Value();
    }
    bool Works(const Engine::Task<Result<>>& task) { return Support::Await(world, task).IsSuccessful(); }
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
    EXPECT_EQ(Get(league.UpsertScore(ben, 20)).rank, 1);
    const auto cheat = league.UpsertScore(anna, 1);
    EXPECT_FALSE(Support::Await(world, cheat).IsSuccessful());
    EXPECT_EQ(Get(league.FetchEntity(anna)).rank, 2);
    EXPECT_EQ(Get(league.FetchTopEntities(1)).at(0).id, ben);
    EXPECT_EQ(Get(league.FetchEntitiesAroundEntity(anna)).size(), 2u);
}
