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
    recentMouse = {};
    LetGo();
}

void PilotInput::Update(float seconds, bool flies, bool mouseIsFree) {
    // A key is either up or down, so the stick follows it gradually, within a sixth of a second.
    constexpr float StickSpeed = 6, LeverSpeed = 1.5f;
    // Older movements of the mouse count less and less, whatever the frame rate.
    constexpr float MouseMemory = 0.1f;
    leverInput = leverStep = 0;
    const bool mouseMaySteer = flies && !mouseIsFree;
    recentMouse =
        mouseMaySteer ? recentMouse * std::max(1 - seconds / MouseMemory, 0.0f) + input.Mouse().delta : Vector2();
    ChooseDevice();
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

void PilotInput::ChooseDevice() {
    // A push against the table mustn't take the stick from a gamepad that steers.
    const float mousePixels = device == Device::Gamepad && movementInput != Vector2() ? 30 : 3;
    const bool gamepadIsPushed = GamepadIsPushed();
    if (gamepadIsPushed || ByKeys(actions.MoveAircraft) != Vector2()) {
        device = gamepadIsPushed ? Device::Gamepad : Device::Keys;
        recentMouse = {};  // only later movements can take the stick back
    } else if (Length(recentMouse) > mousePixels) {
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
