#pragma once

#include <map>
#include <memory>

#include "engine/input/CapturedMouse.h"
#include "engine/input/InputMethodKeys.h"

union SDL_Event;

namespace Engine {

/// Turns SDL's events from keyboard, mouse, touch screen and gamepads into the input of a world. The code that runs the
/// window creates it after the window and passes all events to Handle.
class HardwareInput {
public:
    explicit HardwareInput(World& world);
    ~HardwareInput();
    HardwareInput(const HardwareInput&) = delete;
    HardwareInput& operator=(const HardwareInput&) = delete;

    /// Returns false if the event has nothing to do with input.
    bool Handle(const SDL_Event& event);

private:
    /// `lastAnnounced` is what X11 announced just before this event. Empty if that was something else.
    void HandleKey(const SDL_Event& event, const std::optional<RawPress>& lastAnnounced);
    void HandleMouseMotion(const SDL_Event& event);
    void HandleMouseButton(const SDL_Event& event);
    void HandleFinger(const SDL_Event& event);
    /// Returns true for an event that the player hasn't caused: X11 repeats some of a finger's events, also as those of
    /// a mouse. Call it once for every event.
    bool IsInvented(const SDL_Event& event);
    void AddGamepad(int index);
    void RemoveGamepad(int id);
    void MoveAxis(int id, int axis, float value);
    /// Moves the mouse to a position in the window's own coordinates, which have their origin at the top.
    void MoveMouse(uint32_t window, int x, int y);
    /// Moves the mouse by what SDL has reported in this frame, if the mouse is captured.
    void MoveCapturedMouse();
    /// Returns the value of Touch::finger for SDL's finger id.
    int FingerOf(int64_t id);

    struct OpenGamepad {
        void* handle;
        Vector2 sticks[2];
    };

    static constexpr int64_t NoFinger = -1;

    /// Position of the mouse in pixels. Can lie outside of the window while the mouse is captured.
    Vector2 mouse;
    CapturedMouse capturedMouse;
    /// Sum of SDL's movements of the captured mouse in this frame, in the window's own coordinates.
    Vector2 reportedMovement;
    /// SDL's id of the window that has captured the mouse.
    uint32_t capturingWindow = 0;

    /// True while the player holds Ctrl, but not AltGr.
    bool holdsControl = false;
    /// The key press that X11 has just announced. SDL's own event follows at once, unless the input method has taken
    /// the key.
    std::optional<RawPress> announced;
    /// Destroyed with this object, by which the frame loop knows that it is gone.
    std::shared_ptr<InputMethodKeys> keys;

    World& world;
    Input& input;
    std::map<int, OpenGamepad> gamepads;
    /// False if the player last used keyboard or mouse. The gamepad then doesn't vibrate, because it may lie on the
    /// table.
    bool gamepadIsHeld = true;
    /// True if the last event was a finger that touched the screen or moved. If the mouse does the same next, it is
    /// only that finger: X11 also reports the first one as a mouse while the real mouse is captured. Events of the
    /// window don't count, because the desktop may report in between that the mouse has left it.
    bool fingerMoved = false;
    /// SDL's ids of the fingers on the screen. The index is the value of Touch::finger.
    std::vector<int64_t> fingers;
};

}  // namespace Engine
