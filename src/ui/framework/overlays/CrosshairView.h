#pragma once

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"
#include "ui/framework/overlays/FocusFrame.h"
#include "ui/framework/overlays/LetterBoard.h"

namespace Stratolance {

class SceneWireframe;

/// Lets players use the UI without mouse or touch. A gamepad's stick moves a cursor. Alternatively, the gamepad's
/// direction buttons or the arrow keys move a FocusFrame from control to control. Both act as a mouse, so screens don't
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
    void Press(bool down);
    void HandleSelect(bool down);
    void HandleKey(const Engine::KeyEvent& key);
    void HandleDirection(Engine::Vector2 direction);
    /// Repeats the action of a held button: moves the focus, moves on the letter board, or deletes letters.
    void RepeatHeld(float seconds);
    /// Opens the letter board if the last press has opened a text field. Returns true if it did.
    bool OpenLetters();
    void MoveCursor(float seconds);
    /// Shows the focus frame and the cursor where they are needed.
    void ShowFocus();
    /// Returns false in a match, even if a popup is open there.
    static bool IsInMenu();
    /// Returns true if the cursor rests on a picture that the player is looking at.
    bool IsInTheWay() const;
    /// Scrolls the list under the cursor, or else the nearest one.
    void Scroll(Engine::Vector2 steps);
    /// Returns true if a text field is open, but not for dialogs that only use the back key.
    bool IsWriting() const;

    Engine::Ref<Engine::RectTransform> crosshair;
    Engine::Ref<FocusFrame> focusRing;
    Engine::Ref<LetterBoard> letters;
    /// What a held button repeats, and the seconds until the next repetition.
    Engine::Vector2 heldDirection;
    bool holdsSelect = false;
    float untilRepeat = 0;
    bool enterHeld = false;
    /// Frames until the letter board may open. A press reaches the text field only after the button is released.
    int framesToOpenLetters = 0;
    /// Seconds since the stick last moved the cursor.
    float resting = 0;
    /// Speeds while the stick is fully tilted: screen pixels per second, and steps of a mouse wheel per second.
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
