#pragma once

#include <optional>

#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "match/hud/display/PlayerHudSubView.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/player/AnalogStickData.h"

namespace Stratolance::Match {

/// A picture with a second look while it is pressed.
class CustomButton final : public Engine::Component, public Engine::IPointerHover {
public:
    void SetPressed(bool value);
    Engine::Image& Image() const { return *image; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override { SetPressed(pressed); }
    void OnPointerEnter(const Engine::PointerData&) override;
    void OnPointerExit(const Engine::PointerData&) override;

private:
    /// Whether a pointer over it presses it.
    bool onPointerEnterEvent = false;
    bool pressed = false;
    Engine::Ref<Engine::Image> image;
    Engine::Sprite defaultSprite, pressedSprite;
};

/// Steers the jet. The stick's middle is where the finger lands; a gamepad, the keys or the mouse move it too.
class AnalogStickSystem final : public PlayerHudSubView, public Engine::IPointerPress, public Engine::IPointerDrag {
public:
    void Setup(InputComponent& input, float canvasScale);
    void ResetAnalogStick();

    /// A stick in the player's hands is in this place, at most 1 from its middle, until ResetOverride.
    void OverrideStickWithVector(Engine::Vector2 value);
    void ResetOverride();
    bool StickOverriden() const { return overrideStickVec.has_value(); }
    /// Whether it hides while another stick steers.
    bool CanHide() const { return canHide; }
    void SetCanHide(bool value);

    void Describe(Engine::Fields& fields) override;
    void OnPointerDown(const Engine::PointerData& pointer) override;
    void OnPointerUp(const Engine::PointerData& pointer) override;
    void OnDrag(const Engine::PointerData& pointer) override;
    void OnFrame() override;

private:
    /// Keys and mouse need no picture of it. It can be touched all the same.
    void ShowWhenTouched();
    void MoveKnob(Engine::Vector2 place);
    void Press(bool pressed);

    Engine::Ref<CustomButton> frame, stick;
    const AnalogStickData data;
    Engine::Ref<InputComponent> inputComponent;
    // In pixels of the screen: where it rests, its middle now, its knob, and how far that can go
    Engine::Vector2 originalPosition, zero, knob;
    float amplitude = 0;
    std::optional<Engine::Vector2> overrideStickVec;
    bool canHide = true, wasTouched = false;
};

}  // namespace Stratolance::Match
