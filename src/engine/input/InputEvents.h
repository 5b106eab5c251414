#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/Math.h"

/// Events from input devices, and the names of their keys and buttons. Positions are in pixels, measured from the lower
/// left corner of the screen.
namespace Engine {

/// Keys are named by their position on a US keyboard, whatever layout the player uses.
// clang-format off
enum class Key : uint8_t {
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Escape, Menu, Enter, Space, Tab, Backspace, Delete, Insert, Home, End, PageUp, PageDown,
    LeftArrow, RightArrow, UpArrow, DownArrow,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt,
    Minus, Equals, LeftBracket, RightBracket, Backslash, Semicolon, Quote, Backquote, Comma, Period, Slash,
    Count,
};
// clang-format on

enum class MouseButton : uint8_t { Left, Right, Middle, Count };

enum class GamepadButton : uint8_t {
    South,
    East,
    West,
    North,
    Up,
    Down,
    Left,
    Right,
    LeftShoulder,
    RightShoulder,
    LeftTrigger,
    RightTrigger,
    LeftStickPress,
    RightStickPress,
    Start,
    Select,
    Count,
};
enum class GamepadStick : uint8_t { LeftStick, RightStick, Count };

enum class GamepadFamily : uint8_t { Generic, Xbox, Playstation, Switch, Android, Apple };

struct GamepadInfo {
    int id = 0;
    GamepadFamily family = GamepadFamily::Generic;
    std::string name, manufacturer, product, deviceClass, version, interfaceName;
};

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Cancelled };

enum class Sensor : uint8_t { Accelerometer, Gyroscope, Count };

struct KeyChange {
    Key key;
    bool down;
    /// True if the keyboard repeats the event because the key is held.
    bool repeated = false;
};
struct TypedText {
    std::string text;
};
/// Text that the player is still composing with an input method, as for Korean or Chinese. Replaces the previous one.
/// Empty when the player has finished.
struct ComposedText {
    std::string text;
};
struct MouseMove {
    Vector2 position;
    /// 0 is the real mouse. Virtual mice have other numbers.
    int mouse = 0;
    /// False if the mouse points at nothing, because it has left the window or nobody uses it.
    bool points = true;
};
struct MouseButtonChange {
    MouseButton button;
    bool down;
    int mouse = 0;
};
struct MouseScroll {
    /// Positive values mean right and up.
    Vector2 steps;
    int mouse = 0;
};
struct TouchChange {
    int finger;
    TouchPhase phase;
    Vector2 position;
    float pressure = 1;
};
struct GamepadAdded {
    GamepadInfo info;
};
struct GamepadRemoved {
    int id;
};
struct GamepadButtonChange {
    int id;
    GamepadButton button;
    /// From 0 to 1. Only triggers have values in between.
    float value;
};
struct GamepadStickMove {
    int id;
    GamepadStick stick;
    /// Positive values mean right and up. The length is at most 1.
    Vector2 value;
};
struct SensorReading {
    Sensor sensor;
    Vector3 value;
};
/// The window has lost the focus, so it no longer learns when a key is released. Input then releases everything that is
/// held.
struct FocusLost {};

using InputEvent =
    std::variant<KeyChange, TypedText, ComposedText, MouseMove, MouseButtonChange, MouseScroll, TouchChange,
                 GamepadAdded, GamepadRemoved, GamepadButtonChange, GamepadStickMove, SensorReading, FocusLost>;

/// Receives events from the window, devices and tests. Input handles them at the beginning of the next frame.
class InputQueue {
public:
    void Push(InputEvent event);

private:
    friend class Input;
    std::vector<InputEvent> events;
};

}  // namespace Engine
