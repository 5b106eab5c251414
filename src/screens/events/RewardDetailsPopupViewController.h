/*
 * Pairs a popup view with the controller that fills it. The constructor stores the rewards, and
 * Present later hands them to the list in the view.
 */
#pragma once

#include "data/economy/SimpleReward.h"
#include "screens/common/TopBarViewController.h"
#include "screens/offers/GenericOfferItem.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class RewardDetailsPopupView final : public RegularView {
public:
    // Present uses these references without a check, so each one named in Describe has to be set.
    Engine::Ref<Engine::Button> okButton, closeButton, backdrop;
    Engine::Ref<SimpleRewardsListView> rewardsList;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override {
        fields("okButton", okButton)("closeButton", closeButton)("backdrop", backdrop)("rewardsList", rewardsList);
    }
};

/// Shows a list of rewards, one card each, for example everything that an event gives for a position.
class RewardDetailsPopupViewController final : public ViewControllerImplementation<RewardDetailsPopupView>,
                                               ScreenServices {
public:
    // Takes the rewards by value and moves them, so the caller's list needn't outlive the popup.
    RewardDetailsPopupViewController(const ScreenServices& services, std::vector<SimpleReward> rewards)
        : ScreenServices(services), simpleRewards(std::move(rewards)) {}

private:
    void Present() override;

    std::vector<SimpleReward> simpleRewards;
};

}  // namespace Stratolance
