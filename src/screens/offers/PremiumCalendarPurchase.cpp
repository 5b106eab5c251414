#include "screens/offers/PremiumCalendarPurchase.h"

#include "data/economy/StoreItemMetadata.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/TopBarViewController.h"
#include "screens/rewards/RewardDeliveryPresenter.h"
#include "screens/store/DailyLoginRewardViewController.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {

bool HoldsPremiumCalendar(const Harrowen::Store::Models::Product& product) {
    return std::ranges::any_of(product.content.items, [](auto& item) {
        const auto facts = StoreItemMetadata::Read(item.metadata);
        return facts && facts->rewardKey == "premiumCalendar";
    });
}

Engine::Task<bool> PresentBoughtCalendar(ViewController& screen, const ScreenServices& given) {
    const Engine::Ref<ViewController> asker(&screen);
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
    if (!*fetched || tracks.empty() || !asker || asker->Dismissed()) co_return false;
    auto calendar = services.factory.CreateDailyLoginRewardViewController();
    calendar->SetTrack(tracks[0]);
    services.wireframe.PresentViewController(std::move(calendar));
    co_return true;
}

void ShowLateDeliveries(ViewController& screen, const ScreenServices& services, RewardDeliveryPresenter& delivery) {
    screen.View()->StartRoutine(screen.WaitUntilNoViewIsPresented([&screen, &services, &delivery] {
        MetagamePlayerCache& player = *services.caches.player;
        std::vector<StoreDeliveredItem> items = player.DeliveredItems();
        player.ClearDeliveredItems();
        const auto isCalendar = [](const StoreDeliveredItem& item) {
            return item.IsOfType(StoreDeliveryType::PremiumCalendar);
        };
        const bool hasCalendar = std::erase_if(items, isCalendar) > 0;
        const auto open = [&screen, &services, hasCalendar] {
            if (hasCalendar) PresentBoughtCalendar(screen, services);
        };
        if (items.empty()) return open();
        screen.View()->StartRoutine(delivery.ShowItemsDelivered(std::move(items), open));
    }));
}

}  // namespace Stratolance
