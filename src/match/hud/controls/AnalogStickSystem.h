#pragma once

#include <optional>

#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/player/AnalogStickData.h"

namespace Stratolance::Match {

/// An image that changes its picture while it is pressed.
class CustomButton final : public Engine::Component, public Engine::IPointerHover {
public:
    void SetPressed(bool value);
    Engine::Image& Image() const { return *image; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override { SetPressed(pressed); }
    void OnPointerEnter(const Engine::PointerData&) override;
    void OnPointerExit(const Engine::PointerData&) override;

private:
    /// True if hovering over the widget counts as pressing it.
    bool onPointerEnterEvent = false;
    bool pressed = false;
    Engine::Ref<Engine::Image> image;
    Engine::Sprite defaultSprite, pressedSprite;
};

/// On-screen stick that steers the jet. Its centre moves to where the finger first touches the screen. It also shows
/// the input of gamepad, keys and mouse.
class AnalogStickSystem final : public PlayerHudSubView, public Engine::IPointerPress, public Engine::IPointerDrag {
public:
    void Setup(InputComponent& input, float canvasScale);
    void ResetAnalogStick();

    /// Holds the stick at this position until ResetOverride is called. The position is relative to the stick's middle,
    /// with a length of at most 1. Used for gamepad, keys and mouse.
    void OverrideStickWithVector(Engine::Vector2 value);
    void ResetOverride();
    bool StickOverriden() const { return overrideStickVec.has_value(); }
    /// True while a finger steers.
    bool IsTouched() const { return isTouched; }
    /// True if the stick is invisible until the player touches it, because they may steer with keys or the mouse.
    bool CanHide() const { return canHide; }
    void SetCanHide(bool value);

    void Describe(Engine::Fields& fields) override;
    void OnPointerDown(const Engine::PointerData& pointer) override;
    void OnPointerUp(const Engine::PointerData& pointer) override;
    void OnDrag(const Engine::PointerData& pointer) override;
    void OnEnable() override;
    void OnDisable() override { inputUpdated.Reset(); }

private:
    /// Steers the jet according to the stick's position.
    void PassOn();
    /// Updates the stick's visibility. Even an invisible stick reacts to touches.
    void ShowOrHide();
    void MoveKnob(Engine::Vector2 place);
    void Press(bool pressed);

    Engine::Ref<CustomButton> frame, stick;
    const AnalogStickData data;
    Engine::Ref<InputComponent> inputComponent;
    // Screen pixels: the stick's resting position, its current middle, the knob, and the knob's greatest distance from
    // the middle.
    Engine::Vector2 originalPosition, zero, knob;
    float amplitude = 0;
    std::optional<Engine::Vector2> overrideStickVec;
    bool canHide = true, isTouched = false, wasTouched = false;
    Engine::Subscription inputUpdated;
};

}  // namespace Stratolance::Match
