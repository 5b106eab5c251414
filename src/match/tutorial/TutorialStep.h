#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/world/Entity.h"
#include "match/hud/display/GameplayView.h"
#include "match/tutorial/views/TutorialOverlayView.h"

namespace Stratolance::Match {

class ControlOrientationSelectionViewController;
class ControlTypeSelectionViewController;
class TutorialGyroViewController;
class TutorialLockMissileViewController;
class TutorialObjectiveViewController;

/// What is said before a step, line by line. Each is the key of a text.
struct TutorialUiInfo {
    std::vector<std::string> popupStrings;
    void Describe(Engine::Fields& fields) { fields("popupStrings", popupStrings); }
};

/// The flying lesson, as its steps see it.
class ITutorialController {
public:
    virtual ~ITutorialController() = default;

    virtual Match::TutorialOverlayViewController& TutorialOverlayViewController() const = 0;
    virtual Match::TutorialObjectiveViewController& TutorialObjectiveViewController() const = 0;
    virtual Match::TutorialGyroViewController& TutorialGyroViewController() const = 0;
    virtual Match::ControlTypeSelectionViewController& ControlTypeSelectionViewController() const = 0;
    virtual Match::ControlOrientationSelectionViewController& ControlOrientationSelectionViewController() const = 0;
    virtual Match::TutorialLockMissileViewController& TutorialLockMissileViewController() const = 0;

    /// All jets and the match clock.
    virtual void SetSystemsPause(bool isPaused) = 0;
    /// In scaled seconds, whether the match is paused or not.
    virtual void DelayCallback(std::function<void()> callback, float delay) = 0;
    /// Puts the player's jet there, flying straight on at half throttle.
    virtual void TeleportPlayer(const Engine::Entity& newTransform) = 0;
    virtual Engine::RoutineHandle StartControllerCoroutine(Engine::Routine routine) = 0;
    virtual void StopControllerCoroutine(Engine::RoutineHandle& routine) = 0;
};

/// One thing that the player learns. The scene of the lesson describes all of them; TutorialController runs one after
/// another. Before a section is flown again, all steps before it are run through at once, without the player:
/// OnEnterPopupState, OnEnterStartState and CleanUp leave everything as the next step expects it.
class TutorialStep {
public:
    TutorialUiInfo uiState;
    /// The key of what the player is to do.
    std::string objective;
    /// The key of how it is done, shown beside the control.
    std::string hint;
    /// Something is said first, while the match stands still.
    bool showPopup = false;
    /// The first time, it begins without a fade and without OnEnterPopupState.
    bool avoidFirstTransition = false;
    std::string analyticsStepName;
    /// It opens a section: who fails returns here.
    bool checkpoint = false;
    /// It goes best slowly: nobody tells the player to hurry.
    bool mayFlySlowly = false;

    virtual ~TutorialStep() = default;
    virtual void Describe(Engine::Fields& fields);
    void Setup(GameplayView& playerHud, ITutorialController& tutorialController);

    /// Before something is said.
    virtual void OnEnterPopupState() {}
    /// The player's turn begins.
    virtual void OnEnterStartState() {}
    /// Every frame until it is finished.
    virtual void Update(float deltaTime) { (void)deltaTime; }
    virtual void CleanUp() {}
    virtual bool IsFinished() const = 0;
    /// False when the player can't finish it any more.
    virtual bool SanityCheck() const { return true; }

protected:
    using AnimationType = TweenAnimationType;
    using HandType = TweenHandType;

    /// Nothing moves until the player does what he is shown.
    void Pause() { tutorialController->SetSystemsPause(true); }
    void Resume() { tutorialController->SetSystemsPause(false); }
    /// Darkens all but one control and shows how to use it.
    void ShowHint(Engine::Entity& control, Engine::RectTransform* indicator, AnimationType animation, HandType hand);
    /// Shows how to climb: with a mouse, or with the stick to players who touch the screen or hold a gamepad.
    void ShowStickHint(AnimationType animation);
    void HideHint();
    void ShowObjective(bool shown);
    /// Which of the player's buttons do something.
    static void SwitchControls(ActionMap map);

    GameplayView* playerHud = nullptr;
    ITutorialController* tutorialController = nullptr;
};

}  // namespace Stratolance::Match
