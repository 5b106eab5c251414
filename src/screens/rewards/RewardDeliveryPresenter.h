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

/// Shows the rewards of a purchase or a claim: first the opening of each lootbox, then a summary. Each screen that
/// delivers rewards has its own presenter, and starts the routines on its view:
///     view->StartRoutine(delivery.ShowItemsDelivered(items));
/// The routines wait until nothing else is open on the screen, and until earlier deliveries were shown.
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
        /// What the last screen lists: summary if the player skipped the lootboxes, otherwise currenciesAndConsumables,
        /// which leaves out what was in the lootboxes.
        Reward summary, currenciesAndConsumables;
        bool speedUpAnimation = true;
        /// True if the delivery contains only lootboxes. Then the last screen is only shown if the player skips them.
        bool onlyBoxes = false;
        /// True if the purchase succeeded but the server's answer doesn't list the items. They arrive with the next
        /// login.
        bool unreadable = false;
    };
    template <class Claim>
    static Delivery DeliveryOf(const Claim& claim);
    Engine::Routine Show(Delivery delivery, Action onFinishCallback);
    Engine::Routine PresentInTurn(std::function<std::unique_ptr<ViewController>()> make);

    ViewController& viewController;
    const ScreenServices& services;
    Engine::Subscription skipAll;
    bool showing = false, skipAllPressed = false;
};

}  // namespace Stratolance
