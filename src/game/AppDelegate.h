#pragma once

#include "core/IAppDelegate.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/world/Component.h"
#include "game/GameInitializer.h"
#include "screens/ViewControllerFactory.h"
#include "screens/match/GameplayInitializer.h"
#include "ui/framework/KeyInput.h"

namespace Stratolance {

/// The application object. It stands in the first scene, outlives all others, holds what every run needs
/// (configuration, collections, the screen factory) and owns the GameInitializer, which does the rest.
class AppDelegate final : public Engine::Component, public IAppDelegate {
public:
    /// Begins on other threads with what the player will see first, while the window opens.
    static void MakeStartAhead();

    void RestartGame() override;
    Stratolance::ViewControllerFactory* GetViewControllerFactory() override { return viewControllerFactory.get(); }
    Stratolance::GameplayInitializer* GetGameplayInitializer() override { return gameplayInitializer.get(); }

    /// The present run; null until the first scenes are loaded.
    GameInitializer* Game() { return gameInitializer.get(); }

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override { keyInputHandler.Update(); }
    void OnDestroy() override { gameInitializer.reset(); }

private:
    Engine::Task<> StartGame();
    Engine::Task<> InitializeGameMode();
    /// Whether the player learns to fly before anything else.
    static bool BeginsWithLesson();

    KeyInputHandler keyInputHandler;
    RemoteConfigCollection remoteConfigCollection;
    std::unique_ptr<GameCollections> collections;
    std::unique_ptr<Stratolance::ViewControllerFactory> viewControllerFactory;
    std::unique_ptr<Stratolance::GameplayInitializer> gameplayInitializer;
    std::unique_ptr<GameInitializer> gameInitializer;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
