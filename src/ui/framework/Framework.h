#pragma once

#include <string>

#include "engine/world/World.h"

namespace Stratolance {

class View;
class ViewController;

/// What all screens of a world have in common: the scene that new views are placed in, and news of every screen for
/// those who follow the player through them. Handlers run in order of subscription.
class Framework {
public:
    explicit Framework(Engine::World& world) : world(world) {}
    static Framework& Current();

    /// Until one is set, and when it is gone, the scene that is active when this is first asked.
    Engine::Scene& RootScene();
    void SetRootScene(Engine::Scene& scene) { rootScene = &scene; }

    /// A screen, popup or tab will be switched on: the onboarding prepares the steps that its view names.
    Engine::Event<ViewController&> OnPresenting;
    /// The name of the view's class, for every screen and popup but not for tabs: analytics counts them.
    Engine::Event<const std::string&> OnScreenDisplayed;
    /// Everything about its presentation is done: reminders may show their popups on it.
    Engine::Event<ViewController&> OnPresented;
    /// Its view has been switched off.
    Engine::Event<ViewController&> OnDismissing;

    /// A view has become fully visible, or was hidden: cameras below it can rest.
    Engine::Event<View&> OnViewShown, OnViewHidden;
    /// Around the time that a loading screen is shown.
    Engine::Event<> OnLoadingBegun, OnLoadingEnded;

private:
    Engine::World& world;
    Engine::Scene* rootScene = nullptr;
};

}  // namespace Stratolance
