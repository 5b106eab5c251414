/*
 * Turns the place of a slider into thrust and braking in the input buffer. The field zero divides
 * the slider: below it the jet brakes, above it thrust grows from 0 to 1. Changes of the slider
 * pass through HandleValueChanged, which also updates the label, while OnFrame moves a released
 * lever back. LockLeverHint shows a hint while a gamepad is connected.
 */
#include "match/hud/controls/LeverSystem.h"

#include "engine/base/Format.h"
#include "libs/localization/CapitalText.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<LeverSystem, LockLeverHint> registered;
/// Colour of the outline while the lever is locked.
constexpr Engine::Color TransparentLever{1, 1, 1, 0.35f};
}  // namespace

// LeverSystem

void LeverSystem::Describe(Engine::Fields& fields) {
    fields("slider", slider)("labelText", labelText)("outlineImage", outlineImage);
    fields("outlineDefaultSprite", outlineDefaultSprite)("outlineBrakingSprite", outlineBrakingSprite);
    fields("acceleratingColor", acceleratingColor)("brakingColor", brakingColor)("zero", zero);
}

void LeverSystem::Setup(InputComponent& input) {
    inputComponent = &input;
    // Has to be read first, because HandleValueChanged overwrites it with the slider's present
    // place. With zero at 0.2, a thrust of 0.5 then puts the slider at 0.2 + 0.8 * 0.5 = 0.6.
    const float thrust = input.buffer.thrust;
    HandleValueChanged();
    valueChanged = slider->OnValueChanged.Subscribe([this](float) { HandleValueChanged(); });
    slider->SetNormalizedValue(zero + (1 - zero) * thrust);
}

void LeverSystem::SetSliderValue(float value) {
    pushed = true;
    if (!leverLocked) slider->SetValue(value);
}

void LeverSystem::MoveSlider(float step) {
    // An input at rest must neither release a locked lever nor count as a push.
    if (step == 0) return;
    // Comes before SetSliderValue, which ignores the value while the lever is locked.
    if (leverLocked) ReleaseLever();
    SetSliderValue(slider->Value() + step);
}

void LeverSystem::ResetLever() {
    pressed = false;
    SetLocked(false);
    slider->SetValue((zero + 1) / 2);
}

void LeverSystem::SetLocked(bool value) {
    leverLocked = value;
    slider->SetInteractable(!value);
    outlineImage->SetColor(value ? TransparentLever : Engine::Color::White);
}

void LeverSystem::HandleValueChanged() {
    if (!inputComponent) return;
    const float place = slider->NormalizedValue();
    auto& controls = inputComponent->buffer;
    controls.thrust = zero < 1 ? Engine::Clamp01((place - zero) / (1 - zero)) : 0;
    // The margin keeps a lever that lies just below zero from braking: with zero at 0.2, 0.195 is
    // idle and 0.18 brakes.
    controls.braking = double(place) < double(zero) - 0.01;
    // -1 can't be a percentage, so going from braking to 0% also redraws the label.
    const int thrust = controls.braking ? -1 : int(std::nearbyint(controls.thrust * 100));
    if (thrust != shownThrust) {
        shownThrust = thrust;
        outlineImage->SetPicture(controls.braking ? outlineBrakingSprite : outlineDefaultSprite);
        labelText->SetText(controls.braking ? CapitalText("brake") : Engine::Format("{0}<size=24>%</size>", thrust));
        labelText->SetColor(controls.braking ? brakingColor : acceleratingColor);
    }
    OnLeverValueChanged(place);
}

void LeverSystem::OnFrame() {
    // exchange stands first so that the push is forgotten in every frame, even if another
    // condition ends the method.
    if (std::exchange(pushed, false) || pressed || leverLocked || !inputComponent) return;
    constexpr float ReturnSeconds = 0.2f;
    const bool springs = Settings::SpringThrustLever;
    if (!springs && !inputComponent->buffer.braking) return;
    // A springing lever returns to half thrust. Otherwise it only leaves the braking range, and
    // stops as soon as braking ends.
    const float place = slider->NormalizedValue(), target = springs ? (zero + 1) / 2 : zero;
    if (std::abs(target - place) < 0.0005f) return;
    // Moves by a share of the remaining way, a tenth in a frame of 0.02 seconds, so it slows down
    // near the target. The test above ends the approach.
    slider->SetNormalizedValue(Engine::Lerp(place, target, GetWorld().Time().Delta() / ReturnSeconds));
}

// LockLeverHint

void LockLeverHint::OnEnable() {
    auto manager = ControllerInputManager::Instance();
    subscriptions += manager->OnControllerConnected.Subscribe([this] { Show(); });
    subscriptions += manager->OnControllerDisconnected.Subscribe([this] { Show(); });
    // The gamepad may have been connected or disconnected while the hint was disabled.
    Show();
}

void LockLeverHint::OnDisable() {
    subscriptions.Clear();
    fading.Kill();
}

void LockLeverHint::Show() {
    // A fade still running would pull the new alpha down to 0.
    fading.Kill();
    const bool shown =
        Settings::DisplayButtonsDuringGameplay && ControllerInputManager::Instance()->HasControllerConnected();
    canvasGroup->SetAlpha(shown ? 1 : 0);
    // Until the offline tutorial is finished, the hint stays visible instead of fading out.
    if (!shown || !EnvPlayerPrefs::FinishedOfflineTutorial) return;
    fading = Engine::Fade(*canvasGroup, 0, FadeDuration);
    fading.SetDelay(FadeDelay);
}

void LockLeverHint::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup);
}

}  // namespace Stratolance::Match
