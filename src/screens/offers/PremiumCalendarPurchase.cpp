#include "screens/offers/PremiumCalendarPurchase.h"

#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/TopBarViewController.h"
#include "screens/rewards/RewardDeliveryPresenter.h"
#include "screens/store/DailyLoginRewardViewController.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

/// Fetches the premium calendar that was just bought and opens it in place of the current root screen. If the server
/// doesn't send it in time, runs the other action. The player owns the calendar in any case.
static Engine::Task<> PresentBoughtCalendar(ViewController& screen, const ScreenServices& given,
                                            std::function<void()> otherwise) {
    const ScreenHold hold(screen);
    ScreenServices services = given;  // copied, because the given screen may be gone at the end
    // While another request is on its way, ours is dropped. That one may have begun before the purchase, so try again
    // until one of ours is answered.
    constexpr int Attempts = 40;
    const auto fetched = std::make_shared<bool>(false);
    for (int i = 0; i < Attempts && !*fetched; ++i) {
        services.requestors->dailyLoginReward->GetActiveTracks([fetched] { *fetched = true; });
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(0.25));
    }
    const auto tracks = services.caches.dailyLoginRewards->GetPremiumTracks();
    if (!*fetched || tracks.empty()) {
        if (otherwise) otherwise();
        co_return;
    }
    auto calendar = services.factory.CreateDailyLoginRewardViewController();
    calendar->SetTrack(tracks[0]);
    services.wireframe.PresentViewController(std::move(calendar));
}

void ShowDeliveries(ViewController& screen, const ScreenServices& services, RewardDeliveryPresenter& delivery,
                    std::vector<StoreDeliveredItem> items, std::function<void()> whenShown) {
    const auto isCalendar = [](const StoreDeliveredItem& item) {
        return item.IsOfType(StoreDeliveryType::PremiumCalendar);
    };
    const bool hasCalendar = std::erase_if(items, isCalendar) > 0;
    if (hasCalendar) {
        whenShown = [&screen, &services, otherwise = std::move(whenShown)] {
            PresentBoughtCalendar(screen, services, otherwise);
        };
        if (items.empty()) return whenShown();
    }
    screen.View()->StartRoutine(delivery.ShowItemsDelivered(std::move(items), std::move(whenShown)));
}

void ShowLateDeliveries(ViewController& screen, const ScreenServices& services, RewardDeliveryPresenter& delivery) {
    screen.View()->StartRoutine(screen.WaitUntilNoViewIsPresented([&screen, &services, &delivery] {
        MetagamePlayerCache& player = *services.caches.player;
        std::vector<StoreDeliveredItem> items = player.DeliveredItems();
        player.ClearDeliveredItems();
        if (!items.empty()) ShowDeliveries(screen, services, delivery, std::move(items));
    }));
}

}  // namespace Stratolance
