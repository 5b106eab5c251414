#pragma once

#include "match/tutorial/TutorialController.h"
#include "screens/match/GameplayViewController.h"

namespace Stratolance {

class FadeScreenViewController;
class IAppDelegate;
class TutorialSkipButtonViewController;
class TutorialSpeedWarningViewController;
namespace Match {
class TutorialEndViewController;
}

/// Screen of the flying tutorial: the HUD of a match with the tutorial's own views above it. At the end the game
/// restarts and opens the hangar.
class TutorialViewController final : public GameplayViewController, public Match::ITutorialViewController {
public:
    using Action = std::function<void()>;

    /// The tutorial's scene must be loaded.
    TutorialViewController(const GameplayServices& services, IAppDelegate& appDelegate);
    ~TutorialViewController() override;

    /// Asks whether to quit the game. The tutorial starts from the beginning next time.
    void Back() override;
    void OnAppFocus(bool focus) override;
    bool IsRestartAllowed() const override { return false; }

    // ITutorialViewController
    Match::GameplayView* TutorialHud() const override { return view.Get(); }
    void CreateDialogPopup(const std::vector<std::string>& messages, Action onDialogClosed) override;
    void SetSkipEnabled(bool enabled) override;
    void FadeIn() override;
    void FadeAnimation(Action callback) override;

private:
    void InternalSetup() override;
    // TutorialController reacts to these events itself.
    void HandlePlayerStartRespawn(const Match::DamageSource&) override {}
    void HandlePlayerRespawned() override {}

    template <class Controller, class... Args>
    Controller& Attach(Args&&... args);
    void SetupGameModeController();
    /// Pauses the tutorial while the player is asked whether to quit, or while the window isn't focused.
    void StandStill();
    void SkipHandler();
    void HandleLeverValueChanged(float value);
    void OnMatchEnded();
    void FinishTutorial();

    IAppDelegate& appDelegate;
    bool asking = false, away = false, pausedBefore = false;
    /// Input actions that work at any time, whichever controls are active.
    struct PermanentActions;
    std::unique_ptr<PermanentActions> permanentActions;
    Engine::Ref<Match::TutorialController> tutorialController;
    FadeScreenViewController* fadeScreenViewController = nullptr;
    Match::TutorialOverlayViewController* tutorialOverlayViewController = nullptr;
    Match::TutorialEndViewController* tutorialEndViewController = nullptr;
    Match::TutorialObjectiveViewController* tutorialObjectiveViewController = nullptr;
    Match::TutorialGyroViewController* tutorialGyroViewController = nullptr;
    TutorialSpeedWarningViewController* tutorialSpeedWarningViewController = nullptr;
    TutorialSkipButtonViewController* tutorialSkipButtonViewController = nullptr;
    Match::ControlOrientationSelectionViewController* controlOrientationSelectionViewController = nullptr;
    Match::ControlTypeSelectionViewController* controlTypeSelectionViewController = nullptr;
    Match::PictureInPictureViewController* pictureInPictureViewController = nullptr;
    Match::TutorialLockMissileViewController* tutorialLockMissileViewController = nullptr;
};

}  // namespace Stratolance
