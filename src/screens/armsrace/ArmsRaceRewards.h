#pragma once

#include "screens/armsrace/ArmsRaceUtils.h"
#include "screens/rewards/RewardDeliveryPresenter.h"

namespace Stratolance {

/// Claims the rewards of milestones and shows them on top of a screen, which owns this object.
class ArmsRaceRewards {
public:
    /// Keeps references to both arguments, which must outlive this object.
    ArmsRaceRewards(ViewController& screen, const ScreenServices& services)
        : screen(screen), services(services), deliveryPresenter(screen, services) {}

    /// Claims the milestone's rewards, or shows what they are if it can't be claimed now. isOuter is true for a
    /// milestone of the whole race, false for one of its running event.
    void ClaimOrShow(const ArmsRaceMilestone& milestone, bool isOuter);
    void Claim(int64_t milestoneScore, bool isOuter);
    /// Shows the rewards in a popup. Does nothing if there are none.
    void Show(const std::vector<ArmsRaceReward>& rewards);

private:
    ViewController& screen;
    const ScreenServices& services;
    RewardDeliveryPresenter deliveryPresenter;
    /// True while the server processes a claim. It would reject a second claim.
    bool claiming = false;
};

}  // namespace Stratolance
