/*
 * Turns touches on an on-screen stick, or a vector from another input device, into the steering
 * values of an InputComponent. Pointer events only move the knob and set flags; PassOn computes
 * the direction each time the input is updated. While an override is set, it takes precedence over
 * the knob. Setup has to come first, because it provides the input component and measures the
 * stick.
 */
#include "match/hud/controls/AnalogStickSystem.h"

#include "core/preferences/Settings.h"
#include "engine/input/Input.h"

namespace Stratolance::Match {

using Engine::Vector2;

namespace {
const Engine::RegisterComponents<CustomButton, AnalogStickSystem> registered;

/// Length below which a stick counts as centred.
constexpr float ShortestStick = 0.00001f;

// Applied only when steering is passed on, so the knob on the screen still follows the finger when
// the axis is inverted.
Vector2 WithPlayersY(Vector2 stick) {
    return Settings::InvertYAxis ? Vector2{stick.x, -stick.y} : stick;
}
}  // namespace

// CustomButton

void CustomButton::Describe(Engine::Fields& fields) {
    fields("image", image)("defaultSprite", defaultSprite)("pressedSprite", pressedSprite);
    fields("onPointerEnterEvent", onPointerEnterEvent);
}

void CustomButton::SetPressed(bool value) {
    pressed = value;
    image->SetPicture(pressed ? pressedSprite : defaultSprite);
}

void CustomButton::OnPointerEnter(const Engine::PointerData&) {
    // Without the flag, hovering has no effect and only SetPressed changes the picture.
    if (onPointerEnterEvent) SetPressed(true);
}

void CustomButton::OnPointerExit(const Engine::PointerData&) {
    if (onPointerEnterEvent) SetPressed(false);
}

// AnalogStickSystem

void AnalogStickSystem::Describe(Engine::Fields& fields) {
    fields("frame", frame)("stick", stick);
}

void AnalogStickSystem::Setup(InputComponent& input, float canvasScale) {
    inputComponent = &input;
    const Engine::Vector3 place = stick->Owner().Position();
    originalPosition = zero = knob = {place.x, place.y};
    // Half the frame's height, converted to screen pixels: a height of 200 at a scale of 1.5 gives
    // 150.
    amplitude = frame->Image().GetRect().Height() / 2 * canvasScale;
    frame->Image().SetRaycastTarget(true);
    ShowOrHide();
}

void AnalogStickSystem::ShowOrHide() {
    // A stick that can hide appears after the first touch and disappears again while an override
    // is set.
    const bool isVisible = !canHide || (wasTouched && !overrideStickVec);
    for (auto& part : {frame, stick}) part->Image().SetAlpha(isVisible ? 1 : 0);
}

void AnalogStickSystem::MoveKnob(Vector2 place) {
    knob = place;
    stick->Owner().SetPosition({place.x, place.y, 0});
}

void AnalogStickSystem::Press(bool value) {
    frame->SetPressed(value);
    stick->SetPressed(value);
}

void AnalogStickSystem::OnPointerDown(const Engine::PointerData& pointer) {
    if (!inputComponent) return;
    // Set before ResetOverride, which updates the visibility and reads wasTouched.
    isTouched = wasTouched = true;
    ResetOverride();
    zero = pointer.position;
    frame->Owner().SetPosition({zero.x, zero.y, 0});
    MoveKnob(zero);
    Press(true);
    inputComponent->buffer.steerActive = true;
}

void AnalogStickSystem::OnDrag(const Engine::PointerData& pointer) {
    // The stick was reset under the finger, for example because the next life has begun.
    if (!isTouched) OnPointerDown(pointer);
    const Vector2 way = pointer.position - zero;
    // Beyond the amplitude, the knob stays on the circle's edge in the finger's direction. With an
    // amplitude of 150, a finger 300 pixels to the right puts the knob 150 pixels to the right.
    MoveKnob(Length(way) > amplitude ? zero + Normalized(way) * amplitude : pointer.position);
}

void AnalogStickSystem::OnPointerUp(const Engine::PointerData&) {
    ResetAnalogStick();
}

void AnalogStickSystem::ResetAnalogStick() {
    if (!inputComponent) return;
    isTouched = false;
    zero = originalPosition;
    frame->Owner().SetPosition({zero.x, zero.y, 0});
    MoveKnob(zero);
    // An override is centred, not removed, so the stick still counts as overridden until
    // ResetOverride or a touch.
    if (overrideStickVec) overrideStickVec = Vector2();
    Press(false);
    inputComponent->buffer.steerDirection = {};
    inputComponent->buffer.steerActive = false;
}

void AnalogStickSystem::OverrideStickWithVector(Vector2 value) {
    overrideStickVec = value;
    // A stick that can hide is invisible during an override, so its knob needn't move.
    if (!canHide) MoveKnob(zero + value * amplitude);
    ShowOrHide();
}

void AnalogStickSystem::ResetOverride() {
    overrideStickVec.reset();
    ShowOrHide();
}

void AnalogStickSystem::SetCanHide(bool value) {
    canHide = value;
    ShowOrHide();
}

void AnalogStickSystem::OnEnable() {
    // Passed on before the match clock reads the controls, not a frame later.
    inputUpdated = Engine::Input::Of(GetWorld()).OnUpdated.Subscribe([this] { PassOn(); });
}

void AnalogStickSystem::PassOn() {
    if (!inputComponent) return;
    auto& controls = inputComponent->buffer;
    if (overrideStickVec) {
        const Vector2 value = WithPlayersY(*overrideStickVec);
        // An override is passed on as it is, without the input curve that applies to touches.
        controls.steerDirection = Length(value) > ShortestStick ? value : Vector2();
        controls.steerActive = controls.steerDirection != Vector2();
        return;
    }
    const Vector2 way = WithPlayersY(knob - zero);
    const float length = Length(way);
    controls.steerDirection =
        length > ShortestStick ? way * (data.inputCurve.At(length / amplitude) / length) : Vector2();
    if (isTouched) controls.steerActive = true;  // the match may have reset the controls meanwhile
}

}  // namespace Stratolance::Match
