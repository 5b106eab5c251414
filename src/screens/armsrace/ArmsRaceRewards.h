#pragma once

#include "screens/armsrace/ArmsRaceUtils.h"
#include "screens/rewards/RewardDeliveryPresenter.h"

namespace Stratolance {

/// Hands out what milestones bring, on the screen that owns it.
class ArmsRaceRewards {
public:
    /// The services must outlive it.
    ArmsRaceRewards(ViewController& screen, const ScreenServices& services)
        : screen(screen), services(services), deliveryPresenter(screen, services) {}

    /// A milestone of the race, or of its running event. One that can't be claimed shows what it brings.
    void ClaimOrShow(const ArmsRaceMilestone& milestone, bool isOuter);
    void Claim(int64_t milestoneScore, bool isOuter);
    /// Nothing happens without any.
    void Show(const std::vector<ArmsRaceReward>& rewards);

private:
    ViewController& screen;
    const ScreenServices& services;
    RewardDeliveryPresenter deliveryPresenter;
    /// The server hasn't answered yet. It would refuse a second claim.
    bool claiming = false;
};

}  // namespace Stratolance
