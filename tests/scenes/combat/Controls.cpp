/*
 * Turns keys, gamepad and mouse into the control buffer of a jet. Events count the presses of
 * missile and flare as they come, and Update, called once a frame, spends them. Update also asks
 * WantedStick where the stick should be, which settles whether mouse or keys steer, and moves the
 * stick there. Until the first real use the jet's buffer is left alone.
 */
#include "scenes/combat/Controls.h"

#include "engine/ui/Screen.h"

using namespace Engine;

namespace {

// Parsed at the first call and kept. The names have to match those that the constructor looks up.
const Json& Actions() {
    static const Json actions = ParseJson(R"({"name": "Combat", "maps": [{"name": "Jet", "actions": [
        {"name": "Steer", "type": "Value", "bindings": [
            {"path": "Gamepad/LeftStick"},
            {"up": "Keyboard/W", "down": "Keyboard/S", "left": "Keyboard/A", "right": "Keyboard/D"},
            {"up": "Keyboard/UpArrow", "down": "Keyboard/DownArrow", "left": "Keyboard/LeftArrow", "right": "Keyboard/RightArrow"}]},
        {"name": "Gun", "bindings": [{"path": "Keyboard/Space"}, {"path": "Mouse/Left"}, {"path": "Gamepad/RightTrigger"}]},
        {"name": "Missile", "bindings": [{"path": "Keyboard/E"}, {"path": "Mouse/Right"}, {"path": "Gamepad/South"}]},
        {"name": "Flare", "bindings": [{"path": "Keyboard/F"}, {"path": "Mouse/Middle"}, {"path": "Gamepad/West"}]},
        {"name": "Boost", "bindings": [{"path": "Keyboard/LeftShift"}, {"path": "Gamepad/RightShoulder"}]},
        {"name": "Brake", "bindings": [{"path": "Keyboard/LeftControl"}, {"path": "Gamepad/LeftTrigger"}]}
    ]}]})");
    return actions;
}

/// Small movements stay small, and a stick at rest is at rest.
Vector2 Shaped(Vector2 stick) {
    constexpr float Rest = 0.06f;
    const float length = std::min(Length(stick), 1.0f);
    // The zone of rest is taken off and the remainder stretched to 0 to 1 before the curve: a
    // length of 0.53 becomes 0.5, then 0.38. The early way out also spares the power a negative
    // base.
    return length <= Rest ? Vector2{} : Normalized(stick) * std::pow((length - Rest) / (1 - Rest), 1.4f);
}

}  // namespace

CombatControls::CombatControls()
    : actions(Input::Current(), Actions()),
      steer(*actions.FindAction("Steer")),
      gun(*actions.FindAction("Gun")),
      missile(*actions.FindAction("Missile")),
      flare(*actions.FindAction("Flare")),
      boost(*actions.FindAction("Boost")),
      brake(*actions.FindAction("Brake")) {
    // Counting starts, instead of asking whether the key is down, fires once per press and doesn't
    // lose a press between two updates.
    subscriptions += missile.OnStarted.Subscribe([this](const InputAction&) { ++missiles; });
    subscriptions += flare.OnStarted.Subscribe([this](const InputAction&) { ++flares; });
    actions.Enable();
}

Vector2 CombatControls::WantedStick() {
    const Vector2 held = steer.Value();
    // Whoever moved last steers. The mouse is asked second, so it wins when both move in one
    // frame, but it has to move by more than 3.
    if (held != Vector2{}) withMouse = false;
    if (Length(Input::Current().Mouse().delta) > 3) withMouse = true;
    used = used || withMouse || held != Vector2{} || gun.InProgress() || missiles > 0;
    if (!withMouse) return Shaped(held);
    constexpr float Reach = 0.36f;  // of the screen's height
    const Vector2 screen = Screen::Current().Size();
    // Both axes are divided by the height, so the reach is a circle: on a screen 1080 high, full
    // stick is 389 from the middle.
    return Shaped((Input::Current().Mouse().position - screen / 2) / (screen.y * Reach));
}

void CombatControls::Update(Stratolance::Match::InputComponent& jet, float seconds) {
    // Keys are all or nothing: the stick takes a sixth of a second to follow them.
    constexpr float StickSpeed = 6;
    const Vector2 wanted = WantedStick(), way = wanted - stick;
    const float step = StickSpeed * seconds;
    // At 60 frames a second a step is 0.1. The last one lands exactly on the goal, which avoids
    // overshooting and normalizing a zero vector. The mouse is followed at once.
    stick = withMouse || Length(way) <= step ? wanted : stick + Normalized(way) * step;
    if (!used) return;

    constexpr float Cruise = 0.7f;
    auto& controls = jet.buffer;
    controls.steerDirection = stick;
    controls.steerActive = Length(stick) > 0.02f;
    controls.braking = brake.InProgress();
    // Braking beats boosting, and without either the jet cruises. Each frame covers a share of
    // what is left, about 8 % at 60 frames a second, so the thrust eases in.
    controls.thrust = Lerp(controls.thrust, controls.braking ? 0 : boost.InProgress() ? 1 : Cruise, 5 * seconds);
    controls.shooting = gun.InProgress();
    for (; missiles > 0; --missiles) jet.ShootMissile(0);
    for (; flares > 0; --flares) jet.UseCountermeasure();
}
