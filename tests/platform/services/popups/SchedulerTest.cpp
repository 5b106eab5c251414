/*
 * Tests the Scheduler alone, without downloads: FakeResources has two popups ready from the start.
 * Their controllers need two passes, because the first Load() only prepares and asks to be
 * processed again, and the second loads the page. This lets the tests check what happens to other
 * popups in between. They also cover hiding at awkward moments, repeated requests, the order of
 * analytics events and the limit of the queue.
 */
#include "platform/services/popups/Scheduler.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "platform/services/popups/PopupController.h"
#include "platform/services/popups/PopupServices.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Popups;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

/// Has to prepare itself before its first page is loaded, like popups that sell something.
struct PreparingController final : PopupController {
    using PopupController::PopupController;
    bool isPrepared = false, fails = false;

    void Load() override {
        isInitialized = true;
        if (isPrepared) return LoadPage();
        // Tells the scheduler that this popup isn't ready, so that it can turn to others
        // meanwhile.
        OnProcessHalted();
        if (fails) return Fail("offer-error");
        // Set before the request below. If that leads straight to another Load(), it has to find
        // the popup prepared, or it would prepare forever.
        isPrepared = true;
        OnRequestedToBeProcessed();
    }
};

struct PreparingPopup final : IPopupData {
    using IPopupData::IPopupData;
    // Copied into each controller when it is made, so a test has to set it before it requests the
    // popup.
    bool fails = false;
    std::string Category() const override { return Popup::PopupCategoryPersonalOffers; }
    std::shared_ptr<IPopupController> MakeController(const PopupControllerServices& services) override {
        auto controller = std::make_shared<PreparingController>(*this, services);
        controller->fails = fails;
        return controller;
    }
};

/// Provides all resources immediately.
struct FakeResources final : IResourcesManager {
    std::map<std::string, std::shared_ptr<PreparingPopup>> popups;
    std::filesystem::path page;

    void UpdatePopupsToDownload(const PopupListUpdate&) override {}
    void OverridePopupsToDownload(const PopupListUpdate&) override {}
    void RemovePopupsToDownload(const PopupListUpdate&) override {}
    const std::vector<std::string>* GetPopupListBySource(const std::string&) const override { return nullptr; }
    void RegistryOnDownloadCallbacks(const DownloadCallbacks&) override {}
    void RemoveOnDownloadCallbacks(const std::string&) override {}
    bool TransformPopup(const IPopupData&, const Texts&, size_t) override { return true; }
    // A popup counts as downloaded as soon as it is in the map, and all of them share one page.
    bool IsResourcesAvailable(const std::string& id) const override { return popups.contains(id); }
    bool IsPopupIdOnList(const std::string& id) const override { return popups.contains(id); }
    std::shared_ptr<IPopupData> GetPopupDataById(const std::string& id) const override {
        const auto found = popups.find(id);
        return found == popups.end() ? nullptr : found->second;
    }
    std::filesystem::path GetPopupHtmlPath(const std::string&) const override { return page; }
    void ResumeDownload() override {}
    void PauseDownload() override {}
};

struct SchedulerTest : testing::Test, PopupServices {
    FakeView view;
    FakeGame game;
    FakeResources resources;
    AnalyticsController events{PopupOffersAnalyticsHandler(analytics)};
    PopupEvents heard;
    // Declared after the view, game, resources and events that it is given, so they exist before
    // it and are destroyed after it.
    Scheduler scheduler{
        {{view, resources, nullptr, events, logger, PlatformThreading()}, &game, heard, [](const std::string&) {}}};
    std::vector<std::string> shown;

    SchedulerTest() {
        resources.page = world.Options().data / "index.html";
        // The page needs some content, because FakeView reports an empty one as not initialized.
        Engine::ReplaceFile(resources.page, "page");
        heard.OnShowSuccess.Add([this](const ShowSuccessArgs& args) { shown.push_back(args.PopupId); });
        for (const char* id : {"first", "second"}) {
            resources.popups[id] = std::make_shared<PreparingPopup>(Popup{.Identifier = id});
        }
    }
};

}  // namespace

TEST_F(SchedulerTest, ShowsOtherPopupsWhileOnePreparesItself) {
    scheduler.ShowPopup("first", "");
    scheduler.ShowPopup("second", "");
    world.RunFor(2);
    EXPECT_THAT(shown, ElementsAre("first"));
    // Goes on closing and retrying, so a popup that was wrongly left in the queue would appear a
    // second time.
    for (int i = 0; i < 3; ++i) {
        view.Touch("popuptool://close");
        world.RunFor(0.1);
        scheduler.RetryPopups();
        world.RunFor(2);
    }
    EXPECT_THAT(shown, ElementsAre("first", "second"));
}

TEST_F(SchedulerTest, ContinuesAfterAPopupThatFailsToPrepareItself) {
    resources.popups["first"]->fails = true;
    scheduler.ShowPopup("first", "");
    world.RunFor(1);
    // The reason given to Fail() ends up in the event. The failed popup must not keep its place,
    // or "second" would never appear.
    EXPECT_EQ(analytics->Count("show-popups-failed", "offer-error"), 1);
    scheduler.ShowPopup("second", "");
    world.RunFor(2);
    EXPECT_THAT(shown, ElementsAre("second"));
}

TEST_F(SchedulerTest, ShowsAPopupOnceHoweverOftenItIsRequested) {
    scheduler.ShowPopup("first", "");
    scheduler.ShowPopup("first", "");
    // The first request for "second" is made while the game refuses, the next while it agrees.
    // Together they still show it once.
    game.allowsPopups = false;
    scheduler.ShowPopup("second", "");
    game.allowsPopups = true;
    scheduler.ShowPopup("second", "");
    for (int i = 0; i < 5; ++i) {
        world.RunFor(2);
        if (view.isVisible) view.Touch("popuptool://close");
        world.RunFor(0.1);
        scheduler.RetryPopups();
    }
    // The order isn't part of this rule, only that each popup appears exactly once.
    EXPECT_THAT(shown, UnorderedElementsAre("first", "second"));
}

TEST_F(SchedulerTest, ShowsNoPopupThatIsHiddenBeforeItAppears) {
    // Called from inside the scheduler's own events, so the popup is hidden in the middle of being
    // loaded or shown.
    const auto hide = [this](auto&) { scheduler.TryHidePopup(); };
    const auto request = [this] {
        scheduler.ShowPopup("first", "");
        world.RunFor(2);
    };
    {
        // The subscription ends with its block. Otherwise it would also hide the popup in the
        // cases that follow.
        const Engine::Subscription loading = heard.OnPopupLoadStarted.Subscribe(hide);
        request();
    }
    {
        const Engine::Subscription ready = heard.OnPopupReadyToShow.Subscribe(hide);
        request();
    }
    view.answers = false;
    request();
    ASSERT_TRUE(view.isLoading);
    scheduler.TryHidePopup();
    // If the page is still loading after the hide, its late answer must not bring the popup back.
    if (view.isLoading) view.Answer();
    world.RunFor(2);
    EXPECT_THAT(shown, ElementsAre());
    EXPECT_FALSE(view.isVisible);

    view.answers = true;
    // Hiding affects only the request at hand. The same popup can be requested again and appears.
    request();
    EXPECT_THAT(shown, ElementsAre("first"));
}

TEST_F(SchedulerTest, AsksTheGameAgainAtEachRetry) {
    const auto takeEvents = [this] {
        std::vector<std::string> names;
        // Takes the events out of the list, so each check sees only what happened since the last
        // one.
        for (const auto& [name, parameters] : std::exchange(analytics->events, {})) {
            // Keeps what follows the last colon: "popupoffers:popups:show-popups-enqueued" becomes
            // "show-popups-enqueued".
            names.push_back(name.substr(name.rfind(':') + 1));
        }
        return names;
    };
    game.allowsPopups = false;
    scheduler.ShowPopup("first", "me");
    EXPECT_THAT(takeEvents(), ElementsAre("show-popups-enqueued", "show-popups-disabled"));
    // Two rounds with the same events show that a refused popup goes back into the queue each time
    // and isn't lost.
    for (int i = 0; i < 2; ++i) {
        scheduler.RetryPopups();
        world.RunFor(1);
        EXPECT_THAT(takeEvents(),
                    ElementsAre("show-popups-dequeued", "show-popups-enqueued", "load-popup-disabled-by-game"));
    }
    game.allowsPopups = true;
    scheduler.RetryPopups();
    world.RunFor(2);
    EXPECT_THAT(shown, ElementsAre("first"));
}

TEST_F(SchedulerTest, QueuesAtMostAHundredPopups) {
    std::vector<std::string> errors;
    heard.OnPopupShowError.Add([&](auto&, auto& error) { errors.push_back(error); });
    // Without the network nothing leaves the queue, so it fills up.
    scheduler.SetNetworkEnabled(false);
    // The ids 0 to 99 fill the hundred places, and 100 is refused because the queue is full.
    for (int i = 0; i < 101; ++i) scheduler.ShowPopup(std::to_string(i), "");
    // Already queued, so it is reported as a duplicate even though the queue is full as well.
    scheduler.ShowPopup("7", "");
    EXPECT_THAT(errors,
                ElementsAre("popup-already-visible-and-max-queue", "popup-already-visible-and-duplicated-id-in-queue"));
}
