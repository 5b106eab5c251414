#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "data/economy/StoreItems.h"
#include "engine/base/Event.h"
#include "engine/world/Routine.h"

namespace protos {
class ClaimArmsRaceMilestoneResponse;
class ClaimRewardsResponse;
class ClanWarRewards;
}  // namespace protos

namespace Stratolance {

class ViewController;
struct ScreenServices;

/// Shows what a purchase or a claim brought: the opening of each box, then all that was received. Each screen that
/// delivers rewards has one. The routines are for the screen's own view:
///     view->StartRoutine(delivery.ShowItemsDelivered(items));
/// They wait until nothing else stands on the screen, and one delivery waits for the one before it.
class RewardDeliveryPresenter {
public:
    using Action = std::function<void()>;

    /// The services must outlive the presenter.
    RewardDeliveryPresenter(ViewController& viewController, const ScreenServices& services)
        : viewController(viewController), services(services) {}

    Engine::Routine ShowItemsDelivered(std::vector<StoreDeliveredItem> itemsDelivered, Action onFinishCallback = {});
    Engine::Routine ShowItemsDelivered(const protos::ClaimRewardsResponse& claim, Action onFinishCallback = {},
                                       bool speedUpAnimation = true);
    Engine::Routine ShowItemsDelivered(const protos::ClaimArmsRaceMilestoneResponse& claim,
                                       Action onFinishCallback = {});
    Engine::Routine ShowItemsDelivered(const protos::ClanWarRewards& claim, Action onFinishCallback = {});

private:
    struct Delivery {
        struct Box {
            std::string id;
            Reward reward;
        };
        std::vector<Box> lootboxes;
        /// Shown at the end: everything if the player skipped the boxes, else what he hasn't seen yet.
        Reward summary, currenciesAndConsumables;
        bool fromStore = false, speedUpAnimation = true;
        /// The summary is only for those who skip the boxes.
        bool onlyBoxes = false;
        /// Paid, but what it brought comes with the next login.
        bool unreadable = false;
    };
    template <class Claim>
    static Delivery DeliveryOf(const Claim& claim);
    Engine::Routine Show(Delivery delivery, Action onFinishCallback);
    Engine::Routine PresentWhenFree(std::function<std::unique_ptr<ViewController>()> make);

    ViewController& viewController;
    const ScreenServices& services;
    Engine::Subscription skipAll;
    bool showing = false, skipAllPressed = false;
};

}  // namespace Stratolance
