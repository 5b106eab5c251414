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

/// Localization keys of the messages shown before a step, one after the other.
struct TutorialUiInfo {
    std::vector<std::string> popupStrings;
    void Describe(Engine::Fields& fields) { fields("popupStrings", popupStrings); }
};

/// The functions of the TutorialController that its steps use.
class ITutorialController {
public:
    virtual ~ITutorialController() = default;

    virtual Match::TutorialOverlayViewController& TutorialOverlayViewController() const = 0;
    virtual Match::TutorialObjectiveViewController& TutorialObjectiveViewController() const = 0;
    virtual Match::TutorialGyroViewController& TutorialGyroViewController() const = 0;
    virtual Match::ControlTypeSelectionViewController& ControlTypeSelectionViewController() const = 0;
    virtual Match::ControlOrientationSelectionViewController& ControlOrientationSelectionViewController() const = 0;
    virtual Match::TutorialLockMissileViewController& TutorialLockMissileViewController() const = 0;

    /// Pauses or resumes all jets and the match clock.
    virtual void SetSystemsPause(bool isPaused) = 0;
    /// Calls callback after a delay in scaled seconds, even if the match is paused.
    virtual void DelayCallback(std::function<void()> callback, float delay) = 0;
    /// Moves the player's jet to this place, flying straight ahead at half throttle.
    virtual void TeleportPlayer(const Engine::Entity& newTransform) = 0;
    virtual Engine::RoutineHandle StartControllerCoroutine(Engine::Routine routine) = 0;
    virtual void StopControllerCoroutine(Engine::RoutineHandle& routine) = 0;
};

/// One task of the flying lesson. TutorialController runs the steps in order; their fields are set in the scene's file.
/// Before a section is repeated, the controller calls OnEnterPopupState, OnEnterStartState and CleanUp of all earlier
/// steps at once. These functions must leave the scene as the next step expects it.
class TutorialStep {
public:
    TutorialUiInfo uiState;
    /// Localization key of the player's task.
    std::string objective;
    /// Localization key of the hint shown beside the control.
    std::string hint;
    /// True if messages are shown before the step, while the match is paused.
    bool showPopup = false;
    /// True if the step starts without a fade and without OnEnterPopupState the first time.
    bool avoidFirstTransition = false;
    std::string analyticsStepName;
    /// True if the step starts a section. After a failure, the player returns to it.
    bool checkpoint = false;

    virtual ~TutorialStep() = default;
    virtual void Describe(Engine::Fields& fields);
    void Setup(GameplayView& playerHud, ITutorialController& tutorialController);

    /// Called before the messages are shown.
    virtual void OnEnterPopupState() {}
    /// Called when the player gets the controls.
    virtual void OnEnterStartState() {}
    /// Called in every frame until the step is finished.
    virtual void Update(float deltaTime) { (void)deltaTime; }
    virtual void CleanUp() {}
    virtual bool IsFinished() const = 0;
    /// Returns false if the player can no longer finish the step.
    virtual bool SanityCheck() const { return true; }

protected:
    using AnimationType = TweenAnimationType;
    using HandType = TweenHandType;

    /// Pauses the match until the player does what the hint shows.
    void Pause() { tutorialController->SetSystemsPause(true); }
    void Resume() { tutorialController->SetSystemsPause(false); }
    /// Darkens everything except one control and shows how to use it.
    void ShowHint(Engine::Entity& control, Engine::RectTransform* indicator, AnimationType animation, HandType hand);
    /// Shows how to climb: with the on-screen stick if the player uses touch or a gamepad, otherwise with the mouse.
    void ShowStickHint(AnimationType animation);
    void HideHint();
    void ShowObjective(bool shown);
    /// Selects which of the player's keys and buttons work.
    static void SwitchControls(ActionMap map);

    GameplayView* playerHud = nullptr;
    ITutorialController* tutorialController = nullptr;
};

}  // namespace Stratolance::Match
