/*
 * Shows delivered rewards as a chain of screens: one for each lootbox, then a summary. Each
 * ShowItemsDelivered overload turns its input into a Delivery, which keeps what came outside of
 * boxes in currenciesAndConsumables and adds the contents of boxes to summary. Show waits until no
 * other chain is running, passes each screen to PresentInTurn and calls the callback at the end. A
 * press on skip all sets skipAllPressed, which ends the loop over the boxes and selects the larger
 * set of rewards for the last screen.
 */
#include "screens/rewards/RewardDeliveryPresenter.h"

#include <optional>

#include "data/GameCollections.h"
#include "protocol/social/arms_race.pb.h"
#include "protocol/social/clan_war_info.pb.h"
#include "protocol/social/strato_cup.pb.h"
#include "screens/common/TopBarViewController.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "ui/framework/ScreenHold.h"

namespace Stratolance {

// Works for any message with rewards() and lootbox_reward(). The contents of boxes are merged into
// summary only, so that the last screen doesn't repeat them to a player who has opened every box.
template <class Claim>
RewardDeliveryPresenter::Delivery RewardDeliveryPresenter::DeliveryOf(const Claim& claim) {
    Delivery delivery;
    delivery.summary = delivery.currenciesAndConsumables = Reward::BuildReward(claim.rewards());
    for (auto& box : claim.lootbox_reward()) {
        delivery.lootboxes.push_back({box.quality(), Reward::BuildReward(box.rewards())});
        delivery.summary.MergeReward(delivery.lootboxes.back().reward);
    }
    return delivery;
}

Engine::Routine RewardDeliveryPresenter::ShowItemsDelivered(std::vector<StoreDeliveredItem> itemsDelivered,
                                                            Action onFinishCallback) {
    Delivery delivery;
    // all_of is also true for an empty list, so a delivery without items shows the popup too.
    delivery.unreadable =
        std::ranges::all_of(itemsDelivered, [](auto& item) { return item.IsOfType(StoreDeliveryType::Unknown); });
    for (const StoreDeliveredItem& item : itemsDelivered) {
        using Type = StoreDeliveryType;
        const bool club = item.IsOfType(Type::DivAduzPass) || item.IsOfType(Type::BattlePass);
        const bool goods = item.IsOfType(Type::Currency) || item.IsOfType(Type::Consumable) ||
                           item.IsOfType(Type::PaintJob) || item.IsOfType(Type::PiggyBank);
        const bool box = item.IsOfType(Type::Lootbox);
        if (box) delivery.lootboxes.push_back({item.itemId, item.reward});
        if (box || goods) delivery.summary.MergeReward(item.reward);
        if (club || goods) delivery.currenciesAndConsumables.MergeReward(item.reward);
    }
    // The page would be empty if the player has bought only an aircraft, so show it there.
    if (delivery.lootboxes.empty() && delivery.currenciesAndConsumables.IsEmpty()) {
        // Filling this one set is enough: without lootboxes nothing sets skipAllPressed, so Show
        // doesn't use summary.
        for (auto& item : itemsDelivered) delivery.currenciesAndConsumables.MergeReward(item.reward);
    }
    return Show(std::move(delivery), std::move(onFinishCallback));
}

Engine::Routine RewardDeliveryPresenter::ShowItemsDelivered(const protos::ClaimRewardsResponse& claim,
                                                            Action onFinishCallback, bool speedUpAnimation) {
    // This is a plain function, not a coroutine: it builds the Delivery at once and moves it into
    // the routine of Show, which owns it while the screens are open.
    Delivery delivery = DeliveryOf(claim);
    delivery.speedUpAnimation = speedUpAnimation;
    return Show(std::move(delivery), std::move(onFinishCallback));
}

Engine::Routine RewardDeliveryPresenter::ShowItemsDelivered(const protos::ClaimArmsRaceMilestoneResponse& claim,
                                                            Action onFinishCallback) {
    return Show(DeliveryOf(claim), std::move(onFinishCallback));
}

Engine::Routine RewardDeliveryPresenter::ShowItemsDelivered(const protos::ClanWarRewards& claim,
                                                            Action onFinishCallback) {
    Delivery delivery;
    // Without this flag, a claim with no boxes would lead to an empty summary. With it, Show opens
    // no screen and goes straight to the callback.
    delivery.onlyBoxes = true;
    for (auto& box : claim.lootboxes()) {
        delivery.lootboxes.push_back({box.quality(), Reward::BuildReward(box.rewards())});
        delivery.summary.MergeReward(delivery.lootboxes.back().reward);
    }
    return Show(std::move(delivery), std::move(onFinishCallback));
}

// Calls make only when no other screen is presented, so a screen is created just before it is
// shown. Ends when that screen has been destroyed.
Engine::Routine RewardDeliveryPresenter::PresentInTurn(std::function<std::unique_ptr<ViewController>()> make) {
    co_await Engine::Until{[this] { return !viewController.IsPresentingViewController(); }};
    auto screen = make();
    // Taken before the move below. The reference becomes empty when the screen is destroyed, which
    // is what the last wait checks.
    Engine::Ref<ViewController> shown(screen.get());
    viewController.PresentViewController(std::move(screen));
    co_await Engine::Until{[shown] { return !shown; }};
}

// The lambdas below refer to locals of this routine. They stay valid because the routine awaits
// each PresentInTurn before it goes on.
Engine::Routine RewardDeliveryPresenter::Show(Delivery delivery, Action onFinishCallback) {
    Engine::Until turn{[this] { return !showing; }};
    std::optional<ScreenHold> hold(std::in_place, viewController);  // until the first screen is shown
    co_await turn;
    showing = true;
    skipAllPressed = false;
    const int total = int(delivery.lootboxes.size());
    for (int i = 0; i < total && !skipAllPressed; ++i) {
        std::function<std::unique_ptr<ViewController>()> open = [this, &delivery, &hold, i, total] {
            // Both lambdas release the hold, since either may create the first screen. Further
            // resets do nothing, and if no screen is shown, the hold ends with the routine.
            hold.reset();
            const Delivery::Box& box = delivery.lootboxes[size_t(i)];
            auto screen = services.factory.CreateLootboxOpeningViewController(
                {.lootbox = services.collections.lootboxes.GetById(box.id),
                 .displaySkipToSummary = true,
                 .displaySkipAll = total > 1,
                 .currentLootboxIndex = i,
                 .totalLootboxAmount = total,
                 .speedUpAnimation = delivery.speedUpAnimation});
            screen->SetupWithRewards(box.reward);
            // skipAll keeps the subscription for the current box; the next box replaces it.
            skipAll = screen->SkipAllPressed.Subscribe([this] { skipAllPressed = true; });
            return screen;
        };
        co_await PresentInTurn(std::move(open));
    }
    std::function<std::unique_ptr<ViewController>()> sum = [this, &delivery,
                                                            &hold]() -> std::unique_ptr<ViewController> {
        hold.reset();
        if (delivery.unreadable) {
            return services.factory.CreatePurchaseResultPopup(
                Dravo::LocalizationManager::GetLocalizedString("purchaseArrivesLater"));
        }
        auto screen = services.factory.CreateRewardsSummaryViewController(delivery.speedUpAnimation);
        // With two boxes and some coins, skipping shows the coins and the contents of both boxes;
        // otherwise only the coins are left to show.
        screen->SetRewards(skipAllPressed ? delivery.summary : delivery.currenciesAndConsumables);
        return screen;
    };
    // If the player has seen the contents of all lootboxes and got nothing else, the last screen would be empty.
    const bool hasSeenAll = delivery.onlyBoxes || (total > 0 && delivery.currenciesAndConsumables.IsEmpty());
    // An unreadable delivery has no boxes, so total is 0 and its popup does get here.
    if (skipAllPressed || !hasSeenAll) co_await PresentInTurn(std::move(sum));
    // Cleared before the callback, so that a delivery started from there doesn't wait for this
    // one.
    showing = false;
    if (onFinishCallback) onFinishCallback();
}

}  // namespace Stratolance
