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

/// The screen of the flying lesson: the display of a match, and over it what teaches. At the end the game starts anew,
/// this time into the hangar.
class TutorialViewController final : public GameplayViewController, public Match::ITutorialViewController {
public:
    using Action = std::function<void()>;

    /// For the lesson whose scene is there.
    TutorialViewController(const GameplayServices& services, IAppDelegate& appDelegate);
    ~TutorialViewController() override;

    /// Asks whether to leave the game. The lesson begins anew next time.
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
    // The lesson itself knows what to do.
    void HandlePlayerStartRespawn(const Match::DamageSource&) override {}
    void HandlePlayerRespawned() override {}

    template <class Controller, class... Args>
    Controller& Attach(Args&&... args);
    void SetupGameModeController();
    /// Nothing goes on while the player is asked whether to leave, or works in another window.
    void StandStill();
    void SkipHandler();
    void HandleLeverValueChanged(float value);
    void OnMatchEnded();
    void FinishTutorial();

    IAppDelegate& appDelegate;
    bool asking = false, away = false, pausedBefore = false;
    /// The buttons that work at any time, whatever else the player's controls do just now.
    struct AlwaysThere;
    std::unique_ptr<AlwaysThere> alwaysThere;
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
