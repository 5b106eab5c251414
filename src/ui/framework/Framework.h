#pragma once

#include <string>

#include "engine/world/World.h"

namespace Stratolance {

class View;
class ViewController;

/// State and events shared by all screens of an Engine::World: the scene in which new views are created, and
/// notifications about every screen, for example for analytics and onboarding.
class Framework {
public:
    explicit Framework(Engine::World& world) : world(world) {}
    static Framework& Current();

    /// Returns the scene in which new views are created. If none was set, or it has been unloaded, this becomes the
    /// scene that is active now.
    Engine::Scene& RootScene();
    void SetRootScene(Engine::Scene& scene) { rootScene = &scene; }

    /// Raised before a screen, popup or tab is switched on. The onboarding then prepares the steps in
    /// View::OnboardingSteps.
    Engine::Event<ViewController&> OnPresenting;
    /// Raised with the view's class name whenever a screen or popup is shown, but not for tabs. Used by analytics.
    Engine::Event<const std::string&> OnScreenDisplayed;
    /// Raised when a screen, popup or tab is completely presented. Reminders may then show popups on it.
    Engine::Event<ViewController&> OnPresented;
    /// Raised after the view of a screen, popup or tab was switched off.
    Engine::Event<ViewController&> OnDismissing;

    /// Raised when a view is fully visible, and when it is hidden. Lets the cameras below it pause.
    Engine::Event<View&> OnViewShown, OnViewHidden;
    /// Raised before the loading screen appears, and after it is gone.
    Engine::Event<> OnLoadingBegun, OnLoadingEnded;

private:
    Engine::World& world;
    Engine::Scene* rootScene = nullptr;
};

}  // namespace Stratolance
