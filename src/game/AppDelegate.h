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

/// The application object. Part of the first scene and kept when other scenes are loaded. Holds what every run of the
/// game needs (configuration, item collections, view controller factory) and owns the GameInitializer, which does
/// everything else.
class AppDelegate final : public Engine::Component, public IAppDelegate {
public:
    /// Starts to generate the landscape of the flying lesson on other threads if the player is new. Otherwise does
    /// nothing. Called while the window opens.
    static void MakeStartAhead();

    void RestartGame() override;
    Stratolance::ViewControllerFactory* GetViewControllerFactory() override { return viewControllerFactory.get(); }
    Stratolance::GameplayInitializer* GetGameplayInitializer() override { return gameplayInitializer.get(); }

    /// Returns the current run of the game. Null until the first scenes are loaded.
    GameInitializer* Game() { return gameInitializer.get(); }

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override { keyInputHandler.Update(); }
    void OnDestroy() override { gameInitializer.reset(); }

private:
    Engine::Task<> StartGame();
    Engine::Task<> InitializeGameMode();
    /// Returns whether the game begins with the tutorial, because the player is new.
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
