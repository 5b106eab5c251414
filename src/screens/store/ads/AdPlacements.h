#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "screens/store/ads/IAdsMediation.h"

namespace Stratolance {

class ViewController;
class ViewControllerFactory;

class AnalyticsEvent;

/// Creates an analytics event with the parameters that all events about videos have.
AnalyticsEvent MakeVideoEvent(const char* id);

/// Video that shortens a wait. If it fails, shows the player an error.
class AdPlacement : public IAdsPlacement {
public:
    using Action = std::function<void()>;

    /// onTimeSkipSuccess is called when the player has watched the video. It receives a callback to run if the server
    /// refuses the time skip. onVideoClosed is called after the video, whether it succeeded or failed, and again after
    /// a refusal.
    AdPlacement(ViewControllerFactory& viewControllerFactory, ViewController& viewController, std::string placementName,
                std::function<void(Action onFailure)> onTimeSkipSuccess, Action onVideoClosed);

    std::string GetName() const override { return placementName; }
    void HandleSuccess() override;
    void HandleFailureBeforeDisplay() override { HandleFailure("failed_before_display"); }
    void HandleFailureAfterDisplay() override { HandleFailure("failed_after_display"); }
    void HandleExitedBeforeFinishing() override { HandleFailure("exited_before_finishing"); }

private:
    void HandleFailure(const char* errorId);

    ViewControllerFactory& viewControllerFactory;
    ViewController& viewController;
    std::string placementName;
    std::function<void(Action)> onTimeSkipSuccess;
    Action onVideoClosed;
};

/// Video with a reward. The screen credits the reward when OnSuccess is raised.
class RewardAdPlacement : public IAdsPlacement {
public:
    Engine::Event<> OnSuccess;
    /// Raised with a description of the failure for the log.
    Engine::Event<const std::string&> OnFail;

    void HandleSuccess() override { OnSuccess(); }
    void HandleFailureBeforeDisplay() override { OnFail(GetName() + " - Failure Before Display Ad"); }
    void HandleFailureAfterDisplay() override { OnFail(GetName() + " - Failure After Display Ad"); }
    void HandleExitedBeforeFinishing() override { OnFail(GetName() + " - Exited Before Finishing Ad"); }

    /// Sends an analytics event if the player is now offered the video. Call it whenever the offer appears or
    /// disappears.
    void SendPresentationAnalytics(bool displayedAdOpportunity, const std::string& reasonToHide) const;
};

class EnergyRefillAdPlacement final : public RewardAdPlacement {
public:
    std::string GetName() const override { return "EnergyRefill"; }
};

class HardCurrencyAdPlacement final : public RewardAdPlacement {
public:
    std::string GetName() const override { return "HardCurrency"; }
};

}  // namespace Stratolance
