#pragma once

#include "engine/input/InputActions.h"
#include "match/jets/input/InputComponent.h"

/// Flies a jet with the keyboard, a gamepad or the mouse.
class CombatControls {
public:
    static constexpr const char* Help =
        "Mouse or WASD: steer   ·   left button or space: gun   ·   right button or E: missile   ·   F: flare   ·   "
        "Shift: faster   ·   Ctrl: brake";

    CombatControls();

    /// Where the stick is: to the right and up, at most 1 long.
    Engine::Vector2 Stick() const { return stick; }
    bool WithMouse() const { return withMouse; }
    /// Somebody has touched something since the beginning.
    bool Used() const { return used; }

    void Update(Stratolance::Match::InputComponent& jet, float seconds);

private:
    Engine::Vector2 WantedStick();

    Engine::InputActions actions;
    Engine::InputAction &steer, &gun, &missile, &flare, &boost, &brake;
    int missiles = 0, flares = 0;
    Engine::Subscriptions subscriptions;
    Engine::Vector2 stick;
    bool withMouse = false, used = false;
};
