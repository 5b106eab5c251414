/*
 * Checks popups, offers and rules through the game's own platform clients, and through plain web
 * requests where a URL or a status matters. The fixture starts the local services on the world's
 * data folder and points the clients' hosts at their URL. A test then writes files below `liveops`
 * and compares what arrives. The files are written after the services have started, so they have
 * to be read later than at the start.
 */
#include "standins/platform/LocalLiveOps.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "platform/services/popups/OffersAPI.h"
#include "platform/services/remoteactions/Api.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"
#include "support/LogLines.h"

using namespace Harrowen::Platform;

namespace {

/// Reads the services' answers with the same code as the game.
struct LocalLiveOpsTest : testing::Test {
    // Must stay above `data`, which is read from its options during initialization.
    Engine::World world;
    const std::filesystem::path data = world.Options().data, popup = data / "liveops" / "popups" / "summer";
    const Stratolance::LocalServices services{data / "services.json"};
    PlatformLogger logger{PlatformThreading(), {}, [] { return LogIdentity(); }};
    // Hosts() reads `services` while the members are still being initialized, so `services` must
    // be declared above `network`.
    PlatformNetworking network{Hosts(), logger};

    LocalLiveOpsTest() { std::filesystem::create_directories(popup); }
    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.PopupsHost = hosts.OffersManagerHost = hosts.RemoteActionsHost = services.Url();
        return hosts;
    }
    std::vector<Popups::Popup> GetPopup(const std::string& id) {
        const auto asked = Popups::PopupAPI(network, logger, {42, "me"}).GetPopupsById({id}, "en");
        return Support::Await(world, asked).Value.value();
    }
    std::string Get(const std::string& url) {
        const auto sent = Engine::WebRequest{.url = url}.Send();
        return Support::Await(world, sent).body;
    }
};

}  // namespace

TEST_F(LocalLiveOpsTest, ServesPopupsWithTheirPictures) {
    // The HTML arrives with `{{sun}}` still in it. The picture's templateKey, its file name
    // without `.png`, is what ties the two together.
    Engine::ReplaceFile(popup / "page.html", "{{sun}}");
    Engine::ReplaceFile(popup / "sun.png", "picture");
    Engine::ReplaceFile(popup / "popup.json", R"({"closeBlockTimeInSeconds": 3})");
    const Popups::Popup summer = GetPopup("summer").at(0);
    EXPECT_EQ(summer.Html, "{{sun}}");
    EXPECT_EQ(summer.CloseBlockTimeInSeconds, 3);
    EXPECT_EQ(summer.Images.at(0).templateKey, "sun");
    EXPECT_EQ(Get(summer.Images.at(0).url), "picture");

    // The page itself stays the same, so the hash has to depend on the content of the pictures
    // too.
    Engine::ReplaceFile(popup / "sun.png", "another picture");
    EXPECT_NE(GetPopup("summer").at(0).HashHtml, summer.HashHtml);
}

TEST_F(LocalLiveOpsTest, LeavesOutFilesThatArentPictures) {
    std::filesystem::create_directory(popup / "drafts");
    // Only `sun.JPG` counts, although its extension is in capitals. `._sun.JPG` ends the same way
    // and is left out, so the extension alone doesn't decide.
    for (const char* file : {"sun.JPG", "sun.xcf", "Thumbs.db", "page.html~", ".page.html.swp", "._sun.JPG"}) {
        Engine::ReplaceFile(popup / file, "content");
    }
    // The folder has neither a page.html nor a popup.json here, and the popup is served
    // nevertheless.
    const Popups::Popup summer = GetPopup("summer").at(0);
    ASSERT_EQ(summer.Images.size(), 1u);
    EXPECT_EQ(summer.Images[0].key, "resources/sun.JPG");
}

TEST_F(LocalLiveOpsTest, ServesNoFilesOutsideItsFolder) {
    // Seen from the `popups` folder, `..` is `liveops`, where this file lies.
    Engine::ReplaceFile(data / "liveops" / "secret", "secret");
    EXPECT_TRUE(GetPopup("..").empty());
    // `%2E%2E` is `..` in encoded form. Position 1 is just behind the opening brace, so the answer
    // begins with the error.
    EXPECT_EQ(Get(services.Url() + "/liveops-pictures/%2E%2E/secret").find("\"error\""), 1u);
}

/// The game retries after a server error, but not after an error of its own.
TEST_F(LocalLiveOpsTest, ReportsAMistakeInAFileAsAServerError) {
    // The comma behind the bracket is the mistake. It stands after the line break, hence
    // `rules.json:2` in the log.
    Engine::ReplaceFile(data / "liveops" / "rules.json", "{\n\"triggers\": [,]}");
    Support::LogLines& lines = Support::LogLines::Of(world);
    const auto sent = Engine::WebRequest{.url = services.Url() + "/api/v1/tenants/game/rules"}.Send();
    EXPECT_EQ(Support::Await(world, sent).status, 500);
    EXPECT_THAT(lines.Take(), testing::Contains(testing::HasSubstr("rules.json:2")));
}

TEST_F(LocalLiveOpsTest, ServesOffersAndRules) {
    Engine::ReplaceFile(data / "liveops" / "offers.json", R"([{"id": "o1"}])");
    const Popups::OffersAPI offers(network, logger, {42, "me"}, "");
    EXPECT_EQ(Support::Await(world, offers.GetOffers("en")).Value->at(0).Id, "o1");
    EXPECT_TRUE(Support::Await(world, offers.ConfirmPurchase("o1", "pack", "t1")).Value);

    Engine::ReplaceFile(data / "liveops" / "rules.json",
                        R"({"triggers": [{"id": 1, "event_name": "ScreenDisplayed"}]})");
    // The rules arrive through the callback and not as a result, so the test runs the world until
    // the callback has filled this.
    std::string trigger;
    RemoteActions::Api rules(
        network, logger, {"stratolance:production", "me"},
        [&](const RemoteActions::ApiConfig& config) { trigger = config.triggers.at(0).event_name; }, [](auto&) {});
    rules.GetRules();
    Support::RunUntil(world, [&] { return !trigger.empty(); });
    EXPECT_EQ(trigger, "ScreenDisplayed");
}
