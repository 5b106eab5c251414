/*
 * Turns a click on a milestone into a claim request to the server or a popup that lists the
 * rewards. A claim first checks the race cache, then sends the ids of the race and event with the
 * milestone's score, and the reply starts the delivery presentation on the screen's view. A flag
 * lets only one request run at a time. Replies test whether the screen still exists before they
 * touch this object.
 */
#include "screens/armsrace/ArmsRaceRewards.h"

#include "data/economy/Reward.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/social/arms_race.pb.h"
#include "screens/common/TopBarViewController.h"
#include "screens/events/RewardDetailsPopupViewController.h"
#include "ui/framework/ScreenHold.h"
#include "ui/framework/popups/GenericPopupViewController.h"

namespace Stratolance {

using Dravo::LocalizationManager;

void ArmsRaceRewards::ClaimOrShow(const ArmsRaceMilestone& milestone, bool isOuter) {
    milestone.CanBeClaimed() ? Claim(milestone.targetScore, isOuter) : Show(milestone.rewards);
}

void ArmsRaceRewards::Claim(int64_t milestoneScore, bool isOuter) {
    const MetagameArmsRaceCache& race = *services.caches.armsRace;
    const InnerEventInfo* inner = race.GetActiveInnerEventInfo();
    if (race.IsOuterEventInvalidated() || (!inner && !isOuter)) {
        // The server has closed this race and sends unclaimed rewards to the player's inbox.
        auto notice = services.factory.CreateGenericPopupViewController();
        notice->SetupNoButton({LocalizationManager::GetLocalizedString("arms_race_title"),
                               LocalizationManager::GetLocalizedString("armsRaceOver")},
                              [] {});
        return screen.PresentViewController(std::move(notice));
    }
    const OuterEventInfo* outer = race.CurrentOuterEventInfo();
    // The null check comes first so that claiming stays false when no request is sent, as no reply
    // would then reset it.
    if (!outer || std::exchange(claiming, true)) return;
    // inner is read only for an event's milestone, and the check above has ruled out null for that
    // case.
    const std::string outerId = outer->outerEventUniqueId, innerId = isOuter ? "" : inner->innerEventUniqueId;
    const Engine::Ref<ViewController> alive(&screen);
    auto claimed = [=, this, hold = ScreenHold(screen)](const protos::ClaimArmsRaceMilestoneResponse& reply) {
        // The reply can arrive after the screen is gone, and this object with it, so alive is
        // tested before any member is used.
        if (!alive || !screen.View()) return;
        claiming = false;
        screen.View()->StartRoutine(deliveryPresenter.ShowItemsDelivered(reply));
    };
    services.requestors->armsRace->ClaimMilestone(outerId, innerId, milestoneScore, claimed,
                                                  [=, this](const MetagameError&) {
                                                      // A failed claim only resets the flag, which lets
                                                      // the player try again.
                                                      if (alive) claiming = false;
                                                  });
}

void ArmsRaceRewards::Show(const std::vector<ArmsRaceReward>& rewards) {
    if (rewards.empty()) return;
    screen.PresentViewController(
        services.factory.CreateRewardDetailsPopupViewController(ArmsRaceUtils::ToSimpleRewards(rewards)));
}

}  // namespace Stratolance
