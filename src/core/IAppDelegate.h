#pragma once

namespace Stratolance {

class GameplayInitializer;
class ViewControllerFactory;

/// The application as the rest of the game knows it.
class IAppDelegate {
public:
    virtual ~IAppDelegate() = default;

    /// Ends this run with everything in it, in a later frame, and begins the next one from the start.
    virtual void RestartGame() = 0;
    virtual ViewControllerFactory* GetViewControllerFactory() = 0;
    virtual GameplayInitializer* GetGameplayInitializer() = 0;
};

/// Where there is no application.
class NullAppDelegate : public IAppDelegate {
public:
    void RestartGame() override {}
    ViewControllerFactory* GetViewControllerFactory() override { return nullptr; }
    GameplayInitializer* GetGameplayInitializer() override { return nullptr; }
};

}  // namespace Stratolance
