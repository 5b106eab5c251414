#pragma once

#include <map>

#include "engine/input/Input.h"

union SDL_Event;

namespace Engine {

/// Keyboard, mouse, touch screen and gamepads of this machine, as input of one world. Whoever runs the window makes one
/// and forwards SDL's events.
class HardwareInput {
public:
    explicit HardwareInput(World& world);
    ~HardwareInput();
    HardwareInput(const HardwareInput&) = delete;
    HardwareInput& operator=(const HardwareInput&) = delete;

    /// False when the event has nothing to do with input.
    bool Handle(const SDL_Event& event);

private:
    void AddGamepad(int index);
    void MoveAxis(int id, int axis, float value);
    /// To a place in a window's own coordinates.
    void MoveMouse(uint32_t window, int x, int y);
    int FingerOf(int64_t id);

    struct OpenGamepad {
        void* handle;
        Vector2 sticks[2];
    };

    static constexpr int64_t NoFinger = -1;

    /// Where the mouse is; for a captured one, where it would be.
    Vector2 mouse;

    World& world;
    Input& input;
    std::map<int, OpenGamepad> gamepads;
    /// Rather than lying beside the keyboard, where it shouldn't rattle.
    bool gamepadIsHeld = true;
    /// SDL's numbers of the fingers on the screen.
    std::vector<int64_t> fingers;
};

}  // namespace Engine
