#pragma once

#include "core/input/PlayerInputActions.h"

namespace Stratolance::Match {

/// Flies a jet with keys and mouse. They do what a gamepad does, by the same names;
/// content/settings/KeyboardActions.json says which key does what.
class DesktopControls {
public:
    /// From the middle, as a share of the screen's height.
    static constexpr float MouseReach = 0.32f;

    explicit DesktopControls(Engine::Input& input);

    PlayerInputActions::GameplayActions& Actions() { return actions; }
    /// Only while the player flies.
    void SetEnabled(bool value);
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
    Engine::InputActions asset;
    PlayerInputActions::GameplayActions actions;
    Engine::Vector2 stick;
    /// Where the mouse holds it, before small movements are made smaller.
    Engine::Vector2 hand;
    float leverStep = 0;
    bool used = false, withMouse = false, mouseCaptured = false;
};

/// The buttons of screens that come up during a match, by key; while it lives.
class DesktopUIActions {
public:
    explicit DesktopUIActions(Engine::Input& input);
    PlayerInputActions::GameplayUIActions& Actions() { return actions; }

private:
    Engine::InputActions asset;
    PlayerInputActions::GameplayUIActions actions;
};

}  // namespace Stratolance::Match
