/*
 * Turns the outcome of a video ad into callbacks, an error popup or analytics. A watched video
 * starts the time skip, and every failure of an AdPlacement ends in the same popup, told apart by
 * its error id.
 */
#include "screens/store/ads/AdPlacements.h"

#include "analytics/AnalyticsEvent.h"
#include "screens/ViewControllerFactory.h"
#include "screens/store/ads/VideoAdsMediation.h"

namespace Stratolance {

AnalyticsEvent MakeVideoEvent(const char* id) {
    AnalyticsEvent event(id);
    event("type", "rewardedVideo");
    event("sdkVersion", Engine::Device::Current().Get<std::string>(VideoAdsSettings::Data().deviceClass, "getVersion"));
    return event;
}

AdPlacement::AdPlacement(ViewControllerFactory& viewControllerFactory, ViewController& viewController,
                         std::string placementName, std::function<void(Action)> onTimeSkipSuccess, Action onVideoClosed)
    : viewControllerFactory(viewControllerFactory),
      viewController(viewController),
      placementName(std::move(placementName)),
      onTimeSkipSuccess(std::move(onTimeSkipSuccess)),
      onVideoClosed(std::move(onVideoClosed)) {}

// The callback captures this placement, so the placement must live until the server has answered.
// onVideoClosed doesn't wait for that answer.
void AdPlacement::HandleSuccess() {
    onTimeSkipSuccess([this] { HandleFailureAfterDisplay(); });
    onVideoClosed();
}

void AdPlacement::HandleFailure(const char* errorId) {
    viewController.PresentViewController(viewControllerFactory.CreateAdPlaybackErrorPopup(errorId));
    onVideoClosed();
}

void RewardAdPlacement::SendPresentationAnalytics(bool displayedAdOpportunity, const std::string&) const {
    // Reports only offers that appear; calls for a hidden one send nothing.
    if (!displayedAdOpportunity) return;
    MakeVideoEvent("ads:view-opportunity")("placement", GetName()).Send();
}

}  // namespace Stratolance
