#include "platform/services/popups/PopupOffers.h"

#include <gmock/gmock.h>

#include "platform/services/popups/PopupServices.h"

using namespace Harrowen::Platform;

namespace {

struct PopupOffersTest : testing::Test, PopupServices {
    PlatformIdentification identification{{}, world.Options().data / "p", PlatformPlayer(world.Options().data / "p")};
    PlatformApplicationEvents application{logger};
    PlatformDeviceInfo device{application};
    FakeView* view = nullptr;

    std::unique_ptr<PopupOffers> Start() {
        auto page = std::make_unique<FakeView>();
        view = page.get();
        auto popupOffers = std::make_unique<PopupOffers>(
            PopupOffers::Services{identification, device, network, logger, PlatformThreading(), analytics,
                                  std::move(page), nullptr},
            LiveOpsOptions{.GameId = 42}, PopupOffersOptions{.PopupGameHandler = std::make_shared<FakeGame>()});
        popupOffers->Tool().UpdatePopupList({"news"});
        return popupOffers;
    }
};

}  // namespace

TEST_F(PopupOffersTest, ShowsPopupsAgainAfterARestartFromInside) {
    AddPopup("news");
    std::unique_ptr<PopupOffers> popupOffers = Start();
    EXPECT_EQ(popupOffers->TryShowingPopupById("")->ErrorCode, 404);
    EXPECT_EQ(popupOffers->TryShowingPopupById("news")->ErrorCode, 404);  // it isn't there yet

    popupOffers.reset();
    popupOffers = Start();
    Support::RunUntil(world, [&] { return popupOffers->Tool().IsPopupDownloaded("news"); });
    EXPECT_EQ(analytics->Count("popup-success"), 1);
    EXPECT_EQ(popupOffers->TryShowingPopupById("news"), std::nullopt);
    world.RunFor(5);
    EXPECT_TRUE(view->isVisible);
    popupOffers.reset();
    world.RunFor(5);
}
