#pragma once

namespace Stratolance {

class GameplayInitializer;
class ViewControllerFactory;

/// The parts of the application object that lower layers of the game may use.
class IAppDelegate {
public:
    virtual ~IAppDelegate() = default;

    /// Ends the current run in a later frame, destroys everything in it and starts the game from the beginning.
    virtual void RestartGame() = 0;
    virtual ViewControllerFactory* GetViewControllerFactory() = 0;
    virtual GameplayInitializer* GetGameplayInitializer() = 0;
};

/// Used if no application exists, for example in tests.
class NullAppDelegate : public IAppDelegate {
public:
    void RestartGame() override {}
    ViewControllerFactory* GetViewControllerFactory() override { return nullptr; }
    GameplayInitializer* GetGameplayInitializer() override { return nullptr; }
};

}  // namespace Stratolance
