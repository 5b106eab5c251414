#pragma once

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Tween.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/input/InputComponent.h"

namespace Stratolance::Match {

/// The throttle. Its lower end brakes.
class LeverSystem final : public PlayerHudSubView, public Engine::IPointerPress {
public:
    /// The lever's place, from 0 to 1.
    Engine::Event<float> OnLeverValueChanged;

    void Setup(InputComponent& input);
    /// Moves the lever unless it is locked. It doesn't spring back in a frame in which this is called.
    void SetSliderValue(float value);
    /// Moves the lever by keys, which also unlocks it. Does nothing if step is 0.
    void MoveSlider(float step);
    void ResetLever();
    void ReleaseLever() { SetLocked(false); }
    /// Locks it where it stands, or lets go of it again.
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
    /// Where it gives no thrust. Below, it brakes.
    float zero = 0.25f;
    Engine::Ref<InputComponent> inputComponent;
    Engine::Subscription valueChanged;
    /// Whether a finger is on the lever, keys or a gamepad have moved it since the last frame, or it is locked.
    bool pressed = false, pushed = false, leverLocked = false;
    /// What the label says: percent, or -1 for the brake.
    int shownThrust = -2;
};

/// Tells for a while how a gamepad locks the lever.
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
