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

/// A cursor for players with a gamepad, and one that jumps from control to control: by the gamepad's direction buttons,
/// or by arrows and Enter for players with only a keyboard. Both work on the interface like a mouse, so no screen has
/// to know of them.
class CrosshairView final : public RegularView {
public:
    Engine::Event<> OnBackClicked;

    CrosshairView();
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void EnableCrosshair() { crosshair->Owner().SetActive(true); }
    /// On the screen, in pixels.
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
    /// A held button goes on from control to control and from letter to letter, and deletes one letter after the other.
    void RepeatHeld(float seconds);
    /// The player sees the frame around the focused control and can press that.
    bool Stands() const;
    /// For a press while nothing is focused. Shows where the player is instead; false if the press has a meaning of its
    /// own, such as "Touch to continue".
    bool ShowPlaceInstead();
    /// Moves the focus to the next control in a direction. A held button repeats that, but stops at the end of a list
    /// and before the bar at the top.
    void Jump(Engine::Vector2 direction, bool isRepeated);
    /// The first step on a screen where nothing is focused.
    void Begin(Engine::Vector2 direction);
    /// When a list has moved: to the control that came into view.
    void GoOnInList();
    void JumpTo(Engine::Control& next);
    void SetJumping(bool value);
    /// Not in a battle, where a popup may stand.
    static bool IsInMenu();
    /// For who goes by jumps: to where he can go on, and to what a new player is shown.
    void GuideFocus(bool isLost);
    /// When another screen or popup has come up, or the control is gone.
    void FindFocusAgain();
    void FollowHighlight();
    /// Where the focus goes when what it was on is gone: to what a new player is shown; on a screen that the player
    /// knows, to where they stood or what is nearest to that now; else to the screen's main button. It never comes to
    /// the bar at the top or to a button that takes payment by itself, but the player's own step leads back there. Null
    /// if nothing is left.
    Engine::Control* FindPlace(bool isOwnStep = false);
    void RememberPlace();
    std::vector<KnownPlace>::iterator FindKnown(const View* screen);
    void ShowFocus();
    /// The player looks at a picture.
    bool IsInTheWay() const;
    /// Like a mouse wheel, but also from beside a list.
    void Scroll(Engine::Vector2 steps);
    /// A field is open, not just a dialog that keeps the back key for itself.
    bool IsWriting() const;

    Engine::Ref<Engine::RectTransform> crosshair, focusRing;
    Engine::Ref<LetterBoard> letters;
    /// Chosen by jumps, until a pointer moves.
    Engine::Ref<Engine::Control> focused;
    /// Whether it did when the player went there.
    bool focusedTakesPayment = false;
    /// On the way from the first screen to this one.
    std::vector<KnownPlace> places;
    /// The player goes by jumps. The next scene's view goes on with it.
    bool jumping = false;
    /// What he was last shown, and for how many seconds he has been left to himself.
    Engine::Ref<Engine::Control> highlighted;
    float sinceGuided = 0;
    bool wasReachable = false;
    /// Seconds since the player could press the focused control.
    float sinceReachable = 0;
    /// What a held button repeats, and the seconds until it does.
    Engine::Vector2 heldDirection;
    bool holdsSelect = false;
    float untilRepeat = 0;
    /// Of the list that has just moved, and the frames until its rows stand.
    Engine::Vector2 listDirection;
    Engine::Ref<Engine::ScrollArea> movedList;
    int framesToGoOn = 0;
    /// Where the real mouse stood then.
    Engine::Vector2 mouseBefore;
    bool enterHeld = false;
    /// A short press reaches the field only after the button is up again.
    int framesToOpenLetters = 0;
    /// The stick has put the cursor where it is.
    bool pointing = false;
    /// Seconds since it last moved the cursor.
    float resting = 0;
    /// With the stick fully pushed: pixels, and steps of a mouse wheel, per second.
    float crosshairSpeed = 1000, scrollSpeed = 25;

    Engine::VirtualMouse virtualMouse;
    Engine::Vector2 movementValue, scrollValue;
    Engine::Subscriptions inputs;
};

/// Shows the cursor while a gamepad is connected.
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
