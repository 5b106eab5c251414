#pragma once

#include <set>

#include "engine/world/Entity.h"
#include "screens/onboarding/OnboardingStep.h"

namespace Stratolance {

class GameplayInitializer;
class ConsumableCollection;
class MetagameCacheCollection;
class MetagameRequestorCollection;
class ReminderController;
class RemoteConfigCollection;
class SceneWireframe;
class ViewControllerFactory;

/// Leads newcomers through the screens between matches: owns the steps, hands each screen those that its view names,
/// and remembers for good what the player has done. On the application object.
class OnboardingController final : public Engine::Component {
public:
    static constexpr const char* OnboardingVersion = "2.2.0";

    /// Null where there is no application.
    static OnboardingController* Instance();

    /// With the name of a step that reports its end.
    Engine::Event<const std::string&> OnboardingStepCompleted;
    /// The steps are there.
    Engine::Event<> OnOnboardingControllerSetup;

    struct Services {
        SceneWireframe& wireframe;
        ViewControllerFactory& factory;
        RemoteConfigCollection& configs;
        MetagameCacheCollection& caches;
        MetagameRequestorCollection& requestors;
        const Stratolance::ConsumableCollection& consumables;
        Stratolance::GameplayInitializer* gameplayInitializer;
        ReminderController& reminders;
    };
    /// After the login. All of it has to outlive the run.
    void Setup(const Services& services);
    bool IsSetUp() const { return services.has_value(); }

    SceneWireframe& Wireframe() const { return services->wireframe; }
    ViewControllerFactory& ViewFactory() const { return services->factory; }
    const RemoteConfigCollection& ConfigCollection() const { return services->configs; }
    MetagameCacheCollection& Caches() const { return services->caches; }
    MetagameRequestorCollection& Requestors() const { return services->requestors; }
    const Stratolance::ConsumableCollection& ConsumableCollection() const { return services->consumables; }
    Stratolance::GameplayInitializer* GameplayInitializer() const { return services->gameplayInitializer; }
    ReminderController& Reminders() const { return services->reminders; }

    // For every screen that comes and goes
    void PresentSteps(ViewController& vc);
    void DismissSteps(ViewController& vc);
    /// Null when none is called so.
    OnboardingStep* GetOnboardingStep(std::string_view stepName) const;

    /// During the login. Who comes from an older introduction has it behind him; a new account begins it.
    void UpdateOnboardingVersion(bool oldUser);
    /// The next login counts as one with an older version.
    static void ResetOnboardingVersion();

    /// The player has seen enough: all steps count as done.
    void SkipOnboarding();
    /// The same, without giving them a chance to tidy up first.
    void ForceCompleteOnboarding();
    /// Up to the one that ends the introduction.
    void SkipOnboardingUntilCompletedStep();
    void Clear();

    void OnCreate() override;

private:
    void LoadOnboardingSteps();
    template <class Action>
    void ProcessSteps(ViewController& vc, Action action);
    void OnStepCompleted(OnboardingStep& step, bool invokeStepCompleted);
    void EnsureSetup(OnboardingStep& step);
    bool HasCompleted(const OnboardingStep& step) const;

    std::optional<Services> services;
    std::vector<std::unique_ptr<OnboardingStep>> onboardingSteps;
    /// Told of once.
    std::set<std::string> unknownSteps;
    std::string oldOnboardingVersion;
    Engine::Subscription skipping;
};

}  // namespace Stratolance
