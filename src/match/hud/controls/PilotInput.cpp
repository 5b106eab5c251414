#include "match/hud/controls/PilotInput.h"

#include <algorithm>

#include "engine/ui/Screen.h"

namespace Stratolance::Match {

using Engine::Vector2;

namespace {
/// Applies a dead zone and a curve that makes small movements smaller.
Vector2 Shaped(Vector2 stick) {
    constexpr float Rest = 0.06f;
    const float length = std::min(Length(stick), 1.0f);
    return length <= Rest ? Vector2() : Normalized(stick) * std::pow((length - Rest) / (1 - Rest), 1.4f);
}

/// Returns the action's value if keys trigger it, zero if a gamepad does.
Vector2 ByKeys(const Engine::InputAction& action) {
    return action.Group() == PlayerInputActions::Map::Keys ? action.Value() : Vector2();
}
}  // namespace

void PilotInput::SetGamepadConnected(bool value) {
    hasGamepad = value;
    device = value ? Device::Gamepad : Device::None;
    LetGo();
}

void PilotInput::Update(float seconds, bool flies, bool mouseIsFree) {
    // A key is either up or down, so the stick follows it gradually, within a sixth of a second.
    constexpr float StickSpeed = 6, LeverSpeed = 1.5f;
    leverInput = leverStep = 0;
    const bool mouseMaySteer = flies && !mouseIsFree;
    ChooseDevice(mouseMaySteer);
    const bool mouseSteers = mouseMaySteer && device == Device::Mouse;
    const bool mouseHeldStick = std::exchange(mouseSteered, mouseSteers);
    if (!flies) return LetGo();

    // Ignore the movement with which the mouse takes the stick: it may have started anywhere.
    if (!mouseSteers) {
        hand = {};
    } else if (mouseHeldStick) {
        hand += input.Mouse().delta / (Engine::Screen::Current().Size().y * MouseReach);
        if (Length(hand) > 1) hand = Normalized(hand);
    }
    const Vector2 wanted = WantedStick(), way = wanted - movementInput;
    const float step = StickSpeed * seconds;
    movementInput = device != Device::Keys || Length(way) <= step ? wanted : movementInput + Normalized(way) * step;
    if (device == Device::Gamepad) {
        leverInput = actions.AccelerateAircraft.Value().y;
    } else {
        leverStep = ByKeys(actions.AccelerateAircraft).y * LeverSpeed * seconds;
    }
}

void PilotInput::ChooseDevice(bool mouseMaySteer) {
    constexpr float MousePixels = 3;
    if (GamepadIsPushed()) {
        device = Device::Gamepad;
    } else if (ByKeys(actions.MoveAircraft) != Vector2()) {
        device = Device::Keys;
    } else if (mouseMaySteer && Length(input.Mouse().delta) > MousePixels) {
        device = Device::Mouse;
    } else if (ByKeys(actions.AccelerateAircraft) != Vector2() && device != Device::Mouse) {
        device = Device::Keys;
    }
}

bool PilotInput::GamepadIsPushed() const {
    constexpr float Resting = 0.25f;
    const Engine::Gamepad* gamepad = hasGamepad ? input.CurrentGamepad() : nullptr;
    return gamepad && (std::ranges::any_of(gamepad->buttons, [](float pressed) { return pressed > Resting; }) ||
                       std::ranges::any_of(gamepad->sticks, [](Vector2 stick) { return Length(stick) > Resting; }));
}

Vector2 PilotInput::WantedStick() const {
    if (device == Device::Gamepad) return actions.MoveAircraft.Value();
    return device == Device::Mouse ? Shaped(hand) : ByKeys(actions.MoveAircraft);
}

}  // namespace Stratolance::Match
