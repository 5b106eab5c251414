/*
 * Starts the whole PopupOffers object against the local service, as a game would, and checks what
 * a player sees and what is reported. The tests cover a restart within the same process, the error
 * codes for popups that can't be shown, and the language sent to the service. World, service and
 * analytics belong to the fixture and outlive each PopupOffers, so their records span restarts.
 */
#include "platform/services/popups/PopupOffers.h"

#include <gmock/gmock.h>

#include "engine/base/Uuid.h"
#include "libs/localization/LocalizationManager.h"
#include "platform/services/popups/PopupServices.h"

using namespace Harrowen::Platform;

namespace {

struct PopupOffersTest : testing::Test, PopupServices {
    // Has to be declared before firstPlayer and identification, which both use it while they are
    // initialized.
    const std::filesystem::path folder = world.Options().data / "p";
    /// The player for whom the game was installed. Another one plays now.
    const std::string firstPlayer = PlatformIdentification({}, folder, PlatformPlayer(folder)).Player().AccountId();
    PlatformIdentification identification{{}, folder, PlatformPlayer(folder, Engine::NewUuid())};
    PlatformApplicationEvents application{logger};
    PlatformDeviceInfo device{application};
    // Points into the page that PopupOffers owns. It is valid only until that object is destroyed,
    // and Start() sets it anew.
    FakeView* view = nullptr;

    std::unique_ptr<PopupOffers> Start() {
        auto page = std::make_unique<FakeView>();
        view = page.get();
        auto popupOffers = std::make_unique<PopupOffers>(
            PopupOffers::Services{identification, device, network, logger, PlatformThreading(), analytics,
                                  std::move(page), nullptr},
            LiveOpsOptions{.GameId = 42}, PopupOffersOptions{.PopupGameHandler = std::make_shared<FakeGame>()});
        popupOffers->FinishInitialization();
        popupOffers->Tool().UpdatePopupList({"news"});
        return popupOffers;
    }
};

}  // namespace

TEST_F(PopupOffersTest, ShowsPopupsAgainAfterTheGameRestartedItself) {
    AddPopup("news")["category"] = "CATEGORY_ANNOUNCEMENTS";
    std::unique_ptr<PopupOffers> popupOffers = Start();

    // The first object goes away before the world runs again, so its downloads can't finish. That
    // is why only one popup-success is counted below.
    popupOffers.reset();
    popupOffers = Start();
    Support::RunUntil(world, [&] { return popupOffers->Tool().IsPopupDownloaded("news"); });
    EXPECT_EQ(analytics->Count("popup-success"), 1);
    // An empty id is treated like an unknown one. Success is an empty optional, not a code.
    for (const char* id : {"", "unknown"}) {
        const auto shown = popupOffers->TryShowingPopupById(id);
        EXPECT_EQ(Support::Await(world, shown)->ErrorCode, 404) << id;
    }
    const auto shown = popupOffers->TryShowingPopupById("news");
    EXPECT_EQ(Support::Await(world, shown), std::nullopt);
    EXPECT_TRUE(view->isVisible);
    EXPECT_EQ(analytics->Count("impression-requested"), 1);
    // The impression names the player of the installation, not the one who plays now.
    EXPECT_THAT(analytics->Last("impression-requested", "impression"), testing::Pointee(firstPlayer));
    EXPECT_THAT(analytics->Last("impression-requested", "popup_category"),
                testing::Pointee(std::string("CATEGORY_ANNOUNCEMENTS")));
    const auto again = popupOffers->TryShowingPopupById("news");
    EXPECT_EQ(Support::Await(world, again), std::nullopt) << "the popup is already visible";
    // Destroys the object while its popup is visible, then lets remaining work run. A callback
    // that still used the destroyed object would show up here.
    popupOffers.reset();
    world.RunFor(5);
}

TEST_F(PopupOffersTest, UsesThePlayersLanguage) {
    // The language has to be selected before Start(), because the popup list is requested from
    // then on.
    Engine::Entity::Create("Texts").Add<Dravo::LocalizationManager>().SetSelectedLanguage("pt-BR");
    AddPopup("news");
    const std::unique_ptr<PopupOffers> popupOffers = Start();
    Support::RunUntil(world, [&] { return popupOffers->Tool().IsPopupDownloaded("news"); });
    // Pictures are requested from the same service, so the call is searched by its path. The
    // region is cut off: "pt-BR" is sent as "pt".
    const auto asked = std::ranges::find(calls, "/api/v1/games/42/popups", &Engine::HttpCall::path);
    ASSERT_NE(asked, calls.end());
    EXPECT_EQ(asked->Query("language"), "pt");
}
