#include "screens/store/ads/AdPlacements.h"

#include "analytics/AnalyticsEvent.h"
#include "screens/ViewControllerFactory.h"

namespace Stratolance {

AdPlacement::AdPlacement(ViewControllerFactory& viewControllerFactory, ViewController& viewController,
                         std::string placementName, std::function<void(Action)> onTimeSkipSuccess, Action onVideoClosed)
    : viewControllerFactory(viewControllerFactory),
      viewController(viewController),
      placementName(std::move(placementName)),
      onTimeSkipSuccess(std::move(onTimeSkipSuccess)),
      onVideoClosed(std::move(onVideoClosed)) {}

void AdPlacement::HandleSuccess() {
    onTimeSkipSuccess([this] { HandleFailureAfterDisplay(); });
    onVideoClosed();
}

void AdPlacement::HandleFailure(const char* errorId) {
    viewController.PresentViewController(viewControllerFactory.CreateAdPlaybackErrorPopup(errorId));
    onVideoClosed();
}

void RewardAdPlacement::SendPresentationAnalytics(bool displayedAdOpportunity, const std::string&) const {
    if (!displayedAdOpportunity) return;
    AnalyticsEvent("ads:view-opportunity")("type", "rewardedVideo")("placement", GetName()).Send();
}

}  // namespace Stratolance
