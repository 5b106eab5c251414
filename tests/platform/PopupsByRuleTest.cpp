/*
 * Drives popups by written rules: a ScreenDisplayed event is the trigger, the criteria decide, and
 * the action names the popup. The fixture writes the rules and pages to a folder, serves them
 * locally and builds a platform whose game handler can refuse popups. A test that expects a popup
 * builds first, waits for the download and only then enters a screen, because an event sent too
 * early could find nothing to show. Day counts are stored outside the platform object, so a second
 * Build in the same world acts as a restart on the same day.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Screen.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/Support.h"
#include "platform/services/popups/PopupOffers.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"

using namespace Harrowen::Platform;
using testing::ElementsAre;

namespace {

// Accepts every offer but refuses popups while isInHangar is false. A refusal only delays a popup
// that is due, as the first test shows.
struct HangarOnly final : IPopupGameHandler {
    bool isInHangar = true;
    void ExecutePopupClickAction(const PopupAction&) override {}
    bool MayGameShowPopups() const override { return isInHangar; }
    bool ValidatePopup(const Popups::Popup*, const Popups::Offer&) const override { return true; }
};

/// Serves a folder of popups from the platform's local services, as described in docs/platform-services.md.
struct PopupsByRuleTest : testing::Test {
    // Members are destroyed in reverse order: the subscription goes before the platform, the
    // platform before its services, and the world last.
    Engine::World world;
    const std::filesystem::path folder = world.Options().data / "liveops";
    Stratolance::LocalServices services{world.Options().data / "services.json"};
    // Is shared by all builds of a test, so a logger that a dropped platform left behind would
    // still be counted here.
    std::shared_ptr<Support::HeardAnalytics> analytics = std::make_shared<Support::HeardAnalytics>();
    std::shared_ptr<HangarOnly> game = std::make_shared<HangarOnly>();
    std::unique_ptr<HarrowenPlatform> platform;
    // Keeps the ids in the order of showing and is not cleared by a rebuild, so a popup that came
    // back after a restart would stand here twice.
    std::vector<std::string> shown;
    Engine::Subscription shows;

    PopupsByRuleTest() {
        // Gives the screen a known middle, 640 by 360, for the click in LeaveTheHangarUsable.
        Engine::Screen::Of(world).SetSize({1280, 720});
        std::filesystem::create_directories(folder / "popups/summer");
        Engine::ReplaceFile(folder / "popups/summer/page.html", "<body><a href='popuptool://close'></a></body>");
        // The rule needs both criteria: the screen is HangarView, and today's count of action 12
        // is below 1. After one showing the count is 1, 1 < 1 is false, and the popup stays away.
        Engine::ReplaceFile(folder / "rules.json", R"({
            "triggers": [{"id": 1, "event_name": "ScreenDisplayed",
                          "rules": [{"id": 1, "criteria": [{"id": 1}, {"id": 2}], "action": {"id": 12}}]}],
            "criteria": [{"id": 1, "operation": ["!event.ScreenName", "$EQ", "HangarView"]},
                         {"id": 2, "operation": ["!counter.days.0.actions.12", "$LT", "1"]}],
            "actions": [{"id": 12, "type": "liveops-popup", "payload": "{\"popupId\": \"summer\"}"}]})");
    }
    void Build(const std::string& host) {
        // Ends the old platform first, so that two of them never run side by side on the same
        // files and analytics.
        platform.reset();
        PlatformServiceHosts hosts;
        hosts.AuthenticationHost = hosts.PopupsHost = hosts.OffersManagerHost = hosts.RemoteActionsHost = host;
        platform = HarrowenPlatformBuilder(HarrowenPlatformOptions())
                       .WithServiceHosts(hosts)
                       .WithAnalytics(analytics)
                       .WithPurchases({{{"hardpack1"}}})
                       .WithLiveOps({42, ""})
                       .WithPopupOffers({{{"default", ""}}, game, ""})
                       .Build();
    }
    // Needs a platform that was built with a host, as PopupOffers is null otherwise. The reference
    // belongs to the current platform, so it has to be fetched again after each Build.
    Popups::PopupTool& Tool() { return platform->Services().PopupOffers->Tool(); }
    void Enter(const std::string& screen) {
        analytics->SendEvent("ScreenDisplayed", {{"ScreenName", screen}}, false);
        world.RunFor(5);
    }
    /// Adds a popup that sells diamonds, and a second popup for players who have seen the first one.
    void AddOffer() {
        // The product list is one text with fields split by semicolons. Its sku, hardpack1, is the
        // one that Build registers and popup.json asks a price for.
        Engine::Device::Current().SetClass("BillingManager", [](std::string_view method, const auto&, const auto&) {
            return method == "getProductsList" ? Engine::Json("Diamonds;hardpack1;$1.99;USD;1.99") : Engine::Json();
        });
        // The offerId leads to the entry of that id in offers.json, and pack has to be the id of a
        // product there.
        Engine::ReplaceFile(folder / "popups/summer/popup.json", R"({"category": "CATEGORY_PERSONAL_OFFER",
            "offerId": "diamonds", "offers": [{"id": "pack", "price": {"sku": "hardpack1"}}]})");
        Engine::ReplaceFile(folder / "offers.json", R"([{"id": "diamonds", "products": [{"id": "pack"}]}])");
        // Winter gets a copy of summer's page but no popup.json, so it sells nothing.
        std::filesystem::copy(folder / "popups/summer/page.html", folder / "popups/summer.html");
        std::filesystem::create_directories(folder / "popups/winter");
        std::filesystem::rename(folder / "popups/summer.html", folder / "popups/winter/page.html");
        Engine::Json rules = Engine::ParseJson(*Engine::ReadFile(folder / "rules.json"));
        // Criterion 3 looks only at the count of action 13, so both rules hold on the first visit
        // to the hangar. Which popup comes first, and that the other waits for the next visit, is
        // left to the platform.
        rules["triggers"][0]["rules"].push_back({{"id", 2}, {"criteria", {{{"id", 3}}}}, {"action", {{"id", 13}}}});
        rules["criteria"].push_back({{"id", 3}, {"operation", {"!counter.days.0.actions.13", "$LT", "1"}}});
        rules["actions"].push_back({{"id", 13}, {"type", "liveops-popup"}, {"payload", R"({"popupId": "winter"})"}});
        Engine::ReplaceFile(folder / "rules.json", Engine::JsonText(rules));
    }
    /// Builds the platform as a start of the game does, and waits for the offer's popups.
    void BuildWithOffer() {
        Build(services.Url());
        Engine::Device::Current().SendMessage("DravoBillingManagerBinding", "onProductsUpdateFinished", "");
        // Each Build makes a new tool, so the subscription has to be made again.
        shows = Tool().OnShowSuccess.Subscribe([this](const auto& popup) { shown.push_back(popup.PopupId); });
        // Waits for both pages, the price and the offers, so that a popup missing from the list
        // later was held back by a rule and not by a slow download.
        Support::RunUntil(world, [&] {
            return Tool().IsPopupDownloaded("summer") && Tool().IsPopupDownloaded("winter") &&
                   !Tool().GetLocalizedPriceFromSku("hardpack1").empty() && !Tool().Offers().GetCachedOffers().empty();
        });
        world.RunFor(5);
    }
    void EnterAndClose() {
        Enter("HangarView");
        // Hides three times although one popup is expected: a second one queued behind it would
        // get the time to appear and be recorded.
        for (int i = 0; i < 3; ++i) {
            Tool().HidePopup();
            world.RunFor(5);
        }
    }
    int Canvases() {
        return int(std::ranges::count_if(world.GetScenes().Kept().Roots(),
                                         [](const auto& root) { return root->Name() == "Popup canvas"; }));
    }
};

}  // namespace

TEST_F(PopupsByRuleTest, AreShownOnceADayInTheHangar) {
    Build(services.Url());
    Build(services.Url());  // The platform is built again, because another player has logged in.
    // Two builds leave one logger, so the first platform has taken its own away.
    EXPECT_EQ(analytics->loggers.size(), 1u);
    Support::RunUntil(world, [&] { return Tool().IsPopupDownloaded("summer"); });
    Enter("ShopView");
    EXPECT_FALSE(Tool().PopupVisible());

    game->isInHangar = false;
    Enter("HangarView");
    EXPECT_FALSE(Tool().PopupVisible()) << "a match has begun";
    game->isInHangar = true;
    // No new event is sent here; the popup refused a moment ago has to appear by itself.
    world.RunFor(5);
    EXPECT_TRUE(Tool().PopupVisible());
    EXPECT_EQ(Canvases(), 1);

    // A match begins and ends.
    game->isInHangar = false;
    // This time the popup is already open when the match takes over, and it has to go with the
    // hangar.
    world.GetScenes().Create("MatchScene");
    world.GetScenes().Unload("MatchScene");
    world.RunFor(1);
    EXPECT_FALSE(Tool().PopupVisible());
    game->isInHangar = true;
    Enter("HangarView");
    EXPECT_FALSE(Tool().PopupVisible()) << "the player has already seen it today";
    // The count has to outlast the platform, or a restart would show the popup a second time.
    Build(services.Url());
    Support::RunUntil(world, [&] { return Tool().IsPopupDownloaded("summer"); });
    Enter("HangarView");
    EXPECT_FALSE(Tool().PopupVisible());
    EXPECT_EQ(Canvases(), 0);
}

TEST_F(PopupsByRuleTest, OffersAreShownOnceADayAndOneAtATime) {
    AddOffer();
    BuildWithOffer();
    EnterAndClose();
    EXPECT_THAT(shown, ElementsAre("summer"));
    EnterAndClose();
    EXPECT_THAT(shown, ElementsAre("summer", "winter"));
    // This third visit and the one after the restart must both add nothing; the last check covers
    // the two together.
    EnterAndClose();
    BuildWithOffer();
    EnterAndClose();
    EXPECT_THAT(shown, ElementsAre("summer", "winter")) << "the player has seen both today";
}

TEST_F(PopupsByRuleTest, LeaveTheHangarUsable) {
    Build(services.Url());
    Support::RunUntil(world, [&] { return Tool().IsPopupDownloaded("summer"); });
    Enter("HangarView");
    ASSERT_TRUE(Tool().PopupVisible());
    world.RunFor(0.6);
    // The page holds only a close link and HidePopup is not called, so the click itself has to
    // close the popup.
    Engine::InterfaceInput::Current().Click({640, 360});
    world.RunFor(5);
    EXPECT_FALSE(Tool().PopupVisible());
    EXPECT_EQ(Canvases(), 0);
    // A closed popup may not go on claiming what the player types.
    EXPECT_FALSE(Engine::InterfaceInput::Current().WantsText());
}

TEST_F(PopupsByRuleTest, AreUnavailableWithoutTheirService) {
    Build("");
    EXPECT_FALSE(platform->Services().PopupOffers);
    EXPECT_TRUE(analytics->loggers.empty());
}
