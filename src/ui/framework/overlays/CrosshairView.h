#pragma once

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"
#include "ui/framework/overlays/LetterBoard.h"

namespace Engine {
class ScrollArea;
}

namespace Stratolance {

class SceneWireframe;

/// Lets players use the UI without mouse or touch. A gamepad's stick moves a cursor. Alternatively, a focus frame jumps
/// between controls, moved by the gamepad's direction buttons or the arrow keys. Both act as a mouse, so screens don't
/// need to support them.
class CrosshairView final : public RegularView {
public:
    Engine::Event<> OnBackClicked;

    CrosshairView();
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void EnableCrosshair() { crosshair->Owner().SetActive(true); }
    /// Position of the cursor in screen pixels.
    Engine::Vector2 Place() const { return virtualMouse.State().position; }
    void DisableCrosshair();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    struct KnownPlace {
        std::string screenName;
        Engine::Ref<View> screen;
        Engine::Ref<Engine::Control> control;
        Engine::Vector2 point;
    };

    void Press(bool down);
    void HandleSelect(bool down);
    void HandleKey(const Engine::KeyEvent& key);
    void HandleDirection(Engine::Vector2 direction);
    /// Repeats the action of a held button: moves the focus, moves on the letter board, or deletes letters.
    void RepeatHeld(float seconds);
    /// Returns true if a control has the focus and can be pressed now.
    bool HasPressableFocus() const;
    /// Handles a press while no control has the focus: focuses one instead of pressing. Returns false if the press
    /// should go through, because the screen itself reacts to it, as with "Touch to continue".
    bool FocusInsteadOfPressing();
    /// Moves the focus to the next control in a direction. If the button is held (isRepeated), the focus stops at the
    /// end of a list and doesn't enter the bar at the top.
    void Jump(Engine::Vector2 direction, bool isRepeated);
    /// Handles the first jump on a screen on which nothing has the focus.
    void JumpToFirst(Engine::Vector2 direction);
    /// After a list has scrolled, moves the focus to the control that came into view.
    void ContinueInList();
    void JumpTo(Engine::Control& next);
    void SetJumping(bool value);
    /// Returns false in a match, even if a popup is open there.
    static bool IsInMenu();
    /// Moves the focus automatically for players who use jumps: to a new control if the focused one is gone (isLost),
    /// otherwise to the control that the onboarding highlights.
    void GuideFocus(bool isLost);
    /// Finds a new focus after another screen or popup has appeared, or the focused control is gone.
    void FindFocusAgain();
    void FollowHighlight();
    /// Returns the control that should get the focus: the one that the onboarding highlights; on a screen that the
    /// player has used before, the last focused one or the nearest to it; otherwise the screen's main control. Controls
    /// in the bar at the top, and buttons that take payment, are chosen only if isOwnStep is true and the player was
    /// there before. Null if there is none.
    Engine::Control* FindPlace(bool isOwnStep = false);
    void RememberPlace();
    std::vector<KnownPlace>::iterator FindKnown(const View* screen);
    void ShowFocus();
    /// Returns true if the cursor rests on a picture that the player is looking at.
    bool IsInTheWay() const;
    /// Scrolls the list under the cursor, or else the nearest one.
    void Scroll(Engine::Vector2 steps);
    /// Returns true if a text field is open, but not for dialogs that only use the back key.
    bool IsWriting() const;

    Engine::Ref<Engine::RectTransform> crosshair, focusRing;
    Engine::Ref<LetterBoard> letters;
    /// Control chosen by jumps. Null after a pointer has moved.
    Engine::Ref<Engine::Control> focused;
    /// True if the focused control took payment when it got the focus.
    bool focusedTakesPayment = false;
    /// The last focused control on each screen, from the first screen to the current one.
    std::vector<KnownPlace> places;
    /// True while the player uses jumps instead of a pointer. The next scene's view starts with the same value.
    bool jumping = false;
    /// The control that the onboarding last highlighted, and the seconds since the focus was last checked.
    Engine::Ref<Engine::Control> highlighted;
    float sinceGuided = 0;
    bool wasReachable = false;
    /// Seconds since the focused control could last be pressed.
    float sinceReachable = 0;
    /// What a held button repeats, and the seconds until the next repetition.
    Engine::Vector2 heldDirection;
    bool holdsSelect = false;
    float untilRepeat = 0;
    /// Direction in which a list was scrolled, the list, and the number of frames until its rows are in place.
    Engine::Vector2 listDirection;
    Engine::Ref<Engine::ScrollArea> movedList;
    int framesToGoOn = 0;
    /// Position of the real mouse at the last jump. When it moves, jumps end.
    Engine::Vector2 mouseBefore;
    bool enterHeld = false;
    /// Frames until the letter board may open. A press reaches the text field only after the button is released.
    int framesToOpenLetters = 0;
    /// True if the stick moved the cursor to its current position.
    bool pointing = false;
    /// Seconds since the stick last moved the cursor.
    float resting = 0;
    /// Speeds with the stick fully tilted: pixels, and steps of a mouse wheel, per second.
    float crosshairSpeed = 1000, scrollSpeed = 25;

    Engine::VirtualMouse virtualMouse;
    Engine::Vector2 movementValue, scrollValue;
    Engine::Subscriptions inputs;
};

/// Shows the cursor while a gamepad is connected, and handles its back button.
class CrosshairViewController final : public ViewControllerImplementation<CrosshairView> {
public:
    explicit CrosshairViewController(SceneWireframe& sceneWireframe) : sceneWireframe(sceneWireframe) {}

    void Present() override;

private:
    void FollowControllers();
    void HandleBack();

    SceneWireframe& sceneWireframe;
};

}  // namespace Stratolance
