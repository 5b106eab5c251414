#include "match/hud/controls/DesktopControls.h"

#include "engine/ui/Screen.h"

namespace Stratolance::Match {

using Engine::Vector2;

namespace {
/// Small movements stay small, and a stick at rest is at rest.
Vector2 Shaped(Vector2 stick) {
    constexpr float Rest = 0.06f;
    const float length = std::min(Length(stick), 1.0f);
    return length <= Rest ? Vector2() : Normalized(stick) * std::pow((length - Rest) / (1 - Rest), 1.4f);
}
}  // namespace

Vector2 DesktopControls::WantedStick() {
    const Vector2 held = actions.MoveAircraft.Value();
    if (held != Vector2()) withMouse = false;
    if (Length(input.Mouse().delta) > 3) withMouse = true;
    used = used || withMouse || held != Vector2();
    if (!withMouse) return held;
    const Vector2 screen = Engine::Screen::Current().Size();
    const float reach = screen.y * MouseReach;
    hand = mouseCaptured ? hand + input.Mouse().delta / reach : (input.Mouse().position - screen / 2) / reach;
    if (Length(hand) > 1) hand = Normalized(hand);
    return Shaped(hand);
}

void DesktopControls::Update(float seconds) {
    // Keys are all or nothing: the stick takes a sixth of a second to follow them.
    constexpr float StickSpeed = 6, LeverSpeed = 1.5f;
    const Vector2 wanted = WantedStick(), way = wanted - stick;
    const float step = StickSpeed * seconds;
    stick = withMouse || Length(way) <= step ? wanted : stick + Normalized(way) * step;
    leverStep = actions.AccelerateAircraft.Value().y * LeverSpeed * seconds;
    used = used || leverStep != 0;
}

}  // namespace Stratolance::Match
