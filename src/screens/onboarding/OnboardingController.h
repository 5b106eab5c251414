#pragma once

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

/// Guides new players through the screens between matches. Owns the onboarding steps and saves which ones the player
/// has completed. When a screen opens, prepares the steps that its view lists in OnboardingSteps. A component of the
/// application object.
class OnboardingController final : public Engine::Component {
public:
    static constexpr const char* OnboardingVersion = "2.2.0";

    /// Null if no application is running.
    static OnboardingController* Instance();

    /// Raised with the name of a step when it is completed.
    Engine::Event<const std::string&> OnboardingStepCompleted;
    /// Raised at the end of Setup, when the steps exist.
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
    /// Creates the steps. Call it after the login, with services that exist until the game restarts.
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

    // Called for every screen that is presented or dismissed
    void PresentSteps(ViewController& vc);
    void DismissSteps(ViewController& vc);
    /// Null if there is no step with that name.
    OnboardingStep* GetOnboardingStep(std::string_view stepName) const;

    /// Call it during the login. oldUser is true if the account existed before. Such players skip all steps, unless
    /// this device has already stored the current OnboardingVersion.
    void UpdateOnboardingVersion(bool oldUser);
    /// Forgets the stored version. A player whose account already exists then skips all steps after the next login.
    static void ResetOnboardingVersion();

    /// Lets all unfinished steps undo what they have changed, then marks them as completed.
    void SkipOnboarding();
    /// Marks all steps as completed without calling their Skip first.
    void ForceCompleteOnboarding();
    /// Skips the steps up to MetagameOnboardingCompletedStep, which ends the onboarding between matches.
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
    std::string oldOnboardingVersion;
    Engine::Subscription skipping;
};

}  // namespace Stratolance
