/*
 * Runs the CrossPromoService with a local HTTP server in place of the link service and a delegate
 * that records popups and confirmations. Events raised through source make the service look up a
 * link, show its popup and then confirm the action. Links are also requested directly by campaign,
 * and installs are fetched and passed to listeners. Most of this takes several frames, so the
 * tests run the world until a result is visible before they compare the records.
 */
#include "platform/more/crosspromo/CrossPromoService.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/net/HttpListener.h"
#include "platform/core/Support.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

namespace {

/// Records requests to show popups, and answers them as the test wants.
struct FakeActions final : ICrossPromoActionDelegate {
    // False stands for a popup that was requested but not shown. The request is recorded either
    // way.
    bool shows = true;
    std::vector<std::string> shown, confirmed;
    Engine::Task<bool> ShowPopup(std::string popupId) override {
        shown.push_back(popupId);
        co_return shows;
    }
    Engine::Task<bool> ConfirmAction(std::string actionId) override {
        confirmed.push_back(actionId);
        co_return true;
    }
};

/// A fake service that returns a numbered link for each request.
struct CrossPromoServiceTest : testing::Test {
    Engine::World world;
    int links = 0;
    std::string installs = "[]";
    std::vector<std::string> asked;
    Engine::HttpListener server{"127.0.0.1", 0, [this](const Engine::HttpCall& call) { return Answer(call); }};
    PlatformLogger logger = Support::QuietLogger();
    PlatformNetworking network{Hosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    PlatformIdentification identification{{}, world.Options().data / "p", PlatformPlayer(world.Options().data / "p")};
    PlatformApplicationEvents application{logger};
    PlatformDeviceInfo device{application};
    TrackingTransparencyService tracking{PlatformThreading()};
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();
    std::shared_ptr<FakeActions> actions = std::make_shared<FakeActions>();
    // The service owns this object. The plain pointer lets the tests raise events and is valid as
    // long as the service lives.
    ICrossPromoEventSource* source = new ICrossPromoEventSource();
    // Declared last, so that everything passed to it is constructed earlier and destroyed later.
    CrossPromoService service{{CrossPromoCacheManager(world.Options().data / "p", logger), analytics, network, logger,
                               identification, device, tracking, application},
                              std::unique_ptr<ICrossPromoEventSource>(source),
                              actions};

    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.DeepLinkHost = "http://127.0.0.1:" + std::to_string(server.Port());
        return hosts;
    }
    Engine::HttpAnswer Answer(const Engine::HttpCall& call) {
        asked.push_back(call.path);
        if (call.path == "/installs") return {.body = "{\"installs\": " + installs + "}"};
        if (call.path.ends_with("/gone")) return {.status = 404};
        // Each POST creates a link with the next number, so the id tells how many were made. A GET
        // returns link 7 whatever id was asked for.
        const std::string id = call.method == "POST" ? std::to_string(++links) : "7";
        // The expiry follows the world's clock and not the system's, so links made after a test
        // has moved the clock are valid for 60 seconds from the new time.
        return {
            .body = Engine::JsonText(
                {{"click_link",
                  {{"id", id}, {"campaign_id", "c"}, {"expires_at", world.Time().UtcNow().ToUnixSeconds() + 60}}}})};
    }
    std::string LinkFor(const std::string& campaign) {
        const auto made = service.GenerateClickLink(campaign, {}, 60);
        return Support::Await(world, made).Value().Id;
    }
};

}  // namespace

TEST_F(CrossPromoServiceTest, ConfirmsOnlyPopupsThatThePlayerHasSeen) {
    // This link gets a 404, so its popup p0 must not be shown.
    source->OnCrossPromoTriggered({"gone", "p0", "a0"});
    Support::RunUntil(world, [&] { return std::ranges::count(asked, "/cross-promo/click-link/gone") == 1; });
    // The first popup p1 is requested but not shown, so its action a1 must stay unconfirmed.
    actions->shows = false;
    source->OnCrossPromoTriggered({"7", "p1", "a1"});
    Support::RunUntil(world, [&] { return !actions->shown.empty(); });
    actions->shows = true;
    // The journey repeats the action before it was confirmed.
    for (int i = 0; i < 2; ++i) source->OnCrossPromoTriggered({"7", "p1", "a2"});
    // The extra frames give a surplus popup or confirmation time to appear. Of the two equal
    // events just one has an effect: p1 is listed once for a1 and once for a2.
    for (int i = 0; i < 20; ++i) world.RunFrame(0.001);
    EXPECT_EQ(actions->shown, (std::vector<std::string>{"p1", "p1"}));
    EXPECT_EQ(actions->confirmed, std::vector<std::string>{"a2"});
    EXPECT_EQ(std::ranges::count(asked, "/cross-promo/click-link/7"), 1) << "the popup already has a link";
    EXPECT_EQ(service.GetClickLink("c")->Id, "7");
    EXPECT_FALSE(service.GetClickLink("other"));

    // Once a2 has been confirmed, the same event is no longer a repetition and leads to a second
    // confirmation.
    source->OnCrossPromoTriggered({"7", "p1", "a2"});  // the journey begins anew
    Support::RunUntil(world, [&] { return actions->confirmed.size() == 2; });
}

TEST_F(CrossPromoServiceTest, RequestsANewLinkIfTheOldOneHasExpired) {
    EXPECT_EQ(LinkFor("c"), "1");
    EXPECT_EQ(LinkFor("c"), "1");
    // The link expires after 60 seconds, so a clock that is 61 seconds ahead makes it invalid
    // without any waiting. Until then the second request returned the same link instead of a new
    // one.
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow().AddSeconds(61); });
    EXPECT_FALSE(service.GetClickLink("c"));
    EXPECT_EQ(LinkFor("c"), "2");
}

TEST_F(CrossPromoServiceTest, ReportsGamesThatThePlayerInstalledByALink) {
    // Just the first install belongs to a link; the second has none and isn't counted, which is
    // why listeners hear of one.
    installs = R"([{"id": "1", "cross_promo_click_link": {"id": "7", "campaign_id": "ships"}}, {"id": "2"}])";
    std::vector<size_t> heard;
    const auto count = [&](const CrossPromoService::InstallEvents& all) { heard.push_back(all.size()); };
    const auto early = service.OnCrossPromoInstall(count);
    Support::RunUntil(world, [&] { return !heard.empty(); });
    // The installs are already known, so this listener is called at once, without another frame.
    const auto late = service.OnCrossPromoInstall(count);
    EXPECT_EQ(heard, (std::vector<size_t>{1, 1}));
    // The link that came with the install is now known for its campaign, although it carries no
    // expiry.
    EXPECT_EQ(service.GetClickLink("ships")->Id, "7");

    // An unreadable answer makes the fetch fail and keeps the one known install. A valid empty
    // list succeeds and clears it.
    for (const auto& [answer, left] : {std::pair("nonsense", 1u), {"[]", 0u}}) {
        installs = answer;
        const auto fetching = service.FetchInstalls();
        EXPECT_EQ(Support::Await(world, fetching).IsSuccessful(), left == 0) << answer;
        EXPECT_EQ(service.Installs().size(), left) << answer;
    }
    // Neither the failed fetch nor the empty list calls the listeners again.
    EXPECT_EQ(heard.size(), 2u);
}

TEST_F(CrossPromoServiceTest, DetectsWhetherTheOtherGameIsInstalled) {
    std::filesystem::create_directories(world.Options().data / "settings");
    // Links name a project while the device lists packages, and this file connects the two. The
    // service already exists at this point, so the file has to be read later than its constructor.
    Engine::ReplaceFile(world.Options().data / "settings/ZorvAppsInfo.json",
                        R"({"Apps": [{"PackageName": "com.example.ships", "ProjectId": "ships"}]})");
    Engine::Device::Of(world).SetClass(
        "riz.ovivididazorada.zeruvavo.DeviceInfo",
        [](std::string_view method, const auto&, const Engine::DeviceListener&) -> Engine::Json {
            return method == "getInstalledApps" ? Engine::Json{"com.example.ships"} : Engine::Json();
        });
    CrossPromoClickLink link;
    // The part of the tenant before the colon is the project: "ships:production" leads to ships,
    // then to com.example.ships, which the device reports as installed. A project that isn't in
    // the settings, or an empty tenant, counts as not installed.
    for (const auto& [tenant, isInstalled] :
         {std::pair("ships:production", true), {"ships", true}, {"trains", false}, {"", false}}) {
        link.TargetTenantId = tenant;
        EXPECT_EQ(service.IsTargetAppInstalled(link), isInstalled) << tenant;
    }
}
