#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "screens/store/ads/IAdsMediation.h"

namespace Stratolance {

class ViewController;
class ViewControllerFactory;

class AnalyticsEvent;

/// With what all events about videos tell.
AnalyticsEvent MakeVideoEvent(const char* id);

/// A video that shortens a wait. It tells the player itself what went wrong.
class AdPlacement : public IAdsPlacement {
public:
    using Action = std::function<void()>;

    /// onTimeSkipSuccess receives what to do when the server refuses. onVideoClosed comes last in any case.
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

/// A video that brings something, which the screen credits.
class RewardAdPlacement : public IAdsPlacement {
public:
    Engine::Event<> OnSuccess;
    /// With the reason, for logs.
    Engine::Event<const std::string&> OnFail;

    void HandleSuccess() override { OnSuccess(); }
    void HandleFailureBeforeDisplay() override { OnFail(GetName() + " - Failure Before Display Ad"); }
    void HandleFailureAfterDisplay() override { OnFail(GetName() + " - Failure After Display Ad"); }
    void HandleExitedBeforeFinishing() override { OnFail(GetName() + " - Exited Before Finishing Ad"); }

    /// Whenever its offer appears or goes, and why.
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
