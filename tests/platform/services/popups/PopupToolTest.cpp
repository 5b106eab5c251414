/*
 * Drives PopupTool from the popup list and the downloads up to pages, clicks and closing. Start()
 * builds the tool and collects its events in three lists. StartWith() also waits for the
 * downloads, so tests can begin with popups that are ready. A popup that can't be shown at once
 * waits in the tool, and most tests use Retry() to give it another turn. Time passes only when the
 * world runs, so each step runs it briefly before looking at the result.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "platform/services/popups/PopupServices.h"
#include "platform/services/popups/ShowPopupErrors.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Popups;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pointee;

namespace {

struct PopupToolTest : testing::Test, PopupServices {
    FakeView view;
    std::shared_ptr<FakeGame> game = std::make_shared<FakeGame>();
    std::unique_ptr<PopupTool> tool;
    std::vector<std::string> shown, errors, clicked;
    // Declared last, so the subscriptions end before the tool and the lists that their callbacks
    // fill are destroyed.
    Engine::Subscriptions subscriptions;

    void Start() {
        PTConfig config{.Player = {42, "me"}, .Language = "de"};
        config.Options.PopupGameHandler = game;
        tool = std::make_unique<PopupTool>(
            config, PopupTool::Services{network, logger, PlatformThreading(), PopupOffersAnalyticsHandler(analytics),
                                        view, nullptr});
        subscriptions += tool->OnShowSuccess.Subscribe([this](auto& args) { shown.push_back(args.PopupId); });
        subscriptions += tool->OnPopupShowError.Subscribe([this](auto&, auto& error) { errors.push_back(error); });
        subscriptions += tool->OnPopupClicked.Subscribe([this](auto& id) { clicked.push_back(id); });
    }
    /// Starts the tool with these popups, and runs some seconds so that waiting popups are processed.
    void StartWith(const std::vector<std::string>& popupIds) {
        for (const std::string& id : popupIds) {
            // Popups that a test has already added are kept, with the fields it changed.
            if (!popups.contains(id)) AddPopup(id);
        }
        Start();
        tool->UpdatePopupList(popupIds);
        // Waits only for the last popup, so the list must not be empty. The seconds after it leave
        // time for the others.
        Support::RunUntil(world, [&] { return tool->IsPopupDownloaded(popupIds.back()); });
        world.RunFor(2);
    }
    void Retry() {
        tool->RetryPopups();
        world.RunFor(1);
    }
};

}  // namespace

TEST_F(PopupToolTest, ShowsOnePopupAfterAnother) {
    StartWith({"news", "sale"});
    tool->ShowPopup("news");
    tool->ShowPopup("sale");
    world.RunFor(1);
    EXPECT_THAT(shown, ElementsAre("news"));
    // The placeholder has become the file name of the picture, without the folder from its key.
    EXPECT_EQ(view.page, "<img src=\"back.png\">\n");
    // A retry doesn't replace a popup that is visible. "sale" keeps waiting until the player
    // closes "news".
    Retry();
    EXPECT_THAT(shown, ElementsAre("news"));

    view.Touch("popuptool://close");
    world.RunFor(0.1);
    EXPECT_FALSE(tool->PopupVisible());
    Retry();
    EXPECT_THAT(shown, ElementsAre("news", "sale"));
    EXPECT_FALSE(tool->HasPendingPopups());
    EXPECT_EQ(analytics->Count("show-popups-success"), 2);
    EXPECT_EQ(analytics->Count("popup-dismissed", "dismissed-by-close-button"), 1);
}

TEST_F(PopupToolTest, ShowsAPopupAsSoonAsItIsDownloaded) {
    AddPopup("news");
    Start();
    tool->ShowPopup("news");
    // An id that isn't on the list fails immediately. Once it is listed, the same request waits
    // for the download and needs no retry.
    EXPECT_THAT(errors, ElementsAre(ShowPopupErrors::UnknownPopupId));
    tool->UpdatePopupList({"news"});
    tool->ShowPopup("news");
    Support::RunUntil(world, [&] { return !shown.empty(); });
}

TEST_F(PopupToolTest, AMissingPopupDoesNotBlockOthers) {
    StartWith({"news"});
    // The service has no such popup and answers with an empty list, so the download fails although
    // the id is on the list.
    tool->UpdatePopupList({"lost"});
    tool->ShowPopup("lost");
    Support::RunUntil(world, [&] { return analytics->Count("download-requested-failed") == 1; });
    tool->ShowPopup("news");
    world.RunFor(1);
    EXPECT_THAT(shown, IsEmpty()) << "the missing popup comes first";
    // The retry passes over the missing popup, which returns to the queue instead of being
    // dropped.
    Retry();
    EXPECT_THAT(shown, ElementsAre("news"));
    EXPECT_TRUE(tool->HasPendingPopups()) << "the missing popup still waits for its download";
}

TEST_F(PopupToolTest, ShowsNoPopupsDuringAMatch) {
    StartWith({"news", "sale"});
    world.GetScenes().Define("Match", [](Engine::Scene&) {});
    const auto enterMatch = [&] {
        // Set before the scene is loaded, so that the game already refuses when the tool reacts to
        // the new scene.
        game->allowsPopups = false;
        world.GetScenes().Load("Match");
        world.RunFor(1);
    };
    const auto leaveMatch = [&] {
        game->allowsPopups = true;
        Retry();
    };

    // A popup that is still loading when the match begins is shown afterwards.
    view.answers = false;
    tool->ShowPopup("news");
    world.RunFor(1);
    ASSERT_TRUE(view.isLoading);
    enterMatch();
    // Entering the match stops the page that was loading. The request itself survives and is
    // served by the retry after the match.
    EXPECT_FALSE(view.isLoading);
    Retry();
    EXPECT_THAT(shown, IsEmpty());
    view.answers = true;
    leaveMatch();
    EXPECT_THAT(shown, ElementsAre("news"));

    // A popup that the player has already seen isn't shown again.
    enterMatch();
    EXPECT_FALSE(view.isVisible);
    leaveMatch();
    EXPECT_THAT(shown, ElementsAre("news"));
    // Shows that hiding "news" by force didn't leave the tool busy.
    tool->ShowPopup("sale");
    world.RunFor(1);
    EXPECT_THAT(shown, ElementsAre("news", "sale"));
}

TEST_F(PopupToolTest, GivesUpAPageThatKeepsFailing) {
    StartWith({"news", "sale"});
    view.failure = "no font";
    tool->ShowPopup("news");
    world.RunFor(5);
    // One request leads to three attempts, but to a single error after the last one.
    EXPECT_THAT(view.loaded, ElementsAre("news", "news", "news"));
    EXPECT_THAT(errors, ElementsAre("no font"));
    // The page isn't loaded again after it was given up. The request is rejected at once.
    tool->ShowPopup("news");
    EXPECT_THAT(errors, ElementsAre("no font", ShowPopupErrors::SamePopupRequested));

    view.failure.clear();
    // A different popup isn't affected by the failure.
    tool->ShowPopup("sale");
    world.RunFor(1);
    EXPECT_THAT(shown, ElementsAre("sale"));

    // After a match, the popup gets another chance.
    view.Touch("popuptool://close");
    view.failure = "no font";
    tool->ShowPopup("news");
    world.RunFor(5);
    Retry();
    world.RunFor(5);
    view.failure.clear();
    game->allowsPopups = false;
    // Requested while the game refuses popups. The retry then shows "news", although its page had
    // failed before.
    tool->ShowPopup("news");
    game->allowsPopups = true;
    Retry();
    EXPECT_THAT(shown, ElementsAre("sale", "news"));
}

TEST_F(PopupToolTest, WaitsForTheNetwork) {
    StartWith({"news"});
    tool->SetNetworkEnabled(false);
    tool->ShowPopup("news", "me");
    // The second argument of ShowPopup arrives as the impression, even in the event of a failure.
    EXPECT_THAT(analytics->Last("show-popups-failed", "impression"), Pointee(std::string("me")));
    // Without the network, a retry loads nothing and keeps the popup. Enabling the network is
    // enough to show it.
    Retry();
    EXPECT_THAT(view.loaded, IsEmpty());
    tool->SetNetworkEnabled(true);
    world.RunFor(1);
    EXPECT_THAT(shown, ElementsAre("news"));
}

TEST_F(PopupToolTest, PerformsTheActionsThatThePlayerClicks) {
    std::vector<std::string> opened;
    // Catches the addresses instead of opening them. Returning true reports success.
    Engine::Device::Current().SetBrowser([&](const std::string& url) {
        opened.push_back(url);
        return true;
    });
    StartWith({"news"});
    const auto touch = [&](const std::string& link) {
        // The same popup is requested for each link, so this also checks that a popup can return
        // after a click.
        tool->ShowPopup("news");
        world.RunFor(1);
        EXPECT_TRUE(view.isVisible) << link;
        view.Touch(link);
        world.RunFor(0.2);
        EXPECT_FALSE(view.isVisible) << link;
    };
    // The browser gets the address unchanged. The action for the game has a lower-case host and
    // loses scheme, port and query, so it is "example.com/a%20b".
    touch("https://Example.com:8443/a%20b?x=1%262&y=3");
    EXPECT_THAT(opened, ElementsAre("https://Example.com:8443/a%20b?x=1%262&y=3"));
    // A link with the tool's own scheme reaches the game but not the browser.
    touch("popuptool://hangar/shop?tab=2");
    // This link and the next close the popup too, but count as invalid: no browser, no action and
    // no click event.
    touch("file:///etc/passwd");
    touch("nonsense");
    EXPECT_EQ(opened.size(), 1u);
    EXPECT_THAT(game->actions, ElementsAre("example.com/a%20b", "hangar/shop"));
    EXPECT_THAT(clicked, ElementsAre("news", "news"));
    EXPECT_EQ(analytics->Count("cta-popups-failed", "invalid scheme"), 2);
}

/// A rule can show a popup when the player clicks on something, even the same popup again.
TEST_F(PopupToolTest, CanAnswerAClickWithAPopup) {
    struct Rule final : IAnalyticsLogger {
        explicit Rule(PopupToolTest& test) : test(test) {}
        void LogEvent(const std::string& event, const AnalyticsParameters&, bool) override {
            // Called while the tool is still handling the click, so the request arrives before
            // that popup is finished. It must be neither refused as a duplicate nor lost.
            if (event == "popupoffers:popups:cta-popups-success") test.tool->ShowPopup("news");
        }
        PopupToolTest& test;
    } rule(*this);
    analytics->AddLogger(rule);
    StartWith({"news"});
    tool->ShowPopup("news");
    world.RunFor(1);
    view.Touch("popuptool://hangar/shop");
    world.RunFor(1);
    EXPECT_THAT(shown, ElementsAre("news", "news"));
    EXPECT_THAT(game->actions, ElementsAre("hangar/shop"));
}

TEST_F(PopupToolTest, StaysOpenAsLongAsThePopupRequires) {
    // Closing is ignored at 80 seconds, both from the page and from outside. At about 91 seconds,
    // past the 90, it works.
    AddPopup("news")["closeBlockTimeInSeconds"] = 90;
    StartWith({"news"});
    tool->ShowPopup("news");
    world.RunFor(80);
    view.Touch("popuptool://close");
    view.OnExternalCloseCalled();
    world.RunFor(1);
    EXPECT_TRUE(view.isVisible);
    world.RunFor(10);
    view.OnExternalCloseCalled();
    EXPECT_FALSE(view.isVisible);
}

TEST_F(PopupToolTest, DoesNothingOnUnsupportedDevices) {
    PTConfig config;
    // This level makes the tool unsupported. It reports that once, not for each of the four calls,
    // and sends no requests.
    config.System.Android = SystemAndroidInfo{.APILevel = 20};
    PopupTool idle(config,
                   {network, logger, PlatformThreading(), PopupOffersAnalyticsHandler(analytics), view, nullptr});
    idle.UpdatePopupList({"news"});
    idle.ShowPopup("news");
    idle.RetryPopups();
    idle.ReloadOffers();
    world.RunFor(1);
    EXPECT_EQ(analytics->Count("not-supported"), 1);
    EXPECT_FALSE(idle.HasPendingPopups());
    EXPECT_THAT(calls, IsEmpty());
}
