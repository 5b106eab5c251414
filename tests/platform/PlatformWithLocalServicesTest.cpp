/*
 * Runs whole platforms with their additional services against local services that remember
 * accounts, documents and balances for the length of a test. The fixture points the hosts at them
 * and keeps one builder, so whatever a test adds to it also applies to its later builds. LogIn
 * builds a platform and waits for the outcome of the login; calling it again after the previous
 * platform is gone stands for a restart. Work is then started through a service and awaited while
 * the world runs.
 */
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/base/Uuid.h"
#include "engine/device/MachineInfo.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/more/MoreServices.h"
#include "platform/more/mailbox/MailboxService.h"
#include "platform/more/wallet/Wallet.h"
#include "platform/services/deeplink/DeepLinkService.h"
#include "platform/services/userreport/UserReport.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

namespace {

struct PlatformWithLocalServicesTest : testing::Test {
    Engine::World world;
    Stratolance::LocalServices services;
    HarrowenPlatformBuilder builder{HarrowenPlatformOptions()};

    PlatformWithLocalServicesTest() {
        PlatformServiceHosts hosts;
        // One server plays all these services, so each host gets the same address. Hosts outside
        // this list keep their defaults.
        for (std::string* host : {&hosts.AuthenticationHost, &hosts.CloudSaveHost, &hosts.DeepLinkHost,
                                  &hosts.MailboxHost, &hosts.UserReportHost, &hosts.WalletHost}) {
            *host = services.Url();
        }
        builder.WithServices(MoreServices()).WithServiceHosts(hosts).WithDeepLink().WithUserReport();
    }
    // The previous platform must be destroyed before this is called. A failed login is reported
    // but doesn't stop the test, and the platform is returned all the same.
    std::unique_ptr<HarrowenPlatform> LogIn() {
        auto platform = builder.Build();
        Support::RunUntil(world, [&] { return platform->Account().Status() != AuthenticationStatus::Authenticating; });
        EXPECT_EQ(platform->Account().Status(), AuthenticationStatus::Authenticated);
        return platform;
    }
};

TEST_F(PlatformWithLocalServicesTest, KeepsItsAccountAfterARestart) {
    std::string token;
    for (int start = 0; start < 3; ++start) {
        const auto platform = LogIn();
        // The first start remembers the token; the two later ones must log in to the same account
        // instead of creating another.
        if (start == 0) token = platform->Account().Account()->SecurityToken;
        EXPECT_FALSE(token.empty());
        EXPECT_EQ(platform->Account().Account()->SecurityToken, token);
    }
}

TEST_F(PlatformWithLocalServicesTest, SendsReportsStoresDocumentsAndOpensLinks) {
    std::filesystem::create_directories(world.Options().data / "settings");
    // Names the domain of the generated links, so it has to be written before the platform is
    // built.
    Engine::ReplaceFile(world.Options().data / "settings/DeepLinkConfig.json", R"({"domains": ["go.example.com"]})");
    const auto platform = LogIn();

    auto report = platform->Services().UserReport->SendPlayerReport({{ReportReason::Spam}, "text", {}}, "other", "Foe");
    // The services are new for each test, so the first report gets the number 1.
    EXPECT_EQ(Support::Await(world, report).Value().ReportId, "1");

    auto publish = platform->CloudSave().PublishDocument("settings", std::vector<int>{1, 2});
    EXPECT_TRUE(Support::Await(world, publish).IsSuccessful());
    auto fetch = platform->CloudSave().FetchDocument<std::vector<int>>("settings");
    EXPECT_EQ(Support::Await(world, fetch).Value().Data, (std::vector{1, 2}));

    DeepLinkService& links = *platform->Services().DeepLink;
    auto made = links.GenerateLink("invite", {{"party", 7}});
    const DeepLink link = Support::Await(world, made).Value();
    ASSERT_TRUE(link.ShortLink.starts_with("https://go.example.com/"));
    // Plays the part of the system that opens the running game with a link. The service has to
    // resolve it to the payload it was made from.
    world.OnOpenedByLink.Raise(link.ShortLink);
    Support::RunUntil(world, [&] { return links.SessionLink("invite") != nullptr; });
    EXPECT_EQ(links.SessionLink("invite")->PayloadString, R"({"party":7})");
}

TEST_F(PlatformWithLocalServicesTest, OpensLinksAndSendsReportsWithoutALogin) {
    std::filesystem::create_directories(world.Options().data / "settings");
    Engine::ReplaceFile(world.Options().data / "settings/DeepLinkConfig.json", R"({"domains": ["go.example.com"]})");
    auto platform = LogIn();
    const auto made = platform->Services().DeepLink->GenerateLink("invite", {{"party", 7}});
    // Makes the next platform believe that the game was started by this link, so it must be set
    // before Build.
    world.launchUrl = Support::Await(world, made).Value().ShortLink;
    platform.reset();
    // A different storage path holds no account, as on another device, and without automatic
    // authentication the platform stays logged out. Links and reports have to work nevertheless.
    platform = builder.WithCustomStoragePath(world.Options().data / "another device")
                   .WithAccountManagerOptions({.DisableAutomaticAuthentication = true})
                   .Build();
    DeepLinkService& links = *platform->Services().DeepLink;
    Support::RunUntil(world, [&] { return links.SessionLink("invite") != nullptr; });
    const auto report = platform->Services().UserReport->SendPlayerReport({{ReportReason::Spam}, "", {}}, "foe", "Foe");
    EXPECT_TRUE(Support::Await(world, report).IsSuccessful());
    EXPECT_EQ(platform->Account().Status(), AuthenticationStatus::Unauthenticated);
}

TEST_F(PlatformWithLocalServicesTest, ReportsTheInstallationOnce) {
    std::filesystem::create_directories(world.Options().data / "settings");
    Engine::ReplaceFile(world.Options().data / "settings/DeepLinkConfig.json", R"({"domains": ["go.example.com"]})");
    InstalledDevice device{.Platform = "ios"};
    device.Idfv = Engine::MachineInfo::Get().uniqueId;
    auto installs = [&](HarrowenPlatform& platform) {
        // The services look installations up by the ids of the device, so the advertisement id is
        // read from the platform that is running now.
        device.Gaid = device.Idfa = platform.TrackingTransparency().AdvertisementId();
        return Support::Await(world, DeepLinkApi(platform.NetworkClient()).ListInstalls(device)).Value().size();
    };
    for (int start = 0; start < 3; ++start) {
        auto platform = LogIn();
        DeepLinkService& links = *platform->Services().DeepLink;
        // The first start sets this preference once the installation was reported. Later starts
        // find it already set, so the wait ends at once and the count must still be 1.
        Support::RunUntil(world,
                          [&] { return world.GetPreferences().Has("Platform_DeepLinkService_InstallEventSent"); });
        EXPECT_EQ(installs(*platform), 1u);
        // Deletes only in the third round, after all three starts have been checked for a single
        // installation.
        if (start < 2) continue;
        EXPECT_TRUE(Support::Await(world, links.DeleteInstalls()).IsSuccessful());
        EXPECT_EQ(installs(*platform), 0u);
    }
}

TEST_F(PlatformWithLocalServicesTest, ShowsProfilesToOtherPlayers) {
    using Metadata = Engine::OrderedMap<std::string, std::string>;
    auto platform = LogIn();
    const std::string id = platform->Identification().Player().AccountId();
    auto missing = platform->PlayerProfiles().FetchPlayerProfile();
    EXPECT_FALSE(Support::Await(world, missing).IsSuccessful());
    auto publish = platform->PlayerProfiles().PublishPlayerProfile({"Ace", "other", "BR", "", Metadata{{"jet", "F"}}});
    EXPECT_EQ(Support::Await(world, publish).Value().AccountID, id);

    platform.reset();
    platform = LogIn();
    PlayerProfileManager& profiles = platform->PlayerProfiles();
    EXPECT_EQ(profiles.Profile()->Name, "Ace");
    // The profile stored on the device comes back after a restart without its metadata. Fetching
    // the public profile below still provides them.
    EXPECT_FALSE(profiles.Profile()->Metadata);
    auto fetch = profiles.FetchPublicPlayerProfiles({id, "nobody"});
    const auto found = Support::Await(world, fetch).Value();
    // An unknown player is left out of the result instead of making the whole request fail.
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(*found.Find(id)->Metadata->Find("jet"), "F");

    // If another player uses the device now, the previous player's profile is no longer available.
    platform.reset();
    builder.WithPlayer("123e4567-e89b-12d3-a456-426614174000");
    EXPECT_FALSE(builder.Build()->PlayerProfiles().Profile());
}

TEST_F(PlatformWithLocalServicesTest, HidesTheProfileOfThePreviousAccount) {
    const auto platform = LogIn();
    PlatformAccountManager& accounts = platform->Account();
    PlayerProfileManager& profiles = platform->PlayerProfiles();
    const std::string ace = accounts.Account()->Id, bee = Engine::NewUuid();
    const auto publish = [&](const char* name) {
        const auto publishing = profiles.PublishPlayerProfile({.Name = name});
        EXPECT_TRUE(Support::Await(world, publishing).IsSuccessful());
    };
    // Switches and waits for the login. The profile of the account that was left must be hidden by
    // then, even if the new account published one earlier.
    const auto switchTo = [&](const std::string& id) {
        accounts.SwitchAccount(id);
        Support::RunUntil(world, [&] { return accounts.Status() == AuthenticationStatus::Authenticated; });
        ASSERT_EQ(accounts.Account()->Id, id);
        EXPECT_FALSE(profiles.Profile());
    };
    publish("Ace");
    switchTo(bee);
    publish("Bee");
    switchTo(ace);
    const auto late = profiles.FetchPlayerProfile();
    // The player changes while the request for Ace's profile is under way. The caller still gets
    // Ace, but the late answer must not replace the profile of Bee, who is current now.
    platform->Identification().UpdatePlayer({.Id = bee});
    EXPECT_EQ(Support::Await(world, late).Value().Name, "Ace");
    EXPECT_EQ(profiles.Profile()->Name, "Bee");
}

TEST_F(PlatformWithLocalServicesTest, ProvidesMailboxAndChatIfRequested) {
    // The mailbox has a host from the start, but without WithMailbox the service isn't created.
    EXPECT_FALSE(LogIn()->Services().Mailbox);
    int made = 0;
    ChatOptions chat;
    chat.Initialized = [&](ChatClient&) { ++made; };
    ChatManagementOptions management;
    management.Initialized = [&](ChatManagementClient&) { ++made; };
    builder.WithMailbox().WithChat(chat).WithChatManagement(management);
    auto platform = LogIn();
    EXPECT_EQ(made, 2);
    auto added = platform->Services().Mailbox->AddClaim("Well flown", {{"gold", 5}}, "cup", "7");
    EXPECT_EQ(Support::Await(world, added).Value().Claims.size(), 1u);

    // A game may hold on to the mailbox after the platform is gone, and it must still be able to
    // send requests.
    const std::shared_ptr<MailboxService> kept = platform->Services().Mailbox;
    platform.reset();
    const auto claims = kept->GetClaims();
    EXPECT_EQ(Support::Await(world, claims).Value().Claims.size(), 1u);
}

TEST_F(PlatformWithLocalServicesTest, StartsTheWalletWithTheLogin) {
    Wallet* started = nullptr;
    std::optional<WalletError> failure;
    builder.WithAnalytics(AnalyticsOptions()).WithWallet({[&](Wallet* wallet, const std::optional<WalletError>& error) {
        started = wallet;
        failure = error;
    }});
    for (int64_t start = 1; start <= 2; ++start) {
        const auto platform = LogIn();
        Support::RunUntil(world, [&] { return started || failure; });
        ASSERT_FALSE(failure);
        const auto added = started->CheatFunds({"test", {{"gems", 5}}});
        // The services keep the balance between the rounds: 5 gems after the first start, 5 + 5 =
        // 10 after the second.
        EXPECT_EQ(Support::Await(world, added)->AmountOf("gems"), 5 * start);

        const std::string owner = platform->Account().Account()->Id;
        // Switches to a new player, who must have 0 gems, and back to the owner, who must have the
        // full balance again. The wallet has to follow the account each time.
        for (const auto& [player, gems] : {std::pair(Engine::NewUuid(), int64_t(0)), std::pair(owner, 5 * start)}) {
            platform->Account().SwitchAccount(player, "", {});
            Support::RunUntil(world, [&, &gems = gems] {
                return started->GetWalletBalance(true).Result()->AmountOf("gems") == gems;
            });
        }
        // The wallet goes with its platform at the end of this round. Clearing the pointer makes
        // the next round wait for the new wallet.
        started = nullptr;
    }

    PlatformServiceHosts noServices;
    // Without hosts the wallet can't start. The handler is still called with the wallet object,
    // now together with the error.
    const auto offline = builder.WithServiceHosts(noServices).Build();
    Support::RunUntil(world, [&] { return failure.has_value(); });
    EXPECT_EQ(failure->Error, WalletErrorType::NotInitialized);
    EXPECT_EQ(started, offline->Services().Wallet.get());
}

}  // namespace
