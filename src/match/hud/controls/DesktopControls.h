#pragma once

#include "core/input/PlayerInputActions.h"

namespace Stratolance::Match {

/// Flies a jet with keys and mouse, where no gamepad does.
class DesktopControls {
public:
    /// From the middle, as a share of the screen's height.
    static constexpr float MouseReach = 0.32f;

    DesktopControls(Engine::Input& input, const PlayerInputActions::GameplayActions& actions)
        : input(input), actions(actions) {}

    /// The player doesn't fly: the stick is back in the middle.
    void Release() { hand = stick = {}; }
    /// The mouse is captured: it moves the stick by as much as it moves itself.
    void SetMouseCaptured(bool value) { mouseCaptured = value; }
    /// Once a frame.
    void Update(float seconds);
    /// Somebody has touched them since the beginning.
    bool Used() const { return used; }
    /// To the right and up, at most 1 long.
    Engine::Vector2 Stick() const { return stick; }
    /// The mouse holds the stick, there.
    bool WithMouse() const { return withMouse; }
    Engine::Vector2 Hand() const { return hand; }
    /// How far the lever was moved in this frame.
    float LeverStep() const { return leverStep; }

private:
    Engine::Vector2 WantedStick();

    Engine::Input& input;
    const PlayerInputActions::GameplayActions& actions;
    Engine::Vector2 stick;
    /// Where the mouse holds it, before small movements are made smaller.
    Engine::Vector2 hand;
    float leverStep = 0;
    bool used = false, withMouse = false, mouseCaptured = false;
};

}  // namespace Stratolance::Match
