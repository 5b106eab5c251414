#pragma once

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Tween.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/input/InputComponent.h"

namespace Stratolance::Match {

/// The throttle lever. The jet brakes while the lever is at its lower end; when released, the lever springs back from
/// there. If the player has chosen a spring lever in the settings, it returns to half thrust from any position.
class LeverSystem final : public PlayerHudSubView, public Engine::IPointerPress {
public:
    /// Raised with the lever's position, from 0 to 1.
    Engine::Event<float> OnLeverValueChanged;

    void Setup(InputComponent& input);
    /// Moves the lever unless it is locked, and keeps it from springing back in this frame.
    void SetSliderValue(float value);
    /// Moves the lever with the keyboard, which also unlocks it. Does nothing if step is 0.
    void MoveSlider(float step);
    void ResetLever();
    void ReleaseLever() { SetLocked(false); }
    /// Locks the lever at its position, or unlocks it.
    void ReleaseOrHoldLever() { SetLocked(!leverLocked); }
    bool Locked() const { return leverLocked; }

    void Describe(Engine::Fields& fields) override;
    void OnPointerDown(const Engine::PointerData&) override { pressed = true; }
    void OnPointerUp(const Engine::PointerData&) override { pressed = false; }
    void OnFrame() override;

private:
    void HandleValueChanged();
    void SetLocked(bool value);

    Engine::Ref<Engine::Slider> slider;
    Engine::Ref<Engine::Text> labelText;
    Engine::Ref<Engine::Image> outlineImage;
    Engine::Sprite outlineDefaultSprite, outlineBrakingSprite;
    Engine::Color acceleratingColor, brakingColor;
    /// Position at which the jet gets no thrust. Below it, the jet brakes.
    float zero = 0.25f;
    Engine::Ref<InputComponent> inputComponent;
    Engine::Subscription valueChanged;
    /// pressed: a finger is on the lever. pushed: keys or a gamepad have moved it since the last frame.
    bool pressed = false, pushed = false, leverLocked = false;
    /// Thrust shown on the label, in percent; -1 for braking.
    int shownThrust = -2;
};

/// Hint that shows for a while how to lock the lever with a gamepad.
class LockLeverHint final : public Engine::Component {
public:
    static constexpr float FadeDelay = 20, FadeDuration = 1;

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Show();

    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Tween fading;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
