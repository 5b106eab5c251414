/*
 * Opens, creates and reports deep links against a local HTTP listener. Building a DeepLinkService
 * is enough to set it to work: it resolves the world's launchUrl and reports the installation, and
 * the tests then run the world until the effect shows. Several services are built over one world,
 * because the launchUrl and the preferences outlast them and decide what the next one does. The
 * last tests use DeepLinkApi directly to check how answers and ids are read.
 */
#include "platform/services/deeplink/DeepLinkService.h"

#include <thread>

#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "engine/device/MachineInfo.h"
#include "engine/net/HttpListener.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

namespace {

DeepLinkConfig OurLinks() {
    DeepLinkConfig config;
    config.domains = {"play.example.com"};
    return config;
}

// The listener comes before network because Hosts() needs its port while network is being built,
// and after the strings and lists that its handler fills. Installation reports are answered with
// 404 unless a test changes that, so by default they fail.
struct DeepLinkTest : testing::Test {
    Engine::World world;
    // The payload is JSON inside a string. Its text "[7]" is read later as the type that a
    // subscriber asks for.
    std::string asked, body, answer = R"({"deep_link": {"action_id": "party", "payload": "[7]"}})";
    std::vector<std::string> installs;
    Engine::HttpAnswer installAnswer{.status = 404};
    Engine::HttpListener server{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                    // Reports go into a list of their own, because a service may
                                    // send one during any test and would otherwise overwrite the
                                    // path and body of the request being checked.
                                    if (call.path == "/install") {
                                        installs.push_back(call.body);
                                        return installAnswer;
                                    }
                                    asked = call.path;
                                    body = call.body;
                                    return Engine::HttpAnswer{.body = answer};
                                }};
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    PlatformNetworking network{Hosts(), logger};
    PlatformIdentification identification{{}, world.Options().data / "p", PlatformPlayer(world.Options().data / "p")};

    PlatformApplicationEvents application{logger};
    PlatformDeviceInfo device{application};
    TrackingTransparencyService tracking{PlatformThreading()};
    PlatformPlayerConsent consent{logger, device};
    DeepLinkService::Services services{network, logger, identification, device, tracking, consent};

    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.DeepLinkHost = "http://127.0.0.1:" + std::to_string(server.Port());
        return hosts;
    }
};

}  // namespace

TEST_F(DeepLinkTest, RecognisesItsOwnLinks) {
    // The id is the last part of the path. In /a/b/?q=/c the query and the closing slash don't
    // count, which gives "b", while the two slashes after p leave an empty id. The host must match
    // as a whole: the domain as the start of a longer host, inside the path or in front of an @
    // gives no id.
    const std::pair<const char*, const char*> cases[] = {
        {"https://play.example.com/x", "x"},
        {"https://play.example.com/a/b/?q=/c", "b"},
        {"https://play.example.com/p//", ""},
        {"stratolance://play.example.com/x", "x"},
        {"stratolance://play?team=abc", ""},
        {"https://play.example.com/", ""},
        {"https://play.example.com", ""},
        {"https://play.example.com.evil.test/x", ""},
        {"https://evil.test/play.example.com/x", ""},
        {"https://play.example.com@evil.test/x", ""},
        {"nonsense", ""},
    };
    for (auto& [url, id] : cases) EXPECT_EQ(DeepLinkService::GetShortLinkIdFromUrl(OurLinks(), url), id) << url;
}

TEST_F(DeepLinkTest, ResolvesTheLinkThatOpenedTheGame) {
    world.launchUrl = "stratolance://play.example.com/abc";
    DeepLinkService links(services, OurLinks());
    int heard = 0;
    // Both listen to the same action, but [7] is a list and not a string. If this one were called,
    // heard would be -1, which ends the wait and fails the check.
    const auto wrong = links.Subscribe<std::string>("party", [&](const std::string&) { heard = -1; });
    const auto right =
        links.Subscribe<std::vector<int>>("party", [&](const std::vector<int>& list) { heard = list[0]; });
    Support::RunUntil(world, [&] { return heard != 0; });
    EXPECT_EQ(heard, 7);
    EXPECT_EQ(asked, "/deeplink/abc");
    EXPECT_EQ(world.launchUrl, "") << "otherwise the next build of the platform would open the link again";
    EXPECT_EQ(links.GetSessionParameter<std::vector<int>>("party"), std::vector{7});
    EXPECT_FALSE(links.GetSessionParameter<std::string>("party"));
    EXPECT_FALSE(links.SessionLink("other"));
}

TEST_F(DeepLinkTest, LeavesALinkToTheNextBuildOfThePlatform) {
    world.launchUrl = "stratolance://play.example.com/abc";
    auto links = std::make_unique<DeepLinkService>(services, OurLinks());
    // Waits until the request arrives, not until its answer is handled. The first service is then
    // destroyed halfway, so launchUrl must still hold the link for the second one.
    Support::RunUntil(world, [&] { return !asked.empty(); });
    links.reset();
    links = std::make_unique<DeepLinkService>(services, OurLinks());
    Support::RunUntil(world, [&] { return links->SessionLink("party"); });
    EXPECT_EQ(world.launchUrl, "");
}

TEST_F(DeepLinkTest, ReportsAnInstallationAgainOnlyAfterAFailure) {
    // The platform is built several times before the service answers.
    const DeepLinkService first(services, OurLinks()), second(services, OurLinks());
    Support::RunUntil(world, [&] { return !installs.empty(); });
    EXPECT_EQ(installs.size(), 1u);
    const Engine::Json device = Engine::ParseJson(installs[0])["device"];
    EXPECT_TRUE(device["aid"].is_null()) << device;
    EXPECT_EQ(device.value("idfv", ""), Engine::MachineInfo::Get().uniqueId);
    EXPECT_EQ(device["gaid"], tracking.AdvertisementId());

    // Builds and destroys a service in each round, because the first ones may be built before the
    // failure of the earlier report has been noticed.
    Support::RunUntil(world, [&] {
        const DeepLinkService later(services, OurLinks());
        return installs.size() > 1;
    });
}

TEST_F(DeepLinkTest, ReportsAnInstallationOnceEvenIfTheAnswerIsUnreadable) {
    // The status says that the report was accepted, and that must be enough although the body is
    // not JSON.
    installAnswer = {.status = 201, .body = "thanks"};
    DeepLinkService links(services, OurLinks());
    bool isSent = false;
    const Engine::Subscription heard = links.OnInstallEventSent.Subscribe([&] { isSent = true; });
    Support::RunUntil(world, [&] { return isSent; });
    // The default of -1 tells a missing entry from a stored 0.
    EXPECT_EQ(world.GetPreferences().GetInt("Platform_DeepLinkService_InstallEventSent", -1), 1);
}

TEST_F(DeepLinkTest, ReportsAnInstallationUnlessThePlayerHasForbiddenIt) {
    Engine::Device::Of(world).SetClass("DeviceInfo", [](std::string_view method, const auto&, const auto&) {
        return method == "getRegionCode" ? Engine::Json("DE") : Engine::Json();
    });
    const PlatformDeviceInfo german{application};
    PlatformPlayerConsent denied{logger, german};
    denied.ForbidDataCollection();
    const DeepLinkService silent({network, logger, identification, german, tracking, denied}, OurLinks());
    // Nothing can be waited for when no report may come, so this runs for a fixed number of
    // rounds. The sleep adds real time, in which a wrongly sent request could arrive.
    for (int i = 0; i < 50; ++i) {
        world.RunFrame(0.01);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(installs.size(), 0u);

    // Clears what the first half has stored, so the new consent object starts without the refusal.
    // A player who hasn't decided is reported even in this region.
    world.GetPreferences().DeleteAll();
    PlatformPlayerConsent undecided{logger, german};
    const DeepLinkService links({network, logger, identification, german, tracking, undecided}, OurLinks());
    Support::RunUntil(world, [&] { return !installs.empty(); });
}

TEST_F(DeepLinkTest, CreatesLinks) {
    const DeepLinkService links(services, OurLinks());
    // The empty braces leave the choice of domain to the config, which gives play.example.com,
    // whereas an empty string as the domain fails below. A lifetime of -5 seconds is raised to 0.
    const auto made = links.GenerateLink("party", {{"room", 3}}, {}, -5);
    ASSERT_TRUE(Support::Await(world, made).IsSuccessful());
    const Engine::Json sent = Engine::ParseJson(body);
    EXPECT_EQ(sent["domain"], "play.example.com");
    EXPECT_EQ(sent["payload"], R"({"room":3})");
    EXPECT_EQ(sent["seconds_to_expire"], 0);
    const auto withoutAction = links.GenerateLink("", {}), withoutDomain = links.GenerateLink("party", {}, "");
    EXPECT_FALSE(Support::Await(world, withoutAction).IsSuccessful());
    EXPECT_FALSE(Support::Await(world, withoutDomain).IsSuccessful());
}

TEST_F(DeepLinkTest, DistinguishesAnEmptyListOfInstallationsFromAnUnreadableOne) {
    const DeepLinkApi api(network);
    // An object without a list, or with null in its place, counts as no installations. A list of
    // the wrong type, a bare null and a web page must fail, or the caller would take them for an
    // empty result. The name body hides the fixture's member here.
    for (const auto& [body, isReadable] : {std::pair("{}", true),
                                           {R"({"installs": null})", true},
                                           {R"({"installs": 5})", false},
                                           {"null", false},
                                           {"<html>Log in to this hotspot</html>", false}}) {
        answer = body;
        const auto found = api.ListInstalls({});
        EXPECT_EQ(Support::Await(world, found).IsSuccessful(), isReadable) << body;
    }
}

TEST_F(DeepLinkTest, ReadsAdvertisementsForOtherGames) {
    answer = R"({"click_link": {"id": "7", "short_url": "https://x.example.com"}})";
    const DeepLinkApi api(network);
    EXPECT_EQ(Support::Await(world, api.GetClickLinkById("7")).Value().ShortUrl, "https://x.example.com");
    EXPECT_EQ(asked, "/cross-promo/click-link/7");
    // The escape %2D is decoded before the id goes into the path, hence a-b.
    Support::Await(world, api.GetClickLinkById("a%2Db"));
    // Takes the path and empties the member, so the check after the loop can show that none of the
    // refused ids led to a request.
    EXPECT_EQ(std::exchange(asked, ""), "/cross-promo/click-link/a-b");
    // These ids would change the address itself: two dots, plain or escaped, step up a folder, a
    // question mark starts a query and a slash adds a part to the path.
    for (const char* id : {"..", "%2E%2e", "7?x", "7/x", "7 x"}) {
        EXPECT_FALSE(Support::Await(world, api.GetClickLinkById(id)).IsSuccessful()) << id;
    }
    EXPECT_EQ(asked, "");
    EXPECT_EQ(Support::Await(world, api.CreateCrossPromoClickLink({.CampaignId = "c"})).Value().Id, "7");
    EXPECT_EQ(Engine::ParseJson(body)["campaign_id"], "c");
    // A campaign without any details must fail.
    EXPECT_FALSE(Support::Await(world, api.CreateCrossPromoCampaign({})).IsSuccessful());
}
